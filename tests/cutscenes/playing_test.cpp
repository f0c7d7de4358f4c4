/*
 * Plays cuts in a small world, frame by frame, and compares what is seen, heard and told with what
 * the story says. Most tests write a cut as JSON, some then change its data by a function, start
 * it, step to a time with reach and look at the camera, the figures and the sounds. The string
 * told collects "+a " when a cut starts and "-a " when it ends, under the name given to its
 * context, so it shows the order within a chain. Time only runs forward, so the moments in a test
 * must rise. Render settings and other globals outlast a test and are set back by whoever changes
 * them.
 */
#include "components/behaviours/ChainBehaviour.h"
#include "components/fx/CameraFacing.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "cutscenes/CutScenes.h"
#include "cutscenes/CutScenesResource.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "objects/equipment/EquipFeature.h"
#include "objects/features/AttachFeature.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/find.h"
#include "render/BillBoardBehaviour.h"
#include "resources/PlainFiles.h"
#include "scene/blocks/LookBlocks.h"
#include "tests/cutscenes/cut_world.h"
#include "tests/engine/scripts.h"

namespace client {
namespace {

using enum eCutSceneKeyType;
using Cuts = CutWorld;

// The fields stand without the outer braces, so a test can append more of them, such as "shows".
const std::string kShort = R"("seconds": 0.5, "mute": true, "fog": false,
  "camera": {"fov": 20, "background": "#ff0000", "way": [{"at": [1, 2, 3]}]}, "roles": [{"name": "one", "display": 7, "way": [{"at": [0, 0, 0]}]}])";

// Plain files, of which one may belong to a package that isn't there, and one may be held back.
struct Installation : ResourceSource {
  // The singleton owns the new source; the reference is good until another one is put in its
  // place.
  static Installation& Use() {
    SetInst(std::make_unique<Installation>());
    return static_cast<Installation&>(Inst());
  }
  bool IsFirstRes(const ResInfo& row) override { return row.m_ResID != lacks; }
  // A resource that is held back isn't passed on to the files at all, so it stays unloaded until
  // heldBack changes and it is asked for again. Zero holds nothing back.
  bool HelpMe(const ResourcePtr& res) override { return res->ResID() != heldBack && files.HelpMe(res); }
  void Update() override { files.Update(); }

  PlainFiles files;
  int32_t lacks = 0, heldBack = 0;
};

// Chains

TEST_F(Cuts, AChainPlaysInTurnAndGivesTheGameBackHoweverItEnds) {
  write("a", kShort);
  write("b", kShort + R"(, "shows": "all")");
  write("c", kShort);
  // What happens in the middle of "a", and what is told then. Stop(true) ends the whole chain, so
  // "b" is never heard of. The second Stop(false) skips "b" before it has begun, so it has an end
  // without a start. A jump drops the rest of the chain, and a next cut that is unknown and has no
  // context is left out silently.
  const std::pair<std::function<void()>, const char*> endings[] = {
      {[] {}, "+a -a +b -b "},
      {[&] { cuts.Stop(true); }, "+a -a "},
      {[&] { cuts.Stop(false), cuts.Stop(false); }, "+a -a -b "},
      {[&] { cuts.JumpToCut("c", context("c")); }, "+a -a +c -c "},
      {[&] { cuts.SetSucceedingCut("unknown", nullptr); }, "+a -a "},
  };
  Camera& main = *render.GetMainCamera();
  main.transform().setPosition({7, 8, 9});
  main.fieldOfView = 33;
  sounds.SetGroupMute(2, true);
  // Exchange keeps the old settings for the last line and gives the test a fog that begins at 5, a
  // value that the story has to bring back.
  const RenderSettings air = std::exchange(renderSettings(), {.fog = true, .fogStart = 5});
  for (const auto& [interfere, expected] : endings) {
    SCOPED_TRACE(expected);
    cuts.ActiveCutScenes("a", context("a", "b", context("b")));
    reach(0.2f);
    EXPECT_AT(camera().position(), 1, 2, 3);
    EXPECT_TRUE(!main.object().active() && sounds.GetGroupMute(1) && !sounds.GetGroupMute(8));
    const Camera& own = *render.GetCamera(eWorldType::eCutSceneWorld);
    EXPECT_TRUE(own.clearMode == ClearMode::Color && own.background == Color(1, 0, 0, 1)) << "not the map's sky";
    // With "fog": false the story moves the beginning of the fog out to 200000, which must be 5
    // again afterwards.
    EXPECT_EQ(renderSettings().fogStart, 200000);
    EXPECT_FALSE(cuts.ActiveCutScenes("c", context("c")));
    interfere();
    finish();
    EXPECT_EQ(std::exchange(told, {}), expected);
    EXPECT_AT(camera().position(), 7, 8, 9);
    EXPECT_TRUE(main.object().active() && main.fieldOfView == 33 && objects.picking().EnableLookAndPick());
    // Group 2 was muted before the story, so giving back means the state from before and not
    // simply sound for all.
    EXPECT_TRUE(!sounds.GetGroupMute(1) && sounds.GetGroupMute(2) && renderSettings().fogStart == 5);
    EXPECT_TRUE(figures().empty());
  }
  renderSettings() = air;
}

// No frame runs between the start and the last skip, so the story has to give back a camera that
// it has hardly taken. The second cut once has its own world and once shows everything, where the
// main camera is treated differently.
TEST_F(Cuts, AChainMayBeSkippedCutByCutBeforeItsFirstFrame) {
  write("a", kShort), write("b", kShort), write("c", kShort + R"(, "shows": "all")");
  Camera& main = *render.GetMainCamera();
  main.transform().setPosition({7, 8, 9});
  for (const char* second : {"b", "c"}) {
    cuts.LoadCutSceneListResource({"a", second}, 0, {});
    // Loaded beforehand, with some frames for what the cuts show, so that the first cut can begin
    // within the call and not only frames later.
    ASSERT_TRUE(runUntil([&] { return cuts.LoadedCutNums() == 2; }));
    run(30);
    cuts.ActiveCutScenes("a", context("a", second, context(second)));
    while (cuts.IsBusy()) cuts.Stop(false);
    EXPECT_TRUE(main.object().active() && render.GetCurActiveSceneCamera() == &main) << second;
    const Camera* own = render.GetCamera(eWorldType::eCutSceneWorld);
    EXPECT_TRUE(!own || !own->object().active()) << second;
    EXPECT_AT(main.transform().position(), 7, 8, 9);
    EXPECT_TRUE(objects.picking().EnableLookAndPick());
    cuts.DestoryCutSceneListResource({"a", second});
  }
}

TEST_F(Cuts, WhatTheGameChangesMeanwhileStays) {
  Camera& main = *render.GetMainCamera();
  const RenderSettings air = std::exchange(renderSettings(), {.fog = true, .fogStart = 10, .fogEnd = 100});
  for (const char* shows : {"map", "all"}) {
    SCOPED_TRACE(shows);
    main.fieldOfView = 20;
    write("a", R"("seconds": 0.5, "mute": true, "fog": false, "camera": {"fov": 33}, "shows": ")" + std::string(shows) +
                   "\"");
    start();
    reach(0.2f);
    CamBlendSkyBoxData camera;
    camera.m_fFov = 40, camera.m_fNear = 0.3f, camera.m_fFar = 200;
    camera.Apply();
    RenderSettingData fog;
    fog.m_bFog = true, fog.m_fFogBegin = 20, fog.m_fFogEnd = 200;
    fog.Apply();
    sounds.SetGroupMute(3, true);
    finish();
    // Neither the 20 from before the story nor the story's own 33: the game asked for 40 while it
    // ran, and that counts afterwards. The same holds for the fog, 20 instead of 10.
    EXPECT_EQ(Vec2(main.fieldOfView, main.farPlane), Vec2(40, 200));
    EXPECT_EQ(Vec2(renderSettings().fogStart, renderSettings().fogEnd), Vec2(20, 200));
    EXPECT_TRUE(sounds.GetGroupMute(3));
    // The next turn of the loop writes "a" anew with another "shows", so the loaded one has to go
    // first.
    cuts.DestoryCutSceneResource("a");
  }
  renderSettings() = air;
}

