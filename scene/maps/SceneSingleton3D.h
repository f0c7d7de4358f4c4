// SceneSingleton3D: the scene singleton of 3D games.
#pragma once

#include "scene/SceneSingleton.h"

namespace client {

class SceneSingleton3D final : public SceneSingleton {
 public:
  // None in other games.
  static SceneSingleton3D* Inst3D() { return dynamic_cast<SceneSingleton3D*>(Inst()); }

  // See Map3D; does nothing without a map.
  void SetDisplayObjectHeadLight(uint32_t handle, bool on) const;

  void OnEngineInitedAndProLoadResLoaded() override;
  void UnInitSingleton() override;

 protected:
  std::unique_ptr<MapManager> _CreateMapManager() override;
  void InitObjectFactroy() override;
  void InitPhysicsWorld() override;
};

}  // namespace client
