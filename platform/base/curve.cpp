/*
 * Evaluates curves and colour gradients from keys that are kept sorted by time. The lookups search
 * by time and rely on that order, so everything that changes the keys restores it. A curve joins
 * neighbouring keys by cubic pieces with the keys' slopes; a gradient mixes them linearly or takes
 * one of them whole.
 */
#include "platform/base/curve.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "platform/base/error.h"
#include "platform/base/geometry.h"

namespace platform {

float evaluateBetween(const CurveKey& a, const CurveKey& b, float t) {
  if (std::fabs(a.outTangent) >= FLT_MAX || std::fabs(b.inTangent) >= FLT_MAX) return a.value;
  const float d = b.time - a.time, t2 = t * t, t3 = t2 * t;
  // Cubic Hermite form. Tangents are slopes per unit of time, so `d` scales them to the section:
  // from (0, 0) to (2, 4) with slope 2, t = 0.5 gives 0.5 - 0.5 + 2 = 2.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * d * a.outTangent + (t3 - t2) * d * b.inTangent +
         (3 * t2 - 2 * t3) * b.value;
}

static bool earlier(const CurveKey& a, const CurveKey& b) { return a.time < b.time; }

Curve::Curve(std::vector<CurveKey> keys) { setKeys(std::move(keys)); }

Curve Curve::line(float fromTime, float fromValue, float toTime, float toValue) {
  const float slope = toTime != fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
  return Curve({{fromTime, fromValue, 0, slope}, {toTime, toValue, slope, 0}});
}

Curve Curve::constant(float value) { return Curve({{0, value}}); }

float Curve::evaluate(float time) const {
  if (keys_.empty()) return 0;
  const float start = startTime(), length = endTime() - start;
  const CurveWrap wrap = time < start ? before : after;
  // A length of 0, as with a single key, would make fmod() return not-a-number. With keys from 1
  // to 3, time 4 becomes 1 + 1 = 2, and time 0 gives -1, then -1 + 1 + 2 = 2.
  if ((time < start || time > endTime()) && wrap == CurveWrap::Loop && length > 0) {
    time = std::fmod(time - start, length);
    time += time < 0 ? start + length : start;
  }
  // Not-a-number counts as the start.
  if (!(time > start)) return keys_.front().value;
  // The first key later than `time`. As `time` is past the start, there is a key before it, and
  // the two times differ, so the division below is never by zero.
  const auto next =
      std::upper_bound(keys_.begin(), keys_.end(), time, [](float t, const CurveKey& k) { return t < k.time; });
  if (next == keys_.end()) return keys_.back().value;
  const CurveKey& previous = next[-1];
  return evaluateBetween(previous, *next, (time - previous.time) / (next->time - previous.time));
}

void Curve::setKeys(std::vector<CurveKey> keys) {
  keys_ = std::move(keys);
  // Keys of equal time stay, in the order given; only add() refuses them.
  std::stable_sort(keys_.begin(), keys_.end(), earlier);
}

int Curve::add(const CurveKey& key) {
  const auto at = std::lower_bound(keys_.begin(), keys_.end(), key, earlier);
  if (at != keys_.end() && at->time == key.time) return -1;
  return int(keys_.insert(at, key) - keys_.begin());
}

static void check(int index, const std::vector<CurveKey>& keys) {
  if (index < 0 || size_t(index) >= keys.size()) throw OutOfRange("the curve has no such key");
}

void Curve::remove(int index) {
  check(index, keys_);
  keys_.erase(keys_.begin() + index);
}

int Curve::move(int index, const CurveKey& key) {
  check(index, keys_);
  keys_.erase(keys_.begin() + index);
  // The index counts without the old key: of keys at 0, 1 and 2, moving the first to 1.5 returns
  // 1. A key already at that time stays, and the moved one goes behind it.
  return int(keys_.insert(std::upper_bound(keys_.begin(), keys_.end(), key, earlier), key) - keys_.begin());
}

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas, Mode mode) : mode(mode) {
  setKeys(std::move(colors), std::move(alphas));
}

void Gradient::setKeys(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas) {
  const auto byTime = [](const auto& a, const auto& b) { return a.time < b.time; };
  colors_ = std::move(colors);
  alphas_ = std::move(alphas);
  std::stable_sort(colors_.begin(), colors_.end(), byTime);
  std::stable_sort(alphas_.begin(), alphas_.end(), byTime);
}

// `part` of the keys around this time, mixed.
template <class K, class T>
static T valueAt(const std::vector<K>& keys, T K::*part, float time, Gradient::Mode mode) {
  // The keys must not be empty. The first key at or after `time` is taken: in Fixed mode with keys
  // at 0.5 and 1, time 0.6 gives the one at 1.
  const auto next = std::find_if(keys.begin(), keys.end(), [&](const K& k) { return k.time >= time; });
  if (next == keys.end()) return keys.back().*part;
  if (next == keys.begin() || mode == Gradient::Mode::Fixed) return *next.*part;
  const K& previous = next[-1];
  return lerp(previous.*part, *next.*part, (time - previous.time) / (next->time - previous.time));
}

Color Gradient::evaluate(float time) const {
  // Colours and alphas are looked up apart, so their keys need not share times; the alpha found
  // next replaces the colour's own.
  Color color = colors_.empty() ? Color::white() : valueAt(colors_, &ColorKey::color, time, mode);
  color.a = alphas_.empty() ? 1 : valueAt(alphas_, &AlphaKey::alpha, time, mode);
  return color;
}

}  // namespace platform
