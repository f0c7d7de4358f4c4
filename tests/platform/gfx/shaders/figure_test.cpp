/*
 * Draws figures with shaders for outlines, fading, hidden parts, flowing light and merged
 * textures, and compares pixels with colours worked out beforehand. Balls stand in for figures,
 * except where single walls or flat parts make the order of drawing or the choice of texture plain
 * to see. Several results depend on what is already in the picture and its depth when a figure is
 * drawn, so render queues and the order of triangles matter here.
 */
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

constexpr const char* kOutline = "varnel/3d/normal/opaque/texture_outline";

class FigureTest : public ShaderTest {
 protected:
  // A ball of radius 1 wherever it is wanted; one unit is 8 pixels.
  static MeshRenderer& showBall(Vec3 at, const Ref<Material>& material) { return show(ball(1), material, at); }
};

TEST_F(FigureTest, OutlinesAreAsWideOnTheScreenWhereverTheFigureStands) {
  Camera& camera = addCamera();
  camera.background = {0.5f, 0.5f, 0.5f, 1};
  const auto outlined = [](const char* shader, Color color) {
    const Ref<Material> m = shade(shader, nullptr, color);
    m->setColor("_OutLineColor1", {1, 1, 0, 1});
    m->setColor("_OutLineColor2", {1, 0, 0, 1});
    m->setFloat("_OutLineWidth", 25);  // 3 of 64 pixels
    return m;
  };
  showBall({-2, 2, 0}, outlined(kOutline, {0, 0, 1, 1}));
  // Eight units further back. This camera has no perspective, so the ball keeps its size and the
  // line must keep its width: the ball ends at pixel 8 and the line is looked for at 6.
  showBall({-2, -2, 8}, outlined(kOutline, {0, 0, 1, 1}));
  showBall({2, 2, 0}, outlined("varnel/3d/normal/transparent/texture_outline", {0, 0, 1, 0.5f}));
  showBall({2, -2, 0}, outlined("varnel/3d/normal/add_outline", {0, 0, 0.5f, 1}));
  // The background is 0.5. The faded figure's blue is 0.5 * 0.5 + 0.5 = 0.75, or 191, and its line
  // fades by the same half. The adding one reaches 0.5 + 0.5 = 1.
  expectSmallPixels(drawFrame(), {{"the figure", 16, 40, kBlue},
                                  {"its line below", 16, 38, kYellow},
                                  {"beside the line", 16, 35, {128, 128, 128}},
                                  {"the same further away", 16, 6, kYellow},
                                  {"a half faded one", 48, 48, {64, 64, 191}},
                                  {"with its line", 48, 38, {191, 191, 64}},
                                  {"one that adds", 48, 16, {128, 128, 255}}});
}

TEST_F(FigureTest, FadedFiguresDontShowTheirInside) {
  addCamera();
  // Two walls in one mesh; the near one comes first.
  Ref<Mesh> mesh = create<Mesh>();
  mesh->setPositions({{-2, -2, 0}, {-2, 2, 0}, {2, 2, 0}, {2, -2, 0}, {-3, -1, 1}, {-3, 1, 1}, {3, 1, 1}, {3, -1, 1}});
  // The near wall's triangles come first, so the far wall is drawn over it unless depth stops it.
  // One layer of half red is 128, two are 0.5 + 0.25 = 0.75, or 191. At pixel 10 there is just the
  // far wall, which must not vanish.
  mesh->setTriangles(std::vector<int32_t>{0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7});
  for (const char* shader : {"varnel/3d/normal/transparent/texture", "varnel/plain/texture_faded"}) {
    MeshRenderer& figure = show(mesh, shade(shader, nullptr, {1, 0, 0, 0.5f}));
    expectSmallPixels(drawFrame(), {{"both", 32, 32, {128, 0, 0}}, {"the far one", 10, 32, {128, 0, 0}}});
    // Otherwise the next shader would be blended over this figure.
    figure.setEnabled(false);
  }
  show(mesh, shade("varnel/plain/texture_transparent", nullptr, {1, 0, 0, 0.5f}));
  expectSmallPixels(drawFrame(), {{"two panes of glass", 32, 32, {191, 0, 0}}});
}

TEST_F(FigureTest, XRayShowsWhatIsHidden) {
  addCamera();
  const Ref<Material> figure = shade("varnel/3d/normal/opaque/texture_x_ray", nullptr, {0, 1, 0, 1});
  EXPECT_EQ(figure->renderQueue(), 2000);
  const Ref<Material> wall = shade(kSolid, nullptr, {0.5f, 0.4f, 0.3f, 1});
  // Before the figure's 2000, so that the wall's depth is there when the figure is compared with
  // it.
  wall->setRenderQueue(1998);
  add(Shape::Quad, {-1.5f, 0, -2}, {3, 6, 1}, wall);
  show(ball(2), figure);
  show(ball(1), figure, {0, -2.8f, 0.5f});
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"in sight", 40, 32, kGreen}, {"the wall", 12, 50, {128, 102, 77}}});
  // Taken from the picture and used below as the measure, since the exact colour isn't what
  // matters: it must be the same at the ball's edge and after the change of queue.
  const Color32 hidden = at(picture, 24, 32);
  EXPECT_GT(hidden.b, 100) << "behind the wall";
  expectSmallPixels(picture, {{"as even at its edge", 18, 32, hidden}});

  // Drawn before others, it shows only through what comes still earlier.
  add(Shape::Quad, {1.5f, 0, -2}, {3, 1, 1}, shade(kSolid, nullptr, {1, 0, 0, 1}));
  EXPECT_GT(at(drawFrame(), 40, 32).b, 100);
  // Now between the wall at 1998 and the fence. The wall is still there first and is seen through;
  // the fence comes later and simply covers the figure.
  figure->setRenderQueue(1999);
  expectSmallPixels(drawFrame(), {{"behind the wall", 24, 32, hidden}, {"behind a fence", 40, 32, kRed}});
}

