// The facade's part in changing the map.
#include "core/LDebug.h"
#include "core/config/RenderConfig.h"
#include "engine/EngineBridge.h"
#include "engine/lua/EventMgr.h"
#include "objects/ObjectSingleton.h"
#include "platform/gfx/text/font.h"
#include "render/RenderSingleton.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "scene/maps/Map3D.h"
#include "scene/maps/MapCsv.h"
#include "scene/maps/SceneSingleton3D.h"
#include "scene/paths/Path3D.h"

namespace client {

void EngineBridge::makeScene() {
  // GoToMap and Go lend this object out as a raw pointer, so it is made first, and both need
  // makeScene to have run.
  m_mapLoadProcess = std::make_unique<LoadProcess>();
  m_managers.push_back(SceneSingletonLoader::CreateSceneSingleton());
  SceneSingleton::Inst()->m_onSceneFailed.add([](int32_t mapId) {
    // The event manager may be absent when a load fails, and then no event is raised.
    if (EventMgr* events = EventMgr::Inst()) events->RaiseEventInt(eGlobalEvent::MapLoadFailed, mapId);
  });
}

LoadProcess& EngineBridge::GoToMap(int32_t uSceneID, Vec3 vPosition) {
  Font::growEarly();  // on the loading screen
  SceneSingleton::Inst()->Go(uSceneID, m_mapLoadProcess.get(), vPosition);
  RenderSingleton::Inst()->SetLookAtPos(vPosition);
  ObjectSingleton::Inst()->DisplayObjectPosDirty();
  // The reference is to the one object kept here, so a later GoToMap or Go works on the same
  // process the caller may still be holding.
  return *m_mapLoadProcess;
}

// Starts from a value-initialised position and, unlike GoToMap, neither moves the camera nor marks
// the displays dirty here.
bool EngineBridge::Go(int32_t uMapID) { return SceneSingleton::Inst()->Go(uMapID, m_mapLoadProcess.get(), {}); }

bool EngineBridge::HasResourceBySceneId(int32_t sceneId) {
  const MapRow row = MapCsv::Find(sceneId);
  // A map without a row gives false before its resource ID is read.
  return row && ResourceSingleton::Inst()->HasResource(row->uSceneCfgResID);
}

void EngineBridge::SetHeadLight(uint32_t displayObjectHandler, bool bOpen) {
  const SceneSingleton3D* scene = SceneSingleton3D::Inst3D();
  if (!scene || !scene->GetCurMap()) return LDebug::Error("头顶灯光只支持3D场景");
  scene->SetDisplayObjectHeadLight(displayObjectHandler, bOpen);
}

void EngineBridge::ToggleDrawBlock() {
  const std::shared_ptr<Path3D> paths = Map3D::CurrentPaths();
  if (!paths) return;
  // Both overlays get the one height found at world (0, 0).
  const float floor = SceneSingleton::Inst()->GetHeightWorld(0, 0);
  paths->ToggleDrawBlock(floor);
  paths->ToggleDrawDyBlock(floor);
}

void EngineBridge::ScaleViewPort(float, float) {
  // The arguments are ignored, as the size comes from RenderConfig, and without the orthographic
  // view nothing happens.
  if (!RenderConfig::UseOrtho) return;
  SceneSingleton::Inst()->OnReSize(float(RenderConfig::Width), float(RenderConfig::Height));
  RenderSingleton::Inst()->UpdateConfig();
  ObjectSingleton::Inst()->OnMapScaleChange();
}

}  // namespace client
