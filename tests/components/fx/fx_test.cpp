// The components that effects carry as object trees.
#include <regex>

#include "components/GameObjectOption.h"
#include "components/fx/CameraFacing.h"
#include "components/fx/ControlledEffects.h"
#include "components/fx/CurveRanges.h"
#include "components/fx/MaterialValues.h"
#include "components/fx/RenderOrder.h"
#include "components/fx/Spawners.h"
#include "components/fx/Spread.h"
#include "components/fx/SpriteAnis.h"
#include "components/fx/SpriteAreas.h"
#include "components/fx/SpriteLink.h"
#include "components/fx/SpriteMeshRender.h"
#include "engine/Classes.h"
#include "platform/app/time.h"
#include "platform/assets/bundle.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/object/phases.h"
#include "platform/object/routine.h"
#include "tests/picture_test.h"
#include "ui/tweens/TweenKinds.h"

namespace client {
namespace {

// A power of two keeps sums of steps exact in a float, so times in the tests fall exactly on
// frames: 0.125 s is 4 frames, 1 s is 32.
constexpr float kStep = 1.f / 32;

// Sets a camera one unit before the origin and registers a four-coloured sheet; a test then reads
// a tree with source, brings a clone to life with play and watches the middle pixel with colours.
// Since colours runs frames just as run does, the frames of both add up when a test counts time.
// What goes through make, source or play is kept in made and destroyed in TearDown, so a test
// destroys an effect itself only when the end is what it checks or a leftover would spoil the next
// picture.
class Fx : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    registerEngineClasses();
    setManualStep(kStep);
    camera = &make("camera").add<Camera>();
    camera->object().setTag("MainCamera");
    camera->clearMode = ClearMode::Color;
    camera->transform().setPosition({0, 0, -1});

    // The first row of bytes lies at v = 0: blue and yellow below, red and green above. The
    // quarter that begins at u 0, v 0.5 is therefore red, which is where the grid and the list
    // below both begin.
    auto* sheet =
        Texture2D::fromPicture({2, 2, {0, 0, 255, 255, 255, 255, 0, 255, 255, 0, 0, 255, 0, 255, 0, 255}}, "sheet");
    // With only one texel for each colour, smooth filtering would blend neighbours and colours
    // could no longer tell the frames apart.
    sheet->setFilterMode(FilterMode::Point);
    material("sheet", "varnel/particle/particle_alpha_color").setMainTexture(sheet);
    assets["quad"] = &sharedMesh(Shape::Quad);
    runFrame();
  }
  void TearDown() override {
    // Some of these were already destroyed by their test or ended by themselves; their Ref is then
    // empty and is passed on all the same.
    for (const Ref<SceneObject>& one : made) destroyNow(one);
    runFrame();
    PictureTest::TearDown();
  }

  SceneObject& make(const std::string& name) { return *made.emplace_back(SceneObject::make(name)); }
  // A name used again replaces the asset for trees read from then on, while trees already read
  // keep the material they got. That is how a test puts another shader under "@sheet".
  Material& material(const std::string& name, const std::string& shader) {
    auto* one = create<Material>(Shader::find(shader));
    assets[name] = one;
    return *one;
  }

  // In a tree, QUAD stands for the components that show the sheet, and "~" for the effects' namespace.
  SceneObject& source(std::string text) {
    // Replaces until the word is no longer found, so the replacement must not contain the word
    // itself, or the loop would not end.
    const auto fill = [&](const std::string& word, const std::string& with) {
      for (size_t at; (at = text.find(word)) != text.npos;) text.replace(at, word.size(), with);
    };
    fill("QUAD", R"({"type": "MeshFilter", "fields": {"mesh": "@quad"}},
                    {"type": "MeshRenderer", "fields": {"materials": ["@sheet"]}})");
    fill("~", "FX.EffectMake.");
    // Keys in assets are written without the "@" of the tree. A name that was not registered gives
    // a null pointer here and leaves an empty entry in the map.
    const auto asset = [&](const std::string& name, const ClassInfo&) { return assets[name].get(); };
    return *made.emplace_back(readTree(parseJson(text), {.asset = asset}));
  }
  // Works on a clone, so one original can be prepared once and played several times, and what the
  // effect does to itself stays out of the original.
  SceneObject& play(const SceneObject& original) { return *made.emplace_back(clone(original)); }
  SceneObject& play(const std::string& text) { return play(source(text)); }

  static void run(int frames) {
    while (frames-- > 0) runFrame();
  }
  // The colour in the middle of the screen in each of the next frames: red, green, blue, yellow or nothing.
  static std::string colours(int frames) {
    std::string seen;
    while (frames-- > 0) {
      runFrame();
      const Color32 c = pixel(drawFrame(), side / 2, side / 2);
      // Blue is looked at only when red and green are both low, so white reads as 'y'; the colours
      // of the sheet are pure enough for this.
      seen += c.r > 128 ? (c.g > 128 ? 'y' : 'r') : c.g > 128 ? 'g' : c.b > 128 ? 'b' : '.';
    }
    return seen;
  }
  // Without the targets of earlier tests, which end by and by.
  static std::string living() { return std::regex_replace(livingObjects(), std::regex(".* RenderTexture\n"), ""); }
  // Goes through material(), the renderer's private one, and not through the shared asset; values
  // that effects write are found here.
  static Material& own(const SceneObject& object) { return *object.get<Renderer>()->material(); }
  // The path, such as "a/link", has to lead to an object, because the result of find is used
  // without a check.
  static SceneObject& below(const SceneObject& root, const char* path) { return root.transform().find(path)->object(); }

