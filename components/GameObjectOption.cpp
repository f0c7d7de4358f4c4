/*
 * Gathers the renderers, meshes, animations and colliders of an object's tree into nodes, and
 * changes the look, visibility and speed of all of them or of those with one name. CatchComponent
 * fills the root node, op(), and m_child, which maps a name to a list of nodes; Optimize may then
 * move parts up to the root and drop nodes that are left with little. Colour, gray and shader that
 * apply to the whole are also kept in m_lent. From there lend() joins them with m_worn, the look
 * this object itself wears, and hands the result to the objects it carries, which pass it on in
 * the same way.
 */
#include "components/GameObjectOption.h"

#include <algorithm>

#include "components/CustomAnimationController.h"
#include "components/GAMEOBJECTOPTIONS.h"
#include "components/picking/ECCollider.h"
#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "graphics/MeshEx.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "platform/base/math.h"
#include "platform/base/value.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/collider.h"
#include "platform/object/routine.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void KerrowBehaviour::describe(ClassOf<KerrowBehaviour>& c) {
  c.name("KerrowBehaviour").base<Component>();
  c.save("_nOrder", &KerrowBehaviour::_nOrder);
  // A true type of 0 is reported as -1.
  c.open("typevalue", +[](const KerrowBehaviour& self) { return self.GetTrueType() == 0 ? -1 : self.GetTrueType(); });
  FOR_SCRIPTS(GetTrueType);
}

// Matrices and arrays become lists.
static Value boxed(std::monostate) { return {}; }
static Value boxed(float number) { return number; }
static Value boxed(Vec4 vector) { return vector; }
static Value boxed(const Mat4& matrix) { return ValueList{matrix[0], matrix[1], matrix[2], matrix[3]}; }
template <class T>
static Value boxed(const std::vector<T>& array) {
  return ValueList(array.begin(), array.end());
}

void GameObjectOption::describe(ClassOf<GameObjectOption>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.GameObjectOption").base<KerrowBehaviour>();
  c.open("_bImportRenderObject", &GameObjectOption::_bImportRenderObject);
  c.open("_bNeedReCreateAnimator", &GameObjectOption::_bNeedReCreateAnimator);
  c.open("_bPureNode", &GameObjectOption::_bPureNode);
  c.open("_bDistortion", &GameObjectOption::_bDistortion);
  c.open("_bGray", &GameObjectOption::_bGray);
  c.open("_bOutline", &GameObjectOption::_bOutline);
  c.open("visible", &GameObjectOption::visible, &GameObjectOption::setVisible);
  c.open("IsRoot", &GameObjectOption::IsRoot, &GameObjectOption::setIsRoot);
  FOR_SCRIPTS(CheckChildWithOption, CloneTo, CatchComponent, Optimize, OptimizeAnim, _rootName, m_lisBoneName,
              m_lisBone, _nextOri, _next, _MeshNums, _bHasAnyAnimation, _ctrl, DirtyVisible, DirtyAll, _bCreateShadow,
              _bAccpteShadow, SetROV, SetAllShader, SetShader, ReSetAllShader, GetShader, SetMaterial, GetRenderer,
              SetAllColor, SetColor, SetColorV3, ReSetAllColor, ReSetMainColor, SetAlphaWithShader, SetFlashLevel,
              SetGray, SetTexture, SetAllTexture, RemoveTexture, SetPropertyColor, SetPropertyValue, SetPropertyVec,
              SetAllFloat, SetMatPropertyVec, SetVector, SetOpenShadow, SetCloseShadow, SetSortingOrder,
              SetMVPRenderOrder, SetSceneModelRenderOrder, _fUpdateScale, DirtyAnimation, ResetAnimation, ResetAnimator,
              ReplayCustom, SetCombinedEffectSpeed, PlayParticleSystem, GetSharePrimitive, GetVertexNum, GetTriangleNum,
              GetVisibleBound, GetVisibleWorldBound, SetVisibleBoundMinMax, UpdateVisibleBoundFromExtremes,
              UpdateVisibleBoundSphere, GetPhysicalBound, SetPhysicalBoundMinMax, RemovePhysicalBound, _bNeedCollider,
              UseSortingGroup, _eWorldType, _iEngineObjectHandle, extra, extra1, extra2, OnVisibleChange);
  c.msg("GetVisible", &GameObjectOption::visible);
  c.msg(
      "GetConstVary",
      +[](GameObjectOption& option, const std::string& name, const std::string& property, eShaderDataType type) {
        // The overload of boxed is picked by what the variant holds, so a missing node or material
        // arrives as an empty Value.
        return std::visit([](const auto& value) { return boxed(value); }, option._GetConst(name, property, type));
      });
  // These do nothing.
  for (const char* idle : {"DirtyPostEffect", "DirtyExtra", "ChangeToRTShader", "SetAllXRayColor"})
    c.msg(idle, +[](GameObjectOption&) {});
}

