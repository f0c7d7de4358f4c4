// Packing: zlib, deflate, gzip, LZ4 blocks and ZIP archives. Damaged data throws BadData.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"

namespace platform {

// --- Deflate in its three wrappings

enum class Packing { Zlib, Raw, Gzip };
inline constexpr size_t kUnpackLimit = size_t(512) << 20;

Bytes deflate(ByteView plain, Packing packing = Packing::Zlib, int level = 6);
// Throws BadData when it is damaged, cut short or larger than `limit` when unpacked. Nothing unpacks to nothing.
Bytes inflate(ByteView packed, Packing packing = Packing::Zlib, size_t limit = kUnpackLimit);

// Packs or unpacks piece by piece through buffers of the caller.
class DeflateStream {
 public:
  enum class Direction { Pack, Unpack };
  DeflateStream(Direction direction, Packing packing, int level = 6);
  ~DeflateStream();
  DeflateStream(DeflateStream&&) noexcept;
  DeflateStream& operator=(DeflateStream&&) noexcept;

  // Takes from the front of `in`, writes to `out` and returns how many bytes it wrote. `lastInput`: nothing follows
  // `in`.
  size_t run(ByteView& in, std::span<uint8_t> out, bool lastInput);
  // The end of the packed data was reached. False after the last input: it was cut short.
  bool finished() const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// --- LZ4 blocks: uint32 plain size, uint32 packed size, data. Bytes behind a block do no harm.

// The largest size of a block for this much data.
size_t lz4Bound(size_t plainSize);
Bytes lz4Pack(ByteView plain, int level = 0);  // above 0: smaller and slower, up to 12
size_t lz4PlainSize(ByteView block);
Bytes lz4Unpack(ByteView block, size_t limit = kUnpackLimit);

// --- ZIP archives

struct ZipEntry {
  std::string name;  // UTF-8; ends with "/" for a folder
  uint64_t size = 0, packedSize = 0;
};

// Reads an archive from a file or from memory.
class ZipReader {
 public:
  explicit ZipReader(const std::string& path);  // throws IoError, BadData
  explicit ZipReader(Bytes archive);
  ~ZipReader();
  ZipReader(ZipReader&&) noexcept;
  ZipReader& operator=(ZipReader&&) noexcept;

  const std::vector<ZipEntry>& entries() const;
  uint64_t size() const;                  // of the archive itself
  int find(std::string_view name) const;  // -1 when there is none
  // Checks the entry's checksum; throws BadData, OutOfRange for an index that does not exist.
  Bytes read(int index, size_t limit = kUnpackLimit) const;
  // Gives the entry's bytes to `sink` in pieces.
  void read(int index, const std::function<void(ByteView)>& sink) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// Makes an archive in memory; a name that is added twice keeps its last content. The same files make the same archive:
// none of them has a date, unless it is added as made now.
class ZipWriter {
 public:
  ZipWriter();
  ~ZipWriter();
  void add(std::string_view name, Bytes content, int level = 6, bool madeNow = false);  // level 0: stored
  Bytes finish();                                                                       // once

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// Unpacks everything into a folder; entries whose path is absolute or leads out of it are skipped with a log line.
// `progress` hears the share of the archive after each entry, and 1 at the end.
void unzip(const ZipReader& archive, const std::string& folder, bool overwrite,
           const std::function<void(float)>& progress = {});

}  // namespace platform
