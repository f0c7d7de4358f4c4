// SafeAreaPanel: fits a part of a start screen into what the display's notch leaves, and its background to the screen.
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"
#include "platform/startui/widgets.h"

namespace client {

class SafeAreaPanel final : public Component {
 public:
  Ref<startui::Rectangle> target;  // its own when there is none
  Ref<startui::Image> bg;          // 1440 x 720

  void onCreated() override;
  void onLate() override;
  static void describe(ClassOf<SafeAreaPanel>& c);

 private:
  Vec2 fitted{-1, -1};  // the screen's size
  float fittedScale = 1;
};

}  // namespace client