// The view changes after the start but before the next frame. A story that took its note of the
// main camera within the call would bring back the older value, both when it ends and when it is
// stopped.
TEST_F(Cuts, TheCameraMayBeSetRightAfterItIsAskedFor) {
  write("a", kShort);
  for (const bool stopped : {false, true}) {
    cuts.LoadCutSceneResource("a", 0, {});
    ASSERT_TRUE(runUntil([&] { return cuts.LoadedCutNums() == 1; }));
    run(10);
    start();
    ASSERT_TRUE(cuts.IsInCutSceneMode());
    render.GetMainCamera()->fieldOfView = stopped ? 55 : 44;
    stopped ? cuts.Stop(true) : finish();
    EXPECT_EQ(render.GetMainCamera()->fieldOfView, stopped ? 55 : 44);
  }
}

// The camera is destroyed in the middle of the first story, and the second begins without one, so
// both giving back and taking must do without it.
TEST_F(Cuts, AStoryEndsWithoutAMainCameraToo) {
  write("a", kShort);
  start();
  reach(0.2f);
  destroyNow(render.GetMainCamera());
  finish();
  start();
  finish();
  EXPECT_EQ(told, "+a -a +a -a ");
  EXPECT_TRUE(objects.picking().EnableLookAndPick() && !sounds.GetGroupMute(1));
}

// Group 1 has a path that no bank knows, so its muting fails. The groups behind it must be muted
// all the same, and group 1 still has to be counted as muted, else it couldn't be released again.
TEST_F(Cuts, AGroupOfSoundsThatCantBeMutedDisturbsNoOther) {
  write("a", kShort);
  sounds.SetSoundGroupVCAPath(1, "in no bank");
  start();
  reach(0.2f);
  EXPECT_TRUE(sounds.GetGroupMute(1) && sounds.GetGroupMute(2));
  finish();
  EXPECT_FALSE(sounds.GetGroupMute(1) || sounds.GetGroupMute(2));
  EXPECT_EQ(told, "+a -a ");
  errors.clear();
}

// The model is missing during the preload, although the cut itself loads. When the story is
// started the model is there, so the earlier failure must not be taken for the answer.
TEST_F(Cuts, APreloadThatHasFailedIsTriedAgain) {
  Installation& installation = Installation::Use();
  write("a", kShort);
  GlobalConfig::s_bHasExtraPack = true;
  installation.lacks = kModel;
  cuts.LoadCutSceneResource("a", 1, {});
  ASSERT_TRUE(runUntil([&] { return cuts.LoadedCutNums() == 1; }));
  run(10);
  installation.lacks = 0;
  start();
  finish();
  EXPECT_EQ(told, "+a -a ");
  GlobalConfig::s_bHasExtraPack = false;
}

// A cut without its file has an end but no start. The file is then put back, and the same name
// must play, so the failure may not be remembered.
TEST_F(Cuts, WhatCouldNotBeHadAMomentAgoIsPlayedNow) {
  write("a", kShort);
  const std::string path = ResInfo::s_readonlyPath + table.GetResInfo(idOf("a"))->GetChangedShortPath();
  const Bytes file = readFile(path);
  deleteFile(path);
  start();
  finish();
  EXPECT_EQ(std::exchange(told, {}), "-a ");
  replaceFile(path, file);
  start();
  finish();
  EXPECT_EQ(told, "+a -a ");
}

TEST_F(Cuts, WhatCantBePlayedIsToldOnce) {
  write("a", kShort);
  // Three bytes: the version 12 and one byte of the header, where the file breaks off.
  store("b", ByteView("\x0c\x00\x01", 3));
  write("c", R"("seconds": 1, "camera": {})", [](CutSceneData& data) {
    static_cast<CutSceneCamAnimClipKey&>(data.Items()[0]->AddKey(eCamClip)).mAnimationID = 4711;
  });
  // One broken cut refuses the whole chain before "a" has begun, and only the last context is
  // told. The first one comes again at the end, because a failure may not change what the next
  // attempt is told.
  for (const char* broken : {"b", "c", "b"}) {
    cuts.ActiveCutScenes("a", context("a", broken, context("broken")));
    finish();
    run(5);
    EXPECT_EQ(std::exchange(told, {}), "-broken ") << broken;
    EXPECT_EQ(cuts.GetCheckResult(), eCutSceneResInspectionResult::eSomeLost);
    EXPECT_EQ(cuts.LoadedCutNums(), 0);
  }
  start();
  finish();
  EXPECT_EQ(told, "+a -a ");
}

// The start callback stops the story, and the end callback then tries to stop, to jump and to
// start, and throws as well. Stop and JumpToCut are reported as errors, no new story comes of the
// third call, and the exception doesn't keep the story from ending. The context "again" is never
// told anything.
TEST_F(Cuts, CallbacksMayStopItButNotFromItsEnd) {
  write("a", kShort);
  const auto first = context("a", "a", context("again"));
  first->funOnCutSceneStart = [&](const std::string&, int32_t, int32_t) { cuts.Stop(true); };
  first->funOnCutSceneEnd = [&](const std::string&, int32_t, int32_t) {
    told += "end ";
    cuts.Stop(true), cuts.JumpToCut("a", nullptr), start();
    throw Error("and it fails");
  };
  cuts.ActiveCutScenes("a", first);
  finish();
  EXPECT_EQ(told, "end ");
  EXPECT_EQ(errorsWith("must not be called from the end callback"), 2);

  // Also when all that it shows is there already.
  for (const bool deletes : {true, false}) {
    const auto how = context("a", "a", context("again"));
    how->mbAutoDelete = deletes;
    how->funOnResLoaded = [&](int32_t, int32_t, int32_t, int32_t) { cuts.Stop(true); };
    // With the cut and its model loaded already, the callback comes while ActiveCutScenes still
    // runs, so the story is stopped before the call that starts it returns. It must not be busy
    // afterwards, whether or not it deletes its resources.
    const ResourcePtr held[] = {loadNow(idOf("a")), loadNow(kModel)};
    told.clear();
    cuts.ActiveCutScenes("a", how);
    EXPECT_FALSE(cuts.IsBusy());
    finish();
    EXPECT_EQ(told, "-a ");
    for (const ResourcePtr& one : held) resources.UnLoadResource(one);
  }
}

TEST_F(Cuts, PreloadsAreToldAndReleased) {
  write("a", kShort), write("b", kShort), write("c", kShort);
  const auto note = [&](const std::string& name, int32_t id) { told += name + toText(id) + " "; };
  cuts.LoadCutSceneResource("c", 9, note);
  // Released before it has loaded, so its callback is never called and no "c9" may appear.
  cuts.DestoryCutSceneResource("c");
  cuts.LoadCutSceneListResource({"a"}, 4, note);
  cuts.LoadCutSceneResource("a", 1, note);
  cuts.LoadCutSceneListResource({"a", "b", "a"}, 2, note);
  // "a1 4 2 " has seven characters. A list is told once, without a name, even when it holds "a"
  // twice. By then "b" is loaded, so the call below is answered at once.
  runUntil([&] { return told.size() >= 7; });
  cuts.LoadCutSceneResource("b", 3, note);
  EXPECT_EQ(std::exchange(told, {}), "a1 4 2 b3 ");
  start();
  EXPECT_EQ(cuts.GetCheckResult(), eCutSceneResInspectionResult::eAllExist);
  reach(0.1f);
  // Releasing a cut that is being played ends it, hence the "-a ".
  cuts.DestoryCutSceneListResource({"a", "b"});
  EXPECT_EQ(told, "+a -a ");
  EXPECT_EQ(cuts.LoadedCutNums(), 0);
}

TEST_F(Cuts, WhatThisInstallationLacksIsRefused) {
  Installation& installation = Installation::Use();
  write("a", kShort), write("b", kShort);
  GlobalConfig::s_bHasExtraPack = true;
  // The file of "b" is looked for within the call, which then returns false. A missing model comes
  // out only once the cuts are read, so the call returns true and the refusal follows. In both
  // cases "a" isn't played either, and the end goes to the last context.
  for (const auto& [id, expected] : {std::pair(idOf("b"), "-b "), {kModel, "-b "}, {0, "+a -a +b -b "}}) {
    installation.lacks = id;
    EXPECT_EQ(cuts.ActiveCutScenes("a", context("a", "b", context("b"))), id != idOf("b"));
    finish();
    EXPECT_EQ(std::exchange(told, {}), expected) << id;
  }
  installation.lacks = idOf("b");
  // A next cut whose context has no callbacks doesn't spoil the chain: "a" is played and the
  // missing one is left out.
  EXPECT_TRUE(cuts.ActiveCutScenes("a", context("a", "b", std::make_shared<CutSceneContext>())));
  finish();
  EXPECT_EQ(told, "+a -a ") << "nobody listens behind it";
  GlobalConfig::s_bHasExtraPack = false;
}