  Ref<Camera> camera;
  std::map<std::string, Ref<Object>> assets;
  // Also holds the camera, since that is created with make.
  std::vector<Ref<SceneObject>> made;
};

// A step comes when more than the interval has passed: 3.5 frames are 4 at speed 1, and 2 at speed 2.
constexpr const char* kGrid = R"("m_iRowNum": 2, "m_iColNum": 2, "m_CycleTime": 0.4375)";
// Start pixels are divided by the texture's 64: 32 / 64 = 0.5 is the upper row or the right
// column. The four entries thus give red, green, blue and yellow, the same order as the grid.
constexpr const char* kList = R"("v_TexWidth": 64, "v_TexHeight": 64, "v_CycleTime": 0.4375,
    "m_SpriteRect": [{"v_StartPixel_Y": 32}, {"v_StartPixel_X": 32, "v_StartPixel_Y": 32}, {}, {"v_StartPixel_X": 32}])";

TEST_F(Fx, EveryKindOfSheetShowsItsFramesInOrderAtTheControllersSpeed) {
  const std::string grid = kGrid, list = kList;
  // Each entry continues the text after "type": of component 1, so the sheet is always what the
  // controller lists. The last entry closes that component and opens a second one, a link which
  // carries the pictures of #1 to the object itself.
  const std::string kinds[] = {
      R"("~SpriteAni_n", "fields": {)" + grid + "}}",
      R"("~SpriteAni_s", "fields": {"m_MeshFilter": "#9", )" + grid + "}}",
      R"("~SpriteSkinAni_o", "fields": {)" + list + "}}",
      R"("~SpriteAni_o", "fields": {"m_vUv": [[0, 0], [1, 0], [1, 1], [0, 1]], )" + list +
          R"(}}, {"type": "~SpriteLink_o", "fields": {"m_LinkObj": "#9", "m_SpriteAni": "#1"}})",
  };
  for (const std::string& kind : kinds) {
    SceneObject& effect = play(R"({"id": 9, "name": "sheet", "components": [QUAD,
        {"type": "~EffectControl", "fields": {"v_EffectList": ["#1"]}}, {"id": 1, "type": )" +
                               kind + "]}");
    // The first red run may last 3 or 4 frames. The pattern takes its last red and the 16 frames
    // of a whole round, so with 4 reds it ends exactly at frame 20.
    const std::string usual = colours(20);
    EXPECT_TRUE(usual.starts_with("rrr") && usual.find("rggggbbbbyyyyrrrr") != usual.npos) << usual << " of " << kind;
    effect.get<EffectControl>()->F_SetSpeed(2);
    // At two frames a picture a round takes 8, so the ten characters fit into 18 frames wherever
    // in the round the speed was changed.
    EXPECT_NE(colours(18).find("rrggbbyyrr"), std::string::npos) << kind;
    // All kinds stand at the same place before the camera; one left over would cover the next.
    destroyNow(&effect);
  }
}

