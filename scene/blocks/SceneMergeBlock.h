// SceneMergeBlock: the small things of a scene that are drawn together: their meshes, once each, and where they stand.
// DynamicMergeManager makes objects of them. Nothing changes after reading, and all indices are checked by then:
// an item with a wrong one is found by nobody.
#pragma once

#include <memory>

#include "core/Enum.h"
#include "scene/blocks/LightMapInfoCollection.h"
#include "scene/blocks/SceneDataBlock.h"

namespace client {

// How an entity is merged.
CLIENT_ENUM(eMergeKind, eStaticMesh, eGroup, eFlashGroup);

struct StaticMeshData {
  std::vector<Vec3> m_vertices, m_normals;
  std::vector<Vec2> m_uv;   // as many as vertices, like the normals
  std::vector<Vec2> m_uv2;  // may be missing
  std::vector<int32_t> m_triangles;
  Bounds m_bounds;
  bool m_damaged = false;  // a triangle lacks a corner, or names a vertex that isn't there

  void Layout(BlockIO& io);
};

// Where one copy of a mesh stands.
struct MergePlace {
  Vec3 m_position, m_scale{1, 1, 1};
  Quat m_rotation{1, 0, 0, 0};
};

// The copies of one mesh in a group.
struct MergeDynamicMesh {
  struct Instance : MergePlace {
    // Scale and offset of its coordinates in the lightmap and in the texture; not in flash groups.
    Vec4 m_lightmapScaleOffset{1, 1, 0, 0}, m_materialData{1, 1, 0, 0};
  };
  int32_t m_meshIndex = 0;
  std::vector<Instance> m_instances;

  void Layout(BlockIO& io, bool flash);
};

// What becomes one object. Its texture and shader are places in the lists of the MergeDataManager.
struct MergeItem {
  int32_t m_textureIndex = 0, m_shaderIndex = 0;
  bool m_damaged = false;  // it names something that isn't there or is damaged itself
};

struct MergeStaticMesh : MergeItem, MergePlace {
  int32_t m_meshIndex = 0;
  void Layout(BlockIO& io);
};

// Copies that keep the normals of their meshes, and may share a lightmap.
struct MergeGroup : MergeItem {
  static constexpr int32_t kNoLightmap = 65535;

  int32_t m_groupIndex = 0, m_lightmapIndex = kNoLightmap;
  int32_t m_verticesCount = 0, m_trianglesCount = 0, m_normalsCount = 0, m_uvCount = 0;  // of the merged mesh
  Bounds m_bounds;
  std::vector<MergeDynamicMesh> m_meshes;
  LightInfo m_lightInfo;

  // What it counts in the MergePool.
  int32_t Size() const { return 32 * (3 * (m_verticesCount + m_normalsCount) + 4 * m_uvCount + m_trianglesCount); }
  void Layout(BlockIO& io);

 protected:
  void layoutMeshes(BlockIO& io, bool flash);
};

// Copies whose normals are turned, and which have two tones of their own, a row each.
struct FlashMergeGroup : MergeGroup {
  struct Row {
    Vec4 m_lightColor, m_shadowColor;
    Vec3 m_rotX;  // towards the light
    float m_shadowColorIntensity = 1, m_ambientColorIntensity = 1;
  };
  std::vector<Row> m_rows;

  int32_t Size() const { return 448 * int32_t(m_rows.size()) + MergeGroup::Size(); }
  void Layout(BlockIO& io);
};

struct MergeDataManager {
  struct Texture {
    int32_t m_textureID = 0;  // its resource
    std::string m_textureName;
  };
  std::vector<Texture> m_textures;
  std::vector<int32_t> m_shaderIndecies;  // numbers of shaders
  std::vector<StaticMeshData> m_meshes;
  std::vector<MergeGroup> m_group;
  std::vector<FlashMergeGroup> m_flashGroup;
  std::vector<MergeStaticMesh> m_static;

  // In the list of an eMergeKind; none when there is no such item or it is damaged.
  const MergeItem* Find(int32_t kind, int32_t index) const;
  void Layout(BlockIO& io);

 private:
  void findDamage();
};

class SceneMergeBlock final : public SceneDataBlock {
 public:
  SceneMergeBlock();
  std::shared_ptr<MergeDataManager> m_manager;  // none when nothing is merged; workers hold it too

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
