/*
 * Exercises the photo stages, which show figures through a camera of their own, either into a
 * render target or on the screen over the world. Stages adds the manager under test and a table of
 * nine stages to ObjectWorld. A test typically opens a stage, puts a display or an anchor on one
 * of its places, runs frames until what it needs has loaded, and compares pixels, layers,
 * positions or logged errors. Opening comes first, since it gives the stage its world and with
 * that the layer its camera sees. One test takes random steps and compares the outcome with stages
 * set up directly.
 */
#include "core/config/RenderConfig.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/photo/PhotoSingleton.h"
#include "objects/photo/PhotoStageCsv.h"
#include "platform/base/number.h"
#include "platform/gfx/render/primitives.h"
#include "tests/engine/scripts.h"
#include "tests/objects/object_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using Lines = std::vector<std::string>;

// Stage 0 is 128 x 64 and shows 4 x 2 units; the others have one place and no background.
template <class Manager>
class Stages : public ObjectWorld {
 protected:
  Stages() {
    setResolution(128, 128, false);
    presentScreen();
    managers.RegSingleton(&photos);
    photos.InitSingleton();
    // The size columns are height, then width: stage 3 is 24 high and 16 wide. Nine rows are one
    // more than can be open together. Of the backgrounds, the second brings a rectangle of its own
    // and the third names 77, which has no file.
    Lines rows{"0,first,64,128,1,glow\\half\\none,1000\\1000;0;-1;1;2\\77,0_0.25_0_0_0_0_1_7,,0_0_-5_0_0_0_64_30"};
    for (int i = 1; i < 9; ++i) rows.push_back(toText(i) + ",alike," + toText(i * 8) + ",16,1,,,0_0_0_0_0_0_1_7,,");
    fillTable(*tables.GetOrCreateCsv(eAllCSV::ePhotoStage),
              "int,string,int,int,bool,string,string,string,string,string", rows);
  }
  ~Stages() override { managers.UnRegSingleton(&photos); }

  // An anchor with a box that is red towards the camera and green behind.
  uint32_t addBox(int32_t stage) {
    const uint32_t handle = objects.CreateEmptyDisplayObject(kMain, {}, {}, 1);
    EmptyDisplayObject& anchor = *objects.GetEmptyDisplayObject(handle);
    // Two cubes of 0.4, centred 0.2 before and behind the anchor, meet at its middle; from the
    // camera at z = -5 the red one hides the green.
    for (const auto& [z, color] : {std::pair{-0.2f, Color{1, 0, 0, 1}}, {0.2f, Color{0, 1, 0, 1}}}) {
      SceneObject& half = *makePrimitive(Shape::Cube, "half");
      half.transform().setParent(&anchor.node()->transform(), Transform::Keep::Local);
      half.transform().setLocalPosition({0, 0, z});
      half.transform().setLocalScale(Vec3(0.4f));
      // Taken from the world that the stage has now, so the stage must be open before the box is
      // built.
      half.setLayer(CullLayerDefine::World2Layer(photos.GetStageWorldType(stage)));
      half.get<Renderer>()->setSharedMaterial(material("", kSolid, paint("", [&](Vec2) { return color; }), color));
    }
    photos.SetEmptyDisplayObject(stage, &anchor, 0);
    return handle;
  }
  bool waitForBackground() {
    return runUntil(
        [&] { return render.GetCamera(photos.GetStageWorldType(0))->transform().find("StageBackground0"); });
  }

  Manager manager;
  PhotoSingleton& photos = manager;
};
using Photos = Stages<RenderTargetStageSingleton>;
using BackRendered = Stages<BackRenderStageSingleton>;