TEST_F(Fx, AGridEndsOnItsLastFrameAndMayHaveNone) {
  SceneObject& once = play(std::string(R"({"name": "once", "components": [QUAD,
      {"type": "~SpriteAni_n", "fields": {"m_bLoop": false, )") +
                           kGrid + "}}]}");
  EXPECT_EQ(colours(18), "rrrrggggbbbbyyyyyy");
  // Neither the end of the sheet nor F_Stop takes the last picture away; F_Start afterwards plays
  // again from the first, with the full four frames for red.
  send(once, "F_Stop", false);
  EXPECT_EQ(colours(6), "yyyyyy");
  send(once, "F_Start");
  EXPECT_EQ(colours(18), "rrrrggggbbbbyyyyyy");

  SpriteGrid grid;
  // A grid left at its defaults shows the whole texture as its one frame.
  grid.m_TexHeight = 256;
  EXPECT_EQ(grid.F_GetAniRect(), (Rect{0, 0, 1, 1}));
  EXPECT_EQ(grid.m_iColLen, 256);
  // Both counts have to be tested by themselves: -1 times -1 is 1, so a look at their product
  // alone would let the last pair through. Without cells neither rewind nor advance may report a
  // frame.
  for (const auto& [rows, columns] : {std::pair(0, 2), {2, 0}, {-1, -1}}) {
    grid.m_iRowNum = rows, grid.m_iColNum = columns;
    EXPECT_FALSE(grid.rewind() || grid.advance(5));
  }
}

TEST_F(Fx, AListPlaysItsRange) {
  // A range includes both ends, and 0 to 0 stands for the whole list. Ends outside the ten frames
  // are cut to them, so 7 to 10 plays 789 and -3 to 2 plays 012, but a range wholly outside, 12 to
  // 40, plays everything.
  const struct {
    int from, to;
    bool reverse, loop;
    const char* frames;
  } cases[] = {{2, 5, false, true, "234523452345"},  {2, 5, true, true, "543254325432"},
               {0, 0, false, true, "012345678901"},  {0, 0, true, true, "098765432109"},
               {7, 10, false, false, "789"},         {-3, 2, false, true, "012012012012"},
               {12, 40, false, true, "012345678901"}};
  for (const auto& c : cases) {
    SpriteList list;
    list.v_TexWidth = 10;
    list.F_Split(0, 0, 512, 512, 1, 10);
    list.m_from = c.from, list.m_to = c.to, list.m_reverse = c.reverse, list.v_bLoop = c.loop;
    list.rewind();
    // Frame i starts at x = i / 10, so an x of 0.7 is written as 7; rounding removes the error of
    // the float. Once a range without loop has ended, advance returns nothing, which is why twelve
    // calls give only "789".
    std::string frames;
    for (int i = 0; i < 12; ++i)
      if (const auto frame = list.advance(1)) frames += char('0' + std::lround(frame->x * 10));
    EXPECT_EQ(frames, c.frames);
  }
}

TEST_F(Fx, AreasShowTheirRectangle) {
  SceneObject& n = play(R"({"name": "n", "components": [QUAD, {"type": "~SpriteArea_n", "fields":
      {"m_PixelRect": [128, 256, 128, 256], "m_UvScale": [2, 1], "m_UvOffset": [0.125, 0]}}]})");
  // In parts of a 512 texture the rectangle is 0.25, 0.5, 0.25, 0.5. The size times the scale
  // gives 0.5 and 0.5; the start is scaled too before the offset is added: 0.25 * 2 + 0.125 =
  // 0.625, and 0.5 * 1 + 0 = 0.5.
  EXPECT_EQ(own(n).getVector("_MainTex_ST"), Vec4(0.5, 0.5, 0.625, 0.5));
  destroyNow(&n);

  SceneObject& skin = play(R"({"name": "skin", "components": [QUAD,
      {"type": "~SpriteSkinArea_o", "fields": {"v_StartPixel": [256, 0], "v_PixelNum": [256, 256]}}]})");
  // Pixel 256 of 512 across and 0 up is the lower right quarter, shown from the very first frame.
  EXPECT_EQ(colours(1), "y");
  destroyNow(&skin);

  // The rectangle alone would show the lower left quarter, blue. The fourth number of m_UvOffset
  // lifts it by half the texture to red.
  SceneObject& s = play(R"({"id": 9, "name": "s", "components": [QUAD, {"type": "~SpriteArea_s", "fields":
      {"m_MeshFilter": "#9", "m_PixelRect": [0, 0, 256, 256], "m_UvOffset": [0, 0, 0, 0.5]}}]})");
  EXPECT_EQ(colours(2), ".r");
  // An area that is nearly transparent is not drawn at all: its renderer goes off somewhere
  // between these two alphas.
  for (const auto& [alpha, drawn] : {std::pair(0.01f, false), {0.02f, true}}) {
    s.get<SpriteArea_s>()->setV_Color({1, 1, 1, alpha});
    run(1);
    EXPECT_EQ(s.get<Renderer>()->enabled(), drawn);
  }
  auto& whole = s.add<GameObjectOption>();
  // The area and the option both decide about the same renderer. Going from alpha 0 to 1 makes the
  // area want it on, and this must not bring back an object that the option hides.
  for (const bool visible : {false, true}) {
    whole.setVisible(visible);
    for (const float alpha : {0.f, 1.f}) {
      s.get<SpriteArea_s>()->setV_Color({1, 1, 1, alpha});
      run(1);
    }
    EXPECT_EQ(s.get<Renderer>()->enabled(), visible);
  }
  // A clone of a playing effect has to begin with the coordinates and colours its original has
  // now, without waiting for a change.
  Mesh &shown = *s.get<MeshFilter>()->mesh(), &copied = *play(s).get<MeshFilter>()->mesh();
  EXPECT_EQ(copied.uvs(0), shown.uvs(0));
  EXPECT_EQ(copied.colors(), shown.colors());
  // Every QUAD in these trees names this one mesh, so a colour written into it would tint all of
  // them.
  EXPECT_TRUE(sharedMesh(Shape::Quad).colors().empty() || sharedMesh(Shape::Quad).colors()[0] == Color::white());
}

TEST_F(Fx, ALinkedSpriteFollowsWithPointsFromThePool) {
  SceneObject& original = source(R"({"name": "root", "components": [{"type": "~SpriteMeshRender_o"}], "children": [
      {"name": "a", "scale": [4, 4, 4], "children": [
        {"name": "link", "pos": [0.25, 0, 0], "scale": [0.5, 0.5, 0.5], "components": [{"type": "~SpriteLink_o"}]}]},
      {"name": "sprite", "components": [QUAD, {"type": "~SpriteAni_o", "fields": {"v_TexWidth": 64, "v_TexHeight": 64,
        "m_SpriteRect": [{"v_StartPixel_X": 32, "v_StartPixel_Y": 32}]}}]}]})");
  // The links are made on the original, so that each clone comes with them finished. F_Init ties
  // the link to the sprite, and F_LinkMeshRender then puts its points into the pool on the root.
  auto& prepared = *below(original, "a/link").get<SpriteLink_o>();
  prepared.F_Init({&below(original, "a").transform()}, below(original, "sprite").transform());
  prepared.F_LinkMeshRender(original.get<SpriteMeshRender_o>());
  // A sheet with a single picture has nothing to animate; the link has put a plain area in its
  // place, with the rectangle 32 / 64 = 0.5.
  EXPECT_FALSE(below(original, "sprite").get<SpriteAni_o>());
  EXPECT_EQ(below(original, "sprite").get<SpriteArea_o>()->F_GetUvRect(), (Rect{0.5, 0.5, 0.5, 0.5}));

  // The link lies at 0.25 * 4 = 1 to the right, with a scale of 0.5 * 4 = 2. Its quad reaches from
  // 0 to 2 across and from -1 to 1 in height, so the camera moves to x = 1 to have it in the
  // middle.
  camera->transform().setPosition({1, 0, -3});
  SceneObject &effect = play(original), &sprite = below(effect, "sprite");
  EXPECT_EQ(colours(2), ".g");
  EXPECT_EQ(sprite.get<Renderer>()->bounds().max(), Vec3(2, 1, 0));
  auto& link = *below(effect, "a/link").get<SpriteLink_o>();
  link.v_Color.a = 0.01f;
  run(1);
  // Here the whole sprite object goes to rest, unlike the areas above, where only the renderer is
  // switched off.
  EXPECT_FALSE(sprite.active());
  link.v_Color.a = 1;
  EXPECT_EQ(colours(1), "g");
  // The sprite is a sibling of "a" and not below it, so it does not rest by itself; the link has
  // to pass this on, and at once, as no frame runs before the check.
  below(effect, "a").setActive(false);
  EXPECT_FALSE(sprite.active() || link.V_Visible());
  // Now the scale is 0.25 * 4 = 1, so the quad reaches from 0.5 to 1.5 across and up to 0.5.
  link.transform().setLocalScale(Vec3(0.25f));
  below(effect, "a").setActive(true);
  EXPECT_EQ(sprite.get<Renderer>()->bounds().max(), Vec3(1.5f, 0.5f, 0));  // before it is drawn
}

