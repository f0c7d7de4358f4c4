/*
 * Puts a share on a bar at once, or lets the bar grow to it along one of two paths: a TweenWidth
 * for the width, or a step of its own each frame for the fill amount. Both paths begin with
 * stop(), so one BarGrowth drives one bar at a time, and both report their end through a Done.
 */
#include "ui/controls/BarGrowth.h"

#include <cmath>

#include "platform/base/rounding.h"
#include "ui/sprites/UISprite.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

bool BarGrowth::isFilled(const UISprite& bar) { return bar.SpriteType() == eUISpriteType::eFilled; }

std::string BarGrowth::percentText(double val, double maxVal, int32_t decimalDigits) {
  return std::to_string(roundHalfEven(float(shareOf(val, maxVal) * std::pow(10.0, decimalDigits)))) + "%";
}

void BarGrowth::show(UISprite& bar, double share, int32_t fullWidth) {
  if (auto* growth = bar.object().get<TweenWidth>()) growth->setEnabled(false);  // a copied bar has one of its own
  share = share > 0 ? std::min(share, 1.0) : 0;
  // Widths are cut to whole units: a share of 0.25 of 150 gives 37.
  if (isFilled(bar))
    bar.setFillAmount(float(share));
  else
    bar.setWidth(platform::truncate(share * fullWidth));
  bar.object().setActive(share > 0);
}

int32_t BarGrowth::fullWidthOf(UISprite* bar, int32_t& known) {
  // 0 stands for not measured yet, so a bar whose width was 0 is measured again at the next call.
  if (known == 0 && bar) {
    bar->onUpdate();  // as a view opens, it still has the width that was written
    known = bar->width();
  }
  return known;
}

void BarGrowth::growWidth(UISprite& bar, int32_t width, float seconds, Done done) {
  stop();
  m_tween = &TweenWidth::Begin(bar, std::max(seconds, 0.f), width);
  if (seconds > 0)
    EventDelegate::AddCallShot(m_tween->onFinished, [done](int32_t) { done(); }, 1, true);
  else
    done();
}

void BarGrowth::growFill(UISprite& bar, float target, float amount, float seconds, Done done) {
  stop();
  if (!(seconds > 0)) {
    bar.setFillAmount(target);
    return done();
  }
  m_filling = &bar;
  m_target = std::min(target, 1.f);
  m_perSecond = amount / seconds;
  m_done = std::move(done);
  m_lastStep = unscaledTime();
  m_steps.start([this] { stepFill(); });
}

void BarGrowth::stepFill() {
  if (!m_filling) return m_steps.stop();
  const double now = unscaledTime(), passed = now - std::exchange(m_lastStep, now);
  const float fill = m_filling->fillAmount() + m_perSecond * float(passed);
  if (fill < m_target) return m_filling->setFillAmount(fill);
  // A bar that already stands above the target drops to it in its first step.
  m_filling->setFillAmount(m_target);
  m_steps.stop();
  // m_done is emptied before it runs, so a callback that starts another fill doesn't have its new
  // Done wiped.
  std::exchange(m_done, nullptr)();
}

void BarGrowth::stop() {
  m_steps.stop();
  if (m_tween) m_tween->setEnabled(false);
}

bool BarGrowth::isUnderWay() const { return m_steps.runs() || (m_tween && m_tween->enabled()); }

}  // namespace client
