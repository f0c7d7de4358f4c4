// How an authored curve is fitted to values that are known only while the game runs: a bar that grows to the player's
// level, a coin that flies as far as it must.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/curve.h"
#include "platform/object/object.h"

namespace client {

// The whole curve is stretched to run from `valFrom` over the distance to `valTo`, in its own direction.
struct MyUIAnimationItemScaleData {
  float valFrom = 0, valTo = 0;
  bool isFixTime = false;   // it takes as long as before, and goes faster; otherwise it takes longer
  bool isFixSpeed = false;  // both together: no curve at all
  // Factors for a curve that ends where it began, or for no distance; 0: as it is.
  float timeScale = 0, speedScale = 0;
  static void describe(ClassOf<MyUIAnimationItemScaleData>& c);
};

// The way to one key becomes longer or shorter; later keys move along.
struct MyUIAnimationSectionStruct {
  int32_t extendKey = 0;
  // In the same time, by `speedScale`; or at the same speed, by `timeScale`. Where the factor is 0, to `valTo`.
  bool isFixTime = false, isFixSpeed = false;
  float valTo = 0, timeScale = 0, speedScale = 0;
  static void describe(ClassOf<MyUIAnimationSectionStruct>& c);
};

struct MyAnimationItemPartExtendData {
  bool isStandard = false;  // its curve gives the others of its state their times
  std::vector<MyUIAnimationSectionStruct> sections;
  static void describe(ClassOf<MyAnimationItemPartExtendData>& c);
};

Curve stretchCurve(const Curve& authored, const MyUIAnimationItemScaleData& data);
Curve extendStandardCurve(const Curve& authored, const MyAnimationItemPartExtendData& data);
// Its keys take the times of the standard curve's; all its sections go by `speedScale`.
Curve extendCurveAlong(const Curve& standard, const Curve& authored, const MyAnimationItemPartExtendData& data);

}  // namespace client
