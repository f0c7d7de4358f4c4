// What tracks are made of: the displays and objects that they act on, and the step by which things move.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "objects/engine/ObjectCallbacks.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/geometry.h"

namespace platform {
class SceneObject;
}

namespace client {

class ObjectBaseInfo;
class ObjectWrapper;

// A display that a request names. Once that is deleted it is none, also when its handle is given again.
class TrackDisplay {
 public:
  explicit TrackDisplay(uint32_t handle = 0) : m_handle(handle) { get(); }

  uint32_t handle() const { return m_handle; }
  DisplayObjectVx* get() const;
  // None also while it loads.
  DisplayObjectVx* ready() const;
  // Its model is still to come, and may.
  bool isAwaited() const;
  // Where that bone is; false, and `pos` stays, unless it is ready.
  bool bonePosition(eBoneName bone, Vec3& pos) const;
  // That of its main object; 1 without one.
  Vec3 scale() const;

 private:
  uint32_t m_handle;
  mutable std::weak_ptr<DisplayObjectVx> m_first;
  mutable const DisplayObjectVx* m_address = nullptr;
};

// The tracks of one kind that are at work on displays, for those that must not get in each other's way.
class DisplayClaims {
 public:
  void add(const TrackDisplay& holder) { m_holders.push_back(&holder); }
  // False when it wasn't there.
  bool remove(const TrackDisplay& holder) { return std::erase(m_holders, &holder) > 0; }
  bool has(const DisplayObjectVx& display) const;
  bool has(const TrackDisplay& holder) const { return std::ranges::count(m_holders, &holder) > 0; }
  // Those on this display have lost it to another.
  void clear(const DisplayObjectVx& display);

 private:
  std::vector<const TrackDisplay*> m_holders;
};

// Lets go of what tracks that overlap share: what it says, if that was the last one.
template <class State>
std::optional<State> letGo(std::shared_ptr<State>& note) {
  const std::shared_ptr<State> held = std::exchange(note, nullptr);
  return held && held.use_count() == 1 ? std::optional(std::move(*held)) : std::nullopt;
}

// What tracks that overlap on one display find it changed by each other: the first notes how it was, and who lets go of
// the note last puts that back.
template <class State>
class DisplayNotes {
 public:
  // The note on this display; `look` writes it when there is none.
  std::shared_ptr<State> share(const TrackDisplay& display, auto look) {
    std::erase_if(m_notes, [](const auto& one) { return one.second.expired() || !one.first.get(); });
    for (const auto& [noted, note] : m_notes)
      if (noted.get() == display.get()) return note.lock();
    auto note = std::make_shared<State>(look());
    m_notes.emplace_back(display, note);
    return note;
  }

 private:
  std::vector<std::pair<TrackDisplay, std::weak_ptr<State>>> m_notes;
};

// An engine object that a track has made, until it deletes it.
class TrackObject {
 public:
  // Takes the record, which may be none. False when there is no object.
  bool Create(ObjectBaseInfo* info, const OnCreated& onCreated);
  void Delete();

  ObjectWrapper* get() const;
  // These two are none while it loads.
  ObjectWrapper* ready() const;
  SceneObject* node() const;

  // These do nothing without an object.
  void SetPos(Vec3 pos) const;
  void SetActive(bool active) const;
  // About its vertical axis only, or also up and down.
  void turnTo(Vec3 point) const;
  void lookAt(Vec3 point) const;

 private:
  uint32_t m_handle = 0;
};

// How far something gets in a frame: at least a little, and never so far that it misses a moving target.
float FrameStep(float speed, float dTime);
// Moves each coordinate by its part of the step, but not past that of the end.
void Advance(Vec3& pos, Vec3 end, Vec3 direction, float step);
// What of a way lies in the plane of the game's ground.
Vec3 AlongGround(Vec3 way);
inline float GroundDistanceSquared(Vec3 a, Vec3 b) { return lengthSquared(AlongGround(a - b)); }
// The heading there, in degrees, of who stands at one point and looks at the other.
float HeadingTo(Vec3 from, Vec3 to);
// An offset of somebody with that heading, in units of the map.
Vec3 RotateToWorld(Vec3 offset, float heading);
// Somewhere in the box with these corners.
Vec3 RandomBetween(Vec3 a, Vec3 b);

}  // namespace client
