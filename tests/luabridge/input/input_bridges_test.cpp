// From the player's finger to the scripts.
#include "app/Global.h"
#include "app/phone/SafeAreaUtils.h"
#include "core/frame/CallTimer.h"
#include "core/frame/IntervalTimer.h"
#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "luabridge/world/PickResultBridge.h"
#include "objects/ObjectSingleton.h"
#include "platform/base/geometry.h"
#include "platform/io/file.h"
#include "render/RenderSingleton.h"
#include "tests/engine/scripts.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/events/Joystick.h"
#include "ui/sprites/UISprite.h"

using namespace client;

namespace {

// One view, 1: part 1 is a button in the middle, 2 a knob beside it, 3 the camera.
struct InputBridges : Scripts, TouchStage {
  // The button covers x from -200 to 200 and y from -100 to 100. The tests depend on this: a touch
  // at y 200 passes over it and meets the world.
  SceneObject &button = box("button", {}, 0, {400, 200}), &knob = box("knob", {300, 0});

  InputBridges() {
    start();
    UiDirectory& ui = uiDirectory();
    // These hooks answer for the views in place of real ones. View 1 is the only one that exists;
    // parts 1 and 2 are found as nodes and part 3 as a component.
    ui.exists = [](int32_t id) { return id == 1; };
    ui.root = [this](int32_t id) { return id == 1 ? &root : nullptr; };
    ui.node = [this](int32_t, int32_t id) { return id == 1 ? &button : id == 2 ? &knob : nullptr; };
    ui.component = [this](int32_t, int32_t id) -> Component* { return id == 3 ? camera : nullptr; };
    run("Listener, M = luaBridge.UIBridge.UIEventListenerBridge, luaBridge.manager");
    frames();
  }
  // What the scripts hear in a logic frame.
  std::string told() {
    // The timers tick first, so what they queue in this step is handed to Lua by the ExecuteAction
    // that follows.
    IntervalTimer::Inst()->SingletonUpdate(float(gameTime()), kStep);
    CallBackManager::Inst()->ExecuteAction();
    return notes();
  }
};

}  // namespace

TEST_F(InputBridges, SavingAFileMakesNoFolders) {
  // The process id keeps runs at the same time from sharing a folder name.
  const std::string folder = testing::TempDir() + "no-such-folder-" + std::to_string(getpid());
  EXPECT_EQ(value("Listener.SaveFileToProject('" + folder + "/a.txt', 'text')"), "error");
  EXPECT_FALSE(folderExists(folder));
}

TEST_F(InputBridges, ATapIsReportedUnderTheLatestIds) {
  // Click is registered twice, and the later id, 5, replaces 4. The phases are registered out of
  // order on purpose.
  run(R"(Listener.RegistonClick(1, 1, 4) Listener.RegistonClick(1, 1, 5) Listener.RegistonAfterClick(1, 1, 7)
         Listener.RegistonBeforeClick(1, 1, 6) Listener.RegistOnPress(1, 1, 8))");
  tap({10, 0});
  // intBuffer0 holds the callback ids in the order of the phases: 6 before, 5 for the click, 7
  // after. The press handler is called twice, with true on the way down and false on the way up.
  EXPECT_EQ(told(),
            "CallVoidDelegateList 3; intBuffer0=6,5,7 intBuffer1=1,1,1 intBuffer2=1,1,1; "
            "CallBoolDelegateDic 2; intBuffer0=8,8 intBuffer1=1,1 boolBuffer0=true,false");
  run("Listener.Clear(1, 1) Listener.OnClick(1, 1)");
  EXPECT_EQ(told(), "CallVoidDelegateList 1; intBuffer0=5 intBuffer1=1 intBuffer2=1") << "the click outlasts Clear";
  // The id is taken when the click is raised and not when it is delivered, so registering 9 before
  // told() doesn't change this entry.
  run("Listener.OnClick(1, 1) Listener.RegistonClick(1, 1, 9)");
  EXPECT_EQ(told(), "CallVoidDelegateList 1; intBuffer0=5 intBuffer1=1 intBuffer2=1") << "what was there to be clicked";
  tap({5, 0});
  EXPECT_EQ(Vec2(Global::lastClickPosition), UICamera::lastClickPosition()) << "where scripts open what belongs there";
  // Drops what the tap at 5 has queued, so that the last check sees only its own tap.
  told();
  // The handlers 6 and 7 went with Clear, so without these two nothing is left to report.
  run("Listener.RemoveonClick(1, 1, 0) Listener.RegistOnPress(1, 1, 8) Listener.RemoveOnPress(1, 1, 8)");
  tap({10, 0});
  EXPECT_EQ(told(), "");
}

