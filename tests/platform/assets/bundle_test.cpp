/*
 * Writes small files, packs them with the system's zip and opens the result as a bundle, to check
 * loading by name and class, references between assets, damaged input, opening in the background
 * and scenes. Files are read when an asset is asked for, so a bundle with broken ones still opens.
 * Whatever is logged lands in `lines`, and an empty list there means that nothing was complained
 * about. Open bundles are global, which is how one finds another by its id, so the fixture unloads
 * them after each test.
 */
#include "platform/assets/bundle.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include "platform/assets/classes.h"
#include "platform/assets/resources.h"
#include "platform/assets/scenes.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/classes.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/object/phases.h"
#include "platform/object/transform.h"

using namespace platform;

namespace {

// Has a reference to each kind of asset that the trees below use, one to its own class and a plain
// number. The texts given to save() are the field names in the files.
struct Panel final : Component {
  Ref<Sprite> picture;
  Ref<Texture> texture;
  Ref<Material> material;
  Ref<Panel> other;
  int32_t number = 0;
  static void describe(ClassOf<Panel>& c) {
    c.name("Test.Panel").base<Component>();
    c.save("picture", &Panel::picture).save("texture", &Panel::texture).save("material", &Panel::material);
    c.save("other", &Panel::other).save("number", &Panel::number);
  }
};

// Writes files into a folder and packs them with the system's archiver.
class BundleTest : public testing::Test {
 protected:
  // The classes must be known before a tree is read, because its components are found by their
  // class names.
  static void SetUpTestSuite() {
    registerClass<Panel>();
    registerAssetClasses();
  }
  void SetUp() override {
    // The process number keeps runs at the same time apart; what an earlier process of that number
    // left is removed.
    folder = std::filesystem::temp_directory_path() / ("bundle_test_" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    logged().add(listener);
  }
  void TearDown() override {
    logged().remove(listener);
    // Bundles go with their objects, so no asset or id is left for the next test.
    for (Bundle* bundle : Bundle::allOpen()) bundle->unload(true);
    freeDeadMemory();
    std::filesystem::remove_all(folder);
  }

  void file(const std::string& name, ByteView content) { replaceFile(folder + "/files/" + name, content, false); }
  static Bytes picture(int width, int height) {
    // Four bytes a pixel, all 200.
    return encodePng({width, height, Bytes(size_t(width * height) * 4, 200)});
  }
  // Packs everything written since the last time.
  std::string zip(const std::string& name) {
    const std::string path = folder + "/" + name;
    // Zip runs inside the folder so that the names in the archive are relative to it. Fonts ending
    // in .ttc are stored without compression, and names that begin with a dot are left out.
    EXPECT_EQ(std::system(("cd " + folder + "/files && zip -q -n .ttc -r ../" + name + " . -x '.*'").c_str()), 0);
    // Each archive thus holds just the files written since the one before.
    std::filesystem::remove_all(folder + "/files");
    return path;
  }

  std::string folder;
  std::vector<std::string> lines;
  // Kept as a member because the same handler is needed again to take it off the log.
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    lines.push_back(text);
  };
};

TEST_F(BundleTest, AListOfRecordsHasNoHoles) {
  registerClass<Animation>();
  // Neither null nor 5 is a record, so check() finds two faults. The object loads all the same,
  // and its animation has to work without them.
  file("a.tree.json", R"({"name": "a", "components": [{"type": "Animation", "fields": {"states": [null, 5]}}]})");
  Bundle& bundle = *Bundle::open(zip("holes.assetbundle"));
  EXPECT_EQ(bundle.check().size(), 2u);
  SceneObject* copy = clone(*bundle.load<SceneObject>("a"));
  EXPECT_FALSE(copy->get<Animation>()->isPlaying());
  destroyNow(copy);
}

// File 0 refers to 1 and so on up to 99. Loading 0 is given up at file 64, with the error naming
// that file.
TEST_F(BundleTest, AChainOfAssetsHasAnEnd) {
  for (int i = 0; i < 100; ++i)
    file(std::to_string(i) + ".tree.json",
         R"({"name": "a", "components": [{"type": "Test.Panel", "fields": {"other": )" +
             (i == 99 ? "null" : "\"@" + std::to_string(i + 1) + "\"") + "}}]}");
  Bundle& bundle = *Bundle::open(zip("chain.assetbundle"));
  EXPECT_FALSE(bundle.load("0"));
  ASSERT_FALSE(lines.empty());
  EXPECT_TRUE(lines[0].ends_with("64.tree.json: too many assets refer to each other in a chain")) << lines[0];
  // From 50 to 99 it is a chain of 50, which is within the limit. Some of these files were part of
  // the failed load, and that doesn't spoil them.
  EXPECT_TRUE(bundle.load("50"));
}

TEST_F(BundleTest, ShadersWithoutTheirSourceAreFaultsToldOnce) {
  // Both shaders belong to a family whose source isn't in the bundle.
  file("shaders.tsv", "family\tlost\t\t\t\t\tO\n-\ttest/one\t\tlost\n-\ttest/two\t\tlost\n");
  Bundle& bundle = *Bundle::open(zip("shaders.assetbundle"));
  EXPECT_EQ(bundle.check().size(), 2u);
  EXPECT_TRUE(bundle.loadAll().empty());
  // What check() has returned is not logged again by loadAll().
  EXPECT_EQ(lines, std::vector<std::string>());
}

TEST_F(BundleTest, LoadsWhatAnArchiverPacked) {
  file("atlas.png", picture(8, 4));
  // The text starts with a byte order mark, which must not be part of what is loaded.
  file("texts/hello.txt", "\xEF\xBB\xBF你好");
  file("code.lua", "return 1");
  file("font.ttc", readFile("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"));
  file("ink.material.json",
       R"({"shader": "Unlit/Transparent Colored", "queue": 3100, "textures": {"_MainTex": "@atlas"}})");
  // "@" names another asset, with or without its ending, and "#1" the component with that id in
  // the same tree.
  file("dialog.tree.json", R"({"name": "dialog", "components": [{"id": 1, "type": "Test.Panel", "fields":
       {"picture": "@atlas", "texture": "@atlas.png", "material": "@ink", "other": "#1", "number": 5}}]})");
  file("own.asset.json", R"({"type": "TextAsset"})");
  file("notes.md", "nothing that a bundle knows");
  Bundle* bundle = Bundle::open(zip("common_v12.assetbundle"));
  ASSERT_TRUE(bundle);
  // The id comes from the file's name without the version and the ending.
  EXPECT_EQ(bundle->id(), "common");
  EXPECT_EQ(Bundle::withId("common"), bundle);
  // Eight files were packed; notes.md is of no known kind and isn't counted.
  EXPECT_EQ(bundle->names().size(), 7u);

  auto* texture = bundle->load<Texture2D>("atlas");
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->width(), 8);
  EXPECT_EQ(texture->name(), "atlas");
  EXPECT_EQ(bundle->load("atlas.png"), texture) << "the same object every time";
  // One picture file gives a texture and a sprite, and each is made once.
  EXPECT_EQ(bundle->load<Sprite>("atlas"), bundle->load<Sprite>("atlas"));
  EXPECT_EQ(bundle->load<TextAsset>("texts/hello")->text(), "你好");
  EXPECT_EQ(bundle->load<TextAsset>("code.lua")->text(), "return 1");
  EXPECT_EQ(bundle->load<Font>("font")->name(), "font");
  EXPECT_TRUE(bundle->load<TextAsset>("own"));
  // A name that exists but is of another class gives null, just as an unknown one does.
  EXPECT_EQ(bundle->load<Font>("own"), nullptr);
  EXPECT_EQ(bundle->load<Font>("atlas"), nullptr) << "of another class";
  EXPECT_EQ(bundle->load("nowhere"), nullptr);

  auto* dialog = bundle->load<SceneObject>("dialog");
  ASSERT_TRUE(dialog);
  const auto& panel = *dialog->get<Panel>();
  EXPECT_EQ(panel.picture->texture, texture);
  EXPECT_EQ(panel.texture, texture);
  EXPECT_EQ(panel.material->mainTexture(), texture);
  EXPECT_EQ(panel.material->renderQueue(), 3100);
  // "#1" is the component's own id here, so it refers to itself.
  EXPECT_EQ(panel.other, &panel);
  EXPECT_EQ(bundle->loadAll().size(), 7u);
  // The loads that gave null above were no faults and left no line.
  EXPECT_EQ(lines, std::vector<std::string>());
}

