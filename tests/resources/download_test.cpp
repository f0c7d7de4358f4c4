/*
 * Tests how resources reach the client: from installed packages, from a local server as single
 * files or as one big download, from copies kept on disk, and out of scrambled files. A typical
 * test adds rows with add, writes what the installation has, calls loadTable, and then loads by id
 * and compares the text, the files on disk, the requests made and the errors told. Download adds a
 * way to wait for the disk workers, and IntoFile a download that is waited for. Settings are
 * global and outlive a test, hence the lines that set them back.
 */
#include <latch>

#include "core/config/BuildConfig.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "resources/download/ABFileStream.h"
#include "resources/download/FileLruDataManager.h"
#include "resources/download/URLLoaders.h"
#include "resources/tables/EncryptResInfo.h"
#include "resources/types/DynamicResource.h"
#include "resources/update/ServerFile.h"
#include "shelf/resources/SaveFileTaskManager.h"
#include "tests/resources/update_world.h"

using namespace client;

namespace {

class Download : public UpdateWorld {
 protected:
  // Until the disk's workers have done what they had: then they all meet.
  void untilDiskRests() {
    // Each worker that takes an item is held in arrive_and_wait, so none can take two, and the
    // latch opens when the last one has finished its earlier work. The count must match the pool's
    // disk workers: with one too many it would never open.
    const int32_t workers = ThreadPoolSingleton::Threads(processorCount()).second;
    const auto all = std::make_shared<std::latch>(workers);
    for (int32_t i = 0; i < workers; ++i)
      ThreadPoolSingleton::Inst()->QueueWorkItem([all] { all->arrive_and_wait(); }, {}, eWorkerThreadType::eWorkerIO);
    EXPECT_TRUE(soon([&] { return all->try_wait(); }));
    managers.OnFrame();  // which hears of it
  }
};

// A new installation has a few files, some in packages, and fetches the rest while it runs, once.
TEST_F(Download, AFreshInstallationGetsWhatItNeeds) {
  // Only 2000 has a file of its own. 2001 and 2002 lie in first.zip, 2004 in bad.zip, and 2003 has
  // to come from the server.
  add(2000, atOnce, "installed");
  add(2001, worker, "");
  add(2002, slices, "");
  add(2003, atOnce, "");
  add(2004, worker, "");
  const auto file = [&](int32_t id, const std::string& text) {
    return PackedFile{"text/res" + std::to_string(id), 1, worker, packed(text)};
  };
  replaceFile(installed("first.zip"), WriteInstalledPackage({file(2001, "from a package"), file(2002, "too")}));
  replaceFile(installed("bad.zip"), WriteInstalledPackage({file(2004, "x"), {"../../out", 1, worker, packed("x")}}));
  replaceFile(installed("pack_desc.px"),
              WritePackDescription({{"first", {2001, 2002}}, {"bad", {2004}}}, {2003, 2005}, true));
  serve("/StreamingAssets/text/res2003_v1.px", packed("from the server"));
  loadTable();
  EXPECT_TRUE(GlobalConfig::s_bHasExtraPack);
  GlobalConfig::s_bHasExtraPack = false;  // then everything may be had

  EXPECT_EQ(textOf(2000), "installed");
  EXPECT_EQ(textOf(2002), "too");
  EXPECT_EQ(textOf(2001), "from a package");
  EXPECT_FALSE(PackageManager::LocalFileError);
  EXPECT_EQ(textOf(2003), "from the server");
  EXPECT_EQ(readFile(downloaded("text/res2003_v1.px")), packed("from the server"));

  // A package that names a file outside its folder brings nothing at all.
  EXPECT_EQ(textOf(2004), "-");
  EXPECT_FALSE(fileExists(downloaded("text/res2004_v1.px")));
  EXPECT_FALSE(fileExists(folder + "/out_v1.px"));
  EXPECT_TRUE(PackageManager::LocalFileError);

  // The next start reads the copies. One that is damaged is fetched again.
  resources.UnLoadUnRefResource();
  for (int i = 0; i < 3; ++i) pass(60);
  EXPECT_EQ(textOf(2003), "from the server");
  EXPECT_EQ(asked("/StreamingAssets/text/res2003_v1.px").size(), 1u);
  for (const char* damaged : {"damaged", ""}) {
    for (int i = 0; i < 3; ++i) pass(60);
    replaceFile(downloaded("text/res2003_v1.px"), damaged);
    EXPECT_EQ(textOf(2003), "from the server");
    EXPECT_EQ(readFile(downloaded("text/res2003_v1.px")), packed("from the server"));
  }
}

// What a server does wrong leaves no file behind that would be taken for the resource.
TEST_F(Download, BadAnswersLeaveNothing) {
  using Answer = LocalServer::Answer;
  const std::string good(ByteView(packed(std::string(5000, 'x'))).text());
  const std::pair<const char*, Answer> cases[] = {
      {"cut", {.body = good.substr(0, 20), .announced = int64_t(good.size())}},
      {"an error page", {.status = 500, .body = "we are sorry"}},
      {"damaged", {.body = "this was never packed"}},
      {"an empty file", {.body = ""}},
      {"nothing", {.silent = true}},
  };
  std::vector<int32_t> ids;
  for (int32_t id = 2000; const auto& [name, answer] : cases) {
    add(id, worker, "");
    server.on("/StreamingAssets/text/res" + std::to_string(id) + "_v1.px", [answer](auto&) { return answer; });
    ids.push_back(id++);
  }
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, ids, false));
  loadTable();
  for (const int32_t id : ids) {
    EXPECT_EQ(textOf(id), "-") << cases[id - 2000].first;
    EXPECT_FALSE(fileExists(downloaded("text/res" + std::to_string(id) + "_v1.px"))) << cases[id - 2000].first;
  }
  // Both messages come from the damaged answer, its first try and the repeat. The other four are
  // turned down without this message.
  EXPECT_EQ(errorsWith("multithread uncompress execption : "), 2) << "damage is told, and tried again once";
}

