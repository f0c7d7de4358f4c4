// What stays on the device: settings, login files, chats.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include "core/storage/ChatCacheUtil.h"
#include "core/storage/LoginBridge.h"
#include "core/storage/SettingBridge.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

using namespace client;

namespace {

struct SettingTest : testing::Test {
  // Reload after the deletion empties the values held in memory, which would otherwise carry over
  // from the test before.
  SettingTest() {
    deleteFile(file());
    SettingBridge::Reload();
  }
  static std::string file() { return persistentFolder() + "/settings.a"; }
  static size_t lines() { return split(readText(file()), "\n", Empty::Drop).size(); }
};

TEST_F(SettingTest, KeepsTheLastValue) {
  EXPECT_EQ(SettingBridge::ReadValue("a"), "");
  SettingBridge::SetValue("a", "1");
  // The file is a journal: SetValue appends a line of key, tab and value, and the last line of a
  // key counts.
  EXPECT_EQ(readText(file()), "a\t1\n");
  SettingBridge::SetValue("a", "2");
  SettingBridge::SetValue("", "");
  EXPECT_EQ(readText(file()), "a\t1\na\t2\n\t\n");
  std::string errors;
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind) {
    errors += text + ";";
  };
  logged().add(listener);
  // Tab and line end separate keys, values and lines, so they are refused in a key as well as in a
  // value. The four calls give four errors and write nothing, and the message names the key but
  // not the value.
  SettingBridge::SetValue("b\t", "1");
  SettingBridge::SetValue("b\n", "1");
  SettingBridge::SetValue("b", "secret\t");
  SettingBridge::SetValue("b", "secret\n");
  logged().remove(listener);
  EXPECT_EQ(split(errors, ";", Empty::Drop).size(), 4u);
  EXPECT_TRUE(errors.starts_with("保存本地变量，含有非法字符\\t， key:b")) << errors;
  EXPECT_EQ(errors.find("secret"), errors.npos);
  SettingBridge::Reload();
  EXPECT_EQ(SettingBridge::ReadValue("a"), "2");
  EXPECT_EQ(SettingBridge::ReadValue("b"), "");
  EXPECT_EQ(lines(), 3u);
}

TEST_F(SettingTest, OldLinesAreClearedAway) {
  SettingBridge::SetValue("other", "x");
  // One line of "other" and 1000 of "a" make 1001. The next write is the 1000th to overwrite
  // something, and it rewrites the file with one line for each key, in the order of their first
  // appearance.
  for (int i = 0; i < 1000; ++i) SettingBridge::SetValue("a", toText(i));  // 999 of them overwrite
  EXPECT_EQ(lines(), 1001u);
  SettingBridge::SetValue("a", "last");
  EXPECT_EQ(readText(file()), "other\tx\na\tlast\n");

  for (int i = 0; i < 1000; ++i) {
    // Our memory doesn't know this line. It must survive the rewriting at i = 999, so that has to
    // take in what the file holds by then.
    if (i == 500) appendFile(file(), "theirs\t1\n");  // by another client of the same player
    SettingBridge::SetValue("a", toText(i));
  }
  EXPECT_EQ(readText(file()), "other\tx\na\t999\ntheirs\t1\n");

  // Loading clears up too. With 1000 repeats, the 3 odd lines and 1001 of "a" stay as 1004 lines;
  // with one more, one line for "x" and one for "a" are left.
  for (const int repeats : {1000, 1001}) {
    std::string text = "x\nx\ty\tz\nx\t\n";
    for (int i = 0; i <= repeats; ++i) text += "a\t" + toText(i) + "\n";
    replaceFile(file(), text);
    SettingBridge::Reload();
    EXPECT_EQ(SettingBridge::ReadValue("a"), toText(repeats));
    EXPECT_EQ(lines(), repeats == 1000 ? 1004u : 2u);
  }

  // The last line has no line end, as after a write that was cut off. It is dropped, "b" keeps its
  // whole value, and the next line isn't glued to the remains.
  replaceFile(file(), "a\t1\nb\twhole\nb\tcu");
  SettingBridge::Reload();
  SettingBridge::SetValue("c", "3");
  EXPECT_EQ(readText(file()), "a\t1\nb\twhole\nc\t3\n");
}

