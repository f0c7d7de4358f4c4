#include "resources/ResourceManager.h"

#include <algorithm>
#include <iterator>

#include "core/LDebug.h"
#include "core/tables/CsvWrapperManager.h"
#include "resources/DependResources.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/AllResinfo_Csv.h"

namespace client {

namespace {

// A failed resource that nobody holds keeps later requests from trying at once again; not longer than this, in seconds.
constexpr float kRetryTime = 30;

bool isFailed(const Resource& res) { return res.GetResState() == eResourceState::eNoFile && !res.IsLoaded(); }

// An update has brought another file since it was asked for, or one of something that it needs. Each table has rows of
// its own, so that this costs nothing for all that was made by the present one.
bool isReplaced(Resource& res, const ResInfoPtr& row) {
  if (!row || row == res.GetResInfo()) return false;
  return row->m_Version != res.GetResInfo()->m_Version ||
         std::ranges::any_of(res.DependResource().m_listNeedResource, [](const ResourcePtr& need) {
           return isReplaced(*need, ResourceSingleton::Inst()->GetResInfo(need->ResID()));
         });
}

// Of all types: each manager tells what is left when its turn comes.
void reportLeaks() {
  if (!CsvWrapperManager::Inst()) return;
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  for (const auto& [id, instances] : Resource::GetMapGame2Resource())
    if (const ResInfoPtr row = table && instances >= 2 ? table->GetResInfo(id) : nullptr)
      LDebug::Error("The game is exit but there are still objects not released!", row->m_OrgName);
}

}  // namespace

ResourcePtr ResourceManager::LoadResource(const ResInfoPtr& resInfo, bool bLock) {
  if (ResourcePtr found = GetResource(resInfo)) {
    const bool canBeOld = m_bCanAutoUnload || m_eType == eResType::eFont;
    const bool isOld = canBeOld && !isFailed(*found) && isReplaced(*found, resInfo);
    if (!isOld && (!found->IsLoaded() || !found->IsOutdated())) return found;
    retire(found);
  }
  const ResourcePtr res = CreateResource(resInfo);
  res->SetLockResource(bLock);
  res->SetCacheTime(m_fCacheTime);
  // It must be there before its needs are requested: they may need it in turn.
  m_mapResource.set(resInfo->m_ResID, res);
  resInfo->m_DownLoadWeigth = std::clamp(resInfo->m_DownLoadWeigth, 0, 5);
  res->LoadDependResource(resInfo->m_DownLoadWeigth);
  res->AddRef();
  return res;
}

ResourcePtr ResourceManager::GetResource(const ResInfoPtr& resinfo) {
  const int32_t id = resinfo->m_ResID;
  if (const ResourcePtr* used = m_mapResource.find(id)) {
    (*used)->AddRef();
    return *used;
  }
  _AddToUnLoad();
  const ResourcePtr res = m_mapUnLoad.get(id);
  if (!res) return nullptr;
  res->AddRef();
  if (isFailed(*res) && !res->IsAskedAgain()) return res;
  if (!isFailed(*res)) res->SetCacheTime(m_fCacheTime);  // else its time runs on, however often it is asked for
  res->m_bIsInWaitUnLoad = false;
  m_mapUnLoad.erase(id);
  m_mapResource.set(id, res);
  return res;
}

bool ResourceManager::HasResource(int32_t nResID) {
  _AddToUnLoad();
  return m_mapResource.contains(nResID) || m_mapUnLoad.contains(nResID);
}

std::vector<ResourcePtr> ResourceManager::AllOf(int32_t nResID) {
  _AddToUnLoad();
  std::vector<ResourcePtr> all;
  for (const auto* there : {&m_mapResource, &m_mapUnLoad})
    if (const ResourcePtr* one = there->find(nResID)) all.push_back(*one);
  std::ranges::copy_if(m_vRetired, std::back_inserter(all), [=](const auto& res) { return res->ResID() == nResID; });
  return all;
}

bool ResourceManager::UnLoadResource(const ResourcePtr& res) {
  if (!res || res->IsDestroyed()) return false;
  if (res->SubRef() > 1 || !m_bCanAutoUnload || res->m_bIsInWaitUnLoad) return true;
  const eResourceState state = res->GetResState();
  if (state == eResourceState::eLoading || state == eResourceState::eWaitNeedResources) return false;
  m_mapResource.erase(res->ResID());
  if (!m_CanStopDownLoad(res)) setAside(res);
  return true;
}

void ResourceManager::OnLoadEnd(const ResourcePtr& res) {
  if (res->IsDestroyed()) return;
  if (res->IsBundleOpen() && m_bCanAutoUnload) m_vOpenBundles.push_back(res);
  if (res->m_bIsInWaitUnLoad) return;
  const bool failed = isFailed(*res), held = res->GetRef() > 1;
  if (failed) res->SetCacheTime(std::min(m_fCacheTime, kRetryTime));
  const bool stays = failed ? held && res->IsAskedAgain() : held || !m_bCanAutoUnload;
  if (stays) return;
  m_mapResource.erase(res->ResID());
  setAside(res);
}

void ResourceManager::setAside(const ResourcePtr& res) {
  res->m_bIsInWaitUnLoad = true;
  m_vWaitToUnLoad.push_back(res);
}

void ResourceManager::retire(const ResourcePtr& res) {
  res->SubRef();
  res->m_bIsInWaitUnLoad = true;
  m_mapResource.erase(res->ResID());
  m_vRetired.push_back(res);
}

void ResourceManager::_AddToUnLoad() {
  for (const ResourcePtr& res : m_vWaitToUnLoad)
    if (res->IsDestroyed())
      LDebug::Error("Resource has be destroyed that is impossble!");
    else
      m_mapUnLoad.set(res->ResID(), res);
  m_vWaitToUnLoad.clear();
}

// Whatever ends may let go of others here, or ask for them again: so all are taken out first.
template <class F>
void ResourceManager::endUnused(F isOver) {
  _AddToUnLoad();
  std::vector<ResourcePtr> over;
  for (auto at = m_mapUnLoad.begin(); at != m_mapUnLoad.end();) {
    if (at->second->m_bParsing || !isOver(*at->second)) {
      ++at;
      continue;
    }
    over.push_back(at->second);
    at = m_mapUnLoad.erase(at);
  }
  for (const ResourcePtr& res : over) res->Destroy();
}

void ResourceManager::DropFailed(int32_t nResID) {
  endUnused([=](const Resource& res) { return res.ResID() == nResID && isFailed(res); });
  if (const ResourcePtr* used = m_mapResource.find(nResID); used && (*used)->HasFailed()) (*used)->BeginAgain(true);
}

void ResourceManager::UpdateResourceLoadState(float, float fDTime) {
  std::erase_if(m_vOpenBundles, [](const std::weak_ptr<Resource>& open) {
    const ResourcePtr res = open.lock();
    if (res && res->IsNeedIOEnd()) res->OnIOEnd();
    return !res || !res->IsBundleOpen();
  });
  endUnused([=](Resource& res) { return res.UpdatingCacheTime(fDTime); });
  // Whatever ends may retire others.
  for (size_t i = m_vRetired.size(); i-- > 0;)
    if (const ResourcePtr res = m_vRetired[i]; res->GetRef() <= 1 && !res->m_bParsing) {
      m_vRetired.erase(m_vRetired.begin() + ptrdiff_t(i));
      res->Destroy();
    }
}

void ResourceManager::UnLoadUnRefResource() {
  endUnused([](const Resource&) { return true; });
}

void ResourceManager::UnLoadAll(bool bTrueUnLoad) {
  std::vector<ResourcePtr> all;
  for (const auto& [id, res] : m_mapResource) all.push_back(res);
  if (!bTrueUnLoad) {
    if (!m_bCanAutoUnload) return;
    for (const ResourcePtr& res : all) {
      if (res->GetRef() <= 2) res->SetCacheTime(m_fCacheTime);
      UnLoadResource(res);
    }
    return;
  }
  LDebug::Log("Unload All--", m_strType, " Resources", 0);
  reportLeaks();
  _AddToUnLoad();
  for (const auto& [id, res] : m_mapUnLoad) all.push_back(res);
  all.insert(all.end(), m_vRetired.begin(), m_vRetired.end());
  m_mapResource.clear();
  m_mapUnLoad.clear();
  m_vRetired.clear();
  for (const ResourcePtr& res : all) res->Destroy();
  m_vWaitToUnLoad.clear();  // those that others let go of meanwhile
}

}  // namespace client
