/*
 * Builds a way in three parts: a leg from the start to a road point, the road, and a leg to the
 * goal. ByNearPoints picks the road points by distance, cuts the road where it is blocked, and
 * lets RepairPath leave out stretches that would lead back. ByPointMap takes them from the map and
 * replaces both ends of the chain by grid searches. Legs wraps the finder's straight test and its
 * search; places stay flat until deliver turns them into 3D points.
 */
#include "scene/paths/RoadPath.h"

#include <algorithm>
#include <cmath>

#include "scene/paths/RoadBlocks.h"

namespace client {

namespace {

using Places = std::vector<Vec2>;

void append(Places& way, std::span<const Vec2> more) { way.insert(way.end(), more.begin(), more.end()); }

// The pieces that a road path is made of.
struct Legs {
  // Held by reference: straight changes the finder's last arrival even in const methods, and
  // reached is right only directly after it.
  Path3D& finder;

  bool straight(Vec2 from, Vec2 to) const {
    Vec3 last;
    return finder.LineTest(from, to, last);
  }
  // Of the latest straight walk.
  Vec2 reached() const { return finder.grid().CornerOf(finder.lastArrival()); }
  // Appends a way over the grid, if there is one.
  bool search(Vec2 from, Vec2 to, Places& way) const {
    Path3D::Path found;
    finder.FindAStarPath(from, to, INT32_MAX, found);
    for (const Vec3& point : found) way.push_back(PlaceOf(point));
    return found.Count > 0;
  }
  Vec2 at(int32_t point) const { return finder.roadPoints()[size_t(point)].m_position; }

  // The linked road points around a place, by their distance in whole units.
  std::vector<int32_t> around(Vec2 place) const {
    // Whole units make near equals tie, and the stable sort then keeps the list's order: 4.2 and
    // 4.9 both count as 4.
    const auto distance = [&](int32_t point) { return std::trunc(glm::distance(at(point), place)); };
    std::vector<int32_t> near;
    for (int32_t i = 0; size_t(i) < finder.roadPoints().size(); ++i)
      if (!finder.roadPoints()[size_t(i)].m_child.empty() && distance(i) < RoadPath::NEAR_MAX_RANGE) near.push_back(i);
    std::ranges::stable_sort(near, {}, distance);
    return near;
  }

  // The road point to begin with, and the points between the start and it.
  std::optional<int32_t> GetNearRoadPointBegin(Vec2 start, Places& leg) const {
    const std::vector<int32_t> near = around(start);
    // A point farther off that can be walked to straight wins over a nearer one that needs a
    // search. The leg stays empty then, as the road begins with the point itself.
    for (const int32_t point : near)
      if (straight(start, at(point))) return point;
    for (const int32_t point : near)
      if (search(start, at(point), leg)) {
        leg.pop_back();
        return point;
      }
    return std::nullopt;
  }

  // The road point to end with, and the way from it to the goal, or towards a goal on which one can't stand.
  std::optional<int32_t> GetNearRoadPointEnd(Vec2 goal, Places& leg) const {
    const std::vector<int32_t> near = around(goal);
    for (const int32_t point : near)
      if (straight(at(point), goal)) {
        leg = {at(point), goal};
        return point;
      }
    if (!near.empty() && !finder.CanArrive(goal)) {
      straight(at(near[0]), goal);
      leg = {at(near[0]), reached()};
      return near[0];
    }
    for (const int32_t point : near) {
      leg = {at(point)};
      if (search(at(point), goal, leg)) return point;
    }
    return std::nullopt;
  }

  // Ends the road where it is blocked; false then.
  bool check(Places& road) const {
    for (size_t i = 1; i < road.size(); ++i)
      if (!straight(road[i - 1], road[i])) {
        // Of A, B, C with a wall behind B there remain A, B and the place where the walk from B
        // stopped.
        road.resize(i);
        road.push_back(reached());
        return false;
      }
    return true;
  }
};

// Joins the legs and the road without doubling back.
struct RepairPath : Legs {
  using Repair = RoadPath::Repair;
  Vec2 start, end;
  Places startLeg, road, endLeg;
  Places way;

  void run() {
    // A road of one point has no direction to repair, so a search from start to end replaces it,
    // or the legs as they are if that fails.
    if (road.size() == 1) return search(start, end, way) ? void() : asTheyAre();
    const Repair in = RoadPath::CalcRepairNode(start, road[0], road[1]);
    const Repair out = RoadPath::CalcRepairNode(end, road.back(), road[road.size() - 2]);
    if (in.join == Repair::kAtItsEnd && out.join == Repair::kAtItsEnd) return asTheyAre();
    // joinRoad may take off the first point and leaveRoad the last, and the latter needs two
    // points left; a road of two can't give both.
    if (road.size() == 2) return overTheMiddle();
    joinRoad(in);
    leaveRoad(out);
  }

  void asTheyAre() {
    way = startLeg;
    roadToItsEnd();
  }
  void roadToItsEnd() {
    append(way, road);
    append(way, endLeg);
  }
  void skipFirstPoint(bool skipped) { skipped ? void(road.erase(road.begin())) : append(way, startLeg); }

