// The game's side in small: a script tree whose functions note what they are called with.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "core/Hooks.h"
#include "core/streams/CryptoUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaSingleton.h"
#include "luabridge/Bridges.h"
#include "platform/base/log.h"
#include "platform/lua/state.h"
#include "tests/platform/app/temp_home.h"

namespace client {

// Puts three small modules where the host looks for its start scripts. Their tables answer any
// function name with a function that notes the call, so a test sees what C++ called without
// defining each function. Tests that need the bridges and tables call start(); those about the
// start itself use host directly.
class Scripts : public testing::Test {
 protected:
  Scripts() {
    // The map is static, so modules of an earlier test would otherwise still be found.
    LuaFileUtils::allLuaFile.clear();
    // note() counts with select('#', ...), so a nil argument is written as "nil" instead of ending
    // the list.
    add("Varnel/LuaEngineBridge", R"(
      local heard = {}
      function note(...)
        local all = {...}
        for i = 1, select('#', ...) do all[i] = tostring(all[i]) end
        heard[#heard + 1] = table.concat(all, ' ')
      end
      function takeNotes() local all = table.concat(heard, '; ') heard = {} return all end

      -- A table of which every function exists and notes its call.
      function noting(name)
        return setmetatable({}, {__index = function(_, what)
          return function(...) note(name .. '.' .. what, ...) end
        end})
      end
      LuaEngineBridge = noting 'LuaEngineBridge'
    )");
    // Each column is emptied while it is read, so a callback's note shows only what was written
    // for it. There are six int columns and five of every other kind.
    add("Core/Main/LuaPreloadBegin", R"(
      LuaGlobal, LuaEventMgr, SocketManager = noting 'LuaGlobal', noting 'LuaEventMgr', noting 'SocketManager'
      CallTimer, ChatCacheMgr = noting 'CallTimer', noting 'ChatCacheMgr'

      -- Notes what a kind of callback writes into which column.
      local columns = {}
      LuaCallBackMgr = setmetatable({}, {__index = function(_, what)
        return function(...)
          local written = ''
          for i, name in ipairs(columns) do
            local column = LuaCallBackMgr['CallOnTouchDic_' .. name]
            local values = {}
            for k, v in ipairs(column) do values[k], column[k] = tostring(v), nil end
            if values[1] then written = written .. ' ' .. name .. '=' .. table.concat(values, ',') end
          end
          note(what, ...)
          if written ~= '' then note(written:sub(2)) end
        end
      end})
      for _, kind in ipairs {'int', 'uint', 'string', 'float', 'bool'} do
        for i = 0, kind == 'int' and 5 or 4 do
          columns[#columns + 1] = kind .. 'Buffer' .. i
          rawset(LuaCallBackMgr, 'CallOnTouchDic_' .. kind .. 'Buffer' .. i, {})
        end
      end
    )");
    add("Core/Main/LuaPreloadEnd", "note 'preloaded'");
    logged().add(hear_);
  }
  ~Scripts() override {
    // Has to happen before the members go, since the handler writes to faults.
    logged().remove(hear_);
    LuaFileUtils::allLuaFile.clear();
  }

  // Stores a module as packs bring it.
  static void add(const std::string& key, const std::string& text) {
    Bytes script = ByteView(text).copy();
    CryptoUtils::EncryptSimple(script);
    LuaFileUtils::allLuaFile[key] = std::move(script);
  }
  void start() {
    // Set before ReBoot_Begin, so the bridges are known when the state comes up; InitLuaTable
    // follows, when the scripts have made their tables. What the start itself noted and logged is
    // then thrown away.
    hooks().bindBridges = bind<&bindBridges>();
    host.ReBoot_Begin();
    CsCallLuaMgr::InitLuaTable();
    notes();
    faults.clear();
  }
  void run(const std::string& code) { host.lua()->run(code, "test"); }
  // What the scripts noted since the last call.
  std::string notes() { return host.lua()->globals().call<std::string>("takeNotes"); }
  // An expression's value as text; "error" when it raises one.
  std::string value(const std::string& expression) {
    // The result comes back by way of note(), so notes not yet read would stand in front of it;
    // read them first.
    run("local ok, v = pcall(function() return " + expression + " end) if ok then note(v) else note 'error' end");
    return notes();
  }

  // Declared before host, so the temporary home is there before the host is made and goes after
  // it.
  const TempHome home;
  std::string faults;  // warnings and errors that were logged
  LuaSingleton host;

 private:
  const LogEvent::Handler hear_ = [this](const std::string& text, const std::string&, LogKind kind) {
    // Only the text is kept, one message per line; the second argument is left out.
    if (kind != LogKind::Info) faults += text + "\n";
  };
};

}  // namespace client
