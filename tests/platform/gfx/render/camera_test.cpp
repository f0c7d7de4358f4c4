/*
 * Checks where a camera puts things and what it leaves on the screen, from the bare conversion of
 * points to whole drawn frames. A test adds cameras and figures, changes fields or calls setters,
 * then reads back numbers or the pixels of drawFrame. Except in the last test, the expected values
 * rest on a screen of 64 by 64 pixels and a camera at z = -5 with its near plane 1 away. Steps
 * within a test build on each other, as settings made for one frame still hold in the next.
 */
#include "platform/gfx/render/camera.h"

#include "platform/base/geometry.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/render/samples.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

// Allows 0.001 for each part, since the way through matrices and back rounds.
void expectNear(Vec3 is, Vec3 wanted, const char* what) {
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(is[i], wanted[i], 1e-3f) << what << ", part " << i;
}

class CameraTest : public SceneTest {};

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
  Camera& camera = addCamera();
  // The lower right quarter, 32 pixels wide and high with its middle at (48, 16), so a conversion
  // that forgets the rectangle's corner or size fails.
  camera.setViewport({0.5f, 0, 0.5f, 0.5f});
  const struct {
    const char* what;
    bool orthographic;
    // The screen's z is the distance in front of the camera, not a depth from 0 to 1. The flat
    // view is 8 units high, here 32 pixels, so {2, 4, 1} lands at 48 + 2 * 4 = 56 and 16 + 4 * 4 =
    // 32, at distance 1 + 5 = 6. In perspective, half the height at distance 5 is 5 * tan 30,
    // hence 0.57735.
    Vec3 world, screen;
  } cases[] = {
      {"middle", true, {0, 0, 0}, {48, 16, 5}},
      {"right and up", true, {2, 4, 1}, {56, 32, 6}},
      {"middle", false, {0, 0, 4}, {48, 16, 9}},
      {"top edge at 60 degrees", false, {0, 5 * 0.57735f, 0}, {48, 32, 5}},
      {"left", false, {-2.5f * 0.57735f, 0, 0}, {40, 16, 5}},
  };
  for (const auto& c : cases) {
    camera.orthographic = c.orthographic;
    expectNear(camera.worldToScreen(c.world), c.screen, c.what);
    expectNear(camera.screenToWorld(c.screen), c.world, c.what);
    const Ray ray = camera.rayThrough({c.screen.x, c.screen.y});
    // Follows the ray to the plane z of the point. The division works because the camera looks
    // along z here.
    const float along = (c.world.z - ray.origin.z) / ray.direction.z;
    expectNear(ray.origin + ray.direction * along, c.world, c.what);
    EXPECT_NEAR(ray.origin.z, -4, 1e-3f) << "begins on the near plane";
  }
  EXPECT_LT(camera.worldToViewport({0, 0, -9}).z, 0) << "behind the camera";
  // A quarter turn about y makes the camera look along +x, so the point 4 to its right is straight
  // ahead at distance 4. A scale taken into the view would change that distance.
  camera.transform().setEuler({0, 90, 0});
  camera.transform().setLocalScale({3, 3, 3});
  expectNear(camera.worldToViewport({4, 0, -5}), {0.5f, 0.5f, 4}, "turned to the right; its size means nothing");
}

TEST_F(CameraTest, EdgesAreSmoothWhereItIsAllowed) {
  Camera& camera = addCamera();
  // The turned edges cut through pixels. Those of the upright quad fall on whole ones, 24 to 56
  // across, and add nothing to the count.
  addQuad({0, 0, 0}, {4, 4}, kRed).transform().setEuler({0, 0, 20});
  addQuad({1, 0, 1}, {4, 4}, kRed);  // behind it: depth is kept for every sample
  // Counts the pixels whose red is neither nearly full nor nearly none, four bytes a pixel. Red on
  // black gives such values where an edge covers part of a pixel.
  const auto mixed = [](const Picture& picture) {
    int count = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) count += picture.pixels[i] > 40 && picture.pixels[i] < 215;
    return count;
  };
  EXPECT_EQ(mixed(drawFrame()), 0);
  camera.msaa = true;
  camera.depthTextureMode = 1;
  everywhere(camera, [&](const Picture& picture) {
    EXPECT_GT(mixed(picture), 30);
    expectPixels(picture, {{"whole inside", 32, 32, kRed}, {"nothing outside", 4, 4, kBlack}});
  });
  // The camera still asks for msaa, but the wish has no effect while samples are not allowed. They
  // are allowed again at once, as the smoothing below depends on them.
  allowSamples(false);
  EXPECT_EQ(mixed(drawFrame()), 0);
  allowSamples(true);

  // One that draws over others keeps their picture.
  camera.msaa = false;
  // Mask 2 is the bit of layer 1, so this camera now draws the small quad alone, and the second
  // one draws the big ones on layer 0.
  camera.cullingMask = 2;
  addQuad({-3, -2, 0}, {1, 1}, kRed).object().setLayer(1);
  Camera& over = addCamera(1);
  over.cullingMask = 1;
  over.clearMode = ClearMode::Depth;
  EXPECT_EQ(mixed(drawFrame()), 0);
  over.msaa = true;
  const Picture picture = drawFrame();
  EXPECT_GT(mixed(picture), 30);
  expectPixels(picture, {{"over it", 32, 32, kRed}, {"below it", 8, 16, kRed}, {"nothing", 8, 48, kBlack}});
}

