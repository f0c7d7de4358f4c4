#include "platform/gfx/sprite/sprite_renderer.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {

namespace {

class SpriteTest : public SceneTest {
 protected:
  // 4 x 4 pixels: black but for 2 x 2 in the middle, which are red, green (above) and blue, white.
  SpriteTest() {
    const Color32 o = kBlack, r = kRed, g = kGreen, b = kBlue, w = kWhite;
    std::vector<Color32> pixels = {o, o, o, o, o, r, b, o, o, g, w, o, o, o, o, o};
    for (Color32& p : pixels) p.a = 255;
    texture->setPixels32(pixels);
    texture->apply();
    texture->setFilterMode(FilterMode::Point);
  }
  Ref<Texture2D> texture = create<Texture2D>(4, 4);
};

}  // namespace

TEST_F(SpriteTest, ThePackedPartStandsWhereItWasAroundThePivot) {
  addCamera();
  // A picture of 4 x 2 pixels, of which the left half is left; its pivot is in the lower left corner.
  Ref<Sprite> sprite = Sprite::make(texture.get(), {0, 0, 4, 2}, {0, 0}, 1);
  sprite->textureRect = {1, 1, 2, 2};
  auto& renderer = SceneObject::make("sprite")->add<SpriteRenderer>();
  renderer.sprite = sprite;
  expectPixels(drawFrame(), {{"red", 36, 36, kRed},
                             {"green above", 36, 44, kGreen},
                             {"blue beside", 44, 36, kBlue},
                             {"white", 44, 44, kWhite},
                             {"nothing left of the pivot", 28, 36, kBlack}});
  EXPECT_EQ(renderer.bounds(), (Bounds{{1, 1, 0}, {1, 1, 0}}));

  renderer.flipX = true;
  renderer.color = {1, 1, 1, 0.5f};
  expectPixels(drawFrame(),
               {{"red", 28, 36, {128, 0, 0}}, {"blue", 20, 36, {0, 0, 128}}, {"right is empty", 36, 36, kBlack}});

  destroyNow(texture);
  expectPixels(drawFrame(), {{"without its texture", 28, 36, kBlack}});
}

}  // namespace platform
