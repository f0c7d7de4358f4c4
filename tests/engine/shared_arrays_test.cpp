// What scripts and the program share without a copy, and scripts that are read where they are written.
#include <bit>

#include "core/config/BuildConfig.h"
#include "engine/lua/LuaArrAccess.h"
#include "platform/app/settings.h"
#include "platform/io/file.h"
#include "tests/engine/scripts.h"

namespace client {
namespace {

// Both switches are static and would carry over into later tests.
struct Shared : Scripts {
  ~Shared() override { BuildConfig::UseLuaCSArr = LuaArrAccessAPI::IsLuajit = false; }
};

TEST_F(Shared, NumbersGoStraightIntoArrays) {
  start();
  BuildConfig::UseLuaCSArr = true;
  // The same checks run against both kinds of access, as Init chooses which one
  // CreateLuaShareAccess makes.
  for (const bool jit : {false, true}) {
    LuaArrAccessAPI::Init(jit);
    EXPECT_EQ(LuaArrAccessAPI::CreateLuaShareAccess()->ToString().starts_with("LuaJit"), jit);
    run("plain, roomy = {}, {a = 1, b = 2, c = 3, d = 4, e = 5}");
    // One table is empty and the other has only named fields, so neither has room for an array
    // yet. The bits 0xFFD00000 are a NaN, which must still be a number in Lua, and one that
    // differs from itself.
    for (const char* name : {"plain", "roomy"})
      fillNumbers<float>(host.lua()->globals().table(name), std::vector{1.5f, std::bit_cast<float>(0xFFD00000)}, 3);
    // An access reads 0 until a table is pinned to it. Afterwards it has to follow the array when
    // the table grows from 3 to 1000 entries, and to keep the table alive when the script lets go
    // of it. Indexes outside the capacity raise an error.
    run(R"(
      for _, t in ipairs {plain, roomy} do
        assert(#t == 4 and t[1] == 1.5 and type(t[2]) == 'number' and t[2] ~= t[2] and t[4] == 0)
      end

      local t, access = {1, -1, 3}, LuaArrAccessAPI.CreateLuaShareAccess()
      assert(access:GetInt(1) == 0 and not access:IsValid())
      LuaArrAccessAPI.PinFunction(t, access)
      local last = access:GetArrayCapacity()
      assert(last >= 3 and access:GetUInt(2) == 0xFFFFFFFF)
      assert(select(2, pcall(access.SetInt, access, last + 1, 0)):find('index error ' .. last + 1 .. ' ' .. last))
      assert(not pcall(access.GetInt, access, -1) and not pcall(LuaArrAccessAPI.PinFunction, 4096, access))
      for i = 4, 1000 do t[i] = i end   -- the array moves
      access:SetDouble(500, 0.25)
      assert(t[500] == 0.25)
      t = nil
      collectgarbage()
      assert(access:GetInt(3) == 3)
    )");
  }
}

TEST_F(Shared, ListsAndMapsAreChangedInPlace) {
  start();
  // ports works on the C++ list itself, while ports() gives a plain table for table.concat. A
  // write may replace an entry or append right behind the last; place 9 of 3 is an error.
  // Assigning a list or map to itself must not empty it.
  run(R"(
    local config = CCore.Config.BuildConfig
    config.cdnIpPortList = {'1', '2'}
    local ports = config.cdnIpPortList
    ports[1], ports[#ports + 1] = 'a', 'c'
    assert(table.concat(ports()) == 'a2c' and ports[4] == nil and ports[0] == nil)
    assert(not pcall(function() ports[9] = 'x' end) and not pcall(function() ports[1] = {} end))
    ports[3] = nil
    config.cdnIpPortList = config.cdnIpPortList
    config.BuildArgs.kept = 'v'
    config.BuildArgs = config.BuildArgs
    assert(#config.cdnIpPortList == 2 and config.BuildArgs.kept == 'v')
    config.BuildArgs.kept = nil
    config.BuildArgs.k = 'v'
    assert(config.GetArgsValue 'k' == 'v' and config.BuildArgs.other == nil)
    config.BuildArgs.k = nil
  )");
  // Takes the result for the comparison and leaves the list filled with "8039" for later tests.
  EXPECT_EQ(std::exchange(BuildConfig::cdnIpPortList, {"8039"}), (std::vector<std::string>{"a", "2"}));
  EXPECT_TRUE(BuildConfig::BuildArgs.empty());
}

TEST_F(Shared, DevelopersRunTheirProjectsScripts) {
  setSetting("platform", "windows");
  BuildConfig::isInnerNet = true;
  // The slash and the line break at the end must not spoil the path made from this text.
  replaceFile(BuildConfig::PathToAssetsFile(), home.path + "/project/\n");
  // Plain text, not scrambled, and with a UTF-8 byte order mark in front, which Lua's own parser
  // would not accept as code.
  replaceFile(home.path + "/project/Scripts/sourcelua/Game/Mine.lua", "\xEF\xBB\xBF return 'plain'");
  start();
  EXPECT_NO_THROW(run(R"(
    assert(require 'Game.Mine' == 'plain')
    assert(luaBridge.utils.FileUtilBridge.GetAllLuaMD5()[1] == 'Game.Mine')
  )"));
  setSetting("platform", "");
  BuildConfig::isInnerNet = false;
  BuildConfig::pcUseLocalLua = -1;
  // Comes last, so that the search paths are worked out from the restored settings.
  LuaFileUtils::InitSearchPaths();
}

}  // namespace
}  // namespace client
