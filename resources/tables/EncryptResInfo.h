// EncryptResInfo: the names under which resource files lie in the installation, so that it shows neither what they are
// called nor what they are. The client and the packer name files by the same calls; nothing turns a name back.
//
// Without a key every name stays as it is.
#pragma once

#include <string>
#include <string_view>

#include "core/Platform.h"

namespace client {

class EncryptResInfo {
 public:
  // The build's key; the build configuration sets it before the first path is made.
  static inline std::string s_PackResKey;

  // A path with every folder and file name scrambled; the slashes stay.
  static std::string GetEncodeUrl(std::string_view m_Url) { return GetEncodeUrl(m_Url, s_PackResKey); }
  static std::string GetEncodeUrl(std::string_view m_Url, std::string_view key);
  // One folder, or a file with its extension.
  static std::string GetEncodeStr(std::string_view valueStr) { return PxFacadeEncodeStr(valueStr, s_PackResKey); }
  static std::string PxFacadeEncodeStr(std::string_view sourceStr, std::string_view key);

  // The steps of it.
  static std::string PxEncodeStr(std::string_view sourceStr, std::string_view key);
  static int32_t PxGetPackOffect(std::string_view key);
  static const std::string& PxGetEncodeStr(int32_t off, int32_t index);
  static int32_t PxGetByteIndex(uint8_t b);
  static int32_t GetRootDirIdx(std::string_view name);  // -1 when it is none of the known folders
  static std::string GetRpName(std::string_view rName, int32_t offest);
};

}  // namespace client
