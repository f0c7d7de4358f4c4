// Singleton: base of every manager. The frame loop calls what a manager overrides; what it leaves out does nothing.
//
//   class SoundSingleton : public SingletonOf<SoundSingleton> {
//    public:
//     SoundSingleton() : SingletonOf(true, eSingletonInitDeclare::eSoundSinleton, eSingletonDeclare::eSoundSinleton) {}
//     void InitSingleton() override;
//     void UnInitSingleton() override;
//   };
//   SoundSingleton::Inst()->...   // none before it is made and after it is gone
#pragma once

#include <cstdint>

#include "core/Errors.h"
#include "core/frame/SingletonNumbers.h"

namespace client {

class Stage3DProxy;

class Singleton {
 public:
  // The part of the frame that runs: 0 create, 1 update, 2 late.
  static inline int32_t s_CurFrameState = 0;

  // The update number orders the phases of a frame, the type number start, exit and announcements.
  Singleton(bool bAutoUpdate, int32_t eup, int32_t eType)
      : m_bAutoUpdate(bAutoUpdate),
        m_bLogicSingleton(eup >= eSingletonInitDeclare::eOutBegne && eup <= eSingletonInitDeclare::eOutEnd),
        m_eType(eType),
        m_eUpdateType(eup) {}
  virtual ~Singleton() = default;
  Singleton(const Singleton&) = delete;
  Singleton& operator=(const Singleton&) = delete;

  int32_t SingletonType() const { return m_eType; }
  int32_t SingletonUpdateType() const { return m_eUpdateType; }
  float FrameTimeOutTime() const { return 4; }

  // Whether the phases run for it in this frame; asked before each. Logic managers run on logic frames only.
  virtual bool IsAutoUpdate(bool bLogic) { return m_bAutoUpdate && (bLogic || !m_bLogicSingleton); }

  // Start and exit. Every manager has its own.
  virtual void InitSingleton() { throw AbstractMethodError(); }
  virtual void UnInitSingleton() { throw AbstractMethodError(); }
  // False: stays as it is when the player quits the game.
  virtual bool IsNeedCleanup() { return true; }

  // The phases of a frame in their order, with the engine's time and scaled delta in seconds.
  virtual void QuestIOData(float fTime, float fDTime) {}
  virtual void UpdateForCreate(float fTime, float fDTime) {}
  virtual void SingletonUpdate(float fTime, float fDTime) {}
  virtual void UpdateForDestroy(float fTime, float fDTime) {}
  virtual bool WaitForSync(float fTime, float fDTime) { return false; }
  virtual void PrepareRender() {}
  virtual void OnRestTime(float fRestTime) {}  // seconds that are left of the frame

  // Announcements.
  virtual void OnFrameTimeOut() {}
  virtual void OnCanStartRender() {}
  virtual void OnEngineQualityLevelChange(int32_t uNewLevel) {}  // 0 to 2
  virtual void OnEngineInitedAndProLoadResLoaded() {}
  virtual void OnReSize(float w, float h) {}
  virtual void PauseSingleton(bool pauseStatus) {}
  virtual void FocusSingleton(bool hasFocus) {}
  virtual void OnDeviceReCreate(Stage3DProxy* stage) {}
  virtual void OnLowMemoryCallback() {}

 protected:
  bool m_bAutoUpdate;

 private:
  const bool m_bLogicSingleton;
  const int32_t m_eType, m_eUpdateType;
};

// Gives a manager class its one instance: the last that was made.
template <class T>
class SingletonOf : public Singleton {
 public:
  static T* Inst() { return static_cast<T*>(s_Inst); }

 protected:
  SingletonOf(bool bAutoUpdate, int32_t eup, int32_t eType) : Singleton(bAutoUpdate, eup, eType) { s_Inst = this; }
  ~SingletonOf() override {
    if (s_Inst == this) s_Inst = nullptr;
  }

 private:
  static inline SingletonOf* s_Inst = nullptr;
};

}  // namespace client
