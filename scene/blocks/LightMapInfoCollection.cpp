/*
 * Keeps, for one entity, a flat list of its model's nodes with their lightmap settings, and
 * applies them to an instance of the model. Layout checks the parent links, RebuildTree turns them
 * into child lists, and ApplySetting walks those lists and the model's transforms side by side.
 * RebuildTree has to run before ApplySetting; otherwise the walk ends at the root.
 */
#include "scene/blocks/LightMapInfoCollection.h"

#include <algorithm>

#include "platform/base/text.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "scene/blocks/BlockIO.h"
#include "scene/lights/LightMapTextures.h"

namespace client {

void LightInfo::Layout(BlockIO& io) { io(m_use, m_useAll, m_noLight, m_materialCount, m_position); }

void LightMapInfo::Layout(BlockIO& io) {
  io(m_lightmapIndex, m_lightmapScaleOffset, m_selfIndex, m_parentIndex, m_haveRenderer, m_nodeName, m_sceneLightCheck,
     m_sceneLightUseAll);
}

void LightMapInfoCollection::Layout(BlockIO& io) {
  io(m_entityIndex);
  // The count stands before m_lightInfo and the nodes after it, so list() can't be used. A node
  // takes 33 bytes with an empty name.
  m_lightMapInfo.resize(io.count(m_lightMapInfo.size(), 33));
  m_lightInfo.Layout(io);
  for (LightMapInfo& node : m_lightMapInfo) {
    node.Layout(io);
    const bool root = &node == m_lightMapInfo.data() || node.m_selfIndex == 0;
    // A parent of -1 becomes a huge size_t and fails the comparison too.
    BlockIO::Require(root || size_t(node.m_parentIndex) < m_lightMapInfo.size(), "a lit node has no parent");
  }
}

// Every node gets one parent and the root none, so no circle can be reached from it.
void LightMapInfoCollection::RebuildTree() {
  // Clearing first lets the tree be built again without doubled children.
  for (LightMapInfo& node : m_lightMapInfo) node.m_childs.clear();
  for (size_t i = m_lightMapInfo.size(); i-- > 1;)
    if (const LightMapInfo& node = m_lightMapInfo[i]; node.m_selfIndex != 0)
      m_lightMapInfo.at(size_t(node.m_parentIndex)).m_childs.push_back(i);
}

void LightMapInfoCollection::ApplySetting(SceneObject& model) {
  m_lightInfo.m_materials.clear();
  if (!m_lightMapInfo.empty()) _Internal_ApplySetting(model, m_lightMapInfo[0]);
}

void LightMapInfoCollection::_Internal_ApplySetting(SceneObject& node, const LightMapInfo& info) {
  Renderer* renderer = info.m_haveRenderer ? node.get<Renderer>() : nullptr;
  if (renderer && renderer->sharedMaterial()) {
    if (LightMapTextures::Get(info.m_lightmapIndex) && renderer->sharedMaterial()->hasProperty("_LightMap")) {
      Material& material = *renderer->material();
      material.setVector("_LightMapOffset", info.m_lightmapScaleOffset);
      LightMapTextures::Bind(material, info.m_lightmapIndex);
    }
    // At most m_materialCount materials are collected, in the order of the walk, parents before
    // their children.
    if (info.m_sceneLightCheck && std::ssize(m_lightInfo.m_materials) < m_lightInfo.m_materialCount)
      m_lightInfo.m_materials.push_back(renderer->material());
  }
  const std::vector<Transform*>& children = node.transform().children();
  for (const size_t place : info.m_childs) {
    const LightMapInfo& child = m_lightMapInfo[place];
    // Names match without regard to case, and the first match wins. A node that the model lacks is
    // skipped with all that is below it.
    const auto found = std::ranges::find_if(
        children, [name = toLower(child.m_nodeName)](const Transform* one) { return toLower(one->name()) == name; });
    if (found != children.end()) _Internal_ApplySetting((*found)->object(), child);
  }
}

}  // namespace client
