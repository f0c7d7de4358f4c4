// Files and folders. Paths are UTF-8 with "/" and may hold double slashes. Any thread.
// What fails throws IoError with the path and the system's reason, unless a line says otherwise. Whatever makes a file
// makes the missing folders above it.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/error.h"

namespace platform {

// The file or folder isn't there.
struct FileNotFound : IoError {
  using IoError::IoError;
};

using FileTime = std::chrono::system_clock::time_point;

bool fileExists(const std::string& path);  // a file, not a folder
bool folderExists(const std::string& path);
int64_t fileSize(const std::string& path);
FileTime lastWriteTime(const std::string& path);
FileTime birthTime(const std::string& path);  // the last write time where the file system knows no other
bool isReadOnly(const std::string& path);
void setReadOnly(const std::string& path, bool readOnly);

Bytes readFile(const std::string& path);
std::string readText(const std::string& path);  // without a leading byte-order mark

// Writes a whole file so that, whenever the process dies, either the old or the new one is there, complete: writes
// beside it, flushes to the disk, renames over it. The old file's permissions stay, but for read-only.
// Who writes thousands of files that can be made again passes `flush` false: only a power cut can then hurt them.
void replaceFile(const std::string& path, ByteView bytes, bool flush = true);
// The same for a file that only its owner may read.
void replacePrivateFile(const std::string& path, ByteView bytes);
void appendFile(const std::string& path, ByteView bytes);  // or makes it

// Neither leaves half a file at the target. An existing one is replaced, or with `overwrite` false an error.
void copyFile(const std::string& from, const std::string& to, bool overwrite = true);
void moveFile(const std::string& from, const std::string& to, bool overwrite = true);
// False when there was no such file.
bool deleteFile(const std::string& path);

void makeFolders(const std::string& folder);
void makeFoldersFor(const std::string& filePath);  // the folders above a file

// Full paths, sorted by name, of files whose name matches the pattern ("*" any text, "?" one character).
// In subfolders too when `recursive`; links to folders are not followed. A missing folder is an error.
std::vector<std::string> listFiles(const std::string& folder, const std::string& pattern = "*", bool recursive = false);
std::vector<std::string> listFolders(const std::string& folder);  // those directly in it

// Deletes a folder with all it holds, or only what it holds. A link is removed, never what it points to. What can't be
// deleted is logged and the rest goes on; false when something stayed. A missing folder is fine.
bool deleteFolder(const std::string& folder);
bool emptyFolder(const std::string& folder);

std::string workingFolder();
// Free bytes for this user on the disk that holds the path.
int64_t freeDiskSpace(const std::string& path);

// "a/b" from "a" and "b", with one slash between them, whatever the two bring.
std::string joinPath(std::string_view folder, std::string_view name);
std::string parentFolder(std::string_view path);  // "" when there is no slash
std::string fileName(std::string_view path);      // what follows the last slash

// An open file with a position; used by one thread at a time.
class FileStream {
 public:
  enum Mode {
    Read,    // must exist
    Edit,    // reads and writes, must exist
    Create,  // reads and writes, made anew and empty
    Open,    // reads and writes, made when missing, keeps what it holds
    Append,  // like Open, at its end
  };

  FileStream() = default;
  FileStream(const std::string& path, Mode mode);
  FileStream(FileStream&& other) noexcept;
  FileStream& operator=(FileStream&& other) noexcept;
  ~FileStream();  // closes; a caller who must know whether that worked calls close()

  bool isOpen() const { return handle_ >= 0; }
  const std::string& path() const { return path_; }

  // Up to `size` bytes; fewer only at the end of the file.
  size_t read(void* to, size_t size);
  // Exactly `size` bytes, or throws.
  void readExactly(void* to, size_t size);
  void write(ByteView bytes);

  int64_t position() const { return position_; }
  void seek(int64_t position);
  int64_t size() const;
  void resize(int64_t size);  // cuts off, or fills up with zeros; a position beyond the new end moves to it

  void flush();  // to the disk
  void close();

 private:
  std::string path_;
  int handle_ = -1;
  int64_t position_ = 0;
};

}  // namespace platform
