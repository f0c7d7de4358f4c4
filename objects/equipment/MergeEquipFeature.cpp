/*
 * Draws a model as one merged object. The parts of the base model go to EquipmentCombineManager
 * for a first merge; later pieces are collected in m_gathered as they load, move to m_sent when
 * they are handed over, and count as worn when the merge reports back. m_bMatCanMerge decides
 * whether a request takes this path or that of EquipFeature. ResetObject leaves the merging path
 * and shows the separate parts again, be it after a failed first merge, for a new display or at
 * the end.
 */
#include "objects/equipment/MergeEquipFeature.h"

#include <utility>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/equipment/EquipmentCombineManager.h"
#include "objects/features/ShaderFeatures.h"
#include "platform/base/number.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/registry/registry.h"

namespace client {

// What the model's option calls the merged object.
static constexpr const char* MERGE_CHILD_NAME = "merge_child_name";

bool MergeEquipFeature::InitSelf() {
  m_disyplayobject.SetMergeOver(false);
  m_con.AddCondition(bind<&MergeEquipFeature::MergeOver>(this));
  return true;
}

// The first merge waits for pieces, but not for ever.
bool MergeEquipFeature::MergeOver() const {
  // For a model that can be merged the merged object is enough; one that can't must also have its
  // changes behind it.
  return m_disyplayobject.GetMergeOver() && (m_bMatCanMerge || ChangeOver());
}

// The first merge

void MergeEquipFeature::OnDisplayBaseInited() {
  // The parts are merged as they are by themselves.
  auto* xRay = m_disyplayobject.findFeature<XRayFeature>();
  if (xRay) xRay->ReSetSahders();
  if (auto* outline = m_disyplayobject.findFeature<OutlineFeature>()) outline->PutOff();

  // Cleared before the base call and not after it, so that callbacks which CallOnChanged notes
  // during that call are kept.
  m_early.clear();
  EquipFeature::OnDisplayBaseInited();
  EquipParts nodes;
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) nodes.push_back(node);
  if (m_model) ChangeToMulti();
  // This reads the first part's shared material, so it stands between ReSetSahders above and
  // SetShaders below.
  m_bMatCanMerge = canMerge(nodes);
  m_disyplayobject.SetMergeOver(!m_bMatCanMerge);
  if (xRay) xRay->SetShaders();
  if (!m_bMatCanMerge) return;

  // Stays at 1 while merging is on; ResetObject puts it back to kParts.
  m_loadsAFrame = 1;
  if (!m_disyplayobject.IsCreated()) m_model->setActive(false);  // whoever is seen already stays so
  // While pieces are still on their way, bWaitChange is true and a new task may wait up to 10
  // seconds instead of 0.48; sendPieces ends that wait early. The UV mode is 1 for names that
  // begin with "pre_ac" or "pre_mf", otherwise 0.
  EquipmentCombineManager::Inst()->CombineInitSuit(
      m_object->GetObjectHandle(), std::move(nodes), option()->m_lisBoneName, option()->m_lisBone,
      bind<&MergeEquipFeature::OnCombineInitMeshDone>(this), eEquipmentCombineTaskPriority::eHigh, !ChangeOver(),
      GetModeUVByName(m_object->GetName()));
}

bool MergeEquipFeature::canMerge(const EquipParts& nodes) const {
  // At least two parts are needed, and the first one speaks for all: only its renderer, mesh and
  // material are looked at. The caller has left out empty nodes, so front() can be used directly.
  const auto* first = nodes.size() < 2 ? nullptr : nodes.front()->get<SkinnedMeshRenderer>();
  if (!first || !first->sharedMesh() || !first->sharedMaterial()) return false;
  if (CustomMatDataSet::CanMerge(*first->sharedMaterial())) return true;
  LDebug::Error("形象有" + toText(nodes.size()) + "个部位,使用shader(" + first->sharedMaterial()->shader().name() +
                "), 需替换" + std::string(CustomMatDataSet::s_strShaderName) + "才能合并");
  return false;
}