TEST_F(BundleTest, ClosesWithOrWithoutItsObjects) {
  for (bool objectsToo : {false, true}) {
    file("a.png", picture(2, 2));
    file("b.tree.json", R"({"name": "b"})");
    // The references turn null when their object is destroyed, which is how the test sees what
    // unload() took along.
    const Ref<Bundle> bundle = Bundle::open(zip("x.assetbundle"));
    const Ref<Object> texture = bundle->load("a"), tree = bundle->load("b");
    // A copy belongs to the scene and must survive both ways of closing.
    SceneObject* copy = clone(*bundle->load<SceneObject>("b"));
    bundle->unload(objectsToo);
    EXPECT_EQ(bundle, nullptr);
    EXPECT_EQ(texture == nullptr, objectsToo);
    EXPECT_EQ(tree == nullptr, objectsToo);
    EXPECT_EQ(findActive("b"), copy) << "copies are nobody's but the program's";
    destroyNow(copy);
    // After the first pass the assets have outlived their bundle and would stay; after the second
    // these references are already null.
    destroyNow(texture);
    destroyNow(tree);
  }
}

TEST_F(BundleTest, RefersToOtherOpenBundles) {
  // This list gives the bundle its id and its assets their names, so p/1.png is "skin" and the
  // archive's own name doesn't matter.
  file("bundle.json", R"({"id": "shared", "assets": [{"name": "skin", "file": "p/1.png"},
                          {"name": "base", "file": "base.tree.json"}]})");
  file("p/1.png", picture(2, 2));
  file("base.tree.json", R"({"name": "base", "components": [{"type": "Test.Panel"}]})");
  const std::string shared = zip("file.assetbundle");
  file("user.tree.json", R"({"name": "user", "components": [{"type": "Test.Panel",
                              "fields": {"picture": "@shared:skin", "other": "@shared:base"}}]})");
  const std::string user = zip("user.assetbundle");

  Bundle* alone = Bundle::open(user);
  // The other bundle isn't open yet. One reference without a target fails the whole tree, and just
  // the first is logged.
  EXPECT_EQ(alone->load("user"), nullptr);
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_EQ(lines[0], user + ": user.tree.json: user Test.Panel.picture: there is no Sprite \"@shared:skin\"");

  Bundle* other = Bundle::open(shared);
  EXPECT_EQ(other->names(), (std::vector<std::string>{"skin", "base"}));
  auto* tree = alone->load<SceneObject>("user");
  ASSERT_TRUE(tree) << "it can be tried again";
  EXPECT_EQ(tree->get<Panel>()->picture, other->load<Sprite>("skin"));
  // Asking for a component class gives the component on the loaded tree's object.
  EXPECT_EQ(tree->get<Panel>()->other, other->load<Panel>("base"));
}

