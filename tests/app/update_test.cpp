// Updates of scripts and code, and what players are told when the start fails.
#include "app/config/CodeLoader.h"
#include "app/startscreens/FirstLogoView.h"
#include "app/startup/CodeSteps.h"
#include "app/startup/ConfigSteps.h"
#include "app/startup/HotCheckStep.h"
#include "app/startup/LuaSteps.h"
#include "core/streams/CryptoUtils.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/app/loop.h"
#include "platform/app/program.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "shelf/app/ExtraSteps.h"
#include "tests/app/start_world.h"
#include "tests/rounds.h"

using namespace client;

namespace {

using Files = std::map<std::string, std::string>;  // path to text

// A player whose installation has scripts of version 5 meets a server that announces 9. Tests run
// single steps of the update against it and compare the scripts that get loaded, the noted version
// and the requests made.
class Updates : public StartWorld {
 protected:
  Updates() {
    LuaFileUtils::allLuaFile.clear();
    StartConfig::luaVersion = 9;
    StartConfig::tarvicVersion = StartConfig::codeVersion = StartConfig::skinVersion = 3;
    BuildConfig::_luaVersion = 5;
    BuildConfig::isTarvic = true;
    server.serve("/ver.txt", "9.9");
    server.serve("/start_config.txt", "skinVersion=3\nluaVersion=9\ncodeMd5=" + md5(ByteView("module")));
    // The skin step gets through with these bytes. It asks the player only when the file can't be
    // had, as the table of failures shows.
    server.serve("/zoket/skin_3.bytes", "damaged");
    publish(full);
    replaceFile(home.path + "/installed/origin_lua64.zip", pack(old));
  }
  ~Updates() override {
    LuaFileUtils::allLuaFile.clear();
    // Drops the callbacks that tests have set; some of them refer to a test's local variables.
    codeLoader() = {};
    StartConfig::luaVersion = StartConfig::tarvicVersion = StartConfig::codeVersion = StartConfig::skinVersion = 0;
    BuildConfig::_luaVersion = BuildConfig::_tarvicVersion = BuildConfig::_codeVersion = 0;
  }

