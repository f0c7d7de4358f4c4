/*
 * Draws a value and an addition to it as two bars laid end to end, on a scale whose stages may
 * each have their own density. Values are turned into shares of the length by fractionOf, then
 * shown at once or grown, the first bar before the second. A growth works towards nextVal and
 * nextSecondVal; the current values and the label change only in commit, at its end. SetStageNum
 * must come before the values, since without stages every share is 0.
 */
#include "ui/controls/MyUIIrregularSlider.h"

#include "core/Classes.h"
#include "core/GF.h"
#include "platform/base/number.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

void MyUIIrregularSlider::describe(ClassOf<MyUIIrregularSlider>& c) {
  using S = MyUIIrregularSlider;
  c.name("PlumeExtend.List.MyUIIrregularSlider").base<StreamDataBehaviour>();
  c.open("firstBG", &S::firstBG).open("secondBG", &S::secondBG).open("isNeedSecondBg", &S::isNeedSecondBg);
  c.open("m_lblText", &S::m_lblText).open("progressType", &S::progressType).open("decimalDigits", &S::decimalDigits);
  c.open("m_GrowTime", &S::m_GrowTime).open("isAutoClear", &S::isAutoClear);
  c.save("cursor", &S::cursor).save("cursor_offset", &S::cursor_offset);
  // These give the same fields a second name.
  openMember<&S::progressType>(c, "ProgressType");
  openMember<&S::decimalDigits>(c, "DecimalDigits");
  openMember<&S::m_MaxVal>(c, "MaxVal");
  FOR_SCRIPTS(m_MaxVal, m_CurVal, m_CurSecondVal, SetStageNum, F_SetValueEx, F_SetValue, V_ImgBaseWidth,
              V_SecondImgBaseWidth);
  copiesKnow(c, &S::m_ImgBaseWidth, &S::m_SecondImgBaseWidth);
}

int32_t MyUIIrregularSlider::V_ImgBaseWidth() { return BarGrowth::fullWidthOf(firstBG.get(), m_ImgBaseWidth); }

int32_t MyUIIrregularSlider::V_SecondImgBaseWidth() {
  return BarGrowth::fullWidthOf(secondBG.get(), m_SecondImgBaseWidth);
}

// --- Stages

void MyUIIrregularSlider::SetStageNum(std::vector<double> stageList, std::vector<double> stageRateList, double maxVal) {
  m_MaxVal = maxVal;
  stageNumList = std::move(stageList);
  // Makes the maximum the end of the last stage: {100} with 1000 becomes {100, 1000}. The bars are
  // not redrawn here, so new stages show with the next value.
  if (stageNumList.empty() || stageNumList.back() != maxVal) stageNumList.push_back(maxVal);
  curStageRateList = std::move(stageRateList);
  if (curStageRateList.empty()) curStageRateList = {1};
}

// Adds the full share of each stage passed and a part of the one reached. With stages {100, 1000}
// and shares {0.5, 0.5}, 50 gives 0.25 and 550 gives 0.5 + 0.5 * 450 / 900 = 0.75. Stages without
// a share, or shares without a stage, are ignored, and the sum is capped at 1.
float MyUIIrregularSlider::fractionOf(double value) const {
  double fraction = 0, from = 0;
  for (size_t i = 0; i < std::min(stageNumList.size(), curStageRateList.size()) && value > from; ++i) {
    // The division runs only for a value between the two ends, so it can't be by zero.
    const double to = stageNumList[i];
    fraction += curStageRateList[i] * (value < to ? (value - from) / (to - from) : 1);
    from = to;
  }
  return float(std::min(fraction, 1.0));
}

// --- At once

void MyUIIrregularSlider::F_SetValueEx(double val, double secondVal) {
  if (!firstBG) return;
  // A growth left running would go on changing the bar and end by committing its own values.
  m_growth.stop();
  const float first = fractionOf(val);
  BarGrowth::show(*firstBG, first, V_ImgBaseWidth());
  if (secondBG) {
    placeSecond(first);
    // The second length is a difference of two shares, because the addition may cross into a stage
    // of another density: 50 and 500 give 0.75 - 0.25 = 0.5.
    BarGrowth::show(*secondBG, isNeedSecondBg ? fractionOf(val + secondVal) - first : 0, V_SecondImgBaseWidth());
  }
  commit(val, secondVal);
}

