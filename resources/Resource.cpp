/*
 * Takes an asset from its table row through loading, use, retry and end. Bytes arrive through
 * SetStream, or a bundle through SetAB, which TryLoadAB reads once the needed resources are
 * loaded. OnLoaded then judges the result and either runs the queued callbacks or turns to
 * OnLoadFailed. After a failure CountFailure gives the wait and BeginAgain prepares the next try,
 * with the callbacks still queued. The static totals of resources, bytes and instances are shared,
 * so a change of size, lock or instance count must keep them in step until Destroy takes its share
 * out.
 */
#include "resources/Resource.h"

#include <algorithm>
#include <iterator>

#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "platform/assets/bundle.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "resources/DependResources.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

// Goes by everSet(), not by whether the object is still there, so a reference that was set once
// still counts as an instance.
bool isNothing(const Value& instance) {
  const Ref<Object>* object = instance.as<Ref<Object>>();
  return instance.isNone() || (object && !object->everSet());
}

}  // namespace

Resource::Resource(ResInfoPtr resinfo)
    : m_resInfo(std::move(resinfo)), _DependResource(std::make_unique<DependResources>()) {
  ++s_uTotalNums;
  setName(m_resInfo ? m_resInfo->name() : "none");
  _DependResource->setName(name());
}

Resource::~Resource() {
  // Destroy() has already taken its share out of the totals; doing it again would count this one
  // twice.
  if (m_bDestroy) return;
  --s_uTotalNums;
  countSize(0);
}

void Resource::Destroy() {
  if (m_bDestroy) return;
  // Set before anything is released, so that a nested call returns at once.
  m_bDestroy = true;
  --s_uTotalNums;
  s_ResourceGameObjectNums.erase(ResID());
  m_nInitResObject = 0;
  m_CallbackLoaded.clear();
  m_vWaiting.clear();
  // An exception from the type's own cleanup is only logged, since the bundle, the lock, the needs
  // and the stream must still be let go.
  try {
    _DestoryRes();
  } catch (const std::exception& e) {
    logException("ending the resource " + name(), e);
  }
  m_bNeedLoadAB = m_bNeedIOEnd = false;
  if (m_ab) m_ab->unload(true);
  m_ab = nullptr;
  SetLockResource(false);  // or what it needs would stay for good
  _DependResource->Unload();
  if (m_Streamdata) m_Streamdata->Close();
  m_Streamdata = nullptr;
  countSize(0);
}

std::string Resource::GetFullUrl() {
  if (m_strFullUrl.empty() && m_resInfo) m_strFullUrl = m_resInfo->ReCreateFullPath();
  return m_strFullUrl;
}

std::string Resource::ToString() {
  return "resinfo:" + (m_resInfo ? m_resInfo->ToString() : "") + " m_strFullUrl:" + GetFullUrl() +
         " m_bDestroy:" + toText(m_bDestroy);
}

static void tellMissing(Resource& res) { logError(res.GetFullUrl() + "文件不存在请检查！"); }

void Resource::_SetResState(eResourceState sta) {
  // Told only on the change to eNoFile. A refused one stays quiet here, because CountFailure tells
  // it later if the refusals go on.
  if (sta == eResourceState::eNoFile && m_eCurState != sta && !m_bFailed && !m_bRefused) tellMissing(*this);
  m_eCurState = sta;
}

// What it added to the totals, so that they follow the resources that live.
void Resource::countSize(int64_t bytes) {
  // Adds only the difference: with 100 counted, a size of 250 adds 150, and a later 0 takes the
  // 250 away.
  s_uTotalSize += bytes - m_uCounted;
  if (m_bLocked) s_nLockedResTotolSize += bytes - m_uCounted;
  m_uCounted = bytes;
}

void Resource::SetLockResource(bool bLock) {
  if (m_bLocked == bLock) return;
  m_bLocked = bLock;
  // Moves the whole counted size in or out of the locked total; from then on countSize keeps it
  // right by m_bLocked.
  s_nLockedResTotolSize += bLock ? m_uCounted : -m_uCounted;
  _DependResource->SetLock(bLock);
}

bool Resource::UpdatingCacheTime(float fDTime) {
  // A failed one goes in any case, so that a later request tries again.
  if (m_eCurState != eResourceState::eNoFile && (m_bLocked || !IsLoaded())) return false;
  m_fCacheTime -= fDTime;
  return m_fCacheTime < 0;
}

// Its file

bool Resource::Compress() const {
  const eEnginePlatform platform = PlatformDefine::EngineRuntimePlatform();
  // Relies on the order of the enumeration: all values from eWebGLWindows to eWebGLCorva, both
  // included, get unpacked files.
  return platform < eEnginePlatform::eWebGLWindows || platform > eEnginePlatform::eWebGLCorva;
}

bool Resource::IsLoadAssetBundle() const {
  return PlatformDefine::EngineRuntimePlatform() == eEnginePlatform::eWebGLCorva;
}

