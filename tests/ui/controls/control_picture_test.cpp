/*
 * Renders controls and judges them by pixels of the finished picture: a guide mask with a hole
 * around a widget, and an opened drop-down list. Each test builds its widgets on the stage, lets
 * them take effect and then reads chosen pixels or counts bright ones.
 */
#include "tests/ui/text/text_stage.h"
#include "ui/controls/FilterScript.h"
#include "ui/controls/UIColorPicker.h"
#include "ui/controls/UIPopupList.h"
#include "ui/sprites/UITexture.h"

using namespace client;

namespace {
using ControlPictures = TextStage;
}

TEST_F(ControlPictures, TheGuideMaskHasOneHoleAlsoAroundSomethingSmallAtTheBottom) {
  stage.camera->background = Color::white();
  auto& guide = root->add<FilterScript>();
  guide.m_Filter = &stage.widget<UIWidget>({-300, -320}, {40, 40});
  guide.m_Texutre = &stage.widget<UITexture>({}, {kWidth, kHeight});
  // The border of the mask is opaque black and its inside is clear, so the white background shows
  // only through the hole.
  Texture2D& mask =
      stage.paint(128, 128, [](int x, int y) { return Color(0, 0, 0, x < 6 || y < 6 || x > 121 || y > 121); });
  // Coordinates outside 0 to 1 would repeat the clear part, and the count of bright pixels would
  // reveal the extra holes.
  mask.setWrapMode(TextureWrap::Repeat);
  guide.m_Texutre->SetMainTexture(&mask);
  const auto expectHole = [&] {
    const Picture picture = look();
    int clear = 0;
    for (int i = 0; i < kWidth * kHeight; ++i) clear += pixel(picture, i % kWidth, i / kWidth).r > 200;
    EXPECT_NEAR(clear, 48 * 48, 100);
    EXPECT_EQ(pixel(picture, 200, 40).r, 255);
  };
  expectHole();
  // One that is as large only by its scale, and whose pivot isn't its middle.
  guide.m_Filter->setPivot(ePivot::eTopLeft);
  // 80 * 0.5 is 40 again, so the hole must keep its size and still cover the same sampled pixel.
  guide.m_Filter->SetDimensions(80, 80);
  guide.m_Filter->transform().setLocalScale(Vec3(0.5f));
  guide.F_RefreshUVArea();
  expectHole();
}

TEST_F(ControlPictures, DropDownsHangFromTheirControls) {
  stage.widget<UITexture>({250, 0}, {280, 160}).object().add<UIColorPicker>();
  auto& list = stage.sprite("frame", {-200, 100}, {240, 48}).object().add<UIPopupList>();
  list.atlas = stage.atlas;
  list.backgroundSprite = "frame", list.highlightSprite = "white";
  list.highlightColor = {0, 0.6f, 0, 1};
  list.trueTypeFont = &Font::builtIn();
  list.fontSize = 24, list.padding = {10, 8};
  list.items = {"East valley", "South shore", "West"};
  list.keepValue = true;
  list.setValue("South shore");
  frames();
  list.Show();
  frames(12);
  const Picture picture = look();
  EXPECT_EQ(pixel(picture, 380, 412).b, 255) << "the first item";
  // The chosen item lies on the highlight, whose green of 0.6 gives 0.6 * 255 = 153.
  EXPECT_NEAR(pixel(picture, 380, 380).g, 153, 2) << "the chosen one";
}
