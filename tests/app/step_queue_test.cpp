/*
 * Checks in which order InitCommandQueue starts its steps and when it reports its end. Each step
 * appends its name to a story shared with the fixture, and the queue's OnComplete appends
 * "complete", so one string shows the whole course. Tests add steps with a stage and the stages
 * they need, call run(), and end the waiting ones by hand through the pointers that add()
 * returned. Steps start inside the call that releases them, so the story can be compared right
 * after it.
 */
#include "app/startscreens/FirstMeet.h"
#include "app/startup/InitCommandQueue.h"
#include "tests/app/web_world.h"

using namespace client;

namespace {

// Writes down when it starts, and ends or passes on command or at once.
struct Step : InitProcessStep {
  // Pass lets the queue go on to the next step while this one still works; Finish ends it.
  enum Way { Wait, FinishNow, PassNow, PassAndFinish };
  Step(std::string name, std::string& story, Way way, int32_t stage = 0, std::vector<int32_t> prestage = {})
      : InitProcessStep(stage, std::move(prestage)), name(std::move(name)), story(story), way(way) {}
  void Start() override {
    story += name + " ";
    if (way == PassNow || way == PassAndFinish) Pass();
    if (way == FinishNow || way == PassAndFinish) Finish();
  }
  using InitProcessStep::Finish;
  const std::string name;
  std::string& story;
  const Way way;
};

class StepQueue : public WebWorld {
 protected:
  std::shared_ptr<Step> add(const char* name, Step::Way way, int32_t stage = 0, std::vector<int32_t> prestage = {}) {
    auto step = std::make_shared<Step>(name, story, way, stage, std::move(prestage));
    queue.AddCommand(name, step, InitProcessStep::silent);
    return step;
  }
  void run() {
    queue.OnComplete = [this] { story += "complete"; };
    queue.DoCommand();
  }

  // Steps hold a reference to the story, so it is declared before the queue and destroyed after
  // it.
  std::string story;
  InitCommandQueue queue;
};

TEST_F(StepQueue, StepsThatEndAtOnceRunInOneCall) {
  run();
  EXPECT_EQ(story, "complete");
  story.clear();
  add("a", Step::FinishNow, 1);
  // Passing and then finishing within Start must move the queue on once, not twice.
  add("b", Step::PassAndFinish, 2, {1});
  add("c", Step::FinishNow, 3, {2, 1});
  run();
  EXPECT_EQ(story, "a b c complete");
}

TEST_F(StepQueue, StepsWaitForThoseTheyNeedAndNeverOvertake) {
  const auto a = add("a", Step::PassNow, 1);
  const auto b = add("b", Step::Wait, 2);
  const auto c = add("c", Step::Wait, 3, {1});
  // It needs no stage, yet it may not start before c, which was added earlier.
  add("d", Step::FinishNow);
  run();
  EXPECT_EQ(story, "a b ");
  b->Finish();
  EXPECT_EQ(story, "a b ");  // c waits for a, and d for c
  a->Finish();
  EXPECT_EQ(story, "a b c ");
  a->Pass();  // what a retry may do
  a->Finish();
  EXPECT_EQ(story, "a b c ");
  c->Finish();
  EXPECT_EQ(story, "a b c d complete");
}

TEST_F(StepQueue, APassedStepMovesNothingOnWhileAnotherRuns) {
  const auto a = add("a", Step::PassNow, 1);
  const auto b = add("b", Step::Wait, 2);
  const auto c = add("c", Step::PassNow, 3, {1});
  run();
  // Ending a fulfils what c needs, but b has neither passed nor ended, so c must wait. Later c
  // passes as the last step, and "complete" still comes only with its Finish.
  a->Finish();
  EXPECT_EQ(story, "a b ");
  b->Finish();
  EXPECT_EQ(story, "a b c ");
  c->Finish();
  EXPECT_EQ(story, "a b c complete");
}

// Two steps of the start-up share a stage: the second holds back whoever needs it although the first has ended.
TEST_F(StepQueue, AStageCountsOnlyWhenNobodyWorksAtIt) {
  add("skins", Step::FinishNow, 16);
  const auto scripts = add("scripts", Step::PassNow, 16);
  add("lua", Step::FinishNow, 11, {16});
  run();
  EXPECT_EQ(story, "skins scripts ");
  scripts->Finish();
  EXPECT_EQ(story, "skins scripts lua complete");
}

TEST_F(StepQueue, ForgottenStepsReachNobody) {
  const auto a = add("a", Step::Wait);
  run();
  // The step a is still running when it is forgotten. Its late Finish must not start b, which
  // belongs to the next DoCommand.
  queue.Clear();
  add("b", Step::FinishNow);
  a->Finish();
  EXPECT_EQ(story, "a ");
  queue.DoCommand();
  EXPECT_EQ(story, "a b complete");
}

}  // namespace