void GameObjectOption::CloneTo(GameObjectOption& other) const {
  using Option = GameObjectOption;
  for (const auto flag : {&Option::_bImportRenderObject, &Option::_bNeedReCreateAnimator, &Option::_bPureNode,
                          &Option::_bDistortion, &Option::_bGray, &Option::_bOutline})
    other.*flag = this->*flag;
  for (const auto slot : {&Option::extra, &Option::extra1, &Option::extra2}) other.*slot = this->*slot;
  // Has to come before the loop: removing a child from the map that is being walked would break
  // the iteration.
  if (&other == this) return;
  for (const auto& [name, nodes] : m_child) {
    other.RemoveChildByName(name);
    // The other object gets one blank node for each name, with the category of the first node
    // here. Parts aren't copied, since they belong to this object's tree.
    other.CheckChild(name)->_ROVMask = nodes.front()->_ROVMask;
  }
}

// Its nodes

GAMEOBJECTOPTIONS& GameObjectOption::op() const {
  // The root node is made on first use, even from const methods, so callers needn't test for none.
  if (!m_op) {
    if (!GlobalConfig::s_EngineInited) LDebug::Warning("GameObjectOption used before EngineInited");
    m_op = GAMEOBJECTOPTIONS::Take("_root");
  }
  return *m_op;
}

// Of several nodes with one name the first answers. front() relies on a name being in the map only
// while its list has a node: CheckChild adds one at once, and Optimize erases the lists that it
// empties.
GAMEOBJECTOPTIONS* GameObjectOption::GetChildByName(std::string_view strName) const {
  const auto* nodes = m_child.find(strName);
  return nodes ? nodes->front().get() : nullptr;
}

// The two tests don't exclude each other: if a name stands for the root and children bear it too,
// all of them are called.
void GameObjectOption::eachNamed(std::string_view name, auto call) const {
  if (isRootName(name)) call(op());
  if (const auto* nodes = m_child.find(name))
    for (const auto& node : *nodes) call(*node);
}

// Adds a node on every call, also when the name is known, because different objects in a tree may
// share a name.
GAMEOBJECTOPTIONS* GameObjectOption::CheckChild(const std::string& strName) {
  return m_child[strName].emplace_back(GAMEOBJECTOPTIONS::Take(strName)).get();
}

void GameObjectOption::CheckChildWithOption(const std::string& strName, const GAMEOBJECTOPTIONS& go) {
  GAMEOBJECTOPTIONS& node = *CheckChild(strName);
  // Copies the noted look along with the parts, so the original shader and colour remain known.
  // The category isn't in NodeParts and follows by itself; the name stays the one given here.
  static_cast<NodeParts&>(node) = go;
  node._ROVMask = go._ROVMask;
}

GAMEOBJECTOPTIONS::Ptr GameObjectOption::RemoveChildByName(std::string_view strName) {
  auto* nodes = m_child.find(strName);
  if (!nodes) return nullptr;
  // Taken out before the erase, which gives any other nodes of that name back to the pool.
  GAMEOBJECTOPTIONS::Ptr node = std::move(nodes->front());
  m_child.erase(strName);
  return node;
}

