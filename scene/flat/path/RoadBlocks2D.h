// The blocks of a 2D scene file that hold its roads. Their parts are those of 3D maps.
#pragma once

#include "scene/paths/RoadBlocks.h"

namespace client {

class PathPointData2D final : public SceneDataBlock {
 public:
  PathPointData2D();
  // Once read they have the shortcuts' links too, which aren't written as links.
  std::vector<PathNode> m_roadPoint;
  ShortCuts m_shortCuts;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// The road point that serves each cell. It has room for 255 points and 256 different lengths of runs.
class PathPointMap2D final : public SceneDataBlock {
 public:
  PathPointMap2D();
  FragmentTree m_core;  // names no point until it is built or read

  void BuildInternalData(std::span<const PathMapNode> runs) { m_core.BuildMapData(runs); }

 protected:
  void Layout(BlockIO& io, int32_t version) override { m_core.Layout(io, 1); }
};

}  // namespace client
