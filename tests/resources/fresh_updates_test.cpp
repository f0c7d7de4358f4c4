// Players whose operator releases, and whose servers fail, while they start, are killed, repair and fetch the extra
// package. Each who asks is told once how it has ended, and a player has the files that a new one gets.
#include <filesystem>

#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/storage/SettingBridge.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "tests/resources/update_world.h"
#include "tests/rounds.h"

using namespace client;

namespace {

Bytes packed(const std::string& text) { return UtilCompress::CompressInZlib(text); }

// Plays the side that publishes. It keeps the version of each resource, builds from them the
// installation of release 1 and, for each release, the files on the server: version lists, packets
// with the changes and single resources. The mood then decides how well the server hands them out.
// It outlives the players of a round, so it also keeps the folder that passes from a killed player
// to the next.
class Operator {
 public:
  enum Mood { Well, Refuses, LacksAll, Damages, Cuts, IsSlow };
  // 2000 to 2003 belong to the main package and 2004 to 2006 to the extra one; kEnd is one past
  // the last.
  static constexpr int32_t kFirst = 2000, kFirstExtra = 2004, kEnd = 2007;

  explicit Operator(Round& round) : round(round) {
    ResType::Init();
    for (int32_t id = kFirst; id < kEnd; ++id) versions[id] = 1;
    // The setting may still say True from an earlier round, and hasMain would then believe that a
    // bare player had its main package.
    noteMain(false);
    installation["bytes/resinfo"] = table();
    installation["pack_desc"] = description();
    for (int32_t id = kFirst; id < kFirstExtra && !isBare; ++id) installation[nameOf(id)] = contentOf(id);
    serve();
  }
  // The folder's name depends on the process alone, so without this the first player of the next
  // round would take over the files of this one.
  ~Operator() { deleteFolder(kept); }

  void releaseNext() {
    ++release;
    // A changed resource takes the number of the release, not its own next number: one left alone
    // in release 2 and changed in 3 goes from 1 to 3. That lets serve find the changes since a
    // release by comparing versions.
    for (auto& [id, version] : versions)
      if (round.maybe()) version = release, round.note("with " + toText(id));
    serve();
  }
  // As the player's settings have it; a deep repair writes them, too.
  bool hasMain() const { return !isBare || SettingBridge::ReadValue(BuildConfig::fujiaResAKey) == "True"; }
  static void noteMain(bool there) { SettingBridge::SetValue(BuildConfig::fujiaResAKey, there ? "True" : ""); }
  // The text names the resource and its version, as in "2001 of 3", so that reading it shows
  // exactly which file was used.
  std::string textOf(int32_t id) const { return toText(id) + " of " + toText(versions.at(id)); }
  static std::string nameOf(int32_t id) { return "text/res" + toText(id); }

  // Has to stand before isBare, whose initializer draws from it; members are initialized in the
  // order of their declaration.
  Round& round;
  const bool isBare = round.maybe();  // the installation has no resources: the main package comes at the first start
  int32_t release = 1;
  std::map<int32_t, int32_t> versions;        // of the resources
  std::map<std::string, Bytes> installation;  // without extensions
  // Atomic, as the server's handlers read it while a step of the player changes it. It stands
  // before the server, so it is still there while the server is being destroyed.
  std::atomic<Mood> mood = Well;
  const std::string kept = temporaryFolder() + "/killed" + std::to_string(getpid());  // what a killed client has left
  LocalServer server;

