// The blocks that tell what stands in a 3D scene. Other blocks name an entity by its place in its list.
#pragma once

#include <map>
#include <memory>

#include "scene/blocks/LightMapInfoCollection.h"
#include "scene/blocks/SceneDataBlock.h"

namespace client {

class ObjectBaseInfo;
using EntityRecords = std::vector<std::shared_ptr<ObjectBaseInfo>>;
void LayoutEntityRecord(BlockIO& io, std::shared_ptr<ObjectBaseInfo>& record);
void LayoutEntityRecords(BlockIO& io, EntityRecords& records);

// The near entities, which come and go with the view.
class EntityInfoList : public SceneDataBlock {
 public:
  EntityInfoList();

  EntityRecords& GetListEntity() { return m_ListAllEntityBaseInfo; }
  // By the entity's place.
  std::map<int32_t, LightMapInfoCollection>& LightMapHashMap() { return m_lightmapData; }
  LightMapInfoCollection* GetLightMapData(int32_t entityIndex);  // none when it has none
  void RebuildLightmapTree();

 protected:
  EntityInfoList(DBType type, std::string blockName);
  void Layout(BlockIO& io, int32_t version) override;

 private:
  EntityRecords m_ListAllEntityBaseInfo;
  std::map<int32_t, LightMapInfoCollection> m_lightmapData;
};

// The far ones, which are always there.
class FarSceneEntityList final : public EntityInfoList {
 public:
  FarSceneEntityList();
};

// What an entity is beyond its record.
struct SceneEntityStaticInfo {
  bool m_visible = true;
  bool m_merged = false;  // its mesh comes from the merge block: see MergeDataManager::Find
  int32_t m_mergedIndex = -1, m_mergedGroup = 0;
  int32_t m_qualityLevel = 0;  // the lowest level of devices that show it
  bool m_useVisibleBounds = false;
  Vec3 m_visibleBoundsCenter, m_visibleBoundsExtends;

  void Layout(BlockIO& io, int32_t version);  // 1 to 5
};

class StaticInfoList final : public SceneDataBlock {
 public:
  StaticInfoList();
  // In the order of the two lists. Entities beyond their end have the defaults.
  std::vector<SceneEntityStaticInfo> m_entityInfo, m_farEntityInfo;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// Entities that are shown together: see SceneGroupProcess.
struct SceneGroup {
  int32_t m_identity = -1;
  std::string m_name;
  EntityRecords m_infos;

  void Layout(BlockIO& io);
};

class SceneGroupCollection final : public SceneDataBlock {
 public:
  SceneGroupCollection();
  std::vector<SceneGroup> m_groups;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
