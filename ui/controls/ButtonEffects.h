// Components that scale, shift or turn a target while the player presses or hovers their object.
//
//   "UIButtonScale": {"pressed": [0.9, 0.9, 1], "duration": 0.1}
//
// Without a target it is the object itself. How the target rests is noted once, at the start.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class TweenScale;

// What the three share.
class UIButtonEffect : public StreamDataBehaviour {
 public:
  Ref<Transform> tweenTarget;
  Vec3 hover, pressed;  // relative to the rest
  float duration = 0.2f;

  void onStarted() override;
  void onDisabled() override;
  static void describe(ClassOf<UIButtonEffect>& c);

 protected:
  UIButtonEffect(Vec3 hover, Vec3 pressed) : hover(hover), pressed(pressed) {}
  // Starts it if need be. False while it is disabled, and when the target is gone.
  bool isReady();
  virtual void noteRest() = 0;
  // Ends the target's tween, if it has one, at the rest.
  virtual void snapToRest() = 0;

  bool mStarted = false;
};

// Even the shortest tap is shown whole: the way back begins only when the way there is over.
class UIButtonScale : public UIButtonEffect {
 public:
  UIButtonScale() : UIButtonEffect(Vec3(1), Vec3(0.95f)) {}

  void OnPress(bool isPressed);
  void _Press();
  void _UnPress() { mPressed = false; }
  TweenScale& Begin(float seconds, Vec3 scale);

  void onLate() override;
  void onFocus(bool focused) override;
  static void describe(ClassOf<UIButtonScale>& c);

 private:
  enum class Phase { Idle, Pressing, Held, Releasing };
  void noteRest() override;
  void snapToRest() override;
  void enter(Phase phase, float seconds, Vec3 scale);
  Vec3 restingScale() const;

  Vec3 mScale{1};
  Phase m_EffectState = Phase::Idle;
  double mEndTime = 0;  // of the phase, in game time
  bool mPressed = false;
};

// Base of the two that follow every event at once.
class UIButtonMotion : public UIButtonEffect {
 public:
  void OnHover(bool isOver) { show(isOver ? hover : Vec3()); }
  virtual void OnPress(bool isPressed);
  void OnSelect(bool isSelected);

  void onEnabled() override;
  static void describe(ClassOf<UIButtonMotion>& c);

 protected:
  using UIButtonEffect::UIButtonEffect;
  void show(Vec3 fromRest);
  virtual void tweenTo(Vec3 fromRest) = 0;
};

class UIButtonOffset : public UIButtonMotion {
 public:
  UIButtonOffset() : UIButtonMotion({}, {2, -2, 0}) {}

  void OnPress(bool isPressed) override;
  void OnDragOver();
  void OnDragOut();
  static void describe(ClassOf<UIButtonOffset>& c);

 private:
  void noteRest() override;
  void snapToRest() override;
  void tweenTo(Vec3 fromRest) override;

  Vec3 mPos;
  bool mPressed = false;
};

// By Euler angles.
class UIButtonRotation : public UIButtonMotion {
 public:
  UIButtonRotation() : UIButtonMotion({}, {}) {}
  static void describe(ClassOf<UIButtonRotation>& c);

 private:
  void noteRest() override;
  void snapToRest() override;
  void tweenTo(Vec3 fromRest) override;

  Quat mRot{1, 0, 0, 0};
};

}  // namespace client