TEST_F(Fx, ThePoolHoldsEachPointOnce) {
  auto& pool = make("pool").add<SpriteMeshRender_o>();
  // Adds a pair of points with their coordinates and returns the index of the entry. A pair that
  // is already there within a small tolerance gets its old index: 1.0005 counts as 1, while 1.002
  // does not. Equal points with other coordinates are a new entry.
  const auto add = [&](float x, float u) { return pool.F_AddMeshData({{0, 0, 0}, {x, 0, 0}}, {{u, 0}, {u, 0}}, {}); };
  EXPECT_EQ(add(1, 0), 0);
  EXPECT_EQ(add(1.0005f, 0), 0);
  EXPECT_EQ(add(1.002f, 0), 1);
  EXPECT_EQ(add(1, 1), 2);
  // Four calls brought eight points, but only those at 0, 1 and 1.002 differ enough to be stored.
  EXPECT_EQ(pool.v_VertexPoint.size(), 3u);
  // An index past the end of the stored coordinates, and below an entry that does not exist, must
  // be reported and not read from outside the lists.
  pool.v_MeshDataList[0].v_vUv[1] = 7;
  EXPECT_THROW(pool.uvs(0), BadData);
  EXPECT_THROW(pool.vertices(3), BadData);
}

TEST_F(Fx, ADelayedChildShowsOnlyInItsWindow) {
  // The null in the list stands for an effect that is gone; the controller has to pass over it and
  // still reach #1.
  SceneObject& effect = play(R"({"name": "root",
      "components": [{"type": "~EffectControl", "fields": {"v_EffectList": [null, "#1"]}}],
      "children": [{"name": "late", "components": [QUAD, {"type": "~SpriteSkinArea_o"},
        {"id": 1, "type": "~DelayEffect", "fields": {"v_ShowTime": 0.125, "v_ShowTimeLen": 0.125}}]}]})");
  // Both ends of the window belong to it. It opens after 4 steps of time and closes after 8, so it
  // is seen at 4, 5, 6, 7 and 8, five frames. At speed 2 time moves two steps a frame and only 4,
  // 6 and 8 are left, three frames.
  EXPECT_EQ(colours(12), "....bbbbb...");
  effect.get<EffectControl>()->F_SetSpeed(2);
  // Resting and waking starts the window again from the beginning.
  effect.setActive(false);
  effect.setActive(true);
  EXPECT_EQ(colours(6), ".bbb..");
}

TEST_F(Fx, WhatBeginsLaterIsUnseenUntilThenAndPlaysItsClipEachTime) {
  for (const auto& [name, speed] : {std::pair("rise", 1.f), {"fall", -1.f}}) {
    auto* clip = create<AnimationClip>();
    clip->setName(name);
    // One unit a second, up for "rise" and down for "fall", so the height tells both which clip
    // plays and for how long.
    clip->bind("", "Transform", "m_LocalPosition.y", Curve::line(0, 0, 10, 10 * speed));
    assets[name] = clip;
  }
  // Speed 2 halves all times: the flash shows from frame 4 to frame 12, and its copy comes at
  // frame 16. The Animation would play "rise" by default; AniEffect has to choose "fall" instead.
  SceneObject& effect = play(R"({"name": "root",
      "components": [{"type": "~EffectControl", "fields": {"m_fSpeed": 2, "v_EffectList": ["#1", "#2", "#3"]}}],
      "children": [
        {"id": 4, "name": "flash", "components": [QUAD,
          {"id": 1, "type": "~DelayEffect", "fields": {"v_ShowTime": 0.25, "v_ShowTimeLen": 0.5}},
          {"id": 2, "type": "~AniEffect", "fields": {"m_AniName": "fall"}},
          {"type": "Animation", "fields": {"defaultClip": "@rise",
            "states": [{"name": "rise", "clip": "@rise"}, {"name": "fall", "clip": "@fall"}]}}]},
        {"name": "again", "active": false, "components": [{"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#4"}},
          {"id": 3, "type": "~DelayEffect", "fields": {"v_ShowTime": 1}}]}]})");
  runLatePhase();  // as if the updates had made it
  const auto height = [&](const char* path) { return below(effect, path).transform().localPosition().y; };
  for (int round = 0; round < 3; ++round) {
    EXPECT_FALSE(below(effect, "flash").active());
    run(8);
    // Seen for 4 of the 8 frames at double speed, the clip stands at 4 / 32 * 2 = 0.25 s. The
    // tolerance allows for one frame more or less, which is 2 / 32 = 0.0625.
    EXPECT_NEAR(height("flash"), -0.25f, 0.07f);
    // Only later rounds run on to frame 20, four frames after the copy has come, so the copy
    // stands at the same height. The effect is thus also stopped after the flash has ended.
    if (round > 0) {
      run(12);
      EXPECT_NEAR(height("again/flash"), -0.25f, 0.07f);
    }
    effect.setActive(false);  // the first time while the flash is seen
    effect.setActive(true);
  }
}

