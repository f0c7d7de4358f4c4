/*
 * Packs a folder of scripts into one file and reads it back, into the module map or into files,
 * and checks that damaged packs are turned down. The round trip compares order, names and
 * contents; the damaged packs are made from a good one by changing single bytes. The last test
 * unpacks in the background, where the answer arrives only while the test keeps running the main
 * queue.
 */
#include <unistd.h>

#include "engine/lua/LuaLZ4Helper.h"
#include "platform/app/paths.h"
#include "platform/base/pack.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "tests/engine/scripts.h"

using namespace client;

namespace {

// The paths are built from home, which the base class has already set up when these members are
// initialized.
struct ScriptPack : Scripts {
  const std::string source = home.path + "/source", pack = home.path + "/scripts.zip", out = home.path + "/out";
};

}  // namespace

TEST_F(ScriptPack, RoundTrip) {
  const std::string big(4 << 20, 'x');
  const std::pair<const char*, std::string> files[] = {{"Scripts/Varnel/Hero.lua", "return 'hero'"},
                                                       {"Scripts/main.lua", "return 'main'"},
                                                       {"Scripts/a/b/Big.lua", "--" + big},
                                                       {"Scripts/a/none.lua", ""},
                                                       {"readme.txt", "text"}};
  for (const auto& [path, text] : files) replaceFile(source + "/" + path, text);
  LuaLZ4Helper::LZ4Directory(source, pack, 9);
  const Bytes packed = readFile(pack);
  std::string order;
  for (const DiffItem& item : ReadPack(packed)) order += item.path() + " ";
  // Folders come before the files beside them, at each level, and names are in byte order, so
  // "Varnel" stands before "a".
  EXPECT_EQ(order, "/Scripts/Varnel/Hero.lua /Scripts/a/b/Big.lua /Scripts/a/none.lua /Scripts/main.lua /readme.txt ");
  EXPECT_EQ(WritePack(ReadPack(packed)), packed);

  ASSERT_TRUE(LuaLZ4Helper::UnLz4LuaFile("scripts", pack, ""));
  start();
  // In memory the leading Scripts/ and the ending are gone from the name. The empty file gives
  // true, which is what require returns for a module that returns nothing.
  run("assert(require 'Varnel.Hero' == 'hero' and require 'main' == 'main' and require 'a.none')");
  EXPECT_TRUE(LuaFileUtils::GetLuaFile("readme.txt"));

  // Unscrambled, into files, in place of what is there.
  LuaLZ4Helper::LZ4Directory(source + "/", pack, 0, false);
  replaceFile(out + "/readme.txt", "old");
  ASSERT_TRUE(LuaLZ4Helper::UnLz4File("scripts", pack, out));
  EXPECT_TRUE(LuaLZ4Helper::IsUnpackLuaBundle.contains("scripts"));
  // Compared inside EXPECT_TRUE, so a mismatch does not print the 4 MB text.
  for (const auto& [path, text] : files) EXPECT_TRUE(readText(out + "/" + path) == text) << path;
}

// Each case is read both ways, as memory and files differ in one: a path with ".." is merely a
// name in memory but has to be refused on disk.
TEST_F(ScriptPack, DamagedOnes) {
  // These are 10 characters, the unpacked size given for the block below.
  const Bytes block = lz4Pack("plain text", 0);
  const auto packOf = [](const char* folder, const char* name, uint32_t size, ByteView packed) {
    return WritePack({{folder, name, size, packed}});
  };
  const Bytes good = packOf("/Scripts/a", "b.lua", 10, block);
  Bytes countless = good, endless = good, garbled = good;
  // The pack begins with the number of files, as the four zero bytes of "no files" show, and good
  // holds one.
  countless[0] = 0xFF;
  // The byte just before the block belongs to the block's length, which now reaches past the end.
  endless[good.size() - block.size() - 1] = 0xFF;
  // The block ends the pack, so this changes its last byte and the next line its first.
  garbled.back() ^= 0x55;
  garbled[good.size() - block.size()] ^= 0x55;
  const struct {
    const char* name;
    Bytes pack;
    bool toMemory, toFiles;
  } cases[] = {
      {"good", good, true, true},
      {"no files", {0, 0, 0, 0}, true, true},
      {"stored as it is", packOf("/Scripts/a", "raw.lua", 3, ByteView("raw")), true, true},
      {"empty", {}, false, false},
      {"cut short", Bytes(good.begin(), good.end() - 1), false, false},
      {"more files than there are", countless, false, false},
      {"a block beyond the end", endless, false, false},
      {"a damaged block", garbled, false, false},
      {"a path that leads out", packOf("/../..", "evil.lua", 10, block), true, false},
  };
  for (const auto& c : cases) {
    replaceFile(pack, c.pack);
    EXPECT_EQ(LuaLZ4Helper::UnLz4LuaFile("", pack, ""), c.toMemory) << c.name;
    EXPECT_EQ(LuaLZ4Helper::UnLz4File("", pack, out + "/folder"), c.toFiles) << c.name;
  }
  EXPECT_FALSE(LuaLZ4Helper::UnLz4LuaFile("", pack + "none", ""));
  // Under out + "/folder" the path "/../.." would lead up to home itself, so this is where the
  // file would appear.
  EXPECT_FALSE(fileExists(home.path + "/evil.lua"));

  // One damaged file keeps the whole pack out of memory.
  LuaFileUtils::allLuaFile.clear();
  // The second entry has 11 bytes for a size of 99, so it is taken for a packed block and fails.
  // The first is good and still must not be kept.
  replaceFile(pack, WritePack({{"", "a.lua", 10, block}, {"", "b.lua", 99, ByteView("not a block")}}));
  EXPECT_FALSE(LuaLZ4Helper::UnLz4LuaFile("", pack, ""));
  EXPECT_TRUE(LuaFileUtils::allLuaFile.empty());
}

TEST_F(ScriptPack, UnpackedBesideTheGame) {
  replaceFile(source + "/Scripts/late.lua", "return 'late'");
  LuaLZ4Helper::LZ4Directory(source, pack, 0);
  // -1 means no answer yet; the callback makes it 0 or 1.
  int answer = -1;
  LuaLZ4Helper::UnpackBeside(pack, persistentFolder() + "/64", [&](bool good) { answer = good; });
  // The callback is run from the main queue, so waiting alone would never bring it. The loop gives
  // up after 5000 rounds of at least 1 ms.
  for (int i = 0; answer < 0 && i < 5000; ++i) {
    usleep(1000);
    runMainQueue();
  }
  EXPECT_EQ(answer, 1);
  // Scripts that lie in files are found, too.
  start();
  run("assert(require 'late' == 'late')");
}
