#include "tools/Tools.h"

#include "app/ShellHooks.h"
#include "platform/app/loop.h"
#include "platform/app/settings.h"
#include "platform/registry/registry.h"
#include "tools/overlay/DebugLogGUI.h"
#include "tools/overlay/DebugOverdraw.h"
#include "tools/overlay/GameDebugInfo.h"
#include "tools/qa/RuntimeRecorder.h"

namespace client {

void installTools() {
  registerClass<DebugOverdraw>();
  registerClass<GameDebugInfo>();

  ShellHooks& shell = shellHooks();
  shell.gameLog = bind<&DebugLogGUI::AddLog>();
  shell.toggleOverdraw = bind<&DebugOverdraw::ChangeDebugOverDrawMode>();
  shell.togglePerformance = bind<&GameDebugInfo::ToggleShowPerformance>();
  shell.toggleDebugInfo = bind<&GameDebugInfo::ToggleShowDebugInfo>();
  shell.printDisplayInfo = bind<&GameDebugInfo::DebugPrintDisplayInfo>();

  if (settingFlag("qa.record")) {
    RuntimeRecorder::OnGameStart();
    frameSlots().quitting.add(bind<&RuntimeRecorder::OnApplicationQuit>());
  }
}

}  // namespace client
