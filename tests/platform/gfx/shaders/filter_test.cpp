/*
 * Checks filters that work on a camera's finished image. The scene is drawn, a callback from the
 * test turns that image into the final one, and chosen pixels of the result are compared. The
 * fixture's camera carries a small component that hands the image to whichever callback was stored
 * last, so a test can draw several pictures with different filters from one scene. Flat areas are
 * compared with exact colours; blurred, glowing or noisy ones only with bounds or with each other.
 */
#include "platform/gfx/render/blit.h"
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

// A camera whose image goes through what a test gives it.
class FilteringTest : public ShaderTest {
 protected:
  FilteringTest() {
    camera.depthTextureMode = 1;
    camera.object().add<Filter>().test = this;
  }
  // The member initializer runs before the constructor's body, so the camera is there when the
  // filter is added to it.
  Camera& camera = addCamera();

  // Draws before it returns, so the callback may refer to the caller's locals. It stays stored
  // afterwards: draw later frames through here too, or they run a callback whose locals may be
  // gone.
  Picture filtered(std::function<void(RenderTexture&, RenderTexture*)> by) {
    filter_ = std::move(by);
    return drawFrame();
  }
  Picture through(Material& m) {
    return filtered([&](RenderTexture& source, RenderTexture* destination) { blit(&source, destination, &m); });
  }

 private:
  // Looks the callback up while drawing, so `test` and `filter_` must both be set before the first
  // frame; calling an empty std::function throws.
  class Filter : public Component, public CameraCallbacks {
   public:
    FilteringTest* test = nullptr;
    bool filtersImage() const override { return true; }
    void onFilterImage(RenderTexture& source, RenderTexture* to) override { test->filter_(source, to); }
    static void describe(ClassOf<Filter>& c) { c.name("ShaderFilter").base<Component>(); }
  };
  std::function<void(RenderTexture&, RenderTexture*)> filter_;
};

class FilterShaderTest : public FilteringTest {
 protected:
  // White, half grey and coloured balls before black; the blue one is far away.
  FilterShaderTest() {
    // A unit is 8 pixels and the origin is the picture's middle, so this ball has its centre at
    // pixel 16, 48 and reaches from 8 to 24 and from 40 to 56. The pixels checked below follow
    // from that.
    show(ball(1), shade(kSolid), {-2, 2, 0});
    show(ball(1), shade(kSolid, nullptr, {0.4f, 0.4f, 0.4f, 1}), {2, 2, 0});
    show(ball(1), shade(kSolid, nullptr, {1, 0, 0, 1}), {-2, -2, 0});
    show(ball(1), shade(kSolid, nullptr, {0, 0.2f, 1, 1}), {2, -2, 12});
  }
};

TEST_F(FilterShaderTest, GaussBlursAlongOneAxisAndThenTheOther) {
  const Ref<Material> m = shade("varnel/imageeffect/dof_gaussian");
  const Picture picture = filtered([&](RenderTexture& source, RenderTexture* destination) {
    TemporaryTarget half(source.width() / 2, source.height() / 2), full(source.width(), source.height());
    // One round at normal size, three for large pictures, where the same blur would look narrower.
    // The first round reads the source, later ones the result so far; `half` lies between, so no
    // blit reads the target it writes.
    for (int i = 0; i < 1 + 2 * (zoom > 1); ++i) {
      m->setVector("_Offsets", {1, 0, 0, 0});
      blit(i ? full.get() : &source, half.get(), m.get());
      m->setVector("_Offsets", {0, 1, 0, 0});
      blit(half.get(), full.get(), m.get());
    }
    blit(full.get(), destination);
  });
  expectSmallPixels(picture, {{"far away nothing", 32, 32, kBlack}});
  EXPECT_GT(at(picture, 16, 48).r, 200) << "the middle stays";
  // Both points are on the white ball's edge, 8 pixels from its centre. Near equal values show
  // that the two axes blur alike.
  const int left = pixel(picture, 8 * zoom, 48 * zoom).r, below = pixel(picture, 16 * zoom, 40 * zoom).r;
  EXPECT_GT(left, 60);
  EXPECT_LT(left, 200);
  EXPECT_NEAR(left, below, 12);
}