// The view's resource is damaged and never comes. A negative patience means the usual six seconds,
// 360 frames of a sixtieth, and 2 means 120 frames. The test looks five frames before and five
// after, so the start must fall within those ten.
TEST_F(Cuts, ItWaitsForWhatItShowsButNotForEver) {
  write("a", R"("seconds": 0.5, "camera": {})", [](CutSceneData& data) {
    auto view = std::make_unique<UICutSceneData>();
    view->mUIResID = kDamaged, view->mUIName = "never", view->m_fEnd = 1;
    data.AddItem(std::move(view));
  });
  for (const auto& [patience, frames] : {std::pair(-1.f, 360), {2.f, 120}}) {
    const auto how = context("a");
    how->mResWaitTime = patience;
    cuts.ActiveCutScenes("a", how);
    ASSERT_TRUE(runUntil([&] { return cuts.IsInCutSceneMode(); }));
    run(frames - 5);
    EXPECT_EQ(told, "");
    run(10);
    EXPECT_EQ(told, "+a ");
    finish();
    told.clear();
  }
}

TEST_F(Cuts, TheFacadeLeadsIt) {
  using Engine = EngineBridge;
  write("a", kShort), write("b", kShort), write("c", kShort);
  const auto note = [&](const std::string&, int32_t id) { told += toText(id) + " "; };
  Engine::LoadCutSceneResource("a", 1, note);
  Engine::LoadCutSceneListResource({"b", "c"}, 1, note);
  runUntil([&] { return told == "1 1 "; });
  Engine::ActiveCutScenes("a", context("a"));
  EXPECT_TRUE(Engine::IsInCutSceneMode() && Engine::ActiveCutSceneResult() == 1);
  reach(0.1f);
  Engine::PauseCutScene();
  EXPECT_TRUE(cuts.IsPaused());
  Engine::ResumeCutScene();
  reach(0.2f);
  // The jump ends "a" at once, but "b" hasn't had a frame when it is skipped, so it only has an
  // end, and "c" follows.
  Engine::JumpToCut("b", context("b"));
  Engine::SetSucceedingCut("c", context("c"));
  Engine::StopCutScene(false);
  finish();
  EXPECT_EQ(told, "1 1 +a -a -b +c -c ");
  Engine::LoadCutSceneListResource({"a", "b"}, 0, {});
  Engine::DestoryCutSceneResource("a");
  Engine::DestoryCutSceneListResource({"b"});
  EXPECT_EQ(cuts.LoadedCutNums(), 0);
}

// For editors

TEST_F(Cuts, AnEditorsClockTakesTheFramesPlace) {
  write("a", R"("seconds": 4, "camera": {"way": [{"at": [0, 0, 0]}, {"time": 4, "at": [4, 0, 0]}]})");
  cuts.mEditorPlaying = true;
  start();
  runUntil([&] { return !told.empty(); });
  // The camera moves one unit a second, so its x is the time itself. The frames between the calls
  // add nothing, and giving 1.5 twice must leave it where it is.
  for (const float time : {0.f, 1.5f, 1.5f, 3.f}) {
    cuts.UpdateTime(time);
    run();
    EXPECT_AT(camera().position(), time, 0, 0);
  }
  cuts.Stop(true);
  EXPECT_FALSE(cuts.mEditorPlaying);
}

TEST_F(Cuts, InALoopItPlaysBetweenItsBorders) {
  write("a", R"("seconds": 4, "camera": {"way": [{"at": [0, 0, 0]}, {"time": 4, "at": [4, 0, 0]}]})");
  const auto cut = std::make_shared<CutScenes>(std::static_pointer_cast<CutScenesResource>(loadNow(idOf("a"))));
  // At 30 frames a second the borders 30 and 60 are 1 and 2 seconds. Update(0.5) goes from 1 to
  // 1.5, which is also the camera's x, and 0.6 more is 2.1, beyond the end, so Update returns
  // false.
  cut->IsInLoop = true;
  cut->Data().setCutSceneEndFrame(60);
  cut->Data().setCutSceneStartFrame(30);
  cut->Init(context("a"));
  ASSERT_TRUE(cut->CheckActive(0) && cut->Update(0.5f));
  EXPECT_AT(camera().position(), 1.5f, 0, 0);
  EXPECT_FALSE(cut->Update(0.6f));
}

// Items and their keys

TEST_F(Cuts, AViewThatComesLateIsShownOrNeverMade) {
  Installation& installation = Installation::Use();
  Ref<SceneObject> shown;
  const auto how = context("a");
  // Without any patience the story begins while the view is still held back.
  how->mResWaitTime = 0;
  how->funUICreated = [&](int32_t, int32_t, SceneObject& view) { shown = &view, told += "view "; };
  how->funUIDestroyed = [&](int32_t, int32_t its, SceneObject&) { told += toText(its) + " ends "; };
  // In the first case the story is stopped before the view has loaded, so the view is never made
  // or told of. The second view has the id 0, and the end of such a one isn't told. The third has
  // 5, which its end names. Each has a resource of its own, else it would be loaded already.
  for (const auto& [name, resource, stopped, its, expected] : {std::tuple("a", 3200, true, 5, "+a -a "),
                                                               {"b", 3201, false, 0, "+a view -a "},
                                                               {"c", 3202, false, 5, "+a view -a 5 ends "}}) {
    const int32_t id = installation.heldBack = resource;
    copyModel(id);
    write(name, R"("seconds": 60, "gameUI": true, "camera": {})", [=](CutSceneData& data) {
      auto view = std::make_unique<UICutSceneData>();
      view->mUIResID = id, view->mUIName = "late", view->m_fEnd = 60, view->mUserDefID = its;
      static_cast<CutScenePositionKey&>(view->AddKey(ePosition)).mData = {{1, 2, 3}};
      data.AddItem(std::move(view));
    });
    cuts.ActiveCutScenes(name, how);
    reach(0.2f);
    ASSERT_EQ(told, "+a ");
    if (stopped) cuts.Stop(true);
    installation.heldBack = 0;
    if (!stopped) {
      ASSERT_TRUE(runUntil([&] { return bool(shown); }));
      EXPECT_AT(shown->transform().position(), 1, 2, 3);
      cuts.Stop(true);
    }
    // A view that loads after its story is over would appear in these frames. The reference
    // becomes empty with its object, so it also shows that the view is gone.
    run(60);
    EXPECT_EQ(std::exchange(told, {}), expected);
    EXPECT_FALSE(shown);
  }
}

TEST_F(Cuts, SoundsEndWithTheirItemsUnlessTheyPlayOnce) {
  // Only the flat sound that doesn't loop outlasts its item and the story; one in space and one
  // that loops are ended with the item after half a second.
  for (const auto& [flat, loops, left] : {std::tuple(false, false, 0u), {true, true, 0u}, {true, false, 1u}}) {
    // The sum of the two flags gives each case another name: a, c and b.
    const std::string name(1, char('a' + flat + loops));
    write(name, R"("seconds": 1, "mute": true, "camera": {})", [=](CutSceneData& data) {
      auto sound = std::make_unique<SoundCutSceneData>();
      sound->_mSoundName = "whoosh", sound->mb2D = flat, sound->_mbLoop = loops, sound->m_fEnd = 0.5f;
      data.AddItem(std::move(sound));
    });
    start(name);
    reach(0.3f);
    EXPECT_EQ(sounds.GetSoundCount(), 1u) << name;
    finish();
    EXPECT_EQ(sounds.GetSoundCount(), left) << name;
  }
  EXPECT_EQ(int(errors.size()), errorsWith("template of the UI root"));  // this game has none
}

TEST_F(Cuts, ASpeechPausesAndIsSkippedWithItsStory) {
  write("a", R"("seconds": 9, "mute": true, "camera": {})", [](CutSceneData& data) {
    auto speech = std::make_unique<SoundCutSceneData>();
    speech->_mSoundName = "whoosh", speech->m_fEnd = 0.2f;
    data.AddItem(std::move(speech));
  });
  start();
  reach(0.4f);
  EXPECT_EQ(sounds.GetSoundCount(), 1u) << "although its item is over";
  for (const bool paused : {false, true, false}) {
    // Changes the state only where it differs, so the first turn measures the sound before any
    // pause. The twenty frames are a third of a second, longer than the stretch over which the
    // level is taken.
    if (paused != cuts.IsPaused()) paused ? cuts.Pause() : cuts.Resume();
    run(20);
    EXPECT_EQ(soundRecording::level(0.1).x < 0.001f, paused);
  }
  cuts.Stop(true);
  EXPECT_EQ(sounds.GetSoundCount(), 0u);
}

