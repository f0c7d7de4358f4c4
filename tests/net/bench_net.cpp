// What the way of the server's messages into the scripts may cost.
#include "net/MessageDecoder.h"
#include "tests/bench.h"

using namespace client;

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

  CCSocketPoolData pool;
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
  return bench.result();
}
