/*
 * Plays short scripts that stand in for a user and checks what reaches the program's input or
 * which failure is told. A tour listens to the log from its construction on, so places and awaited
 * lines are logged after it is made. Each advance() feeds events that the following
 * input::beginFrame() delivers. The last test measures slow frames instead.
 */
#include "platform/app/tour.h"

#include <gtest/gtest.h>

#include <ctime>

#include "platform/app/input.h"
#include "platform/app/screen.h"
#include "platform/app/window.h"

namespace platform {
namespace {

// Plays it to its end; tells what the program saw in each frame.
std::string play(Tour& tour) {
  std::string seen;
  // The limit ends a tour that would go on for longer, such as the one with a thousand frames; its
  // failure then speaks of the program's end.
  for (int frame = 0; frame < 100 && !tour.over(); ++frame) {
    tour.advance();
    input::beginFrame();
    for (int i = 0; i < input::touchCount(); ++i) {
      const Touch& touch = input::touch(i);
      if (touch.phase == TouchPhase::Stationary) continue;
      // One letter for each phase, picked by the phase's number.
      seen += "BMSEC"[int(touch.phase)] + std::to_string(int(touch.position.x)) + "," +
              std::to_string(int(touch.position.y)) + " ";
    }
    if (input::pressed(Key::Escape)) seen += "Escape ";
  }
  return seen;
}

TEST(Tour, FeedsFingersAndKeys) {
  setResolution(101, 101, false);
  // With 101 pixels a side, fractions fall on 0 to 100, and y counts from below: "0.25 0" is
  // 25,100. A logged place is in pixels from above. The move from 20,40 to 100,0 in two steps
  // passes 60,20.
  Tour tour("t", "# greeting\nwait ready\ntap 0.25 0\ndown 1 door\nmove 1 1 1 2\nup 1\nkey Escape\n");
  logInfo("place door 20 40");
  logInfo("all is ready");
  EXPECT_EQ(play(tour), "B25,100 E25,100 B20,40 M60,20 M100,0 E100,0 Escape ");
  EXPECT_EQ(tour.failure(), "");
}

TEST(Tour, ShakesAlikeEachTimeAndLetsGo) {
  const auto shaken = [] {
    Tour tour("t", "shake 90\nframes 5");
    logInfo("place door 20 40");
    return play(tour);
  };
  setWindowSize(101, 101);
  const std::string first = shaken();
  EXPECT_NE(first.find("B20,40"), first.npos) << first;
  // No finger may stay down, or the next tour would start with it.
  EXPECT_EQ(input::touchCount(), 0);
  EXPECT_EQ(shaken(), first);
}

TEST(Tour, FailsWithTheLine) {
  const struct {
    const char *text, *failure;
  } cases[] = {
      {"wait broken", ""},
      {"wait fine", "t: an error was logged: broken"},
      {"wait broken\nwait fine", "t:2: \"fine\" was not logged in time"},
      {"hurry 9\nwait never", "t:2: an error was logged: broken"},
      {"\njump", "t:2: there is no command \"jump\""},
      {"tap 0.5", "t:1: the line is too short"},
      {"tap door", "t:1: no place \"door\" was logged"},
      {"frames 1 2", "t:1: \"2\" is too much"},
      {"up 3", "t:1: this finger doesn't touch"},
      {"frames 1000\nkey A", "t:2: the program ended before this line was done"},
  };
  for (const auto& c : cases) {
    Tour tour("t", c.text, "", 0);
    logInfo("fine");
    // Logged after "fine", so a tour that has waited for this line no longer finds the earlier
    // one. An error is a failure unless the script waits for it.
    logError("broken");
    play(tour);
    EXPECT_EQ(tour.failure(), c.failure) << c.text;
  }
}

TEST(Tour, FindsFramesThatTakeLong) {
  const auto work = [](double seconds) {
    const TimedPart part("hard work");
    // Burns processor time instead of sleeping.
    for (const std::clock_t start = std::clock(); double(std::clock() - start) < seconds * CLOCKS_PER_SEC;) {
    }
  };
  LongFrames frames(5);
  EXPECT_EQ(frames.next(), "");
  work(0.3);
  EXPECT_NE(frames.next().find("hard work"), std::string::npos);
  // The slow frame is told once; the short one after it is quiet.
  EXPECT_EQ(frames.next(), "");
  EXPECT_EQ(frames.count(), 1);
  EXPECT_GT(frames.longest(), 5);
}

}  // namespace
}  // namespace platform
