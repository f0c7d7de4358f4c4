/*
 * Finds the bytes of a script by its module name and hands them out unscrambled. ReadFile tries
 * one source after the other, the first that has the module wins, and a step at the end
 * unscrambles a copy, so what is stored stays as it was. InitSearchPaths sets s_project, which
 * luaDir() reads, and then fills searchPaths, which ReadFile looks through while beZip is off.
 */
#include "engine/lua/LuaFileUtils.h"

#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "core/streams/CryptoUtils.h"
#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/registry/registry.h"

namespace client {

static constexpr std::string_view c_extension = ".lua";

void LuaFileUtils::AddLuaFile(const std::string& key, Bytes scrambled) {
  allLuaFile.try_emplace(key, std::move(scrambled));
}

const Bytes* LuaFileUtils::GetLuaFile(const std::string& key) {
  auto found = allLuaFile.find(key);
  if (found == allLuaFile.end() && key.ends_with(c_extension))
    found = allLuaFile.find(key.substr(0, key.size() - c_extension.size()));
  return found == allLuaFile.end() ? nullptr : &found->second;
}

static const TextAsset* findInBundles(const std::string& key) {
  const std::string folder = parentFolder(key);
  // A key without a folder is looked for in the bundle "lua". Only the folder is put in lower
  // case; the file's name is asked for as it is written.
  const auto found = LuaFileUtils::zipMap.find(folder.empty() ? "lua" : "lua_" + toLower(replaceAll(folder, "/", "_")));
  if (found == LuaFileUtils::zipMap.end() || !found->second) return nullptr;
  return found->second->load<TextAsset>(fileName(key) + ".lua.bytes");
}

// "" when there is none.
static std::string findInSearchPaths(const std::string& key) {
  // The added slashes let ".." match only as a whole part of the path, at either end too: "../a"
  // and "a/.." are refused, "a..b/c" is not.
  if (("/" + key + "/").find("/../") != key.npos) return "";
  for (const std::string& pattern : LuaFileUtils::searchPaths)
    if (std::string path = replaceAll(pattern, "?", key); fileExists(path)) return path;
  return "";
}

std::optional<Bytes> LuaFileUtils::ReadFile(const std::string& fileName) {
  const std::string key =
      fileName.substr(0, fileName.size() - (fileName.ends_with(c_extension) ? c_extension.size() : 0));
  const std::string file = key + std::string(c_extension);
  Bytes script;
  if (const Bytes* stored = GetLuaFile(fileName)) {
    script = *stored;
  } else if (const TextAsset* bundled = beZip ? findInBundles(key) : nullptr) {
    script = bundled->bytes;
  } else if (const std::string source = beZip ? "" : findInSearchPaths(key); !source.empty()) {
    // These sources are plain text, so they leave before DecryptSimple, which would garble them.
    if (BuildConfig::IsInnerNetWindowsUseLocalLua()) return ByteView(readText(source)).copy();
    script = readFile(source);
  } else if (const auto* installed = builtIn().load<TextAsset>("Lua/" + file)) {
    script = installed->bytes;
  } else {
    const std::string path = under(LuaConst::luaResDir(), file);
    if (!fileExists(path)) return {};
    script = readFile(path);
  }
  CryptoUtils::DecryptSimple(script);
  return script;
}

static std::string s_project;  // takes the installation's place

void LuaFileUtils::InitSearchPaths() {
  // Both are emptied before the first way out, so that after an early return ReadFile doesn't
  // search the folder of an earlier call.
  s_project.clear();
  searchPaths.clear();
  if (!BuildConfig::IsInnerNetWindowsUseLocalLua()) return;
  const auto giveUp = [](const std::string& why) {
    logError(why);
    quit(1);
  };
  const std::string config = BuildConfig::PathToAssetsFile();
  if (!fileExists(config)) return giveUp("没配置项目路径，需要配置在exe目录的PathToAssets.txt文件里");
  const std::string content = readText(config);
  CLog::Info("PathToAssetsConfig:" + config + " content:" + content);
  // "D:\work\game\" becomes "D:/work/game", to which luaDir() adds "/Scripts/sourcelua/". It must
  // be set before luaDir() is asked below.
  s_project = replaceAll(trimmed(content), "\\", "/");
  if (s_project.ends_with('/')) s_project.pop_back();
  if (!folderExists(LuaConst::luaDir()))
    return giveUp("项目路径配置不对，配置路径是：" + s_project + ", 配置文件路径是:" + config);
  searchPaths.push_back(LuaConst::luaDir() + "?.lua");
}

std::string LuaConst::luaDir() { return (s_project.empty() ? dataFolder() : s_project) + "/Scripts/sourcelua/"; }
std::string LuaConst::luaByteCodeOutDir() { return dataFolder() + "/../LuaByteOut/"; }
std::string LuaConst::luaResDir() { return persistentFolder() + (sizeof(void*) == 8 ? "/64/Scripts" : "/32/Scripts"); }

}  // namespace client
