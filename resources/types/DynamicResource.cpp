#include "resources/types/DynamicResource.h"

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "platform/io/url.h"
#include "resources/ResourceSingleton.h"

namespace client {

DynamicResource::DynamicResource(const ResInfoPtr& resinfo)
    : Resource(resinfo), m_strLocalPath(DataConfig::s_strLocalDynamicResPath) {
  const std::string url = GetFullUrl();
  m_bUseHttp = isWebAddress(url) && !GlobalConfig::s_PlatformFlash;
}

std::string DynamicResource::GetFullUrl() {
  if (GetResInfo()->m_ResExr != FLAG_DYNAMIC_HTTP) return m_strLocalPath;
  const auto& urls = DataConfig::s_vDynamicResPath;
  const int32_t used = DataConfig::s_nCurUseHttpUrl;
  if (uint32_t(used) < urls.size() && !urls[size_t(used)].empty()) return urls[size_t(used)];
  LDebug::Warning("DataConfig.s_vDynamicResPath array length is smaller than DataConfig.s_nCurUseHttpUrl  ", used);
  return "";
}

StreamPtr DynamicResource::PopStream() {
  StreamPtr stream = GetStream();
  forgetStream();
  return stream;
}

void DynamicResource::OnLoaded(int32_t nUseData) {
  Resource::OnLoaded(nUseData);
  m_bIsLoaded = GetResState() == eResourceState::eLoaded;
}

void DynamicResource::OnLoadFailed() {
  Resource::OnLoadFailed();
  if (ResourceSingleton* resources = ResourceSingleton::Inst()) resources->OnDynamicFailed(shared_from_this());
}

int32_t DynamicResourceManager::GetFreeResId() {
  constexpr int32_t first = DataConfig::s_DynamicRes, count = DataConfig::s_DynamicResEnd - first + 1;
  const int32_t begin = m_nLastResId == 0 ? 0 : m_nLastResId + 1 - first;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t id = first + (begin + i) % count;
    if (!HasResource(id)) return m_nLastResId = id;
  }
  return m_nLastResId = 0;
}

}  // namespace client
