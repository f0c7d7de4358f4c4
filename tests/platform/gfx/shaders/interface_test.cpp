/*
 * Pins down what the interface shaders expect of their input by drawing flat widgets and comparing
 * pixels with colours worked out by hand. A rectangle becomes a mesh with a material, which can
 * still be changed until the frame is drawn. The widgets of a test lie side by side, so one
 * picture covers them all. Much of the input is coded into ordinary values: clip regions into
 * vectors, flags into texture coordinates, a font's channel into the widget's colour.
 */
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

class InterfaceTest : public ShaderTest {
 protected:
  // A widget from its lower left to its upper right corner, as panels build them. One unit is 8 pixels.
  struct Widget {
    Vec2 from, to;
    Color color = Color::white();
    float v = 0;
    std::vector<Vec4> uv2 = {};
  };
  // Corners go lower left, upper left, upper right, lower right; `uv2` must hold four entries in
  // this order. `v` shifts the texture coordinates by whole numbers, which some shaders read as a
  // flag.
  static Ref<Mesh> quad(const Widget& w) {
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions({{w.from.x, w.from.y, 0}, {w.from.x, w.to.y, 0}, {w.to.x, w.to.y, 0}, {w.to.x, w.from.y, 0}});
    mesh->setUVs(0, std::vector<Vec2>{{0, w.v}, {0, w.v + 1}, {1, w.v + 1}, {1, w.v}});
    mesh->setColors(std::vector<Color>(4, w.color));
    if (!w.uv2.empty()) mesh->setUVs(1, w.uv2);
    mesh->setTriangles(std::vector<int32_t>{2, 1, 0, 0, 3, 2});
    return mesh;
  }
  // The renderer holds the material, so the reference stays good after the local Ref is gone.
  static Material& draw(const char* shader, const Widget& w, Texture* texture = nullptr) {
    return *show(quad(w), shade(shader, texture)).sharedMaterial();
  }
};

TEST_F(InterfaceTest, PanelsCutTheirWidgetsOff) {
  addCamera();
  // Four widgets of 4 x 4 units; each region is half as wide as its widget.
  const auto region = [](Material& m, const char* number, Vec2 center, Vec2 half, Vec2 sharpness, float turn = 0) {
    // Scale and offset take the region to -1..1: with centre -2 and half width 1, x = -3 gives -3
    // + 2 = -1 and x = -1 gives 1.
    m.setVector(std::string("_ClipRange") + number, {-center / half, 1.0f / half});
    m.setVector(std::string("_ClipArgs") + number, {sharpness, std::sin(turn), std::cos(turn)});
  };
  const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
  // Two units wide with a soft border of one unit.
  region(draw("Hidden/Unlit/Transparent Colored 1", {{-4, 0}, {0, 4}, red}), "0", {-2, 2}, {1, 2}, {1, 1000});
  // Cut by the own panel to the left half, by an outer one to the lower half.
  Material& two = draw("Hidden/Unlit/Transparent Colored 2", {{0, 0}, {4, 4}, green});
  region(two, "0", {1, 2}, {1, 2}, {1000, 1000});
  region(two, "1", {2, 1}, {2, 1}, {1000, 1000});
  // A third one is turned by 45 degrees: a square on its corner.
  Material& three = draw("Hidden/Unlit/Text 3", {{-4, -4}, {0, 0}, blue});
  // The centre is given in the turned axes: the widget's middle, -2, -2, turned by 45 degrees is
  // 0, -2.83. The corners then reach 1.41 units from the middle, so pixel 25, 16, 1.19 to the
  // right, is inside; unturned, the square would end at 1.
  region(three, "2", Vec2(0, -2 * std::sqrt(2.0f)), Vec2(1), {1000, 1000}, 0.785398f);
  // A round mask.
  const auto mask = paint(32, [](Vec2 p) { return Color{1, 1, 1, glm::length(p - 0.5f) < 0.4f ? 1.0f : 0.0f}; });
  Material& masked = draw("Hidden/Unlit/Transparent Colored (TextureClip)", {{0, -4}, {4, 0}});
  // The region covers the whole widget, so only the mask cuts. Its circle has a radius of 0.4 * 4
  // = 1.6 units, and pixel 36, 4 is 2 units from the middle.
  region(masked, "0", {2, -2}, {2, 2}, {1000, 1000});
  for (const char* unused : {"1", "2"}) masked.setVector(std::string("_ClipArgs") + unused, {1, 1, 0, 1});
  masked.setTexture("_ClipTex", mask.get());

  expectSmallPixels(drawFrame(), {{"inside the soft border", 15, 48, {240, 0, 0}},
                                  {"on it", 10, 48, {80, 0, 0}},
                                  {"outside", 5, 48, kBlack},
                                  {"in both regions", 35, 36, kGreen},
                                  {"only in the own one", 35, 60, kBlack},
                                  {"only in the outer one", 60, 36, kBlack},
                                  {"the middle of the turned one", 16, 16, kBlue},
                                  {"its corner", 25, 16, kBlue},
                                  {"beside the corner", 24, 24, kBlack},
                                  {"in the mask", 48, 16, kWhite},
                                  {"outside the mask", 36, 4, kBlack}});
}