// The long shake lasts from 0.2 to 2, the short one from 0.6 to 0.9. The end of the short one must
// not end the other, so the camera still shakes at 1 and 1.5. The cut has no turns, so the tilt
// given by hand stays and must be there again when both are over.
TEST_F(Cuts, AShakeGoesOnAfterAShorterOneAndLeavesTheCameraAsTiltedAsItWas) {
  write("a", R"("seconds": 4, "camera": {"way": [{"at": [0, 0, 0]}]})", [](CutSceneData& data) {
    for (const auto& [begin, end] : {std::pair(0.2f, 2.f), {0.6f, 0.9f}}) {
      auto shake = std::make_unique<ShakeCutSceneData>();
      shake->mShakeData._fXSpeed = shake->mShakeData._fYSpeed = 3, shake->m_fBegin = begin, shake->m_fEnd = end;
      data.AddItem(std::move(shake));
    }
  });
  start();
  reach(0.1f);
  const Quat tilted = quatFromEuler({10, 20, 30});
  camera().setRotation(tilted);
  const auto expectShaken = [&](float time, bool shaken) {
    reach(time);
    float turned = 0;
    // A shake passes through its middle again and again, so one frame could find it still. The
    // largest turn of six frames counts.
    for (int i = 0; i < 6; ++i, run()) turned = std::max(turned, angleBetween(camera().rotation(), tilted));
    EXPECT_EQ(turned > 0.1f, shaken) << time;
    EXPECT_LT(turned, 5) << time;
  };
  for (const float time : {0.4f, 0.7f, 1.f, 1.5f}) expectShaken(time, true);
  expectShaken(2.2f, false);
}

// The first cut leaves its camera orthographic, with a far plane of 9 and turned by 90 degrees.
// The second says nothing of all this, so it must begin with the usual values and look along z.
TEST_F(Cuts, NoStoryDependsOnTheCameraOfTheOneBefore) {
  write("a", R"("seconds": 0.2, "camera": {"turns": [{"angles": [0, 90, 0]}]})", [](CutSceneData& data) {
    auto& camera = static_cast<CameraCutSceneData&>(*data.Items()[0]);
    camera.mCamProperty = eCameraProperty::ebOrthographic | eCameraProperty::eFarClip;
    camera.m_bOrthographic = true, camera.m_FarClip = 9;
  });
  write("b", R"("seconds": 0.2, "camera": {"way": [{"at": [0, 0, 0]}]})");
  start("a");
  finish();
  start("b");
  reach(0.1f);
  const Camera& own = *render.GetCamera(eWorldType::eCutSceneWorld);
  EXPECT_TRUE(!own.orthographic && own.farPlane > 9);
  EXPECT_AT(camera().forward(), 0, 0, 1);
}

// The story's eye is far from the player, so the ground round him may be dropped meanwhile. After
// the end it has to be there from the first frame on, not a few frames later, hence the check in
// each of four.
TEST_F(Cuts, TheGroundIsThereAsSoonAsThePlayerSeesItAgain) {
  const std::string far = R"("seconds": 0.5, "camera": {"way": [{"at": [900, 0, 900]}]}, "shows": )";
  write("a", far + R"("map")");
  write("b", far + R"("all")");
  addMap(1, sample());
  ASSERT_TRUE(go(1) && arrive());
  for (const char* cut : {"a", "b"}) {
    ASSERT_TRUE(runUntil([&] { return shown("2_ngm"); }));
    start(cut);
    finish();
    for (int frame = 0; frame < 4; ++frame, run()) EXPECT_TRUE(shown("2_ngm")) << cut << ", frame " << frame;
  }
}

TEST_F(Cuts, WhatFacesTheCameraFacesTheStorysWhileItShowsTheMap) {
  write(
      "a",
      R"("seconds": 60, "shows": "map", "camera": {"way": [{"at": [490, 0, 500]}], "turns": [{"angles": [0, 90, 0]}]})");
  addMap(1, sample());
  ASSERT_TRUE(go(1) && arrive());
  Camera& main = *render.GetMainCamera();
  main.setEnabled(true);
  const auto make = [](const char* name) -> SceneObject& {
    SceneObject& object = *SceneObject::make(name);
    object.setLayer(eCullLayerDefine::eCL_SceneModel);
    object.transform().setPosition({500, 0, 500});
    return object;
  };
  const Transform& board = make("board").add<BillBoardBehaviour>().transform();
  auto& chain = make("chain").add<ChainBehaviour>();
  chain.srcPos = {500, 0, 500}, chain.destPos = {500, 3, 500};
  const auto grass = [&] {
    return findActive("GrassModels")->getInChildren<MeshRenderer>(true)->sharedMaterial()->getVector("_Posit");
  };
  start();
  reach(0.1f);
  // Made only while the story runs, so it has to find the camera that is in use now and not the
  // one it would have had at the beginning.
  const Transform& pillar = make("pillar").add<PlatCamera>().transform();
  run(3);
  for (const bool story : {true, false}) {
    if (!story) cuts.Stop(true), main.transform().setPosition({500, 0, 520}), main.transform().setEuler({0, 180, 0});
    run(3);
    // The direction from the object at (500, 0, 500) back to the eye: the story's stands at x =
    // 490, which gives (-1, 0, 0), and the main camera later at z = 520, which gives (0, 0, 1).
    const Vec3 back = story ? Vec3(-1, 0, 0) : Vec3(0, 0, 1);
    EXPECT_AT(board.forward(), back);
    EXPECT_AT(pillar.forward(), back);
    EXPECT_NEAR(glm::dot(chain.transform().up(), back), 0, 0.01f);
    EXPECT_EQ(Vec2(grass()), story ? Vec2(490, 500) : Vec2(0, 0)) << "round the story's eye, else round the focus";
  }
}

TEST_F(Cuts, WaysAreLinesAndCurvesWithRests) {
  write("a", R"("seconds": 7, "camera": {"turns": [{"along": "ground"}], "way": [
    {"at": [0, 0, 0], "rests": [[0.5, 0.5], [1.25, 0.25]]},
    {"time": 2, "at": [10, 0, 0], "curve": [[10, 8, 8]]},
    {"time": 3, "at": [20, 0, 0], "curve": [[20, 0, 8], [28, 0, 8]]},
    {"time": 4, "at": [28, 0, 0], "then": "hold"},
    {"time": 5, "at": [30, 0, 0], "then": "jump"},
    {"time": 6, "at": [40, 0, 0]}]})");
  start();
  // The rests take 0.75 of the first two seconds, which leaves 1.25 for 10 units, so 8 a second.
  // At 0.25 it is at 2. At 0.75 it rests at 4, having moved for half a second, and at 1.4 at 6. At
  // 1.75 it has moved for one second and is at 8.
  const std::pair<float, Vec3> way[] = {{0.25f, {2, 0, 0}}, {0.75f, {4, 0, 0}},    {1.4f, {6, 0, 0}},
                                        {1.75f, {8, 0, 0}}, {2.5f, {12.5f, 4, 4}}, {3.5f, {24, 0, 6}},
                                        {4.5f, {28, 0, 0}}, {5.5f, {40, 0, 0}},    {6.5f, {40, 0, 0}}};
  // One point in "curve" gives a quadratic curve, two a cubic one. Halfway the first has x = 10/4
  // + 10/2 + 20/4 = 12.5 and y = 8/2 = 4, the second z = 3/8 * 8 + 3/8 * 8 = 6. "hold" stays at
  // its own place until the next key, "jump" is at the next key's place at once.
  for (const auto& [time, place] : way) {
    reach(time);
    EXPECT_AT(camera().position(), place) << " at " << time;
    EXPECT_AT(camera().forward(), 1, 0, 0) << " at " << time;
  }
}

struct BallGame {
  const int32_t before = std::exchange(GlobalConfig::s_GameType, GlobalConfig::s_GamePelqPelq);
  ~BallGame() { GlobalConfig::s_GameType = before; }
};
// The order of the bases matters: the kind of game is set before the world is built and set back
// only after it is gone.
class FlatCuts : BallGame, public CutWorld {};

