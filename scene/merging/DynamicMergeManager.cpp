/*
 * Makes objects for the items of the current merge block, or takes them back out of the pool.
 * Request checks the item, tries the pool and otherwise builds. Static meshes and flash groups are
 * built within the call; a plain group has its vertices joined by a worker, and its object is made
 * in the completion callback. The builders share make() and then add what is particular to their
 * kind. Initialization has to run first, and the instance holds the block's data by shared
 * pointer.
 */
#include "scene/merging/DynamicMergeManager.h"

#include "core/workers/ThreadPoolSingleton.h"
#include "graphics/ShaderManager.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/base/log.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "scene/lights/LightMapTextures.h"
#include "scene/lights/SceneLightComponents.h"
#include "scene/merging/MergedVertices.h"

namespace client {

// An Error becomes a log entry and an empty result, which the callers turn into a null object.
// Otherwise it would leave the worker's job.
static std::optional<MergedVertices> tryMerge(const MergeDataManager& data, const MergeGroup& group, bool flash) {
  try {
    return MergeVertices(data, group, flash);
  } catch (const Error& e) {
    logException("merging the group " + std::to_string(group.m_groupIndex), e);
    return {};
  }
}

void DynamicMergeManager::Initialization(const SceneMergeBlock& block) {
  // It has to be owned by a shared_ptr, because GetGroupObjectAsync calls weak_from_this().
  s_Inst = std::make_shared<DynamicMergeManager>();
  s_Inst->m_manager = block.m_manager;
}

int32_t DynamicMergeManager::GetResourceID(const MergeObjectData& item) {
  const MergeDataManager* data = s_Inst ? s_Inst->m_manager.get() : nullptr;
  const MergeItem* found = data ? data->Find(item.m_mergedGroup, item.m_dataIndex) : nullptr;
  return found ? data->m_textures[size_t(found->m_textureIndex)].m_textureID : 0;
}

void DynamicMergeManager::Request(const MergeObjectData& item, Texture* texture, OnSceneModelMerged merged) {
  const int32_t kind = item.m_mergedGroup, index = item.m_dataIndex;
  // The builders index the block's arrays with this index and don't check it again, so nothing may
  // be built before Find has accepted the item.
  if (!m_manager || !m_manager->Find(kind, index)) return merged(nullptr);
  // Pooled objects pass through here as well, since they may come back for a different texture.
  const auto painted = [texture = Ref<Texture>(texture), merged = std::move(merged)](MergeRefrencesPtr reference) {
    if (reference) reference->m_material->setMainTexture(texture.get());
    merged(std::move(reference));
  };
  // Push switched the node off, and it is still off when it is handed over from here.
  if (MergeRefrencesPtr kept = m_pool.GetBuffer(kind, index)) return painted(std::move(kept));
  if (kind == eMergeKind::eGroup) return GetGroupObjectAsync(index, painted);
  painted(kind == eMergeKind::eStaticMesh ? GetObject(index) : GetFlashObject(index));
}

// Leaves m_size at 0 for the group builders to fill in. Static meshes keep the 0 and so add
// nothing to the pool's total.
MergeRefrencesPtr DynamicMergeManager::make(int32_t kind, int32_t index, MergedVertices vertices,
                                            const Bounds& bounds) const {
  auto made = std::make_unique<MergeRefrences>(kind, index);
  Mesh& mesh = *(made->m_mesh = create<Mesh>());
  mesh.setPositions(std::move(vertices.m_vertices));
  mesh.setTriangles(vertices.m_triangles);
  mesh.setNormals(std::move(vertices.m_normals));
  mesh.setUVs(0, std::move(vertices.m_uv));
  mesh.setUVs(1, std::move(vertices.m_uv2));
  mesh.setBounds(bounds);

  // Two lookups: the item names a slot in m_shaderIndecies, and that slot holds the number which
  // ShaderManager takes.
  const int32_t shader = m_manager->m_shaderIndecies[size_t(m_manager->Find(kind, index)->m_shaderIndex)];
  made->m_material = create<Material>(ShaderManager::Inst()->GetShader(shader));
  made->m_gameobject = SceneObject::make("merged");
  made->m_gameobject->add<MeshFilter>().setSharedMesh(&mesh);
  made->m_renderer = &made->m_gameobject->add<MeshRenderer>();
  made->m_renderer->setSharedMaterial(made->m_material.get());
  return made;
}

// Nothing is joined here: the vertices stay in the mesh's own space and the node carries the
// placement, whereas groups have the placement of their copies worked into the vertices.
MergeRefrencesPtr DynamicMergeManager::GetObject(int32_t index) const {
  const MergeStaticMesh& placed = m_manager->m_static[size_t(index)];
  const StaticMeshData& source = m_manager->m_meshes[size_t(placed.m_meshIndex)];
  MergedVertices vertices{source.m_vertices, {}, source.m_uv, source.m_uv2, source.m_triangles};
  // Brings the second UVs to the vertex count: a mesh of 24 vertices without any gets 24 zero
  // pairs.
  vertices.m_uv2.resize(source.m_vertices.size());
  MergeRefrencesPtr made = make(eMergeKind::eStaticMesh, index, std::move(vertices), source.m_bounds);
  Transform& place = made->m_gameobject->transform();
  place.setLocalPosition(placed.m_position);
  place.setLocalScale(placed.m_scale);
  place.setLocalRotation(placed.m_rotation);
  return made;
}

MergeRefrencesPtr DynamicMergeManager::GetFlashObject(int32_t index) const {
  const FlashMergeGroup& group = m_manager->m_flashGroup[size_t(index)];
  std::optional<MergedVertices> vertices = tryMerge(*m_manager, group, true);
  if (!vertices) return nullptr;
  MergeRefrencesPtr made = make(eMergeKind::eFlashGroup, index, std::move(*vertices), group.m_bounds);
  made->m_size = group.Size();
  std::vector<Vec4> light, shadow, rotX;
  std::vector<float> shadowIntensity, ambientIntensity;
  // One entry a row in each list, so that the same position in all five belongs to the same row.
  for (const FlashMergeGroup::Row& row : group.m_rows) {
    light.push_back(row.m_lightColor);
    shadow.push_back(row.m_shadowColor);
    rotX.emplace_back(row.m_rotX, 0);
    shadowIntensity.push_back(row.m_shadowColorIntensity);
    ambientIntensity.push_back(row.m_ambientColorIntensity);
  }
  SceneCombinedObjectColorSet::SetTones(*made->m_material, light, shadow, rotX, shadowIntensity, ambientIntensity);
  return made;
}

MergeRefrencesPtr DynamicMergeManager::GetGroupObject(int32_t index, MergedVertices vertices) const {
  const MergeGroup& group = m_manager->m_group[size_t(index)];
  MergeRefrencesPtr made = make(eMergeKind::eGroup, index, std::move(vertices), group.m_bounds);
  made->m_size = group.Size();
  LightMapTextures::Bind(*made->m_material, group.m_lightmapIndex);
  return made;
}

// Overlapping requests for one group each start a job of their own, as only objects that were
// given back are in the pool.
void DynamicMergeManager::GetGroupObjectAsync(int32_t index, OnSceneModelMerged merged) {
  // Shared by the two callbacks: the job fills it, and the completion then moves the vertices out.
  // The job holds the block's data rather than the manager, so a release in the meantime doesn't
  // pull the data away from the worker.
  const auto result = std::make_shared<std::optional<MergedVertices>>();
  ThreadPoolSingleton::Inst()->QueueWorkItem(
      [result, data = m_manager, index] { *result = tryMerge(*data, data->m_group[size_t(index)], false); },
      [result, self = weak_from_this(), index, merged = std::move(merged)](int32_t) {
        // After a new Initialization the old manager is gone too, so a late result can't end up in
        // the next scene.
        if (const auto manager = self.lock())
          merged(*result ? manager->GetGroupObject(index, std::move(**result)) : nullptr);
      },
      eWorkerThreadType::eWorkerLogic);
}

}  // namespace client
