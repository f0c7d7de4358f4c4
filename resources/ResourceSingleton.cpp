// How resources are loaded. Fallbacks and the look-ups in the table are in ResourceServices.cpp.
#include "resources/ResourceSingleton.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "resources/DependResources.h"
#include "resources/ResourceSource.h"
#include "resources/download/MD5Checker.h"
#include "resources/types/ResinfoResource.h"

namespace client {

namespace {

// The most that are offered in one frame, however many wait.
constexpr size_t kOffersPerFrame = 16;

// Logged when a request comes while m_resinfoMgr is null, which is so before InitSingleton and
// after UnLoadAll(true).
constexpr const char* kGameExit = "MapResMgr is null, u sister,game exit";

// A copy that can't be read goes, so that the file is fetched anew. One that is as the table tells would come the same.
void dropDamagedCopy(const Resource& res) try {
  ResInfo& row = *res.GetResInfo();
  const std::string path = row.GetWritablePath();
  // Dynamic resources keep their files, and without a local copy there is nothing to remove.
  if (res.IsDynamicRes() || !fileExists(path)) return;
  // An empty sum or "0" gives nothing to compare with, so such a copy is deleted on the failed
  // load alone.
  const bool isKnown = !row.m_MD5.empty() && row.m_MD5 != "0";
  if (isKnown && MD5Checker::Matches(row.m_MD5, MD5Checker::CountMD5ByFile(path))) return;
  if (deleteFile(path)) LDebug::Warning("资源文件", path, "损坏");
} catch (const IoError& e) {
  // Cleaning up is done while a load ends, so a file error is logged here and doesn't keep end
  // from telling those who wait.
  LDebug::Warning("清理资源px文件发生px异常 ", e.what());
}

// It is parsed now, or its load is over; else it waits for others.
bool hadItsTurn(const Resource& res) { return res.m_bParsing || res.IsLoadEnd(); }

std::string nameOf(const Resource& res) {
  const ResInfo& row = *res.GetResInfo();
  return row.name() + " " + ResType::Type2String(row.m_Type);
}

}  // namespace

// They must be over before the resources end at exit.
struct ResourceSingleton::Workers {
  // Guards running and stopped. The struct is shared with the queued work, so it can outlive the
  // singleton.
  std::mutex lock;
  std::condition_variable idle;
  int32_t running = 0;
  bool stopped = false;

  // The text of what went wrong, if anything.
  std::string parse(Resource& res) {
    {
      const std::lock_guard guard(lock);
      // Work that was queued but not begun does nothing after stop. Its empty text would read as
      // success, so end must check m_bEnded before it calls OnLoaded.
      if (stopped) return "";
      // Counted under the same lock as the check, so that stop can't miss a parse that is just
      // about to begin.
      ++running;
    }
    std::string fault;
    try {
      // Runs without the lock, so that several workers can parse at once.
      res.LoadCustomByParallel();
    } catch (const std::exception& e) {
      // Turning the exception into text also makes sure that running is lowered below; otherwise
      // stop would wait forever.
      fault = e.what();
    }
    const std::lock_guard guard(lock);
    --running;
    idle.notify_all();
    return fault;
  }
  void stop() {
    std::unique_lock guard(lock);
    // Set before the wait, so that running can only fall from here on. The calling thread blocks
    // until the parses under way are over.
    stopped = true;
    idle.wait(guard, [this] { return running == 0; });
  }
};

ResourceSingleton::ResourceSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eResourceSingleton, eSingletonDeclare::eResourceSingleton),
      m_workers(std::make_shared<Workers>()),
      m_uFixedMaxMemoery(uint32_t(systemMemoryMegabytes()) / 4) {
  // Three slots, so at most three resources are parsed in steps over several frames at a time;
  // others wait in m_WaitTimeOut.
  for (const char* name : {"base", "up1", "up2"}) m_TimeOuts.emplace_back(33, name);
}
ResourceSingleton::~ResourceSingleton() = default;