// A pixel early, so that no seam shows.
void MyUIIrregularSlider::placeSecond(float firstFraction) {
  Vec3 place = secondBG->transform().localPosition();
  // Counts from the first bar's local x, so both bars need the same parent. At x 10, with a full
  // width of 400 and a share of 0.25, the end is 110 and the second bar goes to 109.
  const float end = firstBG->transform().localPosition().x + firstFraction * float(V_ImgBaseWidth());
  place.x = float(platform::truncate(end) - 1);
  secondBG->transform().setLocalPosition(place);
}

void MyUIIrregularSlider::commit(double val, double secondVal) {
  m_CurVal = val;
  m_CurSecondVal = secondVal;
  if (m_lblText && progressType == eUISlideShowType::Data)
    m_lblText->setText(toText(val + secondVal) + "/" + toText(m_MaxVal));
  if (m_lblText && progressType == eUISlideShowType::Percentage)
    m_lblText->setText(BarGrowth::percentText(val + secondVal, m_MaxVal, decimalDigits));
}

// --- With growth

void MyUIIrregularSlider::F_SetValue(double val, double secondVal) {
  using S = MyUIIrregularSlider;
  if (!firstBG) return;
  const int32_t now = GF::MTimer();
  // A call within m_GrowTime of the last one first puts the first bar back to the last committed
  // value, from which it then grows. This also commits the new second value, so growSecond finds
  // it unchanged and shows that bar at once.
  if (m_GrowTime * 1000 > float(now - std::exchange(tweenBeginTime, now))) F_SetValueEx(m_CurVal, secondVal);
  nextVal = val;
  nextSecondVal = secondVal;
  const float fraction = fractionOf(val);
  // Without a maximum only the first bar is drawn; the current values and the label stay.
  if (m_MaxVal == 0) return BarGrowth::show(*firstBG, fraction, V_ImgBaseWidth());
  m_growth.stop();  // the two bars together grow for longer than m_GrowTime
  // The second value may still differ, so both bars are set, without growth.
  if (val == m_CurVal) return F_SetValueEx(val, secondVal);

  firstBG->object().setActive(true);
  if (!BarGrowth::isFilled(*firstBG))
    return m_growth.growWidth(*firstBG, platform::truncate(fraction * float(V_ImgBaseWidth())), m_GrowTime,
                              bind<&S::AnimEnd>(this));
  firstBG->setFillAmount(0);
  if (secondBG) secondBG->setFillAmount(0);
  m_growth.growFill(*firstBG, fraction, fraction, m_GrowTime / 2, bind<&S::AnimEnd>(this));
}

void MyUIIrregularSlider::AnimEnd() {
  if (fractionOf(nextVal) <= 0) BarGrowth::show(*firstBG, 0, 0);  // no widget is narrower than 2
  // From here the second bar's path does the commit; the first bar is emptied by isAutoClear only
  // when no second one is needed.
  if (isNeedSecondBg) return growSecond();
  if (isAutoClear && !BarGrowth::isFilled(*firstBG) && firstBG->width() == m_ImgBaseWidth)
    BarGrowth::show(*firstBG, 0, 0);
  commit(nextVal, nextSecondVal);
}

void MyUIIrregularSlider::growSecond() {
  const float first = fractionOf(nextVal), both = fractionOf(nextVal + nextSecondVal);
  if (!secondBG || nextSecondVal == m_CurSecondVal || both <= first) return F_SetValueEx(nextVal, nextSecondVal);
  placeSecond(first);
  // Called for what it notes, not for its result: secondEnded compares with the full width, which
  // must be known before the growth changes the bar.
  V_SecondImgBaseWidth();
  secondBG->object().setActive(true);
  const BarGrowth::Done ended = bind<&MyUIIrregularSlider::secondEnded>(this);
  if (BarGrowth::isFilled(*secondBG))
    m_growth.growFill(*secondBG, both - first, both - first, m_GrowTime / 2, ended);
  else
    m_growth.growWidth(*secondBG, platform::truncate(both * float(V_ImgBaseWidth())) - firstBG->width(), m_GrowTime,
                       ended);
}

void MyUIIrregularSlider::secondEnded() {
  if (isAutoClear && !BarGrowth::isFilled(*secondBG) && secondBG->width() == m_SecondImgBaseWidth)
    BarGrowth::show(*secondBG, 0, 0);
  commit(nextVal, nextSecondVal);
}

}  // namespace client
