/*
 * Drives a Studio frame by frame on a manual clock of 0.1 seconds and checks what its sounds,
 * snapshots and volumes do. Banks are zipped in memory with tones of known length, so the frame in
 * which a sound ends follows from the numbers. A test starts and changes sounds inside frame(),
 * and look() turns their state into text to compare. The fixture also gathers the log, so that a
 * test can count the lines.
 */
#include "platform/media/studio.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/media/mixer.h"
#include "tests/platform/media/made_files.h"

using namespace platform;

namespace {

class StudioTest : public testing::Test {
 protected:
  StudioTest() {
    setManualStep(0.1);
    logged().add(listener);
  }
  ~StudioTest() override {
    // The log outlives the fixture, so the handler has to go before the members it writes to.
    logged().remove(listener);
    setManualStep(0);
  }

  // What within() starts or changes is seen by the update of the same frame, so a new sound stands
  // at 0 after its first frame and at 100 after the second.
  template <class F>
  void frame(const F& within) {
    beginFrameTime();
    within();
    studio.update();
    frameSlots().media();
  }
  // "200", or "over".
  static std::string look(const Playing& sound) {
    // Rounds to 10 milliseconds, which hides small errors of floating point: 0.1996 gives 199,
    // then 204 / 10 * 10 = 200.
    return sound.over() ? "over" : std::to_string((int(sound.time() * 1000) + 5) / 10 * 10);
  }

  Studio studio;
  std::vector<std::string> log;
  LogEvent::Handler listener = [this](const std::string& line, const std::string&, LogKind) { log.push_back(line); };
};

TEST_F(StudioTest, SoundsEndOnTime) {
  const auto bank = std::make_shared<const Bank>(soundBank(R"({"events": [
      {"path": "event:/short", "files": ["a.wav"]},
      {"path": "event:/loop", "files": ["a.wav"], "loop": true},
      {"path": "event:/fading", "files": ["long.wav"], "fadeOut": 0.15},
      {"path": "event:/fast", "files": ["a.wav"], "params": {"speed": {"pitch": [[0, 1], [1, 3]]}}},
      {"path": "event:/silent"}]})",
                                                           {{"a.wav", wav(0.25)}, {"long.wav", wav(20)}}));
  studio.add(bank);
  using Act = std::function<void(Playing&)>;
  const Act stop = [](Playing& p) { p.stop(); }, fade = [](Playing& p) { p.fadeOut(); };
  struct Case {
    const char *what, *event;
    std::vector<Act> acts;  // one a frame, after the one that starts it
    std::string trace;      // after each frame
  };
  // The short file lasts 0.25 seconds, so the third step, to 300, ends it, while the loop wraps to
  // 300 - 250 = 50. A fade of 0.15 seconds asked for in the frame that reads 200 is still running
  // at 300 and done by the next. At speed 0.5 the pitch curve from 1 to 3 gives 2, so a frame then
  // adds 200 milliseconds, and 100 + 200 passes the end.
  const std::vector<Case> cases = {
      {"ends", "event:/short", {{}, {}, {}}, "0, 100, 200, over"},
      {"never ends", "event:/loop", {{}, {}, {}, {}}, "0, 100, 200, 50, 150"},
      {"stops at once", "event:/loop", {{}, stop}, "0, 100, over"},
      {"fades out", "event:/fading", {{}, fade, {}, {}}, "0, 100, 200, 300, over"},
      {"without a fade-out it stops", "event:/short", {fade}, "0, over"},
      {"waits while it is paused",
       "event:/short",
       {[](auto& p) { p.settings.paused = true; }, {}, [](auto& p) { p.settings.paused = false; }, {}, {}},
       "0, 100, 100, 100, 200, over"},
      {"waits while the mixer is suspended",
       "event:/short",
       {[](auto&) { mixer::setSuspended(true); }, [](auto&) { mixer::setSuspended(false); }, {}, {}},
       "0, 100, 100, 200, over"},
      {"goes on from another time",
       "event:/fading",
       {[](auto& p) { p.setTime(19.85); }, {}, {}},
       "0, 19850, 19950, over"},
      {"a parameter makes it faster",
       "event:/fast",
       {[](auto& p) { p.settings.parameters["speed"] = 0.5f; }, {}},
       "0, 100, over"},
      {"an event without files", "event:/silent", {}, "over"},
  };
  for (const Case& c : cases) {
    std::shared_ptr<Playing> sound;
    frame([&] { sound = studio.play(c.event); });
    std::string trace = look(*sound);
    for (const Act& act : c.acts) {
      frame([&] {
        // An empty act is a frame in which nothing is changed; calling an empty std::function
        // would throw.
        if (act) act(*sound);
      });
      trace += ", " + look(*sound);
    }
    EXPECT_EQ(trace, c.trace) << c.what;
  }
}

