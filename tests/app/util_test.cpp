// Files, archives, and the small helpers for texts, numbers and secrets.
#include <gtest/gtest.h>

#include <cmath>

#include "app/util/CommonUtil.h"
#include "app/util/GameStringProxy.h"
#include "core/Errors.h"
#include "core/pools/CommonRecyclePool.h"
#include "core/streams/CryptoUtils.h"
#include "core/streams/FileUtils.h"
#include "core/streams/ZipUtils.h"
#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

using namespace client;

namespace {

// Must be called inside a running test, as current_test_info() is null otherwise. The path uses
// the test's name without its suite, so two tests of the same name that both call this would share
// a folder.
std::string newFolder() {
  return temporaryFolder() + "/" + testing::UnitTest::GetInstance()->current_test_info()->name();
}

// Paths below a folder, each with its file's text.
std::string tree(const std::string& folder) {
  // Expects the folder without a trailing slash, as the + 1 below skips the separator. Each entry
  // ends in a space, hence the space closing the expected texts; no files give an empty text.
  std::string out;
  for (const std::string& path : listFiles(folder, "*", true))
    out += path.substr(folder.size() + 1) + "=" + readText(path) + " ";
  return out;
}

TEST(FileUtils, Writes) {
  const std::string root = newFolder();
  std::vector<std::string> errors;
  // Holds a reference to the local vector, so it has to be removed from the log before the test
  // ends.
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error) errors.push_back(text);
  };
  logged().add(listener);
  EXPECT_TRUE(FileUtils::CreateFile(root + "/a/", "b", "a long text"));
  // Replaces the longer text whole: with "er" appended next, the file reads "shorter" and nothing
  // of "a long text" remains.
  EXPECT_TRUE(FileUtils::CreateFile(root + "/a/b", "", "short"));
  EXPECT_TRUE(FileUtils::AppendFile(root + "/a/", "b", "er"));
  EXPECT_TRUE(FileUtils::AppendFile(root + "/c/", "d", "new"));
  EXPECT_EQ(errors.size(), 0u);
  EXPECT_FALSE(FileUtils::CreateFile("", "", "x"));
  EXPECT_EQ(errors.back(), "CreateFile path is null ");
  EXPECT_FALSE(FileUtils::CreateFile(root + "/a/b/", "c", "x"));  // below a file
  EXPECT_TRUE(errors.back().starts_with("创建目录失败 dir = " + root + "/a/b   message = ")) << errors.back();
  EXPECT_FALSE(FileUtils::CreateFile(root + "/a", "", "x"));  // a folder
  // The last argument permits overwriting; a/b exists, so the copy is refused and its text stays.
  EXPECT_FALSE(FileUtils::CopyFile(root + "/c/d", root + "/a/b", false));
  EXPECT_FALSE(FileUtils::CopyFile(root + "/none", root + "/a/b", true));
  // One error for each of the five failed calls since the count was 0.
  EXPECT_EQ(errors.size(), 5u);
  EXPECT_EQ(tree(root), "a/b=shorter c/d=new ");
  EXPECT_TRUE(FileUtils::CopyFile(root + "/c/d", root + "/a/b", true));
  FileUtils::ReName(root + "/c/d", root + "/e/f");
  // The missing source must neither throw nor harm e/f, which the line before has just filled.
  FileUtils::ReName(root + "/none", root + "/e/f");
  EXPECT_EQ(tree(root), "a/b=new e/f=new ");
  logged().remove(listener);

  EXPECT_FALSE(FileUtils::ReadFile(root + "/none"));
  EXPECT_FALSE(FileUtils::ReadFileToBase64(root + "/none"));
  EXPECT_EQ(FileUtils::ReadFileToBase64(root + "/e/f"), "bmV3");
}

