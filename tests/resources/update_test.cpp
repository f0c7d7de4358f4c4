/*
 * Runs the client's resource updates against a local server and looks at what is on disk and in
 * memory afterwards. A test describes resources as table rows, packs rows and files into packets,
 * publishes them with a version list, and then lets the version manager check, download, install
 * or repair. Answers come through callbacks that write into strings, and the tests wait until such
 * a string is no longer empty. An update works from the check before it, so the check comes first.
 * Many settings are static and outlive a test, so whoever changes them has to put them back. The
 * last part plays random steps against a changing server and compares the outcome with what a new
 * client would load.
 */
#include <filesystem>

#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/StartConfig.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileHelper.h"
#include "platform/base/number.h"
#include "tests/resources/update_world.h"
#include "tests/rounds.h"

using namespace client;

namespace {

// Starts with version 1 installed and 2 as the version in StartConfig. The resource table is
// itself a resource with a row, self, so a test that makes a release raises self->m_Version too.
class Update : public UpdateWorld {
 protected:
  Update() {
    StartConfig::resVersion = 2;
    self = std::make_shared<ResInfo>("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1);
    table.AddRes(self);
  }
  // The setting is static, so the next test would otherwise start with this one's version.
  ~Update() override { StartConfig::resVersion = 0; }

  // The path has neither version nor ending. Once installed, id 2000 in version 2 is found as
  // text/res2000_v2.px.
  static PackedFile file(int32_t id, int32_t version, const std::string& text) {
    return {"text/res" + std::to_string(id), version, worker, packed(text), id};
  }
  // Writes the table as it is at this moment. Rows have to be raised before the call, or the
  // packet carries their old versions.
  Bytes tableFile() { return WriteResinfoFile({{"resinfo", &table}, {"resourcereleaseship", &needs}}); }
  // Puts packets and the list that names them on the server.
  void publish(const std::string& family, int32_t from, int32_t to, const std::vector<Bytes>& packets) {
    const std::string name = "/diff_" + family + "_" + std::to_string(from) + "to" + std::to_string(to) + "_";
    for (size_t i = 0; i < packets.size(); ++i) serve(name + std::to_string(i) + ".zip", packets[i]);
    // The sums are taken from the packets as given, even from damaged ones. To get a packet that
    // contradicts its list, a test has to serve other bytes afterwards.
    server.serve("/version_list_" + family + "_" + std::to_string(to) + ".txt",
                 VersionListLine(from, to, UpdateSums(packets)));
  }

  // What a check answers: "need 2 10", or "error ...".
  std::string check(const std::vector<std::string>& patches = {}, int32_t top = 2) {
    std::string answer;
    versions->CheckResUpdate(
        [&](bool need, int32_t version, int32_t) { answer = (need ? "need " : "no need ") + std::to_string(version); },
        patches, top, false, [&](const std::string& error) { answer = "error " + error; });
    // An empty answer means that no callback has come yet. Both callbacks write to a local
    // variable, so the wait has to come before the return.
    EXPECT_TRUE(soon([&] { return !answer.empty(); }));
    return answer;
  }
  // Making this handler clears the last outcome, so finished() can't take the result of an earlier
  // run for that of the new one.
  OnResUpdateSuccess success() {
    result.clear();
    return [this] { result = "done"; };
  }
  OnResUpdateError failure() {
    return [this](const std::string& error) { result = "error " + error; };
  }
  OnResUpdateProgress progress() {
    return [this](int32_t type, float part, int32_t, float speed) {
      EXPECT_GE(part, 0);
      EXPECT_LE(part, 1);
      types.insert(type);
      speeds.push_back(speed);
    };
  }
  // Returns "done" or "error ...". If nothing comes in time, the test fails here and the caller
  // gets an empty string.
  std::string finished() {
    EXPECT_TRUE(soon([&] { return !result.empty(); }));
    return result;
  }
  // Uses what the last check found. After a failed download it can be called again without another
  // check.
  std::string update() {
    versions->StartResUpdate(success(), progress(), failure());
    return finished();
  }
  // Takes the repair as a pointer to a member, so the light and the deep one run with the same
  // handlers and the same wait.
  std::string repair(void (VersionManager::*how)(const OnResCheckSuccess&, const OnResCheckProgress&,
                                                 const OnResCheckError&)) {
    (versions.get()->*how)(success(), [](int32_t, float part, int32_t, int32_t) { EXPECT_LE(part, 1); }, failure());
    return finished();
  }

  ResInfoPtr self;  // the table's own row
  // Empty while something is running, then "done" or "error ..." from the handler that was called.
  std::string result;
  // The kinds of progress that were reported, to see afterwards whether a certain phase took
  // place.
  std::set<int32_t> types;
  std::vector<float> speeds;  // kilobytes a second
};

TEST_F(Update, FromOneVersionToTheNext) {
  struct Step : LoadProcessSub {
    int restarted = 0;
    void ReStart() override { ++restarted; }
  };
  const auto step = std::make_shared<Step>();
  versions->AddPreLoadResId(2000);
  versions->AddPreLoadProcess(step);
  // Two addresses, and a port put before the working one: the first server can't be reached, so
  // the update succeeds only by going on to the second.
  GlobalConfigIP::s_vIPAddress = {"127.0.0.1", "127.0.0.1"};
  GlobalConfigIP::s_vIPPort.insert(GlobalConfigIP::s_vIPPort.begin(), "1");  // nobody answers there

  const ResInfoPtr changed = add(2000, worker, "installed");
  add(2001, worker, "stays");
  loadTable();
  // The row's version is 1, so this downloaded copy counts before the text "installed". The load
  // below shows it by giving "one".
  replaceFile(downloaded("text/res2000_v1.px"), packed("one"));
  // Version 0 is older than the table's, yet this file has to survive the cleaning at the end.
  const std::string builtIn = downloaded("bytes/resinfo_v0.bytes");
  replaceFile(builtIn, "");
  // A package of the installation is being unpacked; what an earlier run has left of one goes.
  const std::string unpacked = downloaded("text/res2000_v1.px.0a.unpack"),
                    left = downloaded("text/res2000_v1.px.0b.unpack");
  replaceFile(unpacked, ""), replaceFile(left, "");
  // Both files are empty and alike but for their age. The hour makes this one a leftover, while
  // the fresh one has to stay.
  std::filesystem::last_write_time(left, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
  // Held during the whole update, so that the same object can be seen to change its text from
  // "one" to "two".
  const ResourcePtr held = load(2000);
  ASSERT_TRUE(soon([&] { return held->IsLoaded(); }));
  EXPECT_EQ(static_cast<TextResource&>(*held).text, "one");

  // Raised before the packets are built, because tableFile() writes the rows as they are then.
  self->m_Version = changed->m_Version = 2;
  add(2002, worker, "")->m_Version = 2;
  // The release needs both packets: the first has the table and the changed file, the second a new
  // file and a new package description.
  publish("a", 1, 2,
          {WriteUpdatePacket({{"bytes/resinfo", 2, eResType::eResInfo, tableFile()}, file(2000, 2, "two")}),
           WriteUpdatePacket(
               {file(2002, 2, "new"), {"pack_desc", 2, eResType::eCustom, WritePackDescription({}, {4711}, true)}})});
  EXPECT_EQ(check(), "need 2");
  EXPECT_EQ(GlobalConfig::s_nResVersion, 1);  // it isn't there yet
  EXPECT_EQ(update(), "done");
  EXPECT_EQ(DataConfig::s_nCurUseHttpUrl, 0) << "the next download begins with the first server again";

  EXPECT_EQ(GlobalConfig::s_nResVersion, 2);
  // The version is also on disk, where the next start of the client finds it.
  EXPECT_EQ(FileHelper::LoadVersion(downloaded("res_version.px")), 2);
  EXPECT_EQ(static_cast<TextResource&>(*held).text, "two");  // what is in use was replaced
  EXPECT_EQ(textOf(2002), "new");
  EXPECT_EQ(textOf(2001), "stays");
  EXPECT_EQ(step->restarted, 1);
  EXPECT_FALSE(packages->IsFirstResId(4711));
  EXPECT_TRUE(types.contains(VersionManager::TYPE_RELOAD));
  // Old versions and packets go, but for built-in resources.
  EXPECT_TRUE(soon([&] { return !fileExists(downloaded("text/res2000_v1.px")); }));
  EXPECT_TRUE(fileExists(builtIn));
  EXPECT_TRUE(soon([&] { return listFiles(ResInfo::s_writablePath, "*.zip").empty(); }));
  EXPECT_TRUE(soon([&] { return !fileExists(left); }));
  resources.UnLoadResource(held);

  // The line leads from 1 to 2, but 2 is installed by now. The check finds nothing to do, and
  // starting an update all the same ends in an error.
  server.serve("/version_list_a_2.txt", VersionListLine(1, 2, UpdateSums({{}})));
  EXPECT_EQ(check(), "no need 2");
  EXPECT_EQ(update(), "error 最新版本,无需更新! the newest version! ");
  EXPECT_TRUE(fileExists(unpacked));

  // The deep repair goes back to what was installed and comes to the same.
  publish("a", 1, 2,
          {WriteUpdatePacket({{"bytes/resinfo", 2, eResType::eResInfo, tableFile()}, file(2000, 2, "two again")})});
  // The packet published above has no file for 2002, so the damaged copy has to be gone
  // afterwards. The new text of 2000 shows that the packet was fetched again.
  replaceFile(downloaded("text/res2002_v2.px"), "damaged");
  EXPECT_EQ(repair(&VersionManager::DeepCheck), "done");
  EXPECT_EQ(GlobalConfig::s_nResVersion, 2);
  EXPECT_FALSE(fileExists(downloaded("text/res2002_v2.px")));
  EXPECT_EQ(readFile(downloaded("text/res2000_v2.px")), packed("two again"));
}

// Whatever a server sends, the installed version stays whole, and the next try can do better.
TEST_F(Update, ABadUpdateDoesNoHarm) {
  add(2000, worker, "one");
  loadTable();
  self->m_Version = 2;
  const PackedFile newTable{"bytes/resinfo", 2, eResType::eResInfo, tableFile()};
  // Flips four bits of one byte, so the byte differs whatever it was. publish() takes its sums
  // from the damaged packet, so the list agrees with it, and only reading the packet itself can
  // reveal the damage.
  const auto damaged = [&](size_t at) {
    Bytes packet = WriteUpdatePacket({file(2000, 2, "two"), newTable});
    packet[at] ^= 0x55;
    return packet;
  };
  server.serve("/version_list_a_2.txt", "");  // though version 2 is announced
  EXPECT_EQ(check(), "error 整包的version_list下载失败，请检查cdn配置");
  // Where it can, a case also carries the good file for 2000. If files were installed one by one
  // before the whole packet was checked, res2000_v2.px would be left behind.
  const std::pair<const char*, Bytes> cases[] = {
      {"a file outside the folder",
       WriteUpdatePacket({file(2000, 2, "two"), {"../../../out", 1, worker, packed("x")}})},
      {"another tag", damaged(3)},
      {"a wrong length", damaged(32)},
      {"a file with a wrong checksum", damaged(40)},
      {"no resource table", WriteUpdatePacket({file(2001, 2, "two")})},
      {"a damaged resource table", WriteUpdatePacket({{"bytes/resinfo", 2, eResType::eResInfo, packed("nonsense")}})},
  };
  for (const auto& [name, packet] : cases) {
    publish("a", 1, 2, {packet});
    EXPECT_EQ(check(), "need 2") << name;
    EXPECT_TRUE(update().starts_with("error ")) << name;
    EXPECT_EQ(GlobalConfig::s_nResVersion, 1) << name;
    EXPECT_FALSE(fileExists(downloaded("text/res2000_v2.px"))) << name;
    // A path with ../ must not put a file anywhere else in the test's folder either.
    EXPECT_TRUE(listFiles(folder, "*out*", true).empty()) << name;
    EXPECT_EQ(textOf(2000), "one") << name;
    // The cases share one packet name. Without this, a packet left from one case could be taken
    // for the download of the next.
    FileHelper::ClearFilesByPreSuffix(ResInfo::s_writablePath, "diff_", ".zip");
  }
  // The packet isn't the one of the list: it is fetched anew the next time.
  const Bytes good = WriteUpdatePacket({file(2000, 2, "two"), newTable});
  publish("a", 1, 2, {good});
  // The list still has the sum of the good packet, so this one is refused after the download, and
  // the error names it.
  serve("/diff_a_1to2_0.zip", WriteUpdatePacket({file(2000, 2, "something else")}));
  EXPECT_EQ(check(), "need 2");
  EXPECT_TRUE(update().starts_with("error diff_a_1to2_0.zip"));
  serve("/diff_a_1to2_0.zip", good);
  // No new check is needed. The wrong packet wasn't kept, so this run gets the good one under the
  // same name.
  EXPECT_EQ(update(), "done");

  server.on("/version_list_a_2.txt", [](auto&) { return LocalServer::Answer{.status = 404}; });
  EXPECT_EQ(check(), "error 整包的version_list下载失败，请检查cdn配置");
  // Installed is 2 by now, and nothing later is announced.
  server.serve("/version_list_a_2.txt", "<html>Please log in to this network.</html>");
  EXPECT_EQ(check(), "error 整包的version_list下载失败，请检查cdn配置");
  // Unlike the HTML page, this counts as a list, only one that has no update for version 2.
  server.serve("/version_list_a_2.txt", "1 2 3 4\nno line that counts\n");
  EXPECT_EQ(check(), "no need 2");
}

TEST_F(Update, PatchesOfSingleResources) {
  const ResInfoPtr row = add(2000, worker, "one");
  loadTable();
  server.serve("/version_list_a_2.txt", VersionListLine(1, 2, UpdateSums({})));
  serve("/text/res2000_7.px", packed("seven"));
  // "2000_7" asks for version 7 of resource 2000 alone. The second patch names a resource that the
  // table doesn't have, and it doesn't stop the first. The answer is still 1, since patches don't
  // raise the version of the whole.
  EXPECT_EQ(check({"2000_7", "3000_1"}), "need 1");
  EXPECT_EQ(update(), "done");
  EXPECT_EQ(textOf(2000), "seven");
  // Dropped from memory, so that the 7 found below has to come from res_version.px.
  GlobalConfig::s_mapResID2Version.reset();
  EXPECT_EQ(FileHelper::LoadVersion(downloaded("res_version.px")), 1);
  EXPECT_EQ(GlobalConfig::s_mapResID2Version->get(2000), 7);
  // A patch without a number as its version is passed over, not reported as an error.
  EXPECT_EQ(check({"2000_x"}), "no need 1");
  EXPECT_EQ(check({"2000_8"}), "need 1");
  EXPECT_EQ(update(), "error 单独jinhua下载失败,请检查服务器配置是否正确: text/res2000_8.px");

  // The release that brings the same version keeps it, with what the release says.
  replaceFile(downloaded("text/res2000_v1.px"), packed("one"));
  // The same version as the patch, so the file name is the same too. The release's file has to
  // replace the patch's, though the version alone shows no difference.
  row->m_Version = 7;
  self->m_Version = 2;
  publish("a", 1, 2,
          {WriteUpdatePacket({{"bytes/resinfo", 2, eResType::eResInfo, tableFile()}, file(2000, 7, "neves")})});
  EXPECT_EQ(check(), "need 2");
  EXPECT_EQ(update(), "done");
  EXPECT_TRUE(soon([&] { return listFiles(ResInfo::s_writablePath, "*.zip").empty(); }));
  // The text is as long as "seven", so its length wouldn't show that the file was replaced.
  EXPECT_EQ(readFile(downloaded("text/res2000_v7.px")), packed("neves"));
  EXPECT_TRUE(soon([&] { return !fileExists(downloaded("text/res2000_v1.px")); }));
}

// Whoever asked is called once, whatever happens there, and may ask again.
TEST_F(Update, ACallbackThatFails) {
  loadTable();
  server.serve("/version_list_a_2.txt", VersionListLine(1, 2, UpdateSums({})));
  int calls = 0;
  // Serves both as the answer and as the error callback. If its exception were taken for a failed
  // check, it would be called a second time and calls would be 2.
  const auto fails = [&](auto&&...) {
    ++calls;
    throw Error("a mistake of the caller's");
  };
  versions->CheckResUpdate(fails, {}, 2, false, fails);
  EXPECT_TRUE(soon([&] { return calls > 0; }));
  // A second check is answered, so the exception left the manager able to work. It also gives a
  // wrong second call time to show up before calls is compared.
  EXPECT_EQ(check(), "no need 1");
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(errorsWith("version_list"), 0) << "the list was good";
}

// The list of a release that no server can give, or only in a while, doesn't hold up the one of the next release.
TEST_F(Update, ANewerReleaseIsFoundThoughTheLastOneCannotBeHad) {
  loadTable();
  publish("a", 1, 3, {{}});
  for (const LocalServer::Answer& answer :
       {LocalServer::Answer{.status = 500}, LocalServer::Answer{.body = "1", .delay = 60}}) {
    // The path is asked for in both rounds, so the second one has to wait for a request beyond
    // those already counted.
    const size_t before = asked("/version_list_a_2.txt").size();
    server.on("/version_list_a_2.txt", [=](auto&) { return answer; });
    // The handlers capture nothing, because the slow answer may still be open when this round of
    // the loop is over.
    versions->CheckResUpdate([](bool, int32_t, int32_t) {}, {}, 2, false, [](const std::string&) {});
    ASSERT_TRUE(soon([&] { return asked("/version_list_a_2.txt").size() > before; }));
    EXPECT_EQ(check({}, 3), "need 3");
  }
}

// The package's first packet comes slowly, so that it can be interrupted.
class ExtraPackage : public Update {
 protected:
  void SetUp() override {
    GlobalConfig::s_bHasExtraPack = true;
    add(2000, worker, "");
    add(2001, worker, "");
    loadTable();
    // A simple generator whose unsigned numbers wrap around. It gives the same million bytes in
    // each run, and they hardly compress, so the packet stays large enough to be interrupted.
    for (uint32_t i = 0, x = 1; i < 1000000; ++i) noise += char((x = x * 1664525 + 1013904223) >> 24);
    SetUpServer();
  }
  // Also called in the middle of tests, to bring back the good list and packets after a test has
  // changed the answers.
  void SetUpServer() {
    const Bytes packet = WriteUpdatePacket({file(2000, 1, noise)});
    publish("b", 0, 1, {packet, WriteUpdatePacket({file(2001, 1, "b")})});
    first = ByteView(packet).text();
    // Has to come after publish(), because it takes the place of the plain answer for the first
    // packet.
    server.on("/diff_b_0to1_0.zip", [this](const LocalServer::Request& request) {
      LocalServer::Answer answer = LocalServer::part(request, first);
      answer.pause = 0.3;
      return answer;
    });
  }
  // Whether it can be had, its version, and whether something of it is there.
  std::string ask(int32_t top = 1) {
    std::string answer;
    const auto told = [&](bool checked, int32_t version, int32_t, int32_t there) {
      // "1 1 some" means that version 1 can be had and part of it is on disk; "0 1" means that
      // nothing is left to fetch.
      answer = std::to_string(checked) + " " + std::to_string(version) + (there > 0 ? " some" : "");
    };
    versions->CheckExtraUpdate(1, told, top);
    EXPECT_TRUE(soon([&] { return !answer.empty(); }));
    return answer;
  }
  void start() { versions->StartExtraUpdate(success(), progress(), failure()); }
  int64_t there() const { return fileExists(path) ? fileSize(path) : 0; }
  // True only while the packet is partly there. If it had come whole, there would be nothing left
  // to interrupt, and the test would prove nothing.
  bool comesBeyond(int64_t size) {
    return soon([&] { return there() > size; }) && there() < int64_t(first.size());
  }
  void isComplete() {
    EXPECT_EQ(finished(), "done");
    EXPECT_TRUE(GlobalConfig::s_bExtraPackDownloaded);
    // Compared without EXPECT_EQ, which would print both texts of a million characters if they
    // differed.
    EXPECT_TRUE(textOf(2000) == noise);
    EXPECT_EQ(textOf(2001), "b");
    EXPECT_EQ(ask(), "0 1");
  }

  std::string noise, first;
  // The packet grows in this file while it comes, so its size tells how far the download is.
  const std::string path = downloaded("diff_b_0to1_0.zip");
};

TEST_F(ExtraPackage, PausesAndGoesOn) {
  std::string why;
  EXPECT_FALSE(versions->PauseExtraUpdate(why));
  EXPECT_EQ(ask(), "1 1");
  start();
  ASSERT_TRUE(comesBeyond(0));
  EXPECT_TRUE(versions->PauseExtraUpdate(why));
  // The condition never holds, so this only lets 0.6 seconds go by. That is longer than the
  // server's pause of 0.3, so what was on its way has come before the size is taken.
  soon([] { return false; }, 0.6);
  const int64_t paused = there();
  EXPECT_LT(paused, int64_t(first.size()));
  EXPECT_EQ(result, "");
  // Cleared so that the first speed below is one from after the pause. If the bytes already on
  // disk counted as just received, it would be far too high.
  speeds.clear();
  EXPECT_TRUE(versions->RestartExtraUpdate(why)) << why;
  isComplete();
  EXPECT_LT(speeds.at(0), 1000) << "what was there already took no time";
  // With 5000 bytes on disk the request has to say "bytes=5000-", so that nothing is fetched
  // twice.
  EXPECT_EQ(asked("/diff_b_0to1_0.zip").back().headers.at("range"), "bytes=" + std::to_string(paused) + "-");
}

// One that comes complete, but wrong, while the player pauses is fetched anew when he goes on.
TEST_F(ExtraPackage, AWrongPacketIsNoFailureWhileItPauses) {
  server.on("/diff_b_0to1_0.zip", [this](const LocalServer::Request&) {
    // As long as the right packet, so the size looks complete and only the checksum is wrong.
    return LocalServer::Answer{.body = std::string(first.size(), 'x'), .pause = 0.2};
  });
  EXPECT_EQ(ask(), "1 1");
  start();
  ASSERT_TRUE(comesBeyond(0));
  while (there() < int64_t(first.size())) sleepFor(0.01);
  sleepFor(0.1);  // its checksum is known by then
  std::string why;
  EXPECT_TRUE(versions->PauseExtraUpdate(why));
  // The wrong file is thrown away, but no error is reported during the pause. Going on then begins
  // from nothing.
  EXPECT_TRUE(soon([&] { return there() == 0; }));
  EXPECT_EQ(result, "");
  SetUpServer();
  EXPECT_TRUE(versions->RestartExtraUpdate(why)) << why;
  isComplete();
}

// The player gets into the game, and the scripts get the package once the server is well.
TEST_F(ExtraPackage, ComesThoughItsListCouldNotBeHadAtFirst) {
  server.on("/version_list_b_1.txt", [](auto&) { return LocalServer::Answer{.status = 500}; });
  // The check answers as if the package could be had, though its list failed. The error comes only
  // when the download is started.
  EXPECT_EQ(ask(), "1 1");
  // Puts a readable list in place of the failing one, but without packets. That is reported as an
  // error, not as a finished download.
  publish("b", 0, 1, {});
  start();
  EXPECT_EQ(finished(), "error 扩展包下载失败, 请检查网络和CDN配置!");
  SetUpServer();
  server.on("/diff_b_0to1_0.zip", [](auto&) { return LocalServer::Answer{.status = 404}; });
  start();
  EXPECT_EQ(finished(), "error 扩展包下载失败, 请检查网络和CDN配置!") << "there is no file";
  SetUpServer();
  start();
  isComplete();
}

TEST_F(ExtraPackage, ASecondStartKeepsItsUpdate) {
  // Added to the step from 0 to 1 that SetUp() published. One start has to bring both, as
  // res2001_v2.px shows at the end.
  publish("b", 1, 2, {WriteUpdatePacket({file(2001, 2, "new")})});
  EXPECT_EQ(ask(2), "1 2");
  start();
  ASSERT_TRUE(soon([&] { return versions->State() == eUpdateState::eDownloadDiffB; }));
  // Comes while the second step is still to be done. The second start must not make the manager
  // forget it.
  start();
  EXPECT_EQ(finished(), "done");
  EXPECT_EQ(GlobalConfig::s_nResVersionB, 2);
  EXPECT_TRUE(fileExists(downloaded("text/res2001_v2.px")));
}

// Scripts that want it meanwhile don't disturb the repair.
TEST_F(ExtraPackage, ComesWithADeepRepair) {
  BuildConfig::oriResVersion = "1";
  // Lists without packets, so that the main resources have nothing to fetch and only the extra
  // package takes time.
  for (const char* family : {"a", "b"})
    server.serve(std::string("/version_list_") + family + "_2.txt", VersionListLine(1, 2, UpdateSums({})));
  EXPECT_EQ(ask(), "1 1");
  versions->DeepCheck(success(), [](int32_t, float, int32_t, int32_t) {}, failure());
  ASSERT_TRUE(comesBeyond(0));
  std::string answer;
  // Returns at once, so it relies on being answered during the call: with a refusal while the
  // repair runs, and with "done" once the package is there.
  const auto want = [&] {
    versions->StartExtraUpdate([&] { answer = "done"; }, progress(), [&](const std::string& why) { answer = why; });
    return answer;
  };
  EXPECT_TRUE(want().starts_with("正在进行修复"));
  isComplete();
  EXPECT_EQ(want(), "done");
  EXPECT_EQ(repair(&VersionManager::LiteCheck), "done");
  // Static as well, so it is set back for the tests that follow.
  BuildConfig::oriResVersion = "0";
}

TEST_F(Update, ADeepRepairTakesNothingThatTheServersCannotGiveBack) {
  add(2000, worker, "");
  loadTable();
  // This name hides the fixture's file() here, which is why the packet below is made with
  // Update::file.
  const std::string file = downloaded("text/res2000_v1.px");
  replaceFile(file, packed("downloaded"));
  // No version list is served yet. The repair has to find that out before it deletes anything, or
  // the downloaded file would be lost.
  EXPECT_TRUE(repair(&VersionManager::DeepCheck).starts_with("error 检查资源更新失败"));
  EXPECT_TRUE(fileExists(file));

  // The main package of an installation that came without it.
  BuildConfig::fujiaResA = true;
  // Begins at 0 instead of 1, since nothing of the main package is installed in this case.
  publish("a", 0, 2,
          {WriteUpdatePacket({{"bytes/resinfo", 2, eResType::eResInfo, tableFile()}, Update::file(2000, 1, "anew")})});
  EXPECT_EQ(repair(&VersionManager::DeepCheck), "done");
  EXPECT_EQ(readFile(file), packed("anew"));
  // The setting is saved, so it is known after a restart that the main package has come.
  EXPECT_EQ(SettingBridge::ReadValue(BuildConfig::fujiaResAKey), "True");
  BuildConfig::fujiaResA = false;
}

TEST(ExtraPackageLater, GoesOnAfterTheGameWasKilled) {
  // A whole fixture made by hand, so that one test can have two clients after each other. The test
  // framework runs SetUp() only for its own fixtures, so the constructor calls it, and TestBody()
  // has to exist for the type to be complete.
  struct Run : ExtraPackage {
    Run() { SetUp(); }
    void TestBody() override {}
    Bytes until() {
      ask();
      start();
      EXPECT_TRUE(comesBeyond(0));
      return readFile(path);
    }
    void continues(const Bytes& left) {
      // The new run gets the bytes that the first one had, as if they had stayed on disk.
      replaceFile(path, left);
      EXPECT_EQ(ask(), "1 1 some");
      start();
      isComplete();
      EXPECT_EQ(asked("/diff_b_0to1_0.zip").back().headers.at("range"), "bytes=" + std::to_string(left.size()) + "-");
    }
  };
  // The temporary fixture goes at the end of this statement, in the middle of its download. The
  // bytes were copied out before that.
  const Bytes left = Run().until();
  Run().continues(left);
}

TEST_F(Update, TheLightRepairFindsWhatIsDamaged) {
  std::vector<std::string> names;
  for (const int32_t id : {2000, 2001, 2002}) {
    const std::string text = "text " + std::to_string(id);
    const ResInfoPtr row = add(id, worker, id == 2002 ? text : "");
    // Size and checksum are those of the packed file, as it lies on disk, not of the text.
    row->m_Size = int32_t(packed(text).size());
    row->m_MD5 = md5(packed(text));
    names.push_back("text/res" + std::to_string(id));
    replaceFile(downloaded(names.back() + "_v1.px"), packed(text));
    // The name on the server has the first four and the last four digits of the checksum: one that
    // begins with 0123 and ends with cdef gives _0123cdef.
    serve("/StreamingAssets/" + names.back() + "_" + row->m_MD5.substr(0, 4) + row->m_MD5.substr(28) + ".px",
          packed(text));
  }
  loadTable();
  const auto cut = [&](int i) {
    const std::string path = downloaded(names[size_t(i)] + "_v1.px");
    const Bytes whole = readFile(path);
    replaceFile(path, ByteView(whole.data(), 5));
  };
  const size_t before = server.requests().size();
  EXPECT_EQ(repair(&VersionManager::LiteCheck), "done");
  // Undamaged files are judged from what is on disk, without asking the server.
  EXPECT_EQ(server.requests().size(), before);

  cut(0);
  deleteFile(downloaded(names[1] + "_v1.px"));
  deleteFile(downloaded(names[2] + "_v1.px"));  // the installation has it
  EXPECT_EQ(repair(&VersionManager::LiteCheck), "done");
  // Two files are fetched with two requests each, which makes 4. The third is deleted too, but its
  // installed copy will do, so it costs none.
  EXPECT_EQ(server.requests().size(), before + 4) << "the size and the file of two";
  EXPECT_EQ(textOf(2000), "text 2000");
  EXPECT_EQ(textOf(2001), "text 2001");
  EXPECT_EQ(textOf(2002), "text 2002");

  // What the server has isn't what the table tells: the damaged file stays away, and the player hears of it.
  cut(0);
  cut(1);
  const std::string sum = resources.GetResInfo(2000)->m_MD5;
  // Only 2000 gets wrong content. 2001 is cut as well and has to be repaired although the other
  // fails.
  server.serve("/StreamingAssets/text/res2000_" + sum.substr(0, 4) + sum.substr(28) + ".px", "something else");
  EXPECT_EQ(repair(&VersionManager::LiteCheck), "error LiteCheck error: 资源下载失败-res2000");
  EXPECT_FALSE(fileExists(downloaded(names[0] + "_v1.px")));
  EXPECT_TRUE(fileExists(downloaded(names[1] + "_v1.px")));
}

// It repairs the others, and leaves alone what comes when it is used.
TEST_F(Update, TheLightRepairDoesNotWaitForOneFile) {
  for (const int32_t id : {2000, 2001, 2002}) {
    const ResInfoPtr row = add(id, worker, "");
    row->m_Size = int32_t(packed("text").size());
    row->m_MD5 = md5(packed("text"));
    const std::string path = "/StreamingAssets/text/res" + std::to_string(id) + "_" + row->m_MD5.substr(0, 4) +
                             row->m_MD5.substr(28) + ".px";
    serve(path, packed("text"));
    if (id == 2000) server.on(path, [](auto&) { return LocalServer::Answer{.status = 500}; });
  }
  // 2002 is listed in the package description as one that comes on demand, so its absence is no
  // damage.
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2002}, false));
  loadTable();
  EXPECT_EQ(repair(&VersionManager::LiteCheck), "error LiteCheck error: 资源下载失败-res2000");
  EXPECT_TRUE(fileExists(downloaded("text/res2001_v1.px")));
  EXPECT_FALSE(fileExists(downloaded("text/res2002_v1.px")));
}

