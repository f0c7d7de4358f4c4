#include "objects/FloatStringEffectManager.h"
#include "objects/floating/Image3DText.h"
#include "platform/app/screen.h"
#include "platform/gfx/device/screen.h"
#include "tests/objects/object_world.h"
#include "tests/picture_test.h"
#include "ui/sprites/UISpriteData.h"

namespace client {
namespace {

using enum eCombineType;

struct Pictures : PictureTest {
  using PictureTest::drawFrame, PictureTest::expectPixels, PictureTest::pixel;
};

class Panels : public ObjectWorld {
 protected:
  static constexpr Color32 kRed{255, 0, 0, 0}, kGreen{0, 255, 0, 0}, kBlue{0, 0, 255, 0}, kWhite{255, 255, 255, 0},
      kBlack{0, 0, 0, 0};
  // The quarters of one picture. The frame's upper border is red, its lower one green, its middle blue.
  enum Key { kFrame = 1, kWhiteBox, kRedBox, kGreenBox };

  Panels() {
    setResolution(256, 256, false);
    auto* material = create<Material>(&Shader::error());
    Texture2D* sheet = paint("sheet", [](Vec2 p) -> Color {
      if (p.y < 0.5f) return p.x < 0.5f ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1};
      if (p.x > 0.5f) return Color::white();
      return p.y > 0.875f ? Color{1, 0, 0, 1} : p.y < 0.625f ? Color{0, 1, 0, 1} : Color{0, 0, 1, 1};
    });
    sheet->setFilterMode(FilterMode::Point);
    material->setMainTexture(sheet);
    std::vector<AtlasInfo> sprites(4);
    for (int i = 0; i < 4; ++i) {
      UISpriteData sprite;
      sprite.SetRect(i % 2 * 8, i / 2 * 8, 8, 8);
      sprite.SetBorder(2, 2, 2, 2);
      sprites[i].SetInfo(kFrame + i, sprite, 16, 16);
    }
    floating.SetUIAtlas(sprites, material, eCT_ImageTrans);
    floating.SetUIAtlas(sprites, material, eCT_ImageUnTrans);
    render.GetMainCamera()->background = Color::black();
  }

  // One in the middle of the screen, or behind the camera.
  std::shared_ptr<Image3DPanel> panelAt(float distance) {
    const Transform& eye = render.GetMainCamera()->transform();
    const auto panel = floating.CreateImage3DPanel();
    panel->SetTarget(nullptr, eBoneName::eMax_Bone, eye.position() + eye.forward() * distance);
    return panel;
  }
  Picture draw() {
    floating.PrepareRender();
    return Pictures::drawFrame();
  }

