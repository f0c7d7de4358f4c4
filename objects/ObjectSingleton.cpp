#include "objects/ObjectSingleton.h"

#include "core/config/GlobalConfig.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/manager/Registrations.h"

namespace client {

ObjectSingleton::ObjectSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eObjectsSingleton, eSingletonDeclare::eObjectsSingleton) {}
ObjectSingleton::~ObjectSingleton() = default;
ShieldPolicy::ShieldPolicy() : mDelDisplayTimeStamp(GlobalConfig::Time_Ms()) {}

void ObjectSingleton::InitSingleton() {
  m_bgameExit = false;
  registerObjectSystem(*this);
}

void ObjectSingleton::AddObjectFactory(std::unique_ptr<ObjectFactory> ef) {
  const eObjectType type = ef->GetFactoryType();
  m_objects.AddFactory(type, std::move(ef));
}

void ObjectSingleton::SingletonUpdate(float fTime, float fDTime) {
  RenderObjectVisiableMask::ClearROVCurCount();
  m_objects.Update(fTime, fDTime);
  m_objects.LateUpdate(fTime, fDTime);
}

void ObjectSingleton::UpdateForDestroy(float, float) { m_objects.DeleteWaiting(); }
void ObjectSingleton::PrepareRender() { ObjectWrapper::ResetInitNum(); }

void ObjectSingleton::OnMapScaleChange() {
  for (const bool bStatic : {true, false})
    for (const auto& [handle, object] : m_objects.Objects(bStatic)) object->PositionDirty();
}

void ObjectSingleton::UnInitSingleton() {
  m_bgameExit = true;
  m_objects.DeleteAll();
}

}  // namespace client
