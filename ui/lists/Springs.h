// Springs that draw an object to a place, ever slower, and disable themselves there.
//
//   SpringPosition::Begin(card, {0, 120, 0}, 13).onFinished = bind<&Hand::landed>(this);
//   SpringPanel::Begin(panel.object(), {-400, 0, 0}, 8);      // scrolls its content
#pragma once

#include <string>

#include "platform/base/math.h"
#include "ui/base/EventDelegate.h"

namespace client {

class UIScrollView;

// For the object of a clipping panel: the clip offset moves against it. On the unscaled clock.
class SpringPanel : public StreamDataBehaviour {
 public:
  Vec3 target;
  float strength = 10;
  OnFinished onFinished;
  static inline SpringPanel* current = nullptr;  // whose callback runs

  // The object's spring, or a new one; without a callback.
  static SpringPanel& Begin(SceneObject& go, Vec3 pos, float strength);
  virtual void AdvanceTowardsPosition();

  void onUpdate() override { AdvanceTowardsPosition(); }
  static void describe(ClassOf<SpringPanel>& c);
};

using OnSpringFinished = Delegate<void()>;

class SpringPosition : public StreamDataBehaviour {
 public:
  Vec3 target;
  float strength = 10;
  bool worldSpace = false, ignoreTimeScale = false;
  bool updateScrollView = false;  // the bars of the scroll view above it follow

  // At its arrival: the callback, then this message to that object, with the spring.
  OnSpringFinished onFinished;
  Ref<SceneObject> evtReceiver;
  std::string callWhenFinished;
  static inline SpringPosition* current = nullptr;

  // The object's spring, or a new one; without a callback.
  static SpringPosition& Begin(SceneObject& go, Vec3 pos, float strength);
  // Disables the object's spring, if it has one.
  static void Stop(const SceneObject& go);

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<SpringPosition>& c);

 private:
  void NotifyListeners();

  float mThreshold = 0;  // the squared distance that counts as there; 0 until it is measured
  Ref<UIScrollView> mSv;
};

}  // namespace client
