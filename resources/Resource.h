// Resource: base of every asset that is loaded by its number. ResourceSingleton hands them out; their managers keep,
// count and end them.
//
//   ResourcePtr res = ResourceSingleton::Inst()->LoadResourceByID(id, bind<&Door::onLoaded>(this), 2);
//   if (res && res->IsLoaded()) onLoaded(res);              // it was there already: nobody calls back
//   ...
//   ResourceSingleton::Inst()->UnLoadResource(res, bind<&Door::onLoaded>(this));
//
// Whoever holds a resource that can't be had need do nothing: it is asked for again from time to time, and calls back
// when it comes. Only those who can't wait, as a loading screen, look at IsLoadEnd().
//
// After its end a resource stays readable: IsDestroyed(), GetResInfo().
//
// A type of resource overrides what its data needs:
//
//   class SoundConfigResource final : public Resource {
//    public:
//     using Resource::Resource;
//     bool IsLoadBytes() const override { return true; }
//     bool IsLoaded() const override { return m_config != nullptr; }
//    protected:
//     bool _LoadByCustom() override { ... GetStream() ... }  // false or an exception: the file is damaged
//     void _DestoryRes() override { m_config = nullptr; }
//   };
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/delegate.h"
#include "platform/base/ordered_map.h"
#include "platform/base/value.h"
#include "resources/tables/ResInfo.h"

namespace platform {
class Bundle;
class SceneObject;
template <class T>
T* as(Object* object);  // registry.h
}  // namespace platform

namespace client {

class DependResources;
class KerrowStream;
class Resource;
using ResourcePtr = std::shared_ptr<Resource>;
using StreamPtr = std::shared_ptr<KerrowStream>;
using OnResourceLoaded = Delegate<void(const ResourcePtr&)>;

class IResource : public LeakTracker {
 public:
  using LeakTracker::LeakTracker;
  // What a holder uses, in a culling layer: a texture, a copy of a scene object ... Most types give all holders the
  // same. None when there is nothing. Given back by DestroyGameObject.
  virtual Value InstantiateGameObjectAndCombine(int32_t layer) = 0;
};

// What an instance is, when it is an engine object of class T; else nullptr.
template <class T>
T* InstanceAs(const Value& instance) {
  const Ref<Object>* object = instance.as<Ref<Object>>();
  return object ? as<T>(object->get()) : nullptr;
}

class Resource : public IResource, public std::enable_shared_from_this<Resource> {
 public:
  // Where the content server keeps its files; the engine facade sets it.
  static inline std::string s_FilePath;
  // How many resources live, how many bytes their files held, and how many of these belong to locked ones.
  static inline int32_t s_uTotalNums = 0;
  static inline int64_t s_uTotalSize = 0, s_nLockedResTotolSize = 0;
  // A bundle is closed that many seconds after it was read.
  static inline float s_fDelayUnloadAB = 2;
  // The living instances by resource.
  static const OrderedMap<int32_t, int32_t>& GetMapGame2Resource() { return s_ResourceGameObjectNums; }

  explicit Resource(ResInfoPtr resinfo);
  ~Resource() override;

  // --- What it is

  int32_t ResID() const { return m_resInfo ? m_resInfo->m_ResID : 0; }
  const ResInfoPtr& GetResInfo() const { return m_resInfo; }
  virtual std::string GetOrgName() const { return m_resInfo ? m_resInfo->m_OrgName : ""; }
  // The path or address of its file.
  virtual std::string GetFullUrl();
  std::string ToString();

  // --- How far it is

  // Its data is there.
  virtual bool IsLoaded() const = 0;
  eResourceState GetResState() const { return m_eCurState; }
  // It has loaded, or failed to, or was ended: nothing is to be waited for. It stays so while a failed one is asked for
  // again.
  bool IsLoadEnd() const {
    return m_bDestroy || m_bFailed || m_eCurState == eResourceState::eLoaded || m_eCurState == eResourceState::eNoFile;
  }
  // It failed because its file couldn't be had, and may still come.
  bool IsMissing() const { return m_bFailed && !m_bDamaged && !m_bDestroy && IsAskedAgain(); }
  bool IsDestroyed() const { return m_bDestroy; }
  // 0 to 1, and a little more once it is loaded.
  float GetDownLoadProcess() const { return IsLoaded() ? 1.000001f : m_fDownLoadProcess; }

