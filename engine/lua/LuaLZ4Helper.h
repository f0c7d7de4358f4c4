// Script packs: one file for many, each packed by itself, sorted by path. Scripts and patches of the program travel so.
//
// All numbers are big-endian: uint32 number of files; then for each its folder ("/Scripts/Varnel", or nothing) and name
// as texts with a uint16 length, uint32 plain size, uint32 packed size and the packed bytes (an LZ4 block).
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/io/file.h"

namespace client {

struct DiffItem {
  std::string fpath, fname;
  uint32_t srcSize = 0, lz4Len = 0;
  std::string path() const { return fpath + "/" + fname; }
};

//   LuaPackReader pack(path);
//   while (pack.next()) use(pack.item().path(), pack.content());
//
// Damaged files throw BadData, others IoError.
class LuaPackReader {
 public:
  explicit LuaPackReader(const std::string& path);

  uint32_t count() const { return m_count; }
  // Goes on to the next file; false after the last.
  bool next();
  const DiffItem& item() const { return m_item; }
  Bytes content();  // unpacked
  Bytes packed();

 private:
  uint32_t ReadUInt();
  std::string ReadUTF8();
  void readExactly(void* to, size_t size);

  FileStream m_file;
  const int64_t m_size;
  uint32_t m_count = 0, m_read = 0;
  DiffItem m_item;
  int64_t m_block = 0;  // where the item's packed bytes begin
};

// Writes a pack beside the file; finish() puts it in its place. Files must come in the order of their paths.
class LuaPackWriter {
 public:
  explicit LuaPackWriter(const std::string& path);
  ~LuaPackWriter();

  void add(const std::string& fpath, const std::string& fname, ByteView plain, int32_t level = 0);
  // The reader's current file, as it is.
  void copy(LuaPackReader& from);
  void finish();

 private:
  void write(const DiffItem& item, ByteView packed);

  const std::string m_path;
  FileStream m_file;
  uint32_t m_count = 0;
};

struct LuaLZ4Helper {
  // Packs all files below a folder; scripts scrambled, as the game expects them. Levels above 0 pack smaller, up to 12.
  static void LZ4Directory(const std::string& strDirectory, const std::string& lz4File, int32_t level,
                           bool scramble = true);

  // Unpacks all files into a folder, on all processors. False, with the reason in the log, when one fails, or when
  // another unpacking is under way.
  static bool UnLz4File(const std::string& zipedFile, const std::string& strDirectory);
  // The same beside the game; the callback comes in a later frame.
  static void UnLz4File(const std::string& zipedFile, const std::string& strDirectory, Delegate<void(bool)> callback);

  // Unpacks all scripts into memory, where LuaFileUtils finds them; all or, with an error in the log, none.
  // `luapath` is put in front of their folders.
  static bool UnLz4LuaFile(const std::string& zipedFile, const std::string& luapath = "");
};

}  // namespace client
