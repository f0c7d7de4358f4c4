// Script packs: one file for many, each packed by itself, sorted by path. Scripts and patches of the program travel so.
//
//   const Bytes pack = readFile(path);
//   for (const DiffItem& item : ReadPack(pack)) use(item.path(), item.content());
//
// All numbers are big-endian: uint32 number of files; then for each its folder ("/Scripts/Varnel", or nothing) and name
// as texts with a uint16 length, uint32 plain size, uint32 packed size and the packed bytes (an LZ4 block).
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/delegate.h"

namespace client {

// A file in a pack.
struct DiffItem {
  std::string fpath, fname;
  uint32_t srcSize = 0;
  ByteView packed;

  std::string path() const { return fpath + "/" + fname; }
  Bytes content() const;  // throws BadData when it is damaged
};

// In the order of the pack, which keeps their bytes. Throws BadData when it is cut short.
std::vector<DiffItem> ReadPack(ByteView pack);
// Sorts them by path. Those of other packs can be taken over as they are.
Bytes WritePack(std::vector<DiffItem> items);

struct LuaLZ4Helper {
  // Packs all files below a folder; scripts scrambled, as LuaFileUtils expects them. Levels above 0 pack smaller, up
  // to 12.
  static void LZ4Directory(const std::string& strDirectory, const std::string& lz4File, int32_t level,
                           bool scramble = true);

  // The following give false, with the reason in the log, when anything fails.

  // Unpacks all scripts into memory, where LuaFileUtils finds them; all or none. `luapath` is put in front of their
  // folders.
  static bool UnLz4LuaFile(const std::string& bundleName, const std::string& zipedFile, const std::string& luapath);
  // Unpacks all files into a folder, on all processors.
  static bool UnLz4File(const std::string& bundleName, const std::string& zipedFile, const std::string& strDirectory);
  // True for the names of those that it has unpacked.
  static inline std::map<std::string, bool> IsUnpackLuaBundle;
  // The same beside the game: the answer comes in a later frame. One at a time.
  static void UnpackBeside(const std::string& zipedFile, const std::string& strDirectory,
                           Delegate<void(bool)> callback);
};

}  // namespace client
