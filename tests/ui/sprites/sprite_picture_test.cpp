// PICTURES=/tmp ./test ui/sprites writes these pictures to /tmp.
#include "tests/picture_test.h"
#include "tests/ui/stage.h"
#include "ui/sprites/SplitSprite.h"
#include "ui/sprites/UITexture.h"

namespace client {
namespace {

constexpr Color32 kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kYellow{255, 255, 0}, kBlack{0, 0, 0};

class SpritePictures : public PictureTest {
 protected:
  // Room for 6 by 4 fields. A sprite of 72 leaves 4 pixels free on each side of its field.
  UIStage stage{480, 320};

  void SetUp() override {}
  // The picture is cut into fields of 80 pixels, in rows from the bottom left.
  static Vec2 field(int column, int row) { return Vec2(column * 80 - 200, row * 80 - 120); }
  // Counts from the bottom left of the picture, with dx and dy from the middle of the field. The
  // sprite covers -36 to 35 in both.
  static Pixel in(const char* what, int column, int row, int dx, int dy, Color32 color) {
    return {what, column * 80 + 40 + dx, row * 80 + 40 + dy, color};
  }
  UISprite& sprite(const char* name, eUISpriteType type, int column, int row) {
    UISprite& made = stage.sprite(name, field(column, row), {72, 72});
    made.setSpriteType(type);
    return made;
  }
};

TEST_F(SpritePictures, EveryTypeCoversItsArea) {
  using T = eUISpriteType;
  // Without blending between texels, the checks can look at pixels right beside a border.
  stage.atlas->texture()->setFilterMode(FilterMode::Point);
  sprite("quarters", T::eSimple, 0, 3);
  sprite("quarters", T::eSimple, 1, 3).setFlip(eUISpriteFlip::eBoth);
  sprite("quarters", T::eSimple, 2, 3).setGrayState(true);
  UISprite& shaded = sprite("white", T::eSimple, 3, 3);
  shaded.setApplyGradient(true);
  // From black at the bottom to white at the top, the centre pixel is 36.5 of 72 up, and 36.5 / 72
  // * 255 gives 129.
  shaded.setGradientBottom(Color::black());
  sprite("frame", T::eSliced, 0, 2);
  sprite("frame", T::eSliced, 1, 2).setFillCenter(false);
  // Tiles are 16 wide, so the second starts at -36 + 16 = -20. Four of them leave 8 pixels, in
  // which just the red quarter of a fifth fits.
  sprite("quarters", T::eTiled, 2, 2);
  sprite("quarters", T::eMirror, 3, 2);
  UISprite& open = sprite("frame", T::eAdvanced, 0, 1);
  open.leftType = open.topType = eAdvancedType::eAT_Invisible;

  // A copy, so that the border doesn't change the "quarters" used by the other fields. It needs
  // its own name to be found in the atlas.
  auto bordered = std::make_shared<UISpriteData>(*stage.atlas->GetSprite("quarters"));
  bordered->name = "bordered";
  bordered->SetBorder(4, 4, 4, 4);
  stage.atlas->spriteList().push_back(bordered);
  UISprite& woven = sprite("bordered", T::eAdvanced, 1, 1);
  woven.centerType = woven.leftType = woven.bottomType = eAdvancedType::eAT_Tiled;
  sprite("bordered", T::eMirrorSliced, 2, 1);

  auto& split = stage.widget<SplitSprite>(field(3, 1), {72, 72});
  split.setAtlas(stage.atlas.get());
  split.gridX = split.gridY = 2;
  // Cells go row by row from the top left. The unknown name leaves the bottom left cell empty, and
  // the flip list may be shorter than the list of names.
  split.allSpriteNames = {"quarters", "quarters", "unknown", "frame"};
  split.allFlipType = {eUISpriteFlip::eNothing, eUISpriteFlip::eHorizontally};

  auto& wide = stage.widget<UITexture>(field(0, 0), {72, 72});
  wide.SetMainTexture(stage.atlas->texture());
  // The texture is three times as wide as high, so it fills 72 by 24 and ends 12 from the middle:
  // 11 is in, 13 is not.
  wide.setFixedAspect(true);
  auto& cut = stage.widget<UITexture>(field(1, 0), {72, 72});
  cut.SetMainTexture(stage.atlas->texture());
  // Picks a part 16 texels wide; the border of 4 counts within that part, not from the edge of the
  // whole texture.
  cut.setUvRect({42 / 60.f, 0.1f, 16 / 60.f, 0.8f});
  cut.SetBorder({4, 4, 4, 4});
  cut.setSpriteType(T::eSliced);

  expectPixels(stage.draw(), {in("simple: bottom left", 0, 3, -30, -30, kRed),
                              in("simple: top left", 0, 3, -30, 30, kGreen),
                              in("flipped", 1, 3, -30, -30, kBlue),
                              in("gradient", 3, 3, 0, 0, {129, 129, 129}),
                              in("sliced: corner", 0, 2, -33, -33, kYellow),
                              in("sliced: edge", 0, 2, -32, -33, kRed),
                              in("sliced: centre", 0, 2, -32, -32, kBlue),
                              in("hollow", 1, 2, 0, 0, kBlack),
                              in("second tile", 2, 2, -20, -36, kRed),
                              in("the last tile is cut", 2, 2, 35, 35, kRed),
                              in("mirrored: outside", 3, 2, 34, 20, kGreen),
                              in("mirrored: seam", 3, 2, 0, 20, kBlue),
                              in("no top edge", 0, 1, 0, 34, kBlack),
                              in("no corner between missing edges", 0, 1, -34, 34, kBlack),
                              in("a corner beside an edge", 0, 1, 34, 34, kYellow),
                              in("tiled centre", 1, 1, -23, -31, kRed),
                              in("tiled edge", 1, 1, -27, -35, kYellow),
                              in("sliced mirror: outside", 2, 1, 34, 34, kGreen),
                              in("sliced mirror: seam", 2, 1, 1, -20, kYellow),
                              in("split: first cell", 3, 1, -30, 30, kGreen),
                              in("split: flipped cell", 3, 1, 30, 30, kGreen),
                              in("split: unknown name", 3, 1, -20, -20, kBlack),
                              in("letterbox", 0, 0, -30, 13, kBlack),
                              in("in proportion", 0, 0, -30, 11, {255, 255, 255}),
                              in("a sliced part of a texture", 1, 0, -32, -33, kRed)});
  // This is the lower left of the grey sprite in column 2, row 3. Its exact shade is left open;
  // the three channels must agree and must not be near black.
  const Color32 grey = pixel(stage.draw(), 170, 250);
  EXPECT_TRUE(grey.r > 30 && grey.r == grey.g && grey.g == grey.b);
}

TEST_F(SpritePictures, FilledSpritesShowTheirShare) {
  const float amounts[] = {0.1f, 0.35f, 0.6f, 0.85f};
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 6; ++column) {
      UISprite& s = sprite("quarters", eUISpriteType::eFilled, column, row);
      // Each pair of columns shows one of the three turning directions, and the odd column of a
      // pair is inverted.
      s.setFillDirection(eUISpriteFillDirection(2 + column / 2));
      s.setInvert(column % 2);
      s.setFillAmount(amounts[row]);
    }
  const Picture picture = stage.draw();
  // With 0.35 of a full turn from the top, the sweep covers 90 to 216 degrees. This pixel, at 135,
  // shows the green it has in the whole picture.
  expectPixels(picture, {in("the picture is cut, not squeezed", 4, 1, -30, 30, kGreen)});

