// AStarSearch: a way from cell to cell of a grid, in eight directions, that cuts no corner.
//
//   AStarCache cache;                              // kept from search to search, which then allocate nothing
//   std::vector<Cell> corners;
//   if (AStarSearch{.grid = grid, .from = {1, 1}, .to = {40, 7}}.Run(cache, corners)) ...
//
// It wants a good way soon, not the best one: a diagonal step costs hardly more than a straight one, a cell is never
// taken up twice, and it ends when it first touches the goal.
#pragma once

#include <functional>

#include "scene/paths/PathGrid.h"

namespace client {

// The memory of one search at a time, for grids of any size.
class AStarCache {
  friend struct AStarSearch;
  struct ASItem {
    float m_g = 0;        // the cost from the start
    uint16_t search = 0;  // the last one that reached it
    uint8_t m_dir = 0;    // of the step that did
  };
  struct Open {
    float m_f;
    uint32_t index;
  };
  void begin(size_t cells);
  void Push(Open item);
  uint32_t Pop();

  std::vector<ASItem> m_map;
  std::vector<Open> m_heap;  // from slot 1 on
  uint16_t m_search = 0;
};

struct AStarSearch {
  const PathGrid& grid;
  Cell from, to;                             // the start may be a blocked cell
  int32_t maxStep = INT32_MAX;               // cells that it goes on from
  bool everyCell = false;                    // or only the ends and where the way turns
  bool tieLast = false;                      // 2D maps round differently, which decides between equally good ways
  std::function<bool(Cell)> allowed;         // if set, asked about cells that are free
  std::function<float(Cell)> costOfLeaving;  // if set, added to the 1 of a step
  std::span<const float> costOfEntering;     // the same; for every PathGrid::Index, or none

  // Replaces `way` by two cells or more, from the start to the goal. False, and none, when it finds no way or one of
  // the ends lies outside.
  bool Run(AStarCache& cache, std::vector<Cell>& way) const;

  // In the xy plane: where the line through `p3` along `dir` meets the one through `p0` and `p1`.
  static Vec3 _GetCross(Vec3 p0, Vec3 p1, Vec3 p3, Vec3 dir);

 private:
  bool Solve(AStarCache& cache) const;
  void Retrieve(const AStarCache& cache, std::vector<Cell>& way) const;
};

}  // namespace client
