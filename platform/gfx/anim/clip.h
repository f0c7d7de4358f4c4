// AnimationClip: curves over time for properties of an object and its children, assets for their fields, and messages
// at fixed times.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/curve.h"
#include "platform/base/value.h"
#include "platform/gfx/anim/sampled_track.h"
#include "platform/object/object.h"

namespace platform {

class SceneObject;
class Track;

// What follows the end of a clip. Stored files hold the numbers.
enum class WrapMode : int32_t {
  Default = 0,  // as the player says; a player without an opinion plays once
  Once = 1,     // stops and rewinds; the object keeps its last pose
  Loop = 2,
  PingPong = 3,  // back and forth
  Hold = 4,      // stays at the end and counts as playing
};

struct BoundCurve {
  std::string path;       // of the child below the animated object: "Hips/Spine"; "" is the object itself
  std::string className;  // of the animated component, letters in any case
  std::string property;   // as channel.h names it: "m_LocalPosition.y", "material._Color.a"
  Curve curve;
  static void describe(ClassOf<BoundCurve>& c);
};

// Puts assets into a stored field, like the sprites of a renderer: each from its time until the next one's.
struct AssetTrack {
  struct Key {
    float time = 0;
    Ref<Object> asset;
    static void describe(ClassOf<Key>& c);
  };
  std::string path, className, property;  // as a curve's
  std::vector<Key> keys;                  // in the order of their times
  // Before the first key it is that one's.
  Object* at(float time) const;
  static void describe(ClassOf<AssetTrack>& c);
};

// Calls a method of the animated object's components by name, between two frames.
struct ClipEvent {
  float time = 0;
  std::string method;
  Value value;
  static void describe(ClassOf<ClipEvent>& c);
};

class AnimationClip final : public Object {
 public:
  float frameRate = 60;
  bool legacy = false;
  WrapMode wrapMode = WrapMode::Default;

  // Up to the last key or event.
  float length() const;

  // Replaces the curve that drove this property before.
  void bind(std::string_view path, std::string_view className, std::string_view property, Curve curve);
  void clearCurves();
  const std::vector<BoundCurve>& curves() const { return curves_; }

  const std::vector<AssetTrack>& assetTracks() const { return assetTracks_; }

  void addEvent(float time, std::string method, Value value = {});
  const std::vector<ClipEvent>& events() const { return events_; }
  // Posts what lies on the way from one time to another, including where it ends and, at the very start, where it
  // begins. Times beyond the clip are those of further rounds when it loops.
  void sendEvents(SceneObject& to, float from, float until, WrapMode wrap, bool fromStart) const;

  // Poses the object once, whatever plays on it.
  void sample(SceneObject& object, float time) const;

  // For players: the curves of one property side by side. Curves whose class or property is unknown are left out with a
  // log line.
  struct DrivenTrack {
    std::string_view path;
    const ClassInfo* on;
    const Track* track;
    std::array<const Curve*, 4> parts{};  // none: left as it is
    SampledTrack values;                  // of all parts at once
    bool whole = false;                   // every part of the property has a curve
  };
  const std::vector<DrivenTrack>& tracks() const;
  // Changes with the curves; `tracks` of another revision are void.
  uint32_t revision() const { return revision_; }

  static void describe(ClassOf<AnimationClip>& c);

 private:
  void changed();

  std::vector<BoundCurve> curves_;
  std::vector<AssetTrack> assetTracks_;
  std::vector<ClipEvent> events_;
  mutable std::vector<DrivenTrack> tracks_;
  mutable bool tracksOld_ = true;
  mutable float length_ = -1;  // below 0: to be measured
  uint32_t revision_ = 0;
};

// The time within a clip of this length that shows what a player at `time` has to show. A round ends with the last
// pose: exactly `length` is the end, also when it loops.
float timeInClip(float time, float length, WrapMode wrap);

}  // namespace platform