// The Ref is taken by value because it must live on in the routine after the caller has gone on.
Routine showAgain(Ref<SceneObject> effect) {
  co_await nextFrame();
  effect->setActive(true);
}

TEST_F(Fx, AReplayBeginsWithTheFirstPictureNotWithTheLast) {
  auto* clip = create<AnimationClip>();
  clip->setName("glow");
  clip->bind("", "FX.EffectMake.SpriteArea_s", "m_Color.a", Curve::line(0, 0, 1, 1));
  assets["glow"] = clip;
  SceneObject& effect = play(R"({"id": 9, "name": "seal", "components": [QUAD,
      {"type": "~SpriteArea_s", "fields": {"m_MeshFilter": "#9"}}, {"type": "Animation", "fields":
        {"defaultClip": "@glow", "states": [{"name": "glow", "clip": "@glow"}]}}]})");
  // After half a second alpha is about 0.5, well above the limit under which the area is not
  // drawn.
  run(16);
  EXPECT_TRUE(effect.get<Renderer>()->enabled());
  effect.setActive(false);
  // The effect is at rest, so the camera carries the routine that wakes it in the middle of a
  // frame. Alpha must be back at the clip's first value, 0, before that frame is drawn; with the
  // old 0.5 the last picture would flash up.
  camera->start(showAgain(&effect));
  run(1);
  EXPECT_TRUE(effect.active());
  EXPECT_FALSE(effect.get<Renderer>()->enabled());
}

TEST_F(Fx, TheControllerFindsAnimationsAndParticlesAndGivesThemItsSpeed) {
  auto* clip = create<AnimationClip>();
  clip->setName("rise");
  clip->bind("", "Transform", "m_LocalPosition.y", Curve::line(0, 0, 10, 10));
  assets["rise"] = clip;
  SceneObject& original =
      source(R"({"name": "root", "components": [{"type": "~EffectControl", "fields": {"m_fSpeed": 2}}],
      "children": [
        {"id": 1, "name": "mover", "components": [{"type": "~DelayEffect"}, {"type": "Animation", "fields":
          {"playAutomatically": false, "defaultClip": "@rise", "states": [{"name": "rise", "clip": "@rise"}]}}]},
        {"name": "dust", "components": [{"type": "ParticleSystem", "fields": {"main": {"playOnAwake": false}}}]},
        {"name": "again", "components": [{"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#1"}}]}]})");
  // No v_EffectList is given: F_Init gathers what the controller is to drive from the tree.
  // Neither the clip nor the particles start by themselves, so if they play, the controller has
  // started them.
  original.get<EffectControl>()->F_Init();
  SceneObject& effect = play(original);
  run(16);
  // 16 frames are 0.5 s, at speed 2 one second of the clip, and so one unit of height. The copy
  // made by RepeatEffect must keep pace, and it comes without the delay of its original.
  EXPECT_NEAR(below(effect, "mover").transform().position().y, 1, 0.1);
  EXPECT_NEAR(below(effect, "again/mover").transform().position().y, 1, 0.1);
  EXPECT_FALSE(below(effect, "again/mover").get<DelayEffect>());
  const auto& dust = *below(effect, "dust").get<ParticleSystem>();
  EXPECT_TRUE(dust.playing());
  // From 5 each, lifetime is divided by the speed and start speed multiplied by it: 5 / 2 = 2.5
  // and 5 * 2 = 10. Particles fly as far as before, only sooner.
  EXPECT_FLOAT_EQ(dust.main.startLifetime.scale(), 2.5f);
  EXPECT_FLOAT_EQ(dust.main.startSpeed.scale(), 10);
}

TEST_F(Fx, ACopyWithAControllerOfItsOwnIsNotSwitchedOff) {
  const SceneObject& original = source(R"({"name": "root", "children": [
      {"id": 1, "name": "late", "components": [{"type": "~EffectControl"},
        {"type": "~DelayEffect", "fields": {"v_ShowTime": 1, "v_ShowTimeLen": 1}}]},
      {"name": "again", "components": [{"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#1"}}]}]})");
  below(original, "late").get<EffectControl>()->F_Init();
  const SceneObject& effect = play(original);
  // Three frames are far from the 32 of v_ShowTime, so the original is still hidden while its copy
  // is already seen.
  run(3);
  EXPECT_FALSE(below(effect, "late").active());
  EXPECT_TRUE(below(effect, "again/late").active());
}

