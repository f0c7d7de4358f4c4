// BarGrowth: shows a share on a sprite, at once or over time: by its fill amount when it is a filled sprite, else by
// its width.
//
//   BarGrowth::show(bar, 0.3, fullWidth);
//   growth.growWidth(bar, 120, 0.8f, bind<&Gauge::grown>(this));
#pragma once

#include "core/frame/EveryFrame.h"
#include "platform/object/object.h"

namespace client {

class UISprite;
class UITweener;

class BarGrowth {
 public:
  using Done = Delegate<void()>;

  BarGrowth() = default;
  BarGrowth(const BarGrowth&) = delete;

  static bool isFilled(const UISprite& bar);
  // Value over maximum; of no maximum, anything is all.
  static double shareOf(double val, double maxVal) { return maxVal > 0 ? val / maxVal : val > 0; }
  // 1 of 3 with two digits is "33%".
  static std::string percentText(double val, double maxVal, int32_t decimalDigits);
  // An empty bar is hidden.
  static void show(UISprite& bar, double share, int32_t fullWidth);
  // The width as it was at the first call, which `known` keeps.
  static int32_t fullWidthOf(UISprite* bar, int32_t& known);

  // Each ends the growth that is under way; without time it is done within the call.
  void growWidth(UISprite& bar, int32_t width, float seconds, Done done);
  // Gains `amount` in that time, up to the target. It never shrinks gradually.
  void growFill(UISprite& bar, float target, float amount, float seconds, Done done = {});
  // Where it is; nobody is told.
  void stop();
  bool isUnderWay() const;

 private:
  void stepFill();

  Ref<UITweener> m_tween;
  Ref<UISprite> m_filling;
  float m_target = 0, m_perSecond = 0;
  double m_lastStep = 0;
  EveryFrame m_steps;
  Done m_done;
};

}  // namespace client
