// UIScrollView: slides the content of its object's panel under the panel's clip region, by finger, wheel and scroll
// bar, with momentum and a spring back from beyond the ends.
//
//   {"name": "list", "UIPanel": {"mClipping": "eSoftClip", "mClipRange": [0, 0, 400, 300]},
//    "UIScrollView": {"movement": "eVertical", "verticalScrollBar": "#bar"}, "children": [...]}
//
// It hears nothing itself: what the player takes hold of needs a collider and a UIDragScrollView. Its object moves one
// way and the panel's clip offset the other, so the region stays where it is on the screen. What concerns the scroll
// bars stands in UIScrollViewBars.cpp.
#pragma once

#include "ui/events/UINotices.h"
#include "ui/panels/UIPanel.h"

namespace client {

class UICenterOnChild;
class UIProgressBar;

using OnDragNotification = Delegate<void(int32_t userId)>;

class UIScrollView : public StreamDataBehaviour, public PanelScroller {
 public:
  static inline std::vector<UIScrollView*> list;  // the enabled ones

  // --- Settings

  eMovement movement = eMovement::eHorizontal;
  Vec2 customMovement{1, 0};  // weights of the axes for eCustom
  eDragEffect dragEffect = eDragEffect::eMomentumAndSpring;
  ePivot contentPivot = ePivot::eTopLeft;  // where ResetPosition goes
  bool restrictWithinPanel = true;
  bool constrainOnDrag = false;  // without the spring: also while it is dragged
  bool disableDragIfFits = false;
  bool smoothDragStart = true;     // the way until a press becomes a drag doesn't count
  bool iOSDragEmulation = true;    // beyond the ends it follows the pointer by a fifth
  float scrollWheelFactor = 0.8f;  // 0: the wheel does nothing
  float momentumAmount = 35;       // per cent of each step of a drag
  float dampenStrength = 9;
  Ref<UIProgressBar> horizontalScrollBar, verticalScrollBar;
  eShowCondition showScrollBars = eShowCondition::eOnlyIfNeeded;
  Ref<UICenterOnChild> centerOnChild;  // enters itself

  // --- The content

  UIPanel* panel() const;
  // Around its widgets, in the panel's space; measured again after InvalidateBounds and at every press.
  const Bounds& bounds();
  void InvalidateBounds() { mCalculatedBounds = false; }
  bool canMoveHorizontally() const { return canMove(0); }
  bool canMoveVertically() const { return canMove(1); }
  // The vector without what lies on other axes.
  Vec3 alongMovable(Vec3 v) const { return {canMove(0) ? v.x : 0, canMove(1) ? v.y : 0, 0}; }
  // The content is wider, or higher, than the region.
  bool shouldMoveHorizontally() { return overflows(0); }
  bool shouldMoveVertically() { return overflows(1); }
  // Input moves it.
  bool shouldMove();

  // --- Moving it

  virtual void MoveRelative(Vec3 relative);
  void MoveAbsolute(Vec3 absolute);  // by a way in the world
  // The centre of the region when the content is scrolled by these shares, from its left and its top.
  Vec2 centreAt(const Bounds& content, Vec2 amount) const;
  // What is hidden has no size. True: it is, and will do this once it is shown and laid out, unless another wish
  // follows.
  bool Later(Delegate<void()> go);
  bool LaterToo(Delegate<void()> go);  // after that wish; only the latest
  // Goes to these shares. With updateScrollbars only the clip offset and the bars do, so most callers want both in
  // turn.
  virtual void SetDragAmount(float x, float y, bool updateScrollbars);
  void SetDragAmountOnlyView(float x, float y) { SetDragAmount(x, y, false); }
  void SetDragAmountAndUpdate(float x, float y);
  void ResetPosition();
  // Brings the content back into the region; false when it is there.
  bool RestrictWithinBounds(bool instant, bool horizontal, bool vertical);
  bool RestrictWithinBounds(bool instant) { return RestrictWithinBounds(instant, canMove(0), canMove(1)); }
  // The same at once, if none of it is in sight: a list may have become shorter.
  void KeepInSight();
  void DisableSpring();
  // Neither glides, turns nor springs on.
  void Halt();
  Vec3 currentMomentum() const { return mMomentum; }  // in the world
  void setCurrentMomentum(Vec3 momentum);