TEST_F(Fx, RandomCopiesStayInTheirBoxAndEndWithTheEffect) {
  assets["spark"] = &source(R"({"name": "spark", "components": [QUAD, {"type": "~SpriteAni_n"}]})");
  const SceneObject& original = source(R"({"name": "root", "pos": [5, 0, 0], "components": [
      {"type": "FX.Effect.OnTimeDestroy", "fields": {"v_DestroyTime": 1}},
      {"type": "~RandTransform", "fields": {"v_ObjList": ["@spark"], "v_CreateTime": 0.2, "v_xWidth": 2,
        "v_bRandIndexAlways": true, "v_bRandPosAlways": true, "m_fDestroyTime": 0.125}}]})");
  // Taken after the sources were read, so that later differences come from the played effect
  // alone.
  const std::string before = living();
  for (const bool hang : {true, false}) {
    // Held copies are children of the effect and end with it. Loose ones outlive it by
    // m_fDestroyTime: the effect goes after 32 frames, at frame 36 its loose copies are still
    // there, and by frame 46 they are gone.
    original.get<RandTransform>()->v_bHangCurObj = hang;
    const Ref<SceneObject> effect = &play(original);
    run(20);
    // 20 frames are 0.625 s, which holds the times 0.2, 0.4 and 0.6, so three copies.
    ASSERT_EQ(effect->transform().childCount(), hang ? 3 : 0);
    // The box is 2 wide around the effect at x = 5, so copies lie between 4 and 6.
    for (const Transform* copy : effect->transform().children()) EXPECT_NEAR(copy->position().x, 5, 1);
    run(16);
    EXPECT_FALSE(effect);
    EXPECT_EQ(living() == before, hang);
    run(10);
    EXPECT_EQ(living(), before);
  }
}

TEST_F(Fx, NewSparksTakeThePlaceOfThoseThatHaveEnded) {
  assets["spark"] = &source(R"({"name": "spark"})");
  const SceneObject& effect = play(R"({"name": "shower", "components": [{"type": "~RandTransform", "fields":
      {"v_ObjList": ["@spark"], "v_CreateObjNum": 2, "v_CreateTime": 0.1, "v_bHangCurObj": true}}]})");
  for (int round = 0; round < 3; ++round) {
    // 0.625 s would be enough for six sparks at 0.1 s each, but no more than two may be there
    // together. What counts is how many are alive: after these are destroyed, the next round has
    // to fill both places again.
    run(20);
    ASSERT_EQ(effect.transform().childCount(), 2);
    // Walks over a copy of the child list, as destroying children may change the list itself.
    for (Transform* spark : std::vector(effect.transform().children())) destroy(&spark->object());
  }
}

TEST_F(Fx, LooseSparksGoWhenTheirEffectRestsOrEndByThemselves) {
  // Sparks with nothing to end them must go when the effect rests. Those that carry OnTimeDestroy
  // see to their own end and are left alone then, so only for the first kind is the list as it was
  // before.
  for (const char* end : {"", R"({"type": "FX.Effect.OnTimeDestroy"})"}) {
    assets["spark"] = &source(std::string(R"({"name": "spark", "components": [)") + end + "]}");
    const SceneObject& original = source(R"({"name": "shower", "components": [{"type": "~RandTransform", "fields":
        {"v_ObjList": ["@spark"], "v_bHangCurObj": false}}]})");
    const std::string without = living();
    SceneObject& effect = play(original);
    const std::string before = living();
    run(20);
    EXPECT_NE(living(), before);
    effect.setActive(false);
    run(2);
    EXPECT_EQ(living() == before, !*end);
    destroyNow(&effect);
    run(2);
    EXPECT_EQ(living(), without);
  }
}

TEST_F(Fx, NothingCopiesItselfWithoutEnd) {
  // The root names itself in both components, and "a" and "b" name each other, so a copy of one
  // would hold an order to copy the other. The two children counted at the end are "a" and "b"
  // themselves.
  const SceneObject& effect = play(R"({"id": 1, "name": "root", "components": [
      {"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#1"}},
      {"type": "~RandTransform", "fields": {"v_ObjList": ["#1"]}}], "children": [
      {"id": 2, "name": "a", "components": [{"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#3"}}]},
      {"id": 3, "name": "b", "components": [{"type": "~RepeatEffect", "fields": {"m_CopyEffect": "#2"}}]}]})");
  run(3);
  EXPECT_EQ(effect.transform().childCount(), 2);
}

TEST_F(Fx, ACurveFlashesFromItsStartAndEndsAtZero) {
  material("sheet", "varnel/specific/fx/rim_light");
  SceneObject& body = play(R"({"name": "body", "components": [QUAD,
      {"id": 1, "type": "FX.Effect.CurveRangeAni", "fields": {"v_CurveRange":
        {"v_Enable": true, "v_Loop": false, "v_Curve": {"keys": [[0.5, 1, 2, 2], [1.5, 3, 2, 2]]}}}},
      {"type": "FX.Effect.MeshEffect", "fields": {"v_CurveRangeAniList": ["#1"]}}]})");
  run(4);
  EXPECT_EQ(own(body).getFloat("_Range"), 0);
  send(body, "F_Start");
  // Time begins at the first key, 0.5, and not at 0: after half a second the curve is read at 1.0,
  // where 1 + 0.5 * 2 = 2. After 36 frames, 1.125 s, it is past its length of one second and gives
  // 0, not its last value 3.
  run(16);
  EXPECT_NEAR(own(body).getFloat("_Range"), 2, 0.1);
  run(20);
  EXPECT_EQ(own(body).getFloat("_Range"), 0);

  // With this shader the curve is written into the vector _Parameter instead of the number _Range.
  material("sheet", "Custom/ModelBase/NormalViewFlashAlphaTest_Specular");
  SceneObject& shiny = play(R"({"name": "shiny", "components": [QUAD,
      {"type": "FX.Effect.CurveRangeAni", "fields": {"v_CurveRange": {"v_Enable": true, "v_Loop": false}}}]})");
  send(shiny, "F_AddDefault");
  send(shiny, "F_Start");
  run(40);
  EXPECT_EQ(own(shiny).getVector("_Parameter"), Vec4(0.2f, 0, 1, 0));
}

