// What every test program begins with. Each test draws the same random numbers in every run, alone or among the others;
// the variable SEED (1) gives it others.
#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/base/random.h"
#include "tests/program_home.h"

namespace {

class Seeder : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    const char* seed = std::getenv("SEED");
    platform::seedRandom(seed ? std::strtoull(seed, nullptr, 10) : 1);
  }
};

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  const ProgramHome home;
  testing::UnitTest::GetInstance()->listeners().Append(new Seeder);
  return RUN_ALL_TESTS();
}
