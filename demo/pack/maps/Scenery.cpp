/*
 * Gathers the shapes of the models that a map uses and sets copies of them on its ground. The
 * constructor places the entities first and then scatters the rest, which has to keep clear of
 * what stands already. prop() walks a model's tree once, takes what is drawn into parts in the
 * model's own space, and measures them. From these measures and its own place, turn and size, a
 * Standing tells what it covers, how far it reaches and how brightly it glows.
 */
#include "demo/pack/maps/Scenery.h"

#include <algorithm>

#include "demo/pack/types/Types.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/skin/bake.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// Shapes

namespace {

// Works the node's matrix and the material's texture scale and offset into the mesh itself, so
// that a part can be drawn without either.
Prop::Part partOf(const Mesh& mesh, const Material& material, const Mat4& toModel) {
  Prop::Part part{.texture = material.mainTexture() ? material.mainTexture()->name() : "",
                  .color = Vec4(material.color()),
                  .twoTone = material.hasProperty("_rotX"),
                  .solid = material.shader().renderQueue() <= eRenderQueue::eGeometryQueue,
                  .first = material.renderQueue() < eRenderQueue::eGeometryQueue};
  StaticMeshData& out = part.mesh;
  for (const Vec3& position : mesh.positions()) out.m_vertices.push_back(transformPoint(toModel, position));
  const Mat4 forNormals = glm::transpose(inverse(toModel));  // they stay upright on stretched nodes
  for (const Vec3& normal : mesh.normals()) out.m_normals.push_back(transformDirection(forNormals, normal));
  // Normals and UVs that the mesh lacks are filled in, so that both lists are as long as the
  // vertices.
  out.m_normals.resize(out.m_vertices.size(), {0, 1, 0});
  out.m_uv = mesh.uvs(0);
  out.m_uv.resize(out.m_vertices.size());
  const int main = propertyId("_MainTex");
  for (Vec2& uv : out.m_uv) uv = uv * material.getTextureScale(main) + material.getTextureOffset(main);
  out.m_triangles = mesh.triangles();
  // A scale of (-1, 1, 1) has the determinant -1; the triangle 0 1 2 then becomes 1 0 2.
  if (glm::determinant(Mat3(toModel)) < 0)  // mirrored nodes turn their triangles round
    for (size_t i = 0; i + 2 < out.m_triangles.size(); i += 3) std::swap(out.m_triangles[i], out.m_triangles[i + 1]);
  out.m_bounds = boundsOf(out.m_vertices);
  if (const std::vector<Color> paint = mesh.colors(); !paint.empty()) {  // a copy has a single colour
    Vec4 sum(0);
    for (const Color& color : paint) sum += Vec4(color);
    // The mean goes by vertices, not by area: as many white as black ones halve the colour.
    part.color *= sum / float(paint.size());
  }
  return part;
}

// A figure is as it stands before it moves.
void addSkin(Prop& prop, const SkinnedMeshRenderer& renderer) {
  const Transform& node = renderer.transform();
  const Ref<Mesh> shape = create<Mesh>();
  bake(renderer, *shape);
  // Only the node's place and turn are applied here, not its scale, unlike the meshes that go
  // through localToWorld.
  prop.parts.push_back(
      partOf(*shape, *renderer.sharedMaterial(), transformMatrix(node.position(), node.rotation(), Vec3(1))));
  destroyNow(shape);
}

// What hangs below an inactive node is hidden too. Hidden nodes give no parts but still get an
// entry, so that the numbers of parents stay right.
void addNode(Prop& prop, const Transform& node, int32_t parent, bool shown = true) {
  const auto* renderer = node.object().get<MeshRenderer>();
  const auto* filter = node.object().get<MeshFilter>();
  const Material* material = renderer ? renderer->sharedMaterial() : nullptr;
  if (shown && material && filter && filter->sharedMesh())
    prop.parts.push_back(partOf(*filter->sharedMesh(), *material, node.localToWorld()));
  if (const auto* skin = node.object().get<SkinnedMeshRenderer>(); shown && skin && skin->sharedMaterial())
    addSkin(prop, *skin);

  const bool lit = material && material->hasProperty("_centerPos");
  // Taken before the push, so it is this node's own place; the children name it as their parent,
  // and the root has -1.
  const auto self = int32_t(prop.nodes.m_lightMapInfo.size());
  prop.nodes.m_lightMapInfo.push_back({self, parent, node.name(), material != nullptr});
  prop.nodes.m_lightMapInfo.back().m_sceneLightCheck = lit;
  prop.nodes.m_lightInfo.m_materialCount += lit;
  prop.nodes.m_lightInfo.m_use |= lit;
  for (const Transform* child : node.children()) addNode(prop, *child, self, shown && child->object().active());
}

// Compared with a model's own heights in measure(), but with those of the scaled and lifted copy
// in covers().
constexpr float kChestHeight = 1.2f;

void measure(Prop& prop) {
  std::vector<Vec3> all, low;
  for (const Prop::Part& part : prop.parts)
    for (const Vec3& vertex : part.mesh.m_vertices) {
      all.push_back(vertex);
      // Only low vertices make the foot, so a tree whose crown begins at 2 units covers no more
      // than its trunk does.
      if (vertex.y < kChestHeight) low.push_back(vertex);
    }
  // An effect has no parts, so it gets a fixed box and no foot.
  prop.bounds = all.empty() ? Bounds{{0, 1, 0}, Vec3(2)} : boundsOf(all);
  if (const Bounds foot = boundsOf(low); !low.empty())
    prop.foot = MapPatch{{foot.center.x, foot.center.z}, Vec2(foot.extents.x, foot.extents.z) * 2.f};
}

}  // namespace

