// What a bound function costs beside a hand-written one with the same checks, a call into a script beside plain C, and
// reports to the scripts beside a call for each.
#include "core/streams/CryptoUtils.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaSingleton.h"
#include "platform/base/log.h"
#include "platform/lua/bind.h"
#include "tests/bench.h"

using namespace client;

namespace {

// Three different types make the binding convert each argument in its own way. 1, 2.5 and 3 add up
// to 6.5, which the cast cuts to 6.
int add(int a, float b, double c) { return int(a + b + c); }

int addByHand(lua_State* L) {
  // luaL_error and luaL_typerror jump out and don't come back; the return just satisfies the
  // compiler. The number returned at the end tells Lua how many results lie on the stack.
  if (lua_gettop(L) != 3) return luaL_error(L, "3 arguments expected, got %d", lua_gettop(L));
  for (int i = 1; i <= 3; ++i)
    if (lua_type(L, i) != LUA_TNUMBER) return luaL_typerror(L, i, "number");
  lua_pushinteger(L, add(int(lua_tonumber(L, 1)), float(lua_tonumber(L, 2)), lua_tonumber(L, 3)));
  return 1;
}

size_t length(std::string_view text, bool twice) { return twice ? text.size() * 2 : text.size(); }

int lengthByHand(lua_State* L) {
  if (lua_gettop(L) != 2) return luaL_error(L, "2 arguments expected, got %d", lua_gettop(L));
  // The strict check comes first because lua_tolstring would also accept a number and turn it into
  // a string in its place on the stack.
  if (lua_type(L, 1) != LUA_TSTRING) return luaL_typerror(L, 1, "string");
  if (lua_type(L, 2) != LUA_TBOOLEAN) return luaL_typerror(L, 2, "boolean");
  size_t size;
  // The pointer belongs to Lua and holds while the string is on the stack, which covers the call
  // to length. The size is taken along, so zeros within the text do no harm.
  const char* text = lua_tolstring(L, 1, &size);
  lua_pushinteger(L, lua_Integer(length({text, size}, lua_toboolean(L, 2))));
  return 1;
}

struct Subject {};
void describe(LuaClass<Subject>& c) { c.name("Subject").fn("add", &add).fn("length", &length); }

void addScript(const char* key, std::string_view text) {
  // EncryptSimple works in place, and the view may point at a literal, hence the copy.
  Bytes script = ByteView(text).copy();
  CryptoUtils::EncryptSimple(script);
  LuaFileUtils::AddLuaFile(key, std::move(script));
}

}  // namespace

int main() {
  // Added before the host starts, since that is when it looks for its scripts. They are as small
  // as the benchmark allows.
  addScript("Varnel/LuaEngineBridge", "LuaEngineBridge = {BeginAddSingleton = function() end}");
  // CallFloatDelegateDic takes a whole batch from three buffers and counts how often it is called;
  // CallOne takes a single report. Both add up the same values, so the difference between them is
  // the cost of the calls.
  addScript("Core/Main/LuaPreloadBegin", R"(
    CallTimer, calls, sum = {}, 0, 0
    LuaCallBackMgr = {CallOnTouchDic_intBuffer0 = {}, CallOnTouchDic_intBuffer1 = {}, CallOnTouchDic_floatBuffer0 = {}}
    function LuaCallBackMgr.CallFloatDelegateDic(count)
      local me = LuaCallBackMgr
      local ids, parts, values = me.CallOnTouchDic_intBuffer0, me.CallOnTouchDic_intBuffer1, me.CallOnTouchDic_floatBuffer0
      for i = 1, count do sum = sum + ids[i] + parts[i] + values[i] end
      calls = calls + 1
    end
    function LuaCallBackMgr.CallOne(id, part, value) sum = sum + id + part + value end
  )");
  addScript("Core/Main/LuaPreloadEnd", "");
  LuaSingleton host;
  setLogEnabled(false);  // the host tells how long its start takes
  host.ReBoot_Begin();
  setLogEnabled(true);
  CsCallLuaMgr::InitLuaTable();
  LuaState& lua = *host.lua();
  bindLua<Subject>(lua);
  lua_State* L = lua.core().main;
  lua_register(L, "addByHand", &addByHand);
  lua_register(L, "lengthByHand", &lengthByHand);
  // The 20,000 rounds run inside Lua, so the one call from C++ that starts them hardly counts. A
  // missing third argument is nil and chooses the loop with two.
  lua.run(R"(
    local function loop(f, ...)
      local a, b, c = ...
      if c then return function() for i = 1, 20000 do f(a, b, c) end end end
      return function() for i = 1, 20000 do f(a, b) end end
    end
    addBound, addC = loop(Subject.add, 1, 2.5, 3), loop(addByHand, 1, 2.5, 3)
    lengthBound, lengthC = loop(Subject.length, 'some text', true), loop(lengthByHand, 'some text', true)
    function script(a, b) return a + b end
  )",
          "=bench");

  Bench bench;
  const LuaTable g = lua.globals();
  // The function is looked up once and kept in the lambda, so finding it by name isn't measured.
  const auto run = [&](const char* name) { return [f = g.function(name)] { f.call(); }; };
  bench.atMost("a bound function with three numbers, to one written by hand", 1.5, run("addBound"), run("addC"));
  bench.atMost("the same with a text and a boolean", 1.5, run("lengthBound"), run("lengthC"));

  const LuaFunction script = g.function("script");
  lua_getglobal(L, "script");
  // luaL_ref takes the function off the stack and gives a number for it, which spares the plain
  // side a search by name as well.
  const int ref = luaL_ref(L, LUA_REGISTRYINDEX);
  double sum = 0;
  bench.atMost(
      "a script function called with two numbers, to plain lua_pcall", 2,
      [&] {
        for (int i = 0; i < 20000; ++i) sum += script.call<double>(i, 2.0);
      },
      [&] {
        for (int i = 0; i < 20000; ++i) {
          // The function and its two arguments are used up by lua_pcall, which leaves one result;
          // popping it keeps the stack level over all the rounds.
          lua_rawgeti(L, LUA_REGISTRYINDEX, ref);
          lua_pushinteger(L, i);
          lua_pushnumber(L, 2);
          if (lua_pcall(L, 2, 1, 0)) return;
          sum += lua_tonumber(L, -1);
          lua_pop(L, 1);
        }
      });

  constexpr int reports = 1000;
  const auto record = std::make_shared<FloatDelegateVo>();
  record->value0 = 2;
  record->value1 = 0.5f;
  const LuaTable scripts = g.table("LuaCallBackMgr");
  const auto calls = [&] { return g.get<int>("calls"); };
  const int before = calls();
  // Reports are collected here and reach the scripts with ExecuteAction.
  for (int i = 0; i < reports; ++i) CallBackManager::CallFloatDelegate(7, record);
  CallBackManager::Inst()->ExecuteAction();
  // Without this check the next one would also pass if no report arrived at all.
  bench.check("the reports reach the scripts", calls() > before);
  bench.atMost("script calls for 1,000 reports of a kind", 1, calls() - before);
  // Both sides hand over the same 1,000 values; collecting them has to be at least 1.5 times as
  // fast as a call for each.
  bench.atLeast(
      "1,000 reports of a kind, to a script call for each", 1.5,
      [&] {
        for (int i = 0; i < reports; ++i) CallBackManager::CallFloatDelegate(7, record);
        CallBackManager::Inst()->ExecuteAction();
      },
      [&] {
        for (int i = 0; i < reports; ++i) scripts.call("CallOne", 7, record->value0, record->value1);
      });
  return bench.result();
}
