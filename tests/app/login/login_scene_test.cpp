// The demo's login scene, packed as the packer does it and driven as scripts do.
#include "app/login/ActionController.h"
#include "app/login/OriginSceneManager.h"
#include "app/login/StageComponents.h"
#include "demo/pack/LoginScenes.h"
#include "platform/assets/mesh_file.h"
#include "platform/assets/scenes.h"
#include "platform/base/image.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/find.h"
#include "render/RenderSingleton.h"
#include "render/post/Blooms.h"
#include "resources/tables/EncryptResInfo.h"
#include "tests/app/stage_world.h"
#include "tests/local_server.h"

namespace client {
namespace {

// With these files of the scene "small" beside the demo's.
std::map<std::string, Bytes> packScenes(const std::string& smallScene) {
  packViews({}, true);  // registers the engine's classes
  registerAppClasses();
  const struct Scratch : TempHome {
    ~Scratch() { EndPackManagers(); }
  } scratch;
  replaceFile(scratch.path + "/installation/scenes/small/small.scene.json", smallScene, false);
  replaceFile(scratch.path + "/installation/scenes/small_data/small_data.tree.json", R"({"name": "none"})", false);
  PackYield yield;
  return PackLoginScenes(Sources({scratch.path, "demo/content"}), yield);
}

TEST(PackedScenes, FaultsAreToldWithTheirFile) {
  for (const auto& [root, fault] : std::map<std::string, std::string>{
           {R"({"model": "dragon"})", "no model \"dragon\""},
           {R"({"model": "hero", "children": [{"on": "tail"}]})", "has no \"tail\""},
           {R"({"components": [{"type": "MeshFilter", "fields": {"mesh": "@grounds:none"}}]})", "\"none\" in grounds"},
           {R"({"components": [{"type": "ActionController", "fields": {"Light": 1}}]})", "no such field"}})
    try {
      packScenes("{\"roots\": [" + root + "]}");
      ADD_FAILURE() << root;
    } catch (const SourceError& e) {
      const std::string told = e.what();
      EXPECT_TRUE(told.find("small.scene.json: ") != told.npos && told.find(fault) != told.npos) << told;
    }
}

// Its coat has two plain colours, and no material files at first. Nobody changes his suit there.
TEST(PackedScenes, AFigureGetsItsMaterialsLater) {
  packViews({}, true);  // registers the engine's classes
  const struct Scratch : TempHome {
    ~Scratch() { EndPackManagers(); }
  } scratch;
  const auto write = [&](const std::string& file, const std::string& text) {
    replaceFile(scratch.path + "/" + file, text);
    ForgetSums();
  };
  const std::string puppet = replaceAll(readText("tests/demo/files/puppet.gltf"), "Body", "mod_chest");
  write("models/puppet/puppet.gltf", replaceAll(puppet, R"("WEIGHTS_0": 2}}]}])", R"("WEIGHTS_0": 2}, "material": 0},
      {"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2}, "material": 1}]}],
      "materials": [{"name": "cloth"}, {"name": "skin"}])"));
  write("installation/scenes/yard/yard.scene.json", R"({"roots": [{"model": "puppet"}]})");
  write("materials/other.material.json", "{}");
  for (const char* file : {"models/puppet/cloth", "materials/skin"}) {
    PackYield yield;
    PackLoginScenes(Sources({scratch.path}), yield);
    write("materials/other.material.json", file);
    EXPECT_TRUE(yield.isCurrent()) << "a new installation costs players a large update";
    write(file + std::string(".material.json"), R"({"shader": "varnel/surface/diffuse"})");
    EXPECT_FALSE(yield.isCurrent()) << file;
  }
  PackYield yield;
  EXPECT_NO_THROW(PackLoginScenes(Sources({scratch.path}), yield));
}

TEST(PackedScenes, AMeshThatIsCutOrLiesAboutItsLengthIsRefused) {
  Mesh& mesh = *create<Mesh>();
  mesh.setPositions({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
  mesh.setTriangles(std::vector{0, 1, 2});
  Bytes file = MeshFile::write(mesh);
  destroyNow(&mesh);
  EXPECT_EQ(MeshFile::read(file).triangles, (std::vector{0, 1, 2}));
  for (size_t size = 0; size < file.size(); ++size) EXPECT_THROW(MeshFile::read({file.data(), size}), BadData);
  file[7] = 0xFF;
  EXPECT_THROW(MeshFile::read(file), BadData);
}

struct SceneFiles {
  static const std::map<std::string, Bytes>& packed() {
    static const auto all = packScenes(R"({"roots": [{"name": "firScene"}, {"name": "secScene", "pos": [0, 0, 4]},
        {"name": "belt", "components": [{"type": "LoginSceneCtrl", "fields": {"speed": 10}}]}]})");
    return all;
  }
  const std::map<std::string, Bytes>& bundles = packed();
};

class LoginScene : protected SceneFiles, public StageWorld {
 protected:
  LoginScene() {
    for (const auto& [name, file] : bundles) replaceFile(installed + "/scenes/" + name, file, false);
    run("stage = luaBridge.manager.OriginSceneBridgeManager");
    EXPECT_TRUE(refuses("stage.LoadScene('terrace', 1)")) << "before its start";
    scenes.Init(game.get());
  }
  ~LoginScene() override {
    if (sceneLoaded("terrace") || sceneLoaded("small")) unload();
    renderSettings() = {};
    setSetting("device.graphics", "");
    setSetting("platform", "android");
  }

  void load(const std::string& name = "terrace") {
    run("stage.InitShowCreateRole(tell 'begins', tell 'ends') stage.LoadScene('" + name + "', tell 'loaded')");
    EXPECT_EQ(told(1), "loaded");
  }
  void unload() {
    run("stage.UnloadScene()");
    while (scenes.IsBusy()) frame();
  }
  ActionController& stage() { return *Ref(scenes.GetActionController()); }
  SceneObject& figure(size_t i) { return stage().actionVOList[i].animator->object(); }

  OriginSceneManager& scenes = OriginSceneManager::GetIns();
  const std::string copy = written + "/scenes/terrace_v0.assetbundle";
};

TEST_F(LoginScene, RolesEnterInTurnAndNothingStaysBehind) {
  std::string before;
  for (int round = 0; round < 2; ++round) {  // in the first the engine makes what it keeps for everybody
    before = livingObjects();
    load();
    EXPECT_TRUE(renderSettings().fog);
    EXPECT_FALSE(figure(0).active());
    run("stage.Select(1)");
    EXPECT_EQ(told(2), "begins swordsman_enters,ends swordsman_enters");
    EXPECT_TRUE(figure(0).transform().find("effect")->object().activeInHierarchy());
    run("stage.Select(1) stage.PlayRoleAnima('enter')");
    EXPECT_EQ(told(), "") << "neither begins it again";
    run("stage.Select(2)");
    EXPECT_EQ(told(2), "begins healer_enters,ends healer_enters");
    EXPECT_FALSE(figure(0).active());
    run("stage.SetIntState(2, 'playState')");
    frame();
    EXPECT_EQ(stage().actionVOList[1].animator->now().state, "stand");
    run("stage.Select(7)");
    EXPECT_EQ(told(1), "ends");
    run("stage.Select(1)");
    frame(), frame();
    EXPECT_EQ(figure(0).transform().position(), Vec3(0, 0.64f, 0)) << "back from where he waited";
    run("stage.SetChosePlayerShow()");
    EXPECT_TRUE(stage().chosePlayerGo->active() && !stage().createPlayerGo->active());
    told();
    unload();
    run("stage.Select(2) stage.PlayRoleAnima('wave') stage.PlayCameraAnima('left') stage.InitSubPackage('x')");
  }
  EXPECT_EQ(livingObjects(), before);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(LoginScene, EachLoadHearsOfItsOwnEndAndOnlyOneRuns) {
  run("stage.LoadScene('terrace', tell 'first') stage.LoadScene('small', tell 'refused')");
  EXPECT_EQ(told(2), "refused,first");
  EXPECT_TRUE(sceneLoaded("terrace") && !sceneLoaded("small"));
  run("stage.LoadScene('terrace', tell 'there') stage.LoadScene('small', tell 'other')");
  EXPECT_EQ(told(2), "there,other");
  EXPECT_TRUE(sceneLoaded("small") && !sceneLoaded("terrace") && !scenes.GetActionController());

  wait(1);
  const float first = findActive("firScene")->transform().position().z;
  EXPECT_NEAR(std::abs(findActive("secScene")->transform().position().z - first), 4, 0.6f);
  EXPECT_LE(std::abs(first), 4);

  run("stage.UnloadScene() stage.LoadScene('terrace', tell 'next') stage.LoadScene('small', tell 'refused')");
  EXPECT_EQ(told(2), "refused,next");
  EXPECT_TRUE(sceneLoaded("terrace") && !sceneLoaded("small"));
  load("missing");
  EXPECT_TRUE(loggedError("加载场景资源失败："));
  for (const std::string name : {"../terrace", "/a/b", "..\\\\x"})
    EXPECT_TRUE(refuses("stage.LoadScene('" + name + "', 1)"));
  load();
  EXPECT_TRUE(sceneLoaded("terrace"));
  run("stage.UnloadScene() stage.UnloadScene()");
  EXPECT_TRUE(loggedError("卸载场景异常！ loading:False  _isDispossing:True _currSceneName:terrace "));
}

TEST_F(LoginScene, OneThatIsUnloadedWhileItLoadsOrIsMissingLeavesTheWorldDrawn) {
  const RenderSingleton render;
  load("missing");
  EXPECT_TRUE(RenderSingleton::m_bRender3D);
  run("stage.LoadScene('terrace', tell 'first') stage.UnloadScene()");
  EXPECT_EQ(told(1), "first");
  EXPECT_TRUE(!sceneLoaded("terrace") && !scenes.GetActionController() && RenderSingleton::m_bRender3D);
  run("stage.LoadScene('terrace', tell 'first') stage.UnloadScene() stage.LoadScene('terrace', tell 'again')");
  EXPECT_EQ(told(2), "first,again");
  EXPECT_TRUE(sceneLoaded("terrace") && !RenderSingleton::m_bRender3D);
  run("stage.UnloadScene() stage.LoadScene('small', tell 'other') stage.UnloadScene()");
  EXPECT_EQ(told(1), "other");
  EXPECT_TRUE(!sceneLoaded("terrace") && !sceneLoaded("small") && RenderSingleton::m_bRender3D);
  load();
  unload();
}

TEST_F(LoginScene, ItsFogGoesWithItButNotThatOfAMap) {
  renderSettings().fogStart = 7;
  load();
  EXPECT_NE(renderSettings().fogStart, 7);
  unload();
  EXPECT_EQ(renderSettings().fogStart, 7);
  load();
  renderSettings().fogStart = 11;
  unload();
  EXPECT_EQ(renderSettings().fogStart, 11);
}

TEST_F(LoginScene, ADamagedCopyIsMadeAnew) {
  const Bytes& sound = bundles.at("terrace.assetbundle");
  Bytes inside = sound;
  std::fill_n(inside.begin() + 100, 200, 0);  // the archive still opens
  for (const Bytes& damaged : {Bytes(sound.begin(), sound.begin() + 5000), inside}) {
    replaceFile(copy, damaged, false);
    replaceFile(written + "/scenes/terrace_data_v0.assetbundle", "none", false);
    renderSettings().fog = false;
    load();
    EXPECT_TRUE(sceneLoaded("terrace") && renderSettings().fog);
    EXPECT_TRUE(readFile(copy) == sound);
    unload();
  }
  errors.clear();
}

TEST_F(LoginScene, ANewerInstallationBringsItsOwn) {
  load("small");
  unload();
  ZipWriter newer;
  newer.add("small.scene.json", ByteView(R"({"roots": [{"name": "newer"}]})").copy());
  replaceFile(installed + "/scenes/small.assetbundle", newer.finish(), false);
  load("small");
  EXPECT_TRUE(findActive("newer"));
}

TEST_F(LoginScene, OnIosTheCopyMayBeScrambled) {
  setSetting("platform", "iphone");
  Bytes scrambled{0xFF, 0xFF, 1, 0};
  for (const uint8_t byte : bundles.at("terrace.assetbundle")) scrambled.push_back(byte ^ "ab"[scrambled.size() % 2]);
  replaceFile(copy, scrambled, false);
  const std::string key = std::exchange(EncryptResInfo::s_PackResKey, "ab");
  replaceFile(written + "/scenes/terrace_data_v0.assetbundle", bundles.at("terrace_data.assetbundle"), false);
  load();
  EncryptResInfo::s_PackResKey = key;
  EXPECT_TRUE(sceneLoaded("terrace") && renderSettings().fog && readFile(copy) == scrambled);
  unload();
  load();
  EXPECT_TRUE(readFile(copy) == bundles.at("terrace.assetbundle")) << "without the key it counts as damaged";
  errors.clear();
}

TEST_F(LoginScene, AWeakDeviceHasNeitherShadowsNorBloom) {
  for (const bool weak : {true, false}) {
    setSetting("device.graphics", weak ? "Adreno (TM) 200" : "Adreno (TM) 640");
    load();
    Renderer& body = *figure(0).getInChildren<Renderer>(true);
    EXPECT_EQ(body.sharedMaterial()->passEnabled("SHADOW"), !weak);
    EXPECT_EQ(body.sharedMaterial()->getVector("_SDirection").w, 0.64f);
    EXPECT_EQ(stage().LightGo->shadows == 0, weak);

    const Bloom& bloom = stage().createRoleCamera->object().add<Bloom>();
    stage().onCreated();  // now that the camera is there to be found
    EXPECT_EQ(bloom.enabled(), !weak);

    auto& closer = stage().object().add<LoginShadowCloser>();
    closer._toCloseShadow = {nullptr, &body};
    closer.setEnabled(false), closer.setEnabled(true);
    EXPECT_FALSE(body.sharedMaterial()->passEnabled("SHADOW"));
    unload();
  }
}

TEST_F(LoginScene, AnUpdateIsWhatTheNextLoadShows) {
  LocalServer server;
  ZipWriter newer;
  newer.add("small.scene.json", ByteView(R"({"roots": [{"name": "newer"}]})").copy());
  server.serve("/scenes/small.assetbundle", std::string(ByteView(newer.finish()).text()));
  scenes.SetCdnUrl(server.url(""));
  scenes.UpdateScene("small", [this] { run("updated = true"); });
  EXPECT_TRUE(waitFor("updated"));
  load("small");
  EXPECT_TRUE(findActive("newer"));
}

TEST_F(LoginScene, OnlyThePictureThatIsStillWantedTakesTheScenerysPlace) {
  for (const int side : {2, 4})
    replaceFile(written + "/" + std::to_string(side) + ".png", encodePng({side, side, Bytes(size_t(side * side) * 4)}));
  const auto ask = [&](const std::string& file) { scenes.InitSubPackage(file.empty() ? "" : written + file); };
  const auto settle = [&] {
    for (int i = 0; i < 30; ++i) frame(), sleepFor(0.005);
  };
  load();
  SceneObject& poster = stage().SubPackageBg->object();
  ask("/2.png"), ask("");
  settle();
  EXPECT_TRUE(stage().SceneObj->active() && !poster.active());
  ask("/4.png");
  for (int i = 0; i < 2000 && !poster.active(); ++i) frame(), sleepFor(0.002);
  EXPECT_FALSE(stage().SceneObj->active());
  EXPECT_EQ(stage().SubPackageBg->material()->mainTexture()->width(), 4);
  run("stage.Select(1)");
  told(1);
  EXPECT_EQ(stage()._cameraCratePlayer->now().state, "stand");
  ask("/2.png");
  unload();
  settle();
  for (const Texture2D* left : findLoaded<Texture2D>()) EXPECT_FALSE(left->name().ends_with(".png")) << left->name();
}

}  // namespace
}  // namespace client
