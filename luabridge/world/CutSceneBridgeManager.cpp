// How scripts play cutscenes: one chain at a time. Each chain that is taken reports its end once, however it ends.
#include "core/LDebug.h"
#include "core/frame/IntervalTimer.h"
#include "cutscenes/CutScenesSingleton.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/number.h"
#include "platform/lua/bind.h"
#include "platform/registry/registry.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

using Names = std::vector<std::string>;

// Lets scripts load, play, pause and stop cutscenes. ActiveCutScenes links the given names into a
// chain of contexts, starts the first and notes names and callback ids in these static fields.
// When chainEnded fires, OnCutSceneEndHandler clears the names, schedules the release of the
// resources and tells the script. While a chain runs, views that it creates or destroys are
// reported through two more handlers. As the fields are shared, the names also serve as the busy
// mark.
struct CutSceneBridgeManager {
  static inline Names mCurrCutNames;  // empty unless a chain plays
  // Set for each chain by ActiveCutScenes and left standing after its end; the next chain
  // overwrites them.
  static inline int32_t endCallbackID = 0, UICreateCallbackID = 0;
};
using Bridge = CutSceneBridgeManager;

CutScenesSingleton& cuts() { return *CutScenesSingleton::Inst(); }

void report(const std::string& cutName, int32_t callbackId) {
  CallBackManager::CallStringDelegate(callbackId, cutName);
}

void OnCutSceneStartHandler(const std::string& cutName, int32_t, int32_t callbackId) { report(cutName, callbackId); }

void OnCutSceneEndHandler(const std::string& cutName) {
  // Must come before the report: a callback that starts a new chain adds this handler again, and a
  // removal after that would take away the new chain's.
  cuts().chainEnded.remove(bind<&OnCutSceneEndHandler>());
  // Emptying the names here lifts the busy mark before the script is told, so its end callback can
  // start the next chain at once.
  const auto release = [ended = std::exchange(Bridge::mCurrCutNames, {})] {
    // If a and b have ended and the callback has started b and c, only a is destroyed. The
    // singleton is tested because this runs later, when it may be gone.
    for (const std::string& name : ended)  // a chain that was started meanwhile releases its own
      if (CutScenesSingleton::Inst() && !std::ranges::count(Bridge::mCurrCutNames, name))
        cuts().DestoryCutSceneResource(name);
  };
  // Left to the timer so that the report below runs first; otherwise the names of a follow-up
  // chain wouldn't be known yet and shared cuts would be destroyed.
  IntervalTimer::Inst()->SetFrameLoop(release, 1, 1);
  report(cutName, Bridge::endCallbackID);
}

void OnUICreatedCallBack(int32_t, int32_t logicID, SceneObject& view) {
  logInfo("OnUICreatedCallBack logicID = " + toText(logicID) + " Gameobject = " + view.name());
  auto* story = view.get<PrefabStoryUI>();
  if (!story) return;
  // Kept in the component because OnUIDestoryCallBack reads it from there to name the same view to
  // the scripts.
  story->findID = UIResFacade::inst().CreateCellByGameObject(view);
  CallBackManager::CallIntArrComplete(Bridge::UICreateCallbackID,
                                      IntArrVo{.value0 = {story->UI_ID, story->findID, logicID}});
}

void OnUIDestoryCallBack(int32_t, int32_t logicID, SceneObject& view) {
  logInfo("OnUIDestoryCallBack logicID = " + toText(logicID) + " Gameobject = " + view.name());
  const auto* story = view.get<PrefabStoryUI>();
  if (!story) return;
  // Copied out so that the lambda holds a number and no pointer into the view that is being
  // destroyed.
  const int32_t findID = story->findID;
  inFrame("StoryViewMgr.DestoryUI", [findID] { CsCallLuaMgr::StoryUIDestory(findID); });
  UIResFacade::DestoryStoryObject(findID);
}