void GameObjectOption::CatchComponent(Transform& tr, bool bRoot) {
  if (bRoot) {
    setIsRoot(true);
    m_lisBoneName.clear();
    m_lisBone.clear();
  }
  SceneObject& object = tr.object();
  // A nested option hands over its nodes, and the walk ends here for its branch, so that its
  // objects aren't collected a second time.
  if (!bRoot)
    if (auto* nested = object.get<GameObjectOption>(); nested && nested != this) return merge(*nested);

  NodeParts parts;
  // If an object has several components of one kind, the last one wins. A
  // CustomAnimationController counts only on the root.
  for (Component* component : object.components()) {
    if (auto* animation = as<Animation>(component))
      parts._ani = animation;
    else if (auto* animator = as<Animator>(component))
      parts._ator = animator;
    else if (auto* renderer = as<Renderer>(component))
      parts._render = renderer;
    else if (auto* collider = as<Collider2D>(component))
      parts._collider2D = collider;
    else if (auto* particles = as<ParticleSystem>(component))
      parts._particle = particles;
    else if (auto* filter = as<MeshFilter>(component))
      parts._sharemesh = filter->sharedMesh();
    else if (auto* controller = as<CustomAnimationController>(component); controller && bRoot)
      parts._cusAtor = _ctrl = controller;
  }

  // An object with none of these four is kept as a bone; a particle system or mesh filter alone
  // doesn't make it a node.
  if (!parts._ani && !parts._ator && !parts._render && !parts._collider2D) {
    if (std::find(m_lisBoneName.begin(), m_lisBoneName.end(), object.name()) != m_lisBoneName.end())
      LDebug::Error("重复的 bone " + object.name() + " in " + name());
    // Name and transform are added together, also for a repeated name, so that an index means the
    // same bone in both lists.
    m_lisBoneName.push_back(object.name());
    m_lisBone.push_back(&tr);
  } else {
    if (auto* skinned = as<SkinnedMeshRenderer>(parts._render.get())) parts._sharemesh = skinned->sharedMesh();
    // A mesh without a renderer isn't drawn, so it is neither kept nor counted in _MeshNums.
    if (!parts._render) parts._sharemesh = nullptr;
    // Dropped only after the bone test above, so an object with nothing but an animator still
    // becomes a node and not a bone.
    if (!GlobalConfig::UseDevelop()) parts._ator = nullptr;
    if (parts._sharemesh) ++_MeshNums;
    if (parts._ani || parts._ator) _bHasAnyAnimation = true;
    GAMEOBJECTOPTIONS& node = bRoot ? op() : *CheckChild(object.name());
    static_cast<NodeParts&>(node) = parts;
    // Comes after the parts are copied: it reads _render, and the copy would overwrite what it
    // notes.
    node.RememberLook();
    // _rootName names the child whose renderer stands in for the root's, so it is cleared when the
    // root has one itself.
    if (bRoot && parts._render) _rootName.clear();
  }
  // Only the root's renderer matters here; one on a child doesn't count until Optimize has moved
  // it up.
  _bPureNode = !op()._render;
  for (int i = 0; i < tr.childCount(); ++i) CatchComponent(tr.child(i), false);
}

void GameObjectOption::merge(GameObjectOption& nested) {
  nested.setIsRoot(false);
  // If Optimize moved a child's renderer to the nested root, that node is entered under the
  // child's name, otherwise under the object's. The nested option keeps its own nodes, so both
  // refer to the same parts from now on.
  CheckChildWithOption(nested._rootName.empty() ? nested.name() : nested._rootName, nested.op());
  for (const auto& [name, nodes] : nested.m_child)
    for (const auto& node : nodes) CheckChildWithOption(name, *node);
}

