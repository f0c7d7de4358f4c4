/*
 * Drives a timeline player by hand through steps of one second and compares the order of the
 * clips' callbacks with expected texts. Each clip makes a behaviour that appends its name and the
 * callback to one shared string. The frame helper clears that string, advances the time and runs
 * the update phase, so its result holds one frame's calls.
 */
#include "platform/assets/playable.h"

#include <gtest/gtest.h>

#include "platform/app/time.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"

using namespace platform;

namespace {

std::string trace;

struct Lamp final : Component {
  static void describe(ClassOf<Lamp>& c) { c.name("Test.TimelineLamp").base<Component>(); }
};

struct Noted final : PlayableBehaviour {
  Noted(std::string name, TimelinePlayer* stopped) : name(std::move(name)), stopped(stopped) {}
  std::string name;
  TimelinePlayer* stopped;
  void note(const char* what) { trace += name + what + " "; }
  void onPlay() override {
    note("play");
    if (stopped) stopped->stop();
  }
  void onPause() override { note("pause"); }
  void prepareFrame() override { note("."); }
};

struct NotedClip final : PlayableAsset {
  SceneReference lamp;
  bool stops = false;
  std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const override {
    // A clip whose lamp has no binding in the player gets a "?" in its name, so the trace also
    // shows whether the reference resolved.
    return std::make_unique<Noted>(name() + (player.resolve<Lamp>(lamp) ? "" : "?"),
                                   stops ? const_cast<TimelinePlayer*>(&player) : nullptr);
  }
  static void describe(ClassOf<NotedClip>& c) { c.name("Test.NotedClip").base<PlayableAsset>(); }
};

TEST(TimelineTest, PlaysItsClipsInTurn) {
  setManualStep(1);
  SceneObject& object = *SceneObject::make("stage");
  auto& player = object.add<TimelinePlayer>();
  player.bindings.push_back({"lamp", &object.add<Lamp>()});
  player.timeline = create<Timeline>();
  const auto clip = [&](const char* name, const char* lamp, float start, float duration) -> NotedClip& {
    auto* c = create<NotedClip>();
    c->setName(name);
    c->lamp.name = lamp;
    player.timeline->clips.push_back({c, start, duration});
    return *c;
  };
  const auto frame = [] {
    trace.clear();
    beginFrameTime();
    runUpdatePhase();
    return trace;
  };
  clip("a", "lamp", 0, 2);
  clip("b", "nothing", 1, 3);
  clip("c", "lamp", 2.2f, 0.1f);

  // The first frame plays both time 0, with a alone, and time 1, where b joins; at 2 a has reached
  // its end and pauses.
  EXPECT_EQ(frame(), "aplay a. a. b?play b?. ");
  EXPECT_EQ(frame(), "apause b?. ");
  player.pause();
  EXPECT_EQ(frame(), "");
  trace.clear();
  player.play();
  EXPECT_EQ(trace, "b?play b?. ");
  // Clip c lasts from 2.2 to 2.3, between the frames at 2 and 3, yet gets its play and one frame
  // before its pause.
  EXPECT_EQ(frame(), "b?. cplay c. ") << "a short clip between two frames";
  EXPECT_EQ(frame(), "b?pause cpause ");
  EXPECT_FALSE(player.playing());

  // A clip may stop the player that plays it; disabling does it too.
  clip("d", "lamp", 0, 9).stops = true;
  trace.clear();
  player.play();
  // Stopping inside d's onPlay pauses both clips at once, so d gets no frame.
  EXPECT_EQ(trace, "aplay a. dplay apause dpause ");
  player.timeline->clips.pop_back();
  player.play();
  trace.clear();
  player.setEnabled(false);
  EXPECT_EQ(trace, "apause ");

  destroyNow(player.timeline);
  destroyNow(&object);
  freeDeadMemory();
  setManualStep(0);
}

}  // namespace