void ResourceSingleton::InitSingleton() {
  ResType::Init();
  regManagers();
}

// Managers

void ResourceSingleton::RegManager(eResType eType, std::unique_ptr<ResourceManager> resmgr) {
  // The first manager stays and the second is destroyed with its pointer. A type outside the array
  // makes at throw.
  if (m_arrResMgr.at(size_t(eType))) return LDebug::Error("RegManager duplicate ", ResType::MemberName(eType));
  resmgr->SetCanStopFunction(bind<&ResourceSingleton::_CanStopDownload>(this));
  // A second, non-owning pointer, taken before the move empties resmgr. UnRegManager clears it
  // before the manager goes, so it never dangles.
  if (eType == eResType::eResInfo) m_resinfoMgr = dynamic_cast<ResInfoResourceManager*>(resmgr.get());
  m_arrResMgr[size_t(eType)] = std::move(resmgr);
}

void ResourceSingleton::UnRegManager(eResType eType) {
  if (eType == eResType::eResInfo) m_resinfoMgr = nullptr;
  m_arrResMgr.at(size_t(eType)) = nullptr;
}

ResourceManager* ResourceSingleton::GetManager(int32_t eType) const {
  // The cast makes negative numbers very large, so one comparison covers both ends: -1 becomes
  // 4294967295 and gives null.
  return uint32_t(eType) < m_arrResMgr.size() ? m_arrResMgr[size_t(eType)].get() : nullptr;
}

// Requests

ResourcePtr ResourceSingleton::LoadResourceByID(int32_t res, const OnResourceLoaded& load, int32_t uLoadWeigth,
                                                int32_t nReplaceExr, const Value& objExr, bool bLock,
                                                bool bResetReplaceExr) {
  if (!m_resinfoMgr) {
    logError(kGameExit);
    return nullptr;
  }
  const ResInfoPtr row = m_resinfoMgr->CheckResInfo(res);
  if (!row) {
    logError("错误的资源ID,资源不存在--" + toText(res));
    return nullptr;
  }
  // 0 means that the row keeps its value, unless the caller asks for a reset. The row must be
  // complete before LoadResource, which receives the request through it.
  if (nReplaceExr != 0 || bResetReplaceExr) row->m_ResExr = nReplaceExr;
  if (!objExr.isNone()) row->m_ResExrobj = objExr;
  row->m_bIsFirstRes = ResourceSource::Inst().IsFirstRes(*row);
  ResourceManager* manager = GetManager(row->m_Type);
  if (!manager) {
    LDebug::Error("resMgr 不存在 ", ResType::Type2String(row->m_Type));
    return nullptr;
  }
  row->m_DownLoadWeigth = uLoadWeigth;
  const ResourcePtr r = manager->LoadResource(row, bLock);
  // A file known to be absent gives null, and the reference just taken is given back. If it will
  // be asked for again, the caller gets the resource and its event waits for the outcome.
  if (!r->IsLoaded() && r->GetResState() == eResourceState::eNoFile && !r->IsAskedAgain()) {
    if (!GlobalConfig::s_bErrorResourceCompatibility) logError("resState == eResourceState.eNoFile res:" + toText(res));
    manager->UnLoadResource(r);
    return nullptr;
  }
  // Counted after the refusals above, so a request that returned null leaves no preload behind.
  if (bLock) ++r->m_nPreloadRefs;
  // load is not called for a resource that is already loaded; callers have to look at IsLoaded
  // themselves, as holdTexture and startDynamic do.
  if (r->IsLoaded()) return r;
  // The request that made it offers it once it has requested all that it needs.
  if (r->GetResState() == eResourceState::eNone && !r->IsRequestingNeeds()) begin(r);
  // Checked once more, because begin may have ended the load already and an event added now would
  // come too late.
  if (!r->IsLoaded()) r->AddEvent(load);
  return r;
}