void MergeEquipFeature::OnCombineInitMeshDone(SceneObject* obj) {
  if (obj && m_model) {
    takeIntoUse(*obj);
    if (Animation* player = option()->op()._ani.get()) player->culling = AnimationCulling::ByRenderers;
    // Those who were told of a separate part before the first merge now hear of the merged object.
    // Parts with a newer piece in m_sent are left to _OnCombimeMeshDone, which tells that piece's
    // own callback.
    for (const auto& [n, onChanged] : m_early)
      if (!m_sent.contains(n)) onChanged(obj, n);
    return _OnCombimeMeshDone(obj);
  }
  destroy(obj);
  // Without a merged object or a model, the pieces are saved before ResetObject clears both maps.
  // std::map::merge keeps the entries that are already there, so if part 1 is in both, the
  // gathered piece, which is the newer, stays.
  Pieces pieces = std::move(m_gathered);
  pieces.merge(m_sent);
  ResetObject();
  // m_bMatCanMerge is false by now, so these requests go the way of EquipFeature and put the
  // pieces on one by one. A part that already has a request of its own keeps that.
  for (const auto& [n, piece] : pieces)
    if (Part& part = m_parts[size_t(n)]; !part.request)
      _ChangeEquipment(part, {.id = piece.suit->res().id(), .onChanged = piece.onChanged, .look = part.look});
}

// It looks like the parts did, and from now on the model's option changes it with all else.
void MergeEquipFeature::takeIntoUse(SceneObject& obj) {
  m_mergeGameObject = &obj;
  obj.setLayer(m_model->layer());
  obj.transform().setParent(&m_model->transform(), Transform::Keep::Local);
  auto& renderer = *obj.get<SkinnedMeshRenderer>();
  option()->ChangeOwnLook([&] {
    GAMEOBJECTOPTIONS& record = *option()->CheckChild(MERGE_CHILD_NAME);
    record._render = &renderer;
    record.RememberLook();

    const Renderer* body = m_vSuit[eBoneName::ePart_body]->get<Renderer>();
    if (!body || !body->sharedMaterial()) return;
    const Color color = body->sharedMaterial()->color();
    record.SetColor(Vec4(color));
    if (color.a < 1) record.SetAlphaWithShader(color.a);
    renderer.grey = body->grey;
    renderer.sortingOrder = body->sortingOrder;
    renderer.setEnabled(body->enabled());
  });
  // The parts are only hidden, since ResetObject shows them again when the merging ends.
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) node->setActive(false);
  // OnDisplayBaseInited may have hidden the model; it appears now only if its engine object is
  // active.
  m_model->setActive(m_object->IsActive());
  m_disyplayobject.SetMergeOver(true);
}

// Changes

void MergeEquipFeature::_ChangeEquipment(Part& part, Request wanted) {
  m_bMatCanMerge ? request(part, std::move(wanted)) : EquipFeature::_ChangeEquipment(part, std::move(wanted));
}

// The piece is merged again as it looks now, or the one that is on its way.
void MergeEquipFeature::OnLookTold(Part& part) {
  if (!m_bMatCanMerge) return EquipFeature::OnLookTold(part);
  const Piece* piece = coming(part);
  // The new piece will replace a gathered one of the same part, so the callback of that one goes
  // along with the request.
  request(part, {.id = wornBy(part), .onChanged = piece ? piece->onChanged : nullptr, .look = part.look});
}

const MergeEquipFeature::Piece* MergeEquipFeature::coming(const Part& part) const {
  // m_gathered comes first because its pieces are newer than those already handed over.
  for (const Pieces* pieces : {&m_gathered, &m_sent})
    if (const auto piece = pieces->find(part.slot - kFirstPart); piece != pieces->end()) return &piece->second;
  return nullptr;
}

const SuitResource& MergeEquipFeature::wears(const Part& part) const {
  const Piece* piece = coming(part);
  return piece ? piece->suit->res() : part.worn;
}

void MergeEquipFeature::OnSuitResourceLoaded(const SuitResource& suit) {
  if (!m_bMatCanMerge) return EquipFeature::OnSuitResourceLoaded(suit);
  // One instance serves all the pieces taken from this suit, and shared ownership keeps it until
  // the last of them is dropped.
  const auto instance = std::make_shared<SuitInstance>(suit);
  GameObjectHelper::SuitParts nodes;
  if (instance->obj()) GameObjectHelper::FindAllSuitPart(*instance->obj(), nodes);
  for (Part& part : m_parts)
    if (const std::optional<Request> request = takeRequest(part, suit); request && nodes[part.slot]) {
      const SceneObject& node = *nodes[part.slot];
      part.look = request->look;
      showColors(node, part.look);
      if (auto* renderer = node.get<Renderer>(); renderer && part.look.material)
        renderer->setMaterial(*part.look.material);
      m_gathered[part.slot - kFirstPart] = {instance, nodes[part.slot], request->onChanged};
    }
  sendPieces();
}

