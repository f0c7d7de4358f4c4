#include "objects/engine/StaticObject.h"

#include "core/LDebug.h"
#include "resources/ResourceSingleton.h"

namespace client {

bool StaticObject::Update(float, float) {
  if (m_nObjectState == ObjectState::Revived) {
    InitReadyObject();
  } else if (m_bNeedLoadResource) {
    if (!CanInited()) return m_bSleep;
    requestResource();
  }
  if (m_nObjectState == ObjectState::Loading && m_res) m_fObjectInitProcess = m_res->GetDownLoadProcess() * 0.7f;
  UpdateDelay();
  return m_bSleep;
}

void StaticObject::requestResource() {
  releaseResource();
  m_bNeedLoadResource = false;
  m_onResourceLoaded = bind<&StaticObject::onLoaded>(this);
  m_nResID = m_ObjectInfo->m_uResID;
  m_res = ResourceSingleton::Inst()->LoadResourceByID(m_nResID, m_onResourceLoaded, m_ObjectInfo->m_uDownWeigth);
  if (!m_res)
    LDebug::Error("can\"t find res ", m_nResID);
  else if (m_res->IsLoaded())
    onLoaded(m_res);
}

void StaticObject::onLoaded(const ResourcePtr& res) {
  const auto self = shared_from_this();  // its owner may delete it when he hears of it
  ResourceLoaded(ResourcePtr(res));
}

}  // namespace client
