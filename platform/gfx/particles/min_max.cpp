/*
 * Turns a mode and its constants, curves or gradients into one number or colour. The mode picks
 * the formula, which may use `t` as the place along a curve and `between` to blend the smaller
 * value with the larger; setScale() resizes the part that the mode uses.
 */
#include "platform/gfx/particles/min_max.h"

#include "platform/base/geometry.h"
#include "platform/registry/registry.h"

namespace platform {

float MinMaxCurve::evaluateOther(float t, float between) const {
  switch (mode) {
    case Mode::Curve:
      return multiplier * curveMax.evaluate(t);
    case Mode::TwoCurves:
      // With multiplier 4 and curves at 0.5 and 1, a `between` of 0.5 gives 4 * 0.75 = 3.
      return multiplier * lerp(curveMin.evaluate(t), curveMax.evaluate(t), between);
    case Mode::TwoConstants:
      return lerp(constantMin, constantMax, between);
    // evaluate() answers Constant itself, so only numbers outside the enumeration end here.
    default:
      return constantMax;
  }
}

static bool hasCurves(const MinMaxCurve& c) {
  return c.mode == MinMaxCurve::Mode::Curve || c.mode == MinMaxCurve::Mode::TwoCurves;
}

float MinMaxCurve::scale() const { return hasCurves(*this) ? multiplier : constantMax; }

void MinMaxCurve::setScale(float scale) {
  if (hasCurves(*this)) {
    multiplier = scale;
  } else {
    // constantMin has to change before constantMax is overwritten: 2 and 4 set to 6 become 3 and
    // 6. A larger constant of 0 gives no ratio, so two constants then keep their smaller one.
    if (constantMax != 0)
      constantMin *= scale / constantMax;
    else if (mode == Mode::Constant)
      constantMin = scale;
    constantMax = scale;
  }
}

void MinMaxCurve::describe(ClassOf<MinMaxCurve>& c) {
  c.name("MinMaxCurve");
  c.open("mode", &MinMaxCurve::mode).open("multiplier", &MinMaxCurve::multiplier);
  c.open("constantMin", &MinMaxCurve::constantMin).open("constantMax", &MinMaxCurve::constantMax);
  c.open("curveMin", &MinMaxCurve::curveMin).open("curveMax", &MinMaxCurve::curveMax);
}

Color MinMaxGradient::evaluate(float t, float between) const {
  switch (mode) {
    case Mode::Gradient:
      return gradientMax.evaluate(t);
    case Mode::TwoColors:
      return lerp(colorMin, colorMax, between);
    case Mode::TwoGradients:
      return lerp(gradientMin.evaluate(t), gradientMax.evaluate(t), between);
    case Mode::RandomColor:
      return gradientMax.evaluate(between);
    default:
      return colorMax;
  }
}

void MinMaxGradient::describe(ClassOf<MinMaxGradient>& c) {
  c.name("MinMaxGradient").open("mode", &MinMaxGradient::mode);
  c.open("colorMin", &MinMaxGradient::colorMin).open("colorMax", &MinMaxGradient::colorMax);
  c.open("gradientMin", &MinMaxGradient::gradientMin).open("gradientMax", &MinMaxGradient::gradientMax);
}

}  // namespace platform
