/*
 * Runs the streaming of a 3D map. BuildTerrain turns the file's records into near and far
 * entities, makes the far ones that suit the device at once and gives the near ones to a culler,
 * which calls _CreateSceneEntity and _DeleteSceneEntity. Update first waits for lightmaps and
 * grass, and only then lets the culler look. Each object made is counted and stays in m_loading
 * until it is ready; _OnModelLoaded gives it its place and light, and _OnModelDestroy undoes these
 * and the count. Destroy takes it all down while the entities still exist.
 */
#include "scene/streaming/MapStrategy3D.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/transform.h"
#include "platform/registry/types.h"
#include "render/RenderSingleton.h"
#include "render/post/PostEffectSingleton.h"
#include "scene/SceneSingleton.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/blocks/QuadTreeDataBlock.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/SceneMergeBlock.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/lights/LightMapTextures.h"
#include "scene/merging/DynamicMergeManager.h"
#include "scene/streaming/SceneObject3D.h"

namespace client {

// The objects of all scenes lie below one root while they are shown, and below another while they wait in a cache.
static void putBelowRoot(const ObjectWrapper& object, bool shown) {
  static Ref<SceneObject> roots[2];
  Ref<SceneObject>& root = roots[shown];
  if (!object.GetObject()) return;
  if (!root) {
    root = SceneObject::make(shown ? "SceneModels" : "SceneBuffer");
    root->keepAcrossScenes();
    root->setActive(shown);
  }
  object.GetObject()->transform().setParent(&root->transform(), Transform::Keep::Local);
}

// Building and ending

bool MapStrategy3D::BuildTerrain(SceneCfgBase* sceneConfig) {
  auto* file = dynamic_cast<SceneCfg3D*>(sceneConfig);
  // After a build m_scenecfg is set, and this refuses another until Destroy has emptied it.
  if (m_released || m_scenecfg) return false;
  if (!file) LDebug::Error("无法划分场景，资源为null");
  if (!file || file->m_loadError) return false;
  m_scenecfg = file;
  m_extendTotalEntity = 3;  // lightmaps, grass, and the first look at the quadtree

  DynamicLoadControl::Initialization();
  DynamicMergeManager::Initialization(*file->m_sceneMergeData);
  m_lighting.emplace(*file);

  file->m_entityList->RebuildLightmapTree();
  // From here on the entities must not move: m_loading, the callbacks and isNear go by their
  // addresses, so neither list may grow before Destroy clears it.
  m_listentitys = toEntities(file->m_entityList->GetListEntity(), file->m_staticInfoData->m_entityInfo, false);
  m_listFarEntitys = toEntities(file->m_farEntityList->GetListEntity(), file->m_staticInfoData->m_farEntityInfo, true);
  for (SceneEntity& entity : m_listFarEntitys) {
    // The culler is given only the near list, so this is where far objects are made; Destroy
    // deletes them.
    if (entity.m_qualityLevel > GlobalConfig::GetDeviceLevel()) continue;
    DynamicLoadControl::Update();  // nobody would ask again for one that has to wait
    _CreateSceneEntity(entity.m_index, true, entity);
  }
  m_culler.emplace(file->m_quadTreeData->m_root, m_listentitys, bind<&MapStrategy3D::_CreateSceneEntity>(this),
                   bind<&MapStrategy3D::_DeleteSceneEntity>(this));

  if (!file->m_plantData->IsRead()) LDebug::Warning("the scene file tells nothing of grass; map ", m_mapcsv->nMapID);
  file->m_eventTriggerData->LoadUpReferencePointer(m_listentitys, m_listFarEntitys);
  file->m_eventTriggerData->Reset();
  // Until this callback has run, Update doesn't get as far as the culler.
  LightMapTextures::Initialization(*file->m_lightMapData, [this] { m_lightMapLoaded = true; });
  file->m_interactiveData->Enable();
  file->m_postEffectData->ApplyPostEffectSetting();
  ObjectSingleton::Inst()->ApplyShadowSetting(file->m_sceneShadowData->m_shadowDirection,
                                              m_mapcsv->iMapShadowState == 0);
  return true;
}

std::vector<SceneEntity> MapStrategy3D::toEntities(const EntityRecords& records,
                                                   const std::vector<SceneEntityStaticInfo>& infos, bool far) const {
  std::vector<SceneEntity> entities;
  entities.reserve(records.size());
  for (const auto& record : records) {
    // The place in the list becomes the entity's index, which also finds its static info; an
    // entity beyond the end of `infos` gets a default one.
    const size_t index = entities.size();
    // Width in the upper 16 bits, height in the lower: 32 by 16 gives 2097168. A height of 65536
    // or more would spill into the width.
    record->m_uUserData1 = (m_mapcsv->uMiniDivW << 16) + m_mapcsv->uMiniDivH;
    record->m_eCulllayer = eCullLayerDefine::eCL_SceneModel;
    record->m_bStatic = true;
    record->m_worldType = eWorldType::eTrueWorld;
    record->m_strName = std::to_string(index) + "_" + record->m_strName;
    if (far && record->m_uResID == 0) LDebug::Error("Can not find resource by name: ", record->m_strName);
    entities.emplace_back(int32_t(index), record, index < infos.size() ? infos[index] : SceneEntityStaticInfo());
  }
  return entities;
}

void MapStrategy3D::Destroy() {
  // Emptied first, so a second call goes straight to the base class, and Update finds nothing to
  // run.
  if (SceneCfg3D* file = std::exchange(m_scenecfg, nullptr)) {
    for (auto* entities : {&m_listentitys, &m_listFarEntitys})
      for (SceneEntity& entity : *entities) _DeleteSceneEntity(entity);
    // What points at entities lets go of them before the lists are cleared: the objects' callbacks
    // above, the triggers here, the culler below.
    file->m_eventTriggerData->LoadUpReferencePointer({}, {});
    file->m_interactiveData->Disable();
    if (PostEffectSingleton* post = PostEffectSingleton::Inst()) post->EndMapValues();
    m_culler.reset();
    m_listentitys.clear();
    m_listFarEntitys.clear();
    m_grass.Clear();
    m_lighting.reset();
    DynamicMergeManager::Release();
    LightMapTextures::Release();
  }
  MapStrategy::Destroy();
}

// A frame

bool MapStrategy3D::Update(Vec3 focus, float) {
  if (!m_scenecfg) return false;
  m_lighting->Update();
  countLoaded();
  if (!m_lightMapLoaded || !m_plantLoaded) {
    _UpdateExtendedResource();
    return false;
  }
  if (m_unseen == 0 && m_loading.empty()) DynamicLoadControl::OnSceneLoaded();
  for (auto& [index, checker] : m_lightProcess) checker.Update();
  m_culler->Update(!ObjectSingleton::Inst()->picking().EnableLookAndPick());
  // GetLoadPercent stays at 0 until this has come down to 0.
  m_unseen = std::max(m_unseen - 1, 0);
  // A story's camera may look at another place.
  const Camera* camera = RenderSingleton::Inst()->GetCurActiveSceneCamera();
  const bool isOwn = !camera || camera == RenderSingleton::Inst()->GetMainCamera();
  m_grass.Update(isOwn ? focus : camera->transform().position());
  m_scenecfg->m_eventTriggerData->Update(focus);
  return true;
}

void MapStrategy3D::_UpdateExtendedResource() {
  LightMapTextures::Update();
  const auto& plants = m_scenecfg->m_plantData;
  // Grass waits until no object is loading any more. ApplySceneGrass runs once, while Plant is
  // asked again at each call until it reports the end.
  if (m_plantLoaded || !m_loading.empty() || !plants->IsPrepared()) return;
  if (!std::exchange(m_planting, true)) m_grass.ApplySceneGrass(plants, m_mapcsv->iSize_W, m_mapcsv->iSize_H);
  m_plantLoaded = m_grass.Plant();
}

void MapStrategy3D::countLoaded() {
  // A failed or vanished object counts as done, so that it can't hold the percentage back for
  // good.
  std::erase_if(m_loading, [](const SceneEntity* entity) {
    const ObjectWrapper* object = entity->Object();
    return !object || object->IsInited() || object->IsLoadFailed();
  });
  m_nLoadedEntity = m_nTotalEntity - int32_t(m_loading.size());
  // Three flags worth 1 each, against the 3 in m_extendTotalEntity; with lightmaps and grass ready
  // but the first look still to come this is 2.
  m_extendLoadedEntity = m_lightMapLoaded + m_plantLoaded + (m_unseen == 0);
}

float MapStrategy3D::GetLoadPercent() {
  if (m_unseen > 0) return 0;  // how much there is to load isn't known yet
  countLoaded();
  const float percent = MapStrategy::GetLoadPercent();
  if (percent >= 1) DynamicLoadControl::OnSceneLoaded();
  return percent;
}

void MapStrategy3D::ExpectLeap() {
  m_unseen = 3;  // the next two looks are still those of the old place
  DynamicLoadControl::Initialization();
}

std::vector<SceneObject*> MapStrategy3D::GetAllActiveObj() const {
  std::vector<SceneObject*> nodes;
  for (const auto* entities : {&m_listentitys, &m_listFarEntitys})
    for (const SceneEntity& entity : *entities)
      if (const ObjectWrapper* object = entity.Object(); object && object->GetObject())
        nodes.push_back(object->GetObject());
  return nodes;
}

// The objects of entities

bool MapStrategy3D::_CreateSceneEntity(int32_t index, bool show, SceneEntity& entity) {
  // An object that exists is only shown or hidden; hiding never makes one. False means that a
  // wanted object wasn't made.
  if (ObjectWrapper* object = entity.Object()) object->SetVisible(show);
  if (entity.m_handle || !show) return true;
  // Once refused, an entity isn't tried again, so the error below is logged once and not at every
  // look.
  if (entity.m_refused || !DynamicLoadControl::allowCreate()) return false;

  const ObjectBaseInfo& record = *entity.m_info;
  entity.m_handle = ObjectSingleton::Inst()->_CreateBaseObject(
      [this, &entity](EngineObject& made, uint32_t, const Value&) {
        _OnModelLoaded(entity, static_cast<ObjectWrapper&>(made));
      },
      entity.GetCloneInfo());
  ObjectWrapper* object = entity.Object();
  if (!object) {
    entity.m_refused = true;
    LDebug::Error("CreateSceneEntity Fail:" + std::to_string(index) + " " +
                  std::string(enumOf<eObjectType>().text(record.m_eObjectType)) + " " + record.m_strName);
    return false;
  }
  // An object can also end without _DeleteSceneEntity; this keeps the count, m_loading and the
  // handle right then.
  object->AddDestroyNotify(
      [this, &entity](EngineObject& ending) { _OnModelDestroy(entity, static_cast<ObjectWrapper&>(ending)); });
  // The ground can't wait behind a wood. Merged groups are large: once the map is seen, they come a few in a frame.
  const bool isGroup = entity.m_mergeData && entity.m_mergeData->m_mergedGroup != eMergeKind::eStaticMesh;
  object->SetImportObjectWrapper(!isGroup || m_unseen > 0);
  if (record.m_bNeedDelay) object->SetDelay(float(record.m_nDelayMin), float(record.m_nDelayMax));
  m_loading.push_back(&entity);
  ++m_nTotalEntity;
  ++DynamicLoadControl::s_loaded;
  m_scenecfg->m_eventTriggerData->OnObjectMade(entity);
  return true;
}

bool MapStrategy3D::_DeleteSceneEntity(SceneEntity& entity) {
  ObjectWrapper* object = entity.Object();
  if (!object) return true;
  // The deletion may be put off until this scene is gone.
  object->RemoveNotify();
  // Both callbacks hold `this` and the entity, so neither may outlive them. Without them nobody
  // reports the end, hence the call by hand below; the removal also keeps the count from going
  // down twice.
  object->RemoveDestroyNotify(nullptr);
  _OnModelDestroy(entity, *object);
  // _OnModelDestroy has set the entity's handle to 0, so the object's own is used.
  ObjectSingleton::Inst()->_DeleteObject(object->GetObjectHandle(), true, true);
  return true;
}

// Both lists count from 0, so far entity 3 and near entity 3 share an index; only the address
// tells them apart.
bool MapStrategy3D::isNear(const SceneEntity& entity) const {
  return size_t(entity.m_index) < m_listentitys.size() && &m_listentitys[size_t(entity.m_index)] == &entity;
}

void MapStrategy3D::_OnModelLoaded(SceneEntity& entity, ObjectWrapper& object) {
  putBelowRoot(object, true);
  // Light data and m_lightProcess go by near indexes; a far entity would take those of a stranger.
  LightMapInfoCollection* lit = isNear(entity) ? m_scenecfg->m_entityList->GetLightMapData(entity.m_index) : nullptr;
  if (!lit || !object.GetObject()) return;
  lit->ApplySetting(*object.GetObject());
  SceneLightInnerChecker checker;
  if (const auto* merged = dynamic_cast<SceneMergedObject*>(&object))
    checker.StartWithMerged(*merged->refrence()->m_renderer);
  else
    checker.StartRelease(lit->m_lightInfo);
  m_lightProcess.set(entity.m_index, std::move(checker));
}

void MapStrategy3D::_OnModelDestroy(SceneEntity& entity, ObjectWrapper& object) {
  // Other kinds share their caches with figures and effects, which must not wake below a root that is switched off.
  if (object.GetObjectType() == eObjectType::eSceneObject3D)
    putBelowRoot(object, false);
  else if (object.GetObject())
    object.GetObject()->transform().setParent(nullptr, Transform::Keep::Local);
  // Its next place has a light of its own, or none. Only what is merged comes back to its old one.
  if (isNear(entity)) {
    if (object.GetObject() && !entity.m_mergeData) LightMapTextures::Unbind(*object.GetObject());
    if (const SceneLightInnerChecker* checker = m_lightProcess.find(entity.m_index)) checker->GoDark();
    m_lightProcess.erase(entity.m_index);
  }
  // It may end while still loading; Destroy clears the lists soon after, and a pointer left in
  // m_loading would dangle.
  std::erase(m_loading, &entity);
  // With 0 here a later look can make the object anew.
  entity.m_handle = 0;
  --m_nTotalEntity;
}

}  // namespace client
