/*
 * Fits the scene singleton out for 3D games: its map manager makes Map3D objects, and its start-up
 * registers the scene file resource and the factories for terrain and scene objects. Because the
 * maps come from that manager, the current one can be cast to Map3D without a check at run time. A
 * subclass that makes another kind of map would break those casts.
 */
#include "scene/maps/SceneSingleton3D.h"

#include "components/picking/PhysicsWorld.h"
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "objects/ObjectSingleton.h"
#include "scene/maps/Map3D.h"
#include "scene/maps/MapManager.h"
#include "scene/maps/SceneCfgResource.h"
#include "scene/streaming/SceneObject3D.h"
#include "scene/streaming/ScreenSceneObject.h"

namespace client {

namespace {

class MapManager3D final : public MapManager {
  std::shared_ptr<Map> _CreateMap() override { return std::make_shared<Map3D>(); }
};

}  // namespace

std::unique_ptr<MapManager> SceneSingleton3D::_CreateMapManager() { return std::make_unique<MapManager3D>(); }

void SceneSingleton3D::InitObjectFactroy() {
  SceneCfgResource::Register();
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  objects.AddObjectFactory(std::make_unique<TerrainObjectFactory>());
  objects.AddObjectFactory(std::make_unique<SceneObjectFactory>());
  objects.AddObjectFactory(std::make_unique<SceneObjectFactory3D>());
}

void SceneSingleton3D::InitPhysicsWorld() {
  SceneSingleton::InitPhysicsWorld();
  // The current map is looked up at each call, so a change of map needs no new function here;
  // without a map the answer is null.
  PhysicsWorld::s_GetHeightMap = [this] {
    return GetCurMap() ? static_cast<Map3D*>(GetCurMap())->GetHeightMap() : nullptr;
  };
}

void SceneSingleton3D::OnEngineInitedAndProLoadResLoaded() { SCENE_LIGHT_GLOBAL_DATA::Init(); }

void SceneSingleton3D::UnInitSingleton() {
  SceneSingleton::UnInitSingleton();
  // The object singleton may already be gone at this point, and then there is nothing to remove
  // from.
  if (ObjectSingleton* objects = ObjectSingleton::Inst()) {
    objects->RemoveObjectFactory(eObjectType::eTerrainObject);
    objects->RemoveObjectFactory(eObjectType::eSceneObject);
  }
}

void SceneSingleton3D::SetDisplayObjectHeadLight(uint32_t handle, bool on) const {
  if (GetCurMap()) static_cast<Map3D*>(GetCurMap())->SetDisplayObjectHeadLight(handle, on);
}

}  // namespace client