  // --- Input, of UICamera's current pointer. The one that has pressed it holds it; others do nothing until it lets go.

  void Press(bool pressed);
  // For who passes a pointer's press on and stops doing so; without one, whoever holds it lets go.
  void LetGo(int32_t pointer);
  void Drag();
  void Scroll(float delta);
  void OnPan(Vec2 delta);
  bool isDragging() const override { return mPressed && mDragStarted; }

  // --- Scroll bars

  // Listens to them; after one was set.
  void CheckScrollbars();
  // The bars follow the content, and the content follows the bars.
  void UpdateScrollbars(bool recalculateBounds) override;
  void UpdatePosition() override;
  void OnScrollBar(int32_t useID);

  // --- Notifications. A handler is added once; removing none removes all. Stopping is told when momentum and spring
  // have ended; a drag's steps with the way since its start and the pointer's place.

#define CLIENT_NOTIFICATION(name, Handler)                                        \
  void Regist##name(const Handler& handler) { registHandler(m_##name, handler); } \
  void Remove##name(const Handler& handler) { removeHandler(m_##name, handler); }
  CLIENT_NOTIFICATION(onDragStarted, OnDragNotification)
  CLIENT_NOTIFICATION(onDragingMoving, OnDragingNotification)
  CLIENT_NOTIFICATION(onDragFinished, OnDragNotification)
  CLIENT_NOTIFICATION(onMomentumMove, OnDragNotification)
  CLIENT_NOTIFICATION(onStoppedMoving, OnDragNotification)
#undef CLIENT_NOTIFICATION
  void CallonDragStarted();
  void CallonDragingMoving(Vec2 delta, Vec2 curVal);
  void CallonDragFinished();
  void CallonMomentumMove() { m_onMomentumMove(0); }
  void CallonStoppedMoving() { m_onStoppedMoving(0); }

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onLate() override;  // may be called for one more step
  void onDisabled() override;
  static void describe(ClassOf<UIScrollView>& c);

 protected:
  virtual Bounds measure();
  // contentMin and contentMax are what lies before and behind the region.
  virtual void UpdateScrollbarsInfo(UIProgressBar& slider, float contentMin, float contentMax, float contentSize,
                                    float viewSize, bool inverted);
  static void setBarSize(UIProgressBar& slider, float size);
  void turnWheel(float delta);
  Vec2 softBorder() const;

 private:
  Vec3 axisWeights() const;
  bool canMove(int axis) const { return axisWeights()[axis] != 0; }
  bool overflows(int axis);
  bool isRestricted() const;
  bool isHidden() const;
  Vec3 overshoot();
  void feel(bool pressed);
  void grab();
  void release();
  void endDrag();
  void coast(float seconds);
  bool isSpringing() const;
  void comeToRest();
  void layOutWish();
  UIProgressBar* bar(int axis) const;
  void fadeBars(float seconds);

  Event<void(int32_t)> m_onDragStarted, m_onDragFinished, m_onMomentumMove, m_onStoppedMoving;
  Event<void(Vec2, Vec2, int32_t)> m_onDragingMoving;

  // As views of old stored the movement and the pivot; converted when it is created.
  Vec3 scale;
  Vec2 relativePositionOnReset;

  mutable Ref<UIPanel> mPanel;
  Bounds mBounds, mLaidOut;  // now, and all that it has covered since its last layout at rest
  Plane mPlane;              // in which the pointer is followed
  Vec3 mLastPos, mMomentum;
  Vec2 mStartPos, mDragStartOffset;
  float mScroll = 0;                       // what is left of the wheel's turns
  int32_t mDragID = UIPointers::kNoTouch;  // the pointer that holds it
  bool mStarted = false, mPressed = false, mDragStarted = false, mShouldMove = false, mCalculatedBounds = false;
  bool mGoesBack = false;             // into its region
  bool mIgnoreCallbacks = false;      // while it writes the bars itself
  Delegate<void()> mWish, mNextWish;  // where to go, while it is hidden
};

}  // namespace client
