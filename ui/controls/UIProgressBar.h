// UIProgressBar: shows a value from 0 to 1 by how much of its foreground is drawn, and by where its thumb is.
//
//   "UIProgressBar": {"mFG": "#fill", "mBG": "#track", "mValue": 0}
//   bar.setValue(loaded / total);
//
// Until it has started, a value is only stored. UISlider.h has the bars that take input.
#pragma once

#include "platform/base/math.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"
#include "ui/events/UIHandlers.h"
#include "ui/lists/UIWidgetContainer.h"

namespace platform {
class Camera;
}

namespace client {

class UIWidget;

class UIProgressBar : public UIWidgetContainer {
 public:
  using OnDragNotification = Delegate<void(int32_t userId)>;

  // --- The value

  int32_t numberOfSteps = 0;  // from 2 on, it has so many evenly spaced values
  EventDelegateList onChange;
  static inline UIProgressBar* current = nullptr;  // whose callbacks run

  // At the nearest step.
  float Value() const;
  void setValue(float value) { Set(value, true); }
  // Keeps it within 0..1. A change that stays within one step tells nobody.
  void Set(float val, bool notify);
  // Stores it as it is, and takes it for a change.
  void SetValueForce(float val, bool notify);
  virtual void OnPan(Vec2 delta);

  // The value at a point of the screen, or of its own space; beyond 0..1 outside the bar.
  float ScreenToValue(Vec2 screenPos);
  virtual float LocalToValue(Vec2 localPos);
  Camera* cachedCamera();

  // --- Its look

  Ref<Transform> thumb;

  UIWidget* foregroundWidget() const;
  void setForegroundWidget(UIWidget* widget);
  UIWidget* backgroundWidget() const;
  void setBackgroundWidget(UIWidget* widget);
  eFillDirection fillDirection() const { return mFill; }
  void setFillDirection(eFillDirection direction);
  bool isHorizontal() const { return mFill < 2; }
  bool isInverted() const { return mFill == eFillDirection::eRightToLeft || mFill == eFillDirection::eTopToBottom; }
  // Of all its widgets. Invisible ones can't be touched.
  float alpha() const;
  void setAlpha(float alpha);
  // Draws the value now.
  virtual void ForceUpdate();

  // --- The player has let a slider go

  void RegistonDragFinished(const OnDragNotification& handler) { registHandler(m_onDragFinished, handler); }
  void RemoveonDragFinished(const OnDragNotification& handler) { removeHandler(m_onDragFinished, handler); }
  void CallonDragFinished() { m_onDragFinished(s_DicProgressFiniish.raise(object())); }

  void onEnabled() override;
  // May be called ahead of its time; it runs once.
  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<UIProgressBar>& c);

 protected:
  // Takes over what views of old stored.
  virtual void Upgrade() {}
  virtual void OnStart() {}
  void tellChange();
  // The foreground draws this stretch of its length, counted in the fill direction.
  void drawStretch(float from, float to);
  // To a point on that widget.
  void SetThumbPosition(const UIWidget& track, Vec3 point);

  Ref<UIWidget> mBG, mFG;
  float mValue = 1;
  eFillDirection mFill = eFillDirection::eLeftToRight;
  bool mUntold = false;  // it has changed while it was hidden
  bool mStarted = false, mIsDirty = false;
  Ref<Camera> mCam;

 private:
  void changed(bool notify);
  void placeThumbAlong(UIWidget& track);

  glm::ivec2 mTrackSize;  // when the thumb was placed
  Event<void(int32_t userId)> m_onDragFinished;
};

}  // namespace client
