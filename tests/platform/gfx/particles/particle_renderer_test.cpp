/*
 * Draws particle systems through a camera and compares single pixels of the picture with expected
 * colours. A four-coloured texture shows not just where a particle is but also how it is turned or
 * mirrored. Most of the work follows one path: addOne() sets up a system, the test changes it,
 * advance() lets the burst fire, and drawFrame() gives the picture to look at. What shapes a
 * particle at birth therefore has to be set before advance(), while render settings and the
 * particles themselves can still change between two pictures. The campfire at the end puts several
 * systems into one perspective view.
 */
#include "platform/gfx/particles/particle_renderer.h"

#include <cmath>

#include "platform/gfx/particles/particle_system.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

constexpr const char* kBlended = "varnel/particle/particle_alpha_color_vertex_colored";

class ParticleRendererTest : public SceneTest {
 protected:
  // A picture of four colours: red at the top left, green beside it, blue and white below.
  static Ref<Material> fourColours() {
    const Ref<Texture2D> texture = create<Texture2D>(2, 2);
    // Rows run from the bottom up, so blue and white, which come first, end up below red and
    // green.
    const Color32 pixels[] = {kBlue, kWhite, kRed, kGreen};
    Color32 solid[4];
    // Alpha is forced to 255, whatever the colour constants hold, so that blending can't mix in
    // the background.
    for (int i = 0; i < 4; ++i) solid[i] = {pixels[i].r, pixels[i].g, pixels[i].b, 255};
    texture->setPixels32(solid);
    texture->setFilterMode(FilterMode::Point);
    texture->apply();
    const Ref<Material> m = create<Material>(Shader::find(kBlended));
    m->setMainTexture(texture.get());
    return m;
  }

  // One particle of size 4 in the middle, on its way to the upper right.
  static ParticleSystem& addOne() {
    ParticleSystem& s = SceneObject::make("effect")->add<ParticleSystem>();
    // Far longer than a test advances, so the particle can't die before it is drawn.
    s.main.startLifetime = 100;
    s.main.startSpeed = 0;
    s.main.startSize.x = 4;
    s.shape.enabled = false;
    s.emission.rateOverTime = 0;
    // One particle at time 0; with the rate at 0 no other joins it.
    s.emission.bursts = {{0, 1, 1}};
    s.renderer().setSharedMaterial(fourColours().get());
    // Size 4 fills half the picture's height, so the limit is lifted well out of the way.
    s.renderer().maxParticleSize = 9;
    return s;
  }
};