 private:
  Bytes contentOf(int32_t id) const { return packed(textOf(id)); }
  static Bytes description() {
    std::vector<int32_t> extra;
    for (int32_t id = kFirstExtra; id < kEnd; ++id) extra.push_back(id);
    return WritePackDescription({}, extra, true);
  }
  Bytes table() const {
    AllResinfo_Csv rows;
    ResourceRelationshipCsv needs;
    rows.ReCreateCSVTitle();
    needs.ReCreateCSVTitle();
    rows.AddRes(std::make_shared<ResInfo>("resinfo", "bytes/", release, eResType::eResInfo, 0, 1));
    for (const auto& [id, version] : versions) {
      // Size and sum in the row are those of the packed bytes, since these are what is served and
      // stored.
      const Bytes content = contentOf(id);
      const auto row =
          std::make_shared<ResInfo>("res" + toText(id), "text/", version, eResType::eMesh, int32_t(content.size()), id);
      row->m_MD5 = md5(content);
      rows.AddRes(row);
    }
    return WriteResinfoFile({{"resinfo", &rows}, {"resourcereleaseship", &needs}});
  }

  // The files of older releases go.
  void serve() {
    std::map<std::string, std::string> now;
    const auto add = [&](const std::string& path, const Bytes& file) { now["/" + path] = ByteView(file).text(); };
    // Picks what one package needs to come up from an older release. With versions 1, 3 and 2 for
    // 2000, 2001 and 2002, a player at 1 gets 2001 and 2002; from 0 it gets them all.
    const auto changes = [&](bool extra, int32_t from) {
      std::vector<PackedFile> files;
      for (const auto& [id, version] : versions)
        if (version > from && (id >= kFirstExtra) == extra)
          files.push_back({nameOf(id), version, eResType::eMesh, contentOf(id), id});
      return files;
    };
    // In two packets.
    const auto way = [&](const std::string& family, int32_t from, std::vector<PackedFile> files) {
      // Rounds down, so three files are split into one and two. Without files both packets are
      // empty, but they are still served and listed.
      const auto middle = files.begin() + ptrdiff_t(files.size() / 2);
      const std::vector<Bytes> packets{WriteUpdatePacket({files.begin(), middle}),
                                       WriteUpdatePacket({middle, files.end()})};
      for (size_t i = 0; i < packets.size(); ++i)
        add("diff_" + family + "_" + toText(from) + "to" + toText(release) + "_" + std::to_string(i) + ".zip",
            packets[i]);
      // Appends, because the list of a release has one line for each older release that a player
      // may come from.
      now["/version_list_" + family + "_" + toText(release) + ".txt"] +=
          VersionListLine(from, release, UpdateSums(packets));
    };
    now["/version_list_a_" + toText(release) + ".txt"];
    for (int32_t from = 0; from < release; ++from) {
      way("b", from, changes(true, from));
      std::vector<PackedFile> files = changes(false, from);
      // The table and the description go into each main update, even when no main resource has
      // changed, for the table carries the new release and the versions of the extra resources.
      files.push_back({"bytes/resinfo", release, eResType::eResInfo, table(), 1});
      files.push_back({"pack_desc", release, eResType::eCustom, description()});
      way("a", from, files);
    }
    if (release == 1) first = now;  // a deep repair begins with the installation's
    // Insert leaves present entries alone, so this only brings back the lists and packets of
    // release 1.
    now.insert(first.begin(), first.end());
    for (const auto& [id, version] : versions) {
      // Each resource can be fetched under two names: by its version, and by the first four
      // characters of its sum together with those from position 28 on.
      const std::string sum = md5(contentOf(id)), name = "StreamingAssets/" + nameOf(id) + "_";
      add(name + "v" + toText(version) + ".px", contentOf(id));
      add(name + sum.substr(0, 4) + sum.substr(28) + ".px", contentOf(id));
    }
    // The exchange copies now, which is still needed to look up what has gone, and hands back the
    // previous set. Paths missing from the new one get a plain 404 whatever the mood, as the
    // server would otherwise go on with their old handlers.
    for (const auto& [path, file] : std::exchange(served, now))
      if (!now.contains(path)) server.on(path, [](auto&) { return LocalServer::Answer{.status = 404}; });
    for (const auto& [path, file] : served)
      server.on(path, [this, file](const LocalServer::Request& request) { return answer(request, file); });
  }
  LocalServer::Answer answer(const LocalServer::Request& request, const std::string& file) const {
    LocalServer::Answer answer = LocalServer::part(request, file);
    switch (mood) {
      case Refuses:
        return {.status = 500};
      case LacksAll:
        return {.status = 404};
      case Damages:
        // The length stays right and the last byte is sure to change, so it takes the checksum to
        // notice this.
        if (!answer.body.empty()) answer.body.back() ^= 0x55;
        break;
      case Cuts:
        // The full length is noted before the body is halved: of 10 bytes, 10 are announced and 5
        // are sent.
        answer.announced = int64_t(answer.body.size()), answer.body.resize(answer.body.size() / 2);
        break;
      case IsSlow:
        answer.pause = 0.03;
        break;
      case Well:
        break;
    }
    return answer;
  }