TEST_F(InputBridges, ScriptsRaiseEventsAndHearOfButtons) {
  run(R"(Listener.setButtonClickFun(9) Listener.RegistonSubmit(1, 2, 3) Listener.RegistonScroll(1, 2, 4)
         Listener.OnSubmit(1, 2) Listener.CallonScroll(1, 2, 2, 0.5) Listener.CallonScroll(1, 2, 1, 0.25)
         Listener.setButtonClickFun(0))");
  // intBuffer1 is the part and intBuffer2 the view, the reverse of the order in which scripts pass
  // them. Of the two scrolls only the one of 0.5 makes an entry.
  EXPECT_EQ(told(),
            "CallVoidDelegateList 1; intBuffer0=3 intBuffer1=2 intBuffer2=1; "
            "CallFloatDelegateDic 1; intBuffer0=4 intBuffer1=2 floatBuffer0=0.5; "
            "CallFloat2DelegateDic 1; intBuffer0=9 floatBuffer0=1 floatBuffer1=0");
  EXPECT_EQ(value("Listener.RegistonClick(1, -5, 1)"), "nil") << "the root";
  // An unknown view is an error that writes no fault, while an unknown part of a known view writes
  // one, too.
  EXPECT_EQ(value("Listener.RegistonClick(2, 1, 1)"), "error");
  EXPECT_EQ(faults, "");
  EXPECT_EQ(value("Listener.RegistonClick(1, 9, 1)"), "error");
  EXPECT_EQ(faults, "can not find component 1 9\n");
}

TEST_F(InputBridges, TheCameraIsTunedAndAsked) {
  // Part 3 is the camera. The first number set is a threshold of 5 or less, so the move of 6 below
  // is enough to start a drag.
  run("Camera = luaBridge.UIBridge.UICameraBridge Camera.touchDragThresholdSet(1, 3, 5) Camera.ProcessTouch(1, 3, "
      "true, true)");
  down({});
  move({6, 0});
  EXPECT_EQ(heard(), "button.press(1) button.select(1) button.start button.over(button) button.drag(6)");
  // Stage places count from the middle of a screen of 800 by 600, events from its corner: 400 + 6
  // is 406.
  EXPECT_EQ(value("Camera.isOverUI() and Camera.lastEventPosition().x"), "406");
  // The corner of the screen is -400, -300 on the stage, where neither box reaches.
  EXPECT_EQ(value("Camera._Raycast(0, 0, 0)"), "false");
  // Registrations add up: two less one leaves one, so the call is noted once.
  run("Camera.RegistOnHover(5) Camera.RegistOnHover(5) Camera.RemoveOnHover(5) Camera.CallOnHover(3, true)");
  EXPECT_EQ(notes(), "CallBoolDelegate 5 3 true");
}

