#include "platform/media/studio.h"

#include <gtest/gtest.h>

#include <atomic>
#include <functional>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/io/thread.h"
#include "platform/media/mixer.h"
#include "tests/platform/media/sounds.h"

using namespace platform;
using namespace platform::studio;

namespace {

class StudioTest : public testing::Test {
 protected:
  StudioTest() {
    setManualStep(0.1);
    System::create(system);
    system.initialize(128, 0);
    logged().add(listener);
  }
  ~StudioTest() override {
    logged().remove(listener);
    system.release();
    setManualStep(0);
  }

  void frame() {
    beginFrameTime();
    system.update();
    frameSlots().media();
  }
  EventInstance make(const char* path) {
    EventDescription event;
    EventInstance instance;
    EXPECT_EQ(system.getEvent(path, event), Result::Ok) << path;
    event.createInstance(instance);
    return instance;
  }
  // "playing 200", "stopped 0", "gone".
  static std::string look(const EventInstance& instance) {
    PlaybackState state;
    int time = -1;
    if (instance.getPlaybackState(state) != Result::Ok) return "gone";
    instance.getTimelinePosition(time);
    const char* names[] = {"playing ", "sustaining ", "stopped ", "starting ", "stopping "};
    return names[int(state)] + std::to_string((time + 5) / 10 * 10);
  }

  System system;
  std::vector<std::string> log;
  LogEvent::Handler listener = [this](const std::string& line, const std::string&, LogKind) { log.push_back(line); };
};

TEST_F(StudioTest, SoundsEndOnTime) {
  Bank bank;
  ASSERT_EQ(system.loadBankMemory(soundBank(R"({"events": [
      {"path": "event:/short", "files": ["a.wav"]},
      {"path": "event:/loop", "files": ["a.wav"], "loop": true},
      {"path": "event:/fading", "files": ["long.wav"], "fadeOut": 0.15},
      {"path": "event:/fast", "files": ["a.wav"], "params": {"speed": {"pitch": [[0, 1], [1, 3]]}}},
      {"path": "event:/silent"}]})",
                                            {{"a.wav", wav(0.25)}, {"long.wav", wav(20)}}),
                                  bank),
            Result::Ok);
  Bus master;
  ASSERT_EQ(system.getBus("bus:/", master), Result::Ok);

  using Act = std::function<void(const EventInstance&)>;
  const Act nothing, stop = [](auto&i) { i.stop(StopMode::Immediate); },
                     fade = [](auto&i) { i.stop(StopMode::AllowFadeout); }, start = [](auto&i) { i.start(); },
                     release = [](auto&i) { i.release(); };
  struct Case {
    const char *what, *event;
    std::vector<Act> acts;  // one before each frame; the first finds it just started
    std::string trace;      // after the start and after each frame
  };
  const std::vector<Case> cases = {
      {"plays at once and ends at 0",
       "event:/short",
       {{}, {}, {}, {}},
       "playing 0, playing 100, playing 200, stopped 0, stopped 0"},
      {"never ends", "event:/loop", {{}, {}, {}, {}}, "playing 0, playing 100, playing 200, playing 50, playing 150"},
      {"stops at once", "event:/loop", {{}, stop, {}}, "playing 0, playing 100, stopped 0, stopped 0"},
      {"fades out", "event:/fading", {{}, fade, {}, {}}, "playing 0, playing 100, stopping 200, stopped 0, stopped 0"},
      {"without a fade-out it stops", "event:/short", {fade}, "playing 0, stopped 0"},
      {"begins anew",
       "event:/short",
       {{}, {}, start, {}, {}},
       "playing 0, playing 100, playing 200, playing 100, playing 200, stopped 0"},
      {"released, it plays out", "event:/short", {release, {}, {}}, "playing 0, playing 100, playing 200, gone"},
      {"released when stopped", "event:/short", {stop, release}, "playing 0, stopped 0, gone"},
      {"waits while it is paused",
       "event:/short",
       {{}, [](auto& i) { i.setPaused(true); }, {}, [](auto& i) { i.setPaused(false); }, {}},
       "playing 0, playing 100, playing 100, playing 100, playing 200, stopped 0"},
      {"waits while everything is paused",
       "event:/short",
       {{},
        [&](auto&) {
          master.setPaused(true);
          system.update();
        },
        {},
        [&](auto&) {
          master.setPaused(false);
          system.update();
        },
        {}},
       "playing 0, playing 100, playing 100, playing 100, playing 200, stopped 0"},
      {"waits while the mixer is suspended",
       "event:/short",
       {[](auto&) { mixer::setSuspended(true); }, [](auto&) { mixer::setSuspended(false); }, {}, {}},
       "playing 0, playing 0, playing 100, playing 200, stopped 0"},
      {"goes on from another time",
       "event:/fading",
       {[](auto& i) { i.setTimelinePosition(19'850); }, {}},
       "playing 0, playing 19950, stopped 0"},
      {"a parameter makes it faster",
       "event:/fast",
       {[](auto& i) {
          EXPECT_EQ(i.setParameterValue("speed", 0.5f), Result::Ok);
          i.setPaused(false);
        },
        {}},
       "playing 0, playing 200, stopped 0"},
      {"an event without files", "event:/silent", {{}}, "stopped 0, stopped 0"},
  };
  for (const Case& c : cases) {
    const EventInstance instance = make(c.event);
    EXPECT_EQ(instance.start(), Result::Ok);
    std::string trace = look(instance);
    for (const Act& act : c.acts) {
      if (act) act(instance);
      frame();
      trace += ", " + look(instance);
    }
    EXPECT_EQ(trace, c.trace) << c.what;
  }
}

}  // namespace
