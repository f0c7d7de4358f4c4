/*
 * Keeps two byte lists of one shape, the costs and the blocks, both with a ring one cell wide
 * around the map. The costs are set once, at construction; the blocks are derived from them, and
 * clearing the doors derives them again.
 */
#include "scene/paths/PathGrid.h"

#include <algorithm>

#include "platform/base/error.h"
#include "platform/base/rounding.h"

namespace client {

PathGrid::PathGrid(Cell size, Vec2 cellSize, std::span<const uint8_t> cells)
    : m_size(size), m_cellSize(cellSize), m_cellsInAUnit(1.f / cellSize) {
  if (size.x < 0 || size.y < 0 || cells.size() != size_t(size.x) * size_t(size.y))
    throw OutOfRange("a grid has another number of cells than its size says");
  m_staticBlock.assign(size_t(stride()) * size_t(size.y + 2), kWall);
  for (int32_t y = 0; y < size.y; ++y)
    std::copy_n(cells.begin() + y * size.x, size.x, m_staticBlock.begin() + Index({0, y}));
  ClearDynamicBlock();
}

Cell PathGrid::CellAt(Vec2 place) const {
  return {truncate(place.x * m_cellsInAUnit.x), truncate(place.y * m_cellsInAUnit.y)};
}

void PathGrid::Block(int32_t first, int32_t last) {
  // A grid of width 0 gives last = -1, so the loop doesn't get to divide by that width.
  last = std::min(last, m_size.x * m_size.y - 1);
  for (int32_t k = std::max(first, 0); k <= last; ++k) m_block[Index({k % m_size.x, k / m_size.x})] = kDynamic;
}

void PathGrid::ClearDynamicBlock() {
  m_block.resize(m_staticBlock.size());
  std::ranges::transform(m_staticBlock, m_block.begin(), [](uint8_t cost) { return cost == kWall ? kStatic : kNone; });
}

}  // namespace client
