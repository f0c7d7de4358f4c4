// MergeGroups: sorts the scenery that is to be merged into the items of a merge block: copies that share a tile of the
// ground and a texture become one.
#pragma once

#include <map>

#include "demo/pack/maps/Scenery.h"

namespace client {

class MergeGroups {
 public:
  MergeGroups(PackJob& job, const MapSource& map, const Scenery& scenery) : job_(job), map_(map), scenery_(scenery) {}
  void add(const Standing& one);

  // Each becomes an entity.
  struct Item {
    int32_t kind, index;
    const Standing* first;  // the others are as far, and of the same quality
    Bounds bounds;
  };
  const std::vector<Item>& items() const { return items_; }
  const std::shared_ptr<MergeDataManager> data = std::make_shared<MergeDataManager>();

 private:
  MergeItem lookOf(const Standing& one, const Prop::Part& part);
  int32_t meshOf(const Prop::Part& part);
  Item& groupFor(const Standing& one, const Prop::Part& part, const MergeItem& look);
  MergeGroup& groupOf(const Item& item) const;
  FlashMergeGroup::Row tonesOf(const Standing& one, const Prop::Part& part) const;

  PackJob& job_;
  const MapSource& map_;
  const Scenery& scenery_;
  std::vector<Item> items_;
  std::map<const Prop::Part*, int32_t> meshes_;
  std::map<std::array<int32_t, 7>, size_t> open_;  // the items that take more copies, by what these share
};

}  // namespace client