  // Called once, in order, when it has loaded, however late; not when that fails, nor when it had loaded before.
  void AddEvent(const OnResourceLoaded& evnLoad);
  // Takes back the last equal one; all of them when given none.
  void RemoveEvent(const OnResourceLoaded& evnLoad);

  // --- Its instances

  Value InstantiateGameObjectAndCombine(int32_t layer) override;
  virtual void DestroyGameObject(const Value& obj);

  // --- What it needs

  // The resources that were requested for it. Those that failed aren't loaded.
  DependResources& DependResource() { return *_DependResource; }
  // None when it needs no resource of that number.
  ResourcePtr GetNeedResource(int32_t uID) const;
  // It has a row in the table of relationships.
  bool IsNeedComBine() const;

  // --- For whoever fetches its file

  virtual bool UseHttp() const { return false; }
  virtual bool IsDynamicRes() const { return false; }
  // The file is an asset bundle; its data is bytes. Both: bytes inside a bundle.
  virtual bool IsLoadAssetBundle() const;
  virtual bool IsLoadBytes() const { return false; }
  // The file is packed.
  virtual bool Compress() const;
  void SetDownLoadProcess(float fp) { m_fDownLoadProcess = fp; }
  // eNoFile is logged.
  void _SetResState(eResourceState sta);
  // Takes the bytes, unpacked when Compress() and not SkipCompressOnSetStream; none closes those that are there.
  // Damaged ones throw BadData and aren't taken.
  virtual void SetStream(StreamPtr b);
  const StreamPtr& GetStream() const { return m_Streamdata; }
  bool SkipCompressOnSetStream = false;
  // Takes the bundle; TryLoadAB reads it once all that the resource needs is loaded.
  void SetAB(Bundle* ab);
  void TryLoadAB();
  bool IsNeedLoadAB() const { return m_bNeedLoadAB; }
  // Why it can't be had: what came can't be read, or a server refused it at once and may give it a moment later.
  void SetDamaged() { m_bDamaged = true; }
  void SetRefused() { m_bRefused = true; }
  // It can't be had for now: textures put another picture in its place.
  virtual void UseError() {}
  // While set, a parse replaces what was loaded.
  void SetForceReload(bool bForceReload) { m_bForceReload = bForceReload; }

  // --- For its manager and ResourceSingleton

  int32_t AddRef() { return ++m_Ref; }
  int32_t SubRef() { return --m_Ref; }
  int32_t GetRef() const { return m_Ref; }
  float GetCacheTime() const { return m_fCacheTime; }
  void SetCacheTime(float fCache) { m_fCacheTime = fCache; }
  // Counts the time down in which it is kept unused; true when it is over. Only for a loaded, unlocked one, and for one
  // that failed.
  bool UpdatingCacheTime(float fDTime);
  // A locked one is kept, and so are those that it needs.
  bool IsLockResource() const { return m_bLocked; }
  void SetLockResource(bool bLock);
  // References of locked preloads; see ResourceSingleton::UnLockResource.
  int32_t m_nPreloadRefs = 0;
  // Nobody uses it: its manager has set it aside.
  bool m_bIsInWaitUnLoad = false;

  void LoadDependResource(int32_t nDownLoadWeight);
  // What it needs is being requested, and may need it in turn.
  bool IsRequestingNeeds() const { return m_bRequesting; }
  bool IsNeedOtherResourceLoaded() const;
  bool HasNeedResourceLoaded() const;

