/*
 * Packs and unpacks bytes through zlib, LZ4 and libzip. The one-call deflate and inflate both
 * drive a DeflateStream through runAll, which grows the result as needed. An LZ4 block starts with
 * its two sizes, which are checked before memory is taken for the plain data. ZipReader lists the
 * entries once, on opening, and everything later goes by index into that list. ZipWriter holds all
 * contents until finish closes the archive and reads the result back, and unzip writes the entries
 * of a reader into a folder.
 */
#include "platform/base/pack.h"

#include <lz4.h>
#include <lz4hc.h>
#include <zip.h>
#include <zlib.h>

#include <algorithm>
#include <cstring>
#include <list>

#include "platform/base/error.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"

namespace platform {

// --- Deflate in its three wrappings

struct DeflateStream::State {
  Direction direction;
  Packing packing;
  z_stream z{};
  bool finished = false;

  // Also runs when the constructor throws after a failed init. The zeroed z has no stream state
  // then, and zlib answers that with an error code instead of freeing something.
  ~State() { direction == Direction::Pack ? deflateEnd(&z) : inflateEnd(&z); }
};

// zlib reads the wrapping out of this number: 15 is a window of 2^15 bytes with the zlib header, a
// negative value means no header or checksum, and 16 on top means gzip.
static int windowBits(Packing packing) {
  return packing == Packing::Zlib ? 15 : packing == Packing::Raw ? -15 : 15 + 16;
}

DeflateStream::DeflateStream(Direction direction, Packing packing, int level) : state_(new State{direction, packing}) {
  z_stream& z = state_->z;
  // Clamping turns zlib's -1 for "default level" into 0, which stores without compressing.
  // Unpacking ignores the level.
  const int result = direction == Direction::Pack ? deflateInit2(&z, std::clamp(level, 0, 9), Z_DEFLATED,
                                                                 windowBits(packing), 8, Z_DEFAULT_STRATEGY)
                                                  : inflateInit2(&z, windowBits(packing));
  if (result != Z_OK) throw Error("no memory to pack or unpack with");
}
DeflateStream::~DeflateStream() = default;
DeflateStream::DeflateStream(DeflateStream&&) noexcept = default;
DeflateStream& DeflateStream::operator=(DeflateStream&&) noexcept = default;

// Goes on until `out` is full, the stream has ended or zlib can make no progress, which it reports
// as Z_BUF_ERROR; that is no fault of the data, so it is tested before the throw. Because `in` is
// moved forward, the caller passes what is left of it again, with new room.
size_t DeflateStream::run(ByteView& in, std::span<uint8_t> out, bool lastInput) {
  z_stream& z = state_->z;
  const size_t start = out.size();
  constexpr size_t most = 1u << 30;  // the library counts in 32 bits
  while (!state_->finished && !out.empty()) {
    const size_t given = std::min(in.size(), most), room = std::min(out.size(), most);
    z.next_in = const_cast<uint8_t*>(in.data());
    z.avail_in = uint32_t(given);
    z.next_out = out.data();
    z.avail_out = uint32_t(room);
    // Z_FINISH may only come with the last portion. With 3 GB of input the first rounds hand over
    // 1 GB each without it, even if `lastInput` is set.
    const int result = state_->direction == Direction::Pack
                           ? ::deflate(&z, lastInput && given == in.size() ? Z_FINISH : Z_NO_FLUSH)
                           : ::inflate(&z, Z_NO_FLUSH);
    in = in.subspan(given - z.avail_in);
    out = out.subspan(room - z.avail_out);
    if (result == Z_STREAM_END) {
      // A gzip file may hold several members in a row, each with its own header. If another one
      // starts right here, the stream is reset and its bytes follow in the same output; anything
      // else behind the end stays in `in`.
      const bool another = state_->packing == Packing::Gzip && in.text().starts_with("\x1f\x8b");
      state_->finished = !another || inflateReset(&z) != Z_OK;
    }
    if (result == Z_BUF_ERROR) break;  // wants more input or room
    if (result != Z_OK && result != Z_STREAM_END)
      throw BadData(std::string(state_->direction == Direction::Pack ? "de" : "in") +
                    "flating:  rc=" + std::to_string(result) + "  msg=" + (z.msg ? z.msg : zError(result)));
  }
  return start - out.size();
}

bool DeflateStream::finished() const { return state_->finished; }

// Runs all of it through the stream, with a result that grows from `guess` up to `limit`.
static Bytes runAll(DeflateStream stream, ByteView in, size_t guess, size_t limit) {
  // The guess only saves rounds of growing; it is cut to `limit`, so no more than that is ever
  // allocated.
  Bytes out(std::min(guess, limit));
  size_t size = 0;
  while (true) {
    size += stream.run(in, std::span(out).subspan(size), true);
    if (stream.finished()) break;
    // All input was given as the last, so room left over without an end means that more input was
    // wanted. When `out` is full instead, the data may simply need more room.
    if (size < out.size()) throw BadData("packed data is cut short");
    if (size == limit) throw BadData("packed data is larger than " + std::to_string(limit) + " bytes when unpacked");
    // Doubles, but to 1024 at least and `limit` at most. For 10 packed bytes the sizes are 94,
    // 1024, 2048 and so on.
    out.resize(std::min(std::max(size * 2, size_t(1024)), limit));
  }
  out.resize(size);
  return out;
}

Bytes deflate(ByteView plain, Packing packing, int level) {
  return runAll(DeflateStream(DeflateStream::Direction::Pack, packing, level), plain, plain.size() / 2 + 64, SIZE_MAX);
}

Bytes inflate(ByteView packed, Packing packing, size_t limit) {
  if (packed.empty()) return {};
  return runAll(DeflateStream(DeflateStream::Direction::Unpack, packing), packed, packed.size() * 3 + 64, limit);
}

// --- LZ4 blocks

static constexpr size_t kLz4Header = 8;

// Copied with memcpy because a block may start at any address. The caller has to make sure that
// the header is there.
static uint32_t readLength(ByteView block, size_t at) {
  uint32_t v;
  memcpy(&v, block.data() + at, sizeof v);
  return v;
}

size_t lz4Bound(size_t plainSize) {
  // Has to come before the cast to int. lz4Pack calls this first and relies on it for its own
  // casts of the size.
  if (plainSize > LZ4_MAX_INPUT_SIZE) throw OutOfRange("too much for one LZ4 block");
  return kLz4Header + size_t(LZ4_compressBound(int(plainSize)));
}

// Packs behind the space for the header into a buffer of the worst-case size, so room cannot run
// out; the header is written once the packed size is known, and the block is then cut to what was
// used.
Bytes lz4Pack(ByteView plain, int level) {
  Bytes block(lz4Bound(plain.size()));
  char* to = reinterpret_cast<char*>(block.data() + kLz4Header);
  const int room = int(block.size() - kLz4Header);
  const int size = level > 0 ? LZ4_compress_HC(plain.text().data(), to, int(plain.size()), room, level)
                             : LZ4_compress_default(plain.text().data(), to, int(plain.size()), room);
  if (size <= 0) throw Error("packing with LZ4 failed");
  const uint32_t header[] = {uint32_t(plain.size()), uint32_t(size)};
  memcpy(block.data(), header, sizeof header);
  block.resize(kLz4Header + size_t(size));
  return block;
}

// Both sizes are mere claims of the block, so they are held against the bytes really there. With
// 10 packed bytes, a plain size above 2550 is refused.
size_t lz4PlainSize(ByteView block) {
  if (block.size() < kLz4Header) throw BadData("an LZ4 block is cut short");
  const size_t plain = readLength(block, 0), packed = readLength(block, 4);
  // A packed byte stands for at most 255 plain ones.
  if (packed > block.size() - kLz4Header || plain > packed * 255) throw BadData("an LZ4 block is cut short");
  return plain;
}

Bytes lz4Unpack(ByteView block, size_t limit) {
  const size_t size = lz4PlainSize(block);
  // Checked before the allocation below, so that a few bytes of header cannot demand more memory
  // than the caller allows.
  if (size > limit) throw BadData("an LZ4 block is larger than " + std::to_string(limit) + " bytes when unpacked");
  Bytes plain(size);
  const int written = LZ4_decompress_safe(block.text().data() + kLz4Header, reinterpret_cast<char*>(plain.data()),
                                          int(readLength(block, 4)), int(size));
  // Fewer bytes than the header promised count as damage too; otherwise the end of `plain` would
  // hold bytes that were never unpacked.
  if (written < 0 || size_t(written) != size) throw BadData("an LZ4 block is damaged");
  return plain;
}

// --- ZIP archives

static std::string zipErrorText(zip_error_t* error) {
  // The text may belong to the error object, so it is copied before that is released.
  std::string text = zip_error_strerror(error);
  zip_error_fini(error);
  return text;
}

struct ZipReader::State {
  // Used only for an archive from memory. libzip reads straight from these bytes without owning
  // them, so they must stay unchanged while `archive` is open; the destructor's body discards it
  // before the members go.
  Bytes bytes;
  uint64_t size = 0;
  zip_t* archive = nullptr;
  std::vector<ZipEntry> entries;