// Also none: the first merge may be waiting for a piece that won't come.
void MergeEquipFeature::sendPieces() {
  // Pieces wait here until no change is outstanding, so that they share one merge. An empty set
  // goes out only while there is no merged object: it adds no part, but makes a waiting first
  // merge due at once.
  if (!m_bMatCanMerge || !ChangeOver() || (m_gathered.empty() && m_mergeGameObject)) return;
  EquipChanges changes;
  for (auto& [n, piece] : std::exchange(m_gathered, {})) {
    changes[n] = piece.node;
    // The change holds just the node; m_sent keeps the suit instance behind it until the merge has
    // reported back.
    m_sent[n] = std::move(piece);
  }
  EquipmentCombineManager::Inst()->CombineChangeSuit(m_object->GetObjectHandle(), changes,
                                                     bind<&MergeEquipFeature::_OnCombimeMeshDone>(this));
}

void MergeEquipFeature::_OnCombimeMeshDone(SceneObject* obj) {
  if (!m_model) return;
  if (obj) {
    option()->GetChildByName(MERGE_CHILD_NAME)->_sharemesh = obj->get<SkinnedMeshRenderer>()->sharedMesh();
    m_disyplayobject.look().SetMaterialPropertys();
    m_disyplayobject.look().RefreshShadow();
  }
  // Pieces that came while this merge ran are still needed.
  if (EquipmentCombineManager::Inst()->IsWaiting(m_object->GetObjectHandle())) return;
  // m_sent is emptied before the callbacks run, as they may ask for new pieces. If the merge gave
  // no object, the pieces are let go and worn stays as it was.
  for (const auto& [n, piece] : std::exchange(m_sent, {})) {
    if (!obj) break;
    m_parts[size_t(n)].worn = piece.suit->res();
    CallOnChanged(piece.onChanged, obj, m_parts[size_t(n)].slot);
  }
}

void MergeEquipFeature::CallOnChanged(const OnEquipChanged& onChanged, SceneObject* obj, eBoneName slot) {
  // Before the first merge the callback is also noted, to be called again with the merged object.
  // The number passed on is 0 to 4 for merged equipment and -1 for a separate part.
  if (!m_bMatCanMerge) m_early[slot - kFirstPart] = onChanged;
  onChanged(obj, m_bMatCanMerge ? slot - kFirstPart : -1);
}

// The end

void MergeEquipFeature::ResetObject() {
  // Several paths to the end call this, so the flag lets the work happen once. It is false before
  // anything else runs, which sends later requests to EquipFeature.
  if (!std::exchange(m_bMatCanMerge, false)) return;
  // Removed first, so that no merge reports back for pieces that are dropped below. The manager
  // itself may be gone already.
  if (auto* manager = EquipmentCombineManager::Inst()) manager->RemoveTaskByHandle(m_object->GetObjectHandle());
  m_gathered.clear();
  m_sent.clear();
  m_loadsAFrame = kParts;
  m_disyplayobject.SetMergeOver(true);
  // The option's record points to the merged renderer, so it goes before that object does.
  if (option()) option()->RemoveChildByName(MERGE_CHILD_NAME);
  destroyNow(m_mergeGameObject);
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) node->setActive(true);
  if (m_model) m_model->setActive(m_object->IsActive());
}

bool MergeEquipFeature::ResetFeatureBegin(int32_t uDisplayID) {
  ResetObject();
  // ResetObject has just set this to true if merging was on; the new display has yet to reach that
  // point, so the order matters.
  m_disyplayobject.SetMergeOver(false);
  return EquipFeature::ResetFeatureBegin(uDisplayID);
}

void MergeEquipFeature::Destroy() {
  ResetObject();
  m_con.RemoveCondition(bind<&MergeEquipFeature::MergeOver>(this));
  EquipFeature::Destroy();
}

}  // namespace client
