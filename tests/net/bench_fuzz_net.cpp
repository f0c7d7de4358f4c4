// Feeds the decoder of server messages with whatever some minutes bring. ./test --bench fuzz_net
//
// An input is the id of a message and its fields; the ones to begin with lie in corpus/.
#include "net/CSMessagePool.h"
#include "net/KerrowStreamQuick.h"
#include "net/MessageDecoder.h"
#include "net/Messages.h"
#include "tests/fuzzing.h"

using namespace client;
using fuzzing::check;

namespace {

// Message 1 has every kind of field; 2 holds itself.
const PoolFirstTypeCC schema(R"([
  {"mid":1,"attr":[{"type":-2},{"type":-3},{"type":-4},{"type":-5},{"type":-6},{"type":-7},{"type":-8},{"type":-9},
                   {"type":-18},{"type":3},{"type":-10,"vt":-18},{"type":-10,"vt":3},{"type":-11,"vt":-7},
                   {"type":-11,"vt":3},{"type":-12,"kt":-6,"vt":-8},{"type":-12,"kt":-18,"vt":3}]},
  {"mid":2,"attr":[{"type":2},{"type":-11,"vt":2}]},
  {"mid":3,"attr":[{"type":-6},{"type":-18}]}])");

// What the scripts will do with the lists must work out.
void checkPool(const MessagePool& pool) {
  size_t sums[4] = {};
  check(pool.poolTypeDataLength.size() % 4 == 0);
  for (size_t i = 0; i < pool.poolTypeDataLength.size(); ++i) sums[i % 4] += size_t(pool.poolTypeDataLength[i]);
  check(sums[0] == pool.intArr.size() && sums[1] == pool.floatArr.size() && sums[2] == pool.strings() &&
        sums[3] == pool.uints());
  for (size_t i = 0; i < pool.strings(); ++i)
    check(size_t(pool.stringByteDataArr[2 * i]) + size_t(pool.stringByteDataArr[2 * i + 1]) <=
          pool.stringBuffer.size());
}

}  // namespace

std::vector<Bytes> fuzzing::prepare() {
  CSMessagePool::Inst().F_Register<SM_MessageVersion>(SM_MessageVersion::ID, [](CSMessage&) {});
  CSMessagePool::Inst().F_Register<CM_ChatVoice>(CM_ChatVoice::ID, [](CSMessage&) {});
  std::vector<Bytes> seeds;
  for (const std::string& file : listFiles("tests/net/corpus")) seeds.push_back(readFile(file));
  return seeds;
}

void fuzzing::feed(ByteView input) {
  static MessagePool pool;
  pool.Reset();
  KerrowStreamQuick stream(input.copy(), int32_t(input.size()), false, true);
  MessageDecoder decoder(&schema, pool, {.maxListLen = 20000, .wholeLongs = input.size() % 2 == 1});
  // One after the other, as in a file.
  while (stream.Rest() > 2) {
    const size_t before = pool.intArr.size();
    const int16_t id = stream.ReadShort();
    try {
      if (CSMessagePool::Inst().IsCSMessage(id))
        CSMessagePool::Inst().Receive(id, stream);
      else
        decoder.Read(stream, id);
    } catch (const Error&) {
      check(pool.intArr.size() == before);
      break;
    }
  }
  checkPool(pool);
  CSMessagePool::Inst().HandleReceived();
}
