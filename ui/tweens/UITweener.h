// UITweener: base of the components that move one property of their object from one value to another. The kinds stand
// in TweenKinds.h.
//
//   TweenAlpha::Begin(window, 0.2f, 0).AddOnFinished(bind<&View::close>(this));   // from where it is to 0
//   slideIn.PlayReverse();                                                        // one that the view brings along
//
// A factor runs from 0 to 1; `method` and then `animationCurve` shape it, and the kind applies the result. It runs
// while it is enabled, and one that plays once disables itself at its end.
#pragma once

#include <string>

#include "platform/base/curve.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIButtonEffect;

class UITweener : public StreamDataBehaviour {
 public:
  eUITweenerMethod method = eUITweenerMethod::eLinear;
  eUITweenerStyle style = eUITweenerStyle::eOnce;
  bool steeperCurves = false;
  Curve animationCurve;           // without keys it leaves the factor as it is
  float delay = 0, duration = 1;  // seconds
  bool ignoreTimeScale = true, useFixedUpdate = false;
  int32_t tweenGroup = 0;  // UIPlayTween plays one group; Begin only takes tweens of group 0

  // Both go on from where it is. One that was at rest waits its delay first.
  virtual void Play(bool forward);
  void Toggle();  // the other way, but forward from the beginning; from the next step
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  // Shows the value at the start of its direction.
  void ResetToBeginning();
  // The same for a direction that it is about to play in.
  void Rewind(bool forward);
  // Shows the value for a factor, without moving its own.
  void Sample(float factor, bool isFinished);
  virtual void SetStartToCurrentValue() {}
  virtual void SetEndToCurrentValue() {}

  // It is to play forward once its delay is over.
  bool isWaiting() const { return enabled() && mStarted && mForward && mFactor <= 0; }
  float tweenFactor() const { return mFactor; }
  void setTweenFactor(float factor);  // shows at the next step
  float amountPerDelta() const;       // of the factor in a second
  eDirection direction() const { return amountPerDelta() < 0 ? eDirection::eReverse : eDirection::eForward; }

  // --- The end of one that plays once

  EventDelegateList onFinished;
  static inline UITweener* current = nullptr;  // whose callbacks run
  // Afterwards this message goes to that object, with the tween.
  Ref<SceneObject> evtReceiver;
  std::string callWhenFinished;

  EventDelegate::Entry AddOnFinished(EventCallback del, int32_t useID = 0) {
    return EventDelegate::AddCallShot(onFinished, std::move(del), useID);
  }
  EventDelegate::Entry SetOnFinished(EventCallback del) {
    return EventDelegate::SetCallback(onFinished, std::move(del));
  }
  void AddOnFinishedClass(const EventDelegate& del) { EventDelegate::AddEventDelegate(onFinished, del); }
  void SetOnFinishedClass(EventDelegate::Entry del) { EventDelegate::SetEventDelegate(onFinished, std::move(del)); }
  bool RemoveOnFinished(const EventDelegate& del) { return EventDelegate::RemoveDelegate(onFinished, del); }

  // The button's effect that has begun it, until somebody else does.
  Ref<UIButtonEffect> begunBy;

  // The object's tween of this kind and of group 0, or a new one: set to play forward once, without callbacks.
  template <class T>
  static T& Begin(SceneObject& go, float duration, float delay = 0) {
    return static_cast<T&>(Begin(go, classOf<T>(), duration, delay));
  }

  void onStarted() override { DoUpdate(); }
  void onUpdate() override;
  void onFixed() override;
  void onDisabled() override { mStarted = false; }
  static void describe(ClassOf<UITweener>& c);

 protected:
  // Applies the shaped factor, which a curve may take beyond 0..1.
  virtual void OnUpdate(float factor, bool isFinished) {}
  float curved(float factor) const { return animationCurve.empty() ? factor : animationCurve.evaluate(factor); }
  // For the kinds' Begin: one without duration shows its end at once, and nobody is told.
  void endIfInstant();

 private:
  static UITweener& Begin(SceneObject& go, const ClassInfo& kind, float duration, float delay);
  void DoUpdate();
  void finish();

  bool mStarted = false, mForward = true;
  double mStartTime = 0;  // when the delay is over
  float mFactor = 0;
};

}  // namespace client
