/*
 * Builds, stores and checks the tree by which the culler finds entities. CreateQuadTree lets the
 * root name the whole list, and Build hands the names down to the quarters that they touch. Layout
 * reads and writes the same form, and NamesOnly checks what was read against the length of the
 * list.
 */
#include "scene/flat/QuadTree2D.h"

#include <algorithm>
#include <numeric>

#include "objects/engine/ObjectBaseInfo.h"
#include "scene/blocks/BlockIO.h"
#include "scene/flat/SceneDBType2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

void QuadTree2D::Build(const EntityRecords& entities) {
  for (size_t i = 0; i < m_children.size() && m_level < s_runMaxLevel; ++i) {
    // The lowest bit of i picks the right half and the next one the upper half. In a map of 1024
    // by 1024, child 1 starts at (512, 0) and measures 512.
    QuadTree2D child{
        .m_level = m_level + 1, .m_loc = m_loc + m_size / 2.f * Vec2(i % 2, i / 2), .m_size = m_size / 2.f};
    for (const uint16_t index : m_indecies) {
      const Vec2 least = glm::max(Vec2(entities[index]->m_visibleBoundMin), child.m_loc);
      const Vec2 most = glm::min(Vec2(entities[index]->m_visibleBoundMax), child.m_loc + child.m_size);
      // Edges count as touching, so one entity may be named by several quarters: x from 500 to 530
      // falls into both halves of 1024.
      if (most.x >= least.x && most.y >= least.y) child.m_indecies.push_back(index);
    }
    if (child.m_indecies.empty()) continue;
    child.Build(entities);
    m_children[i] = std::make_unique<QuadTree2D>(std::move(child));
  }
}

void QuadTree2D::Layout(BlockIO& io, int32_t depth) {
  // The depth is counted here and not taken from m_level, which comes from the file; this bounds
  // the recursion whatever the file says.
  constexpr int32_t kMaxDepth = 64;
  BlockIO::Require(depth < kMaxDepth, "the tree is too deep");
  io(m_level, m_loc, m_size);
  io.list(m_indecies);
  for (auto& child : m_children) {
    bool present = bool(child);
    io(present);
    if (io.reading()) child = present ? std::make_unique<QuadTree2D>() : nullptr;
    if (child) child->Layout(io, depth + 1);
  }
}

bool QuadTree2D::NamesOnly(size_t entities) const {
  return std::ranges::all_of(m_indecies, [&](uint16_t index) { return index < entities; }) &&
         std::ranges::all_of(m_children, [&](const auto& child) { return !child || child->NamesOnly(entities); });
}

QuadTreeData2D::QuadTreeData2D() : SceneDataBlock(SceneDBType2D::s_QuadTree, "quadtree", {}) {}

void QuadTreeData2D::CreateQuadTree(const EntityRecords& entities, const MAPCSV_STRUCT& row) {
  // An index has 16 bits, so 65536 entities just fit, as 0 to 65535.
  BlockIO::Require(entities.size() <= 0x10000, "there are too many entities");
  m_root = {.m_size = Vec2(row.iSize_W, row.iSize_H), .m_indecies = std::vector<uint16_t>(entities.size())};
  std::iota(m_root.m_indecies.begin(), m_root.m_indecies.end(), 0);
  m_root.Build(entities);
}

}  // namespace client
