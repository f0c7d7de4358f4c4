// LuaFileUtils: the scripts that were unpacked, and where a module that a script requires is found. Main thread.
//
// A module's key is its path with "/" and without ".lua": "Varnel/LuaEngineBridge". Scripts are stored scrambled, as
// CryptoUtils::EncryptSimple leaves them.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

class LuaFileUtils {
 public:
  // One that is there already stays.
  static void AddLuaFile(const std::string& key, Bytes scrambled);
  // As it is stored. A name with ".lua" finds the key without it; nullptr when there is none.
  static const Bytes* GetLuaFile(const std::string& key);

  // A module ready to run: from the stored scripts, else from the built-in resources' folder Lua, else from the folder
  // of unpacked ones. Nothing when there is none.
  static std::optional<Bytes> ReadFile(const std::string& fileName);
  // Where scripts lie when they are unpacked to files instead of memory.
  static std::string luaResDir();

  static inline std::map<std::string, Bytes> allLuaFile;
};

}  // namespace client
