/*
 * Keeps the state that renderers share (materials, private copies, property block, sorting layer)
 * and tells the render queue when one is switched on or off. The queue then asks for material and
 * bounds to cull and sort, and submit() fills in mesh, matrix and material for drawing. drawMesh()
 * goes past the components and leaves its mesh in the queue's loose list.
 */
#include "platform/gfx/render/renderer.h"

#include <algorithm>
#include <iterator>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/queue.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// A layer's id is its index here, and Default has to stay at 3, the number that Renderer and
// SortingGroup start with. A name put in between would shift the ids of those behind it.
constexpr std::string_view kSortingLayers[] = {"Far Entity", "Terrain", "Scene Entity", "Default", "Top Most"};

}  // namespace

int SortingLayer::idOf(std::string_view name) {
  const auto at = std::find(std::begin(kSortingLayers), std::end(kSortingLayers), name);
  return at != std::end(kSortingLayers) ? int(at - std::begin(kSortingLayers)) : -1;
}

std::string_view SortingLayer::nameOf(int id) {
  return id >= 0 && id < int(std::size(kSortingLayers)) ? kSortingLayers[id] : std::string_view();
}

Material* Renderer::sharedMaterial() const { return materials_.empty() ? nullptr : materials_[0].get(); }

// Leaves at most one material and drops the private copies, except the given one if it is such a
// copy. setMaterial() relies on that exception: it adds its new copy first, and this call then
// clears away the older ones.
void Renderer::setSharedMaterial(Material* material) {
  materials_.clear();
  if (material) materials_.emplace_back(material);
  std::erase_if(copies_, [&](const auto& copy) { return copy.get() != material; });
}

Material& Renderer::setMaterial(const Material& original) {
  Material* copy = copies_.emplace_back(create<Material>(original)).get();
  setSharedMaterial(copy);
  return *copy;
}

// Copies the material at this place unless it is already one of copies_, so repeated calls give
// the same one. An empty place stays null; the index must be below materials_.size().
Material* Renderer::ownAt(size_t i) {
  if (materials_[i] && std::ranges::find(copies_, materials_[i].get(), &PrivateCopy<Material>::get) == copies_.end())
    materials_[i] = copies_.emplace_back(create<Material>(*materials_[i])).get();
  return materials_[i].get();
}

Material* Renderer::material() { return materials_.empty() ? nullptr : ownAt(0); }

// Even a caller who just reads the list gets a private copy for each filled place.
std::vector<Material*> Renderer::materials() {
  std::vector<Material*> out;
  for (size_t i = 0; i < materials_.size(); ++i) out.push_back(ownAt(i));
  return out;
}

void Renderer::setPropertyBlock(const PropertySet* block) {
  // Kept apart from the values, so that a block without values still counts as set.
  hasBlock_ = block;
  if (block)
    block_ = *block;
  else
    block_.clear();
}

// Both mean the frame that is being drawn: before its drawing that is the last one.
bool Renderer::visible() const { return drawnFrame_ >= 0 && drawnFrame_ >= frameCount() - 1; }

void Renderer::onEnabled() { RenderQueue::add(*this); }
void Renderer::onDisabled() { RenderQueue::remove(*this); }

void Renderer::describe(ClassOf<Renderer>& c) {
  c.name("Renderer").base<Component>();
  c.save("materials", &Renderer::materials_);
  c.save("propertyBlock", &Renderer::block_).save("hasPropertyBlock", &Renderer::hasBlock_);
  c.open("sortingLayerID", &Renderer::sortingLayer).open("sortingOrder", &Renderer::sortingOrder);
  c.open("lightmapIndex", &Renderer::lightmapIndex).open("lightmapScaleOffset", &Renderer::lightmapScaleOffset);
  c.open("shadowCastingMode", &Renderer::castShadows).open("receiveShadows", &Renderer::receiveShadows);
  c.open("grey", &Renderer::grey);
  c.save("lightProbes", &Renderer::lightProbes).save("reflectionProbes", &Renderer::reflectionProbes);
  c.save("motionVectors", &Renderer::motionVectors);
}

// --- MeshRenderer

Mesh* MeshRenderer::mesh() const {
  // Searched for at each call until a filter is found, then remembered. Nothing but a MeshFilter
  // is stored here, which the cast below relies on.
  if (!filter_) filter_ = object().get<MeshFilter>();
  return filter_ ? static_cast<MeshFilter&>(*filter_).sharedMesh() : nullptr;
}

// Without a mesh the bounds shrink to a point at the object's position.
Bounds MeshRenderer::bounds() const {
  const Mesh* mesh = this->mesh();
  return mesh ? transformed(transform().localToWorld(), mesh->bounds()) : Bounds{transform().position(), Vec3(0.0f)};
}

bool MeshRenderer::submit(Camera&, DrawItem& item) {
  item.mesh = mesh();
  item.matrix = transform().localToWorld();
  item.material = sharedMaterial();
  return item.mesh;
}

void MeshRenderer::describe(ClassOf<MeshRenderer>& c) { c.name("MeshRenderer").base<Renderer>(); }

Bounds StrokeRenderer::bounds() const { return {transform().position(), Vec3(0.0f)}; }
void StrokeRenderer::describe(ClassOf<StrokeRenderer>& c) { c.name("StrokeRenderer").base<Renderer>(); }
void LineRenderer::describe(ClassOf<LineRenderer>& c) { c.name("LineRenderer").base<StrokeRenderer>(); }
void TrailRenderer::describe(ClassOf<TrailRenderer>& c) { c.name("TrailRenderer").base<StrokeRenderer>(); }

void drawMesh(Mesh& mesh, const Mat4& matrix, Material& material, int layer, const PropertySet* block) {
  // The queue shifts the culling mask by this number, so it has to be one of its 32 bits.
  if (layer < 0 || layer > 31) throw OutOfRange("there is no layer " + std::to_string(layer));
  looseMeshes().push_back({&mesh, matrix, &material, layer, block ? *block : PropertySet()});
}

}  // namespace platform
