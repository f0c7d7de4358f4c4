// UIToggle: a check box or, with a group number, one of several of which one is checked.
//
//   "UIToggle": {"activeSprite": "#tick", "group": 2, "startsActive": true}, "BoxCollider2DQuick": {"size": [48, 48]}
//
// Its start counts as a change. All open views share the groups; -1 in a view's source is one of this view alone.
#pragma once

#include <string>
#include <vector>

#include "ui/base/EventDelegate.h"
#include "ui/lists/UIWidgetContainer.h"

namespace platform {
class Animation;
class Animator;
}  // namespace platform

namespace client {

class UISprite;
class UITweener;
class UIWidget;

class UIToggle : public UIWidgetContainer {
 public:
  using Validate = Delegate<bool(bool state)>;

  // --- Its state

  int32_t group = 0;
  bool startsActive = false;
  bool optionCanBeNone = false;  // the checked one of a group may be unchecked
  Validate validator;            // may refuse a state

  bool value() const { return mStarted ? mIsActive : startsActive; }
  void setValue(bool value);
  bool isChecked() const { return value(); }
  void setIsChecked(bool checked) { setValue(checked); }
  // Also unchecks the last one of a group.
  void Set(bool state, bool notify);

  static inline std::vector<UIToggle*> list;  // the enabled ones
  static UIToggle* GetActiveToggle(int32_t group1);

  // --- Who hears of a change

  EventDelegateList onChange;
  static inline UIToggle* current = nullptr;  // whose callbacks run; no other's do meanwhile
  // Where there are no callbacks: a message with the state.
  Ref<SceneObject> evenReceiver;
  std::string functionName = "OnActivate";

  // --- How it shows

  Ref<UIWidget> activeSprite;  // fades in when it is checked
  bool invertSpriteState = false;
  // The first of these that is set plays forward when it is checked, and back.
  Ref<Animator> animator;
  Ref<Animation> activeAnimation;
  Ref<UITweener> tween;  // with all others of its group, unless that is 0
  bool instantTween = false;

  bool isColliderEnabled() const;
  void OnClick();

  void onEnabled() override;
  void onStarted() override;
  void onDisabled() override { std::erase(list, this); }
  static void describe(ClassOf<UIToggle>& c);

 private:
  bool isGroupedWith(const UIToggle& other) const;
  bool isLatestChoice() const;  // of its group within its view
  void uncheckOthers(bool ofItsView = false);
  void showIndicator(bool instant);
  void tellChange();
  void animate(bool instant);

  bool mIsActive = true, mStarted = false;
  int64_t mChoice = INT64_MIN;  // higher than those of all that were chosen before
  Ref<UITweener> mFade;         // of the indicator

  // Of old views.
  Ref<UISprite> checkSprite;
  Ref<Animation> checkAnimation;
  bool startsChecked = false;
};

}  // namespace client
