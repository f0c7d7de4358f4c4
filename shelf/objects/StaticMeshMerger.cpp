/*
 * Sorts the mesh renderers under the given roots into groups that can share one mesh and one
 * material, then builds an object for each group. MergeStaticObject leads: AnalyseMaterial
 * collects the nodes by shader, SplitObjectList parts them by lightmap and number, and one of the
 * two Resplit functions refines that. CleanSingleObjectList then drops the roots that gain
 * nothing, and MergePartialObjects builds what is left. A Node keeps its root along the whole
 * path, since leaving something out is decided for whole roots. Groups are never empty once split,
 * and the later steps rely on that when they read the first node.
 */
#include "shelf/objects/StaticMeshMerger.h"

#include <algorithm>
#include <array>

#include "core/LDebug.h"
#include "graphics/StaticMeshShaderConfig.h"
#include "platform/base/log.h"
#include "platform/base/ordered_map.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "scene/lights/SceneLightComponents.h"
#include "shelf/objects/MergedObjectData.h"

namespace client {
namespace {

using Objects = StaticMeshMerger::Objects;

// What the shaders of StaticMeshShaderConfig need, by their indexes.
bool hasColors(int32_t shader) { return shader == 2 || shader == 3; }
bool scrolls(int32_t shader) { return shader == 4; }
bool hasTones(int32_t shader) { return shader == 5 || shader == 6; }

// The pointers own nothing: the objects must stay alive until the merge ends, and no Node outlasts
// it.
struct Node {
  MeshRenderer* renderer;
  SceneObject* root;
  int32_t shader;  // -1: it can't be merged
};
using Group = std::vector<Node>;
using Groups = std::vector<Group>;

// Finding the nodes

int32_t shaderOf(const Renderer& renderer) {
  const Material* material = renderer.sharedMaterial();
  if (!material) return -1;
  // A branch shader, if the config has one for this material, goes before the material's own.
  return StaticMeshShaderConfig::ShaderNameToIndex(
      StaticMeshShaderConfig::GetBranchShader(material).value_or(material->shader().name()));
}

// Each object lands in exactly one list: in nodes if it has a renderer, whatever its shader, else
// in bare. Its children are visited either way, so a renderer under an empty parent is still
// found.
void SelectRenderObject(SceneObject& object, SceneObject& root, Group& nodes, Objects& bare) {
  if (auto* renderer = object.get<MeshRenderer>())
    nodes.push_back({renderer, &root, shaderOf(*renderer)});
  else
    bare.emplace_back(&object);
  for (const Transform* child : object.transform().children()) SelectRenderObject(child->object(), root, nodes, bare);
}

// Those that can be merged, by shader.
auto AnalyseMaterial(std::span<const Ref<SceneObject>> roots, Objects& leftWhole, Objects& leftAlone) {
  Groups trees;
  for (const Ref<SceneObject>& root : roots) {
    if (!root) continue;
    // One animated part rules out the whole root, since a merged mesh is fixed in the world's
    // space and couldn't follow it.
    if (root->getInChildren<Animator>(true) || root->getInChildren<Animation>(true))
      leftWhole.push_back(root);
    else
      SelectRenderObject(*root, *root, trees.emplace_back(), leftAlone);
  }

  std::array<Group, StaticMeshShaderConfig::ShaderNum> byShader;
  // Refused roots without a renderer of their own wait here, to come after the others in
  // leftWhole.
  Objects bareRoots;
  for (const Group& tree : trees) {
    // A single node with shader -1 refuses its whole tree: of five renderers with one such, all
    // five go to leftAlone and none to byShader. An empty tree isn't refused, so tree[0] below is
    // read only where there is one.
    const bool refused = std::ranges::find(tree, -1, &Node::shader) != tree.end();
    if (refused) (tree[0].root->get<MeshRenderer>() ? leftWhole : bareRoots).emplace_back(tree[0].root);
    for (const Node& node : tree)
      if (refused)
        leftAlone.emplace_back(&node.renderer->object());
      else
        byShader[size_t(node.shader)].push_back(node);
  }
  leftWhole.insert(leftWhole.end(), bareRoots.begin(), bareRoots.end());
  return byShader;
}

// Grouping them

int32_t lightmapOf(const Node& node) { return node.renderer->lightmapIndex; }
// 0 means no main texture. The material needs no check, as shaderOf gave -1 to nodes without one
// and those never get here.
int32_t textureOf(const Node& node) {
  const Texture* texture = node.renderer->sharedMaterial()->mainTexture();
  return texture ? texture->instanceId() : 0;
}

Groups SplitObjectList(Group nodes) {
  // Brings equal lightmaps together, the highest index first, so a look at the last node is enough
  // to see where a new group must start. 23 nodes of one lightmap become groups of 10, 10 and 3.
  std::ranges::stable_sort(nodes, std::greater(), lightmapOf);
  Groups groups;
  for (const Node& node : nodes) {
    if (groups.empty() || groups.back().size() == StaticMeshMerger::m_nMaxMergeNum ||
        lightmapOf(groups.back().back()) != lightmapOf(node))
      groups.emplace_back();
    groups.back().push_back(node);
  }
  return groups;
}

// Takes only the order of the nodes from the groups before; their bounds are dropped. Each name
// begins a group of its own, because i starts at 0 for it. If the limit were 4, six nodes of one
// name would give groups of 4 and 2.
Groups ResplitObjectByObjectName(const Groups& before) {
  OrderedMap<std::string, Group> byName;
  for (const Group& group : before)
    for (const Node& node : group) byName[node.renderer->name()].push_back(node);
  Groups groups;
  for (const auto& [name, nodes] : byName)
    for (size_t i = 0; i < nodes.size(); ++i) {
      if (i % StaticMeshShaderConfig::s_nMaxEffectMergeNum == 0) groups.emplace_back();
      groups.back().push_back(nodes[i]);
    }
  return groups;
}

// Those with another texture than the first of their group leave it for groups at the end.
Groups ResplitObjectByTexture(Groups groups) {
  // The count is taken before the loop, so groups added at the end aren't visited; each of them
  // has one texture already. The groups are reached by index because push_back may move them.
  for (size_t i = 0, count = groups.size(); i < count; ++i) {
    if (groups[i].size() < 2) continue;
    const int32_t first = textureOf(groups[i][0]);
    if (first == 0) {
      logError("物体找不到主贴图，合并错误");
      continue;
    }
    OrderedMap<int32_t, Group> others;
    // Goes backwards, so nodes that leave are in reverse order in their new groups. With textures
    // A, B, A, C, B the first and third stay, the fifth and second form the group of B, and the
    // fourth that of C. They are copied before erase_if removes them.
    for (auto node = groups[i].rbegin(); node != groups[i].rend(); ++node)
      if (textureOf(*node) != first) others[textureOf(*node)].push_back(*node);
    std::erase_if(groups[i], [&](const Node& node) { return textureOf(node) != first; });
    for (auto& [texture, group] : others) groups.push_back(std::move(group));
  }
  return groups;
}

// Nothing is won by a root whose nodes are all alone.
void CleanSingleObjectList(Groups& groups, Objects& leftWhole) {
  OrderedMap<SceneObject*, bool> shares;
  for (const Group& group : groups)
    for (const Node& node : group) shares[node.root] |= group.size() > 1;
  for (const auto& [root, shared] : shares)
    if (!shared) leftWhole.emplace_back(root);
  // The first node is enough to decide: a group of two or more has marked the roots of all its
  // nodes, so only groups of one can go. A root with nodes in a group of 3 and a group of 1 keeps
  // both.
  std::erase_if(groups, [&](const Group& group) { return !shares[group[0].root]; });
}

// Merging a group

using Records = std::vector<MergedObjectData>;

// Puts the streams one after another, unchanged. Triangle indices must therefore already count
// from where the record's vertices begin in the merged mesh.
template <class T>
std::vector<T> joined(const Records& records, std::vector<T> MergedObjectData::* stream) {
  std::vector<T> all;
  for (const MergedObjectData& record : records)
    all.insert(all.end(), (record.*stream).begin(), (record.*stream).end());
  return all;
}

// Entry i belongs to record i, the same index that MergePartialObjects gave that record.
template <class T>
std::vector<T> column(const Records& records, T MergedObjectData::* value) {
  std::vector<T> all;
  for (const MergedObjectData& record : records) all.push_back(record.*value);
  return all;
}

Mesh* MergerMesh(const Records& records) {
  Mesh* mesh = create<Mesh>();
  mesh->setName("newMesh");
  mesh->setPositions(joined(records, &MergedObjectData::vertices));
  mesh->setNormals(joined(records, &MergedObjectData::normals));
  mesh->setTriangles(joined(records, &MergedObjectData::triangles));
  mesh->setUVs(0, joined(records, &MergedObjectData::uv));
  mesh->setUVs(1, joined(records, &MergedObjectData::uv2));
  mesh->setUVs(2, joined(records, &MergedObjectData::uv3));
  return mesh;
}

// Without its shader the group looks like its first object.
void MergerMaterial(Renderer& renderer, MergedObjectData& first, int32_t index) {
  Shader* shader = StaticMeshShaderConfig::IdToShader(index);
  if (!shader) {
    LDebug::Warning("Merge Shader Missing");
    renderer.setMaterial(*first.originRenderer->sharedMaterial());
    return;
  }
  Material& material = renderer.setMaterial(Material(shader));
  first.RetriveTexture();
  material.setMainTexture(first._texture.get());
  if (scrolls(index)) {
    first.RetriveTexture2();
    material.setTexture("_Texture2", first._texture2.get());
    for (const char* name : {"_Scroll_X_Y_2X_2Y", "_Color"}) material.setVector(name, first.RetrieveVector(name));
    material.setFloat("_MMultiplier", first.RetrieveFloat("_MMultiplier"));
  }
}

// The component gives the material the values of each object.
void AddMergerScrip(SceneObject& merged, Records& records, int32_t shader) {
  auto& values = merged.add<SceneCombinedObjectColorSet>();
  values.m_nShaderType = shader;
  if (hasColors(shader)) {
    // Each record has to fetch its values before column copies them out.
    for (MergedObjectData& record : records) record.RetrieveColor();
    values.m_arrColor = column(records, &MergedObjectData::_vColor);
  } else if (hasTones(shader)) {
    for (MergedObjectData& record : records) record.RetrieveCustomData();
    values.m_arrColor = column(records, &MergedObjectData::_vLightingColor);
    values.m_arrShadowColor = column(records, &MergedObjectData::_vShadowColor);
    values.m_arrRotX = column(records, &MergedObjectData::_vRotX);
    values.m_arrShadowIntensity = column(records, &MergedObjectData::_fShadowIntensity);
    values.m_arrAmbientIntensity = column(records, &MergedObjectData::_fAmbientIntensity);
  } else if (scrolls(shader)) {
    // There is one offset for the whole group, not an array, so the first object speaks for all
    // that ResplitObjectByObjectName put together.
    values.m_mainUvOffset = records[0].RetrieveVector("_MainTex_ST");
    values.m_secondUvOffset = records[0].RetrieveVector("_Texture2_ST");
  }
  // Comes last, when the fields are filled and MergerMaterial has given the renderer its material.
  values.UpdateMatData();
}

SceneObject* MergePartialObjects(const Group& group) {
  Records records;
  int32_t vertices = 0;
  // Each record is told its index and how many vertices come before it: with 24, 24 and 36
  // vertices the starts are 0, 24 and 48.
  for (const Node& node : group)
    vertices += records.emplace_back(node.renderer->object(), int32_t(records.size()), vertices, false, true)._nVertNum;

  SceneObject* merged = SceneObject::make("merger");
  merged->add<MeshFilter>().setSharedMesh(MergerMesh(records));
  auto& renderer = merged->add<MeshRenderer>();
  MergerMaterial(renderer, records[0], group[0].shader);
  renderer.lightmapIndex = records[0]._nLightmapIndex;
  AddMergerScrip(*merged, records, group[0].shader);
  return merged;
}

}  // namespace

void StaticMeshMerger::MergeStaticObject(std::span<const Ref<SceneObject>> listInObject, Objects& listOutObject,
                                         Objects& listFilteredPref, Objects* listFilteredObject) {
  // Takes the nodes left out when the caller gave no list for them.
  Objects unwanted;
  Groups groups;
  for (Group& nodes :
       AnalyseMaterial(listInObject, listFilteredPref, listFilteredObject ? *listFilteredObject : unwanted)) {
    if (nodes.empty()) continue;
    // Has to be read before the next line moves the nodes away.
    const bool byName = scrolls(nodes[0].shader);
    Groups some = SplitObjectList(std::move(nodes));
    some = byName ? ResplitObjectByObjectName(some) : ResplitObjectByTexture(std::move(some));
    groups.insert(groups.end(), some.begin(), some.end());
  }
  // Waits for the groups of all shaders, as the nodes of one root may be spread over several.
  CleanSingleObjectList(groups, listFilteredPref);
  for (const Group& group : groups) listOutObject.emplace_back(MergePartialObjects(group));
}

void StaticMeshMerger::DestroyMerged(SceneObject& merged) {
  // The mesh and the material are reached through the object, so they go before it.
  destroy(merged.get<MeshFilter>()->sharedMesh());
  destroy(merged.get<MeshRenderer>()->sharedMaterial());
  destroy(&merged);
}

}  // namespace client
