/*
 * Runs the file functions, FileStream and under() against real files in a folder below /tmp. The
 * fixture makes a new folder before a test and deletes it afterwards, and at() turns a short name
 * into a path in it. Some tests break work off in its middle, with a size limit or a kill, and
 * then check that readers still find whole content. The path tests at the end just compare text.
 */
#include "platform/io/file.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "platform/io/safe_path.h"

using namespace platform;

namespace {

class FileTest : public testing::Test {
 protected:
  void SetUp() override {
    char name[] = "/tmp/io-test-XXXXXX";
    root = ::mkdtemp(name);
  }
  void TearDown() override { deleteFolder(root); }
  std::string at(const std::string& name) const { return root + "/" + name; }
  std::string root;
};

TEST_F(FileTest, WritesReadsMovesAndLists) {
  // The folders a and a/b don't exist yet and are made on the way. Three bytes of UTF-8 mark and
  // "one" make 6 for readFile(), readText() drops the mark, and the appended "+" makes 7.
  replaceFile(at("a/b/one.txt"), "\xEF\xBB\xBFone");
  EXPECT_EQ(readFile(at("a//b/one.txt")).size(), 6u);
  EXPECT_EQ(readText(at("a/b/one.txt")), "one");
  appendFile(at("a/b/one.txt"), "+");
  EXPECT_EQ(fileSize(at("a/b/one.txt")), 7);

  copyFile(at("a/b/one.txt"), at("a/two.bin"));
  EXPECT_THROW(copyFile(at("a/b/one.txt"), at("a/two.bin"), false), IoError);
  EXPECT_THROW(moveFile(at("a/b/one.txt"), at("a/two.bin"), false), IoError);
  copyFile(at("a/two.bin"), at("a/two.bin"));  // onto itself: stays
  moveFile(at("a/two.bin"), at("new/folder/three.txt"));
  EXPECT_FALSE(fileExists(at("a/two.bin")));
  EXPECT_EQ(readText(at("new/folder/three.txt")), "one+");

  replaceFile(at("a/名.txt"), "");
  // The result is sorted by bytes: b comes before 名, which starts with 0xE5.
  EXPECT_EQ(listFiles(root, "*.txt", true),
            (std::vector{at("a/b/one.txt"), at("a/名.txt"), at("new/folder/three.txt")}));
  // One ? has to match a whole character, here three bytes of UTF-8.
  EXPECT_EQ(listFiles(at("a"), "?.t*t"), std::vector{at("a/名.txt")});
  EXPECT_EQ(listFolders(root), (std::vector{at("a"), at("new")}));

  EXPECT_TRUE(deleteFile(at("a/名.txt")));
  EXPECT_FALSE(deleteFile(at("a/名.txt")) || deleteFile(at("a")));
  EXPECT_THROW(readFile(at("nothing")), FileNotFound);
  EXPECT_THROW(readFile(at("a")), IoError);
  EXPECT_THROW(listFiles(at("nothing")), FileNotFound);
  EXPECT_THROW(replaceFile(at("a/b/one.txt/below"), "x"), IoError);
}

// A limit on the size of files ends a write in its middle, as a full disk does.
TEST_F(FileTest, AFullDiskLeavesNoHalfRecord) {
  const std::string path = at("records");
  appendFile(path, "one\n");
  struct rlimit before;
  ASSERT_EQ(::getrlimit(RLIMIT_FSIZE, &before), 0);
  // The default action of SIGXFSZ ends the process; ignored, it lets write() fail with an error
  // instead.
  const auto onSignal = ::signal(SIGXFSZ, SIG_IGN);
  // The file holds 4 bytes, so a limit of 7 lets "sec" through and stops the rest; these 3 bytes
  // have to be gone again afterwards. The hard limit stays, as a process without privileges could
  // not raise it again.
  const struct rlimit small = {7, before.rlim_max};
  ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &small), 0);
  EXPECT_THROW(appendFile(path, "second\n"), IoError);
  ::setrlimit(RLIMIT_FSIZE, &before);
  ::signal(SIGXFSZ, onSignal);
  EXPECT_EQ(readText(path), "one\n");
  appendFile(path, "three\n");
  EXPECT_EQ(readText(path), "one\nthree\n");
}

TEST_F(FileTest, KeepsPermissions) {
  replacePrivateFile(at("secret"), "1");
  replaceFile(at("secret"), "2");
  struct stat info;
  ASSERT_EQ(::stat(at("secret").c_str(), &info), 0);
  EXPECT_EQ(info.st_mode & 0777, 0600u);
  setReadOnly(at("secret"), true);
  EXPECT_TRUE(isReadOnly(at("secret")));
  replaceFile(at("secret"), "3");
  EXPECT_FALSE(isReadOnly(at("secret")));
}

