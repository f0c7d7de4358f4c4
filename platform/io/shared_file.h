// A file that several programs change, each a part of it. Any thread.
#pragma once

#include <functional>
#include <string>

namespace platform {

// Makes a new text of the one that is there, "" when there is no file, and replaces the file by it, as replacePrivateFile
// does. What others change like this, or append with appendFile, is kept. Throws IoError.
void changePrivateFile(const std::string& path, const std::function<std::string(const std::string& text)>& change);

}  // namespace platform