  ~State() {
    if (archive) zip_discard(archive);
  }
  void list() {
    const int64_t count = zip_get_num_entries(archive, 0);
    for (int64_t i = 0; i < count; ++i) {
      zip_stat_t stat;
      if (zip_stat_index(archive, uint64_t(i), 0, &stat) != 0)
        throw BadData(std::string("ZIP archive: ") + zip_strerror(archive));
      // No entry is left out, so a position in `entries` is also libzip's index, which `read`
      // depends on. Faulty bytes in a name become U+FFFD here, and `find` compares with that
      // repaired name.
      entries.push_back({validUtf8(stat.name ? stat.name : ""), stat.size, stat.comp_size});
    }
  }
};

ZipReader::ZipReader(const std::string& path) : state_(new State) {
  state_->size = uint64_t(fileSize(path));
  int code = 0;
  state_->archive = zip_open(path.c_str(), ZIP_RDONLY, &code);
  if (!state_->archive) {
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    throw BadData("ZIP archive " + path + ": " + zipErrorText(&error));
  }
  state_->list();
}

ZipReader::ZipReader(Bytes archive) : state_(new State) {
  // Moved into the state first, since the source created below points into it.
  state_->bytes = std::move(archive);
  state_->size = state_->bytes.size();
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* source = zip_source_buffer_create(state_->bytes.data(), state_->bytes.size(), 0, &error);
  if (source) state_->archive = zip_open_from_source(source, ZIP_RDONLY, &error);
  if (!state_->archive) {
    // libzip takes over the source only when opening succeeds; after a failure it is still ours to
    // free.
    if (source) zip_source_free(source);
    throw BadData("ZIP archive: " + zipErrorText(&error));
  }
  state_->list();
}

ZipReader::~ZipReader() = default;
ZipReader::ZipReader(ZipReader&&) noexcept = default;
ZipReader& ZipReader::operator=(ZipReader&&) noexcept = default;

const std::vector<ZipEntry>& ZipReader::entries() const { return state_->entries; }
uint64_t ZipReader::size() const { return state_->size; }

// Compares exactly, case included, and returns the first of several entries with the same name.
int ZipReader::find(std::string_view name) const {
  for (size_t i = 0; i < state_->entries.size(); ++i)
    if (state_->entries[i].name == name) return int(i);
  return -1;
}

void ZipReader::read(int index, const std::function<void(ByteView)>& sink) const {
  if (index < 0 || size_t(index) >= state_->entries.size()) throw OutOfRange("the ZIP archive has no such entry");
  const auto fail = [&](const char* why) {
    throw BadData("ZIP archive: " + state_->entries[size_t(index)].name + ": " + why);
  };
  // The pointer closes the entry even when `sink` throws.
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(state_->archive, uint64_t(index), 0),
                                                               &zip_fclose);
  if (!file) fail(zip_strerror(state_->archive));
  // Each piece has at most 64 KB and lies in this one buffer, so `sink` must copy what it wants to
  // keep. An error further on is thrown after the earlier pieces were delivered.
  Bytes buffer(1 << 16);
  int64_t count;
  while ((count = zip_fread(file.get(), buffer.data(), buffer.size())) > 0) sink({buffer.data(), size_t(count)});
  if (count < 0) fail(zip_file_strerror(file.get()));
}

