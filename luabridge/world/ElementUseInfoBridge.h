// ElementUseInfoBridge: how many effect combines live and how full their groups are, for a developer's view.
#pragma once

#include <string>

namespace client {

struct ElementUseInfoBridge {
  // One line, with colour tags. Throws while there is no table of limits.
  static std::string GetStringInfo();
};

}  // namespace client
