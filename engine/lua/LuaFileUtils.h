// LuaFileUtils: the scripts that were unpacked, and where a module that a script requires is found. Main thread.
//
// A module's key is its path with "/" and without ".lua": "Varnel/LuaEngineBridge". Scripts are stored scrambled, as
// CryptoUtils::EncryptSimple leaves them.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/object/object.h"

namespace platform {
class Bundle;
}

namespace client {

// Where scripts lie outside their pack.
struct LuaConst {
  // The sources, in the installation or in the project that PathToAssets.txt names; with a closing slash.
  static std::string luaDir();
  // For the build's tools: compiled scripts, and those of a platform, whose name takes the place of {0}.
  static std::string luaByteCodeOutDir();
  static std::string luaByteCodeDir() { return luaByteCodeOutDir() + "{0}/Scripts/"; }
  static std::string luaResDir();  // unpacked to files instead of memory
  static std::string zbsDir() { return luaResDir() + "/mobdebug/"; }

  static constexpr const char* osDir = "Android";
  static constexpr bool openLuaSocket = true, openLuaDebugger = false;
};

class LuaFileUtils {
 public:
  // One that is there already stays.
  static void AddLuaFile(const std::string& key, Bytes scrambled);
  // As it is stored. A name with ".lua" finds the key without it; nullptr when there is none.
  static const Bytes* GetLuaFile(const std::string& key);

  // A module ready to run: from the stored scripts, else from the bundles or the search paths, else from the built-in
  // resources' folder Lua, else from the folder of unpacked ones. Nothing when there is none.
  static std::optional<Bytes> ReadFile(const std::string& fileName);

  // For a new machine. A developer's build that reads local scripts finds them from now on in the project's sources, as
  // they were written; when these aren't there, it says so and quits.
  static void InitSearchPaths();

  static inline std::map<std::string, Bytes> allLuaFile;
  static inline std::vector<std::string> searchPaths;  // "?" stands for the key
  // In their place: "ui/bag/View" is the asset "View.lua.bytes" of the bundle "lua_ui_bag".
  static inline bool beZip = false;
  static inline std::map<std::string, Ref<Bundle>> zipMap;
};

}  // namespace client
