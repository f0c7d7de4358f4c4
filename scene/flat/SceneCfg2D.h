// SceneCfg2D: the scene file of a 2D map. It is made with empty blocks, which reading fills in place.
//
//   SceneCfg2D file(row);
//   if (!file.Initialize(stream)) use(*file.m_block);
//
// A program that makes maps fills the blocks and calls WriteFileForKerrowStream.
#pragma once

#include "scene/blocks/SceneCfgBase.h"
#include "scene/flat/EntityBlocks2D.h"
#include "scene/flat/GridBlocks2D.h"
#include "scene/flat/QuadTree2D.h"
#include "scene/flat/path/RoadBlocks2D.h"

namespace client {

class SceneCfg2D final : public SceneCfgBase {
 public:
  static constexpr int32_t kFileType = 1001;
  explicit SceneCfg2D(const MAPCSV_STRUCT& row);

  // All are always there; IsRead() tells whether the file had them.
  const std::shared_ptr<TerrainBlock2D> m_block;
  const std::shared_ptr<TerrainTypeData2D> m_terrainType;
  const std::shared_ptr<TransparentData2D> m_transparentLayer;
  const std::shared_ptr<DynamicBlock2D> m_dynamicBlock;
  const std::shared_ptr<PathPointData2D> m_roadPoint;
  const std::shared_ptr<PathPointMap2D> m_pathPointMap;
  const std::shared_ptr<EntityList2D> m_entityList, m_farEntity;
  const std::shared_ptr<StaticInfoList2D> m_staticInfo;
  const std::shared_ptr<QuadTreeData2D> m_quadTree;
  const std::shared_ptr<BackgroundData2D> m_background;
  const std::shared_ptr<SceneCutData2D> m_sceneCutData;
  const std::shared_ptr<CameraSetting2D> m_cameraSetting;

  bool CheckType(int32_t fileType) const override { return fileType == kFileType; }

 protected:
  void CheckBlocks() const override;
};

}  // namespace client
