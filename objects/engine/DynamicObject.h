// DynamicObject: an engine object that moves, turns and hangs on others: a figure, an effect, a sound.
//
//   object.SetListener(bind<&Guard::onArrived>(this), {}, {});
//   object.Go(path, 6, 0.2f);         // units a second, and the seconds that a turn takes
//
// Moving, turning and growing run side by side, in its update.
#pragma once

#include <span>

#include "core/containers/BetterList.h"
#include "objects/engine/ObjectWrapper.h"

namespace client {

// The way and the turn of an object.
struct Motion {
  int32_t m_DynamicState = 0;
  // The stretch that it is on: its ends, the speed, the seconds in all and so far.
  Vec3 m_vSrcPos, m_vDestPos;
  float m_fRunSpeed = 6, m_fRunTime = 6, m_fRunTiming = 0;
  BetterList<Vec3> m_vMovePath;
  bool m_bMovePathing = false, m_bGoEnd = false;
  Vec3 m_vLastPos;  // where its last step has left it
  float m_fSrcDir = 0, m_fDestDir = 0, m_fRotateTime = 6, m_fRotateTiming = 1;
};

class DynamicObject : public ObjectWrapper, protected Motion {
 public:
  // The bits of what it does.
  static constexpr int32_t STATE_MOVING = 2, STATE_SCALING = 4, STATE_ROTATING = 8, STATE_MULPOINTMOVING = 32;

  DynamicObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);

  // --- Moving. It begins at once, but nobody arrives before his model is there. Whoever is put elsewhere on the way goes
  // on from there.

  // Straight to (x, 0, y); false while another such move runs.
  virtual bool MoveTo(float x, float y, float speed);
  // Along the points, on the ground, looking ahead. An empty path does nothing.
  void Go(std::span<const Vec3> path, float speed, float rotateTime);
  void Go(const BetterList<Vec3>& path, float speed, float rotateTime);
  // The points that lie ahead.
  const BetterList<Vec3>& GetMovePath() const { return m_vMovePath; }
  // It goes on from where it is.
  void SetMoveSpeed(float speed);
  void StopMove();

  // --- Turning, the shorter way, and growing; in so many seconds

  virtual void RotateTo(float yaw, float time);
  virtual void RotateToPos(Vec3 point, float time);
  void RotateByDir(Vec3 direction, float time) { RotateTo(yawOf(direction), time); }
  void SacleTo(float size, float time);
  // Ends both, and forgets the rest of the path.
  void StopImp();

  int32_t DynamicState() const { return m_DynamicState; }
  // Another object that takes its place goes on with its way and its turn.
  const Motion& motion() const { return *this; }
  void GoOn(const Motion& motion);
  // Clears these bits.
  void SetMoveTransformState(int32_t bits) { m_DynamicState &= ~bits; }
  void SetListener(OnMoveEnd moveEnd, OnScaleEnd scaleEnd, OnRotateEnd rotateEnd);
  void RemoveListener() { SetListener({}, {}, {}); }

  // --- Hanging on a node; none sets it free. Does nothing until the object has a node of its own.

  virtual void SetParent(SceneObject* parent);
  bool HasParent() const { return bool(m_parent); }
  // Where it stands on the map and how it is turned there, also while it hangs on a node or a story leads it.
  Vec3 GetMapPos() const;
  Quat GetMapTurn() const;
  // The engine object with whose animation its own begins in step.
  void SetParentEntityHandle(uint32_t handle);

  // --- For animated objects

  virtual void SetAnimTime(float time) {}
  virtual float GetAnimTime() const { return 0; }
  virtual void SetAnimPercent(float share) {}
  virtual float GetAnimPercent() const { return 0; }
  virtual void UpdateWarpData(Vec4 data) {}

  void SetCollider(bool need) override;
  bool Ray(const platform::Ray& ray) const override;
  bool Update(float fTime, float fDTime) override;
  void Destroy() override;

  // Radians between the way from the first point to the second and -y; negative towards +x.
  static float calcAngle(float x, float y, float x2, float y2);

 protected:
  // One step along the path; sets m_bGoEnd in place of the position when none of it is left.
  virtual void __AutoGoing(float dTime, Vec3& position);
  void _MoveReset();
  float yawOf(Vec3 direction) const;

  void requestResource() override;
  void _UpdateObjectInfo(const ResourcePtr& res) override;
  void _ReSetResInfo(const ResourcePtr& res) override;
  void _SyncBone() override;
  void _SetActive() override;
  void _SetSleep() override;
  void __InnerSetPos() override;

  bool m_bPlanar = false;  // its floor is the xy plane
  Vec3 m_vSrcScale, m_vDestScale;
  float m_fSacleTime = 1, m_fSacleTiming = 1;
  OnMoveEnd m_MoveEnd;
  OnScaleEnd m_ScaleEnd;
  OnRotateEnd m_RotateEnd;
  Ref<SceneObject> m_parent;
  uint32_t m_uParentEntityHandle = 0;
  int16_t m_sysTimes = 1;  // how often more it begins in step

 private:
  Vec3 onFloor(Vec3 point) const { return m_bPlanar ? Vec3(point.x, point.y, 0) : Vec3(point.x, 0, point.z); }
  void turn(float dTime);
  void grow(float dTime);
  void moveStraight(float dTime);
  void followPath(float dTime);
  void step(Vec3 position);
  void setOut();
  void startFromHere();
  void arrive(Vec3 position);
  void applyPickVolume();
};

}  // namespace client