TEST(FileUtils, Folders) {
  const std::string root = newFolder();
  makeFolders(root);
  EXPECT_TRUE(FileUtils::EnsureDirectory(root + "/x/y/"));
  EXPECT_TRUE(folderExists(root + "/x/y"));
  // Makes the folders above the last part but not file.txt itself; with the closing slash above, y
  // is made too.
  EXPECT_TRUE(FileUtils::EnsureDirectory(root + "/x/z/file.txt"));
  EXPECT_TRUE(folderExists(root + "/x/z"));
  EXPECT_FALSE(folderExists(root + "/x/z/file.txt"));
  // Neither path leaves a folder to make: one has no slash, the other nothing before its slash.
  // The result is false, not an exception.
  EXPECT_FALSE(FileUtils::EnsureDirectory("name"));
  EXPECT_FALSE(FileUtils::EnsureDirectory("/absolute"));

  // Each file's text is its own path below "from", so a copy still shows where it came from.
  for (const char* name : {"one.txt", "two.bin", "sub/three.txt", "sub/deep/four.txt"})
    replaceFile(root + "/from/" + name, name);
  // The order matters here: files of subfolders come before the folder's own, deepest first.
  const auto found = FileUtils::FindFile(root + "/from", "*.txt");
  EXPECT_EQ(found, (std::vector<std::string>{root + "/from/sub/deep/four.txt", root + "/from/sub/three.txt",
                                             root + "/from/one.txt"}));
  FileUtils::CopyFileOrDirectory(root + "/from/sub", root + "/from/sub/copy");  // into itself
  FileUtils::CopyFileOrDirectory(root + "/from/one.txt", root + "/from/sub/copy");
  // No "copy/" entry may appear: the target lies inside the source and must not be copied into
  // itself. The single file lands in the folder under its own name.
  EXPECT_EQ(tree(root + "/from/sub/copy"), "deep/four.txt=sub/deep/four.txt one.txt=one.txt three.txt=sub/three.txt ");

  FileUtils::DeletePathFiles(root + "/from");
  EXPECT_EQ(listFiles(root + "/from").size(), 0u);
  // The files are gone but "sub" stays, whereas CreateEmptyPath below clears the folders too.
  EXPECT_EQ(listFolders(root + "/from").size(), 1u);
  EXPECT_THROW(FileUtils::DeletePathFiles(root + "/none"), IoError);
  FileUtils::CreateEmptyPath(root + "/from");
  EXPECT_EQ(listFolders(root + "/from").size(), 0u);
  FileUtils::DeletePathAndCurr(root + "/from");
  // Deleting a folder that is already gone must pass quietly, unlike DeletePathFiles, which
  // throws.
  FileUtils::DeletePathAndCurr(root + "/from");
  EXPECT_FALSE(folderExists(root + "/from"));
}

TEST(FileUtils, PathsAndAddresses) {
  EXPECT_EQ(FileUtils::CombinePath("a\\b", "/c"), "a/b/c");
  EXPECT_EQ(FileUtils::CombinePath("a/", "c"), "a/c");
  EXPECT_EQ(FileUtils::CombinePath("", "c"), "/c");
  EXPECT_EQ(FileUtils::GetTimeUrl(""), "");
  // An address that already carries a time is left alone; otherwise one is added with ? or, after
  // an existing query, with &.
  EXPECT_EQ(FileUtils::GetTimeUrl("u?a=1&time=2"), "u?a=1&time=2");
  EXPECT_TRUE(FileUtils::GetTimeUrl("u").starts_with("u?time=1"));
  EXPECT_TRUE(FileUtils::GetTimeUrl("u?x=1").starts_with("u?x=1&time=1"));
}

TEST(ZipUtils, OutAndInAgain) {
  const std::string root = newFolder();
  replaceFile(root + "/from/a.txt", "a");
  replaceFile(root + "/from/sub/b.meta", "b");
  replaceFile(root + "/from/sub/c.META", "c");
  std::string entries;
  for (int i = 0; i < 2; ++i)  // the second time the archive lies there already
    ZipUtils::ZipFileDirectory(root + "/from", root + "/from/all.zip",
                               [&](const std::string& e) { entries += e + " "; }, {".meta"});
  // Both rounds list the same two entries, so the archive inside the folder doesn't pack itself.
  // The ending filter minds case: b.meta is dropped, c.META kept.
  EXPECT_EQ(entries, "a.txt sub/c.META a.txt sub/c.META ");

  replaceFile(root + "/to/a.txt", "mine");
  std::vector<float> progress;
  // With false, files already there are kept, so a.txt still reads "mine"; the later call with
  // true replaces it.
  ZipUtils::UnZip(root + "/from/all.zip", root + "/to", false, [&](float f) { progress.push_back(f); });
  EXPECT_EQ(tree(root + "/to"), "a.txt=mine sub/c.META=c ");
  EXPECT_EQ(progress.size(), 3u);
  EXPECT_EQ(progress.back(), 1);
  ZipUtils::UnZip(readFile(root + "/from/all.zip"), root + "/to/", true);
  EXPECT_EQ(tree(root + "/to"), "a.txt=a sub/c.META=c ");

  OrderedMap<std::string, Bytes> files;
  files.set("z", Bytes{'1'});
  // Unpacked below root/memory, this name would land at root/out, outside the target. It must
  // appear in neither place.
  files.set("../out", Bytes{'2'});
  files.set("a", Bytes{'3'});
  ZipUtils::WriteZip(root + "/memory.zip", files, 9);
  ZipUtils::UnZip(root + "/memory.zip", root + "/memory", true);
  EXPECT_EQ(tree(root + "/memory"), "a=3 z=1 ");
  EXPECT_FALSE(fileExists(root + "/out"));

  ZipUtils::ZipFile(root + "/to/a.txt", root + "/one.zip");
  ZipUtils::UnZip(root + "/one.zip", root + "/one", true);
  EXPECT_EQ(tree(root + "/one"), "a.txt=a ");
  // Written out instead of EXPECT_THROW because the message is compared too.
  try {
    ZipUtils::ZipFile("none", root + "/none.zip");
    ADD_FAILURE();
  } catch (const FileNotFound& e) {
    EXPECT_STREQ(e.what(), "指定要压缩的文件: none 不存在!");
  }
  EXPECT_THROW(ZipUtils::UnZip(Bytes(100, 'x'), root + "/bad", true), BadData);

  EXPECT_EQ(ZipUtils::UnCompressByGZip(deflate("text 图", Packing::Gzip)), "text 图");
  EXPECT_EQ(ZipUtils::UnCompressByGZip({}), "");
  EXPECT_THROW(ZipUtils::UnCompressByGZip("no gzip"), BadData);
}

