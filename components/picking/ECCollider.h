// ECCollider: volumes that follow a transform and are met by the ray of a tap.
//
// Main thread only.
#pragma once

#include "core/Platform.h"
#include "platform/object/transform.h"

namespace client {

class ECCollider {
 public:
  explicit ECCollider(Transform& transform) : m_transform(&transform) {}
  virtual ~ECCollider() = default;

  // Whether the ray, of length 1, meets it.
  virtual bool IsRayCast(Vec3 origin, Vec3 direction) const = 0;
  // Gives it the size between two corners, in the transform's own space.
  virtual void ResetMinMax(Vec3 min, Vec3 max) = 0;

  Vec3 unitCenter;  // in the transform's own space; turned with it, but not scaled

 protected:
  Vec3 center() const { return m_transform->position() + m_transform->rotation() * unitCenter; }
  Ref<Transform> m_transform;
};

// A ray from inside meets nothing.
class ECBoxCollider final : public ECCollider {
 public:
  using ECCollider::ECCollider;
  Vec3 unitExtends;  // half its size
  void Reset(Vec3 center, Vec3 ext) { unitCenter = center, unitExtends = ext; }
  bool IsRayCast(Vec3 origin, Vec3 direction) const override;
  void ResetMinMax(Vec3 min, Vec3 max) override;
};

// Also met when it lies behind the origin.
class ECSphereCollider final : public ECCollider {
 public:
  using ECCollider::ECCollider;
  float unitRadius = 0;  // grows with the largest scale
  void Reset(Vec3 center, float radius) { unitCenter = center, unitRadius = radius; }
  bool IsRayCast(Vec3 origin, Vec3 direction) const override;
  void ResetMinMax(Vec3 min, Vec3 max) override;
};

// A box that stays where it was made; at first as large as the scale. A ray from inside meets nothing.
class StaticECBoxCollider {
 public:
  StaticECBoxCollider(Vec3 position, Vec3 scale, const Quat& rotation)
      : m_position(position), m_scale(scale), m_rotation(rotation) {
    ResetBox({}, Vec3(0.5f));
  }
  // Its centre is divided by the scale, and half its size is multiplied by it.
  void ResetBox(Vec3 unitCenter, Vec3 unitExtends);
  // How far the ray goes until it meets the box; -1 when it doesn't.
  float Distance(Vec3 origin, Vec3 direction) const;
  bool IsRayCast(Vec3 origin, Vec3 direction) const { return Distance(origin, direction) >= 0; }

 private:
  Vec3 m_position, m_scale;
  Quat m_rotation;
  Vec3 m_center, m_ext;  // in the world
};

}  // namespace client
