// Curves and colour gradients over time, as animations, effects and particles store them.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/math.h"

namespace platform {

struct CurveKey {
  float time = 0, value = 0;
  float inTangent = 0, outTangent = 0;  // slopes; infinite on either side of a section: it holds its first value
  float inWeight = 0, outWeight = 0;    // kept with the key
  int32_t weightedMode = 0;             // kept with the key
  bool operator==(const CurveKey&) const = default;
};

// What a curve does before its first and after its last key. Other stored numbers hold the end value, too.
enum class CurveWrap : int32_t { Hold = 0, Loop = 2 };

class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys);  // in any order
  // A straight line between two points.
  static Curve line(float fromTime, float fromValue, float toTime, float toValue);
  static Curve constant(float value);

  CurveWrap before = CurveWrap::Hold, after = CurveWrap::Hold;

  // The value at this time; 0 without keys.
  float evaluate(float time) const;

  // Ordered by time.
  const std::vector<CurveKey>& keys() const { return keys_; }
  void setKeys(std::vector<CurveKey> keys);
  bool empty() const { return keys_.empty(); }
  float startTime() const { return keys_.empty() ? 0 : keys_.front().time; }
  float endTime() const { return keys_.empty() ? 0 : keys_.back().time; }

  // Returns the key's index; -1 when there is already one at this time.
  int add(const CurveKey& key);
  void remove(int index);
  // Replaces the key and puts it where its time belongs; returns its new index.
  int move(int index, const CurveKey& key);

  bool operator==(const Curve&) const = default;

 private:
  std::vector<CurveKey> keys_;
};

// The value between two neighbouring keys, t from 0 to 1.
float evaluateBetween(const CurveKey& a, const CurveKey& b, float t);

struct ColorKey {
  float time = 0;
  Color color;  // its alpha is not used
  bool operator==(const ColorKey&) const = default;
};

struct AlphaKey {
  float time = 0, alpha = 0;
  bool operator==(const AlphaKey&) const = default;
};

class Gradient {
 public:
  // Fixed: a key's colour counts from the key before it up to its own time.
  enum class Mode : int32_t { Blend = 0, Fixed = 1 };

  Gradient() = default;                                                                           // white, opaque
  Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas, Mode mode = Mode::Blend);  // in any order

  Mode mode = Mode::Blend;

  Color evaluate(float time) const;

  const std::vector<ColorKey>& colors() const { return colors_; }
  const std::vector<AlphaKey>& alphas() const { return alphas_; }
  void setKeys(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas);

  bool operator==(const Gradient&) const = default;

 private:
  std::vector<ColorKey> colors_;
  std::vector<AlphaKey> alphas_;
};

}  // namespace platform
