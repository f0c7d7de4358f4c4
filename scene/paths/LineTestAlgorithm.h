// Straight walks over square cells, and the shortening of ways by them.
//
//   Cell last;
//   const bool free = LineTestAlgorithm::Connected(from, to, 0.5f, [&](Cell c) { return !grid.IsBlock(c); }, last);
#pragma once

#include <algorithm>
#include <cmath>

#include "core/containers/BetterList.h"
#include "platform/base/rounding.h"
#include "scene/paths/PathGrid.h"

namespace client {

struct LineTestAlgorithm {
  // Asks about the cells that the line touches, row by row as one walks, until one doesn't pass. `last` becomes the
  // last one that did, or the first one.
  template <class CanPass>
  static bool Connected(Vec2 from, Vec2 to, float gridSize, const CanPass& canPass, Cell& last) {
    const float revSize = 1 / gridSize;
    const auto cellOf = [revSize](float v) { return truncate(v * revSize); };
    const Cell end(cellOf(to.x), cellOf(to.y));
    Cell at = last = {cellOf(from.x), cellOf(from.y)};
    const Cell step(at.x < end.x ? 1 : -1, at.y < end.y ? 1 : -1);

    // How far x gets in a row, and where the line leaves the present one.
    const float slope = std::abs((from.y - to.y) / (from.x - to.x)), perRow = gridSize / slope;
    const float behind = step.y > 0 ? from.y - gridSize * float(at.y) : gridSize * (float(at.y) + 1) - from.y;
    float exit = from.x + float(step.x) * (perRow - std::abs(behind / slope));
    for (;; at.y += step.y, exit += float(step.x) * perRow) {
      const int32_t until =
          at.y == end.y ? end.x : std::clamp(cellOf(exit), std::min(at.x, end.x), std::max(at.x, end.x));
      for (;; at.x += step.x) {
        if (!canPass(at)) return false;
        last = at;
        if (at.x == until) break;
      }
      if (at.y == end.y) return true;
    }
  }

  // From each point that stays goes to the farthest one that `sees(from, to)` allows, and removes those between them.
  template <class Sees>
  static void OptimizePath(BetterList<Vec3>& paths, const Sees& sees) {
    if (paths.Count < 3) return;
    int32_t kept = 1;
    for (int32_t i = 0; i < paths.Count - 1;) {
      int32_t next = paths.Count - 1;
      while (!sees(Vec3(paths[i]), Vec3(paths[next])) && next > i + 1) --next;
      paths[kept++] = paths[i = next];
    }
    paths.Count = kept;
  }
};

}  // namespace client
