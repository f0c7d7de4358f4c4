// Handles: on something with a collider, they move or resize another object with the pointer.
//
//   {"name": "title", ..., "UIDragObject": {"target": "#window", "restrictWithinPanel": true}}
//   {"name": "corner", ..., "UIDragResize": {"target": "#window", "pivot": "eBottomRight"}}
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIPanel;
class UIRect;
class UIWidget;

class UIDragObject : public StreamDataBehaviour {
 public:
  Ref<Transform> target;
  Ref<UIPanel> panelRegion;  // none: the one above the target
  bool restrictWithinPanel = false;
  Ref<UIRect> contentRect;  // what must stay inside; none: the target's widget, or those below it
  eDragEffect dragEffect = eDragEffect::eMomentumAndSpring;
  float momentumAmount = 35;
  Vec3 scrollMomentum;  // what a turn of the wheel gives it

  // Weights of the target's axes.
  Vec3 dragMovement() const { return scale; }
  void setDragMovement(Vec3 weights) { scale = weights; }
  // It stops on whole pixels.
  void CancelMovement();
  void CancelSpring();

  void OnPress(bool pressed);
  void OnDrag();
  void OnScroll(float delta);

  void onEnabled() override;
  void onLate() override;
  void onDisabled() override { mStarted = mPressed = false; }
  static void describe(ClassOf<UIDragObject>& c);

 private:
  void grab();
  void FindPanel();
  Bounds bounds() const;  // in the panel's space
  void Move(Vec3 worldDelta);
  bool isRestricted() const { return restrictWithinPanel && panelRegion; }
  bool constrain(bool immediate);

  Vec3 scale{1, 1, 0};
  float scrollWheelFactor = 0;  // what views of old say for scrollMomentum

  Plane mPlane;
  Vec3 mRest;  // what rounding has kept back, in the world
  Vec3 mLastPos, mMomentum, mScroll;
  int32_t mTouchID = 0;
  bool mStarted = false, mPressed = false;
};

class UIDragResize : public StreamDataBehaviour {
 public:
  Ref<UIWidget> target;
  ePivot pivot = ePivot::eBottomRight;  // the corner or edge that moves
  int32_t minWidth = 100, minHeight = 100, maxWidth = 100000, maxHeight = 100000;
  bool updateAnchors = false;  // those below the target follow at once

  void OnDragStart();
  void OnDrag();
  void OnDragEnd();
  static void describe(ClassOf<UIDragResize>& c);

 private:
  struct Place {
    Vec3 at;
    int32_t width = 0, height = 0;
  };
  Place targetsPlace() const;

  Place mStart, mLeft;  // of the target: at the start of the drag, and after its last step
  Plane mPlane;
  Vec3 mRayPos;
  int32_t mTouchID = 0;
  bool mDragging = false;
};

}  // namespace client
