/*
 * Queues engine reports through CallBackManager and checks what the Lua side receives. Queued
 * kinds wait until deliver() runs one update pass, which makes one script call per kind and passes
 * the reports as parallel columns such as intBuffer0. Touch, move-end and list-complete reports
 * call the script at once. The Scripts fixture supplies the Lua host: start() brings up the
 * scripts, and notes() returns what they wrote down and empties it.
 */
#include "engine/lua/CallBackManager.h"
#include "tests/engine/scripts.h"

using namespace client;
using M = CallBackManager;

namespace {
void deliver() { M::Inst()->SingletonUpdate(0, 0); }
}  // namespace

// Every kind, in the order of delivery, with the columns that it writes.
TEST_F(Scripts, EveryKindOfReport) {
  // Queued before start(), so the first pass finds no script to call. The report must survive that
  // pass and then arrive exactly once.
  M::CallOnFinished(1);
  deliver();  // the scripts are not there: it waits
  start();
  deliver();
  EXPECT_EQ(notes(), "CallOnFinishedDic 1; intBuffer0=1");
  deliver();
  EXPECT_EQ(notes(), "");

  const auto location = [] {
    auto record = CommonRecyclePool::Inst().GetElementVoInRecyclePool();
    record->_uElementCombineID = 5;
    record->_uHandleID = 6;
    return record;
  };
  // Two reports of one kind share this record, and both still read 5 and 6. It may therefore be
  // reset only after the whole kind has been read.
  const auto hit = location();
  // The ids run down from 28 to 1 while the expected text rises from 1 to 28, so delivery follows
  // the order of kinds, not of calls. Inside one kind the order of calls is kept, as 2,3 for the
  // two attacks shows.
  M::CallOnMutilTouchStationary(28, 1, 2, 3);
  M::CallOnMutilTouchMove(27, 1, 2, 3, 4, 5);
  M::CallOnMutilTouchOne(26, 1, 2, 3);
  M::CallOnMutilTouchOneEnd(25, 1);
  M::CallOnMutilTouchEnd(24, 2);
  M::CallOnVoiceDelegate(23, VoiceDelegateVo());
  M::CallStringDelegate(22, "done");
  // Above 2147483647, the largest signed 32-bit number, so the value arrives unchanged only
  // through an unsigned column.
  M::CallOnInitedDisplayObject(21, 4000000000u);
  M::CallOnDragingNotification(20, {1, 2}, {3, 4});
  M::CallOnDragFinishedNotification(19);
  M::CallOnDragStartNotification(18);
  // Arrays of one kind are laid end to end: intBuffer1 holds the lengths 3,0,2 and intBuffer2 the
  // elements 1,2,3,4,5. The empty array still counts as a report.
  M::CallIntArrComplete(17, IntArrVo{.value0 = {1, 2, 3}});
  M::CallIntArrComplete(17, IntArrVo());
  M::CallIntArrComplete(17, IntArrVo{.value0 = {4, 5}});
  M::CallOnLoadComplete(16, LoadCompleteVo{.value0 = {4, 5}});
  M::CallOnEngineSoundPlayEnd(15, 7);
  M::CallTabSelectHandler(14, 2);
  M::CallEventCallback(13);
  M::CallOnFinished(12);
  M::CallKeyCodeDelegate(11, KeyCodeDelegateVo{.value0 = 1, .value1 = 2});
  M::CallObjectDelegate(10, ObjectDelegateVo{.value0 = 1, .value1 = 2});
  M::CallFloat2Delegate(9, Float2DelegateVo{.value1 = 1.5f, .value2 = 2.5f});
  M::CallFloatDelegate(8, FloatDelegateVo{.value0 = 1, .value1 = 0.5f});
  M::CallBoolDelegate(7, BoolDelegateVo{.value0 = 1, .value1 = true});
  M::CallOnPlayCombineCom(6, {5, 6});
  M::CallOnElementConfigTime(5, {.value0 = 1, .value1 = location(), .value2 = 2, .value3 = 4});
  M::CallOnElementBeAttacked(4, {.value0 = 1, .value1 = hit, .value2 = 2, .value3 = 4});
  M::CallOnElementBeAttacked(4, {.value0 = 1, .value1 = hit, .value2 = 3, .value3 = 4});
  M::CallOnAEventEnd(3);
  M::CallItemInit(IntParamTwoVo{2, 3, 4});
  M::CallVoidDelegate(1, VoidDelegateVo{.value0 = 2, .value1 = 3});
  deliver();
  EXPECT_EQ(notes(),
            "CallVoidDelegateList 1; intBuffer0=1 intBuffer1=2 intBuffer2=3; "
            "CallParam2Dic 1; intBuffer0=2 intBuffer1=3 intBuffer2=4; "
            "CallOnAEventEndDic 1; intBuffer0=3; "
            "CallOnElementBeAttackedDic 2; intBuffer0=4,4 intBuffer1=5,5 intBuffer2=2,3 intBuffer3=4,4 "
            "uintBuffer0=1,1 uintBuffer1=6,6; "
            "CallOnElementConfigTimeDic 1; intBuffer0=5 intBuffer1=5 intBuffer2=2 intBuffer3=4 "
            "uintBuffer0=1 uintBuffer1=6; "
            "CallOnPlayCombineComDic 1; intBuffer0=6 intBuffer1=5 uintBuffer0=6; "
            "CallBoolDelegateDic 1; intBuffer0=7 intBuffer1=1 boolBuffer0=true; "
            "CallFloatDelegateDic 1; intBuffer0=8 intBuffer1=1 floatBuffer0=0.5; "
            "CallFloat2DelegateDic 1; intBuffer0=9 floatBuffer0=1.5 floatBuffer1=2.5; "
            "CallObjectDelegateDic 1; intBuffer0=10 intBuffer1=1 intBuffer2=2; "
            "CallKeyCodeDelegateDic 1; intBuffer0=11 intBuffer1=1 intBuffer2=2; "
            "CallOnFinishedDic 1; intBuffer0=12; "
            "CallEventCallbackDic 1; intBuffer0=13; "
            "CallTabSelectHandlerDic 1; intBuffer0=14 intBuffer1=2; "
            "CallOnEngineSoundPlayEndDic 1; intBuffer0=15 intBuffer1=7; "
            "CallLoadCompleteDic 1; intBuffer0=16 intBuffer1=2 intBuffer2=4,5; "
            "CallIntArrDic 3; intBuffer0=17,17,17 intBuffer1=3,0,2 intBuffer2=1,2,3,4,5; "
            "CallOnDragStartNotificationDic 1; intBuffer0=18; "
            "CallOnDragFinishedNotificationDic 1; intBuffer0=19; "
            "CallOnDragingNotification 1; intBuffer0=20 floatBuffer0=1,2 floatBuffer1=3,4; "
            "CallOnInitedDisplayObjectDic 1; intBuffer0=21 uintBuffer0=4000000000; "
            "CallStringDelegateList 1; intBuffer0=22 stringBuffer0=done; "
            "CallOnVoiceDelegateList 1; intBuffer0=23; "
            "CallOnMutilTouchEndList 1; intBuffer0=24 intBuffer1=2; "
            "CallOnMutilTouchOneEndList 1; intBuffer0=25 intBuffer1=1; "
            "CallOnMutilTouchList 1; intBuffer0=26 intBuffer1=1 floatBuffer0=2 floatBuffer1=3; "
            "CallOnMutilTouchMoveList 1; intBuffer0=27 intBuffer1=1 floatBuffer0=2 floatBuffer1=3 "
            "floatBuffer2=4 floatBuffer3=5; "
            "CallOnMutilTouchStationaryList 1; intBuffer0=28 intBuffer1=1 floatBuffer0=2 floatBuffer1=3");
  EXPECT_EQ(hit->_uHandleID, 0u) << "it went back to its pool";
}

