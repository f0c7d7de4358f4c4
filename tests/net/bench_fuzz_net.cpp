// Feeds the decoder of server messages with whatever a minute brings. ./test --bench fuzz_net
//
// An input is the id of a message and its fields; the ones to begin with lie in corpus/. A fault ends the run and
// leaves its input in build/; running the program with that file repeats it.
#include <cstdlib>

#include "net/CSMessagePool.h"
#include "net/Messages.h"
#include "platform/base/log.h"

// Compiled here, so that the fuzzer sees which way an input takes through them.
#include "net/KerrowStreamQuick.cpp"
#include "net/MessageDecoder.cpp"

using namespace client;

namespace {

// Message 1 has every kind of field; 2 holds itself.
const PoolFirstTypeCC schema(R"([
  {"mid":1,"attr":[{"type":-2},{"type":-3},{"type":-4},{"type":-5},{"type":-6},{"type":-7},{"type":-8},{"type":-9},
                   {"type":-18},{"type":3},{"type":-10,"vt":-18},{"type":-10,"vt":3},{"type":-11,"vt":-7},
                   {"type":-11,"vt":3},{"type":-12,"kt":-6,"vt":-8},{"type":-12,"kt":-18,"vt":3}]},
  {"mid":2,"attr":[{"type":2},{"type":-11,"vt":2}]},
  {"mid":3,"attr":[{"type":-6},{"type":-18}]}])");

void check(bool good) {
  if (!good) std::abort();
}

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

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  setLogEnabled(false);
  CSMessagePool::Inst().F_Register<SM_MessageVersion>(SM_MessageVersion::ID, [](CSMessage&) {});
  CSMessagePool::Inst().F_Register<CM_ChatVoice>(CM_ChatVoice::ID, [](CSMessage&) {});
  if (*count > 1) return 0;
  static char found[] = "build/fuzz_net", seeds[] = "tests/net/corpus", time[] = "-max_total_time=60",
              faults[] = "-artifact_prefix=build/", quiet[] = "-verbosity=0", figures[] = "-print_final_stats=1";
  static char* all[] = {(*arguments)[0], found, seeds, time, faults, quiet, figures, nullptr};
  check(std::system("mkdir -p build/fuzz_net") == 0);
  *count = 7;
  *arguments = all;
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static MessagePool pool;
  pool.Reset();
  KerrowStreamQuick stream(ByteView(data, size).copy(), int32_t(size), false, true);
  MessageDecoder decoder(&schema, pool, {.maxListLen = 20000, .wholeLongs = size % 2 == 1});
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
  return 0;
}
