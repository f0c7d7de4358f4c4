// ResourceSingleton: every asset by its number. It finds the row in the resource table, fetches the file, parses it on
// a worker or in slices of the frame, and tells whoever asked. See Resource.h for how it is used.
//
// Main thread only.
#pragma once

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/frame/Singleton.h"
#include "resources/ResourceManager.h"
#include "resources/ResourceTimeOut.h"

namespace platform {
class Texture;
class Transform;
}  // namespace platform

namespace client {

class AllResinfo_Csv;
class DynamicResourceManager;
class ResInfoResourceManager;
struct UIInstBundle;

// The bytes of a dynamic request; none when there is no such file.
using OnDynamicResourceLoaded = Delegate<void(const StreamPtr&)>;

class ResourceSingleton : public SingletonOf<ResourceSingleton> {
 public:
  ResourceSingleton();
  ~ResourceSingleton() override;

  // --- Resources

  // The resource of that number, which may still be loading: then `load` is called once when it has loaded. What can't
  // be had for now is asked for again as long as somebody holds it, so callers needn't know of failures. None when
  // there is no such resource. Whoever gets one gives it back by UnLoadResource.
  //   uLoadWeigth  0 is fetched first, 5 last
  //   nReplaceExr  replaces the row's m_ResExr unless it is 0; with bResetReplaceExr also then
  //   objExr       for the row's m_ResExrobj, unless it is none
  //   bLock        a new one is kept although nobody uses it, until UnLockResource
  ResourcePtr LoadResourceByID(int32_t res, const OnResourceLoaded& load, int32_t uLoadWeigth, int32_t nReplaceExr = 0,
                               const Value& objExr = {}, bool bLock = false, bool bResetReplaceExr = false);
  // Gives it back, and takes back the callback, if there is one.
  void UnLoadResource(const ResourcePtr& res, const OnResourceLoaded& onloaded = {});
  // A resource whose file is there and that waits for its turn isn't parsed.
  void StopDownLoad(const ResourcePtr& res);
  // None when it isn't there; nothing is loaded. Is given back like the other.
  ResourcePtr GetResource(int32_t nResID);
  // Parses a resource that needs no file.
  ResourcePtr _ImpLoadResourceByID(const ResInfoPtr& resinfo, const OnResourceLoaded& load);
  // Loads the resource table itself; once more when that failed.
  ResourcePtr LoadResource(const ResInfoPtr& resinfo, const OnResourceLoaded& load);
  // Ends the lock, and gives back the reference of a preload that has forgotten it.
  void UnLockResource(int32_t iresID);
  // Gives back the reference of a locked preload, once.
  void UnLoadPreload(const ResourcePtr& res);

  // --- The resource table: what stands in the row, or the value that is named

  // It can be had in this installation. True as long as no extra package is missing.
  bool HasResource(int32_t uID);
  ResInfoPtr GetResInfo(int32_t resId);
  int32_t GetResourceExr(int32_t nResID);            // 0
  std::string GetResourceExrString(int32_t nResID);  // ""
  int32_t GetResourceSize(int32_t nResID);           // 0
  eResType GetResourceType(int32_t nResID);          // eUnDefine
  int32_t GetResourceID(const std::string& str);     // 0; only in development mode
  std::string GetResourceName(int32_t uID);          // "nullres"
  void UpdateToMem(const std::shared_ptr<AllResinfo_Csv>& csv);

  // --- Files that aren't in the table. One of each kind at a time: false when another one is still on its way.
  // The callback is called once; the bytes are its own with bPopStream, or else gone after it.

  // By a path or an address; the first name is for the log.
  bool DownDynamicResource(const std::string& strLocalCache, const std::string& strLocalResUrl, bool bCanStop,
                           const OnDynamicResourceLoaded& notify, int32_t uLoadWeigth = 2, bool bPopStream = false);
  // By the addresses of servers that offer the same, into the local file. With bCanStop it may be stopped. A server
  // that sends more than nMostBytes isn't asked again.
  bool DownHttpDyResource(const std::string& strLocalCache, const std::vector<std::string>& strHttpUrl, bool bCanStop,
                          const OnDynamicResourceLoaded& notify, int32_t uLoadWeigth = 2, bool bPopStream = false,
                          int64_t nMostBytes = 4ll << 30);
  // The one by addresses that is on its way.
  ResourcePtr GetHttpDyRes() const { return m_http.res; }

  // --- For the downloads

  // A request that they took has ended: well, or with the state eNoFile.
  void OnDownLoadend(const ResourcePtr& res);
  // A request for a file that isn't in the table has failed.
  void OnDynamicFailed(const ResourcePtr& res);

  // --- Managers. Each type has one; the first counts.

