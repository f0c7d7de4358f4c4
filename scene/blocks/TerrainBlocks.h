// The blocks that tell about the ground of a 3D map, cell by cell. Cell (x, z) of a grid is its element x + z * m_nW.
// Outside a grid queries answer 0 or false, and setters do nothing.
#pragma once

#include "scene/blocks/SceneDataBlock.h"
#include "scene/maps/HeldResource.h"
#include "scene/maps/SceneEnums.h"

namespace platform {
class Texture2D;
}

namespace client {

struct MAPCSV_STRUCT;

// The size of a grid.
struct TerrainGrid {
  static constexpr uint64_t kMaxCells = 1 << 26;

  int32_t m_nW = 0, m_nH = 0;

  // Without cells when one side is below 1, or when there would be too many.
  TerrainGrid(int32_t width, int32_t height);
  bool Contains(int32_t x, int32_t z) const { return x >= 0 && z >= 0 && x < m_nW && z < m_nH; }
  size_t Cell(int32_t x, int32_t z) const { return size_t(x) + size_t(z) * size_t(m_nW); }
  size_t Cells() const { return Cell(0, m_nH); }
  void LayoutSize(BlockIO& io);
};

// Where nobody can walk. Its size comes from the map's row.
class TerrainBlockData final : public SceneDataBlock, public TerrainGrid {
 public:
  static constexpr uint8_t kBlocked = 255;
  explicit TerrainBlockData(const MAPCSV_STRUCT& row);

  const float m_blockWidth, m_blockHeight;  // of a cell
  std::vector<uint8_t> m_data;
  bool GetTerrainBlock(int32_t x, int32_t z) const { return Contains(x, z) && m_data[Cell(x, z)] == kBlocked; }

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// Cells of that grid which the game blocks and frees by a number: a door.
struct BlockPackage {
  struct Run {
    int32_t m_left, m_right;  // the first and the last element
  };
  int32_t m_id = -1;
  std::vector<Run> m_runs;

  void Layout(BlockIO& io);
};

class DynamicBlock : public SceneDataBlock {
 public:
  DynamicBlock();
  bool m_enable = false;  // it was read
  std::vector<BlockPackage> m_blockPackage;
  // The place of the last package with that number, or -1.
  int32_t GetIndex(int32_t id) const;

 protected:
  explicit DynamicBlock(DBType type);
  void Layout(BlockIO& io, int32_t version) override;
};

// What the ground is, a cell a unit.
class TerrainTypeData : public SceneDataBlock, public TerrainGrid {
 public:
  TerrainTypeData(int32_t width, int32_t height);

  // Bits 0 to 3: the type; 4 to 10: seven flags of the game; 24 to 31: the area of the world.
  std::vector<uint32_t> m_uBlock;
  uint16_t m_AreaCount = 0;

  eTerrainType GetTerrainType(int32_t x, int32_t z) const { return TerrainType::GetETerrainType(at(x, z) & 15); }
  void SetTerrainType(int32_t x, int32_t z, int32_t type);
  int32_t GetTerrainAreaIndex(int32_t x, int32_t z) const { return int32_t(at(x, z) >> 24); }
  int32_t GetTerrainAreaCount() const { return m_AreaCount; }
  // All flags, or one from 0 to 6; others are logged.
  uint32_t GetTerrainExtendType(int32_t x, int32_t z) const { return at(x, z) >> 4 & 127; }
  uint32_t GetTerrainExtendInfo(int32_t x, int32_t z, int32_t flag) const;
  void SetTerrainExtendInfo(int32_t x, int32_t z, int32_t flag, uint32_t value);

  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 protected:
  struct NoSuchFlag {
    const char *asked, *set;  // what is logged
  };
  TerrainTypeData(DBType type, Versions versions, TerrainGrid size, NoSuchFlag texts);
  void Layout(BlockIO& io, int32_t version) override;

 private:
  const NoSuchFlag m_noSuchFlag;
  uint32_t at(int32_t x, int32_t z) const { return Contains(x, z) ? m_uBlock[Cell(x, z)] : 0; }
};

// Heights, a cell a unit; files keep hundredths. See HeightProcess.
class TerrainHeightData final : public SceneDataBlock, public TerrainGrid {
 public:
  TerrainHeightData(int32_t width, int32_t height);
  std::vector<float> m_fHeight;
  float GetTerrainHeight(int32_t x, int32_t z) const { return Contains(x, z) ? m_fHeight[Cell(x, z)] : 0; }
  void SetTerrainHeight(int32_t x, int32_t z, float height);

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// Heights as a texture.
class TerrainHeightMap final : public SceneDataBlock {
 public:
  TerrainHeightMap();
  int32_t m_textureID = 0;
  std::optional<std::string> m_textureName;  // none: there is no such texture
  float m_zoomRate = 1;
  Vec4 m_dataset;

  void TryLoadTexture();
  Texture2D* GetTexture();
  bool Loaded() { return !m_textureName || GetTexture(); }

 protected:
  void Layout(BlockIO& io, int32_t version) override;

 private:
  HeldResource m_res;
};

}  // namespace client