TEST_F(SettingTest, SurvivesAKill) {
  for (int round = 0; round < 5; ++round) {
    // The child writes until it is killed, 0 to 12 ms after the file has reached 100 lines, so the
    // rounds hit different moments. With 100 lines each of the 7 keys has been written.
    const pid_t child = ::fork();
    if (child == 0)
      for (int i = 0;; ++i) SettingBridge::SetValue("key" + toText(i % 7), std::string(500, char('a' + i % 26)));
    while (!fileExists(file()) || lines() < 100u) ::usleep(1000);
    ::usleep(useconds_t(3000 * round));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    SettingBridge::Reload();
    for (int i = 0; i < 7; ++i) {
      const std::string value = SettingBridge::ReadValue("key" + toText(i));
      EXPECT_EQ(value.size(), 500u);
      // A value is one letter 500 times. A cut value would be shorter, and a mixture of two would
      // show a second letter.
      EXPECT_EQ(value.find_first_not_of(value[0]), value.npos);
    }
    deleteFile(file());
    SettingBridge::Reload();
  }
}

TEST(LoginBridge, Files) {
  // A missing file gives no value at all, whereas the emptied one further down gives "".
  EXPECT_FALSE(LoginBridge::LoadSavedInfo("login"));
  LoginBridge::AppendInfo("login", "one ");
  LoginBridge::AppendInfo("login", "two");
  EXPECT_EQ(LoginBridge::LoadSavedInfo("login"), "one one two");
  const std::string path = LoginBridge::GetDirectoryPath() + "login";
  // SaveInfo must get past the write protection.
  setReadOnly(path, true);
  LoginBridge::SaveInfo("login", "");
  EXPECT_EQ(LoginBridge::LoadSavedInfo("login"), "");
  LoginBridge::DeleteFile(path);
  // Deleting what is already gone must do no harm.
  LoginBridge::DeleteFile(path);
  EXPECT_FALSE(fileExists(path));

  LoginBridge::SetStringPlayerPrefs("name", "Lin");
  EXPECT_EQ(LoginBridge::GetStringPlayerPrefs("name"), "Lin");
  LoginBridge::ClearAllPrefs();
  EXPECT_EQ(LoginBridge::GetStringPlayerPrefs("name"), "");
  EXPECT_EQ(split(LoginBridge::GetLocalIp(), ".").size(), 4u);
}

struct ChatTest : testing::Test {
  ChatTest() {
    ChatCacheUtil::ClearCache();
    deleteFile(file);
    // Takes the place of the chat's receiver: it notes each message and throws on "cut", to show
    // that one bad message doesn't end the loading. It captures the fixture, hence the destructor
    // takes it away.
    ChatCacheUtil::AddPrivateByJson = [this](const std::string& json) {
      if (json == "cut") throw Error("no message");
      loaded.push_back(json);
    };
  }
  ~ChatTest() override { ChatCacheUtil::AddPrivateByJson = nullptr; }
  void load() {
    loaded.clear();
    ChatCacheUtil::LoadCache(me, friends, 0);
  }
  const ChatCacheUtil::Id me{5, 0}, friends{1, 2};
  // The name joins both ids as 64-bit numbers, with the second half as the upper 32 bits: {1, 2}
  // is 2 * 4294967296 + 1 = 8589934593.
  const std::string file = persistentFolder() + "/cc/5_8589934593";
  std::vector<std::string> loaded;
};

