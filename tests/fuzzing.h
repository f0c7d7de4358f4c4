// What the fuzzers share. Each is a file bench_fuzz_NAME.cpp and a line in CMakeLists.txt, which lists the sources that
// it watches; it defines the two functions below.
//
//   ./test --bench fuzz_scene                           three minutes of it
//   build/play/tests/bench_fuzz_scene -runs=100000      with other options of libFuzzer
//   build/play/tests/bench_fuzz_scene build/fuzz/scene/crash-1f...     repeats a fault, which leaves its input there
//
// What a run has found stays in build/fuzz/NAME/found, and the next one goes on from there.
#pragma once

#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <limits>
#include <string>
#include <vector>

#include "platform/app/loop.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/io/file.h"

namespace fuzzing {

using platform::Bytes;
using platform::ByteView;

// Once; gives the inputs to begin with.
std::vector<Bytes> prepare();
// A reader may refuse an input by an Error. Any other exception is a fault.
void feed(ByteView input);

inline constexpr size_t kLongestInput = 16384;

inline void check(bool good) {
  if (!good) std::abort();
}

// A file of the demo's installation, unpacked: "maps/cave.sc".
inline Bytes demoFile(const std::string& path) {
  static const int packed = std::system("flock build/fuzz build/play/demo_pack demo/content build/fuzz/demo");
  check(packed == 0);
  return platform::inflate(platform::readFile("build/fuzz/demo/data/assets/" + path));
}

// For a fuzzer of several readers: the first byte of an input chooses one.
inline Bytes forReader(uint8_t reader, ByteView file) {
  Bytes input{reader};
  input.insert(input.end(), file.begin(), file.end());
  return input;
}

// A fixture of the tests as a world that stays and isn't drawn: `struct World : Staying<EffectWorld>`, and
// `make<World>()`.
template <class Fixture>
struct Staying : Fixture {
  using Fixture::SetUpTestSuite;
  Staying() { platform::frameSlots().draw.clear(); }
  void TestBody() override {}
};
template <class World>
World* make(const auto&... arguments) {
  World::SetUpTestSuite();
  return new World(arguments...);
}

}  // namespace fuzzing

extern "C" {

const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }

int LLVMFuzzerInitialize(int* count, char*** arguments) {
  using namespace platform;
  const std::string program = **arguments, folder = "build/fuzz/" + program.substr(program.rfind("fuzz_") + 5);
  makeFolders(folder + "/found");
  deleteFolder(folder + "/cache");
  setenv("XDG_CACHE_HOME", joinPath(workingFolder(), folder + "/cache").c_str(), 1);  // for the files of worlds
  for (const Bytes& seed : fuzzing::prepare()) replaceFile(folder + "/found/" + md5(seed), seed, false);
  setLogEnabled(false);
  std::atexit([] { _exit(0); });  // the world's threads are still at work

  static std::vector<std::string> words{program,
                                        "-max_total_time=180",
                                        "-max_len=" + std::to_string(fuzzing::kLongestInput),
                                        "-timeout=10",
                                        "-malloc_limit_mb=128",
                                        "-detect_leaks=0",
                                        "-print_final_stats=1",
                                        "-artifact_prefix=" + folder + "/"};
  words.insert(words.end(), *arguments + 1, *arguments + *count);
  if (words.back().starts_with('-')) words.push_back(folder + "/found");
  static std::vector<char*> all;
  for (std::string& word : words) all.push_back(word.data());
  all.push_back(nullptr);
  *count = int(words.size());
  *arguments = all.data();
  return 0;
}

// Every third change puts a number that hurts somewhere, which chance alone seldom does.
size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t room);
size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  using Limits = std::numeric_limits<float>;
  static constexpr float floats[] = {Limits::quiet_NaN(), Limits::infinity(), 3e38f, -3e38f, 1e9f, 1e-30f, 1e-6f, -1};
  static constexpr int32_t ints[] = {0, 1, 2, -1, 30000, 100'000'000, INT32_MAX, INT32_MIN};
  static constexpr char texts[][5] = {"1e39", "-9e9", "9e+9", "1e-9", "9999", "null", "-1.0", "0.00"};
  if (seed % 3 != 0 || size < 4) return LLVMFuzzerMutate(data, size, room);
  const unsigned which = seed / 3 % 8, kind = seed / 24 % 5, place = seed / 120 % unsigned(size - 3);
  const void* number = kind < 2 ? &floats[which] : kind < 4 ? static_cast<const void*>(&ints[which]) : texts[which];
  std::memcpy(data + place, number, 4);
  return size;
}

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  try {
    if (size > 0) fuzzing::feed({data, size});
  } catch (const platform::Error&) {
  }
  return 0;
}
}
