/*
 * Steps a SingletonManager by hand and has the registered managers write the calls they get into
 * one shared list, so a test can compare the order of a whole frame at once. beginFrameTime moves
 * the clock, OnFrame runs the phases from io to destroy, LateUpdate brings waiting and preparing,
 * and OnEndFrame hands out the time left. Clock, settings and hooks are shared by the tests, so
 * the fixture sets those it relies on anew for each test. The last two tests go without the
 * manager and look at the bare base class and the clock.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "core/GF.h"
#include "core/Hooks.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/frame/IntervalTimer.h"
#include "core/frame/SingletonManager.h"
#include "core/pools/BitFactory.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/io/thread.h"

using namespace client;

namespace {

using Calls = std::vector<std::string>;

// Writes down what the manager calls.
struct Recorder : Singleton {
  // The base takes these in another order: automatic, update number, type number. calls is only a
  // reference, so the list must outlive the recorder, as the fixture's list does.
  Recorder(std::string name, int32_t update, int32_t type, Calls& calls, bool automatic = true)
      : Singleton(automatic, update, type), name(std::move(name)), calls(calls) {}
  void note(const std::string& what) { calls.push_back(name + " " + what); }
  void InitSingleton() override { note("init"); }
  void UnInitSingleton() override { note("end"); }
  bool IsNeedCleanup() override { return needsCleanup; }
  void QuestIOData(float, float) override { note("io"); }
  // The digit is the phase the manager is in: 0 while creating, 1 while updating, 2 while waiting,
  // so a call made in the wrong state shows in the text.
  void UpdateForCreate(float, float) override { note("create" + std::to_string(s_CurFrameState)); }
  void SingletonUpdate(float, float dTime) override {
    note("update" + std::to_string(s_CurFrameState));
    ++updates;
  }
  void UpdateForDestroy(float, float) override { note("destroy"); }
  bool WaitForSync(float, float) override {
    note("wait" + std::to_string(s_CurFrameState));
    return true;
  }
  void PrepareRender() override { note("prepare"); }
  void OnRestTime(float rest) override {
    note("rest");
    // Each step is 1/45 s, a whole frame at the fixture's target rate, so after two of them the
    // rest of the frame is below zero.
    for (int i = 0; useUpRest && i < 2; ++i) beginFrameTime();  // time passes
  }
  void OnReSize(float w, float h) override { note("size " + std::to_string(int(w)) + "x" + std::to_string(int(h))); }

  std::string name;
  Calls& calls;
  int updates = 0;
  bool needsCleanup = true, useUpRest = false;
};

class SingletonManagerTest : public testing::Test {
 protected:
  // Sets static values, so a test may leave its own behind for the next. The frame run here takes
  // up the change of step, and the test's first frame then measures a full one.
  SingletonManagerTest() {
    GlobalConfig::setTargetFPS(45);
    GlobalConfig::s_fMinFrameTime = 0.033f;
    GlobalConfig::s_bUseHalfLogicFrame = true;
    setManualStep(1 / 45.0);
    frame();
    calls.clear();
  }
  ~SingletonManagerTest() override { setManualStep(0); }
  void frame() {
    beginFrameTime();
    manager.OnFrame();
  }
  Calls calls;
  SingletonManager manager;
};

// Registered as 300, 10, 20, they are called by ascending update number. The one that is not
// automatic gets no phase of the frame, yet it has its rest time, in its place between 10 and 300.
// The two script hooks stand around the update phase.
TEST_F(SingletonManagerTest, EachPhaseRunsOverAllManagersByUpdateNumber) {
  Recorder late("late", 300, 1, calls), early("early", 10, 2, calls), never("never", 20, 3, calls, false);
  for (Recorder* r : {&late, &early, &never}) ASSERT_TRUE(manager.RegSingleton(r));
  hooks().luaUpdatePre = [this](float, float, float) { calls.push_back("scripts first"); };
  hooks().luaUpdate = [this](float realTime, float time, float dTime) {
    EXPECT_NEAR(dTime, 1 / 45.f, 0.0011);
    EXPECT_EQ(realTime, GF::Timer());
    calls.push_back("scripts");
  };
  GlobalConfig::s_UseLuaScript = true;
  frame();
  GlobalConfig::s_UseLuaScript = false;
  // These hooks hold the fixture's this, so they must go before the fixture does.
  hooks() = {};
  manager.LateUpdate();
  manager.OnEndFrame();
  EXPECT_EQ(calls, (Calls{"early io", "late io", "early create0", "late create0", "scripts first", "early update1",
                          "late update1", "scripts", "early destroy", "late destroy", "early wait2", "late wait2",
                          "early prepare", "late prepare", "early rest", "never rest", "late rest"}));
}

// One step of 0.022 s is short of the 0.033 s minimum and two make 0.044, so number 59 gets a turn
// about every second frame and 200 in each. The surplus is not carried on; otherwise 90 frames, 2
// s, would give about 60 updates.
TEST_F(SingletonManagerTest, LogicManagersRunOnAboutEverySecondFrame) {
  Recorder logic("logic", 59, 1, calls), other("other", 200, 2, calls);
  manager.RegSingleton(&logic);
  manager.RegSingleton(&other);
  for (int i = 0; i < 90; ++i) frame();
  EXPECT_EQ(other.updates, 90);
  EXPECT_NEAR(logic.updates, 45, 2);

  // A wrong value counts no longer than it stays.
  GlobalConfig::s_fMinFrameTime = std::numeric_limits<float>::infinity();
  // If these frames left an infinite time behind, the ten after them would never reach another
  // logic frame.
  for (int i = 0; i < 4; ++i) frame();
  GlobalConfig::s_fMinFrameTime = 0.033f;
  logic.updates = 0;
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_NEAR(logic.updates, 5, 1);

  GlobalConfig::s_bUseHalfLogicFrame = false;
  logic.updates = 0;
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_EQ(logic.updates, 10);
}

// The lower number goes first. Once it has used up the frame, the manager finds no time left and
// does not call the second.
TEST_F(SingletonManagerTest, RestTimeEndsWhenTheFrameIsUsedUp) {
  Recorder first("first", 1, 1, calls), second("second", 2, 2, calls);
  manager.RegSingleton(&first);
  manager.RegSingleton(&second);
  first.useUpRest = true;
  frame();
  calls.clear();
  manager.OnEndFrame();
  EXPECT_EQ(calls, Calls{"first rest"});
}

// The type number is the identity: a second manager of type 4 is refused, and taking that one out
// must leave the registered one with the same number in place. Registering after InitSingleton
// brings no init call.
TEST_F(SingletonManagerTest, StartsAndEndsFromTheHighestTypeNumber) {
  Recorder low("low", 1, 4, calls), high("high", 2, 231, calls), again("again", 3, 4, calls),
      later("later", 4, 5, calls);
  EXPECT_TRUE(manager.RegSingleton(&low));
  EXPECT_TRUE(manager.RegSingleton(&high));
  EXPECT_FALSE(manager.RegSingleton(&again));
  EXPECT_FALSE(manager.RegSingleton(nullptr));
  manager._UnRegSingleton(&again);  // was never there
  manager.InitSingleton();
  EXPECT_NE(BitFactory::Inst(), nullptr);
  manager.RegSingleton(&later);
  EXPECT_EQ(calls, (Calls{"high init", "low init"}));

  calls.clear();
  // Ends the manager on the spot, which is why it stands before the one of type 231. The last one
  // is passed over while the game quits, as it needs no cleanup.
  manager.UnRegSingleton(&later);
  low.needsCleanup = false;
  hooks().isQuitGame = [] { return true; };
  manager.UnInitSingleton();
  hooks() = {};
  EXPECT_EQ(calls, (Calls{"later end", "high end"}));
  EXPECT_EQ(PoolManager::Inst(), nullptr);
}

TEST_F(SingletonManagerTest, ANewScreenSizeIsToldBeforeTheFrame) {
  const int width = screenWidth(), height = screenHeight();
  Recorder one("one", 1, 1, calls);
  manager.RegSingleton(&one);
  // The next OnFrame notices the new size. AspectRatio keeps only the whole part of 1920 / 1080 =
  // 1.78, and WidthMorePow2 is the power of two above 1920.
  setResolution(1920, 1080, false);
  frame();
  EXPECT_EQ(calls[0], "one size 1920x1080");
  EXPECT_EQ(calls[1], "one io");
  EXPECT_EQ(RenderConfig::AspectRatio, 1);
  EXPECT_EQ(RenderConfig::WidthMorePow2, 2048);
  setResolution(width, height, false);
}

// An error costs a manager that one call and not the rest of its frame: the update that throws is
// missing from the list, but the destroy call of the same manager still comes.
TEST_F(SingletonManagerTest, OneThatFailsKeepsNoOtherFromItsTurn) {
  struct Broken : Recorder {
    using Recorder::Recorder;
    void SingletonUpdate(float, float) override { throw Error("update"); }
    void OnReSize(float, float) override { throw Error("size"); }
  };
  Broken broken("broken", 10, 1, calls);
  Recorder sound("sound", 20, 2, calls);
  manager.RegSingleton(&broken);
  manager.RegSingleton(&sound);
  frame();
  EXPECT_EQ(calls, (Calls{"broken io", "sound io", "broken create0", "sound create0", "sound update1", "broken destroy",
                          "sound destroy"}));
  calls.clear();
  manager.OnReSize(1280, 640);
  EXPECT_EQ(calls, Calls{"sound size 1280x640"});
}

// The whole core at work, as a program without a window has it: two managers in the frame loop, a job on a worker that
// reads a table out of a pack, and a timer.
TEST_F(SingletonManagerTest, RunsAProgramWithoutAWindow) {
  Recorder scene("scene", 59, 1, calls), sound("sound", 200, 2, calls);
  ThreadPoolSingleton threads;
  CsvWrapperManager tables;
  for (Singleton* sing : std::initializer_list<Singleton*>{&scene, &sound, &threads, &tables})
    ASSERT_TRUE(manager.RegSingleton(sing));
  manager.InitSingleton();
  manager.RegSingleton(IntervalTimer::Inst());
  GlobalConfig::s_bOpenFastCsvRead = true;

  KerrowStream pack, table;  // two texts; one table: four columns, one row
  for (const int32_t v : {4, 5, 2, 2, 5, 1, 0, 16001, 0, 1}) table.WriteInt(v);
  pack.WriteInt(2);
  pack.WriteString("Glow");
  pack.WriteString("fx/glow.shader");
  pack.WriteInt(1);
  pack.WriteString("shaderindex");
  pack.WriteBytes(table);
  // The job owns its buffer and leaves calls alone. The second function writes to that list, which
  // has no lock, so it has to run within the frame and not on the worker.
  threads.QueueWorkItem(
      [&tables, content = pack.PopBuffer()] {
        KerrowStream in = KerrowStream::Over(content);
        tables.LoadStream(in, true);
      },
      [&](int32_t) { calls.push_back(tables.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex)->GetAllShader()); },
      eWorkerThreadType::eWorkerLogic, "tables");
  hooks().timerDistance = [] { return 2000 / 45.0; };  // two frames pass from one logic frame to the next
  bool rang = false;
  // At 44.4 ms an update the 100 ms are reached on the third one: 44.4, 88.9, 133.3.
  IntervalTimer::Inst()->SetInterval([&] { calls.push_back("timer"), rang = true; }, 100, 1);

  const Calls most{"sound io",    "sound create0", "sound update1", "sound destroy",
                   "sound wait2", "sound prepare", "scene rest",    "sound rest"};
  const Calls logic{"scene io",      "sound io",      "scene create0", "sound create0", "scene update1",
                    "sound update1", "scene destroy", "sound destroy", "scene wait2",   "sound wait2",
                    "scene prepare", "sound prepare", "scene rest",    "sound rest"};
  bool loaded = false;
  // The sleep gives the worker real time, since the frame clock moves only by steps. The limit
  // turns a lost job into a failed test instead of an endless loop.
  for (int i = 0; i < 5000 && !(loaded && rang); ++i) {
    calls.clear();
    const int updates = scene.updates;
    frame();
    manager.LateUpdate();
    manager.OnEndFrame();
    // Taken out once its place between io and create is checked, so that what remains must equal
    // one of the two plain lists.
    if (const auto at = std::find(calls.begin(), calls.end(), "16001^Glow;"); at != calls.end()) {
      EXPECT_EQ(at[-1], "sound io");
      EXPECT_TRUE(at[1].ends_with("create0"));
      calls.erase(at);
      loaded = true;
    }
    if (const auto at = std::find(calls.begin(), calls.end(), "timer"); at != calls.end()) {
      EXPECT_EQ(at[-1], "scene update1");  // the timers' number comes behind the scene's
      EXPECT_GE(scene.updates, 3);
      calls.erase(at);
    }
    EXPECT_EQ(calls, scene.updates > updates ? logic : most);
    sleepFor(0.001);
  }
  EXPECT_TRUE(loaded && rang);
  EXPECT_NEAR(scene.updates, sound.updates / 2, 1);

  hooks() = {};
  manager.UnInitSingleton();
  GlobalConfig::s_bOpenFastCsvRead = false;
}

// The base can be built by itself, so a forgotten override shows only when it is called.
TEST(Singleton, WithoutStartOrEndOfItsOwnFailsAtTheFirstCall) {
  Singleton bare(true, 1, 1);
  EXPECT_THROW(bare.InitSingleton(), AbstractMethodError);
  EXPECT_THROW(bare.UnInitSingleton(), AbstractMethodError);
}

TEST(FrameClock, CountsTheFrameAndWhatIsLeftOfIt) {
  setManualStep(0.02);
  beginFrameTime();
  GlobalConfig::_UpdateTime();
  beginFrameTime();
  GlobalConfig::_UpdateTime();
  EXPECT_NEAR(GlobalConfig::DTime(), 0.02, 0.0011);
  EXPECT_FLOAT_EQ(GlobalConfig::Time(), GF::Timer());
  EXPECT_EQ(GF::MTimer(), GF::RealtimeSinceStartup());
  EXPECT_EQ(GlobalConfig::DTime_Ms(), GlobalConfig::DTime() * 1000);

  // A target of 20 is raised to 30. The rest counts from the last _UpdateTime: 0.0333 s at first,
  // 0.0133 after one step of 0.02, and -0.0067 after two.
  GlobalConfig::setTargetFPS(20);
  EXPECT_EQ(GlobalConfig::TargetFPS(), 30);
  EXPECT_FLOAT_EQ(GlobalConfig::OneFrameRestTime(), 1 / 30.f);
  beginFrameTime();
  EXPECT_NEAR(GlobalConfig::OneFrameRestTime(), 1 / 30.f - 0.02f, 0.0011);
  beginFrameTime();
  EXPECT_LT(GlobalConfig::OneFrameRestTime(), 0);
  setManualStep(0);
}

}  // namespace