TEST_F(Photos, StagesTakeTheWorldsInTurn) {
  EXPECT_EQ(photos.GetStageWorldType(0), 33);
  // The first eight get the worlds 4 to 11 in turn, while a stage that isn't open answers 33 as
  // above. Opening one again gives its old number and no second world.
  for (int i = 0; i < 8; ++i) EXPECT_EQ(photos.ActiveStage(i), i);
  EXPECT_EQ(photos.ActiveStage(2), 2);
  EXPECT_EQ(photos.GetStageWorldType(7), 11);
  EXPECT_EQ(Camera::main(), render.GetMainCamera());
  // Stage 8 has a row but finds the eight worlds taken; 9 and -1 have no row. That makes the three
  // messages below, in this order.
  EXPECT_EQ(photos.ActiveStage(8), -1);
  EXPECT_EQ(photos.ActiveStage(9), -1);
  EXPECT_EQ(photos.GetWidth(-1), -1);
  EXPECT_EQ(errors,
            (Lines{"不能申请px更多拍照场景,同一时px刻最多7个目前。", "不存在此photoStage", "不存在此photoStage"}));

  EXPECT_EQ(photos.GetTarget(0)->name(), "firsttar");
  EXPECT_EQ(photos.GetTarget(1)->name(), "aliketar");
  // The Ref turns false when the texture is destroyed, whereas the camera of world 7 stays and is
  // just switched off.
  const Ref<RenderTexture> target = photos.GetTarget(3);
  photos.DeactiveStage(3);
  EXPECT_FALSE(target || render.GetCamera(7)->enabled());
  // The result is a position among the open stages, not a world: closing stage 3 moved the later
  // ones up, so the newcomer comes last, at position 7, while the world it takes is the one that
  // stage 3 left.
  EXPECT_EQ(photos.ActiveStage(8), 7);
  EXPECT_EQ(photos.GetStageWorldType(8), 7);

  const Ref<RenderTexture> shown = photos.GetTarget(1);
  // Stage 3 takes over the world and the very texture of stage 1; the texture is resized to the
  // height in its new row, 3 * 8 = 24.
  photos.SwitchStage(1, 3);
  EXPECT_EQ(photos.GetStageWorldType(3), 5);
  EXPECT_EQ(photos.GetTarget(3), shown.get());
  EXPECT_EQ(shown->height(), 24);
  EXPECT_FALSE(photos.GetTarget(1));
  for (int i = 0; i < 9; ++i) photos.DeactiveStage(i);
  EXPECT_EQ(textures.RenderTexCount(), 0);
}

TEST_F(Photos, AStageWhoseCameraWasDestroyedGetsANewOneTheNextTime) {
  photos.ActiveStage(1);
  const int32_t world = photos.GetStageWorldType(1);
  destroyNow(&render.GetCamera(world)->object());
  // There is no camera now; the position is kept and has to reach the one made at the next
  // opening.
  photos.SetStageCameraPosition(1, {1, 2, 3});
  photos.DeactiveStage(1);
  photos.ActiveStage(1);
  ASSERT_EQ(photos.GetStageWorldType(1), world);
  EXPECT_EQ(render.GetCamera(world)->transform().localPosition(), Vec3(1, 2, 3));
}

TEST_F(Photos, AStageShowsAndTurnsWhatTheWorldDoesNotSee) {
  // Looks straight at the box's place at height 0.25, so the box would cover the middle of the
  // frame if its layer were seen.
  render.GetMainCamera()->transform().setPosition({0, 0.25f, -2});
  photos.ActiveStage(0);
  const uint32_t box = addBox(0);
  const auto expectStage = [&](const std::vector<Pixel>& pixels) {
    Pictures::expectPixels(Pictures::drawFrame(), {{"the world is empty", 64, 64, {0, 0, 0}}});
    Pictures::expectPixels(readTarget(*photos.GetTarget(0)), pixels);
  };
  ASSERT_TRUE(waitForBackground());
  // The target has 32 pixels to a unit and y counts upwards: height 0.25 is row 32 + 8 = 40, and
  // the box's edge at 0.2 falls at 64 + 6.4 = 70.4. The pixel there is half box and half
  // background: (255 + 176) / 2 gives 216 and 176 / 2 gives 88.
  expectStage({{"its front", 64, 40, {255, 0, 0}},
               {"its smooth edge", 70, 40, {216, 88, 88}},
               {"the background", 44, 32, {176, 176, 176}}});
  photos.SetDirection(0, 0, glm::pi<float>());
  photos.UseBackground(0, 1);
  expectStage({{"its back", 64, 40, {0, 255, 0}}, {"the background has moved", 44, 32, {0, 0, 0}}});
  photos.ResetDisplay(0, 0);
  expectStage({{"its front again", 64, 40, {255, 0, 0}}});
  photos.SetWorldRotation(0, 0, {});
  // One unit to the right for the camera moves the box 32 pixels to the left, from 64 to 32.
  photos.SetStageCameraPosition(0, {1, 0, -5});
  expectStage({{"its back, from elsewhere", 32, 40, {0, 255, 0}}});

  // The next anchor of that handle is nothing to the stage.
  objects.DeleteEmptyDisplayObject(box);
  const uint32_t next = objects.CreateEmptyDisplayObject(kMain, {}, {}, 1);
  // If the stage went by the handle alone, this would lift the new anchor to 0.25.
  photos.ResetDisplay(0, 0);
  EXPECT_EQ(objects.GetEmptyDisplayObject(next)->node()->transform().position(), Vec3());
  photos.DeactiveStage(0);
  EXPECT_EQ(render.GetCamera(4)->transform().childCount(), 0);
  EXPECT_EQ(errors, Lines());
}