// In this game a figure is never turned in space; its node always faces along z and only the
// rotation of its motion changes. That must hold from the first frame in which it has a node.
TEST_F(FlatCuts, FiguresTurnInThePlane) {
  write("a", R"("seconds": 3, "roles": [
    {"name": "looker", "display": 7, "way": [{"at": [0, 3, 0]}],
     "turns": [{"angles": [0, 40, 0]}, {"time": 1, "look": "walker"}]},
    {"name": "walker", "display": 7, "way": [{"at": [0, 0, 0]}, {"time": 1, "at": [-4, 0, 0]}],
     "turns": [{"along": "ground"}]}])");
  start();
  while (cuts.CurrentTime() < 0.5f) {
    run(1);
    for (const DisplayObjectVx* one : figures())  // from their first picture on
      if (one->node()) EXPECT_AT(one->node()->transform().forward(), 0, 0, 1);
  }
  // Angles count from upwards towards negative x, so walking to the left is 90, kept after he has
  // stopped. At 1.5 the walker is 4 to the left of the looker and 3 below, which makes 180 -
  // atan(4/3) = 126.87. Before its key at 1 the looker keeps his 40.
  for (const auto& [time, walks, looks] : {std::tuple(0.7f, 90.f, 40.f), {1.5f, 90.f, 126.87f}}) {
    reach(time);
    ASSERT_EQ(figures().size(), 2u);
    EXPECT_NEAR(figures()[0]->motion().GetRotation(), walks, 0.1f);
    EXPECT_NEAR(figures()[1]->motion().GetRotation(), looks, 0.1f);
    for (const DisplayObjectVx* one : figures()) EXPECT_AT(one->node()->transform().forward(), 0, 0, 1);
  }
}

TEST_F(Cuts, TheCameraGoesIntoAFlightAndOutOfItWhereverTheCutIsPlayed) {
  // The second flight has no place of its own.
  const auto change = [](CutSceneData& data) {
    const auto* first = data.Items()[0]->First<CutSceneCamAnimClipKey>(eCamClip);
    const_cast<CutSceneCamAnimClipKey*>(NextOf(*first))->mbUseCtrlData = false;
  };
  write("a", R"("seconds": 6, "camera": {
    "way": [{"at": [0, 0, 0]}, {"time": 3, "at": [8, 4, 0]}], "turns": [{"along": "way"}],
    "flights": [{"poses": [{"time": 1, "at": [4, 0, 0], "look": [4, 0, 9]}, {"time": 2, "at": [8, 0, 0], "look": [8, 0, 9]}]},
                {"poses": [{"time": 4, "at": [8, 8, 0], "look": [8, 8, 9]}, {"time": 5, "at": [9, 8, 0], "look": [9, 8, 9]}]}]})",
        change);
  const auto where = context("a");
  *where = {.mbUseCtrlData = true, .mCutScenePivot = {2, 0, 0}, .mOffset = {100, 0, 0}, .mYRotAngle = 90};
  cuts.ActiveCutScenes("a", where);
  const auto isAt = [&](float time, float x, float y) {
    reach(time);
    // The story's place (x, y, 0) is taken from the pivot at x = 2 and turned by 90 degrees, which
    // brings x - 2 to 2 - x along z. Then the offset of 100 is added: x = 4 and y = 0 become (100,
    // 0, -2).
    EXPECT_LT(glm::distance(camera().position(), Vec3(100, y, 2 - x)), 0.15f) << time;
  };
  // The way doesn't lead to its next key but to where the flight begins: halfway from 0 to 4 is 2.
  // After the flight it goes from there, (8, 0), to the key at (8, 4), so y is 2 at 2.5, and then
  // up to the second flight at y = 8, so 6 at 3.5.
  isAt(0.5f, 2, 0);
  EXPECT_AT(camera().forward(), 0, 0, -1);
  isAt(1.5f, 6, 0);
  EXPECT_AT(camera().forward(), 1, 0, 0);
  cuts.Pause();
  run(30);
  isAt(1.5f, 6, 0);
  cuts.Resume();
  isAt(2.5f, 8, 2);
  isAt(3.5f, 8, 6);
  isAt(4.5f, 8.5f, 8);
  isAt(5.5f, 9, 8);
  // When the story is over the camera must not hang on anything that a flight has moved it with.
  EXPECT_EQ(camera().parent(), nullptr);
  EXPECT_EQ(int(errors.size()), errorsWith("template of the UI root"));  // this game has none
}

TEST_F(Cuts, NoKeyMovesTheCameraDuringAFlight) {
  write("a", R"("seconds": 2, "camera": {
    "way": [{"at": [0, 9, 0]}], "turns": [{"angles": [0, 90, 0]}, {"time": 0.5, "angles": [0, 180, 0]}],
    "flights": [{"poses": [{"time": 0, "at": [4, 0, 0], "look": [4, 0, 9]}, {"time": 1, "at": [8, 0, 0], "look": [8, 0, 9]}]}]})");
  start();
  reach(0.5f);
  // The key at 0.5 turns the camera by 180 degrees, but it falls into the flight and has no effect
  // yet. The flight goes on looking along z.
  for (int frame = 0; frame < 3; ++frame, run()) EXPECT_AT(camera().forward(), 0, 0, 1);
  EXPECT_NEAR(camera().position().x, 6.3f, 0.3f);
  // Once the flight is over the keys apply again, with the turn that came due during it: the
  // camera looks back along z.
  reach(1.1f);
  EXPECT_AT(camera().position(), 0, 9, 0);
  EXPECT_AT(camera().forward(), 0, 0, -1);
}

TEST_F(Cuts, ALookAtARoleLastsUntilTheFlightAndBeginsInItsOwnTime) {
  // With the display -1 the role has no figure, only a place at x = 9 that the camera can look at.
  write("a", R"("seconds": 2, "roles": [{"name": "one", "display": -1, "way": [{"at": [9, 0, 0]}]}], "camera": {
    "way": [{"at": [0, 0, 0]}], "turns": [{"look": "one"}, {"time": 1.5, "look": "one"}],
    "flights": [{"poses": [{"time": 0.5, "at": [0, 0, 0], "look": [0, 0, -9]}, {"time": 1, "at": [0, 0, 0], "look": [0, 0, -9]}]}]})");
  start();
  reach(0.3f);
  EXPECT_AT(camera().forward(), 1, 0, 0);
  // The first look is ended by the flight and doesn't come back after it. The camera keeps the
  // flight's last direction until the second look begins at 1.5.
  reach(1.3f);
  EXPECT_AT(camera().forward(), 0, 0, -1);
  reach(1.6f);
  EXPECT_AT(camera().forward(), 1, 0, 0);
}

TEST_F(Cuts, DamagedKeysHarmNothing) {
  write("a", R"("seconds": 1, "camera": {"way": [{"at": [1, 1, 1]}, {"time": 0.5, "at": [2, 2, 2]}]})",
        [](CutSceneData& data) {
          CutSceneItemBaseData& item = *data.Items()[0];
          // Four points fit no form of way, so the camera stays at the first key's place instead
          // of moving towards the second. The key at 0.7 has no point at all, and the place before
          // it stays.
          const_cast<CutScenePositionKey*>(item.First<CutScenePositionKey>(ePosition))->mData.resize(4);
          item.AddKey(ePosition).mKeyTime = 0.7f;
          item.AddKey(eColor);
          static_cast<CutSceneRotateKey&>(item.AddKey(eRotation)).mDirType = eCutSceneDirectionType::eTargetObject;
        });
  start();
  reach(0.3f);
  EXPECT_AT(camera().position(), 1, 1, 1);
  reach(0.9f);
  EXPECT_AT(camera().position(), 2, 2, 2);
  // The turn looks at a role that isn't there. It is told once, not in each frame in which the key
  // is current.
  EXPECT_EQ(errorsWith("GerRoleInfo"), 1);
}