  void overTheMiddle() {
    const auto walk = [this](Vec2 from, Vec2 to) {
      if (!straight(from, to)) return search(from, to, way);
      way.push_back(to);
      return true;
    };
    const Vec2 middle = (road[0] + road[1]) / 2.f;
    const bool there = walk(start, middle);
    skipFirstPoint(there);
    if (!there || !walk(middle, end)) roadToItsEnd();
  }

  void joinRoad(const Repair& in) {
    if (in.join == Repair::kAtItsEnd) return skipFirstPoint(false);
    if (straight(start, road[1])) return skipFirstPoint(true);
    const bool found = search(start, in.node, way);
    if (found && in.join == Repair::kBetween) way.push_back(in.node);
    skipFirstPoint(found);
  }

  void leaveRoad(const Repair& out) {
    if (out.join == Repair::kAtItsEnd) return roadToItsEnd();
    Places last;
    if (straight(end, road[road.size() - 2])) {
      last = {end};
    } else {
      // The road's last point is taken off below, so a node in between has to stand in the way
      // itself; the next point is still in the road.
      if (out.join == Repair::kBetween) last = {out.node};
      if (!search(out.node, end, last)) return roadToItsEnd();
    }
    road.pop_back();
    append(way, road);
    append(way, last);
  }
};

void deliver(std::span<const Vec2> way, Path3D::Path& paths) {
  for (const Vec2& place : way) paths.Add(OnTheFloor(place));
}

}  // namespace

RoadPath::Repair RoadPath::CalcRepairNode(Vec2 a, Vec2 b, Vec2 c) {
  // A positive product means that the road first runs back towards `a`. Anything else, such as a
  // == b, takes the road at its end.
  if (!(glm::dot(a - b, c - b) > 0)) return {Repair::kAtItsEnd, b};
  const float away = glm::distance(a, b), length = glm::distance(c, b);
  if (away <= ROAD_RETURN_MIN_RULE || length <= away + ROAD_RETURN_MIN_RULE) return {Repair::kAtNextPoint, c};
  // The first tenth of the road that is as far from its end as one is already.
  Vec2 node = b;
  // With a = {5, 1}, b = {0, 0} and c = {20, 0} one is about 5.1 away; tenths of 2 lead to 2, 4
  // and 6, and the node is {6, 0}.
  for (int i = 0; i < 10 && glm::distance(node, b) < away; ++i) node += (c - b) / 10.f;
  return {Repair::kBetween, node};
}

bool RoadPath::ByNearPoints() const {
  RepairPath parts{{finder}, from};
  const std::optional<int32_t> first = parts.GetNearRoadPointBegin(from, parts.startLeg);
  const std::optional<int32_t> last = first ? parts.GetNearRoadPointEnd(to, parts.endLeg) : std::nullopt;
  if (!last) return false;
  // Each successful return of GetNearRoadPointEnd fills the leg, so there is a last place; it may
  // lie short of the goal.
  parts.end = parts.endLeg.back();

  const RoadPoints points = finder.roadPoints();
  const bool same = parts.at(*first) == parts.at(*last);
  parts.road = same ? Places{parts.at(*first)} : RoadAlong(DAGSearch::Solve(*first, *last, points), points);
  if (parts.road.empty()) return finder.FindAStarPath(from, parts.end, INT32_MAX, paths);
  const bool whole = parts.check(parts.road);
  // The leg begins at a road point that the cut road no longer gets to.
  if (!whole) parts.endLeg.clear();
  parts.run();
  deliver(parts.way, paths);
  return whole;
}

bool RoadPath::ByPointMap(const FragmentTree& pointMap) const {
  const RoadPoints points = finder.roadPoints();
  const auto GetNearRoadPoint = [&](Vec2 place) {
    const Cell cell = finder.grid().CellAt(place);
    const int32_t point = pointMap.Find(cell.x, cell.y);
    return point == FragmentTree::s_max || size_t(point) >= points.size() ? -1 : point;
  };
  const int32_t first = GetNearRoadPoint(from), last = GetNearRoadPoint(to);
  if (first < 0 || last < 0) return false;
  const std::vector<int32_t> chain = DAGSearch::Solve(first, last, points);
  // Both ends of the chain are dropped below, so 4 points are the fewest that leave a road of two.
  if (chain.size() < 4) return finder.FindAStarPath(from, to, INT32_MAX, paths);

  const Legs legs{finder};
  const Places road = RoadAlong(std::span(chain).subspan(1, chain.size() - 2), points);
  Places front, back;
  if (!legs.search(from, road.front(), front)) return false;
  deliver(std::span(front).first(front.size() - 1), paths);
  deliver(road, paths);
  // When this fails, `paths` already has the first leg and the road.
  if (!legs.search(road.back(), to, back)) return false;
  deliver(std::span(back).subspan(1), paths);
  return true;
}

}  // namespace client