// A script fixture used as a plain object inside another test: Google Test wants a TestBody before
// a fixture can be built, and the using lines open to the test what it calls from outside.
struct Game : Scripts {
  Game() { start(); }
  void TestBody() override {}
  using Scripts::notes;
  using Scripts::run;
};

TEST_F(Photos, ScriptsPlaceDisplaysAndTheirMistakesAreLogged) {
  Game game;
  game.run("P = luaBridge.manager.PhotoBridgeManager");
  const uint32_t hero = addDisplay({3, 3});
  game.run("P.ActiveStage(0) P.SetDisplayObject(0, 1, 0) P.SetDirection(0, 0, math.pi / 2)");
  runUntilDisplaysAreThere();
  const SceneObject& node = *display(hero).node();
  EXPECT_EQ(node.transform().position(), Vec3(0, 0.25f, 0));
  EXPECT_NEAR(node.transform().forward().x, 1, 1e-3f);
  EXPECT_EQ(node.getInChildren<Renderer>()->object().layer(), eCullLayerDefine::eCL_SmallPhotoWorld);
  objects.DeleteDisplayObject(hero);
  // With the display deleted, turning and resetting must still pass without a script error. The
  // height is that of the place and needs no figure; asking for a place that isn't there raises an
  // error, which pcall turns into false.
  game.run(R"(P.SetDirection(0, 0, 1) P.ResetDisplay(0, 0)
              note(P.GetWidth(0), P.GetHeight(0), P.GetStageWorldType(0), P.GetDisplayHeight(0, 0), P.GetTarget(0),
                   (pcall(P.GetDisplayHeight, 0, 1))))");
  EXPECT_EQ(game.notes(), "128 64 4 0.25 nil false");
}

TEST_F(Photos, AFigureStaysWhereItsStageHasItWhileThePlayerTravels) {
  DisplayObjectVx& hero = display(addDisplay({3, 3}));
  photos.ActiveStage(0);
  photos.SetDisplayObject(0, &hero, 0);
  runUntilDisplaysAreThere();
  // The display was created at (3, 3); when its position is marked as dirty, the place must still
  // win.
  objects.DisplayObjectPosDirty();
  run(2);
  EXPECT_EQ(hero.node()->transform().position(), Vec3(0, 0.25f, 0));
}

