// FieldPanel: shows the other components of its object at the right edge of the screen, to be changed while they run.
// It has a switch or a text for each stored field, written as in a scene's file, and a button for each operation that
// takes no argument; a text that one answers is logged.
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class FieldPanel final : public Component {
 public:
  float top = 10, height = 420;  // pixels; for scenes with several

  void onGui() override;
  static void describe(ClassOf<FieldPanel>& c);
};

}  // namespace client
