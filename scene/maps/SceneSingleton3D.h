// SceneSingleton3D: the scene singleton of 3D games.
#pragma once

#include "scene/SceneSingleton.h"

namespace client {

class SceneSingleton3D final : public SceneSingleton {
 protected:
  std::unique_ptr<MapManager> _CreateMapManager() override;
  void InitObjectFactroy() override;
};

}  // namespace client