void ActiveCutScenes(const Names& cutNames, int32_t onStart, int32_t onEnd, int32_t pUICreateCallbackID,
                     bool bUseOffsetCtrl, float pivotX, float pivotY, float pivotZ, float offsetX, float offsetY,
                     float offsetZ, float yRotAngle) {
  // Besides the reads of cutNames[0], an empty list would leave first null below.
  if (cutNames.empty()) throw OutOfRange("a chain needs the name of a cutscene");
  logInfo("ActiveCutScenes name[0] = " + cutNames[0]);
  // A refusal here leaves the running chain's ids alone and doesn't call onEnd of the new one.
  if (!Bridge::mCurrCutNames.empty())
    return logError("正在播放剧情" + Bridge::mCurrCutNames[0] + "中，无法播放新剧情" + cutNames[0]);

  // The end is told by chainEnded. But a chain that lacks a cut is only refused when somebody listens at its end.
  const OnCutSceneEnd whole = [](const std::string&, int32_t, int32_t) {};
  CutSceneContextPtr first;
  // Built from the back, since each context needs the one that follows. For a, b, c: c is made
  // first, with no successor and with the listener, then b pointing to c, then a pointing to b. On
  // the right-hand side first is still the context of the previous round, and i + 1 is read only
  // when there is one.
  for (size_t i = cutNames.size(); i-- > 0;)
    first = std::make_shared<CutSceneContext>(CutSceneContext{.funOnCutSceneEnd = first ? OnCutSceneEnd() : whole,
                                                              .funUICreated = bind<&OnUICreatedCallBack>(),
                                                              .funUIDestroyed = bind<&OnUIDestoryCallBack>(),
                                                              .mbAutoDelete = false,
                                                              .mbUseCtrlData = bUseOffsetCtrl,
                                                              .mCutScenePivot = {pivotX, pivotY, pivotZ},
                                                              .mOffset = {offsetX, offsetY, offsetZ},
                                                              .mYRotAngle = yRotAngle,
                                                              .mSucceedingCut = first ? cutNames[i + 1] : "",
                                                              .mSucceedingCutContext = first});
  // Only the head of the chain gets the start callback, so later cuts don't report a start through
  // it.
  first->mCallBackIDStart = onStart;
  first->funOnCutSceneStart = bind<&OnCutSceneStartHandler>();

  const bool taken = cuts().ActiveCutScenes(cutNames[0], first);
  // Noted even for a chain that was refused, because the end handler called by hand below needs
  // the names to release and the id to report to.
  Bridge::mCurrCutNames = cutNames;
  Bridge::endCallbackID = onEnd;
  Bridge::UICreateCallbackID = pUICreateCallbackID;
  if (taken)
    cuts().chainEnded.add(bind<&OnCutSceneEndHandler>());
  else
    OnCutSceneEndHandler(cutNames[0]);
}

void describe(LuaClass<CutSceneBridgeManager>& c) {
  c.name("luaBridge.manager.CutSceneBridgeManager");
  c.fn("ActiveCutScenes", &ActiveCutScenes);
  c.fn("StopCutScene", [](bool bStopSucceedingCut) { cuts().Stop(bStopSucceedingCut); });
  c.fn("Stop", [] { cuts().Stop(false); });
  c.fn("PauseCutScene", [] { cuts().Pause(); });
  c.fn("ResumeCutScene", [] { cuts().Resume(); });
  c.fn("IsInCutSceneMode", [] { return cuts().IsInCutSceneMode(); });

  c.fn("LoadCutSceneResource", [](const std::string& cutName, int32_t callbackID) {
    cuts().LoadCutSceneResource(cutName, callbackID, bind<&report>());
  });
  // A nil list is loaded as an empty one, so the call still reaches the loader; the destroying
  // counterpart below warns and stops instead.
  c.fn("LoadCutSceneListResource", [](const std::optional<Names>& cutNames, int32_t callbackID) {
    cuts().LoadCutSceneListResource(cutNames.value_or(Names()), callbackID, bind<&report>());
  });
  c.fn("DestoryCutSceneResource", [](const std::string& cutName) { cuts().DestoryCutSceneResource(cutName); });
  c.fn("DestoryCutSceneListResource", [](const std::optional<Names>& cutNames) {
    if (!cutNames) return LDebug::Warning("CutSceneSingleton.DestoryCutSceneListResource List is nil");
    cuts().DestoryCutSceneListResource(*cutNames);
  });
}

}  // namespace

void bindCutSceneBridge(LuaState& lua) { bindLua<CutSceneBridgeManager>(lua); }

}  // namespace client
