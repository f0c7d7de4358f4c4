// UIWidgetContainer: base of the components that arrange or drive the widgets below their object.
#pragma once

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UIWidgetContainer : public StreamDataBehaviour {
 public:
  static void describe(ClassOf<UIWidgetContainer>& c);
};

}  // namespace client