TEST_F(CameraTest, RectanglesAspectAndProjection) {
  Camera& camera = addCamera();
  EXPECT_EQ(camera.aspect(), 1);
  // Shares of 64 pixels: 0.25 * 64 = 16 and 0.5 * 64 = 32. The aspect follows as 32 / 16 = 2.
  camera.setViewport({0.25f, 0.5f, 0.5f, 0.25f});
  EXPECT_EQ(camera.pixelRect(), (Rect{16, 32, 32, 16}));
  EXPECT_EQ(camera.aspect(), 2);
  camera.setPixelRect({8, 8, 16, 32});
  EXPECT_EQ(camera.viewport(), (Rect{0.125f, 0.125f, 0.25f, 0.5f}));
  const Ref<RenderTexture> wide = create<RenderTexture>(128, 32);
  camera.setTarget(wide.get());
  // With a target the shares refer to its size, so the full rectangle has the aspect 128 / 32 = 4.
  camera.setViewport({0, 0, 1, 1});
  EXPECT_EQ(camera.aspect(), 4);
  camera.setAspect(1.5f);
  EXPECT_EQ(camera.aspect(), 1.5f);

  const Mat4 own = scaling({2, 2, 2});
  camera.setProjection(own);
  // A projection given by hand stays until resetProjection, even when the field of view changes.
  camera.fieldOfView = 20;
  EXPECT_EQ(camera.projection(), own);

  Camera& copy = addCamera();
  // Switched off first, to show that copyFrom takes over the settings but not whether the camera
  // is enabled.
  copy.setEnabled(false);
  copy.copyFrom(camera);
  EXPECT_EQ(copy.target(), wide.get());
  EXPECT_EQ(copy.projection(), own);
  EXPECT_EQ(copy.fieldOfView, 20);
  EXPECT_FALSE(copy.enabled());
  camera.resetProjection();
  EXPECT_NE(camera.projection(), own);
}

TEST_F(CameraTest, ViewportsCountFromTheBottomLeft) {
  Camera& camera = addCamera();
  camera.background = {1, 0, 0, 1};
  camera.setViewport({0, 0, 0.5f, 0.25f});
  Camera& beside = addCamera(1);
  beside.background = {0, 1, 0, 1};
  // 0.333 * 64 is about 21.3, so the rectangle ends at 53.3: pixel 52 is the last one filled.
  beside.setViewport({0.5f, 0, 0.333f, 0.25f});
  Camera& nothing = addCamera(2);
  // An empty rectangle must leave the screen alone, though this camera draws last.
  nothing.setViewport({0, 0, 0, 0});
  expectPixels(drawFrame(), {{"its corner", 0, 0, kRed},
                             {"the opposite one", 31, 15, kRed},
                             {"its neighbour", 32, 15, kGreen},
                             {"above", 31, 16, kBlack},
                             {"the neighbour's end", 52, 8, kGreen},
                             {"beyond", 53, 8, kBlack}});
}

TEST_F(CameraTest, DrawInAscendingDepthAndTheMainOneIsTheFirstTagged) {
  // Made out of order: -1.5 goes first, and the two at -1 keep the order in which they were made.
  Camera& second = addCamera(-1);
  Camera& first = addCamera(-1.5f);
  Camera& last = addCamera(-1);
  EXPECT_EQ(Camera::all(), (std::vector<Camera*>{&first, &second, &last}));
  EXPECT_EQ(Camera::main(), nullptr);
  // The later camera is tagged first, so main() can't go by the time of tagging. It follows the
  // order of all() and passes over disabled cameras.
  last.object().setTag("MainCamera");
  second.object().setTag("MainCamera");
  EXPECT_EQ(Camera::main(), &second);
  second.setEnabled(false);
  EXPECT_EQ(Camera::main(), &last);
}

TEST_F(CameraTest, BackdropsStandBehindOrBeforeEverything) {
  Camera& camera = addCamera();
  const Ref<Texture2D> movie = create<Texture2D>(1, 1);
  const Color32 blue{0, 0, 255, 255};
  movie->setPixels32({&blue, 1});
  movie->apply();
  addQuad({0, 0, 9}, {2, 2}, kRed);
  camera.setBackdrop(movie.get(), false);
  expectPixels(drawFrame(), {{"the movie", 4, 4, kBlue}, {"before it", 32, 32, kRed}});
  camera.setBackdrop(movie.get(), true);
  expectPixels(drawFrame(), {{"behind it", 32, 32, kBlue}});
  camera.setBackdrop(nullptr, false);
  expectPixels(drawFrame(), {{"gone", 4, 4, kBlack}});
}

