/*
 * Checks how a value bar grows, once for a bar whose width changes and once for one whose fill
 * amount changes. A test sets values on a slider, lets time run through pass(), and reads the bar
 * through shown(), which turns both kinds into one share from 0 to 1. The slider, its label and
 * the two bars belong to the fixture, so the values set earlier in a test decide whether the next
 * one grows, jumps or empties first.
 */
#include "core/frame/IntervalTimer.h"
#include "platform/registry/registry.h"
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/MyUIIrregularSlider.h"
#include "ui/tweens/TimelineClips.h"

using namespace client;

namespace {

// With a bar that is sized, and with one that is filled.
struct Growth : testing::TestWithParam<bool>, ControlStage {
  // GetParam() already works in these initialisers, because googletest sets the parameter before
  // it builds the fixture.
  UISprite &bar = addBar(), &second = addBar();
  UILabel& numbers = label(root);

  UISprite& addBar() {
    // With 1000 units a share of 0.3 is a width of 300, and an effect at the bar's end has the
    // same x.
    UISprite& added = sprite(root, {1000, 10});
    added.setRawPivot(ePivot::eLeft);
    if (GetParam()) added.setSpriteType(eUISpriteType::eFilled);
    return added;
  }
  MyUISlider& addSlider(eUISlideGrowDir dir) {
    auto& slider = root.add<MyUISlider>();
    slider.m_FG = &bar, slider.m_lblText = &numbers, slider.m_Dir = dir;
    // A growth takes one second, so passes of 1.2 seconds outlast it and shorter ones stop within
    // it.
    slider.m_GrowTime = 1;
    return slider;
  }
  static float shown(const UISprite& of) {
    // A bar that is switched off counts as empty, whatever width it still has.
    return !of.object().active() ? 0 : GetParam() ? of.fillAmount() : float(of.width()) / 1000;
  }
  void pass(float seconds) {
    // The step count is rounded up, so at least the given time goes by.
    for (float t = 0; t < seconds; t += kStep) {
      frames();
      IntervalTimer::Inst()->SingletonUpdate(float(gameTime()), kStep);
    }
  }
};

// Bool() yields false and then true: index 0 is the sized bar, index 1 the filled one.
INSTANTIATE_TEST_SUITE_P(SizedAndFilled, Growth, testing::Bool());

}  // namespace

TEST_P(Growth, TheFirstValueShowsAtOnceAndTheNextGrowsWithItsEffect) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Both);
  slider.effectTrans = &sprite(root).transform();
  // The effect must go by the width the bar has later: 0.3 of 1000 is 300, where 0.3 of this 500
  // would leave it at 150.
  if (GetParam()) bar.setWidth(500);
  slider.F_SetValue(30, 100);
  if (GetParam()) bar.setWidth(1000);  // its anchors follow in the first frame
  EXPECT_NEAR(shown(bar), 0.3, 0.002);
  pass(0.1f);
  EXPECT_NEAR(slider.effectTrans->localPosition().x, 300, 1);
  slider.F_SetValue(60, 100);
  // The label shows the new value at once, while the bar still stands at 0.3.
  EXPECT_EQ(numbers.text(), "60/100");
  pass(0.25f);
  // A quarter of the way from 0.3 to 0.6 would be 0.375 at an even pace; the range leaves room for
  // easing.
  EXPECT_NEAR(shown(bar), 0.42, 0.07);
  slider.F_SetValue(90, 100);
  EXPECT_NEAR(shown(bar), 0.6, 0.002) << "the growth before jumps to its end";
  pass(1.2f);
  EXPECT_NEAR(shown(bar), 0.9, 0.002);
  EXPECT_NEAR(slider.effectTrans->localPosition().x, 900, 1);
}

TEST_P(Growth, ABarBetweenTwoEdgesIsFullAsItsViewOpens) {
  bar.SetDimensions(500, 10);  // as it was written; the screen is wider
  bar.UpdateAnchorPoint(AnchorType::Advanced);
  // Both edges hang on the second bar, which is 1000 wide, so a width worked out from the old 500
  // would read as 0.5.
  bar.leftAnchor->target = bar.rightAnchor->target = &second.transform();
  addSlider(eUISlideGrowDir::Both).F_SetValue(100, 100);
  frames();
  EXPECT_EQ(shown(bar), 1);
}

TEST_P(Growth, ALevelUpFillsEmptiesAndGrowsAgain) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Forward);
  slider.F_SetValue(80, 100);
  // The value falls while the maximum rises, which counts as a level gained: the bar runs from 0.8
  // to full, starts again from empty and ends at 20/200, or 0.1.
  slider.F_SetValue(20, 200);
  pass(0.4f);
  EXPECT_GT(shown(bar), 0.9);
  pass(0.3f);
  EXPECT_LT(shown(bar), 0.08);
  pass(0.6f);
  EXPECT_NEAR(shown(bar), 0.1, 0.002);
}

TEST_P(Growth, ALossInTheMiddleOfAGrowthStays) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Forward);
  slider.F_SetValue(10, 100);
  slider.F_SetValue(80, 100);
  pass(0.2f);
  // The maximum is the same, so this is a loss. It must end the growth towards 0.8, which would
  // otherwise overwrite 0.5.
  slider.F_SetValue(50, 100);
  pass(1.2f);
  EXPECT_NEAR(shown(bar), 0.5, 0.002);
  slider.F_SetValue(0.05, 100);  // less than a unit
  // 0.05 of 100 is half a unit of width: the sized bar is switched off, the filled one stays on.
  EXPECT_EQ(bar.object().active(), GetParam());
}

