// Files that several programs use at the same time. Any thread.
#pragma once

#include <functional>
#include <string>

namespace platform {

// Makes a new text of the one that is there, "" when there is no file, and replaces the file by it, as
// replacePrivateFile does. What others change like this, or append with appendFile, is kept. Throws IoError.
void changePrivateFile(const std::string& path, const std::function<std::string(const std::string& text)>& change);

// Until its end, others who lock the same file wait. One that can't be opened isn't locked.
class FileLock {
 public:
  explicit FileLock(const std::string& path);
  ~FileLock();
  FileLock(const FileLock&) = delete;

 private:
  const int handle_;
};

}  // namespace platform
