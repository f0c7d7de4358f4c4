// PathGrid: the cells of a map as searches see them: free, blocked for good, or blocked by a door. A ring of blocked
// cells lies around them, so that a search needs no test of its bounds.
//
//   PathGrid grid({96, 96}, {0.5f, 0.5f}, cells);
//   grid.Block(first, last);                       // a door closes
//   if (!grid.IsBlock(grid.CellAt(place))) ...
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

using Cell = glm::ivec2;

class PathGrid {
 public:
  enum BlockType : uint8_t { kNone = 0, kStatic = 1, kDynamic = 2 };
  static constexpr uint8_t kWall = 255;

  // A byte for each cell, row by row: kWall, or how much searches dislike it. Throws OutOfRange for another number.
  PathGrid(Cell size, Vec2 cellSize, std::span<const uint8_t> cells);

  Cell size() const { return m_size; }
  Vec2 cellSize() const { return m_cellSize; }
  bool Contains(Cell cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < m_size.x && cell.y < m_size.y; }
  Cell CellAt(Vec2 place) const;
  Vec2 CornerOf(Cell cell) const { return m_cellSize * Vec2(cell); }  // the lowest one

  // What lies outside is blocked, for all types.
  bool IsBlock(Cell cell, uint8_t types = kStatic | kDynamic) const {
    return !Contains(cell) || (m_block[Index(cell)] & types);
  }
  // Blocks the cells between these two, which are counted row by row; those outside are ignored.
  void Block(int32_t first, int32_t last);
  void ClearDynamicBlock();

  // For searches: the cells with their ring, row by row.
  int32_t stride() const { return m_size.x + 2; }
  uint32_t Index(Cell cell) const { return uint32_t((cell.y + 1) * stride() + cell.x + 1); }
  Cell CellOf(uint32_t index) const { return {int32_t(index) % stride() - 1, int32_t(index) / stride() - 1}; }
  std::span<const uint8_t> blocks() const { return m_block; }
  std::span<const uint8_t> costs() const { return m_staticBlock; }

 private:
  Cell m_size;
  Vec2 m_cellSize, m_cellsInAUnit;
  std::vector<uint8_t> m_staticBlock, m_block;
};

}  // namespace client