TEST(VersionList, TheWayThatLeadsFurthest) {
  const auto way = [](const char* list, int32_t installed) {
    const auto item = VersionItem::Choose(list, installed);
    return item ? std::to_string(item->src_v) + " " + std::to_string(item->dest_v) + " " +
                      std::to_string(item->size_kb) + " " + std::to_string(item->packets.size())
                : "-";
  };
  // Of the lines that start at 1, the one to 9 leads further than the one to 5. Its 5000000000
  // bytes don't fit into 32 bits; divided by 1024 they are 4882812 whole kilobytes.
  EXPECT_EQ(way("1 5 10 1 aa 10\n1 9 5000000000 2 aa 1500 bb 1023\r\n1 9 1 0\n", 1), "1 9 4882812 2");
  // With 3 installed, a line from 4 can't be used yet, but lines from 2 can. Ten bytes are 0 whole
  // kilobytes.
  EXPECT_EQ(way("4 9 10 0\n2 9 10 0\n2 8 10 0\n", 3), "2 9 0 0");
  // Each line is broken in its own way: empty, too short, a size that is no number, a packet
  // without its size, a negative count, and a count far beyond the packets that follow.
  EXPECT_EQ(way("\n1 2\n1 2 x 0\n1 2 3 1 aa\n1 2 3 -1 aa\n1 2 3 2000000000 aa 1\n", 1), "-");
  EXPECT_FALSE(VersionItem::Parse("0 2 9 1 aa 9 "));
  EXPECT_EQ(VersionItem::Parse("0 2 9 1 aa 9 ", true).value().packets.size(), 1u) << "the extra package's line";
  // Two packets are announced and one is given, which the looser reading doesn't accept either.
  EXPECT_FALSE(VersionItem::Parse("0 2 9 2 aa 9 ", true));
}

