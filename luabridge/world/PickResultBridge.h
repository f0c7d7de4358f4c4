// PickResultBridge: what a tap has met in the main world, as scripts are told it.
#pragma once

#include <memory>
#include <vector>

#include "core/Platform.h"
#include "platform/base/value.h"

namespace client {

struct PickResultBridge {
  using Ptr = std::shared_ptr<PickResultBridge>;
  static constexpr int32_t INTERACTIVEITEM = 0, DP_ITEM = 14;

  int32_t type = 0;      // one of these two, or what the script said when it made the display
  int32_t handleId = 0;  // of the display or the item
  // Of items: where they are used, with which animation, and their place in the scene.
  Vec3 pos;
  int32_t animationID = 0, index = 0;

  // The best of what lies under that point of the screen, or none.
  static Ptr GetPickResult(Vec3 screenPoint);
  // All that the last pick has met, with none for what scripts don't know.
  static std::vector<Ptr> GetPickResultList();
  // From what a picked thing's owner wants to be told.
  static Ptr GetPickResultVo(const Value& obj);
};

}  // namespace client
