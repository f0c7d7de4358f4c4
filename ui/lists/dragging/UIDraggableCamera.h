// UIDraggableCamera: beside a camera, lets the player drag it over an area of widgets, like a map. What the player
// takes hold of needs a collider and a UIDragCamera.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIDraggableCamera : public StreamDataBehaviour {
 public:
  Ref<Transform> rootForBounds;  // the widgets below it are the area
  Vec2 scale{1, 1};              // 0 locks an axis
  float scrollWheelFactor = 0;
  eDragEffect dragEffect = eDragEffect::eMomentumAndSpring;
  bool smoothDragStart = true;  // the first step of a drag doesn't count
  float momentumAmount = 35;

  // Of UICamera's current pointer. The one that has pressed it holds it; others do nothing until it lets go.
  void Press(bool pressed);
  void Drag(Vec2 delta);
  void Scroll(float delta);
  // Brings the camera back over the area, at once or by a spring; false when it is there.
  bool ConstrainToBounds(bool immediate);
  Vec2 currentMomentum() const { return mMomentum; }
  void setCurrentMomentum(Vec2 momentum) { mMomentum = momentum; }

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<UIDraggableCamera>& c);

 private:
  Vec3 CalculateConstrainOffset() const;
  void moveBy(Vec2 offset);

  Vec2 mMomentum;
  Bounds mBounds;  // of the area, in the world
  float mScroll = 0;
  bool mPressed = false, mDragStarted = false;
  int32_t mTouchID = 0;  // the pointer that holds it
};

class UIDragCamera : public StreamDataBehaviour {
 public:
  Ref<UIDraggableCamera> draggableCamera;  // none: the nearest above it

  void OnPress(bool pressed);
  void OnDrag(Vec2 delta);
  void OnScroll(float delta);

  void onCreated() override;
  static void describe(ClassOf<UIDragCamera>& c);

 private:
  bool handsOn() const { return draggableCamera && activeAndEnabled(); }
};

}  // namespace client