Bytes ZipReader::read(int index, size_t limit) const {
  Bytes content;
  read(index, [&](ByteView piece) {
    // Counts the bytes really unpacked, not the size the archive states. `content` never exceeds
    // `limit`, so the difference cannot wrap: with a limit of 100000 and 65536 bytes read, 34464
    // remain.
    if (piece.size() > limit - content.size())
      throw BadData("ZIP archive: " + state_->entries[size_t(index)].name + " is too large");
    content.insert(content.end(), piece.begin(), piece.end());
  });
  return content;
}

struct ZipWriter::State {
  // The sources only point to these bytes, so content that a later add replaced is kept as well.
  std::list<Bytes> contents;  // read when the archive is closed
  zip_source_t* target = nullptr;
  zip_t* archive = nullptr;

  ~State() {
    if (archive) zip_discard(archive);
    if (target) zip_source_free(target);
  }
  [[noreturn]] void fail() { throw Error(std::string("making a ZIP archive failed: ") + zip_strerror(archive)); }
};

ZipWriter::ZipWriter() : state_(new State) {
  state_->target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  if (state_->target) state_->archive = zip_open_from_source(state_->target, ZIP_TRUNCATE, nullptr);
  if (!state_->archive) throw Error("making a ZIP archive failed");
  // The archive has taken over the first reference and gives it up on closing. This second one
  // keeps the buffer alive for finish and is released by ~State.
  zip_source_keep(state_->target);
}
ZipWriter::~ZipWriter() = default;

