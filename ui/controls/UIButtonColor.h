// UIButtonColor: colours a target by what the player does to this object: hovering, pressing, nothing.
//
//   "UIButtonColor": {"tweenTarget": "#face", "pressed": [0.7, 0.7, 0.7, 1], "duration": 0.1}
//
// The target is a widget, or has a renderer or a light. Without one it keeps no state.
#pragma once

#include "platform/base/math.h"
#include "ui/base/UIEnum.h"
#include "ui/lists/UIWidgetContainer.h"

namespace client {

class UIWidget;

class UIButtonColor : public UIWidgetContainer {
 public:
  Ref<SceneObject> tweenTarget;
  Color hover{225 / 255.f, 200 / 255.f, 150 / 255.f, 1}, pressed{183 / 255.f, 163 / 255.f, 123 / 255.f, 1};
  Color disabledColor{0.5f, 0.5f, 0.5f, 1};
  // Seconds that a change of colour takes. Only without them the target is also made grey as the flags say.
  float duration = 0;
  bool hoverGray = false, pressGray = false, disabledGray = false;

  // Of the normal state: at first the colour that the target was made with.
  Color defaultColor();
  void setDefaultColor(Color color);
  void ResetDefaultColor();
  void CacheDefaultColor();
  bool normalGray() const { return mNormalGray; }
  void setNormalGray(bool gray);

  virtual bool GetIsEnabled() const { return enabled(); }
  virtual void SetIsEnabled(bool value) { setEnabled(value); }
  bool isEnabled() const { return GetIsEnabled(); }
  void setIsEnabled(bool value) { SetIsEnabled(value); }

  eState state() const { return mState; }
  virtual void SetState(eState state, bool instant);
  // Show the state's colour: by a tween, and on the widget itself.
  void UpdateColor(bool instant);
  void UpdateColorImmediate();

  virtual void OnHover(bool isOver) { react(isOver ? eState::eHover : eState::eNormal); }
  virtual void OnPress(bool isPressed);
  virtual void OnDragOver() { react(eState::ePressed); }
  virtual void OnDragOut() { react(eState::eNormal); }

  void onCreated() override { onDisabled(); }  // the copy of a pressed one begins at rest
  void onEnabled() override;
  void onStarted() override;
  void onDisabled() override;
  static void describe(ClassOf<UIButtonColor>& c);

 protected:
  // Notes how the target looks in the normal state.
  virtual void OnInit();

  bool mInitDone = false;
  Ref<UIWidget> mWidget;
  eState mState = eState::eNormal;

 private:
  struct Look {
    Color color;
    bool gray;
  };
  Look look() const;
  void react(eState state);

  Color mStartingColor, mDefaultColor;
  bool mNormalGray = false;
};

}  // namespace client