TEST_F(FilterShaderTest, BrightThingsBloom) {
  const Ref<Material> m = shade("Hidden/Image Effects/Cinematic/Bloom");
  m->enableKeyword("GAMMA_COLOR");
  m->setFloat("_Threshold", 0.5f);
  m->setFloat("_Cutoff", 1);
  m->setFloat("_SampleScale", 1);
  constexpr int kLevels = 3;
  const Picture picture = filtered([&](RenderTexture& source, RenderTexture* destination) {
    std::vector<std::unique_ptr<TemporaryTarget>> down, up;
    // With a source of 64 pixels the levels are 32, 16, 8 and 4 wide. The unique pointers keep
    // each target in place while the vectors grow.
    for (int i = 0, size = source.width() / 2; i <= kLevels; ++i, size /= 2) {
      down.push_back(std::make_unique<TemporaryTarget>(size, size));
      up.push_back(std::make_unique<TemporaryTarget>(size, size));
    }
    blit(&source, down[0]->get(), m.get(), 0);
    for (size_t i = 0; i < kLevels; ++i) blit(down[i]->get(), down[i + 1]->get(), m.get(), i ? 2 : 1);
    RenderTexture* last = down[kLevels]->get();
    // Goes back up: level 3 is joined with level 2, the result with level 1. It stops before 0,
    // which also keeps the unsigned index from wrapping. `_BaseTex` has to be set anew before each
    // blit.
    for (size_t i = kLevels - 1; i > 0; --i) {
      m->setTexture("_BaseTex", down[i]->get());
      blit(last, up[i]->get(), m.get(), 3);
      last = up[i]->get();
    }
    m->setTexture("_BaseTex", &source);
    blit(last, destination, m.get(), 4);
  });
  expectSmallPixels(picture, {{"white", 16, 48, kWhite}});
  // Grey is 0.4 * 255 = 102 and lies below the threshold of 0.5, so it must neither glow nor
  // change.
  EXPECT_NEAR(at(picture, 48, 48).r, 102, 8) << "grey doesn't shine";
  EXPECT_GT(pixel(picture, 16 * zoom, 38 * zoom).r, 40) << "around white";
  EXPECT_LT(pixel(picture, 48 * zoom, 38 * zoom).r, 16) << "around grey";
  // Two pixels above the red ball, whose top is at 24: the glow keeps the colour of its source.
  EXPECT_GT(pixel(picture, 16 * zoom, 26 * zoom).r, pixel(picture, 16 * zoom, 26 * zoom).g + 20) << "around red";
}

TEST_F(FilterShaderTest, GreyBentFocusedAndMoving) {
  const Ref<Material> grey = shade("varnel/imageeffect/screen_gray");
  expectSmallPixels(through(*grey), {{"red", 16, 16, {76, 76, 76}}, {"white", 16, 48, kWhite}});

  // Only the right half of the map bends, upwards.
  const Ref<Material> bend = shade("varnel/screen/scene_distortion");
  const auto map = paint(64, [](Vec2 p) { return Color{0.5f, p.x < 0.5f ? 0.5f : 1.0f, 0, 1}; });
  bend->setFloat("_Power", 0.25f);
  bend->setTexture("_Texture2", map.get());
  const Picture bent = filtered([&](RenderTexture& source, RenderTexture* destination) {
    // This shader takes its picture from a texture of its own, and the source is only known inside
    // the callback.
    bend->setTexture("_Texture1", &source);
    blit(&source, destination, bend.get());
  });
  // Green above 0.5 makes the shader look further up in the source, so the grey ball appears lower
  // than it stands. Green of 0.5 leaves the left half alone.
  expectSmallPixels(bent,
                    {{"still", 16, 48, kWhite}, {"moved down", 48, 32, {102, 102, 102}}, {"away", 48, 48, kBlack}});

  const Ref<Material> focus = shade("varnel/imageeffect/dof_lerp");
  const auto blurred = plain({1, 1, 0, 1});
  focus->setTexture("_BlurTex", blurred.get());
  focus->setFloat("_FocalDistance", 0.15f);  // from 1 to 21: the near balls' front
  // The distance is 1 + 0.15 * 20 = 4. The red ball lies there, the blue one 12 units behind it,
  // so only that one takes the plain yellow.
  expectSmallPixels(through(*focus), {{"sharp", 16, 16, kRed}, {"blurred", 48, 16, kYellow}});

  const Ref<Material> streaks = shade("varnel/imageeffect/motion_blur");
  const Picture moving = through(*streaks);
  expectSmallPixels(moving, {{"the middle is still", 32, 32, kBlack}});
  // This point is 8 pixels left of and above the white ball's centre, about 3 outside its edge and
  // away from the picture's middle. The next one lies on the side towards the middle.
  EXPECT_GT(pixel(moving, 8 * zoom, 56 * zoom).r, 10) << "streaks go outwards";
  EXPECT_LT(pixel(moving, 23 * zoom, 41 * zoom).r, 5) << "and not inwards";
}

