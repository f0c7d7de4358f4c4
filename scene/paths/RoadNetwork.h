// The roads of a map: points, the links between them, and the search along these.
//
//   const std::vector<int32_t> chain = DAGSearch::Solve(from, to, points);
//   for (const Vec2 place : RoadAlong(chain, points)) ...
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// A link from one road point to another.
struct PathNodeChild {
  int32_t m_mapIndex = 0;  // the other's place in the list
  int32_t m_w = 0;         // what it costs
  // The bends of a shortcut, which one of its two links walks backwards.
  std::shared_ptr<const std::vector<Vec2>> m_path;
  bool m_ordered = true;
  int32_t m_index = 0, m_value = 0;  // carried for the editor
  Vec2 m_position;                   // the other's
};

struct PathNode {
  Vec2 m_position;
  std::vector<PathNodeChild> m_child;
  int32_t m_index = 0, m_value = 0;  // carried for the editor
  int32_t m_mapIndex = 0;            // its place in the list
};
// Every link names one of them.
using RoadPoints = std::span<const PathNode>;

struct DAGSearch {
  // The places in the list of the points from `bg` to `ed`; none when no links lead there. It is the cheapest chain
  // that one pass in the order of the links finds: what it learns late about a point doesn't reach those behind it.
  static std::vector<int32_t> Solve(int32_t bg, int32_t ed, RoadPoints data);
};

// Where these points lie, with the bends of the first link from each to the next.
std::vector<Vec2> RoadAlong(std::span<const int32_t> chain, RoadPoints points);

}  // namespace client
