/*
 * Builds a template's objects once, spread over several calls, and makes instances by cloning
 * them. Build drives the coroutine BuildAll, which makes the nodes, joins them into a tree, adds
 * components, sets references and at last lets MakePlan note what a clone needs. The plan holds
 * places in the depth-first order of the tree instead of pointers, so Clone finds the same nodes
 * and components in a copy; the master must keep its shape from then on. Clone also hangs
 * instances of other templates on the copy, and End takes such a whole apart again.
 */
#include "resources/templates/MasterCopy.h"

#include <algorithm>
#include <unordered_map>

#include "components/CustomAnimationController.h"
#include "components/EffectLODCollectExt.h"
#include "components/GameObjectOption2D.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/number.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/object/clone.h"
#include "resources/templates/IEngineGameObjectResource.h"

namespace client {

namespace {

// Steps of one call after which the clock is looked at: for making a node, and for hanging it up.
constexpr int32_t c_nInstCheckTimeOut = 10, c_nCombineCheckTimeOut = 30;

// Clears a flag at the end of a call.
struct Mark {
  bool& set;
  ~Mark() { set = false; }
};

// All nodes, depth first.
void Walk(Transform& from, std::vector<Transform*>& nodes) {
  // A parent comes before its children, and a node with all below it fills one unbroken run. A
  // root with children A and B, and C under A, gives root 0, A 1, C 2, B 3.
  nodes.push_back(&from);
  for (Transform* child : from.children()) Walk(*child, nodes);
}

}  // namespace

MasterCopy::~MasterCopy() { destroyNow(m_holder); }

bool MasterCopy::Build(double lastFrameTime, float timeOut) {
  if (m_root) return true;
  if (!m_steps) m_steps = BuildAll();
  m_nCheckTimeOutCount = 0;
  while (!m_steps.Go())
    if (GF::Seconds() - lastFrameTime > timeOut) return false;
  return true;
}

Steps MasterCopy::BuildAll() {
  // Keeps everything asleep, together, and alive when scenes change.
  m_holder = SceneObject::make("master copy");
  m_holder->setActive(false);
  m_holder->keepAcrossScenes();

  auto& objects = m_objects.dInstantiatedObjects;
  for (const GameObjectConstructor& node : m_data->vTansformsData) {
    SceneObject& object = *SceneObject::make(node.sName);
    Transform& transform = object.transform();
    transform.setParent(&m_holder->transform(), Transform::Keep::Local);
    transform.setLocalPosition(node.vPosition);
    transform.setLocalEuler(node.vRotation);
    transform.setLocalScale(node.vScale);
    object.setActive(node.bIsActive);
    objects.set(node.nGameObjId, &object);
    objects.set(node.nObjectId, &transform);
    if (node.nObjectId == m_data->nBoneRootId && m_data->jointData)
      m_objects.bJointInst = m_data->jointData->Instantiate(object);
    // The count starts at 0 in each call of Build and isn't reset here: the tenth node made in a
    // call is the first to pause, and then each further one does.
    co_await Steps::Pause(++m_nCheckTimeOutCount >= c_nInstCheckTimeOut);
  }
  // Two objects with one number are a fault of the file.
  const auto transformOf = [&](int32_t id) -> Transform& {
    if (auto* transform = as<Transform>(objects.get(id))) return *transform;
    throw BadData("a template without its node " + toText(id));
  };
  // A second pass, because a child may stand before its parent in the file. A node with parent -1
  // stays right under the holder. The count goes on from the first pass: after 25 nodes made in
  // the same call, the first pause comes with the fifth node here.
  for (const GameObjectConstructor& node : m_data->vTansformsData) {
    if (node.nParentId != -1)
      transformOf(node.nObjectId).setParent(&transformOf(node.nParentId), Transform::Keep::Local);
    co_await Steps::Pause(++m_nCheckTimeOutCount >= c_nCombineCheckTimeOut);
  }
  SceneObject& root = transformOf(m_data->nPrefabRootId).object();
  // The holder keeps the master asleep; the root's own flag goes along into the clones, so that
  // they start asleep, too.
  root.setActive(false);

  std::vector<Component*> components;
  for (const auto& constructor : m_data->vComponentsData) {
    Component* made = constructor->Instantiate(transformOf(constructor->nParentId).object(), m_objects);
    // Kept even when none was made, so that place i here matches place i in vComponentsData;
    // MakePlan reads both side by side.
    components.push_back(made);
    if (made) objects.set(constructor->nObjectId, made);
    co_await Steps::Pause();
  }
  Complete();
  // Build takes m_root as the sign that all is done. MakePlan needs it as well, and no pause lies
  // between the two, so no call of Build returns with a root but without its plan.
  m_root = &root;
  MakePlan(components);
}

void MasterCopy::Complete() {
  for (const auto& constructor : m_data->vComponentsData) constructor->SetDataToInstantiate(m_objects);
}

void MasterCopy::MakePlan(const std::vector<Component*>& components) {
  std::vector<Transform*> nodes;
  Walk(m_root->transform(), nodes);
  m_nodes = nodes.size();
  std::unordered_map<const Object*, size_t> places;
  for (size_t i = 0; i < nodes.size(); ++i) places[nodes[i]] = i;

  if (const Object* bones = m_objects.dInstantiatedObjects.get(m_data->nBoneRootId)) {
    std::vector<Transform*> all;
    Walk(*nodes[places[bones]], all);
    // The skeleton is a run of places with its root first: a bone root at place 3 with four bones
    // below it gives m_firstBone 3 and m_lastBone 8, one past the end.
    m_firstBone = places[bones];
    m_lastBone = m_firstBone + all.size();
    for (const Transform* bone : all) m_lisBoneName.push_back(bone->name());
  }

  for (size_t i = 0; i < components.size(); ++i) {
    // 2D figures are shown, hidden and coloured like all others.
    const bool flat = as<SpriteRenderer>(components[i]) || as<SkeletonRenderer>(components[i]);
    const eGOOComponent kind = flat ? eGOOComponent::eMeshRenderer : m_data->vComponentsData[i]->GooCompType();
    m_bHasAniamiton |= kind == eGOOComponent::eAnimation;
    if (!components[i] || kind == eGOOComponent::eUnsupportComponent) continue;
    const size_t node = places[&components[i]->transform()];
    // Leaves out what sits on the bones below the bone root, but not what sits on that root
    // itself. Without a skeleton both bounds are 0 and nothing is skipped here.
    if (node > m_firstBone && node < m_lastBone) continue;
    const std::vector<Component*>& all = components[i]->object().components();
    m_parts.push_back({node, size_t(std::ranges::find(all, components[i]) - all.begin()), kind});
  }
  // Brings the parts of a node together, so that Clone looks its record up once; stable, so that
  // within a node the later component of the file still overwrites the earlier.
  std::ranges::stable_sort(m_parts, {}, &Part::node);

  const JointInstanceBundle& skeleton = m_objects.bJointInst;
  for (const SplitReferInJointConstructor& reference : m_data->vReferInJointConstructor) {
    if (m_data->nBoneRootId == -1) break;
    const Transform* bone = nullptr;  // those that hang on no root aren't made, and have the root's path
    for (size_t i = 0; i < skeleton.vBone.size() && !bone; ++i)
      if (skeleton.vPaths[i] == reference.sPath) bone = skeleton.vBone[i].get();
    if (bone)
      m_hanging.push_back({places[bone], reference.rPrefabRes, ""});
    else
      m_hanging.push_back({std::nullopt, reference.rPrefabRes, "找不到骨骼中的节点 (" + reference.sPath + ")"});
  }
  // Without its parent such a part isn't made at all, as no resource is kept with the fault. A
  // part without its bone, above, keeps its resource and is made standing alone.
  for (const SplitReferenceConstructor& reference : m_data->vReferenceConstructor) {
    const auto* parent = as<Transform>(m_objects.dInstantiatedObjects.get(reference.nParentId));
    if (parent)
      m_hanging.push_back({places[parent], reference.rPrefabRes, ""});
    else
      m_hanging.push_back({std::nullopt, nullptr, "找不到引用prefab挂接点 " + toText(reference.nParentId)});
  }
}

SceneObject* MasterCopy::Clone(int32_t layer) const {
  SceneObject& object = *clone(*m_root);
  std::vector<Transform*> nodes;
  nodes.reserve(m_nodes);
  Walk(object.transform(), nodes);

  GameObjectOption& option =
      GlobalConfig::Is2DGame() ? object.add<GameObjectOption2D>() : object.add<GameObjectOption>();
  option.setIsRoot(true);
  option._bHasAnyAnimation = m_bHasAniamiton;
  // The bone root takes the layer, the bones below it keep theirs. With a skeleton from 3 up to 8,
  // places 0 to 3 and those from 8 on are set.
  for (size_t i = 0; i < nodes.size(); ++i)
    if (i <= m_firstBone || i >= m_lastBone) nodes[i]->object().setLayer(layer);
  option.m_lisBoneName = m_lisBoneName;
  option.m_lisBone.assign(nodes.begin() + ptrdiff_t(m_firstBone), nodes.begin() + ptrdiff_t(m_lastBone));

  GAMEOBJECTOPTIONS* record = nullptr;
  const Transform* recorded = nullptr;
  for (const Part& part : m_parts) {
    SceneObject& node = nodes[part.node]->object();
    if (recorded != nodes[part.node]) {
      recorded = nodes[part.node];
      record = part.node == 0 ? &option.op() : option.CheckChild(node.name());
    }
    Component* component = node.components()[part.component];
    switch (part.kind) {
      case eGOOComponent::eAnimation:
        record->_ani = static_cast<Animation*>(component);
        break;
      case eGOOComponent::eMeshRenderer:
        record->_render = component->is<Renderer>() ? static_cast<Renderer*>(component) : node.get<Renderer>();
        if (const auto* filter = node.get<MeshFilter>()) record->_sharemesh = filter->sharedMesh();
        ++option._MeshNums;
        break;
      case eGOOComponent::eSkinMeshRenderer:
        record->_render = static_cast<Renderer*>(component);
        record->_sharemesh = static_cast<SkinnedMeshRenderer*>(component)->sharedMesh();
        ++option._MeshNums;
        break;
      case eGOOComponent::eParticleSystem:
        record->_particle = static_cast<ParticleSystem*>(component);
        record->_render = node.get<Renderer>();
        break;
      case eGOOComponent::eCustomAnimation:
        record->_cusAtor = option._ctrl = static_cast<CustomAnimationController*>(component);
        break;
      default:
        break;
    }
    if (record->_render) record->RememberLook();
  }

  EffectLODCollectExt::AddEffAtObj(object);  // what hangs on it has been counted by itself
  HangUp(nodes, layer, option);
  option.Optimize();
  return &object;
}

void MasterCopy::HangUp(const std::vector<Transform*>& nodes, int32_t layer, GameObjectOption& option) const {
  // A template that hangs on itself, directly or through others, comes back here while the flag is
  // still set; the inner call logs it and hangs nothing, which ends the circle.
  if (m_bHangs) return LDebug::Error("the template " + m_root->name() + " hangs on itself");
  const Mark mark{m_bHangs = true};
  for (const Hanging& hanging : m_hanging) {
    if (!hanging.fault.empty()) LDebug::Error(hanging.fault);
    if (!hanging.what || !hanging.what->IsLoaded()) continue;
    SceneObject* hung = InstanceAs<SceneObject>(hanging.what->InstantiateGameObject(layer));
    ++GlobalConfig::s_RenderObjectNums;
    if (hanging.node) hung->transform().setParent(nodes[*hanging.node], Transform::Keep::Local);
    hung->setActive(true);  // wakes with the whole
    if (auto* nested = hung->get<GameObjectOption>()) {
      nested->setIsRoot(false);
      option._nextOri.push_back(nested);
    }
  }
}

void MasterCopy::ReleaseParts(const Value& whole) const {
  if (m_bHangs) return;
  const Mark mark{m_bHangs = true};
  for (const Hanging& hanging : m_hanging)
    if (hanging.what && hanging.what->IsLoaded()) hanging.what->ReleasePart(whole);
}

// Parts without a parent aren't reached by destroying the instance, so they are ended one by one.
// The inner call comes first, while the part's own list can still be read; a part that is gone
// already is skipped.
void MasterCopy::End(SceneObject& instance) {
  const auto endLoose = [](auto& self, const GameObjectOption& option) -> void {
    for (const Ref<GameObjectOption>& part : option._nextOri) {
      if (!part) continue;
      self(self, *part);
      if (!part->transform().parent()) destroy(&part->object());
    }
  };
  if (const auto* option = instance.get<GameObjectOption>()) endLoose(endLoose, *option);
  destroy(&instance);
}

}  // namespace client
