// GameObjectOption: sits on the root of every object that is made from a template, and knows the parts of it that
// others change later: nodes with a renderer, an animation or a 2D collider, by name, and the bones.
//
//   option.CatchComponent(object.transform(), true);   // or the template's loader fills it
//   option.Optimize();
//   ...
//   option.SetAllShader(xray);
//   option.SetColorV3(1, 0, 0);                        // the root
//   option.SetMaterial("sword", material);
//   option.setVisible(false);
//
// It owns what it notes about each node. A template within this one has an option too: both know its nodes then, each
// from notes of its own.
//
// A name "" means the root, and so does the name of the node whose renderer the root took over. Nodes may share a name;
// then all of them are meant. What isn't there is left alone. Without a renderer at the root, which has one after
// Optimize() if any node has, only the operations with "All" or "Property" in their names change the look.
//
// Main thread only.
#pragma once

#include <string_view>
#include <vector>

#include "components/GAMEOBJECTOPTIONS.h"
#include "components/KerrowBehaviour.h"
#include "core/config/Enumerations.h"
#include "platform/base/ordered_map.h"
#include "platform/base/value.h"

namespace client {

struct ColliderShapeParamsBase;
class MeshEx;

class GameObjectOption : public KerrowBehaviour {
 public:
  // --- Its nodes

  // The root's.
  GAMEOBJECTOPTIONS& op() const;
  // The others by name, in the order in which they were found.
  using Nodes = OrderedMap<std::string, std::vector<GAMEOBJECTOPTIONS::Ptr>>;
  const Nodes& _child() const { return m_child; }
  // The first node of that name, which isn't the root.
  GAMEOBJECTOPTIONS* GetChildByName(std::string_view strName) const;
  // Calls it for the root and for all others.
  void EachNode(auto call) const {
    call(op());
    for (const auto& [name, nodes] : m_child)
      for (const auto& node : nodes) call(*node);
  }

  // A new node to be filled.
  GAMEOBJECTOPTIONS* CheckChild(const std::string& strName);
  // One like that of another option.
  void CheckChildWithOption(const std::string& strName, const GAMEOBJECTOPTIONS& go);
  // Takes the nodes of that name out and returns the first; none when there are none.
  GAMEOBJECTOPTIONS::Ptr RemoveChildByName(std::string_view strName);
  // Finds all nodes below; `bRoot` for the transform that this option sits on.
  void CatchComponent(Transform& tr, bool bRoot);
  // Once all nodes are there: moves the first renderer, animation and so on to the root if that has none, and drops
  // nodes that are left with nothing.
  void Optimize();
  // Moves the first animation to the root, whose own is forgotten; false when there is none.
  bool OptimizeAnim();

  std::string _rootName;  // of the node whose renderer the root has
  // The bones with their names, depth first.
  std::vector<std::string> m_lisBoneName;
  std::vector<Ref<Transform>> m_lisBone;
  // Options of templates within this one, which are shown and hidden with it, and of what it carries.
  std::vector<Ref<GameObjectOption>> _nextOri, _next;
  void EachWithin(auto call) const {
    for (const Ref<GameObjectOption>& part : _nextOri)
      if (part) call(*part);
  }
  int32_t _MeshNums = 0;
  bool _bPureNode = true;  // the root has no renderer
  bool _bHasAnyAnimation = true;
  Ref<CustomAnimationController> _ctrl;

  // --- Whether it is seen

  bool visible() const { return _bVisible; }
  void setVisible(bool visible);
  // Puts visibility and shadows into effect after one of these, or a category, was changed.
  void OnVisibleChange();
  void DirtyVisible() { OnVisibleChange(); }
  void DirtyAll();  // and DirtyAnimation
  bool _bCreateShadow = false, _bAccpteShadow = false;
  bool _bNeedReCreateAnimator = false;  // animations begin anew whenever it appears
  // For what the components of a template make while they live, like ribbons and copies: it is shown and hidden with
  // the whole that the maker belongs to.
  static void ShowWithWhole(const SceneObject& maker, Renderer& made);
  // How far that whole has faded.
  static float AlphaOfWhole(const SceneObject& maker);
  // The category of all its nodes, see RenderObjectVisiableMask; takes effect with the next change.
  void SetROV(uint32_t rov);

  // --- Shader and material

  void SetAllShader(Shader* sha);
  void SetShader(Shader* sha, std::string_view strName);  // "" is the root; a name is never that
  void ReSetAllShader();  // to those before the last change
  void ResetToOriginShaders();
  Shader* GetShader(std::string_view strName) const;
  void SetMaterial(std::string_view strName, const Material& material);  // each gets a copy
  Renderer* GetRenderer(std::string_view strName) const;

  // Colours. Those from 0 to 1; the alpha stays what it was at first, or what it is now for SetColorV3.
  void SetAllColor(Vec4 vec);
  void SetColor(std::string_view strName, Vec4 vec);
  void SetColorV3(float x, float y, float z, std::string_view strName = {});
  void ReSetAllColor();
  void ReSetMainColor() { ReSetAllColor(); }
  // Fades all nodes.
  void SetAlphaWithShader(float alpha);
  void SetFlashLevel(float level);
  void SetGray(bool b);

  // What it carries wears what was set for all nodes of this one, colour, alpha, grey and shaders, over its own look
  // and until it is dropped; so do templates within it. The outline is not passed on. False when it is carried already.
  bool Carry(GameObjectOption& other);
  void Drop(GameObjectOption& other);
  // Shaders for what it carries, none for their own.
  void LendShader(std::function<Shader*(const Shader&)> choose);
  // Whoever replaces its materials or their shaders does so here, without what a carrier lends.
  void ChangeOwnLook(auto change) {
    const CarrierLook worn = Wear({});
    change();
    Wear(worn);
  }

