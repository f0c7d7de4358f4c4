// What the way of the server's messages into the scripts may cost.
#include "core/streams/CryptoUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaSingleton.h"
#include "net/MessageDecoder.h"
#include "net/PoolMessageManage.h"
#include "tests/bench.h"

using namespace client;

namespace {

void addScript(const char* key, std::string_view text) {
  Bytes script = ByteView(text).copy();
  CryptoUtils::EncryptSimple(script);
  LuaFileUtils::AddLuaFile(key, std::move(script));
}

// What a frame brings in a busy fight: 40 messages with some numbers and a text each.
MessagePool batch() {
  MessagePool pool;
  for (int message = 0; message < 40; ++message) {
    for (int i = 0; i < 20; ++i) pool.intArr.push_back(message * i);
    for (int i = 0; i < 6; ++i) pool.uintArr.push_back(uint32_t(message + i));
    for (int i = 0; i < 4; ++i) pool.floatArr.push_back(float(i) / 2);
    const std::string text = "figure " + std::to_string(message);
    pool.stringByteDataArr.push_back(int32_t(pool.stringBuffer.size()));
    pool.stringByteDataArr.push_back(int32_t(text.size()));
    pool.stringBuffer += text;
    for (const int32_t count : {20, 4, 1, 6}) pool.poolTypeDataLength.push_back(count);
  }
  return pool;
}

// The same into the same tables, by hand.
void deliverByHand(lua_State* L, const MessagePool& pool) {
  const int top = lua_gettop(L);
  lua_getglobal(L, "SocketPoolData");
  lua_getfield(L, -1, "poolIntList");
  for (size_t i = 0; i < pool.intArr.size(); ++i) lua_pushinteger(L, pool.intArr[i]), lua_rawseti(L, -2, int(i + 1));
  lua_getfield(L, top + 1, "poolStringList");
  for (size_t i = 0; i < pool.strings(); ++i) {
    lua_pushlstring(L, pool.stringBuffer.data() + pool.stringByteDataArr[2 * i],
                    size_t(pool.stringByteDataArr[2 * i + 1]));
    lua_rawseti(L, -2, int(i + 1));
  }
  lua_getfield(L, top + 1, "poolFloatList");
  for (size_t i = 0; i < pool.floatArr.size(); ++i) lua_pushnumber(L, pool.floatArr[i]), lua_rawseti(L, -2, int(i + 1));
  lua_getfield(L, top + 1, "poolUIntList");
  for (size_t i = 0; i < pool.uintArr.size(); ++i) lua_pushnumber(L, pool.uintArr[i]), lua_rawseti(L, -2, int(i + 1));
  lua_getfield(L, top + 1, "poolTypeDataLengthList");
  for (size_t i = 0; i < pool.poolTypeDataLength.size(); ++i)
    lua_pushinteger(L, pool.poolTypeDataLength[i]), lua_rawseti(L, -2, int(i + 1));
  lua_getglobal(L, "SocketManager");
  lua_getfield(L, -1, "ReceiveSocketMessage");
  for (const size_t count :
       {pool.intArr.size(), pool.strings(), pool.floatArr.size(), pool.poolTypeDataLength.size(), pool.uints()})
    lua_pushinteger(L, lua_Integer(count));
  lua_pcall(L, 5, 0, 0);
  lua_settop(L, top);
}

}  // namespace

int main() {
  Bench bench;

  // A list of figures, as the server sends it when the player enters a scene.
  const PoolFirstTypeCC schema(R"([
    {"mid":5,"attr":[{"name":"scene","type":-6},{"name":"figures","type":-11,"vt":7}]},
    {"mid":7,"attr":[{"name":"id","type":-7},{"name":"name","type":-18},{"name":"level","type":-6},
                     {"name":"hp","type":-6},{"name":"maxHp","type":-6},{"name":"x","type":-6},{"name":"y","type":-6},
                     {"name":"enemy","type":-2},{"name":"buffs","type":-11,"vt":-6}]}])");
  KerrowStreamQuick message(false, true);
  message.WriteInt(12);
  message.WriteShort(SerializerType::ArrayList_JAVA);
  message.WriteInt(2000);
  message.WriteByte(1);
  message.WriteShort(7);
  for (int i = 0; i < 2000; ++i) {
    message.WriteLong(1'000'000'000'000 + i);
    message.WriteBigString("figure " + std::to_string(i));
    message.WriteInt(i % 100);
    message.WriteInt(5000 + i * 7 % 90'000);
    message.WriteInt(95'000);
    message.WriteInt(i * 31 % 700);
    message.WriteInt(i * 17 % 700);
    message.WriteBool(i % 3 == 0);
    message.WriteShort(SerializerType::ArrayList_JAVA);
    message.WriteInt(5);
    message.WriteByte(1);
    message.WriteShort(SerializerType::INT);
    for (int buff = 0; buff < 5; ++buff) message.WriteInt(i * buff % 500);
  }

  MessagePool pool;
  MessageDecoder decoder(&schema, pool, {.maxListLen = 20000});
  std::vector<int64_t> plain;
  bench.atLeast(
      "decoding a message, against a plain loop over its bytes", 0.5,
      [&] {
        pool.Reset();
        message.setPosition(0);
        decoder.Read(message, 5);
      },
      [&] {
        plain.clear();
        const ByteView bytes = message.content();
        for (const uint8_t *at = bytes.data(), *end = at + bytes.size(); at < end;)
          plain.push_back(ByteUtil::revertSign64(ByteUtil::readRawVarint64(at, end)));
      });

  addScript("Varnel/LuaEngineBridge", "LuaEngineBridge = {BeginAddSingleton = function() end}");
  addScript("Core/Main/LuaPreloadBegin", R"(
    CallTimer, calls = {}, 0
    SocketPoolData = {poolIntList = {}, poolStringList = {}, poolFloatList = {}, poolUIntList = {},
                      poolTypeDataLengthList = {}}
    SocketManager = {ReceiveSocketMessage = function() calls = calls + 1 end}
  )");
  addScript("Core/Main/LuaPreloadEnd", "");
  LuaSingleton host;
  host.ReBoot_Begin();
  CsCallLuaMgr::InitLuaTable();
  const MessagePool messages = batch();
  constexpr int kBatches = 20;
  bench.atMost(
      "handing a batch of messages to the scripts, to a copy by hand", 3,
      [&] {
        for (int i = 0; i < kBatches; ++i) {
          pool = messages;
          PoolMessageManage::Deliver(pool);
        }
      },
      [&] {
        for (int i = 0; i < kBatches; ++i) deliverByHand(host.lua()->core().main, messages);
      });
  const int before = host.lua()->globals().get<int>("calls");
  pool = messages;
  PoolMessageManage::Deliver(pool);
  bench.check("the messages reach the scripts", host.lua()->globals().get<int>("calls") > before);
  return bench.result();
}
