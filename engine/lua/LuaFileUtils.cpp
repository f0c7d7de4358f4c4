#include "engine/lua/LuaFileUtils.h"

#include "app/util/CryptoUtils.h"
#include "platform/app/paths.h"
#include "platform/assets/resources.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"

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

std::optional<Bytes> LuaFileUtils::ReadFile(const std::string& fileName) {
  const std::string file = fileName.ends_with(c_extension) ? fileName : fileName + std::string(c_extension);
  Bytes script;
  if (const Bytes* stored = GetLuaFile(fileName)) {
    script = *stored;
  } else if (const auto* installed = builtIn().load<TextAsset>("Lua/" + file)) {
    script = installed->bytes;
  } else {
    const std::string path = under(luaResDir(), file);
    if (!fileExists(path)) return {};
    script = readFile(path);
  }
  CryptoUtils::DecryptSimple(script);
  return script;
}

std::string LuaFileUtils::luaResDir() {
  return persistentFolder() + (sizeof(void*) == 8 ? "/64/Scripts" : "/32/Scripts");
}

}  // namespace client
