/*
 * Unpacks packages of resource files. Opening one reads only the directory: it goes from head to
 * head, skips the contents and then takes the checksums that follow. Unpack later seeks back to
 * each content, copies it to a temporary name and renames everything at the end. A packet in
 * memory takes a shorter way, straight to its targets, but shares the reading of heads.
 */
#include "resources/download/FilePack.h"

#include <set>

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "platform/io/safe_path.h"
#include "platform/io/shared_file.h"
#include "platform/io/thread.h"
#include "resources/download/DiskChecker.h"
#include "resources/download/MD5Checker.h"
#include "resources/tables/ResType.h"

namespace client {

namespace {

constexpr size_t kPiece = 256 * 1024;
constexpr uint32_t kSmallestFile = 14;  // bytes of an entry without name and content

// The cheap questions come first, since the checksum needs the whole file read. Without a checksum
// the size alone decides.
bool isThere(const FilePack::File& file, const std::string& path, bool checkMD5) {
  return fileExists(path) && fileSize(path) == file.length &&
         (!checkMD5 || !file.md5 || equalsIgnoringCase(*file.md5, MD5Checker::CountMD5ByFile(path)));
}

// Phones' storage may refuse it for a moment.
FileStream create(const std::string& path) {
  DiskChecker::CheckCreateDir(path);
  // Four attempts, with left at 3, 2, 1 and 0, a millisecond apart; the last failure goes to the
  // caller.
  for (int32_t left = 3;; --left) try {
      return FileStream(path, FileStream::Create);
    } catch (const IoError& e) {
      LDebug::Error("create fs failed " + path + " ", e.what());
      if (left == 0) throw;
      sleepFor(0.001);
      LDebug::Error("try create fs " + path + " ", left);
    }
}

void putInPlace(const std::string& from, const std::string& to) {
  try {
    moveFile(from, to);
  } catch (const IoError&) {
    LDebug::Error("移动文件失败，移动文件路径为：" + from + ",移动到文件路径为：", to);
    throw;
  }
}

// What stands before a file's content.
template <class Stream>
void readHead(Stream& stream, FilePack::File& file) {
  file.name = stream.ReadString();
  file.version = stream.ReadInt();
  file.type = stream.ReadInt();
  file.length = stream.ReadInt();
  file.offset = stream.GetOffset();
  // Refused here, before anyone seeks by the length or sizes a buffer with it.
  if (stream.Overrun() || file.length < 0 || file.length > int64_t(stream.GetRest()))
    throw OutOfRanceError("读取字节超出流限制" + file.name);
  file.path = under("", file.name + "_v" + toText(file.version) + ResType::Type2ExtString(file.type));
}

}  // namespace

// The temporary ending comes from the package's own path, so two packages that hold the same file
// don't write to the same temporary one.
FilePack::FilePack(const std::string& path, std::string_view tag)
    : m_path(path), m_stream(FileStream(path, FileStream::Read)), m_beside("." + md5(path).substr(0, 8) + ".unpack") {
  if (const std::string found = m_stream.ReadString(); found != tag)
    throw BadData((tag == PACK_HEADER ? "非法的zip stream ,头部不一致 " : "UnZipFromStream VERSION_DIFF_TAG = ") +
                  found + " " + path);
  m_files.resize(size_t(m_stream.ReadCount(kSmallestFile, FileStreamProxy::kIsNone)));
  for (File& file : m_files) {
    readHead(m_stream, file);
    m_stream.Seek(file.offset + file.length);
  }
  readChecks(tag == VERSION_DIFF_TAG);
  // One question at the end covers the directory and the checksums.
  if (m_stream.Overrun()) throw OutOfRanceError("读取字节超出流限制" + path);
}

// What follows the files: an int16, and when that is 0, checksums and the numbers of the resources.
void FilePack::readChecks(bool update) {
  if (m_stream.GetRest() == 0) {
    if (update) return;
    throw BadData("缺少MD5校验信息, 解压失败");
  }
  if (m_stream.ReadShort() != 0) return;
  m_stream.ReadInt();
  const size_t sums = size_t(m_stream.ReadCount(2, FileStreamProxy::kIsNone));
  // An update needs a sum for each file, an installation package may have fewer: with 5 files and
  // 3 sums, its last two go unchecked, while an update is at fault.
  if (update ? sums != m_files.size() : sums > m_files.size()) {
    m_checksFault = ", nMD5Count=" + toText(uint64_t(sums)) + ",nFileCount=" + toText(uint64_t(m_files.size()));
    return;
  }
  // An empty sum leaves an update's file unchecked. In an installation package it is kept, and
  // matches no file.
  for (size_t i = 0; i < sums; ++i)
    if (std::string md5 = m_stream.ReadString(); !update || !md5.empty()) m_files[i].md5 = std::move(md5);
}

// First beside their targets: another pack that has a file in common with this one may be at the same place, and what
// it has unpacked must outlive a failure here.
void FilePack::Unpack(const std::string& folder, const Options& options) {
  if (options.checkMD5 && !m_checksFault.empty())
    throw BadData((options.keepExisting ? "解压px的文件MD5验证数据px不完整" : "解压的文件MD5验证数据不完整") +
                  m_checksFault);
  const FileLock alone(m_path);  // two clients of a player may install into one folder
  // A set, because a package may name a target twice: its temporary file can be moved only once.
  std::set<std::string> written;
  int32_t sinceRest = 0;
  try {
    for (const File& file : m_files) {
      const std::string target = under(folder, file.path);
      if (!options.keepExisting || !isThere(file, target, options.checkMD5)) {
        // Noted before writing, so that a file that fails halfway is deleted below too.
        written.insert(target);
        write(file, target, options);
      }
      if (stopRequested()) throw Error("the program ends");
      // Files that were kept count as well. With restAfter 10 the pause comes after the 11th.
      if (options.restAfter > 0 && ++sinceRest > options.restAfter) {
        sinceRest = 0;
        sleepFor(0.001);
      }
    }
    for (const std::string& target : written) putInPlace(target + m_beside, target);
  } catch (const std::exception&) {
    // Each deletion has its own try: one that fails neither keeps the others from being deleted
    // nor hides the first exception, which is thrown on below.
    for (const std::string& target : written) try {
        deleteFile(target + m_beside);
      } catch (const IoError& e) {
        LDebug::Error("删除文件 ", std::string(e.what()) + "失败。");
      }
    throw;
  }
}

bool FilePack::UnZipFromStream(KerrowStream& binStream, const std::string& saveDir) {
  if (binStream.ReadString() != VERSION_DIFF_TAG) return false;
  for (int32_t left = binStream.ReadCount(kSmallestFile, KerrowStream::kIsNone); left > 0; --left) {
    File file;
    readHead(binStream, file);
    // ReadView also moves the stream on to the next head. Files written before a later one throws
    // stay.
    replaceFile(under(saveDir, file.path), binStream.ReadView(uint32_t(file.length)), false);
  }
  return true;
}

void FilePack::write(const File& file, const std::string& target, const Options& options) {
  FileStream out = create(target + m_beside);
  Md5 sum;
  // A file of 600 KB goes in pieces of 256, 256 and 88. An empty one skips the loop, but is still
  // created.
  Bytes piece(std::min(kPiece, size_t(file.length)));
  m_stream.Seek(file.offset);
  for (size_t left = size_t(file.length); left > 0;) {
    const std::span<uint8_t> part(piece.data(), std::min(left, piece.size()));
    m_stream.Read(part);
    out.write(ByteView(part.data(), part.size()));
    // Summed while copying, which saves reading the file again.
    if (options.checkMD5) sum.add(ByteView(part.data(), part.size()));
    left -= part.size();
  }
  const std::string md5 = options.checkMD5 ? sum.finish(HexCase::Upper) : "";
  // The throw leaves the temporary file to Unpack, which deletes it, so the target keeps what it
  // had.
  if (options.checkMD5 && file.md5 && !equalsIgnoringCase(*file.md5, md5))
    throw BadData((options.keepExisting ? "解压px后的文件MD5验证不通过," : "解压后的文件MD5验证不通过,") + target +
                  ", 文件MD5=" + md5 + ",正确MD5=" + *file.md5);
  if (file.type == eResType::eResInfo) out.flush();  // nothing starts without the resource table
  out.close();
}

}  // namespace client
