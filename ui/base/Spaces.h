// How the interface is measured: from one space into another, by the screen's edges, and over things of the world.
#pragma once

#include <functional>

#include "ui/base/Corners.h"

namespace platform {
class Camera;
}

namespace client {

// From the space of one transform into that of another; none is the world. What lies above both cancels out, so that
// things are measured rightly in a window that is still as small as nothing.
Mat4 between(const Transform* from, const Transform* to);
Corners moved(const Mat4& way, Corners points);

// A node that is moved or shrunk out of sight for a while, and then comes back to the origin of its parent. What hangs
// below it is tied to the screen as if it were back, and so lies right when it is.
void comesBack(Transform& node);
// One whose home is another place, as long as this says that it is away.
void comesBack(Transform& node, Vec3 home, std::function<bool()> isAway);
// From the world into that space, as it is when all these nodes are back.
Mat4 worldToHome(const Transform& space);

// The one that draws that layer of the world; PlumeTools knows the interface's camera alone.
Camera* cameraThatDraws(int32_t layer);

}  // namespace client
