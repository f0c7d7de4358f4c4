/*
 * Sets up the blocks of a 2D scene file and checks how they fit together. The constructor adds
 * them empty, and CheckBlocks compares those that refer to one another by index, on which
 * MapStrategy2D and the culler rely without tests of their own.
 */
#include "scene/flat/SceneCfg2D.h"

#include "scene/blocks/BlockIO.h"
#include "scene/flat/SceneDBType2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

// Members are made in the order in which the class declares them, whatever the order here, so the
// blocks are added in that order. EntityList2D serves two types of block, and its argument tells
// them apart.
SceneCfg2D::SceneCfg2D(const MAPCSV_STRUCT& row)
    : SceneCfgBase("SceneConfig2D", kFileType, SceneDBType2D::s_Inst),
      m_block(AddBlock<TerrainBlock2D>(row)),
      m_terrainType(AddBlock<TerrainTypeData2D>(row.iSize_W, row.iSize_H)),
      m_transparentLayer(AddBlock<TransparentData2D>(row)),
      m_dynamicBlock(AddBlock<DynamicBlock2D>()),
      m_roadPoint(AddBlock<PathPointData2D>()),
      m_pathPointMap(AddBlock<PathPointMap2D>()),
      m_entityList(AddBlock<EntityList2D>(SceneDBType2D::s_EntityList)),
      m_farEntity(AddBlock<EntityList2D>(SceneDBType2D::s_FarEntity)),
      m_staticInfo(AddBlock<StaticInfoList2D>()),
      m_quadTree(AddBlock<QuadTreeData2D>()),
      m_background(AddBlock<BackgroundData2D>()),
      m_sceneCutData(AddBlock<SceneCutData2D>()),
      m_cameraSetting(AddBlock<CameraSetting2D>()) {}

void SceneCfg2D::CheckBlocks() const {
  const size_t entities = m_entityList->m_list.size();
  BlockIO::Require(m_block->m_blockWidth > 0 && m_block->m_blockHeight > 0, "the map table gives cells no size");
  BlockIO::Require(m_quadTree->m_root.NamesOnly(entities), "the quadtree names an entity that isn't there");
  // Lists are matched by place: 10 entities need at least 10 infos, and more do no harm.
  BlockIO::Require(m_staticInfo->m_entityInfo.size() >= entities &&
                       m_staticInfo->m_farEntityInfo.size() >= m_farEntity->m_list.size(),
                   "an entity has no layer");
}

}  // namespace client
