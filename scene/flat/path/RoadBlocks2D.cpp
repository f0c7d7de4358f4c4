/*
 * Lays out the road points of a 2D scene file, with one routine for reading and writing.
 */
#include "scene/flat/path/RoadBlocks2D.h"

#include "scene/blocks/BlockIO.h"
#include "scene/flat/SceneDBType2D.h"

namespace client {

PathPointData2D::PathPointData2D() : SceneDataBlock(SceneDBType2D::s_RoadPoint, "road points", {.old = 1}) {}

void PathPointData2D::Layout(BlockIO& io, int32_t) {
  // A copy, so that writing leaves the shortcuts' links in m_roadPoint.
  std::vector<PathNode> points = WithoutShortCuts(m_roadPoint);
  io.list(points, 16, [&](PathNode& point) {
    LayoutRoadPlace(io, point.m_position);
    io(point.m_value);
    io.list(point.m_child, 12, [&](PathNodeChild& link) { io(link.m_mapIndex, link.m_w, link.m_value); });
  });
  m_shortCuts.Layout(io);
  if (!io.reading()) return;
  // Links and shortcuts are matched on the local list, which replaces m_roadPoint only when
  // complete.
  m_shortCuts.MatchNodes(points);
  MatchPoints(points, "路点没有px该索引, 数据px是否损坏了? 索引:");
  m_roadPoint = std::move(points);
}

PathPointMap2D::PathPointMap2D() : SceneDataBlock(SceneDBType2D::s_PathPointMap, "road points of cells", {.old = 1}) {}

}  // namespace client
