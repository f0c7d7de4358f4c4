/*
 * Turns finished map data into packed results: a table row with the compressed scene file, a
 * zipped picture, runs of blocked cells for doors, and a graph of road points. The functions keep
 * no state between calls; what lasts goes into the job or the returned value. DoorOver builds on
 * EachCell and relies on the order of its visits.
 */
#include "demo/pack/maps/MapParts.h"

#include "core/streams/UtilCompress.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/maps/MapCsv.h"
#include "scene/paths/LineTestAlgorithm.h"

namespace client {

// The row passes through a real MapCsv, so names, types and texts of the columns come from the
// table class and aren't listed here.
static void addRow(PackJob& job, const MAPCSV_STRUCT& row) {
  MapCsv table;
  table.ReCreateCSVTitle();
  table.AddMapCsv(row.nMapID, std::make_shared<MAPCSV_STRUCT>(row));
  table._Save(true);
  CsvEx& csv = table.Csv();
  std::vector<std::string> columns, cells;
  for (int32_t i = 0; i < csv.GetCols(); ++i) {
    columns.push_back(csv.GetEnglishNameByIndex(i) + ":" + CsvValueType::Type2String(csv.GetCsvType(i)));
    cells.push_back(csv.GetData(0, i));
  }
  job.addRow("map", columns, std::move(cells));
}

Bytes FinishMap(PackJob& job, const MAPCSV_STRUCT& row, SceneCfgBase& file) {
  addRow(job, row);
  KerrowStream out;
  file.WriteFileForKerrowStream(out);
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

Bytes PackMapPicture(const PackJob& job, const Picture& picture) {
  ZipWriter zip;
  zip.add(job.row.m_OrgName + ".clamped.png", encodePng(picture), 1);
  return zip.finish();
}

// Visits the whole square around the place, not a circle, row by row with x innermost. Visitors
// that need an exact shape test the middle themselves.
void EachCell(const TerrainGrid& grid, Vec2 around, float reach,
              const std::function<void(size_t cell, Vec2 middle)>& visit) {
  const Vec2 size(grid.m_nW, grid.m_nH);
  // Both ends are clamped to the grid, and the second is exclusive. With cells of 0.5, a place at
  // 5 and a reach of 1 cover cells 8 to 12.
  const glm::ivec2 from = glm::clamp((around - reach) / MapSource::kCell, Vec2(0), size);
  const glm::ivec2 to = glm::clamp((around + reach) / MapSource::kCell + 1.f, Vec2(0), size);
  for (int z = from.y; z < to.y; ++z)
    for (int x = from.x; x < to.x; ++x) visit(grid.Cell(x, z), (Vec2(x, z) + 0.5f) * MapSource::kCell);
}

BlockPackage DoorOver(const TerrainGrid& grid, const MapPatch& patch, int32_t id) {
  BlockPackage package{id};
  EachCell(grid, patch.at, glm::length(patch.size), [&](size_t cell, Vec2 at) {
    if (!patch.contains(at)) return;
    // A new run starts unless this cell's number follows the last one: 7, 8, 9, 20 become 7-9 and
    // 20-20.
    if (package.m_runs.empty() || size_t(package.m_runs.back().m_right) + 1 != cell)
      package.m_runs.push_back({int32_t(cell), int32_t(cell)});
    package.m_runs.back().m_right = int32_t(cell);
  });
  return package;
}

std::vector<PathNode> RoadPointsOf(const PackJob& job, const std::vector<std::vector<Vec2>>& roads,
                                   const std::function<bool(Cell)>& isFree) {
  std::vector<PathNode> points;
  const auto pointAt = [&](Vec2 place) {
    // Places join only when their coordinates are exactly equal. A new point's index is its
    // position in the list.
    const auto index = int32_t(std::ranges::find(points, place, &PathNode::m_position) - points.begin());
    if (size_t(index) == points.size()) points.push_back({.m_position = place, .m_index = index});
    return index;
  };
  const auto link = [&](Vec2 from, Vec2 to) {
    if (Cell last; !LineTestAlgorithm::Connected(from, to, MapSource::kCell, isFree, last))
      throw job.wrong("a road is blocked near " + toText(float(last.x) * MapSource::kCell) + ", " +
                      toText(float(last.y) * MapSource::kCell));
    // Indices rather than references, because pointAt may grow the list and move its points.
    const int32_t begin = pointAt(from), end = pointAt(to);
    // The cost is the length in tenths, rounded: 2.5 units cost 25.
    points[size_t(begin)].m_child.push_back({end, roundHalfUp(glm::distance(from, to) * 10)});
  };
  // A road with fewer than two places adds nothing.
  for (const std::vector<Vec2>& road : roads)
    for (size_t i = 1; i < road.size(); ++i) {
      link(road[i - 1], road[i]);
      link(road[i], road[i - 1]);
    }
  return points;
}

}  // namespace client
