/*
 * Keeps a copy of a scene file's bytes and lets each caller parse them from the beginning through
 * a stream of its own.
 */
#include "scene/maps/SceneCfgResource.h"

#include "resources/ResourceSingleton.h"
#include "scene/blocks/SceneCfgBase.h"

namespace client {

void SceneCfgResource::Register() {
  ResourceSingleton::Inst()->RegManager<SceneCfgResource>(eResType::eSceneCfg, "scfg", 30);
}

bool SceneCfgResource::_LoadByCustom() {
  if (GetStream()) m_buffer = GetStream()->GetBuffer().copy();
  return IsLoaded();
}

bool SceneCfgResource::LoadSceneConfig(SceneCfgBase& cfg) const {
  KerrowStream stream = KerrowStream::Over(m_buffer);
  // Initialize returns true on failure, hence the negation.
  return !cfg.Initialize(stream);
}

}  // namespace client
