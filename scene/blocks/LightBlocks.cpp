/*
 * Lays out the blocks for directional and point lights, lightmap names, the light of figures and
 * their shadow direction. The two kinds of lamp begin with the same LightData and add their own
 * fields after it. Where a block has several versions, its Layout takes the version and leaves out
 * what older files lack.
 */
#include "scene/blocks/LightBlocks.h"

#include <glm/geometric.hpp>

#include "core/LDebug.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

void LightData::Layout(BlockIO& io) {
  // Twelve bytes of the format that nothing here uses: written as ones, and dropped after reading,
  // but needed to keep later fields in place.
  int32_t unused[] = {1, 1, 1};
  io(m_Color, m_fIntensity, m_uCullMask, unused);
}

DirectionLightData::DirectionLightData(DBType type) : SceneDataBlock(std::move(type), "平衡光配置", {.old = 0}) {}

void DirectionLightData::Layout(BlockIO& io, int32_t version) {
  LightData::Layout(io);
  io(m_vRot);
  if (version == 0) io(m_vRot);  // the oldest files have two, and the second counts
  if (io.reading()) m_uCullMask = 0;
}

bool PointLightData::InRange(Vec3 position) {
  t_dis = glm::distance(m_vPos, position);
  return t_dis <= m_fRance;
}

void PointLightData::Layout(BlockIO& io) {
  LightData::Layout(io);
  io(m_fRance, m_vPos);
}

PointLightDataSet::PointLightDataSet()
    : SceneDataBlock(SceneDBType3D::s_PointLightSet, "点光源集合数据配置", {.old = 1}) {}
// A lamp takes 40 bytes: LightData 24, range 4, position 12.
void PointLightDataSet::Layout(BlockIO& io, int32_t) { io.list(m_vLights, 40); }

LightMapDataBlock::LightMapDataBlock()
    : SceneDataBlock(SceneDBType3D::s_LightMap, "", {.first = 1, .last = 2, .old = 1}) {}

void LightMapDataBlock::Layout(BlockIO& io, int32_t version) {
  m_vTexs.resize(io.count(m_vTexs.size(), 2));
  if (version >= 2) m_vTexIndecies.resize(m_vTexs.size());
  for (size_t i = 0; i < m_vTexs.size(); ++i) {
    // Version 1 has names but no resource numbers, so each texture logs an error and its name is
    // still read.
    version >= 2 ? io(m_vTexIndecies[i]) : LDebug::Error("场景数据包太旧 请重新导出场景");
    io(m_vTexs[i]);
  }
  io(m_mode);
}

SceneLight::SceneLight()
    : SceneDataBlock(SceneDBType3D::s_SceneLight, "场景区域光照设置数据", {.first = 1, .last = 2}) {}

void SceneLight::Layout(BlockIO& io, int32_t version) {
  io(m_enable);
  io.packed(m_color);
  io(m_range, m_intensity, m_position);
  if (version >= 2) io(m_useTransformPosition);
}

SceneShadow::SceneShadow(float height)
    : SceneDataBlock(SceneDBType3D::s_ShadowSetting, "阴影配置", {}), m_height(height) {}

void SceneShadow::Layout(BlockIO& io, int32_t) {
  io(m_shadowDirection);
  // The stored w must be read to stay in step with the stream, and is then replaced.
  if (io.reading()) m_shadowDirection.w = m_height;
}

}  // namespace client