TEST_F(Photos, WhomAStageLetsGoOfIsNotSeenUntilHeIsPlacedAnew) {
  DisplayObjectVx& hero = display(addDisplay({3, 3}));
  EmptyDisplayObject& anchor = *objects.GetEmptyDisplayObject(objects.CreateEmptyDisplayObject(kMain, {}, {}, 1));
  DisplayObjectVx& posed = display(anchor.AttachDisplayObject(kHero, {}, {}, 1));
  runUntilDisplaysAreThere();
  // Somebody counts as seen when he is showing, his node is active and his renderer is on the
  // layer asked for. A negative stage means the main world.
  const auto seen = [&](int32_t stage) {
    const int32_t layer = CullLayerDefine::World2Layer(stage < 0 ? kMain : photos.GetStageWorldType(stage));
    std::string names;
    for (const auto& [who, name] : {std::pair{&hero, "hero "}, {&posed, "posed "}})
      if (who->visibility().IsShowing() && who->node()->activeInHierarchy() &&
          who->node()->getInChildren<Renderer>()->object().layer() == layer)
        names += name;
    return names;
  };
  const auto place = [&](int32_t stage) {
    photos.SetDisplayObject(stage, &hero, 0);
    photos.SetEmptyDisplayObject(stage, &anchor, 0);
  };
  photos.ActiveStage(0);
  place(0);
  EXPECT_EQ(seen(0), "hero posed ");
  photos.SetDisplayObject(0, nullptr, 0);
  EXPECT_EQ(seen(0), "posed ");
  photos.SetEmptyDisplayObject(0, nullptr, 0);
  EXPECT_EQ(seen(0), "");
  place(0);
  EXPECT_EQ(seen(0), "hero posed ");

  photos.DeactiveStage(0);
  photos.ActiveStage(0);  // in the same world
  // With the same world comes the same layer, so anyone merely left on it would be visible again.
  EXPECT_EQ(seen(0), "");
  const auto wolf = std::make_shared<DISPLAYCONFIG>(hero.DisplayConfig());
  wolf->_uID = 8;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(wolf);
  hero.ChangeDisplayID(8);
  ASSERT_TRUE(runUntil([&] { return hero.IsCreated(); }));
  run(3);
  EXPECT_EQ(seen(0), "") << "with another model, too";
  place(0);
  // Hero moves on to stage 1 without being taken off stage 0, so closing 0 must leave him alone.
  photos.ActiveStage(1);
  photos.SetDisplayObject(1, &hero, 0);
  photos.DeactiveStage(0);
  EXPECT_EQ(seen(1), "hero ");
  photos.DeactiveStage(1);
  hero.visibility().setWorldType(kMain);
  anchor.SetWorld(kMain);
  posed.visibility().setWorldType(kMain);
  EXPECT_EQ(seen(-1), "hero posed ");
  hero.SetPos(3, 3);
  run(2);
  EXPECT_EQ(hero.node()->transform().position(), Vec3(3, 0, 3)) << "the stage's height ends with it";
}

