// TerrainAreaEffectManager: which areas of the current map are open to the player. Ways avoid the locked ones.
#pragma once

#include <array>

#include "core/frame/Singleton.h"

namespace client {

class TerrainAreaEffectManager : public SingletonOf<TerrainAreaEffectManager> {
 public:
  static constexpr uint32_t cMaxAreaCount = 128;
  TerrainAreaEffectManager()
      : SingletonOf(true, eSingletonInitDeclare::eTerrainAreaEffectManager,
                    eSingletonDeclare::eTerrainAreaEffectManager) {}

  // A bit for each area, set when it is open.
  void SetAreaStates(uint32_t state0, uint32_t state1, uint32_t state2, uint32_t state3) {
    mAreaStates = {state0, state1, state2, state3};
  }
  void SetAreaState(int32_t areaIdx, bool bOpen, bool, bool) {
    if (uint32_t(areaIdx) < cMaxAreaCount && bOpen == GetAreaIsLock(areaIdx))
      mAreaStates[size_t(areaIdx >> 5)] ^= 1u << (areaIdx & 31);
  }
  bool GetAreaIsLock(int32_t areaIdx) const {
    return uint32_t(areaIdx) < cMaxAreaCount && !(mAreaStates[size_t(areaIdx >> 5)] >> (areaIdx & 31) & 1);
  }
  // Opens all.
  void Clear() { mAreaStates.fill(~0u); }

  void InitSingleton() override {}
  void UnInitSingleton() override {}

 private:
  std::array<uint32_t, 4> mAreaStates{~0u, ~0u, ~0u, ~0u};
};

}  // namespace client
