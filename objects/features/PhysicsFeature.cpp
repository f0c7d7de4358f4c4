/*
 * Passes picking and collider calls on to the main object, with neutral answers when there is
 * none, and sets that object on the ground once its position is marked dirty. Around a change of
 * the model it carries the pick weight and the custom pick result from the old object to the new
 * one.
 */
#include "objects/features/PhysicsFeature.h"

#include "components/picking/PhysicsWorld.h"
#include "core/config/GlobalConfig.h"
#include "objects/engine/DynamicObject.h"

namespace client {

PickResult* PhysicsFeature::IsPick(const Ray& ray) const {
  return GetPick() && m_object->Ray(ray) ? m_object->GetPickResult().get() : nullptr;
}

bool PhysicsFeature::GetPick() const { return m_object && m_object->GetPick(); }
void PhysicsFeature::SetPick(bool b) {
  if (m_object) m_object->SetPick(b);
}
void PhysicsFeature::SetCollider(bool c) {
  if (m_object) m_object->SetCollider(c);
}

int32_t PhysicsFeature::PickWeight() const { return m_object ? m_object->PickWeight() : 0; }
void PhysicsFeature::setPickWeight(int32_t weight) {
  if (m_object) m_object->setPickWeight(weight);
}

Value PhysicsFeature::PickResultObj() const { return m_object ? m_object->PickResultObj() : Value(); }
void PhysicsFeature::setPickResultObj(const Value& custom) {
  if (m_object) m_object->setPickResultObj(custom);
}

void PhysicsFeature::setPosDirty(bool dirty) { m_bPosDirty = dirty && !(m_object && m_object->HasParent()); }

void PhysicsFeature::Update(float fTime, float fDTime) {
  if (!m_bPosDirty || !m_bNeedAutoCloseHeight || !IsInited()) return;
  // Leaves before the flag is cleared, so the lookup is put off to a later frame and not lost.
  if (m_object->LedPose()) return;  // its own ground counts afterwards
  m_bPosDirty = false;
  if (m_object->HasParent() || GlobalConfig::Is2DGame()) return;  // there y is no height
  const Vec3 at = m_object->GetPos();
  m_object->UpdateHeight(PhysicsWorld::TryGetHeight(m_object->GetWorldType(), at.x, at.z));
}

bool PhysicsFeature::ResetFeatureBegin(int32_t uDisplayID) {
  m_nPickWeight = PickWeight();
  m_pickResultObj = PickResultObj();
  return true;
}

void PhysicsFeature::ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) {
  // The base has to swap m_object first, because both setters below write to it; in the other
  // order the values would go back to the old object.
  Feature::ResetFeatureEnd(object, row);
  setPickWeight(m_nPickWeight);
  setPickResultObj(std::exchange(m_pickResultObj, {}));
}

}  // namespace client
