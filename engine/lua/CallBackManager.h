// CallBackManager: reports events to the scripts under the callback ids that they registered.
//
//   CallBackManager::CallOnFinished(id);
//   CallBackManager::CallBoolDelegate(id, BoolDelegateVo{.value0 = componentId, .value1 = pressed});
//   auto step = std::make_shared<FloatDelegateVo>();      // or one record for many reports
//   step->value1 = 0.5f;
//   CallBackManager::CallFloatDelegate(id, step);
//
// Reports wait for the next logic frame; then the scripts get all of one kind with one call of a function of their
// table LuaCallBackMgr, which is given their number. The values stand in tables that all kinds share, a column for each
// field: LuaCallBackMgr.CallOnTouchDic_intBuffer0 holds the callback ids, the next whole number _intBuffer1, the first
// float _floatBuffer0. A column is never cleared. Main thread only.
#pragma once

#include <string>

#include "core/frame/Singleton.h"
#include "engine/lua/CallBackRecords.h"

namespace client {

// A record, by value or shared.
template <class R>
struct Reported : std::shared_ptr<R> {
  Reported(R record) : std::shared_ptr<R>(std::make_shared<R>(std::move(record))) {}
  Reported(std::shared_ptr<R> record) : std::shared_ptr<R>(std::move(record)) {}
};

class CallBackManager : public Singleton {
 public:
  // Made by the first call. Once the scripts are loaded, it is to be registered with the frame.
  static CallBackManager* Inst();

  // Widgets.
  static void CallVoidDelegate(int32_t id, Reported<VoidDelegateVo> vo);
  static void CallBoolDelegate(int32_t id, Reported<BoolDelegateVo> vo);
  static void CallFloatDelegate(int32_t id, Reported<FloatDelegateVo> vo);
  static void CallFloat2Delegate(int32_t id, Reported<Float2DelegateVo> vo);
  static void CallObjectDelegate(int32_t id, Reported<ObjectDelegateVo> vo);
  static void CallKeyCodeDelegate(int32_t id, Reported<KeyCodeDelegateVo> vo);
  static void CallEventCallback(int32_t id);
  static void CallTabSelectHandler(int32_t id, int32_t value0);
  static void CallItemInit(Reported<IntParamTwoVo> vo);  // under the record's own callbackId
  static void CallOnDragStartNotification(int32_t id);
  static void CallOnDragFinishedNotification(int32_t id);
  static void CallOnDragingNotification(int32_t id, Vec2 value0, Vec2 value1);

  // Loading, and everything else that ends.
  static void CallOnFinished(int32_t id);
  static void CallStringDelegate(int32_t id, const std::string& param);
  static void CallOnLoadComplete(int32_t id, Reported<LoadCompleteVo> vo);
  // Those that still wait under this id; the scripts won't hear of them.
  static std::vector<std::shared_ptr<LoadCompleteVo>> TakeBackLoadComplete(int32_t id);
  static void CallIntArrComplete(int32_t id, Reported<IntArrVo> vo);
  static void CallOnInitedDisplayObject(int32_t id, uint32_t displayHandle);
  static void CallOnEngineSoundPlayEnd(int32_t id, int32_t soundHandle);
  static void CallOnVoiceDelegate(int32_t id, Reported<VoiceDelegateVo> vo);

  // Effect combines. The record's value1 goes back to its pool with the delivery.
  static void CallOnAEventEnd(int32_t id);
  static void CallOnElementBeAttacked(int32_t id, const OnElementBeAttackedVo& vo);
  static void CallOnElementConfigTime(int32_t id, const OnElementConfigTimeVo& vo);
  static void CallOnPlayCombineCom(int32_t id, const ElementCombineLocationData& location);

  // Fingers: their number, or one of them and where it is.
  static void CallOnMutilTouchEnd(int32_t id, int32_t count);
  static void CallOnMutilTouchOneEnd(int32_t id, int32_t finger);
  static void CallOnMutilTouchOne(int32_t id, int32_t finger, float x, float y);
  static void CallOnMutilTouchMove(int32_t id, int32_t finger, float fromX, float fromY, float toX, float toY);
  static void CallOnMutilTouchStationary(int32_t id, int32_t finger, float x, float y);

  // These three call the scripts at once; their errors reach the caller.
  static void CallOnTouch(int32_t id, const OnTouchVo& vo);
  static void CallOnListLoadComplete(int32_t id, const ListLoadCompleteVo& vo);
  static void CallOnMoveEnd(int32_t id, Vec3 value0);

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  void SingletonUpdate(float fTime, float fDTime) override { ExecuteAction(); }
  // Delivers what waits. A kind whose function fails loses these reports, with an error in the log. What the scripts'
  // functions cause goes out in the same pass when its kind comes later, else in the next.
  void ExecuteAction();

 private:
  CallBackManager();
};

}  // namespace client
