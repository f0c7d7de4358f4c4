/*
 * Stores what a clip changes over time and prepares it for playing. Edits of the curves go through
 * changed, which voids the measured length and the grouped tracks and raises the revision by which
 * Binder notices that its bindings are old. length and tracks rebuild their results when they are
 * next asked for. sendEvents works on a stretch of the player's time that may span rounds, whereas
 * timeInClip folds a single time back into the clip.
 */
#include "platform/gfx/anim/clip.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/gfx/anim/binder.h"
#include "platform/object/message.h"
#include "platform/registry/channel.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// Whether the way from one time to another, its end included, meets `at` or one of its repetitions.
bool passes(float from, float until, float at, float period) {
  // The start is left out and the end included, in both directions, so that steps that follow each
  // other don't meet an event twice.
  if (period <= 0) return from < until ? from < at && at <= until : until <= at && at < from;
  // Counts rounds since `at`; a step passes it when the whole number changes. With `at` 0.2 and
  // period 1, going from 0.9 to 1.3 leads from 0.7 to 1.1 rounds, so it is met.
  const auto round = [&](float time) { return (time - at) / period; };
  return from < until ? std::floor(round(until)) > std::floor(round(from))
                      : std::ceil(round(until)) < std::ceil(round(from));
}

}  // namespace

float AnimationClip::length() const {
  if (length_ < 0) {
    length_ = 0;
    for (const BoundCurve& c : curves_) length_ = std::max(length_, c.curve.endTime());
    for (const AssetTrack& t : assetTracks_)
      for (const AssetTrack::Key& key : t.keys) length_ = std::max(length_, key.time);
    for (const ClipEvent& e : events_) length_ = std::max(length_, e.time);
  }
  return length_;
}

void AnimationClip::changed() {
  // Binder compares this number with the one it bound, so each change of the curves has to raise
  // it.
  ++revision_;
  tracksOld_ = true;
  length_ = -1;
}

void AnimationClip::bind(std::string_view path, std::string_view className, std::string_view property, Curve curve) {
  const auto same = std::find_if(curves_.begin(), curves_.end(), [&](const BoundCurve& c) {
    return c.path == path && c.property == property && c.className == className;
  });
  if (same != curves_.end())
    same->curve = std::move(curve);
  else
    curves_.push_back({std::string(path), std::string(className), std::string(property), std::move(curve)});
  changed();
}

void AnimationClip::clearCurves() {
  curves_.clear();
  changed();
}

Object* AssetTrack::at(float time) const {
  if (keys.empty()) return nullptr;
  // The search begins at the second key, so there is a key before the result even when the time
  // lies ahead of the first. With keys at 0, 1 and 2, time 1.5 stops at 2 and gives the asset of
  // 1.
  const auto next = std::find_if(keys.begin() + 1, keys.end(), [&](const Key& key) { return key.time > time; });
  return next[-1].asset.get();
}

