// What animation curves drive: properties of components, found by the names that clips store.
//
//   const Channel height = findChannel("Transform", "m_LocalPosition.y");  // once, when a clip is bound
//   if (height) height.set(target, 1.5f);                                  // each frame
//
// A player that drives several parts of one property works on its track instead: read, change, write once. Curves on
// one property share the track.
#pragma once

#include <memory>
#include <string_view>

#include "platform/base/delegate.h"
#include "platform/object/object.h"

namespace platform {

// A property as one to four floats.
class Track {
 public:
  explicit Track(int parts, bool isRotation = false) : parts(parts), isRotation(isRotation) {}
  virtual ~Track() = default;
  const int parts;
  const bool isRotation;  // a quaternion: its opposite means the same, and any length is taken
  // `on` is of the class that the track was found for. Both work on `parts` floats.
  virtual void read(const Object& on, float* values) const = 0;
  virtual void write(Object& on, const float* values) const = 0;
};

struct Channel {
  const Track* track = nullptr;
  int part = 0;
  explicit operator bool() const { return track != nullptr; }
  void set(Object& on, float value) const;
};

// The class name in any case, the property exactly. Clips name m_LocalPosition, m_LocalScale and m_LocalRotation (a
// quaternion) of transforms; every class has its public numbers, bools, vectors and colours: "alpha", "color.r",
// "localEuler.y". Empty when the class or property is unknown.
Channel findChannel(std::string_view className, std::string_view property);

// Asked for properties that no class describes, like those of materials: "material._Color" with `whole` false for
// "material._Color.r", "material._Range" with `whole` true for a single number.
using TrackSource = Delegate<std::unique_ptr<Track>(const ClassInfo& on, std::string_view property, bool whole)>;
void addTrackSource(TrackSource source);

}  // namespace platform
