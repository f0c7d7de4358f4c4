/*
 * Builds matrices between transforms and keeps a list of nodes that are out of place for now.
 * comesBack adds to the list and clears out entries that are over; worldToHome reads it and, on
 * its way up, swaps the matrix of a listed node for its home matrix. cameraThatDraws stands apart
 * from this and looks for a camera by layer.
 */
#include "ui/base/Spaces.h"

#include <algorithm>

#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "ui/events/UICamera.h"

namespace client {

namespace {

struct Away {
  Ref<Transform> node;
  std::function<bool()> away;  // none for those that always come back to the origin
  Vec3 home{0.0f};

  bool isOver() const { return !node || (away && !away()); }
  bool isAway() const {
    return !isOver() && (away || node->localPosition() != home || node->localScale() != Vec3(1.0f));
  }
  Mat4 homeMatrix() const {
    return away ? transformMatrix(home, node->localRotation(), node->localScale()) : Mat4(1.0f);
  }
};
std::vector<Away> nodes;

Mat4 localMatrix(const Transform& t) { return transformMatrix(t.localPosition(), t.localRotation(), t.localScale()); }

}  // namespace

Mat4 between(const Transform* from, const Transform* to) {
  Mat4 up(1.0f), down(1.0f);
  // Climbs to an ancestor that both share, or past the root. With from at x 10 and to at x 4 under
  // one parent, neither turned nor scaled, the origin of from lands at 6.
  for (; from && !(to && to->isChildOf(*from)); from = from->parent()) up = affineProduct(localMatrix(*from), up);
  for (; to != from; to = to->parent()) down = affineProduct(localMatrix(*to), down);
  return affineProduct(inverse(down), up);
}

Corners moved(const Mat4& way, Corners points) {
  for (Vec3& point : points) point = Vec3(way * Vec4(point, 1));
  return points;
}

void comesBack(Transform& node) {
  std::erase_if(nodes, &Away::isOver);
  nodes.push_back({.node = &node});
}

void comesBack(Transform& node, Vec3 home, std::function<bool()> isAway) {
  // An older entry of the same node must go, as worldToHome takes the first one it finds.
  std::erase_if(nodes, [&](const Away& one) { return one.isOver() || one.node == &node; });
  nodes.push_back({&node, std::move(isAway), home});
}

Mat4 worldToHome(const Transform& space) {
  const auto isAwayAbove = [&](const Away& one) { return one.isAway() && space.isChildOf(*one.node); };
  if (std::ranges::none_of(nodes, isAwayAbove)) return space.worldToLocal();
  Mat4 toWorld(1.0f);
  const Transform* from = &space;
  for (const Transform* at = from; at; at = at->parent()) {
    const auto one = std::ranges::find_if(nodes, [at](const Away& node) { return !node.isOver() && node.node == at; });
    if (one == nodes.end()) continue;
    // Goes up to the node by the real matrices, then across the node itself by its home matrix;
    // the walk resumes from its parent.
    toWorld = affineProduct(one->homeMatrix(), affineProduct(between(from, at), toWorld));
    from = at->parent();
  }
  return inverse(affineProduct(between(from, nullptr), toWorld));
}

Camera* cameraThatDraws(int32_t layer) {
  // The mask keeps the shift within 32 bits: layer 33 tests bit 1.
  const auto draws = [layer](const Camera* cam) { return cam && cam->cullingMask & 1u << (layer & 31); };
  for (const UICamera* events : UICamera::list)
    if (draws(events->cachedCamera())) return events->cachedCamera();
  if (Camera* main = Camera::main(); draws(main)) return main;
  for (Camera* cam : Camera::all())
    if (draws(cam)) return cam;
  return nullptr;
}

}  // namespace client
