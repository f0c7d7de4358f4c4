/*
 * Runs a whole EngineBridge on a temporary home folder and checks how it starts, loads, changes
 * quality and shuts down. The EngineTest fixture writes small resource files and the table that
 * lists them, builds the engine and steps it frame by frame on a manual clock. Recorder objects
 * join as managers and write the events they hear into the shared list calls, which the tests
 * compare. Many tests begin with run(), which brings the engine to its ready state and then
 * empties that list. Much of the configuration is static, so values changed by one test last until
 * something puts them back.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>
#include <set>
#include <sstream>

#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "effects/records/ElementCombineResource.h"
#include "engine/EngineBridge.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/floating/Image3DText.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/app/lifecycle.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/text/font.h"
#include "platform/io/main_queue.h"
#include "platform/object/find.h"
#include "platform/registry/factory.h"
#include "platform/registry/invoke.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/ResinfoWriter.h"
#include "resources/types/CustomFontManager.h"
#include "tests/engine/scripts.h"

using namespace client;

namespace {

// Writes down what it hears.
struct Recorder : Singleton {
  // The list is held by reference and must outlive the recorder; several recorders may write to
  // the same one. The type has to be free in the engine, because AddSingleton refuses a number
  // that is taken.
  Recorder(int32_t type, std::vector<std::string>& calls) : Singleton(true, type, type), calls(calls) {}
  void InitSingleton() override { calls.push_back("start"); }
  void UnInitSingleton() override { calls.push_back("end"); }
  // Updates are only counted. Written into calls, they would swamp the exact lists that the tests
  // compare.
  void SingletonUpdate(float, float) override { ++updates; }
  void OnEngineInitedAndProLoadResLoaded() override { calls.push_back("ready"); }
  void OnEngineQualityLevelChange(int32_t level) override { calls.push_back("quality " + std::to_string(level)); }
  void PauseSingleton(bool paused) override { calls.push_back(paused ? "pause" : "go on"); }
  void OnLowMemoryCallback() override { calls.push_back("low memory"); }
  std::vector<std::string>& calls;
  int updates = 0;
};

class EngineTest : public testing::Test {
 protected:
  EngineTest() {
    // The same folder is spelled out again in installed(); the two must agree, or the engine looks
    // where no file was written.
    setSetting("folders.assets", home.path + "/installed");
    GlobalConfig::setUseDevelop(false);
    GlobalConfig::s_bOpenFastCsvRead = true;
    GlobalConfig::s_CsvDataLoadAndInit = false;
    GlobalConfig::setTargetFPS(45);
    ResType::Init();
    table.ReCreateCSVTitle();
    // One step is 1/45 s, which matches the target of 45 frames a second set above, so the
    // simulated device is exactly fast enough. The test of slow devices raises the step to 1/20 s.
    setManualStep(1 / 45.0);
  }
  ~EngineTest() override {
    // The engine goes first, while the settings it was started with still hold. What follows puts
    // back static values that would otherwise reach the next test.
    engine.reset();
    setManualStep(0);
    setSetting("folders.assets", "");
    GlobalConfig::setUseDevelop(true);
    GlobalConfig::s_bOpenFastCsvRead = false;
    GlobalConfig::s_CsvDataLoadAndInit = true;
    EngineQualitySet::setEnableAutoQLevel(false);
  }

  // Adds the row to the table in memory and writes the file to the path which that same row
  // yields. The engine learns of the row only from the file that installTable() writes, so that
  // call has to come later. The name is "res" and the id, which lets a test search error texts for
  // it.
  void install(int32_t id, eResType type, const Bytes& file) {
    const auto row = std::make_shared<ResInfo>("res" + std::to_string(id), "data/", 1, type, 4, id);
    table.AddRes(row);
    replaceFile(installed(*row), file);
  }
  void install(int32_t id) { install(id, eResType::eCustom, UtilCompress::CompressInZlib("text")); }
  // The table's own row is built here and is not part of the table, since the engine must find
  // this file before it has any table.
  void installTable() {
    ResInfo row("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1);
    replaceFile(installed(row), WriteResinfoFile({{"resinfo", &table}}));
  }
  std::string installed(ResInfo& row) const { return home.path + "/installed/" + row.GetChangedShortPath(); }

  // Replaces an engine that is still there, as emplace destroys the old one first. The recorder
  // joins before EndAddSingleton(), so it hears the start.
  void make() {
    engine.emplace([this] { calls.push_back("engine ready"); });
    engine->AddSingleton(&recorder);
  }
  // The order matters: the clock moves first, then work posted to the main queue runs, so that the
  // managers' update in the same frame already sees its results.
  void frame() {
    beginFrameTime();
    runMainQueue();
    engine->OnFrame();
    engine->OnLateFrame();
  }
  // Steps at most 1000 frames and tells whether the condition was met. The condition is asked
  // before each frame and once more at the end, so it must stay true once it is, and it must bear
  // being called repeatedly.
  template <class F>
  bool framesUntil(F done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
      frame();
      // Simulated time jumps ahead with each frame, but background loading needs real time. The
      // first 21 frames run without a wait; after that the short sleeps keep the loop from using
      // up its 1000 frames before a worker is done.
      if (i > 20) sleepFor(0.001);  // the clock stands still for workers
    }
    return done();
  }
  bool isReady() const { return engine->GetGameState() == eGameState::eInited; }
  // To a running engine with these resources.
  void run(std::initializer_list<int32_t> ids) {
    // Files and table must be on disk before the engine starts. Rows that a test installed
    // beforehand are written along with these.
    for (const int32_t id : ids) install(id);
    installTable();
    make();
    engine->EndAddSingleton();
    // A failed ASSERT leaves only this helper, not the test that called it; the test goes on with
    // an engine that is not ready.
    ASSERT_TRUE(framesUntil([&] { return isReady(); }));
    // Drops the events of the start, so a test sees only what it causes itself.
    calls.clear();
  }

  TempHome home;
  AllResinfo_Csv table;
  // Declared before the recorder, which keeps a reference to it, and before the engine, whose
  // ready callback writes to it. Members are destroyed in reverse order, so the list outlasts
  // both.
  std::vector<std::string> calls;
  Recorder recorder{300, calls};
  std::optional<EngineBridge> engine;
};

using Calls = std::vector<std::string>;

TEST_F(EngineTest, AllManagersAreThere) {
  // Finds out whether a type is taken by trying to add a second manager of that type. A probe that
  // gets in must be removed again, because it dies at the end of the lambda while the engine would
  // still hold its address.
  const auto isTaken = [&](int32_t type) {
    Recorder other(type, calls);
    const bool added = engine->AddSingleton(&other);
    if (added) engine->RemoveSingleton(&other);
    return !added;
  };
  for (const int32_t gameType : {0, 2}) {
    GlobalConfig::s_GameType = gameType;
    make();
    // The last number, 300, is the fixture's own recorder; the others must come from the engine
    // itself.
    for (const int32_t type : {4,   10,  12,  13,  200, 201, 202, 203, 204, 205, 206, 207, 208,
                               209, 210, 211, 214, 215, 216, 217, 222, 226, 229, 231, 300})
      EXPECT_TRUE(isTaken(type)) << type;
    EXPECT_EQ(isTaken(224), gameType == 2) << "the lights of 3D games";
    engine.reset();
  }
}

// A table without its creator, or a type without its manager, is missed only when a game brings such a file.
TEST_F(EngineTest, EveryTableHasItsCreatorAndEveryResourceItsManager) {
  using enum eResType;
  // Type 0 has to come first: the table lives on between the rounds, and the environment and
  // terrain rows added for type 2 must not be there for type 0.
  for (const int32_t gameType : {0, 2}) {
    GlobalConfig::s_GameType = gameType;
    const bool hasWeather = gameType == 2;  // and terrain elements
    if (hasWeather) {
      KerrowStream environment, elements;
      environment.WriteInt(1), environment.WriteInt(0), environment.WriteInt(0);
      elements.WriteInt(2), elements.WriteString("npc"), elements.WriteInt(0);
      install(DataConfig::s_EnvID, eEnvironment, UtilCompress::CompressInZlib(environment.PopBuffer()));
      install(DataConfig::s_TerrainElementID, eTerrainElement, UtilCompress::CompressInZlib(elements.PopBuffer()));
    }
    run({});
    EXPECT_EQ(accessStatic("EnvironmentSingleton", "Inst").isNone(), !hasWeather);
    EXPECT_EQ(accessStatic("TerrainElementManagerSingleton", "Inst").isNone(), !hasWeather);
    for (int32_t id = eAllCSV::eResinfo; id <= eAllCSV::eScene2DInfo; ++id)
      EXPECT_TRUE(CsvWrapperManager::Inst()->CreateCSV(id)) << "table " << id;
    // The check below passes when exactly one of two things holds: the type has a manager, or it
    // stands in this set. Type 8 has no manager and is listed, so it passes. A type that gains a
    // manager must leave the set, or the test fails.
    std::set<int32_t> without{8, 13, 14, 16, 36};  // unused
    if (!hasWeather) without.insert({int32_t(eEnvironment), int32_t(eTerrainElement)});
    if (GlobalConfig::s_UseLuaScript) without.insert(int32_t(eCsvList));
    if (!GlobalConfig::Is2DGame()) without.insert(int32_t(eSkeletonModel2D));
    for (int32_t type = 0; type <= int32_t(eFontConfig); ++type)
      EXPECT_NE(ResourceSingleton::Inst()->GetManager(type) != nullptr, without.contains(type)) << "type " << type;
    engine.reset();
  }
}

// Stored templates name their components so; one that is renamed or not registered would be left out of them.
TEST_F(EngineTest, EveryStoredNameOfAComponentIsKnown) {
  // Each pair is a prefix and a list of names split at spaces; the first family has no prefix.
  // Names are looked up letter by letter, so a spelling such as EffectMaterilBehaviour is part of
  // the key and must stay as it is.
  const std::pair<std::string, const char*> families[] = {
      {"",
       "Component Transform Renderer Collider Collider2D BoxCollider SphereCollider PolygonCollider2D "
       "BoxCollider2D MeshRenderer SkinnedMeshRenderer MeshFilter Animation ParticleSystem AudioSource "
       "AudioListener Camera Animator SortingGroup SpriteRenderer CircleCollider2D VideoPlayer Light"},
      {"Varnel.CommonSystem.Proxy.UPhysics.", "BoxCollider2DQuick Collider2DQuick ColliderBase PolygonCollider2DQuick"},
      {"Varnel.CommonSystem.Proxy.Component.",
       "GameObjectOption GameObjectOption2D SceneCombinedObjectColorSet ChainBehaviour IgnoreRotation "
       "LinkBehaviourBase PlayerEffectControl SceneLightChecker SceneLightInfo"},
      {"Varnel.CommonSystem.Proxy.", "ChangeEffectRenderQ CustomAnimationController"},
      {"Varnel.RenderSystem.", "BillBoardBehaviour"},
      {"Varnel.RenderSystem.SpeEffect.",
       "TrailBehaviour LinkTargetBehaviour LightingBoltBehaviour SmokeTrailBehaviour EffectMaterilBehaviour"},
      {"Varnel.CommonSystem.UICommon.UI.",
       "UICamera VrnLabel VrnSprite UI2DSprite UI2DSpriteAnimation UIAnchor UIAtlas UIComplexLabel UIFont "
       "UIInput UIInputOnGUI UILabel UILocalize UIOrthoCamera UIPanel UIPhotoTexture UIRoot UISprite "
       "UISpriteAnimation UIStretch UITextList UITexture UITooltip UIViewport"},
      {"Varnel.CommonSystem.UICommon.Internal.",
       "UIDrawCall ActiveAnimation RealTime SpringPanel UIBasicSprite UIBlankWidget UIEventListener UIRect "
       "UISnapshotPoint UIWidget"},
      {"Varnel.CommonSystem.UICommon.Interaction.",
       "EnvelopContent LanguageSelection TypewriterEffect UIButton UIButtonActivate UIButtonColor UIButtonKeys "
       "UIButtonMessage UIButtonOffset UIButtonRotation UIButtonScale UICenterOnChild UICenterOnClick "
       "UIDragCamera UIDragDropContainer UIDragDropItem UIDragDropRoot UIDraggableCamera UIDragObject "
       "UIDragScrollView UIEventTrigger UIForwardEvents UIGrid UIImageButton UIKeyNavigation UIPlayAnimation "
       "UIPlaySound UIPlayTween UIPopupList UIProgressBar UISavedOption UIScrollBar UIScrollView "
       "UIShowControlScheme UISlider UISoundVolume UITable UIToggle UIToggledComponents UIToggledObjects "
       "UIWidgetContainer UIWrapContent"},
      {"Varnel.CommonSystem.UICommon.Merger.", "UIMergerDrawCall"},
      {"Varnel.CommonSystem.UICommon.", "StreamDataBehaviour"},
      {"Varnel.CommonSystem.UICommon.Tweening.",
       "AnimatedAlpha AnimatedColor AnimatedWidget SpringPosition TweenAlpha TweenColor TweenFill TweenFOV "
       "TweenHeight TweenLetters TweenOrthoSize TweenPosition TweenRotation TweenScale TweenTransform "
       "TweenVolume TweenWidth UITweener"},
      {"Varnel.ObjectSystem.SoundSystem.", "VarnelAudioSourceFMOD VarnelAudioSourceCorva"},
  };
  make();
  for (const auto& [family, names] : families) {
    std::istringstream each(names);
    for (std::string name; each >> name;) EXPECT_TRUE(findClass(family + name)) << family << name;
  }
}

TEST_F(EngineTest, ComponentsAreFoundByName) {
  make();
  const Ref<SceneObject> object = SceneObject::make("object");
  for (const char* name : {
           "Varnel.CommonSystem.Proxy.Component.GameObjectOption",
           "Varnel.CommonSystem.Proxy.Component.GameObjectOption2D",
           "Varnel.CommonSystem.Proxy.Component.ChainBehaviour",
           "Varnel.RenderSystem.BillBoardBehaviour",
           "Varnel.RenderSystem.SpeEffect.EffectMaterilBehaviour",
           "Varnel.RenderSystem.SpeEffect.LightingBoltBehaviour",
           "Varnel.RenderSystem.SpeEffect.LinkTargetBehaviour",
           "Varnel.RenderSystem.SpeEffect.SmokeTrailBehaviour",
           "Varnel.RenderSystem.SpeEffect.TrailBehaviour",
       }) {
    const Component* added = addComponent(*object, name);
    EXPECT_TRUE(added) << name;
    EXPECT_TRUE(getComponent(*object, name)) << name;
  }
  // The short name alone is not enough: without its full prefix nothing is found, and the result
  // is null.
  EXPECT_FALSE(addComponent(*object, "BillBoardBehaviour"));
  destroyNow(object);
}

TEST_F(EngineTest, CameraSettingsAreKeptAsDefaults) {
  run({});
  // The rise is kept apart from the distance. With a rise of 4 the distance set below still reads
  // 12, and it reads 12 again once the rise is gone, so the rise never leaks into the stored
  // default.
  RenderSingleton::Inst()->SetCameraRise(4);  // for a while, as over an area that opens
  EngineBridge::SetCameraLookAtDistance(12);
  EXPECT_EQ(EngineBridge::GetCameraLookAtDistance(), 12);
  RenderSingleton::Inst()->SetCameraRise(0);
  EXPECT_EQ(EngineBridge::GetCameraLookAtDistance(), 12);
  EXPECT_EQ(RenderConfig::s_fDefaultCameraDis, 12);
  EXPECT_EQ(EngineBridge::GetCameraFar(eWorldType::eUIWorld), 20) << "no such camera";
  EngineBridge::SetCameraFar(eWorldType::eTrueWorld, 300);
  EXPECT_EQ(EngineBridge::GetMainCamera()->farPlane, 300);
  // The general permission outranks the request: SetShadow(true) has no effect while shadows are
  // not allowed.
  EngineQualitySet::s_AllowShadow = false;
  EngineBridge::SetShadow(true, 0, 0);
  EXPECT_FALSE(EngineQualitySet::s_OpenRunTimerShadow);
}

TEST_F(EngineTest, BecomesReadyOnceTheFirstResourcesAreThere) {
  install(DataConfig::s_AnimEventID);
  install(DataConfig::s_FloatString);
  install(DataConfig::s_FontStart);
  installTable();
  make();
  // Before EndAddSingleton() a frame must not reach the managers, even though they are already
  // added.
  frame();
  EXPECT_EQ(recorder.updates, 0);

  // The managers start inside this call, so "start" is there before the next frame.
  engine->EndAddSingleton();
  EXPECT_EQ(calls, Calls{"start"});
  EXPECT_TRUE(GlobalConfig::s_EngineIsRuning);
  std::vector<int32_t> states;
  // The condition doubles as an observer. It is asked before each frame and notes the state
  // whenever it differs from the last one noted, so a state that came and went within one frame
  // would be missing from the list.
  ASSERT_TRUE(framesUntil([&] {
    if (states.empty() || states.back() != engine->GetGameState()) states.push_back(engine->GetGameState());
    return isReady();
  }));
  EXPECT_EQ(states, (std::vector<int32_t>{eGameState::eListenAdded, eGameState::eQuestDownLoadResinfo,
                                          eGameState::eQuestProLoadResource, eGameState::eInited}));
  EXPECT_EQ(calls, (Calls{"start", "ready", "quality 2", "engine ready"}));
  EXPECT_TRUE(GlobalConfig::s_EngineInited);
  for (const int32_t id : {DataConfig::s_AnimEventID, DataConfig::s_FloatString, DataConfig::s_FontStart})
    EXPECT_TRUE(ResourceSingleton::Inst()->GetResource(id)) << id;

  engine->EndAddSingleton();  // once is enough
  frame();
  EXPECT_EQ(calls.size(), 4u);
}

// The whole check is the assertion inside run(), which waits for the ready state with no resource
// but the table.
TEST_F(EngineTest, BecomesReadyWhenNothingIsToBeLoaded) { run({}); }

TEST_F(EngineTest, TextsOverFiguresLoadTheirFontByItsName) {
  constexpr int32_t kFont = DataConfig::s_FontStart + 2;  // not one of those of the start
  ZipWriter bundle;
  bundle.add("text.otf", readFile("demo/content/fonts/text.otf"));
  install(kFont, eResType::eFont, bundle.finish());
  install(kFont + 1, eResType::eFont, ByteView("no font").copy());
  // The names go into the rows after install() but before run(), which writes the table file; set
  // any later, they would not reach the engine.
  table.GetResInfo(kFont)->m_ExtString = "text";
  table.GetResInfo(kFont + 1)->m_ExtString = "damaged";
  run({});
  FloatStringEffectManager& floating = *FloatStringEffectManager::Inst();
  floating.CreateImage3DText()->SetText("Wolf");
  // The last name wins. The damaged and the unknown font before it must not block it, and "Text"
  // finds the font stored as "text", so case makes no difference.
  for (const char* name : {"damaged", "unknown", "Text"}) floating.SetFontName(name);
  EXPECT_FALSE(findActive("UICombineWord"));
  EXPECT_TRUE(framesUntil([] { return findActive("UICombineWord") != nullptr; }));

  destroyNow(CustomFontManager::Inst()->GetFontByFontName("text", 0));
  EXPECT_TRUE(framesUntil([] { return !findActive("UICombineWord"); })) << "no glyphs are left without their font";
}

TEST_F(EngineTest, DamagedFilesOfEffectsAndOfEventsFailAloneWithTheirNames) {
  KerrowStream effects, events;
  ElementCombineResource definitions;
  const auto combine = std::make_shared<ELEMENTCOMBINE_DATA>();
  // The assignment inside the call sets the id of the record and passes the same 1 as the key.
  definitions.AddCombine(combine->_uID = 1, combine);
  definitions.SaveToStream(effects);
  for (const int32_t number : {1, 0, 0, 0}) events.WriteInt(number);  // a version, and nothing of anything
  // Four kinds of damage: content cut short by three bytes but packed correctly, a packed file cut
  // to eight bytes, a wrong number inside, and an empty file.
  const std::function<Bytes(ByteView)> harms[] = {
      [](ByteView file) { return UtilCompress::CompressInZlib(file.first(file.size() - 3)); },
      [](ByteView file) { return ByteView(ByteView(UtilCompress::CompressInZlib(file)).first(8)).copy(); },
      [](ByteView file) {
        // Keeps the first four bytes and puts 0x7f7f7f7f after them. Read as a 32-bit number that
        // is 2139062143, far more than the few bytes behind it could satisfy.
        return UtilCompress::CompressInZlib(std::string(file.text().substr(0, 4)) + "\x7f\x7f\x7f\x7f rot");
      },
      [](ByteView) { return Bytes(); }};
  std::string faults;
  const LogEvent::Handler hear = [&](const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error) faults += text + "\n";
  };
  logged().add(hear);
  // Two files and four kinds of damage make eight rounds. In each round one file is damaged and
  // the other intact, and run() insists that the engine still becomes ready.
  for (const int32_t bad : {DataConfig::s_ElementCombineResID, DataConfig::s_AnimEventID})
    for (const auto& harm : harms) {
      faults.clear();
      for (const auto& [id, type, file] :
           {std::tuple(DataConfig::s_ElementCombineResID, eResType::eElement, effects.GetBuffer()),
            {DataConfig::s_AnimEventID, eResType::eAnimEvent, events.GetBuffer()}})
        install(id, type, id == bad ? harm(file) : UtilCompress::CompressInZlib(file));
      run({});
      SCOPED_TRACE(faults);
      EXPECT_NE(faults.find("res" + std::to_string(bad)), faults.npos);
      EXPECT_EQ(AnimationEventResouce::HasFailed(), bad == DataConfig::s_AnimEventID);

      // The handle is what a script is answered.
      ElementCombineLocation* request = ElementCombineLocation::New();
      request->_uElementCombineID = 1;
      // Effect 1 exists only if the effects file was read, so a handle of 0 must appear exactly in
      // the rounds where that file is the damaged one.
      const uint32_t handle = ElementCombineSingleton::Inst()->_CreateElementCombine(request, true);
      EXPECT_EQ(handle == 0, bad == DataConfig::s_ElementCombineResID);
      // A refused request still belongs to the caller, who returns it to the pool; an accepted one
      // must not be deleted here.
      if (handle == 0) PoolManager::Inst()->Delete(request);
      engine.reset();
    }
  // The handler refers to the local string faults and so must be gone before this test returns.
  logged().remove(hear);
  AnimationEventResouce::Clear();
}

TEST_F(EngineTest, WithoutRuntimeItIsReadyAtOnce) {
  // The false selects the mode without runtime. No table, recorder or frame is needed: the ready
  // state and the callback come within EndAddSingleton().
  engine.emplace([this] { calls.push_back("engine ready"); }, false);
  engine->EndAddSingleton();
  EXPECT_TRUE(isReady());
  EXPECT_EQ(calls, Calls{"engine ready"});
}

TEST_F(EngineTest, WithoutAResourceTableSomebodyMustTryAgain) {
  Delegate<void()> again;
  make();
  engine->m_ResinfoFailed = [&](const Delegate<void()>& tryAgain) { again = tryAgain; };
  engine->EndAddSingleton();
  ASSERT_TRUE(framesUntil([&] { return bool(again); }));
  // Moves the delegate out and leaves the variable empty, so a second request would show up in it
  // during the ten frames that follow.
  const Delegate<void()> first = std::exchange(again, {});
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_FALSE(again) << "asks once a failure";
  EXPECT_FALSE(isReady());

  // The table is still missing, so this attempt fails as well and must ask anew. Only the next
  // one, made after installTable(), can succeed.
  first();
  ASSERT_TRUE(framesUntil([&] { return bool(again); }));
  installTable();
  again();
  EXPECT_TRUE(framesUntil([&] { return isReady(); }));
}

TEST_F(EngineTest, TheResourceServersAddress) {
  struct {
    std::vector<std::string> addresses, ports;
    std::string catalog, expected;
  } cases[] = {
      {{}, {}, "", "http://10.0.0.1:80"},
      {{"cdn.example", "10.0.0.2"}, {"443", "80"}, "", "https://cdn.example:443"},
      {{"10.0.0.2"}, {"8039"}, "game", "http://10.0.0.2:8039/game"},
  };
  // Without a list the single address and port are used; otherwise the first entry of the list
  // wins. Port 443 turns the scheme into https, and a catalog is appended after a slash.
  for (const auto& one : cases) {
    GlobalConfigIP::s_IPAddress = "10.0.0.1";
    GlobalConfigIP::s_IPPort = "80";
    GlobalConfigIP::s_vIPAddress = one.addresses;
    GlobalConfigIP::s_vIPPort = one.ports;
    GlobalConfigIP::s_ResCatalog = one.catalog;
    make();
    engine->EndAddSingleton();
    EXPECT_EQ(Resource::s_FilePath, one.expected);
    // After the start the two sources agree: an empty list has received the single address, or the
    // single address has taken over the first entry.
    EXPECT_EQ(GlobalConfigIP::s_vIPAddress.front(), GlobalConfigIP::s_IPAddress);
    engine.reset();
  }
  GlobalConfigIP::s_vIPAddress.clear();
  GlobalConfigIP::s_vIPPort.clear();
  GlobalConfigIP::s_ResCatalog.clear();
}

TEST_F(EngineTest, ASlowDeviceGetsALowerQuality) {
  run({});
  setManualStep(1 / 20.0);
  // That is 500 frames of 1/20 s, or 25 s at 20 frames a second instead of 45. Nothing may happen
  // while the automatic choice is off.
  for (int i = 0; i < 25 * 20; ++i) frame();
  EXPECT_EQ(calls, Calls{}) << "not while a map loads";
  EngineQualitySet::setEnableAutoQLevel(true);
  // After 19 s the level still stands and after 21 s it has dropped, so the slow stretch has to
  // last about 20 s. The 25 s before it was switched on do not count.
  for (int i = 0; i < 19 * 20; ++i) frame();
  EXPECT_EQ(calls, Calls{});
  for (int i = 0; i < 2 * 20; ++i) frame();
  EXPECT_EQ(calls, Calls{"quality 1"});
  EXPECT_EQ(EngineQualitySet::QLevel(), 1);
  // Another 70 s would leave time for several steps, but only one follows, since level 0 is the
  // lowest.
  for (int i = 0; i < 70 * 20; ++i) frame();
  EXPECT_EQ(calls, (Calls{"quality 1", "quality 0"}));
  EXPECT_EQ(EngineQualitySet::s_MaxShowComplexObjectNums, EngineQualitySet::s_MaxShowComplexObjectNums0);
}

TEST_F(EngineTest, QualityLevelsStayInTheirRange) {
  run({});
  // Requests are clamped to 0 through 2: 5 becomes 2 and -1 becomes 0. Shadow type 2 belongs to
  // level 2 alone; both lower levels get type 1.
  for (const auto& [asked, level, shadows] : {std::tuple(5, 2, 2), {-1, 0, 1}, {1, 1, 1}}) {
    engine->SetEnegineQuality(asked);
    EXPECT_EQ(EngineQualitySet::QLevel(), level);
    EXPECT_EQ(RenderConfig::s_nShadowType, shadows);
    EXPECT_EQ(calls.back(), "quality " + std::to_string(level));
  }
}

TEST_F(EngineTest, LimitsMustGrowWithTheLevel) {
  using Quality = EngineQualitySet;
  const int32_t now = Quality::s_MaxTrailBehaviour;
  // The arguments are the limits for levels 2, 1 and 0. Each triple breaks the rule in its own
  // way: 0 is not positive, 20 is below 25, and 20 equals 20. A refused call changes nothing.
  for (const auto& [two, one, zero] : {std::tuple(35, 25, 0), {20, 25, 10}, {30, 20, 20}})
    EngineBridge::SetMaxTrailBehaviour(two, one, zero);
  EXPECT_EQ(Quality::s_MaxTrailBehaviour0, 10);
  // A valid triple is stored per level, but the limit in force stays until the level is set. With
  // level 1 chosen below it becomes 30, the middle value.
  EngineBridge::SetMaxTrailBehaviour(40, 30, 20);
  EXPECT_EQ(Quality::s_MaxTrailBehaviour, now);
  Quality::setQLevel(1);
  EXPECT_EQ(Quality::s_MaxTrailBehaviour, 30);
  EngineBridge::SetMaxTrailBehaviour(35, 25, 10);

  const auto old = std::tuple(80, 50, 30);
  // A negative number is ignored, so level 1 keeps its 50. Zero is a real value and overrides the
  // stored limits as well as the current one, which is why they are written back at the end.
  EngineBridge::Debug_SetMaxShowComplexObjectNum(-1);
  EXPECT_EQ(EngineBridge::MaxShowComplexObjectNums(), 50);
  EngineBridge::Debug_SetMaxShowComplexObjectNum(0);
  EXPECT_EQ(EngineBridge::MaxShowComplexObjectNums(), 0);
  EXPECT_EQ(Quality::s_MaxShowComplexObjectNums2, 0);
  std::tie(Quality::s_MaxShowComplexObjectNums2, Quality::s_MaxShowComplexObjectNums1,
           Quality::s_MaxShowComplexObjectNums0) = old;
}

TEST_F(EngineTest, ResourcesCanBeLoadedAhead) {
  run({1001, 1002});
  const OnResLoaded note = [this](const Value& data) { calls.push_back(*data.as<std::string>()); };
  // Nothing has to be loaded for an empty list or for an unknown id, so both callbacks run inside
  // the call, before any frame. The last argument is handed through to the callback.
  engine->PreLoadResources({}, false, note, "nothing");
  engine->PreLoadResources({5555}, false, note, "unknown");
  EXPECT_EQ(calls, (Calls{"nothing", "unknown"}));

  calls.clear();
  // Another batch that is not empty follows before this one is done and takes its place, so
  // "replaced" must never be reported.
  engine->PreLoadResources({1001}, false, note, "replaced");
  // The next one may be started from the callback.
  engine->PreLoadResources({1001, 5555}, false,
                           [&](const Value&) {
                             // The unknown 5555 in the same batch does not hold up the callback,
                             // and 1001 is fully loaded by the time it runs.
                             EXPECT_TRUE(ResourceSingleton::Inst()->GetResource(1001)->IsLoaded());
                             engine->PreLoadResources({1002}, true, note, "second");
                           },
                           {});
  EXPECT_EQ(calls, Calls{});
  EXPECT_TRUE(framesUntil([&] { return !calls.empty(); }));
  EXPECT_EQ(calls, Calls{"second"});
  engine->UnPreLoadResources({1002, 5555});
}

TEST_F(EngineTest, WhatTheNextMapShowsIsHeldUntilItIsUnlocked) {
  run({1000, 1001, 1002, 1003, 1004});
  const auto display = std::make_shared<DISPLAYCONFIG>();
  display->_uID = 1;
  display->_uResID = 1000;
  // Display 1 needs its own resource 1000 and, through this map, 1001 too. Both must be held along
  // with the two clips below.
  display->_mapDefaultDisplay.set(3, {1001});
  CsvWrapperManager::Inst()->GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(display);
  // Standing and running; the other first clips are beyond the list's end.
  CsvWrapperManager::Inst()
      ->GetOrCreateCsv<ObjectAnimationResidCsv>(eAllCSV::eObjectAnimationResID)
      ->AddObjectAnimResIDCSV({._uID = 1000, ._listID = {1004, 1002, 1004, 1004, 1004, 1004, 1004, 1003, 1004, 1004}});
  // Lists which of the five resources somebody else holds. GetResource() adds a reference, and
  // UnLoadResource() gives it back, so looking leaves the counts as they were.
  const auto held = [] {
    std::vector<int32_t> ids;
    for (int32_t id = 1000; id <= 1004; ++id)
      if (const ResourcePtr res = ResourceSingleton::Inst()->GetResource(id)) {
        // The manager and this look make two references; a third one means that the preloading
        // holds the resource.
        if (res->GetRef() > 2) ids.push_back(id);  // not only by its manager and here
        ResourceSingleton::Inst()->UnLoadResource(res);
      }
    return ids;
  };
  EXPECT_EQ(engine->GetPreLoadProgress(), 1);
  // Asked twice, yet the single unlock below must release everything, so a repeated request may
  // not add a second hold. The unknown display 9 is skipped.
  for (int i = 0; i < 2; ++i) engine->PreLoadResource({1, 9}, {}, true, {});
  EXPECT_LT(engine->GetPreLoadProgress(), 1);
  EXPECT_TRUE(framesUntil([&] { return engine->GetPreLoadProgress() == 1; }));
  EXPECT_EQ(held(), (std::vector<int32_t>{1000, 1001, 1002, 1003}));

  // The display ids stand second here but first in PreLoadResource().
  engine->UnLockResource({}, {1, 9}, {});
  EXPECT_EQ(engine->GetPreLoadProgress(), 1);
  EXPECT_EQ(held(), std::vector<int32_t>());
}

TEST_F(EngineTest, AnEmptyListLeavesThePendingBatchAlone) {
  run({300});
  engine->PreLoadResources({300}, false, [&](const Value&) { calls.push_back("batch"); }, {});
  // Unlike a batch with ids, an empty one does not replace what is pending. Its callback runs at
  // once, so "empty" comes before "batch" although it was asked for later.
  engine->PreLoadResources({}, false, [&](const Value&) { calls.push_back("empty"); }, {});
  framesUntil([&] { return calls.size() == 2; });
  EXPECT_EQ(calls, (Calls{"empty", "batch"}));
}

TEST_F(EngineTest, ASecondStartBeginsOnlyWhatIsNew) {
  run({});
  Recorder late(301, calls);
  engine->AddSingleton(&late);
  // Starting again with another server starts only the manager added since. The fixture's recorder
  // stays silent, and the engine remains ready throughout.
  engine->Start("10.0.0.7");
  for (int i = 0; i < 5; ++i) frame();
  EXPECT_EQ(calls, Calls{"start"});
  EXPECT_TRUE(Resource::s_FilePath.starts_with("http://10.0.0.7:"));
  EXPECT_TRUE(GlobalConfig::s_EngineInited);
  EXPECT_EQ(late.updates, 5);
  // The local recorder is destroyed before the fixture's engine and so must be taken out first.
  engine->RemoveSingleton(&late);
  engine->EndAddSingleton();  // the list's server again
}

TEST_F(EngineTest, TablesThatComeLater) {
  // The row is in the table, but its file is not written until later, so the first load has
  // something to look for and fails.
  const auto pack = std::make_shared<ResInfo>("csv", "bytes/", 1, eResType::eCsvList, 0, DataConfig::s_CsvDataID);
  table.AddRes(pack);
  run({});
  std::optional<bool> loaded;
  // The optional tells "no answer yet" from an answer of false. The exchange empties it again for
  // the next load.
  const auto load = [&] {
    engine->LazyLoadCsv([&](bool good) { loaded = good; });
    EXPECT_TRUE(framesUntil([&] { return loaded.has_value(); }));
    return *std::exchange(loaded, {});
  };
  EXPECT_FALSE(load()) << "the table pack is missing";
  ShaderindexCsv shaders;
  shaders.ReCreateCSVTitle();
  shaders.AddShaderCSV(std::make_shared<SHADERIND>(SHADERIND{"Water", 7, 0, "w"}));
  replaceFile(installed(*pack), WriteResinfoFile({{"shaderindex", &shaders}}));
  EXPECT_TRUE(load());
  // Loading and filling are two steps: LazyLoadCsv() has to succeed before this call, and the
  // shader with key 7 is looked up only after both.
  engine->LazyInitCsv();
  EXPECT_TRUE(CsvWrapperManager::Inst()->GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex)->GetShaderCSV(7));
}

// Makes add() reachable from a test that does not derive from Scripts.
struct Modules : Scripts {
  using Scripts::add;
};

TEST_F(EngineTest, ScriptsHaveTheirShareOfEachFrame) {
  struct Watcher : Recorder {
    using Recorder::Recorder;
    // Fetched anew on each call, because the Lua state may be replaced by a reboot and is gone
    // after the exit.
    LuaTable globals() { return LuaSingleton::Inst()->lua()->globals(); }
    void SingletonUpdate(float time, float delta) override { globals().call("note", "managers"); }
    // Takes the script's list at the moment the managers end. If it already contains "End ", the
    // scripts were told before the managers.
    void UnInitSingleton() override { calls.push_back(globals().call<std::string>("take")); }
  } watcher(301, calls);
  Recorder logic(eGameSingletonDeclare::eCallbackMgr, calls);
  // Whatever the engine asks LuaEngineBridge for, the metatable answers with a function that notes
  // the name. The engine's calls are thus recorded in order without being listed here.
  Modules::add("Varnel/LuaEngineBridge", R"(
    local heard = ''
    function note(what) heard = heard .. what .. ' ' end
    function take() local all = heard heard = '' return all end
    LuaEngineBridge = setmetatable({}, {__index = function(_, what) return function() note(what) end end})
  )");
  Modules::add("Core/Main/LuaPreloadBegin", "");
  Modules::add("Core/Main/LuaPreloadEnd", "");
  GlobalConfig::s_UseLuaScript = GlobalConfig::s_bUseHalfLogicFrame = true;
  // A frame lasts 1/45 s, about 0.022 s, which is less than this minimum, so the logic runs on
  // every second frame: 90 frames give about 45 updates.
  GlobalConfig::s_fMinFrameTime = 0.033f;
  run({});
  frame();
  LuaSingleton::Inst()->ReBoot_Begin();
  engine->AddSingleton(&watcher);
  engine->AddSingleton(&logic);
  // Discards what was noted during the reboot, so the next check covers exactly one frame.
  watcher.globals().call("take");
  frame();
  EXPECT_EQ(watcher.globals().call<std::string>("take"), "UpdatePre managers Update PrepareRender ");
  for (int i = 0; i < 90; ++i) frame();
  EXPECT_NEAR(logic.updates, 45, 2);

  watcher.globals().call("take");
  calls.clear();
  engine->OnExit();
  EXPECT_EQ(calls.front(), "End ") << "scripts end first";
  EXPECT_FALSE(LuaSingleton::Inst()->lua());
  GlobalConfig::s_UseLuaScript = false;
  LuaFileUtils::allLuaFile.clear();
}

TEST_F(EngineTest, AStartOutOfSightIsPaused) {
  make();
  setPaused(true);
  engine->EndAddSingleton();
  // The pause flag is global and is lifted before the check, so that a failure does not leave it
  // set. Lifting it here sends no "go on" to the managers.
  setPaused(false);
  EXPECT_EQ(calls, (Calls{"start", "pause"}));
}

TEST_F(EngineTest, TheShellsNewsReachTheManagersUntilTheExit) {
  run({});
  engine->OnPause(true);
  // The first pair of parentheses fetches the event and the second fires it, as the platform
  // would.
  lowMemory()();
  EXPECT_EQ(calls, (Calls{"pause", "low memory"}));
  calls.clear();
  engine->OnExit();
  EXPECT_EQ(calls, Calls{"end"});
  EXPECT_FALSE(GlobalConfig::s_EngineIsRuning || GlobalConfig::s_EngineInited);
  // After the exit the engine object still exists, but a second exit, a pause, a memory warning
  // and a frame must all pass without reaching the managers.
  engine->OnExit();
  engine->OnPause(false);
  lowMemory()();
  frame();
  EXPECT_EQ(calls, Calls{"end"});
}

}  // namespace
