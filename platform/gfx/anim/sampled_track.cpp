/*
 * Merges the key times of up to four curves into one row of sections, each with a cubic per curve,
 * so that one search serves all four. The constructor does the costly part; between() finds the
 * section and evaluates it. Curves that never move leave just first_, and looping ones are kept as
 * pointers and asked directly.
 */
#include "platform/gfx/anim/sampled_track.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

namespace platform {

namespace {

const Curve kNone;

// The curve from one time to another, between which it has no key, as factors of 1, t, t² and t³.
std::array<double, 4> cubicOf(const Curve& curve, float from, float until) {
  const std::vector<CurveKey>& keys = curve.keys();
  if (keys.empty()) return {};
  // The first key after `from`: a key exactly at `from` counts as passed, and of several at one
  // time the last one holds. The keys must be sorted by time.
  const auto next = std::ranges::upper_bound(keys, from, {}, &CurveKey::time);
  if (next == keys.begin()) return {keys.front().value};
  const CurveKey& last = next[-1];
  // After the last key the value holds; an infinite tangent makes a step that holds until the next
  // key.
  if (next == keys.end() || std::fabs(last.outTangent) >= FLT_MAX || std::fabs(next->inTangent) >= FLT_MAX)
    return {last.value};
  // Over the whole way between the two keys ...
  const double length = double(next->time) - last.time, rise = double(next->value) - last.value;
  // Tangents per second become slopes over the whole way. c and d then follow from the end: at t =
  // 1, b + c + d is rise and b + 2c + 3d is in.
  const double b = last.outTangent * length, in = next->inTangent * length;
  const double c = 3 * rise - 2 * b - in, d = b + in - 2 * rise;
  // ... and over this share of it.
  const double at = (double(from) - last.time) / length, share = (double(until) - from) / length;
  // The same cubic with at + share * t put in for t. For keys at 0 and 4 and a section from 1 to
  // 2, both at and share are 0.25.
  return {last.value + at * (b + at * (c + at * d)), (b + at * (2 * c + 3 * d * at)) * share,
          (c + 3 * d * at) * share * share, d * share * share * share};
}

}  // namespace

SampledTrack::SampledTrack(const std::array<const Curve*, 4>& parts) {
  std::array<const Curve*, 4> curves;
  std::vector<float> times;
  bool moves = false, repeats = false;
  for (size_t p = 0; p < 4; ++p) {
    const Curve& curve = *(curves[p] = parts[p] ? parts[p] : &kNone);
    if (!curve.keys().empty()) first_[p] = curve.keys().front().value;
    repeats |= curve.before == CurveWrap::Loop || curve.after == CurveWrap::Loop;
    for (const CurveKey& key : curve.keys()) {
      moves |= key.value != first_[p] || key.inTangent != 0 || key.outTangent != 0;
      if (std::isfinite(key.time)) times.push_back(key.time);
    }
  }
  if (!moves || times.empty()) return;
  if (repeats) {
    repeating_ = curves;
    return;
  }

  std::ranges::sort(times);
  times.erase(std::unique(times.begin(), times.end()), times.end());
  sections_.resize(times.size());
  for (size_t i = 0; i < times.size(); ++i) {
    Section& s = sections_[i];
    s.from = times[i];
    s.until = i + 1 < times.size() ? times[i + 1] : INFINITY;
    // The endless last section gets 0. The limit keeps a tiny section from giving infinity, which
    // times a distance of 0 would be NaN.
    s.perSecond = std::min(1 / (s.until - s.from), FLT_MAX);
    for (size_t p = 0; p < 4; ++p) {
      const auto [a, b, c, d] = cubicOf(*curves[p], s.from, s.until);
      s.a[p] = float(a), s.b[p] = float(b), s.c[p] = float(c), s.d[p] = float(d);
    }
  }
  start_ = times.front();
  if (times.size() > 1) sectionsPerSecond_ = float(times.size() - 1) / (times.back() - start_);
}

Four SampledTrack::between(float time) const {
  if (const auto& c = repeating_; c[0]) [[unlikely]]
    return Four{c[0]->evaluate(time), c[1]->evaluate(time), c[2]->evaluate(time), c[3]->evaluate(time)};
  // Written this way round, NaN ends here too. Beyond it time lies after the first section's
  // start, so neither the steps nor the search can leave the front.
  if (!(time > start_)) return first_;

  // Keys are mostly spread evenly, so the guess is right or near.
  const float guess = (time - start_) * sectionsPerSecond_;
  // Five key times over 2 seconds make 2 sections per second, so 1.2 seconds after the start gives
  // 2.4 and section 2.
  const Section *s = &sections_[guess < float(sections_.size()) ? size_t(guess) : sections_.size() - 1],
                *const end = &sections_.back();
  for (int steps = 0; time < s->from || (time >= s->until && s != end); ++steps) {
    if (steps < 4)
      s += time < s->from ? -1 : 1;
    else
      s = &std::ranges::upper_bound(sections_, time, {}, &Section::from)[-1];
  }
  if (s == end) return s->a;
  const float t = (time - s->from) * s->perSecond;
  return s->a + (s->b + (s->c + s->d * t) * t) * t;
}

}  // namespace platform
