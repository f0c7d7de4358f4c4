// Components that scale, shift or turn a target while the player presses or hovers their object.
//
//   "UIButtonScale": {"pressed": [0.9, 0.9, 1], "duration": 0.1}
//
// Without a target it is the object itself. Whatever else shifts or turns the target meanwhile, it comes back to where
// that has left it; its scale is that of the start.
#pragma once

#include <optional>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class TweenScale;
template <class V>
class TweenOf;

// What the three share.
class UIButtonEffect : public StreamDataBehaviour {
 public:
  Ref<Transform> tweenTarget;
  Vec3 hover, pressed;  // relative to the rest
  float duration = 0.2f;

  // The copy of a pressed one begins at rest. That it notes anew, and only when it is touched: it may have been given
  // another, and have popped in.
  void onCreated() override { onDisabled(), mIsCopy |= std::exchange(mStarted, false); }
  void onStarted() override {
    if (!mIsCopy) start();
  }
  void onDisabled() override;
  static void describe(ClassOf<UIButtonEffect>& c);

 protected:
  using Tween = TweenOf<Vec3>;

  UIButtonEffect(Vec3 hover, Vec3 pressed) : hover(hover), pressed(pressed) {}
  void start();  // notes the rest, once
  // Starts it if need be, and notes the rest. False while it is disabled, and when the target is gone.
  bool isReady();
  // How the target rests: as others have left it or are sending it. It is noted anew before each move.
  void noteRest();
  Vec3 rest() const { return mRest; }
  bool hasStarted() const { return mStarted; }
  // Nothing when the target is there or on its way.
  void moveTo(float seconds, Vec3 value);
  Tween& begin(float seconds, Vec3 value);

  // What the effect changes, and the target's tweens that change it too.
  virtual Vec3 shown() const = 0;
  virtual std::vector<Tween*> tweens() const = 0;
  virtual Tween& tweenTo(float seconds, Vec3 value) = 0;
  virtual bool alike(Vec3 a, Vec3 b) const = 0;
  // None while it swings for ever.
  virtual std::optional<Vec3> heading() const;
  // What others make of the target after the start is no rest.
  virtual bool keepsItsRest() const { return false; }

 private:
  // The tween by which an effect, this or another one, holds the target.
  Tween* held() const;

  Vec3 mRest;
  bool mStarted = false, mIsCopy = false;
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
  void onDisabled() override;
  void onFocus(bool focused) override;
  static void describe(ClassOf<UIButtonScale>& c);

 private:
  enum class Phase { Idle, Pressing, Held, Releasing };
  Vec3 shown() const override;
  std::vector<Tween*> tweens() const override;
  Tween& tweenTo(float seconds, Vec3 scale) override;
  bool alike(Vec3 a, Vec3 b) const override;
  // One that nobody could touch has yet to pop in.
  bool keepsItsRest() const override { return std::abs(rest().x) > 0.1f && std::abs(rest().y) > 0.1f; }
  void enter(Phase phase, float seconds, Vec3 scale);
  Vec3 restingScale();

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
  void show(Vec3 way);
  virtual Vec3 fromRest(Vec3 way) const = 0;
};

class UIButtonOffset : public UIButtonMotion {
 public:
  UIButtonOffset() : UIButtonMotion({}, {2, -2, 0}) {}

  void OnPress(bool isPressed) override;
  void OnDragOver();
  void OnDragOut();
  static void describe(ClassOf<UIButtonOffset>& c);

 private:
  Vec3 shown() const override;
  std::vector<Tween*> tweens() const override;
  Tween& tweenTo(float seconds, Vec3 place) override;
  bool alike(Vec3 a, Vec3 b) const override;
  std::optional<Vec3> heading() const override;
  Vec3 fromRest(Vec3 way) const override { return rest() + way; }

  bool mPressed = false;
};

// By Euler angles.
class UIButtonRotation : public UIButtonMotion {
 public:
  UIButtonRotation() : UIButtonMotion({}, {}) {}
  static void describe(ClassOf<UIButtonRotation>& c);

 private:
  Vec3 shown() const override;
  std::vector<Tween*> tweens() const override;
  Tween& tweenTo(float seconds, Vec3 angles) override;
  bool alike(Vec3 a, Vec3 b) const override;
  Vec3 fromRest(Vec3 way) const override;
};

}  // namespace client
