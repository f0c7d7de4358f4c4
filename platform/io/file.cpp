/*
 * Wraps Linux file calls and turns failures into exceptions, FileNotFound for a missing path and
 * IoError otherwise. Functions that write a whole file fill a locked neighbour, path + ".new", and
 * rename it over the target, so that readers find either the old content or the new. Appending
 * locks the target itself, and changePrivateFile() holds both locks, so that no record gets lost
 * between reading and renaming. Deleting folders logs what stays behind and answers false.
 * FileStream keeps its own position and doesn't use the system's.
 */
#include "platform/io/file.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/shared_file.h"

namespace platform {
namespace {

// The default argument reads errno at the call, before building the text can change it. Nothing
// that may set errno should run between the failed call and this one.
[[noreturn]] void fail(const std::string& path, int error = errno) {
  const std::string text = path + ": " + std::generic_category().message(error);
  if (error == ENOENT || error == ENOTDIR) throw FileNotFound(text);
  throw IoError(text);
}

// Owns the descriptor, -1 for none. A copy would close the same number twice.
struct Handle {
  int fd = -1;
  explicit Handle(int fd) : fd(fd) {}
  Handle(const Handle&) = delete;
  ~Handle() { reset(); }
  void reset() {
    if (fd >= 0) ::close(fd);
    fd = -1;
  }
};

// Opens without handing the file to programs that we start.
int openFile(const std::string& path, int flags, mode_t mode = 0666) {
  int fd;
  // A signal can interrupt the call; it is simply made again. After other failures -1 is returned
  // and errno still tells the caller why.
  do fd = ::open(path.c_str(), flags | O_CLOEXEC, mode);
  while (fd < 0 && errno == EINTR);
  return fd;
}

size_t readSome(int fd, const std::string& path, void* to, size_t size) {
  ssize_t n;
  // One call asks for at most 1 GiB, so callers have to loop. 0 is the end of the file.
  do n = ::read(fd, to, std::min<size_t>(size, 1 << 30));
  while (n < 0 && errno == EINTR);
  if (n < 0) fail(path);
  return size_t(n);
}

void writeAll(int fd, const std::string& path, ByteView bytes) {
  for (size_t done = 0; done < bytes.size();) {
    // The system may take fewer bytes than offered: when 4 of 10 are taken, the next call starts
    // at byte 4.
    const ssize_t n = ::write(fd, bytes.data() + done, bytes.size() - done);
    if (n >= 0)
      done += size_t(n);
    else if (errno != EINTR)
      fail(path);
  }
}

struct stat statOf(const std::string& path) {
  struct stat info;
  if (::stat(path.c_str(), &info) != 0) fail(path);
  return info;
}

FileTime timeOf(int64_t seconds, int64_t nanoseconds) {
  return FileTime(std::chrono::duration_cast<FileTime::duration>(std::chrono::seconds(seconds) +
                                                                 std::chrono::nanoseconds(nanoseconds)));
}

void lockFile(int fd) {
  // The lock belongs to the open file, so closing the descriptor is what gives it back.
  while (::flock(fd, LOCK_EX) != 0 && errno == EINTR) {
  }
}

// Other threads and processes that open the file like this wait until it is closed.
int openLocked(const std::string& path, int flags, mode_t mode = 0666) {
  for (;;) {
    const int fd = openFile(path, flags, mode);
    if (fd < 0) fail(path);
    lockFile(fd);
    // Whoever held the lock may have put another file in its place, or renamed it.
    struct stat mine, there;
    // While B waits for the lock on a ".new", A renames that file over the target. B then holds a
    // file that has left its name, sees another inode or none, and opens again. Without this test
    // B would write into the file that A has just put in place.
    if (::fstat(fd, &mine) == 0 && ::stat(path.c_str(), &there) == 0 && mine.st_ino == there.st_ino) return fd;
    ::close(fd);
  }
}

// Returns the system's error, 0 when it worked.
int renameTo(const std::string& from, const std::string& to, bool overwrite) {
  if (!overwrite) {
    if (::renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return 0;
    // These two say that the file system or the kernel doesn't know the flag. Other errors are
    // final, EEXIST above all.
    if (errno != EINVAL && errno != ENOSYS) return errno;
    if (::access(to.c_str(), F_OK) == 0) return EEXIST;  // this file system can't test and rename in one step
  }
  return ::rename(from.c_str(), to.c_str()) == 0 ? 0 : errno;
}

// Some disks and network shares know no rights: files have there what those give them.
void setMode(int fd, const std::string& path, mode_t mode) {
  if (::fchmod(fd, mode) == 0) return;
  if (errno != EPERM && errno != ENOTSUP && errno != ENOSYS) fail(path);
  static std::atomic<bool> told = false;
  // exchange() gives false to one caller only, so the warning comes once per run and not per file.
  if (!told.exchange(true)) logWarning("this disk doesn't let the rights of files be set: " + path);
}

// Fills a new file and puts it in the place of `path`. Mode 0: that of the old file, but writable.
void writeWhole(const std::string& path, mode_t mode, bool flush, bool overwrite,
                const std::function<void(int fd)>& fill) {
  makeFoldersFor(path);
  // Its name is always the same, so that one left behind by a killed process is used up by the next write.
  const std::string beside = path + ".new";
  struct stat old;
  // Rights and special bits are kept and the owner may write: 0444 becomes 0644.
  if (mode == 0 && ::stat(path.c_str(), &old) == 0) mode = (old.st_mode & 07777) | 0200;
  // O_NOFOLLOW refuses a link at this name instead of writing through it.
  Handle file(openLocked(beside, O_RDWR | O_CREAT | O_NOFOLLOW, mode == 0 ? 0666 : mode));
  // From here the neighbour is ours by its lock. On failure it is removed, and the file at `path`
  // stays as it was.
  try {
    // The mode given to open() is cut by the umask and means nothing for a file that was already
    // there.
    if (mode != 0) setMode(file.fd, beside, mode);
    // Emptied only under the lock and not with O_TRUNC, which would wipe what another writer is
    // just filling in.
    if (::ftruncate(file.fd, 0) != 0) fail(beside);
    fill(file.fd);
    // Has to come before the rename: after a power failure the name could otherwise stand for
    // content that never reached the disk.
    if (flush && ::fsync(file.fd) != 0) fail(beside);
    if (const int error = renameTo(beside, path, overwrite)) fail(path, error);
  } catch (...) {
    ::unlink(beside.c_str());
    throw;
  }
}

// '*' any text, '?' one character.
bool matches(const char* pattern, const char* name) {
  for (; *pattern; ++pattern) {
    if (*pattern == '*') {
      while (pattern[1] == '*') ++pattern;
      if (!pattern[1]) return true;
      // Tries the rest of the pattern at each place: for "*.txt" and "a.b.txt" it fails at
      // "a.b.txt", ".b.txt" and "b.txt" and fits at ".txt".
      for (; *name; ++name)
        if (matches(pattern + 1, name)) return true;
      return matches(pattern + 1, name);
    }
    if (!*name || (*pattern != '?' && *pattern != *name)) return false;
    ++name;
    // '?' stands for a whole character: "é" is the two bytes C3 A9, and A9, whose top bits are 10,
    // is skipped with it.
    if (*pattern == '?')
      while ((*name & 0xC0) == 0x80) ++name;  // the rest of a UTF-8 character
  }
  return !*name;
}

void list(const std::string& folder, bool folders, bool recursive, const char* pattern,
          std::vector<std::string>& found) {
  DIR* dir = ::opendir(folder.c_str());
  if (!dir) fail(folder);
  // Folders below are visited only after this one is closed, so a deep tree doesn't pile up open
  // descriptors.
  std::vector<std::string> below;
  while (const dirent* entry = ::readdir(dir)) {
    const std::string_view name = entry->d_name;
    if (name == "." || name == "..") continue;
    const std::string path = joinPath(folder, name);
    bool isFolder = entry->d_type == DT_DIR;
    bool isLink = entry->d_type == DT_LNK;
    // For a link, stat() tells what it leads to, so a link to a folder is listed as a folder.
    if (isLink || entry->d_type == DT_UNKNOWN) {  // not all file systems tell
      struct stat info;
      isLink = isLink || (::lstat(path.c_str(), &info) == 0 && S_ISLNK(info.st_mode));
      if (::stat(path.c_str(), &info) != 0) continue;  // a link to nothing, or gone meanwhile
      isFolder = S_ISDIR(info.st_mode);
    }
    if (isFolder == folders && matches(pattern, entry->d_name)) found.push_back(path);
    // A folder is entered even when its own name doesn't fit the pattern. Links are not, since
    // they could lead in a circle.
    if (recursive && isFolder && !isLink) below.push_back(path);
  }
  ::closedir(dir);
  for (const std::string& path : below) {
    try {
      list(path, folders, recursive, pattern, found);
    } catch (const FileNotFound&) {  // somebody deleted it meanwhile
    }
  }
}

// Empties an open folder and closes it.
bool emptyOpen(int fd, const std::string& path) {
  // On success `dir` owns the descriptor and closedir() closes it; on failure it is still ours to
  // close.
  DIR* dir = ::fdopendir(fd);
  if (!dir) {
    ::close(fd);
    return false;
  }
  bool all = true;
  // Takes its reason from errno, which must be the right one when this is called.
  const auto note = [&](const std::string& what) {
    logError("cannot delete " + what + ": " + std::generic_category().message(errno));
    all = false;
  };
  while (const dirent* entry = ::readdir(dir)) {
    const std::string name = entry->d_name;
    if (name == "." || name == "..") continue;
    // Tried as a file first, which also removes a link without touching its target. Names are
    // relative to the open folder, so renaming a folder above doesn't lead elsewhere. ENOENT means
    // that somebody else was quicker.
    if (::unlinkat(fd, name.c_str(), 0) == 0 || errno == ENOENT) continue;
    const int why = errno;
    // Not a file, or one that can't be deleted; a link to a folder doesn't get here.
    const int below = ::openat(fd, name.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (below < 0) {
      // Opening a plain file as a folder fails with ENOTDIR, which explains nothing; the reason
      // why it couldn't be deleted is put back.
      if (errno == ENOTDIR) errno = why;
      note(path + "/" + name);
    } else {
      const bool emptied = emptyOpen(below, path + "/" + name);
      // A folder that kept something isn't tried: the cause is already logged, and this would only
      // add that it isn't empty.
      if (emptied && ::unlinkat(fd, name.c_str(), AT_REMOVEDIR) != 0) note(path + "/" + name);
      all = all && emptied;
    }
  }
  ::closedir(dir);
  return all;
}

}  // namespace

bool fileExists(const std::string& path) {
  struct stat info;
  // Follows links, so one that leads nowhere doesn't exist. Devices and pipes count as files.
  return ::stat(path.c_str(), &info) == 0 && !S_ISDIR(info.st_mode);
}

bool folderExists(const std::string& path) {
  struct stat info;
  return ::stat(path.c_str(), &info) == 0 && S_ISDIR(info.st_mode);
}

int64_t fileSize(const std::string& path) { return statOf(path).st_size; }

FileTime lastWriteTime(const std::string& path) {
  const struct stat info = statOf(path);
  return timeOf(info.st_mtim.tv_sec, info.st_mtim.tv_nsec);
}

FileTime birthTime(const std::string& path) {
  struct statx info;
  // The mask tells whether the file system knows the time of birth; if not, the last write stands
  // in.
  if (::statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME, &info) == 0 && (info.stx_mask & STATX_BTIME))
    return timeOf(info.stx_btime.tv_sec, info.stx_btime.tv_nsec);
  return lastWriteTime(path);
}

// True when neither owner, group nor others have the right to write. Whether this process could
// write is another question.
bool isReadOnly(const std::string& path) { return !(statOf(path).st_mode & 0222); }

void setReadOnly(const std::string& path, bool readOnly) {
  const mode_t mode = statOf(path).st_mode & 07777;
  // Writing is taken from everybody but given back to the owner alone: 0664 becomes 0444 and then
  // 0644.
  if (::chmod(path.c_str(), readOnly ? mode & ~0222u : mode | 0200) != 0) fail(path);
}

Bytes readFile(const std::string& path) {
  const Handle file(openFile(path, O_RDONLY));
  struct stat info;
  if (file.fd < 0 || ::fstat(file.fd, &info) != 0) fail(path);
  // One byte more shows the end; files of the system tell no size.
  Bytes bytes(size_t(info.st_size) + 1);
  size_t size = 0;
  // A file of 10 bytes gets a buffer of 11: the first read brings 10, the second asks for 1 and
  // gets 0. The buffer must not be full at this point, as asking for 0 bytes would look like the
  // end; hence the doubling.
  while (const size_t n = readSome(file.fd, path, bytes.data() + size, bytes.size() - size)) {
    size += n;
    if (size == bytes.size()) bytes.resize(size * 2);
  }
  bytes.resize(size);
  return bytes;
}

std::string readText(const std::string& path) {
  const Bytes bytes = readFile(path);
  return std::string(withoutMark(ByteView(bytes).text()));
}

void replaceFile(const std::string& path, ByteView bytes, bool flush) {
  writeWhole(path, 0, flush, true, [&](int fd) { writeAll(fd, path, bytes); });
}

void replacePrivateFile(const std::string& path, ByteView bytes) {
  // writeWhole() sets the rights before the first byte is written, so others can't read the
  // content in the meantime.
  writeWhole(path, 0600, true, true, [&](int fd) { writeAll(fd, path, bytes); });
}

void changePrivateFile(const std::string& path, const std::function<std::string(const std::string& text)>& change) {
  Handle old(-1);  // locked until the new one is in its place: somebody may append to it
  writeWhole(path, 0600, true, true, [&](int fd) {
    std::string text;
    // A file that doesn't exist yet counts as empty text. If `change` throws, the old file stays.
    try {
      // The neighbour's lock is already held, and this adds the file's own, on which appendFile()
      // waits. When that gets its turn, it finds another file at the path, opens again and appends
      // to the new one.
      old.fd = openLocked(path, O_RDONLY);
      text = readText(path);
    } catch (const FileNotFound&) {
    }
    writeAll(fd, path, change(text));
  });
}

// Waits for other holders. A missing file isn't created; handle_ is then negative and nothing is
// held.
FileLock::FileLock(const std::string& path) : handle_(openFile(path, O_RDONLY)) {
  if (handle_ >= 0) lockFile(handle_);
}
FileLock::~FileLock() {
  if (handle_ >= 0) ::close(handle_);
}

void appendFile(const std::string& path, ByteView bytes) {
  makeFoldersFor(path);
  const Handle file(openLocked(path, O_WRONLY | O_CREAT | O_APPEND, 0600));  // cutting back takes nobody else's bytes
  // Noted under the lock, so nobody using openLocked() appends behind it. If the write fails, say
  // on a full disk, the file is cut back to this length.
  const off_t end = ::lseek(file.fd, 0, SEEK_END);
  try {
    writeAll(file.fd, path, bytes);
  } catch (...) {
    if (end >= 0 && ::ftruncate(file.fd, end) != 0)
      logError(path + " ends with half a record: " + std::generic_category().message(errno));
    throw;
  }
}

void copyFile(const std::string& from, const std::string& to, bool overwrite) {
  const Handle source(openFile(from, O_RDONLY));
  struct stat info, target;
  if (source.fd < 0 || ::fstat(source.fd, &info) != 0) fail(from);
  if (::stat(to.c_str(), &target) == 0) {
    if (!overwrite) fail(to, EEXIST);
    // Inode numbers are unique only within one file system, so the device has to match too. A link
    // to the source also counts as the source.
    if (info.st_ino == target.st_ino && info.st_dev == target.st_dev) return;  // onto itself
  }
  writeWhole(to, info.st_mode & 0777, true, overwrite, [&](int fd) {
    Bytes buffer(256 * 1024);
    while (const size_t n = readSome(source.fd, from, buffer.data(), buffer.size()))
      writeAll(fd, to, ByteView(buffer.data(), n));
  });
}

void moveFile(const std::string& from, const std::string& to, bool overwrite) {
  // Asked first, so that a missing source is reported by its own name; the error below names the
  // target.
  if (::access(from.c_str(), F_OK) != 0) fail(from);
  makeFoldersFor(to);
  const int error = renameTo(from, to, overwrite);
  // rename() can't cross file systems. The source is deleted only after the copy is flushed and in
  // its place, so a failed copy leaves it alone. For a folder the error is thrown.
  if (error == EXDEV && fileExists(from)) {  // onto another disk
    copyFile(from, to, overwrite);
    deleteFile(from);
  } else if (error) {
    fail(to, error);
  }
}

bool deleteFile(const std::string& path) {
  if (::unlink(path.c_str()) == 0) return true;
  // Nothing there, or a folder: false. Other failures throw.
  if (errno == ENOENT || errno == ENOTDIR || errno == EISDIR) return false;
  fail(path);
}

void makeFolders(const std::string& folder) {
  if (folder.empty() || folderExists(folder)) return;
  std::error_code error;
  std::filesystem::create_directories(folder, error);  // fine when another thread makes them at the same time
  // What counts is that the folder is there in the end, whatever `error` says.
  if (!folderExists(folder)) fail(folder, error ? error.value() : ENOTDIR);
}

void makeFoldersFor(const std::string& filePath) { makeFolders(parentFolder(filePath)); }

std::vector<std::string> listFiles(const std::string& folder, const std::string& pattern, bool recursive) {
  std::vector<std::string> found;
  if (folder.find('\0') != folder.npos) return found;  // the system would read it to there, also of each folder below
  list(folder, false, recursive, pattern.c_str(), found);
  // The system lists in no particular order; sorting by bytes makes the result repeatable.
  std::sort(found.begin(), found.end());
  return found;
}

std::vector<std::string> listFolders(const std::string& folder) {
  std::vector<std::string> found;
  list(folder, true, false, "*", found);
  std::sort(found.begin(), found.end());
  return found;
}

bool deleteFolder(const std::string& folder) {
  std::string path = folder;
  while (path.size() > 1 && path.back() == '/') path.pop_back();  // with a slash, a link would mean its target
  struct stat info;
  // Only the link itself goes, and the folder it leads to keeps its content.
  if (::lstat(path.c_str(), &info) == 0 && S_ISLNK(info.st_mode)) return ::unlink(path.c_str()) == 0;
  if (!emptyFolder(path)) return false;
  // A folder that is already gone counts as deleted.
  if (::rmdir(path.c_str()) == 0 || errno == ENOENT) return true;
  logError("cannot delete " + folder + ": " + std::generic_category().message(errno));
  return false;
}

bool emptyFolder(const std::string& folder) {
  const int fd = openFile(folder, O_RDONLY | O_DIRECTORY);
  if (fd >= 0) return emptyOpen(fd, folder);
  if (errno == ENOENT) return true;
  logError("cannot empty " + folder + ": " + std::generic_category().message(errno));
  return false;
}

std::string workingFolder() { return std::filesystem::current_path().string(); }

int64_t freeDiskSpace(const std::string& path) {
  struct statvfs info;
  if (::statvfs(path.c_str(), &info) != 0) fail(path);
  // Blocks that ordinary users may still fill, without the reserve for root, times their size:
  // 1000 of 4096 bytes are 4096000.
  return int64_t(info.f_bavail) * int64_t(info.f_frsize);
}

// Puts one slash at the joint: "a/" and "/b" give "a/b". With an empty folder the name stays
// untouched, so "/b" remains absolute.
std::string joinPath(std::string_view folder, std::string_view name) {
  std::string path(folder);
  if (!path.empty() && path.back() != '/') path += '/';
  while (!path.empty() && name.starts_with('/')) name.remove_prefix(1);
  return path.append(name);
}

std::string parentFolder(std::string_view path) {
  const size_t slash = path.rfind('/');
  if (slash == path.npos) return "";
  // At least one character is kept, so "/a" gives "/" and not an empty path; "a/b" gives "a".
  return std::string(path.substr(0, std::max<size_t>(slash, 1)));
}

// Without a slash rfind() gives npos, and npos + 1 wraps to 0, so the whole path is the name.
std::string fileName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

FileStream::FileStream(const std::string& path, Mode mode) : path_(path) {
  // Indexed by `mode`, so the order must follow that of the enum.
  static constexpr int flags[] = {O_RDONLY, O_RDWR, O_RDWR | O_CREAT | O_TRUNC, O_RDWR | O_CREAT, O_RDWR | O_CREAT};
  if (mode != Read && mode != Edit) makeFoldersFor(path);
  handle_ = openFile(path, flags[mode]);
  if (handle_ < 0) fail(path);
  // Taken once at opening. Unlike with O_APPEND, later writes don't look for the end again.
  if (mode == Append) position_ = size();
}

FileStream::FileStream(FileStream&& other) noexcept
    : path_(std::move(other.path_)), handle_(std::exchange(other.handle_, -1)), position_(other.position_) {}

// The file held so far moves into `other` and is closed when that one ends.
FileStream& FileStream::operator=(FileStream&& other) noexcept {
  std::swap(path_, other.path_);
  std::swap(handle_, other.handle_);
  std::swap(position_, other.position_);
  return *this;
}

FileStream::~FileStream() {
  if (handle_ >= 0) ::close(handle_);
}

// Goes on until `size` bytes are there or the file ends, so a smaller result means the end and not
// a short read.
size_t FileStream::read(void* to, size_t size) {
  size_t done = 0;
  while (done < size) {
    const ssize_t n = ::pread(handle_, static_cast<char*>(to) + done, size - done, position_);
    if (n == 0) break;
    if (n < 0 && errno != EINTR) fail(path_);
    if (n > 0) {
      done += size_t(n);
      position_ += n;
    }
  }
  return done;
}

void FileStream::readExactly(void* to, size_t size) {
  // When this throws, the bytes that were there are in `to` and the position has moved past them.
  if (read(to, size) != size) throw BadData(path_ + " ends too early");
}

void FileStream::write(ByteView bytes) {
  for (size_t done = 0; done < bytes.size();) {
    const ssize_t n = ::pwrite(handle_, bytes.data() + done, bytes.size() - done, position_);
    if (n < 0 && errno != EINTR) fail(path_);
    if (n > 0) {
      done += size_t(n);
      position_ += n;
    }
  }
}

void FileStream::seek(int64_t position) {
  if (position < 0) throw OutOfRange(path_ + ": a position before the beginning");
  // May lie beyond the end: reading there gives 0 bytes, and writing leaves a gap that reads as
  // zeros.
  position_ = position;
}

int64_t FileStream::size() const {
  struct stat info;
  if (::fstat(handle_, &info) != 0) fail(path_);
  return info.st_size;
}

void FileStream::resize(int64_t size) {
  if (::ftruncate(handle_, size) != 0) fail(path_);
  // Cut from 100 to 40 bytes, a position of 70 becomes 40; growing doesn't move it.
  position_ = std::min(position_, size);
}

void FileStream::flush() {
  if (::fsync(handle_) != 0) fail(path_);
}

void FileStream::close() {
  if (handle_ < 0) return;
  // handle_ is -1 before the result is known, so neither a second call nor the destructor closes a
  // number that the system may have given out again.
  if (::close(std::exchange(handle_, -1)) != 0) fail(path_);
}

}  // namespace platform
