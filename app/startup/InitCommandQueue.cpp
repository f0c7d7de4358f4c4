/*
 * Moves the start-up along by calls that go back and forth between queue and step. DoCommand takes
 * the front step and starts it; the step's Pass or Finish calls OnPass or OnFinish, which record
 * it and may enter DoCommand again, often before the first call has returned. A step is therefore
 * recorded before anything new is started. Errors end in Try, which leaves the queue as it is
 * until the player retries.
 */
#include "app/startup/InitCommandQueue.h"

#include <algorithm>

#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/ConfigSteps.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/config/StartConfig.h"
#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"

namespace client {

// Cut to whole milliseconds: from 2.5 to 3.7504 seconds gives 1250.
std::string millisecondsSince(double begin) { return toText(truncate((secondsSinceStart() - begin) * 1000)); }

std::string forLog(const std::string& text) {
  constexpr size_t most = 4000;
  return text.size() <= most ? text : utf16Substring(text, 0, most) + "...";
}

void InitProcessStep::log(const char* event) const {
  logInfo(desc + " —— Step " + toText(stage) + event + toText(float(secondsSinceStart())));
}

void InitProcessStep::Report(int32_t part) const {
  // With type 140000, part 200 is sent as 140200, the start as 140001 and the end as 149999.
  if (type != silent) ClickStreamMgr::SendClickData(type + part);
}

void InitProcessStep::DoCommand() {
  log(" Start ");
  Report(1);
  if (barEnd > 0 && FirstMeet::HasInstance()) FirstMeet::Instance().loadingview().BeginPiece(barEnd);
  const auto start = bind<&InitProcessStep::Start>(me(this));
  Try(start, start);
}

// Catches only what is thrown before the part returns; work in later frames needs a Try of its
// own. The retry is guarded in the same way, so it may fail repeatedly.
void InitProcessStep::Try(const Delegate<void()>& part, const Delegate<void()>& again) {
  try {
    part();
  } catch (const std::exception& e) {
    logException("The start-up's step " + desc, e);
    // A full disk, for example: the player can do something about it.
    const std::string fault(splitViews(e.what(), "\n")[0]);
    FirstAlert::Retry("启动时发生错误，请重试。\n" + utf16Substring(fault, 0, 150),
                      [self = shared_from_this(), again] { self->Try(again, again); });
  }
}

Delegate<void()> InitProcessStep::Again(Delegate<void()> part) {
  return [self = shared_from_this(), part = std::move(part)] {
    const auto queue = self->configuration = std::make_shared<InitCommandQueue>();
    // The step owns this queue, so the callback holds the step weakly; a strong pointer would keep
    // both alive in a circle.
    queue->OnComplete = [weak = self->weak_from_this(), part, before = StartConfig::content] {
      const auto self = weak.lock();
      if (!self) return;
      // The queue is running this very callback, so the local pointer keeps it alive until the
      // callback ends.
      const auto read = std::exchange(self->configuration, nullptr);
      Delegate<void()> next = part;
      if (StartConfig::content != before) next = bind<&InitProcessStep::Start>(self);
      self->Try(next, next);
    };
    queue->AddCommand("kaoshi peizhi ", std::make_shared<VerConfigStep>(true), silent);
    queue->AddCommand("chushi peizhi", std::make_shared<StartConfigStep>(true), silent);
    queue->DoCommand();
  };
}

void InitProcessStep::Pass() {
  if (state != Working) return;  // a retry passes again
  log(" Pass ");
  state = Passed;
  const auto self = shared_from_this();
  if (queue) queue->OnPass(*this);
}

void InitProcessStep::Finish() {
  if (state == Finished) return;
  Report(9999);
  log(state == Passed ? "_PassFinish " : "_Finish ");
  state = Finished;
  // The queue may drop its last pointer to the step during the next call.
  const auto self = shared_from_this();
  if (queue) queue->OnFinish(*this);
}

void InitCommandQueue::AddCommand(std::string desc, std::shared_ptr<InitProcessStep> step, int32_t type, float barEnd) {
  step->desc = std::move(desc);
  step->type = type;
  step->barEnd = barEnd;
  step->queue = this;
  StepQueue.push_back(std::move(step));
}

void InitCommandQueue::Clear() {
  // Callbacks can keep a step alive longer than the queue, so its plain pointer has to be cleared
  // before the step is let go.
  for (const auto& step : StepQueue) step->queue = nullptr;
  for (const auto& step : waitList) step->queue = nullptr;
  if (curProcess) curProcess->queue = nullptr;
  StepQueue.clear();
  waitList.clear();
  curProcess = nullptr;
  FinishState.clear();
}

bool InitCommandQueue::CheckPrestage(const std::vector<int32_t>& prestage) const {
  // An ended stage isn't enough, because steps can share a number: three stages are 16. If one of
  // them has ended and another has passed but still works, a step that needs 16 waits.
  return std::ranges::all_of(prestage, [this](int32_t stage) {
    return FinishState.count(stage) && std::ranges::none_of(waitList, [&](auto& step) { return step->stage == stage; });
  });
}

// A step that ends inside its own start brings the queue here again, so nothing may follow the calls out.
void InitCommandQueue::DoCommand() {
  hurryFrames(1);
  curProcess = nullptr;
  if (StepQueue.empty()) {
    // Passed steps are still at work; the last one's OnFinish comes here again.
    if (!waitList.empty() || !OnComplete) return;
    logInfo("InitCommandQueue All Complete ");
    // A copy, because the callback may destroy this queue, as the one in Again does.
    const auto complete = OnComplete;
    try {
      complete();
    } catch (const std::exception& e) {
      logException("The end of the start-up", e);
    }
    return;
  }
  const auto next = StepQueue.front();
  // The step stays at the front and curProcess stays empty, so the next passed step that ends has
  // this checked again.
  if (!CheckPrestage(next->prestage)) {
    logInfo("InitCommandQueue Wait " + toText(next->stage));
    return;
  }
  StepQueue.pop_front();
  curProcess = next;
  next->DoCommand();
}

void InitCommandQueue::OnPass(InitProcessStep& step) {
  // Must come before DoCommand, whose check has to see that this stage still works.
  waitList.push_back(step.shared_from_this());
  DoCommand();
}

void InitCommandQueue::OnFinish(InitProcessStep& step) {
  FinishState.insert(step.stage);
  std::erase(waitList, step.shared_from_this());
  // Another step that works moves the queue on when it ends or passes.
  if (!curProcess || curProcess.get() == &step) DoCommand();
}

}  // namespace client
