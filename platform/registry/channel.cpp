/*
 * Turns a class and property name into a track that reads and writes the property as floats.
 * findChannel() splits off a part such as ".x" and asks trackOf(), which keeps each track it has
 * made and calls makeTrack() for the others. Transforms have tracks of their own; after them come
 * public fields, then properties, then the added sources. Tracks hold no object, so one track
 * serves all objects of its class, and the object is passed with each read or write.
 */
#include "platform/registry/channel.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "platform/base/rounding.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// Zero marks a kind that cannot be animated; makeTrack() relies on it to pass over such members.
int partsOf(Kind kind) {
  switch (kind) {
    case Kind::Bool:
    case Kind::Int32:
    case Kind::Float:
      return 1;
    case Kind::Vec2:
      return 2;
    case Kind::Vec3:
      return 3;
    case Kind::Vec4:
    case Kind::Quat:
    case Kind::Color:
      return 4;
    default:
      return 0;
  }
}

// A public field: floats lie side by side in every kind but two.
class FieldTrack : public Track {
 public:
  // Keeps a reference to the field, so the class description must outlive the track.
  explicit FieldTrack(const Field& f) : Track(partsOf(f.type->kind)), field_(f) {}
  void read(const Object& on, float* values) const override {
    const void* place = field_.in(static_cast<const void*>(&on));
    // Bools and whole numbers have another layout than a float and must be converted; copying
    // their bytes would give nonsense. On writing, any value but 0 is true, and whole numbers are
    // rounded half to even: 2.5 gives 2, 3.5 gives 4.
    if (field_.type->kind == Kind::Bool)
      values[0] = *static_cast<const bool*>(place);
    else if (field_.type->kind == Kind::Int32)
      values[0] = float(*static_cast<const int32_t*>(place));
    else
      std::copy_n(static_cast<const float*>(place), parts, values);
  }
  void write(Object& on, const float* values) const override {
    void* place = field_.in(static_cast<void*>(&on));
    if (field_.type->kind == Kind::Bool)
      *static_cast<bool*>(place) = values[0] != 0;
    else if (field_.type->kind == Kind::Int32)
      *static_cast<int32_t*>(place) = roundHalfEven(values[0]);
    else
      std::copy_n(values, parts, static_cast<float*>(place));
  }

 private:
  const Field& field_;
};

// A public value behind functions.
class PropertyTrack : public Track {
 public:
  explicit PropertyTrack(const Property& p) : Track(partsOf(p.type->kind)), property_(p) {}
  void read(const Object& on, float* values) const override {
    // The getter takes a pointer to a changeable object, though reading is const here.
    const Value v = property_.get(const_cast<Object*>(&on), property_);
    if (const Vec2* v2 = v.as<Vec2>())
      std::copy_n(&v2->x, 2, values);
    else if (const Vec3* v3 = v.as<Vec3>())
      std::copy_n(&v3->x, 3, values);
    else if (const Vec4* v4 = v.as<Vec4>())
      std::copy_n(&v4->x, 4, values);
    else if (const Color* c = v.as<Color>())
      std::copy_n(&c->r, 4, values);
    else
      values[0] = float(v.number());
  }
  void write(Object& on, const float* v) const override { property_.set(&on, property_, value(v)); }

 private:
  // Makes the value in the property's own kind, since the setter gets it without further
  // conversion.
  Value value(const float* v) const {
    switch (property_.type->kind) {
      case Kind::Bool:
        return v[0] != 0;
      case Kind::Int32:
        return roundHalfEven(v[0]);
      case Kind::Vec2:
        return Vec2(v[0], v[1]);
      case Kind::Vec3:
        return Vec3(v[0], v[1], v[2]);
      case Kind::Vec4:
      case Kind::Quat:
        return Vec4(v[0], v[1], v[2], v[3]);
      case Kind::Color:
        return Color{v[0], v[1], v[2], v[3]};
      default:
        return v[0];
    }
  }
  const Property& property_;
};

// The getter and setter are template arguments, so position, scale and Euler angles share this
// code.
template <Vec3 (Transform::*get)() const, void (Transform::*set)(Vec3)>
class TransformTrack : public Track {
 public:
  TransformTrack() : Track(3) {}
  void read(const Object& on, float* values) const override {
    const Vec3 v = (static_cast<const Transform&>(on).*get)();
    std::copy_n(&v.x, 3, values);
  }
  void write(Object& on, const float* v) const override { (static_cast<Transform&>(on).*set)(Vec3(v[0], v[1], v[2])); }
};

