/*
 * Plays effect combines under handles and decides whether one is shown, merely reports its hits
 * and ends, or is refused. A request passes from _CreateElementCombine through the lookup of its
 * definition, the resource check and the limits into a slot of m_slots, whose index is its handle.
 * SingletonUpdate then advances the slots frame by frame, and _DeleteElementCombine empties them
 * and gives back what was counted. Requests with a missing resource wait in a list instead and get
 * their callbacks in a later update. Callbacks may create or delete combines in turn, so slots and
 * counts are put in order before they run.
 */
#include "effects/combines/ElementCombineSingleton.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "effects/combines/ElementCombine.h"
#include "effects/records/DisplayRecords.h"
#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "effects/records/ElementCombineResource.h"
#include "effects/tracks/TrackParts.h"
#include "objects/animation/AEvent.h"
#include "objects/animation/AnimationEventNode.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/value.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

ElementCombineSingleton::ElementCombineSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eElementSingleton, eSingletonDeclare::eElementSingleton) {
  // Room for as many freed handles as there are slots, so that giving one back in
  // _DeleteElementCombine does not reallocate.
  m_lisEmptyPos.reserve(m_slots.size());
}

ElementCombineSingleton::~ElementCombineSingleton() = default;

void ElementCombineSingleton::describe(ClassOf<ElementCombineSingleton>& c) {
  c.name("ElementCombineSingleton").open("Inst", &Inst);
  c.open("AllowElementCombineNums", &ElementCombineSingleton::AllowElementCombineNums);
  FOR_SCRIPTS(_DeleteElementCombine, _ClearAllElementCombine, SetElementVisible, GetElementVisible,
              SetElementWorldHideState, GetElementCombineData, GetElementsNeedResIDs, GetElementName,
              _SetElementItemLimit, _SetElementGroupLimit, _ClearElementGroupLimit, GetCurHandleMax, GetListEmptyCount,
              GetSkillAnim);
  // The pointer given to scripts shares ownership of the whole record while it points at a part of
  // it, so the part stays valid as long as the script holds it.
  c.msg(
      "_GetElementRefHandleInfo", +[](ElementCombineSingleton& effects, int32_t id) {
        const auto record = effects.definitionOrLog(id);
        return record ? std::shared_ptr<ELEMENTCOMBINE_SUB_DATA>(record, &record->_subData) : nullptr;
      });
}

// --- Start and exit

void ElementCombineSingleton::InitSingleton() {
  PoolManager::Inst()->RegObjectPool(ePoolObjectType::eElementLocation,
                                     std::make_unique<Pool<ElementCombineLocation>>(ElementCombineLocation::kPoolSize));
  ResourceSingleton::Inst()->RegManager<ElementCombineResource>(eResType::eElement, "element", ResourceManager::kKeep);
  for (const int32_t event : {AEvent::s_SkillEvent1, AEvent::s_SkillEvent2, AEvent::s_SkillEvent3})
    AEvent::RegSpecialEvent(event, bind<&GetSkillAnim>());
  // Without this registration limitOf finds no items, and JudgeItemGroupLimit then limits nothing.
  if (GlobalConfig::s_EngineMode == 0)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eElementInfo, "elementinfo", ElementLimitConfigCsv::CreateCSV);
}

void ElementCombineSingleton::OnEngineInitedAndProLoadResLoaded() {
  // The three nodes are added together, so finding the first is enough to know that they are there
  // and must not be added twice.
  if (AnimationEventNode::Find(AEvent::s_SkillEvent1)) return;
  const auto add = [](int32_t id, const char* name, int32_t sameBreak, float protectedTime) {
    const auto node = std::make_shared<AnimationEventNode>();
    node->m_AnimEventID = id;
    node->m_strName = name;
    node->m_sameBreak = sameBreak;
    node->m_fProtectedTime = protectedTime;
    node->m_endReturn = AnimationEventNode::kToRoot;
    node->m_uBreakLevel = 2;
    node->m_fLife = 5;
    AnimationEventNode::AddExrAnimationNode(node);
  };
  add(AEvent::s_SkillEvent1, "技能阶段1出招", AnimationEventNode::kKeep, 0.2f);
  add(AEvent::s_SkillEvent2, "技能阶段2循环", AnimationEventNode::kReplay, 1);
  add(AEvent::s_SkillEvent3, "技能阶段3收招", AnimationEventNode::kKeep, 0.2f);
}