// The camera shows 8 pixels to a unit, so a billboard of size 4 covers pixels 16 to 48, and 17 and
// 46 lie just inside. Seen 30 degrees from above, an upright square shrinks by cos 30 = 0.866 to
// about 28 pixels, from 18 to 46, and a flat one by sin 30 = 0.5 to 16 pixels, from 24 to 40. The
// black pixels lie just outside these edges and catch a particle that is too large.
TEST_F(ParticleRendererTest, APictureForEachMode) {
  Camera& camera = addCamera();
  camera.transform().setPosition({0, 5, -8.66f});  // looks down by 30 degrees
  camera.transform().lookAt({0, 0, 0});
  const struct {
    const char* what;
    void (*set)(ParticleSystem&, ParticleRenderer&);
    std::vector<Pixel> pixels;
  } cases[] = {
      {"billboard",
       [](ParticleSystem&, ParticleRenderer&) {},
       {{"its corner", 17, 46, kRed}, {"the opposite one", 46, 17, kWhite}, {"above", 32, 49, kBlack}}},
      {"billboard, turned",
       [](ParticleSystem& s, ParticleRenderer&) { s.main.startRotation.z = 1.5708f; },
       {{"its first corner went to the left", 17, 17, kRed}, {"the opposite one", 46, 46, kWhite}}},
      {"billboard, turned, and made narrow with its object",
       [](ParticleSystem& s, ParticleRenderer&) {
         s.main.startRotation.z = 1.5708f;
         // The object's scale acts after the particle's own turn: the picture gets narrow across
         // the screen, 24 to 40, and keeps its full height.
         s.transform().setLocalScale({0.5f, 1, 1});
       },
       {{"its first corner went to the left", 25, 17, kRed},
        {"the opposite one", 38, 46, kWhite},
        {"beside", 20, 32, kBlack}}},
      {"billboard, moved by its pivot",
       [](ParticleSystem&, ParticleRenderer& r) {
         // The pivot counts in particle sizes: half of 4 units is 16 pixels to the right, so the
         // square now covers 32 to 64.
         r.pivot = {0.5f, 0, 0};
       },
       {{"left", 33, 46, kRed}, {"right", 62, 46, kGreen}, {"where it was", 30, 46, kBlack}}},
      {"billboard, a quarter of the picture at most",
       [](ParticleSystem&, ParticleRenderer& r) { r.maxParticleSize = 0.25f; },
       {{"its corner", 25, 38, kRed}, {"above", 32, 41, kBlack}}},
      {"billboard along the world's axes",
       [](ParticleSystem&, ParticleRenderer& r) { r.alignment = ParticleAlignment::World; },
       {{"its corner", 17, 44, kRed}, {"above", 32, 47, kBlack}}},
      {"stretched",
       [](ParticleSystem& s, ParticleRenderer& r) {
         r.renderMode = ParticleRenderMode::Stretched;
         r.lengthScale = 0.5f;
         r.velocityScale = 2;
         s.main.startSize.x = 2;
         s.main.startSpeed = 3;
         // Turns the object's forward axis z to the world's x, so the particle flies to the right.
         // The top row of the picture, red and green, then lies ahead, and blue behind. With
         // pixels 6 and 58 both covered, it is more than 6 units long, though its size is 2.
         s.transform().setEuler({0, 90, 0});
       },
       {{"ahead", 58, 38, kRed},
        {"its other side", 58, 26, kGreen},
        {"behind", 6, 38, kBlue},
        {"above", 32, 42, kBlack}}},
      {"flat",
       [](ParticleSystem&, ParticleRenderer& r) { r.renderMode = ParticleRenderMode::Horizontal; },
       {{"its corner", 17, 38, kRed}, {"the opposite one", 46, 25, kWhite}, {"above", 32, 42, kBlack}}},
      {"flat, stretched with its object",
       [](ParticleSystem& s, ParticleRenderer& r) {
         r.renderMode = ParticleRenderMode::Horizontal;
         s.transform().setEuler({0, 90, 0});
         // After the turn the local z axis lies along the screen's width, so 0.5 halves the width.
         // The 3 acts along y, at right angles to the flat particle, and must not show.
         s.transform().setLocalScale({1, 3, 0.5f});
       },
       {{"its corner", 25, 38, kRed}, {"the opposite one", 38, 25, kWhite}, {"beside", 22, 32, kBlack}}},
      {"upright",
       [](ParticleSystem&, ParticleRenderer& r) { r.renderMode = ParticleRenderMode::Vertical; },
       {{"its corner", 17, 44, kRed}, {"the opposite one", 46, 19, kWhite}, {"above", 32, 47, kBlack}}},
      {"mesh",
       [](ParticleSystem& s, ParticleRenderer& r) {
         r.renderMode = ParticleRenderMode::Mesh;
         r.alignment = ParticleAlignment::Local;
         r.mesh = &sharedMesh(Shape::Quad);
         s.transform().setLocalScale({0.5f, 1, 1});
       },
       {{"its corner", 25, 44, kRed}, {"the opposite one", 38, 19, kWhite}, {"beside", 22, 32, kBlack}}},
      {"mesh, mirrored with its object",
       [](ParticleSystem& s, ParticleRenderer& r) {
         r.renderMode = ParticleRenderMode::Mesh;
         r.alignment = ParticleAlignment::Local;
         r.mesh = &sharedMesh(Shape::Quad);
         // Left and right change places, so red moves to the right. Mirroring also reverses the
         // winding of the triangles, which must not make the quad disappear.
         s.transform().setLocalScale({-0.5f, 1, 1});
       },
       {{"its corner", 38, 44, kRed}, {"the opposite one", 25, 19, kWhite}, {"beside", 22, 32, kBlack}}},
      {"mesh that flies straight up",
       [](ParticleSystem& s, ParticleRenderer& r) {
         r.renderMode = ParticleRenderMode::Mesh;
         r.alignment = ParticleAlignment::Velocity;
         r.mesh = &sharedMesh(Shape::Quad);
         // Enough to give a direction, but in 0.001 seconds the particle moves by far less than a
         // pixel.
         s.main.startSpeed = 0.001f;
         // Straight up is the awkward direction: the world's up axis is parallel to it and can't
         // settle how the quad is turned about its way.
         s.transform().setEuler({-90, 0, 0});
       },
       {{"its corner", 46, 38, kRed}, {"the opposite one", 17, 25, kWhite}, {"above", 32, 42, kBlack}}},
      {"billboard, turned the way it flies",
       [](ParticleSystem& s, ParticleRenderer&) {
         // Replaces the whole module, including the enabled = false from addOne(). The speed is
         // still 0, so the turn has to come from the direction of emission and not from the
         // velocity.
         s.shape = {.radius = 0, .angle = 0, .alignToDirection = true};
         s.transform().setEuler({-90, 0, 0});
       },
       {{"its corner", 17, 25, kRed}, {"the opposite one", 46, 38, kWhite}, {"above", 32, 42, kBlack}}},
      {"none",
       [](ParticleSystem&, ParticleRenderer& r) { r.renderMode = ParticleRenderMode::None; },
       {{"nothing", 30, 34, kBlack}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ParticleSystem& s = addOne();
    c.set(s, s.renderer());
    s.advance(0.001f);
    expectPixels(drawFrame(), c.pixels);
    // Without this the particle would still be there in the next case's picture.
    destroyNow(&s.object());
  }
}

TEST_F(ParticleRendererTest, NearOnesCoverFarOnesAndSheetsShowTheirPart) {
  addCamera();
  ParticleSystem& s = addOne();
  s.emission.bursts = {{0, 2, 2}};
  // Two by two tiles make each particle show a single colour. Tile 0 is the top left one, so both
  // start out red.
  s.textureSheet = {.enabled = true, .tilesX = 2, .tilesY = 2, .frameOverTime = 0, .startFrame = 0};
  s.advance(0.001f);
  // Particle 0 is the older one and now also the nearer one; particle 1 turns black. Each order
  // thus shows in the colour of the middle pixel.
  s.particles()[0].position.z = -1;
  s.particles()[1].color = {0, 0, 0, 255};
  expectPixels(drawFrame(), {{"the younger one", 32, 32, kBlack}});
  s.renderer().sortMode = ParticleSort::Distance;
  expectPixels(drawFrame(), {{"the nearer one", 32, 32, kRed}});
  s.renderer().sortMode = ParticleSort::YoungestInFront;
  expectPixels(drawFrame(), {{"the younger one", 32, 32, kBlack}});
  s.renderer().sortMode = ParticleSort::OldestInFront;
  expectPixels(drawFrame(), {{"the older one", 32, 32, kRed}});
  // 0.75 of four tiles is tile 3, the white one at the bottom right. The older particle is still
  // in front, and its own colour leaves the white as it is.
  s.textureSheet.startFrame = 0.75f;
  expectPixels(drawFrame(), {{"the last picture", 32, 32, kWhite}});
}

TEST_F(ParticleRendererTest, ShadersReadCustomValues) {
  addCamera();
  ParticleSystem& s = addOne();
  s.renderer().sharedMaterial()->setShader(Shader::find("varnel/particle/particle_alpha_dissolution"));
  s.renderer().customStream = true;
  s.advance(0.001f);
  expectPixels(drawFrame(), {{"whole", 30, 34, kRed}});
  // With the custom stream on, the shader takes this value from the particle: at 0 the picture is
  // whole, at 1 nothing is left of it.
  s.particles()[0].custom.x = 1;
  expectPixels(drawFrame(), {{"dissolved", 30, 34, kBlack}});
}

TEST_F(ParticleRendererTest, ACampfire) {
  setResolution(480, 270, false);
  Camera& camera = addCamera();
  camera.orthographic = false;
  camera.fieldOfView = 45;
  camera.background = {0.05f, 0.06f, 0.12f, 1};
  camera.transform().setPosition({0, 2, -6});
  camera.transform().lookAt({0, 1.3f, 0});
  add(Shape::Cube, {0, -0.5f, 4}, {14, 1, 12}, material({52, 60, 44}));

  // A soft round spot.
  constexpr int n = 32;
  std::vector<Color> spot;
  for (int i = 0; i < n * n; ++i) {
    // Texel centres mapped to -1 to 1: column 0 gives 0.5 * 2 / 32 - 1 = -0.969.
    const float x = (float(i % n) + 0.5f) * 2 / n - 1, y = (float(i / n) + 0.5f) * 2 / n - 1;
    const float a = std::max(0.0f, 1 - std::sqrt(x * x + y * y));
    // A smooth step from rim to middle: halfway out a is 0.5, and so is the alpha. In the corners
    // a is held at 0.
    spot.push_back({1, 1, 1, a * a * (3 - 2 * a)});
  }
  const Ref<Texture2D> soft = create<Texture2D>(n, n);
  soft->setPixels(spot);
  soft->apply();

  const auto effect = [&](const char* shader, Vec3 at) -> ParticleSystem& {
    ParticleSystem& s = SceneObject::make("effect")->add<ParticleSystem>();
    s.transform().setPosition(at);
    s.transform().setEuler({-90, 0, 0});  // upwards
    // Starts the effect as if it had been running for a while, so one short advance() is enough
    // for a full fire.
    s.main.prewarm = true;
    // A fixed seed gives the same picture on each run.
    s.main.useAutoRandomSeed = false;
    const Ref<Material> m = create<Material>(Shader::find(shader));
    m->setMainTexture(soft.get());
    s.renderer().setSharedMaterial(m.get());
    return s;
  };
  const Gradient fade({{0, Color::white()}}, {{0, 0}, {0.2f, 1}, {1, 0}});

  ParticleSystem& smoke = effect(kBlended, {0, 1.2f, 0.1f});
  smoke.main.startLifetime = {3, 4};
  smoke.main.startSpeed = 0.7f;
  smoke.main.startSize.x = {0.8f, 1.2f};
  smoke.main.startColor = {{0.15f, 0.15f, 0.17f, 0.35f}, {0.3f, 0.28f, 0.28f, 0.35f}};
  smoke.emission.rateOverTime = 14;
  smoke.shape = {.radius = 0.15f, .angle = 12};
  // A wind along the world's x axis that grows from 0 to 0.6 over a particle's life, however the
  // object is turned.
  smoke.velocityOverLifetime = {true, ParticleSpace::World, {0.6f, Curve::line(0, 0, 1, 1)}, 0, 0};
  smoke.sizeOverLifetime = {true, {false, {2.2f, Curve::line(0, 0.3f, 1, 1)}}};
  smoke.colorOverLifetime = {true, fade};

  ParticleSystem& flames = effect("varnel/particle/particle_add_color_vertex_colored", {0, 0.3f, 0});
  flames.main.startLifetime = {0.6f, 1.2f};
  flames.main.startSpeed = {0.9f, 1.6f};
  flames.main.startSize.x = {0.5f, 0.9f};
  flames.emission.rateOverTime = 60;
  flames.shape = {.radius = 0.35f, .angle = 4};
  flames.sizeOverLifetime = {true, {false, {1, Curve::line(0, 1, 1, 0.15f)}}};
  flames.colorOverLifetime = {
      true, Gradient({{0, {1, 0.75f, 0.3f, 1}}, {0.5f, {1, 0.35f, 0.08f, 1}}, {1, {0.5f, 0.05f, 0, 1}}},
                     {{0, 0}, {0.15f, 0.5f}, {1, 0}})};

  ParticleSystem& sparks = effect("varnel/particle/particle_add_color_vertex_colored", {0, 0.2f, 0});
  // Sparks keep their places in the world once they are born.
  sparks.main.simulationSpace = ParticleSpace::World;
  sparks.main.startLifetime = {0.8f, 1.6f};
  sparks.main.startSpeed = {2, 4.5f};
  sparks.main.startSize.x = {0.03f, 0.05f};
  sparks.main.startColor = Color{1, 0.7f, 0.3f, 1};
  sparks.main.gravityModifier = 0.35f;
  sparks.emission.rateOverTime = 35;
  sparks.shape = {.radius = 0.2f, .angle = 25};
  sparks.renderer().renderMode = ParticleRenderMode::Stretched;
  sparks.renderer().velocityScale = 0.05f;

  for (ParticleSystem* s : {&smoke, &flames, &sparks}) s->advance(0.01f);
  const Picture picture = drawFrame();
  const Color32 fire = pixel(picture, 240, 80), night = pixel(picture, 20, 240);
  EXPECT_GT(fire.r, 200);
  // Additive flames that pile up to white would pass the test for red alone; this one asks for a
  // warm colour.
  EXPECT_GT(fire.r, fire.b + 60);
  // The background in bytes: 0.05, 0.06 and 0.12 times 255 round to 13, 15 and 31. No particle may
  // reach this corner.
  expectPixels(picture, {{"the night sky", 20, 240, {13, 15, 31}}});
  EXPECT_EQ(night.a, 255);
}

}  // namespace
}  // namespace platform
