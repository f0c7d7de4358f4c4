// The searches, on grids that are drawn as text.
#include <gtest/gtest.h>

#include <random>

#include "scene/paths/AStarSearch.h"
#include "scene/paths/LineTestAlgorithm.h"
#include "scene/paths/RoadNetwork.h"

namespace client {
namespace {

using Cells = std::vector<Cell>;

// The first row is y = 0.
PathGrid drawn(const std::vector<std::string>& rows) {
  // '#' is a wall and '~' the dearest ground that can still be walked on. The width is taken from
  // the first row, so there must be one and all must be equally long.
  std::vector<uint8_t> cells;
  for (const std::string& row : rows)
    for (const char c : row) cells.push_back(c == '#' ? 255 : c == '~' ? 254 : 0);
  return {Cell(rows[0].size(), rows.size()), {1, 1}, cells};
}

Cells run(const AStarSearch& search) {
  // One cache serves all searches here, on grids of different sizes, so anything left over from an
  // earlier search would show.
  static AStarCache cache;
  // The list starts with a cell that belongs to no way, so a search that fails must also empty it.
  Cells way{{9, 9}};
  EXPECT_EQ(search.Run(cache, way), !way.empty());
  return way;
}

TEST(AStar, KeepsTheEndsAndTheTurns) {
  // The two halves meet only at (3, 1), and column 4 shuts off column 5.
  const PathGrid grid = drawn({"....#.", "###.##", "....#."});
  const struct {
    Cell from, to;
    Cells way;
  } cases[] = {
      {{0, 0}, {3, 0}, {{0, 0}, {3, 0}}},
      {{0, 0}, {0, 2}, {{0, 0}, {3, 0}, {3, 2}, {0, 2}}},  // no corner is cut
      {{1, 0}, {1, 0}, {{1, 0}, {1, 0}}},
      {{4, 0}, {2, 0}, {{4, 0}, {2, 0}}},  // out of a wall
      {{0, 0}, {4, 0}},
      {{0, 0}, {5, 0}},
      {{5, 0}, {5, 0}},
      {{-1, 0}, {1, 0}},
      {{0, 0}, {INT32_MAX, INT32_MIN}},
  };
  for (const auto& one : cases) EXPECT_EQ(run({grid, one.from, one.to}), one.way) << &one - cases;
  // The last number limits the length: one step is allowed, two are too many.
  EXPECT_EQ(run({grid, {0, 0}, {1, 0}, 1}).size(), 2u);
  EXPECT_EQ(run({grid, {0, 0}, {2, 0}, 1}).size(), 0u);
  // Four cells along the top, one in the passage and four along the bottom.
  EXPECT_EQ(run({.grid = grid, .from = {0, 0}, .to = {0, 2}, .everyCell = true}).size(), 9u);
  EXPECT_EQ(AStarSearch::_GetCross({0, 0, 5}, {10, 0, 5}, {3, 4, 5}, {0, -1, 0}), Vec3(3, 0, 0));
}

TEST(AStar, AvoidsWhatIsDisliked) {
  const PathGrid open = drawn(std::vector<std::string>(5, ".......")), soft = drawn({"..~~~..", "..~~~..", "......."});
  // Only the two upper cells of column 3 count, so a way through row 2 avoids them. It takes six
  // moves as well, but four of them are diagonal and thus longer.
  const auto inTheWay = [](Cell cell) { return cell.x == 3 && cell.y < 2; };
  const auto passesBelow = [&](AStarSearch search) {
    // Every cell is wanted, since a list of turns would not show what a straight stretch passes
    // over.
    search.from = {0, 0}, search.to = {6, 0}, search.everyCell = true;
    return std::ranges::none_of(run(search), inTheWay);
  };
  EXPECT_FALSE(passesBelow({open}));
  EXPECT_TRUE(passesBelow({soft}));
  EXPECT_TRUE(passesBelow({.grid = open, .allowed = [&](Cell cell) { return !inTheWay(cell); }}));
  EXPECT_TRUE(passesBelow({.grid = open, .costOfLeaving = [&](Cell cell) { return inTheWay(cell) ? 10.5f : 0; }}));
}

TEST(AStar, TakesAnotherOfTwoGoodWaysOn2DMaps) {
  const PathGrid grid = drawn({".....#.", "...#..#", ".#.....", "..##...", ".......", "..#...."});
  // Both ways have one diagonal and six straight steps, so only the rule for ties decides between
  // them.
  EXPECT_EQ(run({grid, {5, 5}, {2, 0}}), (Cells{{5, 5}, {4, 4}, {4, 0}, {2, 0}}));
  EXPECT_EQ(run({.grid = grid, .from = {5, 5}, .to = {2, 0}, .tieLast = true}),
            (Cells{{5, 5}, {4, 4}, {4, 2}, {2, 2}, {2, 0}}));
}

TEST(AStar, DoorsCloseTheirOwnCellsAtAnyWidth) {
  PathGrid grid = drawn({".....", "#....", "....."});
  // Cells 5 to 9 are the whole middle row, last one included. The next two ranges lie before and
  // behind the 15 cells and must change nothing.
  grid.Block(5, 9);
  grid.Block(-7, -1);
  grid.Block(15, INT32_MAX);
  EXPECT_TRUE(grid.IsBlock({4, 1}, PathGrid::kDynamic));
  EXPECT_FALSE(grid.IsBlock({4, 1}, PathGrid::kStatic) || grid.IsBlock({0, 2}) || grid.IsBlock({4, 0}));
  EXPECT_TRUE(run({grid, {0, 0}, {0, 2}}).empty());
  grid.ClearDynamicBlock();
  EXPECT_FALSE(run({grid, {0, 0}, {0, 2}}).empty());
  // Clearing opens the doors only; the wall drawn in the grid remains.
  EXPECT_TRUE(grid.IsBlock({0, 1}));
}

TEST(AStar, FindsAWalkableWayWheneverThereIsOne) {
  std::mt19937 random(5);
  for (int round = 0; round < 200; ++round) {
    std::vector<uint8_t> cells(13 * 11);
    // About one cell in four is a wall. The others get 0 to 254, so none of them becomes a wall by
    // chance.
    for (uint8_t& cell : cells) cell = random() % 4 ? uint8_t(random() % 255) : 255;
    cells[0] = 0;
    const PathGrid grid({13, 11}, {1, 1}, cells);
    // A plain flood tells what can be reached. Four directions are enough, because a diagonal step
    // needs both cells beside it free and can be replaced by two straight ones.
    Cells reached{{0, 0}};
    for (size_t i = 0; i < reached.size(); ++i)
      for (const Cell& step : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)})
        if (const Cell next = reached[i] + step; !grid.IsBlock(next) && !std::ranges::count(reached, next))
          reached.push_back(next);

