// Which way things are: each picture is drawn on the screen, into a texture and through a filter, and must be the same.
#include "platform/gfx/render/light.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class ConventionsTest : public SceneTest {
 protected:
  // Holds one list of pixels against each picture that everywhere() hands over, so a flip on one
  // way of drawing can't hide behind another that is right.
  static void expectEverywhere(Camera& camera, std::initializer_list<Pixel> wanted) {
    everywhere(camera, [&](const Picture& picture) { expectPixels(picture, wanted); });
  }
};

TEST_F(ConventionsTest, RightIsXUpIsYAndFarIsZ) {
  Camera& camera = addCamera();
  camera.orthographic = false;
  add(Shape::Cube, {1.6f, 0, 0}, Vec3(0.8f), material(kRed));
  add(Shape::Cube, {0, 1.6f, 0}, Vec3(0.8f), material(kGreen));
  add(Shape::Cube, {-1.2f, -1.2f, 3}, Vec3(0.8f), material(kBlue));
  add(Shape::Cube, {1.2f, -1.2f, 0}, Vec3(0.8f), material(kWhite));
  // White reaches from about 42 to 51 across. Blue is as far to the left but 3 further back, which
  // shrinks it to about 20 to 26, so 18 stays black. At white's distance it would be blue.
  expectEverywhere(camera, {{"red is right", 51, 32, kRed},
                            {"green is up", 32, 51, kGreen},
                            {"white is near", 45, 18, kWhite},
                            {"and large", 50, 18, kWhite},
                            {"blue is far", 23, 24, kBlue},
                            {"and small", 18, 18, kBlack},
                            {"nothing is in the middle", 32, 32, kBlack}});
}

TEST_F(ConventionsTest, NearCoversFarAndDepthGoesFromNearToFar) {
  Camera& camera = addCamera();
  // The near one at 1/10 of the way, the far one half-way and drawn last.
  addQuad({-2.5f, 0, -2}, {4, 4}, kRed).sortingOrder = 0;
  // Both quads cover pixel 24 and green is drawn later, so it is the depth test that keeps red
  // there. At 44 there is green alone.
  addQuad({0.5f, 0, 6}, {4, 4}, kGreen).sortingOrder = 1;
  expectEverywhere(camera, {{"near", 24, 32, kRed}, {"far beside it", 44, 32, kGreen}, {"nothing", 2, 2, kBlack}});

  // The stored depth as red, its distance as a share of the far plane as green.
  camera.object().get<CopyFilter>()->setEnabled(false);
  // Replaces the image by its depth values. The copying filter is switched off above, so these
  // reach the screen as the shader wrote them.
  class DepthFilter : public Component, public CameraCallbacks {
   public:
    bool filtersImage() const override { return true; }
    void onFilterImage(RenderTexture& source, RenderTexture* destination) override {
      const Ref<Material> m = create<Material>(Shader::find("varnel/filter/depth"));
      blit(&source, destination, m.get());
    }
    static void describe(ClassOf<DepthFilter>& c) { c.name("DepthFilter").base<Component>(); }
  };
  camera.object().add<DepthFilter>();
  camera.depthTextureMode = 1;
  // In the flat view stored depth runs evenly from 1 to 21, so the near quad gives 0.1 * 255,
  // about 26. The share of the far plane counts from the camera itself: 3 / 21 * 255 is about 36,
  // and 11 / 21 * 255 about 134.
  expectPixels(drawFrame(), {{"near: (3 - 1) / 20", 24, 32, {26, 36, 0}},
                             {"middle: (11 - 1) / 20", 44, 32, {128, 134, 0}},
                             {"far plane", 2, 2, {255, 255, 0}}});
  // In perspective the stored value is not linear, what shaders make of it is.
  camera.orthographic = false;
  // At distance 11 the stored value is 21 / 20 * (1 - 1 / 11), about 0.955, while the share is 11
  // / 21 as before.
  expectPixels(drawFrame(), {{"half the way to the far plane", 37, 32, {244, 134, 0}}});
}

TEST_F(ConventionsTest, ClockwiseTrianglesAreFronts) {
  Camera& camera = addCamera();
  // Puts a single triangle in the place of the quad's mesh. Its corners are bottom left, top left
  // and bottom right, so 0, 1, 2 runs clockwise as the camera sees it.
  const auto triangle = [](float x, std::vector<int32_t> order) {
    Mesh* mesh = create<Mesh>();
    mesh->setPositions({{-1, -1, 0}, {-1, 1, 0}, {1, -1, 0}});
    mesh->setTriangles(order);
    MeshRenderer& r = addQuad({x, 0, 0}, {1, 1}, kWhite);
    r.object().get<MeshFilter>()->setSharedMesh(mesh);
    return &r.transform();
  };
  Transform* clockwise = triangle(-2, {0, 1, 2});
  triangle(2, {0, 2, 1});
  expectEverywhere(camera, {{"clockwise", 12, 28, kWhite}, {"counter-clockwise", 44, 28, kBlack}});
  // A negative scale turns the corners the other way round on the screen, yet the figure must
  // still show. The side that is left out therefore has to change for mirrored objects.
  clockwise->setLocalScale({-1, 1, 1});
  expectPixels(drawFrame(), {{"mirrored", 19, 28, kWhite}});
}

