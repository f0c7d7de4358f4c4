/*
 * Builds the scene of a 2D map from its file and keeps engine objects for the near entities in
 * view. BuildTerrain has to come first: it sets the camera, the entities and the culler, without
 * which the frame methods return early. Update hands the camera's window to the culler, deletes
 * the objects of what left it and makes those of what came in. LateUpdate then moves the
 * background to the camera.
 */
#include "scene/flat/MapStrategy2D.h"

#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "platform/gfx/render/camera.h"
#include "render/RenderSingleton.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/flat/SceneObjects2D.h"

namespace client {

// Building and ending

bool MapStrategy2D::BuildTerrain(SceneCfgBase* sceneConfig) {
  const auto* file = static_cast<SceneCfg2D*>(sceneConfig);
  m_camera = RenderSingleton::Inst()->GetMainCamera();
  // Tiles are cut by these static values, so they have to be set before the first terrain object
  // is made.
  SceneSprite2D::Initialization(*file->m_sceneCutData);
  file->m_entityList->UpdateResourceID();
  file->m_farEntity->UpdateResourceID();
  file->m_background->UpdateResourceID();

  const EntityRecords& records = file->m_entityList->m_list;
  m_Entitys.reserve(records.size());
  // The layer info is read by the same index without a test; SceneCfg2D::CheckBlocks requires it
  // to be at least as long as the list.
  for (size_t i = 0; i < records.size(); ++i)
    m_Entitys.emplace_back(int32_t(i), records[i], file->m_staticInfo->m_entityInfo[i]);
  if (const BackgroundData2D& behind = *file->m_background; behind.m_background)
    m_backgroundEntity.emplace(-1, behind.m_background, behind.m_staticInfo);
  // The culler keeps a reference to the tree inside the file, so the file's quadtree must outlive
  // it.
  m_culler.emplace(file->m_quadTree->m_root, m_Entitys.size());
  file->m_cameraSetting->ApplySetting(*m_camera);
  RenderSingleton::Inst()->mapSetsCamera();
  return true;
}

void MapStrategy2D::BuildExtentedData() {
  if (m_backgroundEntity) CreateSceneEntity(*m_backgroundEntity);
  LateUpdate();
}

void MapStrategy2D::Destroy() {
  for (SceneEntity2D& entity : m_Entitys) DestroySceneEntity(entity);
  if (m_backgroundEntity) DestroySceneEntity(*m_backgroundEntity);
  m_culler.reset();
  m_Entitys.clear();
  m_backgroundEntity.reset();
  m_layer->Destroy();
  MapStrategy::Destroy();
}

// A frame

bool MapStrategy2D::Update(Vec3, float) {
  if (!m_culler || !m_camera) return false;
  m_culler->Update(SceneCuller2D::WindowOf(*m_camera));
  for (const uint16_t index : m_culler->gone()) DestroySceneEntity(m_Entitys[index]);
  // This also names what was seen before; CreateSceneEntity skips an entity that still has a
  // handle.
  for (const uint16_t index : m_culler->seen()) CreateSceneEntity(m_Entitys[index]);
  m_streamed = true;
  return true;
}

void MapStrategy2D::LateUpdate() {
  if (!m_culler || !m_camera) return;
  const Vec2 at(m_camera->transform().position());
  ObjectWrapper* background = m_backgroundEntity ? m_backgroundEntity->Object() : nullptr;
  if (background && Vec2(background->GetPos()) != at) background->SetPosXY(at.x, at.y);
}

void MapStrategy2D::eachObject(auto visit) const {
  if (!m_culler) return;
  for (const uint16_t index : m_culler->seen())
    if (const ObjectWrapper* object = m_Entitys[index].Object()) visit(*object);
  if (const ObjectWrapper* object = m_backgroundEntity ? m_backgroundEntity->Object() : nullptr) visit(*object);
}

float MapStrategy2D::GetLoadPercent() {
  if (!m_culler || (!m_streamed && !m_Entitys.empty())) return 0;
  m_nTotalEntity = m_nLoadedEntity = 0;
  eachObject([this](const ObjectWrapper& object) {
    ++m_nTotalEntity;
    // Of 4 objects with 2 inited and 1 failed, 3 count, which gives 0.75; a view without objects
    // gives 1.
    m_nLoadedEntity += object.IsInited() || object.IsLoadFailed();
  });
  return m_nTotalEntity < 1 ? 1 : float(m_nLoadedEntity) / float(m_nTotalEntity);
}

std::vector<SceneObject*> MapStrategy2D::GetAllActiveObj() const {
  std::vector<SceneObject*> nodes;
  eachObject([&](const ObjectWrapper& object) {
    if (object.GetObject()) nodes.push_back(object.GetObject());
  });
  return nodes;
}

// The objects of entities

void MapStrategy2D::CreateSceneEntity(SceneEntity2D& entity) {
  ObjectBaseInfo& record = *entity.m_info;
  if (entity.m_handle || record.m_uResID == 0) return;
  // uMiniDivW goes above the lower 16 bits, uMiniDivH into them: 3 and 2 give 196610.
  record.m_uUserData1 = (m_mapcsv->uMiniDivW << 16) + m_mapcsv->uMiniDivH;
  record.m_worldType = eWorldType::eTrueWorld;
  record.m_eCulllayer = eCullLayerDefine::eCL_SceneModel;
  // This may run after the call below has returned, and it uses this map; DeleteObject removes it
  // from an object that goes first.
  const auto _OnModelLoaded = [this](EngineObject& made, uint32_t, const Value&) {
    m_layer->SetParent(static_cast<ObjectWrapper&>(made));
  };
  entity.m_handle = ObjectSingleton::Inst()->_CreateBaseObject(_OnModelLoaded, record.Clone());
  entity.ResetObjectWrapper();
  // A refused entity is tried again by each Update that sees it, but warned about once.
  if (!entity.m_handle && !std::exchange(entity.m_refused, true))
    LDebug::Warning("CreateEntity Fail index:", entity.m_index);
}

void MapStrategy2D::DestroySceneEntity(SceneEntity2D& entity) {
  if (ObjectWrapper* object = entity.Object()) SceneLayer2D::DeleteObject(*object);
  entity.m_handle = 0;
}

}  // namespace client
