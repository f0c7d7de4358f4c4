// The arithmetic that all things share which follow a pointer and glide on when they are let go.
#pragma once

#include <optional>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

// The momentum after a step of a drag, of which `perCent` go into it.
template <class V>
V withDragStep(V momentum, V step, float perCent) {
  return lerp(momentum, momentum + step * (perCent * 0.01f), 0.67f);
}

// What is pending of the wheel after another turn; turning the other way begins anew.
inline float withWheelTurn(float pending, float delta, float factor) {
  return ((pending < 0) == (delta < 0) ? pending : 0) + delta * factor;
}

inline Vec3 onWholePixels(Vec3 v) { return {roundHalfEven(v.x), roundHalfEven(v.y), v.z}; }

// Through the point at which UICamera's last pick has hit, facing like something of this rotation.
Plane planeOfPress(const Quat& rotation);
// Where the camera of the current pointer sees the plane at that point of the screen.
std::optional<Vec3> pointOn(const Plane& plane, Vec2 screen);

// The right or the middle button of the mouse is the current pointer.
bool isSideButton();

}  // namespace client