// Gives the root the first renderer, particle system, animation, animator and controller found
// among the children, each only where it has none, and then drops nodes not worth keeping. Run it
// after CatchComponent. It also sets m_optimized, which lets OnVisibleChange go on without a
// renderer on the root.
void GameObjectOption::Optimize() {
  m_optimized = true;
  GAMEOBJECTOPTIONS& root = op();
  const auto first = [&](auto part) -> GAMEOBJECTOPTIONS* {
    for (const auto& [name, nodes] : m_child)
      for (const auto& node : nodes)
        if ((*node).*part) return node.get();
    return nullptr;
  };
  // The part is taken out of the child as it is given to the root, so that calls over all nodes
  // don't reach it twice.
  const auto move = [&](auto part) {
    if (GAMEOBJECTOPTIONS* node = root.*part ? nullptr : first(part)) root.*part = std::exchange(node->*part, nullptr);
  };

  if (GAMEOBJECTOPTIONS* node = root._render ? nullptr : first(&NodeParts::_render)) {
    // Mesh, colliders and noted look belong to the renderer, so the whole set is copied. The
    // root's own particle system, animations and controller are put back in, as the copy would
    // overwrite them.
    NodeParts parts = *node;
    parts._particle = root._particle;
    parts._ani = root._ani;
    parts._ator = root._ator;
    parts._cusAtor = root._cusAtor;
    static_cast<NodeParts&>(root) = parts;
    _rootName = node->_name;
    // The child loses what went up with the renderer. Its particle system and animations stay for
    // now, and the moves below may still take them.
    node->_render = nullptr;
    node->_sharemesh = nullptr;
    node->_collider2D = nullptr;
    node->_collider = nullptr;
  }
  move(&NodeParts::_particle);
  move(&NodeParts::_ani);
  move(&NodeParts::_ator);
  move(&NodeParts::_cusAtor);

  for (auto it = m_child.begin(); it != m_child.end();) {
    // A particle system, a controller or a mesh alone doesn't keep a node. The nodes removed here
    // go back to the pool.
    std::erase_if(it->second, [](const auto& node) {
      return !node->_render && !node->_ani && !node->_ator && !node->_collider && !node->_collider2D;
    });
    // erase returns the next entry, so the iterator is advanced in one way or the other, not both.
    it = it->second.empty() ? m_child.erase(it) : ++it;
  }
  _bPureNode = !root._render;
}

// Moves the first animation found on a child to the root. Unlike Optimize it replaces the one the
// root has; false means that no child had any.
bool GameObjectOption::OptimizeAnim() {
  for (const auto& [name, nodes] : m_child)
    for (const auto& node : nodes)
      if (node->_ani) {
        op()._ani = std::exchange(node->_ani, nullptr);
        return true;
      }
  return false;
}

// Whether it is seen

void GameObjectOption::setVisible(bool visible) {
  // An unchanged value does nothing, so after a change of the shadow flags alone OnVisibleChange
  // has to be called directly.
  if (_bVisible == visible) return;
  _bVisible = visible;
  OnVisibleChange();
}

void GameObjectOption::OnVisibleChange() {
  if (_bNeedReCreateAnimator && _bVisible) GlobalConfig::UseDevelop() ? ResetAnimator() : ResetAnimation();
  // Until Optimize has run, an object without a renderer on its root stops here, and its children
  // and nested parts stay as they are.
  if (!m_optimized && !op()._render) return;
  const bool shown = isShown();
  EachNode([&](GAMEOBJECTOPTIONS& node) {
    if (!node._render) return;
    node._render->setEnabled(shown);
    node._render->castShadows = _bCreateShadow;
    node._render->receiveShadows = _bAccpteShadow;
  });
  for (const Ref<Renderer>& made : m_made)
    if (made) made->setEnabled(shown);
  // The parts get the combined result, not just _bVisible, so a category hidden on the root hides
  // them too. The field is set directly because setVisible would skip a part whose value is
  // unchanged.
  EachWithin([&](GameObjectOption& part) {
    part._bVisible = shown;
    part.OnVisibleChange();
  });
}

bool GameObjectOption::isShown() const { return _bVisible && !RenderObjectVisiableMask::IsHidden(op()._ROVMask); }

