/*
 * Finds a chain of linked road points and turns it into places. Solve spreads from the first point
 * in the order of a queue, noting for each point its cost and its master, then walks the masters
 * back; RoadAlong looks up the links of the chain for their bends.
 */
#include "scene/paths/RoadNetwork.h"

#include <algorithm>

namespace client {

std::vector<int32_t> DAGSearch::Solve(int32_t bg, int32_t ed, RoadPoints data) {
  struct RPItem {
    int64_t m_weight = INT64_MAX;
    int32_t m_master = -1;  // whence it was reached
  };
  std::vector<RPItem> items(data.size());
  std::vector<int32_t> queue{bg};
  // The first point is its own master, so it counts as reached and isn't queued again.
  items[size_t(bg)] = {0, bg};
  for (size_t head = 0; head < queue.size(); ++head) {
    const auto point = size_t(queue[head]);
    for (const PathNodeChild& link : data[point].m_child) {
      // Below 0 a weight could make a point its own ancestor.
      const RPItem through{items[point].m_weight + std::max(link.m_w, 0), int32_t(point)};
      RPItem& item = items[size_t(link.m_mapIndex)];
      // Tested before the next line sets the master, so that each point is queued just once.
      if (item.m_master < 0) queue.push_back(link.m_mapIndex);
      if (through.m_weight < item.m_weight) item = through;
    }
  }

  if (items[size_t(ed)].m_master < 0) return {};
  std::vector<int32_t> chain{ed};
  while (chain.back() != bg) chain.push_back(items[size_t(chain.back())].m_master);
  std::ranges::reverse(chain);
  return chain;
}

std::vector<Vec2> RoadAlong(std::span<const int32_t> chain, RoadPoints points) {
  std::vector<Vec2> road;
  for (size_t i = 0; i < chain.size(); ++i) {
    const PathNode& point = points[size_t(chain[i])];
    road.push_back(point.m_position);
    if (i + 1 == chain.size()) break;
    const auto link = std::ranges::find(point.m_child, chain[i + 1], &PathNodeChild::m_mapIndex);
    if (link == point.m_child.end() || !link->m_path) continue;
    const auto bends = road.insert(road.end(), link->m_path->begin(), link->m_path->end());
    if (!link->m_ordered) std::reverse(bends, road.end());
  }
  return road;
}

}  // namespace client