TEST_F(InputBridges, FingersOnTheWorldAreReported) {
  RenderSingleton render;
  ObjectSingleton objects;
  render.InitSingleton();
  // InitLuaTable comes after the global table is set, so that the calls from C++ find the one that
  // takes notes. Move handler 2 is added twice and still makes one entry below, unlike the hover
  // handler of the camera.
  run(R"(local T = M.TouchBridgeManager
         T.AddMutilTouchHandler(1) T.AddMutilTouchMoveHandler(2) T.AddMutilTouchMoveHandler(2) T.AddMutilTouchEndHandler(3)
         LuaDisplayBridgeManager = noting 'Pick'  CsCallLuaMgr.InitLuaTable()
         LuaCallBackMgr.ForceCallOnTouch = function(id, _, _, name, kind, _, _, finger, _, at) note(id, name, kind, finger, at.x) end
         handle = M.TouchStateBridgeManager.AutoRegTouchState(7, 3, 'walk', -1))");
  down({0, 200});
  move({5, 200});
  up({5, 200});
  // Read with notes() and not told(): the touch state calls Lua directly, without waiting for the
  // queue. 405 is 400 + 5, where the finger was lifted.
  EXPECT_EQ(notes(), "Pick.InstSaveNullResultData; 7 walk 3 0 405") << "at once";
  // The queue has an order of its own: end, begin, move. The move entry carries both the old
  // place, 400 and 500, and the new one, 405 and 500.
  EXPECT_EQ(told(),
            "CallOnMutilTouchEndList 1; intBuffer0=3 intBuffer1=1; "
            "CallOnMutilTouchList 1; intBuffer0=1 intBuffer1=0 floatBuffer0=400 floatBuffer1=500; "
            "CallOnMutilTouchMoveList 1; intBuffer0=2 intBuffer1=0 floatBuffer0=400 floatBuffer1=500 floatBuffer2=405 "
            "floatBuffer3=500");
  // One point each for down, move and up.
  EXPECT_EQ(value("#M.TouchBridgeManager.GetFingerIDkPathPots(0)"), "3");
  EXPECT_EQ(value("M.TouchBridgeManager.GetFingerIDkPathPots(10)"), "error");
  // Id 7 is taken, and another kind or name doesn't make it free.
  EXPECT_EQ(value("M.TouchStateBridgeManager.AutoRegTouchState(7, 6, 'twice', -1)"), "error");

  // Two chests, and something that scripts don't know.
  objects.picking().AddPickFunction([](PickResultCollection& met) {
    // Id 0 makes a result with an empty Value. The list for scripts leaves it out and holds 21 and
    // 22, while the single result names 22.
    for (const int32_t id : {21, 0, 22})
      met.Add(std::make_shared<PickResult>(PickResult{
          id ? Value(std::make_shared<PickResultBridge>(PickResultBridge{.handleId = id})) : Value(), 0, id}));
  });
  run("function LuaDisplayBridgeManager.InstSavePickResultList(_, handles) note(unpack(handles)) end");
  tap({0, 200});
  EXPECT_EQ(notes(), "Pick.InstSavePickResultData 0 22 0 0 0 0 0; 21 22; 7 walk 3 0 400");
  told();
  render.UnInitSingleton();
}

TEST_F(InputBridges, TheScriptsOwnMapKeepsWhatTheyPutIn) {
  run("Listener.lisDic.bag = {'sword'} table.insert(Listener.lisDic.bag, 'staff')");
  // The insert works on what the map gives back, so 'staff' is found only if that is the table
  // that was put in and not a copy.
  EXPECT_EQ(value("Listener.lisDic.bag[2]"), "staff");
}

TEST_F(InputBridges, ANodeIsDraggedInStepsWithinItsLimits) {
  const auto place = [&] { return Vec2(knob.transform().localPosition()); };
  // Part 1 is the handle, part 2 the node that moves, and 5 the callback. The limits are left,
  // bottom, right and top: 2^31 leaves x free, and y stays within -20 and 20.
  run("Drag = M.DragBridgeManager id = Drag.RegDrag({1, 1, 1, 2, 5, 0}, {2^31, -20, 2^31, 20})");
  EXPECT_EQ(value("luaBridge.EngineBridge.CommonBridge.ReflectCallInstObj(Drag.DragDic[id], 'callbackId')"), "5");
  EXPECT_EQ(value("Drag.RegDrag({1, 9, 1, 2, 5, 0}, {0, 0, 0, 0})"), "error");
  EXPECT_EQ(value("Drag.DragDic[id + 1] and Drag.UpdateDragDic(id, Drag.DragDic[id])"), "nil");
  down({0.5f, 0.5f});
  run("Drag.StartDrag(1, 1)");
  // A move of 9 is too short to be reported, in this frame or the next.
  move({9.5f, 0.5f});
  EXPECT_EQ(told() + told(), "");
  move({-49.5f, 60.5f});
  EXPECT_EQ(told(), "CallVoidDelegateList 1; intBuffer0=5 intBuffer1=0 intBuffer2=0") << "one loop, not two";
  // The whole way counts from where the finger went down: 300 - 50 is 250. It went up by 60, which
  // the limit cuts to 20.
  EXPECT_EQ(place(), Vec2(250, 20));
  for (int x = -200; x < 200; x += 17) {
    // The old drag has to end before the finger goes to its next start, or the knob would take
    // part in that move, too.
    run("Drag.DoEndDragHandler()");
    move({x, 0});
    run("Drag.StartDrag(1, 1)");
    // Read after StartDrag, so a knob that jumps when it is taken hold of would show up as a wrong
    // difference below.
    const float from = place().x;
    move({x + 10, 0});
    EXPECT_EQ(place().x, from + 10) << "from " << x;
  }

  // The finger is still down, so only Clear can be what keeps the knob in place.
  run("Drag.Clear()");
  const Vec2 rest = place();
  move({100, 0});
  told();
  EXPECT_EQ(place(), rest);
  EXPECT_EQ(value("Drag.currentDragIdx + Drag.loopId"), "0");
}

