/*
 * Joins a root folder and a relative name into one path, and throws BadData for a name that would
 * climb out, names a drive or ends in no file name. It looks at the text alone and never asks the
 * file system. Both kinds of slash separate parts.
 */
#include "platform/io/safe_path.h"

#include <algorithm>

#include "platform/base/error.h"

namespace platform {
namespace {

[[noreturn]] void refuse(std::string_view name, const char* why) {
  throw BadData("the path \"" + std::string(name.substr(0, 200)) + "\" " + why);
}

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// Appends the parts of `name` to `path`, one slash before each.
void appendParts(std::string& path, std::string_view name) {
  // C calls stop at a zero byte and would open another file than the one checked.
  if (name.find('\0') != name.npos) refuse(name, "holds a zero byte");
  int parts = 0;
  for (size_t begin = 0; begin <= name.size();) {
    const size_t end = std::min(name.find_first_of("/\\", begin), name.size());
    const std::string_view part = name.substr(begin, end - begin);
    begin = end + 1;
    // Dropping empty parts makes a leading slash harmless: "/a//b" under "/data" gives
    // "/data/a/b".
    if (part.empty() || part == ".") continue;
    if (part == "..") refuse(name, "leaves its folder");
    if (parts == 0 && part.size() >= 2 && part[1] == ':' && isLetter(part[0])) refuse(name, "names a drive");
    if (!path.empty() && path.back() != '/') path += '/';
    path += part;
    ++parts;
  }
}

// False for "", "a/" and "a/."; ".." passes here and is refused by appendParts.
bool endsInFileName(std::string_view name) {
  const size_t slash = name.find_last_of("/\\");
  const std::string_view last = slash == name.npos ? name : name.substr(slash + 1);
  return !last.empty() && last != ".";
}

}  // namespace

std::string under(std::string_view root, std::string_view name) {
  if (!endsInFileName(name)) refuse(name, "names no file");
  std::string path(root);
  appendParts(path, name);
  return path;
}

std::string under(std::string_view root, std::string_view folder, std::string_view name) {
  if (name.find_first_of("/\\") != name.npos) refuse(name, "is not a bare file name");
  std::string path(root);
  appendParts(path, folder);
  return under(path, name);
}

}  // namespace platform
