/*
 * Draws a small fixed scene through the main camera and checks what post effects do to it, how
 * their values are found and what remains when they are gone. The fixture fills the effect table,
 * builds the scene and keeps one picture without effects; the tests add effects through
 * PostEffectSingleton, draw again and compare the two around chosen pixels. Other tests follow the
 * values of an effect, which can come from the table, a map, a script or a display element, and
 * check which of them counts and which returns afterwards. The last tests cover components that a
 * camera brings itself and the screen's brightness.
 */
#include "core/config/EngineQualitySet.h"
#include "effects/records/ScreenRecords.h"
#include "platform/gfx/render/lens_bloom.h"
#include "platform/gfx/render/primitives.h"
#include "platform/object/message.h"
#include "platform/phone/plugin.h"
#include "render/BrightnessSetting.h"
#include "render/post/Blooms.h"
#include "render/post/Blurs.h"
#include "render/post/ColorEffects.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/Distortions.h"
#include "render/post/MapMask.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectProxy.h"
#include "render/post/PostEffectSingleton.h"
#include "tests/effects/combines/effect_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using enum ePostEffectType;

// The camera looks along z at a chequered wall 10 away; a unit there is 12.8 pixels. Before the wall, a white square
// at the top left, a glowing green one at the top right, and at the bottom right a red one that hides another
// glowing one. At the bottom left are the casters of the distortions; a blue square hides the left of them.
class PostEffects : public EffectWorld {
 protected:
  static constexpr int kSide = 256;

  // The order matters: the table has to be filled before a test adds an effect, and the picture
  // for comparison is drawn last, when the scene is complete and no effect is on it.
  PostEffects() {
    setResolution(kSide, kSide, false);
    presentScreen();
    managers.RegSingleton(&post);
    post.InitSingleton();
    // A row's last column lists parameters separated by &, each made of kind, name and values
    // separated by ^. So float^Power^0.2 sets the field Power of that effect to 0.2.
    fill({"1,bloom,,float^exposure^0.9", "2,,,", "3,,,float^Power^0.2",
          "4,,,float4^SpriteParameter^1^1^0^0&tex^SpriteTex", "5,,,", "6,,,", "7,,,float^offset^1.5&float^depth^5",
          "9,,,", "10,,,float^Power^0.2&tex^distortionMap", "11,,,float^exposure^0.9&float^threshold^0.3",
          "12,,,float^strength^0.04", "13,,,", "14,,,", "15,,,"});
    camera.setEnabled(true);
    camera.transform().setPosition({});
    camera.transform().setEuler({});
    camera.fieldOfView = 90;
    camera.farPlane = 50;

    // The wall is 20 wide and fills the view, so 16 fields on a side are 16 pixels each. The
    // middle of the picture is then a corner where four fields meet, and a blur shows there.
    const auto checks = [](Vec2 p) {
      return (int(p.x * 16) + int(p.y * 16)) % 2 ? Color{0.4f, 0.25f, 0.1f, 1} : Color{0.05f, 0.1f, 0.2f, 1};
    };
    square({0, 0, 10}, 20, kSolid, checks);
    square({-2.5f, 2.5f, 5}, 1.5f, kSolid, plain({1, 1, 1, 1}));
    square({2.5f, 2.5f, 5}, 1.5f, "varnel/specific/fx/glow", plain({0.2f, 1, 0.2f, 1}));
    square({3.5f, -3.5f, 7}, 1, "varnel/specific/fx/glow", plain({0.2f, 1, 0.2f, 1}));
    square({2.5f, -2.5f, 5}, 1.5f, kSolid, plain({0.45f, 0, 0, 1}));
    square({-2.6f, -1.5f, 3}, 1, kSolid, plain({0, 0, 0.45f, 1}));
    // The two casters cover the same place and differ only in their layer.
    square({-2.5f, -2.5f, 5}, 3, "hidden/textured_distortion_map", plain({1, 1, 0.5f, 1})).setLayer(18);
    square({-2.5f, -2.5f, 5}, 3, "hidden/textured_distortion_map", plain({1, 1, 0.5f, 1})).setLayer(19);
    before = draw();
  }
  // The singleton is a member of this fixture and goes before the base class does, so the managers
  // must let go of it first.
  ~PostEffects() override { managers.UnRegSingleton(&post); }