TEST(CryptoUtils, BothWays) {
  // Has to run before the key is set below; a missing key gives an empty result, not an exception.
  EXPECT_FALSE(CryptoUtils::EncryptAES("no key is set"));
  setSetting("crypto.aesKey", "mE4dNg79PbZy3YbC");
  setSetting("crypto.aesIV", "7hRk0VbY3sJc9GfA");
  const auto packed = CryptoUtils::EncryptAES("sixteen bytes ok");
  ASSERT_TRUE(packed);
  // The text fills one 16-byte block exactly, so padding adds a whole further block: 16 + 16 = 32.
  EXPECT_EQ(packed->size(), 32u);
  EXPECT_EQ(ByteView(*CryptoUtils::DecryptAES(*packed)).text(), "sixteen bytes ok");
  // Seven bytes are no whole number of blocks, so there is nothing to decrypt.
  EXPECT_FALSE(CryptoUtils::DecryptAES("7 bytes"));
  setSetting("crypto.aesKey", "");
  setSetting("crypto.aesIV", "");

  Bytes bytes{1, 2, 3};
  // Works in place; of these three bytes the middle one keeps its value.
  CryptoUtils::EncryptSimple(bytes);
  EXPECT_NE(bytes[0], 1);
  EXPECT_EQ(bytes[1], 2);
  EXPECT_NE(bytes[2], 3);
  CryptoUtils::DecryptSimple(bytes);
  EXPECT_EQ(bytes, (Bytes{1, 2, 3}));
}

