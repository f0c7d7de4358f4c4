#include "scene/maps/SceneSingleton3D.h"

#include "scene/maps/MapManager.h"
#include "scene/maps/SceneCfgResource.h"

namespace client {

namespace {

class MapManager3D final : public MapManager {
  std::shared_ptr<Map> _CreateMap() override { return std::make_shared<Map>(); }
};

}  // namespace

std::unique_ptr<SceneSingleton> SceneSingletonLoader::CreateSceneSingleton() {
  return std::make_unique<SceneSingleton3D>();
}

std::unique_ptr<MapManager> SceneSingleton3D::_CreateMapManager() { return std::make_unique<MapManager3D>(); }

void SceneSingleton3D::InitObjectFactroy() { SceneCfgResource::Register(); }

}  // namespace client
