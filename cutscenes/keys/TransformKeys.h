// The keys that move, turn and scale an item's object; and those of views, which do nothing.
#pragma once

#include "cutscenes/keys/IKeyCallBack.h"

namespace platform {
class Transform;
}

namespace client {

// Turns a camera by the shake, as if it looked at a point ahead that the shake moves.
void TurnByShake(Transform& camera);

// What they share. A camera that shakes is turned by the shake on top of what its keys say.
class TransformKeyCallBack : public IKeyCallBack {
 public:
  using IKeyCallBack::IKeyCallBack;

 protected:
  Transform& target() const;
  void SetRotation(Vec3 euler) const;
  void LookAt(Vec3 point) const;
  // It moves a figure of a 2D game, whose floor is the xy plane.
  bool isFlat() const;
  static Vec3 Between(Vec3 a, Vec3 b, float coe, eCutSceneTransitionMode mode = eCutSceneTransitionMode::eSmooth);

 private:
  bool shakes() const;
};

// Along lines and Bezier curves, with rests; looking along the way when the rotation key says so.
class PosKeyCallBack : public TransformKeyCallBack {
 public:
  using TransformKeyCallBack::TransformKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;

 protected:
  void LookAtTangentDir();
  const CutScenePositionKey* _PosCurKey = nullptr;
  Vec3 mTangent;  // the last key keeps that of the one before

 private:
  float CalculateInterpolateCoe(float fTime) const;
};

// Angles are blended one by one: from 350 to 10 it turns the long way.
class RotKeyCallBack : public TransformKeyCallBack {
 public:
  using TransformKeyCallBack::TransformKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;

 protected:
  // Makes it the current one, and turns nothing.
  void take(const CutSceneKeyBase& key);
  // As if no key followed.
  void Hold();
  const CutSceneRotateKey* _RotCurKey = nullptr;

 private:
  void LookAtRole();
  bool bEnd = false;          // it has looked at the place where a role left
  bool m_complained = false;  // of this key's role
};

class ScaleKeyCallBack final : public TransformKeyCallBack {
 public:
  using TransformKeyCallBack::TransformKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;

 private:
  const CutSceneScaleKey* _ScaleCurKey = nullptr;
};

struct ColorKeyCallBack final : IKeyCallBack {
  using IKeyCallBack::IKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
};

struct UITextKeyCallBack final : IKeyCallBack {
  using IKeyCallBack::IKeyCallBack;
  void KeyEnter(const CutSceneKeyBase&) override {}
};

}  // namespace client