TEST_F(BundleTest, DamagedFilesFailAlone) {
  file("good.txt", "good");
  file("bad.png", "no picture");
  file("bad.tree.json", "{");
  // The tree needs itself before it is complete, which counts as a fault and must not recurse
  // without end.
  file("loop.tree.json", R"({"name": "loop", "components": [{"type": "Test.Panel", "fields": {"other": "@loop"}}]})");
  const std::string path = zip("mixed.assetbundle");
  Bundle* bundle = Bundle::open(path);
  EXPECT_EQ(bundle->loadAll().size(), 1u);
  EXPECT_EQ(lines.size(), 3u) << "a line each";

  lines.clear();
  Bytes cut = readFile(path);
  // A zip file has its directory at the end, so the first half can't be opened.
  cut.resize(cut.size() / 2);
  EXPECT_EQ(Bundle::open(cut, "cut"), nullptr);
  EXPECT_EQ(Bundle::open(Bytes(), "empty"), nullptr);
  EXPECT_EQ(Bundle::open(folder + "/missing"), nullptr);
  // One line for each of the three that failed.
  EXPECT_EQ(lines.size(), 3u);
  // One that claims to hold more than any bundle may.
  file("zeros.txt", "0");
  Bytes liar = readFile(zip("liar.assetbundle"));
  const std::string_view directory("PK\1\2");
  const auto entry = std::search(liar.begin(), liar.end(), directory.begin(), directory.end());
  // The uncompressed size stands 24 bytes into a directory entry. Four bytes of F0 claim about 4
  // GB for a file of one byte, and the bundle has to be refused for the claim, without reserving
  // that much.
  std::fill_n(entry + 24, 4, uint8_t(0xF0));
  EXPECT_EQ(Bundle::open(liar, "liar"), nullptr);
}

TEST_F(BundleTest, OpensBesideTheGame) {
  file("a.png", picture(64, 64));
  file("bad.png", "no picture");
  const std::string path = zip("later.assetbundle");
  auto request = std::make_shared<BundleRequest>(path), missing = std::make_shared<BundleRequest>(folder + "/missing");
  auto downloaded = std::make_shared<BundleRequest>("downloaded", readFile(path));
  // The request is dropped at once; its end must not touch what is already gone.
  std::make_shared<BundleRequest>(path);  // nobody waits for this one
  EXPECT_FALSE(request->done());
  // Waits 5 seconds or a little more at most. No main loop runs in this test, so the main queue
  // has to be run by hand for the requests to finish.
  for (int i = 0; i < 1000 && !(request->done() && missing->done() && downloaded->done()); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    runMainQueue();
  }
  ASSERT_TRUE(request->done());
  EXPECT_EQ(request->progress(), 1);
  ASSERT_TRUE(request->bundle());
  EXPECT_EQ(request->bundle()->load<Texture2D>("a")->width(), 64);
  EXPECT_EQ(Bundle::withId("downloaded"), downloaded->bundle());
  EXPECT_TRUE(downloaded->bundle());
  EXPECT_TRUE(missing->done());
  EXPECT_EQ(missing->bundle(), nullptr);
  // The line is about the missing file. The broken picture isn't mentioned because nobody has
  // loaded it.
  EXPECT_EQ(lines.size(), 1u);
}