void GameObjectOption::ShowWithWhole(const SceneObject& maker, Renderer& made) {
  auto* whole = maker.getInParent<GameObjectOption>(true);
  if (!whole) return;
  // Ended renderers are cleared out on the way, and an earlier entry for this one is removed, so
  // it is listed once however often it is reported.
  std::erase_if(whole->m_made, [&](const Ref<Renderer>& one) { return !one || one == &made; });
  whole->m_made.emplace_back(&made);
  // Switches off only: while the whole is shown, the renderer keeps the state its maker gave it.
  if (!whole->isShown()) made.setEnabled(false);
}
float GameObjectOption::AlphaOfWhole(const SceneObject& maker) {
  const auto* whole = maker.getInParent<GameObjectOption>(true);
  // Own and worn alpha multiply: 0.5 lent by this object while it wears 0.5 gives 0.25. Without an
  // option above, the result is 1.
  return whole ? whole->m_lent.color.w * whole->m_worn.color.w : 1;
}

void GameObjectOption::DirtyAll() {
  OnVisibleChange();
  DirtyAnimation();
}

// Only notes the category. Renderers follow at the next OnVisibleChange, which asks for the root's
// category.
void GameObjectOption::SetROV(uint32_t rov) {
  EachNode([&](GAMEOBJECTOPTIONS& node) { node._ROVMask = rov; });
}

// Shader and material

void GameObjectOption::SetAllShader(Shader* sha) {
  if (!sha) return;
  ChangeOwnLook([&] { EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetShader(sha); }); });
  // This chooser ignores the shader it is asked about, so the carried objects are all offered the
  // same one.
  LendShader([shader = Ref(sha)](const Shader&) { return shader.get(); });
}
// An empty name means the root alone, any other the children of that name. Nothing is lent to
// carried objects, unlike in SetAllShader.
void GameObjectOption::SetShader(Shader* sha, std::string_view strName) {
  if (!sha) return;
  ChangeOwnLook([&] {
    if (strName.empty()) return op().SetShader(sha);
    if (const auto* nodes = m_child.find(strName))
      for (const auto& node : *nodes) node->SetShader(sha);
  });
}
// Goes back by one change, which needn't be the original; ResetToOriginShaders does that. Both
// also stop lending a shader.
void GameObjectOption::ReSetAllShader() {
  ChangeOwnLook([&] { EachNode([](GAMEOBJECTOPTIONS& node) { node.ReSetShader(); }); });
  LendShader({});
}

void GameObjectOption::ResetToOriginShaders() {
  ChangeOwnLook([&] { EachNode([](GAMEOBJECTOPTIONS& node) { node.ResetToOriginShader(); }); });
  LendShader({});
}

Shader* GameObjectOption::GetShader(std::string_view strName) const {
  const GAMEOBJECTOPTIONS* node = isRootName(strName) ? &op() : GetChildByName(strName);
  const Material* material = node ? node->_shareMtrl() : nullptr;
  return material ? &material->shader() : nullptr;
}
void GameObjectOption::SetMaterial(std::string_view strName, const Material& material) {
  if (!_CheckRenderer()) return;
  ChangeOwnLook([&] { eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetMaterial(material); }); });
}
Renderer* GameObjectOption::GetRenderer(std::string_view strName) const {
  const GAMEOBJECTOPTIONS* node = isRootName(strName) ? &op() : GetChildByName(strName);
  return node ? node->_render.get() : nullptr;
}

