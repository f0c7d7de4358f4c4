// Components that sit beside a control and do something with its value, without any code:
//
//   "UIToggle": {...}, "UISavedOption": {"keyName": "music"}, "UIToggledObjects": {"activate": ["#details"]}
#pragma once

#include <string>
#include <vector>

#include "ui/base/EventDelegate.h"

namespace client {

class UIPopupList;
class UIProgressBar;
class UIToggle;

// Keeps the value of the popup list, toggle or bar beside it in the preferences, and restores it when it is enabled.
// Without one of them it keeps which of the toggles below it is checked; that is stored when it is disabled.
class UISavedOption : public StreamDataBehaviour {
 public:
  std::string keyName;  // empty: after its object
  std::string key() const { return keyName.empty() ? "Plume State: " + name() : keyName; }

  void SaveSelection(int32_t useID);
  void SaveState(int32_t useID);
  void SaveProgress(int32_t useID);

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<UISavedOption>& c);

 private:
  // At most one is set.
  Ref<UIPopupList> mList;
  Ref<UIToggle> mCheck;
  Ref<UIProgressBar> mSlider;
  bool mKeepsChildren = false;
};

// Switches things on and off with the toggle beside it.
template <class Thing>
class UIToggled : public StreamDataBehaviour {
 public:
  std::vector<Ref<Thing>> activate, deactivate;  // while it is checked

  void Toggle(int32_t useID);
  static void Set(Thing* thing, bool state);
  void onCreated() override;

 protected:
  template <class Self>
  static void describeAs(ClassOf<Self>& c, const char* name);

 private:
  std::vector<int32_t> activateIdsVx, deactivateIdsVx;  // only stored
  // Of old views.
  Ref<Thing> target;
  bool inverse = false;
};

class UIToggledObjects : public UIToggled<SceneObject> {
 public:
  static void describe(ClassOf<UIToggledObjects>& c);
};

class UIToggledComponents : public UIToggled<Component> {
 public:
  static void describe(ClassOf<UIToggledComponents>& c);
};

// Shows an object only while the player uses certain kinds of input.
class UIShowControlScheme : public StreamDataBehaviour {
 public:
  Ref<SceneObject> target;
  bool mouse = false, touch = false, controller = true;

  void OnScheme();
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<UIShowControlScheme>& c);
};

// Marks a slider as that of the volume. It changes nothing: the scripts set all volumes.
class UISoundVolume : public StreamDataBehaviour {
 public:
  static void describe(ClassOf<UISoundVolume>& c);
};

// Fills the popup list beside it with the languages of UILocalization, and switches to the one that is chosen.
class LanguageSelection : public StreamDataBehaviour {
 public:
  void Refresh();
  void OnCallBack(int32_t useID);

  void onCreated() override;
  void onStarted() override;
  static void describe(ClassOf<LanguageSelection>& c);

 private:
  Ref<UIPopupList> mList;
};

}  // namespace client
