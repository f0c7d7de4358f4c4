// UIDragScrollView: on something with a collider, hands its presses, drags, wheel turns and pans to a scroll view: the
// one that is set, or else the nearest above it.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UIScrollView;

// What the two kinds share.
class ScrollViewHandle : public StreamDataBehaviour {
 public:
  Ref<UIScrollView> scrollView;

  // Takes the nearest one, unless another was set by hand.
  void FindScrollView();

  void OnPress(bool pressed);
  void OnDrag();
  void OnScroll(float delta);
  void OnPan(Vec2 delta);

  void onStarted() override;
  void onDisabled() override;  // lets go
  static void describe(ClassOf<ScrollViewHandle>& c);

 protected:
  ScrollViewHandle() = default;
  virtual bool handsOn() const = 0;
  bool isPressed() const { return mPressed; }

  Ref<UIScrollView> mScroll;  // the one that it has used last
  bool mAutoFind = false, mStarted = false;

 private:
  Ref<UIScrollView> draggablePanel;  // what views of old call scrollView
  bool mPressed = false;
  int32_t mPointer = 0;  // that has pressed it
};

// Looks for its view again whenever it is enabled.
class UIDragScrollView : public ScrollViewHandle {
 public:
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<UIDragScrollView>& c);

 private:
  bool handsOn() const override { return activeAndEnabled(); }
};

// For the items of list controls. While it is disabled it only keeps presses to itself.
class MyUIDragScrollView : public ScrollViewHandle {
 public:
  // Scripts read and set these.
  using ScrollViewHandle::mAutoFind, ScrollViewHandle::mStarted;

  static void describe(ClassOf<MyUIDragScrollView>& c);

 private:
  bool handsOn() const override { return object().activeInHierarchy(); }
};

}  // namespace client