TEST_F(ConventionsTest, TheFirstRowOfAPictureIsTheBottomOne) {
  Camera& camera = addCamera();
  const std::vector<Color32> corners = {kRed, kGreen, kBlue, kWhite};
  const Ref<Texture2D> made = create<Texture2D>(2, 2);
  made->setPixels32(corners);
  made->apply();
  Picture picture{2, 2, {}};
  for (const Color32& c : corners) picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, c.a});
  // The same four corners go through PNG and back, so encoding and decoding together must keep the
  // bottom row first.
  const Ref<Texture2D> read = Texture2D::fromPicture(decodePicture(encodePng(picture)));
  for (const auto& [texture, x] : {std::pair{made, -2.0f}, {read, 2.0f}}) {
    // Without mixing between texels, each fills 16 by 32 pixels with one flat colour.
    texture->setFilterMode(FilterMode::Point);
    addQuad({x, 0, 0}, {4, 8}, kWhite).sharedMaterial()->setMainTexture(texture.get());
  }
  expectEverywhere(camera, {{"made: bottom left", 4, 4, kRed},
                            {"bottom right", 28, 4, kGreen},
                            {"top left", 4, 60, kBlue},
                            {"top right", 28, 60, kWhite},
                            {"from a file: bottom left", 36, 4, kRed},
                            {"bottom right", 60, 4, kGreen},
                            {"top left", 36, 60, kBlue},
                            {"top right", 60, 60, kWhite}});
}

TEST_F(ConventionsTest, RectanglesCountFromTheBottomLeft) {
  Camera& camera = addCamera();
  camera.background = {1, 0, 0, 1};
  // Half of 64 by a quarter of 64 makes 32 by 16 pixels, so 32 across and 16 up are the first ones
  // outside.
  camera.setViewport({0, 0, 0.5f, 0.25f});
  expectEverywhere(camera, {{"its corner", 0, 0, kRed},
                            {"the opposite one", 31, 15, kRed},
                            {"beside it", 32, 8, kBlack},
                            {"above it", 8, 16, kBlack}});
}

TEST_F(ConventionsTest, ValuesAreBlendedAsTheyAreStored) {
  Camera& camera = addCamera();
  const Ref<Texture2D> texture = create<Texture2D>(1, 1);
  const Color32 texel{100, 100, 100, 255};
  texture->setPixels32({&texel, 1});
  texture->apply();
  // Alpha 128 over black gives 128. Blending in linear light and converting back would give about
  // 188.
  addQuad({-2, 0, 0}, {2, 2}, {255, 255, 255, 128}, kClear);
  addQuad({2, 0, 0}, {2, 2}, kWhite).sharedMaterial()->setMainTexture(texture.get());
  expectEverywhere(camera, {{"half white over black", 16, 32, {128, 128, 128}}, {"a texel", 48, 32, {100, 100, 100}}});

  // A half-clear figure drawn into a clear texture, and that over grey, is the figure over grey.
  const Ref<RenderTexture> target = create<RenderTexture>(side, side, 24);
  camera.setTarget(target.get());
  camera.background = {0, 0, 0, 0};
  addQuad({0, -3, 0}, {2, 2}, {0, 0, 255, 128}, kClear);
  // Draws at once, because the target is read before the next frame.
  camera.render();
  const Color32 solid = pixel(readTarget(*target), 48, 32), half = pixel(readTarget(*target), 32, 8);
  EXPECT_EQ(solid.a, 255);
  // Alpha must not be blended like a colour: that would leave 128 * 128 / 255, about 64, and too
  // much would shine through when the texture is laid over something.
  EXPECT_NEAR(half.a, 128, tolerance);
  camera.setTarget(nullptr);
  camera.background = {0.5f, 0.5f, 0.5f, 1};
  // The grey counts by what alpha leaves: 128 * 127 / 255 = 63, so blue is expected at about 128 +
  // 63 = 191.
  const int under = 128 * (255 - half.a) / 255;  // its colours hold their alpha already
  expectPixels(drawFrame(), {{"the same", 32, 8, {uint8_t(half.r + under), uint8_t(under), uint8_t(half.b + under)}}});
}

}  // namespace
}  // namespace platform
