// A 2D map in the running scene.
#include <set>

#include "core/config/RenderConfig.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/gfx/texture/render_texture.h"
#include "scene/flat/Map2D.h"
#include "scene/flat/MapFocusHandler2D.h"
#include "scene/flat/MapStrategy2D.h"
#include "scene/flat/SceneSingleton2D.h"
#include "scene/maps/Map.h"
#include "scene/maps/MapCsv.h"
#include "shelf/scene/SceneMergedManager.h"
#include "tests/objects/object_world.h"
#include "tests/rounds.h"
#include "tests/scene/flat/flat_sample.h"

namespace client {
namespace {

using Places = std::vector<Vec3>;

// Switches the global settings to the flat game and puts fixed values back afterwards, since the
// globals outlive each test.
struct FlatGame {
  FlatGame() { GlobalConfig::s_GameType = 0, RenderConfig::CameraLookAngle = 0; }
  ~FlatGame() { GlobalConfig::s_GameType = 2, RenderConfig::CameraLookAngle = 45, RenderConfig::UseOrtho = false; }
};

// FlatGame comes first among the bases, so the settings hold before the world is built and until
// it is gone.
class FlatMap : FlatGame, public ObjectWorld {
 protected:
  FlatMap() {
    managers.RegSingleton(&scene);
    scene.InitSingleton();
    scene.m_onSceneFailed.add([this](int32_t id) { failed.push_back(id); });
    GlobalConfig::s_EngineInited = true;
    addWall(file);
  }
  ~FlatMap() override {
    // Has to happen here, because the scene is a member and is destroyed before the world that
    // holds the managers.
    managers.UnRegSingleton(&scene);
    GlobalConfig::s_EngineInited = false;
  }

  // Makes a map from bytes and starts going there; loading takes further frames. Resource,
  // resource table and map row must be in place before Go looks for them. A second call with the
  // same id replaces the file, which lets a failed map be tried again.
  void go(int32_t id, const Bytes& bytes, int32_t terrain = 1) {
    const auto rows = std::make_shared<AllResinfo_Csv>();
    const auto row = std::make_shared<MAPCSV_STRUCT>(flatRow(id));
    row->uTerrainResID = terrain;
    // The number is assigned within the call, so the row and the stored resource can't disagree.
    // The file itself isn't read here, which is why damaged bytes can be passed.
    add(row->uSceneCfgResID = 70000000 + id, eResType::eSceneCfg, std::string(ByteView(bytes).text()));
    for (const auto& [number, one] : table.GetAll()) rows->AddRes(one);
    resources.UpdateToMem(rows);
    tables.GetOrCreateCsv<MapCsv>(eAllCSV::eMap)->AddMapCsv(id, row);
    scene.Go(id, &process, {});
  }
  void enter(int32_t id = 1) {
    go(id, bytesOf(file));
    settle();
  }
  // The first frames let a change just made begin its loading; a percentage still at 1 from before
  // would end the wait at once. The last frames let what has loaded be placed.
  void settle() {
    run(3);
    EXPECT_TRUE(runUntil([&] { return scene.LoadPercentage(true) >= 1; }));
    run(3);
  }
  // Moves the view and waits, since other entities may have to load for the new place.
  void lookAt(Vec2 place) {
    objects.picking().SetCameraLookAt({place, 0});
    settle();
  }
  // Finds the object that now shows an entity, by the entity's index in the file. Null means that
  // the entity is out of view. The result may serve another entity after the view moves.
  SceneObject* nodeOf(size_t entity) {
    const ObjectWrapper* object =
        static_cast<MapStrategy2D*>(scene.GetCurMap()->strategy())->entities()[entity].Object();
    return object ? object->GetObject() : nullptr;
  }
  static std::string layerOf(const SceneObject* node) { return node->transform().parent()->object().name(); }