// Whatever was done on the stages: each figure stands where it was placed last, as on a stage that was told only that.
TEST_F(Photos, FreshStagesShowTheSame) {
  EmptyDisplayObject& anchor = *objects.GetEmptyDisplayObject(objects.CreateEmptyDisplayObject(kMain, {}, {}, 1));
  const auto pose = [&] { return anchor.AttachDisplayObject(kHero, {0, 1, 0}, {}, 1); };
  std::vector<uint32_t> figures{addDisplay({3, 3}), addDisplay({5, 3}), pose()};  // the last one stands on the anchor
  runUntilDisplaysAreThere();
  const auto wolf = std::make_shared<DISPLAYCONFIG>(display(figures[0]).DisplayConfig());
  const int32_t hero = wolf->_uID;
  wolf->_uID = 8;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(wolf);
  struct Stage {
    bool isOn = false, hasAnchor = false;
    int32_t figure = -1, background = 0;
    std::optional<Vec3> rotation, camera;  // in place of the table's
    // SetDirection adds to the turn so far, so the sum of the steps is enough to repeat them.
    float turned = 0;
  };
  // The notes of what should remain of the steps. Each round acts on the real stages and keeps
  // these in line, then empties the stages and sets them up from the notes alone; both looks must
  // agree. The figures themselves go on, so whatever a step left on them shows up as a difference.
  Stage stages[3];
  // Puts what can be seen into text, rounded to ninths of a unit so that tiny float differences
  // don't count: 0.25 becomes 2. A closed stage has no target and is left out.
  const auto look = [&] {
    std::ostringstream out;
    const auto put = [&](Vec3 v) {
      out << std::lround(v.x * 9) << " " << std::lround(v.y * 9) << " " << std::lround(v.z * 9) << ", ";
    };
    for (int32_t i = 0; i < 3; ++i) {
      const RenderTexture* target = photos.GetTarget(i);
      if (!target) continue;
      out << i << ": " << target->width() << " x " << target->height() << " from ";
      const Transform& camera = render.GetCamera(photos.GetStageWorldType(i))->transform();
      put(camera.position());
      // It comes with the first figure.
      const Transform* background = stages[i].figure < 0 ? nullptr : camera.find("StageBackground" + toText(i));
      Vec4 place(0);
      if (background)
        background->object().get<Renderer>()->sharedMaterial()->values.get(propertyId("_posoffset"), place);
      out << "before " << place.x << " ";
    }
    for (const uint32_t figure : figures) {
      out << "; ";
      const SceneObject& node = *display(figure).node();
      // Somebody hidden leaves just the separator, so the others keep their position in the text.
      if (!display(figure).visibility().IsShowing() || !node.activeInHierarchy()) continue;
      const Transform& at = node.transform();
      const int32_t layer = node.getInChildren<Renderer>()->object().layer();
      for (int32_t i = 0; i < 3; ++i)
        if (photos.GetTarget(i) && layer == CullLayerDefine::World2Layer(photos.GetStageWorldType(i)))
          for (const Vec3& v : {at.position(), at.forward(), at.up()}) out << "on " << i << " ", put(v);
    }
    return out.str();
  };
  forRounds(100, [&](Round& round) {
    // Also forgets the cameras, rotations and backgrounds that outlive a closing, so that the
    // notes can start empty too.
    photos.UnInitSingleton();
    for (Stage& each : stages) each = {};
    // A figure stands on one stage at a time, so the notes take it off wherever it was first. The
    // index is passed by value for a reason: the replay hands in the very field that this loop
    // clears.
    const auto place = [&](int32_t at, int32_t figure) {
      if (!stages[at].isOn) return;
      for (Stage& other : stages)
        if (other.figure == figure) other.figure = -1;
      stages[at].figure = figure;
      photos.SetDisplayObject(at, figure < 0 ? nullptr : &display(figures[size_t(figure)]), 0);
    };
    const auto placeAnchor = [&](int32_t at, bool there) {
      if (!stages[at].isOn) return;
      // Placing the anchor takes it from the other stages; taking it off here leaves theirs as it
      // was.
      for (Stage& other : stages) other.hasAnchor = other.hasAnchor && !there;
      stages[at].hasAnchor = there;
      photos.SetEmptyDisplayObject(at, there ? &anchor : nullptr, 0);
    };
    // Closing loses the figure, the anchor and the turn; these three hold until the next opening.
    const auto close = [&](Stage& stage) {
      stage = {.background = stage.background, .rotation = stage.rotation, .camera = stage.camera};
    };
    for (int32_t left = round.below(20); left > 0; --left) {
      const int32_t i = round.below(3);
      Stage& stage = stages[i];
      round.note("stage " + toText(i));
      // Listed twice to come up more often, since many of the other steps do nothing on a closed
      // stage.
      round.step({{"open", [&] { photos.ActiveStage(i), stage.isOn = true; }},
                  {"open", [&] { photos.ActiveStage(i), stage.isOn = true; }},
                  {"close", [&] { photos.DeactiveStage(i), close(stage); }},
                  {"take another's place",
                   [&] {
                     Stage& other = stages[(i + 1) % 3];
                     if (!other.isOn) return;
                     // The other stage is open, so ActiveStage changes nothing and just gives the
                     // position that SwitchStage wants. Both stages lose what stood on them, and
                     // stage i is open afterwards even if it wasn't before.
                     photos.SwitchStage(photos.ActiveStage((i + 1) % 3), i);
                     close(other), close(stage);
                     stage.isOn = true;
                   }},
                  {"camera", [&] { photos.SetStageCameraPosition(i, *(stage.camera = Vec3(round.below(3), 1, -5))); }},
                  {"the first", [&] { place(i, 0); }},
                  {"the second", [&] { place(i, 1); }},
                  {"nobody", [&] { place(i, -1); }},
                  {"an anchor", [&] { placeAnchor(i, true); }},
                  {"no anchor", [&] { placeAnchor(i, false); }},
                  {"somebody else on it", [&] { anchor.RemoveAttachedDisplayObject(), figures[2] = pose(); }},
                  {"background", [&] { photos.UseBackground(0, stages[0].background = round.below(2)); }},
                  {"turn",
                   [&] {
                     if (stage.isOn) photos.SetDirection(i, 0, 1), stage.turned += 1;
                   }},
                  {"lean",
                   [&] {
                     if (stage.isOn) photos.SetWorldRotation(i, 0, *(stage.rotation = Vec3(30 * round.below(3), 0, 0)));
                   }},
                  {"reset",
                   [&] {
                     if (stage.isOn) photos.ResetDisplay(i, 0), stage.rotation.reset(), stage.turned = 0;
                   }},
                  {"another model",
                   [&] { display(figures[size_t(round.below(3))]).ChangeDisplayID(round.maybe() ? 8 : hero); }},
                  {"somebody else",
                   [&] {
                     const int32_t which = round.below(2);
                     objects.DeleteDisplayObject(figures[size_t(which)]);
                     figures[size_t(which)] = addDisplay({4, 4});
                     for (Stage& each : stages)
                       if (each.figure == which) each.figure = -1;
                   }},
                  {"walk",
                   [&] {
                     const int32_t which = round.below(2);
                     // Whoever is on a stage isn't sent walking, but a walker may be placed by a
                     // later step and must then stand where the stage has him.
                     if (std::ranges::none_of(stages, [&](const Stage& each) { return each.figure == which; }))
                       display(figures[size_t(which)]).MoveTo({9, 0, 9}, 3);
                   }},
                  {"travel", [&] { objects.DisplayObjectPosDirty(); }},
                  {"a frame", [&] { run(); }}});
    }
    runUntilDisplaysAreThere();
    run(2);
    const std::string shown = look();
    photos.UnInitSingleton();
    for (int32_t i = 0; i < 3; ++i) {
      // The camera is set before the opening, the rotation and the turn before the figure: they
      // must hold for whoever comes afterwards, in whatever order the steps had them.
      if (stages[i].camera) photos.SetStageCameraPosition(i, *stages[i].camera);
      if (!stages[i].isOn) continue;
      photos.ActiveStage(i);
      if (stages[i].rotation) photos.SetWorldRotation(i, 0, *stages[i].rotation);
      photos.SetDirection(i, 0, stages[i].turned);
      if (stages[i].figure >= 0) place(i, stages[i].figure);
      if (stages[i].hasAnchor) placeAnchor(i, true);
    }
    if (stages[0].background) photos.UseBackground(0, stages[0].background);
    run(2);
    EXPECT_EQ(shown, look());
  });
}

