// The build's configuration, the files of the configuration server, and skins.
#include "app/config/SkinSingleton.h"
#include "app/startup/ConfigSteps.h"
#include "app/startup/LuaSteps.h"
#include "core/streams/FileHelper.h"
#include "core/streams/KerrowStream.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "tests/app/start_world.h"

using namespace client;

namespace {

// Most of what is tested here are static variables, so values outlive a load and a test. A test
// that sets one which others read puts it back itself.
class Config : public StartWorld {
 protected:
  // The callback has to come before LoadConfig returns: the check follows at once, and the
  // callback refers to a local variable.
  void load(const std::string& text) {
    replaceFile(home.path + "/installed/buildconfig.txt", text);
    bool loaded = false;
    BuildConfig::LoadConfig([&] { loaded = true; });
    EXPECT_TRUE(loaded);
  }
};

TEST_F(Config, BuildConfigFile) {
  load(
      "isInnerNet=False\r\nhotload=TRUE\ncdnIpAddress=files.example|10.0.0.7\ncdnIpPort=1|2\nresZLUrl=10.0.0.8\n"
      "cdnIpResCatalog=game\n\nnonsense\nzones=a=b\nnew=1\ndownlaodNoAlertSize=5\nsourceAddress=10.0.0.9|other."
      "example\n");
  // The text mixes both line ends, spells booleans in two ways and has an empty line and one
  // without "=". None of these stops the reading of the lines behind them.
  EXPECT_FALSE(BuildConfig::isInnerNet);
  EXPECT_TRUE(BuildConfig::fuhua);
  // A value ends at a second "=", so "a=b" gives "a".
  EXPECT_EQ(BuildConfig::zones, "a");
  EXPECT_EQ(BuildConfig::GetArgsValue("new"), "1");
  EXPECT_EQ(BuildConfig::GetArgsValue("old"), std::nullopt);
  // The host of resZLUrl is put behind the listed ones.
  EXPECT_EQ(join(BuildConfig::cdnIpAddressList, " "), "files.example 10.0.0.7 10.0.0.8");
  // The ports 1 and 2 of the file aren't used. A host name gets https and 443, a numeric address
  // http and 80.
  EXPECT_EQ(join(BuildConfig::cdnIpPortList, " "), "443 80 80");
  EXPECT_EQ(BuildConfig::CdnUrl, "https://files.example:443/game");
  EXPECT_EQ(BuildConfig::ZLUrl, "http://10.0.0.8:80/game");
  EXPECT_EQ(join(GlobalConfigIP::s_sourceAddress, " "), "http://10.0.0.9:80/game https://other.example:443/game");
  const std::pair<const char*, const char*> next[] = {
      {"http://10.0.0.8:80/x", "https://files.example:443/x"},
      {"https://files.example:443/x", "http://10.0.0.7:80/x"},
      {"http://10.0.0.7:8039/x", "http://10.0.0.8:8039/x"},
      {"http://10.0.0.77/x", "http://10.0.0.77/x"},
  };
  for (const auto& [url, expected] : next) EXPECT_EQ(BuildConfig::ReplaceNextResUrl(url), expected);
  // A size equal to the limit of 5 raises no alert yet.
  EXPECT_FALSE(BuildConfig::IsAlertJinHua(5));
}

// The configuration's host ends the list, also where it stands there already, and once more at each load.
TEST_F(Config, AHostThatIsNamedTwiceIsNotItsOwnSuccessor) {
  load("\xEF\xBB\xBFisInnerNet=false\ncdnIpAddress=10.0.0.5|10.0.0.6\ncdnIpPort=80\nresZLUrl=10.0.0.6");
  EXPECT_EQ(join(BuildConfig::cdnIpAddressList, " "), "10.0.0.5 10.0.0.6 10.0.0.6");
  EXPECT_EQ(BuildConfig::ReplaceNextResUrl("http://10.0.0.6:80/x"), "http://10.0.0.5:80/x");
  // A file without cdnIpAddress leaves the list of the previous load standing, so these two loads
  // make three entries five.
  load("resZLUrl=files.example");
  load("resZLUrl=files.example");
  EXPECT_EQ(join(BuildConfig::cdnIpAddressList, " "), "10.0.0.5 10.0.0.6 10.0.0.6 files.example files.example");
  EXPECT_EQ(join(BuildConfig::cdnIpPortList, " "), "80 80 80 443 443");
}

// The installation is newer than what was downloaded, or older.
TEST_F(Config, VersionsOfTheInstallationAndOfUpdates) {
  const std::string pack = BuildConfig::GetWritePath() + "/origin_lua.zip";
  load("luaVersion=5\ncsv=3\nresVersion=120");
  EXPECT_EQ(BuildConfig::luaVersion(), 5);
  EXPECT_EQ(BuildConfig::resVersion(), 120);

  // From here on there are downloads: scripts 8, already unpacked, tables 7 and resources 100.
  BuildConfig::CacheNewLuaCodeViersion(8);
  BuildConfig::SetLuaCodeUnPackStatus("1");
  BuildConfig::CacheNewCSVViersion(7);
  FileHelper::WriteVersionConf(100, 90, true);
  replaceFile(FileHelper::VersionPath(), {});
  GlobalConfig::s_nResVersion = 100, GlobalConfig::s_nResVersionB = 90;
  FileHelper::SaveVersion(FileHelper::VersionPath(), nullptr);
  replaceFile(pack, "new scripts");
  load("downloadARes=false\nluaVersion=6\ncsv=9\nresVersion=99");
  // The three numbers are compared one by one and the higher wins: scripts 8 over 6, tables 9 over
  // 7, resources 100 over 99. The downloaded scripts are still in use, so their pack must survive.
  EXPECT_EQ(BuildConfig::luaVersion(), 8);
  EXPECT_EQ(BuildConfig::csv(), 9);
  EXPECT_EQ(BuildConfig::resVersion(), 100);
  EXPECT_TRUE(fileExists(pack));

  // An installation without the main package says nothing about what was downloaded.
  load("luaVersion=10\nresVersion=120\ndownloadARes=true");
  // Without downloadARes=false the installation's 10 and 120 don't count, though they are higher.
  // The next load has the same numbers with that line, and then they win.
  EXPECT_EQ(BuildConfig::luaVersion(), 8);
  EXPECT_EQ(BuildConfig::resVersion(), 100);
  load("downloadARes=false\nluaVersion=10\nresVersion=120");
  EXPECT_EQ(BuildConfig::luaVersion(), 10);
  // The downloaded scripts lose everything at once: the number, the mark that they are unpacked,
  // and the pack. If one of them stayed, old scripts could be taken for the new ones.
  EXPECT_FALSE(BuildConfig::IsLuaCodeUnpack());
  EXPECT_FALSE(fileExists(pack));
  EXPECT_EQ(BuildConfig::resVersion(), 120);
  // The new number has to reach the version file too, not just the variable.
  EXPECT_EQ(FileHelper::ReadVersionConf()[0], 120);
}

// Scripts that are older than the installation's give way to these at each start. But the older number of a server that
// has gone back is no reason, until there is a newer installation.
TEST_F(Config, OlderScriptsGiveWayUnlessTheServerHasGoneBack) {
  // The second round shows that giving way once doesn't switch the rule off for later starts.
  for (int i = 0; i < 2; ++i) {
    BuildConfig::CacheNewLuaCodeViersion(7);
    BuildConfig::SetLuaCodeUnPackStatus("1");
    load("luaVersion=9");
    EXPECT_EQ(BuildConfig::luaVersion(), 9);
    EXPECT_FALSE(BuildConfig::IsLuaCodeUnpack());
  }
  // Now the server itself names 7 while 9 is in use, and the step installs its pack, here an empty
  // one.
  StartConfig::luaVersion = 7;
  replaceFile(LuaDiffHelper::PackPath(), WritePack({}));
  run(std::make_shared<LuaDiffJinHuaExStep>());
  EXPECT_TRUE(finished);
  // Cleared so that the 7 below can come only from what the step stored, not from this variable.
  StartConfig::luaVersion = 0;
  load("luaVersion=9");
  EXPECT_EQ(BuildConfig::luaVersion(), 7);
  load("luaVersion=10");
  // 10 is above the 9 that was installed when the server went back, so the exception ends.
  EXPECT_EQ(BuildConfig::luaVersion(), 10);
}

// Scripts find these members by their names at run time, so a renamed or unregistered one would
// fail there and not in the build.
TEST_F(Config, ScriptsReadAndWriteAllOfIt) {
  const ClassInfo& c = classOf<BuildConfig>();
  for (const char* name :
       {"isTarvic", "fuhua", "cdnIpAddressList", "DOWNLOAD_NO_ALERT_SIZE", "Korea_Push", "CSVersion"})
    EXPECT_TRUE(c.staticVariable(name)) << name;
  EXPECT_EQ(c.method("GetWritePath")->call(nullptr, *c.method("GetWritePath"), nullptr).text(),
            BuildConfig::GetWritePath());
}

TEST_F(Config, TheVersionFileChoosesTheGroup) {
  const struct {
    const char *text, *app, *address;
    bool reviews, tests;
  } cases[] = {
      {"9.9;1.5|2 .0", "2.0", "", false, true},
      {"9.9|1.5", "1.5", "", true, false},
      {"9.9;9.8\n10.0.*.*;10.1.0.3", "1", "10.0.3.4", true, false},
      {"9.9;9.8\n10.0.*.*;10.1.0.3", "1", "10.0.3", false, false},
      {"9.9;9.8\n10.0.*.*;10.1.0.3", "1", "10.1.0.3", false, true},
      {"9.9|1.5\n", "1.5", "", true, false},
      {"9.9;1.5\r\n10.0.*.*;10.1.0.3", "1.5", "", false, false},
  };
  for (const auto& c : cases) {
    BuildConfig::appVersionStr = c.app;
    BuildConfig::LocalIP = c.address;
    server.serve("/ver.txt", c.text);
    run(std::make_shared<VerConfigStep>());
    waitUntil(finished);
    // Both flags are compared in each case, so the step must also take back what the case before
    // has set.
    EXPECT_EQ(BuildConfig::StartConfigKaoShi, c.reviews) << c.text << " " << c.address;
    EXPECT_EQ(BuildConfig::StartConfigCeshi, c.tests) << c.text << " " << c.address;
  }
  BuildConfig::LocalIP.clear();
}

TEST_F(Config, TheStartConfigurationNamesTheVersions) {
  // This flag makes the step ask for the file with "ceshi" in its name.
  BuildConfig::StartConfigCeshi = true;
  server.serve("/start_config_ceshi.txt",
               "codeVersion=TRUE\r\ncsvVersion=x\nluaVersion=12\r\n\r\nother=1\nlanguage=en=2\r\n \t\n");
  run(std::make_shared<StartConfigStep>());
  waitUntil(finished);
  EXPECT_EQ(StartConfig::codeVersion, 1);
  // "x" is no number and gives 0. A key without a variable of its own, such as "other", is still
  // found through Value().
  EXPECT_EQ(StartConfig::csvVersion, 0);
  EXPECT_EQ(StartConfig::luaVersion, 12);
  EXPECT_EQ(StartConfig::language, "en");
  EXPECT_EQ(StartConfig::Value("other"), "1");
  EXPECT_TRUE(StartConfig::loadedConfig);
}

TEST_F(Config, OneGoodSourceIsEnough) {
  // No source has both files in order: the first has no version file and a login page as its
  // configuration, the second an empty version file, the third a good version file but no
  // configuration.
  GlobalConfigIP::s_sourceAddress = {"http://127.0.0.1:80/a", "http://127.0.0.1:80/b", "http://127.0.0.1:80/c"};
  server.serve("/c/ver.txt", "9");
  server.serve("/b/ver.txt", "");
  server.serve("/a/start_config.txt", "<html>Please log in to this network.</html>");
  // The delay makes the one good answer the last, so the bad ones before it must not decide.
  server.on("/b/start_config.txt", [](const Request&) { return Answer{.body = "luaVersion=7", .delay = 0.2}; });
  // Reads either with the real version step in the queue or with a step that stands for it and is
  // done at once. The queue is used again, so it is emptied and its end is watched anew.
  const auto read = [this](bool bothAtOnce) {
    StartConfig::luaVersion = 0;
    finished = false;
    queue.Clear();
    queue.OnComplete = [this] { finished = true; };
    if (bothAtOnce)
      queue.AddCommand("ver", std::make_shared<VerConfigStep>(), InitProcessStep::silent);
    else
      queue.AddCommand("", std::make_shared<Done>(eInitStep::VerConfigStep), InitProcessStep::silent);
    queue.AddCommand("start", std::make_shared<StartConfigStep>(), InitProcessStep::silent);
    queue.DoCommand();
  };
  for (const bool bothAtOnce : {true, false}) {
    read(bothAtOnce);
    waitUntil(finished);
    EXPECT_EQ(StartConfig::luaVersion, 7);
    EXPECT_FALSE(FirstAlert::Instance());
  }
  server.serve("/b/start_config.txt", "<html>");
  server.serve("/c/start_config.txt", "<html>");
  read(true);
  // With no good configuration left the player gets the dialog, here with code 1003.
  EXPECT_TRUE(dialog().ends_with("错误码：1003"));
  StartConfig::luaVersion = 0;
}

TEST_F(Config, WithoutUpdatesNothingIsAsked) {
  BuildConfig::fuhua = false;
  run(std::make_shared<VerConfigStep>());
  // Checked without waiting: with updates off, both steps end inside run(), and the configuration
  // still counts as loaded.
  EXPECT_TRUE(finished);
  run(std::make_shared<StartConfigStep>());
  EXPECT_TRUE(finished && StartConfig::loadedConfig);
  EXPECT_TRUE(server.requests().empty());
}

// --- Skins

struct SkinFile {
  std::string key;
  int32_t version;
};
// Writes a list as the reader expects it. Nothing in the stream names a field, so the order of
// these calls is the format and has to change together with the reader.
std::string skinList(const std::vector<SkinFile>& files) {
  KerrowStream list(Bytes(), false);
  list.WriteString("skins");
  list.WriteInt(1);
  list.WriteInt(2);
  for (const char* text : {"2001", "blue", "12001", "red"}) list.WriteString(text);
  list.WriteInt(int32_t(files.size()));
  for (const SkinFile& file : files) {
    list.WriteString(file.key);
    list.WriteString("md5");
    list.WriteInt(file.version);
  }
  const Bytes bytes = list.PopBuffer();
  return {bytes.begin(), bytes.end()};
}

TEST_F(Config, SkinsComeByListAndVersion) {
  auto& skins = SkinSingleton::Instance();
  const std::string cache = BuildConfig::GetWritePath() + "/zoket/";
  int32_t updated = 0;
  // Counts the answers instead of setting a flag, so that the second and third update can't take
  // an earlier answer for their own.
  const auto update = [&](int32_t version) {
    const int32_t before = updated;
    skins.UpdateSkinVersion(version, [&](int32_t) { ++updated; }, {});
    EXPECT_TRUE(waitFor([&] { return updated > before; }));
  };
  server.serve("/zoket/skin_3.bytes", skinList({{"blue/a/b.png", 4}, {"blue/c.png", 1}, {"red/a/b.png", 9}}));
  server.serve("/zoket/skin_4.bytes", skinList({{"blue/a/b.png", 5}, {"blue/c.png", 1}}));
  skins.init("2001");
  EXPECT_TRUE(folderExists(cache));
  // Before a list has come there is no version to build an address from, so the path is empty.
  EXPECT_EQ(skins.GetResSkinPathLocalOrUrl("a/b.png"), "");
  update(3);
  EXPECT_EQ(skins.GetSkinName(), "blue");
  // The version goes in front of the extension: "a/b.png" at version 4 in the skin "blue" is
  // blue/a/b_4.png.
  EXPECT_EQ(skins.GetResSkinPathLocalOrUrl("a/b.png"), "http://127.0.0.1:80/zoket/blue/a/b_4.png");

  server.serve("/zoket/blue/a/b_4.png", readText("assets/resources/start/bar_thumb.png"));
  server.serve("/zoket/blue/c_1.png", readText("assets/resources/start/bar_thumb.png"));
  int pictures = 0;
  // A picture counts once it could be decoded. The callback destroys the texture itself.
  const auto loaded = [&](const std::string&, Texture2D* texture) {
    pictures += texture != nullptr;
    destroyNow(texture);
  };
  EXPECT_FALSE(skins.LoadTexture("none.png", loaded));
  EXPECT_TRUE(skins.LoadTexture("a/b.png", loaded) && skins.LoadTexture("c.png", loaded));
  EXPECT_TRUE(waitFor([&] { return pictures == 2; }));
  // The same question now gives the path on the device, because the picture has been fetched.
  EXPECT_EQ(skins.GetResSkinPathLocalOrUrl("a/b.png"), cache + "blue/a/b_4.png");
  // An empty file still exists, so looking for the file alone wouldn't be enough to notice the
  // damage.
  replaceFile(cache + "blue/a/b_4.png", ByteView());
  EXPECT_TRUE(skins.LoadTexture("a/b.png", loaded));
  EXPECT_TRUE(waitFor([&] { return pictures == 3; })) << "a damaged file is fetched anew";

  update(4);
  EXPECT_EQ(skins.GetResVersion("a/b.png"), 5);
  // Version 5 makes the stored b_4.png useless and it is removed, while c.png is still at 1 and
  // needn't be fetched again.
  EXPECT_FALSE(fileExists(cache + "blue/a/b_4.png"));
  EXPECT_TRUE(fileExists(cache + "blue/c_1.png"));
  const size_t asked = server.requests().size();
  update(4);
  // The version is already in use, so the answer comes without a request.
  EXPECT_EQ(server.requests().size(), asked);
}

}  // namespace
