// Components that play something when the player does something to their object, without any code:
//
//   "UIPlayTween": {"tweenTarget": "#drawer", "trigger": "eOnClick", "playDirection": "eToggle"}
//
// Buttons take the group 0 for their own looks: what is played together with them needs another `tweenGroup`.
// With the trigger eNonAuto only a call plays them. While they are disabled no event does.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Animation;
class Animator;
class AudioClip;
}  // namespace platform

namespace client {

class UITweener;

// What UIPlayTween and UIPlayAnimation share.
class UIPlayOnEvent : public StreamDataBehaviour {
 public:
  eTrigger trigger;
  eDirection playDirection = eDirection::eForward;  // of a play forward
  bool resetOnPlay = false;
  eEnableCondition ifDisabledOnPlay = eEnableCondition::eDoNothing;
  eDisableCondition disableWhenFinished = eDisableCondition::eDoNotDisable;

  EventDelegateList onFinished;
  // Where there are no callbacks: a message for the first end.
  Ref<SceneObject> evenReceiver;
  std::string callWhenFinished;

  virtual void OnHover(bool isOver) = 0;
  // The toggle on its object has got this value.
  virtual void OnActivate(bool value) = 0;

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override { mStarted = true; }
  void onDisabled() override;
  static void describe(ClassOf<UIPlayOnEvent>& c);

 protected:
  explicit UIPlayOnEvent(eTrigger trigger) : trigger(trigger) {}
  // Whether it is enabled and its trigger is `both` or the one of the two others that fits the state.
  bool answers(bool state, eTrigger both, eTrigger onTrue, eTrigger onFalse) const {
    return enabled() && (trigger == both || trigger == (state ? onTrue : onFalse));
  }
  void tellFinished();

  bool mStarted = false;
  bool mActivated = false;  // it stands as hovering or pressing left it

 private:
  void OnToggle(int32_t userId);
  std::optional<bool> m_toggleWas;  // when it was disabled
};

// Plays one group of an object's tweens; it has finished when they all have.
class UIPlayTween : public UIPlayOnEvent {
 public:
  UIPlayTween() : UIPlayOnEvent(eTrigger::eOnClick) {}

  Ref<SceneObject> tweenTarget;  // none: its own object
  int32_t tweenGroup = 0;
  bool includeChildren = false;
  bool resetIfDisabled = false;  // tweens that are at rest begin anew
  static inline UIPlayTween* current = nullptr;

  void Play(bool forward);

  void OnHover(bool isOver) override;
  void OnActivate(bool value) override;
  void OnPress(bool isPressed);
  void OnSelect(bool isSelected);
  void OnClick();
  void OnDoubleClick();
  void OnDragOver();
  void OnDragOut();

  void onStarted() override;
  void onUpdate() override;
  void onDestroyed() override;
  static void describe(ClassOf<UIPlayTween>& c);

 private:
  SceneObject& target() const { return tweenTarget ? *tweenTarget : object(); }
  bool contains(const SceneObject* other) const;
  void CustomHoverListener(SceneObject* go, bool isOver, int32_t userId);
  void OnFinished(int32_t direction);

  std::vector<Ref<UITweener>> mTweens;  // of the last play
  bool mWatching = false;               // for their end, to deactivate the target
  int32_t mActive = 0;                  // how many still run
};

// Plays a clip of an animation or a state of an animator, which it looks for at and below its object.
class UIPlayAnimation : public UIPlayOnEvent {
 public:
  UIPlayAnimation() : UIPlayOnEvent(eTrigger::eNonAuto) {}

  Ref<Animation> target;
  Ref<Animator> animator;
  std::string clipName;
  bool loopEnable = false;      // a state that loops never finishes
  bool clearSelection = false;  // playing takes the selection off its object
  static inline UIPlayAnimation* current = nullptr;

  // With `onlyIfDifferent`, nothing happens when the last such play went the same way.
  void Play(bool forward, bool onlyIfDifferent);
  void PlayForward() { Play(true, true); }
  void PlayReverse() { Play(false, true); }
  // Poses it at a share of the clip.
  void Sample(float factor);
  // Its trigger plays both ways.
  bool dualState() const { return trigger == eTrigger::eOnHover || trigger == eTrigger::eOnPress; }

  void OnHover(bool isOver) override;
  void OnActivate(bool value) override;
  void OnPress(bool isPressed);
  void OnSelect(bool isSelected);
  void OnClick();
  void OnDoubleClick();
  void OnDragOver();
  void OnDragOut();
  void OnDrop();

  void onCreated() override;
  void onStarted() override;
  static void describe(ClassOf<UIPlayAnimation>& c);

 private:
  bool findPlayer();
  bool isDragged() const;
  void OnFinished(int32_t userId);

  bool dragHighlight = false;  // as the button on its object has it
};

// Keeps a sound's settings for the scripts, which play all sounds themselves. It is silent.
class UIPlaySound : public StreamDataBehaviour {
 public:
  Ref<AudioClip> audioClip;
  eUIPlaySoundTrigger trigger = eUIPlaySoundTrigger::eOnClick;
  float volume = 1, pitch = 1;

  bool canPlay() const;
  bool isOver() const { return mIsOver; }  // hovered or pressed, whichever its trigger is
  void OnHover(bool isOver);
  void OnPress(bool isPressed);
  void OnSelect(bool isSelected);

  static void describe(ClassOf<UIPlaySound>& c);

 private:
  bool mIsOver = false;
};

}  // namespace client
