/*
 * Runs the whole main loop without a window and compares the order of its callbacks with a list.
 * The component writes to a shared trace, as do functions added to the frame's slots, and it ends
 * the loop itself in its fifth update. The end of a loop destroys the scene's objects, so a test
 * that runs a second loop has to make a new one. Slots, trace and clock are global and are reset
 * by the fixture.
 */
#include "platform/app/loop.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "platform/app/lifecycle.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "tests/platform/app/temp_home.h"

using namespace platform;

namespace {

std::vector<std::string> trace;

struct Tracer : Component {
  int updates = 0;
  void onUpdate() override {
    // The third update logs the line that `until` can wait for; the fifth quits with a code no
    // other path here returns.
    if (++updates == 3) logInfo("third update");
    if (updates == 5) quit(7);
  }
  void onLate() override {
    // Silent until the program is quitting, so a "late" proves that the frame went on after
    // quit().
    if (quitting()) trace.push_back("late");
  }
  void onFocus(bool focused) override { trace.push_back(focused ? "focus" : "no focus"); }
  void onPause(bool paused) override { trace.push_back(paused ? "pause" : "resume"); }
  void onQuit() override { trace.push_back("quit"); }
  void onDisabled() override { trace.push_back("disabled"); }
  void onDestroyed() override { trace.push_back("destroyed"); }
  static void describe(ClassOf<Tracer>& c) { c.name("Tracer").base<Component>(); }
};

struct LoopTest : testing::Test {
  TempHome home;
  LoopOptions options;
  LoopTest() {
    options.headless = true;
    options.step = 0.02;
    trace.clear();
    SceneObject::make("Tracer")->add<Tracer>();
  }
  ~LoopTest() override {
    // The slots hold functions of the finished test, which the next loop would otherwise call.
    frameSlots() = {};
    setManualStep(0);
  }
};

}  // namespace

TEST_F(LoopTest, QuitFinishesTheFrameThenEndsEverythingInOrder) {
  frameSlots().quitting.add([] { trace.push_back("quitting"); });
  // An error in one drawer must stop neither the loop nor the drawer after it, which still adds
  // "drawn".
  frameSlots().draw.add([] { throw Error("a broken drawer"); });
  frameSlots().draw.add([] {
    if (quitting()) trace.push_back("drawn");
  });
  frameSlots().closing.add([] { trace.push_back("closing"); });
  EXPECT_EQ(runLoop(options), 7);
  EXPECT_EQ(trace, (std::vector<std::string>{"late", "drawn", "quitting", "quit", "disabled", "destroyed", "closing"}));
}

TEST_F(LoopTest, QuitBeforeTheFirstFrameCounts) {
  quit(3);
  quit();  // whoever follows doesn't make it a success
  EXPECT_EQ(runLoop(options), 3);
  // There is no "late" here, because no frame has run.
  EXPECT_EQ(trace, (std::vector<std::string>{"quit", "disabled", "destroyed"}));
  // The loop takes back the wish to quit, or the next one would end at once.
  EXPECT_FALSE(quitting());
}

// The third frame logs the awaited line, so the loop ends with 0 before its limit of 4. The second
// run stops after 2 frames without having seen it, which counts as a failure.
TEST_F(LoopTest, EndsWithALoggedLineOrWithoutIt) {
  options.until = "third";
  options.frames = 4;
  const int64_t before = frameCount();
  EXPECT_EQ(runLoop(options), 0);
  EXPECT_EQ(frameCount() - before, 3);
  SceneObject::make("Tracer")->add<Tracer>();
  options.frames = 2;
  EXPECT_EQ(runLoop(options), 1);
}

TEST_F(LoopTest, FocusAndPauseReachTheComponentsOnce) {
  // The first frame may bring notices of its own; they are dropped before the test begins.
  runFrame();
  trace.clear();
  for (const bool on : {false, false, true}) setFocused(on);
  setPaused(true);
  setPaused(false);
  EXPECT_EQ(trace, (std::vector<std::string>{"no focus", "focus", "pause", "resume"}));
  // One last loop destroys the component, so it doesn't live on into the next test.
  options.frames = 1;
  runLoop(options);
}

TEST_F(LoopTest, RestartStartsTheSameProgramAnew) {
  // The restarted program arrives here. Since _exit() skips destructors, it has to delete its
  // folder itself.
  if (std::getenv("CLIENT_TEST_RESTARTED")) {
    deleteFolder(home.path);
    _exit(42);
  }
  const pid_t child = fork();
  if (child == 0) {
    setenv("CLIENT_TEST_RESTARTED", "1", 1);
    // Keeps the new start from running the other tests.
    setenv("GTEST_FILTER", "LoopTest.RestartStartsTheSameProgramAnew", 1);
    frameSlots().news.add([] { restart(); });
    _exit(runLoop(options));
  }
  int status = 0;
  waitpid(child, &status, 0);
  // The code 42 can come just from the branch above, so the program really began anew.
  EXPECT_EQ(WEXITSTATUS(status), 42);
  options.frames = 1;
  runLoop(options);
}

TEST(Lifecycle, OpensOnlyWebAddresses) {
  EXPECT_TRUE(openAddress("https://example.org/a?b=c"));
  for (const char* url : {"file:///etc/passwd", "javascript:alert(1)", "https://example.org/a b", "-help", ""})
    EXPECT_FALSE(openAddress(url)) << url;
}