ResourcePtr ResourceSingleton::_ImpLoadResourceByID(const ResInfoPtr& resinfo, const OnResourceLoaded& load) {
  resinfo->m_bIsFirstRes = ResourceSource::Inst().IsFirstRes(*resinfo);
  ResourceManager* manager = GetManager(resinfo->m_Type);
  if (!manager) {
    LDebug::Error("resMgr 不存在 ", ResType::MemberName(resinfo->m_Type));
    return nullptr;
  }
  // The row comes from the caller and nothing is fetched: the resource goes straight to the list
  // that handOn parses.
  const ResourcePtr r = manager->LoadResource(resinfo, false);
  if (r->IsLoaded()) return r;
  if (r->GetResState() == eResourceState::eNoFile) {
    manager->UnLoadResource(r);
    return nullptr;
  }
  r->AddEvent(load);
  // In another state it is under way already, and queuing it again would parse it twice.
  if (r->GetResState() == eResourceState::eNone) {
    r->_SetResState(eResourceState::eLoading);  // whoever asks meanwhile waits for the same parse
    m_DelayNotifyDownLoaded.push_back(r);
  }
  return r;
}

ResourcePtr ResourceSingleton::LoadResource(const ResInfoPtr& resinfo, const OnResourceLoaded& load) {
  if (!m_resinfoMgr) {
    logError(kGameExit);
    return nullptr;
  }
  // Without this an earlier failure could be handed out again instead of a new attempt.
  m_resinfoMgr->DropFailed(resinfo->m_ResID);
  const ResourcePtr r = m_resinfoMgr->LoadResource(resinfo, false);
  if (r->IsLoaded()) return r;
  r->AddEvent(load);
  // Weights outside 0 to 5 go to the nearest bucket: 7 waits in bucket 5 and -1 in bucket 0.
  auto& waiting = m_DelayQuestDownLoader[size_t(std::clamp(r->GetResInfo()->m_DownLoadWeigth, 0, 5))];
  // The same table may be requested again while it waits, and must not stand in the bucket twice.
  if (std::find(waiting.begin(), waiting.end(), r) == waiting.end()) waiting.push_back(r);
  return r;
}

ResourcePtr ResourceSingleton::GetResource(int32_t nResID) {
  const ResInfoPtr row = GetResInfo(nResID);
  ResourceManager* manager = row ? GetManager(row->m_Type) : nullptr;
  return manager ? manager->GetResource(row) : nullptr;
}

void ResourceSingleton::UnLoadResource(const ResourcePtr& res, const OnResourceLoaded& onloaded) {
  if (!res || !res->GetResInfo()) return;
  // Removed before the reference is given back, so that a requester who has given up isn't called
  // later.
  if (onloaded) res->RemoveEvent(onloaded);
  if (ResourceManager* manager = GetManager(res->GetResInfo()->m_Type)) manager->UnLoadResource(res);
}

void ResourceSingleton::StopDownLoad(const ResourcePtr& res) {
  if (!res || m_bEnded) return logError("u 妹,game exit");
  // Finds a resource that waits to be parsed, waits for a slot or waits for one that it needs. One
  // still waiting for its file isn't looked for here; _CanStopDownload deals with those. If
  // nothing is found the state stays, as the load is running elsewhere.
  size_t stopped = std::erase(m_DelayNotifyDownLoaded, res) + std::erase(m_WaitTimeOut, res);
  for (const ResourcePtr& need : res->DependResource().m_listNeedResource) stopped += std::erase(need->m_vWaiting, res);
  if (stopped) res->_SetResState(eResourceState::eNone);  // a later request begins anew
}

bool ResourceSingleton::_CanStopDownload(const ResourcePtr& res) {
  if (res->IsLoaded()) return false;
  for (auto& waiting : m_DelayQuestDownLoader) {
    const auto found = std::find(waiting.begin(), waiting.end(), res);
    if (found == waiting.end()) continue;
    // Only what still stands in a bucket can be stopped; once a source has taken it, the answer is
    // false. It leaves the bucket before Destroy, so that no destroyed resource is offered.
    waiting.erase(found);
    res->Destroy();
    return true;
  }
  return false;
}