TEST_F(ChatTest, TheLastMessagesAreLoadedOnce) {
  for (int i = 1; i <= 100; ++i) ChatCacheUtil::AddCache(me, friends, toText(i));
  // Messages added in this run are not handed out again. After ClearCache the same file yields its
  // last 50, which are 51 to 100.
  load();  // it is known already
  EXPECT_EQ(loaded.size(), 0u);
  ChatCacheUtil::ClearCache();
  load();
  ASSERT_EQ(loaded.size(), 50u);
  EXPECT_EQ(loaded.front(), "51");
  EXPECT_EQ(loaded.back(), "100");

  ChatCacheUtil::AddCache(me, friends, "图");
  std::vector<std::string> lines = split(readText(file), "\n", Empty::Drop);
  EXPECT_EQ(lines.size(), 51u);
  // A line holds the bytes of the UTF-8 text as decimal numbers: "51" is 53,49. That it comes
  // first shows that the oldest 50 were dropped.
  EXPECT_EQ(lines.front(), "53,49");
  EXPECT_EQ(lines.back(), "229,155,190");
  // These 50 bring the file from 51 to 101 lines without a trim. The next message drops the oldest
  // 50: 102 - 50 = 52.
  for (int i = 0; i < 50; ++i) ChatCacheUtil::AddCache(me, friends, "x");
  EXPECT_EQ(split(readText(file), "\n", Empty::Drop).size(), 101u);
  ChatCacheUtil::AddCache(me, friends, "x");
  EXPECT_EQ(split(readText(file), "\n", Empty::Drop).size(), 52u);

  ChatCacheUtil::DeleteCache(me, friends);
  load();
  EXPECT_EQ(loaded.size(), 0u);

  std::string longer;
  for (int i = 1; i <= 120; ++i) longer += "97\n";
  replaceFile(file, longer);
  ChatCacheUtil::ClearCache();
  load();
  EXPECT_EQ(loaded.size(), 50u);
  ChatCacheUtil::AddCache(me, friends, "x");
  // 120 lines and the new one, less the oldest 50, are 71. A trim takes away 50 and doesn't cut
  // down to a fixed length.
  EXPECT_EQ(split(readText(file), "\n", Empty::Drop).size(), 71u);
}

TEST_F(ChatTest, EarlierMessagesComeThoughAFriendWritesFirst) {
  for (int i = 1; i <= 70; ++i) ChatCacheUtil::AddCache(me, friends, toText(i));
  ChatCacheUtil::ClearCache();  // another run, which counts its own messages
  for (int i = 0; i < 101; ++i) ChatCacheUtil::AddCache(me, friends, "new");  // the last one trims the file
  // 70 + 101 - 50 = 121. Of the earlier run, messages 51 to 70 are left, and load() hands out
  // these 20 but not the 101 that this run knows.
  EXPECT_EQ(split(readText(file), "\n", Empty::Drop).size(), 121u);
  load();
  ASSERT_EQ(loaded.size(), 20u);
  EXPECT_EQ(loaded.front() + " " + loaded.back(), "51 70");
  load();
  EXPECT_EQ(loaded.size(), 0u);
  // They count from now on, or the file would grow with each such run.
  for (int i = 0; i < 31; ++i) ChatCacheUtil::AddCache(me, friends, "new");
  // 121 + 31 - 50 = 102, so one trim has taken place.
  EXPECT_EQ(split(readText(file), "\n", Empty::Drop).size(), 102u);
}

TEST_F(ChatTest, BadLinesAreSkipped) {
  // 97,98,99 is "abc" and 99,117,116 is "cut", on which the receiver throws. The empty line, the
  // words and the number with a loose comma are passed over. The last line counts although it has
  // no line end.
  replaceFile(file, "97,98,99\n\nno numbers\n97,\n99,117,116\n98");
  load();
  EXPECT_EQ(loaded, (std::vector<std::string>{"abc", "b"}));
  // The new message has to begin a line of its own, or it would be glued to the 98.
  ChatCacheUtil::AddCache(me, friends, "after the cut one");
  ChatCacheUtil::ClearCache();
  load();
  EXPECT_EQ(loaded, (std::vector<std::string>{"abc", "b", "after the cut one"}));
}

TEST_F(ChatTest, ChannelSettings) {
  EXPECT_EQ(ChatCacheUtil::GetChannelCache(me), "31,15,6");
  ChatCacheUtil::AddChannelCache(me, 1, 2, -3);
  EXPECT_EQ(ChatCacheUtil::GetChannelCache(me), "1,2,-3");
  // A file that can't be read as numbers counts like none, and the defaults come back.
  replaceFile(persistentFolder() + "/cchannel/5", "damaged");
  EXPECT_EQ(ChatCacheUtil::GetChannelCache(me), "31,15,6");
}

}  // namespace
