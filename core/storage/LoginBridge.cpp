/*
 * Keeps texts for the scripts in two separate stores, files under the persistent folder and the
 * preferences, and passes on the device's address. The file methods join the folder and the name
 * as they are, except DeleteFile.
 */
#include "core/storage/LoginBridge.h"

#include "platform/app/paths.h"
#include "platform/app/prefs.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/socket.h"

namespace client {

std::string LoginBridge::GetDirectoryPath() { return persistentFolder() + "/"; }

// An empty file gives an empty text, which differs from the nothing of a missing file.
std::optional<std::string> LoginBridge::LoadSavedInfo(const std::string& path) {
  const std::string file = GetDirectoryPath() + path;
  if (!fileExists(file)) return {};
  return readText(file);
}

void LoginBridge::AppendInfo(const std::string& path, const std::string& info) {
  if (!fileExists(GetDirectoryPath() + path)) SaveInfo(path, info);
  appendFile(GetDirectoryPath() + path, info);
}

void LoginBridge::SaveInfo(const std::string& path, const std::string& info) {
  replacePrivateFile(GetDirectoryPath() + path, info);
}

// An IoError ends here, so the caller goes on as if the file were gone; the other file methods let
// it through.
void LoginBridge::DeleteFile(const std::string& filepath) {
  try {
    deleteFile(filepath);
  } catch (const IoError& e) {
    logError(std::string("删除文件失败:") + e.what());
  }
}

void LoginBridge::SetStringPlayerPrefs(const std::string& key, const std::string& value) { prefs::setText(key, value); }
std::string LoginBridge::GetStringPlayerPrefs(const std::string& key) { return prefs::text(key); }
void LoginBridge::ClearAllPrefs() { prefs::removeAll(); }

std::string LoginBridge::GetLocalIp() { return ownAddress(); }

}  // namespace client
