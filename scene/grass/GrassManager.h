// GrassManager: the grass of a 3D map. It is planted once and never changes; its shader lets it wave, and thin out with
// the distance from the focus. It ends with its manager.
//
//   grass.ApplySceneGrass(plants, 64, 64);
//   ...each frame:
//   if (grass.Plant()) ...it is there...
#pragma once

#include <memory>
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

class PlantBlockData;
struct PlantData;
struct GrassBlades;

class GrassManager {
 public:
  GrassManager() = default;
  GrassManager(const GrassManager&) = delete;
  ~GrassManager() { Clear(); }

  // In place of what grew before; a worker scatters the blades. The data hold the textures and must outlive the grass;
  // a layer without its texture is left out.
  void ApplySceneGrass(const std::shared_ptr<PlantBlockData>& plants, int32_t mapWidth, int32_t mapHeight);
  // Plants what the worker has scattered. False while it is at work.
  bool Plant();
  void Clear();
  // Also for grass that is planted later.
  void SetGrassVisible(bool visible);
  // The player wants to see any; the map asks when the quality changes.
  static inline bool s_bWanted = true;
  // It is thickest there.
  void Update(Vec3 focus);

 private:
  struct Scattered;
  void addLayer(PlantData& plants, size_t layer, std::vector<GrassBlades> meshes);

  std::shared_ptr<Scattered> m_scattered;  // until it is planted
  Ref<SceneObject> m_grassModel;           // the root
  std::vector<Ref<Mesh>> m_vPlantMesh;
  std::vector<Ref<Material>> m_materials;  // a layer each
  bool m_bIsVisible = true;
  Vec4 m_vPosition;  // the focus on the ground, and the square of the distance at which grass ends
};

}  // namespace client
