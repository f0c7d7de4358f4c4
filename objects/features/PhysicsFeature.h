// PhysicsFeature: lets taps meet a display, and puts it on the ground of each new map.
#pragma once

#include "objects/features/Feature.h"
#include "platform/base/geometry.h"
#include "platform/base/value.h"

namespace client {

struct PickResult;

class PhysicsFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Physics;
  using Feature::Feature;

  // None when the ray misses it.
  PickResult* IsPick(const Ray& ray) const;
  bool GetPick() const;
  void SetPick(bool b);
  void SetCollider(bool c);
  int32_t PickWeight() const;
  void setPickWeight(int32_t weight);
  Value PickResultObj() const;
  void setPickResultObj(const Value& custom);

  // The height of the ground must be looked up; never for a display that hangs on another.
  bool PosDirty() const { return m_bPosDirty; }
  void setPosDirty(bool dirty);
  void setNeedAutoCloseHeight(bool need) { m_bNeedAutoCloseHeight = need; }

  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) override;

 private:
  bool m_bPosDirty = true, m_bNeedAutoCloseHeight = true;
  // What the old model hands on to the new one.
  int32_t m_nPickWeight = 20;
  Value m_pickResultObj;
};

}  // namespace client