TEST_F(FilteringTest, FogLiesOverLockedAreas) {
  // A map of 40 x 40 with the camera above its middle; the right half is locked, the left front is opening.
  camera.orthographic = false;
  camera.fieldOfView = 50;
  camera.farPlane = 100;
  camera.transform().setPosition({20, 12, 6});
  camera.transform().lookAt({20, 0, 20});
  const auto soil = paint(64, [](Vec2 p) {
    const float n = 0.6f + 0.4f * noise(p * 32.0f);
    return Color{0.45f * n, 0.4f * n, 0.25f * n, 1};
  });
  add(Shape::Quad, {20, 0, 20}, {40, 40, 1}, shade("varnel/surface/diffuse", soil.get()))
      .transform()
      .setEuler({90, 0, 0});
  for (Vec3 at : {Vec3(14, 0, 18), Vec3(26, 0, 18), Vec3(22, 0, 28)})
    show(turned({{1, 0}, {0.8f, 4}, {1.1f, 4}, {0, 6}}), shade(kSolid, nullptr, {0.7f, 0.3f, 0.25f, 1}), at);

  const auto mask = paint(32, [](Vec2 p) {
    return Color{p.x > 0.5f ? 1.0f : 0.0f, p.x <= 0.5f && p.y < 0.45f ? 1.0f : 0.0f, 0, 1};
  });
  const auto clouds = paint(64, [](Vec2 p) {
    // Goes on at its borders.
    const auto tile = [&](float scale) {
      const Vec2 q = p * scale, f = p;
      // Blends the noise with itself shifted by one period. With a scale of 4, x = 0 gives
      // noise(0) and x = 1 gives noise(4 - 4), the same value, so the texture repeats without a
      // seam.
      return glm::mix(glm::mix(noise(q), noise(q - Vec2(scale, 0)), f.x),
                      glm::mix(noise(q - Vec2(0, scale)), noise(q - Vec2(scale)), f.x), f.y);
    };
    const float n = 0.6f * tile(4) + 0.4f * tile(8);
    return Color{n, 1 - n, n, 1};
  });
  const Ref<Material> fog = shade("varnel/imageeffect/map_mask");
  fog->setTexture("_Mask", mask.get());
  fog->setTexture("_NoiseTex", clouds.get());
  fog->setTexture("_CloudTex", clouds.get());
  fog->setVector("mapInfo", {1 / 40.0f, 1 / 40.0f, 0, 0});
  fog->setVector("_FogNoiseScale", {3, 3, 4, 3});
  fog->setVector("_Cloud1", {0, 0.05f, 3, 2});
  fog->setColor("_FogColor", {0.75f, 0.8f, 0.85f, 1});
  fog->setVector("_Coe", {0.25f, 0, 0.8f, 0.9f});
  const Transform& eye = camera.transform();
  const float up = std::tan(glm::radians(25.0f));
  Mat4 rays(1.0f);  // a row a corner
  for (int corner = 0; corner < 4; ++corner) {
    // Corners go lower left, lower right, upper left, upper right. The picture is square, so one
    // tangent of half the 50 degrees serves both axes. The rays stay unnormalized: their forward
    // part is 1, so they can be scaled by the depth along the view.
    const Vec3 ray = eye.forward() + eye.right() * (corner % 2 ? up : -up) + eye.up() * (corner / 2 ? up : -up);
    // glm indexes the column first, so this puts each ray into a row.
    for (int axis = 0; axis < 3; ++axis) rays[axis][corner] = ray[axis];
  }
  fog->setMatrix("_FrustumCornersRay", rays);

  const Picture locked = through(*fog);
  expectSmallPixels(locked, {});
  EXPECT_LT(at(locked, 20, 20).r, 130) << "open ground";
  EXPECT_GT(at(locked, 50, 20).r, at(locked, 20, 20).r + 40) << "under fog";
  fog->enableKeyword("Vanish_Effect");
  fog->setVector("_VanishCoe", {0.25f, 0, 0.8f, 0.9f});
  const Picture opening = through(*fog);
  expectSmallPixels(opening, {});
  // The pixel shows the ground at about x 17, z 16, in the mask's green part, which ends at z =
  // 0.45 * 40 = 18. Green counts only with the keyword on; before, the same place was open.
  EXPECT_GT(at(opening, 20, 20).r, at(locked, 20, 20).r + 40) << "still under fog";
  fog->enableKeyword("TestDepthOnly");
  // The camera is 12 above and 14 before the point it looks at: sqrt(144 + 196) is about 18.4,
  // shown as a share of the far plane's 100.
  EXPECT_NEAR(at(through(*fog), 32, 32).r, 255 * 18.4f / 100, 4) << "the distance of the middle";
}

}  // namespace
}  // namespace platform
