/*
 * Registers the tool classes by name and plugs some of their functions into the shell's hooks.
 * installTools is the full start: it registers the classes first, then fills the hooks, and starts
 * the recorder only when a setting asks for it. registerToolClasses is the part that can be called
 * alone; it touches neither hooks nor recorder.
 */
#include "tools/Tools.h"

#include "core/Classes.h"
#include "core/ShellHooks.h"
#include "platform/app/loop.h"
#include "platform/app/settings.h"
#include "platform/app/tour.h"
#include "platform/registry/registry.h"
#include "tools/banks/SoundProject.h"
#include "tools/editor/DisplayCameraController.h"
#include "tools/editor/EditorComponents.h"
#include "tools/editor/FieldPanel.h"
#include "tools/editor/Gizmos.h"
#include "tools/editor/VarnelCameraHelper.h"
#include "tools/overlay/DebugLogGUI.h"
#include "tools/overlay/DebugOverdraw.h"
#include "tools/overlay/GameDebugInfo.h"
#include "tools/overlay/PerformanceReport.h"
#include "tools/qa/RuntimeRecorder.h"
#include "tools/qa/TestComponents.h"
#include "tools/scenes/EngineDrivers.h"
#include "tools/scenes/ReviewTasks.h"
#include "tools/scenes/test_camera_follow.h"

namespace client {

HELPER_FOR_SCRIPTS(DebugLogGUI, EnableLog, AddLog, Clear)
HELPER_FOR_SCRIPTS(InstanceCreateRecord, Tick, LogRetainInstance)

template <class... T>
static void registerAll() {
  (registerClass<T>(), ...);
}

void registerToolClasses() {
  registerAll<DebugOverdraw, GameDebugInfo>();
  registerAll<MonoDebuger, MonoParams, TestBrightness>();
  registerAll<AnimatorRestart, DisplayCameraController, EditorBehaviour, FieldPanel, GizmoHandler, LegionPath,
              LegionPoint, Scene3DObjSC, Scene3DPartSC, SceneModelData, ShadowGizmo, TriggerAreaDrawer,
              VarnelCameraHelper>();
  registerAll<demo, EffectElementRunInGameMode, Release, test_camera_follow, TestCaseHarness, TskCompare, TskOrderLoad,
              TskShow>();
  registerAll<SoundProject>();
  // These are the two classes with a HELPER_FOR_SCRIPTS line above. They go through
  // registerStandIns, not registerAll, so a class moved between the two groups needs both places
  // changed.
  registerStandIns<DebugLogGUI, InstanceCreateRecord>();
}

void installTools() {
  registerToolClasses();
  ShellHooks& shell = shellHooks();
  // Each function is a template argument of bind, so a renamed or removed one stops the build here
  // and not at run time.
  shell.gameLog = bind<&DebugLogGUI::AddLog>();
  shell.toggleOverdraw = bind<&DebugOverdraw::ChangeDebugOverDrawMode>();
  shell.togglePerformance = bind<&GameDebugInfo::ToggleShowPerformance>();
  shell.toggleDebugInfo = bind<&GameDebugInfo::ToggleShowDebugInfo>();
  shell.printDisplayInfo = bind<&GameDebugInfo::DebugPrintDisplayInfo>();
  Tour::programsCounts = ObjectCounts;

  // Start and quit handler belong together: without the flag nothing is recorded, and no handler
  // is left to run at the end.
  if (settingFlag("qa.record")) {
    RuntimeRecorder::OnGameStart();
    frameSlots().quitting.add(bind<&RuntimeRecorder::OnApplicationQuit>());
  }
}

}  // namespace client
