// ResourceManager: keeps the resources of one type, each once, counts who uses them and ends them some time after the
// last one let go. It knows nothing of files; ResourceSingleton loads what it makes, and is the one who calls it.
//
//   class SoundConfigResourceManager final : public ResourceManager {
//    public:
//     SoundConfigResourceManager() : ResourceManager(eResType::eSoundConfig, "soundcfg") {
//       m_bCanAutoUnload = true;
//       m_fCacheTime = 10;
//     }
//    protected:
//     ResourcePtr CreateResource(const ResInfoPtr& resInfo) override { return
//     std::make_shared<SoundConfigResource>(resInfo); }
//   };
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "resources/Resource.h"

namespace client {

// Takes a resource that nobody wants any more out of the queue for downloads, and ends it; true when it did.
using CamStopDownload = Delegate<bool(const ResourcePtr&)>;

class ResourceManager {
 public:
  ResourceManager(eResType eType, std::string strType) : m_eType(eType), m_strType(std::move(strType)) {}
  virtual ~ResourceManager() = default;
  static constexpr float kKeep = 9999999;  // a cache time: until exit

  eResType GetResType() const { return m_eType; }
  const std::string& GetResTypeString() const { return m_strType; }
  void SetCanStopFunction(CamStopDownload can) { m_CanStopDownLoad = std::move(can); }
  // Seconds that an unused resource is kept; for those that are made or asked for from now on.
  void SetCacheTime(float fTime) { m_fCacheTime = fTime; }

  // The resource of that row, made when there is none, locked or not; one reference more.
  ResourcePtr LoadResource(const ResInfoPtr& resInfo, bool bLock);
  // The same, but none when there is none.
  ResourcePtr GetResource(const ResInfoPtr& resinfo);
  // Gives a reference back. False when it stays for now because it is loading.
  bool UnLoadResource(const ResourcePtr& res);
  // Its load has ended: one that nobody wants any more is kept for a while and ended then.
  void OnLoadEnd(const ResourcePtr& res);
  // One that failed counts as never asked for, so that the next request tries at once and waits for it.
  void DropFailed(int32_t nResID);

  // Each frame.
  void UpdateResourceLoadState(float fTime, float fDTime);
  // Ends all that nobody uses.
  void UnLoadUnRefResource();
  // Gives up a reference of each, or, at exit, ends them all.
  void UnLoadAll(bool bTrueUnLoad);

  // Those in use and those that nobody uses.
  int32_t GetResourcesNums() const { return int32_t(m_mapResource.size()); }
  int32_t GetReadyToUnloadResourcesNums() const { return int32_t(m_mapUnLoad.size()); }
  const OrderedMap<int32_t, ResourcePtr>& GetMapResource() const { return m_mapResource; }
  // Used or unused.
  bool HasResource(int32_t nResID);
  // That one, and those which it has replaced and somebody still holds.
  std::vector<ResourcePtr> AllOf(int32_t nResID);

 protected:
  virtual ResourcePtr CreateResource(const ResInfoPtr& resInfo) = 0;

  bool m_bCanAutoUnload = false;  // false: once loaded, they stay until exit
  float m_fCacheTime = 30;

 private:
  // The next request makes another one; whoever holds this one keeps it.
  void retire(const ResourcePtr& res);
  void _AddToUnLoad();
  void setAside(const ResourcePtr& res);
  template <class F>
  void endUnused(F isOver);

  const eResType m_eType;
  const std::string m_strType;  // the word of the resource table
  CamStopDownload m_CanStopDownLoad;
  OrderedMap<int32_t, ResourcePtr> m_mapResource;  // used or loading
  std::vector<ResourcePtr> m_vWaitToUnLoad;        // let go since the last look
  OrderedMap<int32_t, ResourcePtr> m_mapUnLoad;    // unused; their time runs down
  std::vector<ResourcePtr> m_vRetired;             // in none of these any more, but still held
  std::vector<std::weak_ptr<Resource>> m_vOpenBundles;
};

// For a type whose manager makes its resources and nothing else. Unused ones stay for that many seconds, or kKeep.
template <class T>
class ResourceManagerOf final : public ResourceManager {
 public:
  ResourceManagerOf(eResType eType, std::string strType, float cacheTime) : ResourceManager(eType, std::move(strType)) {
    m_fCacheTime = cacheTime;
    m_bCanAutoUnload = cacheTime < kKeep;
  }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override { return std::make_shared<T>(resInfo); }
};

}  // namespace client
