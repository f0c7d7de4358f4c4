#include "luabridge/system/FileUtilBridge.h"

#include "core/streams/FileUtils.h"
#include "engine/lua/LuaFileUtils.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {
namespace {

std::string sourceFolder() { return LuaConst::luaDir(); }
std::vector<std::string> sources() { return listFiles(sourceFolder(), "*.lua", true); }

// "ui.login.view" for "ui/login/view.lua" in the source folder.
std::string moduleOf(const std::string& path) {
  const std::string file = path.substr(sourceFolder().size());
  return replaceAll(file.substr(0, file.size() - 4), "/", ".");
}

bool CreateFile(const std::string& path, const std::string& fileName, ByteView bytes) {
  if ((path + fileName).find('/') == path.npos) throw OutOfRange("\"" + path + fileName + "\" names no folder");
  return FileUtils::CreateFile(path, fileName, bytes);
}

void DeletePath(const std::string& path) {
  if (!folderExists(path)) throw FileNotFound("there is no folder " + path);
  FileUtils::DeletePath(path);
}

// Makes the folder and returns it. A path with a "." anywhere names a file in it.
std::string EnsureDir(const std::string& p) {
  const std::string folder = p.find('.') == p.npos ? p : parentFolder(p);
  makeFolders(folder);
  return folder;
}

// The files of the folder alone (0), or of all below it too (1).
std::vector<std::string> FindFileLua(const std::string& FoldPath, const std::string& filter, int32_t searchOption) {
  return listFiles(FoldPath, filter, searchOption == 1);
}

// "" when the file can't be read.
std::string GetFileMd5(const std::string& path) {
  const auto digest = md5OfFile(path, HexCase::Upper);
  if (!digest) logError("cannot read " + path);
  return digest.value_or("");
}

}  // namespace

void FileUtilBridge::WriteAllText(const std::string& path, const std::string& content) {
  const std::string folder = parentFolder(path);
  if (!folder.empty() && !folderExists(folder)) throw FileNotFound("there is no folder " + folder);
  replaceFile(path, content);
}

std::vector<std::string> FileUtilBridge::GetAllLuaMD5() {
  std::vector<std::string> all;
  for (const std::string& path : sources()) {
    all.push_back(moduleOf(path));
    all.push_back(GetFileMd5(path));
  }
  return all;
}

std::vector<std::string> FileUtilBridge::GetChangedLuaFile() {
  const FileTime since = _lastCheckLuaFile;
  InitAllLuaMD5();
  std::vector<std::string> changed;
  for (const std::string& path : sources())
    if (lastWriteTime(path) > since) changed.push_back(moduleOf(path));
  return changed;
}

void FileUtilBridge::InitAllLuaMD5() { _lastCheckLuaFile = FileTime::clock::now(); }

void describe(LuaClass<FileUtilBridge>& c) {
  c.name("luaBridge.utils.FileUtilBridge");
  c.fn("ReadFile", &FileUtils::ReadFile).fn("ReadAllText", &readText);
  c.fn("WriteAllText", &FileUtilBridge::WriteAllText);
  c.fn("CreateFile", &CreateFile).fn("AppendFile", &FileUtils::AppendFile);
  c.fn("DeleteFile", &FileUtils::DeleteFile).fn("CopyFileOrDirectory", &FileUtils::CopyFileOrDirectory);
  c.fn("EnsureDir", &EnsureDir);
  c.fn("CreateEmptyPath", &FileUtils::CreateEmptyPath);
  c.fn("DeletePath", &DeletePath).fn("DeletePathAndCurr", &FileUtils::DeletePathAndCurr);
  c.fn("FindFile", &FileUtils::FindFile).fn("FindFileLua", &FindFileLua);
  c.fn("CombinePath", &FileUtils::CombinePath);
  c.fn("CommonPathSpliter", [](const std::string& p) { return replaceAll(p, "\\", "/"); });
  c.fn("GetFileMd5", &GetFileMd5).fn("GetTimeUrl", &FileUtils::GetTimeUrl);
  c.fn("GetAllLuaMD5", &FileUtilBridge::GetAllLuaMD5);
  c.fn("InitAllLuaMD5", &FileUtilBridge::InitAllLuaMD5);
  c.fn("GetChangedLuaFile", &FileUtilBridge::GetChangedLuaFile);
}

}  // namespace client
