/*
 * Tests the file helper in a folder of its own, to which the persistent folder setting points
 * while a test runs. `package` builds compressed script packages in memory, right or deliberately
 * wrong, for the unpacking tests. The version test takes one file through three states, absent,
 * well formed and damaged, and compares its bytes with the values in `GlobalConfig`. The last test
 * checks which files are deleted by name.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/streams/FileHelper.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "platform/app/settings.h"
#include "platform/io/file.h"

using namespace client;

namespace {

class FileHelperTest : public testing::Test {
 protected:
  FileHelperTest() {
    // An aborted run may have left files that would spoil the listings.
    deleteFolder(folder);
    makeFolders(folder);
    setSetting("folders.persistent", folder);
  }
  ~FileHelperTest() override {
    setSetting("folders.persistent", outer);
    deleteFolder(folder);
  }
  static Bytes package(const std::string& magic, const std::vector<std::pair<std::string, std::string>>& files,
                       int missing = 0) {
    KerrowStream out;
    out.WriteString(magic);
    out.WriteInt(int32_t(files.size()));
    for (const auto& [name, text] : files) {
      out.WriteString(name);
      // With `missing` the announced length is greater than the text, as in a package cut short.
      out.WriteInt(int32_t(text.size()) + missing);
      out.Write(text);
    }
    return UtilCompress::CompressInZlib(out.GetBuffer());
  }
  // Both members are set before the constructor's body runs, so `outer` still holds the setting
  // from before the test.
  const std::string folder = testing::TempDir() + "Android_file_helper", outer = setting("folders.persistent");
};

TEST_F(FileHelperTest, UnpacksScriptPackages) {
  const std::string scripts = folder + "/lua";
  // The backslash in a name is taken as a folder separator.
  replaceFile(folder + "/pack.zip", package("vrn", {{"main.lua", "print(1)"}, {"ui\\view.lua", ""}}));
  EXPECT_TRUE(FileHelper::UnpackLuaFile(folder + "/pack.zip", scripts));
  EXPECT_EQ(readText(scripts + "/main.lua"), "print(1)");
  EXPECT_TRUE(fileExists(scripts + "/ui/view.lua"));

  EXPECT_TRUE(FileHelper::UnpackLuaStream(package("vrn", {}), scripts));
  EXPECT_FALSE(FileHelper::UnpackLuaStream(package("abc", {}), scripts));
  EXPECT_FALSE(FileHelper::UnpackLuaStream(package("vrn", {{"a", "1"}}, 5), scripts));
  EXPECT_FALSE(FileHelper::UnpackLuaStream(Bytes{1, 2, 3}, scripts));
  EXPECT_FALSE(FileHelper::UnpackLuaFile(folder + "/none.zip", scripts));
}

TEST_F(FileHelperTest, NeverUnpacksOutsideTheFolder) {
  // The target is a subfolder, so a file that climbed one level out of it would show up in the
  // listing of `folder` below.
  for (const char* name : {"../out.lua", "a/../../out.lua", "C:\\out.lua"})
    EXPECT_FALSE(FileHelper::UnpackLuaStream(package("vrn", {{name, "x"}}), folder + "/lua")) << name;
  EXPECT_TRUE(FileHelper::UnpackLuaStream(package("vrn", {{"/in.lua", "x"}}), folder + "/lua"));
  EXPECT_EQ(listFiles(folder, "*", true), std::vector{folder + "/lua/in.lua"});
}

TEST_F(FileHelperTest, KeepsTheVersionsOfTheLocalResources) {
  const std::string path = FileHelper::VersionPath();
  // Without a file there is nothing to update and the result is 0; a damaged file gives -1 further
  // down.
  EXPECT_EQ(FileHelper::WriteVersionConf(1, 2, true), 0);
  EXPECT_EQ(FileHelper::ReadVersionConf(), (std::array<int32_t, 3>{-1, -1, 0}));

  // A 7, B 8, downloaded; patches 5 -> 1, 5 -> 2 (ignored), 3 -> 9
  replaceFile(path, Bytes{7, 0, 0, 0, 8, 0, 0, 0, 1, 3, 0, 0, 0, 5, 0, 0, 0, 1, 0,
                          0, 0, 5, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 9, 0, 0, 0});
  EXPECT_EQ(FileHelper::LoadVersion(path), 7);
  EXPECT_EQ(GlobalConfig::s_nResVersionB, 8);
  EXPECT_TRUE(GlobalConfig::s_bExtraPackDownloaded);
  const OrderedMap<int32_t, int32_t> patches{{5, 1}, {3, 9}};
  EXPECT_EQ(GlobalConfig::s_mapResID2Version, patches);

  EXPECT_EQ(FileHelper::WriteVersionConf(10, 11, false), 1);
  // The count is 2 instead of 3, as the second patch for 5 is gone.
  EXPECT_EQ(readFile(path),
            (Bytes{10, 0, 0, 0, 11, 0, 0, 0, 0, 2, 0, 0, 0, 5, 0, 0, 0, 1, 0, 0, 0, 3, 0, 0, 0, 9, 0, 0, 0}));
  EXPECT_EQ(FileHelper::ReadVersionConf(), (std::array<int32_t, 3>{10, 11, 0}));

  EXPECT_TRUE(FileHelper::SaveVersion(path, nullptr));
  // `GlobalConfig` still holds 7, 8 and true: `WriteVersionConf` changed the file, not these
  // values.
  EXPECT_EQ(readFile(path), (Bytes{7, 0, 0, 0, 8, 0, 0, 0, 1}));
  FileHelper::LoadVersion(path);
  EXPECT_FALSE(GlobalConfig::s_mapResID2Version);

  // Three bytes are too few for the first number, and 9 is no valid flag.
  for (const Bytes& damaged : {Bytes{7, 0, 0}, Bytes{7, 0, 0, 0, 8, 0, 0, 0, 9}}) {
    replaceFile(path, damaged);
    EXPECT_EQ(FileHelper::WriteVersionConf(1, 2, true), -1);
    EXPECT_EQ(FileHelper::ReadVersionConf(), (std::array<int32_t, 3>{-1, -1, 0}));
    EXPECT_EQ(FileHelper::LoadVersion(path), 1);
    EXPECT_FALSE(GlobalConfig::s_bExtraPackDownloaded);
  }
}

TEST_F(FileHelperTest, DeletesFilesByTheirNames) {
  for (const char* name : {"/log_1.txt", "/log_2.dat", "/old.txt", "/sub/log_3.txt"}) replaceFile(folder + name, "x");
  // log_2.dat has another ending, and the file in `sub` is not reached.
  FileHelper::ClearFilesByPreSuffix(folder, "log_", ".txt");
  FileHelper::ClearFilesByPreSuffix(folder, "", ".txt");
  EXPECT_EQ(listFiles(folder, "*", true).size(), 3u);
  FileHelper::DeleteFolder(folder);
  EXPECT_TRUE(folderExists(folder));
  EXPECT_TRUE(listFolders(folder).empty());
}

}  // namespace