int32_t ElementCombineSingleton::GetSkillAnim(int32_t eventId, const Value& data) {
  // The animation number is the event's data itself: 1203.0 becomes 1203. For other events the
  // data is not read.
  return AEvent::IsSkillEvent(eventId) ? truncate(data.number()) : 0;  // scripts' numbers are doubles
}

void ElementCombineSingleton::UnInitSingleton() {
  // The combines go first, because their callbacks may still ask for definitions or put further
  // requests on the waiting list that is emptied next.
  _ClearAllElementCombine(true, true);
  // Requests still waiting are given back to the pool without their callbacks being called.
  for (ElementCombineLocation* request : std::exchange(m_resUnExitsRecoverLocation, {}))
    PoolManager::Inst()->Delete(request);
  if (s_ElementCombineResource)
    ResourceSingleton::Inst()->UnLoadResource(std::exchange(s_ElementCombineResource, nullptr));
}

// --- Playing

static bool isNumber(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

// Each return of 0 comes before the request is written to or stored, which is why it can stay the
// caller's. From the waiting list or the slot onwards it belongs to this class and the combine.
uint32_t ElementCombineSingleton::_CreateElementCombine(ElementCombineLocation* request, bool bAutoDelete) {
  // A position that is infinite or not a number is turned away here, before it can reach the
  // combine's tracks.
  if (!request || request->_uElementCombineID == 0 || !isNumber(request->_vSrcPos) || !isNumber(request->_vDestPos) ||
      !isNumber(request->_vDropItemPos))
    return 0;
  const auto record = definitionOrLog(request->_uElementCombineID);
  if (!record) return 0;
  if (GlobalConfig::s_bElementCheckResIsExits && !_JudgeAllResourceIsExist(*record, request)) {
    m_resUnExitsRecoverLocation.push_back(request);
    // This value lies just past the last slot, so find() answers null for it and later calls with
    // this handle do nothing.
    return request->_uHandleID = ELEMENT_GLOBAL_DATA::RES_UNEXITS_FLAGID;
  }
  const bool important = request->_ImportElementCombine;
  // Important combines pass this limit and the ones below, though they are counted in
  // ms_ElCombineNums like the others.
  if (!important && ms_ElCombineNums > EngineQualitySet::s_MaxSameTimeCreatedEleNum) return 0;
  // The handle is taken before the limits are asked: JudgeItemGroupLimit raises counts that are
  // lowered again on deletion, and a refusal after it would leave them raised.
  const uint32_t handle = takeHandle();
  if (handle == 0) return 0;

  request->_uHandleID = handle;
  // The order of the conditions matters. JudgeItemGroupLimit counts the request as it judges it,
  // so it is not reached for important requests or when the limit of the quality level already
  // decides.
  request->_bIsLimitState =
      !important && (ms_AllowElementCombineNums >= EngineQualitySet::s_MaxTheSameTimeElementCombineNums ||
                     JudgeItemGroupLimit(*request, *record));
  const auto combine = std::make_shared<ElementCombine>(handle, *request, record);
  // Slot and counts are filled in before Start, so a callback that runs in it can find or delete
  // the combine by its handle. The local pointer keeps the object alive until Start returns.
  m_slots[handle] = {combine, bAutoDelete};
  count(*combine, 1);
  combine->Start();
  return handle;
}

// Freed handles are used before new ones. With 1 to 3 in use, deleting 2 and then 3 leaves the
// list at 2, 3 and the maximum at 1; the next calls give 3, then 2, then 4. When the list is
// empty, the handles up to the maximum are therefore all taken, and the next one up is free. 0 is
// never given and means that none is left.
uint32_t ElementCombineSingleton::takeHandle() {
  if (m_lisEmptyPos.empty()) return m_nCurEmptyMax + 1 < m_slots.size() ? ++m_nCurEmptyMax : 0;
  const uint32_t handle = m_lisEmptyPos.back();
  m_lisEmptyPos.pop_back();
  // A handle from the list may lie above the maximum, which sinks when the highest combines are
  // deleted. The loops over the slots stop at the maximum and would miss it otherwise.
  m_nCurEmptyMax = std::max(m_nCurEmptyMax, handle);
  return handle;
}

// Called with 1 on creation and -1 on deletion. The importance, the weight and the limit state
// must be the same both times, or the totals drift.
void ElementCombineSingleton::count(const ElementCombine& combine, int32_t more) {
  const ElementCombineLocation& request = combine.GetLocation();
  ms_ElCombineNums += more;
  if (request._ImportElementCombine) ms_ImportantELCombineNum += more;
  if (combine.GetWeight() > 0 && !request._bIsLimitState) ms_AllowElementCombineNums += more;
}

void ElementCombineSingleton::_DeleteElementCombine(uint32_t handle, bool toTargetState) {
  // Covers handle 0, handles past the slots and combines already deleted, so deleting twice does
  // no harm to the counts.
  if (!find(handle)) return;
  // The books are right before any callback runs.
  const std::shared_ptr<ElementCombine> combine = std::exchange(m_slots[handle], {}).combine;
  count(*combine, -1);
  ReleaseItemGroupLimit(combine->GetLocation());
  // From here on the handle can be given out again, even by a callback of the Destroy below.
  m_lisEmptyPos.push_back(handle);
  while (m_nCurEmptyMax > 0 && !find(m_nCurEmptyMax)) --m_nCurEmptyMax;
  combine->Destroy(toTargetState);
}

void ElementCombineSingleton::_ClearAllElementCombine(bool bInCludeUnAutoDestroy, bool toTargetState) {
  // The maximum is read anew in each round, since it sinks while the highest handles are being
  // freed.
  for (uint32_t handle = 1; handle <= m_nCurEmptyMax; ++handle)
    if (bInCludeUnAutoDestroy || m_slots[handle].autoDelete) _DeleteElementCombine(handle, toTargetState);
}

void ElementCombineSingleton::SetElementVisible(uint32_t handle, bool visible) {
  if (ElementCombine* combine = find(handle)) combine->SetVisible(visible);
}

bool ElementCombineSingleton::GetElementVisible(uint32_t handle) const {
  // A handle that names no combine counts as visible.
  return !find(handle) || find(handle)->GetVisible();
}

void ElementCombineSingleton::SingletonUpdate(float fTime, float fDTime) {
  // What their callbacks ask for in turn waits for the next frame.
  for (ElementCombineLocation* request : std::exchange(m_resUnExitsRecoverLocation, {})) {
    // A failing callback ends the calls for its own request only; the request still goes back to
    // the pool, and the other requests and the slots get their turn.
    try {
      _RecoverResUnExitsLocation(*request);
    } catch (const std::exception& e) {
      logException("in the effect combine " + toText(request->_uElementCombineID), e);
    }
    PoolManager::Inst()->Delete(request);
  }
  for (uint32_t handle = 1; handle <= m_nCurEmptyMax; ++handle) {
    // The copy keeps the combine alive if a callback deletes it during its own update. The handle
    // may even have been given to a new combine by then, so the slot is compared with the copy
    // before anything is deleted.
    const Slot slot = m_slots[handle];
    if (slot.combine && slot.combine->UpdateElementCombine(fTime, fDTime) && slot.autoDelete &&
        m_slots[handle].combine == slot.combine)
      _DeleteElementCombine(handle, true);
  }
}

// The callbacks of a combine that plays to its end at once.
void ElementCombineSingleton::_RecoverResUnExitsLocation(ElementCombineLocation& request) {
  // If the definition has gone in the meantime, the end of the whole combine is still reported, so
  // the caller does not wait for it forever.
  if (const auto record = GetElementCombineData(request._uElementCombineID))
    for (int32_t i = 0; i < int32_t(record->_listElement.size()); ++i) {
      const ELEMENTDATA& element = *record->_listElement[size_t(i)];
      const eElementType type = element._eType;
      // -1 stands for an element without a hit time.
      if (element._nBeAttackTime != -1) request._ElementConfigTimeHitTarget(request._uHandleID, request, i, type);
      // An animation reports the end of its skill event, and another element reports a hit if it
      // has no valid end time. Whichever it was, the end of its track follows.
      if (type == eElementType::eAniamtion)
        request._SrcSkillAnimEventEnd({}, request._useCallIDSkillAnimEvent);
      else if (element.EndTimeIsInvalid())
        request._ElementHitTarget(request._uHandleID, request, i, type);
      request._ElementItemTrackEnd(i, request, type);
    }
  request._ElementCombineEnd(request);
}

// --- The definitions

ElementCombineResource* ElementCombineSingleton::GetElementCombineResource() {
  if (!s_ElementCombineResource) {
    ResourceSingleton& resources = *ResourceSingleton::Inst();
    const ResourcePtr resource = resources.GetResource(DataConfig::s_ElementCombineResID);
    if (resource && resource->IsLoaded())
      s_ElementCombineResource = std::dynamic_pointer_cast<ElementCombineResource>(resource);
    // A resource that is not loaded yet, or is of another type, is handed back at once. Nothing is
    // kept then, and the next call tries again.
    if (resource && !s_ElementCombineResource) resources.UnLoadResource(resource);
  }
  return s_ElementCombineResource.get();
}

std::shared_ptr<ELEMENTCOMBINE_DATA> ElementCombineSingleton::GetElementCombineData(int32_t id) {
  const ElementCombineResource* all = GetElementCombineResource();
  return all ? all->GetElementCombineData(id) : nullptr;
}

std::shared_ptr<ELEMENTCOMBINE_DATA> ElementCombineSingleton::definitionOrLog(int32_t id) {
  auto record = GetElementCombineData(id);
  if (!record) LDebug::Error("ElementData can not find ID:", id);
  return record;
}

std::string ElementCombineSingleton::GetElementName(int32_t id) {
  const auto record = definitionOrLog(id);
  return record ? record->_strDesc : "";
}

// The pointer reaches into the record and does not keep it alive, unlike the one that scripts get,
// so use it at once and do not store it.
const ELEMENTCOMBINE_SUB_DATA* ElementCombineSingleton::_GetElementRefHandleInfo(int32_t id) {
  const auto record = definitionOrLog(id);
  return record ? &record->_subData : nullptr;
}

bool ElementCombineSingleton::_GetElementAnimationInfo(int32_t id, ELEMENT_ANIMATION_INFO_DATA& info) {
  const auto record = definitionOrLog(id);
  return record && record->_bHasDisplayAnim && info.GetAnimationInfo(*record);
}

// Unknown numbers are passed over without a log entry. A resource that several elements show
// appears several times in the result.
std::vector<int32_t> ElementCombineSingleton::GetElementsNeedResIDs(const std::vector<int32_t>& ids) {
  std::vector<int32_t> resources;
  for (const int32_t id : ids)
    if (const auto record = GetElementCombineData(id))
      for (const auto& element : record->_listElement)
        if (const auto* shown = dynamic_cast<const RESOURCE_ELEMENTDATA*>(element.get());
            shown && shown->_bEnable && shown->_uResID != 0 && shown->_eType != eElementType::eSound)
          resources.push_back(shown->_uResID);
  return resources;
}

bool ElementCombineSingleton::_JudgeElementResIsSafe(int32_t id, const ElementCombineLocation* request) {
  // Number 0 and unknown numbers give true, as there is no element whose resource could be
  // missing.
  const auto record = id == 0 ? nullptr : definitionOrLog(id);
  return !record || _JudgeAllResourceIsExist(*record, request);
}

static void warnOfResource(const ELEMENTCOMBINE_DATA& record, const std::string& what) {
  if (GlobalConfig::s_bElementCheckResLogError) LDebug::Warning("effect combine ", record._uID, ": " + what, 2);
}

static bool hasAnimation(const ELEMENTCOMBINE_DATA& record, const ANIMATION_ELEMENTDATA& element,
                         const ElementCombineLocation& request) {
  const uint32_t handle = element._bPosBindSource ? request._uHandleSrc : request._uHandleDest;
  const DisplayObjectVx* display = TrackDisplay(handle).get();
  // No display was asked for if the handle is 0, and the check passes. A handle whose display
  // cannot be found makes it fail.
  if (!display) return handle == 0;
  const int32_t model = display->DisplayConfig()._uResID;
  const auto table = ObjectAnimationResidCsv::Table();
  const OBJECTANIMTION* clips = table->GetObjectAnimResIDCSV(model);
  const int32_t clip = clips ? clips->ResIdOf(element._uAnim) : 0;
  if (clip != 0 && ResourceSingleton::Inst()->HasResource(clip)) return true;
  warnOfResource(record, "an animation is missing (display " + toText(display->GetDisplayID()) + ", model " +
                             toText(model) + ", animation " + toText(element._uAnim) +
                             (clip == 0 ? ")，自动跳过播放" : ", resource " + toText(clip) + ")"));
  // A model without an entry for this animation does not hold back the combine, as the animation
  // is just skipped. A clip that is listed but not installed does.
  return clip == 0;
}

bool ElementCombineSingleton::_JudgeAllResourceIsExist(const ELEMENTCOMBINE_DATA& record,
                                                       const ElementCombineLocation* request) {
  // Just successes are remembered. A combine that failed is examined again on its next request.
  if (m_allResourceIsExist.contains(record._uID)) return true;
  for (const auto& element : record._listElement) {
    if (const auto* shown = dynamic_cast<const RESOURCE_ELEMENTDATA*>(element.get())) {
      if (const int32_t id = shown->GetRealResID(request); id != 0 && !ResourceSingleton::Inst()->HasResource(id)) {
        warnOfResource(record, "the resource " + toText(id) + " is missing");
        return false;
      }
    } else if (const auto* animation = dynamic_cast<const ANIMATION_ELEMENTDATA*>(element.get())) {
      // Without a request there are no displays to look at, so animations go unchecked.
      if (request && !hasAnimation(record, *animation, *request)) return false;
    }
  }
  // Where a display plays an animation, the answer depends on the models in the request and cannot
  // be kept for the combine.
  if (!record._bHasDisplayAnim) m_allResourceIsExist.insert(record._uID);
  return true;
}

// --- Limits

// None in tools. An update brings another one.
static std::shared_ptr<ElementLimitConfigCsv> limitTable() {
  return CsvWrapperManager::Inst()->GetOrCreateCsv<ElementLimitConfigCsv>(eAllCSV::eElementInfo);
}

static std::shared_ptr<ELEMENTITEMLIMITDATA> limitOf(int32_t id) {
  const auto table = limitTable();
  return table ? table->m_itemInfo.get(id) : nullptr;
}

// Returns true when the combine must play in limit state. What it counts is noted in the request,
// for ReleaseItemGroupLimit to take back. A combine without a weight, outside the main world or
// without a row in the table is neither limited nor counted.
bool ElementCombineSingleton::JudgeItemGroupLimit(ElementCombineLocation& request, const ELEMENTCOMBINE_DATA& record) {
  if (record._creatNumWeight == 0 || !GlobalConfig::s_bElementOpenGroupLimit ||
      request._WorldType != eWorldType::eTrueWorld)
    return false;
  const auto item = limitOf(request._uElementCombineID);
  if (!item) return false;
  // With a limit of 3, the plays that find 0, 1 and 2 go on and raise the count; the next finds 3
  // and is limited.
  if (item->_hasCreatNum >= item->_limitNum) return true;
  ++item->_hasCreatNum;
  request._oAddToItemData = item;

  // Group numbers of 0 or less mean no group, and a group for which no limit was ever set has no
  // entry and does not limit.
  const auto group = item->_group > 0 ? m_groupLimit->get(item->_group) : nullptr;
  if (!group) return false;
  if (group->_hasCreatNum >= group->_limitNum) return true;
  ++group->_hasCreatNum;
  request._oAddToGroupData = group;
  return false;
}

void ElementCombineSingleton::ReleaseItemGroupLimit(ElementCombineLocation& request) {
  // The request holds the very item that it raised, so the right count sinks even if the table was
  // replaced meanwhile. Clearing the pointer makes a second release harmless.
  if (const auto item = std::exchange(request._oAddToItemData, nullptr)) --item->_hasCreatNum;
  if (const auto group = std::exchange(request._oAddToGroupData, nullptr)) --group->_hasCreatNum;
}

void ElementCombineSingleton::_SetElementItemLimit(int32_t id, int32_t limit) {
  if (const auto item = limitOf(id)) item->_limitNum = limit;
}

void ElementCombineSingleton::_SetElementGroupLimit(int32_t group, int32_t limit) {
  if (group < 0) return LDebug::Log("请输px入有效的元素px分组ID!!");
  // An existing entry keeps its count. If 4 plays are counted and the limit falls to 2, they go
  // on, and three must end before another is shown.
  std::shared_ptr<ELEMENTGROUPDATA>& entry = (*m_groupLimit)[group];
  if (!entry) entry = std::make_shared<ELEMENTGROUPDATA>(ELEMENTGROUPDATA{._group = group});
  entry->_limitNum = limit;
}

void ElementCombineSingleton::_ClearElementGroupLimit(int32_t group) {
  // The entries stay in the map, because living requests hold them and their counts must go on.
  for (const auto& [number, entry] : *m_groupLimit)
    if (group <= 0 || number == group) entry->_limitNum = INT32_MAX;
}

bool ElementCombineSingleton::_GetCurrentElementPlayInfo(ELEMENT_PLAY_INFO& info, bool detailInfo) const {
  const auto table = limitTable();
  if (!table) {
    LDebug::Error("请运行游戏，或等引擎初始化完px毕后在调用接口");
    return false;
  }
  // The item map is handed out with shared ownership of its table, so it outlives a replacement of
  // the table. On failure above, info is left as it was.
  info = {ms_ElCombineNums, ms_AllowElementCombineNums, m_groupLimit, {table, &table->m_itemInfo}};
  return true;
}

}  // namespace client
