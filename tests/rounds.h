// Random histories: whatever was done to a thing, it is like a fresh one that was told only the last of each.
//
//   forRounds(100, [&](Round& round) {
//     Figure& figure = make();
//     for (int32_t left = round.below(8); left > 0; --left)
//       round.step({{"hide", [&] { figure.SetShow(false); }},
//                   {"move", [&] { figure.SetPos(round.below(9), 0); }}});
//     EXPECT_EQ(lookOf(figure), lookOf(likeIt(figure)));
//   });
//
// Round after round, until one breaks the rule: it fails with its steps and with how to repeat it. The variable SEED
// (1) is the first round's number, ROUNDS says how many there are; then their numbers and steps are told as they come,
// so that one that ends the program is known, too. `./test --bench soak` runs all tests with "Fresh" in their names so.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/math.h"
#include "platform/base/random.h"

class Round {
 public:
  using Steps = std::vector<std::pair<const char*, std::function<void()>>>;

  explicit Round(uint64_t number, bool tells) : tells_(tells) {
    random_.state = number;
    platform::seedRandom(number);
  }
  // 0 to count - 1.
  int32_t below(int32_t count) { return int32_t(random_.next() % uint32_t(count)); }
  bool maybe() { return below(2) != 0; }
  template <class T>
  const T& oneOf(const std::vector<T>& all) {
    return all[size_t(below(int32_t(all.size())))];
  }
  // Takes one of them.
  void step(const Steps& steps) {
    const auto& [name, take] = oneOf(steps);
    note(name);
    take();
  }
  // For what a name alone doesn't tell: note("to " + std::to_string(x)).
  void note(const std::string& what) {
    history_ += (history_.empty() ? "" : ", ") + what;
    if (tells_) std::fprintf(stderr, "  %s\n", what.c_str());
  }
  const std::string& history() const { return history_; }

 private:
  platform::RandomSequence random_;
  std::string history_;
  bool tells_;
};

// " 1 0 -2.55": for looks that are compared as text.
inline std::string rounded(platform::Vec3 v) {
  std::ostringstream out;
  for (const float one : {v.x, v.y, v.z}) out << " " << std::round(one * 100) / 100 + 0.f;
  return out.str();
}

inline void forRounds(int count, const std::function<void(Round&)>& play) {
  const auto asked = [](const char* name) -> uint64_t {
    const char* value = std::getenv(name);
    return value ? std::strtoull(value, nullptr, 10) : 0;
  };
  const uint64_t first = asked("SEED") ? asked("SEED") : 1, rounds = asked("ROUNDS");
  for (uint64_t number = first; number < first + (rounds ? rounds : uint64_t(count)); ++number) {
    if (rounds) std::fprintf(stderr, "SEED=%llu\n", (unsigned long long)number);
    Round round(number, rounds != 0);
    play(round);
    if (!testing::Test::HasFailure()) continue;
    ADD_FAILURE() << "SEED=" << number << " ROUNDS=1 repeats it: " << round.history();
    return;
  }
}
