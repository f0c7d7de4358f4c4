/*
 * Loads an object template in time slices and then clones instances from its master copy. proceed
 * creates the loader, parses, and builds the master, and the members tell the next call where to
 * go on. m_go is set last, so instances can be made only from a finished master.
 */
#include "resources/templates/IEngineGameObjectResource.h"

#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "resources/DependResources.h"
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/loaders/SplitPrefabLoader.h"

namespace client {

bool IEngineGameObjectResource::Compress() const {
  const eEnginePlatform platform = PlatformDefine::EngineRuntimePlatform();
  return platform == eEnginePlatform::eFlash || platform == eEnginePlatform::eErrorPlatform;
}

bool IEngineGameObjectResource::_LoadByCustom() {
  // True means finished, not successful, hence the separate question below.
  while (!_LoadByCustomByTimeOut(GF::RealTimer(), 1)) {
  }
  return IsLoaded();
}

// What a failed try has begun would only fail again.
bool IEngineGameObjectResource::_LoadByCustomByTimeOut(float, float timeOut) try {
  return proceed(timeOut);
} catch (const std::exception&) {
  _DestoryRes();
  throw;
}

// Returns false when time ran out and it must be called again, true when the template is ready or
// given up.
bool IEngineGameObjectResource::proceed(float timeOut) {
  const auto giveUp = [this](const char* why) {
    // A resource that is already marked as failed isn't logged again.
    if (!HasFailed()) logError(why + GetOrgName());
    _DestoryRes();
    return true;
  };
  if (!m_prefabLoader) {
    if (!GetStream() || GetStream()->Length() == 0) return giveUp("资源不存在 资源");
    if (GetResInfo()->m_ResExr == 1)
      m_prefabLoader = std::make_unique<CombinePrefabLoader>(GetOrgName(), GetStream(), false);
    else
      m_prefabLoader = std::make_unique<SplitPrefabLoader>(GetOrgName(), GetStream(), false);
    // Handed over once, with the new loader and before any parsing.
    for (const ResourcePtr& need : DependResource().m_listNeedResource) m_prefabLoader->SetRelatedResource(need);
  }
  if (!m_master) {
    if (!m_prefabLoader->ProceedParsing(GF::FrameBegin(), timeOut)) return false;
    if (!m_prefabLoader->IsVaild()) return giveUp("prefab加载失败 ");
    m_master = std::make_unique<MasterCopy>(m_prefabLoader->GetResult());
  }
  if (!m_master->Build(GF::FrameBegin(), timeOut)) return false;
  m_go = m_master->Root();
  return true;
}

// Also puts proceed back to its start: the next call makes a new loader. The master goes before
// the loader whose result it was built from.
void IEngineGameObjectResource::_DestoryRes() {
  m_go = nullptr;
  m_master = nullptr;
  m_prefabLoader = nullptr;
}

Value IEngineGameObjectResource::InstantiateGameObject(int32_t layer) {
  if (!m_go) return {};
  Resource::InstantiateGameObject(layer);
  const PrefabDataBundle& data = *m_prefabLoader->GetResult();
  // This is logged only; the clone is still made.
  if (!data.bHasComponents)
    LDebug::Error(GetOrgName() + "资源在组装节点" + toText(data.nPrefabRootId) + "信息的时候找不px到组件数据");
  const double start = GF::Seconds();
  const float before = GlobalConfig::s_fInstGameObjectElsp;  // parts add their time, which is within this one
  SceneObject* object = m_master->Clone(layer);
  // Set, not added, so that nested parts don't count twice: with 2.0 before, a clone of 0.5 that
  // includes 0.3 for parts gives 2.5, not 2.8.
  GlobalConfig::s_fInstGameObjectElsp = before + float(GF::Seconds() - start);
  return object;
}

void IEngineGameObjectResource::ComBinGameobject1(const Value& obj, int32_t) {
  InstanceAs<SceneObject>(obj)->setActive(true);
}

void IEngineGameObjectResource::DestroyGameObject(const Value& obj) {
  // Parts are released while the object still exists, and even if obj no longer holds one.
  ReleasePart(obj);
  if (auto* object = InstanceAs<SceneObject>(obj)) MasterCopy::End(*object);
}

void IEngineGameObjectResource::ReleasePart(const Value& whole) {
  Resource::DestroyGameObject(whole);
  // The master may be gone already, since _DestoryRes doesn't wait for instances.
  if (m_master) m_master->ReleaseParts(whole);
}

}  // namespace client