TEST_F(Cuts, ARoleRidesAndCarriesAndLeavesNothingBehind) {
  const auto other = std::make_shared<DISPLAYCONFIG>();
  other->_uID = 8, other->_uResID = kModel;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(other);
  write(
      "a",
      R"("seconds": 3, "roles": [{"name": "rider", "display": 7, "way": [{"at": [0, 0, 0]}, {"time": 3, "at": [3, 0, 0]}],
    "plays": [{"animation": "run"}, {"time": 0.5, "animation": "run", "mount": 7, "mountAnimation": "attack"},
              {"time": 1, "animation": "stand", "mount": 8, "rides": 0.5}, {"time": 2.5, "animation": "run", "mount": 8}],
    "equipment": [{}, {"time": 2, "on": [{"bone": "v_head", "display": 7}]}]}])");
  start();
  reach(0.9f);
  // The rider and his mount, each with an animation of its own; the mount is carried along the
  // rider's way, one unit a second.
  ASSERT_EQ(figures().size(), 2u);
  EXPECT_EQ(figures()[0]->animation().GetCurAnim(), kRun);
  EXPECT_EQ(figures()[1]->animation().GetCurAnim(), kAttack);
  EXPECT_AT(figures()[1]->motion().GetPos(), 0.9f, 0, 0);
  reach(1.4f);
  ASSERT_EQ(figures().size(), 2u);
  EXPECT_EQ(figures()[1]->GetDisplayID(), 8);
  reach(1.9f);
  EXPECT_EQ(figures().size(), 1u);
  // The rider, the head that he has carried since 2 and the mount asked for at 2.5, which is still
  // loading. Stopping now must also take away the one that hasn't come yet.
  reach(2.52f);
  EXPECT_EQ(figures().size(), 3u) << "with the mount that is on its way";
  cuts.Stop(true);
  run(10);
  EXPECT_TRUE(figures().empty());
}

// One of the two is held in place by a key, the other has none and stands where the game has put
// him. The blow comes from x = 9, so both are pushed towards negative x. Fifty frames are more
// than the half second of the shake, after which both the node and the motion must have the old
// place.
TEST_F(Cuts, WhoIsStruckShakesAndKeepsHisPlace) {
  const int32_t blow = define(R"({"_eType": "eAttackedShake", "_fEndTime": 1, "_fShakeTime": 0.5})");
  write("a", R"("seconds": 60, "roles": [{"name": "still", "display": 7, "way": [{"at": [2, 0, 0]}]},
                                         {"name": "free", "display": 7}])");
  start();
  reach(0.1f);
  DisplayObjectVx &still = *figures().at(0), &free = *figures().at(1);
  free.motion().SetPosXYZ(5, 0, 0);
  const uint32_t striker = addDisplay({9, 0});
  runUntilDisplaysAreThere();
  for (DisplayObjectVx* one : {&still, &free}) {
    const Vec3 place = one->node()->transform().position();
    ElementCombineLocation& wish = request(blow);
    // The source of the request is the one who is struck and shakes, the destination the striker.
    wish._uHandleSrc = one->GetDisplayHandle();
    wish._uHandleDest = striker;
    play(wish);
    run(10);
    EXPECT_LT(one->node()->transform().position().x, place.x - 0.3f);
    run(40);
    EXPECT_AT(one->node()->transform().position(), place);
    EXPECT_AT(one->motion().GetPos(), place);
  }
}

TEST_F(Cuts, WhoHasGotOffHisMountRunsOn) {
  write("a", R"("seconds": 9, "roles": [{"name": "rider", "display": 7, "way": [{"at": [0, 0, 0]}], "plays": [
    {"animation": "stand"}, {"time": 0.5, "animation": "run", "mount": 7, "rides": 0.5}, {"time": 1.5, "animation": "run"}]}])");
  start();
  reach(1.4f);
  ASSERT_EQ(figures().size(), 1u);
  const Transform& bone = *figures()[0]->node()->transform().find("bip001/bone1");
  const auto moves = [&] {
    const Vec3 before = bone.localPosition();
    run(3);
    return bone.localPosition() != before;
  };
  EXPECT_FALSE(moves());
  reach(1.6f);
  EXPECT_TRUE(moves());
}

// Two keys pass while his model is held back: the one at 0.2 brings the mount, the one at 0.4 only
// gives that mount another animation. When he is there at last he needs both together, not just
// the last key.
TEST_F(Cuts, WhoComesLateHasTheMountThatHeHasMissed) {
  write("a", R"("seconds": 9, "roles": [{"name": "rider", "display": 7, "plays": [{"animation": "stand"},
    {"time": 0.2, "animation": "run", "mount": 7}, {"time": 0.4, "animation": "run", "mountAnimation": "attack"}]}])");
  Installation& installation = Installation::Use();
  installation.heldBack = kModel;
  const auto how = context("a");
  how->mResWaitTime = 0;
  cuts.ActiveCutScenes("a", how);
  reach(0.5f);
  ASSERT_FALSE(figures().at(0)->IsInited());
  installation.heldBack = 0;
  EXPECT_TRUE(runUntil([&] { return figures().size() == 2 && figures()[1]->animation().GetCurAnim() == kAttack; }));
}

// The step from 0.9 to 1.4 passes the keys at 1 and at 1.2 at once. The later ones name neither
// the mount nor the head, so both come only if the passed keys are applied too, which makes three
// figures.
TEST_F(Cuts, ALongFrameLosesNothingThatARoleGets) {
  write("a", R"("seconds": 9, "roles": [{"name": "one", "display": 7, "way": [{"at": [0, 0, 0]}],
    "plays": [{"animation": "stand"}, {"time": 1, "animation": "run", "mount": 7, "mountAnimation": "run"},
              {"time": 1.2, "animation": "run", "mountAnimation": "stand"}],
    "equipment": [{}, {"time": 1, "on": [{"bone": "v_head", "display": 7}]}, {"time": 1.2}]}])");
  cuts.mEditorPlaying = true;
  start();
  runUntil([&] { return !told.empty(); });
  for (const float time : {0.f, 0.1f, 0.9f, 1.4f}) {
    cuts.UpdateTime(time);
    run(2);
    runUntilDisplaysAreThere();
  }
  EXPECT_TRUE(runUntil([&] { return figures().size() == 3; }));
}

// The brief effect is over by itself after 0.1, so only the lasting one counts at 0.6. The game
// then plays the same effect for itself. The story has to end the very one it began and not all
// with that id, else the foreign one would go too.
TEST_F(Cuts, AnEffectEndsWithItsItemButNoOtherOne) {
  const int32_t brief = define(R"({"_eType": "eAttachPos", "_sResName": "sparks", "_fEndTime": 0.1})");
  const int32_t lasting = define(R"({"_eType": "eAttachPos", "_sResName": "sparks", "_fEndTime": 60})");
  write("a", R"("seconds": 1, "effects": [{"effect": )" + toText(brief) + R"(}, {"effect": )" + toText(lasting) + "}]");
  start();
  reach(0.6f);
  EXPECT_EQ(effects.ElCombineNums(), 1);
  const uint32_t foreign = play(lasting);
  finish();
  EXPECT_EQ(effects.ElCombineNums(), 1);
  EXPECT_TRUE(effects.Share(foreign));
}

// Players and scripts

struct Game : Scripts {
  // The only player is the display with the handle 1, so a test must add its hero before any
  // other. The function play saves the scripts from naming the arguments that stay the same.
  Game() {
    start();
    run("C = luaBridge.manager.CutSceneBridgeManager  CharacterMgr.GetMultiPlayerHandles = function() return {1} end"
        "\nfunction play(...) C.ActiveCutScenes({...}, 1, 2, 3, false, 0, 0, 0, 0, 0, 0, 0) end");
  }
  void TestBody() override {}
  void start() {
    add("Core/Main/LuaPreloadEnd", "CharacterMgr = {}");
    Scripts::start();
  }
  using Scripts::run;
  std::string told() {
    // What scripts are told waits in a queue, so it is carried out before the notes are read.
    CallBackManager::Inst()->ExecuteAction();
    return notes();
  }
};

