// Screen, folders, preferences, clock texts and the machine's answers.
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/app/paths.h"
#include "platform/app/prefs.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/app/system_info.h"
#include "platform/app/wall_clock.h"
#include "platform/app/window.h"
#include "platform/base/error.h"
#include "platform/base/json.h"
#include "platform/io/file.h"
#include "platform/io/shared_file.h"
#include "platform/io/thread.h"
#include "platform/phone/plugin.h"
#include "tests/platform/app/temp_home.h"

using namespace platform;

// The screen takes its size from the window until a resolution is set; from then on a change of
// the window reaches windowWidth() but no longer screenWidth().
TEST(Screen, StartsAsTheWindowAndKeepsASetResolution) {
  openWindow(1920, 1080, true);
  EXPECT_EQ(screenWidth(), 1920);
  setWindowSize(1600, 900);
  EXPECT_EQ(screenHeight(), 900) << "nobody has set another";
  setResolution(1280, 720, true);
  EXPECT_EQ(screenWidth(), 1280) << "in the same call";
  setWindowSize(2340, 1080);
  EXPECT_EQ(screenWidth(), 1280);
  EXPECT_EQ(windowWidth(), 2340);
  // The plugin call reports the window's width, 2340, and not the 1280 that was set.
  EXPECT_EQ(plugin::call("", "GetScreenWidth", {}, plugin::Result::Int32), Value(2340));
  // A width of zero is refused as a whole, so the earlier 1280 stays.
  setResolution(0, 720, true);
  EXPECT_EQ(screenWidth(), 1280);
  openWindow(1280, 720, true);
}

TEST(Screen, KeepsItsProportionsInAnyWindow) {
  setResolution(1296, 720, false);
  EXPECT_EQ(screenInWindow(500, 900), (Rect{0, 311, 500, 278}));
  EXPECT_EQ(screenInWindow(1500, 360), (Rect{426, 0, 648, 360}));
  // An exact fit would be 711 rows high, but a window this close to the proportion is filled
  // without borders.
  EXPECT_EQ(screenInWindow(1280, 720), (Rect{0, 0, 1280, 720}));
  // The resolution is global, so later tests would inherit the odd one.
  setResolution(1280, 720, false);
}

TEST(Settings, ATypingErrorNamesItsFile) {
  const TempHome home;
  // The word after the colon has no quotes, which makes it broken JSON.
  replaceFile(home.path + "/mine.json", "{\"input\": mouse}");
  try {
    loadSettings(home.path + "/mine.json");
    // Reached just when loadSettings() has raised nothing.
    ADD_FAILURE();
  } catch (const BadData& e) {
    EXPECT_TRUE(std::string(e.what()).starts_with("the settings file " + home.path + "/mine.json: ")) << e.what();
  }
}

TEST(Paths, CanBeMovedAndHaveNoClosingSlash) {
  const TempHome home;
  // Both closing slashes go, otherwise the assets folder derived from this one would hold a double
  // slash.
  setSetting("folders.data", home.path + "/data//");
  EXPECT_EQ(dataFolder(), home.path + "/data");
  EXPECT_EQ(assetsFolder(), home.path + "/data/assets");
  // TempHome doesn't put this setting back, so it is emptied by hand. With an empty
  // folders.persistent the path is built below XDG_DATA_HOME instead.
  setSetting("folders.data", "");
  setSetting("folders.persistent", "");
  setenv("XDG_DATA_HOME", home.path.c_str(), 1);
  EXPECT_EQ(persistentFolder(), home.path + "/com.pomex.pomex/Android/data/com.pomex.pomex/files");
  // Nothing in the test makes this folder; asking for its path is enough.
  EXPECT_TRUE(folderExists(persistentFolder()));
  unsetenv("XDG_DATA_HOME");
}

TEST(Prefs, KeepTypesAndPrivacy) {
  const TempHome home;
  prefs::setText("name", "林");
  prefs::setNumber("level", 3);
  prefs::setDecimal("volume", 0.25f);
  prefs::save();
  // This change isn't saved, so reload() throws it away and the 3 on the disk comes back.
  prefs::setNumber("level", 4);
  prefs::reload();
  EXPECT_EQ(prefs::text("name"), "林");
  EXPECT_EQ(prefs::number("level"), 3);
  EXPECT_EQ(prefs::decimal("volume"), 0.25f);
  // The stored value is a text; asking for it as a number gives the caller's fallback.
  EXPECT_EQ(prefs::number("name", 7), 7) << "of another type";
  struct stat file;
  ASSERT_EQ(stat((persistentFolder() + "/preferences.json").c_str(), &file), 0);
  // The mask leaves the permission bits: read and write for the owner, nothing for others.
  EXPECT_EQ(file.st_mode & 0777, 0600u);
  prefs::remove("name");
  EXPECT_FALSE(prefs::has("name"));
  // Removing works on the values in memory. It takes the save to empty the file, or reload() would
  // bring "level" back.
  prefs::removeAll();
  prefs::save();
  prefs::reload();
  EXPECT_FALSE(prefs::has("level"));
}

