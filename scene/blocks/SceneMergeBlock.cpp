/*
 * Reads and writes the meshes and groups that are drawn merged, and marks what can't be used. A
 * block holds a flag and, if it is set, one MergeDataManager, whose lists follow each other in the
 * file. Meshes judge their own triangles as they are read; findDamage then checks the items
 * against the finished lists. A wrong index doesn't fail the file: Find merely answers null for
 * such an item.
 */
#include "scene/blocks/SceneMergeBlock.h"

#include <algorithm>

#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

void StaticMeshData::Layout(BlockIO& io) {
  // A vertex takes 32 bytes: position and normal 12 each, coordinates 8. One count serves all
  // three lists, so they are equally long.
  const size_t vertices = io.count<uint16_t>(m_vertices.size(), 32);
  m_vertices.resize(vertices);
  m_normals.resize(vertices);
  m_uv.resize(vertices);
  for (size_t i = 0; i < vertices; ++i) io(m_vertices[i], m_normals[i], m_uv[i]);
  io.list<uint16_t>(m_uv2);
  io.list<uint16_t>(m_triangles, 2, [&](int32_t& index) {
    io.as<uint16_t>(index);
    m_damaged |= size_t(index) >= vertices;
  });
  m_damaged |= m_triangles.size() % 3 != 0;
  io.box(m_bounds.center, m_bounds.extents);
}

void MergeDynamicMesh::Layout(BlockIO& io, bool flash) {
  // The count of copies stands before the mesh index and the copies behind it, so the list gets
  // its length first. A copy takes 40 bytes, or 72 with the two Vec4 that flash groups lack.
  m_instances.resize(io.count<uint16_t>(m_instances.size(), 40));
  io.as<uint16_t>(m_meshIndex);
  for (Instance& one : m_instances) {
    io(one.m_position, one.m_scale, one.m_rotation);
    if (!flash) io(one.m_lightmapScaleOffset, one.m_materialData);
  }
}

void MergeStaticMesh::Layout(BlockIO& io) {
  io.as<uint16_t>(m_meshIndex, m_textureIndex, m_shaderIndex);
  io(m_position, m_scale, m_rotation);
}

void MergeGroup::layoutMeshes(BlockIO& io, bool flash) {
  io.as<uint16_t>(m_groupIndex, m_textureIndex, m_shaderIndex);
  // Flash groups have no such number in the file and keep kNoLightmap.
  if (!flash) io.as<uint16_t>(m_lightmapIndex);
  io.as<uint16_t>(m_verticesCount, m_trianglesCount, m_normalsCount, m_uvCount);
  io.box(m_bounds.center, m_bounds.extents);
  io.list<uint16_t>(m_meshes, 4, [&](MergeDynamicMesh& copies) { copies.Layout(io, flash); });
}

void MergeGroup::Layout(BlockIO& io) {
  layoutMeshes(io, false);
  m_lightInfo.Layout(io);
}

void FlashMergeGroup::Layout(BlockIO& io) {
  layoutMeshes(io, true);
  io.list<uint16_t>(m_rows, 52, [&](Row& row) {
    io(row.m_lightColor, row.m_shadowColor, row.m_rotX, row.m_shadowColorIntensity, row.m_ambientColorIntensity);
  });
  m_lightInfo.Layout(io);
}

void MergeDataManager::Layout(BlockIO& io) {
  io.list<uint16_t>(m_textures, 6, [&](Texture& texture) { io(texture.m_textureID, texture.m_textureName); });
  io.list<uint16_t>(m_shaderIndecies, 2, [&](int32_t& id) { io.as<uint16_t>(id); });
  io.list<uint16_t>(m_meshes, 30);
  io.list<uint16_t>(m_group, 61);
  io.list<uint16_t>(m_flashGroup, 61);
  io.list<uint16_t>(m_static, 46);
  // Comes last, as it needs all lists and the damage marks of the meshes.
  findDamage();
}

void MergeDataManager::findDamage() {
  const auto hasLook = [this](const MergeItem& item) {
    return size_t(item.m_textureIndex) < m_textures.size() && size_t(item.m_shaderIndex) < m_shaderIndecies.size();
  };
  const auto hasMesh = [this](const auto& item) {
    return size_t(item.m_meshIndex) < m_meshes.size() && !m_meshes[size_t(item.m_meshIndex)].m_damaged;
  };
  const auto check = [&](MergeGroup& group) {
    group.m_damaged = !hasLook(group) || !std::ranges::all_of(group.m_meshes, hasMesh);
  };
  std::ranges::for_each(m_group, check);
  std::ranges::for_each(m_flashGroup, check);
  for (MergeStaticMesh& one : m_static) one.m_damaged = !hasLook(one) || !hasMesh(one);
}

const MergeItem* MergeDataManager::Find(int32_t kind, int32_t index) const {
  const auto in = [index](const auto& items) -> const MergeItem* {
    // A negative index turns huge as size_t and is refused like one past the end.
    return size_t(index) < items.size() && !items[size_t(index)].m_damaged ? &items[size_t(index)] : nullptr;
  };
  switch (kind) {
    case eMergeKind::eStaticMesh:
      return in(m_static);
    case eMergeKind::eGroup:
      return in(m_group);
    case eMergeKind::eFlashGroup:
      return in(m_flashGroup);
  }
  return nullptr;
}

SceneMergeBlock::SceneMergeBlock()
    : SceneDataBlock(SceneDBType3D::s_SceneMergeData, "场景动态合并数据集", {.first = 3, .last = 3, .abandoned = 2}) {}

void SceneMergeBlock::Layout(BlockIO& io, int32_t) {
  bool present = m_manager != nullptr;
  io(present);
  if (!present) return;
  // A new manager, not the old one refilled: workers may still hold that.
  if (io.reading()) m_manager = std::make_shared<MergeDataManager>();
  m_manager->Layout(io);
}

}  // namespace client