  // Where each hand turns, the angle at which it begins, and how far it goes; inverted ones come from the other end.
  const struct {
    Vec2 centre, reach;
    float from, sweep;
  } hands[] = {{{-36, -36}, {72, 72}, 0, 90}, {{0, -36}, {36, 72}, 180, -180}, {{0, 0}, {36, 36}, 90, 360}};
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 6; ++column)
      for (float share = 0.025f; share < 1; share += 0.05f) {
        const auto& hand = hands[column / 2];
        // An inverted sprite is checked from the far end: a share of 0.1 of the quarter turn is
        // then at 81 degrees instead of 9.
        const float angle = glm::radians(hand.from + hand.sweep * (column % 2 ? 1 - share : share));
        // Nine tenths of the reach keeps the pixel inside the sprite.
        const Vec2 at = Vec2(column * 80 + 40, row * 80 + 40) + hand.centre +
                        Vec2(std::cos(angle), std::sin(angle)) * hand.reach * 0.9f;
        const Color32 c = pixel(picture, int(at.x), int(at.y));
        // The shares run 0.025, 0.075 and so on, so they stay 0.025 away from every amount and no
        // pixel falls on the cut itself.
        EXPECT_EQ(c.r + c.g + c.b > 0, share < amounts[row]) << column << ", " << row << " at " << share;
      }
}

// Half transparent, a gap between two quads shows as a dark line and an overlap as a bright one.
TEST_F(SpritePictures, ThereAreNoSeamsAtOddScales) {
  // Four different widths, so that a mix-up of sides can't cancel out.
  stage.atlas->GetSprite("white")->SetBorder(3, 5, 4, 2);
  for (int column = 0; column < 6; ++column)
    for (int row = 0; row < 4; ++row) {
      UISprite& s = sprite("white", eUISpriteType(1 + column), column, row);
      s.centerType = s.leftType = s.topType = eAdvancedType::eAT_Tiled;
      // Just below 1, so that a filled sprite isn't whole but lacks too little to be seen.
      s.setFillAmount(0.999999f);
      s.SetAlpha(0.5f);
      // The rows are scaled by 0.83, 0.887, 0.944 and 1.001 and turned by up to 5.1 degrees, so
      // that edges between quads fall between pixels.
      s.transform().setLocalScale(Vec3(0.83f + 0.057f * float(row)));
      s.transform().setLocalEuler({0, 0, 1.7f * float(row)});
    }
  const Picture picture = stage.draw();
  expectPixels(picture, {});
  for (int column = 0; column < 6; ++column)
    for (int row = 0; row < 4; ++row) {
      int seams = 0;
      // Looks at the inner 54 by 54 pixels, which even the smallest sprite, about 60 wide, covers.
      // White at half alpha on black gives about 128; a doubled pixel would be near 191.
      for (int i = 0; i < 54 * 54; ++i)
        seams += std::abs(pixel(picture, column * 80 + 13 + i % 54, row * 80 + 13 + i / 54).r - 128) > 2;
      EXPECT_EQ(seams, 0) << "type " << 1 + column << ", row " << row;
    }
}

}  // namespace
}  // namespace client