// A client at play, while its server changes, refuses and damages files. Whoever asks is answered once and gets the
// file that a new client would get; nothing stays that nobody holds.
struct FreshLoads : Update {
  // Well sends the right file. Refuses and LacksIt answer with an error status, Damages sends
  // wrong content, Cuts announces the full length but sends five bytes, and IsSlow sends the right
  // file late.
  enum Server { Well, Refuses, LacksIt, Damages, Cuts, IsSlow };
  // Its handler keeps a reference to it, so askers are held by pointer: their address stays the
  // same when the lists grow or when one moves from askers to left.
  struct Asker {
    ResourcePtr res;
    OnResourceLoaded hear;
    // How often the handler was called. Leaving sets it to -1000, so that a later call would show
    // as -999.
    int told = 0;
    int32_t release;  // in which it asked
    // Loaded already when load() returned. In that case the handler isn't called at all.
    bool wasThere;
  };
  static constexpr int32_t kFirst = 2000, kEnd = 2006;
  void TestBody() override {}

  explicit FreshLoads(Round& round) : round(round) {
    add(2000, atOnce, "2000 of 1");
    add(2001, worker, "2001 of 1");
    add(2002, slices, "2002 of 1", "2000");
    // These are fetched when they are wanted.
    add(2003, atOnce, "");
    add(2004, worker, "", "2001_2003");
    add(2005, slices, "", "2004");
    replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2003, 2004, 2005}, false));
    for (int32_t id = kFirst; id < kEnd; ++id)
      for (int32_t version = 1; version < 9; ++version) serveOnDemand(id, version);
    loadTable();
    // The number of resources before the play, which has to be reached again at its end.
    before = Resource::s_uTotalNums;
    if (round.maybe()) return;
    round.note("with little room");
    // The client is ended and begun again, so that it starts with the setting for little room.
    end();
    GlobalConfig::s_IsMiniClient = true;
    begin();
  }
  // Both settings are static and would change the rounds and tests that follow.
  ~FreshLoads() override { GlobalConfig::s_IsMiniClient = GlobalConfig::s_ClearMiniCache = false; }

  static std::string textOf(int32_t id, int32_t version) { return toText(id) + " of " + toText(version); }
  void serveOnDemand(int32_t id, int32_t version) {
    // The handler has its own share of mood and doesn't use the fixture, so a late request can
    // still be answered while the fixture is being taken down.
    server.on("/StreamingAssets/text/res" + toText(id) + "_v" + toText(version) + ".px", [=, mood = mood](const auto&) {
      LocalServer::Answer answer{.body = std::string(ByteView(packed(textOf(id, version))).text())};
      switch (mood->load()) {
        case Refuses:
          return LocalServer::Answer{.status = 503};
        case LacksIt:
          return LocalServer::Answer{.status = 404};
        case Damages:
          answer.body = "damaged";
          break;
        case Cuts:
          answer.announced = int64_t(answer.body.size()), answer.body.resize(5);
          break;
        case IsSlow:
          answer.delay = 0.02;
          break;
        case Well:
          break;
      }
      return answer;
    });
  }

  void ask() {
    const int32_t id = kFirst + round.below(kEnd - kFirst);
    round.note(toText(id));
    // In the list before load() is called, because the handler needs the asker, and an action run
    // from it may already look at the list.
    askers.push_back(std::make_unique<Asker>());
    Asker& asker = *askers.back();
    asker.release = GlobalConfig::s_nResVersion;
    asker.hear = [this, &asker](const ResourcePtr& res) {
      ++asker.told;
      EXPECT_TRUE(res->IsLoaded());
      isToday(asker);
      // Emptied before it is run, so the action happens once, even if it asks again and another
      // handler is called meanwhile.
      if (whenTold) std::exchange(whenTold, {})();
    };
    asker.res = load(id, asker.hear, round.below(6));
    ASSERT_TRUE(asker.res);
    asker.wasThere = asker.res->IsLoaded();
    if (asker.wasThere) isToday(asker);
  }
  // It is kept until it is unlocked.
  void preload() {
    const int32_t id = kFirst + round.below(kEnd - kFirst);
    round.note(toText(id));
    LoadProcess batch;
    batch.AddNeedDownLoadResources(id, round.below(6), true);
    round.maybe() ? batch.UnLoadResource() : batch.Clear();
    // The same id can be in here several times; each lock is taken back by one unlock.
    locked.push_back(id);
  }
  void unlock() {
    if (locked.empty()) return;
    resources.UnLockResource(locked.back());
    locked.pop_back();
  }
  void leave() {
    if (askers.empty()) return;
    const size_t i = size_t(round.below(int32_t(askers.size())));
    resources.UnLoadResource(askers[i]->res, askers[i]->hear);
    // This can happen inside the asker's own handler, which has counted itself by then. Moving it
    // to left keeps it alive until the handler returns.
    askers[i]->told = -1000;
    left.push_back(std::move(askers[i]));
    askers.erase(askers.begin() + ptrdiff_t(i));
  }
  // It has the file of the release in which it was asked for, or a later one.
  void isToday(const Asker& asker) {
    const auto& res = static_cast<const TextResource&>(*asker.res);
    // Becomes 1 if any release since the question matches. Asked in release 1 with versions 1, 1
    // and 3 up to release 3, both "2003 of 1" and "2003 of 3" are right.
    int32_t version = 0;
    for (int32_t i = asker.release; i <= release; ++i)
      version |= res.text == textOf(res.ResID(), versions_[i][res.ResID()]);
    EXPECT_TRUE(version) << res.text << " in release " << asker.release << " of " << release;
  }
  // Of one that can be fetched again.
  std::string aCopy() { return resources.GetResInfo(2003 + round.below(kEnd - 2003))->GetWritablePath(); }

  void publishNext() {
    ++release;
    // What isn't changed below keeps the version of the release before.
    versions_[release] = versions_[release - 1];
    self->m_Version = release;
    std::vector<PackedFile> files;
    for (int32_t id = kFirst; id < kEnd; ++id) {
      if (round.maybe()) continue;
      round.note("with " + toText(id));
      table.GetResInfo(id)->m_Version = versions_[release][id] = release;
      // The first three can't be fetched singly, so a new version has to be in the packet. The
      // others are sometimes left out and then come from the server when they are wanted.
      if (id < 2003 || round.maybe()) files.push_back(file(id, release, textOf(id, release)));
    }
    // Added after the loop, when the rows have their new versions.
    files.push_back({"bytes/resinfo", release, eResType::eResInfo, tableFile()});
    publish("a", release - 1, release, {WriteUpdatePacket(files)});
    StartConfig::resVersion = release;
    EXPECT_EQ(check({}, release), "need " + toText(release));
    EXPECT_EQ(update(), "done");
  }

  static bool isThere(const Resource& res) { return res.IsLoaded() && res.GetResState() == eResourceState::eLoaded; }
  template <class F>
  bool comes(F done) {
    // Waits up to half a second at a time and lets 60 seconds of the game pass in between, so that
    // what is tried again later gets its turn. It gives up after eight times.
    for (int i = 0; i < 8 && !soon(done, 0.5); ++i) pass(60);
    return done();
  }

  void play() {
    for (int32_t left = round.below(25); left > 0; --left)
      round.step({{"ask", [&] { ask(); }},
                  {"ask", [&] { ask(); }},
                  {"leave", [&] { leave(); }},
                  {"leave", [&] { leave(); }},
                  {"leave when told", [&] { whenTold = [&] { leave(); }; }},
                  {"ask when told", [&] { whenTold = [&] { ask(); }; }},
                  {"preload", [&] { preload(); }},
                  {"unlock", [&] { unlock(); }},
                  {"go on", [&] { soon([] { return false; }, 0.001 * round.below(20)); }},
                  {"go on", [&] { soon([] { return false; }, 0.001 * round.below(20)); }},
                  {"time passes", [&] { pass(float(round.below(40))); }},
                  {"little memory", [&] { resources.UnLoadUnRefResource(); }},
                  {"a copy is damaged", [&] { replaceFile(aCopy(), round.oneOf<std::string>({"", "junk"})); }},
                  {"a copy can't be parsed", [&] { replaceFile(aCopy(), packed("damaged")); }},
                  {"a copy goes", [&] { deleteFile(aCopy()); }},
                  {"all copies go", [&] { GlobalConfig::s_ClearMiniCache = GlobalConfig::s_IsMiniClient; }},
                  {"the server changes",
                   [&] {
                     *mood = Server(round.below(6));
                     round.note(toText(int(mood->load())));
                   }},
                  {"a release", [&] {
                     if (release < 4) publishNext();
                   }}});
    *mood = Well;
    // An action left over would otherwise run during the wait below and change the list of askers
    // while it is being gone through.
    whenTold = {};
    // All come, without anybody asking for them again.
    EXPECT_TRUE(
        comes([&] { return std::ranges::all_of(askers, [](const auto& asker) { return isThere(*asker->res); }); }));
    for (const auto& asker : askers) {
      EXPECT_TRUE(asker->res->IsLoaded()) << asker->res->ToString();
      // Exactly one call for those who had to wait, whatever the server did meanwhile, and none
      // for those who found it loaded.
      EXPECT_EQ(asker->told, asker->wasThere ? 0 : 1) << asker->res->ResID();
      if (asker->res->IsLoaded()) isToday(*asker);
    }
    // Who asks now gets what a new client gets.
    for (int32_t id = kFirst; id < kEnd; ++id) {
      const ResourcePtr res = load(id);
      EXPECT_TRUE(comes([&] { return isThere(*res); }));
      EXPECT_EQ(static_cast<TextResource&>(*res).text, textOf(id, versions_[release][id]));
      std::string parts;
      // For 2004 in the first release this gives "2001 of 1 2003 of 1 ". So the resources that one
      // needs have to be of today as well, not only its own text.
      for (const int32_t need : needsOf[id]) parts += textOf(need, versions_[release][need]) + " ";
      EXPECT_EQ(static_cast<TextResource&>(*res).needs, parts) << id;
      resources.UnLoadResource(res);
    }
    while (!askers.empty()) leave();
    while (!locked.empty()) unlock();
    for (const auto& asker : left) EXPECT_EQ(asker->told, -1000) << "after it had left";
    // Each look lets another 31 seconds pass, so that what nobody holds is given up. Anything
    // still held in error keeps the number above the one from the start.
    EXPECT_TRUE(soon([&] { return pass(31), Resource::s_uTotalNums == before; }));
  }

  Round& round;
  const std::shared_ptr<std::atomic<Server>> mood = std::make_shared<std::atomic<Server>>(Well);  // outlives the rest
  // Has to agree with the needs given to add() in the constructor.
  std::map<int32_t, std::vector<int32_t>> needsOf{{2002, {2000}}, {2004, {2001, 2003}}, {2005, {2004}}};
  int32_t release = 1, before = 0;
  // For each release, the version of each resource in it. It is the standard by which a loaded
  // text is judged.
  std::map<int32_t, std::map<int32_t, int32_t>> versions_{
      {1, {{2000, 1}, {2001, 1}, {2002, 1}, {2003, 1}, {2004, 1}, {2005, 1}}}};
  std::vector<std::unique_ptr<Asker>> askers, left;
  std::vector<int32_t> locked;
  std::function<void()> whenTold;
};

TEST(ResourcesAtPlay, AreThoseOfAFreshClient) {
  forRounds(10, [](Round& round) { FreshLoads(round).play(); });
}

}  // namespace
