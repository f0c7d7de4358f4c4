/*
 * Plays one cut: loads what it shows, builds its items, moves them through time and puts the
 * game's state back. LoadAllNeedResource comes first; Init then builds the items for one play,
 * CheckActive starts it when enough is loaded, and Update advances it until it answers false. Stop
 * reports the end and restores the fog, while Clear destroys the items, so a cut that stays loaded
 * can go through Init again. Calls into items, and those that report start and end, are guarded,
 * so an exception there doesn't break the sequence.
 */
#include "cutscenes/CutScenes.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "cutscenes/CutSceneFactory.h"
#include "cutscenes/CutScenesResource.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/items/CutSceneItem.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/log.h"
#include "platform/gfx/render/render_settings.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

constexpr float kFogStart = 200000, kFogEnd = 20000000;  // of a cut that wants none

// What goes wrong in an item or a callback must not keep the game from getting its camera back. False then.
bool guarded(const CutScenes& cut, auto call) {
  try {
    call();
    return true;
  } catch (const std::exception& e) {
    logException("in the cutscene " + cut.CutSceneName(), e);
    return false;
  }
}

}  // namespace

CutScenes::CutScenes(std::shared_ptr<CutScenesResource> res, CutSceneContextPtr context)
    : m_res(std::move(res)), m_original(m_res->Data()), mData(m_original), mNeedResList(m_original->GetResList()) {
  // Without a context the default one stays, since OnLoaded uses it unchecked. A single listed
  // resource that doesn't exist is enough to make the cut lost before anything is requested.
  if (context) mContext = std::move(context);
  for (const auto& [id, reliedOn] : mNeedResList) mActivePermition &= ResourceSingleton::Inst()->HasResource(id);
}

CutScenes::~CutScenes() {
  // The items go first, while the resources they were built from are still held.
  Clear();
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  for (const auto& [id, res] : mAllRes) resources.UnLoadResource(res, bind<&CutScenes::OnLoaded>(this));
  resources.UnLoadResource(m_res);
}

int32_t CutScenes::ID() const { return m_res->ResID(); }
std::string CutScenes::CutSceneName() const { return m_res->GetOrgName(); }

// Its resources

ResourcePtr CutScenes::Ask(int32_t id, const OnResourceLoaded& loaded, int32_t weight) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // A failed resource is forgotten first, so that the request loads it again and doesn't meet the
  // old failure.
  if (ResourceManager* manager = resources.GetManager(resources.GetResourceType(id))) manager->DropFailed(id);
  return resources.LoadResourceByID(id, loaded, weight);
}

void CutScenes::LoadAllNeedResource(Delegate<void()> allLoaded) {
  // Stored before the requests, as the last resource may be there already and OnAllResLoaded then
  // runs within this call. The caller must hold the cut until this returns, because OnLoaded
  // protects it only for its own duration.
  m_allLoaded = std::move(allLoaded);
  if (!mActivePermition) return;
  if (mNeedResList.empty()) return OnAllResLoaded();
  for (const auto& [id, reliedOn] : mNeedResList) {
    const ResourcePtr res = Ask(id, bind<&CutScenes::OnLoaded>(this), 2);
    // A null answer is recorded too: IsLost finds it there if the cut relies on that resource.
    mAllRes[id] = res;
    if (!res)
      LDebug::Error("CutScenes.LoadAllNeedResource invalid resID = ", id);
    else if (res->IsLoaded())
      OnLoaded(res);
  }
}

void CutScenes::OnLoaded(const ResourcePtr&) {
  const auto self = shared_from_this();  // those who are told may release it
  ++mLoadedResCount;
  // Held separately, so the context survives even if its callback gives the cut another. When the
  // second of three resources arrives, the callback gets 2 and 3.
  const CutSceneContextPtr told = mContext;
  told->funOnResLoaded(told->mCallBackCutID, told->mCallBackResLoadedID, mLoadedResCount, int32_t(mNeedResList.size()));
  if (IsAllResLoaded()) OnAllResLoaded();
}

void CutScenes::OnAllResLoaded() {
  // Emptied before the call, so one loading is reported once.
  std::exchange(m_allLoaded, {})();
  m_res->PreloadSounds();
}