TEST_F(InterfaceTest, PicturesTextsAndLight) {
  Camera& camera = addCamera();
  camera.background = {0.25f, 0.25f, 0.25f, 1};
  const auto icon = paint(32, [](Vec2 p) {
    return glm::length(p - 0.5f) < 0.45f ? Color{0.3f + 0.4f * p.y, 0.3f, 0.5f, 1} : Color{0, 0, 0, 0};
  });
  const auto colors = plain({1, 0.5f, 0, 1}), alphas = plain({0.5f, 0.5f, 0.5f, 1});

  // Colours of streaks: red, then green, then blue; the corners are numbered by right and top.
  const auto packed = [](int r, int g, int b) { return float(r * 65536 + g * 256 + b); };
  std::vector<Vec4> light;
  // Top counts 1 and right 2, listed in the order of the quad's corners: lower left 0, upper left
  // 1, upper right 3, lower right 2.
  for (float corner : {0, 1, 3, 2}) light.push_back({corner, packed(255, 0, 0), packed(0, 255, 0), packed(0, 0, 255)});
  draw("Unlit/Transparent Colored UV EX", {{-4, 0}, {0, 4}, Color::white(), 0, light}, icon.get());
  draw("Unlit/T2/Transparent Colored_T2", {{0, 2}, {2, 4}}, colors.get()).setTexture("_MainTex_Alpha", alphas.get());
  draw("Unlit/T2/Transparent Colored_T2", {{2, 2}, {4, 4}}, colors.get());
  // A v from 20 on asks for grey: orange has a brightness of about 0.59, which gives 151.
  draw("Unlit/T2/Transparent Colored_T2", {{0, 0}, {2, 2}, Color::white(), 20}, colors.get());
  draw("Unlit/Transparent Colored Add", {{2, 0}, {4, 2}, {0, 0.5f, 0, 1}});

  // Four fonts in one texture: this one is in green. The text is orange.
  const auto fonts = plain({0, 0.5f, 0, 1});
  // Each part is stored as 0.49 times its value, and 0.51 more marks the channel that holds the
  // font. Half green becomes 0.245 + 0.51 = 0.755, and the text is still orange at full alpha. Two
  // lines on, the alpha of 1 marks the alpha channel instead.
  const Color orange{0.49f, 0.49f * 0.5f + 0.51f, 0, 0.49f};
  draw("Unlit/Transparent Packed", {{-4, -2}, {-2, 0}, orange}, fonts.get());
  draw("Unlit/Transparent Packed", {{-4, -4}, {-2, -2}, {0.49f, 0.49f * 0.5f, 0, 1}}, fonts.get());
  // A picture of figures holds its colours times its alpha; the widget's colour does not.
  const auto figures = plain({0.5f, 0, 0, 0.5f});
  draw("varnel/ui/photo", {{-2, -2}, {0, 0}}, figures.get());
  draw("varnel/ui/photo", {{-2, -4}, {0, -2}, {1, 1, 1, 0.5f}}, figures.get());
  // Here the widget's colour must be multiplied by its alpha beforehand, so all four parts are
  // halved. The result equals the half faded photo: 0.25 + 0.75 * 0.25 = 0.4375, or 112.
  draw("Unlit/Premultiplied Colored", {{0, -2}, {2, 0}, {0.5f, 0.5f, 0.5f, 0.5f}}, figures.get());
  // Brings the time to 1 second into a period of 6, so the streak is at a known place however much
  // time has passed. At 4 seconds the step is 1 - 4 + 6 = 3, to 7; the added 6 keeps it positive.
  passTime(1.0 - std::fmod(gameTime(), 6.0) + 6.0);
  expectSmallPixels(drawFrame(), {{"a red streak crosses the icon", 18, 48, {243, 77, 128}},
                                  {"alpha of its own", 40, 56, {160, 96, 32}},
                                  {"no alpha texture", 56, 56, {255, 128, 0}},
                                  {"grey", 40, 40, {151, 151, 151}},
                                  {"added", 56, 40, {64, 191, 64}},
                                  {"the packed font's green", 8, 24, {160, 96, 32}},
                                  {"its alpha", 8, 8, {255, 128, 0}},
                                  {"figures", 24, 24, {160, 32, 32}},
                                  {"half faded figures", 24, 8, {112, 48, 48}},
                                  {"premultiplied", 40, 24, {112, 48, 48}}});
}