TEST_F(BundleTest, ShaderPacksBringTheirShaders) {
  // The path is relative, so the test has to run in the project's folder.
  for (const char* name : {"shaders.tsv", "common.glsl", "ui.glsl"})
    file(name, readFile(std::string("assets/shaders/") + name));
  Bundle* bundle = Bundle::open(zip("allshaderes.assetbundle"));
  const std::vector<std::string> names = bundle->names();
  ASSERT_GT(names.size(), 10u);
  auto* shader = bundle->load<Shader>("Unlit/Transparent Colored");
  ASSERT_TRUE(shader);
  // A shader from a pack can also be found by its name alone.
  EXPECT_EQ(shader, Shader::find("Unlit/Transparent Colored"));
}

// The misspelt class and field are meant: with the broken picture, the wrong type and the unknown
// id they make five faults. Each is told with its file and the path of its object, and one doesn't
// hide the next.
TEST_F(BundleTest, CheckNamesEveryFault) {
  file("a.png", "no picture");
  file("dialog.tree.json", R"({"name": "dialog", "children": [{"name": "ok", "components": [
       {"type": "Test.Panle"}, {"type": "Test.Panel", "fields": {"nmber": 1, "number": "x", "other": "#7"}}]}]})");
  const auto faults = Bundle::open(zip("x.assetbundle"))->check();
  ASSERT_EQ(faults.size(), 5u);
  std::string all;
  // Joined into one text, since the order of the faults isn't promised.
  for (const std::string& fault : faults) all += fault + "\n";
  for (const char* wanted : {"a.png: ", "dialog.tree.json: dialog/ok Test.Panle: unknown class\n",
                             "dialog.tree.json: dialog/ok Test.Panel.nmber: Test.Panel has no such field\n",
                             "dialog.tree.json: dialog/ok Test.Panel.number: expected a whole number in its range\n",
                             "dialog.tree.json: dialog/ok Test.Panel.other: there is no Test.Panel \"#7\"\n"})
    EXPECT_NE(all.find(wanted), all.npos) << wanted << " in " << all;
}

TEST_F(BundleTest, ScenesComeAndGoTogether) {
  file("login.scene.json", R"({"settings": {"fog": true, "fogMode": "Linear", "fogEnd": 50},
       "roots": [{"name": "stage", "components": [{"type": "Test.Panel", "fields": {"other": "#2"}}]},
                 {"name": "lights", "components": [{"id": 2, "type": "Test.Panel"}]}]})");
  Bundle::open(zip("login.assetbundle"));
  // These settings are global and the scene changes them, so they are put back at the end.
  const RenderSettings before = renderSettings();
  const auto run = [](const std::shared_ptr<SceneRequest>& request) {
    EXPECT_FALSE(request->done());
    // Loading and unloading do their work in the main queue; before it runs, the request is not
    // done.
    runMainQueue();
    EXPECT_TRUE(request->done());
    return !request->failed();
  };
  EXPECT_TRUE(run(loadScene("login")));
  EXPECT_TRUE(sceneLoaded("login"));
  ASSERT_TRUE(findActive("stage"));
  // Ids hold for the whole scene, so "#2" reaches a component under another root.
  EXPECT_EQ(findActive("stage")->get<Panel>()->other, findActive("lights")->get<Panel>());
  EXPECT_TRUE(renderSettings().fog);
  EXPECT_EQ(renderSettings().fogMode, FogMode::Linear);
  // The scene doesn't name this setting, so it keeps its earlier value.
  EXPECT_EQ(renderSettings().fogStart, before.fogStart);
  EXPECT_FALSE(run(loadScene("login"))) << "it is there";
  // Takes the object out of the scene's fate: unloading removes "stage" but leaves this one, which
  // the test then destroys itself.
  findActive("lights")->keepAcrossScenes();
  EXPECT_TRUE(run(unloadScene("login")));
  EXPECT_EQ(findActive("stage"), nullptr);
  ASSERT_TRUE(findActive("lights"));
  destroyNow(findActive("lights"));
  // The scene is already gone, so a second unload fails, as does loading a name that no bundle
  // has.
  EXPECT_FALSE(run(unloadScene("login")));
  EXPECT_FALSE(run(loadScene("nowhere")));
  renderSettings() = before;
}

}  // namespace