  // The scene gets a pointer to this, so it is declared before the scene and destroyed after it.
  LoadProcess process;
  SceneSingleton2D scene;
  SceneCfg2D file{flatRow()};
  // The ids of failed maps in the order of their failures.
  std::vector<int32_t> failed;
};

TEST_F(FlatMap, ADamagedFileIsAFailedLoadThatNeverLooksDone) {
  Bytes bytes = bytesOf(file);
  // Half of a valid file. While it loads, the percentage must stay at 0, or a loading screen could
  // close over a map that isn't there.
  go(1, ByteView(bytes.data(), bytes.size() / 2).copy());
  ASSERT_TRUE(runUntil([&] {
    EXPECT_EQ(scene.LoadPercentage(true), 0);
    return !failed.empty();
  }));
  // Here the file is whole, but the row names no terrain resource, and that fails too.
  go(2, bytes, 0);
  run(3);
  EXPECT_EQ(failed, (std::vector{1, 2}));
  EXPECT_FALSE(scene.Layer());
  // An empty file fails first; the same id then succeeds with a whole one, so a failure isn't
  // remembered against the map.
  go(3, {});
  ASSERT_TRUE(runUntil([&] { return failed.size() == 3; }));
  enter(3);  // its file has come since
  EXPECT_TRUE(scene.CanArrive(5, 5));
  // The errors logged by the failed loads were expected.
  errors.clear();
}

TEST_F(FlatMap, EntitiesComeAndGoWithTheViewBelowTheirLayers) {
  addEntity(file, kTexture, {5, 5});
  addEntity(file, kTexture, {36, 36}, eSortingLayer::eTopMost);
  ObjectBaseInfo& mill = addEntity(file, kModel, {6, 6}, eSortingLayer::eSceneEntity);
  mill.m_eObjectType = eObjectType::eSceneObject2D;
  mill.m_vRotate = {10, 20, 30};
  file.m_background->m_background = std::make_shared<ObjectBaseInfo>();
  file.m_background->m_background->m_uResID = kTexture;
  file.m_background->m_background->m_eObjectType = eObjectType::eSceneBackground2D;
  enter();
  lookAt({5, 5});
  // Holds on to the object itself, so that it can be compared after the view has moved and the
  // object shows something else.
  const Ref<SceneObject> tile = nodeOf(0);
  ASSERT_TRUE(tile && nodeOf(2) && !nodeOf(1));
  EXPECT_EQ(layerOf(tile.get()), "Terrain");
  EXPECT_EQ(layerOf(nodeOf(2)), "SceneEntities");
  EXPECT_LT(glm::distance(nodeOf(2)->transform().localEuler(), Vec3(10, 20, 30)), 0.01f);

  lookAt({38, 38});
  ASSERT_TRUE(!nodeOf(0) && nodeOf(1) == tile.get()) << "the tile serves the next entity";
  EXPECT_TRUE(tile->activeInHierarchy() && tile->transform().position() == Vec3(36, 36, 0));
  EXPECT_EQ(SortingLayer::nameOf(SortingGroup::around(tile->transform())->sortingLayer), "Top Most");
  EXPECT_EQ(Vec2(scene.GetAllActiveObj().back()->transform().position()),
            Vec2(render.GetMainCamera()->transform().position()))
      << "the background follows";

  // With an image size of 1 the reused sprite must be cut anew, to a width of 1; the old cut would
  // show if it were kept from the first map.
  file.m_sceneCutData->m_imageSize = 1;
  enter(2);
  ASSERT_EQ(nodeOf(1), tile.get()) << "and outlives its map";
  EXPECT_EQ(tile->get<SpriteRenderer>()->sprite->rect.width, 1);
  scene.UnloadCurrentScene();
  EXPECT_EQ(objects.GetStaticObjectsNums(), 0);
}

TEST_F(FlatMap, TheFocusKeepsHalfAWindowFromTheEdge) {
  enter();
  Vec3 focus;
  scene.GetFocusLimit(-3, 50, focus);
  // Half the window is 5 high and 5 * 16 / 9 = 80 / 9 wide. On a map of 40 the focus is thus held
  // between 80 / 9 and the far side's 40 - 5 = 35.
  EXPECT_LT(glm::distance(focus, Vec3(80 / 9.f, 35, 0)), 0.01f);
  scene.SetFocusOffset(1, 0, 0);
  MapFocusHandler2D::SetCamera(render.GetMainCamera());  // as scripts may, on any map
  // The offset is added to the limited focus: 20 lies within the limits and becomes 21.
  scene.GetFocusLimit(20, 50, focus);
  EXPECT_LT(glm::distance(focus, Vec3(21, 35, 0)), 0.001f);
  // Half the height is now 10, so the upper limit falls to 30. The view is looked at again before
  // the limits are asked for.
  render.GetMainCamera()->orthographicSize *= 2;
  lookAt({20, 20});
  scene.GetFocusLimit(20, 50, focus);
  EXPECT_LT(glm::distance(focus, Vec3(21, 30, 0)), 0.001f) << "from further away";
  // Half the height of 30 exceeds half the map. The limits would cross, so the middle of the map
  // is taken, and the offset isn't added to it.
  render.GetMainCamera()->orthographicSize *= 3;
  lookAt({20, 20});
  for (const Vec2& at : {Vec2(1, 1), Vec2(39, 39)}) {
    scene.GetFocusLimit(at.x, at.y, focus);
    EXPECT_LT(glm::distance(focus, Vec3(20, 20, 0)), 0.001f) << "the map is smaller than the view";
  }
  scene.SetFocusOffset(0, 0, 0);
}

TEST_F(FlatMap, WaysEndAtTheGoalOrNearIt) {
  // Scripts may forbid places that the file leaves free, here everything from y = 35 on.
  scene.SetLogicCheck([](float x, float y) { return y < 35; });
  file.m_transparentLayer->SetTransparency(2, 3, true);
  enter();
  // A way leaves out the start and ends at the exact goal, not at the corner of its cell.
  EXPECT_EQ(scene.GetPath(2.5f, 2.5f, 8.25f, 4.5f).ToList(), (Places{{8.25f, 4.5f, 0}}));
  EXPECT_EQ(scene.GetPath(2.5f, 2.5f, 2.75f, 2.5f).ToList(), (Places{{2.75f, 2.5f, 0}})) << "within a cell";
  const Places round = scene.GetPath(5, 5, 5, 15.5f).ToList();
  EXPECT_TRUE(round.size() > 1 && round[0].x >= 29 && round.back() == Vec3(5, 15.5f, 0));
  // The goal lies in the wall. The way is led to a free cell on the near side instead of failing.
  EXPECT_EQ(scene.GetPath(5, 5, 5, 10.5f).ToList().back().y, 9) << "before the wall";
  EXPECT_LT(scene.GetPath(5, 20, 5, 38).ToList().back().y, 35) << "before what the scripts forbid";
  EXPECT_EQ(scene.GetPath(5.8f, 5.8f, 5, 10.5f)[0], Vec3(5, 5, 0)) << "as it is searched, with the start's cell";
  // The goal equal to the start, goals off the map on either side, and one that isn't a number:
  // none gives a way.
  for (const Vec2& goal : {Vec2(5, 5), Vec2(41, 5), Vec2(-7, 5), Vec2(NAN, 5)})
    EXPECT_EQ(scene.GetPath(5, 5, goal.x, goal.y).Count, 0) << goal.x;
  EXPECT_TRUE(scene.CanArrive(90, 10) && !scene.CanArrive(-90, 10));
  EXPECT_TRUE(scene.GetTransparent(2.5f, 3.5f) && !scene.GetTransparent(-5, 3));
  EXPECT_THROW(scene.GetTerrainTypeFast(1, 1), AbstractMethodError);
  EXPECT_TRUE(Map2D().TransPositionToGrid(2, 3) == Vec3() && Map2D().TransGridToPosition(2, 3) == Vec3());
}

TEST_F(FlatMap, ALongWayLeavesOutTheRoadsThatAreNoHelp) {
  // By the roads one would go up to y = 38 and down again. Rows 0 to 20 belong to point 0 and the
  // rest to point 3, so the first way below does touch both.
  file.m_roadPoint->m_roadPoint = {{{2, 25}, {{1, 1}}}, {{2, 38}, {{2, 1}}}, {{20, 38}, {{3, 1}}}, {{38, 25}}};
  file.m_pathPointMap->BuildInternalData(std::vector<PathMapNode>{{0, 0, 21 * 40}, {3, 21 * 40, 40 * 40}});
  enter();
  MapPath path;
  EXPECT_TRUE(scene.FindRoadPath(5, 20, 35, 22, path));
  EXPECT_EQ(path.ToList(), (Places{{35, 22, 0}})) << "he sees his goal";
  path.Clear();
  EXPECT_TRUE(scene.FindRoadPath(5.5f, 30, 5.5f, 10.5f, path));
  EXPECT_EQ(path.ToList(), (Places{{5, 11, 0}})) << "before the wall";
}

TEST_F(FlatMap, WhoWalksNeitherStepsBackNorEndsBesideHisGoal) {
  enter();
  DisplayObjectVx& hero = display(addDisplay());
  runUntilDisplaysAreThere();
  for (const auto& [goal, end] : {std::pair(Vec2(5.5f, 10.5f), Vec2(5, 9)), {{9.25f, 7.5f}, {9.25f, 7.5f}}}) {
    // Standing at (5.8, 5.8), he is past the corner (5, 5) where the searched way begins. Walking
    // to that corner first would show as a step back, so y must have grown after a single frame.
    hero.SetPos(5.8f, 5.8f);
    EXPECT_GT(hero.motion().Go({goal, 0}, 4, 0).Count, 0);
    run();
    EXPECT_GT(hero.motion().GetPos().y, 5.8f);
    run(120);
    // For the goal in the wall he ends at the corner of the last free cell, and for the free one
    // at the exact place.
    EXPECT_EQ(Vec2(hero.motion().GetPos()), end);
  }
}

TEST_F(FlatMap, ATapOnAClosedDoorLeadsToIt) {
  file.m_dynamicBlock->m_blockPackage = {{7, {{20 * 40, 20 * 40 + 39}}}};  // all along y = 20
  enter();
  // Picks the first package of the list, which shuts row 20 from edge to edge. The goal lies in
  // that row, so the way may end just before it, in row 18 or 19.
  scene.SetDynamicBlock(0);
  EXPECT_FALSE(scene.CanArrive(5.5f, 20.5f));
  const Places way = scene.GetPath(5.5f, 15.5f, 5.5f, 20.5f).ToList();
  ASSERT_FALSE(way.empty());
  EXPECT_TRUE(way.back().y >= 18 && way.back().y < 20) << way.back().y;
  scene.ClearDynamicBlock();
  EXPECT_EQ(scene.GetPath(5.5f, 15.5f, 5.5f, 20.5f).ToList(), (Places{{5.5f, 20.5f, 0}}));
}

// The tile's own picture comes into the texture that it has shown first.
TEST_F(FlatMap, ATileGrowsWithItsLatePicture) {
  addEntity(file, kTexture, {5, 5});
  enter();
  lookAt({5, 5});
  Sprite& small = *nodeOf(0)->get<SpriteRenderer>()->sprite;
  auto& texture = static_cast<Texture2D&>(*small.texture);
  const int32_t before = int32_t(small.rect.width);
  // The texture object stays the same and doubles its size, as when the real picture replaces a
  // first small one.
  texture.resize(before * 2, before * 2, texture.format());
  run(2);
  // The sprite is fetched again, because the one from before may have been replaced by a larger
  // cut.
  EXPECT_EQ(nodeOf(0)->get<SpriteRenderer>()->sprite->rect.width, before * 2);
}

// Journeys at random: what is there in the end is what a direct journey to the place shows.
TEST_F(FlatMap, FreshOnesShowTheSame) {
  // The two maps differ in layer, turn, scale, cut and the model's place, so that anything a
  // reused object keeps from the other map shows up. The file is shared: the second map has the
  // first one's entities as well as its own.
  const auto prepare = [&](int32_t id) {
    file.m_dynamicBlock->m_blockPackage = {{7, {{20 * 40, 20 * 40 + 39}}}};
    for (const Vec2& at : {Vec2(5, 5), Vec2(6, 36), Vec2(36, 36)}) {
      ObjectBaseInfo& tile = addEntity(file, kTexture, at, id == 1 ? eSortingLayer::eTerrain : eSortingLayer::eTopMost);
      tile.m_vRotate.z = float(id - 1) * 10;
      tile.m_vScale = Vec3(float(id));
    }
    file.m_sceneCutData->m_imageSize = id;
    ObjectBaseInfo& mill = addEntity(file, kModel, {float(5 + id), 6}, eSortingLayer::eSceneEntity);
    mill.m_eObjectType = eObjectType::eSceneObject2D;
    enter(id);
  };
  prepare(1), prepare(2);
  // Describes the visible scene as text. The multiset sorts the entries, so it doesn't matter in
  // which order objects were reused, and it still counts equal ones twice.
  const auto shown = [&] {
    std::multiset<std::string> there;
    for (const SceneObject* node : scene.GetAllActiveObj()) {
      if (!node->activeInHierarchy()) continue;
      const Vec3 at = node->transform().position();
      const auto* tile = node->get<SpriteRenderer>();
      std::ostringstream one;
      one << layerOf(node) << " " << int(at.x) << " " << int(at.y) << " turned " << int(node->transform().euler().z)
          << " scaled " << node->transform().localScale().x << " cut " << (tile ? tile->sprite->rect.width : 0);
      there.insert(one.str());
    }
    std::ostringstream out;
    for (const std::string& one : there) out << one << ", ";
    // Rounded, so that a camera which has come to rest by different ways compares as equal.
    const Camera& camera = *render.GetMainCamera();
    out << "camera " << std::round(camera.orthographicSize * 10) << " at "
        << std::round(camera.transform().position().x) << " " << std::round(camera.transform().position().y)
        << (scene.CanArrive(5.5f, 20.5f) ? ", open" : ", closed")
        << (scene.GetTransparent(2.5f, 3.5f) ? ", behind" : "");
    return out.str();
  };
  forRounds(30, [&](Round& round) {
    // What the scene should be like by now, kept beside it: the map, the door, the cover and the
    // place looked at.
    int32_t map = 0;
    bool closed = false, behind = false;
    Vec2 eye;
    const auto travel = [&](int32_t to) {
      // A new map starts with open doors and no cover, but the notes are reset only when Go
      // accepts the journey.
      if (scene.Go(to, &process, {})) map = to, closed = behind = false;
    };
    const auto look = [&] {
      eye = round.oneOf<Vec2>({{5, 5}, {6, 36}, {38, 38}});
      objects.picking().SetCameraLookAt({eye, 0});
    };
    const auto setUp = [&] {
      // Door and cover belong to the loaded map, so they are set after the loading is done.
      settle();
      closed ? scene.SetDynamicBlock(0) : scene.ClearDynamicBlock();
      scene.SetTransparent(2.5f, 3.5f, behind);
    };
    // Each round begins without a map, so rounds don't depend on one another.
    scene.UnloadCurrentScene();
    travel(1), look();
    for (int32_t left = 2 + round.below(12); left > 0; --left)
      round.step({{"to the first", [&] { travel(1); }},
                  {"to the second", [&] { travel(2); }},
                  {"arrive", [&] { settle(); }},
                  {"look", look},
                  {"a frame", [&] { run(); }},
                  {"some frames", [&] { run(9); }},
                  {"door", [&] { closed = !closed, setUp(); }},
                  {"cover", [&] { behind = !behind, setUp(); }},
                  {"talk", [&] { render.SetCameraBiasAndDis({._dis = 3, ._angle = 0, ._speed = 4}); }},
                  {"end of the talk", [&] { render.RestoreCamera(); }}});
    // Brings both journeys to the same end: loading finished, the talk's camera given back, 30
    // frames for it to move, and the view at the noted place.
    const auto arrived = [&] {
      settle();
      render.RestoreCamera();
      run(30);
      lookAt(eye);
      return shown();
    };
    const std::string there = arrived();
    // These are saved because travel resets them for the direct journey, and they are then applied
    // to the fresh map before the two texts are compared.
    const bool wasClosed = closed, wasBehind = behind;
    scene.UnloadCurrentScene();
    run(3);
    travel(map);
    closed = wasClosed, behind = wasBehind;
    setUp();
    EXPECT_EQ(there, arrived()) << "map " << map;
  });
}

TEST_F(FlatMap, TheVetoMayUnloadTheMap) {
  // The check is called from within the search, so the map disappears under it. The search has to
  // return without using the map any further.
  scene.SetLogicCheck([this](float, float) { return scene.UnloadCurrentScene(), true; });
  enter();
  scene.GetPath(5, 5, 8, 8);
  EXPECT_FALSE(scene.GetCurMap());
}

TEST_F(FlatMap, MergedPiecesShareAMeshThatDoubles) {
  // Merged pieces belong to a map, and before the first one is entered there is none to attach
  // them to.
  EXPECT_THROW(SceneMergedManager(), NullReference);
  enter();
  const Ref<Texture2D> sheet = create<Texture2D>(128, 64);
  SceneMergedManager extras;
  SceneMergedBackground& stars = extras.background(extras.CreateNewBackground(40, 40));
  stars.SetMergedTexture(*sheet);
  SceneMergedObject2D& first = stars.CreateObject({64, 0, 64, 32});
  // The second call must do nothing. If the slot were freed twice, index 0 would be handed out
  // twice below.
  first.Destroy();
  first.Destroy();
  // Slots never used come first, 1 to 255, and then the freed 0. The piece after these doesn't fit
  // into 256 and doubles the mesh to 512.
  for (int32_t i = 1; i <= 256; ++i) ASSERT_EQ(stars.CreateObject({64, 0, 64, 32}).Index(), i % 256);
  EXPECT_EQ(stars.CreateObject({}).Index(), 256);
  // Slot 0 is in use again, and the first piece's handle moves its corners.
  first.SetPosition({3, 4});
  first.SetScale({2, 2});
  first.SetAlpha(7);
  extras.Update();
  const Mesh& mesh = *stars.node()->get<MeshFilter>()->sharedMesh();
  EXPECT_EQ(mesh.vertexCount(), 512 * 4);
  // 64 by 32 pixels make a piece of 1 by 0.5, which the scale doubles to 2 by 1. Around (3, 4)
  // that gives x from 2 to 4 and y from 3.5 to 4.5.
  EXPECT_EQ(Places(mesh.positions().begin(), mesh.positions().begin() + 4),
            (Places{{2, 3.5f, 0}, {4, 4.5f, 0}, {4, 3.5f, 0}, {2, 4.5f, 0}}));
  // The cut starts at 64 of 128 pixels and is 32 of 64 high, so the corner opposite its start is
  // (1, 0.5). The second set carries the alpha, where 7 is limited to 1.
  EXPECT_EQ(mesh.uvs(0)[1], Vec2(1, 0.5f));
  EXPECT_EQ(mesh.uvs(1)[3], Vec2(1, 0));

  const Ref<SceneObject> one = extras.CreateSingleObject(*sheet, {0, 0, 8, 8}).InnerObject();
  const Ref<SceneObject> other = extras.CreateSingleObject(*sheet, {8, 0, 8, 8}).InnerObject();
  EXPECT_EQ(one->get<Renderer>()->sharedMaterial(), other->get<Renderer>()->sharedMaterial());
  EXPECT_EQ(layerOf(one.get()), "Others");

  ObjectBaseInfo record;
  record.m_uResID = kModel;
  const ObjectWrapper& mill = *extras.CreateDynamicObject(record);
  ASSERT_TRUE(runUntil([&] { return mill.IsInited(); }));
  EXPECT_EQ(layerOf(mill.GetObject()), "Default");
  // Nothing waits for this one, so it is still loading when everything is cleared.
  extras.CreateDynamicObject(record);
  extras.ClearAll();
  // The references notice that their objects are gone, and the handle of a cleared piece answers
  // false instead of failing.
  EXPECT_TRUE(!one && !first.Enable());
  EXPECT_EQ(objects.GetStaticObjectsNums(), 0) << "also the one that still loaded";
  destroyNow(sheet);
}

// What a camera sees of the x axis from -2 to 2, on white: the red of its middle, and of a point near its left end.
std::pair<int, int> redOnWhite() {
  // A square target and a half height of 2 put 4 units on 32 pixels. Column 16 is therefore next
  // to x = 0 and column 1 near x = -1.8. Pixels have four bytes, of which the first is red.
  const Ref<RenderTexture> target = create<RenderTexture>(32, 32);
  Camera& camera = SceneObject::make("eye")->add<Camera>();
  camera.orthographic = true, camera.orthographicSize = 2;
  camera.clearMode = ClearMode::Color, camera.background = Color::white();
  camera.transform().setPosition({0, 0, -5});
  camera.setTarget(target.get());
  camera.render();
  const Picture picture = readTarget(*target);
  destroyNow(&camera.object());
  destroyNow(target);
  return {picture.pixels.data()[(16 * 32 + 16) * 4], picture.pixels.data()[(16 * 32 + 1) * 4]};
}

TEST_F(FlatMap, TheViewMaskIsDarkWhereOneSees) {
  SceneObject& disc = *makePrimitive(Shape::Quad, "view");
  const Ref<Material> material = create<Material>(Shader::find("varnel/2d/effect/view_mask"));
  disc.get<Renderer>()->setSharedMaterial(material.get());
  const Ref<Mesh> fan = create<Mesh>();
  // Four triangles around a middle vertex, reaching 0.5 to each side. Scaled by 3.9 the left tip
  // is at -1.95, so the outer sample at about -1.8 still falls on the mask, close to its rim.
  fan->setPositions({{0, 0, 0}, {0.5f, 0, 0}, {0, 0.5f, 0}, {-0.5f, 0, 0}, {0, -0.5f, 0}});
  fan->setTriangles(std::array{0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 1});
  disc.get<MeshFilter>()->setSharedMesh(fan.get());
  disc.transform().setLocalScale(Vec3(3.9f));
  const auto [middle, rim] = redOnWhite();
  EXPECT_TRUE(middle < 10 && rim > 200) << middle << " " << rim;
  destroyNow(&disc);
  destroyNow(material);
  destroyNow(fan);
}

TEST_F(FlatMap, AMergedPieceIsDrawnWithItsAlpha) {
  const Ref<Texture2D> black = create<Texture2D>(1, 1);
  black->setPixels(std::vector{Color::black()});
  black->apply();
  // Made without a manager, which is enough for drawing; the pieces reach the mesh with Update.
  SceneMergedBackground stars(4, 4);
  stars.SetMergedTexture(*black);
  stars.CreateObject({0, 0, 64, 64}).SetAlpha(0.5f);
  stars.Update();
  // The piece is one unit wide around the middle, so the left sample stays white. Black at half
  // alpha over white gives about 128.
  const auto [piece, beside] = redOnWhite();
  EXPECT_TRUE(std::abs(piece - 128) < 5 && beside == 255) << piece << " " << beside;
  destroyNow(black);
}

}  // namespace
}  // namespace client