TEST_F(Photos, PlacesThatAreNotThereAreLogged) {
  // The stage is still closed, which is the first error. Stage 0 has just place 0, so 1 and -1
  // give two more, and background 2 with its missing file makes the fourth; 3, -2 and -1 add none.
  photos.SetDirection(0, 0, 1);
  photos.ActiveStage(0);
  photos.SetDisplayObject(0, nullptr, 1);
  photos.SetWorldRotation(0, -1, {});
  for (const int32_t index : {3, -2, -1, 2}) photos.UseBackground(0, index);
  EXPECT_EQ(errorsWith("unable to set direction in an unactive stage"), 1);
  EXPECT_EQ(errorsWith("has no place"), 2);
  EXPECT_EQ(errors.size(), 4u) << "of the backgrounds only the one whose resource is missing";

  const Vec3 camera = photos.GetStageCameraPosition(0);
  photos.SetStageCameraPosition(0, {0, NAN, 0});
  photos.SetWorldRotation(0, 0, {INFINITY, 0, 0});
  photos.SetDirection(0, 0, NAN);
  EXPECT_EQ(errorsWith("no number"), 3);
  EXPECT_EQ(photos.GetStageCameraPosition(0), camera);
}

TEST_F(Photos, BadCellsOfTheTableAreLeftOut) {
  PhotoStageRow row;
  row.ReadSize(0, 100);
  row.ReadBackgrounds("a\\b\\c", "1001;0;0\\40000001\\x");
  row.ReadPhotoPositions("0_0_0_0_0_0_5|4_5|0_x_0_0_0_0_1_7|0_0_0_0_0_0_0_7|1_2_3_0_0_0_1_7");
  row.ReadCameraParam("0_1_-5_10_0");
  EXPECT_EQ(errors.size(), 5u);
  EXPECT_EQ(row.m_nTargetWidth, 512);
  ASSERT_EQ(row.backgrounds.size(), 2u) << "what isn't a number is 0";
  EXPECT_EQ(row.backgrounds[0].name + toText(row.backgrounds[0].resId), "b40000001");
  ASSERT_EQ(row.places.size(), 3u);
  EXPECT_NEAR(row.places[0].rotation.y, std::sin(90.f), 1e-5f);
  EXPECT_EQ(row.places[1].rotation, Quat(1, 0, 0, 0));
  EXPECT_EQ(row.places[2].animation, 7);

  row.ReadCameraParam("90_30_2_128");
  EXPECT_EQ(row.m_fPhotoPixelMetreRate, 256);
  GlobalConfig::setUseDevelop(true);
  row.ReadCameraParam("90_30_2_128");
  GlobalConfig::setUseDevelop(false);
  // Turned by 90 degrees and tilted by 30 at a distance of 2: the camera stands 2 * cos 30, the
  // root of 3, back along x and 2 * sin 30 = 1 up.
  EXPECT_LT(glm::distance(row.m_vCamPosition, Vec3(-std::sqrt(3.f), 1, 0)), 1e-4f);
  EXPECT_LT(glm::distance(row.m_vCamRotation, Vec3(30, 90, 0)), 1e-2f);
}