// Files are fetched

void ResourceSingleton::begin(const ResourcePtr& res) {
  // Drops a planned retry, which would otherwise begin the same load a second time.
  std::erase_if(m_again, [&](const Again& again) { return again.res == res; });
  // Leaving eNone keeps further requests in LoadResourceByID from beginning it again. The file is
  // offered in either state, so it can arrive before the needed resources do.
  if (!res->IsLoaded())
    res->_SetResState(res->IsNeedOtherResourceLoaded() ? eResourceState::eWaitNeedResources : eResourceState::eLoading);
  offer(res);
}

// A file that a server doesn't give may come a moment later: until then nobody hears of it, and this is false.
bool ResourceSingleton::hasFailed(const ResourcePtr& res) {
  if (!res->IsAskedAgain()) return true;
  // The next attempt is planned before the check, so retries go on even after the failure has been
  // told. HasFailed comes after CountFailure, so that it takes this failure into account.
  m_again.push_back({res, res->CountFailure()});
  if (res->HasFailed()) return true;
  // The state goes back to loading, so that those who ask meanwhile wait instead of getting null.
  if (!res->IsLoaded()) res->_SetResState(eResourceState::eLoading);
  return false;
}

void ResourceSingleton::askAgain(float fDTime) {
  // Gathered first and begun after the walk, because begin erases from m_again itself.
  std::vector<ResourcePtr> due;
  std::erase_if(m_again, [&](Again& again) {
    const ResourcePtr& res = again.res;
    if (res->IsDestroyed()) return true;
    again.wait -= fDTime;
    if (res->GetRef() <= 1) {  // whoever wants it within its time has it tried at once
      // Nobody is waiting any more, so the load is closed and the manager told. The entry stays
      // until the resource is destroyed or wanted again, and its time runs on.
      if (!res->IsLoaded()) res->OnLoadFailed();
      if (ResourceManager* manager = GetManager(res->GetResInfo()->m_Type)) manager->OnLoadEnd(res);
      return false;
    }
    // With a wait of 2 and frames of 0.5, it falls due in the fourth frame, when the wait reaches
    // 0.
    if (again.wait > 0 && !res->IsOutdated()) return false;  // at once when what it lacked has come
    due.push_back(res);
    return true;
  });
  for (const ResourcePtr& res : due) {
    res->BeginAgain(false);
    begin(res);
  }
}

void ResourceSingleton::offer(const ResourcePtr& res) {
  // True means that a source has taken it. Otherwise it waits in the bucket of its weight, where
  // offerWaiting tries it again.
  if (ResourceSource::Inst().HelpMe(res)) return;
  m_DelayQuestDownLoader[size_t(std::clamp(res->GetResInfo()->m_DownLoadWeigth, 0, 5))].push_back(res);
}

