// UIGlobaleEventManager: tells of every click on any button, before the button's own callbacks run. The scripts sound
// the clicks with it.
//
//   UIGlobaleEventManager::s_onButtonPress.add(bind<&playClick>());   // void playClick(UIButton&)
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

class UIButton;

using OnButtonPress = Delegate<void(UIButton&)>;

struct UIGlobaleEventManager {
  static inline Event<void(UIButton&)> s_onButtonPress;
  // What a handler throws ends it, and reaches the button.
  static void CallOnButtonItemPress(UIButton& btn) { s_onButtonPress(btn); }
};

}  // namespace client