TEST_F(Photos, WhatStandsBehindTheUsedFieldsOfACellDoesntCount) {
  PhotoStageRow row;
  row.ReadBackgrounds("a", "1001;0;0;1;1;left");
  row.ReadPhotoPositions("1_2_3_0_0_0_1_7_old_");
  // Adds to the places already read, so there are three in the end. With seven fields the
  // animation is the seventh, here empty, and with eight the last; both count as 0.
  row.ReadPhotoPositions("1_2_3_0_0_0_|1_2_3_0_0_0_1_stand");  // animations that are no numbers
  row.ReadCameraParam("0_1_-5_10_0_0_128_30_wide");
  EXPECT_EQ(row.backgrounds.at(0).rectangle, Vec4(0, 0, 1, 1));
  ASSERT_EQ(row.places.size(), 3u);
  EXPECT_EQ(Vec3(row.places[0].animation, row.places[1].animation, row.places[2].animation), Vec3(7, 0, 0));
  EXPECT_EQ(row.m_vCamPosition, Vec3(0, 1, -5));
  EXPECT_EQ(errors, Lines());
}

TEST_F(BackRendered, AStageStandsOnTheScreenOverTheWorld) {
  const Vec2 size(RenderConfig::Width, RenderConfig::Height);
  RenderConfig::Width = RenderConfig::Height = 128;
  render.GetMainCamera()->background = {0, 0, 1, 1};
  photos.ActiveStage(0);
  addBox(0);
  ASSERT_TRUE(waitForBackground());
  // Counted in halves of the screen: the middle of the picture goes from row 64 to 64 - 32 = 32,
  // so its 64 rows end below row 72, where the world shows. The background, a grey of 176 over the
  // black of a target, lets the blue world through here and so has full blue.
  photos.SetStagePosition(0, 0, -0.5f);
  Pictures::expectPixels(Pictures::drawFrame(), {{"the figure", 64, 40, {255, 0, 0}},
                                                 {"the background", 44, 32, {176, 176, 255}},
                                                 {"the world", 64, 72, {0, 0, 255}}});
  photos.DeactiveStage(0);
  Pictures::expectPixels(Pictures::drawFrame(), {{"gone", 64, 40, {0, 0, 255}}});
  RenderConfig::Width = int32_t(size.x);
  RenderConfig::Height = int32_t(size.y);
}

}  // namespace
}  // namespace client
