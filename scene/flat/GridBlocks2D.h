// The blocks that tell about the ground of a 2D map, cell by cell. Cell (x, y) of a grid is its element x + y * m_nW.
// Outside a grid queries answer 0 or false, and setters do nothing.
#pragma once

#include "scene/blocks/TerrainBlocks.h"

namespace client {

// A yes or no for each cell of the size that the map's row tells.
class FlagGrid2D : public TerrainGrid {
 public:
  const float m_blockWidth, m_blockHeight;  // of a cell

 protected:
  explicit FlagGrid2D(const MAPCSV_STRUCT& row);
  bool get(int32_t x, int32_t y) const { return Contains(x, y) && m_flags[Cell(x, y)]; }
  void set(int32_t x, int32_t y, bool flag);
  // So many bytes of eight cells each, the first in the lowest bit. Cells beyond them stay as they are.
  void LayoutBits(BlockIO& io, size_t bytes);

  std::vector<bool> m_flags;
};

// Where nobody can walk. Files don't hold the cells after the last whole eight.
class TerrainBlock2D final : public SceneDataBlock, public FlagGrid2D {
 public:
  explicit TerrainBlock2D(const MAPCSV_STRUCT& row);
  bool GetTerrainBlock(int32_t x, int32_t y) const { return get(x, y); }
  void SetTerrainBlock(int32_t x, int32_t y, bool blocked) { set(x, y, blocked); }

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// Where a figure stands behind something.
class TransparentData2D final : public SceneDataBlock, public FlagGrid2D {
 public:
  explicit TransparentData2D(const MAPCSV_STRUCT& row);
  bool GetTransparency(int32_t x, int32_t y) const { return get(x, y); }
  void SetTransparency(int32_t x, int32_t y, bool transparent) { set(x, y, transparent); }

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// As in 3D maps, but without areas.
class TerrainTypeData2D final : public TerrainTypeData {
 public:
  TerrainTypeData2D(int32_t width, int32_t height);

  // The same by the number of the cell.
  eTerrainType GetTerrainTypeByIndex(int32_t i) const { return GetTerrainType(xOf(i), yOf(i)); }
  void SetTerrainTypeByIndex(int32_t i, int32_t type) { SetTerrainType(xOf(i), yOf(i), type); }
  uint32_t GetTerrainExtendInfoByIndex(int32_t i, int32_t flag) const {
    return GetTerrainExtendInfo(xOf(i), yOf(i), flag);
  }
  void SetTerrainExtendInfoByIndex(int32_t i, int32_t flag, bool value);

 private:
  int32_t xOf(int32_t i) const { return m_nW > 0 ? i % m_nW : -1; }
  int32_t yOf(int32_t i) const { return m_nW > 0 ? i / m_nW : -1; }
};

// Doors. Scripts name one by its place in the list, not by its number.
class DynamicBlock2D final : public DynamicBlock {
 public:
  DynamicBlock2D();
};

}  // namespace client