TEST_F(InputBridges, AFigureTurnsADegreeAPixel) {
  // GetDirection gives 45.5 only if it is asked for the id being dragged. Ten to the left adds 10,
  // and the script receives a whole number, 55. Any other id would start from 0.
  run(R"(Turn = M.RoleRotateBridgeManager
         RoleRotateMgr = {GetDirection = function(id) return Turn.currentDragIdx == id and 45.5 or 0 end,
                          InstRotate = function(_, to) note(to) end}
         CsCallLuaMgr.InitLuaTable()
         id = Turn.RegDrag(1, 1, 0))");
  down({});
  move({-10, 0});
  // Three frames and a single note: a finger at rest sends nothing more.
  EXPECT_EQ(told() + told() + told(), "55");
  run("Turn.UnregDrag(id)");
  move({-20, 0});
  EXPECT_EQ(told(), "");
}

TEST_F(InputBridges, AFigureTurnsWithTheFingerThatHasTakenItUntilThatLifts) {
  // InstRotate stores the angle and GetDirection returns it, so each new drag starts from where
  // the last one ended.
  run(R"(to = 0
         RoleRotateMgr = {GetDirection = function() return to end, InstRotate = function(_, angle) to = angle end}
         CsCallLuaMgr.InitLuaTable()
         M.RoleRotateBridgeManager.RegDrag(1, 1, 0))");
  const auto turn = [&] { return value("to"); };
  down({-300, 200}, 0);  // a thumb
  // Finger 0 is beside the button, so the figure belongs to finger 1, the first one to touch it.
  down({}, 1);
  move({-20, 0}, 1);
  EXPECT_EQ(turn(), "20");
  move({-250, 200}, 0);
  EXPECT_EQ(turn(), "20");
  // The finger lifts 10 beyond its last move, and that way still counts: 20 becomes 30.
  up({-30, 0}, 1);
  down({-300, -200}, 1);
  frames();
  up({-300, -200}, 1);
  EXPECT_EQ(turn(), "30") << "a tap beside it turns nothing";
  // From 10 to -10 is a way of 20, added to the 30 that is there.
  down({10, 0}, 1);
  move({-10, 0}, 1);
  EXPECT_EQ(turn(), "50") << "it goes on from there";
  run("M.RoleRotateBridgeManager.DoEndDragHandler()");
}

TEST_F(InputBridges, ADialTellsHowFarItHasToTurnAndEndsWithItsTarget) {
  // The knob, part 2, is the target. The function replaces the one that takes notes, rounds each
  // angle to the nearest whole number and removes the entry from both buffers, so that nothing is
  // left for the next call.
  run(R"(Dial = M.RoundRotateBridgeManager id = Dial.RegDrag(1, 1, 1, 2, 100, false, 5, 6, 7)
         LuaCallBackMgr.CallFloat2DelegateDic = function(count)
           for _ = 1, count do
             note(math.floor(table.remove(LuaCallBackMgr.CallOnTouchDic_floatBuffer0) + 0.5))
             table.remove(LuaCallBackMgr.CallOnTouchDic_floatBuffer1)
           end
         end)");
  down({-50, 0});
  move({0, 0});
  // Callback 6 marks the start of the drag; 7 comes at its end, further down.
  EXPECT_EQ(told(), "CallVoidDelegateList 1; intBuffer0=6 intBuffer1=0 intBuffer2=0");
  // The knob stays at 10 degrees through the loop, so the turns told lead to 30, -120 and 180.
  knob.transform().setLocalEuler({0, 0, 10});
  for (const auto& [x, turn] : {std::pair{50, "20"}, {-150, "-130"}, {250, "170"}}) {
    move({x / 2, 0});
    move({x, 0});
    EXPECT_EQ(told(), turn) << "a script that adds what it is told needs it once";
  }
  // Nobody lifts the finger: losing its target is what ends the drag.
  destroyNow(&knob);
  frames();
  EXPECT_EQ(told(), "CallVoidDelegateList 1; intBuffer0=7 intBuffer1=0 intBuffer2=0");
  EXPECT_EQ(value("Dial.UnregDrag(id)") + value("Dial.UnregDrag(id)"), "nilerror");
}

