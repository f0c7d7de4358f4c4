/*
 * Runs the bank builder as a real program on a copy of the demo sounds, then lists and loads what
 * it made. The fixture prepares the folder, the project and the builder's path; each test then
 * builds before it looks at names or banks.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "platform/io/file.h"
#include "tests/platform/app/temp_home.h"
#include "tools/banks/FMODBuilder.h"
#include "tools/banks/FMODLoader.h"

using namespace client;

namespace {

using Names = std::vector<std::string>;

// The copy lies in a folder with a blank in its name, so a path that is not passed as one argument
// breaks the tests. The builder is found relative to the running test program, through
// /proc/self/exe.
struct SoundBanks : testing::Test {
  SoundBanks() {
    std::filesystem::copy("demo/content/sounds", folder, std::filesystem::copy_options::recursive);
    replaceFile(project, R"({"master": "master", "banks": ["common", "tones"]})");
    setSetting("sound.builder",
               parentFolder(std::filesystem::read_symlink("/proc/self/exe").string()) + "/../tools_banks");
  }
  bool build() const { return FMODBuilder::BuildFMODProject("Mobile", project); }
  Names names() const { return FMODBuilder::GetResName("Mobile", project); }

  const TempHome home;
  const std::string folder = home.path + "/my sounds", project = folder + "/project.json";
  const std::string built = folder + "/Build/Mobile/";
};

}  // namespace

TEST_F(SoundBanks, AreBuiltListedAndLoaded) {
  // A bank left by an earlier build must be gone afterwards, so it may not appear among the names.
  replaceFile(built + "old.bank", "of an earlier build");
  ASSERT_TRUE(build());
  EXPECT_EQ(names(), (Names{"tones", "common"}));
  EXPECT_NE(readText(folder + "/Build/GUIDs.txt").find("/click\n"), std::string::npos);

  // The list of names leaves out the bank in the subfolder and includes the broken one. Loading
  // does the opposite: it finds tones below later/ and skips the file that is no bank.
  moveFile(built + "tones.bank", built + "later/tones.bank");
  replaceFile(built + "broken.Stream.bank", "no bank");
  EXPECT_EQ(names(), (Names{"common", "broken"}));
  const auto banks = FMODLoader::LoadBankCollection("Mobile", project, true);
  ASSERT_EQ(banks->m_soundDataList.size(), 2u);
  EXPECT_EQ(banks->m_soundDataList[1]->m_name, "tones");
  EXPECT_EQ(banks->m_soundDataList.at(size_t(banks->GetEvent("click")->m_dataIndex))->m_name, "common");
  EXPECT_EQ(banks->m_master.m_data, readFile(built + kMasterBank));
  EXPECT_TRUE(banks->m_master_string.bank());
  // Nothing was built for this platform, so there is no collection.
  EXPECT_FALSE(FMODLoader::LoadBankCollection("Desktop", project, true));
}

TEST_F(SoundBanks, AFailedBuildKeepsTheOldOnes) {
  ASSERT_TRUE(build());
  deleteFile(folder + "/tones/low.wav");
  EXPECT_FALSE(build());
  // The first program succeeds but builds nothing, the second reports failure and the third does
  // not exist.
  for (const char* builder : {"true", "false", "/there/is/none"}) {
    setSetting("sound.builder", builder);
    EXPECT_FALSE(build()) << builder;
  }
  EXPECT_EQ(names(), (Names{"tones", "common"}));
}

TEST_F(SoundBanks, TheStudioGetsTheProjectAsOneArgument) {
  // With rm in place of the studio, the project disappears only if its path, blank included,
  // arrived as a single argument.
  EXPECT_TRUE(FModStudioStart::_StudioRun("rm", project));
  EXPECT_FALSE(fileExists(project));
  EXPECT_THROW(FModStudioStart::_StudioRun(FModStudioStart::StudioPath(), project), IoError) << "none is named";
}
