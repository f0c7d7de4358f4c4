#include "platform/media/studio.h"

#include <gtest/gtest.h>

#include <atomic>
#include <functional>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/io/thread.h"
#include "platform/media/mixer.h"
#include "tests/platform/media/made_files.h"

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

  template <class F>
  void frame(const F& within) {
    beginFrameTime();
    within();
    system.update();
    frameSlots().media();
  }
  void frame() {
    frame([] {});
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
    std::vector<Act> acts;  // one a frame, after the one that starts it
    std::string trace;      // after each frame
  };
  const std::vector<Case> cases = {
      {"ends at 0", "event:/short", {{}, {}, {}, {}}, "playing 0, playing 100, playing 200, stopped 0, stopped 0"},
      {"never ends", "event:/loop", {{}, {}, {}, {}}, "playing 0, playing 100, playing 200, playing 50, playing 150"},
      {"stops at once", "event:/loop", {{}, stop, {}}, "playing 0, playing 100, stopped 0, stopped 0"},
      {"fades out",
       "event:/fading",
       {{}, fade, {}, {}},
       "playing 0, playing 100, stopping 200, stopping 300, stopped 0"},
      {"without a fade-out it stops", "event:/short", {fade}, "playing 0, stopped 0"},
      {"begins anew",
       "event:/short",
       {{}, start, {}, {}, {}},
       "playing 0, playing 100, playing 0, playing 100, playing 200, stopped 0"},
      {"released, it plays out", "event:/short", {release, {}, {}}, "playing 0, playing 100, playing 200, gone"},
      {"released when stopped", "event:/short", {stop, release}, "playing 0, stopped 0, gone"},
      {"waits while it is paused",
       "event:/short",
       {[](auto& i) { i.setPaused(true); }, {}, [](auto& i) { i.setPaused(false); }, {}, {}},
       "playing 0, playing 100, playing 100, playing 100, playing 200, stopped 0"},
      {"waits while everything is paused",
       "event:/short",
       {[&](auto&) { master.setPaused(true); }, {}, [&](auto&) { master.setPaused(false); }, {}, {}},
       "playing 0, playing 100, playing 100, playing 100, playing 200, stopped 0"},
      {"waits while the mixer is suspended",
       "event:/short",
       {[](auto&) { mixer::setSuspended(true); }, [](auto&) { mixer::setSuspended(false); }, {}, {}},
       "playing 0, playing 100, playing 100, playing 200, stopped 0"},
      {"goes on from another time",
       "event:/fading",
       {[](auto& i) { i.setTimelinePosition(19'850); }, {}, {}},
       "playing 0, playing 19850, playing 19950, stopped 0"},
      {"a parameter makes it faster",
       "event:/fast",
       {[](auto& i) { EXPECT_EQ(i.setParameterValue("speed", 0.5f), Result::Ok); }, {}},
       "playing 0, playing 100, stopped 0"},
      {"an event without files", "event:/silent", {{}}, "stopped 0, stopped 0"},
  };
  for (const Case& c : cases) {
    const EventInstance instance = make(c.event);
    frame([&] { EXPECT_EQ(instance.start(), Result::Ok); });
    std::string trace = look(instance);
    for (const Act& act : c.acts) {
      frame([&] {
        if (act) act(instance);
      });
      trace += ", " + look(instance);
    }
    EXPECT_EQ(trace, c.trace) << c.what;
  }
}

TEST_F(StudioTest, BanksLoadBesideTheGame) {
  std::string events;
  for (int i = 0; i < 50; ++i)
    events += (i ? ", " : "") + (R"({"path": "event:/)" + std::to_string(i)) + R"(", "files": ["a.wav"]})";
  const Bytes file = soundBank("{\"events\": [" + events + "]}", {{"a.wav", wav(0.25)}});
  std::vector<Bank> banks(20);
  std::atomic<int> loaded = 0;
  {
    const Thread worker("banks", [&] {
      for (Bank& bank : banks)
        loaded += system.loadBankMemory(file, bank) == Result::Ok && bank.loadSampleData() == Result::Ok;
    });
    EventDescription event;
    for (int i = 0; i < 2000 && loaded < 20; ++i) {
      if (system.getEvent("event:/49", event) == Result::Ok) {
        EventInstance instance;
        event.createInstance(instance);
        instance.start();
        instance.release();
      }
      frame();
      sleepFor(0.001);
    }
  }
  EXPECT_EQ(loaded, 20);
  LoadingState state;
  EXPECT_EQ(banks[19].getLoadingState(state), Result::Ok);
  EXPECT_EQ(int(state), 3);
  const EventInstance playing = make("event:/49");
  playing.start();
  for (const Bank& bank : banks) EXPECT_EQ(bank.unload(), Result::Ok);
  EXPECT_EQ(look(playing), "gone");
  EventDescription event;
  EXPECT_EQ(system.getEvent("event:/49", event), Result::NotFound);
  EXPECT_EQ(toText(banks[0].unload()), "INVALID_HANDLE");
}

TEST_F(StudioTest, DamageEndsInOneLine) {
  const std::string one = R"({"events": [{"path": "event:/a", "files": ["a.ogg"]}]})";
  Bytes cut = soundBank(one, {{"a.ogg", wav(1)}});
  cut.resize(cut.size() / 2);
  struct Case {
    const char* what;
    Bytes file;
    Result loads, samples;
  };
  for (const Case& c : std::vector<Case>{
           {"no bytes", {}, Result::Ok, Result::Ok},
           {"nothing in it", soundBank("{}"), Result::Ok, Result::Ok},
           {"no archive", ByteView("sounds").copy(), Result::BadFile, Result::InvalidHandle},
           {"cut short", cut, Result::BadFile, Result::InvalidHandle},
           {"no object", soundBank("[1]"), Result::BadFile, Result::InvalidHandle},
           {"a missing file", soundBank(one), Result::BadFile, Result::InvalidHandle},
           {"an event without a path", soundBank(R"({"events": [{}]})"), Result::BadFile, Result::InvalidHandle},
           {"points that go back",
            soundBank(R"({"events": [{"path": "event:/a", "params": {"x": {"pitch": [[1, 0], [1, 1]]}}}]})"),
            Result::BadFile, Result::InvalidHandle},
           {"a damaged sound", soundBank(one, {{"a.ogg", ByteView("OggS and no more").copy()}}), Result::Ok,
            Result::BadFile},
       }) {
    log.clear();
    Bank bank;
    EXPECT_EQ(system.loadBankMemory(c.file, bank), c.loads) << c.what;
    EXPECT_EQ(bank.loadSampleData(), c.samples) << c.what;
    if (c.samples == Result::BadFile) {
      EXPECT_EQ(make("event:/a").start(), Result::BadFile);
      EXPECT_EQ(look(make("event:/a")), "stopped 0");
    }
    EXPECT_EQ(log.size(), c.loads == Result::BadFile || c.samples == Result::BadFile) << c.what;
  }
}

TEST_F(StudioTest, FindsThingsByPath) {
  Bank bank;
  ASSERT_EQ(system.loadBankMemory(soundBank(R"({"buses": ["bus:/", "bus:/Record"], "vcas": ["vca:/Music"],
      "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.3}}], "events": []})"),
                                  bank),
            Result::Ok);
  EventDescription event;
  Bus bus;
  Vca vca;
  EXPECT_EQ(system.getBus("bus:/Record", bus), Result::Ok);
  EXPECT_EQ(system.getBus("bus:/record", bus), Result::NotFound);
  EXPECT_EQ(system.getVCA("vca:/Music", vca), Result::Ok);
  EXPECT_EQ(system.getVCA("bus:/Record", vca), Result::NotFound);
  EXPECT_EQ(system.getEvent("snapshot:/Quiet", event), Result::Ok);
  EXPECT_EQ(system.getEvent("event:/Quiet", event), Result::NotFound);
  const EventInstance snapshot = make("snapshot:/Quiet");
  snapshot.start();
  frame();
  EXPECT_EQ(look(snapshot), "playing 0") << "until it is stopped";
  snapshot.stop(StopMode::Immediate);
  EXPECT_EQ(look(snapshot), "stopped 0");
  system.release();
  EXPECT_FALSE(bus.valid() || vca.valid() || snapshot.valid() || system.valid());
  EXPECT_EQ(snapshot.start(), Result::InvalidHandle);
}

}  // namespace