TEST_F(FileTest, DeletesFoldersWithoutFollowingLinks) {
  replaceFile(at("outside/precious"), "1");
  replaceFile(at("inside/deep/er/file"), "2");
  ASSERT_EQ(::symlink(at("outside").c_str(), at("inside/deep/link").c_str()), 0);
  ASSERT_EQ(::symlink(at("outside").c_str(), at("link").c_str()), 0);
  EXPECT_EQ(listFiles(at("inside"), "*", true), std::vector{at("inside/deep/er/file")});
  // The slash at the end makes the system resolve the link to its target, yet the link itself has
  // to go and outside has to stay.
  EXPECT_TRUE(deleteFolder(at("link/")));
  EXPECT_TRUE(emptyFolder(at("inside")));
  EXPECT_TRUE(folderExists(at("inside")));
  EXPECT_TRUE(deleteFolder(at("inside")));
  EXPECT_TRUE(deleteFolder(at("inside")));
  EXPECT_EQ(listFolders(root), std::vector{at("outside")});
  EXPECT_EQ(readText(at("outside/precious")), "1");
}

TEST_F(FileTest, StreamsSeekAndCut) {
  FileStream file(at("folder/data"), FileStream::Create);
  file.write("0123456789");
  file.seek(4);
  file.write("xy");
  // Writing at 4 gave 0123xy6789 and left the position at 6; cutting to 8 bytes doesn't move it.
  file.resize(8);
  EXPECT_EQ(file.position(), 6);
  char text[9] = {};
  file.seek(0);
  EXPECT_EQ(file.read(text, 8), 8u);
  EXPECT_STREQ(text, "0123xy67");
  EXPECT_THROW(file.readExactly(text, 1), BadData);
  file.close();
  EXPECT_THROW(file.write("x"), IoError);

  FileStream more(at("folder/data"), FileStream::Append);
  more.write("!");
  EXPECT_EQ(more.size(), 9);
  EXPECT_THROW(FileStream(at("folder/none"), FileStream::Edit), FileNotFound);
}

// Whenever the writer dies, a reader finds one of the whole versions, and nothing piles up beside it.
TEST_F(FileTest, ReplacedFileIsWholeAfterAKill) {
  const std::string versions[] = {std::string(300'000, 'a'), std::string(500'000, 'b')};
  const std::string path = at("settings");
  replaceFile(path, versions[0]);
  for (int round = 0; round < 20; ++round) {
    // The delay before the kill grows from 2 to about 17 ms, so the kills hit different moments of
    // a write.
    const pid_t child = ::fork();
    if (child == 0) {
      for (int i = 0;; ++i) replaceFile(path, versions[i % 2], false);
    }
    ::usleep(useconds_t(2000 + round * 777));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    const std::string now = readText(path);
    ASSERT_TRUE(now == versions[0] || now == versions[1]) << "round " << round << ", " << now.size() << " bytes";
  }
  EXPECT_LE(listFiles(root).size(), 2u);
  replaceFile(path, "last");
  // A kill may leave one unfinished file behind, which the next replacement clears away.
  EXPECT_EQ(listFiles(root), std::vector{path});
}

TEST_F(FileTest, ThreadsReplaceOneFileInTurn) {
  std::vector<std::thread> threads;
  for (char c : {'a', 'b', 'c', 'd'})
    threads.emplace_back([&, c] {
      for (int i = 0; i < 50; ++i) replaceFile(at("shared"), std::string(10'000, c), false);
    });
  for (auto& thread : threads) thread.join();
  const std::string text = readText(at("shared"));
  EXPECT_EQ(text, std::string(10'000, text[0]));
  EXPECT_EQ(listFiles(root).size(), 1u);
}

TEST(SafePath, StaysBelowItsRoot) {
  struct Case {
    const char *name, *path;  // no path: refused
  };
  // Both slashes separate parts; empty parts and single dots drop out. Two dots are refused as a
  // whole part, but not inside a name such as ..a, and a path has to end in a name.
  const Case cases[] = {
      {"a.txt", "/root/a.txt"},
      {"a/b.txt", "/root/a/b.txt"},
      {"\\a\\b.txt", "/root/a/b.txt"},
      {"//a//./b.txt", "/root/a/b.txt"},
      {"..a/b..", "/root/..a/b.."},
      {"图/名", "/root/图/名"},
      {"..", nullptr},
      {"a/../../b", nullptr},
      {"a\\..\\b", nullptr},
      {"/../b", nullptr},
      {"C:/b", nullptr},
      {"\\c:b", nullptr},
      {"", nullptr},
      {"/", nullptr},
      {"a/", nullptr},
      {"a/.", nullptr},
  };
  for (const Case& c : cases) {
    if (c.path)
      EXPECT_EQ(under("/root", c.name), c.path);
    else
      EXPECT_THROW(under("/root", c.name), BadData) << c.name;
  }
  // The length is given because a plain literal would end at the zero byte and arrive as the valid
  // name a.
  EXPECT_THROW(under("/root", std::string("a\0b", 3)), BadData);

  EXPECT_EQ(under("/root/", "", "a"), "/root/a");
  EXPECT_EQ(under("/root", "x/y/", "a"), "/root/x/y/a");
  // The last argument is one plain name without separators, while the folder before it may have
  // several parts.
  EXPECT_THROW(under("/root", "x", "y/a"), BadData);
  EXPECT_THROW(under("/root", "x", "y\\a"), BadData);
  EXPECT_THROW(under("/root", "x", ""), BadData);
  EXPECT_THROW(under("/root", "x", ".."), BadData);
  EXPECT_THROW(under("/root", "../x", "a"), BadData);
}

}  // namespace
