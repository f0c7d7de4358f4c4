/*
 * Fits the general scene singleton to 2D maps: it supplies the map manager, the object factories,
 * the camera for the focus and the cell test for physics. Calls about the current map are passed
 * on to it, and do nothing or return false or null while there is none.
 */
#include "scene/flat/SceneSingleton2D.h"

#include "components/picking/PhysicsWorld.h"
#include "objects/ObjectSingleton.h"
#include "render/RenderSingleton.h"
#include "scene/flat/Map2D.h"
#include "scene/flat/MapFocusHandler2D.h"
#include "scene/flat/SceneObjects2D.h"
#include "scene/flat/path/Path2D.h"
#include "scene/maps/MapManager.h"
#include "scene/maps/SceneCfgResource.h"

namespace client {

namespace {

class MapManager2D final : public MapManager {
  std::shared_ptr<Map> _CreateMap() override { return std::make_shared<Map2D>(); }
};

}  // namespace

std::unique_ptr<MapManager> SceneSingleton2D::_CreateMapManager() { return std::make_unique<MapManager2D>(); }
// The cast holds because MapManager2D creates no other kind of map.
Map2D* SceneSingleton2D::map() const { return static_cast<Map2D*>(GetCurMap()); }

void SceneSingleton2D::InitSingleton() {
  SceneSingleton::InitSingleton();
  // Until this is set, MapFocusHandler2D leaves its half window at zero.
  MapFocusHandler2D::SetCamera(RenderSingleton::Inst()->GetMainCamera());
}

void SceneSingleton2D::InitObjectFactroy() {
  SceneCfgResource::Register();
  addSceneFactories2D(*ObjectSingleton::Inst());
}

void SceneSingleton2D::InitPhysicsWorld() {
  SceneSingleton::InitPhysicsWorld();
  // Captures nothing and asks for the current paths at each call, so it stays valid when the map
  // changes. The shared pointer keeps them alive during the test; without paths, no two points
  // share a cell.
  PhysicsWorld::s_isOneCell = [](Vec2 a, Vec2 b) {
    const std::shared_ptr<Path2D> paths = Map2D::CurrentPaths();
    return paths && paths->grid().CellAt(a) == paths->grid().CellAt(b);
  };
}

void SceneSingleton2D::PrepareRender() {
  if (map()) map()->LateUpdate();
}

void SceneSingleton2D::OnReSize(float, float) {
  if (map()) MapFocusHandler2D::OnWindowResize();
}

bool SceneSingleton2D::GetTransparent(float x, float y) const { return map() && map()->GetTransparency(x, y); }

void SceneSingleton2D::SetTransparent(float x, float y, bool trans) const {
  if (map()) map()->SetTransparency(x, y, trans);
}

std::shared_ptr<SceneLayer2D> SceneSingleton2D::Layer() const { return map() ? map()->layer() : nullptr; }

}  // namespace client
