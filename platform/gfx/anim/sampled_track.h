// SampledTrack: the up to four curves of one property, made ready to be read together. Between any two keys of any of
// them all are one cubic, four floats wide, so a reading is one search and three multiplications.
#pragma once

#include <array>
#include <vector>

#include "platform/base/curve.h"
#include "platform/base/four.h"

namespace platform {

class SampledTrack {
 public:
  SampledTrack() = default;
  // A part without a curve reads 0. The curves must outlive this.
  explicit SampledTrack(const std::array<const Curve*, 4>& parts);

  Four at(float time) const { return sections_.empty() && !repeating_[0] ? first_ : between(time); }

 private:
  struct Section {
    Four a, b, c, d;  // a + b t + c t² + d t³, with t from 0 to 1
    float from, until, perSecond;
  };
  Four between(float time) const;

  Four first_{};                   // before the first key; always, when nothing moves
  std::vector<Section> sections_;  // the last one holds the end
  float start_ = 0, sectionsPerSecond_ = 0;
  std::array<const Curve*, 4> repeating_{};  // when a curve loops by itself, each is asked
};

}  // namespace platform