void ResourceSingleton::offerWaiting() {
  auto& buckets = m_DelayQuestDownLoader;
  int32_t quota = int32_t(buckets.size());
  // The first in the bucket, whether it is taken or not.
  const auto offerFirst = [&](std::deque<ResourcePtr>& waiting) {
    // Taken out before HelpMe is called, which may itself change the bucket. A refused one returns
    // to the front and keeps its place; a destroyed one is dropped, so the bucket may be empty
    // afterwards.
    const ResourcePtr res = std::move(waiting.front());
    waiting.pop_front();
    if (!res->IsDestroyed() && !ResourceSource::Inst().HelpMe(res)) waiting.push_front(res);
  };
  // One after the other, strictly by bucket: a lower bucket has its turn only when those above are
  // empty, and a refused resource holds back the ones behind it.
  if (!GlobalConfig::s_ResParallelDownLoad) {
    for (auto& waiting : buckets)
      while (!waiting.empty()) {
        offerFirst(waiting);
        if (--quota < 1) return;
      }
    return;
  }
  // The most urgent ones, the last first. So that all have their turn, each frame one that stays goes to the far end.
  std::deque<ResourcePtr>& urgent = buckets[0];
  // Decided before the loop shortens the bucket.
  const bool all = urgent.size() <= kOffersPerFrame;
  std::vector<ResourcePtr> stay;  // meanwhile others may come
  for (size_t n = std::min(urgent.size(), kOffersPerFrame); n > 0 && !urgent.empty(); --n) {
    ResourcePtr res = std::move(urgent.back());
    urgent.pop_back();
    --quota;
    if (!res->IsDestroyed() && !ResourceSource::Inst().HelpMe(res)) stay.push_back(std::move(res));
  }
  // With 20 urgent ones, numbers 20 down to 5 are offered. If all are refused, number 5 goes to
  // the front, giving 5, 1, 2, 3, 4, 6 to 20. The last 16 are then 4 and 6 to 20, so number 4 has
  // its turn in the next frame.
  if (!all && !stay.empty()) {
    urgent.push_front(std::move(stay.back()));
    stay.pop_back();
  }
  // They were gathered from the back, so they are put back in reverse to restore their order.
  urgent.insert(urgent.end(), stay.rbegin(), stay.rend());

  size_t waitingNums;
  bool more;
  // Runs at least once, even if the urgent ones have used up the quota, so each filled bucket gets
  // one offer per frame. With no urgent ones, a quota of 6 and three waiting in each of two
  // buckets, all accepted, two rounds leave one in each.
  do {
    waitingNums = 0;
    more = false;
    for (auto& waiting : buckets) {
      if (waiting.empty()) continue;
      offerFirst(waiting);
      --quota;
      more |= waiting.size() > 1;
      waitingNums += waiting.size();
    }
  } while (quota >= 2 && more);
  // The count is begun anew in each round, so this is what remained after the last one: 2 in that
  // example.
  ResourceSource::Inst().AdjustDownloadHelper(int32_t(waitingNums));
}

void ResourceSingleton::OnDownLoadend(const ResourcePtr& res) {
  if (m_bEnded || !res || res->IsDestroyed()) return;
  parse(res);
  // A resource that has just got a slot takes its first step now instead of in the next frame.
  if (hadItsTurn(*res)) stepTimeOuts();
}

// Files are parsed

void ResourceSingleton::parse(const ResourcePtr& res) {
  if (res->IsDestroyed()) return;
  if (res->GetResState() == eResourceState::eNoFile) {
    // False means that another attempt is planned: nobody is told, and the load stays open.
    if (!hasFailed(res)) return;
    res->UseError();
  } else {
    // What it needs brings it back.
    if (const ResourcePtr need = res->DependResource().StillLoading()) return need->m_vWaiting.push_back(res);
    // Reached once StillLoading names none. Until then the resource waits at one need at a time;
    // when that one ends, handOn parses it again and the next need is looked for.
    res->TryLoadAB();
  }
  _Loaded(res);
}

