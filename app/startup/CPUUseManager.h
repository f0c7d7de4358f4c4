// CPUUseManager: runs the start-up's heavy work frame by frame, up to a second in each.
//
//   CPUUseManager::Instance()->AddTask(bind<&InitLuaStep::DoInitLua1>(me(this)), true);      // once
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/object/component.h"

namespace client {

class CPUUseManager final : public Component {
 public:
  static CPUUseManager* Instance() { return s_Instance.get(); }

  // Tasks run in the order in which they were added, from the next frame on: once, or in every frame until they are
  // removed. One that fails is logged and doesn't run again.
  void AddTask(Delegate<void()> task, bool runOnce);
  // The first that is equal.
  void RemoveTask(const Delegate<void()>& task);

  // Lets tasks run, and holds them.
  void CPUFree() { canStart = true; }
  void CPUBusy() { canStart = false; }

  void onCreated() override { s_Instance = this; }
  void onUpdate() override;
  static void describe(ClassOf<CPUUseManager>& c);

 private:
  struct CpuUseData {
    Delegate<void()> task;
    bool runOnce, IsRunFinish = false;
  };

  static inline Ref<CPUUseManager> s_Instance;
  std::vector<CpuUseData> tasks;
  bool canStart = false;
};

}  // namespace client
