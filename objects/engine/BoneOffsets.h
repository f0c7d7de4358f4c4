// BoneOffsets: how a thing sits on its bone, or a bone on its parent.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct BoneOffsets {
  Vec3 position, scale{1, 1, 1};
  Vec3 rotation;  // degrees
};

}  // namespace client