// A server that refuses a file for a moment: nobody hears of it, not even who can't wait.
TEST_F(Download, AShortRefusalIsNoFailure) {
  add(2000, worker, "");
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000}, false));
  loadTable();
  int refusals = 2;
  server.on("/StreamingAssets/text/res2000_v1.px", [&](const auto&) {
    if (refusals-- > 0) return LocalServer::Answer{.status = 503, .body = "come back later"};
    return LocalServer::Answer{.body = std::string(ByteView(packed("text")).text())};
  });
  const ResourcePtr res = load(2000);
  EXPECT_TRUE(soon([&] { return pass(0.01f), res->IsLoadEnd(); }));
  EXPECT_TRUE(res->IsLoaded());
  // Two refusals take the count from 2 to 0, and the good answer takes it to -1: three requests in
  // all, none after the success.
  EXPECT_EQ(refusals, -1);
  EXPECT_TRUE(errors.empty());
}

// Damage that neither the length nor the packing shows mustn't stay for good.
TEST_F(Download, OnlyTheListedFileIsKept) {
  // Both rows list the sum of the packed "listed". What 2000 gets unpacks well and is shown, but
  // its sum differs, so no copy is left on disk.
  for (const int32_t id : {2000, 2001}) add(id, worker, "")->m_MD5 = md5(packed("listed"));
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000, 2001}, false));
  loadTable();
  serve("/StreamingAssets/text/res2000_v1.px", packed("another"));
  serve("/StreamingAssets/text/res2001_v1.px", packed("listed"));
  EXPECT_EQ(textOf(2000), "another");
  EXPECT_FALSE(fileExists(downloaded("text/res2000_v1.px")));
  EXPECT_EQ(textOf(2001), "listed");
  EXPECT_EQ(readFile(downloaded("text/res2001_v1.px")), packed("listed"));
}

TEST_F(Download, AClientThatFetchesAllHasTheExtraResources) {
  add(2000, worker, "");
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000}, true));
  loadTable();
  EXPECT_FALSE(resources.HasResource(2000));
  BuildConfig::isMicroend = true;
  EXPECT_TRUE(resources.HasResource(2000));
  EXPECT_FALSE(packages->IsFirstRes(ResInfo("listed", "bytes/", 1, worker, 1, 2000)));
  BuildConfig::isMicroend = false;
}