void GameObjectOption::SetAllColor(Vec4 vec) {
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetColor(vec); });
  // Alpha 1 is lent because the nodes keep their original alpha too. After
  // SetAlphaWithShader(0.5), SetAllColor with (1, 0, 0, 0.3) lends (1, 0, 0, 1), so an earlier
  // fade ends for carried objects as well.
  m_lent.color = Vec4(Vec3(vec), 1);
  lend();
}
void GameObjectOption::SetColor(std::string_view strName, Vec4 vec) {
  if (!_CheckRenderer()) return;
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetColor(vec); });
}
void GameObjectOption::SetColorV3(float x, float y, float z, std::string_view strName) {
  if (!_CheckRenderer()) return;
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetColorV3(x, y, z); });
}
void GameObjectOption::ReSetAllColor() {
  EachNode([](GAMEOBJECTOPTIONS& node) { node.ResetColor(); });
  m_lent.color = Vec4(1);
  lend();
}
void GameObjectOption::SetAlphaWithShader(float alpha) {
  if (!_CheckRenderer()) return;
  ChangeOwnLook([&] { EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetAlphaWithShader(alpha); }); });
  // Only the alpha is replaced, so a colour lent by SetAllColor stays.
  m_lent.color.w = alpha;
  lend();
}
void GameObjectOption::SetFlashLevel(float level) {
  if (!_CheckRenderer()) return;
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetFlashLevel(level); });
}
void GameObjectOption::SetGray(bool b) {
  // The own wish is kept apart from the worn one, and showGray joins them: an object that is gray
  // itself stays gray after a gray carrier lets it go.
  m_lent.gray = _bGray = b;
  showGray();
  lend();
}
void GameObjectOption::showGray() {
  EachNode([&](GAMEOBJECTOPTIONS& node) {
    if (node._render) node._render->grey = _bGray || m_worn.gray;
  });
}

bool GameObjectOption::Carry(GameObjectOption& other) {
  // An object is carried once at most; a second call returns false and lends nothing.
  if (std::ranges::find(_next, &other, &Ref<GameObjectOption>::get) != _next.end()) return false;
  _next.emplace_back(&other);
  lend();
  return true;
}
void GameObjectOption::Drop(GameObjectOption& other) {
  if (std::erase_if(_next, [&](const auto& next) { return !next || next == &other; })) other.Wear({});
}
void GameObjectOption::LendShader(std::function<Shader*(const Shader&)> choose) {
  // Taking away a shader when none is lent ends here and spares the walk over all carried objects.
  // A new chooser is passed on each time, since two functions can't be compared.
  if (!choose && !m_lent.shader) return;
  m_lent.shader = std::move(choose);
  lend();
}
void GameObjectOption::lend() const {
  // Colours multiply, gray holds if either side has it, and a worn shader goes before the one lent
  // here. If A lends a red of 0.5 to B, and B lends 0.5 itself, an object on B gets 0.25.
  CarrierLook look = m_lent;
  look.color *= m_worn.color;
  look.gray |= m_worn.gray;
  if (m_worn.shader) look.shader = m_worn.shader;
  for (const auto* list : {&_nextOri, &_next})
    for (const Ref<GameObjectOption>& next : *list)
      if (next) next->Wear(look);
}
CarrierLook GameObjectOption::Wear(const CarrierLook& look) {
  // Plain over plain changes nothing, so the call needn't run down the chain of carried objects.
  if (look.plain() && m_worn.plain()) return {};
  // Replaced first, because showGray and lend both read m_worn. The former look is returned so
  // that the caller can put it on again.
  CarrierLook before = std::exchange(m_worn, look);
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.Wear(look); });
  showGray();
  lend();
  return before;
}

void GameObjectOption::SetTexture(int32_t nIndex, Texture* tex, std::string_view strName) {
  if (!_CheckRenderer()) return;
  const int32_t id = RenderConfig::TextureID2ID(nIndex);
  const auto set = [&](GAMEOBJECTOPTIONS& node) {
    if (!node.SetTexture(id, tex) && GlobalConfig::UseDevelop())
      LDebug::Error(name(), "--dot not find material so SetTexute fail!");
  };
  if (isRootName(strName)) return set(op());
  for (const auto& [name, nodes] : m_child)
    for (const auto& node : nodes) set(*node);
}
void GameObjectOption::SetAllTexture(int32_t nIndex, Texture* tex) {
  const int32_t id = RenderConfig::TextureID2ID(nIndex);
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetTexture(id, tex); });
}
Texture* GameObjectOption::RemoveTexture(std::string_view strName, int32_t idx) {
  if (!_CheckRenderer()) return nullptr;
  GAMEOBJECTOPTIONS* node = isRootName(strName) ? &op() : GetChildByName(strName);
  return node ? node->RemoveTexture(idx) : nullptr;
}