TEST_F(InterfaceTest, EightTexturesInOneMesh) {
  addCamera();
  const Ref<Material> m = shade("Hidden/Merger/Transparent ColoredT2");
  const auto red = plain({1, 0, 0, 1}), glyph = plain({0, 0, 0, 0.5f}), blue = plain({0, 0, 1, 1});
  const auto half = plain({0.5f, 0, 0, 1});
  m->setMainTexture(red.get());
  m->setTexture("_Texture3", glyph.get());
  m->setTexture("_Texture8", blue.get());
  m->setTexture("_TextureAlpha8", half.get());
  // Texture coordinates say which texture, and whether it holds text.
  Ref<Mesh> mesh = create<Mesh>();
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  // Half of x is the texture's index: 4 means the third, 14 the eighth. For y, 2 means text and 20
  // grey. Steps of 2 keep a corner at 1 apart from the next texture's 0.
  for (Vec2 offset : {Vec2(0, 0), Vec2(4, 2), Vec2(14, 0), Vec2(14, 20)}) {
    const int at = int(positions.size());
    for (Vec2 c : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
      positions.push_back({c.x * 2 + float(at) / 2 - 4, c.y, 0});
      uvs.push_back(c + offset);
    }
    for (int corner : {2, 1, 0, 0, 3, 2}) triangles.push_back(at + corner);
  }
  mesh->setPositions(positions);
  mesh->setUVs(0, uvs);
  mesh->setTriangles(triangles);
  show(mesh, m);
  // Text takes only the alpha from its texture, so the black glyph comes out as half white. The
  // eighth takes its alpha from the red of its second texture; in grey, blue is 0.114 * 0.5 * 255,
  // about 15.
  expectSmallPixels(drawFrame(), {{"the first", 8, 36, kRed},
                                  {"text from the third", 24, 36, {128, 128, 128}},
                                  {"the eighth, with alpha of its own", 40, 36, {0, 0, 128}},
                                  {"the same in grey", 56, 36, {15, 15, 15}}});
}

}  // namespace
}  // namespace platform