TEST_F(Scripts, ReportsAtOnce) {
  start();
  M::CallOnTouch(1, OnTouchVo{.m_handle = 2,
                              .m_uData = 3,
                              .m_strDebug = "x",
                              .m_iFingerId = 4,
                              .m_iOutCollideFingerID = 5,
                              .m_touchEvent = 6,
                              .value3 = 7,
                              .value4 = 8});
  M::CallOnMoveEnd(1, {2, 3, 4});
  // With this handler the call below notes "1 2 6 1": the id, two elements, the second of them,
  // and the end mark.
  run("LuaCallBackMgr.CallListLoadComplete = function(id, list, last) note(id, #list, list[2], last) end");
  M::CallOnListLoadComplete(1, {.callbackId = 9, .value0 = {5, 6}, .end = 1});
  // Reading the notes empties them, so the text is kept for both checks. Of the touch call only
  // the first 29 characters and the last two values are compared.
  const std::string all = notes();
  EXPECT_EQ(all.substr(0, 29), "ForceCallOnTouch 1 2 3 x 3 4 ");
  EXPECT_NE(all.find(" 7 8; CallOnMoveEndDicWithOutDelay 1 2 3 4; 1 2 6 1"), std::string::npos) << all;
}

TEST_F(Scripts, AThousandReportsAreOneCall) {
  start();
  run("calls = 0 LuaCallBackMgr.CallFloatDelegateDic = function(n) calls = calls + 1 note(n) end");
  // One record for all of them: it is read when it is delivered.
  const auto step = std::make_shared<FloatDelegateVo>();
  for (int i = 0; i < 1000; ++i) M::CallFloatDelegate(7, step);
  // Changed after all thousand were queued, yet the first and the last entry read 0.5. The queue
  // holds the shared record and not a copy of its values.
  step->value1 = 0.5f;
  deliver();
  run("local c = LuaCallBackMgr.CallOnTouchDic_floatBuffer0 note(calls, #c, c[1], c[1000])");
  EXPECT_EQ(notes(), "1000; 1 1000 0.5 0.5");
}