  Bytes pack(const Files& files, bool scramble = true) {
    const std::string source = home.path + "/source", to = home.path + "/pack.zip";
    // The folder is used for each pack, so files of the one before must go or they would be packed
    // too.
    deleteFolder(source);
    for (const auto& [path, text] : files) replaceFile(source + "/" + path, text);
    LuaLZ4Helper::LZ4Directory(source, to, 1, scramble);
    return readFile(to);
  }
  static std::string text(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
  // Version 9: as a whole, and as what has changed since 5.
  void publish(const Files& all) {
    const Bytes whole = pack(all);
    std::string paths;
    // The changes from 5 to 9 hold b and d and can't say that c is gone. This list names a, b and
    // d, and so tells the merge to leave c out.
    for (const auto& [path, text] : all) paths += path + "\n";
    server.serve("/LuaDiff64_0to9.zip", text(whole));
    server.serve("/LuaDiff64_0to9.txt", paths);
    server.serve("/LuaDiff64_5to9.zip", text(pack(diff)));
    // Only the whole pack's sum is compared, with what the changes make of the old one.
    server.serve("/version_list_64_9.txt", "0 9 100 " + md5(whole) + "\n5 9 10 old\nbad line\n0 9 1 twice\n");
  }

  void firstUnpack() {
    run(std::make_shared<LuaFirstUnPackStep>());
    // There is no wait, because this step does its work inside run().
    ASSERT_TRUE(finished);
  }
  void update() {
    // Empties the table first, so that scripts() shows what this update has loaded and nothing
    // older.
    LuaFileUtils::allLuaFile.clear();
    run(std::make_shared<LuaDiffJinHuaExStep>());
    waitUntil(finished);
  }
  // All scripts as they would run.
  static Files scripts() {
    Files files;
    // Each script is copied, since the decryption works in place and the loaded ones must stay
    // scrambled.
    for (auto [key, script] : LuaFileUtils::allLuaFile) {
      CryptoUtils::DecryptSimple(script);
      files[key] = text(script);
    }
    return files;
  }
  size_t asked(const std::string& path) const {
    size_t n = 0;
    // Compares beginnings, so "/tarvicDiff" counts the packages of every version.
    // "/LuaDiff64_0to9" without an ending would count both the pack and its list of paths.
    for (const auto& request : server.requests()) n += request.path.starts_with(path);
    return n;
  }

  // From old to full, a stays, b changes, c goes and d is new. A script's key is its path without
  // "Scripts/" and ".lua", so c/c.lua becomes "c/c".
  const Files old{{"Scripts/a.lua", "a1"}, {"Scripts/b.lua", "b1"}, {"Scripts/c/c.lua", "c1"}};
  const Files diff{{"Scripts/b.lua", "b2"}, {"Scripts/d.lua", "d2"}};
  const Files full{{"Scripts/a.lua", "a1"}, {"Scripts/b.lua", "b2"}, {"Scripts/d.lua", "d2"}};
  const Files fullScripts{{"a", "a1"}, {"b", "b2"}, {"d", "d2"}};
};

TEST_F(Updates, ChangedScriptsAreMergedIntoThePack) {
  firstUnpack();
  EXPECT_EQ(BuildConfig::luaVersion(), 5);
  update();
  EXPECT_EQ(scripts(), fullScripts);
  EXPECT_EQ(BuildConfig::luaVersion(), 9);
  // The small package was enough: merged with the old pack, it gave the sum that the server names
  // for the whole.
  EXPECT_EQ(asked("/LuaDiff64_5to9"), 1u);
  EXPECT_EQ(asked("/LuaDiff64_0to9.zip"), 0u);

  // The next start takes what is there.
  const size_t before = server.requests().size();
  firstUnpack();
  update();
  EXPECT_EQ(scripts(), fullScripts);
  // Version 9 is noted and the pack is in place, so this start needs no request at all.
  EXPECT_EQ(server.requests().size(), before);
}

TEST_F(Updates, APackThatIsNotTheServersIsReplaced) {
  firstUnpack();
  // Somebody else's pack, to which the changes don't fit.
  replaceFile(LuaDiffHelper::PackPath(), pack({{"Scripts/a.lua", "other"}}));
  update();
  EXPECT_EQ(scripts(), fullScripts);
  // The merge with a foreign pack gives another sum, and the whole pack is fetched instead.
  EXPECT_EQ(asked("/LuaDiff64_0to9.zip"), 1u);

  // Damaged after the update: the list is known.
  replaceFile(LuaDiffHelper::PackPath(), ByteView("damaged"));
  const size_t before = server.requests().size();
  update();
  EXPECT_EQ(scripts(), fullScripts);
  EXPECT_EQ(asked("/LuaDiff64_0to9.zip"), 2u);
  // The one further request is the pack itself. The list was kept on the device from the first
  // update and isn't asked for again.
  EXPECT_EQ(server.requests().size(), before + 1);
}

// Whoever never had an update has no list, and would be told at every start to start anew.
TEST_F(Updates, ADamagedCopyOfTheInstallationsPackIsMadeAnew) {
  firstUnpack();
  // A sound pack that differs from the installation's may hold later updates, so unpacking must
  // not write over it.
  const Bytes own = pack({{"Scripts/a.lua", "the player's"}});
  replaceFile(LuaDiffHelper::PackPath(), own);
  firstUnpack();
  EXPECT_EQ(readFile(LuaDiffHelper::PackPath()), own) << "it is copied once";
  // Pairs of what the pack holds and which version is announced. None is later than the player's
  // own 5, so there is nothing to download and the installation's pack has to do.
  for (const auto& [damaged, announced] : {std::pair("", 5), {"damaged", 5}, {"", 3}, {"damaged", 3}, {"gone", 0}}) {
    StartConfig::luaVersion = announced;
    BuildConfig::_luaVersion = 5;
    replaceFile(LuaDiffHelper::PackPath(), ByteView(damaged));
    if (announced == 0) deleteFile(LuaDiffHelper::PackPath());  // and the server has none
    firstUnpack();
    update();
    EXPECT_EQ(scripts(), (Files{{"a", "a1"}, {"b", "b1"}, {"c/c", "c1"}}));
  }
}

// The program may die at any moment. What it had written until then must do for the next start.
TEST_F(Updates, SurvivesItsEnd) {
  firstUnpack();
  const Bytes before = readFile(LuaDiffHelper::PackPath());
  // The answer comes slowly, so that the queue is cleared in the middle of the download. The old
  // pack and its version must both be untouched afterwards.
  server.on("/LuaDiff64_5to9.zip", [&](const Request&) { return Answer{.body = std::string(1000, 'x'), .pause = 20}; });
  run(std::make_shared<LuaDiffJinHuaExStep>());
  ASSERT_TRUE(waitFor([&] { return asked("/LuaDiff64_5to9.zip") == 1; }));
  queue.Clear();
  FirstMeet::Unload();
  EXPECT_EQ(readFile(LuaDiffHelper::PackPath()), before);
  EXPECT_EQ(BuildConfig::luaVersion(), 5);

  // The pack was replaced, but its version not noted.
  publish(full);
  firstUnpack();
  replaceFile(LuaDiffHelper::PackPath(), pack(full));
  update();
  EXPECT_EQ(scripts(), fullScripts);

  // A server that has gone back: the pack stays until there is a later one.
  StartConfig::luaVersion = 7;
  update();
  EXPECT_EQ(scripts(), fullScripts);
  // The lower number is noted although the scripts stay. When 9 is announced again it therefore
  // counts as new, and the list is fetched once more.
  EXPECT_EQ(BuildConfig::luaVersion(), 7);
  const size_t lists = asked("/version_list_64_9.txt");
  StartConfig::luaVersion = 9;
  update();
  EXPECT_EQ(scripts(), fullScripts);
  EXPECT_EQ(BuildConfig::luaVersion(), 9);
  EXPECT_EQ(asked("/version_list_64_9.txt"), lists + 1);

  // The pack is gone although it was unpacked once.
  deleteFile(LuaDiffHelper::PackPath());
  // With this off, the update takes what is on the device: the version stays 5 although 9 is
  // announced.
  BuildConfig::fuhua = false;
  BuildConfig::_luaVersion = 5;
  firstUnpack();
  update();
  EXPECT_EQ(scripts(), (Files{{"a", "a1"}, {"b", "b1"}, {"c/c", "c1"}}));
  EXPECT_EQ(BuildConfig::luaVersion(), 5);
}

// A player whose operator releases scripts, takes some back and makes new installations, while servers fail, files are
// damaged and the game is killed. His scripts are always those of one release, never a mixture; and the next release
// brings him those of a new player.
struct ScriptHistory {
  // Announcing an older release leaves the later ones in here, but the next release() drops those
  // from its number on. One number can so stand for different scripts in the course of a round.
  std::map<int32_t, Files> known;  // releases, as the server knows them
  std::vector<Files> ever;         // as they run
  int32_t announced = 0, highest = 0, installed = 0;
  int32_t told = 0;  // the number that he has heard last, or that his installation has
  int texts = 0;
};

TEST_F(Updates, BringTheScriptsOfAFreshPlayer) {
  // Refuses answers with status 500, Damages sends other bytes, and Cuts announces the full length
  // but sends half.
  enum Mood { Well, Refuses, Damages, Cuts };
  forRounds(8, [this](Round& round) {
    const auto mood = std::make_shared<std::atomic<Mood>>(Well);  // outlives the round
    ScriptHistory h;
    const auto serve = [&](const std::string& path, const std::string& file) {
      server.on(path, [=](const Request&) {
        Answer answer{.status = *mood == Refuses ? 500 : 200, .body = file};
        if (*mood == Damages) answer.body = "damaged";
        if (*mood == Cuts) answer.announced = int64_t(file.size()), answer.body.resize(file.size() / 2);
        return answer;
      });
    };
    const auto running = [](const Files& files) {
      Files run;
      // "Scripts/" has 8 characters and the names here have one letter, so "Scripts/b.lua" gives
      // the key "b".
      for (const auto& [path, script] : files) run[path.substr(8, 1)] = script;
      return run;
    };
    const auto announce = [&](int32_t number) {
      h.announced = number;
      const std::string to = "to" + toText(number);
      const Files& all = h.known.at(number);
      const Bytes whole = pack(all);
      std::string paths, list = "0 " + toText(number) + " 100 " + md5(whole) + "\n";
      for (const auto& [path, script] : all) paths += path + "\n";
      // Every earlier release gets a package of what has changed or come since.
      for (const auto& [from, old] : h.known) {
        Files changed;
        for (const auto& [path, script] : all)
          if (const auto before = old.find(path); before == old.end() || before->second != script)
            changed[path] = script;
        // If scripts have only gone, there is nothing to pack. The list then has no line for that
        // step, and the player has to take the whole pack.
        if (from >= number || changed.empty()) continue;
        const Bytes changes = pack(changed);
        serve("/LuaDiff64_" + toText(from) + to + ".zip", text(changes));
        list += toText(from) + " " + toText(number) + " 100 " + md5(changes) + "\n";
      }
      serve("/LuaDiff64_0" + to + ".zip", text(whole));
      serve("/LuaDiff64_0" + to + ".txt", paths);
      serve("/version_list_64_" + toText(number) + ".txt", list);
    };
    const auto release = [&](int32_t number) {
      Files files = h.announced ? h.known.at(h.announced) : Files{{"Scripts/a.lua", "a"}};
      if (files.size() > 2 && round.maybe()) files.erase(files.begin());
      // The counter gives each script a text of its own, so scripts of two releases can't be
      // mistaken for one another.
      files["Scripts/" + std::string(1, char('a' + round.below(5))) + ".lua"] = toText(++h.texts);
      // After a release was taken back, the next number may have been in use before with other
      // scripts. Those releases are dropped, so that no changes are offered from them.
      h.known.erase(h.known.lower_bound(number), h.known.end());
      h.known[number] = files;
      h.ever.push_back(running(files));
      h.highest = std::max(h.highest, number);
      announce(number);
    };
    const auto install = [&] {
      if (h.installed != h.announced) h.told = std::max(h.told, h.announced);
      h.installed = h.announced;
      replaceFile(home.path + "/installed/origin_lua64.zip", pack(h.known.at(h.announced)));
      // begin() loads the build configuration from this file, which is how the player's side
      // learns the version of its installation.
      replaceFile(home.path + "/installed/buildconfig.txt",
                  "hotload=true\nisInnerNet=true\ncdnIpAddress=127.0.0.1\n"
                  "luaVersion=" +
                      toText(h.installed));
    };
    // Until it has ended, or asks the player.
    const auto begin = [&] {
      // Does what a new process would: no scripts loaded, the configuration read from its file. It
      // returns while the update may still be running, so that a caller can interrupt it.
      LuaFileUtils::allLuaFile.clear();
      BuildConfig::LoadConfig([] {});
      StartConfig::luaVersion = h.announced;
      firstUnpack();
      run(std::make_shared<LuaDiffJinHuaExStep>());
    };
    const auto kill = [&] {
      queue.Clear();
      FirstMeet::Unload();
      // Runs what was still queued for the main thread, so that nothing of the killed start
      // reaches the next one. Then the settings are taken from the file, as a new process would.
      frame([] { runMainQueue(); });
      SettingBridge::Reload();
    };
    const auto start = [&] {
      // The first dialog mends the server, so a further try has to succeed. Damage on the device
      // alone must not keep the player out.
      for (int tries = 0; tries < 3; ++tries) {
        begin();
        EXPECT_TRUE(waitFor([&] { return finished || FirstAlert::Instance(); }));
        if (finished) {
          // Whatever was damaged, the scripts have to be exactly those of one release that once
          // existed.
          EXPECT_TRUE(std::ranges::count(h.ever, scripts())) << testing::PrintToString(scripts());
          // Only a number above those heard before forces an update. With a number already heard,
          // the player may rightly keep the scripts that it stood for earlier.
          if (h.announced > h.told) EXPECT_EQ(scripts(), running(h.known.at(h.announced)));
          h.told = h.announced;
          return;
        }
        round.note("(" + FirstAlert::Instance()->Content() + ")");
        *mood = Well;
        kill();
      }
      ADD_FAILURE() << "he doesn't get into the game";
    };
    const std::string packPath = LuaDiffHelper::PackPath(),
                      listPath = BuildConfig::GetWritePath() + "/version_list_lua.txt";

    // Each round begins with a new player: no pack, no list, no noted version, nothing unpacked.
    for (const std::string& path : {packPath, listPath}) deleteFile(path);
    BuildConfig::CacheNewLuaCodeViersion(0);
    BuildConfig::SetLuaCodeUnPackStatus("0");
    release(1);
    if (round.maybe()) release(2);
    install();
    // An action that is listed several times comes up more often, so starts are the most frequent.
    for (int32_t left = round.below(20); left > 0; --left)
      round.step({{"start", start},
                  {"start", start},
                  {"start", start},
                  {"a start that is killed",
                   [&] {
                     // The start runs for up to 29 short frames, so the end hits it at different
                     // stages. It has heard the announced number even if it never got to the
                     // scripts.
                     begin();
                     h.told = std::max(h.told, h.announced);
                     for (int i = round.below(30); i > 0 && !finished; --i)
                       sleepFor(0.001), frame([] { runMainQueue(); });
                     kill();
                   }},
                  {"a release", [&] { release(h.announced + 1); }},
                  {"a release", [&] { release(h.announced + 1); }},
                  {"the last one is taken back", [&] { announce(h.known.begin()->first); }},
                  {"a new installation", install},
                  {"the server changes", [&] { *mood = Mood(round.below(4)); }},
                  {"the pack is damaged", [&] { replaceFile(packPath, round.oneOf<std::string>({"", "junk"})); }},
                  {"the pack is gone", [&] { deleteFile(packPath); }},
                  {"the list is gone", [&] { deleteFile(listPath); }},
                  {"the list is damaged", [&] { replaceFile(listPath, round.oneOf<std::string>({"", "junk"})); }},
                  {"the settings are gone", [&] {
                     // The noted version goes with the settings, and the player falls back to the
                     // number of his installation.
                     deleteFile(persistentFolder() + "/settings.a");
                     SettingBridge::Reload();
                     h.told = std::max(h.told, h.installed);
                   }}});
    *mood = Well;
    // This number has never been used, so the last start must bring exactly the newest scripts,
    // whatever happened before.
    release(h.highest + 1);
    start();
    EXPECT_EQ(scripts(), h.ever.back());
  });
}

// --- Every failure shows its dialog, and the next try succeeds.

struct Failure {
  // One row is a file that goes wrong and what the player reads. The step is held as a function
  // that makes it, so each row gets a new one.
  const char* what;
  std::shared_ptr<InitProcessStep> (*step)();
  const char *path, *answer;  // nullptr: the file is missing
  const char* dialog;
};
template <class Step>
std::shared_ptr<InitProcessStep> make() {
  return std::make_shared<Step>();
}

TEST_F(Updates, FailuresTellTheirCodeAndCanBeTriedAgain) {
  firstUnpack();
  const std::string patch = text(pack({{"lib/code.so", "code"}}, false));
  const std::string list = "version_list_3_" + CodeLoader::abi() + ".txt";
  const std::string package = "tarvicDiff_0to3_" + CodeLoader::abi() + ".zip";
  server.serve("/" + list, "0 3 10 " + md5(ByteView(patch)));
  server.serve("/" + package, patch);
  server.serve("/client_code_3.dll", "module");
  // Without callbacks the code steps end at once, as CodeStaysWhereThePlatformCannotReplaceIt
  // shows. With these they download and check, but nothing gets loaded.
  codeLoader().usePatchFolder = [](const std::string&, const std::string&) { return std::string(); };
  codeLoader().useModule = [](const std::string&) {};

  const std::string listPath = "/" + list, packagePath = "/" + package;
  // A number alone doesn't tell the step: 1002 stands for the start configuration after "错误码：" and
  // for the module after "errorCode：". The rows therefore compare the word and the number
  // together.
  const Failure failures[] = {
      {"version file", make<VerConfigStep>, "/ver.txt", nullptr, "错误码：1001"},
      {"empty version file", make<VerConfigStep>, "/ver.txt", "", "错误码：1001.1"},
      {"an empty second line", make<VerConfigStep>, "/ver.txt", "9.9;1.5\n", "错误码：1001.1"},
      {"start configuration", make<StartConfigStep>, "/start_config.txt", nullptr, "错误码：1002"},
      {"its form", make<StartConfigStep>, "/start_config.txt", "luaVersion=9\nnonsense", "错误码：1003"},
      {"its numbers", make<StartConfigStep>, "/start_config.txt", "luaVersion=9a", "错误码：1003"},
      {"skins", make<SkinConfigStep>, "/zoket/skin_3.bytes", nullptr, "errorCode：4003_1"},
      {"list of scripts", make<LuaDiffJinHuaExStep>, "/version_list_64_9.txt", nullptr, "errorCode：4001"},
      {"a list without a whole pack", make<LuaDiffJinHuaExStep>, "/version_list_64_9.txt", "5 9 1 0",
       "errorCode：4001"},
      {"paths of scripts", make<LuaDiffJinHuaExStep>, "/LuaDiff64_0to9.txt", nullptr, "errorCode：4003"},
      {"package of scripts", make<LuaDiffJinHuaExStep>, "/LuaDiff64_5to9.zip", nullptr, "errorCode：4002"},
      {"list of patches", make<TarvicDiffJinHuaStep>, listPath.c_str(), nullptr, "errorCode：4001"},
      {"patch", make<TarvicDiffJinHuaStep>, packagePath.c_str(), "other", "errorCode：4002"},
      {"size of the module", make<DllJinHuaStep>, "/client_code_3.dll", nullptr, "errorCode：1001"},
      {"module", make<DllJinHuaStep>, "/client_code_3.dll", "other", "errorCode：1002"},
  };
  // Fetches what the server answers at present. This has to happen before the file is broken, as
  // the same text is put back for the second try.
  const auto good = [this](const std::string& path) {
    HttpStream answer({.url = server.url(path)});
    answer.open();
    return text(answer.readAll());
  };
  for (const Failure& f : failures) {
    SCOPED_TRACE(f.what);
    // New code needs a new process, so steps for the module or for a package of this device's
    // architecture end in a restart. The others let the queue finish.
    const bool module = std::string_view(f.path).ends_with(".dll"),
               restarts = module || std::string_view(f.path).find(CodeLoader::abi()) != std::string_view::npos;
    BuildConfig::isTarvic = !module;
    // A row that has succeeded notes its version, and a later row with the same step would find
    // nothing to do. Versions and pack are therefore set back each time.
    for (const auto& key :
         {BuildConfig::tarvicVersionPrefsKey, BuildConfig::codeVersionPrefsKey, BuildConfig::cachSkinVerKey})
      SettingBridge::SetValue(key, "");
    BuildConfig::_tarvicVersion = BuildConfig::_codeVersion = BuildConfig::_skinVersion = 0;
    BuildConfig::CacheNewLuaCodeViersion(5);
    replaceFile(LuaDiffHelper::PackPath(), readFile(home.path + "/installed/origin_lua64.zip"));
    const std::string file = good(f.path);
    // An earlier row may have logged a restart, which would end the wait below too soon.
    console.clear();
    if (f.answer)
      server.serve(f.path, f.answer);
    else
      break_(f.path);
    run(f.step());
    EXPECT_TRUE(dialog().ends_with(f.dialog)) << FirstAlert::Instance();
    // Without a dialog, click() would have nothing to press.
    if (!FirstAlert::Instance()) continue;
    EXPECT_FALSE(finished);
    server.serve(f.path, file);
    click("btn_ok");
    EXPECT_TRUE(waitFor([&] { return finished || shown("plug-in: RestartApplication"); }));
    // A restart and a finished queue exclude each other: the step that asks for the restart must
    // not let the start go on.
    EXPECT_EQ(finished, !restarts);
    EXPECT_FALSE(FirstAlert::Instance());
  }
  // Rows with the same step share their files, so the results are looked at once, after the last
  // row.
  EXPECT_EQ(readText(BuildConfig::PatchFolder() + "lib/code.so"), "code");
  EXPECT_EQ(readText(BuildConfig::GetDllPath()), "module");
  EXPECT_EQ(BuildConfig::codeVersion(), 3);
}

// Whoever starts while something wrong is announced gets in as soon as it is mended.
TEST_F(Updates, ARetryReadsTheConfigurationAnew) {
  firstUnpack();
  // An empty configuration is accepted: the step ends and the configuration counts as loaded.
  server.serve("/start_config.txt", "");  // no version at all
  run(make<StartConfigStep>());
  waitUntil(finished);
  EXPECT_TRUE(StartConfig::loadedConfig);

  // The server has no list for 99. Repeating the same request could never help, so the retry has
  // to read the configuration again to learn of version 9.
  StartConfig::luaVersion = 99;
  run(make<LuaDiffJinHuaExStep>());
  EXPECT_TRUE(dialog().ends_with("errorCode：4001"));
  server.serve("/start_config.txt", "luaVersion=9\nskinVersion=3");
  click("btn_ok");
  waitUntil(finished);
  EXPECT_EQ(scripts(), fullScripts);

  // The line end makes this text differ from the one before. With the same text a retry repeats
  // just the part that failed, and skinVersion would stay 99.
  server.serve("/start_config.txt", "luaVersion=9\nskinVersion=3\n");
  StartConfig::skinVersion = 99;
  run(make<SkinConfigStep>());
  EXPECT_TRUE(dialog().ends_with("errorCode：4003_1"));
  click("btn_ok");
  waitUntil(finished);

  deleteFile(LuaDiffHelper::PackPath());
  // Here the list is at fault and not the pack. The retry must fetch the list again too, since by
  // the old sum even the right pack would be refused.
  server.serve("/version_list_64_9.txt", "0 9 100 " + md5(ByteView("another package")));
  run(make<LuaDiffJinHuaExStep>());
  EXPECT_TRUE(dialog().ends_with("errorCode：4002"));
  publish(full);
  click("btn_ok");
  waitUntil(finished);
}

TEST_F(Updates, AStepThatFailsAgainAsksAgain) {
  struct Unlucky : InitProcessStep {
    int tries = 0;
    void Start() override {
      // An exception out of Start becomes a dialog that ends with its text. Each click starts the
      // same object again, so tries goes on counting, and the fourth Start, inside the third
      // click, finishes.
      if (++tries < 4) throw IoError("no space left");
      Finish();
    }
  };
  run(std::make_shared<Unlucky>());
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(dialog().ends_with("no space left"));
    click("btn_ok");
  }
  EXPECT_TRUE(finished);
  EXPECT_FALSE(FirstAlert::Instance());
}

// With the configuration as it was, or out of reach, the part that has failed is done once more, and no other.
TEST_F(Updates, ARetryDoesTheSameAgain) {
  firstUnpack();
  // The configuration has to be loaded once, so that the retry can find it unchanged.
  run(make<StartConfigStep>());
  waitUntil(finished);
  for (const bool reachable : {true, false}) {
    // Without a pack there is nothing to merge changes into, so the step needs the whole one.
    deleteFile(LuaDiffHelper::PackPath());
    BuildConfig::CacheNewLuaCodeViersion(5);
    const std::string package = "/LuaDiff64_0to9.zip";
    break_(package);
    run(make<LuaDiffJinHuaExStep>());
    EXPECT_TRUE(dialog().ends_with("errorCode：4002"));
    publish(full);
    // In the second round the retry can't read the configuration at all, and it must go on with
    // what it has.
    if (!reachable) break_("/ver.txt"), break_("/start_config.txt");
    const size_t lists = asked("/version_list"), paths = asked("/LuaDiff64_0to9.txt"), packages = asked(package);
    click("btn_ok");
    waitUntil(finished);
    EXPECT_FALSE(FirstAlert::Instance());
    // Neither the list nor the paths are fetched again; the package that had failed is asked for
    // once more.
    EXPECT_EQ(asked("/version_list") + asked("/LuaDiff64_0to9.txt"), lists + paths);
    EXPECT_EQ(asked(package), packages + 1);
  }
}

// The usual start configuration comes while ver.txt is on its way; where that names another one, it isn't used.
TEST_F(Updates, BothConfigurationsAreAskedForAtOnce) {
  server.serve("/start_config_ceshi.txt", "luaVersion=7");
  // With "9.9;1" another start configuration is chosen, which names version 7.
  for (const auto& [groups, version] : {std::pair("9.9", 9), {"9.9;1", 7}}) {
    server.serve("/ver.txt", groups);
    const size_t before = asked("/start_config.txt");
    finished = false;
    // run() would put an empty step in the place of VerConfigStep, so both real steps are queued
    // by hand here.
    queue.Clear();
    queue.OnComplete = [this] { finished = true; };
    queue.AddCommand("ver", make<VerConfigStep>(), InitProcessStep::silent);
    queue.AddCommand("start", make<StartConfigStep>(), InitProcessStep::silent);
    queue.DoCommand();
    waitUntil(finished);
    EXPECT_EQ(StartConfig::luaVersion, version);
    // The usual file is requested once in either case, even where its answer is then dropped. The
    // count doesn't take in the other file, "/start_config_ceshi.txt", since its name departs
    // after "config".
    EXPECT_EQ(asked("/start_config.txt"), before + 1);
  }
}

// Scripts ask for one each time they have lost the game's server.
TEST_F(Updates, ANewCheckTakesThePlaceOfTheLast) {
  FirstMeet& screen = FirstMeet::Instance();
  const auto dialogs = [&] { return screen.object().getAllInChildren<FirstAlert>(true).size(); };
  for (int i = 0; i < 2; ++i) {
    break_("/ver.txt");
    screen.ReCheckJinHua();
    // The new check must take away the dialog of the one before at once, not when its own result
    // is there.
    EXPECT_EQ(dialogs(), 0u);
    EXPECT_TRUE(waitFor([&] { return dialogs() > 0; }));
  }
  // The start configuration of the one comes while the next one waits for ver.txt.
  server.serve("/ver.txt", "9.9");
  server.on("/start_config.txt", [](const Request&) { return Answer{.body = "luaVersion=9", .delay = 0.3}; });
  screen.ReCheckJinHua();
  // The first check has to be past ver.txt before the slower answer is set up; otherwise it would
  // wait for that itself.
  EXPECT_TRUE(waitFor([&] { return shown("VerConfigStep Finish"); }));
  server.on("/ver.txt", [](const Request&) { return Answer{.body = "9.9", .delay = 0.6}; });
  screen.ReCheckJinHua();
  EXPECT_TRUE(waitFor([&] { return dialogs() > 0; }));
  EXPECT_TRUE(FirstAlert::Instance()->Content().starts_with("发现了新的更新内容"));
  // Had the first check gone on with its late answer, there could be a second dialog.
  EXPECT_EQ(dialogs(), 1u);
}

TEST_F(Updates, ARefusedCertificateIsNamed) {
  LocalServer other("content.example");
  BuildConfig::ZLUrl = "https://content.example:443";
  // Leads the https address to the second local server. Its certificate isn't one that the client
  // accepts, and the player is told so instead of reading of a missing file.
  setSetting("connect", "content.example:443 > 127.0.0.1:" + std::to_string(other.port()));
  run(make<VerConfigStep>());
  EXPECT_EQ(dialog(), "无法确认服务器的身份，它的证书不可信，请更换网络后重试。\n错误码：1001");
}

TEST_F(Updates, CodeStaysWhereThePlatformCannotReplaceIt) {
  // No callback is set, so each of the three steps ends inside run() without a request and the
  // start goes on.
  for (const auto& step : {make<TarvicDiffJinHuaStep>(), make<DllJinHuaStep>(), make<DllHotCheckStep>()}) {
    run(step);
    EXPECT_TRUE(finished);
  }
  EXPECT_TRUE(server.requests().empty());
  EXPECT_TRUE(shown("the setting \"codeUpdates\" is off"));
}

TEST_F(Updates, CodeComesOnlyFromServersThatCanBeTrusted) {
  // https is accepted for any host, plain http just for the device itself.
  for (const char* url : {"https://cdn.example:443/a", "http://127.0.0.1:80/a", "http://localhost"})
    EXPECT_TRUE(CodeLoader::Trusts(url)) << url;
  for (const char* url :
       {"http://10.0.0.1:80/a", "http://127.0.0.1.example/", "http://127.0.0.1:80@evil.example/",
        "http://127.a.b.example/", "http://127.0.0.256/", "http://127.0.0.-1/", "ftp://127.0.0.1/", ""})
    EXPECT_FALSE(CodeLoader::Trusts(url)) << url;
  codeLoader().usePatchFolder = [](const std::string&, const std::string&) { return std::string(); };
  BuildConfig::CdnUrl = "http://10.0.0.1:80";
  run(make<TarvicDiffJinHuaStep>());
  // The step ends instead of asking the player, so the game starts with the code it has.
  EXPECT_TRUE(finished && shown("only taken over https"));
}

TEST_F(Updates, CodeThatIsTakenBackGoes) {
  bool dropped = false;
  codeLoader().usePatchFolder = [](const std::string&, const std::string&) { return std::string(); };
  codeLoader().isPatchComplete = [] { return true; };
  codeLoader().reset = [&] { dropped = true; };
  replaceFile(BuildConfig::PatchFolder() + "client", "one that crashes at each login");
  // The device has patch 4 while 3 is announced. The step removes the patch and restarts, so that
  // the removed code doesn't go on running.
  BuildConfig::CacheNewTarvicViersion(4);
  StartConfig::content = "tarvic_code_v=3";
  run(make<TarvicDiffJinHuaStep>());
  EXPECT_TRUE(dropped);
  EXPECT_FALSE(folderExists(BuildConfig::PatchFolder()));
  EXPECT_TRUE(waitFor([&] { return shown("plug-in: RestartApplication"); }));
}

TEST_F(Updates, AnUntrustedHostCannotSendTheRequestOnToATrustedOne) {
  codeLoader().usePatchFolder = [](const std::string&, const std::string&) { return std::string(); };
  BuildConfig::cdnIpAddressList = {"127.0.0.1", "10.0.0.1"};
  // Both addresses lead to the same server, so one handler sees the requests to either. The first
  // gets a 404, which sends the step on to the next address, and that one answers with a redirect.
  setSetting("connect", setting("connect") + ", 10.0.0.1:80 > 127.0.0.1:" + std::to_string(server.port()));
  server.on("/version_list_3_" + CodeLoader::abi() + ".txt", [tries = std::make_shared<int>()](const Request&) {
    return (*tries)++ == 0 ? Answer{.status = 404}
                           : Answer{.status = 302, .headers = {"Location: http://127.0.0.1:80/forged.txt"}};
  });
  server.serve("/forged.txt", "0 3 10 " + md5(ByteView("forged")));
  run(make<TarvicDiffJinHuaStep>());
  EXPECT_TRUE(dialog().ends_with("errorCode：4001"));
  // The redirect was followed, but the list it led to was not used: the step reports 4001 and asks
  // for no package.
  EXPECT_EQ(asked("/forged.txt"), 1u);
  EXPECT_EQ(asked("/tarvicDiff"), 0u);
}

TEST_F(Updates, ALibraryAndItsMetadataAreReplacedTogether) {
  setSetting("folders.data", home.path + "/data");
  const std::string library = CodeLoader::LibraryPath(), metadata = CodeLoader::MetaDataPath();
  replaceFile(library, "old");
  BuildConfig::isTarvic = false;
  // A library is replaced as a file, so no module may be handed over. Setting the callback is
  // still needed, as it lets the step work at all.
  codeLoader().useModule = [](const std::string&) { ADD_FAILURE(); };
  StartConfig::content = "codeMd5=" + md5(ByteView("new")) + "\ncodeMetaMd5=" + md5(ByteView("facts"));
  // The retry may read the configuration again and must find the same sums there.
  server.serve("/start_config.txt", StartConfig::content);
  server.serve("/client_library_3.dll", "new");
  server.serve("/client_metadata_3.dat", "other");
  // A folder of that name stands in the way of the file. The first try fails at the sum of the
  // metadata with 1004, the second at writing it with 1005, and both must leave the old library in
  // place.
  makeFolders(metadata);  // no file can be written there

  run(make<DllJinHuaStep>());
  ASSERT_TRUE(dialog().ends_with("errorCode：1004"));
  server.serve("/client_metadata_3.dat", "facts");
  click("btn_ok");
  ASSERT_TRUE(dialog().ends_with("errorCode：1005"));
  EXPECT_EQ(readText(library), "old");
  EXPECT_EQ(BuildConfig::codeVersion(), 0);

  FirstMeet::Unload();
  deleteFolder(metadata);
  run(make<DllJinHuaStep>());
  EXPECT_TRUE(waitFor([&] { return shown("plug-in: RestartApplication"); }));
  // Library and metadata are new, and the old library is kept beside them with "_0" at the end.
  // The next start deletes it.
  EXPECT_EQ(readText(library) + readText(metadata) + readText(library + "_0"), "newfactsold");

  run(make<DllJinHuaStep>());  // the next start
  EXPECT_TRUE(finished);
  EXPECT_FALSE(fileExists(library + "_0"));
  setSetting("folders.data", "");
}

TEST_F(Updates, APackedModuleRunsAtTheNextStartUnlessItIsChanged) {
  const std::string archive = text(pack({{"client_code.dll", "no program"}}, false));
  server.serve("/client_code_3.zip", archive);
  StartConfig::content = "codeZipMd5=" + md5(ByteView(archive));
  setSetting("folders.data", home.path + "/data");
  setSetting("codeUpdates", "true");
  // An argument list without arguments, which is just the closing null.
  char* arguments[] = {nullptr};
  startCodeLoader(arguments);
  run(make<DllZipHotLoaderStep>());
  EXPECT_TRUE(waitFor([&] { return BuildConfig::codeVersion() == 3; }));
  // replacement() names the module while the file is as the step stored it. Once the file is
  // changed it gives nothing, and the next startCodeLoader deletes the file.
  EXPECT_EQ(replacement(), BuildConfig::GetDllPath());

  replaceFile(BuildConfig::GetDllPath(), "another");
  EXPECT_EQ(replacement(), "");
  startCodeLoader(arguments);
  EXPECT_FALSE(fileExists(BuildConfig::GetDllPath()));
  setSetting("folders.data", "");
  setSetting("codeUpdates", "");
}

TEST_F(Updates, TheDevicesAddressComesFromTheFirstServiceThatKnowsIt) {
  // The first service's answer isn't accepted, the second is broken and the third has no file yet,
  // so the step runs out of services and asks.
  server.serve("/a", "10.0.0.0");
  break_("/b");
  setSetting("services.publicIp", server.url("/a") + "|" + server.url("/b") + "|" + server.url("/c"));
  run(make<InitLoaclIpStep>());
  EXPECT_TRUE(dialog().ends_with("错误码：1003"));
  server.serve("/c", "you are 256.1.1.1\n");
  click("btn_ok");
  waitUntil(finished);
  // 256 is too large for a part of an address, so the search goes on one character later and finds
  // 56.1.1.1. The exchange empties the shared field for later tests.
  EXPECT_EQ(std::exchange(BuildConfig::LocalIP, ""), "56.1.1.1");
  setSetting("services.publicIp", "");
}

TEST_F(Updates, TheLogoStepEndsAndTakesItsViewAway) {
  run(make<InitLogoMovieStep>());
  // Each look at finished first runs the media slot by hand, since the film needs it to get on.
  EXPECT_TRUE(waitFor([&] { return frameSlots().media(), finished; }));
  EXPECT_FALSE(FirstLogoView::Instance() || FirstLogoView::onFinish);
}

TEST_F(Updates, TheReviewPeriodIsASetting) {
  // A date that can't be read, or none, means no review period.
  for (const auto& [end, reviewing] : {std::pair("2999-1-1", true), {"soon", false}, {"", false}}) {
    setSetting("package.reviewEnd", end);
    // Forgets the answer worked out before, or the new setting would have no effect.
    StartConfig::_isInKaoShiTime = -1;
    EXPECT_EQ(StartConfig::InKaoShiTime(), reviewing) << end;
    // A time of zero lies before any such end, but it comes from a clock that isn't set and must
    // not count as the review period.
    EXPECT_FALSE(StartConfig::InKaoShiTimeAt({})) << "a clock that has lost its time";
  }
}

TEST_F(Updates, NewerScriptsAskForANewStart) {
  // The noted version equals the announced 9, so the check ends quietly. With 8 it asks.
  BuildConfig::CacheNewLuaCodeViersion(9);
  run(std::make_shared<LuaHotCheckStep>());
  EXPECT_TRUE(finished);
  BuildConfig::CacheNewLuaCodeViersion(8);
  run(std::make_shared<LuaHotCheckStep>());
  EXPECT_TRUE(dialog().starts_with("发现了新的更新内容"));
  click("btn_ok");
  frame();
  // The restart comes some time after the click, not within the next frame. The step never
  // finishes, so nothing behind it starts in the meantime.
  EXPECT_FALSE(shown("plug-in: RestartApplication"));
  EXPECT_TRUE(waitFor([&] { return shown("plug-in: RestartApplication"); }));
  EXPECT_FALSE(finished);
}

}  // namespace
