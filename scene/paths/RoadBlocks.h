// The blocks of a scene file that hold its roads. Places are stored in hundredths of a unit.
#pragma once

#include "scene/blocks/SceneDataBlock.h"
#include "scene/paths/RoadNetwork.h"

namespace client {

// Links with bends; shortcut i joins pair i, both ways.
struct ShortCuts {
  struct ShortCutData {
    float m_weight = 0;
    std::vector<Vec2> m_data;
  };
  struct ShortCutPairData {
    int32_t m_src, m_dest;
  };
  std::vector<ShortCutData> m_items;
  std::vector<ShortCutPairData> m_pairs;

  void Layout(BlockIO& io);
  // Adds their links to the points. Throws BadData for a pair without a shortcut, or of points that aren't there.
  void MatchNodes(std::vector<PathNode>& points) const;
};

void LayoutRoadPlace(BlockIO& io, Vec2& place);
// Tells points and links where they lie, and removes the links that name no point, with this warning.
void MatchPoints(std::vector<PathNode>& points, const char* warning);
// With only the links that a file holds as such.
std::vector<PathNode> WithoutShortCuts(std::vector<PathNode> points);

class RoadPointData final : public SceneDataBlock {
 public:
  RoadPointData();
  // Once read they have the shortcuts' links too, which aren't written as links.
  std::vector<PathNode> m_roadPoint;
  ShortCuts m_shortCuts;

  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// A run of cells, counted row by row up to the one before m_right, and the road point that serves them.
struct PathMapNode {
  int32_t m_index;  // -1: none
  int32_t m_left, m_right;
};

// The road point for every cell of a grid, as runs.
class FragmentTree {
 public:
  static constexpr uint16_t s_max = 255;  // no road point

  // Throws BadData for a run that is too long to be stored.
  void BuildMapData(std::span<const PathMapNode> runs);
  // Version 1 has a byte each for a run's road point and kind of length, version 2 two.
  void Layout(BlockIO& io, int32_t version);
  // Before it is asked.
  void BuildFragmentTree(int32_t blockWidth) { m_nBlockWidth = blockWidth; }
  // Cells before and after all runs have the road point of the nearest one.
  uint16_t Find(int32_t x, int32_t y) const;

 private:
  struct FragmentNode {
    uint16_t m_index, m_keyIndex;
    int64_t m_left = 0;
  };
  void placeRuns();

  std::vector<uint16_t> m_key;  // the lengths that occur
  std::vector<FragmentNode> m_nodes;
  int32_t m_nBlockWidth = 0;
};

class PathPointMap final : public SceneDataBlock {
 public:
  PathPointMap();
  bool m_enable = false;
  FragmentTree m_core;

  void BuildInternalData(std::span<const PathMapNode> runs);

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
