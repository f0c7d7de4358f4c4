// PICTURES=/tmp ./test ui/panels writes these pictures to /tmp.
#include "core/config/GlobalConfig.h"
#include "platform/gfx/text/font.h"
#include "tests/picture_test.h"
#include "tests/ui/stage.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"
#include "ui/views/UIEffects.h"

namespace client {
namespace {

// Expected bytes of a picture; the sprites themselves are tinted with the Color values of UIStage.
constexpr Color32 kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kWhite{255, 255, 255}, kBlack{0, 0, 0};

// Each test builds panels on a stage of its own, draws them and compares single pixels. Places
// count from the middle of the screen, so at() turns (0, 0) into pixel (200, 150).
class PanelPictures : public PictureTest {
 protected:
  UIStage stage{400, 300};

  // Takes the place of the base's SetUp, which therefore does not run for these tests.
  void SetUp() override {}
  void TearDown() override {
    // These switches are static and outlive the fixture, so a test that sets one would otherwise
    // change what later tests draw.
    GlobalConfig::s_bMergerUIDrawCall = UIPanel::s_bUseExSortingModel = false;
    GlobalConfig::s_bUseAstc = true;
    PictureTest::TearDown();
  }
  // From the middle of the screen.
  static Pixel at(const char* what, int x, int y, Color32 color) { return {what, x + 200, y + 150, color}; }
  // The default size is larger than the whole 400 by 300 screen, so where such a sprite ends on
  // the screen, a region has cut it.
  UISprite& fill(const UIPanel& panel, Color color, glm::ivec2 size = {1000, 1000}, Vec2 place = {}) {
    UISprite& sprite = stage.sprite("white", place, size, &panel);
    sprite.setColor(color);
    return sprite;
  }
  // A green square of the world that is drawn as effects are.
  MeshRenderer& effect(const Component& parent, float size, const char* shader = "varnel/particle/particle_add_color") {
    SceneObject& go = PlumeTools::AddChildStepLayer(parent.owner());
    Mesh& mesh = stage.keep(create<Mesh>());
    const Corners corners = cornersBetween(Vec2(-size / 2), Vec2(size / 2));
    mesh.setPositions({corners.begin(), corners.end()});
    // Both triangles share the diagonal from corner 0 to corner 2, which gives a full square as
    // long as the corners go round in order.
    mesh.setTriangles(std::array{0, 1, 2, 2, 3, 0});
    go.add<MeshFilter>().setSharedMesh(&mesh);
    Material& material = stage.keep(create<Material>(Shader::find(shader)));
    material.setColor(UIStage::kGreen);
    MeshRenderer& renderer = go.add<MeshRenderer>();
    renderer.setSharedMaterial(&material);
    return renderer;
  }
};

// Places are relative to the parent panel. The first region spans x -170 to 130 and y -100 to 100,
// the second x -60 to 140 and y -20 to 180, and the third is centred on (-40, 60). Each panel has
// its own colour, so a pixel beside a limit tells which region did the cutting.
TEST_F(PanelPictures, NestedPanelsAllCut) {
  UIPanel& outer = stage.subPanel({-20, 0}, {300, 200});
  // Only the left and right edges fade, over 20 pixels. The centre of pixel -160 is 10.5 pixels
  // inside, and 10.5 / 20 * 255 gives the 134 expected below.
  outer.setClipSoftness({20, 0});
  fill(outer, UIStage::kRed);
  UIPanel& middle = stage.subPanel({60, 80}, {200, 200}, &outer);
  fill(middle, UIStage::kGreen);
  // Turned and scaled, it still ends where the others do.
  UIPanel& inner = stage.subPanel({-80, -20}, {60, 60}, &middle);
  // Scaled by 2 the region reaches 60 from its centre, and turned by 45 degrees its tips reach
  // about 85. So (40, 60) is inside, while (15, 5) is outside although an unturned square would
  // cover it.
  inner.transform().setLocalEuler({0, 0, 45});
  inner.transform().setLocalScale(Vec3(2.0f));
  fill(inner, UIStage::kBlue);
  expectPixels(stage.draw(),
               {at("outside", 0, -101, kBlack), at("a hard edge", 0, -100, kRed),
                at("half way through the soft edge", -160, -50, {134, 0, 0}), at("the second", 80, -20, kGreen),
                at("is cut by the first", 80, 100, kBlack), at("the third", -40, 60, kBlue),
                at("has its tip to the right", 40, 60, kBlue), at("and no corner there", 15, 5, kGreen),
                at("is cut by the second", -61, 60, kRed), at("and by the first", -40, 100, kBlack)});
}

TEST_F(PanelPictures, AFourthLevelClipsAsThree) {
  const UIPanel* panel = stage.panel.get();
  // Each pass nests the next panel in the last one, so panel ends as the innermost, 40 wide. Its
  // region stops at 20, hence pixel 19 is in and pixel 20 is out.
  for (int size : {280, 200, 120, 40}) panel = &stage.subPanel({}, Vec2(size), panel);
  fill(*panel, Color::white());
  expectPixels(stage.draw(), {at("inside", 19, 19, kWhite), at("outside", 20, 19, kBlack)});
}

TEST_F(PanelPictures, AMaskShapesItsPanel) {
  UIPanel& panel = stage.subPanel({50, 20}, {200, 200});
  panel.setClipping(eClipping::eTextureMask);
  // Alpha is 1 up to 62 texels from the middle and 0 from 63 on. Stretched over the 200 wide
  // region, the disc has a radius of about 98: an offset of (-60, -60) is inside, one of (-90,
  // -90) is not, though the region holds both.
  panel.setClipTexture(&stage.paint(128, 128, [](int x, int y) {
    return Color{1, 1, 1, std::clamp(63 - glm::length(Vec2(x, y) - 63.5f), 0.0f, 1.0f)};
  }));
  stage.sprite("quarters", {}, {300, 300}, &panel);
  expectPixels(stage.draw(), {at("in the disc", -10, -40, kRed), at("its top right", 110, 80, kBlue),
                              at("in its corner", -40, -70, kBlack), at("beyond the region", -80, 20, kBlack)});

  // In a list that cuts it off, and with a panel of its own in it.
  UIPanel& list = stage.subPanel({50, 20}, {160, 300});
  panel.transform().setParent(&list.transform(), Transform::Keep::World);
  panel.ParentHasChanged();
  fill(stage.subPanel({}, {300, 200}, &panel), Color::white(), {300, 300});
  // The list spans x -30 to 130. Pixel -40 would still be in the disc, so it is the list that cuts
  // it; (-20, -60) is within the list, so there it is the mask.
  expectPixels(stage.draw(), {at("in the inner panel", 50, 20, kWhite), at("beside the list", -40, 20, kBlack),
                              at("in the mask's corner", -20, -60, kBlack)});
}

TEST_F(PanelPictures, WidgetsTurnWithWhatIsAboveTheirPanel) {
  UIPanel& above = stage.subPanel();
  above.transform().setLocalEuler({0, 0, 90});
  fill(stage.subPanel({}, {}, &above), Color::white(), {20, 20}, {100, 0});
  // A quarter turn takes the sprite from (100, 0) to (0, 100).
  expectPixels(stage.draw(), {at("turned", 0, 100, kWhite), at("not left behind", 100, 0, kBlack)});

  // Without a region of its own, its panel is cut by the one around it, which isn't turned.
  UIPanel& card = stage.subPanel({40, 0}, {}, &stage.subPanel({}, {200, 40}));
  card.transform().setLocalEuler({0, 0, 30});
  fill(card, UIStage::kRed);
  // The surrounding region stays upright, x -100 to 100 and y -20 to 20, and the turned sprite is
  // large enough to fill it.
  expectPixels(stage.draw(), {at("its end", 98, 18, kRed), at("its other end", -98, -18, kRed),
                              at("above it", 60, 22, kBlack), at("beside it", 102, 0, kBlack)});
}

TEST_F(PanelPictures, MergedDrawCallsShowTheSame) {
  for (const bool astc : {true, false}) {
    GlobalConfig::s_bMergerUIDrawCall = false;
    GlobalConfig::s_bUseAstc = astc;
    const char* shader = astc ? "Unlit/Transparent Colored" : "Unlit/T2/Transparent Colored_T2";
    UIPanel& panel = stage.subPanel({}, {380, 240});
    // The outer cells of the grid reach into the soft edge, so the comparison covers clipping as
    // well.
    panel.setClipSoftness({30, 30});
    std::vector<UIAtlas*> atlases;
    for (int i = 0; i < 3; ++i) atlases.push_back(&stage.makeAtlas(shader));
    // One atlas gets a texture unlike the others, so that sampling the wrong one in a merged draw
    // call would show.
    atlases[1]->spriteMaterial()->setMainTexture(
        &stage.paint(60, 20, [](int x, int y) { return Color{float(x) / 60, float(y) / 20, 0.5f, 0.8f}; }));
    for (int i = 0; i < 20; ++i) {
      const Vec2 place(i % 5 * 78 - 156, i / 5 * 70 - 105);
      UISprite& sprite = stage.sprite(i % 2 ? "frame" : "quarters", place, {70, 62}, &panel);
      sprite.setAtlas(atlases[size_t(i % 3)]);
      sprite.setSpriteType(eUISpriteType::eSliced);
      sprite.setGrayState(i % 7 == 0);
      UILabel& label = stage.widget<UILabel>(place, {70, 30}, &panel);
      label.setTrueTypeFont(&Font::builtIn());
      label.setFontSize(24);
      label.setText("口" + std::to_string(i));
    }
    const Picture plain = stage.draw();
    // Every sprite is followed by a label, so no two neighbours can share a draw call: 20 sprites
    // and 20 labels make 40.
    EXPECT_EQ(panel.batches.drawCalls().size(), 40u);
    GlobalConfig::s_bMergerUIDrawCall = true;
    const Picture merged = stage.draw();
    EXPECT_EQ(panel.batches.drawCalls().size(), 1u);
    // Two empty pictures would also be equal. This pixel is in the red lower left quarter of cell
    // 6, which is centred on (-78, -35).
    expectPixels(merged, {at("something is drawn", -100, -55, kRed)});
    int different = 0;
    // Differences of up to 2 pass as rounding.
    for (size_t i = 0; i < plain.pixels.size(); ++i) different += std::abs(plain.pixels[i] - merged.pixels[i]) > 2;
    EXPECT_EQ(different, 0) << shader;
    // The second round must not draw over the panel of the first.
    destroyNow(panel.owner());
  }
}

TEST_F(PanelPictures, APooledMaterialForgetsItsLastUser) {
  UIAtlas& tinted = stage.makeAtlas();
  tinted.spriteMaterial()->setColor(UIStage::kRed);
  UISprite& sprite = fill(*stage.panel, Color::white());
  sprite.setAtlas(&tinted);
  // If the red tint stayed on a material that is used again, the second picture would be red too.
  expectPixels(stage.draw(), {at("tinted", 0, 0, kRed)});
  sprite.setAtlas(stage.atlas.get());
  expectPixels(stage.draw(), {at("no longer", 0, 0, kWhite)});
}

TEST_F(PanelPictures, PooledDrawCallsOfOneQueueKeepTheirOrder) {
  UIPanel &two = stage.subPanel(), &one = stage.subPanel(), &explicitly = stage.subPanel();
  UIAtlas& other = stage.makeAtlas();
  fill(two, Color::white());
  // A second atlas gives this panel two draw calls.
  fill(two, Color::white()).setAtlas(&other);
  fill(one, Color::white());
  stage.draw();
  two.object().setActive(false), one.object().setActive(false);
  // With an explicit queue all draw calls of a panel get the same number, so the queue alone can't
  // put green above red.
  explicitly.renderQueue = eUIPanelRenderQueue::eExplicit;
  fill(explicitly, UIStage::kRed);
  fill(explicitly, UIStage::kGreen).setAtlas(&other);
  expectPixels(stage.draw(), {at("the upper one", 0, 0, kGreen)});
}

TEST_F(PanelPictures, AnEffectLiesBetweenTwoSpritesAndInsideItsPanel) {
  UIPanel::s_bUseExSortingModel = true;
  UIPanel& panel = stage.subPanel({}, {200, 100});
  fill(panel, UIStage::kBlue, {120, 300});
  // The slot is made between the two sprites and holds the effect, which gives the effect its
  // place above blue and below red.
  auto& slot = stage.widget<UIBlankWidget>({}, {2, 2}, &panel);
  slot.object().add<SortingGroup>();
  effect(slot, 160);
  slot.object().add<UIEffectClip>();
  fill(panel, UIStage::kRed, {40, 40});
  // The effect reaches 80 to each side and blue only 60, so at x 70 the effect is alone. The
  // region ends at y 50.
  expectPixels(stage.draw(),
               {at("added to the sprite behind", 40, 0, {0, 255, 255}), at("hidden by the other", 0, 0, kRed),
                at("inside", 70, 48, kGreen), at("cut off", 70, 52, kBlack)});

  // A scroll view's step: the region stays where it is on the screen, in this very frame.
  panel.transform().setLocalPosition({0, 20, 0});
  panel.setClipOffset({0, -20});
  // The effect went up by 20 and now reaches y 100, but the offset cancels the panel's move and
  // the cut stays at 50.
  expectPixels(stage.draw(), {at("inside", 70, -48, kGreen), at("cut off", 70, 52, kBlack)});
}

TEST_F(PanelPictures, TheEffectOnASpriteLiesBelowTheNextDrawCall) {
  UISprite& back = fill(*stage.panel, UIStage::kBlue, {120, 120});
  for (const float depth : {-0.5f, 0.5f}) {  // nearer and farther than the interface
    MeshRenderer& spark = effect(back, 80);
    spark.transform().setPosition({0, 0, depth});
    spark.object().add<UILayer>();
  }
  // An atlas of its own keeps red out of blue's draw call; in a shared one there would be no place
  // between them for the effect.
  fill(*stage.panel, UIStage::kRed, {40, 40}).setAtlas(&stage.makeAtlas());
  runFrame();
  expectPixels(stage.draw(), {at("on its sprite", 30, 0, {0, 255, 255}), at("below the next", 0, 0, kRed)});
}

TEST_F(PanelPictures, RibbonsAreCutToo) {
  UIPanel& panel = stage.subPanel({}, {200, 100});
  MeshRenderer& ribbon = effect(panel, 2, "varnel/other/trail_add");
  // Its middle runs along the x axis of the world, in which the screen is 2 high.
  Mesh& mesh = *ribbon.object().get<MeshFilter>()->sharedMesh();
  mesh.setNormals({{-1, 0, 0}, {-1, 0, 0}, {1, 0, 0}, {1, 0, 0}});
  mesh.setTangents(std::vector(4, Vec4(0, 1, 0, 0.1f)));
  ribbon.object().add<UIEffectClip>();
  // One unit is 150 pixels here, so uncut the ribbon would run to x 150; the region ends it at
  // 100.
  expectPixels(stage.draw(), {at("inside", 98, 0, kGreen), at("cut off", 102, 0, kBlack)});
  // Into a window beside the middle, which cuts nothing off.
  ribbon.transform().setParent(&stage.subPanel({-120, 0}).transform(), Transform::Keep::World);
  expectPixels(stage.draw(), {at("dragged out of its list", 102, 0, kGreen)});
  ribbon.transform().setParent(&panel.transform(), Transform::Keep::World);
  // Only setParent was called, so the clip has to notice the new parent by itself.
  expectPixels(stage.draw(), {at("and back", 102, 0, kBlack)});
}

}  // namespace
}  // namespace client