TEST_F(Download, AMissingBundleHasSomethingInItsPlace) {
  struct Picture : TextResource {
    explicit Picture(const ResInfoPtr& row) : TextResource(row, AtOnce) {}
    bool IsLoadAssetBundle() const override { return true; }
    void UseError() override { text = "pink"; }
  };
  resources.UnRegManager(atOnce);
  resources.RegManager<Picture>(atOnce, "picture", 1);
  add(2000, atOnce, "");
  loadTable();
  bool told = false;
  load(2000, [&](const ResourcePtr&) { told = true; });
  EXPECT_EQ(textOf(2000), "pink");
  EXPECT_TRUE(told);

  // A scrambled one from a server is kept as it is read.
  EncryptResInfo::s_PackResKey = "\1";
  server.serve("/bundle",
               "\xFF\xFF"
               "cundle");
  Picture picture(resources.GetResInfo(2000));
  URLLoaderWebRequest loader(server.url("/bundle"), picture);
  EXPECT_TRUE(soon([&] { return loader.isDone(); }));
  // With a key of one byte, only the first byte behind the two marker bytes changes here: 'c' ^ 1
  // is 'b', and the next one due would be six further on, past the end. The marker's two bytes
  // come back as zeros at the end, so the length stays 8.
  EXPECT_EQ(readText(picture.GetResInfo()->GetWritablePath()), std::string("bundle\0\0", 8));
  EncryptResInfo::s_PackResKey.clear();
}

