/*
 * Holds a flag or a terrain type for each cell of a 2D map and packs the flags into bytes for the
 * scene file. Both flag blocks share LayoutBits and differ in how they find the number of bytes.
 */
#include "scene/flat/GridBlocks2D.h"

#include "core/LDebug.h"
#include "platform/base/rounding.h"
#include "scene/blocks/BlockIO.h"
#include "scene/flat/SceneDBType2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

// A cell that doesn't fit whole is dropped: a width of 100 with cells of 30 gives 3 columns.
FlagGrid2D::FlagGrid2D(const MAPCSV_STRUCT& row)
    : TerrainGrid(truncate(float(row.iSize_W) / row.iBlockSize_X), truncate(float(row.iSize_H) / row.iBlockSize_Y)),
      m_blockWidth(row.iBlockSize_X),
      m_blockHeight(row.iBlockSize_Y),
      m_flags(Cells()) {}

void FlagGrid2D::set(int32_t x, int32_t y, bool flag) {
  if (Contains(x, y)) m_flags[Cell(x, y)] = flag;
}

void FlagGrid2D::LayoutBits(BlockIO& io, size_t bytes) {
  // Cell 10 is bit 2 of byte 1. With 20 cells and 2 bytes, 16 cells are carried.
  const size_t stored = std::min(m_flags.size(), bytes * 8);
  std::vector<uint8_t> bits(io.reading() ? 0 : bytes);
  if (!io.reading())
    for (size_t i = 0; i < stored; ++i) bits[i / 8] |= uint8_t(m_flags[i] << i % 8);
  io.array(bits, bytes);
  for (size_t i = 0; i < stored; ++i) m_flags[i] = bits[i / 8] >> i % 8 & 1;
}

TerrainBlock2D::TerrainBlock2D(const MAPCSV_STRUCT& row)
    : SceneDataBlock(SceneDBType2D::s_Block, "blocked cells", {}), FlagGrid2D(row) {}

void TerrainBlock2D::Layout(BlockIO& io, int32_t) {
  LayoutSize(io);
  // The size may have changed with the read, and LayoutBits goes by the length of m_flags.
  m_flags.resize(Cells());
  LayoutBits(io, Cells() / 8);
}

TransparentData2D::TransparentData2D(const MAPCSV_STRUCT& row)
    : SceneDataBlock(SceneDBType2D::s_TransparentLayer, "transparent cells", {}), FlagGrid2D(row) {}

void TransparentData2D::Layout(BlockIO& io, int32_t) {
  constexpr size_t kWord = 4;
  // The count of words is part of the file: 40 cells take 2 words, which are 8 bytes.
  LayoutBits(io, kWord * io.count((Cells() + 31) / 32, kWord));
}

static constexpr char kNoSuchFlag[] = "数据类型错误取值为[0 , 6] , 当前值：";

TerrainTypeData2D::TerrainTypeData2D(int32_t width, int32_t height)
    : TerrainTypeData(SceneDBType2D::s_TType, {}, {width, height},
                      {kNoSuchFlag, "数据类型错px误取值为[0 , 6] , 当前值："}) {}

void TerrainTypeData2D::SetTerrainExtendInfoByIndex(int32_t i, int32_t flag, bool value) {
  // As unsigned, a negative flag becomes huge, so one comparison turns away both -1 and 7.
  if (uint32_t(flag) <= 6) return SetTerrainExtendInfo(xOf(i), yOf(i), flag, value);
  if (Contains(xOf(i), yOf(i))) LDebug::Error(kNoSuchFlag, flag);
}

DynamicBlock2D::DynamicBlock2D() : DynamicBlock(SceneDBType2D::s_DynamicBlock) {}

}  // namespace client