TEST_P(Growth, ClearingStopsAFillButAWidthGrowsToItsEnd) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Both);
  slider.F_SetValue(20, 100);
  slider.F_SetValue(60, 100);
  pass(0.25f);
  slider.ClearData();
  pass(1);
  // The fill stays where a quarter of a second had brought it on its way from 0.2 to 0.6.
  EXPECT_NEAR(shown(bar), GetParam() ? 0.35 : 0.6, 0.03);
}

TEST_P(Growth, AValueThatIsSetAtOnceStays) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Both);
  slider.F_SetValue(40, 100);
  slider.F_SetValue(90, 100);
  pass(0.2f);
  // Setting a value at once also has to end the growth towards 0.9.
  slider.F_SetValueEx(10, 100);
  pass(1.2f);
  EXPECT_NEAR(shown(bar), 0.1, 0.002);
  slider.F_SetFullVal();
  EXPECT_NEAR(shown(bar), GetParam() ? 0.1 : 1, 0.002);

  auto& staged = root.add<MyUIIrregularSlider>();
  staged.firstBG = &second, staged.m_lblText = &numbers;
  // Without inner stages the whole bar stands for 100.
  staged.SetStageNum({}, {}, 100);
  staged.F_SetValue(90, 0);
  pass(0.2f);
  staged.F_SetValueEx(10, 0);
  pass(1.2f);
  EXPECT_NEAR(shown(second), 0.1, 0.002);
  EXPECT_EQ(numbers.text(), "10/100");
}

TEST_P(Growth, MoreThanTheMaximumStaysInItsFrameAndALongFrameLeavesTheEffectAtTheEnd) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Forward);
  slider.effectTrans = &sprite(root).transform();
  slider.F_SetValue(80, 100);
  slider.F_SetValue(500, 200);
  // One frame of three seconds is longer than the whole growth. 500/200 would put the effect at
  // 2500, but it stops at the bar's end, 1000.
  setManualStep(3);
  frames(4);
  setManualStep(kStep);
  EXPECT_EQ(shown(bar), 1);
  EXPECT_EQ(slider.effectTrans->localPosition().x, 1000);
}

TEST_P(Growth, NoTimeAndNoMaximumAreSafe) {
  MyUISlider& slider = addSlider(eUISlideGrowDir::Forward);
  slider.m_GrowTime = 0;
  slider.F_SetValue(1, 2);
  slider.F_SetValue(12345, 20000);
  EXPECT_NEAR(shown(bar), 0.617, 0.002);
  // 万 is ten thousand: 12345 becomes 1.2 of them, and 20000 becomes 2 without a decimal.
  EXPECT_EQ(numbers.text(), "1.2万/2万");
  slider.progressType = eUISlideShowType::Percentage, slider.decimalDigits = 2;
  // 1/8 is 12.5% and loses its half. Without a maximum, 0 reads as empty and 5 as full.
  for (const auto& [val, max, text] : {std::tuple(1, 8, "12%"), {0, 0, "0%"}, {5, 0, "100%"}}) {
    slider.F_SetValue(val, max);
    EXPECT_EQ(numbers.text(), text);
  }
  EXPECT_EQ(shown(bar), 1);
}

TEST_P(Growth, StagesTakeTheirSharesAndTheSecondBarFollowsTheFirst) {
  auto& slider = root.add<MyUIIrregularSlider>();
  slider.firstBG = &bar, slider.secondBG = &second, slider.m_lblText = &numbers;
  slider.isNeedSecondBg = true;
  // The first 100 points take half of the bar and the other 900 the second half.
  slider.SetStageNum({100}, {0.5, 0.5}, 1000);
  slider.F_SetValueEx(0, 0);
  slider.F_SetValue(50, 500);
  pass(2);
  // 50 of the first 100 points fill half of a half, 0.25. The sum, 550, ends at 0.5 + 450/900 *
  // 0.5 = 0.75, so the second bar covers the 0.5 between them, starting one unit before 250.
  EXPECT_NEAR(shown(bar), 0.25, 0.002);
  EXPECT_NEAR(shown(second), 0.5, 0.002);
  EXPECT_EQ(second.transform().localPosition().x, 249);
  EXPECT_EQ(numbers.text(), "550/1000");

  slider.F_SetValue(100, 500);  // the second value stays
  pass(1);
  EXPECT_EQ(numbers.text(), "600/1000");
  EXPECT_EQ(second.transform().localPosition().x, 499);

  slider.F_SetValue(100, 0);  // the first value stays
  EXPECT_EQ(numbers.text(), "100/1000");

  // The first bar heads for 0.75 here and has to come back to 0.5 below.
  slider.F_SetValue(550, 100);
  pass(1);  // a sized second bar still grows
  slider.F_SetValue(100, 0);
  pass(2);
  EXPECT_NEAR(shown(bar), 0.5, 0.002);
  EXPECT_EQ(numbers.text(), "100/1000");
}

TEST_P(Growth, ATimelineHasItGrowAgainAndAgainAndLeavesItFull) {
  auto* asset = create<MyUISliderAsset>();
  asset->tp.name = "bar";
  auto& player = root.add<TimelinePlayer>();
  player.timeline = create<Timeline>();
  // The clip runs for 1.8 seconds with growths of one second, so the bar is about halfway at 0.5
  // and again at 1.5 seconds. At 1.9 the clip is over.
  player.timeline->clips = {{asset, 0, 1.8f}};
  player.bindings = {{"bar", &addSlider(eUISlideGrowDir::Both)}};
  for (const float seconds : {0.5f, 1.f}) {
    pass(seconds);
    EXPECT_NEAR(shown(bar), 0.45, 0.15);
  }
  pass(0.4f);
  EXPECT_EQ(shown(bar), 1);
}
