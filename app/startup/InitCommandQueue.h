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

// Whole milliseconds since that moment of secondsSinceStart(), for the log.
std::string millisecondsSince(double begin);
// The beginning of what a server has sent.
std::string forLog(const std::string& text);

class InitProcessStep : public std::enable_shared_from_this<InitProcessStep> {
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
  // The queue has begun something new: whoever waits for an answer ends here.
  bool Forgotten() const { return !queue; }
  // Tells the collector how far the step is: 100, 200 and so on.
  void Report(int32_t part) const;
  // Does a part of the work. When that throws, the error is logged, and the player can have it done `again`.
  void Try(const Delegate<void()>& part, const Delegate<void()>& again);
  // For a retry after a failure that a wrong number of the server's configuration can cause: reads that once more,
  // without a word if it can't be had. When it has changed the step begins anew, else it does this `part` again.
  Delegate<void()> Again(Delegate<void()> part);
  // For callbacks, which keep the step alive: bind<&SkinStep::OnLoaded>(me(this)).
  template <class T>
  std::shared_ptr<T> me(T*) {
    return std::static_pointer_cast<T>(shared_from_this());
  }

 private:
  friend class InitCommandQueue;
  void DoCommand();
  void log(const char* event) const;

  float barEnd = 0;
  InitCommandQueue* queue = nullptr;                // none once it is forgotten
  std::shared_ptr<InitCommandQueue> configuration;  // while it is read once more
  enum { Working, Passed, Finished } state = Working;
};

class InitCommandQueue {
 public:
  InitCommandQueue() = default;
  InitCommandQueue(const InitCommandQueue&) = delete;
  ~InitCommandQueue() { Clear(); }

  // When all steps have finished.
  Delegate<void()> OnComplete;

  // barEnd: how far the loading screen's bar is when the step ends; 0: the step has the whole bar.
  void AddCommand(std::string desc, std::shared_ptr<InitProcessStep> step, int32_t type, float barEnd = 0);
  void DoCommand();
  // Forgets all steps. Those that still work reach nobody.
  void Clear();

 private:
  friend class InitProcessStep;
  bool CheckPrestage(const std::vector<int32_t>& prestage) const;
  void OnPass(InitProcessStep& step);
  void OnFinish(InitProcessStep& step);

  std::deque<std::shared_ptr<InitProcessStep>> StepQueue;  // to come
  std::shared_ptr<InitProcessStep> curProcess;             // works, and has not passed
  std::vector<std::shared_ptr<InitProcessStep>> waitList;  // passed, and still work
  std::set<int32_t> FinishState;                           // stages that have ended
};

}  // namespace client