void ResourceSingleton::_Loaded(const ResourcePtr& res) {
  // Passed as good although the file is missing: parse has already counted the failure, and end
  // must not take it for a damaged file.
  if (res->GetResState() == eResourceState::eNoFile) return end(res, true);  // unless it has something in its place
  if (!res->IsSupportParallel() && res->IsSupportTimeOutLoad() && !GlobalConfig::UseDevelop()) {
    const auto slot = std::ranges::find_if(m_TimeOuts, &ResourceTimeOut::IsFree);
    // m_bParsing stays false here, so hadItsTurn doesn't charge it to the frame's share.
    if (slot == m_TimeOuts.end()) return m_WaitTimeOut.push_back(res);
    res->m_bParsing = true;
    return slot->StartResourceLoad(res);
  }
  res->m_bParsing = true;
  if (res->IsSupportParallel()) {
    // Shared by work and done, both of which may run after this method has returned. Empty text
    // means success.
    const auto fault = std::make_shared<std::string>();
    // Captures the workers and not this, since a queued item may run when the singleton is gone.
    // For the same reason done asks for Inst().
    const auto work = [workers = m_workers, res, fault] { *fault = workers->parse(*res); };
    const auto done = [res, fault](int32_t) {
      if (Inst()) Inst()->end(res, fault->empty(), *fault);
    };
    ThreadPoolSingleton* pool = ThreadPoolSingleton::Inst();
    if (pool && pool->QueueWorkItem(work, done, eWorkerThreadType::eWorkerLogic)) return;
    // Without a pool, or if it refuses the item, the same two steps run here at once.
    work();
    return done(0);
  }
  bool good = false;
  std::string fault;
  try {
    good = res->LoadCustom();
  } catch (const std::exception& e) {
    fault = e.what();
  }
  end(res, good, fault);
}

void ResourceSingleton::stepTimeOuts() {
  for (ResourceTimeOut& slot : m_TimeOuts) {
    if (slot.IsFree()) continue;
    if (slot.IsLoaded()) {
      // PopRes frees the slot before end runs, so a load begun from a callback can already use it.
      end(slot.PopRes(), true);
      continue;
    }
    try {
      slot.OnInterval();
    } catch (const std::exception& e) {
      // A step that throws ends its own resource only; the other slots go on.
      end(slot.PopRes(), false, e.what());
    }
  }
}

// Each load ends here, once.
void ResourceSingleton::end(const ResourcePtr& res, bool good, const std::string& fault) {
  res->m_bParsing = false;
  if (m_bEnded || res->IsDestroyed()) return;
  // Remembered before OnLoaded and OnLoadFailed, which may change the state. It separates a file
  // that never came, already counted in parse, from one that came and couldn't be used.
  const bool missing = res->GetResState() == eResourceState::eNoFile;
  std::string why = fault;
  try {
    if (good) res->OnLoaded(0);
  } catch (const std::exception& e) {
    // A fault while the result is handed out is treated like a failed parse.
    good = false;
    why = e.what();
  }
  if (!good) res->OnLoadFailed();
  if (res->GetResState() == eResourceState::eNoFile && !missing) {
    if (!good && !res->HasFailed())
      logError("资源文件已损坏，请检查资源" + nameOf(*res) + (why.empty() ? "" : ": " + why));
    // If it lacked something else, its own file isn't to blame and the local copy is kept.
    if (!res->Lacks()) {
      res->SetDamaged();
      dropDamagedCopy(*res);
    }
    // The result isn't needed: the call is made to count the failure and plan the next attempt.
    hasFailed(res);
  }
  // Those waiting go on after a failure too. They are queued rather than parsed here, which keeps
  // a long chain of needs from nesting calls.
  for (const ResourcePtr& waiting : std::exchange(res->m_vWaiting, {})) m_DelayNotifyDownLoaded.push_back(waiting);
  if (ResourceManager* manager = GetManager(res->GetResInfo()->m_Type)) manager->OnLoadEnd(res);
}

// The newest, and then from the oldest on. What comes meanwhile has its turn in the next frame.
void ResourceSingleton::handOn() {
  // At least one per frame, so that a speed of 0 or less can't stop loading.
  int32_t left = std::max(EngineQualitySet::s_LoadSpeed, 1);
  const auto parseAt = [&](auto& waiting, size_t i) {
    // The first one fills the gap and the front is removed. From A, B, C, D the last place gives D
    // and leaves B, C, A; the next gives A and leaves C, B; then come B and C.
    const ResourcePtr res = std::exchange(waiting[i], waiting.front());
    waiting.erase(waiting.begin());
    parse(res);
    // A resource that only went back to waiting costs nothing, so many of those can't use up the
    // frame.
    if (hadItsTurn(*res)) --left;
  };
  // Only while a slot is free: otherwise _Loaded would put it straight back on this list.
  while (left > 0 && !m_WaitTimeOut.empty() && std::ranges::any_of(m_TimeOuts, &ResourceTimeOut::IsFree))
    parseAt(m_WaitTimeOut, m_WaitTimeOut.size() - 1);
  auto& waiting = m_DelayNotifyDownLoaded;
  for (size_t i = waiting.size(); left > 0 && i-- > 0;) {
    if (i >= waiting.size()) return logInfo("m_DelayNotifyDownLoaded 长度不正确");  // some were stopped meanwhile
    parseAt(waiting, i);
  }
}

