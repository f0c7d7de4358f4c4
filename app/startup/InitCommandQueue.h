// InitCommandQueue: runs the steps of the start-up one after the other.
//
//   queue.OnComplete = ...;
//   queue.AddCommand("chushi peizhi", std::make_unique<StartConfigStep>(), 140000);
//   queue.DoCommand();
//
// A step may pass: the queue goes on while it keeps working, up to the first step that needs its stage. Steps never
// overtake each other. A step that fails asks the player and does its work again; the queue waits. Main thread.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

class InitCommandQueue;

// The stages of the start-up, as other steps name them.
struct eInitStep {
  static constexpr int32_t NONE = 0, CenterDataStep = 1, InitGameStep = 2, InitBuildConfigStep = 3,
                           LuaFirstUnPackStep = 4, VerConfigStep = 5, StartConfigStep = 6, DllFuHuaStep = 7,
                           TarvicDiffFuHuaStep = 8, LuaDiffFuHuaStep = 9, InitEngineStep = 10, InitLuaStep = 11,
                           ResFuHuaStep = 12, CheckExtraPackageStep = 13, InitShaderStep = 14, InitLazyCSVStep = 15,
                           InitLogoMovieStep = 16, LuaDiffFuHuaExStep = 16, SkinConfigStep = 16, InitLoaclIpStep = 17;
};

class InitProcessStep {
 public:
  // Its own stage, and those that must have ended before it may start.
  explicit InitProcessStep(int32_t stage = eInitStep::NONE, std::vector<int32_t> prestage = {})
      : stage(stage), prestage(std::move(prestage)) {}
  virtual ~InitProcessStep() = default;
  InitProcessStep(const InitProcessStep&) = delete;

  // The work. It ends with Finish, at once or in a later frame; whoever failed may call it again.
  virtual void Start() = 0;
  // The queue may go on while this one keeps working.
  void Pass();

  const int32_t stage;
  const std::vector<int32_t> prestage;
  std::string desc;
  int32_t type = silent;  // what its reports are numbered from

  static constexpr int32_t silent = 100000;  // reports nothing

 protected:
  void Finish();
  // Tells the collector how far the step is.
  void Report(int32_t part) const;

 private:
  friend class InitCommandQueue;
  void DoCommand();
  void log(const char* event) const;

  InitCommandQueue* queue = nullptr;
  enum { Queued, Running, Passed, Finished } state = Queued;
};

class InitCommandQueue {
 public:
  // When all steps have finished.
  Delegate<void()> OnComplete;

  void AddCommand(std::string desc, std::unique_ptr<InitProcessStep> step, int32_t type);
  void DoCommand() { Next(); }
  // Forgets all steps, those that run too: what they still do reaches nobody.
  void Clear();

 private:
  friend class InitProcessStep;
  void Next();
  bool CheckPrestage(const std::vector<int32_t>& prestage) const;
  void OnPass(InitProcessStep& step);
  void OnFinish(InitProcessStep& step, bool passed);

  std::vector<std::unique_ptr<InitProcessStep>> steps;  // all of them, until they are cleared
  std::deque<InitProcessStep*> StepQueue;               // those to come
  InitProcessStep* curProcess = nullptr;                // runs, and has not passed
  std::vector<InitProcessStep*> waitList;               // have passed, and still work
  std::set<int32_t> FinishState;
};

}  // namespace client