TEST_F(Download, AFileByItsAddress) {
  add(2000, worker, "");
  loadTable();
  server.serve("/news", "today");
  std::string heard;
  const auto hear = [&](const StreamPtr& file) { heard = file ? file->GetBuffer().text() : "none"; };
  EXPECT_TRUE(resources.DownDynamicResource("news", server.url("/news"), false, hear));
  EXPECT_TRUE(soon([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, "today");

  // The simplest loader keeps no copy.
  serve("/text", packed("once"));
  TextResource text(resources.GetResInfo(2000), TextResource::AtOnce);
  URLLoader3W loader(server.url("/text"), text);
  ASSERT_TRUE(soon([&] { return loader.isDone(); }));
  loader.GiveTo(text);
  EXPECT_EQ(text.GetStream()->GetBuffer().text(), "once");
  EXPECT_FALSE(fileExists(text.GetResInfo()->GetWritablePath()));
}

TEST_F(Download, OnlyTheExpectedFileIsSaved) {
  const Bytes file = packed("x");
  replaceFile(downloaded("a/bad"), "old");
  // The sum given is that of another text, so the new file is refused and the old one at that
  // place goes too. A sum of "0", as for b/any, means that nothing is compared.
  SaveFileTaskManager::SaveFile(downloaded("a/bad"), file, md5("y", HexCase::Upper));
  SaveFileTaskManager::SaveFile(downloaded("b/good"), file, md5(file, HexCase::Upper));
  SaveFileTaskManager::SaveFile(downloaded("b/any"), file, "0");
  EXPECT_TRUE(soon([&] { return fileExists(downloaded("b/good")) && fileExists(downloaded("b/any")); }));
  EXPECT_TRUE(soon([&] { return !fileExists(downloaded("a/bad")); }));
  EXPECT_EQ(readFile(downloaded("b/good")), file);
}

// Each step is tried again, and told.
TEST_F(Download, AFileInTheWayOfAFolder) {
  replaceFile(downloaded("text"), "a file");
  replaceFile(installed("pack"), WriteInstalledPackage({{"text/a", 1, worker, packed("x")}}));
  FilePack pack(installed("pack"), FilePack::PACK_HEADER);
  EXPECT_THROW(pack.Unpack(downloaded("")), IoError);
  // Four failures are the first try and three repeats, for the folder as for the file, so "try
  // create fs" is told three times. The name gets _v1 from the entry's version.
  EXPECT_EQ(errorsWith("time 0 create dir : "), 4);
  EXPECT_EQ(errorsWith("dir create failed. try again" + downloaded("text") + ", times=1"), 1);
  EXPECT_EQ(errorsWith("create fs failed " + downloaded("text/a_v1")), 4);
  EXPECT_EQ(errorsWith("try create fs " + downloaded("text/a_v1")), 3);
}

// Several packages are unpacked at once, and one of them by two clients.
TEST_F(Download, PackagesMayHaveAFileInCommon) {
  const Bytes shared(3 << 20, 'x');
  const auto unpack = [&](const std::string& name) {
    const std::string path = installed(name + ".zip");
    // The second call for "a" finds its package there and leaves it alone, since the first thread
    // may be reading it by then.
    if (!fileExists(path))
      replaceFile(path, WriteInstalledPackage({{"text/shared", 1, worker, shared}, {name, 1, worker, packed(name)}}));
    return Thread(name, [this, path] {
      try {
        FilePack(path, FilePack::PACK_HEADER).Unpack(downloaded(""));
      } catch (const std::exception& e) {
        ADD_FAILURE() << e.what();
      }
    });
  };
  Thread a = unpack("a"), again = unpack("a"), b = unpack("b");
  a.join();
  again.join();
  b.join();
  EXPECT_EQ(readFile(downloaded("text/shared_v1.px")), shared);
  EXPECT_EQ(listFiles(ResInfo::s_writablePath, "*", true).size(), 3u);

  // What one has brought outlives the failure of the other.
  Bytes damaged = WriteInstalledPackage({{"text/shared", 1, worker, shared}, {"c", 1, worker, packed("c")}});
  // One flipped bit near the end is enough to make the package BadData. The count of files stays
  // 3, so neither c nor a half-written file is left.
  damaged[damaged.size() - 5] ^= 1;
  replaceFile(installed("c.zip"), damaged);
  EXPECT_THROW(FilePack(installed("c.zip"), FilePack::PACK_HEADER).Unpack(downloaded("")), BadData);
  EXPECT_EQ(readFile(downloaded("text/shared_v1.px")), shared);
  EXPECT_EQ(listFiles(ResInfo::s_writablePath, "*", true).size(), 3u);
}

TEST_F(Download, APacketsChecksumsCountOnlyWhenTheyAreChecked) {
  KerrowStream memory(WriteUpdatePacket({{"text/a", 2, worker, packed("x")}}));
  EXPECT_TRUE(FilePack::UnZipFromStream(memory, downloaded("memory")));
  EXPECT_EQ(readFile(downloaded("memory/text/a_v2.px")), packed("x"));

  // With these sums in place of its own.
  const auto fault = [&](const std::vector<std::string>& sums, bool checkMD5, bool isUpdate = false) -> std::string {
    KerrowStream out;
    out.Write(memory.GetBuffer().subspan(0, size_t(memory.GetOffset()) + 6));
    out.WriteInt(int32_t(sums.size()));
    for (const std::string& sum : sums) out.WriteString(sum);
    out.SaveTo(downloaded("packet"));
    try {
      FilePack(downloaded("packet"), FilePack::VERSION_DIFF_TAG)
          .Unpack(downloaded("file"), {.keepExisting = isUpdate, .checkMD5 = checkMD5});
      return "";
    } catch (const BadData& e) {
      return e.what();
    }
  };
  EXPECT_EQ(fault({}, false), "");
  EXPECT_EQ(fault({}, true), "解压的文件MD5验证数据不完整, nMD5Count=0,nFileCount=1");
  EXPECT_EQ(fault({}, true, true), "解压px的文件MD5验证数据px不完整, nMD5Count=0,nFileCount=1");
  // "0" is compared like any other sum here and fails, unlike in SaveFile above. An empty sum is
  // the one that lets the file pass.
  EXPECT_TRUE(fault({"0"}, true).starts_with("解压后的文件MD5验证不通过,"));
  EXPECT_TRUE(fault({"0"}, true, true).starts_with("解压px后的文件MD5验证不通过,"));
  EXPECT_EQ(fault({""}, true), "");
}

// --- Into a file, with all that servers do wrong

struct IntoFile : Download {
  const std::string path = folder + "/downloads/file.zip";
  // The numbers 0 to 49999 in a row make 238,890 bytes: 10 + 180 + 2,700 + 36,000 + 200,000.
  // Unlike with one repeated letter, a part put in the wrong place changes the checksum.
  const std::string body = [] {
    std::string text;
    for (int i = 0; i < 50000; ++i) text += std::to_string(i);
    return text;
  }();

  std::function<void()> meanwhile = [] {};

  void SetUp() override { loadTable(); }
  // The checksum, or "" when it failed.
  std::string fetch(const std::vector<std::string>& urls, bool canStop = false, int64_t most = 1 << 30) {
    std::string md5;
    bool done = false;
    ResourcePtr res;
    // The callback reads res, which is set only after this call, so it counts on not being run
    // before DownHttpDyResource returns. A failure calls it too: done is set and the checksum is
    // empty.
    EXPECT_TRUE(resources.DownHttpDyResource(
        path, urls, canStop,
        [&](const StreamPtr&) {
          md5 = static_cast<DynamicResource&>(*res).m_strMD5;
          done = true;
        },
        5, false, most));
    res = resources.GetHttpDyRes();
    EXPECT_TRUE(soon([&] {
      meanwhile();
      return done;
    }));
    return md5;
  }
};

TEST_F(IntoFile, IsCompleteWhateverTheServerDoes) {
  using Request = LocalServer::Request;
  using Answer = LocalServer::Answer;
  server.serve("/good", body);
  server.on("/ignores", [&](const Request&) { return Answer{.body = body}; });
  // Announces all of the part asked for but sends half of it and one byte. The extra byte makes
  // the last step end: of 2 bytes left, 2 are sent. From 238,890 bytes that takes 17 answers if
  // each is continued where the last one broke off.
  server.on("/cuts", [&](const Request& request) {
    Answer answer = LocalServer::part(request, body);
    answer.announced = int64_t(answer.body.size());
    answer.body.resize(answer.body.size() / 2 + 1);
    return answer;
  });
  // To a request for bytes from 3000 on it answers 206 with bytes from 5 on. The status looks
  // right, so only Content-Range shows that appending this would spoil the file.
  server.on("/wrongPart", [&](const Request& request) {
    if (!request.headers.contains("range")) return Answer{.body = body};
    return Answer{.status = 206, .body = body.substr(5), .headers = {"Content-Range: bytes 5-9/10"}};
  });
  server.on("/fails", [&](const Request&) { return Answer{.status = 503}; });
  const std::string sum = md5(body, HexCase::Upper);

  struct Case {
    const char* name;
    std::string there;  // of the file
    std::vector<std::string> urls;
  };
  const Case cases[] = {
      {"new", "", {"/good"}},
      {"continued", body.substr(0, 3000), {"/good"}},
      {"complete", body, {"/good"}},
      {"longer than the server's", body + "x", {"/good"}},
      {"ranges are ignored", body.substr(0, 3000), {"/ignores"}},
      {"another part is sent", body.substr(0, 3000), {"/wrongPart"}},
      {"cut again and again", "", {"/cuts"}},
      {"only the third server has it", "", {"/missing", "/fails", "/good"}},
  };
  for (const Case& c : cases) {
    deleteFile(path);
    if (!c.there.empty()) replaceFile(path, c.there);
    std::vector<std::string> urls;
    for (const std::string& url : c.urls) urls.push_back(server.url(url));
    EXPECT_EQ(fetch(urls), sum) << c.name;
    EXPECT_TRUE(readFile(path) == ByteView(body).copy()) << c.name;
  }
  // Nothing is fetched twice.
  const auto good = asked("/good");
  // For one file the server is asked twice, for the size and for the content. Requests 0 and 1
  // belong to "new", 2 and 3 to "continued", whose 3,000 bytes are already there.
  EXPECT_EQ(good[3].headers.at("range"), "bytes=3000-");

  deleteFile(path);
  EXPECT_EQ(fetch({server.url("/missing"), server.url("/missing too")}), "");
  EXPECT_EQ(fetch({}), "");
  EXPECT_FALSE(PackageManager::LocalFileError) << "no local file to repair";
  deleteFile(path);
  makeFolders(path);  // no file can be written there
  EXPECT_EQ(fetch({server.url("/good")}), "");
}

// An answer without an end mustn't fill the disk.
TEST_F(IntoFile, ALongerFileIsNotTaken) {
  server.on("/endless", [&](const auto&) { return LocalServer::Answer{.body = body + body, .announced = -2}; });
  server.serve("/longer", body + "x");
  server.serve("/good", body);
  const auto most = int64_t(body.size());
  EXPECT_EQ(fetch({server.url("/endless"), server.url("/longer")}, false, most), "");
  EXPECT_FALSE(fileExists(path));
  EXPECT_NE(fetch({server.url("/endless"), server.url("/longer"), server.url("/good")}, false, most), "");
  // The next file is asked from the server that had the last one.
  deleteFile(path);
  EXPECT_NE(fetch({server.url("/endless"), server.url("/longer"), server.url("/good")}, false, most), "");
  EXPECT_EQ(asked("/endless").size(), 4u) << "twice its size and the file";
}

TEST_F(IntoFile, ASlowServerGetsMoreTime) {
  server.on("/slow", [&](const LocalServer::Request&) { return LocalServer::Answer{.body = body, .delay = 2.2}; });
  EXPECT_NE(fetch({server.url("/slow")}), "");
}

TEST_F(IntoFile, NamesAreEscapedInAddresses) {
  // In an address # would begin the fragment, ? the query and % an escape, so they become %23, %3F
  // and %25, while the slash stays as the separator of folders.
  const auto hosts = std::exchange(GlobalConfigIP::s_vIPAddress, {"10.0.0.1"}),
             ports = std::exchange(GlobalConfigIP::s_vIPPort, {"80"});
  EXPECT_TRUE(ServerFile::Urls("ui/a#1?%.px").at(0).ends_with("/ui/a%231%3F%25.px"));
  GlobalConfigIP::s_vIPAddress = hosts, GlobalConfigIP::s_vIPPort = ports;
}

TEST_F(IntoFile, StopsAndKeepsToTheSpeed) {
  // Taken as bytes a second, 400,000 makes the 238,890 bytes last about 0.6 seconds. The test asks
  // for 0.2, which leaves a wide margin.
  GlobalConfig::s_nDownloadSpeed = 400000;
  server.serve("/good", body);
  double begin = secondsSinceStart();
  EXPECT_NE(fetch({server.url("/good")}), "");
  EXPECT_GT(secondsSinceStart() - begin, 0.2);

  // Another speed counts from when it is set: a fast download mustn't stand still then, nor a slow one hurry.
  deleteFile(path);
  begin = secondsSinceStart();
  GlobalConfig::s_nDownloadSpeed = 1;
  // Raises the speed once, after 0.7 seconds at 1, and starts the clock anew so that only the time
  // since then is measured. It stays set for the fetches below but does nothing there, as the
  // speed is no longer 1.
  meanwhile = [&] {
    if (GlobalConfig::s_nDownloadSpeed != 1 || secondsSinceStart() - begin < 0.7) return;
    GlobalConfig::s_nDownloadSpeed = 400000;
    begin = secondsSinceStart();
  };
  EXPECT_NE(fetch({server.url("/good")}), "");
  EXPECT_GT(secondsSinceStart() - begin, 0.2);
  GlobalConfig::s_nDownloadSpeed = 0;

  deleteFile(path);
  server.on("/slow", [&](const LocalServer::Request& request) {
    LocalServer::Answer answer = LocalServer::part(request, body);
    answer.pause = 0.5;
    return answer;
  });
  // The flag is global, yet concerns only downloads started with canStop. The first fetch leaves
  // that out and gets the whole file, the second passes true and ends without a checksum.
  DownLoadHelperManager::s_bStopHttps = true;
  EXPECT_NE(fetch({server.url("/slow")}), "");  // it mustn't be stopped
  deleteFile(path);
  EXPECT_EQ(fetch({server.url("/slow")}, true), "");
  DownLoadHelperManager::s_bStopHttps = false;
}

// --- A client with little room

TEST_F(Download, OldCopiesMakeRoom) {
  for (const int32_t id : {2000, 2001, 2002}) add(id, worker, "")->m_Version = id == 2000 ? 5 : 1;
  loadTable();
  serve("/StreamingAssets/text/res2000_v5.px", packed("new"));
  serve("/StreamingAssets/text/res2001_v1.px", packed("again"));
  // The index is read when the client starts, so the client is stopped here and the limit, the
  // index and the files are put in place before begin.
  end();
  GlobalConfig::s_IsMiniClient = true;
  GlobalConfig::s_MiniMaxDiskSize = 1000;
  // The index as an earlier run left it: 2000 in two older versions, 2001 and 2002, all used long ago.
  KerrowStream index;
  index.WriteString("LRU");
  index.WriteInt(0);  // corrected
  index.WriteInt(3);
  // The first number is the id, the rest are versions. Each version gets a size of 400 and a time
  // of use of 100 less the version, so version 3 of 2000 was used at 97 and version 4 at 96: the
  // higher version has the older use.
  for (const std::vector<int32_t>& resource : {std::vector{2000, 3, 4}, std::vector{2001, 1}, std::vector{2002, 1}}) {
    index.WriteInt(resource[0]);
    index.WriteShort(int16_t(resource.size() - 1));
    for (size_t i = 1; i < resource.size(); ++i) {
      index.WriteInt(resource[i]);
      index.WriteInt(400);
      index.WriteUInt(uint32_t(100 - resource[i]));
      replaceFile(downloaded("text/res" + std::to_string(resource[0]) + "_v" + std::to_string(resource[i]) + ".px"),
                  packed("old"));
    }
  }
  index.SaveTo(downloaded("download/lru_file.bytes"));
  pool.UnInitSingleton();
  begin();
  pool.InitSingleton();  // last, as in the client
  managers.OnFrame();
  untilDiskRests();  // the index is read
  // The least recently used version of it goes, and what makes room.
  EXPECT_EQ(textOf(2000), "new");
  const auto there = [&](const std::string& name) { return fileExists(downloaded("text/" + name + ".px")); };
  // By the index, four copies of 400 make 1,600. Without version 4 of 2000 it is 1,200, without
  // 2001 it is 800, which leaves room for the small new file below 1,000.
  EXPECT_TRUE(soon([&] { return !there("res2000_v4") && !there("res2001_v1"); }));
  EXPECT_TRUE(there("res2000_v3") && there("res2000_v5") && there("res2002_v1"));
  // Each change is noted at once: a phone may end the game at any time.
  deleteFile(downloaded("download/lru_file.bytes"));
  EXPECT_EQ(textOf(2001), "again");
  EXPECT_TRUE(soon([&] { return fileExists(downloaded("download/lru_file.bytes")); }));

  GlobalConfig::s_ClearMiniCache = true;
  EXPECT_TRUE(soon([&] { return listFiles(downloaded("text")).empty(); }));
  EXPECT_FALSE(GlobalConfig::s_ClearMiniCache);
  end();
  // An index without entries: 5 bytes for "LRU" with its length, then two zeros of 4 bytes each.
  EXPECT_EQ(fileSize(downloaded("download/lru_file.bytes")), 13);

  // A damaged one is replaced, used or not.
  replaceFile(downloaded("download/lru_file.bytes"), "damaged");
  begin();
  managers.OnFrame();
  untilDiskRests();
  end();
  EXPECT_EQ(fileSize(downloaded("download/lru_file.bytes")), 13);
  GlobalConfig::s_IsMiniClient = false;
  GlobalConfig::s_MiniMaxDiskSize = 1 << 30;
}

// Damage may show only when the file is parsed.
TEST_F(Download, ACopyThatCannotBeReadIsFetchedAnew) {
  add(2000, worker, "");
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000}, false));
  loadTable();
  serve("/StreamingAssets/text/res2000_v1.px", packed("from the server"));
  // This copy unpacks well, so the damage shows only when its text is read. The load ends as
  // failed, and after a pass the same resource recovers with the server's file, without being
  // asked for again.
  replaceFile(downloaded("text/res2000_v1.px"), packed("damaged"));
  const ResourcePtr res = load(2000);
  ASSERT_TRUE(soon([&] { return res->IsLoadEnd(); }));
  EXPECT_FALSE(res->IsLoaded());
  pass(60);
  EXPECT_TRUE(soon([&] { return res->IsLoaded(); }));
  resources.UnLoadResource(res);
}

