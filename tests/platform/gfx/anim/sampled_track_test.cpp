/*
 * Compares a track that packs up to four curves with the curves themselves, evaluated one by one
 * at the same times.
 */
#include "platform/gfx/anim/sampled_track.h"

#include <gtest/gtest.h>

#include <cmath>

namespace platform {

TEST(SampledTrack, ReadsAsItsCurvesDo) {
  // Steps has infinite slopes and two keys at 0.5, so its value jumps there.
  const Curve bent({{0.1f, 1, 0, 4}, {0.35f, -2, -1, 3}, {1.5f, 0.5f, 2, 0}}),
      line = Curve::line(0, 3, 1, -3), steps({{0, 1, 0, INFINITY}, {0.5f, 2, INFINITY, 0}, {0.5f, 7, 0, 0}, {0.9f, 4}}),
      still = Curve::constant(5);
  Curve looping = line;
  looping.after = CurveWrap::Loop;
  std::vector<CurveKey> keys;
  // The gaps between keys grow from about 4e-8 to 0.45, which an even spacing of samples would
  // miss.
  for (int i = 0; i < 40; ++i) keys.push_back({std::pow(float(i) / 30, 5.0f), float(i % 3)});
  const Curve uneven(keys);

  // A null part, also one left out at the end, must read as 0.
  const std::array<const Curve*, 4> tracks[] = {
      {&bent, &line, &steps, &still}, {&still, nullptr, &still}, {nullptr, &looping, &bent}, {&uneven}};
  for (const auto& parts : tracks) {
    const SampledTrack track(parts);
    // NAN has to give a number on both sides, since a NAN result fails the comparison.
    std::vector<float> times{NAN, 0.1f, 0.35f, 0.5f, 1e30f};
    for (int i = -20; i < 300; ++i) times.push_back(float(i) / 128);
    for (const float time : times)
      for (size_t p = 0; p < 4; ++p)
        ASSERT_NEAR(track.at(time)[p], parts[p] ? parts[p]->evaluate(time) : 0, 1e-4f) << time << ", part " << p;
  }
}

}  // namespace platform