TEST(GameStringProxy, NumbersAsTexts) {
  struct Case {
    double number;
    int32_t digit;
    std::string upTo, exactly;
  };
  // Halves round away from zero, as -2.5 gives -3. Digits of 5 and -1 both act as 2. 1.005 gives
  // 1.01 although its binary value lies slightly below 1.005. The first text drops trailing zeros,
  // the second keeps them.
  const Case cases[] = {
      {1.5, 0, "2", "2"},         {-2.5, 0, "-3", "-3"},      {2.5, 2, "2.5", "2.50"},
      {1.234, 5, "1.23", "1.23"}, {1.005, 2, "1.01", "1.01"}, {0.04, 1, "0", "0.0"},
      {7, 1, "7", "7.0"},         {1.999, -1, "2", "2.00"},   {1e9, 2, "1000000000", "1000000000.00"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(GameStringProxy::NumToString(c.number, c.digit), c.upTo) << c.number;
    EXPECT_EQ(GameStringProxy::NumToString2(c.number, c.digit), c.exactly) << c.number;
  }
  // Cuts toward zero without rounding. 1.15 * 100 is 114.99999999999999 in doubles, so plain
  // scaling and cutting would give 1.14; 1e20 is beyond a 64-bit integer.
  const std::tuple<double, int32_t, double> cut[] = {{1.289, 2, 1.28}, {-1.289, 2, -1.28}, {1.15, 2, 1.15},
                                                     {12.7, 0, 12},    {1.5e-5, 0, 0},     {1e20, 2, 1e20}};
  for (const auto& [number, digit, result] : cut) EXPECT_EQ(GameStringProxy::NumDigit(number, digit), result) << number;
}

TEST(GameStringProxy, Texts) {
  // The index counts UTF-16 units: a is 0, 图 is 1, and 2 is the first half of the emoji's
  // surrogate pair.
  EXPECT_EQ(GameStringProxy::GetChar("a图😀", 2), 0xD83D);
  EXPECT_THROW(GameStringProxy::GetChar("a", 1), OutOfRanceError);
  EXPECT_EQ(GameStringProxy::Split("a,,b", GameStringProxy::s_Arr_UNDER_CHAR_DOU),
            (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(GameStringUtils::GetNameLength("ab"), 4);
  EXPECT_EQ(GameStringUtils::GetNameLength("é"), 2);
  EXPECT_EQ(GameStringUtils::GetNameLength("中文"), 6);
  // Counts as much as two Chinese characters at 3 each; the Latin letters above count 2 each.
  EXPECT_EQ(GameStringUtils::GetNameLength("😀"), 6);
  // The doubled quotes are reduced to single ones and the object is put under the given name; the
  // second variant also wraps it in an array.
  EXPECT_EQ(JsonHelper::parseJsonObjectWithFix(R"({""a"":1})", "list"), R"({"list":{"a":1}})");
  EXPECT_EQ(JsonHelper::parseJsonObjectWithFix2(R"({""a"":1})", "list"), R"({"list":[{"a":1}]})");
}

TEST(CommonUtil, Texts) {
  EXPECT_EQ(CommonUtil::CombimePath({"a\\b/", "/c", "d"}), "a/b/c/d");
  EXPECT_EQ(CommonUtil::CombimePath({"http://host", "list.txt"}), "http://host/list.txt");
  EXPECT_EQ(CommonUtil::CombimePath({"", "a"}), "/a");

  // Below 10000 the decimals are cut whatever the flag says. From there the number is divided by
  // 10000 for 万, as 123456 gives 12.3, and 150000000 by 100000000 for 亿. NaN gives an empty text.
  const std::tuple<double, int32_t, bool, std::string> numbers[] = {
      {9999, 2, true, "9999"},    {-12.7, 2, true, "-12"},       {10000, 2, true, "1万"}, {123456, 1, true, "12.3万"},
      {123456, 1, false, "12万"}, {150000000, 2, true, "1.5亿"}, {NAN, 1, true, ""},
  };
  for (const auto& [number, digits, decimals, text] : numbers)
    EXPECT_EQ(CommonUtil::GetRuleDecimalVal(number, digits, decimals), text);
  // Halves go to the even neighbour: 12.5 hundredths become 12, 13.5 become 14. Negative digits
  // act as 0.
  EXPECT_EQ(CommonUtil::MathRound(0.125, 2), 0.12);
  EXPECT_EQ(CommonUtil::MathRound(0.135, 2), 0.14);
  EXPECT_EQ(CommonUtil::MathRound(2.5, -1), 2);

  // Placeholders inside an inserted argument are filled as well: {0} becomes x{1}, whose {1} then
  // becomes y.
  EXPECT_EQ(CommonUtil::StrFormat("{0} and {1}, {0}", {"x{1}", "y"}), "xy and y, xy");
  EXPECT_EQ(CommonUtil::StrFormat("{0}"), "{0}");
  const ValueList list{1, 2.5, nullptr, "c"};
  EXPECT_EQ(CommonUtil::StringJoin(&list, false), "[1,2.5,,c]");
  // The flag decides what a null list does: true gives the text "null", false throws.
  EXPECT_EQ(CommonUtil::StringJoin(nullptr, true), "null");
  EXPECT_THROW(CommonUtil::StringJoin(nullptr, false), NullReference);

  std::vector<int> to{1, 2, 3};
  // The last argument is the number of items copied, so 9 is ignored and 3 survives. Asking for
  // more than the source holds throws.
  MyContainerProxy::ArrayCopyTo({7, 8, 9}, to, 2);
  EXPECT_EQ(to, (std::vector<int>{7, 8, 3}));
  EXPECT_THROW(MyContainerProxy::ArrayCopyTo({7}, to, 2), OutOfRange);
}

TEST(CommonRecyclePool, KeepsAFewEmptyRecords) {
  CommonRecyclePool pool;
  const auto record = pool.GetElementVoInRecyclePool();
  *record = {5, 6};
  pool.SetElementVoInRecyclePool(record);
  // A record given back twice must be kept once, or two later callers would share it; null is
  // ignored. The final check proves both, since the second request yields another record.
  pool.SetElementVoInRecyclePool(record);
  pool.SetElementVoInRecyclePool(nullptr);
  EXPECT_EQ(pool.GetElementVoInRecyclePool(), record);
  // The values 5 and 6 must not reach the next user of the record.
  EXPECT_EQ(record->_uElementCombineID, 0);
  EXPECT_EQ(record->_uHandleID, 0u);
  EXPECT_NE(pool.GetElementVoInRecyclePool(), record);
}

}  // namespace
