/*
 * Finds the sorting group that a transform belongs to. Active groups stand in a map under their
 * transform, entered and erased as they are switched on and off, and a walk up the parents returns
 * the first one met.
 */
#include "platform/gfx/render/sorting_group.h"

#include <unordered_map>

#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

std::unordered_map<const Transform*, SortingGroup*>& groups() {
  static std::unordered_map<const Transform*, SortingGroup*> active;
  return active;
}

SortingGroup* nearest(const Transform* place) {
  for (; place; place = place->parent())
    if (const auto found = groups().find(place); found != groups().end()) return found->second;
  return nullptr;
}

}  // namespace

SortingGroup* SortingGroup::around(const Transform& place) { return any() ? nearest(&place) : nullptr; }
// Starts at the parent, or the group would find itself.
SortingGroup* SortingGroup::outer() const { return nearest(transform().parent()); }
bool SortingGroup::any() { return !groups().empty(); }

void SortingGroup::onEnabled() { groups()[&transform()] = this; }
void SortingGroup::onDisabled() { groups().erase(&transform()); }

void SortingGroup::describe(ClassOf<SortingGroup>& c) {
  c.name("SortingGroup").base<Component>();
  c.open("sortingLayerID", &SortingGroup::sortingLayer).open("sortingOrder", &SortingGroup::sortingOrder);
}

}  // namespace platform