  std::map<std::string, std::string> served, first;
};

// From a start to its end.
class Player : public UpdateWorld {
 public:
  // Sets up the globals and files that a client finds at its start, loads the table and begins the
  // check. The path from there is check, update if needed, enter, and the check for the extra
  // package, after which isIn is set.
  explicit Player(Operator& by) : by(by) {
    GlobalConfigIP::s_vIPPort = {std::to_string(by.server.port())};
    Resource::s_FilePath = by.server.url("");
    BuildConfig::oriResVersion = "1";
    BuildConfig::fujiaResA = by.isBare;
    for (const auto& [name, file] : by.installation)
      replaceFile(installed(name + (name == "bytes/resinfo" ? ".bytes" : ".px")), file, false);
    std::error_code none;
    // This must come before the table is loaded, so that the client starts with what the killed
    // one had written. The first player of a round finds nothing to move, hence the ignored error.
    std::filesystem::rename(by.kept, downloads_, none);
    LoadProcess table;
    table.QuestResFileDown("table");
    // GetPercent has to be called in each pass, since it is what brings m_bDone up to date.
    EXPECT_TRUE(soon([&] { return table.GetPercent(), table.m_bDone; }));
    check();
  }
  ~Player() override {
    BuildConfig::oriResVersion = "0";
    BuildConfig::fujiaResA = false;
    StartConfig::resVersion = 0;
  }
  // The base is a test fixture, and this one is created by hand inside another test, so it needs a
  // body that does nothing.
  void TestBody() override {}

  // At any moment. What it has written is there at the next start.
  void kill() {
    std::error_code none;
    std::filesystem::rename(downloads_, by.kept, none);
  }

  void step() {
    Round& round = by.round;
    // Listed three times to make it likelier than the other steps, with waits below 0.03 and 0.2
    // seconds, so that kills and damage fall into different stages of a download.
    Round::Steps steps{{"go on", [&] { goOn(0.001 * round.below(30)); }},
                       {"go on", [&] { goOn(0.001 * round.below(30)); }},
                       {"go on", [&] { goOn(0.001 * round.below(200)); }},
                       {"the server changes",
                        [&] {
                          by.mood = Operator::Mood(round.below(6));
                          round.note(toText(int32_t(by.mood.load())));
                        }},
                       {"its versions are lost", [&] { damage("res_version.px"); }},
                       {"its table is damaged", [&] { damage("bytes/resinfo_v" + toText(by.release) + ".bytes"); }},
                       {"a release", [&] {
                          if (by.release < 4) by.releaseNext();
                        }}};
    if (hasFailed) steps.push_back({"try again", [&] { check(); }});
    // Repairs, reading and the extra package are offered only once the start has succeeded, as
    // they use what it sets up.
    if (isIn)
      for (const auto& [name, take] : Round::Steps{{"the extra package", [&] { getExtra(); }},
                                                   {"pause it", [&] { versions->PauseExtraUpdate(why); }},
                                                   {"go on with it", [&] { versions->RestartExtraUpdate(why); }},
                                                   {"light repair", [&] { repair(&VersionManager::LiteCheck); }},
                                                   {"deep repair", [&] { repair(&VersionManager::DeepCheck); }},
                                                   {"read", [&] { read(); }},
                                                   {"a copy goes", [&] { deleteFile(aCopy()); }},
                                                   {"a copy is damaged", [&] { replaceFile(aCopy(), "junk", false); }}})
        steps.push_back({name, take});
    round.step(steps);
  }

