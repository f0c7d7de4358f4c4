/*
 * Makes the control components known to the registry, with one call for each concrete class. The
 * static describe() of a class gives its registered name, its base, and the fields and messages
 * that are open under their names.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/controls/ButtonHelpers.h"
#include "ui/controls/Companions.h"
#include "ui/controls/FilterScript.h"
#include "ui/controls/MyMenuList.h"
#include "ui/controls/MyUIButton.h"
#include "ui/controls/MyUIIrregularSlider.h"
#include "ui/controls/MyUISlider.h"
#include "ui/controls/MyUITab.h"
#include "ui/controls/PageComponent.h"
#include "ui/controls/UIColorPicker.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/controls/UIToggle.h"

namespace client {

void registerControlClasses() {
  registerClass<UIProgressBar>();
  registerClass<UISlider>();
  registerClass<UIScrollBar>();
  registerClass<UIButtonColor>();
  registerClass<UIButton>();
  registerClass<MyUIButton>();
  // UIButtonEffect and UIButtonMotion, the bases of these three effects, have no call: they are
  // abstract, so no object could carry one.
  registerClass<UIButtonScale>();
  registerClass<UIButtonOffset>();
  registerClass<UIButtonRotation>();
  registerClass<UIButtonActivate>();
  registerClass<UIButtonKeys>();
  registerClass<UIImageButton>();
  registerClass<UIToggle>();
  registerClass<UIPopupList>();
  registerClass<UIColorPicker>();
  registerClass<UISavedOption>();
  // UIToggled is a template and can't be registered as such; its two kinds come in through these
  // classes.
  registerClass<UIToggledObjects>();
  registerClass<UIToggledComponents>();
  registerClass<UIShowControlScheme>();
  registerClass<UISoundVolume>();
  registerClass<LanguageSelection>();
  registerClass<MyUISlider>();
  registerClass<MyUIIrregularSlider>();
  registerClass<MyUITab>();
  registerClass<PageComponent>();
  registerClass<MyMenuList>();
  registerClass<FilterScript>();
}

}  // namespace client