void ZipWriter::add(std::string_view name, Bytes content, int level, bool madeNow) {
  zip_t* archive = state_->archive;
  const Bytes& kept = state_->contents.emplace_back(std::move(content));
  zip_source_t* source = zip_source_buffer(archive, kept.data(), kept.size(), 0);
  if (!source) state_->fail();
  // On success the source belongs to the archive; only on failure does it have to be freed here.
  const int64_t index = zip_file_add(archive, std::string(name).c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE);
  if (index < 0) {
    zip_source_free(source);
    state_->fail();
  }
  zip_set_file_compression(archive, uint64_t(index), level > 0 ? ZIP_CM_DEFLATE : ZIP_CM_STORE,
                           uint32_t(std::clamp(level, 0, 9)));
  // A DOS date has the day in the low 5 bits, the month above it and the years since 1980 from bit
  // 9 on.
  if (!madeNow) zip_file_set_dostime(archive, uint64_t(index), 0, (1 << 5) | 1, 0);  // 1980-01-01
}

Bytes ZipWriter::finish() {
  if (state_->contents.empty()) {
    // The library makes no archive without entries: this is its closing record.
    Bytes empty(22);
    memcpy(empty.data(), "PK\5\6", 4);
    return empty;
  }
  if (zip_close(state_->archive) != 0) state_->fail();
  // A successful zip_close has freed the archive, so ~State must not discard it again. After a
  // failed one it still exists, supplies the error text and is discarded there.
  state_->archive = nullptr;
  zip_source_t* target = state_->target;
  zip_stat_t stat;
  Bytes out;
  if (zip_source_stat(target, &stat) == 0 && zip_source_open(target) == 0) {
    out.resize(stat.size);
    const int64_t count = zip_source_read(target, out.data(), out.size());
    zip_source_close(target);
    if (count == int64_t(out.size())) return out;
  }
  throw Error("making a ZIP archive failed");
}

// Where the entry belongs; nothing for one that leads out of the folder.
static std::optional<std::string> target(const std::string& folder, std::string_view entry) {
  try {
    if (entry.starts_with('/')) throw BadData("\"" + std::string(entry) + "\" is absolute");
    // Drops the slashes that mark a folder: "maps/" becomes "maps". A BadData from here skips just
    // this entry, while other exceptions end the unpacking.
    return under(folder, entry.substr(0, entry.find_last_not_of('/') + 1));
  } catch (const BadData& e) {
    logWarning(std::string("unpacking skips an entry: ") + e.what());
    return {};
  }
}

// An entry is read whole before its file is touched, so a damaged one leaves the existing file
// alone. The exception ends the run, and files written earlier stay.
void unzip(const ZipReader& archive, const std::string& folder, bool overwrite,
           const std::function<void(float)>& progress) {
  uint64_t done = 0;
  for (size_t i = 0; i < archive.entries().size(); ++i) {
    const ZipEntry& entry = archive.entries()[i];
    if (const auto path = target(folder, entry.name)) {
      if (entry.name.ends_with('/'))
        makeFolders(*path);
      else if (overwrite || !fileExists(*path))
        replaceFile(*path, archive.read(int(i)), false);
    }
    // Skipped entries count too. In an archive of 1000 bytes with entries of 300 and 500 packed
    // bytes, `progress` hears 0.3, 0.8 and then 1; headers and directory make up the rest.
    done += entry.packedSize;
    if (progress) progress(float(double(done) / double(archive.size())));
  }
  if (progress) progress(1);
}

}  // namespace platform
