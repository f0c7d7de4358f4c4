/*
 * Runs a hundred path searches from one start to random cells of the map and puts the outcome into
 * a single text. Each search picks its finder by distance and is timed. One report then checks the
 * found paths leg by leg for obstacles, the other keeps just the timings and has them counted. The
 * counting works on plain records, so it needs no map.
 */
#include "tools/qa/PathTrials.h"

#include "core/config/EngineQualitySet.h"
#include "core/math/MathEx.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/base/random.h"
#include "scene/SceneSingleton.h"

namespace client {
namespace {

// The report texts spell out "100次" themselves, so a new value has to be written there too.
constexpr int kTrials = 100;

SceneSingleton& scene() { return *SceneSingleton::Inst(); }

Vec3 randomCell() { return Vec3(randomInt(0, scene().GetMapSizeW()), 0, randomInt(0, scene().GetMapSizeH())); }

// Near ends are searched on the grid, far ones along the roads.
TimedSearch search(Vec3 from, Vec3 to, SceneSingleton::Path& path) {
  // A distance equal to the limit still goes to the grid.
  const bool byRoad = MathEx::FastDistance(from.x, from.z, to.x, to.z) > EngineQualitySet::s_MaxAStarDis;
  const auto find = byRoad ? &SceneSingleton::FindRoadPath : &SceneSingleton::FindPath;
  const double began = realSeconds();
  const bool found = (scene().*find)(from.x, from.z, to.x, to.z, path);
  // Fractions are cut off: 49.9 ms is kept as 49 and stays out of the 50 ms count.
  return {byRoad, found, int64_t((realSeconds() - began) * 1000)};
}

// Tests the straight line between neighbouring points. A path of fewer than two points has no such
// line and passes.
bool isFree(const SceneSingleton::Path& path) {
  Vec3 reached;
  for (int32_t i = 1; i < path.Count; ++i)
    if (!scene().FindLinePath(path[i - 1].x, path[i - 1].z, path[i].x, path[i].z, reached)) return false;
  return true;
}

}  // namespace

std::optional<Vec3> RandomReachableCell() {
  // The bound ends the search on a blocked map; where very few cells are free, it may also end
  // with none.
  for (int tries = 0; tries < 100000; ++tries)
    if (const Vec3 cell = randomCell(); scene().CanArriveByPos(cell)) return cell;
  return {};
}

std::string ReportBlockedPaths(Vec3 start) {
  const auto text = [](Vec3 at) { return "(" + toText(at.x) + "," + toText(at.z) + ")"; };
  std::string report;
  for (int i = 0; i < kTrials; ++i) {
    SceneSingleton::Path path;
    const Vec3 end = randomCell();
    // The end may itself be blocked. A search that finds no way isn't reported here;
    // ReportSlowPaths counts those.
    if (const TimedSearch one = search(start, end, path); one.found && !isFree(path))
      report += (one.byRoad ? "路点寻路:从" : "A星寻路:从") + text(start) + " 寻路到" + text(end) + "遇到阻挡";
  }
  return "寻路测试100次：" + (report.empty() ? "寻路测试100次，没有找到穿梭阻挡的情况" : report);
}

std::string ReportSlowPaths(Vec3 start) {
  std::vector<TimedSearch> searches;
  for (int i = 0; i < kTrials; ++i) {
    SceneSingleton::Path path;
    searches.push_back(search(start, randomCell(), path));
  }
  return ReportOf(searches);
}

std::string ReportOf(std::span<const TimedSearch> searches) {
  const auto count = [&](const std::string& what, bool (*counts)(const TimedSearch&)) {
    int32_t byKind[2] = {};
    // byRoad serves as the index, 0 for the grid and 1 for the roads, and the test's result adds 0
    // or 1.
    for (const TimedSearch& one : searches) byKind[one.byRoad] += counts(one);
    return what + ",其中A星寻路：" + toText(byKind[0]) + "次，路点寻路：" + toText(byKind[1]) + "次。";
  };
  int64_t longest = 0;
  for (const TimedSearch& one : searches) longest = std::max(longest, one.milliseconds);
  return count("寻路测试100次", [](auto&) { return true; }) +
         count("寻路超过50毫秒", [](auto& one) { return one.milliseconds >= 50 && one.milliseconds < 100; }) +
         count("寻路超过100毫秒", [](auto& one) { return one.milliseconds >= 100; }) +
         count("寻路失败次数", [](auto& one) { return !one.found; }) + "最长耗时:" + toText(longest);
}

}  // namespace client
