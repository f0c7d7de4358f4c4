/*
 * Draws an object toward a target by a share of the remaining way per update, then puts it exactly
 * there and disables the component. Begin sets up or redirects the object's spring, onUpdate moves
 * it, and on arrival the callback runs last, after the disabling, so that it can call Begin again.
 * SpringPanel shifts the panel's clip offset against the movement; SpringPosition moves in local
 * or world space and can keep a scroll view's bars and the parent's layout up to date.
 */
#include "ui/lists/Springs.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/object/message.h"
#include "platform/object/scene_object.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/ChildLayout.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIScrollView.h"

namespace client {

// --- SpringPanel

void SpringPanel::describe(ClassOf<SpringPanel>& c) {
  using Self = SpringPanel;
  c.name("Varnel.CommonSystem.UICommon.Internal.SpringPanel").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(strength);
  FOR_SCRIPTS(current, Begin, AdvanceTowardsPosition);
}

// A spring under way is redirected from where the object stands, and its old callback is dropped
// without a call. The caller therefore sets onFinished on the returned reference, after this call.
SpringPanel& SpringPanel::Begin(SceneObject& go, Vec3 pos, float strength) {
  SpringPanel& spring = go.findOrAdd<SpringPanel>();
  spring.target = pos;
  spring.strength = strength;
  spring.onFinished = nullptr;
  spring.setEnabled(true);
  return spring;
}

void SpringPanel::AdvanceTowardsPosition() {
  const Vec3 before = transform().localPosition();
  Vec3 after = PlumeMath::SpringLerpVec3(before, target, strength, unscaledDeltaTime());
  // Far from the origin the last steps are too small for a float.
  const bool stuck = after == before && strength > 0 && unscaledDeltaTime() > 0 && lengthSquared(after - target) < 1;
  // The distance is squared, so less than 0.1 units counts as there: 0.09 left gives 0.0081.
  const bool arrived = lengthSquared(after - target) < 0.01f || stuck;
  if (arrived) {
    // Set before the clip offset is changed, so that content and offset take the same last step.
    after = target;
    setEnabled(false);
  }
  transform().setLocalPosition(after);
  // Content that goes from 0 to -30 raises the offset by 30, which keeps the clip region in its
  // place on the screen.
  if (auto* panel = object().get<UIPanel>()) panel->setClipOffset(panel->clipOffset() - Vec2(after - before));
  if (auto* view = object().get<UIScrollView>()) view->UpdateScrollbars(false);

  if (!arrived || !onFinished) return;
  const AsCurrent<SpringPanel> sender(current, this);
  const OnFinished callback = onFinished;  // it may begin the next spring
  callback(s_DicFinish.raise(object()));
}

// --- SpringPosition

void SpringPosition::describe(ClassOf<SpringPosition>& c) {
  using Self = SpringPosition;
  c.name("Varnel.CommonSystem.UICommon.Tweening.SpringPosition").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(strength).OPEN(worldSpace).OPEN(ignoreTimeScale).OPEN(updateScrollView);
  c.OPEN(evtReceiver).OPEN(callWhenFinished);
  FOR_SCRIPTS(current, Begin);
}

SpringPosition& SpringPosition::Begin(SceneObject& go, Vec3 pos, float strength) {
  SpringPosition& spring = go.findOrAdd<SpringPosition>();
  spring.target = pos;
  spring.strength = strength;
  spring.onFinished = nullptr;
  // Zero makes the next update measure the threshold from the new distance. A spring still running
  // keeps the one it has.
  if (!spring.enabled()) spring.mThreshold = 0;
  spring.setEnabled(true);
  return spring;
}

void SpringPosition::Stop(const SceneObject& go) {
  if (auto* spring = go.get<SpringPosition>()) spring->setEnabled(false);
}

void SpringPosition::onStarted() {
  if (updateScrollView) mSv = object().getInParent<UIScrollView>();
}

void SpringPosition::onUpdate() {
  const Vec3 before = worldSpace ? transform().position() : transform().localPosition();
  const float left = lengthSquared(target - before);
  // Far from the origin the last steps are too small for a float.
  if (mThreshold == 0) mThreshold = std::max(left * 0.001f, lengthSquared(target) * 1e-12f);
  // With 100 units to go at first, the threshold is 10, so the spring ends within about 3.2 units.
  const bool arrived = left <= mThreshold;
  const float seconds = ignoreTimeScale ? unscaledDeltaTime() : deltaTime();
  const Vec3 after = arrived ? target : PlumeMath::SpringLerpVec3(before, target, strength, seconds);
  worldSpace ? transform().setPosition(after) : transform().setLocalPosition(after);
  if (mSv) mSv->UpdateScrollbars(true);
  if (!arrived) return;
  setEnabled(false);  // first: a listener may begin the next spring
  auto* layout = mSv && transform().parent() ? transform().parent()->object().get<ChildLayout>() : nullptr;
  if (layout) layout->settle();
  NotifyListeners();
}

void SpringPosition::NotifyListeners() {
  const AsCurrent<SpringPosition> sender(current, this);
  // A copy, because a callback that calls Begin for the same object clears onFinished while it
  // runs.
  const OnSpringFinished callback = onFinished;
  callback();
  if (evtReceiver && !callWhenFinished.empty()) send(*evtReceiver, callWhenFinished, this);
}

}  // namespace client