TEST_F(CameraTest, ALitSquareUnderTheSky) {
  setResolution(480, 270, false);
  Camera& camera = addCamera();
  camera.orthographic = false;
  camera.clearMode = ClearMode::Sky;
  camera.farPlane = 200;
  camera.transform().setPosition({-6, 5, -11});
  camera.transform().lookAt({0, 0.5f, 0});
  RenderSettings& s = renderSettings();
  s.skybox = create<Material>(Shader::find("varnel/sky/gradient"));
  s.ambientMode = AmbientMode::ThreeColors;
  s.ambientSky = {0.45f, 0.5f, 0.6f, 1};
  s.ambientEquator = {0.3f, 0.3f, 0.35f, 1};
  s.ambientGround = {0.15f, 0.12f, 0.1f, 1};
  s.fog = true;
  s.fogMode = FogMode::Linear;
  s.fogStart = 15;
  s.fogEnd = 70;
  s.fogColor = {0.73f, 0.83f, 0.9f, 1};

  const auto light = [](LightType type, Vec3 at, Vec3 turned, Color color) -> Light& {
    SceneObject* object = SceneObject::make("light");
    object->transform().setPosition(at);
    object->transform().setEuler(turned);
    Light& l = object->add<Light>();
    l.type = type;
    l.color = color;
    return l;
  };
  light(LightType::Directional, {}, {50, 40, 0}, {0.6f, 0.55f, 0.45f, 1});
  light(LightType::Point, {2.5f, 1, -2.5f}, {}, {1, 0.3f, 0.1f, 1}).range = 4;
  light(LightType::Point, {-4, 1, 0}, {}, {0, 1, 0, 1}).mask = 0;

  const Ref<Texture2D> tiles = create<Texture2D>(2, 2);
  const Color32 light1{235, 225, 205, 255}, dark{170, 160, 140, 255};
  const Color32 pattern[] = {light1, dark, dark, light1};
  tiles->setPixels32(pattern);
  tiles->setFilterMode(FilterMode::Point);
  tiles->apply();
  const Ref<Material> ground = material(kWhite, "varnel/lit/diffuse");
  ground->setMainTexture(tiles.get());
  // 40 repeats over 160 units make one every 4 units, so the two ground points compared below, 4
  // apart in z, have the same tile colour.
  ground->setTextureScale(propertyId("_MainTex"), {40, 40});
  add(Shape::Quad, {0, 0, 0}, {160, 160, 1}, ground).transform().setEuler({90, 0, 0});
  for (int i = 0; i < 5; ++i) {
    const Ref<Material> m =
        material(i % 2 ? Color32{200, 90, 60, 255} : Color32{90, 130, 200, 255}, "varnel/lit/diffuse");
    add(Shape::Cube, {float(i) * 2.5f - 5, 0.75f, float(i * i)}, {1.5f, 1.5f, 1.5f}, m)
        .transform()
        .setEuler({0, float(i) * 20, 0});
  }
  const Ref<Material> figure = material({250, 220, 120, 255});
  // The first three parts are the way the shadow falls, the last the height of the ground. From
  // the figure's middle (0.5, 1, -3) this leads to (1.5, 0, -3.4), the point measured below.
  figure->setVector("_SDirection", {1, -1, -0.4f, 0});
  add(Shape::Cube, {0.5f, 1, -3}, {0.6f, 2, 0.6f}, figure);

  const Picture picture = drawFrame();
  expectPixels(picture, {});
  const auto at = [&](const Picture& in, Vec3 world) {
    const Vec3 p = camera.worldToScreen(world);
    return pixel(in, int(p.x), int(p.y));
  };
  EXPECT_GT(pixel(picture, 240, 269).b, pixel(picture, 240, 269).r) << "blue sky";
  // The first point is 1 below the lamp. The second is sqrt(1 + 16), about 4.1, away and so just
  // outside the range of 4.
  EXPECT_GT(at(picture, {2.5f, 0, -2.5f}).r, at(picture, {2.5f, 0, -6.5f}).r + 20) << "light of the lamp";
  figure->setPassEnabled("SHADOW", false);
  const Vec3 behindFigure(1.5f, 0, -3.4f);
  // The picture kept from before has the shadow, the one drawn here has none. A shadow leaves 0.65
  // of the colour.
  EXPECT_NEAR(at(picture, behindFigure).g, at(drawFrame(), behindFigure).g * 0.65f, 3) << "its shadow";
}

}  // namespace
}  // namespace platform