  // All that was asked is answered once the servers are well.
  void comeToRest() {
    by.mood = Operator::Well;
    // Each pass starts a failed check again and lifts a pause, because either would leave
    // questions open for good. A question answered twice never equals 1, so the wait runs out and
    // the loop below names it.
    EXPECT_TRUE(soon([&] {
      if (hasFailed) check();
      versions->RestartExtraUpdate(why);
      return isIn && std::ranges::all_of(questions, [](const auto& each) { return each.second->load() == 1; });
    }));
    for (const auto& [what, answers] : questions) EXPECT_EQ(*answers, 1) << what;
  }
  void hasAll() {
    deleteFile(aCopy());  // it is fetched when it is used
    // Extra resources are compared only if their package has been fetched; the second comparison,
    // further down, covers them all.
    for (const auto& [id, version] : by.versions)
      if (id < Operator::kFirstExtra || GlobalConfig::s_bExtraPackDownloaded) EXPECT_EQ(textOf(id), by.textOf(id));
    getExtra();
    comeToRest();
    EXPECT_TRUE(GlobalConfig::s_bExtraPackDownloaded);
    EXPECT_EQ(GlobalConfig::s_nResVersion, by.release);
    EXPECT_EQ(GlobalConfig::s_nResVersionB, by.release);
    repair(&VersionManager::LiteCheck);
    comeToRest();
    for (const auto& [id, version] : by.versions) EXPECT_EQ(textOf(id), by.textOf(id));
    // Waits a little, as old files may be removed some time after the repair has been answered.
    EXPECT_TRUE(soon([&] { return others().empty(); }, 2)) << join(others(), " ");
  }

 private:
  // How often it was answered.
  using Answers = std::shared_ptr<std::atomic<int32_t>>;
  Answers question(const std::string& what) {
    // A list and not a map, since the same question can be asked many times and each must be
    // answered once. The callbacks share the counter, so it stays valid for as long as they do.
    return questions.emplace_back(what, std::make_shared<std::atomic<int32_t>>(0)).second;
  }

  void check() {
    // Cleared before the request, because the failure of this new attempt has to be able to set it
    // again.
    hasFailed = false;
    StartConfig::resVersion = by.release;
    const Answers asked = question("check");
    versions->CheckResUpdate(
        [=, this](bool need, int32_t, int32_t) {
          ++*asked;
          need ? update() : enter();
        },
        {}, StartConfig::resVersion, !by.hasMain(), fails(asked, true));
  }
  void update() {
    const Answers asked = question("update");
    versions->StartResUpdate(
        [=, this] {
          ++*asked;
          // From here on checks no longer ask for the whole main package, neither this player's
          // nor the next one's after a kill.
          Operator::noteMain(true);
          enter();
        },
        [](int32_t, float, int32_t, float) {}, fails(asked, true));
  }
  void enter() {
    if (GlobalConfig::s_bExtraPackDownloaded) return void(isIn = true);
    // No error callback is passed, so a failure has to arrive here too; otherwise isIn would stay
    // false and comeToRest would wait in vain.
    versions->CheckExtraUpdate(
        StartConfig::resVersion,
        [this, asked = question("extra check")](bool, int32_t, int32_t, int32_t) {
          ++*asked;
          isIn = true;
        },
        StartConfig::resVersion);
  }
  void getExtra() {
    // One request at a time: while the last is unanswered its counter is 0 and nothing new is
    // asked. The callbacks hold their own pointer, so a later request doesn't redirect them.
    if (extra && *extra == 0) return;
    extra = question("extra package");
    versions->StartExtraUpdate([asked = extra] { ++*asked; }, [](int32_t, float, int32_t, float) {}, fails(extra));
  }
  void repair(void (VersionManager::*how)(const OnResCheckSuccess&, const OnResCheckProgress&,
                                          const OnResCheckError&)) {
    const Answers asked = question("repair");
    (versions.get()->*how)([=] { ++*asked; }, [](int32_t, float, int32_t, int32_t) {}, fails(asked));
  }
  // A failure counts as the answer to its question. Only check and update pass start, as they
  // alone must be repeated before the player gets in.
  Delegate<void(const std::string&)> fails(const Answers& asked, bool start = false) {
    return [=, this](const std::string& error) {
      ++*asked;
      by.round.note("(" + error.substr(0, error.find('\n')) + ")");
      hasFailed |= start;
    };
  }

