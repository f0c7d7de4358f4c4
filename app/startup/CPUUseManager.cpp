#include "app/startup/CPUUseManager.h"

#include <algorithm>

#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"

namespace client {

void CPUUseManager::AddTask(Delegate<void()> task, bool runOnce) { tasks.push_back({std::move(task), runOnce}); }

void CPUUseManager::RemoveTask(const Delegate<void()>& task) {
  // It goes at the beginning of the next frame.
  const auto found =
      std::ranges::find_if(tasks, [&](const CpuUseData& each) { return !each.IsRunFinish && each.task == task; });
  if (found != tasks.end()) found->IsRunFinish = true;
}

void CPUUseManager::onUpdate() {
  if (!canStart) return;
  const double begin = secondsSinceStart();
  std::erase_if(tasks, [](const CpuUseData& each) { return each.IsRunFinish; });
  // Tasks add others while they run.
  for (size_t i = 0; i < tasks.size() && secondsSinceStart() - begin <= 1; ++i) {
    if (tasks[i].runOnce) tasks[i].IsRunFinish = true;
    const auto task = tasks[i].task;
    try {
      task();
    } catch (const std::exception& e) {
      logException("A task of the start-up", e);
      tasks[i].IsRunFinish = true;
    }
  }
}

void CPUUseManager::describe(ClassOf<CPUUseManager>& c) {
  c.name("CPUUseManager").base<Component>().open("Instance", &CPUUseManager::Instance);
  c.msg("CPUFree", &CPUUseManager::CPUFree).msg("CPUBusy", &CPUUseManager::CPUBusy);
}

}  // namespace client