TEST_F(Scripts, AFailingKindLosesItsOwnReportsAndDelaysTheLaterOnesByAPass) {
  start();
  run(R"(
    LuaCallBackMgr.CallOnFinishedDic = function()
      CallBackAgain()
      error 'bad callback'
    end
  )");
  // Queues reports from inside a running delivery: one of a kind that comes after the failing one
  // and one of a kind that comes before it. Both have to wait for the next pass.
  struct Again {
    static int call(lua_State*) {
      M::CallStringDelegate(3, "later kind");
      M::CallBoolDelegate(4, BoolDelegateVo());
      return 0;
    }
  };
  lua_register(host.lua()->core().main, "CallBackAgain", &Again::call);
  M::CallOnFinished(1);
  M::CallEventCallback(2);
  // The error ends this pass, so report 2 stays queued behind it. Report 1 is dropped and not
  // tried again, otherwise the next pass would throw too.
  EXPECT_THROW(deliver(), Error);
  EXPECT_EQ(notes(), "");
  deliver();
  EXPECT_EQ(notes(),
            "CallBoolDelegateDic 1; intBuffer0=4 intBuffer1=0 boolBuffer0=false; CallEventCallbackDic 1; "
            "intBuffer0=2; CallStringDelegateList 1; intBuffer0=3 stringBuffer0=later kind");

  // One that fails in each pass doesn't keep them back for ever, and another that fails, too, is told as well.
  run("LuaCallBackMgr.CallStringDelegateList = function() error 'so is this one' end");
  M::CallEventCallback(5);
  M::CallStringDelegate(6, "");
  // The first pass fails before it reaches reports 5 and 6. The second fails again at the same
  // kind but goes on to them: 5 arrives, and 6 runs into its own error.
  for (const char* delivered : {"", "CallEventCallbackDic 1; intBuffer0=5"}) {
    run("LuaCallBackMgr.CallOnFinishedDic = function() error 'bad callback' end");
    M::CallOnFinished(1);
    EXPECT_THROW(deliver(), Error);
    EXPECT_EQ(notes(), delivered);
  }
  EXPECT_NE(faults.find("so is this one"), faults.npos);

  // Who arrives is told of although somebody else's "ready" fails.
  run("LuaCallBackMgr.CallOnInitedDisplayObjectDic = error LuaCallBackMgr.CallOnMoveEndDicWithOutDelay = note");
  // Lua's own error function is the handler here, so it raises whatever it is given. No deliver()
  // follows: the move-end has to arrive at once, and no exception may leave either call.
  M::CallOnInitedDisplayObject(7, 1);
  M::CallOnMoveEnd(8, {2, 3, 4});
  EXPECT_EQ(notes(), "8 2 3 4");
}