bool CutScenes::IsAllRelyResLoaded() const {
  // Resources the cut doesn't rely on are passed over: with a loaded figure it relies on and an
  // effect still loading that it doesn't, this is true.
  return std::ranges::all_of(
      mAllRes, [&](const auto& one) { return !mNeedResList.get(one.first) || (one.second && one.second->IsLoaded()); });
}

bool CutScenes::IsLost() const {
  // One that is still loading isn't lost, and neither is a cut whose only failures are resources
  // it doesn't rely on.
  return !mActivePermition || std::ranges::any_of(mAllRes, [&](const auto& one) {
    const auto& [id, res] = one;
    return mNeedResList.get(id) && (!res || (res->IsLoadEnd() && !res->IsLoaded()));
  });
}

// Playing

void CutScenes::Init(CutSceneContextPtr context) {
  // The items of the last play must go before mData is replaced below, because they were made from
  // its records.
  Clear();
  mContext = std::move(context);
  std::optional<CutSceneCtrlData> ctrl;
  if (mContext->mbUseCtrlData)
    ctrl = CutSceneCtrlData{mContext->mCutScenePivot, mContext->mOffset, mContext->mYRotAngle};
  else if (m_original->mbUseInnerCtrlData)
    ctrl = m_original->mInnerCtrlData;
  // The copy is made only when the placing differs from that of the last play, and from the
  // original each time, so shifts don't add up. A play without placing goes back to the original.
  if (std::exchange(mCtrlData, ctrl) != ctrl) {
    mData = ctrl ? m_original->Clone() : m_original;
    if (ctrl) mData->Modify(*ctrl);
  }

  for (const auto& record : mData->Items()) {
    Items& list = record->ItemType() == eCutSceneItemsType::eCSI_Element ? m_elementList : m_listCSItem;
    list.push_back(CutSceneFactory::CreateItem(*this, *record));
  }
  // The wait is measured from here and not from the start of loading, so CheckActive must be given
  // times of the same clock.
  mResWaitTimeStart = GlobalConfig::Time();
}

bool CutScenes::CheckActive(float fTime) {
  if (mbActive) return true;
  // No waiting time overrides these two: a missing UI root or a relied-on resource holds the cut
  // back however long it takes.
  if ((mData->mbHaveUIItem && !CutSceneStage::HasUIRoot()) || !IsAllRelyResLoaded()) return false;
  if (!IsAllResLoaded()) {
    const float waited = fTime - mResWaitTimeStart, patience = mContext->mResWaitTime;
    // A patience of 2 refuses at 1.9 seconds and starts at 2; a patience of 0 doesn't wait. Only
    // the default limit gives a warning when it runs out.
    if (patience < 0 ? waited <= cForceActiveTime : waited < patience) return false;
    if (patience < 0)
      LDebug::Warning(
          "CutScenes "
          "设置了资源预加载，但是超过px指定的最大时限后依然px没有加载完，直接px强制播放。需要检查资px源是否存在问题！"
          "  cForceActiveTime = ",
          cForceActiveTime);
  }
  Start();
  return true;
}

void CutScenes::Start() {
  m_CurrentTime = IsInLoop ? mData->CutSceneStartTime() : 0;
  // Set before any callback, so one that pauses the cut from there finds it active.
  mbActive = true;
  mbPause = false;
  guarded(*this, [&] { CutScenesSingleton::Inst()->MuteOtherSounds(mData->mbCutSceneSoundOnly); });
  CutSceneStage::ShowGameUI(mData->mbNeedGameUI);
  // Fog isn't switched off but moved out of sight. The old range is kept only in this case, which
  // tells Stop whether there is anything to restore.
  if (RenderSettings& air = renderSettings(); air.fog && !mData->mbFog)
    m_originFog = Vec2(std::exchange(air.fogStart, kFogStart), std::exchange(air.fogEnd, kFogEnd));
  guarded(*this,
          [&] { mContext->funOnCutSceneStart(CutSceneName(), mContext->mCallBackCutID, mContext->mCallBackIDStart); });
}

