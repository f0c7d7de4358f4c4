// Values of particle systems: numbers and colours that may change over time and differ from particle to particle.
// `t` goes from 0 to 1; `between`, from 0 to 1 too, is where a particle stands between the smaller and the larger
// value.
#pragma once

#include "platform/base/curve.h"

namespace platform {

template <class T>
class ClassOf;

struct MinMaxCurve {
  enum class Mode : int32_t { Constant = 0, Curve = 1, TwoCurves = 2, TwoConstants = 3 };
  Mode mode = Mode::Constant;
  float constantMin = 0, constantMax = 0;  // a single constant is the larger one
  float multiplier = 1;                    // of the curves
  Curve curveMin, curveMax;                // a single curve is the larger one

  MinMaxCurve(float constant = 0) : constantMin(constant), constantMax(constant) {}
  MinMaxCurve(float min, float max) : mode(Mode::TwoConstants), constantMin(min), constantMax(max) {}
  MinMaxCurve(float multiplier, Curve curve) : mode(Mode::Curve), multiplier(multiplier), curveMax(std::move(curve)) {}
  MinMaxCurve(float multiplier, Curve min, Curve max)
      : mode(Mode::TwoCurves), multiplier(multiplier), curveMin(std::move(min)), curveMax(std::move(max)) {}

  float evaluate(float t, float between = 1) const {
    return mode == Mode::Constant ? constantMax : evaluateOther(t, between);
  }

  // How large the values are as a whole: the larger constant, or what multiplies the curves. Setting it keeps their
  // proportions.
  float scale() const;
  void setScale(float scale);

  bool operator==(const MinMaxCurve&) const = default;
  static void describe(ClassOf<MinMaxCurve>& c);

 private:
  float evaluateOther(float t, float between) const;
};

struct MinMaxGradient {
  enum class Mode : int32_t { Color = 0, Gradient = 1, TwoColors = 2, TwoGradients = 3, RandomColor = 4 };
  Mode mode = Mode::Color;
  Color colorMin = Color::white(), colorMax = Color::white();  // a single colour is the second one
  Gradient gradientMin, gradientMax;                           // a single gradient is the second one

  MinMaxGradient(const Color& color = Color::white()) : colorMin(color), colorMax(color) {}
  MinMaxGradient(const Color& min, const Color& max) : mode(Mode::TwoColors), colorMin(min), colorMax(max) {}
  MinMaxGradient(Gradient gradient, Mode mode = Mode::Gradient) : mode(mode), gradientMax(std::move(gradient)) {}
  MinMaxGradient(Gradient min, Gradient max)
      : mode(Mode::TwoGradients), gradientMin(std::move(min)), gradientMax(std::move(max)) {}

  // RandomColor takes the gradient's colour at `between`, whatever the time.
  Color evaluate(float t, float between = 1) const;

  bool operator==(const MinMaxGradient&) const = default;
  static void describe(ClassOf<MinMaxGradient>& c);
};

}  // namespace platform
