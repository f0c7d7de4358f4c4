// TestCard: shows at a glance whether colours, shapes, Chinese text, the clock and touches arrive where they should.
// The client shows it when there is no world to enter.
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class TestCard final : public Component {
 public:
  void onGui() override;

  static void describe(ClassOf<TestCard>& c);
};

}  // namespace client
