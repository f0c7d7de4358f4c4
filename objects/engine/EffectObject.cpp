/*
 * Carries an effect's speed down to its particles and animations, restarts a revived effect and
 * decides which effects the cache keeps. applySpeed waits until a change is pending, the object is
 * ready and it has an option, so the setter and both resource hooks call it. Whichever call finds
 * all three does the work and clears the flag.
 */
#include "objects/engine/EffectObject.h"

#include "components/GameObjectOption.h"
#include "components/fx/Spawners.h"
#include "core/config/GlobalConfig.h"
#include "platform/gfx/particles/particle_system.h"

namespace client {

void EffectObject::UpdateAnimatorSpeed(GameObjectOption& option, float speed) {
  option.SetCombinedEffectSpeed(speed);
  option.EachNode([&](GAMEOBJECTOPTIONS& node) {
    node.UpdateSpeed(speed);
    if (node._particle) node._particle->setSpeed(speed);
  });
  // Options nested in this one get the speed by recursion, each with its own combined effect and
  // nodes.
  option.EachWithin([&](GameObjectOption& part) { UpdateAnimatorSpeed(part, speed); });
}

void EffectObject::applySpeed() {
  if (!m_bUpdateScaleChanged || !IsInited() || !m_goo) return;
  m_bUpdateScaleChanged = false;
  UpdateAnimatorSpeed(*m_goo, m_fUpdateScale);
}

void EffectObject::setUpdateScale(float scale) {
  DynamicObject::setUpdateScale(scale);
  applySpeed();
}

void EffectObject::_UpdateObjectInfo(const ResourcePtr& res) {
  DynamicObject::_UpdateObjectInfo(res);
  applySpeed();
}

void EffectObject::_ReSetResInfo(const ResourcePtr& res) {
  DynamicObject::_ReSetResInfo(res);
  applySpeed();
}

void EffectObject::RealRevive() {
  if (!m_goo) return;
  m_goo->ResetAnimator();
  m_goo->ReplayCustom();
}

EffectObjectFactory::EffectObjectFactory() : ObjectFactory(eObjectType::eEffectObject, "effobj") {
  setcacheMax(GlobalConfig::s_CacheEffect ? GlobalConfig::s_nEffectCacheMax : 0);
}

ObjectPtr EffectObjectFactory::CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) {
  return std::make_shared<EffectObject>(handle, info, eObjectType::eEffectObject, notify);
}

bool EffectObjectFactory::PushToPool(const ObjectPtr& object) {
  // An object without a node counts as whole.
  bool whole = !object->GetObject() || !object->GetObject()->getInChildren<OnTimeDestroy>(true);
  // A renderer that was never set is no loss. One that was set and is gone has ended on its own,
  // and a single such node keeps the effect out of the cache.
  if (const GameObjectOption* option = object->GetOption())
    option->EachNode([&](const GAMEOBJECTOPTIONS& node) { whole &= node._render || !node._render.everSet(); });
  return whole && ObjectFactory::PushToPool(object);
}

bool EffectObjectFactory::CheckROV(ObjectWrapper& object) {
  object.SetCategoryHidden(object.AskCategory());
  return !object.IsCategoryHidden();
}

}  // namespace client
