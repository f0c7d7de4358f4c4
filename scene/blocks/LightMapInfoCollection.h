// LightMapInfoCollection: which part of which lightmap each renderer of an entity's model uses, and which of its
// materials show the small lights of the scene.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class SceneObject;
}  // namespace platform

namespace client {

class BlockIO;

// How a model or a merged group takes part in the small lights.
struct LightInfo {
  bool m_use = false;
  bool m_useAll = false;  // all four, not only the nearest
  bool m_noLight = false;
  int32_t m_materialCount = 0;
  Vec3 m_position;
  std::vector<Ref<Material>> m_materials;  // of the model that is shown now, m_materialCount at most

  void Layout(BlockIO& io);
};

// One node of the model.
struct LightMapInfo {
  int32_t m_selfIndex = -1, m_parentIndex = -1;  // places in the collection
  std::string m_nodeName;
  bool m_haveRenderer = false;
  int32_t m_lightmapIndex = -1;  // -1: none
  Vec4 m_lightmapScaleOffset{1, 1, 0, 0};
  bool m_sceneLightCheck = false, m_sceneLightUseAll = false;
  std::vector<size_t> m_childs;  // after RebuildTree

  void Layout(BlockIO& io);
};

struct LightMapInfoCollection {
  int32_t m_entityIndex = 0;
  LightInfo m_lightInfo;
  std::vector<LightMapInfo> m_lightMapInfo;  // the model's root first

  // Links the nodes; siblings come in the reverse of their order.
  void RebuildTree();
  // Gives the materials of an instance their lightmaps, and collects those for m_lightInfo.
  void ApplySetting(SceneObject& model);

  void Layout(BlockIO& io);

 private:
  void _Internal_ApplySetting(SceneObject& node, const LightMapInfo& info);
};

}  // namespace client
