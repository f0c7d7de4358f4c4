// LoginBridge: texts that the scripts keep on the device, as files in one folder or as preferences. Main thread.
// Files are readable by their user alone. What fails throws IoError.
#pragma once

#include <optional>
#include <string>

#include "core/Platform.h"

namespace client {

struct LoginBridge {
  // With "/" at its end; the names below are appended to it.
  static std::string GetDirectoryPath();
  // Nothing when there is no such file.
  static std::optional<std::string> LoadSavedInfo(const std::string& path);
  // A new file begins with the text twice.
  static void AppendInfo(const std::string& path, const std::string& info);
  // Replaces the file in one step.
  static void SaveInfo(const std::string& path, const std::string& info);
  // Takes a full path; a read-only file goes too. A failure is only logged.
  static void DeleteFile(const std::string& filepath);

  static void SetStringPlayerPrefs(const std::string& key, const std::string& value);
  static std::string GetStringPlayerPrefs(const std::string& key);  // "" when there is none
  static void ClearAllPrefs();

  // This machine's address in its network.
  static std::string GetLocalIp();
};

}  // namespace client
