/*
 * Gathers what one camera draws and puts it in order. Renderers enter and leave a shared list
 * through add() and remove(), and drawMesh() fills a second one with loose meshes. The constructor
 * walks both, drops what the camera's mask or visible() refuses, and parts the rest by material
 * queue into opaque and transparent items, each sorted by its own keys. While a sorting group is
 * active, sortTransparent() builds a tree of turns, which sorted() flattens.
 */
#include "platform/gfx/render/queue.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/render/view.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace platform {

namespace {

constexpr int kLastOpaqueQueue = 2500;

std::vector<Renderer*>& renderers() {
  static std::vector<Renderer*> all;
  return all;
}

// Vertices placed by the shader say nothing about where the mesh is.
bool placesItself(const Material& material) { return material.shader().programs().placesItself; }

// The layer's limit is held against the nearest depth of a sphere around the box; 0 or less means
// no limit. A box 120 ahead with extents (3, 4, 0) has radius 5 and counts as 115: a limit of 100
// drops it, 116 keeps it.
bool visible(const Camera& camera, const View& view, int layer, const Material& material, const Bounds& bounds) {
  if (placesItself(material)) return true;
  if (!view.sees(bounds)) return false;
  const float far = camera.layerCullDistances[size_t(layer)];
  return far <= 0 || glm::dot(bounds.center - view.position, view.forward) - glm::length(bounds.extents) <= far;
}

// A renderer or a whole sorting group, with what decides its turn.
struct Turn {
  int layer, order, queue;
  float distance;
  int creation;
  const SortingGroup* group;
  std::vector<size_t> items;  // places in the queue's list; a group's are sorted

  // The distances stand on swapped sides, so the farther turn comes first: for 9 against 4 the
  // test is 4 < 9.
  bool operator<(const Turn& o) const {
    return std::tie(layer, order, queue, o.distance, creation) <
           std::tie(o.layer, o.order, o.queue, distance, o.creation);
  }
};
using Turns = std::map<const SortingGroup*, std::vector<Turn>>;  // by the group around them

// The items inside a group (none: all) in their order. A group stands where its first queue and its farthest renderer
// are. Groups within it count only when it has none, or its sparks would take a figure behind its neighbours.
std::vector<size_t> sorted(Turns& all, const SortingGroup* group) {
  std::vector<Turn>& turns = all[group];
  for (Turn& turn : turns) {
    if (!turn.group) continue;
    // Inner groups are settled first, because the loop below reads their queue and distance.
    // `turns` stays valid meanwhile, as a std::map doesn't move its values when others are added.
    turn.items = sorted(all, turn.group);
    float groups = -INFINITY;
    for (const Turn& member : all[turn.group]) {
      turn.queue = std::min(turn.queue, member.queue);
      float& farthest = member.group ? groups : turn.distance;
      farthest = std::max(farthest, member.distance);
    }
    // Still -INFINITY: no renderer stands directly in this group, so the farthest inner group
    // counts.
    if (turn.distance == -INFINITY) turn.distance = groups;
  }
  std::sort(turns.begin(), turns.end());
  std::vector<size_t> out;
  for (const Turn& turn : turns) out.insert(out.end(), turn.items.begin(), turn.items.end());
  return out;
}

}  // namespace

std::vector<LooseMesh>& looseMeshes() {
  static std::vector<LooseMesh> all;
  return all;
}

void RenderQueue::add(Renderer& renderer) {
  if (renderer.place_ >= 0) return;
  renderer.place_ = int(renderers().size());
  renderers().push_back(&renderer);
}

// The last renderer fills the gap: A, B, C without A becomes C, B. If the removed one is itself
// the last, it is briefly given its own place again, so -1 has to be set at the end.
void RenderQueue::remove(Renderer& renderer) {
  if (renderer.place_ < 0) return;
  auto& all = renderers();
  all.back()->place_ = renderer.place_;
  all[size_t(renderer.place_)] = all.back();
  all.pop_back();
  renderer.place_ = -1;
}

// Renderer::visible() reads this: drawn in frame 41, a renderer counts as visible in 41 and 42, no
// longer in 43.
void RenderQueue::markDrawn(Renderer& renderer) { renderer.drawnFrame_ = frameCount(); }