// Keeps the events sorted by time, which sendEvents relies on; those of equal time stay in the
// order they were added. The tracks don't depend on events, so just the length is measured again.
void AnimationClip::addEvent(float time, std::string method, Value value) {
  events_.push_back({std::max(time, 0.f), std::move(method), std::move(value)});
  std::stable_sort(events_.begin(), events_.end(),
                   [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
  length_ = -1;
}

void AnimationClip::sendEvents(SceneObject& to, float from, float until, WrapMode wrap, bool fromStart) const {
  if (events_.empty() || from == until) return;
  const bool bothWays = wrap == WrapMode::PingPong;
  // Going back and forth repeats after two lengths. With length 1 an event at 0.3 is met on the
  // way back at 2 - 0.3 = 1.7, which is the mirrored test below.
  const float period = wrap == WrapMode::Loop ? length() : bothWays ? length() * 2 : 0;
  // In the order in which they are met: those ahead of `from` come before those of the next round.
  const auto ahead = std::find_if(events_.begin(), events_.end(), [&](const ClipEvent& e) {
    return fromStart && until > from ? e.time >= from : e.time > from;
  });
  const size_t count = events_.size(), first = size_t(ahead - events_.begin());
  for (size_t i = 0; i < count; ++i) {
    // Walks the sorted list as a ring. With events at 0.2 and 0.95, looping from 0.9 to 1.3 in a
    // clip of length 1 starts at index 1 and posts 0.95 before 0.2. Backwards it starts with the
    // event just below `first` and goes down.
    const ClipEvent& e = events_[(until > from ? first + i : first + count - 1 - i) % count];
    if ((fromStart && e.time == from) || passes(from, until, e.time, period) ||
        (bothWays && passes(from, until, period - e.time, period)))
      post(&to, nameId(e.method), e.value);
  }
}

void AnimationClip::sample(SceneObject& object, float time) const {
  Binder binder;
  binder.pose(object, std::array{Binder::Play{this, time}});
}

// The tracks point into curves_ for their paths and curves, so they hold until the curves change;
// the next call then builds them anew.
const std::vector<AnimationClip::DrivenTrack>& AnimationClip::tracks() const {
  if (!tracksOld_) return tracks_;
  tracksOld_ = false;
  tracks_.clear();
  for (const BoundCurve& c : curves_) {
    const Channel channel = findChannel(c.className, c.property);
    if (!channel) {
      logWarning("clip " + name() + ": there is no " + c.className + "." + c.property + " to animate");
      continue;
    }
    // The parts of one property follow each other in every file.
    const ClassInfo* on = findClassAnyCase(c.className);
    auto track = std::find_if(tracks_.rbegin(), tracks_.rend(), [&](const DrivenTrack& t) {
      return t.track == channel.track && t.on == on && t.path == c.path;
    });
    if (track == tracks_.rend()) {
      tracks_.push_back({c.path, on, channel.track});
      // Adding may have moved the tracks, so the iterator is taken again.
      track = tracks_.rbegin();
    }
    track->parts[size_t(channel.part)] = &c.curve;
  }
  for (DrivenTrack& t : tracks_) {
    t.values = SampledTrack(t.parts);
    // The array has room for four parts: a property of three with all its curves has exactly 4 - 3
    // = 1 empty place.
    t.whole = std::ranges::count(t.parts, nullptr) == 4 - t.track->parts;
  }
  return tracks_;
}

float timeInClip(float time, float length, WrapMode wrap) {
  if (!(length > 0) || !std::isfinite(time)) return 0;
  if (time >= 0 && time <= length) return time;
  if (wrap != WrapMode::Loop && wrap != WrapMode::PingPong) return std::clamp(time, 0.f, length);
  const float period = wrap == WrapMode::Loop ? length : length * 2;
  float in = std::fmod(time, period);
  // The remainder has the sign of the time: in a loop of length 2, -0.5 becomes 1.5.
  if (in < 0) in += period;
  if (wrap == WrapMode::PingPong) return in > length ? period - in : in;
  // In a loop of length 2, time 5 gives 1, but time 4 gives 2, the end of its round, instead of 0.
  return in == 0 && time > 0 ? length : in;
}

void BoundCurve::describe(ClassOf<BoundCurve>& c) {
  c.name("BoundCurve");
  c.open("path", &BoundCurve::path).open("className", &BoundCurve::className).open("property", &BoundCurve::property);
  c.open("curve", &BoundCurve::curve);
}

void AssetTrack::Key::describe(ClassOf<Key>& c) {
  c.name("AssetTrack.Key");
  c.open("time", &Key::time).open("asset", &Key::asset);
}

void AssetTrack::describe(ClassOf<AssetTrack>& c) {
  c.name("AssetTrack");
  c.open("path", &AssetTrack::path).open("className", &AssetTrack::className).open("property", &AssetTrack::property);
  c.open("keys", &AssetTrack::keys);
}

void ClipEvent::describe(ClassOf<ClipEvent>& c) {
  c.name("ClipEvent");
  c.open("time", &ClipEvent::time).open("method", &ClipEvent::method).open("value", &ClipEvent::value);
}

void AnimationClip::describe(ClassOf<AnimationClip>& c) {
  c.name("AnimationClip").base<Object>();
  c.open("frameRate", &AnimationClip::frameRate).open("legacy", &AnimationClip::legacy);
  c.open("wrapMode", &AnimationClip::wrapMode).open("length", &AnimationClip::length);
  c.save("curves", &AnimationClip::curves_).save("events", &AnimationClip::events_);
  c.save("assetTracks", &AnimationClip::assetTracks_);
}

}  // namespace platform
