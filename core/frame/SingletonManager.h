// SingletonManager: starts the managers, runs their phases each frame and ends them. The engine facade owns it.
//
//   manager.RegSingleton(&touches);    // all of them, then
//   manager.InitSingleton();           // once
//   manager.OnFrame();                 // each frame: ask for data, create, scripts, update, scripts, destroy
//   manager.LateUpdate();              // after the updates of all components: wait, prepare drawing
//   manager.OnEndFrame();              // what is left of the frame's time
//   manager.UnInitSingleton();         // at exit
//
// An error in a manager is logged and keeps no other from its turn; only one at the start reaches the caller. Main
// thread only.
#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <vector>

#include "core/frame/Singleton.h"

namespace client {

class BitFactory;
class PoolManager;

class SingletonManager {
 public:
  SingletonManager();
  ~SingletonManager();

  // False, and nothing changes, for nullptr and for a type number that is taken. The caller keeps owning the manager;
  // it must live until it is removed or all are ended.
  bool RegSingleton(Singleton* sing);
  // Removes it without ending it; one that isn't there is ignored.
  void _UnRegSingleton(Singleton* sing);
  // Ends and removes it.
  void UnRegSingleton(Singleton* s);

  // Starts all that are registered, from the highest type number down. One that is registered later is started by
  // whoever registers it, or by another call, which leaves alone those that it has started before.
  void InitSingleton();
  // Ends them in the same order, the pools last; one that fails doesn't keep the others from it. When the player quits,
  // those without need for it are left out.
  void UnInitSingleton();

  void OnFrame();
  void LateUpdate();
  void OnEndFrame();
  void OnFrameTimeOut();

  // Notices to all managers, by type number.
  void OnReSize(float w, float h);
  void OnEngineInitedAndProLoadResLoaded();
  void OnEngineQualityLevelChange(int32_t qlevel);
  void PauseSingleton(bool pauseStatus);
  void FocusSingleton(bool hasFocus);
  void OnDeviceReCreate(Stage3DProxy* stage);
  void OnLowMemoryCallback();

 private:
  template <class F>
  void each(const std::vector<Singleton*>& list, F&& call);
  template <class R, class... P, class... A>
  void phase(R (Singleton::*call)(P...), A... arguments);
  template <class... P, class... A>
  void tell(void (Singleton::*call)(P...), A... arguments);

  // The same managers, by type number and by update number.
  std::vector<Singleton*> s_Singletons, s_UpdateSingletons;
  std::vector<Singleton*> m_started;
  float m_fLogicFrameTime = std::numeric_limits<float>::infinity();  // since the last logic frame
  bool m_bLogicUpdate = false;                                       // this frame is one
  std::unique_ptr<PoolManager> m_pools;
  std::unique_ptr<BitFactory> m_bits;
};

}  // namespace client