// Else whoever comes back to the game would hear at once all that he has missed.
TEST_F(StudioTest, WhatBeginsWhileTheMixerIsSuspendedTakesItsTime) {
  const auto bank = std::make_shared<const Bank>(soundBank(R"({"events": [
      {"path": "event:/short", "files": ["a.wav"]},
      {"path": "event:/loop", "files": ["a.wav"], "loop": true, "fadeOut": 0.15}]})",
                                                           {{"a.wav", wav(0.28)}}));
  studio.add(bank);
  std::shared_ptr<Playing> before, once, loop, ended;
  frame([&] { before = studio.play("event:/short"); });
  // The sound already under way freezes at 100. Those begun from here on follow the clock instead:
  // at 300 milliseconds the one of 0.28 seconds is over and the loop stands at 300 - 280 = 20.
  frame([] { mixer::setSuspended(true); });
  frame([&] {
    once = studio.play("event:/short");
    loop = studio.play("event:/loop"), ended = studio.play("event:/loop");
  });
  // During the suspension a fade-out doesn't take its 0.15 seconds: the loop is over in the same
  // frame.
  frame([&] { ended->fadeOut(); });
  EXPECT_EQ(look(*before) + ", " + look(*once) + ", " + look(*loop) + ", " + look(*ended), "100, 100, 100, over");
  frame([] {}), frame([] {});
  EXPECT_EQ(look(*before) + ", " + look(*once) + ", " + look(*loop), "100, over, 20");
  frame([] { mixer::setSuspended(false); });
  EXPECT_EQ(look(*before) + ", " + look(*loop), "100, 120");
  frame([] {});
  EXPECT_EQ(look(*before) + ", " + look(*loop), "200, 220");
}

TEST_F(StudioTest, OfSeveralFilesEachStartPlaysAnotherOne) {
  // The lengths make the files tell themselves apart: 0.15, 0.25 and 0.35 seconds are over 2, 3
  // and 4 frames after the start.
  const auto bank = std::make_shared<const Bank>(
      soundBank(R"({"events": [{"path": "event:/step", "files": ["a.wav", "b.wav", "c.wav"]}]})",
                {{"a.wav", wav(0.15)}, {"b.wav", wav(0.25)}, {"c.wav", wav(0.35)}}));
  studio.add(bank);
  std::set<int> all;
  for (int i = 0, last = 0; i < 30; ++i) {
    std::shared_ptr<Playing> step;
    frame([&] { step = studio.play("event:/step"); });
    int frames = 0;
    for (; !step->over(); ++frames) frame([] {});
    // exchange() hands back the count of the previous start while it stores this one; the 0 before
    // the first start equals no count.
    EXPECT_NE(frames, std::exchange(last, frames));
    all.insert(frames);
  }
  EXPECT_EQ(all.size(), 3u);
}