  FloatStringEffectManager floating;
};

TEST_F(Panels, ShowTheirElementsAlsoAfterTheGlyphsHaveMoved) {
  const auto panel = panelAt(9);
  const auto frame = floating.CreateImage3D9GridsSprite(eCT_ImageUnTrans);
  frame->setSpriteIndex(kFrame);
  frame->setWidth(100);
  frame->setHeight(60);
  frame->setWidth(4);
  frame->SetLocalPosition(-50, 0);
  panel->AddSprite(frame);
  const auto bar = floating.CreateImage3DProgress(eCT_ImageTrans);
  bar->setSpriteIndex(kWhiteBox);
  bar->setStrPreSprite(kRedBox);
  bar->SetValue(0.5f);
  bar->SetLocalPosition(0, -20);
  panel->AddProgress(bar);
  const auto mark = floating.CreateImage3DSprite(eCT_ImageTrans);
  mark->setSpriteIndex(kGreenBox);
  mark->setSpriteIndex(99);
  mark->SetLocalPosition(60, 0);
  panel->AddSprite(mark);
  const auto name = floating.CreateImage3DText();
  name->SetText("Fox 狐狸 with a long name", 32);
  name->TextColor = Color::white();
  name->SetEffectStyle(eEffect::eOutline, {2, 2}, {1, 0, 0, 1});
  name->SetLocalPosition(-45, 15);
  panel->AddText(name);
  Font& font = Font::builtIn();
  floating.SetFont(&font);

  const Picture first = draw();
  Pictures::expectPixels(first, {{"the frame's upper border", 80, 187, kRed},
                                 {"its lower border", 176, 128, kGreen},
                                 {"its middle", 170, 135, kBlue},
                                 {"beside it", 179, 135, kBlack},
                                 {"what is left of the bar", 130, 112, kRed},
                                 {"what is lost", 134, 112, kWhite},
                                 {"the mark", 190, 125, kGreen},
                                 {"the stem of the F", 87, 146, kWhite},
                                 {"its outline", 85, 141, kRed}});

  // Others fill the texture between the panels' turn and the drawing.
  int rebuilds = 0;
  const Delegate<void(Font&)> count = [&](Font&) { ++rebuilds; };
  Font::textureRebuilt().add(count);
  for (char16_t c = u'一'; c < u'龥' && rebuilds == 0; ++c) font.requestCharacters({&c, 1}, 120);
  Font::textureRebuilt().remove(count);
  ASSERT_GT(rebuilds, 0);
  EXPECT_TRUE(Pictures::drawFrame().pixels == first.pixels);

  panel->Destroy();
  EXPECT_EQ(floating.Get3DUICount(), 0);
  Pictures::expectPixels(draw(), {{"no frame", 170, 135, kBlack}, {"no text", 87, 146, kBlack}});
}

TEST_F(Panels, FollowABoneAndAreNotSeenBehindTheCamera) {
  const auto marked = [&](Image3DPanel& panel) {
    const auto mark = floating.CreateImage3DSprite(eCT_ImageTrans);
    mark->setSpriteIndex(kGreenBox);
    panel.AddSprite(mark);
  };
  marked(*panelAt(-9));
  Pictures::expectPixels(draw(), {{"behind the camera", 130, 128, kBlack}});

  const uint32_t handle = addDisplay();
  const auto panel = floating.CreateImage3DPanel();
  marked(*panel);
  panel->SetTarget(&display(handle), eBoneName::eHead, {});  // while the model still loads
  objects.picking().SetMVPObject(handle);
  runUntilDisplaysAreThere();
  run(2);
  objects.picking().SetCameraFollow(false);
  display(handle).node()->transform().setPosition({1, 0, 0});
  const Vec2 head = *ProjectToScreen(Image3DPlace(&display(handle), eBoneName::eHead));
  Pictures::expectPixels(draw(), {{"at the head", int(head.x) + 2, int(head.y), kGreen}});
  objects.DeleteDisplayObject(handle);
  run(2);
  // Its model may be another figure's by now.
  const uint32_t next = addDisplay();
  runUntilDisplaysAreThere();
  display(next).node()->transform().setPosition({-1, 0, 0});
  Pictures::expectPixels(draw(), {{"still there", int(head.x) + 2, int(head.y), kGreen}});
}

TEST_F(Panels, BarsGlideFromWhatIsSeenAndFlipBooksEndOrLoop) {
  Image3DProgress bar(eCT_ImageTrans);
  bar.SetValue(0.5f, true, 2);
  run(60);
  EXPECT_NEAR(bar.ShownValue(), 0.75f, 0.01f);
  bar.SetValue(7, true, 1);
  run(30);
  EXPECT_NEAR(bar.ShownValue(), 0.875f, 0.01f);
  run(40);
  EXPECT_EQ(bar.ShownValue(), 1);

  for (const bool loops : {false, true}) {
    Image3DFrameEffect book(eCT_ImageTrans);
    book.MLoop = loops;
    book.setClipData(std::vector<int32_t>{kWhiteBox, kRedBox, kGreenBox, kFrame});
    book.Play();
    book.Update(0.07f);
    EXPECT_EQ(book.FrameIndex(), 2);
    book.Update(3);  // a hitch wraps once
    EXPECT_EQ(book.FrameIndex(), 0);
    EXPECT_EQ(book.IsFinished(), !loops);
  }
}

}  // namespace
}  // namespace client
