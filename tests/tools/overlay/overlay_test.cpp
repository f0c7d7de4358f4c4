/*
 * Checks the tools drawn over the running game: the overdraw view, the information panel, the run
 * time text and the log console. The overdraw test switches the view through its modes and reads
 * pixels from drawn frames, then makes sure that the cameras and the fog come back as they were.
 * The panel and the console keep static state, so the order of the calls within their tests
 * matters.
 */
#include "platform/app/input.h"
#include "platform/object/find.h"
#include "render/RenderSingleton.h"
#include "tests/platform/gfx/render/scene.h"
#include "tools/overlay/DebugLogGUI.h"
#include "tools/overlay/DebugOverdraw.h"
#include "tools/overlay/GameDebugInfo.h"
#include "tools/overlay/PerformanceReport.h"
#include "ui/panels/UIRoot.h"

using namespace client;

namespace {

// The world camera copies the ready camera first; only then is that one turned into the
// interface's camera. The other way round the world camera would take over the empty culling mask
// and draw nothing.
struct Overdraw : SceneTest {
  Overdraw() {
    render.InitSingleton();
    world = render.GetMainCamera();
    Camera& like = addCamera();
    like.background = {0, 0, 1, 1};
    world->copyFrom(like);
    world->transform().setPosition(like.transform().position());
    world->transform().setEuler({});
    // The interface's camera sees nothing, and clears nothing.
    like.transform().setParent(&SceneObject::make("root")->add<UIRoot>().transform(), Transform::Keep::World);
    like.setName("Camera");
    like.depth = 10;
    like.cullingMask = 0;
    like.clearMode = ClearMode::Depth;
    ui = &like;
  }
  ~Overdraw() override { render.UnInitSingleton(); }
  // Looks the object up each time and dereferences it, so it may be used only while the view is
  // open.
  static DebugOverdraw& view() { return *findActive("OverDrawView")->get<DebugOverdraw>(); }

  RenderSingleton render;
  Ref<Camera> world, ui;
};

// Layers add up, so the second colour is double the first up to rounding.
constexpr Color32 kOnce{26, 10, 5}, kTwice{51, 20, 10};

}  // namespace

TEST_F(Overdraw, CountsLayersAndPutsEverythingBack) {
  addQuad({-1, 2, 0}, {4, 2}, kRed);
  // It lies behind the red quad and is invisible in a normal picture, yet both layers must be
  // counted where they overlap.
  addQuad({-2, 2, 1}, {2, 2}, kGreen, "varnel/specific/fx/glow");  // hidden by it
  addQuad({-2, -2, 0}, {2, 2}, kGreen, kClear);
  // The blob shadow leaves no trace in any mode, so its pixel shows the background behind it.
  addQuad({2, -2, 0}, {2, 2}, kGreen, "varnel/other/blob_shadow");
  const auto expect = [](Color32 one, Color32 two, Color32 clear, Color32 back) {
    expectPixels(drawFrame(),
                 {{"one", 32, 48, one}, {"two", 16, 48, two}, {"clear", 16, 16, clear}, {"a blob", 48, 16, back}});
  };
  renderSettings().fog = true;
  // Density 0 keeps the fog from changing any colour; only the flag is of interest, which the view
  // has to clear and later restore.
  renderSettings().fogDensity = 0;

  DebugOverdraw::ChangeDebugOverDrawMode();
  EXPECT_FALSE(renderSettings().fog);
  expect(kOnce, kTwice, kOnce, kBlack);
  view().OnClickViewType(DebugViewType::eTrueWorld_Opaque);
  expect(kOnce, kTwice, kBlack, kBlack);
  view().OnClickViewType(DebugViewType::eTrueWorld_Transparent);
  expect(kBlack, kBlack, kOnce, kBlack);
  view().OnClickViewType(DebugViewType::eUI);
  expect(kBlack, kBlack, kBlack, kBlack);
  // Choosing the current mode again ends the counting. The normal colours return, but the view is
  // still open and the background stays black.
  view().OnClickViewType(DebugViewType::eUI);
  expect(kRed, kRed, kGreen, kBlack);

  // Another map has a sky of its own, and no fog.
  world->background = {0, 1, 1, 1};
  renderSettings().fog = false;
  // Tells the open view that the map has changed the camera, so that it gives back the new
  // background and fog instead of those it found when it opened.
  render.mapSetsCamera();
  expect(kRed, kRed, kGreen, kBlack);

  // Closed and opened within a frame, it still knows how things were.
  for (int i = 0; i < 3; ++i) DebugOverdraw::ChangeDebugOverDrawMode();
  expect(kRed, kRed, kGreen, {0, 255, 255});
  EXPECT_FALSE(renderSettings().fog);
  EXPECT_FALSE(findActive("OverDrawView"));
}

TEST_F(SceneTest, TheOverlayIsSwitched) {
  // Without an object tagged Game no overlay is made.
  GameDebugInfo::ToggleShowPerformance();
  EXPECT_FALSE(GameDebugInfo::Inst) << "there is no game";
  SceneObject::make("Game")->setTag("Game");
  GameDebugInfo::ToggleShowDebugInfo("a\n" + std::string(38, 'x') + "分秒");
  GameDebugInfo& overlay = *GameDebugInfo::Inst;
  EXPECT_EQ(overlay.ShowType(), eShowType::eDebugInfo);
  // Coming from the debug text, this switches to the performance panel; only the second call turns
  // the overlay off.
  GameDebugInfo::ToggleShowPerformance();
  EXPECT_EQ(overlay.PanelRect().width, 320);
  EXPECT_EQ(overlay.PanelRect().height, 5 * 20);
  GameDebugInfo::ToggleShowPerformance();
  EXPECT_EQ(overlay.ShowType(), eShowType::eNone);
}

TEST(PerformanceReport, TellsTheRunTime) {
  // Units above the largest one needed are left out, but zeros below it are written. 90061 is
  // 86400 + 3600 + 60 + 1, one of each unit.
  const std::pair<int, const char*> cases[] = {
      {59, "59秒"}, {61, "1分1秒"}, {3600, "1小时0分0秒"}, {90061, "1天1小时1分1秒"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(RunTimeText(seconds), text);
}

TEST(LogConsole, KeepsTheLatestOfEachKindInOrder) {
  const auto shown = [] {
    std::string all;
    // An exclamation mark stands for a colour without green, which the exception and the assertion
    // have.
    for (const auto& line : DebugLogGUI::Shown()) all += line.message->logString + (line.color.g == 0 ? "! " : " ");
    return all;
  };
  // Logging is still off here, so this line must not appear later.
  DebugLogGUI::AddLog("paused", "", LogKind::Info);
  DebugLogGUI::EnableLog = true;
  DebugLogGUI::AddLog("a", "", LogKind::Warning);
  DebugLogGUI::AddLog("b", "", LogKind::Exception);
  DebugLogGUI::AddLog("c", "", LogKind(9));
  DebugLogGUI::AddLog("d", "", LogKind::Assertion);
  EXPECT_EQ(shown(), "a b! c d! ");
  DebugLogGUI::entryArr[2].show = false;
  // The flood of plain messages does not push out the two errors, because each kind has its own
  // room.
  for (int i = 0; i < 200; ++i) DebugLogGUI::AddLog(std::to_string(i), "", LogKind::Info);
  EXPECT_TRUE(shown().starts_with("b! d! 0 1 ")) << shown();
  DebugLogGUI::Clear();
  EXPECT_EQ(shown(), "");
}