TEST(Prefs, AChangeIsOnTheDiskWithinSeconds) {
  const TempHome home;
  const std::string path = persistentFolder() + "/preferences.json";
  prefs::setNumber("level", 5);
  prefs::saveInTime();
  // The first call notes the change but doesn't write yet, so several changes in a row can share
  // one write.
  EXPECT_FALSE(fileExists(path)) << "others may follow";
  // Polls as a running game would, for about 5 seconds at most (100 rounds of 0.05).
  for (int i = 0; i < 100 && !fileExists(path); ++i) {
    sleepFor(0.05);
    prefs::saveInTime();
  }
  // Reading anew proves that the value comes from the file and not from memory.
  prefs::reload();
  EXPECT_EQ(prefs::number("level"), 5);
}

// A save merges this client's own changes into what the file holds by then, instead of writing its
// whole memory over it.
TEST(Prefs, TwoClientsOfOnePlayerLoseNothing) {
  const TempHome home;
  const std::string path = persistentFolder() + "/preferences.json";
  prefs::setNumber("mine", 1);
  prefs::setNumber("old", 1);
  prefs::save();
  // Plays the second client, which writes while the first still has the older values in memory.
  changePrivateFile(path,
                    [](const std::string& text) { return writeJson(parseJson(text).set("theirs", 2).set("mine", 3)); });
  prefs::setNumber("more", 4);
  prefs::remove("old");
  prefs::save();
  // "mine" stays 3 because this client hasn't touched it since its own save; "more" is added,
  // "old" is gone and "theirs" is kept.
  EXPECT_EQ(parseJson(readText(path)), parseJson(R"({"mine": 3, "theirs": 2, "more": 4})"));
}

TEST(Prefs, SurviveAKillInTheMiddleOfSaving) {
  const TempHome home;
  // A long value makes a half-written file show as a shorter text or as none.
  prefs::setText("long", std::string(100000, 'x'));
  prefs::save();
  for (int round = 0; round < 5; ++round) {
    const pid_t child = fork();
    // The child never leaves this loop by itself, so it can't run on into the remaining tests.
    if (child == 0)
      for (int i = 0;; ++i) {
        prefs::setNumber("count", i);
        prefs::save();
      }
    // Waits 20 ms in the first round and 48 ms in the last, so the kill falls at different moments
    // of a save.
    usleep(useconds_t(20000 + 7000 * round));
    kill(child, SIGKILL);
    // The child must be gone before the file is read, or it might still be writing.
    waitpid(child, nullptr, 0);
    prefs::reload();
    ASSERT_EQ(prefs::text("long").size(), 100000u);
  }
}

// An unreadable file is renamed, not deleted, and the preferences start empty.
TEST(Prefs, ABrokenFileIsKeptAsideAndAFailedWriteRaises) {
  const TempHome home;
  replaceFile(persistentFolder() + "/preferences.json", "{\"a\": ");
  prefs::reload();
  EXPECT_FALSE(prefs::has("a"));
  EXPECT_TRUE(fileExists(persistentFolder() + "/preferences.json.broken"));
  // A folder now stands at the file's own path, so the file can't be written there.
  makeFolders(persistentFolder() + "/preferences.json/in the way");
  prefs::setNumber("a", 1);
  EXPECT_THROW(prefs::save(), IoError);
  deleteFolder(persistentFolder() + "/preferences.json");
  // The failed save hasn't forgotten the change: this one writes it without it being set again.
  prefs::save();
  prefs::reload();
  EXPECT_EQ(prefs::number("a"), 1);
}

TEST(WallClock, WritesPatterns) {
  using namespace std::chrono;
  const WallTime time = sys_days(year(2024) / 3 / 9) + hours(17) + minutes(5) + milliseconds(42);
  // Small hh counts twelve hours, so 17 becomes 05, and small mm means minutes even where a month
  // would be expected: the last pattern gives 05 twice. Four f are ten-thousandths of a second, so
  // 42 ms read 0420.
  for (const auto& [pattern, text] : std::initializer_list<std::pair<std::string_view, std::string_view>>{
           {"yyyyMMdd_HHmmss", "20240309_170500"},
           {"HH:mm:ss.fff", "17:05:00.042"},
           {"MM-dd HH:mm:ss:ffff", "03-09 17:05:00:0420"},
           {"yyyymmddhhmmss", "20240509050500"},
       })
    EXPECT_EQ(formatTime(time, pattern, TimeZone::Utc), text);
}

TEST(SystemInfo, AnswersForAPhoneOnALinuxMachine) {
  const TempHome home;
  EXPECT_EQ(runtimePlatform(), RuntimePlatform::Android);
  EXPECT_GE(processorMegahertz(), 500);
  EXPECT_GE(systemMemoryMegabytes(), 256);
  EXPECT_GT(freeMemoryBytes(), 1 << 20);
  const std::string id = deviceId();
  // Drops whatever isn't on the disk; the id has to be the same afterwards.
  prefs::reload();
  EXPECT_EQ(deviceId(), id);
  EXPECT_EQ(id.size(), 36u);
  setenv("LC_ALL", "zh_TW.UTF-8", 1);
  EXPECT_EQ(systemLanguage(), "ChineseTraditional");
  unsetenv("LC_ALL");
  EXPECT_EQ(systemProperty("supportsAudio"), "True");
  // An unknown property is answered with an empty text, not with an error.
  EXPECT_EQ(systemProperty("nonsense"), "");
}