// In "a" the player himself goes into the story, in "b" a copy, so there are two figures. Both
// times he must afterwards have his old place, size, layer and animation. The story's size of 2
// and its turn of 90 degrees may leave nothing behind.
TEST_F(Cuts, APlayerIsBorrowedOrCopiedAndIsAsBefore) {
  Game game;
  const std::string role = R"("seconds": 1, "roles": [{"name": "hero", "display": 7, "way": [{"at": [5, 0, 5]}],
    "turns": [{"angles": [0, 90, 0]}], "sizes": [{"size": [2, 2, 2]}], )";
  write("a", role + R"("player": 1, "plays": [{"animation": "attack"}]}])");
  write("b", role + R"("player": 1, "copy": true}])");
  write("c", role + R"("player": 2}])");
  DisplayObjectVx& hero = display(addDisplay({1, 2}));
  runUntilDisplaysAreThere();
  hero.PlayAnim(kRun, 0, true, 0);
  for (const auto& [name, count] : {std::pair("a", 1u), {"b", 2u}}) {
    // The size of 1.5 is there when the story begins and ends while it runs. Giving back the noted
    // size would leave him too large, so the size that the game has now must count.
    hero._GetInnerObject()->SetScale(Vec3(1.5f));  // by an effect, which ends meanwhile
    start(name);
    reach(0.5f);
    hero._GetInnerObject()->SetScale(Vec3(1));
    ASSERT_EQ(figures().size(), count);
    EXPECT_AT(figures().back()->node()->transform().position(), 5, 0, 5);
    EXPECT_EQ(figures().back()->node()->layer(), eCullLayerDefine::eCL_CutSceneWorld);
    cuts.Stop(true);
    run(2);
    const Transform& node = hero.node()->transform();
    EXPECT_AT(node.position(), 1, 0, 2);
    EXPECT_AT(node.forward(), 0, 0, 1);
    EXPECT_AT(node.localScale(), 1, 1, 1);
    EXPECT_TRUE(hero.node()->layer() == 0 && hero.visibility().IsShowing() &&
                hero.GetFeature(eFeatureType::eFT_Physics));
    EXPECT_EQ(std::pair(figures().size(), hero.animation().GetCurAnim()), std::pair(size_t(1), kRun));
  }
  start("c");  // there is no second player
  finish();
  // The player is deleted while the story has him, and the story must come to its end without him.
  start("a");
  reach(0.3f);
  objects.DeleteDisplayObject(1);
  finish();
  EXPECT_EQ(int(errors.size()), errorsWith("template of the UI root"));  // this game has none
}

TEST_F(Cuts, ThePlayerAndTheCameraGoOnInTheNextScene) {
  Game game;
  DisplayObjectVx& hero = display(addDisplay({1, 2}));
  runUntilDisplaysAreThere();
  for (const auto& [name, begin] : {std::pair("a", 0.5f), {"b", 0.4f}}) {
    write(name, R"("seconds": 1, "camera": {"until": 0.5, "way": [{"at": [1, 0, 0]}]},
      "roles": [{"name": "hero", "display": 7, "player": 1, "until": 0.5, "way": [{"at": [5, 0, 5]}]}])",
          [from = begin](CutSceneData& data) {
            // By index, since the list grows while the first two items are copied. Each copy is
            // moved by 10 along x, so the camera is at 11 and the hero at 15.
            for (const size_t first : {0, 1}) {
              auto next = data.Items()[first]->Clone();
              next->Modify({.mOffset = {10, 0, 0}});
              next->m_fBegin = from, next->m_fEnd = 1;
              data.AddItem(std::move(next));
            }
          });
    start(name);
    reach(0.8f);
    if (begin == 0.5f) {
      EXPECT_AT(camera().position(), 11, 0, 0);
      EXPECT_AT(hero.node()->transform().position(), 15, 0, 5);
      EXPECT_EQ(hero.node()->layer(), eCullLayerDefine::eCL_CutSceneWorld);
    }
    finish();
    EXPECT_AT(hero.node()->transform().position(), 1, 0, 2);
    // With a beginning at 0.4 the second item takes the hero while the first still has him. He
    // must be given back only once, to the place and layer from before both and not to those that
    // the first item gave him.
    EXPECT_EQ(hero.node()->layer(), 0) << "also when they overlap";
  }
}

TEST_F(Cuts, ABorrowedRiderIsInTheStoryWithoutHisMount) {
  Game game;
  write("a", R"("seconds": 60, "roles": [{"name": "hero", "display": 7, "player": 1, "way": [{"at": [5, 0, 5]}]}])");
  DisplayObjectVx &hero = display(addDisplay({1, 2})), &horse = display(addDisplay({3, 4}));
  DisplayObjectVx& sword = display(addDisplay({}));
  runUntilDisplaysAreThere();
  horse.attachments().AddRefObject(&hero, eBoneName::eRide_link, false);
  hero.attachments().AddRefObject(&sword, eBoneName::eWeapon_r, false);
  run(3);
  const auto layers = [&] { return std::tuple(hero.node()->layer(), sword.node()->layer(), horse.node()->layer()); };
  start();
  reach(0.5f);
  constexpr int32_t kStory = eCullLayerDefine::eCL_CutSceneWorld;
  // What he holds comes along into the story's layer, but the horse that carries him stays in the
  // game's. Once it is over he is on the horse again, so he has its place, (3, 0, 4).
  EXPECT_EQ(layers(), std::tuple(kStory, kStory, 0));
  EXPECT_AT(hero.node()->transform().position(), 5, 0, 5);
  cuts.Stop(true);
  run(2);
  EXPECT_EQ(layers(), std::tuple(0, 0, 0));
  EXPECT_AT(hero.node()->transform().position(), 3, 0, 4);
}

TEST_F(Cuts, WhoIsBorrowedStaysWhereTheGameHasHimAndGoesOnHisWay) {
  Game game;
  write("a", R"("seconds": 60, "roles": [{"name": "hero", "display": 7, "player": 1, "way": [{"at": [5, 0, 5]}]}])");
  const auto other = std::make_shared<DISPLAYCONFIG>();
  other->_uID = 8, other->_uResID = kModel;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(other);
  int arrivals = 0;
  DisplayObjectInfo* request = DisplayObjectInfo::Take();
  request->_displayID = kHero;
  DisplayObjectVx& hero =
      display(objects.CreateDisplayObject(request, 0, {}, {}, {}, [&](Vec3, int32_t, const Value&) { ++arrivals; }));
  runUntilDisplaysAreThere();
  const auto place = [&] { return hero.node()->transform().position(); };

  start();
  reach(0.2f);
  hero.motion().SetPosXYZ(9, 0, 8);
  hero.motion().SetDirection(90);
  objects.DisplayObjectPosDirty();  // on a new map
  run(3);
  // While he is borrowed there are two places: the node and GetMapPos have the story's, GetPos the
  // one that the game has given him meanwhile. Stopping shows the second at once, without a frame
  // between.
  EXPECT_AT(place(), 5, 0, 5);
  EXPECT_AT(hero.motion().GetMapPos(), 5, 0, 5);
  EXPECT_AT(hero.motion().GetPos(), 9, 0, 8);
  cuts.Stop(true);
  EXPECT_AT(place(), 9, 0, 8);
  EXPECT_AT(hero.node()->transform().forward(), 1, 0, 0);

  hero._GetInnerObject()->Go(std::vector<Vec3>{{9, 0, 11}}, 6, 0.1f);
  start();
  reach(0.1f);
  hero.ChangeDisplayID(8);
  reach(0.9f);
  EXPECT_AT(place(), 5, 0, 5);
  // He has gone the three units to his aim although the story showed him elsewhere and his display
  // was changed on the way, and the arrival is told exactly once.
  EXPECT_EQ(arrivals, 1);
  hero._GetInnerObject()->Go(std::vector<Vec3>{{9, 0, 31}}, 6, 0.1f);
  run(60);
  cuts.Stop(true);
  const float shown = place().z;
  // He started at z = 11, so he has walked on unseen during the story. Afterwards he doesn't stand
  // still but goes on from there.
  EXPECT_GT(shown, 13);
  run(60);
  EXPECT_GT(place().z, shown + 2);

  start();
  reach(0.1f);
  hero.m_dirty = true;  // his new model must load
  hero.ChangeDisplayID(kHero);
  cuts.Stop(true);
  // The story is stopped while his model loads, so showing him at once would show him unfinished.
  // He stays unseen until it is there.
  EXPECT_FALSE(hero._GetInnerObject()->IsVisible()) << "he appears with all that he wears";
  runUntilDisplaysAreThere();
}

TEST_F(Cuts, NoCrowdTakesAPlayersPlaceInHisStory) {
  Game game;
  game.run("CharacterMgr.GetMultiPlayerHandles = function() return {2} end");
  // Only one figure may be shown in full, and the first display has that place, so the second, who
  // is the player here, isn't shown. The story must show him nevertheless, and afterwards the
  // limit applies to him again.
  const int32_t limit = std::exchange(EngineQualitySet::s_MaxShowComplexObjectNums, 1);
  addDisplay();
  const DisplayVisibility& friendly = display(addDisplay()).visibility();
  runUntilDisplaysAreThere();
  EXPECT_FALSE(friendly.IsShowing());
  write("a", R"("seconds": 1, "shows": "all", "roles": [{"name": "friend", "display": 7, "player": 1}])");
  start();
  reach(0.5f);
  EXPECT_TRUE(friendly.IsShowing());
  finish();
  run(2);
  EXPECT_FALSE(friendly.IsShowing());
  EngineQualitySet::s_MaxShowComplexObjectNums = limit;
}