  // Textures by their slot, 0 to 3. SetTexture changes the root, or for the name of any other node all of these.
  void SetTexture(int32_t nIndex, Texture* tex, std::string_view strName = {});
  void SetAllTexture(int32_t nIndex, Texture* tex);
  Texture* RemoveTexture(std::string_view strName, int32_t idx);  // idx: a propertyId()

  // Other properties, by propertyId() or name; the first three for all nodes.
  void SetPropertyColor(int32_t propertyID, const Color& col) { SetPropertyVec(propertyID, Vec4(col)); }
  void SetPropertyValue(int32_t propertyID, float val);
  void SetPropertyVec(int32_t propertyID, Vec4 vec);
  void SetAllFloat(std::string_view propertyName, float value);  // none, when the root has no material
  void SetMatPropertyVec(std::string_view nodeName, std::string_view propertyName, Vec4 vec);
  void SetVector(std::string_view propertyName, Vec4 vValue, std::string_view strName = {});  // declared or not
  // Of any type: see GAMEOBJECTOPTIONS. The first node of that name answers.
  ShaderConst _GetConst(std::string_view strName, std::string_view propertyName, eShaderDataType eDataType) const;
  void _SetConst(std::string_view propertyName, const ShaderConst& value, eShaderDataType eDataType,
                 std::string_view strName = {});

  // The shadow that shaders draw on the floor: the direction, and the floor's height in w.
  void SetOpenShadow(Vec4 vDir);
  void SetCloseShadow();

  void SetSortingOrder(int32_t order);
  // The player's own figure, and then models of the scene, are drawn before others, if GlobalConfig::s_RenderOrder
  // is 1.
  void SetMVPRenderOrder() { drawEarlier(1999); }
  void SetSceneModelRenderOrder() { drawEarlier(1998); }

  // --- Animations and effects

  float _fUpdateScale = 1;  // their speed; DirtyAnimation puts it into effect in the next frame
  void DirtyAnimation();
  void ResetAnimation();
  // These two also in the templates within.
  void ResetAnimator();  // in development mode, which alone knows animators
  void ReplayCustom();
  void SetCombinedEffectSpeed(float speed);
  void PlayParticleSystem();

  // --- Mesh, size and pick volume

  void SetSharePrimitive(const MeshEx* pri, std::string_view strName);
  Mesh* GetSharePrimitive() const { return op()._sharemesh.get(); }
  void GetSharePrimitives(std::string_view strName, std::vector<Mesh*>& listMesh) const;  // appends
  int32_t GetVertexNum() const;                                                           // 0 when the root has no mesh
  int32_t GetTriangleNum() const;                                                         // about as many
  // Of the root's mesh, and of its renderer in the world; empty without one.
  Bounds GetVisibleBound() const;
  Bounds GetVisibleWorldBound() const;
  void SetVisibleBoundMinMax(std::string_view strName, Vec3 vmin, Vec3 vmax);
  void UpdateVisibleBoundFromExtremes(float ix, float iy, float iz, float ax, float ay, float az,
                                      std::string_view strName = {}) {
    SetVisibleBoundMinMax(strName, {ix, iy, iz}, {ax, ay, az});
  }
  void UpdateVisibleBoundSphere(std::string_view strName, float x, float y, float z, float radius) {
    SetVisibleBoundMinMax(strName, Vec3(x, y, z) - radius, Vec3(x, y, z) + radius);
  }
  // Of the object's collider, which it gets if it has none.
  Bounds GetPhysicalBound();
  // The volume that taps meet, and its end unless _bNeedCollider is set.
  void SetPhysicalBoundMinMax(Vec3 vmin, Vec3 vmax);
  void RemovePhysicalBound();
  bool _bNeedCollider = false;

  // --- For the object's owner

  virtual bool IsRoot() const { return _bRoot; }
  virtual void setIsRoot(bool root) { _bRoot = root; }
  virtual void UseSortingGroup(bool bUse) {}
  virtual void SetCollider(const ColliderShapeParamsBase* param) {}
  bool _bDistortion = false, _bGray = false, _bOutline = false;
  bool _bImportRenderObject = false;
  eWorldType _eWorldType = eWorldType::eTrueWorld;
  uint32_t _iEngineObjectHandle = 0;
  Value extra, extra1, extra2;

  // Gives another option the switches and the extras, and an empty node for each name. A clone of the object takes only
  // the switches along.
  void CloneTo(GameObjectOption& other) const;
  int32_t GetTrueType() const override { return eInnerBehaviour::eGameObjectOption; }
  static void describe(ClassOf<GameObjectOption>& c);

 private:
  bool isRootName(std::string_view name) const { return name.empty() || name == _rootName; }
  // The nodes that a name means.
  void eachNamed(std::string_view name, auto call) const;
  bool _CheckRenderer() const { return bool(op()._render); }
  bool isShown() const;
  static Routine applySpeed(GameObjectOption& option);
  void merge(GameObjectOption& nested);
  void drawEarlier(int32_t queue);
  CarrierLook Wear(const CarrierLook& look);  // returns what it wore before
  void lend() const;
  void showGray();

  mutable GAMEOBJECTOPTIONS::Ptr m_op;
  Nodes m_child;
  std::vector<Ref<Renderer>> m_made;  // see ShowWithWhole
  CarrierLook m_lent, m_worn;  // by this one itself; from what carries it
  bool _bRoot = true, _bVisible = true, _bAnimtionChange = false, m_optimized = false;
};

}  // namespace client
