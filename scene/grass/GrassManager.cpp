/*
 * Grows a map's grass in two stages. A worker scatters the blades into a shared job object, and
 * Plant, called until it returns true, makes meshes, materials and a tree of objects from them.
 * Update then sends the focus and the fading distance to the materials, and Clear takes everything
 * down, also before new grass is applied.
 */
#include "scene/grass/GrassManager.h"

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/ShaderIds.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "graphics/ShaderManager.h"
#include "platform/base/random.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/grass/GrassMeshes.h"

namespace client {

static Material* materialOf(PlantData& plants, Texture2D& blades) {
  Texture2D* lightmap = plants.m_rLightMapResource.texture();
  // The shader follows the lightmap: the one with a map is used only when there is a texture to
  // fill _Texture2.
  auto* material = create<Material>(
      ShaderManager::Inst()->GetShader(lightmap ? ShaderIds::SHADER_GRASS_CUSTOM_MAP : ShaderIds::SHADER_GRASS));
  if (lightmap) {
    material->setTexture("_Texture2", lightmap);
    material->setTextureOffset("_Texture2", plants.m_vLightMapOffset);
    material->setTextureScale("_Texture2", plants.m_vLightMapTiling);
  }
  const TerrainDataVx& terrain = plants.m_dTerrainDataVx;
  material->setMainTexture(&blades);
  material->setVector("_Wavex", {0.012f, 0.02f, 0.06f, 0.024f});
  material->setVector("_Wavez", {0.006f, 0.02f, 0.02f, 0.05f});
  material->setVector("_Wave", {0.6f, 1, 0.8f, 2.4f});
  material->setVector("_Wind", {0.5f, terrain.wavingGrassSpeed, 2 * terrain.wavingGrassAmount, 1});
  return material;
}

static SceneObject& childOf(SceneObject& parent, const std::string& name) {
  SceneObject& child = *SceneObject::make(name);
  child.transform().setParent(&parent.transform(), Transform::Keep::Local);
  return child;
}

// Shared by the manager and both callbacks, which keeps the plant data alive while the worker
// reads them. The worker fills the layers, and the main thread touches them only once done is set,
// so no lock is needed.
struct GrassManager::Scattered {
  std::shared_ptr<PlantBlockData> plants;
  std::vector<std::vector<GrassBlades>> layers;
  bool done = false;  // main thread
};

void GrassManager::ApplySceneGrass(const std::shared_ptr<PlantBlockData>& plants, int32_t mapWidth, int32_t mapHeight) {
  Clear();
  // Leaves m_scattered empty, so Plant reports true at once although nothing grows.
  if (!plants->m_dInnerData.m_enable) return;
  m_scattered = std::make_shared<Scattered>(Scattered{.plants = plants, .layers = {}});
  // Captures the job and plain values but not the manager, which may be cleared or gone before the
  // worker ends.
  const auto scatter = [job = m_scattered, mapSize = Vec2(mapWidth, mapHeight), seed = randomInt(0, INT32_MAX)] {
    seedRandom(uint64_t(seed));  // the game's own random numbers decide where it grows
    PlantData& data = job->plants->m_dInnerData;
    for (size_t layer = 0; layer < data.m_vDetailMap.size(); ++layer)
      job->layers.push_back(ScatterGrass(data, layer, mapSize));
  };
  const auto done = [job = m_scattered](int32_t) { job->done = true; };
  ThreadPoolSingleton::Inst()->QueueWorkItem(scatter, done, eWorkerThreadType::eWorkerLogic, "grass");
}

bool GrassManager::Plant() {
  if (!m_scattered) return true;
  if (!m_scattered->done) return false;
  // Taken out first, so a later call finds nothing to plant twice; the local pointer keeps the
  // data until the end of this one.
  const auto scattered = std::exchange(m_scattered, nullptr);
  PlantData& plants = scattered->plants->m_dInnerData;
  m_grassModel = SceneObject::make("GrassModels");
  m_grassModel->keepAcrossScenes();
  // Kept squared: a distance of 50 becomes 2500. Update carries this value over each time.
  m_vPosition.z = float(plants.m_distance) * float(plants.m_distance);
  for (size_t layer = 0; layer < scattered->layers.size(); ++layer)
    addLayer(plants, layer, std::move(scattered->layers[layer]));
  m_grassModel->setActive(m_bIsVisible);
  return true;
}

void GrassManager::addLayer(PlantData& plants, size_t layer, std::vector<GrassBlades> meshes) {
  DetailPrototypeVx& kind = plants.VDetails()[layer];
  // Checked before any object is made, so a layer left out leaves no empty node. The names keep
  // the layer's number and may then have gaps.
  if (!kind.GrassTexture()) return LDebug::Error("grass is left out for lack of its texture ", kind.m_textureName);
  Material* material = m_materials.emplace_back(materialOf(plants, *kind.GrassTexture())).get();
  SceneObject& root = childOf(*m_grassModel, "Grass_Layer" + std::to_string(layer));
  for (GrassBlades& blades : meshes) {
    // Counted before the node is added, so numbers start at 0 and a mesh and its node share one.
    const std::string number = std::to_string(root.transform().childCount());
    Mesh* mesh = m_vPlantMesh.emplace_back(MakeGrassMesh(std::move(blades))).get();
    mesh->setName("GrassMesh" + number);
    SceneObject& node = childOf(root, "Grass_" + std::to_string(layer) + "_" + number);
    node.add<MeshFilter>().setSharedMesh(mesh);
    node.add<MeshRenderer>().setSharedMaterial(material);
  }
  // Comes after the loop because it must reach the nodes made there.
  root.setLayerOfAll(eCullLayerDefine::eCL_SceneModel);  // with the rest of the map, which cutscenes show too
  auto& option = root.add<GameObjectOption>();
  option.CatchComponent(root.transform(), true);
  option.Optimize();
}

void GrassManager::Clear() {
  // A job still at work keeps its own object and ends there; its done flag no longer reaches the
  // manager.
  m_scattered = nullptr;
  // The root is kept across scenes, so a change of scene doesn't end it, and this call has to.
  destroyNow(m_grassModel);
  for (const Ref<Mesh>& mesh : std::exchange(m_vPlantMesh, {})) destroyNow(mesh);
  for (const Ref<Material>& material : std::exchange(m_materials, {})) destroyNow(material);
}

void GrassManager::SetGrassVisible(bool visible) {
  m_bIsVisible = visible;
  if (m_grassModel) m_grassModel->setActive(visible);
}

void GrassManager::Update(Vec3 focus) {
  static const int position = propertyId("_Posit");
  // The height of the focus is dropped. A focus of (10, 3, 20) with a distance of 50 gives x 10, y
  // 20 and z 2500.
  m_vPosition = Vec4(focus.x, focus.z, m_vPosition.z, m_vPosition.w);
  for (const Ref<Material>& material : m_materials)
    if (material) material->setVector(position, m_vPosition);
}

}  // namespace client