TEST_F(InputBridges, TheStickFollowsItsFingerAndRestsOutOfView) {
  run("Stick = luaBridge.joystick.JoystickBridge Stick.ClickBegin(1, 1, 0, 0) Stick.SetPos()");
  // No finger is -1 and no direction is 0, which add up to -1.
  EXPECT_EQ(value("Stick.GetCurFingerId() + Stick.GetMoveDir().x"), "-1") << "there is none yet";
  auto& stick = PlumeTools::AddChild_Plume<Joystick>(&root);
  stick.texArea = &PlumeTools::AddWidget<UISprite>(stick.owner());
  stick.texTouch = &PlumeTools::AddWidget<UISprite>(stick.owner());
  frames();
  SafeAreaUtils::ResetResolution();
  setResolution(int(kScreen.x), int(kScreen.y), false);
  EXPECT_EQ(value("Stick.GetCurFingerId()"), "0") << "a new one is finger 0's, until it is released";
  run("Stick.TouchDragProcess(100, 100, 0, 0)");
  EXPECT_EQ(value("Stick.IsDraging()"), "true");
  run("Stick.ResetIfRelease(0)");
  EXPECT_EQ(value("Stick.GetCurFingerId()"), "-1");
  // Two taps come first, because a release has to leave the stick free for the next ClickBegin.
  run("Stick.ClickBegin(100, 100, 0, 2) Stick.ResetIfRelease(2)");  // a tap
  run("Stick.ClickBegin(100, 100, 0, 2) Stick.ResetIfRelease(2)");
  // Finger 2 holds the stick, so the last call, from finger 1, must not move it.
  run("Stick.ClickBegin(100, 100, 0, 2) Stick.TouchDragProcess(200, 100, 0, 2) Stick.TouchDragProcess(0, 0, 0, 1)");
  // The stick goes to where the finger began: 100 on the screen is 100 - 400 on the stage. The
  // finger then moves on by 100, but the thumb stops at 40. An angle of 270 points to the right.
  EXPECT_NEAR(stick.transform().localPosition().x, -300, 0.01f);
  EXPECT_NEAR(stick.texTouch->transform().localPosition().x, 40, 0.01f);
  EXPECT_NEAR(eulerFromQuat(stick.texArea->transform().localRotation()).z, 270, 0.01f);
  EXPECT_EQ(value("('%.2f %.2f'):format(Stick.GetDirXY().x, Stick.GetMoveRate())"), "1.00 1.00");
  run("Stick.ClickBegin(200, 200, 0, 2) Stick.SetPos() Stick.TouchDragProcess(200, 200, 0, 2)");
  EXPECT_EQ(value("Stick.GetDirXY().x"), "0") << "back where it began";

  const auto minutesPass = [] {
    // The hook reports a great distance in time for four updates, and then the former one is put
    // back, so later timers run as before.
    const auto distance = std::exchange(client::hooks().timerDistance, [] { return 100000; });
    for (int i = 0; i < 4; ++i) CallTimer::SingletonUpdate(0, 0);
    client::hooks().timerDistance = distance;
  };
  // The finger is still on the stick, and as long as it is, no amount of time hides it.
  minutesPass();
  EXPECT_TRUE(stick.object().active());
  run("Stick.ResetIfRelease(2)");
  // The 'or' passes on to the thumb only when IsDraging is false, so one result checks both.
  EXPECT_EQ(value("Stick.IsDraging() or Stick.GetThumbX()"), "0");
  minutesPass();
  EXPECT_FALSE(stick.object().active());
}
