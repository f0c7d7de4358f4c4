// What cuts and their previews need of the rest of the client: a camera world, a place for their views, displays.
#pragma once

#include <memory>

#include "core/config/Enumerations.h"
#include "objects/engine/ObjectCallbacks.h"
#include "platform/object/transform.h"
#include "resources/Resource.h"

namespace platform {
class Camera;
}

namespace client {

class CameraWorld;
struct CutSceneSettings;

// Place, turn and size, as an object takes them over from another.
struct ObjectPose {
  explicit ObjectPose(const SceneObject* from);  // none: as a new object has them
  void PutOn(SceneObject& object) const;

  Vec3 position, scale{1, 1, 1};
  Quat rotation{1, 0, 0, 0};
};

struct CutSceneStage {
  // --- Cameras

  // The main world, or that of cutscenes, which is made when it is first needed and is switched off then.
  static CameraWorld& WorldOf(const CutSceneSettings& cut);
  // Switches the other world's camera off, and lets this one's show what the cut asks for.
  static void UseCameraOf(const CutSceneSettings& cut);
  static void BackToMainCamera();

  // --- The interface

  static bool HasUIRoot();
  // Has it loaded unless it is there or on its way; false, with an error, when that can't be.
  static bool AskForUIRoot();
  static bool IsUIRootAwaited();
  // None without a root.
  static Camera* UICamera();
  // It draws the game's views, or only those of cuts.
  static void ShowGameUI(bool shown);

  // --- Displays

  // None, with an error that begins so, for an unknown row.
  static DisplayObjectVx* CreateDisplay(int32_t displayId, eWorldType world, bool important,
                                        const OnInitedDisplayObject& ready, const char* noRow, const char* notMade);
  static DisplayObjectVx* CreateRole(int32_t displayId, eWorldType world, const OnInitedDisplayObject& ready);
  // As its row or a script has it; 1 for none.
  static Vec3 SizeOf(const DisplayObjectVx* display);
  // Keys move a display's node. Its shadow, its effects and its sounds go by what it knows itself; somebody who is only
  // borrowed keeps his own place beside it.
  static void TellDisplayItsPlace(DisplayObjectVx& display, bool borrowed = false);
  // As keys have put it there, also in 2D games, whose figures turn in ways of their own and not with their nodes.
  static ObjectPose PoseOf(const DisplayObjectVx& display);
};

// The views of one cut.
class CutSceneUILayer {
 public:
  CutSceneUILayer() = default;
  CutSceneUILayer(const CutSceneUILayer&) = delete;
  ~CutSceneUILayer();

  // An instance of that template, where the cut's views are seen; none when it is no view.
  SceneObject* Instantiate(Resource& view, const CutSceneSettings& cut);

 private:
  Transform& SetUILayerTrue(Transform* root);
  Ref<SceneObject> mCutSceneUILayer;
};

}  // namespace client