TEST_F(Fx, CurvesAreStretchedAndMirrored) {
  const auto changed = [](Vec3 values, void (CurveAni::*change)()) {
    CurveAni curve;
    curve.v_ValueLen = 2;
    curve.F_SetKeyFrame({{0, values.x}, {1, values.y}, {2, values.z}});
    (curve.*change)();
    // Reads exactly at the keys, so the tangents between them do not matter.
    return Vec3(curve.v_Curve.evaluate(0), curve.v_Curve.evaluate(1), curve.v_Curve.evaluate(2));
  };
  // The lowest value stays and the range is brought to v_ValueLen: 1 to 5 spans 4, so 3 becomes 1
  // + 2 * 2 / 4 = 2.
  EXPECT_EQ(changed({1, 3, 5}, &CurveAni::F_ReSize), Vec3(1, 2, 3));
  // A flat curve has no range to divide by; it is lifted by v_ValueLen, 4 + 2 = 6.
  EXPECT_EQ(changed({4, 4, 4}, &CurveAni::F_ReSize), Vec3(6));
  // Mirrored between its lowest and highest value: 0 + 1 - 0.25 = 0.75.
  EXPECT_EQ(changed({0, 1, 0.25}, &CurveAni::F_Reversion), Vec3(1, 0, 0.75));
}

