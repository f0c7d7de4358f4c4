/*
 * Fetches files that have no table row and lends them their ids. The address comes from the
 * configuration according to m_ResExr, and the manager hands out ids from a fixed range in
 * rotation.
 */
#include "resources/types/DynamicResource.h"

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "platform/io/url.h"
#include "resources/ResourceSingleton.h"

namespace client {

DynamicResource::DynamicResource(const ResInfoPtr& resinfo) : Resource(resinfo) {
  // Only a request by addresses names a file to save into; a single address is fetched like any resource's.
  m_bUseHttp = resinfo->m_ResExr == FLAG_DYNAMIC_HTTP && isWebAddress(GetFullUrl()) && !GlobalConfig::s_PlatformFlash;
}

std::string DynamicResource::GetFullUrl() {
  if (GetResInfo()->m_ResExr != FLAG_DYNAMIC_HTTP) return DataConfig::s_strLocalDynamicResPath;
  const auto& urls = DataConfig::s_vDynamicResPath;
  const int32_t used = DataConfig::s_nCurUseHttpUrl;
  // The cast turns a negative index into a huge one, so a single comparison covers both ends.
  if (uint32_t(used) < urls.size() && !urls[size_t(used)].empty()) return urls[size_t(used)];
  LDebug::Warning("DataConfig.s_vDynamicResPath array length is smaller than DataConfig.s_nCurUseHttpUrl  ", used);
  return "";
}

StreamPtr DynamicResource::PopStream() {
  // Held here first, so that forgetting it doesn't end its life.
  StreamPtr stream = GetStream();
  forgetStream();
  return stream;
}

void DynamicResource::OnLoaded(int32_t nUseData) {
  Resource::OnLoaded(nUseData);
  // The flag keeps IsLoaded true after PopStream has taken the bytes.
  m_bIsLoaded = GetResState() == eResourceState::eLoaded;
}

void DynamicResource::OnLoadFailed() {
  Resource::OnLoadFailed();
  if (ResourceSingleton* resources = ResourceSingleton::Inst()) resources->OnDynamicFailed(shared_from_this());
}

bool DynamicResourceManager::CheckIsFree(int32_t resId) {
  // Both ends of the range count.
  return resId >= DataConfig::s_DynamicRes && resId <= DataConfig::s_DynamicResEnd && !HasResource(resId);
}

int32_t DynamicResourceManager::GetFreeResId() {
  constexpr int32_t first = DataConfig::s_DynamicRes, count = DataConfig::s_DynamicResEnd - first + 1;
  // Begins just after the last id lent. With eleven ids and the last one lent, begin is 11, and 11
  // % 11 leads back to the first.
  const int32_t begin = m_nLastResId == 0 ? 0 : m_nLastResId + 1 - first;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t id = first + (begin + i) % count;
    if (CheckIsFree(id)) return m_nLastResId = id;
  }
  // With all ids taken, the next search starts from the beginning.
  return m_nLastResId = 0;
}

}  // namespace client
