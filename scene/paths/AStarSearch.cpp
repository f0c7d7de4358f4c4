/*
 * Searches a grid from cell to cell with a binary heap of open cells and a map that records, for
 * each reached cell, its cost and the step that entered it. Solve fills the map until it touches
 * the goal; Retrieve then follows the recorded steps back. Both use the same cache, so Retrieve is
 * only valid straight after a successful Solve.
 */
#include "scene/paths/AStarSearch.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {

struct Step {
  int32_t dx, dy;
  float cost;
  uint32_t needs;  // a bit for each step that must be possible too
};
constexpr float s_dirStep = 1, s_sftStep = 1.001f;
// The straight steps come first because the diagonal ones test their bits: (-1, -1) needs 0b0101,
// which is steps 0 and 2, up and left of it.
constexpr Step kSteps[] = {
    {0, -1, s_dirStep, 0},       {0, 1, s_dirStep, 0},       {-1, 0, s_dirStep, 0},      {1, 0, s_dirStep, 0},
    {-1, -1, s_sftStep, 0b0101}, {-1, 1, s_sftStep, 0b0110}, {1, -1, s_sftStep, 0b1001}, {1, 1, s_sftStep, 0b1010},
};
constexpr float s_factorAlpha = 0.001f, s_factorBlock = 1 / 255.f;

// Decides between cells that are as good as each other.
int32_t tie(int32_t at, int32_t from, int32_t to) { return std::min(std::abs(at - from), at < to ? -1 : 1); }

}  // namespace

// The open cells

void AStarCache::begin(size_t cells) {
  // Entries of older searches carry another number and count as unreached, so the map is cleared
  // only when it must grow or the number would wrap round.
  if (m_map.size() < cells || m_search == UINT16_MAX) {
    m_map.assign(cells, {});
    m_search = 0;
  }
  ++m_search;
  m_heap.resize(1);
}

void AStarCache::Push(Open item) {
  size_t at = m_heap.size();
  m_heap.push_back(item);
  for (; at > 1 && item.m_f < m_heap[at / 2].m_f; at /= 2) m_heap[at] = m_heap[at / 2];
  m_heap[at] = item;
}

uint32_t AStarCache::Pop() {
  const uint32_t least = m_heap[1].index;
  const Open last = m_heap.back();
  // What remains without slot 0 and the removed item. The heap mustn't be empty here.
  const size_t count = m_heap.size() - 2;
  size_t at = 1;
  for (size_t child = 2; child <= count; at = child, child *= 2) {
    if (child < count && m_heap[child + 1].m_f < m_heap[child].m_f) ++child;
    if (last.m_f < m_heap[child].m_f) break;
    m_heap[at] = m_heap[child];
  }
  m_heap[at] = last;
  m_heap.pop_back();
  return least;
}

// The search

bool AStarSearch::Run(AStarCache& cache, std::vector<Cell>& way) const {
  way.clear();
  if (!grid.Contains(from) || grid.IsBlock(to) || !Solve(cache)) return false;
  Retrieve(cache, way);
  return true;
}

bool AStarSearch::Solve(AStarCache& cache) const {
  const std::span<const uint8_t> blocks = grid.blocks(), costs = grid.costs();
  const int32_t stride = grid.stride();
  const uint32_t goal = grid.Index(to);
  cache.begin(blocks.size());
  // The start doesn't count as reached, so that one can step out of it and back.
  cache.m_map[grid.Index(from)].m_g = 0;
  cache.Push({0, grid.Index(from)});

  for (int32_t taken = 0; taken < maxStep && cache.m_heap.size() > 1; ++taken) {
    const uint32_t index = cache.Pop();
    const Cell cell = grid.CellOf(index);
    const float spent = cache.m_map[index].m_g, toll = costOfLeaving ? costOfLeaving(cell) : 0;
    uint32_t possible = 0;
    for (uint8_t dir = 0; dir < 8; ++dir) {
      const Step& step = kSteps[dir];
      const uint32_t next = index + uint32_t(step.dy * stride + step.dx);
      const Cell at(cell.x + step.dx, cell.y + step.dy);
      if ((possible & step.needs) != step.needs || blocks[next] || (allowed && !allowed(at))) continue;
      possible |= 1u << dir;

      const float g = spent + step.cost + toll + (costOfEntering.empty() ? 0 : costOfEntering[next]);
      AStarCache::ASItem& item = cache.m_map[next];
      if (item.search == cache.m_search) {
        // Only the record improves; the cell keeps its old place in the heap.
        if (g < item.m_g) item = {g, item.search, dir};
        continue;
      }
      item = {g, cache.m_search, dir};
      if (next == goal) return true;
      const int64_t dx = at.x - to.x, dy = at.y - to.y;
      // The distance grows with the cell's cost, up to double at 255: 3 and 4 cells away gives 5,
      // or 10 at that cost.
      const float ahead = (1 + float(costs[next]) * s_factorBlock) * std::sqrt(float(dx * dx + dy * dy));
      const float hint = s_factorAlpha * float(tie(at.x, from.x, to.x) + tie(at.y, from.y, to.y));
      cache.Push({tieLast ? g + ahead + hint : hint + g + ahead, next});
    }
  }
  return false;
}

void AStarSearch::Retrieve(const AStarCache& cache, std::vector<Cell>& way) const {
  way.push_back(to);
  uint8_t onward = cache.m_map[grid.Index(to)].m_dir;
  for (Cell cell = to; cell != from;) {
    const uint8_t dir = cache.m_map[grid.Index(cell)].m_dir;
    // Kept where the step in differs from the step out: (0,0), (1,0), (2,0), (3,1) loses only
    // (1,0).
    if (cell != to && (everyCell || dir != onward)) way.push_back(cell);
    onward = dir;
    cell -= Cell(kSteps[dir].dx, kSteps[dir].dy);
  }
  way.push_back(from);
  std::ranges::reverse(way);
}

// Goes back from p3 along dir by the part of it that is square to the line. For the x axis, p3 (2,
// 3) and dir (1, 1) this gives (-1, 0). The line needs two distinct points, and dir mustn't be
// parallel to it.
Vec3 AStarSearch::_GetCross(Vec3 p0, Vec3 p1, Vec3 p3, Vec3 dir) {
  const Vec2 along = glm::normalize(Vec2(p1 - p0)), way(dir), v(p3 - p0), across = v - along * glm::dot(along, v);
  const float away = glm::dot(across, across);
  return {Vec2(p3) - (away > 0 ? way * (away / glm::dot(way, across)) : Vec2()), 0};
}

}  // namespace client
