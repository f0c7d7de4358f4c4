// GameObjectHelper: what the object system does to scene objects themselves: making bare ones, walking their trees,
// exchanging the parts of suits, and measuring effects. Main thread only.
#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "core/config/Enumerations.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"
#include "platform/object/scene_object.h"

namespace platform {
class Material;
class Renderer;
class SkinnedMeshRenderer;
}  // namespace platform

namespace client {

struct GameObjectHelper {
  // --- Bare objects with a GameObjectOption
  //   nNeedRender  1 a skinned renderer, 2 a mesh renderer with its filter
  //   nNeedAni     1 an Animation, 2 an Animator
  //   nBoundType   1 a box and 2 a sphere for taps, 3 a 2D box collider

  static SceneObject* CreateGameObject(const std::string& strName, uint32_t ROVMask, eWorldType world,
                                       int32_t nNeedRender, int32_t nNeedAni, bool bDefaultShow, int32_t nBoundType);
  static void InitGameObject(SceneObject& object, uint32_t ROVMask, eWorldType world, int32_t nNeedRender,
                             int32_t nNeedAni, bool bDefaultShow, int32_t nBoundType);
  // Gives it an option unless it has one.
  static void CheckPrefab(SceneObject& object);

  // --- An object and all below it

  static void UpdateActive(SceneObject& object, bool active);
  static void SetVisible(SceneObject& object, bool visible);
  static void SetGameObjectToLayer(SceneObject& object, int32_t layer) { object.setLayerOfAll(layer); }
  // The nodes below it that are named like bones, by eBoneName; of two with one name the later.
  static void GetBones(std::span<Ref<SceneObject>> bones, SceneObject& root);
  static void GetNonRendererTransform(SceneObject& root, OrderedMap<std::string, Ref<Transform>>& transforms);
  // Its one active renderer; none, with a warning, when it has none or several.
  static Renderer* GetSoloRenderer(SceneObject& object);

  // These also enter the child's option among those attached to the parent's, and take it out.
  static void AddUIChild(Transform& parent, Transform& child, bool worldPositionStays);
  static void RemoveUIChild(Transform& parent, Transform& child);
  static void SetCastDistortion(SceneObject& object, bool b);
  // Of the box collider, or in the ball game the circle, which it gets if it has none.
  static void SetColliderSize(SceneObject& object, Vec3 center, Vec3 size);

  // From the camera of that world through a point of the screen. Without such a camera it has no direction.
  static Ray CameraRayDirty(Vec3 screenPoint, eWorldType world);

  // --- Suits

  using SuitParts = std::array<Ref<SceneObject>, eBoneName::eBoneCount>;  // by eBoneName
  // The children whose names contain those of the parts; false when there is none.
  static bool FindAllSuitPart(SceneObject& gobj, SuitParts& vObjs);
  // Puts one part of a suit on the model `suitObj`, whose skeleton the two lists are. False when either lacks it.
  static bool ChangeSuit(const SuitParts& vSrcObjs, const SuitParts& vDstObjs, int32_t index, SceneObject& suitObj,
                         std::span<const std::string> lisBoneName, std::span<const Ref<Transform>> lisBone, bool bShow);
  // Gives `dst` those bones of the skeleton that are named like the ones of `src`. Missing ones are logged.
  static void ChangeBones(const SkinnedMeshRenderer& src, SkinnedMeshRenderer& dst,
                          std::span<const std::string> lisBoneName, std::span<const Ref<Transform>> lisBone);

  // `dst` gets the properties of `src`, but keeps its shader and its colour.
  static void ChangeLook(const Material& src, Material& dst);
  // `dst` gets a PlayerEffectControl like that of `src`, or loses its own.
  static void ChangeGlow(const SceneObject& src, SceneObject& dst);

  // --- Animations, effects and textures

  // The clip of a model's animation; 0 when it has none.
  static int32_t GetAnimationResId(int32_t displayResId, int32_t aniId);
  // Seconds until its longest clip and its last particle are over.
  static float GetEffectTimeLen(SceneObject& object);
  static constexpr std::string_view s_MainTexName = "_MainTex", s_NameTexTwo = "_Texture2",
                                    s_NameTexThree = "_Texture3", s_NameTexFour = "_Texture4",
                                    s_NameTexFive = "_Texture5", s_NameTexSix = "_Texture6",
                                    s_NameTexSeven = "_Texture7", s_NameTexEight = "_Texture8";
  // The first is 0, the last 7; other names are -1, other numbers the first.
  static int32_t TextureName2ID(std::string_view name);
  static std::string_view TextureID2Name(int32_t id);

  // --- For developers: a cube on the object, as large as its bounds; the first two make one at most

  static void ShowVisibleBound(SceneObject& object);
  static void ShowPhysicalBound(SceneObject& object);
  static SceneObject* ShowBound(SceneObject& object, const Bounds& box);
};

}  // namespace client