// The frame

void ResourceSingleton::SingletonUpdate(float fTime, float fDTime) {
  RealTimerCache = GF::RealTimer();
  // The order matters within a frame: a retry that is refused stands in its bucket before
  // offerWaiting runs, handOn fills slots before they are stepped, and the managers come last,
  // after this frame's loads have ended.
  askAgain(fDTime);
  offerWaiting();
  handOn();
  stepTimeOuts();
  for (const auto& manager : m_arrResMgr)
    if (manager) manager->UpdateResourceLoadState(fTime, fDTime);
  if (!m_bDelayPreLoadDefaultRes) return;
  m_fCurDelayTime += GlobalConfig::DTime();
  // At 0.05 per frame this comes after about 90 frames, and just once, because the call clears the
  // flag.
  if (m_fCurDelayTime > 4.5f) _ProLoadResAfterEngineInited();
}

void ResourceSingleton::UpdateForDestroy(float, float) {
  // The limit is a quarter of the system's memory in megabytes. With 8192 it is 2048, so unused
  // resources go once the total reaches 2048000000 bytes.
  if (m_uFixedMaxMemoery <= uint64_t(Resource::s_uTotalSize / 1000000)) UnLoadUnRefResource();
  for (DynamicRequest* request : {&m_dy, &m_http}) UnLoadResource(std::exchange(request->toUnload, nullptr));
  ResourceSource::Inst().Update();
}

void ResourceSingleton::UnLoadUnRefResource() {
  if (!Inst()) return;
  for (const auto& manager : Inst()->m_arrResMgr)
    if (manager) manager->UnLoadUnRefResource();
}

void ResourceSingleton::UnInitSingleton() { UnLoadAll(true); }

void ResourceSingleton::UnLoadAll(bool bTrueUnload) {
  // After a full unload the managers are gone, so a second call has nothing to do.
  if (m_bEnded) return;
  if (!bTrueUnload) {
    // The managers, queues and held resources stay, and loading can go on afterwards.
    for (const auto& manager : m_arrResMgr)
      if (manager) manager->UnLoadAll(false);
    return;
  }
  // First of all, because a running parse works on resources that are destroyed below.
  m_workers->stop();
  // Must come while the managers exist, since UnLoadResource gives references back through them.
  releaseHeld();
  // The queues hold references, which would keep resources from counting as unused in the loop
  // below.
  for (auto& waiting : m_DelayQuestDownLoader) waiting.clear();
  m_DelayNotifyDownLoaded.clear();
  m_WaitTimeOut.clear();
  m_again.clear();
  for (ResourceTimeOut& slot : m_TimeOuts) slot.PopRes();
  // Open requests are dropped without calling their notify.
  m_dy = m_http = {};
  // Unused resources still hold instances of those that they need, which would be told as left over.
  for (int32_t before = -1; std::exchange(before, Resource::s_uTotalNums) != Resource::s_uTotalNums;)
    UnLoadUnRefResource();
  for (const auto& manager : m_arrResMgr)
    if (manager) manager->UnLoadAll(true);
  m_bEnded = true;
  // Cleared before the managers are destroyed, as it points to one of them.
  m_resinfoMgr = nullptr;
  for (auto& manager : m_arrResMgr) manager = nullptr;
  destroyNow(s_gResourceRootGameObject);
}

}  // namespace client