void Resource::SetStream(StreamPtr b) {
  // Unpacked before the old stream is touched, so that an exception leaves the present one in
  // place.
  if (b && Compress() && !SkipCompressOnSetStream && b->Length() > 0) b->UncompressFromFunctionNameNew();
  if (m_Streamdata && m_Streamdata != b) m_Streamdata->Close();
  m_Streamdata = std::move(b);
  // Without a stream the counted size stays: the bytes are dropped after loading, but the resource
  // keeps its share of the total until it ends.
  if (m_Streamdata) countSize(m_Streamdata->Length());
}

void Resource::SetAB(Bundle* ab) {
  m_ab = ab;
  if (ab) m_bNeedLoadAB = true;
}

void Resource::TryLoadAB() {
  m_bLacks = _DependResource->Lacks(false);  // it is read now, and what comes later will be missing in it
  if (!m_bNeedLoadAB || !HasNeedResourceLoaded()) return;
  m_bNeedLoadAB = false;
  // Logs and resets the progress but sets no state; OnLoaded finds the data missing and treats
  // that as the failure.
  const auto failed = [this](const std::string& why) {
    if (!m_bFailed) logError("资源加载失败" + GetFullUrl() + why);
    m_fDownLoadProcess = 0;
  };
  if (!m_ab) return failed(": the bundle was closed");
  // Set before the read, so that a bundle whose read fails is still closed later by OnIOEnd.
  m_bNeedIOEnd = true;
  m_fLoadABTime = GF::RealTimer();
  try {
    if (!IsLoadBytes()) return LoadNativeAsset(*m_ab);
    const std::vector<std::string> names = m_ab->names();
    Object* asset = names.empty() ? nullptr : m_ab->load(names[0]);
    const auto* bytes = as<TextAsset>(asset);
    const bool video = m_resInfo && m_resInfo->m_Type == eResType::eVideo;
    // A video needs no text asset, as it takes the whole bundle below; other types need their
    // bytes in the first asset.
    if (!asset || (!video && !bytes)) return failed("");
    m_fDownLoadProcess = 0.6f;
    if (video) return SetGameObject(m_ab.get());
    if (Compress()) LDebug::Warning("ab use compress ", GetFullUrl());
    SetStream(std::make_shared<KerrowStream>(bytes->bytes));
  } catch (const std::exception& e) {
    failed(std::string(": ") + e.what());
  }
}

void Resource::LoadNativeAsset(Bundle& assetBundle) {
  for (Object* asset : assetBundle.loadAll()) SetGameObject(asset);
}

bool Resource::IsNeedIOEnd() const {
  return m_bNeedIOEnd && ResourceSingleton::RealTimerCache - m_fLoadABTime > s_fDelayUnloadAB;
}

void Resource::OnIOEnd() {
  // While needs are still loading the bundle stays open, and the manager asks again in its next
  // update.
  if (!m_bNeedIOEnd || !m_ab || !HasNeedResourceLoaded()) return;
  m_bNeedIOEnd = false;
  // Unlike the unload(true) in Destroy(), this keeps the loaded assets alive.
  m_ab->unload(false);
}

// The end of its load

void Resource::AddEvent(const OnResourceLoaded& evnLoad) {
  if (evnLoad) m_CallbackLoaded.push_back(evnLoad);
}

void Resource::RemoveEvent(const OnResourceLoaded& evnLoad) {
  if (!evnLoad) return m_CallbackLoaded.clear();
  for (size_t i = m_CallbackLoaded.size(); i-- > 0;)
    if (m_CallbackLoaded[i] == evnLoad) {
      m_CallbackLoaded.erase(m_CallbackLoaded.begin() + ptrdiff_t(i));
      return;
    }
}

void Resource::OnLoaded(int32_t) {
  m_fDownLoadProcess = 1;
  // On failure the callbacks stay queued, so that a later successful try still reaches them.
  if (!IsValildResource()) return OnLoadFailed();
  m_eCurState = eResourceState::eLoaded;
  m_bFailed = IsStandIn();
  m_bDamaged = false;
  // One callback may take back another, end the resource or ask for more.
  const ResourcePtr self = shared_from_this();
  while (!m_CallbackLoaded.empty()) {
    // Moved out and removed before the call, so that the callback may change the queue freely.
    const OnResourceLoaded callback = std::move(m_CallbackLoaded.front());
    m_CallbackLoaded.pop_front();
    try {
      callback(self);
    } catch (const std::exception& e) {
      logException("after the resource " + name() + " has loaded", e);
    }
  }
  // Only after the callbacks, which may still read the bytes.
  SetStream(nullptr);
}

void Resource::OnLoadFailed() {
  m_eCurState = eResourceState::eNoFile;
  m_bLacks = m_bLacks || _DependResource->Lacks(true);
  if (m_bLacks) m_bDamaged = false;  // it may be whole, and only unreadable without them
  SetStream(nullptr);
}

// Trying again

