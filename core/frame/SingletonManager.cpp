#include "core/frame/SingletonManager.h"

#include <algorithm>

#include "core/GF.h"
#include "core/Hooks.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/containers/ContainerDebug.h"
#include "core/pools/BitFactory.h"
#include "core/pools/PoolManager.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "platform/app/frame_times.h"
#include "platform/app/screen.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

namespace {

// Behind those with an equal number, so that they keep the order in which they came.
void insertSorted(std::vector<Singleton*>& list, Singleton* sing, int32_t (Singleton::*number)() const) {
  const auto at = std::upper_bound(list.begin(), list.end(), sing, [number](const Singleton* a, const Singleton* b) {
    return (a->*number)() < (b->*number)();
  });
  list.insert(at, sing);
}

}  // namespace

SingletonManager::SingletonManager() = default;
SingletonManager::~SingletonManager() = default;

bool SingletonManager::RegSingleton(Singleton* sing) {
  if (!sing) return false;
  for (const Singleton* other : s_Singletons)
    if (other->SingletonType() == sing->SingletonType()) return false;
  insertSorted(s_Singletons, sing, &Singleton::SingletonType);
  insertSorted(s_UpdateSingletons, sing, &Singleton::SingletonUpdateType);
  return true;
}

void SingletonManager::_UnRegSingleton(Singleton* sing) {
  std::erase(s_Singletons, sing);
  std::erase(s_UpdateSingletons, sing);
  std::erase(m_started, sing);
}

void SingletonManager::UnRegSingleton(Singleton* s) {
  s->UnInitSingleton();
  _UnRegSingleton(s);
}

void SingletonManager::InitSingleton() {
  if (!m_pools) m_pools = std::make_unique<PoolManager>();
  RegSingleton(m_pools.get());
  const std::vector<Singleton*> all = s_Singletons;  // managers may come and go meanwhile
  for (auto sing = all.rbegin(); sing != all.rend(); ++sing) {
    if (!std::ranges::count(s_Singletons, *sing) || std::ranges::count(m_started, *sing)) continue;
    (*sing)->InitSingleton();
    m_started.push_back(*sing);
  }
  if (m_bits) return;
  if (CsvWrapperManager* tables = CsvWrapperManager::Inst(); tables && GlobalConfig::s_EngineMode == 0)
    tables->AddCSVCreate(eAllCSV::eShaderIndex, "shaderindex", ShaderindexCsv::CreateCSV);
  m_bits = std::make_unique<BitFactory>();
  RegSingleton(m_bits.get());
  m_started.push_back(m_bits.get());
}

// The list and its length are read anew at each step: a manager may register or remove others.
template <class F>
void SingletonManager::each(const std::vector<Singleton*>& list, F&& call) {
  for (size_t i = 0; i < list.size(); ++i) {
    const int32_t number = list[i]->SingletonType();
    try {
      call(*list[i]);
    } catch (const std::exception& e) {
      logException("manager " + toText(number), e);
    }
  }
}

void SingletonManager::UnInitSingleton() {
  ContainerDebug::Destroy();
  s_UpdateSingletons.clear();
  _UnRegSingleton(m_pools.get());
  const std::vector<Singleton*> all(s_Singletons.rbegin(), s_Singletons.rend());
  s_Singletons.clear();
  m_started.clear();
  each(all, [quitting = hooks().isQuitGame()](Singleton& sing) {
    if (!quitting || sing.IsNeedCleanup()) sing.UnInitSingleton();
  });
  m_bits.reset();
  m_pools.reset();  // last, because the others give their records back
}

template <class R, class... P, class... A>
void SingletonManager::phase(R (Singleton::*call)(P...), A... arguments) {
  each(s_UpdateSingletons, [&](Singleton& sing) {
    if (!sing.IsAutoUpdate(m_bLogicUpdate)) return;
    const TimedPart part(typeid(sing).name());
    (sing.*call)(arguments...);
  });
}

template <class... P, class... A>
void SingletonManager::tell(void (Singleton::*call)(P...), A... arguments) {
  each(s_Singletons, [&](Singleton& sing) { (sing.*call)(arguments...); });
}

void SingletonManager::OnFrame() {
  GlobalConfig::_UpdateTime();
  if (RenderConfig::IsSizeChanged()) OnReSize(float(screenWidth()), float(screenHeight()));

  const float time = GlobalConfig::Time(), dTime = GlobalConfig::DTime();
  m_fLogicFrameTime += dTime;
  m_bLogicUpdate = !GlobalConfig::s_bUseHalfLogicFrame;
  // A little less than two frames, so that every second one is a logic frame even when frames come unevenly. Scripts
  // may set all this to anything: a wrong value counts no longer than it stays.
  // The very first frame takes no time and is none.
  if (dTime != 0 &&
      !(m_fLogicFrameTime <= std::max(1.9f * GlobalConfig::OneFrameTime(), GlobalConfig::s_fMinFrameTime))) {
    m_fLogicFrameTime = 0;
    m_bLogicUpdate = true;
  }

  const auto scripts = [&](const auto& update) {
    const TimedPart part("the scripts' updates");
    if (GlobalConfig::s_UseLuaScript) try {
        update(GF::Timer(), time, dTime);
      } catch (const std::exception& e) {
        logException("the scripts' update", e);
      }
  };
  phase(&Singleton::QuestIOData, time, dTime);
  Singleton::s_CurFrameState = 0;
  phase(&Singleton::UpdateForCreate, time, dTime);
  scripts(hooks().luaUpdatePre);
  Singleton::s_CurFrameState = 1;
  phase(&Singleton::SingletonUpdate, time, dTime);
  scripts(hooks().luaUpdate);
  phase(&Singleton::UpdateForDestroy, time, dTime);
}

void SingletonManager::LateUpdate() {
  Singleton::s_CurFrameState = 2;
  phase(&Singleton::WaitForSync, GlobalConfig::Time(), GlobalConfig::DTime());
  phase(&Singleton::PrepareRender);
}

void SingletonManager::OnEndFrame() {
  each(s_UpdateSingletons, [](Singleton& sing) {
    const float rest = GlobalConfig::OneFrameRestTime();
    if (rest > 0) sing.OnRestTime(rest);
  });
}

void SingletonManager::OnFrameTimeOut() {
  each(s_UpdateSingletons, [](Singleton& sing) { sing.OnFrameTimeOut(); });
}

void SingletonManager::OnReSize(float w, float h) {
  RenderConfig::OnSize(w, h);
  tell(&Singleton::OnReSize, w, h);
}

void SingletonManager::OnEngineInitedAndProLoadResLoaded() { tell(&Singleton::OnEngineInitedAndProLoadResLoaded); }
void SingletonManager::OnEngineQualityLevelChange(int32_t qlevel) {
  tell(&Singleton::OnEngineQualityLevelChange, qlevel);
}
void SingletonManager::PauseSingleton(bool pauseStatus) { tell(&Singleton::PauseSingleton, pauseStatus); }
void SingletonManager::FocusSingleton(bool hasFocus) { tell(&Singleton::FocusSingleton, hasFocus); }
void SingletonManager::OnDeviceReCreate(Stage3DProxy* stage) { tell(&Singleton::OnDeviceReCreate, stage); }
void SingletonManager::OnLowMemoryCallback() {
  LDebug::Log("OnLowMemoryCallback", "", "", 2);
  tell(&Singleton::OnLowMemoryCallback);
}

}  // namespace client