RenderQueue::RenderQueue(const Camera& camera, const View& view) {
  const auto place = [this](Item item, const Material& material) {
    if (item.queue > kLastOpaqueQueue) return transparent.push_back(item);
    const Texture* texture = material.mainTexture();
    // Shader above, texture below: ids 5 and 7 give 0x500000007. Without the cast to uint32_t a
    // negative texture id would spread its sign over the shader's bits.
    item.look =
        uint64_t(uint32_t(material.shader().instanceId())) << 32 | uint32_t(texture ? texture->instanceId() : 0);
    if (const Mesh* mesh = item.renderer ? item.renderer->commonMesh() : nullptr) item.mesh = mesh->instanceId();
    opaque.push_back(item);
  };

  for (Renderer* renderer : renderers()) {
    const int layer = renderer->object().layer();
    const Material* material = renderer->sharedMaterial();
    if (!(camera.cullingMask >> layer & 1) || !material) continue;
    const Bounds bounds = renderer->bounds();
    if (!visible(camera, view, layer, *material, bounds)) continue;
    // The fudge shifts the sorting distance alone; culling is already done with the true bounds.
    place({renderer, 0, renderer->sortingLayer, renderer->sortingOrder, material->renderQueue(),
           view.distance(bounds.center) + renderer->fudge, renderer->instanceId()},
          *material);
  }
  const auto& loose = looseMeshes();
  for (int i = 0; i < int(loose.size()); ++i) {
    const LooseMesh& l = loose[size_t(i)];
    if (!(camera.cullingMask >> l.layer & 1) || !l.mesh || !l.material) continue;
    const Bounds bounds = transformed(l.matrix, l.mesh->bounds());
    if (!visible(camera, view, l.layer, *l.material, bounds)) continue;
    place({nullptr, i, SortingLayer::idOf("Default"), 0, l.material->renderQueue(), view.distance(bounds.center),
           INT32_MAX},
          *l.material);
  }

  // remove() shuffles the renderers and std::sort may swap equal items, so creation and the loose
  // index settle ties.
  std::sort(opaque.begin(), opaque.end(), [](const Item& a, const Item& b) {
    return std::tie(a.queue, a.layer, a.order, a.look, a.mesh, a.distance, a.creation, a.loose) <
           std::tie(b.queue, b.layer, b.order, b.look, b.mesh, b.distance, b.creation, b.loose);
  });
  sortTransparent();
}

void RenderQueue::sortTransparent() {
  const auto before = [](const Item& a, const Item& b) {
    return std::tie(a.layer, a.order, a.queue, b.distance, a.creation, a.loose) <
           std::tie(b.layer, b.order, b.queue, a.distance, b.creation, b.loose);
  };
  if (!SortingGroup::any()) {
    std::sort(transparent.begin(), transparent.end(), before);
    return;
  }
  Turns turns;
  for (size_t i = 0; i < transparent.size(); ++i) {
    const Item& item = transparent[i];
    const SortingGroup* group = item.renderer ? SortingGroup::around(item.renderer->transform()) : nullptr;
    turns[group].push_back({item.layer, item.order, item.queue, item.distance, item.creation, nullptr, {i}});
    // The first member brings the group into the one around it.
    while (group && turns[group].size() == 1) {
      // A size of 1 means that the group was new, so it is entered one level further out, and so
      // on up to the outermost list. With B inside A, the first renderer in B enters B into A and
      // A into the list for nullptr; a second one makes B's size 2 and stops at once.
      const SortingGroup* outer = group->outer();
      // INT32_MAX and -INFINITY are starting values for the minimum and maximum in sorted().
      turns[outer].push_back(
          {group->sortingLayer, group->sortingOrder, INT32_MAX, -INFINITY, group->instanceId(), group, {}});
      group = outer;
    }
  }
  std::vector<Item> out;
  out.reserve(transparent.size());
  for (size_t i : sorted(turns, nullptr)) out.push_back(transparent[i]);
  std::ranges::copy(out, transparent.begin());
}

}  // namespace platform
