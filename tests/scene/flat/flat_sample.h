// A 2D map of 40 x 40 units with cells of one, and a wall from x = 0 to 30 at y = 10.
#pragma once

#include "objects/engine/ObjectBaseInfo.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

inline MAPCSV_STRUCT flatRow(int32_t id = 1) {
  return {.nMapID = id, .iSize_W = 40, .iSize_H = 40, .iBlockSize_X = 1, .iBlockSize_Y = 1, .uTerrainResID = 1};
}

inline void addWall(SceneCfg2D& file) {
  for (int32_t x = 0; x < 30; ++x) file.m_block->SetTerrainBlock(x, 10, true);
}

// A unit large. The quadtree is made anew.
inline ObjectBaseInfo& addEntity(SceneCfg2D& file, int32_t resource, Vec2 at,
                                 eSortingLayer layer = eSortingLayer::eTerrain) {
  ObjectBaseInfo& record = *file.m_entityList->m_list.emplace_back(std::make_shared<ObjectBaseInfo>());
  record.m_uResID = resource;
  record.m_eObjectType = eObjectType::eTerrainObject2D;
  record.m_vPos = record.m_visibleBoundMin = {at, 0};
  record.m_visibleBoundMax = {at + 1.f, 0};
  file.m_staticInfo->m_entityInfo.push_back({.m_layer = layer});
  file.m_quadTree->CreateQuadTree(file.m_entityList->m_list, flatRow());
  return record;
}

inline Bytes bytesOf(SceneCfg2D& file) {
  KerrowStream out;
  file.WriteFileForKerrowStream(out);
  return out.PopBuffer();
}

inline bool readInto(SceneCfg2D& file, ByteView bytes) {
  KerrowStream in = KerrowStream::Over(bytes);
  return !file.Initialize(in);
}

}  // namespace client
