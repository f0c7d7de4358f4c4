/*
 * Reads and writes the lists of entities in a scene, near and far, with their lightmap nodes,
 * their static properties and the groups shown together. One Layout per type serves both
 * directions, so the order of its calls is the file's format. The entity records are left to
 * ObjectBaseInfo, which gets the bare stream. Lightmap data and static properties refer to
 * entities by their place in the lists, so the order of a list must not change.
 */
#include "scene/blocks/EntityBlocks.h"

#include "objects/engine/ObjectBaseInfo.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

void LayoutEntityRecord(BlockIO& io, std::shared_ptr<ObjectBaseInfo>& record) {
  if (!io.reading()) return record->Save(io.stream());
  record = std::make_shared<ObjectBaseInfo>();
  record->Load(io.stream());
}

void LayoutEntityRecords(BlockIO& io, EntityRecords& records) {
  constexpr size_t kSmallestRecord = 100;
  io.list(records, kSmallestRecord, [&](std::shared_ptr<ObjectBaseInfo>& record) { LayoutEntityRecord(io, record); });
}

EntityInfoList::EntityInfoList() : EntityInfoList(SceneDBType3D::s_EntityList, "场景对象数据配置") {}
FarSceneEntityList::FarSceneEntityList() : EntityInfoList(SceneDBType3D::s_FarEntity, "远景对象数据配置") {}
EntityInfoList::EntityInfoList(DBType type, std::string blockName)
    : SceneDataBlock(std::move(type), std::move(blockName), {.first = 3, .last = 3, .abandoned = 2}) {}

void EntityInfoList::Layout(BlockIO& io, int32_t) {
  LayoutEntityRecords(io, m_ListAllEntityBaseInfo);
  std::vector<LightMapInfoCollection> collections;
  for (const auto& [index, collection] : m_lightmapData) collections.push_back(collection);
  // The least a collection takes is 27 bytes: entity index 4, node count 4, LightInfo 19.
  io.list(collections, 27);
  // The map is keyed by the index inside each item, so of two with the same index the later one
  // stays.
  for (LightMapInfoCollection& one : collections) m_lightmapData[one.m_entityIndex] = std::move(one);
}

LightMapInfoCollection* EntityInfoList::GetLightMapData(int32_t entityIndex) {
  const auto found = m_lightmapData.find(entityIndex);
  return found == m_lightmapData.end() ? nullptr : &found->second;
}

void EntityInfoList::RebuildLightmapTree() {
  for (auto& [index, collection] : m_lightmapData) collection.RebuildTree();
}

void SceneEntityStaticInfo::Layout(BlockIO& io, int32_t version) {
  io(m_visible);
  if (version >= 2) io(m_merged);
  if (m_merged) {
    io(m_mergedIndex);
    // Version 2 keeps the group in one byte as a bool, so it reads as 0 or 1; later versions keep
    // 16 bits.
    version == 2 ? io.as<bool>(m_mergedGroup) : io.as<uint16_t>(m_mergedGroup);
  }
  if (version >= 4) io(m_qualityLevel);
  if (version < 5) return;
  if (!io.reading()) m_useVisibleBounds = true;
  io(m_useVisibleBounds, m_visibleBoundsCenter, m_visibleBoundsExtends);
}

StaticInfoList::StaticInfoList()
    : SceneDataBlock(SceneDBType3D::s_StaticInfo, "静态属性配置", {.first = 4, .last = 5}) {}

void StaticInfoList::Layout(BlockIO& io, int32_t version) {
  // Six bytes are a version 4 entry that isn't merged: two flags and the quality level.
  for (auto* infos : {&m_entityInfo, &m_farEntityInfo})
    io.list(*infos, 6, [&](SceneEntityStaticInfo& info) { info.Layout(io, version); });
}

void SceneGroup::Layout(BlockIO& io) {
  io(m_identity, m_name);
  LayoutEntityRecords(io, m_infos);
}

SceneGroupCollection::SceneGroupCollection() : SceneDataBlock(SceneDBType3D::s_SceneGroupData, "", {}) {}
void SceneGroupCollection::Layout(BlockIO& io, int32_t) { io.list(m_groups, 10); }

}  // namespace client