// What needs a part of the extra package gets it once that has come.
TEST_F(Download, TheExtraPackageCompletesWhatWasThereBefore) {
  // 2001 has a file but needs 2000, while 2002 lacks its own file as well. So 2001 loads without
  // its part, and for 2002 the load merely ends.
  add(2000, atOnce, "");
  add(2001, atOnce, "shown", "2000");
  add(2002, atOnce, "", "2000");
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000}, true));
  loadTable();
  const auto needsOf = [](const ResourcePtr& res) { return static_cast<TextResource&>(*res).needs; };
  const ResourcePtr lame = load(2001), missing = load(2002);
  ASSERT_TRUE(soon([&] { return lame->IsLoaded() && missing->IsLoadEnd(); }));
  EXPECT_EQ(needsOf(lame), "");

  replaceFile(downloaded("text/res2000_v1.px"), packed("part"));
  replaceFile(downloaded("text/res2002_v1.px"), packed("late"));
  GlobalConfig::s_bExtraPackDownloaded = true;
  // 2001 was already loaded without its part, so it is asked for again. missing is the pointer
  // from before and completes without that.
  const ResourcePtr whole = load(2001);
  EXPECT_TRUE(soon([&] { return whole->IsLoaded() && missing->IsLoaded(); }));
  EXPECT_EQ(needsOf(whole) + needsOf(missing), "part part ");
  for (const ResourcePtr& res : {lame, missing, whole}) resources.UnLoadResource(res);
}