TEST_F(Cuts, ABorrowedPlayerHasHisOwnThingsBack) {
  using enum eBoneName;
  using enum eCutSceneEquipType;
  constexpr int32_t kSuit = 3200;
  copyModel(kSuit);
  Game game;
  write("a", R"("seconds": 60, "roles": [{"name": "hero", "display": 7, "player": 1, "way": [{"at": [0, 0, 0]}]}])",
        [](CutSceneData& data) {
          static_cast<CutSceneEquipKey&>(data.Items()[0]->AddKey(eEquip)).mEquipKeyDatas = {
              {eDetachRes, eWeapon_l, kEffect, "sparks"}, {eAttachRes, eWeapon_r, kEffect},
              {eDetachDisplay, eWeapon_l, kHero},         {eDetachDisplay, eRide_link, kHero},
              {eAttachDisplay, eRide_link, kHero},        {eChangePart, ePart_body, kSuit, "suit"}};
        });
  DisplayObjectVx &hero = display(addDisplay()), &pet = display(addDisplay());
  for (const auto& [id, isDisplay] : {std::pair(kEffect, false), {kHero, true}})
    hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eWeapon_l, id, isDisplay, 0));
  pet.attachments().AttachTo(hero, eRide_link, false);
  ASSERT_TRUE(runUntil([&] { return figures().size() == 3; }));
  runUntilDisplaysAreThere();
  const AttachFeature& bones = hero.feature<AttachFeature>();
  // Held so that the end can be compared with this very part: it is hidden for the story and shown
  // again, not thrown away and made anew.
  const AttachFeature::Part own = bones.GetBoneAttachInfo(eWeapon_l).at(0);
  const auto wears = [&](int32_t suit) {
    return runUntil([&] { return hero.equipment().wornSuits() == std::vector{suit}; });
  };

  start();
  EXPECT_TRUE(wears(kSuit));
  // Counted from the present time, because waiting for the suit has taken an unknown number of
  // frames.
  reach(cuts.CurrentTime() + 0.5f);
  EXPECT_TRUE(!own->GetVisiable() && bones.GetBoneAttachInfo(eWeapon_r).size() == 1);
  // The story has put a display of its own on the bone where the pet was. The pet is still in the
  // game but hidden, and must have its bone back in the end.
  EXPECT_TRUE(!bones.GetBoneDisplay(eWeapon_l) && bones.GetBoneDisplay(eRide_link) != &pet);
  EXPECT_FALSE(pet.visibility().IsVisibleAndShow());
  cuts.Stop(true);
  EXPECT_TRUE(wears(kModel));
  run(30);
  EXPECT_TRUE(own->GetVisiable() && own->IsAttached() && bones.GetBoneAttachInfo(eWeapon_r).empty());
  EXPECT_TRUE(bones.GetBoneDisplay(eWeapon_l) && bones.GetBoneDisplay(eRide_link) == &pet);
  EXPECT_TRUE(pet.visibility().IsVisibleAndShow());
  EXPECT_EQ(figures().size(), 3u);
  for (const DisplayObjectVx* one : figures()) EXPECT_EQ(one->node()->layer(), 0);
}

// In "a" the copy must wear the uniform and carry nothing, although the hero from whom it is made
// wears the reward and carries an effect. In "b" he is borrowed himself, and the reward comes
// while the story dresses him. He must wear it afterwards, not what he had on when the story
// began.
TEST_F(Cuts, APlayersCopyWearsWhatItsFirstKeySaysAndHeKeepsWhatTheGameGivesHim) {
  using enum eBoneName;
  using enum eCutSceneEquipType;
  constexpr int32_t kUniform = 3200, kReward = 3201;
  copyModel(kUniform), copyModel(kReward);
  Game game;
  for (const char* name : {"a", "b"})
    write(
        name,
        R"("seconds": 60, "roles": [{"name": "hero", "display": 7, "player": 1, "way": [{"at": [0, 0, 0]}], "copy": )" +
            std::string(*name == 'a' ? "true}]" : "false}]"),
        [](CutSceneData& data) {
          static_cast<CutSceneEquipKey&>(data.Items()[0]->AddKey(eEquip)).mEquipKeyDatas = {
              {eDetachRes, eWeapon_l, kEffect, "sparks"}, {eChangePart, ePart_body, kUniform, "uniform"}};
        });
  DisplayObjectVx& hero = display(addDisplay());
  hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eWeapon_l, kEffect, false, 0));
  hero.equipment().ChangeEquipment_Engine(kReward, ePart_body, false);
  runUntilDisplaysAreThere();
  const auto wears = [&](DisplayObjectVx& who, int32_t suit) {
    return runUntil([&] { return who.equipment().wornSuits() == std::vector{suit}; });
  };
  ASSERT_TRUE(wears(hero, kReward));
  start("a");
  reach(0.5f);
  DisplayObjectVx& copy = *figures().back();
  EXPECT_TRUE(wears(copy, kUniform));
  EXPECT_TRUE(copy.feature<AttachFeature>().GetBoneAttachInfo(eWeapon_l).empty());
  cuts.Stop(true);

  hero.equipment().RemoveEquipment(ePart_body);
  start("b");
  EXPECT_TRUE(wears(hero, kUniform));
  hero.equipment().ChangeEquipment_Engine(kReward, ePart_body, false);
  cuts.Stop(true);
  run(30);
  EXPECT_TRUE(wears(hero, kReward));
}

TEST_F(Cuts, GiantsAreAsLargeInStoriesAsInTheGame) {
  const auto giant = std::make_shared<DISPLAYCONFIG>();
  giant->_uID = 8, giant->_uResID = kModel, giant->_fSize = 2;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(giant);
  Game game;
  const std::string roles = R"("seconds": 60, "roles": [
    {"name": "giant", "display": 8, "way": [{"at": [0, 0, 0]}], "plays": [{"animation": "stand"},
     {"time": 0.2, "animation": "stand", "mount": 7}]},
    {"name": "hero", "display": 7, "player": 1, "way": [{"at": [0, 0, 0]}], "copy": )";
  write("a", roles + "false}]"), write("b", roles + "true}]");
  display(addDisplay()).motion().SetSize(3);
  runUntilDisplaysAreThere();
  // The giant has 2, his mount 1, since it doesn't grow with its rider, and the hero 3. With a
  // copy there is one more figure of 3. They are sorted because the order of the figures doesn't
  // matter here.
  for (const auto& [name, expected] : {std::pair("a", std::vector<float>{1, 2, 3}), {"b", {1, 2, 3, 3}}}) {
    start(name);
    reach(0.5f);
    std::vector<float> sizes;
    for (const DisplayObjectVx* one : figures()) sizes.push_back(one->node()->transform().localScale().x);
    std::ranges::sort(sizes);
    EXPECT_EQ(sizes, expected) << "with the giant's mount";
    cuts.Stop(true);
    run(5);
  }
}

TEST_F(Cuts, AScriptHearsOfEachChainsEndOnce) {
  Game game;
  write("a", kShort), write("b", kShort);
  const auto reported = [&](const std::string& script) {
    game.run(script);
    finish();
    return game.told();
  };
  // The second play comes while the first chain runs: it is refused with an error and the chain
  // goes on to its own end. A chain that is stopped, and a cut that can't be found, are each
  // reported once as well, so a script that waits never waits in vain.
  EXPECT_EQ(reported("play('a', 'b') play('b')"), "CallStringDelegateList 2; intBuffer0=1,2 stringBuffer0=res3000,b");
  EXPECT_EQ(errorsWith("正在播放剧情a中，无法播放新剧情b"), 1);
  EXPECT_EQ(reported("play('a', 'b') C.StopCutScene(true)"), "CallStringDelegateList 1; intBuffer0=2 stringBuffer0=a");
  EXPECT_EQ(reported("play('nothing')"), "CallStringDelegateList 1; intBuffer0=2 stringBuffer0=nothing");
  EXPECT_EQ(reported("play('c')"), "CallStringDelegateList 1; intBuffer0=2 stringBuffer0=c") << "it has no file";
  // Without any name there is nothing whose end could be reported, so the call itself fails.
  EXPECT_ANY_THROW(game.run("play()"));
}

}  // namespace
}  // namespace client