TEST_F(StudioTest, WhatNobodyHoldsEndsByItself) {
  const auto bank = std::make_shared<const Bank>(soundBank(R"({"events": [
      {"path": "event:/once", "files": ["a.wav"]},
      {"path": "event:/paused", "files": ["a.wav"]},
      {"path": "event:/loop", "files": ["a.wav"], "loop": true, "fadeOut": 0.15}]})",
                                                           {{"a.wav", wav(0.35)}}));
  studio.add(bank);
  // The start frame counts as the first. 0.35 seconds end in the fifth, a paused sound that nobody
  // can resume goes at once, and a loop fades out over 0.15 seconds and is gone by the third.
  for (const auto& [event, frames] : {std::pair("event:/once", 5), {"event:/paused", 1}, {"event:/loop", 3}}) {
    std::weak_ptr<Playing> sound;
    // The shared pointer that play() returns dies here, so only the studio can keep the sound
    // alive.
    frame([&] { sound = studio.play(event, {.paused = event == std::string_view("event:/paused")}); });
    int lasted = 1;
    for (; !sound.expired() && lasted < 9; ++lasted) frame([] {});
    EXPECT_EQ(lasted, frames) << event;
  }
}

TEST_F(StudioTest, DamageIsToldOnce) {
  const std::string one = R"({"events": [{"path": "event:/a", "files": ["a.ogg"]}]})";
  Bytes cut = soundBank(one, {{"a.ogg", wav(1)}});
  // A zip keeps its directory at the end, so the first half has none.
  cut.resize(cut.size() / 2);
  for (const auto& [what, file] : std::vector<std::pair<const char*, Bytes>>{
           {"no archive", ByteView("sounds").copy()},
           {"cut short", cut},
           {"no object", soundBank("[1]")},
           {"a missing file", soundBank(one)},
           {"an event without a path", soundBank(R"({"events": [{}]})")},
           {"a pitch that no float can hold",
            soundBank(R"({"events": [{"path": "event:/a", "params": {"x": {"pitch": [[0, 1e39]]}}}]})")},
           {"points that go back",
            soundBank(R"({"events": [{"path": "event:/a", "params": {"x": {"pitch": [[1, 0], [1, 1]]}}}]})")},
       })
    EXPECT_THROW(Bank{file}, BadData) << what;
  for (const Bytes& file : {Bytes(), soundBank("{}")}) EXPECT_TRUE(Bank(file).unpack());
  EXPECT_TRUE(log.empty());

  const auto bank = std::make_shared<const Bank>(soundBank(one, {{"a.ogg", ByteView("OggS and no more").copy()}}));
  EXPECT_FALSE(bank->unpack());
  studio.add(bank);
  // unpack() has failed already; playing the damaged file must not add a second line.
  EXPECT_TRUE(studio.play("event:/a")->over());
  EXPECT_EQ(log.size(), 1u);
}

TEST_F(StudioTest, FindsThingsByPath) {
  auto bank = std::make_shared<const Bank>(soundBank(R"({"buses": ["bus:/", "bus:/Record"], "vcas": ["vca:/Music"],
      "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.3}}], "events": []})"));
  studio.add(bank);
  EXPECT_TRUE(studio.volume("bus:/Record"));
  EXPECT_FALSE(studio.volume("bus:/record"));
  EXPECT_FALSE(studio.play("event:/Quiet"));
  const Volume& music = *studio.volume("vca:/Music");
  const auto snapshot = studio.play("snapshot:/Quiet");
  frame([] {});
  EXPECT_FALSE(snapshot->over());
  EXPECT_FLOAT_EQ(music.now(), 0.3f);
  snapshot->stop();
  frame([] {});
  EXPECT_FLOAT_EQ(music.now(), 1);
  // The studio doesn't keep the bank alive: with the test's pointer gone the snapshot's path is no
  // longer found, though its sound is still held here.
  bank = nullptr;
  EXPECT_FALSE(studio.has("snapshot:/Quiet"));
  EXPECT_TRUE(studio.volume("vca:/Music")) << "what the player has set stays";
}

}  // namespace
