/*
 * Covers the helpers of the editor: parsers for text and table rows, a path search report, and
 * components that act on a scene. The component tests build a small scene, feed it input or change
 * fields, and let frames run, because the effect comes only with the following frames. Time moves
 * by a fixed step in the Editing fixture, so counts of frames stand for fixed durations.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "platform/app/input.h"
#include "platform/app/time.h"
#include "platform/assets/scenes.h"
#include "platform/object/collider.h"
#include "platform/object/find.h"
#include "shelf/tools/StringExtractor.h"
#include "tests/objects/object_world.h"
#include "tests/platform/app/temp_home.h"
#include "tests/platform/gfx/render/scene.h"
#include "tools/editor/DisplayCameraController.h"
#include "tools/editor/EditorComponents.h"
#include "tools/editor/Gizmos.h"
#include "tools/editor/VarnelCameraHelper.h"
#include "tools/qa/PathTrials.h"
#include "tools/scenes/ReviewTasks.h"
#include "tools/scenes/test_camera_follow.h"
#include "tools/tables/CsvHelper.h"

using namespace client;

TEST(StringExtractor, TakesValuesByAModel) {
  // Each case has a model, a source and the nodes expected. "none" stands for no result at all,
  // which differs from the empty text of a model without fields that yields an empty list. In the
  // second case the x before the bracket is passed over and the value ends at the first closing
  // bracket.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"id={-id-};name={-name-}", "id=12;name=abc", "<id, 12><name, abc>"},
      {"[{-a-}]", "x[1]]", "<a, 1>"},
      {"plain", "other", ""},
      {"id={-id-};", "id=12", "none"},
      {"id={-id-}", "name=12", "none"},
      {"a-}b{-", "ab", "none"},
      {"a{-b{-c-}-}", "ab", "none"},
      {"a{-}", "ab", "none"}};
  for (const auto& [model, source, wanted] : cases) {
    const auto nodes = StringExtractor::Extract(model, source);
    std::string text = nodes ? "" : "none";
    for (const auto& node : nodes.value_or(std::vector<StringExtractNode>())) text += node.ToString();
    EXPECT_EQ(text, wanted) << model;
  }
  // With no text between two fields nothing tells where the first value ends, so the model itself
  // is rejected.
  EXPECT_THROW(StringExtractor::Extract("{-a-}{-b-}", "ab"), BadData);
}

TEST(JunTuanCity, IsReadFromItsRow) {
  std::vector<std::string> row{"1", "Gate", "2", "3", "4", "5", "gate", "6", "7", "[3,5,8]", "loot"};
  JunTuanCity city;
  city.Parse(row);
  EXPECT_EQ(city.connects, (std::vector{3, 5, 8}));
  EXPECT_EQ((std::vector{city.seasonId, city.stepId, city.area, city.type, city.x, city.y}),
            (std::vector{2, 3, 4, 5, 6, 7}));
  // The row needs its eleventh cell, and the list of connections may not be empty.
  EXPECT_THROW(city.Parse(std::span(row).first(10)), BadData);
  row[9] = "[]";
  EXPECT_THROW(city.Parse(row), BadData);
}

TEST(PathTrials, ASearchOfMoreThanASecondIsSlow) {
  // The first flag tells waypoint search from A*, the second whether it succeeded. The two limits
  // are counted apart: 49 is in neither group, 50 is already in the first, and 120 and 1020 are
  // only in the second.
  const TimedSearch searches[] = {{false, true, 1020}, {false, false, 49}, {true, true, 50}, {true, true, 120}};
  EXPECT_EQ(
      ReportOf(searches),
      "寻路测试100次,其中A星寻路：2次，路点寻路：2次。寻路超过50毫秒,其中A星寻路：0次，路点寻路：1次。"
      "寻路超过100毫秒,其中A星寻路：1次，路点寻路：1次。寻路失败次数,其中A星寻路：1次，路点寻路：0次。最长耗时:1020");
}

namespace {

struct Editing : SceneTest {
  // Each frame takes 0.05 seconds. The destructor sets the step back to 0, because it would
  // otherwise outlast the fixture.
  Editing() { setManualStep(0.05); }
  ~Editing() override { setManualStep(0); }
  static Camera& mainCamera() {
    Camera& camera = addCamera();
    camera.object().setTag("MainCamera");
    return camera;
  }
  static void frames(int count) {
    while (count-- > 0) runFrame();
  }
};

}  // namespace

TEST_F(Editing, AContainerThatWasDeletedIsMadeAgain) {
  SceneModelData& model = SceneObject::make("tree")->add<SceneModelData>();
  model.setLayer(eSortingLayer::eTerrain);
  // The container is removed behind the component's back; a later setLayer has to notice and make
  // it again instead of using the dead one.
  destroyNow(findActive("TopMostLayer"));
  model.setLayer(eSortingLayer(7));
  EXPECT_EQ(model.transform().path(), "/" + activeScene() + "/TerrainLayer/tree");
  model.setLayer(eSortingLayer::eTopMost);
  EXPECT_EQ(model.transform().path(), "/" + activeScene() + "/TopMostLayer/tree");
  // Five containers in all: the one made again replaces the deleted one and adds none.
  EXPECT_EQ(model.transform().root().childCount(), 5);
}

TEST_F(Editing, OnlyTheMasterSetsHowFarLayersAreSeen) {
  const Camera& camera = mainCamera();
  for (const int32_t master : {0, 1}) {
    SceneObject& settings = *SceneObject::make("settings");
    // The object stays inactive while the fields are filled, so that the component sees them when
    // it wakes.
    settings.setActive(false);
    settings.add<Scene3DObjSC>().Master = master;
    settings.get<Scene3DObjSC>()->distances = {7};
    settings.setActive(true);
    // With Master 0 the camera keeps its zeros. With Master 1 layer 0 gets the 7 from the list,
    // and layer 28, for which the list has no entry, gets 200.
    EXPECT_EQ(camera.layerCullDistances[0], master * 7);
    EXPECT_EQ(camera.layerCullDistances[28], master * 200);
  }
}

TEST_F(Editing, AShadowGizmoTellsItsDirection) {
  ShadowGizmo& gizmo = SceneObject::make("sun")->add<ShadowGizmo>();
  gizmo.Initialization(1.5f);
  gizmo.transform().setEuler({30, 0, 0});
  // Turning by 30 degrees about x takes the up direction to (0, cos 30, sin 30), printed as 0.9
  // and 0.5.
  EXPECT_EQ(gizmo.ShaderMessage(),
            "_Dir:(0.0, 0.9, 0.5)\r\n_Color:RGBA(0.000, 0.000, 0.000, 1.000)\r\n_SceneHeight:1.5");
}

TEST_F(Editing, ChildrenAreShownInTurn) {
  SceneObject& parent = *SceneObject::make("review");
  for (const char* name : {"a", "b"})
    SceneObject::make(name)->transform().setParent(&parent.transform(), Transform::Keep::Local);
  // With no show time the children change quickly enough for the 29 frames to cover more than one
  // round.
  parent.add<TskShow>().m_ShowTime = 0;
  std::string seen;
  for (int i = 0; i < 29; ++i) {
    runFrame();
    const char now = findActive("a") ? (findActive("b") ? '?' : 'a') : findActive("b") ? 'b' : '-';
    // Only changes are recorded, so the text does not depend on how many frames a child is shown.
    // A question mark, for both at once, would break the expected beginning.
    if (!seen.ends_with(now)) seen += now;
  }
  EXPECT_TRUE(seen.starts_with("-ab-a")) << seen;
}

TEST_F(Editing, AClickGoesToTheHighestGround) {
  Camera& camera = mainCamera();
  camera.transform().setPosition({0, 10, 0});
  camera.transform().setEuler({90, 0, 0});
  // All three boxes lie under the same click. The roof is highest but lacks the _hm ending of the
  // other two, so the walker lands on the hill: 3 plus half the box gives 3.5.
  for (const auto& [name, height] : {std::pair("roof", 6.f), {"hill_hm", 3}, {"floor_hm", 0}}) {
    SceneObject& ground = *SceneObject::make(name);
    ground.setLayer(8);
    ground.transform().setPosition({2, height, 0});
    ground.add<BoxCollider>();
  }
  const Transform& walker = SceneObject::make("walker")->add<test_camera_follow>().transform();
  // Both ends of the touch are fed before a frame runs; the frames after it let the walker and the
  // camera react.
  const auto click = [](Vec2 at) {
    input::feedTouch(1, TouchPhase::Began, at);
    input::feedTouch(1, TouchPhase::Ended, at);
    frames(3);
  };
  click({48, 32});
  EXPECT_LT(distance(walker.position(), Vec3(2, 3.5f, 0)), 0.01f);
  click({32, 48});
  // The camera stays 10 above the walker's 3.5, so the walker keeps its height where the click
  // meets no ground.
  EXPECT_LT(distance(camera.transform().position(), Vec3(2, 13.5f, 2)), 0.01f) << "beside all ground";
}

TEST_F(Editing, TheViewerTurnsAndZooms) {
  Camera& camera = mainCamera();
  SceneObject::make("viewer")->add<DisplayCameraController>();
  camera.orthographicSize = 1;
  input::feedWheel(1);
  frames(2);
  EXPECT_NEAR(camera.orthographicSize, 0.8f, 1e-4f);
  const Vec3 before = camera.transform().position();
  input::feedTouch(1, TouchPhase::Began, {0, 32});
  frames(1);
  input::feedTouch(1, TouchPhase::Moved, {60, 2});
  frames(1);
  input::feedTouch(1, TouchPhase::Ended, {60, 2});
  frames(2);
  EXPECT_GT(distance(camera.transform().position(), before), 1);
  // The drag moves the camera on a sphere of radius 5 around (0, 1, 0): its place changes, its
  // distance does not.
  EXPECT_NEAR(distance(camera.transform().position(), Vec3(0, 1, 0)), 5, 0.01f);
}

TEST_F(ObjectWorld, TheCameraHelperPastesAndSaves) {
  const TempHome home;
  const std::string path = home.path + "/displayconfig.csv";
  // With a remark that the game passes over, a mark before a row, and a row without its last cells.
  std::string table = readText("demo/content/tables/displayconfig.csv");
  for (const auto& [from, to] : {std::pair("阴影大小\n", "阴影大小,说明\n"),
                                 {"ShadowSize\n", "ShadowSize,note\n"},
                                 {"\n,1,20000010,", "\nmine,1,20000010,"},
                                 {"hero,0,0,0,0,0,1\n,2,", "hero,0,0,0,0,0,1,\"a, b\"\r\n,2,"}})
    table = replaceAll(table, from, to);
  replaceFile(path, table);
  objects.picking().SetMVPObject(addDisplay());
  // This flag is global, so its former value is put back at the end for the tests that follow.
  const bool wasInited = std::exchange(GlobalConfig::s_EngineInited, true);
  const Ref<VarnelCameraHelper> helper = &SceneObject::make("helper")->add<VarnelCameraHelper>();
  helper->TablePath = path;
  helper->UseWorldCoordinate = true;
  run(2);
  helper->CameraBias = {1, 2, 3};
  helper->CameraDistance = 9;
  run();
  helper->Copy = true;
  run();
  // The copied values are overwritten before the paste. If the paste failed, 20 would turn up in
  // the saved cell.
  helper->CameraBias = {};
  helper->CameraDistance = helper->Angle = 20;
  run();
  helper->Paste = helper->Save = true;
  run();
  // The first save added the Camera column. The second has to reuse it, and only the distance
  // changes, from 9 to 8.
  helper->CameraDistance = 8;
  helper->Save = true;  // now the column is there
  run();
  GlobalConfig::s_EngineInited = wasInited;
  destroyNow(&helper->object());

  const std::vector<std::string> before = split(table, "\n"), after = split(readText(path), "\n");
  ASSERT_EQ(after.size(), before.size());
  for (size_t i = 0; i < before.size(); ++i)
    EXPECT_TRUE(after[i].starts_with(trimmed(before[i]))) << "only a cell is added to " << before[i];
  const std::pair<size_t, const char*> ends[] = {
      {1, ",说明,相机"},      {2, ",note,Camera"}, {3, ",float,,string"},   {4, " meet"},
      {5, ",1,\"a, b\",0\r"}, {6, ",1,,0"},        {11, ",2,,1_2_3_8_45_5"}};
  for (const auto& [line, end] : ends) EXPECT_TRUE(after[line].ends_with(end)) << after[line];
}
