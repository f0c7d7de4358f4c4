// IgnoreRotation: its object doesn't turn with its parent, like a mark above a head.
#pragma once

#include "components/KerrowBehaviour.h"

namespace client {

class IgnoreRotation final : public KerrowBehaviour {
 public:
  void onLate() override;
  static void describe(ClassOf<IgnoreRotation>& c);
};

}  // namespace client