TEST_F(FigureTest, LightFlowsOverMarkedParts) {
  addCamera();
  const auto streaks = paint(32, [](Vec2 p) {
    // 12.57 is two full turns, so two bright bands lie one above the other, and 6.28 bends them in
    // one wave across. Whole turns let the texture repeat without a seam.
    const float s = glm::smoothstep(0.6f, 1.0f, std::sin((p.y + 0.2f * std::sin(p.x * 6.28f)) * 12.57f));
    return Color{s, s, s, 1};
  });
  const auto marks = paint(32, [](Vec2 p) { return Color{p.x < 0.5f ? 1.0f : 0.0f, 0, 0, 1}; });
  const Ref<Material> m = shade("varnel/specific/fx/player_flow_light_phone", nullptr, {0.4f, 0.2f, 0.2f, 1});
  m->setTexture("_Texture2", streaks.get());
  m->setTexture("_Texture3", marks.get());
  m->setColor("_Color1", {1, 0.8f, 0.2f, 1});
  m->setColor("_Color2", {0.2f, 0.8f, 1, 1});
  m->setFloat("_ChangeSpeed", 0.2f);
  m->setColor("_Reflection", {1, 1, 1, 0.3f});
  show(ball(2), m, {-1.8f, 1.8f, 0}).transform().setEuler({0, 180, 0});
  const Ref<Material> rim = shade("varnel/specific/fx/rim_light", nullptr, {0.2f, 0.2f, 0.3f, 1});
  rim->setColor("_RimColor", {1, 0.2f, 0.1f, 1});
  rim->setFloat("_RimValue", 2);
  show(ball(2), rim, {1.8f, -1.8f, 0});
  for (const auto& [shader, at] : {std::pair(kSolid, 2.f), {"varnel/2d/sprite/normal", -2.f}}) {
    const Ref<Material> flash = shade(shader, nullptr, {0.2f, 0.2f, 0.2f, 1});
    flash->setFloat("_FlashCol", 0.5f);
    show(ball(1), flash, {at, at, 0});
  }
  passTime(0.6);
  // The flash is added to the colour: 0.2 + 0.5 = 0.7.
  expectSmallPixels(drawFrame(),
                    {{"flashing", 48, 48, {178, 178, 178}}, {"a flashing sprite", 16, 16, {178, 178, 178}}});
}

TEST_F(FigureTest, FivePartsShareTheirTexture) {
  addCamera();
  // Each part's texture: its own colour on the left, white on the right.
  const Color colors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}, {0, 1, 1, 1}};
  const Ref<Material> painter = shade("varnel/imageeffect/player_textures");
  std::vector<Ref<Texture2D>> textures;
  for (int i = 0; i < 5; ++i) {
    // The list keeps the pictures alive until the blit below has read them; the material is handed
    // plain pointers.
    textures.push_back(paint(16, [&](Vec2 p) { return p.x < 0.5f ? colors[i] : Color::white(); }));
    painter->setTexture("_Texture" + std::to_string(i + 1), textures.back().get());
  }
  const Ref<RenderTexture> shared = create<RenderTexture>(128, 128);
  blit(shared.get(), shared.get(), painter.get());

  const Ref<Material> m = shade("varnel/specific/fx/merged_player", shared.get());
  m->values.setFloatArray(propertyId("_FlashCol"), std::vector<float>{0, 0, 0, 0, 0.5f});
  for (int i = 0; i < 5; ++i) {
    Ref<Mesh> part = create<Mesh>();
    part->setPositions({{-0.7f, -1, 0}, {-0.7f, 1, 0}, {0.7f, 1, 0}, {0.7f, -1, 0}});
    part->setUVs(0, std::vector<Vec2>{{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    // All four corners carry the part's number, which picks its share of the common texture and
    // its entry in _FlashCol.
    part->setUVs(2, std::vector<Vec2>(4, Vec2(i)));
    part->setTriangles(std::vector<int32_t>{0, 1, 2, 0, 2, 3});
    show(part, m, {-3.2f + 1.6f * float(i), 0, 0});
  }
  // Parts are 1.4 wide and 1.6 apart, so the first covers pixels 1 to 12 with its middle near 6: 3
  // is its own colour, 10 the white half. The fifth is cyan plus 0.5, which lifts just its red, as
  // the others are full.
  expectSmallPixels(drawFrame(), {{"the first", 3, 32, kRed},
                                  {"its right half", 10, 32, kWhite},
                                  {"the second", 16, 32, kGreen},
                                  {"the third", 29, 32, kBlue},
                                  {"the fourth", 42, 32, kYellow},
                                  {"the fifth flashes", 55, 32, {128, 255, 255}}});
  destroyNow(shared);
}

}  // namespace
}  // namespace platform
