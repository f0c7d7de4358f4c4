/*
 * Holds the grids of a map's ground, which are blocking, types and heights, along with the dynamic
 * blocks and the height map. TerrainGrid keeps the size and turns x and z into a cell; the blocks
 * add an array with at least an element a cell. Blocking takes its size from the map table alone,
 * while types and heights store theirs and check it through LayoutSize before their array is read.
 * Setters pass over cells outside the grid.
 */
#include "scene/blocks/TerrainBlocks.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/rounding.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

TerrainGrid::TerrainGrid(int32_t width, int32_t height) {
  // Multiplied in 64 bits, since 65536 by 65536 would wrap to 0 in 32. A refused size leaves the
  // grid without cells.
  if (width < 1 || height < 1 || uint64_t(width) * uint64_t(height) > kMaxCells) return;
  m_nW = width;
  m_nH = height;
}

void TerrainGrid::LayoutSize(BlockIO& io) {
  int32_t width = m_nW, height = m_nH;
  io(width, height);
  const TerrainGrid stored(width, height);
  // A side of 0 is an empty grid and passes; -1 by 5 throws, as does a size with too many cells.
  BlockIO::Require(stored.Cells() > 0 || width == 0 || height == 0, "a grid has an impossible size");
  *this = stored;
}

// Blocking

TerrainBlockData::TerrainBlockData(const MAPCSV_STRUCT& row)
    : SceneDataBlock(SceneDBType3D::s_Block, "阻挡数据配置", {.first = 2, .last = 2, .abandoned = 1}),
      TerrainGrid(truncate(float(row.iSize_W) / row.iBlockSize_X), truncate(float(row.iSize_H) / row.iBlockSize_Y)),
      m_blockWidth(row.iBlockSize_X),
      m_blockHeight(row.iBlockSize_Y),
      m_data(Cells()) {}

void TerrainBlockData::Layout(BlockIO& io, int32_t) {
  BlockIO::Require(Cells() > 0, "the map table gives the grid an impossible size");
  io.array(m_data, Cells());
}

void BlockPackage::Layout(BlockIO& io) {
  auto runs = int32_t(m_runs.size());
  io(m_id, runs);
  // A negative count from a damaged file is taken as no runs.
  io.array(m_runs, uint64_t(std::max(runs, 0)));
}

DynamicBlock::DynamicBlock() : DynamicBlock(SceneDBType3D::s_DynamicBlock) {}
DynamicBlock::DynamicBlock(DBType type) : SceneDataBlock(std::move(type), "动态阻挡配置", {}) {}

void DynamicBlock::Layout(BlockIO& io, int32_t) {
  io.list(m_blockPackage, 8);
  m_enable = true;
}

int32_t DynamicBlock::GetIndex(int32_t id) const {
  // Searched from the end, so of two packages with the same id the later one wins. Without a match
  // the last decrement leaves -1.
  auto index = int32_t(m_blockPackage.size());
  while (index-- > 0 && m_blockPackage[size_t(index)].m_id != id) continue;
  return index;
}

// Types

static constexpr char kNoSuchFlag[] = "数据类型px错误取值为[0 , 6] , 当前值：";

TerrainTypeData::TerrainTypeData(int32_t width, int32_t height)
    : TerrainTypeData(SceneDBType3D::s_TType, {.first = 1, .last = 2, .old = 1}, {width, height},
                      {kNoSuchFlag, kNoSuchFlag}) {}
TerrainTypeData::TerrainTypeData(DBType type, Versions versions, TerrainGrid size, NoSuchFlag texts)
    : SceneDataBlock(std::move(type), "地形类型配置", versions),
      TerrainGrid(size),
      m_uBlock(Cells()),
      m_noSuchFlag(texts) {}

