/*
 * Measures how much processor time each named part of a thread's work takes. While measuring, each
 * change of part charges the time since the last change to the part that is left, so an outer part
 * doesn't count what runs within it. beginTiming starts this, endTiming turns the sums into a
 * table, and LongFrames does both for one frame after another. They share one `state` without a
 * lock, so the parts belong on one thread.
 */
#include "platform/app/frame_times.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "platform/base/demangle.h"
#include "platform/base/random.h"

namespace platform {
namespace {

struct State {
  bool measuring = false;
  const char* part = nullptr;
  double since = 0, reading = 0;  // the latter is what a look at the clock takes
  std::map<const char*, double> sums;
} state;

double milliseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

std::string readable(const char* name) {
  const std::string text = demangled(name);
  return text.substr(text.rfind(':') + 1);
}

std::string row(double time, const std::string& name) {
  char number[32];
  std::snprintf(number, sizeof number, "\n%8.2f ms  ", time);
  return number + name;
}

// Takes a millisecond where nothing else keeps the processor busy.
void workAMillisecond() {
  RandomSequence random;
  std::vector<uint32_t> numbers(22000);
  for (uint32_t& number : numbers) number = random.next();
  std::ranges::sort(numbers);
}

// How many times as long as usual everything takes now.
double slowness() {
  double least = 1e9;
  for (int i = 0; i < 3; ++i) {
    const double before = milliseconds();
    workAMillisecond();
    least = std::min(least, milliseconds() - before);
  }
  // At least 1, so a fast machine doesn't make its frames look longer.
  return std::max(least, 1.0);
}

}  // namespace

const char* TimedPart::enter(const char* name) {
  if (state.measuring) {
    const double before = std::exchange(state.since, milliseconds());
    // A look at the clock costs time itself, so one is taken off for each change.
    if (state.part) state.sums[state.part] += state.since - before - state.reading;
  }
  // The part is noted even while nobody measures, so timing may begin inside one.
  return std::exchange(state.part, name);
}

void beginTiming() {
  constexpr int looks = 1000;
  const double before = milliseconds();
  for (int i = 0; i < looks; ++i) state.since = milliseconds();
  state.reading = (state.since - before) / looks;
  state.measuring = true;
}

std::string endTiming(int frames) {
  constexpr double least = 0.02;
  state.measuring = false;
  std::map<std::string, double> byName;
  for (const auto& [name, sum] : std::exchange(state.sums, {})) byName[readable(name)] += sum / frames;
  std::multimap<double, std::string, std::greater<>> bySize;
  for (const auto& [name, time] : byName) bySize.emplace(time, name);
  std::string table;
  double all = 0, rest = 0;
  for (const auto& [time, name] : bySize) {
    all += time;
    if (time < least)
      rest += time;
    else
      table += row(time, name);
  }
  return row(all, "a frame of the main thread") + table + row(rest, "all the rest");
}

std::string LongFrames::next() {
  double time = 0;
  for (const auto& [name, sum] : state.sums) time += sum;
  // With most_ at 8, a frame of 12 ms counts as 6 when the test work takes 2 ms, and so isn't a
  // long one.
  if (time > most_) time /= slowness();
  longest_ = std::max(longest_, time);
  const std::string table = endTiming(1);
  // Comes after the test work, so the next frame isn't charged for it.
  beginTiming();
  if (time <= most_) return "";
  ++count_;
  return table;
}

}  // namespace platform
