/*
 * Sets up the blocks of a 3D map and checks after reading that they fit each other. The
 * constructor puts each new block into the slot of its type and keeps a pointer to the same
 * object, so what reading fills is seen through the members. The base calls CheckBlocks once the
 * blocks are read; a throw there fails the whole file.
 */
#include "scene/blocks/SceneCfg3D.h"

#include "scene/blocks/BlockIO.h"
#include "scene/blocks/EntityBlocks.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/blocks/QuadTreeDataBlock.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/blocks/SceneMergeBlock.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/maps/MAPCSV_STRUCT.h"
#include "scene/paths/RoadBlocks.h"

namespace client {

SceneCfg3D::SceneCfg3D(const MAPCSV_STRUCT& row) : SceneCfgBase("SceneConfig", kFileType, SceneDBType3D::s_Inst) {
  m_directionLight = AddBlock<DirectionLightData>(SceneDBType3D::s_DLight);
  m_entityList = AddBlock<EntityInfoList>();
  // The blocking data has no size of its own in the file, so the table row must give the right one
  // before reading.
  m_terrainBlockData = AddBlock<TerrainBlockData>(row);
  m_terrainTypeData = AddBlock<TerrainTypeData>(row.iSize_W, row.iSize_H);
  m_roadPointData = AddBlock<RoadPointData>();
  m_plantData = AddBlock<PlantBlockData>();
  m_cameraBlendSkyboxData = AddBlock<CamBlendSkyBoxData>();
  m_renderData = AddBlock<RenderSettingData>();
  m_farEntityList = AddBlock<FarSceneEntityList>();
  m_directionLightScene = AddBlock<DirectionLightData>(SceneDBType3D::s_DLight_Scene);
  m_quadTreeData = AddBlock<QuadTreeDataBlock>();
  m_pointLightDataSet = AddBlock<PointLightDataSet>();
  m_lightMapData = AddBlock<LightMapDataBlock>();
  m_eventTriggerData = AddBlock<EventTrigger>();
  m_skyboxData = AddBlock<SkyboxDataBlock>();
  m_interactiveData = AddBlock<InteractiveData>();
  m_staticInfoData = AddBlock<StaticInfoList>();
  m_dynamicBlockData = AddBlock<DynamicBlock>();
  m_sceneShadowData = AddBlock<SceneShadow>(row.fDefaultLevelHeight);
  m_postEffectData = AddBlock<PostEffectBlock>();
  m_sceneLightData = AddBlock<SceneLight>();
  m_sceneMergeData = AddBlock<SceneMergeBlock>();
}

void SceneCfg3D::CheckBlocks() const {
  const size_t entities = m_entityList->GetListEntity().size();
  // Inner nodes are checked too, not just leaves. With 10 near entities, 9 passes and 10 throws.
  m_quadTreeData->m_root.Each([entities](const QuadTreeNode& node) {
    for (const uint16_t index : node.m_indecies)
      BlockIO::Require(index < entities, "the quadtree names an entity that isn't there");
  });

  const size_t cells = m_terrainBlockData->m_data.size();
  // As size_t a negative cell number turns huge, so one comparison catches both ends.
  for (const BlockPackage& package : m_dynamicBlockData->m_blockPackage)
    for (const BlockPackage::Run& run : package.m_runs)
      BlockIO::Require(size_t(run.m_left) < cells && size_t(run.m_right) < cells, "a dynamic block leaves the map");
}

}  // namespace client