void GameObjectOption::SetPropertyValue(int32_t propertyID, float val) {
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetProperty(propertyID, val); });
}
void GameObjectOption::SetPropertyVec(int32_t propertyID, Vec4 vec) {
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetProperty(propertyID, vec); });
}
void GameObjectOption::SetAllFloat(std::string_view propertyName, float value) {
  // The root decides: if it has no material, nothing is set on the children either.
  if (op()._shareMtrl()) SetPropertyValue(propertyId(propertyName), value);
}
void GameObjectOption::SetMatPropertyVec(std::string_view nodeName, std::string_view propertyName, Vec4 vec) {
  if (!_CheckRenderer()) return;
  eachNamed(nodeName, [&](GAMEOBJECTOPTIONS& node) { node.SetProperty(propertyId(propertyName), vec); });
}
void GameObjectOption::SetVector(std::string_view propertyName, Vec4 vValue, std::string_view strName) {
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) {
    if (Material* material = node._mtrl()) material->setVector(propertyName, vValue);
  });
}
ShaderConst GameObjectOption::_GetConst(std::string_view strName, std::string_view propertyName,
                                        eShaderDataType eDataType) const {
  // Of several children with the name only the first is asked, while _SetConst changes all of
  // them. An unknown name gives the empty value.
  const GAMEOBJECTOPTIONS* node = isRootName(strName) ? &op() : GetChildByName(strName);
  return node ? node->_GetConst(propertyId(propertyName), eDataType) : ShaderConst();
}
void GameObjectOption::_SetConst(std::string_view propertyName, const ShaderConst& value, eShaderDataType eDataType,
                                 std::string_view strName) {
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetConst(propertyId(propertyName), value, eDataType); });
}

void GameObjectOption::SetOpenShadow(Vec4 vDir) {
  if (!_CheckRenderer()) return;
  EachNode([&](GAMEOBJECTOPTIONS& node) { node.SetOpenShadow(vDir); });
}
void GameObjectOption::SetCloseShadow() {
  if (!_CheckRenderer()) return;
  EachNode([](GAMEOBJECTOPTIONS& node) { node.SetCloseShadow(); });
}
void GameObjectOption::SetSortingOrder(int32_t order) {
  if (!_CheckRenderer()) return;
  if (auto* group = object().get<SortingGroup>()) {
    // A disabled group gets the order as well, so that it is right once switched on, but until
    // then the renderers need it one by one.
    group->sortingOrder = order;
    if (group->enabled()) return;  // its parts keep their order among themselves
  }
  EachNode([&](GAMEOBJECTOPTIONS& node) {
    if (node._render) node._render->sortingOrder = order;
  });
}
void GameObjectOption::drawEarlier(int32_t queue) {
  Material* material = GlobalConfig::s_RenderOrder == 1 && _CheckRenderer() ? op()._mtrl() : nullptr;
  // Acts only on a material in the plain geometry queue, so transparent ones and those already
  // moved to another queue keep their place.
  if (material && material->renderQueue() == eRenderQueue::eGeometryQueue) material->setRenderQueue(queue);
}

// Animations and effects

void GameObjectOption::DirtyAnimation() {
  // The flag lets one routine run at a time. Three changes of _fUpdateScale in a frame, each with
  // a call, start one routine, which applies the last value in the next frame.
  if (!std::exchange(_bAnimtionChange, true)) start(applySpeed(*this));
}
// A routine, so that the many options with nothing to do cost no update.
Routine GameObjectOption::applySpeed(GameObjectOption& option) {
  co_await nextFrame();
  // Cleared once the wait is over, so that a later change can start a new routine.
  option._bAnimtionChange = false;
  option.EachNode([&](GAMEOBJECTOPTIONS& node) { node.UpdateSpeed(option._fUpdateScale); });
}
void GameObjectOption::ResetAnimation() {
  EachNode([](GAMEOBJECTOPTIONS& node) {
    if (!node._ani) return;
    node._ani->stop();
    node._ani->play();
  });
}
void GameObjectOption::ResetAnimator() {
  // CatchComponent keeps animators only under UseDevelop, so otherwise there is nothing to
  // restart.
  if (!GlobalConfig::UseDevelop()) return;
  EachNode([](GAMEOBJECTOPTIONS& node) {
    if (node._ator && node._ator->activeAndEnabled()) node._ator->restart();
  });
  EachWithin([](GameObjectOption& part) { part.ResetAnimator(); });
}
void GameObjectOption::ReplayCustom() {
  EachNode([](GAMEOBJECTOPTIONS& node) {
    if (node._cusAtor) node._cusAtor->Replay();
  });
  EachWithin([](GameObjectOption& part) { part.ReplayCustom(); });
}
void GameObjectOption::SetCombinedEffectSpeed(float speed) {
  // CatchComponent takes this controller from the root object only, so those on children aren't
  // reached.
  if (_ctrl) _ctrl->SetSpeed(speed);
}
void GameObjectOption::PlayParticleSystem() {
  if (!_CheckRenderer()) return;
  EachNode([](GAMEOBJECTOPTIONS& node) {
    if (node._particle) node._particle->play();
  });
}