class RotationTrack : public Track {
 public:
  RotationTrack() : Track(4, true) {}
  void read(const Object& on, float* values) const override {
    const Quat q = static_cast<const Transform&>(on).localRotation();
    values[0] = q.x, values[1] = q.y, values[2] = q.z, values[3] = q.w;
  }
  void write(Object& on, const float* v) const override {
    // Values near zero, which blending opposite quaternions can produce, have no direction and
    // leave the rotation as it was. The limit is a length of about 0.000001; NaN fails the
    // comparison too.
    const float squared = v[0] * v[0] + v[1] * v[1] + v[2] * v[2] + v[3] * v[3];
    // The track holds x, y, z, w, but the constructor takes w first.
    if (squared > 1e-12f) static_cast<Transform&>(on).setLocalRotation(Quat(v[3], v[0], v[1], v[2]));
  }
};

std::vector<TrackSource>& sources() {
  static std::vector<TrackSource> s;
  return s;
}

// The first match wins, so the names of transforms go before members of the same name.
std::unique_ptr<Track> makeTrack(const ClassInfo& on, std::string_view name, bool whole) {
  if (on.isA(classOf<Transform>())) {
    if (name == "m_LocalPosition")
      return std::make_unique<TransformTrack<&Transform::localPosition, &Transform::setLocalPosition>>();
    if (name == "m_LocalScale")
      return std::make_unique<TransformTrack<&Transform::localScale, &Transform::setLocalScale>>();
    if (name == "m_LocalRotation") return std::make_unique<RotationTrack>();
    if (name == "localEuler")
      return std::make_unique<TransformTrack<&Transform::localEuler, &Transform::setLocalEuler>>();
  }
  if (const Field* f = on.field(name); f && f->open && partsOf(f->type->kind)) return std::make_unique<FieldTrack>(*f);
  // A property without a setter could not be driven, and a static one belongs to no object.
  if (const Property* p = on.property(name); p && p->set && !p->isStatic && partsOf(p->type->kind))
    return std::make_unique<PropertyTrack>(*p);
  for (const TrackSource& source : sources())
    if (auto track = source(on, name, whole)) return track;
  return nullptr;
}

// Tracks live as long as the classes they belong to.
const Track* trackOf(const ClassInfo& on, std::string_view name, bool whole) {
  static std::map<std::tuple<const ClassInfo*, std::string, bool>, std::unique_ptr<Track>> known;
  // An entry that already has a track is left alone, so pointers held by channels stay valid.
  auto [entry, isNew] = known.try_emplace({&on, std::string(name), whole});
  if (!entry->second) entry->second = makeTrack(on, name, whole);  // a source may have come since it was last missing
  return entry->second.get();
}

}  // namespace

// Needs a channel that is not empty. All parts are read and written back so that the others
// survive: 5 for part 1 of (1, 2, 3) gives (1, 5, 3).
void Channel::set(Object& on, float value) const {
  float values[4];
  track->read(on, values);
  values[part] = value;
  track->write(on, values);
}

Channel findChannel(std::string_view className, std::string_view property) {
  const ClassInfo* on = findClassAnyCase(className);
  if (!on || !on->isA(classOf<Object>())) return {};
  const size_t dot = property.rfind('.');
  // Only a single character after the last dot can name a part. The test for npos must come first:
  // npos + 2 wraps round to 1 and would match a name of one letter.
  if (dot != std::string_view::npos && dot + 2 == property.size()) {
    static constexpr std::string_view letters = "xyzwrgba";
    // Both spellings fall on the same index modulo 4: "g" is at 5 and gives part 1, like "y". A
    // part that the track lacks, such as "w" of a Vec3, is not taken, and the full name is tried
    // below.
    const size_t part = letters.find(property[dot + 1]);
    if (part != std::string_view::npos)
      if (const Track* track = trackOf(*on, property.substr(0, dot), false); track && int(part % 4) < track->parts)
        return {track, int(part % 4)};
  }
  const Track* track = trackOf(*on, property, true);
  // A property of several parts named without a letter is no channel, as it would be unclear which
  // part is meant.
  return track && track->parts == 1 ? Channel{track, 0} : Channel{};
}

void addTrackSource(TrackSource source) { sources().push_back(std::move(source)); }

}  // namespace platform