  // Where it is parsed: on a worker, which may touch no engine object; in slices of the frame; or else in one call.
  virtual bool IsSupportParallel() const { return false; }
  virtual bool IsSupportTimeOutLoad() const { return false; }
  // These throw or answer false when the file is damaged.
  virtual void LoadCustomByParallel() {}
  virtual bool LoadCustom() { return _LoadByCustom(); }
  // True when it is done; until then it is called each frame and stops when timeOut seconds have passed since
  // lastFrameTime.
  virtual bool LoadCustomByTimeOut(float lastFrameTime, float timeOut) {
    return _LoadByCustomByTimeOut(lastFrameTime, timeOut);
  }
  // The parse is over, on the main thread. Types that make engine objects of what was parsed do it here and call the
  // base then, which finds out whether the load was good, calls back and drops the bytes.
  virtual void OnLoaded(int32_t nUseData);
  // The load failed.
  virtual void OnLoadFailed();
  // One that can't be had is asked for again while somebody holds it.
  virtual bool IsAskedAgain() const { return true; }
  // Another picture is shown in its place.
  virtual bool IsStandIn() const { return false; }
  // A try has failed. Seconds until the next one; one that was refused counts as failed only after some tries.
  float CountFailure();
  bool HasFailed() const { return m_bFailed; }
  // The next try begins; as the first one, if its failures are to be forgotten.
  void BeginAgain(bool forgetFailures);
  // Something that it needs was missing when it was parsed, and has come since: a new one would be whole.
  bool IsOutdated() const;
  bool Lacks() const { return m_bLacks; }
  // Somebody still works at it, so that it can't be ended.
  bool m_bParsing = false;
  // Resources that need it and are to be parsed once its load has ended.
  std::vector<ResourcePtr> m_vWaiting;

  // Its bundle was read and is still open; long enough to be closed.
  bool IsBundleOpen() const { return m_bNeedIOEnd; }
  bool IsNeedIOEnd() const;
  // Closes the bundle and keeps what was loaded from it. Types that need it open override this with nothing.
  virtual void OnIOEnd();

  // Lets go of everything. Twice does nothing.
  void Destroy() override;

 protected:
  // --- For its type

  // Lets go of the loaded data.
  virtual void _DestoryRes() = 0;
  virtual bool _LoadByCustom() { throw AbstractMethodError(); }
  virtual bool _LoadByCustomByTimeOut(float lastFrameTime, float timeOut) { throw AbstractMethodError(); }
  // Takes an asset of its bundle; a video takes the bundle.
  virtual void SetGameObject(Object* obj) { throw AbstractMethodError(); }
  virtual void LoadNativeAsset(Bundle& assetBundle);
  virtual bool IsValildResource() const { return IsLoaded(); }
  // Types that make instances call the base first, which counts them.
  virtual Value InstantiateGameObject(int32_t layer);
  virtual void ComBinGameobject1(const Value& obj, int32_t layer) { throw AbstractMethodError(); }
  virtual void UnComBinGameobject1(const Value& obj) { throw AbstractMethodError(); }
  // The numbers of what it needs; none when it needs nothing.
  virtual const std::vector<int32_t>* GetNeedResources();

  // Gives the bytes away.
  void forgetStream() { m_Streamdata = nullptr; }

  bool m_bForceReload = false;

 public:
  // The scene object that instances are copied from, for types that have one.
  Ref<SceneObject> m_go;

 private:
  void countSize(int64_t bytes);

  static inline OrderedMap<int32_t, int32_t> s_ResourceGameObjectNums;

  ResInfoPtr m_resInfo;
  const std::unique_ptr<DependResources> _DependResource;
  StreamPtr m_Streamdata;
  Ref<Bundle> m_ab;
  std::deque<OnResourceLoaded> m_CallbackLoaded;
  eResourceState m_eCurState = eResourceState::eNone;
  int32_t m_Ref = 1;  // one stands for the manager
  int32_t m_nInitResObject = 0;
  int64_t m_uCounted = 0;  // what it added to the total
  float m_fCacheTime = 30, m_fDownLoadProcess = 0, m_fLoadABTime = 0;
  bool m_bLocked = false, m_bDestroy = false, m_bNeedLoadAB = false, m_bNeedIOEnd = false;
  bool m_bRequesting = false;
  int32_t m_nFailures = 0;
  bool m_bFailed = false, m_bDamaged = false, m_bRefused = false, m_bLacks = false;
  std::string m_strFullUrl;
};

}  // namespace client
