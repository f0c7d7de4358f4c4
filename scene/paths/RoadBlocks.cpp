/*
 * Reads and writes a scene's roads through BlockIO, where one Layout serves both directions, and
 * builds what the file leaves out. RoadPointData reads points and links, turns shortcuts into
 * links with bends, and has MatchPoints check the result before it replaces the old points.
 * FragmentTree keeps the road point of each cell as runs that refer to a list of lengths; where
 * the runs begin isn't stored but summed up after each filling, and Find searches these
 * beginnings.
 */
#include "scene/paths/RoadBlocks.h"

#include <algorithm>
#include <map>

#include "core/LDebug.h"
#include "platform/base/rounding.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

// Cuts off what is finer than a hundredth: 1.239 is stored as 123 and read back as 1.23.
void LayoutRoadPlace(BlockIO& io, Vec2& place) {
  int32_t x = truncate(place.x * 100), y = truncate(place.y * 100);
  io(x, y);
  if (io.reading()) place = Vec2(x, y) / 100.f;
}

void MatchPoints(std::vector<PathNode>& points, const char* warning) {
  for (PathNode& point : points) {
    point.m_mapIndex = int32_t(&point - points.data());
    std::erase_if(point.m_child, [&](const PathNodeChild& link) {
      // A negative index becomes a huge size_t, so this one test refuses it too.
      if (size_t(link.m_mapIndex) < points.size()) return false;
      LDebug::Warning(warning, link.m_mapIndex);
      return true;
    });
    for (PathNodeChild& link : point.m_child) link.m_position = points[size_t(link.m_mapIndex)].m_position;
  }
}

// Shortcuts

std::vector<PathNode> WithoutShortCuts(std::vector<PathNode> points) {
  for (PathNode& point : points) std::erase_if(point.m_child, [](const PathNodeChild& link) { return link.m_path; });
  return points;
}

void ShortCuts::Layout(BlockIO& io) {
  io.list(m_items, 8, [&](ShortCutData& item) {
    io(item.m_weight);
    io.list(item.m_data, 8, [&](Vec2& bend) { LayoutRoadPlace(io, bend); });
  });
  io.list(m_pairs);
}

void ShortCuts::MatchNodes(std::vector<PathNode>& points) const {
  BlockIO::Require(m_pairs.size() <= m_items.size(), "two road points lack their shortcut");
  for (size_t i = 0; i < m_pairs.size(); ++i) {
    const auto [src, dest] = m_pairs[i];
    BlockIO::Require(size_t(src) < points.size() && size_t(dest) < points.size(), "a shortcut ends at no road point");
    // Both links share one list of bends. Pair {2, 5} gives point 2 a link to 5 in the stored
    // order, and point 5 one to 2 against it.
    const auto bends = std::make_shared<const std::vector<Vec2>>(m_items[i].m_data);
    const int32_t weight = truncate(m_items[i].m_weight);
    points[size_t(src)].m_child.push_back({dest, weight, bends, true});
    points[size_t(dest)].m_child.push_back({src, weight, bends, false});
  }
}

// Road points

RoadPointData::RoadPointData()
    : SceneDataBlock(SceneDBType3D::s_RoadPoint, "路点配置", {.first = 1, .last = 3, .old = 1}) {}

// Before version 3 links named their ends by where these lie; `ends` has that for all links in their order.
static void matchByPlace(std::vector<PathNode>& points, const std::vector<Vec2>& ends) {
  // Exact floats will do as keys, since points and ends both came through LayoutRoadPlace. Of
  // points at one place the first counts; an end that fits none gets -1, which MatchPoints
  // removes.
  std::map<std::pair<float, float>, int32_t> known;
  for (size_t i = 0; i < points.size(); ++i) known.try_emplace({points[i].m_position.x, points[i].m_position.y}, i);
  auto end = ends.begin();
  for (PathNode& point : points)
    for (PathNodeChild& link : point.m_child) {
      const auto found = known.find({end->x, end->y});
      link.m_mapIndex = found == known.end() ? -1 : found->second;
      ++end;
    }
}

