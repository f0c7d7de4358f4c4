// DisplayMotion: where a display is, where it faces, how large it is, and how these change: `display.motion()`.
// Angles are degrees. SetPos and MoveTo, which 2D displays do in another plane, are the display's own.
#pragma once

#include "core/containers/BetterList.h"
#include "platform/base/math.h"

namespace client {

class DisplayObjectVx;
class DynamicObject;

class DisplayMotion {
 public:
  using Path = BetterList<Vec3>;
  explicit DisplayMotion(DisplayObjectVx& display) : m_display(display) {}

  // --- Place

  Vec3 GetPos() const;
  // The same unless it rides: then GetPos is its place in the saddle, and this where that is on the map.
  Vec3 GetMapPos() const;
  // Leaves v as it is without a main object.
  void GetPosValue(Vec3& v) const;
  // It stays at that height, also on a map that has just loaded.
  void SetPosXYZ(float x, float y, float z);
  void SetHeightOffset(float fY);
  // It is seen that far beside its place, within what it rides on, while something shakes it.
  Vec3 GetShake() const;
  void SetShake(Vec3 offset);

  // Finds a way and walks it; or walks the given one. Both answer the points, which stay until the next call.
  const Path& Go(Vec3 vPos, float fMoveSpeed, float fRotateTime);
  const Path& GotoPath(const Path& list, float fMoveSpeed, float fRotateTime);
  // What is left of its way; none without a main object.
  const Path* GetMovePath() const;
  void SetMoveSpeed(float fSpeed);
  void StopMove();

  // --- Direction

  void SetDirection(float fAngle);
  void SetEuler(float xAngle, float yAngle, float zAngle);
  void SetDirectionXYZ(Vec3 v) { SetEuler(v.x, v.y, v.z); }
  float GetDirection() const;  // on the map
  Vec3 GetDirectionXYZ() const;
  float GetRotation() const;  // as it was set
  Vec3 GetVecRotation() const;

  // Turns the shorter way, within that many seconds: to a point, a direction, an angle.
  void RotateTo(Vec3 vPos, float fRotateTime);
  void RotateByDir(Vec3 vDir, float fRotateTime);
  void RotateByAngle(float fAngle, float fRotateTime);
  void StopRotate();

  // --- Size

  void SetSize(float fs) { SetSizeXYZ(fs, fs, fs); }
  void SetSizeXYZ(float x, float y, float z);
  float GetSize() const;
  Vec3 GetAbsoluteSize() const { return m_vAbsSize; }
  float GetHeadNameHeight() const;

  // The spheres in which it collides and is seen.
  float GetColliderRadius() const;
  Vec3 GetColliderPos() const;
  float GetBoundRadius() const;
  Vec3 GetBoundPos() const;
  // Both change the row, and so all displays that are made from it later.
  void SetColliderSize(Vec3 center, Vec3 size);
  void SetVisibleBoundSize(Vec3 center, Vec3 size);

 private:
  friend class DisplayObjectVx;
  DynamicObject* object() const;

  DisplayObjectVx& m_display;
  Vec3 m_vAbsSize{1, 1, 1};
};

}  // namespace client