// Copies keep the address of what this returns, so `props_` must not move its entries. An effect
// wins over a model of the same name.
const Prop& Scenery::prop(const std::string& name) {
  const auto [found, isNew] = props_.try_emplace(name);
  Prop& made = found->second;
  if (!isNew) return made;
  if (!(made.resource = job_.find(eResType::eEffect, name))) {
    job_.numberOf(eResType::eModel, name);
    made.resource = job_.find(eResType::eModel, name);
    WithTemplateTree(job_, *made.resource->row, made.resource->source,
                     [&](SceneObject& root) { addNode(made, root.transform(), -1); });
  }
  measure(made);
  return made;
}

// Copies

Mat4 Standing::matrix() const { return transformMatrix(position, quatFromEuler({0, turn, 0}), Vec3(size)); }
Bounds Standing::bounds() const { return transformed(matrix(), prop->bounds); }

float Standing::reach() const {
  if (block) return *block * size;
  // A circle about the copy's origin that holds the foot at any turn. A foot of 2 by 2 whose
  // middle is 1 away reaches 1 + 2.83 / 2 = 2.41 at size 1.
  return prop->foot ? (glm::length(prop->foot->at) + glm::length(prop->foot->size) / 2) * size : 0;
}

float Standing::glowAt(Vec2 place) const {
  // Falls with the square of the distance: with a range of 4, a place 2 away gets 0.25, and from 4
  // on it is 0. The range must not be 0.
  const float near = std::max(1 - std::hypot(place.x - at.x, place.y - at.y) / glowRange, 0.f);
  return near * near;
}

bool Standing::covers(Vec2 place, float margin) const {
  // A radius of 0 covers nothing, whatever the margin.
  if (block) return *block > 0 && glm::distance(place, at) <= *block * size + margin;
  // A copy whose lowest point is at chest height or above leaves the ground under it free.
  if (!prop->foot || lift + prop->bounds.min().y * size >= kChestHeight) return false;
  // The foot's middle may lie beside the model's origin, so that offset is scaled and turned along
  // with the copy. The margin counts on both sides, hence twice.
  const Vec2 middle = MapPatch{at, {}, turn}.toMap(prop->foot->at * size);
  return MapPatch{middle, prop->foot->size * size + 2 * margin, turn}.contains(place);
}

Scenery::Scenery(PackJob& job, const MapSource& map) : job_(job), map_(map) {
  for (const Placement& one : map.entities) place(one);
  // Those placed by hand come first in `all_`, so scatter() can tell them by their index.
  byHand_ = all_.size();
  for (const MapSource::Scatter& rule : map.scatters) scatter(rule);
}

void Scenery::place(const Placement& one) {
  all_.push_back({one, &prop(one.model), {one.at.x, map_.heightAt(one.at) + one.lift, one.at.y}});
}

void Scenery::scatter(const MapSource::Scatter& rule) {
  // Bounds the search: 10 copies get 600 tries at most, and a dark or crowded map ends up with
  // fewer.
  constexpr int kTriesForOne = 60;
  const MapPicture where(joinPath(map_.folder, rule.where), map_.size);
  RandomSequence dice{uint64_t(rule.seed) << 32};
  const auto isFree = [&](Vec2 at) {
    for (size_t i = 0; i < all_.size(); ++i) {
      const Standing& other = all_[i];
      const float x = other.at.x - at.x, z = other.at.y - at.y;
      // Scattered copies are kept apart by their middles alone; those placed by hand also by the
      // ground they cover.
      if (x * x + z * z < rule.apart * rule.apart || (i < byHand_ && other.covers(at, rule.apart / 2))) return false;
    }
    return true;
  };
  for (int32_t placed = 0, tries = rule.count * kTriesForOne; placed < rule.count && tries > 0; --tries) {
    const Vec2 at{dice.nextFloat(0, float(map_.size.x)), dice.nextFloat(0, float(map_.size.y))};
    // The brightness is the chance: 51 of 255 lets one place in five through, and 0 none.
    if (dice.nextFloat(0, 255) >= float(where.cell(at, rule.channel)) || !isFree(at)) continue;
    // Braces fix the order of the throws, the turn before the size, so a seed gives the same
    // copies again.
    place({rule, "", at, dice.nextFloat(0, 360), dice.nextFloat(rule.sizes.x, rule.sizes.y)});
    ++placed;
  }
}

}  // namespace client