  void RegManager(eResType eType, std::unique_ptr<ResourceManager> resmgr);
  // With its word in the resource table, and for how many seconds unused ones are kept.
  template <class T>
  void RegManager(eResType type, const char* word, float cacheTime) {
    RegManager(type, std::make_unique<ResourceManagerOf<T>>(type, word, cacheTime));
  }
  void UnRegManager(eResType eType);
  ResourceManager* GetManager(int32_t eType) const;
  ResInfoResourceManager* GetResinfoMgr() const { return m_resinfoMgr; }

  // --- What stands in for what is missing

  // The model that is shown while another one loads; none unless DataConfig names one.
  const ResourcePtr& GetDefaultModelRes() const { return m_defaultModel; }
  // The UI data bundle of web platforms.
  bool IsUIDataLoaded() const;
  float GetUIDataLoadProgress() const;
  bool TryGetUIInstBundle(int32_t uiIndex, UIInstBundle& bundle) const;

  // Scripts may still ask for this; it has no effect.
  void SetToughLoadUI(bool value) {}

  // Where atlases and fonts of the interface put their objects.
  Ref<SceneObject> s_gResourceRootGameObject;
  Ref<Transform> s_gUIAtlasRootTransform, s_gUIFontRootTransform;
  // The next number for a texture that lies in another resource's file; whoever takes it adds 1.
  int32_t s_nTextureId = 50000000;

  // Ends all resources that nobody uses.
  static void UnLoadUnRefResource();
  // Gives up one reference of each resource in use; or ends all of them and their managers, and nothing loads again.
  void UnLoadAll(bool bTrueUnload);
  // When this update began.
  static inline float RealTimerCache = 0;

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void UpdateForDestroy(float fTime, float fDTime) override;
  void OnEngineInitedAndProLoadResLoaded() override;
  void OnLowMemoryCallback() override { UnLoadUnRefResource(); }

 private:
  // A request for a file that isn't in the table.
  struct DynamicRequest {
    ResourcePtr res;  // on its way
    OnDynamicResourceLoaded notify;
    ResourcePtr toUnload;  // delivered
  };
  // The parses on workers.
  struct Workers;

  void regManagers();  // in ResourceManagers.cpp

  void offer(const ResourcePtr& res);
  void offerWaiting();
  void parse(const ResourcePtr& res);
  void _Loaded(const ResourcePtr& res);
  void handOn();
  void stepTimeOuts();
  void end(const ResourcePtr& res, bool good, const std::string& fault = {});
  void begin(const ResourcePtr& res);
  bool hasFailed(const ResourcePtr& res);
  void askAgain(float fDTime);
  bool _CanStopDownload(const ResourcePtr& res);

  // The number for another request of that kind, or 0.
  int32_t freeDynamicId(const DynamicRequest& request, const OnDynamicResourceLoaded& notify, const char* noNotify);
  bool startDynamic(DynamicRequest& request, int32_t id, const OnDynamicResourceLoaded& notify, int32_t exr,
                    const std::string& label, int32_t uLoadWeigth, bool bPopStream);
  void deliver(DynamicRequest& request, const ResourcePtr& res);
  void OnDynamicResLoaded(const ResourcePtr& res) { deliver(m_dy, res); }
  void OnHttpDyResLoaded(const ResourcePtr& res) { deliver(m_http, res); }

  ResourcePtr holdTexture(int32_t id, const std::function<void(const Ref<Texture>&)>& use);
  void _ProLoadResAfterEngineInited();
  void releaseHeld();

  std::array<std::unique_ptr<ResourceManager>, eResType::eMaxResTypeNum> m_arrResMgr;
  ResInfoResourceManager* m_resinfoMgr = nullptr;
  bool m_bEnded = false;
  // Requests that no helper could take yet, by weight; resources that can be parsed in this or a later frame; and those
  // that are parsed in slices, a few at a time.
  std::array<std::deque<ResourcePtr>, 6> m_DelayQuestDownLoader;
  std::vector<ResourcePtr> m_DelayNotifyDownLoaded;
  std::deque<ResourcePtr> m_WaitTimeOut;
  // What couldn't be had, and the seconds until it is asked for again.
  struct Again {
    ResourcePtr res;
    float wait;
  };
  std::vector<Again> m_again;
  std::vector<ResourceTimeOut> m_TimeOuts;
  std::shared_ptr<Workers> m_workers;
  DynamicRequest m_dy, m_http;

  // Held from the start of the engine on.
  ResourcePtr m_rPinkResource, m_rTransparentResource, m_blockTex, m_ShadowTex, m_DefaultTex, m_defaultModel;
  ResourcePtr m_ObjectDistortionTexRes, m_ObjectDistortionAlphaTexRes, m_rUIDataResource;
  bool m_bDelayPreLoadDefaultRes = false;
  float m_fCurDelayTime = 0;
  const uint32_t m_uFixedMaxMemoery;  // megabytes of resources above which unused ones go at once
};

}  // namespace client
