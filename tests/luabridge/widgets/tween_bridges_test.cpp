// Scripts drive tweens and plays, and switch parts, through a real binder.
#include "engine/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "objects/UIObjectSingleton.h"
#include "tests/engine/scripts.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/UIPlayOnEvent.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"

using namespace client;

namespace {

// The view `f`; its parts are numbered as they are bound here.
struct TweenBridges : Scripts, TouchStage {
  static void SetUpTestSuite() { registerEngineClasses(); }
  UIObjectSingleton templates;
  SceneObject& view = PlumeTools::AddChild_Plume<PrefabBinder>(&root).object();
  SceneObject& thing = box("thing", {}, 0, {100, 100}, &view);
  int32_t findId = 0;

  template <class T>
  void bindPart() {
    T& part = thing.findOrAdd<T>();
    if (part.template is<UITweener>()) part.setEnabled(false);
    auto& variables = view.get<PrefabBinder>()->Variables;
    PrefabVariable& variable = *variables.emplace_back(std::make_shared<PrefabVariable>());
    variable.Id = int32_t(variables.size());
    variable.gObj = &thing;
    variable.TypeName = classOf<T>().name();
  }
  TweenBridges() {
    start();
    bindPart<UIWidget>();
    bindPart<TweenPosition>();
    bindPart<TweenCallback>();
    bindPart<BoxCollider2DQuick>();
    bindPart<UIPlayAnimation>();
    findId = UIResFacade::inst().CreateCellByGameObject(view);
    run("B, f = luaBridge.UIBridge, " + std::to_string(findId));
    frames();
  }
  ~TweenBridges() override { templates.ending(); }

  std::string toldAfter(float seconds) {
    wait(seconds);
    CallBackManager::Inst()->ExecuteAction();
    return notes();
  }
  std::string value(const std::string& expression) { return Scripts::value("B." + expression); }
};

}  // namespace

TEST_F(TweenBridges, AHookKeepsItsFirstIdUntilItIsRemovedOrTheTweenBegunAnew) {
  run("T = B.UITweenerBridge T.durationSet(f, 2, 0.1) T.AddEventHandler(f, 2, 7) T.AddEventHandler(f, 2, 9) T.Play(f, "
      "2)");
  EXPECT_EQ(toldAfter(0.25f), "CallEventCallbackDic 1; intBuffer0=7");
  run("T.RemoveEventHandler(f, 2) T.AddEventHandler(f, 2, 9) T.Play(f, 2, false)");
  EXPECT_EQ(toldAfter(0.25f), "CallEventCallbackDic 1; intBuffer0=9");

  run("B.TweenPositionBridge.Begin(f, 1, 0.25, 10, 0, 0, 50, 0, 0, 0.25)");
  wait(0.4f);
  EXPECT_NEAR(thing.transform().localPosition().x, 30, 6) << "from the script's value, after its delay";
  EXPECT_EQ(toldAfter(0.25f), "");
  EXPECT_EQ(value("TweenPositionBridge.GetValue(f, 2).x"), "50");
}

TEST_F(TweenBridges, AMoveWithoutADurationEndsToo) {
  run("B.MyUIGridBridge.StartMoveItem(f, 1, 0, 30, 40, 6)");
  EXPECT_EQ(toldAfter(0), "CallOnFinishedDic 1; intBuffer0=6");
  EXPECT_EQ(Vec2(thing.transform().localPosition()), Vec2(30, 40));
}

TEST_F(TweenBridges, EachStepIsReported) {
  run("B.TweenCallbackBridge.SetOnUpdate(f, 3, 5)");
  for (const float factor : {0.25f, 0.5f}) thing.get<TweenCallback>()->Sample(factor, false);
  EXPECT_EQ(toldAfter(0), "CallFloatDelegateDic 2; intBuffer0=5,5 intBuffer1=3,3 floatBuffer0=0.5,0.5");
  thing.get<TweenCallback>()->Sample(1, false);
  run("B.TweenCallbackBridge.SetOnUpdate(f, 3, -1) B.UITweenerBridge.Play(f, 3)");
  EXPECT_EQ(toldAfter(0.1f), "CallFloatDelegateDic 1; intBuffer0=0 intBuffer1=3 floatBuffer0=1") << "not the old id";
  EXPECT_EQ(toldAfter(0.1f), "");
}

TEST_F(TweenBridges, PartsAreFoundOrMissedAsEachFunctionHasIt) {
  const struct {
    const char *call, *result;
    bool logs;
  } cases[] = {
      {"TweenColorBridge.Begin(f, 1, 0, {0, 0, 0, 1}, {1, 0, 0, 1}, 0)", "nil"},
      {"TweenColorBridge.Begin(f, 1, 0, {0, 0, 0}, {1, 0, 0, 1}, 0)", "error"},
      {"TweenAlphaBridge.Begin(f, 9, 1, 0, 1, 0)", "nil", true},
      {"TweenAlphaBridge.Begin(f + 1, 0, 1, 0, 1, 0)", "nil"},
      {"TweenAlphaBridge.Begin(f + 1, 1, 1, 0, 1, 0)", "error"},
      {"TweenScaleBridge.GetFrom(f, 2)", "error"},
      {"TweenCallbackBridge.SetOnUpdate(f, 2, 1)", "error", true},
      {"ComponentBridge.IsComponentExist(f, 9)", "false"},
      {"ComponentBridge.IsObjectExist(f, -1)", "true"},
      {"ComponentBridge.IsPrefabBinderExist(f, 9)", "true"},
      {"ComponentBridge.GetPanelDeepth(f, 0)", "-1"},
      {"ComponentBridge.enabled(f, 9)", "error", true},
      {"ComponentBridge.enabledSet(f, 1, false, false)", "nil"},
      {"ComponentBridge.enabled(f, 4)", "true"},
      {"ComponentBridge.SetColliderEnable(f, 1, false)", "nil"},
      {"ComponentBridge.isActiveAndEnabled(f, 4)", "false"},
      {"BoxCollider2DQuickBridge.sizeSet(f, 4, 600, 600)", "nil"},
      {"BoxCollider2DQuickBridge.OverlapPoint(f, 4, 0.9, 0)", "true"},
      {"UIPlayAnimationBridge.SetResetOnPlay(f, 1, true)", "nil", true},
      {"UIPlayAnimationBridge.StopAnim(f, 5)", "error"},
      {"UISpriteAnimationBridge.ResetToBeginning(f, 1)", "nil"},
      {"UISpriteAnimationBridge.Play(f, 1)", "error"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(value(c.call), c.result) << c.call;
    EXPECT_EQ(!std::exchange(faults, "").empty(), c.logs) << c.call;
  }
  EXPECT_EQ(thing.get<UIWidget>()->color(), (Color{1, 0, 0, 1}));
}