void RoadPointData::Layout(BlockIO& io, int32_t version) {
  std::vector<PathNode> points = WithoutShortCuts(m_roadPoint);
  std::vector<Vec2> ends;
  io.list(points, 20, [&](PathNode& point) {
    io(point.m_index);
    LayoutRoadPlace(io, point.m_position);
    io(point.m_value);
    io.list(point.m_child, 16, [&](PathNodeChild& link) {
      io(link.m_index);
      version >= 3 ? io(link.m_mapIndex) : LayoutRoadPlace(io, ends.emplace_back());
      io(link.m_w, link.m_value);
    });
  });
  if (version >= 2) m_shortCuts.Layout(io);
  if (!io.reading()) return;
  // The order matters: matchByPlace needs exactly one end for each link, so shortcuts may join
  // only after it, and MatchPoints comes last to give their links positions as well.
  if (version < 3) matchByPlace(points, ends);
  m_shortCuts.MatchNodes(points);
  MatchPoints(points, "路点没有px该索引, 数据是否损坏了? 索引:");
  m_roadPoint = std::move(points);
}

void RoadPointData::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  SceneDataBlock::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<RoadPointData*>(other);
  if (!copy || bShallowCopy) return;
  copy->m_roadPoint = m_roadPoint;
  copy->m_shortCuts = m_shortCuts;
}

// The road point of each cell

void FragmentTree::BuildMapData(std::span<const PathMapNode> runs) {
  m_key.clear();
  m_nodes.clear();
  for (const PathMapNode& run : runs) {
    // A run that ends before it begins wraps to a huge length and is refused too. Runs of 5, 7 and
    // 5 cells give the lengths {5, 7} and the key indexes 0, 1, 0.
    const auto length = uint32_t(run.m_right - run.m_left);
    BlockIO::Require(length <= UINT16_MAX, "a run of cells is too long");
    const auto key = size_t(std::ranges::find(m_key, length) - m_key.begin());
    if (key == m_key.size()) m_key.push_back(uint16_t(length));
    m_nodes.push_back({run.m_index < 0 ? s_max : uint16_t(run.m_index), uint16_t(key)});
  }
  placeRuns();
}

void FragmentTree::Layout(BlockIO& io, int32_t version) {
  const size_t keys = io.count(m_key.size(), 2);
  m_nodes.resize(io.count(m_nodes.size(), 2));
  io.array(m_key, keys);
  // Version 1 also has the two in the other order: the length's index before the road point.
  for (FragmentNode& run : m_nodes)
    version >= 2 ? io(run.m_index, run.m_keyIndex) : io.as<uint8_t>(run.m_keyIndex, run.m_index);
  placeRuns();
}

// Lays the runs end to end from cell 0: lengths 5, 7, 5 begin at 0, 5, 12. Find's binary search
// relies on this order.
void FragmentTree::placeRuns() {
  int64_t cell = 0;
  for (FragmentNode& run : m_nodes) {
    BlockIO::Require(run.m_keyIndex < m_key.size(), "a run of cells has no length");
    run.m_left = cell;
    cell += m_key[run.m_keyIndex];
  }
}

uint16_t FragmentTree::Find(int32_t x, int32_t y) const {
  if (m_nodes.empty()) return s_max;
  // The run before the first that begins later holds the cell: for cell 6 and beginnings 0, 5, 12
  // that is the one at 5.
  const auto after = std::ranges::upper_bound(m_nodes, x + int64_t(y) * m_nBlockWidth, {}, &FragmentNode::m_left);
  return (after == m_nodes.begin() ? after : after - 1)->m_index;
}

PathPointMap::PathPointMap() : SceneDataBlock(SceneDBType3D::s_PathPointMap, "路点映射配置", {.first = 1, .last = 2}) {}

void PathPointMap::BuildInternalData(std::span<const PathMapNode> runs) {
  m_core.BuildMapData(runs);
  m_enable = true;
}

void PathPointMap::Layout(BlockIO& io, int32_t version) {
  io(m_enable);
  if (m_enable) m_core.Layout(io, version);
}

}  // namespace client
