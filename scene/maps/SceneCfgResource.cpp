#include "scene/maps/SceneCfgResource.h"

#include "resources/ResourceSingleton.h"
#include "scene/blocks/SceneCfgBase.h"

namespace client {

void SceneCfgResource::Register() {
  constexpr float kCacheTime = 30;
  ResourceSingleton::Inst()->RegManager(eResType::eSceneCfg, std::make_unique<ResourceManagerOf<SceneCfgResource>>(
                                                                 eResType::eSceneCfg, "scfg", kCacheTime));
}

bool SceneCfgResource::_LoadByCustom() {
  if (GetStream()) m_buffer = GetStream()->GetBuffer().copy();
  return IsLoaded();
}

bool SceneCfgResource::LoadSceneConfig(SceneCfgBase& cfg) const {
  KerrowStream stream = KerrowStream::Over(m_buffer);
  return !cfg.Initialize(stream);
}

}  // namespace client
