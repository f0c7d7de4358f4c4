// Figures as ratios: both sides run by turns in one process, because absolute times mean nothing on shared machines.
// What counts is the processor's time, of all threads.
//
//   int main() {
//     Bench bench;
//     bench.atMost("reading through a Ref", 3, [] { ...the thing... }, [] { ...what it is measured against... });
//     return bench.result();
//   }
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <vector>

#include "tests/program_home.h"

class Bench {
 public:
  // The subject may cost at most `wanted` times the yardstick. Each call should take between 0.1 and 20 ms.
  template <class S, class Y>
  void atMost(const char* what, double wanted, S&& subject, Y&& yardstick) {
    const double ratio = measure(subject, yardstick);
    report(what, ratio, "at most", wanted, ratio <= wanted);
  }
  // The same for a figure that is counted.
  void atMost(const char* what, double wanted, double counted) {
    report(what, counted, "at most", wanted, counted <= wanted);
  }
  // The subject must be at least `wanted` times as fast as the yardstick.
  template <class S, class Y>
  void atLeast(const char* what, double wanted, S&& subject, Y&& yardstick) {
    const double speed = 1 / measure(subject, yardstick);
    report(what, speed, "at least", wanted, speed >= wanted);
  }
  // A figure means nothing unless its subject did its work.
  void check(const char* what, bool isSo) {
    if (!isSo) std::printf("NOT SO: %s\n", what);
    failed_ |= !isSo;
  }
  int result() const { return failed_ ? 1 : 0; }

 private:
  template <class F>
  static double time(F&& f) {
    const std::clock_t start = std::clock();
    f();
    benchmark::ClobberMemory();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
  }
  // The best of many turns of each: noise only ever adds.
  template <class S, class Y>
  static double measure(S& subject, Y& yardstick) {
    double a = 1e9, b = 1e9, total = 0;
    for (int turn = 0; turn < 7 || (total < 1 && turn < 200); ++turn) {
      const double s = time(subject), y = time(yardstick);
      a = std::min(a, s);
      b = std::min(b, y);
      total += s + y;
    }
    return a / b;
  }
  void report(const char* what, double ratio, const char* bound, double wanted, bool good) {
    std::printf("%-70s %6.2f  (%s %g)%s\n", what, ratio, bound, wanted, good ? "" : "  FALLS SHORT");
    failed_ |= !good;
  }
  const ProgramHome home_;
  bool failed_ = false;
};