  // As a power failure leaves it.
  void damage(const std::string& name) {
    if (!fileExists(downloaded(name))) return;
    by.round.maybe() ? void(deleteFile(downloaded(name))) : replaceFile(downloaded(name), "");
  }
  void goOn(double seconds) {
    // The condition is never met, so the client simply runs for the whole time.
    soon([] { return false; }, seconds);
  }
  int32_t any() { return Operator::kFirst + by.round.below(Operator::kEnd - Operator::kFirst); }
  std::string aCopy() { return resources.GetResInfo(any())->GetWritablePath(); }
  // The file that the table names, or none.
  void read() {
    const int32_t id = any();
    // A resource that can't be had right now is fine, but a text of another version or the junk
    // from a damaged copy is not.
    const std::string listed = toText(id) + " of " + toText(resources.GetResInfo(id)->m_Version), text = textOf(id);
    EXPECT_TRUE(text == listed || text == "-") << text << " in place of " << listed;
  }
  // Files that a new player wouldn't have, but for older ones of built-in resources.
  std::vector<std::string> others() const {
    std::set<std::string> known{"res_version.px"};
    // Only the current version is known: once 2001 has gone from 1 to 3, a remaining
    // text/res2001_v1.px is reported.
    for (const auto& [id, version] : by.versions) known.insert(Operator::nameOf(id) + "_v" + toText(version) + ".px");
    std::vector<std::string> found;
    for (const std::string& path : listFiles(ResInfo::s_writablePath, "*", true))
      if (const std::string name = path.substr(ResInfo::s_writablePath.size());
          !known.contains(name) && !name.ends_with(".txt") && !name.starts_with("bytes/resinfo_v") &&
          !name.starts_with("pack_desc_v"))
        found.push_back(name);
    return found;
  }

  Operator& by;
  // The writable path without its last character, the separator, so that the folder itself can be
  // renamed.
  const std::string downloads_ = ResInfo::s_writablePath.substr(0, ResInfo::s_writablePath.size() - 1);
  std::vector<std::pair<std::string, Answers>> questions;
  Answers extra;
  std::string why;
  bool hasFailed = false, isIn = false;
};

}  // namespace

TEST(Updates, LeaveTheFilesOfAFreshPlayer) {
  forRounds(10, [](Round& round) {
    Operator by(round);
    auto player = std::make_unique<Player>(by);
    const auto startAnew = [&] {
      player->kill();
      // The old player must be gone before the new one is made. In a plain assignment the new
      // constructor would run first, and the old destructor would then reset the globals it had
      // just set.
      player = nullptr;
      player = std::make_unique<Player>(by);
    };
    for (int32_t left = round.below(25); left > 0; --left) {
      // About one step in eight is a kill, at whatever point the client has reached.
      if (round.below(8) != 0) {
        player->step();
        continue;
      }
      round.note("it is killed");
      startAnew();
    }
    player->comeToRest();
    by.releaseNext();  // its update also takes away what was left
    startAnew();
    player->comeToRest();
    player->hasAll();
  });
}