bool CutScenes::Update(float fDTime) {
  if (mbPause) return true;
  m_CurrentTime += fDTime;
  if (isOver()) return false;
  // A camera or a role that ends does so first: the next one may take the same camera or player over.
  const auto endsFirst = [this](const CutSceneItemBaseData& item) {
    // If one camera ends at 3 and the next begins there, an update at 3.02 destroys the first
    // before the second is updated.
    return item.ItemType() <= eCutSceneItemsType::eCSI_Object && m_CurrentTime >= item.m_fEnd;
  };
  for (const bool ending : {true, false})
    for (Items* items : {&m_listCSItem, &m_elementList})
      for (size_t i = items->size(); i-- > 0;) {
        if (ending && !endsFirst((*items)[i]->ItemData())) continue;
        // It stays false if UpdateItem throws, so a failing item is removed and not tried again in
        // the next frame.
        bool goesOn = false;
        guarded(*this, [&] { goesOn = (*items)[i]->UpdateItem(m_CurrentTime); });
        if (goesOn) continue;
        // Taken out of the list before Destroy, so it is gone from there even if Destroy throws.
        const std::unique_ptr<CutSceneItem> item = std::move((*items)[i]);
        items->erase(items->begin() + ptrdiff_t(i));
        guarded(*this, [&] { item->Destroy(); });
      }
  return !isOver();
}

bool CutScenes::isOver() const {
  // With a total of 5 seconds the cut is over past 4.99. It also ends early once its last item is
  // gone.
  return m_CurrentTime > mData->mTotalTime - 0.01f || (m_listCSItem.empty() && m_elementList.empty());
}

void CutScenes::Pause() { setPaused(true, "CutScenes.Pause, 剧情不在px激活状态，不能px暂停！"); }
void CutScenes::Resume() { setPaused(false, "CutScenes.Pause, 剧情不在px激活状态，不能Resume！"); }

// Its sounds and the camera's clip would go on by themselves and have to be told.
void CutScenes::setPaused(bool paused, const char* notActive) {
  if (!mbActive) return LDebug::Warning(notActive);
  mbPause = paused;
  CutScenesSingleton::Inst()->setPreviewPause(paused);
  SoundSingleton& playing = *SoundSingleton::Inst();
  // Sounds that have ended by themselves are forgotten first, so only living ones are paused or
  // resumed.
  std::erase_if(sounds, [&](int32_t sound) { return !playing.Has(sound); });
  for (const int32_t sound : sounds) paused ? playing.Pause(sound) : playing.Resume(sound);
  for (const auto& item : m_listCSItem)
    if (item->ItemData().ItemType() == eCutSceneItemsType::eCSI_Camera)
      return paused ? item->PauseItem() : item->ResumeItem();
}

void CutScenes::Stop() {
  // Called while the cut still counts as active and its fog is still in place. The items remain
  // until Clear.
  guarded(*this,
          [&] { mContext->funOnCutSceneEnd(CutSceneName(), mContext->mCallBackCutID, mContext->mCallBackIDEnd); });
  mbActive = mbPause = false;
  // A map that has come meanwhile has brought its own.
  RenderSettings& air = renderSettings();
  // The start value serves as a mark. If the fog began at 30 and a new map has set 50 since, 50
  // isn't kFogStart and stays; the saved range is dropped either way.
  if (const std::optional<Vec2> fog = std::exchange(m_originFog, std::nullopt); fog && air.fogStart == kFogStart) {
    air.fogStart = fog->x;
    air.fogEnd = fog->y;
  }
}

void CutScenes::Clear() {
  mbActive = mbPause = false;
  // Must be asked before the lists are emptied, because empty lists count as over. Sounds are cut
  // short only when the cut was broken off; after a regular end they may fade out by themselves.
  const bool brokenOff = !isOver();
  for (Items* items : {&m_listCSItem, &m_elementList})
    for (const auto& item : std::exchange(*items, {})) guarded(*this, [&] { item->Destroy(); });
  for (const int32_t sound : std::exchange(sounds, {}))
    if (brokenOff && SoundSingleton::Inst()->Has(sound)) SoundSingleton::Inst()->Stop(sound, 0, true);
}

}  // namespace client
