// TerrainAreaEffectManager: the manager of what areas of the ground look like.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class TerrainAreaEffectManager : public SingletonOf<TerrainAreaEffectManager> {
 public:
  TerrainAreaEffectManager()
      : SingletonOf(true, eSingletonInitDeclare::eTerrainAreaEffectManager,
                    eSingletonDeclare::eTerrainAreaEffectManager) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
