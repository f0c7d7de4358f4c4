/*
 * Drives progress bars, a slider, scroll bars, a text list and a colour picker with scripted
 * values and touches, then checks what they draw and report. The fixture's track is 400 wide
 * around the origin, so a plain bar's value v lies at x = 400v - 200. Value changes gathered by
 * listen() wait as text until news() reads and clears them.
 */
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/UIColorPicker.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UITextList.h"
#include "ui/text/printer/PlumeText.h"

using namespace client;

namespace {

struct Bars : testing::Test, ControlStage {
  SceneObject& track = box("bar", {}, 0, {400, 40});
  UISprite& fill = sprite(track, {400, 40});

  template <class B>
  B& addBar() {
    B& bar = track.add<B>();
    bar.setForegroundWidget(&fill);
    // The bar is emptied and given its frames before the listener is attached, so whatever these
    // steps report stays out of the news.
    bar.setValue(0);
    frames();
    listen(bar.onChange, [] { return Value(UIProgressBar::current->Value()).text(); });
    return bar;
  }
};

}  // namespace

TEST_F(Bars, EachDirectionDrawsItsEnd) {
  auto& bar = addBar<UIProgressBar>();
  EXPECT_FALSE(fill.enabled());
  bar.thumb = &sprite(track).transform();
  bar.setValue(0.25f);
  EXPECT_TRUE(fill.enabled());
  // Regions are left, bottom, right and top as fractions. At 0.25 the thumb stands at 0.25 * 400 -
  // 200 = -100, mirrored at 100; on the 40 high axis it is 0.25 * 40 - 20 = -10 or 10.
  const std::pair<Vec4, Vec3> looks[] = {{{0, 0, 0.25, 1}, {-100, 0, 0}},
                                         {{0.75, 0, 1, 1}, {100, 0, 0}},
                                         {{0, 0, 1, 0.25}, {0, -10, 0}},
                                         {{0, 0.75, 1, 1}, {0, 10, 0}}};
  for (int32_t direction = 0; direction < 4; ++direction) {
    bar.setFillDirection(eFillDirection(direction));
    EXPECT_EQ(std::pair(fill.drawRegion(), bar.thumb->localPosition()), looks[direction]) << direction;
  }
}

TEST_F(Bars, WhoeverHearsOfAValueFindsTheThumbThere) {
  auto& bar = addBar<UIProgressBar>();
  bar.thumb = &sprite(track).transform();
  Vec3 told;
  EventDelegate::AddCallShot(bar.onChange, [&](int32_t) { told = bar.thumb->localPosition(); });
  // The thumb must be moved before onChange runs, or the callback would copy its old place.
  bar.setValue(0.25f);
  EXPECT_EQ(told, Vec3(-100, 0, 0));
}

TEST_F(Bars, AChangeWithinAStepTellsNobody) {
  auto& bar = addBar<UIProgressBar>();
  bar.numberOfSteps = 5;
  // Five steps lie a quarter apart. 0.3 and 0.35 both snap to 0.25, so the second is silent; 0.625
  // is 2.5 steps and goes down to 0.5, 1.5 is clamped to 1, and NAN counts as 0.
  for (const float value : {0.3f, 0.35f, 0.625f, 1.5f, NAN}) bar.setValue(value);
  EXPECT_EQ(news(), "0.25 0.5 1 0");
}

TEST_F(Bars, TheTrackJumpsAndTheThumbIsDragged) {
  track.add<UISlider>().thumb = &box("thumb", {}, 5, {60, 60}, &track).transform();
  auto& slider = *track.get<UISlider>();
  slider.setForegroundWidget(&fill);
  UILabel& percent = label(root);
  slider.onChange.push_back(std::make_shared<EventDelegate>(&percent, "SetCurrentPercent"));
  int finished = 0;
  slider.RegistonDragFinished([&](int32_t) { ++finished; });
  frames();

  tap({-100, 0});
  EXPECT_EQ(percent.text(), "25%");
  // The finger lands 20 right of the thumb's middle and that distance is kept: the value stays,
  // and x = 120 later means a thumb at 100, which is 75%.
  down({-80, 0});  // beside the thumb's middle
  EXPECT_EQ(percent.text(), "25%");
  move({120, 90});
  // A second finger on the track must neither move the value to 25% nor end the drag, so the count
  // is two: the tap and the drag.
  down({-100, 0}, 1);  // another finger
  up({-100, 0}, 1);
  up({120, 90});
  EXPECT_EQ(percent.text(), "75%");
  EXPECT_EQ(finished, 2);

  slider.setAlpha(0);
  EXPECT_FALSE(hasEnabledCollider(slider.thumb->owner()));
}

TEST_F(Bars, AScrollBarsSegmentStaysUnderTheFinger) {
  fill.object().add<BoxCollider2DQuick>();
  fill.autoResizeBoxCollider = true;
  auto& bar = addBar<UIScrollBar>();
  bar.setBarSize(0.25f);
  frames();
  EXPECT_EQ(fill.drawRegion(), Vec4(0, 0, 0.25, 1));
  // A segment of 0.25 leaves 300 of the 400 units to travel, so dragging it by 150 gives 0.5.
  down({-190, 0});
  move({-40, 0});
  up({-40, 0});
  EXPECT_NEAR(bar.Value(), 0.5f, 1e-4);
  tap({190, 0});
  EXPECT_EQ(fill.drawRegion(), Vec4(0.75, 0, 1, 1));
}

TEST_F(Bars, ATextListAndItsBarFollowEachOther) {
  auto& bar = addBar<UIScrollBar>();
  UILabel& shown = label(root);
  shown.setHeight(40);
  auto& log = shown.object().add<UITextList>();
  log.scrollBar = &bar;
  log.style = eUITextListStyle::eChat;
  frames();
  log.Clear();
  for (const char* line : {"a", "b", "c", "d"}) log.Add(line);
  // Two of the four lines fit the label, hence half a bar, and the newest two are shown until the
  // bar is tapped at its start.
  EXPECT_EQ(bar.barSize(), 0.5f);
  EXPECT_EQ(PlumeText::StripSymbols(shown.text()), "c\nd");
  tap({-190, 0});
  EXPECT_EQ(PlumeText::StripSymbols(shown.text()), "a\nb");
}

TEST_F(Bars, TheColourPickerMarksWhatIsPicked) {
  UITexture& picture = PlumeTools::AddWidget<UITexture>(&root);
  picture.SetDimensions(140, 60);
  picture.transform().setLocalPosition({0, 200, 0});
  PlumeTools::AddWidgetCollider(picture.owner());
  auto& picker = picture.object().add<UIColorPicker>();
  picker.selectionWidget = &sprite(picture.object(), {4, 4});
  picker.value = {0, 0, 1, 1};
  frames();
  // The picture is 140 wide: blue lies 80 from its left edge, at x = 10, and green 40 from it, at
  // x = -30.
  EXPECT_NEAR(picker.selectionWidget->transform().localPosition().x, 10, 1);
  tap({-30, 200});
  EXPECT_NEAR(picker.value.g, 1, 0.01);
  EXPECT_NEAR(picker.value.r + picker.value.b, 0, 0.01);
}