// Mesh, size and pick volume

void GameObjectOption::SetSharePrimitive(const MeshEx* pri, std::string_view strName) {
  // None takes the mesh off the named nodes and marks the object as a pure node.
  _bPureNode = !pri;
  if (!_CheckRenderer()) return;
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetMesh(pri ? pri->Mesh() : nullptr); });
}

void GameObjectOption::GetSharePrimitives(std::string_view strName, std::vector<Mesh*>& listMesh) const {
  eachNamed(strName, [&](const GAMEOBJECTOPTIONS& node) {
    if (node._sharemesh) listMesh.push_back(node._sharemesh.get());
  });
}

static int32_t verticesOf(const GameObjectOption& option) {
  int32_t count = 0;
  // Counted for each node, so a mesh that two nodes share counts twice.
  option.EachNode([&](const GAMEOBJECTOPTIONS& node) { count += node._sharemesh ? node._sharemesh->vertexCount() : 0; });
  return count;
}
int32_t GameObjectOption::GetVertexNum() const { return op()._sharemesh ? verticesOf(*this) : 0; }
// Derived from the vertices, not from the indices: a quad with 4 vertices gives 2 triangles. For
// meshes built in another way it is an estimate.
int32_t GameObjectOption::GetTriangleNum() const { return verticesOf(*this) / 2; }

Bounds GameObjectOption::GetVisibleBound() const { return op()._sharemesh ? op()._sharemesh->bounds() : Bounds(); }
Bounds GameObjectOption::GetVisibleWorldBound() const { return op()._render ? op()._render->bounds() : Bounds(); }
void GameObjectOption::SetVisibleBoundMinMax(std::string_view strName, Vec3 vmin, Vec3 vmax) {
  eachNamed(strName, [&](GAMEOBJECTOPTIONS& node) { node.SetVisibleBoundMinMax(vmin, vmax); });
}

Bounds GameObjectOption::GetPhysicalBound() {
  const Collider* collider = object().get<Collider>();
  // Asking can change the object: without a collider it gets a BoxCollider, which stays and
  // answers later calls.
  return collider ? collider->bounds() : object().add<BoxCollider>().bounds();
}

void GameObjectOption::SetPhysicalBoundMinMax(Vec3 vmin, Vec3 vmax) {
  // A reference, so that the assignments below store the new collider in the root node. One of the
  // kind that the game type wants is kept and only resized; another kind, or none, is replaced.
  std::shared_ptr<ECCollider>& collider = op()._collider;
  if (GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq) {
    if (!dynamic_cast<ECSphereCollider*>(collider.get())) collider = std::make_shared<ECSphereCollider>(transform());
  } else if (!dynamic_cast<ECBoxCollider*>(collider.get())) {
    collider = std::make_shared<ECBoxCollider>(transform());
  }
  collider->ResetMinMax(vmin, vmax);
}
void GameObjectOption::RemovePhysicalBound() {
  // With _bNeedCollider set the volume stays, and this call does nothing.
  if (!_bNeedCollider) op()._collider = nullptr;
}

}  // namespace client
