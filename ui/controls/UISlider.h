// UISlider: a progress bar that the player sets. Pressing the background jumps there; the thumb is dragged.
//
//   "UISlider": {"mFG": "#fill", "mBG": "#track", "thumb": "#knob", "numberOfSteps": 11}
//
// The background, or else the slider's own object, needs a collider; so does a thumb that is to be dragged. The
// foreground lies at the slider's origin.
#pragma once

#include "ui/controls/UIProgressBar.h"
#include "ui/events/UIPointers.h"

namespace client {

class UIEventListener;

class UISlider : public UIProgressBar {
 public:
  float sliderValue() const { return Value(); }
  void setSliderValue(float value) { setValue(value); }
  bool inverted() const { return isInverted(); }
  // Pans count only then.
  bool isColliderEnabled() const;

  // Handlers of its parts' listeners; they rest while a controller is used.
  void OnPressBackground(SceneObject* go, bool isPressed, int32_t userId);
  void OnDragBackground(SceneObject* go, Vec2 delta, int32_t userId);
  void OnPressForeground(SceneObject* go, bool isPressed, int32_t userId);
  void OnDragForeground(SceneObject* go, Vec2 delta, int32_t userId);
  void OnPan(Vec2 delta) override;

  void onDestroyed() override;
  static void describe(ClassOf<UISlider>& c);

 protected:
  void Upgrade() override;
  void OnStart() override;
  // Lets the player drag the value by this object.
  void addHandle(SceneObject& go);

  bool mInverted = false;  // of old views

 private:
  bool ignoresPointer() const;
  float valueUnderPointer();

  float mOffset = 0;  // from the pointer's value to the bar's, while a handle is held
  int32_t mPointer = UIPointers::kNoTouch;  // the one that holds it
  Ref<UIEventListener> mListenersBG;
  std::vector<Ref<UIEventListener>> mHandles;

  // Of old views.
  Ref<Transform> foreground;
  float rawValue = 1;
  eUISliderDirection direction = eUISliderDirection::eUpgraded;
};

}  // namespace client