void TerrainTypeData::Layout(BlockIO& io, int32_t version) {
  // Worked on as a copy, so a size that is refused leaves the grid as it was.
  TerrainGrid stored = *this;
  stored.LayoutSize(io);
  // Readers of the whole array count on the map's size, so a smaller grid leaves it as long as it is.
  const size_t length = m_uBlock.size();
  BlockIO::Require(stored.Cells() <= length, "the grid is larger than the map");
  if (!io.reading()) m_uBlock.resize(Cells());
  io.array(m_uBlock, stored.Cells());
  m_uBlock.resize(length);
  TerrainGrid::operator=(stored);
  if (version >= 2) io(m_AreaCount);
}

void TerrainTypeData::SetTerrainType(int32_t x, int32_t z, int32_t type) {
  // The type is the low 4 bits and the flags lie above: 0x35 with type 2 becomes 0x32. A type must
  // be 0 to 15, or it would run into the flags.
  if (Contains(x, z)) m_uBlock[Cell(x, z)] = (at(x, z) & ~15u) | uint32_t(type);
}

uint32_t TerrainTypeData::GetTerrainExtendInfo(int32_t x, int32_t z, int32_t flag) const {
  if (!Contains(x, z)) return 0;
  if (uint32_t(flag) <= 6) return GetTerrainExtendType(x, z) >> flag & 1;
  LDebug::Error(m_noSuchFlag.asked, flag);
  return 0;
}

void TerrainTypeData::SetTerrainExtendInfo(int32_t x, int32_t z, int32_t flag, uint32_t value) {
  if (!Contains(x, z)) return;
  if (uint32_t(flag) > 6) return LDebug::Warning(m_noSuchFlag.set, flag);
  // Flag 2 is bit 6: 16 << 2 clears 64, and value 1 shifted by 6 sets it. The value must be 0 or
  // 1.
  m_uBlock[Cell(x, z)] = (at(x, z) & ~(16u << flag)) | value << (flag + 4);
}

void TerrainTypeData::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  SceneDataBlock::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<TerrainTypeData*>(other);
  if (!copy) return;
  copy->m_uBlock = m_uBlock;
  copy->m_uBlock.resize(std::max(m_uBlock.size(), copy->Cells()));  // it keeps its own size
  copy->m_AreaCount = m_AreaCount;
}

// Heights

TerrainHeightData::TerrainHeightData(int32_t width, int32_t height)
    : SceneDataBlock(SceneDBType3D::s_Heights, "地形高度配置", {.old = 1}),
      TerrainGrid(width, height),
      m_fHeight(Cells()) {}

void TerrainHeightData::Layout(BlockIO& io, int32_t) {
  std::vector<int16_t> hundredths;
  // Stored as whole hundredths in 16 bits: 12.345 becomes 1234 and is read as 12.34. Heights must
  // stay within about 327 either way.
  for (const float height : m_fHeight) hundredths.push_back(int16_t(truncate(height * 100)));
  TerrainGrid size = *this;
  size.LayoutSize(io);
  io.array(hundredths, size.Cells());
  // Writing ends here, so the heights in memory keep their finer digits.
  if (!io.reading()) return;
  TerrainGrid::operator=(size);
  m_fHeight.clear();
  for (const int16_t height : hundredths) m_fHeight.push_back(float(height) * 0.01f);
}

void TerrainHeightData::SetTerrainHeight(int32_t x, int32_t z, float height) {
  if (Contains(x, z)) m_fHeight[Cell(x, z)] = height;
}

TerrainHeightMap::TerrainHeightMap()
    : SceneDataBlock(SceneDBType3D::s_HeightMap, "高度图配置", {.first = 1, .last = 2}) {}

void TerrainHeightMap::Layout(BlockIO& io, int32_t version) {
  // Version 1 has no flag, and its fields are there in any case.
  bool present = version < 2 || m_textureName;
  if (version >= 2) io(present);
  if (!present) return;
  if (!m_textureName) m_textureName.emplace();
  io(m_textureID, m_zoomRate, *m_textureName, m_dataset);
}

void TerrainHeightMap::TryLoadTexture() {
  if (!Loaded() && !GlobalConfig::UseDevelop()) m_res = HeldResource(m_textureID);
}

Texture2D* TerrainHeightMap::GetTexture() { return m_res.texture(); }

}  // namespace client