float Resource::CountFailure() {
  // Refused tries wait 1 and 2 seconds, and the third marks the failure and waits 5. Any other
  // failure raises the count to 2 first, so it is marked at once and waits 5, then 10, 20, 40 and
  // 60 from there on.
  constexpr float kWaits[] = {1, 2, 5, 10, 20, 40, 60};
  constexpr int32_t kQuick = 2;  // the first waits, in which nobody hears of it yet
  const bool refused = std::exchange(m_bRefused, false);
  if (!refused) m_nFailures = std::max(m_nFailures, kQuick);
  // The message is due only for refusals, which _SetResState kept quiet about.
  if (m_nFailures >= kQuick && !std::exchange(m_bFailed, true) && refused) tellMissing(*this);
  return kWaits[std::min(size_t(m_nFailures++), std::size(kWaits) - 1)];
}

void Resource::BeginAgain(bool forgetFailures) {
  if (forgetFailures) {
    m_nFailures = 0;
    m_bFailed = false;
  }
  if (!IsStandIn() && (IsLoaded() || m_eCurState != eResourceState::eNoFile)) return;
  // An update may have brought another row, and so another file.
  const ResInfoPtr row = IsAskedAgain() ? ResourceSingleton::Inst()->GetResInfo(ResID()) : nullptr;
  if (row && row != m_resInfo) {
    // These three belong to the running request, not to the table, so the new row must take them
    // over.
    row->m_DownLoadWeigth = m_resInfo->m_DownLoadWeigth;
    row->m_ResExrobj = m_resInfo->m_ResExrobj;
    row->m_bIsFirstRes = m_resInfo->m_bIsFirstRes;
    m_resInfo = row;
  }
  m_strFullUrl.clear();
  if (IsStandIn()) return;  // it is shown, and stays as it is until its own picture comes
  m_bDamaged = m_bLacks = false;
  // It may need others now, and have those that this installation lacked.
  const std::vector<ResourcePtr> before = _DependResource->TakeOut();
  LoadDependResource(m_resInfo->m_DownLoadWeigth);
  // Let go only after the new requests, so that a resource needed both before and now never loses
  // its last user in between.
  for (const ResourcePtr& need : before) ResourceSingleton::Inst()->UnLoadResource(need);
  m_eCurState = eResourceState::eNone;
}

// The manager asks this of a loaded resource and, when true, retires it and makes a new one.
bool Resource::IsOutdated() const { return m_bLacks && _DependResource->HasAllByNow(!IsLoaded()); }

// What it needs

const std::vector<int32_t>* Resource::GetNeedResources() { return _DependResource->GetNeedResources(ResID()); }
ResourcePtr Resource::GetNeedResource(int32_t uID) const {
  return uID == 0 ? nullptr : _DependResource->GetNeedResource(uID);
}
bool Resource::IsNeedComBine() const { return _DependResource->IsNeedCombine(); }
bool Resource::IsNeedOtherResourceLoaded() const { return _DependResource->IsNeedOtherResourceLoaded(); }
bool Resource::HasNeedResourceLoaded() const { return _DependResource->HasNeedResourceLoaded(); }

void Resource::LoadDependResource(int32_t nDownLoadWeight) {
  const std::vector<int32_t>* needs = GetNeedResources();
  if (!needs) return;
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  m_bRequesting = true;
  // Walks a copy, because the requests run other code that could change the list meanwhile.
  for (const int32_t id : std::vector<int32_t>(*needs)) {
    if (resources.HasResource(id)) {
      const ResourcePtr need = resources.LoadResourceByID(id, {}, nDownLoadWeight, 0, {}, m_bLocked);
      if (need && m_bLocked) --need->m_nPreloadRefs;  // this one gives it back
      _DependResource->OnAddNeedResLoaded(need, *this);
      continue;
    }
    // Noted on each try, even when the message below is skipped.
    _DependResource->AddAbsent(id);
    if (m_bFailed) continue;  // that was told
    LDebug::Error("[ " + toText(GlobalConfig::CurrentCreateObjType) + "] 资源" + GetOrgName() +
                  "所属资源类型（resinfo表）：" + ResType::Type2String(m_resInfo->m_Type) + "所依赖的资源" +
                  resources.GetResourceName(id) + "(resID=" + toText(id) + ")不存在, 请检查是否配在A包!");
  }
  m_bRequesting = false;
}

// Instances

Value Resource::InstantiateGameObject(int32_t) {
  // The base only counts and returns none; the types that make instances return their own.
  s_ResourceGameObjectNums.set(ResID(), ++m_nInitResObject);
  return {};
}

Value Resource::InstantiateGameObjectAndCombine(int32_t layer) {
  Value obj = InstantiateGameObject(layer);
  if (!isNothing(obj)) ComBinGameobject1(obj, layer);
  ++GlobalConfig::s_RenderObjectNums;
  return obj;
}

void Resource::DestroyGameObject(const Value& obj) {
  if (isNothing(obj)) return;
  if (IsNeedComBine()) UnComBinGameobject1(obj);
  --GlobalConfig::s_RenderObjectNums;
  // Destroy() sets the count to 0 and erases the entry, so an instance given back afterwards must
  // not write a new one.
  if (m_nInitResObject >= 1) s_ResourceGameObjectNums.set(ResID(), --m_nInitResObject);
}

}  // namespace client
