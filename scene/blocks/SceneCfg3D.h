// SceneCfg3D: the scene file of a 3D map. It is made with empty blocks, which reading fills in place.
//
//   SceneCfg3D file(row);
//   if (!file.Initialize(stream)) use(*file.m_terrainBlockData);
//
// A program that makes maps fills the blocks and calls WriteFileForKerrowStream.
#pragma once

#include "scene/blocks/SceneCfgBase.h"

namespace client {

struct MAPCSV_STRUCT;
class CamBlendSkyBoxData;
class DirectionLightData;
class DynamicBlock;
class EntityInfoList;
class EventTrigger;
class InteractiveData;
class LightMapDataBlock;
class PathPointMap;
class PlantBlockData;
class PointLightDataSet;
class PostEffectBlock;
class QuadTreeDataBlock;
class RenderSettingData;
class RoadPointData;
class SceneGroupCollection;
class SceneLight;
class SceneMergeBlock;
class SceneShadow;
class SkyboxDataBlock;
class StaticInfoList;
class TerrainBlockData;
class TerrainHeightData;
class TerrainHeightMap;
class TerrainTypeData;

class SceneCfg3D final : public SceneCfgBase {
 public:
  static constexpr int32_t kFileType = 1001;
  explicit SceneCfg3D(const MAPCSV_STRUCT& row);

  // These are always there; IsRead() tells whether the file had them.
  // EntityBlocks.h, QuadTreeDataBlock.h, SceneMergeBlock.h
  std::shared_ptr<EntityInfoList> m_entityList, m_farEntityList;
  std::shared_ptr<StaticInfoList> m_staticInfoData;
  std::shared_ptr<QuadTreeDataBlock> m_quadTreeData;
  std::shared_ptr<SceneMergeBlock> m_sceneMergeData;
  // TerrainBlocks.h, PlantBlockData.h
  std::shared_ptr<TerrainBlockData> m_terrainBlockData;
  std::shared_ptr<TerrainTypeData> m_terrainTypeData;
  std::shared_ptr<DynamicBlock> m_dynamicBlockData;
  std::shared_ptr<PlantBlockData> m_plantData;
  // scene/paths/RoadBlocks.h
  std::shared_ptr<RoadPointData> m_roadPointData;
  // LightBlocks.h
  std::shared_ptr<DirectionLightData> m_directionLight, m_directionLightScene;
  std::shared_ptr<PointLightDataSet> m_pointLightDataSet;
  std::shared_ptr<LightMapDataBlock> m_lightMapData;
  std::shared_ptr<SceneLight> m_sceneLightData;
  std::shared_ptr<SceneShadow> m_sceneShadowData;
  // LookBlocks.h
  std::shared_ptr<CamBlendSkyBoxData> m_cameraBlendSkyboxData;
  std::shared_ptr<RenderSettingData> m_renderData;
  std::shared_ptr<SkyboxDataBlock> m_skyboxData;
  std::shared_ptr<PostEffectBlock> m_postEffectData;
  // TriggerBlocks.h
  std::shared_ptr<EventTrigger> m_eventTriggerData;
  std::shared_ptr<InteractiveData> m_interactiveData;

  // These are passed over in files: none, unless a tool puts one here and into its slot.
  std::shared_ptr<TerrainHeightData> m_terrainHeightData;
  std::shared_ptr<TerrainHeightMap> m_terrainHeightMap;
  std::shared_ptr<SceneGroupCollection> m_sceneGroupData;
  std::shared_ptr<PathPointMap> m_pathPointMap;

  bool CheckType(int32_t fileType) const override { return fileType == kFileType; }

 protected:
  void CheckBlocks() const override;
};

}  // namespace client
