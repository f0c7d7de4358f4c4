#include "resources/templates/IEngineGameObjectResource.h"

#include "core/GF.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "resources/DependResources.h"
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/loaders/SplitPrefabLoader.h"

namespace client {

bool IEngineGameObjectResource::Compress() const {
  const eEnginePlatform platform = PlatformDefine::EngineRuntimePlatform();
  return platform == eEnginePlatform::eFlash || platform == eEnginePlatform::eErrorPlatform;
}

bool IEngineGameObjectResource::_LoadByCustomByTimeOut(float lastFrameTime, float timeOut) {
  if (!m_prefabLoader) {
    if (!GetStream() || GetStream()->Length() == 0) throw BadData("资源不存在 资源" + GetOrgName());
    if (GetResInfo()->m_ResExr == 1)
      m_prefabLoader = std::make_unique<CombinePrefabLoader>(GetOrgName(), GetStream(), false);
    else
      m_prefabLoader = std::make_unique<SplitPrefabLoader>(GetOrgName(), GetStream(), false);
    for (const ResourcePtr& need : DependResource().m_listNeedResource) m_prefabLoader->SetRelatedResource(need);
  }
  if (!m_master) {
    if (!m_prefabLoader->ProceedParsing(lastFrameTime, timeOut)) return false;
    if (!m_prefabLoader->IsVaild()) throw BadData("prefab加载失败 " + GetOrgName());
    m_master = std::make_unique<MasterCopy>(m_prefabLoader->GetResult());
  }
  if (!m_master->Build(lastFrameTime, timeOut)) return false;
  m_go = m_master->Root();
  return true;
}

void IEngineGameObjectResource::_DestoryRes() {
  m_go = nullptr;
  m_master = nullptr;
  m_prefabLoader = nullptr;
}

Value IEngineGameObjectResource::InstantiateGameObject(int32_t layer) {
  if (!m_go) return {};
  Resource::InstantiateGameObject(layer);
  const double start = GF::Seconds();
  SceneObject* object = m_master->Clone(layer);
  GlobalConfig::s_fInstGameObjectElsp += float(GF::Seconds() - start);
  return object;
}

void IEngineGameObjectResource::ComBinGameobject1(const Value& obj, int32_t) {
  InstanceAs<SceneObject>(obj)->setActive(true);
}

void IEngineGameObjectResource::DestroyGameObject(const Value& obj) {
  Resource::DestroyGameObject(obj);
  destroy(InstanceAs<SceneObject>(obj));
}

}  // namespace client
