// GrassManager: the grass of a 3D map. It is planted once and never changes; its shader lets it wave, and thin out with
// the distance from the focus. It ends with its manager.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class Mesh;
class SceneObject;
}  // namespace platform

namespace client {

struct PlantData;

class GrassManager {
 public:
  GrassManager() = default;
  GrassManager(const GrassManager&) = delete;
  ~GrassManager() { Clear(); }

  // In place of what grew before. The data hold the textures and must outlive the grass; a layer without its texture is
  // left out.
  void ApplySceneGrass(PlantData& plants, int32_t mapWidth, int32_t mapHeight);
  void Clear();
  // Also for grass that is planted later.
  void SetGrassVisible(bool visible);
  void Update(Vec3 focus);

 private:
  void addLayer(PlantData& plants, size_t layer, Vec2 mapSize);

  Ref<SceneObject> m_grassModel;  // the root
  std::vector<Ref<Mesh>> m_vPlantMesh;
  std::vector<Ref<Material>> m_materials;  // a layer each
  bool m_bIsVisible = true;
  Vec4 m_vPosition;  // the focus on the ground, and the square of the distance at which grass ends
};

}  // namespace client
