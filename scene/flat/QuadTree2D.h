// QuadTree2D: parts a 2D map into quarters, four times over. Every node names all near entities that touch it.
// SceneCuller2D asks it what the camera sees.
#pragma once

#include <array>

#include "scene/blocks/EntityBlocks.h"

namespace client {

struct MAPCSV_STRUCT;

struct QuadTree2D {
  static constexpr int32_t s_runMaxLevel = 4;

  int32_t m_level = 0;
  Vec2 m_loc, m_size;                // its lowest corner
  std::vector<uint16_t> m_indecies;  // places in the list of near entities
  // Low left, low right, high left, high right; none where nothing is.
  std::array<std::unique_ptr<QuadTree2D>, 4> m_children;

  // Makes all that lies below it, by the visible bounds of the entities that it names.
  void Build(const EntityRecords& entities);
  void Layout(BlockIO& io, int32_t depth);
  // No node names an entity beyond so many.
  bool NamesOnly(size_t entities) const;

  // Calls it for every node that counts as seen in the window between these corners, and not for those below it.
  template <class Take>
  void Culling(Vec2 least, Vec2 most, const Take& take) const {
    const Vec2 end = m_loc + m_size;
    if (!(end.x > least.x && most.x > m_loc.x && end.y > least.y && most.y > m_loc.y)) return;
    const bool partly = least.x > m_loc.x || most.x < end.x || least.y > m_loc.y || most.y < end.y;
    if (m_level == s_runMaxLevel || !partly) return take(*this);
    for (const auto& child : m_children)
      if (child) child->Culling(least, most, take);
  }
};

class QuadTreeData2D final : public SceneDataBlock {
 public:
  QuadTreeData2D();
  QuadTree2D m_root;

  // Throws BadData for more entities than it can name.
  void CreateQuadTree(const EntityRecords& entities, const MAPCSV_STRUCT& row);

 protected:
  void Layout(BlockIO& io, int32_t version) override { m_root.Layout(io, 0); }
};

}  // namespace client