  void fill(const std::vector<std::string>& rows) {
    fillTable(*tables.GetOrCreateCsv(eAllCSV::ePostEffect), "int,string,string,string", rows);
  }
  static std::function<Color(Vec2)> plain(Color color) {
    return [=](Vec2) { return color; };
  }
  static SceneObject& square(Vec3 at, float size, const char* shader, const std::function<Color(Vec2)>& color) {
    SceneObject& made = *makePrimitive(Shape::Quad, "square");
    made.transform().setPosition(at);
    made.transform().setLocalScale(Vec3(size));
    Texture2D* texture = paint("", color);
    // Without this the fields of the wall would run into one another at their borders.
    texture->setFilterMode(FilterMode::Point);
    made.get<Renderer>()->setSharedMaterial(material("", shader, texture, Color::white()));
    return made;
  }
  static Picture draw() { return Pictures::drawFrame(); }
  template <class T>
  T* add(ePostEffectType type) {
    return as<T>(post.AddPostEffect(kMain, type).PostEffectScript());
  }
  // The most that a colour has changed within three pixels of that place.
  int change(const Picture& now, glm::ivec2 at) const {
    // Looks at 7 by 7 pixels and returns the largest difference in red, green or blue; alpha is
    // left out. A single pixel may happen to keep its colour under an effect. The place must be at
    // least 3 pixels away from the border of the picture.
    int most = 0;
    for (int i = 0; i < 49; ++i) {
      const int x = at.x + i % 7 - 3, y = at.y + i / 7 - 3;
      const Color32 a = Pictures::pixel(before, x, y), b = Pictures::pixel(now, x, y);
      most = std::max({most, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
    }
    return most;
  }
  // Without what the pool of targets keeps for a while.
  std::string living() {
    // At 8 by 8 the large targets are no longer asked for, and 70 frames give the pool time to
    // drop them. The size is then set back for the next drawing.
    setResolution(8, 8, false);
    run(70);
    setResolution(kSide, kSide, false);
    return livingObjects();
  }

  PostEffectSingleton post;
  Camera& camera = *render.GetMainCamera();
  Picture before;
};

// A unit at distance 5 is 25.6 pixels, so the white square has its centre at (64, 192) and reaches
// from about 45 to 83. The green one begins at about 173, which puts both places beside a square
// some 7 pixels outside it. Rows count from the bottom.
constexpr glm::ivec2 kBesideWhite(90, 192), kBesideGreen(166, 192), kInWhite(64, 192);
// The casters reach from about 26 to 102 both ways, the blue square in front covers them up to
// about 38. So x = 80 lies on a visible part and x = 30 on a hidden one.
constexpr glm::ivec2 kEdgeOfWhite(83, 192), kOnCaster(80, 48), kHiddenCaster(30, 64), kMiddle(128, 128);

TEST_F(PostEffects, TheMaskOfTheDepthDistortionLeavesTheScene) {
  SceneObject &masked = square({0, 0, 5}, 1, kSolid, plain({1, 1, 1, 1})), *gone = SceneObject::make("gone");
  // The list also holds an object that is destroyed before the first drawing, and the effect has
  // to pass over it.
  add<DepthDistortionEffect>(eDepthDistortionEffect)->m_distortMask = {gone, &masked};
  destroyNow(gone);
  // The first frame still shows the white square of the mask. From the next one on it is out of
  // the scene, and the middle looks almost as it did without it.
  EXPECT_GT(change(draw(), kMiddle), 100);
  EXPECT_LT(change(draw(), kMiddle), 8);
}

TEST_F(PostEffects, EachTypeShowsAndLeavesNothing) {
  // Only the lower half differs from 0.5, so the caster at the bottom is shifted and the place
  // beside the green square, in the upper half, stays. The veil works alike: it covers the lowest
  // 0.4 of the picture and leaves the middle free.
  Texture2D* const bent = paint("", [](Vec2 p) { return Color{p.y < 0.5f ? 1 : 0.5f, 0.5f, 0.5f, 1}; });
  Texture2D* const veil = paint("", [](Vec2 p) { return Color{1, 0.8f, 0, p.y < 0.4f ? 0.6f : 0}; });
  Texture2D* const locked = paint("", plain({1, 0, 0, 1}));
  // For each type, one place that must change and one that must not. The second is chosen so that
  // the effect has nothing to do there: white has no colour to lose to the grey, a blur inside one
  // colour changes nothing, and for the depth of field the white square lies at the 5 that the
  // table gives as depth. With canBeForbidden false, the effect goes on showing even when it is
  // not allowed.
  const struct {
    ePostEffectType type;
    glm::ivec2 changes, stays;
    bool canBeForbidden = true;
    std::function<void()> prepare = [] {};
  } cases[] = {
      {eBloom, kBesideWhite, kMiddle},
      {eMotionBlur, {16, 240}, kInWhite},
      {eDistortion, kOnCaster, kBesideGreen},
      {eSprite, kOnCaster, kMiddle, true, [&] { post.SetTexture(kMain, eSprite, "SpriteTex", veil); }},
      {eGray, kMiddle, kInWhite},
      {eDepthOfField, kMiddle, {78, 192}},
      {eBloomPlus, kBesideWhite, kMiddle},
      {eSceneDistortion, kOnCaster, kBesideGreen, true,
       [&] { post.SetTexture(kMain, eSceneDistortion, "distortionMap", bent); }},
      {eGlow, kBesideGreen, {192, 64}, false},
      {eDepthDistortionEffect, kOnCaster, kHiddenCaster, false},
      {eGaussianBlur, kEdgeOfWhite, kInWhite},
      {eMotionBlurPlus, {16, 240}, kInWhite},
      {eMapMask, {160, 100}, {100, 100}, false, [&] { add<MapMask>(eMapMask)->Init({.area = locked}, {}); }},
  };
  // The renderer makes its default textures and meshes when they are first used.
  for (const auto& one : cases) add<PostEffectsBase>(one.type);
  // The round before the count adds, draws and removes the effects once, so that shared objects
  // made on first use are already in the list and do not pass for leftovers.
  add<MapMask>(eMapMask)->Init({}, {});
  draw();
  for (const auto& one : cases) post.RemovePostEffect(kMain, one.type);
  living();  // and the bundle of a resource closes after a while
  const std::string objects = living();

  Pictures::expectPixels(before, {});
  for (const auto& one : cases) {
    SCOPED_TRACE(one.type);
    ASSERT_TRUE(add<PostEffectsBase>(one.type));
    one.prepare();
    const Picture with = draw();
    Pictures::expectPixels(with, {});
    EXPECT_GT(change(with, one.changes), 12);
    EXPECT_LT(change(with, one.stays), 8);
    // Forbidding must give back the untouched picture to the last bit, or, for the types that
    // cannot be forbidden, must not.
    post.SetAllowPostEffect(kMain, one.type, false);
    EXPECT_EQ(draw().pixels == before.pixels, one.canBeForbidden);
    post.RemovePostEffect(kMain, one.type);
    EXPECT_TRUE(draw().pixels == before.pixels);
    // An effect that needs the camera's depth has to withdraw that request when it goes.
    EXPECT_EQ(camera.depthTextureMode, 0);
  }
  EXPECT_EQ(living(), objects);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PostEffects, FollowOneAnotherAlsoOnOwnBuffers) {
  add<Gray>(eGray);
  add<Glow>(eGlow);
  const Picture plainly = draw();
  const Color32 beside = Pictures::pixel(plainly, kBesideGreen.x, kBesideGreen.y);
  // In a grey picture red and green would be equal. More green than red beside the square means
  // that the glow is laid on after the grey.
  EXPECT_GT(beside.g, beside.r + 12);
  // The red of 0.45 is about 115, and its share in the grey is 0.299, which gives 34. A glow
  // shining through would raise the green.
  Pictures::expectPixels(plainly, {{"nothing glows through the red square", 192, 64, {34, 34, 34}}});

  // With its own colour and depth buffers the camera must show the same picture, with effects,
  // without them and in a photo of the world.
  auto& buffers = camera.object().add<CustomDepthTexture>();
  Pictures::expectPixels(draw(), {{"the same", kBesideGreen.x, kBesideGreen.y, {beside.r, beside.g, beside.b}}});
  for (const ePostEffectType type : {eGray, eGlow}) post.RemovePostEffect(kMain, type);
  EXPECT_LT(change(draw(), kEdgeOfWhite), 2);
  Pictures::expectPixels(readTarget(*render.GetRenderTexture(kMain)), {{"a photo", 64, 192, {255, 255, 255}}});

  add<MapMask>(eMapMask)->Init({.customDepth = true, .area = paint("", plain({1, 0, 0, 1}))}, {});
  EXPECT_GT(change(draw(), {160, 100}), 12);
  EXPECT_LT(change(draw(), {100, 100}), 5);
  int width = 0;
  buffers.onColorRTChanged.add([&](RenderTexture* color) { width = color->width(); });
  // The buffers are made anew for the new size, and whoever listens is given the new colour
  // target. Nothing is looked at before the next drawing.
  setResolution(100, 100, false);
  draw();
  EXPECT_EQ(width, 100);
}

TEST_F(PostEffects, DistortionsOutliveACutsceneAndAnotherShapeOfTheScreen) {
  for (const ePostEffectType type : {eDistortion, eDepthDistortionEffect}) {
    SCOPED_TRACE(type);
    add<PostEffectsBase>(type);
    draw();
    // Switching the camera's object off and on puts its effects through the same, and a distortion
    // has to find its casters again after that.
    camera.object().setActive(false);
    runFrame();
    camera.object().setActive(true);
    runFrame();
    EXPECT_GT(change(draw(), kOnCaster), 12);
    post.RemovePostEffect(kMain, type);
  }
  const auto* distortion = add<Distortion>(eDistortion);
  setResolution(2 * kSide, kSide, false);
  runFrame();
  draw();
  // The map follows the screen: twice 256 makes 512.
  EXPECT_EQ(distortion->distortionMap->width(), 2 * kSide);
}

TEST_F(PostEffects, TheQualityForbidsAndAWorldMayComeLate) {
  EngineQualitySet::setQLevel(0);
  const Bloom* bloom = add<Bloom>(eBloom);
  EXPECT_FALSE(bloom->CanShow());
  // The level is changed under an effect that already exists, and the same script must notice it.
  EngineQualitySet::setQLevel(2);
  EXPECT_TRUE(bloom->CanShow());
  post.GetPostEffect(kMain, eBloom)->SetEnable(false);
  // Allowing what was allowed already is no change, so it does not undo the SetEnable(false)
  // before it.
  post.SetAllowPostEffect(kMain, eBloom, true);
  EXPECT_FALSE(bloom->CanShow()) << "it was allowed already";

  constexpr eWorldType late = eWorldType::eCutSceneWorld;
  // Before the world has a camera, effects may be allowed and added without an error; there is
  // merely no script. Adding the effect once more when the world is there brings it.
  post.SetAllowPostEffect(late, eMapMask, true);
  EXPECT_FALSE(post.AddPostEffect(late, eMapMask).PostEffectScript());
  render.AddCameraWorld(std::make_shared<CameraWorld>(late));
  EXPECT_TRUE(post.AddPostEffect(late, eMapMask).PostEffectScript());

  // This Gray is put on the camera past the singleton, which then gives no script for eGray. The
  // further calls for such types, also for a number like -5 that names none, must pass without a
  // logged error.
  camera.object().add<Gray>();
  for (const ePostEffectType without : {eGray, eColorMul, eScreenTest, ePostEffectType(-5)}) {
    EXPECT_FALSE(add<PostEffectsBase>(without));
    post.SetFloat(kMain, without, "any", 1);
    post.SetAllowPostEffect(kMain, without, false);
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PostEffects, BadParametersAreLoggedAndSkipped) {
  // These rows mix good parameters with a missing value, a word instead of a number, four numbers
  // for a plain float, an unknown name, an empty part and a float4 with two numbers. Of the floats
  // in row 1 two remain. Threshold and exposure keep the defaults of Bloom, and intensity gets its
  // 3.
  fill(
      {"1,,,float^threshold&float^exposure^x&float4^intensity^1^2^3^4&float^unknown^1&float^intensity^3&&float^"
       "threshold^9",
       "13,,,float^Times^3&float4^a^1^2"});
  // Takes the messages from reading the table out of the list, so that the count below starts with
  // those from adding the effects.
  EXPECT_EQ(std::exchange(errors, {}).size(), 3u);
  EXPECT_EQ(PostEffectCsv::Row(1)->m_dicPropetyTypeSet.get(ePostEffectDataType::eFloat).size(), 2u);
  const Bloom& bloom = *add<Bloom>(eBloom);
  EXPECT_EQ(Vec3(bloom.threshold, bloom.exposure, bloom.intensity), Vec3(0.5f, 0.3f, 3));
  EXPECT_EQ(add<GaussianBlur>(eGaussianBlur)->Times, 1);
  // One is the float4 for the intensity, the other the float for Times, which stays at 1.
  EXPECT_EQ(errorsWith("another kind of value"), 2);

  errors.clear();
  for (int i = 0; i < 3; ++i) post.SetFloat(kMain, eBloom, "nothing", 1);
  post.SetTexture(kMain, eBloom, "intensity", nullptr);
  // The same missing name is reported once, not three times. A texture for a field that holds a
  // number is reported as a missing parameter too.
  EXPECT_EQ(errors,
            (std::vector<std::string>{"后期脚本px中找不到名为nothing的参数", "后期脚本px中找不到名为intensity的参数"}));
  PostEffectProxy::SetPostEffect(0, eBloom, "intensity", 2);
  EXPECT_EQ(bloom.intensity, 2);
  // Scripts of a map may reach some types only; the others throw, whether the number belongs to an
  // effect or not.
  for (const int32_t other : {0, int32_t(eGlow), int32_t(eGaussianBlur), 16})
    EXPECT_THROW(PostEffectProxy::SetPostEffect(0, other, "intensity", 2), OutOfRanceError) << other;

  post.SetConst(kMain, eGaussianBlur, 2, "_Tint", {1, 0.5f}, true);
  // The group writes a pass out as text, every entry closed by &, the constant with its name and
  // values. A pass that was not set up gives nothing.
  EXPECT_EQ(post.AddGroup(kMain).GetPostEffectInfo(1, 2)->ToString(), "2^target^1^1&2^float4^_Tint^f^1^0.5&");
  EXPECT_FALSE(post.AddGroup(kMain).GetPostEffectInfo(0, 20));
}

TEST_F(PostEffects, AMapsValuesCountUntilItIsLeft) {
  fill({"1,,,float^exposure^0.9"});
  // The script is fetched anew at each call, since switching the effect off and on replaces it.
  const auto exposure = [&] { return as<Bloom>(post.GetPostEffect(kMain, eBloom)->PostEffectScript())->exposure; };
  // The value is set before the effect exists, so it has to be remembered and given to each new
  // script until the map ends. Then the 0.9 of the table returns.
  post.SetMapValue(kMain, eBloom, "exposure", 0.5f);
  for (int i = 0; i < 2; ++i) {  // the player switches it on, off and on
    post.AddPostEffect(kMain, eBloom);
    EXPECT_EQ(exposure(), 0.5f);
    if (i == 0) post.RemovePostEffect(kMain, eBloom);
  }
  post.EndMapValues();
  EXPECT_EQ(exposure(), 0.9f);
  post.SetMapValue(kMain, eBloom, "exposure", 0.5f);
  post.SetFloat(kMain, eBloom, "exposure", 0.7f);
  // The script wrote later than the map, so the end of the map must not put the table's value over
  // it.
  post.EndMapValues();
  EXPECT_EQ(exposure(), 0.7f) << "a script's";
}

// Whoever wants effects and for how long, and whichever cameras come: those that are wanted are there, each with its
// own value, and no others.
TEST_F(PostEffects, FreshOnesAreLikeThoseThatAreThere) {
  constexpr eWorldType world = eWorldType::eCutSceneWorld;
  // What the test itself expects of one effect, kept beside the real one: who wants it, whether it
  // is allowed, and the values that lie over the one from the table.
  struct Wanted {
    ePostEffectType type;
    const char* field;
    float table;
    bool isOpen = false, isAllowed = true, hasElements = false;
    std::optional<float> ofElements = {}, ofMap = {};
  };
  const auto root = [&] { return render.GetCameraWorld(world) ? render.GetCameraWorld(world)->GetRoot() : nullptr; };
  forRounds(300, [&](Round& round) {
    // Camera, map values and the singleton's memory of the last round go first, since the
    // expectations start from nothing open and everything allowed.
    if (root()) destroyNow(root());
    post.EndMapValues();
    post.UnInitSingleton();
    std::vector<Wanted> effects{{eBloom, "exposure", 0.9f}, {eSceneDistortion, "Power", 0.2f}, {eGray, "", 0}};
    // Up to 19 random steps, each on one of the three effects. They are checked together at the
    // end, so that the order in which the wishes came must not matter.
    for (int32_t left = round.below(20); left > 0; --left) {
      Wanted& one = effects[size_t(round.below(3))];
      round.note(toText(int32_t(one.type)));
      round.step({
          {"open", [&] { post.AddPostEffect(world, one.type), one.isOpen = true; }},
          {"close", [&] { post.RemovePostEffect(world, one.type), one.isOpen = false; }},
          {"quality", [&] { post.SetAllowPostEffect(world, one.type, one.isAllowed = round.maybe()); }},
          {"an element",
           [&] {
             // An element can borrow an effect only from a camera that is there.
             if (root()) post.BorrowPostEffect(world, one.type), one.hasElements = true;
           }},
          {"its value",
           [&] {
             if (!*one.field) return;
             const float value = float(round.below(9));
             post.SetFloat(world, one.type, one.field, value, ValueFor::Borrowers);
             // A value for borrowers counts only while somebody borrows. Without one it is lost
             // and does not turn up for a later element.
             if (one.hasElements) one.ofElements = value;
           }},
          {"its end",
           [&] {
             post.GiveBackPostEffect(world, one.type);
             one.hasElements = false;
             one.ofElements.reset();
           }},
          {"the map's value",
           [&] {
             // The assignment in the argument notes the expected value and passes the same number
             // on. It is remembered even when no camera or effect is there.
             if (*one.field) post.SetMapValue(world, one.type, one.field, *(one.ofMap = float(round.below(9))));
           }},
          {"another map",
           [&] {
             post.EndMapValues();
             for (Wanted& each : effects) each.ofMap.reset();
           }},
          {"another camera",
           [&] {
             // Only the elements go with the camera. That an effect is open, forbidden or has a
             // map's value is kept for the next camera, which may come at once or not at all.
             for (Wanted& each : effects) {  // they end with theirs
               post.GiveBackPostEffect(world, each.type);
               each.hasElements = false;
               each.ofElements.reset();
             }
             if (root()) destroyNow(root());
             if (round.maybe()) render.AddCameraWorld(std::make_shared<CameraWorld>(world));
           }},
      });
    }
    for (const Wanted& one : effects) {
      const PostEffect* effect = post.GetPostEffect(world, one.type);
      const PostEffectsBase* script = effect ? effect->PostEffectScript() : nullptr;
      ASSERT_EQ(script != nullptr, root() && (one.isOpen || one.hasElements)) << one.type;
      if (!script) continue;
      EXPECT_EQ(script->CanShow(), one.isAllowed) << one.type;
      // An element's value goes before the map's and that before the table's: with 0.9 in the
      // table, 4 from the map and 7 from an element it is 7, then 4 when the element ends, then
      // 0.9 when the map does. Gray has no such field and is passed over.
      if (const Field* field = script->classInfo().field(one.field))
        EXPECT_EQ(*static_cast<const float*>(field->in(script)), one.ofElements.value_or(one.ofMap.value_or(one.table)))
            << one.type;
    }
    // Counts the scripts on the camera as well, so that one left over or made twice is found.
    if (root())
      EXPECT_EQ(root()->getAll<PostEffectsBase>().size(),
                std::ranges::count_if(effects, [](const Wanted& one) { return one.isOpen || one.hasElements; }));
  });
}

TEST_F(PostEffects, ATextureIsHeldAsLongAsItsEffect) {
  const Ref<SpriteEffect> sprite = add<SpriteEffect>(eSprite);
  post.SetTextureByID(kMain, eSprite, "SpriteTex", kTexture);
  // The texture is loaded over several frames, so the test waits until the script has it.
  EXPECT_TRUE(runUntil([&] { return bool(sprite->SpriteTex); }));
  const ResourcePtr texture = loadNow(kTexture);
  // Counted while both the effect and the test hold the texture. Removing the effect must take off
  // exactly one; the test gives its own back at the end.
  const int32_t holders = texture->GetRef();
  post.RemovePostEffect(kMain, eSprite);
  EXPECT_EQ(texture->GetRef(), holders - 1);
  resources.UnLoadResource(texture);
}

TEST_F(PostEffects, ElementsShareOneAndDriveIt) {
  camera.setEnabled(false);
  addDisplays();
  const auto element = [&](const char* more) {
    return define(std::string(R"({"_eType": "ePostEffect", "_ePostEffectType": "eSceneDistortion", )") + more + "}");
  };
  const int32_t first = element(R"("_fEndTime": 0.6, "Offset": [[0, 0, 0, 1], [1, 1, 0.5, 1]])");
  // The texture's number is written straight into the element's data.
  static_cast<RESOURCE_ELEMENTDATA&>(*effects.GetElementCombineData(first)->_listElement[0])._uResID = kTexture;
  play(first);
  play(element(R"("_fEndTime": 1)"));
  // Thirty frames are about half a second. The offset is halfway from 0 to 0.5 by then, hence
  // 0.25.
  run(30);
  const Ref<SceneDistortion> script = camera.object().get<SceneDistortion>();
  ASSERT_TRUE(script);
  EXPECT_NEAR(script->Power, 0.5f, 0.03f);
  EXPECT_NEAR(script->Offset, 0.25f, 0.02f);
  EXPECT_TRUE(script->distortionMap);
  // Fifty frames are about 0.83 seconds, past the 0.6 of the first element but before the end of
  // the second.
  run(20);
  EXPECT_FALSE(script) << "the first to end ends it for both";
  run(20);

  // One that was opened stays, as it was.
  const Ref<SceneDistortion> opened = add<SceneDistortion>(eSceneDistortion);
  play(first);
  run(30);
  EXPECT_NEAR(opened->Power, 0.5f, 0.03f);
  run(20);
  ASSERT_TRUE(opened);
  // The element has left nothing behind: the power is the table's 0.2 again and its texture is
  // gone.
  EXPECT_EQ(opened->Power, 0.2f);
  EXPECT_FALSE(opened->distortionMap);

  // What the map sets meanwhile comes after the element.
  play(first);
  run(10);
  // While the element runs, its own power goes on showing. The 0.3 waits beneath it and appears
  // when the element has ended.
  PostEffectProxy::SetPostEffect(0, eSceneDistortion, "Power", 0.3f);
  PostEffectProxy::SetPostEffect(0, eSceneDistortion, "Scale", 2);
  run(20);
  EXPECT_NEAR(opened->Power, 0.5f, 0.03f);
  run(20);
  EXPECT_EQ(opened->Power, 0.3f);
  EXPECT_EQ(opened->Scale, 2);

  // And closing it takes nothing from an element.
  play(first);
  run(10);
  // The effect is no longer open but still borrowed, so it lives on until the element ends at 0.6
  // seconds.
  post.RemovePostEffect(kMain, eSceneDistortion);
  EXPECT_TRUE(opened);
  run(40);
  EXPECT_FALSE(opened);
}

TEST_F(PostEffects, CamerasMayBringGradingAndSpread) {
  auto& grade = camera.object().add<BrightnessContrastGamma>();
  // With its default values the grading must leave the picture as it is.
  EXPECT_LT(change(draw(), kMiddle), 2);
  grade.redCoeff = 0.25f;
  Pictures::expectPixels(draw(), {{"half the red", 64, 192, {128, 255, 255}}});
  destroyNow(&grade);

  camera.object().add<LensBloom>();
  // The spread sits on an object of its own and works through the LensBloom of the camera.
  auto& spread = SceneObject::make("effect")->add<SpreadCamera>();
  spread.V_R = 2;
  run();
  const Picture with = draw();
  Pictures::expectPixels(with, {});
  EXPECT_GT(change(with, kBesideWhite), 60);
  // At zero the picture must be the untouched one again, although both components are still there.
  spread.V_Delta = 0;
  run();
  EXPECT_TRUE(draw().pixels == before.pixels);
}

TEST(Brightness, IsTheSystemsUntilTheAppSetsOne) {
  BrightnessSetting& screen = BrightnessSetting::Instance();
  EXPECT_EQ(&screen, &BrightnessSetting::Instance());
  EXPECT_EQ(screen.GetBrightness(), 0.5f);
  float told = 0;
  screen.RegisterBrightnessChangeEvent([&](float brightness) { told = brightness; });
  screen.SetApplicationBrightnessTo(0.25f);
  // A change reaches the listener in two steps, first as a message of the platform and then as a
  // post, so both have to be delivered by hand.
  plugin::sendDueMessages();
  deliverPosts();
  EXPECT_EQ(told, 0.25f);
  screen.UnRegisterBrightnessChangeEvent();
  // A negative value hands the brightness back to the system. Nobody listens any more, so the
  // number told before stays.
  screen.SetApplicationBrightnessTo(-1);
  plugin::sendDueMessages();
  deliverPosts();
  EXPECT_EQ(told, 0.25f);
  // The instance lives on a scene object that would otherwise outlast the test.
  destroyNow(&screen.object());
}

}  // namespace
}  // namespace client