// Whoever makes room may take a copy that is about to be read.
TEST_F(Download, ACopyThatVanishesIsFetchedAnew) {
  add(2000, worker, "");
  replaceFile(installed("pack_desc.px"), WritePackDescription({}, {2000}, false));
  loadTable();
  serve("/StreamingAssets/text/res2000_v1.px", packed("from the server"));
  replaceFile(downloaded("text/res2000_v1.px"), packed("copy"));
  // ManualReset lets one set release every waiting worker. The 64 items hold all disk workers as
  // long as there are no more than that, so the read of the copy stays in the queue.
  const auto go = std::make_shared<WaitEvent>(WaitEvent::ManualReset);
  for (int i = 0; i < 64; ++i) pool.QueueWorkItem([go] { go->wait(); }, {}, eWorkerThreadType::eWorkerIO);
  const ResourcePtr res = load(2000);
  // The condition never holds, so this merely runs the client for 0.1 seconds, in which the load
  // settles on the copy. The copy is deleted before the workers are released, or the read would
  // still find it.
  soon([] { return false; }, 0.1);
  EXPECT_FALSE(res->IsLoadEnd());
  deleteFile(downloaded("text/res2000_v1.px"));
  go->set();
  EXPECT_EQ(textOf(2000), "from the server");
  resources.UnLoadResource(res);
}