    const Cells way = run({.grid = grid, .from = {0, 0}, .to = {12, 10}, .everyCell = true});
    ASSERT_EQ(way.empty(), !std::ranges::count(reached, Cell(12, 10)));
    for (size_t i = 1; i < way.size(); ++i) {
      const Cell a = way[i - 1], b = way[i];
      ASSERT_EQ(std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)), 1);
      // On a diagonal step the last two are the cells beside it; on a straight one they are the
      // two ends again.
      ASSERT_FALSE(grid.IsBlock(b) || grid.IsBlock({a.x, b.y}) || grid.IsBlock({b.x, a.y}));
    }
  }
}

TEST(LineTest, TouchesCellsInTheOrderOfTheWalk) {
  const struct {
    Vec2 from, to;
    Cells cells;
  } cases[] = {
      {{0.1f, 0.1f}, {0.4f, 0.2f}, {{0, 0}}},
      {{0.1f, 1.2f}, {0.1f, 0.2f}, {{0, 2}, {0, 1}, {0, 0}}},
      {{1.2f, 0.1f}, {0.2f, 0.1f}, {{2, 0}, {1, 0}, {0, 0}}},
      {{0.2f, 0.2f}, {2.9f, 0.7f}, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {3, 1}, {4, 1}, {5, 1}}},
      {{0.9f, 1.4f}, {0.2f, 0.1f}, {{1, 2}, {1, 1}, {0, 1}, {0, 0}}},
  };
  // Cells are 0.5 wide. The fourth line reaches y = 0.5 after 0.6 of its way, at x = 0.2 + 0.6 *
  // 2.7 = 1.82, so it changes rows in column 3.
  for (const auto& one : cases) {
    Cells asked;
    Cell last;
    const auto pass = [&](Cell cell) { return asked.push_back(cell), true; };
    EXPECT_TRUE(LineTestAlgorithm::Connected(one.from, one.to, 0.5f, pass, last));
    EXPECT_EQ(asked, one.cells) << &one - cases;
  }
  Cell last;
  // The goal is too far for any cell number, so the walk has to end at the first refusal. The last
  // cell is the one passed before it.
  EXPECT_FALSE(LineTestAlgorithm::Connected({0.2f, 0.2f}, {1e30f, 0.7f}, 0.5f, [](Cell c) { return c.x < 4; }, last));
  EXPECT_EQ(last, Cell(3, 0));
}

TEST(RoadSearch, TakesTheCheapestChainOfOnePass) {
  const auto bends = std::make_shared<const std::vector<Vec2>>(std::vector<Vec2>{{7, 1}, {7, 2}});
  const std::vector<PathNode> points{
      {{0, 0}, {{1, 5}, {2, 1}}}, {{1, 0}, {{3, 1, bends, false}, {2, -9}}}, {{2, 0}, {{1, 1}}}, {{3, 0}}};
  const std::vector<int32_t> chain = DAGSearch::Solve(0, 3, points);
  // The direct link costs 5 + 1 = 6, the way round by point 2 only 1 + 1 + 1 = 3. The link of -9
  // back to point 2 must not draw the search into a circle.
  EXPECT_EQ(chain, (std::vector{0, 2, 1, 3}));
  // The bends are marked as not ordered, so they are walked from the last to the first.
  EXPECT_EQ(RoadAlong(chain, points), (std::vector<Vec2>{{0, 0}, {2, 0}, {1, 0}, {7, 2}, {7, 1}, {3, 0}}));
  EXPECT_EQ(DAGSearch::Solve(2, 2, points), std::vector{2});
  // Links count one way only, and point 3 has none.
  EXPECT_TRUE(DAGSearch::Solve(3, 0, points).empty());
}

}  // namespace
}  // namespace client
