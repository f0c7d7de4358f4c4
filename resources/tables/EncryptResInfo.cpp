#include "resources/tables/EncryptResInfo.h"

#include <vector>

#include "platform/base/text.h"

// Packed files are named by these tables, so changing one of them needs new packages.

namespace client {

namespace {

// Classes of bytes: 10 digits, 26 letters, "_", "-" and all others.
constexpr int32_t MAX_BYTELEN = 40;
constexpr int32_t kWords = MAX_BYTELEN * MAX_BYTELEN;  // one for each pair of classes
constexpr uint64_t kOffsetMultiplier = 37;
// With this key only the beginnings of names are changed.
constexpr std::string_view kLightKey = "20080512";

constexpr std::string_view kRootDirs[] = {
    "bytes", "errorres", "custom",  "ui",   "model", "effect",   "material", "mesh",   "bone",   "anim",    "tex",
    "scene", "scenes",   "terrain", "font", "sound", "cutscene", "video",    "sprite", "config", "element", "atlas"};
// What would tell a file's type.
constexpr std::string_view kTelling[] = {".assetbund", ".byt", "."};

// Two syllables each, all of the same length.
const std::vector<std::string>& encodeDict() {
  static const std::vector<std::string> words = [] {
    constexpr std::string_view consonants = "bdfgklmn", vowels = "aeiou";
    std::vector<std::string> syllables, all;
    for (const char c : consonants)
      for (const char v : vowels) syllables.push_back({c, v});
    for (const std::string& first : syllables)
      for (const std::string& second : syllables) all.push_back(first + second);
    return all;
  }();
  return words;
}

int32_t pairIndex(std::string_view two) {
  return EncryptResInfo::PxGetByteIndex(uint8_t(two[0])) * MAX_BYTELEN +
         EncryptResInfo::PxGetByteIndex(uint8_t(two[1]));
}

}  // namespace

std::string EncryptResInfo::GetEncodeUrl(std::string_view m_Url, std::string_view key) {
  std::string encoded;
  for (const std::string_view part : splitViews(m_Url, "/")) {
    if (part.data() != m_Url.data()) encoded += '/';
    encoded += PxFacadeEncodeStr(part, key);
  }
  return encoded;
}

std::string EncryptResInfo::PxFacadeEncodeStr(std::string_view sourceStr, std::string_view key) {
  if (key.empty() || sourceStr.empty()) return std::string(sourceStr);
  const int32_t root = GetRootDirIdx(sourceStr);
  return root >= 0 ? PxGetEncodeStr(PxGetPackOffect(key), root) : PxEncodeStr(sourceStr, key);
}

std::string EncryptResInfo::PxEncodeStr(std::string_view sourceStr, std::string_view key) {
  const int32_t off = PxGetPackOffect(key);
  const size_t n = sourceStr.size();
  if (n == 0) return "";
  if (n == 1) return PxGetEncodeStr(off, PxGetByteIndex(uint8_t(sourceStr[0])));
  const std::string head = PxGetEncodeStr(off, pairIndex(sourceStr));
  const std::string rest(sourceStr.substr(2));
  if (key == kLightKey) return head + rest;
  if (n < 4) return GetRpName(head + rest, off);
  return GetRpName(head + rest.substr(0, n - 4) + PxGetEncodeStr(off, pairIndex(sourceStr.substr(n - 2))), off);
}

int32_t EncryptResInfo::PxGetPackOffect(std::string_view key) {
  if (key == kLightKey) return 0;
  uint64_t sum = 0;
  for (const char c : key) sum += uint8_t(c);
  return int32_t(sum * kOffsetMultiplier % kWords);
}

const std::string& EncryptResInfo::PxGetEncodeStr(int32_t off, int32_t index) {
  return encodeDict()[size_t(((int64_t(off) + index) % kWords + kWords) % kWords)];
}

int32_t EncryptResInfo::PxGetByteIndex(uint8_t b) {
  if (b >= '0' && b <= '9') return b - '0' + 1;
  if (b >= 'A' && b <= 'Z') return b - 'A' + 11;
  if (b >= 'a' && b <= 'z') return b - 'a' + 11;
  return b == '_' ? 37 : b == '-' ? 38 : 39;
}

int32_t EncryptResInfo::GetRootDirIdx(std::string_view name) {
  for (size_t i = std::size(kRootDirs); i-- > 0;)
    if (kRootDirs[i] == name) return int32_t(i);
  return -1;
}

std::string EncryptResInfo::GetRpName(std::string_view rName, int32_t offest) {
  std::string name(rName);
  for (const std::string_view telling : kTelling)
    name = replaceAll(name, telling, PxGetEncodeStr(offest, PxGetPackOffect(telling)));
  return name;
}

}  // namespace client