// --- Scrambled files

TEST(Scrambled, FilesReadPlain) {
  const std::string path = temporaryFolder() + "/scrambled" + std::to_string(getpid()), plain = "PK and so on";
  EncryptResInfo::s_PackResKey = "k\u0107y";  // of the middle one, 07 counts
  // The character takes two bytes in UTF-8 but gives one byte of the key, the low eight bits of
  // its code 0x107, so the key has three bytes.
  const std::string key = "k\x07y";
  EXPECT_EQ(ByteView(ABFileStream::Key()).text(), key);

  // Five bytes stand before the text and count neither in Length nor for the key: the first byte
  // behind them is combined with key[0]. The second round uses the plain text, which has no marker
  // and is read as it is.
  std::string file = "\xFF\xFF\x02..";
  for (size_t i = 0; i < plain.size(); ++i) file += char(plain[i] ^ key[i % 3]);
  for (const std::string& content : {file, plain}) {
    replaceFile(path, content);
    ABFileStream in(path);
    EXPECT_EQ(in.NeedDecode(), content == file);
    EXPECT_EQ(in.Length(), int64_t(plain.size()));
    EXPECT_EQ(ByteView(in.ReadRest()).text(), plain);
    in.Seek(3);
    EXPECT_EQ(ByteView(in.ReadRest()).text(), plain.substr(3));
    in.SaveTo(path + "plain");
    EXPECT_EQ(readText(path + "plain"), plain);
    EXPECT_THROW(in.SaveTo(path + "plain"), IoError);
    deleteFile(path + "plain");
  }
  deleteFile(path);

  // Every sixth byte from the third on; two zeros take the marker's place at the end.
  Bytes split = ByteView(std::string("\xFF\xFF"
                                     "0123456789012345678"))
                    .copy();
  EXPECT_TRUE(URLLoaderBase::DecodeVxFileStream(split, ByteView("abc")));
  std::string expected = "0123456789012345678";
  // Of the 19 characters, 0, 6, 12 and 18 are changed, with the key starting over after "abc". The
  // first, '0' ^ 'a', becomes 'Q'.
  for (size_t i = 0; i < 4; ++i) expected[6 * i] ^= "abca"[i];
  EXPECT_EQ(ByteView(split).text(), expected + std::string(2, '\0'));
  // The marker is gone after the first call, so a second one on the same bytes is turned down with
  // false.
  EXPECT_FALSE(URLLoaderBase::DecodeVxFileStream(split, ByteView("abc")));
  EncryptResInfo::s_PackResKey.clear();
}

}  // namespace
