// Scene files for tests, filled as the packer fills them.
#pragma once

#include "objects/engine/ObjectBaseInfo.h"
#include "scene/blocks/EntityBlocks.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/blocks/QuadTreeDataBlock.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/blocks/SceneMergeBlock.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

// An entity of a model, with a leaf of its own below the root if it is a near one.
inline SceneEntityStaticInfo& addEntity(SceneCfg3D& file, int32_t resource, Vec3 at, bool far = false) {
  // The new record's index is the list's length before it is added, so the leaf must be made
  // before emplace_back: the first near entity gets a leaf that holds 0, the next one 1. Far
  // entities get no leaf and stay out of the quad tree.
  EntityRecords& records = (far ? file.m_farEntityList : file.m_entityList)->GetListEntity();
  QuadTreeNode& root = file.m_quadTreeData->m_root;
  root.m_extends = Vec3(10000);
  if (!far) root.m_childs.push_back({1, true, {uint16_t(records.size())}, at, Vec3(1)});
  ObjectBaseInfo& record = *records.emplace_back(std::make_shared<ObjectBaseInfo>());
  record.m_strName = far ? "far" : "near";
  record.m_eObjectType = eObjectType::eSceneObject3D;
  record.m_uResID = resource;
  record.m_vPos = at;
  // The static info gets its entry in the same call as the record, so entry i of one list belongs
  // to record i of the other, as long as entities are added through here. The caller sets what it
  // needs through the returned reference.
  return (far ? file.m_staticInfoData->m_farEntityInfo : file.m_staticInfoData->m_entityInfo).emplace_back();
}

// One item of each kind, of a triangle: alone at x = 1, and twice in each group, at x = 0 and x = 3.
inline std::shared_ptr<MergeDataManager> sampleMerges(int32_t texture) {
  const auto data = std::make_shared<MergeDataManager>();
  data->m_textures = {{texture, "bark"}};
  data->m_shaderIndecies = {33005};
  const std::vector<Vec2> uv{{0, 0}, {0, 1}, {1, 0}};
  data->m_meshes = {
      {{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, std::vector(3, Vec3(0, 0, -1)), uv, uv, {0, 1, 2}, {{}, Vec3(1)}}};
  MergeGroup group;
  // Six is two placements times the three corners of the mesh. Triangles are counted by their
  // indices, so one triangle counts as 3.
  group.m_verticesCount = group.m_trianglesCount = group.m_normalsCount = group.m_uvCount = 6;
  group.m_bounds = {{}, Vec3(5)};
  group.m_meshes = {{0, {{}, {{{3, 0, 0}}}}}};
  // The flash group takes a copy of the group while it still has its default lightmap index;
  // setting the index to 0 first would put it into this copy too.
  data->m_flashGroup = {{group, {{}, {}}}};
  group.m_lightmapIndex = 0;
  data->m_group = {group};
  data->m_static.emplace_back().m_position = {1, 0, 0};
  return data;
}

inline void addGrass(SceneCfg3D& file, int32_t texture, int32_t blades) {
  PlantData& plants = file.m_plantData->m_dInnerData;
  plants.m_landLevel = {2};
  plants.m_meshvertices = {{0, -1, 0}};
  plants.m_dTerrainDataVx.detailWidth = plants.m_dTerrainDataVx.detailHeight = 2;
  DetailPrototypeVx& kind = plants.VDetails().emplace_back();
  kind.m_textureId = texture;
  kind.m_minWidth = kind.m_maxWidth = kind.m_minHeight = kind.m_maxHeight = 1;
  // Four cells for a map of 2 by 2, so the size must agree with detailWidth and detailHeight
  // above. The third cell alone holds blades.
  plants.m_vDetailMap = {{2, 2, {0, 0, blades, 0}}};
}

// Something in every block. All near entities stand within 4 units of (8, 0, 8): a model, then one of each merge kind.
inline void fillSample(SceneCfg3D& file, int32_t model, int32_t texture) {
  addEntity(file, model, {8, 0, 8});
  for (const int32_t kind : {0, 1, 2}) {
    SceneEntityStaticInfo& info = addEntity(file, 0, {7, 0, 8});
    // The group is the merge kind and the index the place within it; 0 fits all three because
    // sampleMerges makes one item of each kind.
    info.m_merged = true, info.m_mergedGroup = kind, info.m_mergedIndex = 0;
  }
  addEntity(file, model, {500, 0, 500}, true);
  file.m_sceneMergeData->m_manager = sampleMerges(texture);
  LightMapInfoCollection& lit = file.m_entityList->LightMapHashMap()[0];
  lit.m_lightInfo = {.m_use = true, .m_materialCount = 1};
  lit.m_lightMapInfo = {{0, -1}, {1, 0, "MOD_Chest", true, -1, {1, 1, 0, 0}, true}};
  file.m_lightMapData->m_vTexs = {"light"};
  file.m_lightMapData->m_vTexIndecies = {texture};
  addGrass(file, texture, 10);

  file.m_terrainBlockData->m_data[file.m_terrainBlockData->Cell(2, 3)] = 255;
  file.m_terrainBlockData->m_data[file.m_terrainBlockData->Cell(3, 3)] = 254;
  file.m_dynamicBlockData->m_blockPackage = {{7, {{4, 6}}}};
  // Three numbers share the cell: 3 in the top byte, 1 in bits 4 to 7 and 10 in the lowest four,
  // which gives 0x0300001A.
  file.m_terrainTypeData->m_uBlock[file.m_terrainTypeData->Cell(1, 2)] = 3u << 24 | 1 << 4 | 10;
  file.m_terrainTypeData->m_AreaCount = 3;

  file.m_cameraBlendSkyboxData->m_angle = {60, 0, 0};
  file.m_cameraBlendSkyboxData->m_fNear = 0.3f;
  // The f matters: 128 / 255 in whole numbers would be 0, while this gives about 0.502.
  file.m_renderData->m_FogColor = {1, 0, 0, 128 / 255.f};
  file.m_skyboxData->m_mat = "none";
  file.m_pointLightDataSet->m_vLights.emplace_back();
  file.m_postEffectData->m_list = {{0, 1, {{"_Power", 2}}}};
  // Four corners of a square, then its bounds, which have to match them: 10 to 12 on both axes.
  file.m_eventTriggerData->m_areas = {{{{{10, 10}, {12, 10}, {10, 12}, {12, 12}}}, 10, 12, 10, 12}};
  EventTriggerObject& hide = file.m_eventTriggerData->m_areas[0].m_objects.emplace_back();
  // Index 0 is the model, since fillSample adds it to the near list before the others.
  hide.m_modelIndex = 0;
  hide.m_event.emplace();
  hide.m_visibleState = EventTriggerObject::kHiddenInside;
  InteractiveItem& seat = *file.m_interactiveData->m_items.emplace_back(std::make_shared<InteractiveItem>());
  seat.m_colliderPosition = {8, 1, 8};
  seat.m_animationID = 5;
}

inline Bytes bytesOf(SceneCfg3D& file) {
  KerrowStream out;
  file.WriteFileForKerrowStream(out);
  return out.PopBuffer();
}

// The cells that fillSample writes, such as (3, 3), must lie inside these 16 by 16.
inline MAPCSV_STRUCT sampleRow(int32_t id = 1) {
  return {.nMapID = id, .iSize_W = 16, .iSize_H = 16, .iBlockSize_X = 1, .iBlockSize_Y = 1};
}

}  // namespace client