TEST_F(Fx, ValuesGoIntoThePrivateMaterial) {
  Material& shared = material("sheet", "varnel/specific/fx/cut");
  // The version shows whether anything wrote into the shared material, even a write that left a
  // value equal.
  const uint64_t untouched = shared.values.version();
  SceneObject& all = play(R"({"name": "all", "components": [QUAD, {"type": "~ColorMaskFlow_o"},
      {"type": "CutEffect", "fields": {"a": 3, "isReverce": true}},
      {"type": "FX.Effect.MaterialUv", "fields": {"v_TexName": "_Other", "v_UVOffset": [2, 3]}},
      {"type": "FX.Effect.MaterialColor", "fields": {"v_ColorName": ""}}]})");
  run(1);
  all.get<MaterialColor>()->F_SetColor({1, 0, 0, 1});
  EXPECT_EQ(own(all).color(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(Vec2(own(all).getFloat("_CutX"), own(all).getFloat("_Rev")), Vec2(3, 1));
  EXPECT_EQ(own(all).getTextureOffset(propertyId("_Other")), Vec2(2, 3));
  EXPECT_FALSE(own(all).values.has(propertyId("_ScrollX")));
  EXPECT_EQ(shared.values.version(), untouched);
}

TEST_F(Fx, AWarningLeavesTheRimAsItWas) {
  SceneObject &monster = make("monster"), &other = make("other");
  for (SceneObject* one : {&monster, &other}) {
    one->add<SkinnedMeshRenderer>().setSharedMaterial(&material("skin", "varnel/specific/fx/rim_light"));
    own(*one).setFloat("_RimValue", 0.5f);
  }
  SceneObject& mark = *clone(source(R"({"name": "mark", "components": [QUAD,
      {"type": "FX.Effect.MonsterWarnEffect"}]})"),
                             &monster.transform());
  auto& warning = *mark.get<MonsterWarnEffect>();
  warning.m_tc = &mark.add<TweenColor>();
  // With equal ends the tweens give the same value at all times, so the checks do not depend on
  // the frame. The x of the position is no place here: its 0.25 becomes the duration of the colour
  // tween.
  warning.m_tc->from = warning.m_tc->to = {1, 0, 0, 1};
  warning.m_tp = &mark.add<TweenPosition>();
  warning.m_tp->from = warning.m_tp->to = {0.25f, 0, 0};
  run(3);
  EXPECT_EQ(own(monster).getColor("_RimColor"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(own(monster).getFloat("_RimValue"), 2);
  EXPECT_FLOAT_EQ(warning.m_tc->duration, 0.25f);
  // Two warnings now share one monster. The second begins when the rim is already red with value
  // 2, so it must not take these for the values to put back.
  SceneObject& second = *clone(mark, &monster.transform());
  run(2);
  // Its effect rests, and then warns of another one.
  mark.setActive(false);
  mark.transform().setParent(&other.transform(), Transform::Keep::Local);
  mark.setActive(true);
  run(2);
  EXPECT_EQ(own(other).getFloat("_RimValue"), 2);
  destroyNow(&mark);
  // Put back by the destruction itself, before another frame runs.
  EXPECT_EQ(own(other).getFloat("_RimValue"), 0.5f);
  destroyNow(&second);
  // Only with the last warning gone does the monster get its rim back, as it was before the first.
  EXPECT_EQ(own(monster).getColor("_RimColor"), Color::white());
  EXPECT_EQ(own(monster).getFloat("_RimValue"), 0.5f);
}

// Moves the camera inside a frame, so that the test can see whether objects still turn to its new
// place before that frame ends.
Routine cutTo(Ref<Transform> camera, Vec3 place) {
  co_await nextFrame();
  camera->setPosition(place);
  camera->lookAt({});
}

TEST_F(Fx, ObjectsTurnToTheCamera) {
  camera->transform().setPosition({3, 4, 0});
  camera->transform().lookAt({});
  const Transform &face = make("face").add<FaceCamera>().transform(),
                  &plat = make("plat").add<PlatCamera>().transform(), &rot = make("rot").add<RotCamera>().transform();
  run(2);
  // Nothing turns as long as the camera carries no CameraRotation.
  EXPECT_EQ(face.forward(), Vec3(0, 0, 1));
  camera->object().add<CameraRotation>();
  run(3);
  // The camera is 5 away at (3, 4, 0), so the direction to it is 3 / 5 = 0.6 and 4 / 5 = 0.8.
  // PlatCamera drops the height and stays upright, which leaves (1, 0, 0); RotCamera points its up
  // axis along the camera's view, away from it.
  EXPECT_LT(glm::distance(face.forward(), Vec3(0.6f, 0.8f, 0)), 1e-4);
  EXPECT_LT(glm::distance(plat.forward(), Vec3(1, 0, 0)), 1e-4);
  EXPECT_LT(glm::distance(rot.up(), Vec3(-0.6f, -0.8f, 0)), 1e-4);
  camera->start(cutTo(&camera->transform(), {0, 0, 5}));
  run(1);
  for (const Transform* one : {&face, &plat}) EXPECT_LT(glm::distance(one->forward(), Vec3(0, 0, 1)), 1e-4);
}

TEST_F(Fx, SpreadFiltersThePictureOrSwitchesItselfOff) {
  camera->background = {0.25f, 0.25f, 0.25f, 1};
  // The first gets no shader and must switch itself off, without disturbing the second on the same
  // camera.
  auto &idle = camera->object().add<Spread>(), &spread = camera->object().add<Spread>();
  spread.shader = Shader::find("varnel/filter/spread");
  run(1);
  EXPECT_FALSE(idle.enabled());
  // Measured with the filter already at work, so the difference below comes from brightness alone.
  const int usual = pixel(drawFrame(), 32, 32).r;
  spread.brightness = 100;
  EXPECT_GT(pixel(drawFrame(), 32, 32).r, usual + 30);
}

TEST_F(Fx, QueuesAreGivenOnce) {
  Material &a = material("sheet", "varnel/other/mask_add"), &b = material("b", "varnel/other/mask_add");
  a.setRenderQueue(3500), b.setRenderQueue(3500);
  const SceneObject& original = source(R"({"id": 1, "name": "a", "components": [QUAD,
      {"type": "EffectRendererComponent", "fields": {"RenderList": ["#1", "#2", null]}}],
      "children": [{"id": 2, "name": "b", "components": [{"type": "MeshRenderer", "fields": {"materials": ["@b"]}}]}]})");
  // Clones share both materials, so adding again for each clone would push the queues up further
  // every time. Of three places in the list the first is drawn last: 3500 + 2 for a, 3500 + 1 for
  // b; the null still takes up a place.
  for (int i = 0; i < 3; ++i) play(original);
  EXPECT_EQ(std::pair(a.renderQueue(), b.renderQueue()), std::pair(3502, 3501));

  // RenderLayer gives the queue to the renderer's own material and leaves b at 3501;
  // RenderLayerShare writes into b itself. It comes second because its change stays.
  for (const auto& [type, shared] : {std::pair("RenderLayer", 3501), {"RenderLayerShare", 3050}}) {
    const SceneObject& dust = play(std::string(R"({"name": "dust", "components": [{"type": "ParticleSystem"},
        {"type": "ParticleRenderer", "fields": {"materials": ["@b"]}}, {"fields": {"v_CurLayer": 50}, "type": "~)") +
                                   type + "\"}]}");
    run(1);
    EXPECT_EQ(own(dust).renderQueue(), 3050);
    EXPECT_EQ(b.renderQueue(), shared);
  }
}

TEST_F(Fx, TheDemosHaloGlows) {
  setResolution(480, 480, false);
  runFrame();
  camera->background = {0.08f, 0.1f, 0.18f, 1};
  camera->fieldOfView = 40;
  camera->transform().setPosition({0, 2.4f, -6});
  camera->transform().lookAt({0, 1, 0});
  camera->object().add<CameraRotation>();
  Bundle& bundle = *Bundle::openFolder("demo/content/models/halo", "halo");
  EXPECT_EQ(bundle.check(), std::vector<std::string>());
  const std::string before = living();
  SceneObject& halo = play(*bundle.load<SceneObject>("halo"));
  // Looks after 18 frames and again after 68 in all, about 0.56 s and 2.1 s: the ring has ended by
  // the second look while the halo still glows.
  for (const int frames : {18, 50}) {
    run(frames);
    const Picture picture = drawFrame();
    // A corner shows only the background: 0.08, 0.1 and 0.18 times 255 are about 20, 26 and 46.
    expectPixels(picture, {{"night", 5, 470, {20, 26, 46}}});
    int golden = 0;
    // Steps by four bytes, the red of each pixel; above 150 it cannot be the background, whose red
    // is 20.
    for (size_t i = 0; i < picture.pixels.size(); i += 4) golden += picture.pixels[i] > 150;
    EXPECT_GT(golden, 2000);
    EXPECT_EQ(below(halo, "ring").active(), frames == 18);
  }
  destroyNow(&halo);
  run(2);  // the copies of its meshes and materials end with whoever holds them
  EXPECT_EQ(living(), before);
  bundle.unload(true);
}

}  // namespace
}  // namespace client
