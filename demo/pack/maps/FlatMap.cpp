// 2D maps: the scene file, the row of the table "map" and the textures, from a folder with a map2d.json. The content's
// README explains it for those who make maps.
#include <deque>

#include "demo/pack/SourceJson.h"
#include "demo/pack/maps/JsonFields.h"
#include "demo/pack/maps/MapParts.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/io/file.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

namespace {

constexpr char kFile[] = "map2d.json";

Vec2 sizeOf(const Picture& picture) { return Vec2(picture.width, picture.height); }

// The square that begins at this pixel, or what the picture has of it.
Picture squareOf(const Picture& picture, glm::ivec2 corner, int side) {
  // At the far edges less than a whole square is left: of a picture 1280 wide, the square of 512
  // that begins at 1024 gets min(512, 256) = 256 columns. The corner must lie inside the picture,
  // or a side would be 0 or negative.
  Picture part{std::min(side, picture.width - corner.x), std::min(side, picture.height - corner.y), {}};
  part.pixels.resize(size_t(part.width) * size_t(part.height) * 4);
  for (int y = 0; y < part.height; ++y)
    std::copy_n(picture.pixels.data() + ((corner.y + y) * picture.width + corner.x) * 4, part.width * 4,
                part.pixels.data() + y * part.width * 4);
  return part;
}

struct FlatSource {
  struct Entity {
    std::string picture, model;  // a file of the folder, or a resource
    Vec2 at;                     // its middle
    float size = 1, reach = 1;   // how far a model is seen from there
    eSortingLayer layer;
  };

  const std::string folder;
  int32_t id = 0, pixelsPerUnit = 64, tile = 8;
  glm::ivec2 size;
  Vec2 start;
  Picture ground;
  std::map<std::string, Picture> pictures;  // of entities
  std::optional<Picture> background;
  MapPicture marks;
  std::vector<Entity> entities;
  std::vector<MapPatch> walls, doors;
  std::vector<std::vector<Vec2>> roads;

  // ground.png is loaded before the JSON because readFields() checks against its sides and takes
  // the map's size from them; block.png comes after, since it needs that size.
  explicit FlatSource(const std::string& folder) : folder(folder), ground(read("ground.png")) {
    const std::string file = joinPath(folder, kFile);
    Blaming(file, [&] { JsonFields::Read(SourceJson(file), [&](JsonFields& f) { readFields(f); }); });
    if (fileExists(joinPath(folder, "background.png"))) background = read("background.png");
    marks = MapPicture(joinPath(folder, "block.png"), size);
    std::set<std::string> known{"ground.png", "background.png", "block.png"};
    for (const auto& [name, picture] : pictures) known.insert(name + ".png");
    CheckPictures(folder, known);
  }

  int tilePixels() const { return tile * pixelsPerUnit; }
  int tileCount() const { return tiles().x * tiles().y; }
  // Tiles are numbered row by row: with 3 in a row, index 4 is {1, 1}.
  glm::ivec2 tileAt(int index) const { return {index % tiles().x, index / tiles().x}; }

 private:
  // Rounded up, so that a rest gets a tile of its own: 20 units in tiles of 8 give (20 + 7) / 8 =
  // 3.
  glm::ivec2 tiles() const { return (size + tile - 1) / tile; }

  Picture read(const std::string& name) const {
    const std::string file = joinPath(folder, name);
    return Blaming(file, [&] { return decodePicture(readFile(file)); });
  }

  void readFields(JsonFields& f) {
    f.need("id", id)("start", start)("pixelsPerUnit", pixelsPerUnit)("tile", tile)("roads", roads);
    f.check(id > 0, "id", "is above 0");
    // The test for above 0 stands first, as % by 0 is undefined; the lines below divide by it,
    // too.
    f.check(pixelsPerUnit > 0 && ground.width % pixelsPerUnit == 0 && ground.height % pixelsPerUnit == 0,
            "pixelsPerUnit", "divides both sides of ground.png");
    // Dividing the limit keeps a huge tile from overflowing a product. At 64 pixels per unit, up
    // to 2048 / 64 = 32 units pass.
    f.check(tile > 0 && tile <= 2048 / pixelsPerUnit, "tile", "is 1 unit to 2048 pixels");
    size = glm::ivec2(ground.width, ground.height) / pixelsPerUnit;
    // Comes after pixelsPerUnit and tile are checked, for readEntity() measures pictures against
    // tilePixels().
    f.each("entities", [&](JsonFields& c) { readEntity(c, entities.emplace_back()); });
    for (const auto& [name, patches] : {std::pair("walls", &walls), std::pair("doors", &doors)})
      f.each(name, [&](JsonFields& c) {
        MapPatch& patch = patches->emplace_back();
        c.need("at", patch.at).need("size", patch.size)("turn", patch.turn);
      });
  }

  void readEntity(JsonFields& f, Entity& one) {
    using Layer = eSortingLayer;
    // Parallel to the words given to oneOf() below, whose result is the index here; a new layer
    // must go into both at the same place.
    constexpr Layer kLayers[] = {Layer::eSceneEntity, Layer::eFarEntity, Layer::eDefault, Layer::eTopMost};
    f("picture", one.picture)("model", one.model).need("at", one.at)("size", one.size)("reach", one.reach);
    one.layer = kLayers[f.oneOf("layer", {"scene", "far", "figures", "top"})];
    f.check(one.picture.empty() != one.model.empty(), "picture", "or a model is needed, but not both");
    f.check(one.size > 0, "size", "is above 0");
    // Entities may share a picture; it is loaded and measured for the first of them.
    if (one.picture.empty() || pictures.count(one.picture)) return;
    const Picture& picture = pictures[one.picture] = read(one.picture + ".png");
    f.check(std::max(picture.width, picture.height) <= tilePixels(), "picture", "is no larger than a tile");
  }
};

// The scene asks for its pictures by these names and PicturesOfFlatMap() makes their rows under
// them, so both must build them here. The second tile of a map named town is town_tile1.
std::string partName(const ResInfo& map, const std::string& part) { return map.m_OrgName + "_" + part; }
std::string tileName(int index) { return "tile" + std::to_string(index); }

class FlatWriter {
 public:
  explicit FlatWriter(PackJob& job) : job_(job) {}

  Bytes write() {
    // The steps below have an order: the grids must be filled before the roads, which ask isFree()
    // about them, and FinishMap() takes the file when everything is in it.
    file_.m_sceneCutData->m_imageSize = map_.tilePixels();
    file_.m_sceneCutData->m_unitPixel = float(map_.pixelsPerUnit);
    file_.m_cameraSetting->m_far = 1000;  // who zooms out also steps back
    addEntities();
    addGrids();
    addRoads();
    return FinishMap(job_, row_, file_);
  }

 private:
  MAPCSV_STRUCT makeRow() const {
    MAPCSV_STRUCT row{.nMapID = map_.id, .strName = job_.row.m_OrgName, .iSize_W = map_.size.x, .iSize_H = map_.size.y};
    row.iBlockSize_X = row.iBlockSize_Y = MapSource::kCell;
    row.uMiniDivW = row.uMiniDivH = map_.tile;
    row.uSceneCfgResID = job_.row.m_ResID;
    row.uTerrainResID = job_.numberOf(eResType::eTex, partName(job_.row, tileName(0)));
    row.uType = eMapType::eDefault2D;
    row.fBornX = map_.start.x, row.fBornY = map_.start.y;
    return row;
  }

  // --- Entities

  std::shared_ptr<ObjectBaseInfo> recordOf(eObjectType kind, eResType type, const std::string& name) const {
    const auto record = std::make_shared<ObjectBaseInfo>();
    record->m_uResID = job_.numberOf(type, name);
    record->m_strName = record->m_strResName = name;
    record->m_eResType = type;
    record->m_eObjectType = kind;
    return record;
  }

  // m_entityInfo and m_list grow in step, so that one index fits both; addEntity() counts on this
  // when it changes the last info. The result refers to the record itself, not to its place in the
  // list, and so stays valid when the list grows.
  ObjectBaseInfo& add(std::shared_ptr<ObjectBaseInfo> record, eSortingLayer layer, Vec2 least, Vec2 most) {
    record->m_visibleBoundMin = {least, 0}, record->m_visibleBoundMax = {most, 0};
    file_.m_staticInfo->m_entityInfo.push_back({.m_layer = layer});
    return *file_.m_entityList->m_list.emplace_back(std::move(record));
  }

  // It stands at its low left corner.
  ObjectBaseInfo& addPicture(const std::string& part, eSortingLayer layer, Vec2 corner, Vec2 size) {
    ObjectBaseInfo& record = add(recordOf(eObjectType::eTerrainObject2D, eResType::eTex, partName(job_.row, part)),
                                 layer, corner, corner + size);
    record.m_vPos = {corner, 0};
    return record;
  }

  void addEntity(const FlatSource::Entity& one) {
    ObjectBaseInfo* record;
    if (one.model.empty()) {
      // Pixels become units and are then scaled: 128 pixels at 64 per unit with a size of 1.5 make
      // 3 units. Half of that is taken off the middle, as addPicture() wants the corner.
      const Vec2 size = sizeOf(map_.pictures.at(one.picture)) / float(map_.pixelsPerUnit) * one.size;
      record = &addPicture(one.picture, one.layer, one.at - size / 2.f, size);
    } else {
      // A sprite named after the model with _stand behind it makes the entity a figure, which is
      // turned and not static; otherwise it is a static scene object.
      const bool sprite = job_.find(eResType::eSprite, one.model + "_stand");
      record = &add(
          recordOf(sprite ? eObjectType::eSpriteObject2D : eObjectType::eSceneObject2D, eResType::eModel, one.model),
          one.layer, one.at - one.reach, one.at + one.reach);
      if (sprite) record->m_vRotate.y = 180;  // he looks at the viewer
      file_.m_staticInfo->m_entityInfo.back().m_static = !sprite;
      record->m_vPos = {one.at, 0};
      record->m_bAutoStart = true;
    }
    // From here on both kinds are treated alike. The depth has to be set after the branches, which
    // write a position with z 0. On a map 20 high, y 5 becomes z 0.25 and y 10 becomes 0.5.
    record->m_vScale = Vec3(one.size);
    // What stands lower on the map is nearer, and so covers the others of its layer.
    record->m_vPos.z = one.at.y / float(map_.size.y);
  }

  void addEntities() {
    const Vec2 tile(map_.tile);
    for (int i = 0; i < map_.tileCount(); ++i)
      addPicture(tileName(i), eSortingLayer::eTerrain, Vec2(map_.tileAt(i)) * tile, tile);
    for (const FlatSource::Entity& one : map_.entities) addEntity(one);
    // The tree is built from the finished list, so whatever belongs in it must be added before.
    // The background stays out of both.
    file_.m_quadTree->CreateQuadTree(file_.m_entityList->m_list, row_);
    if (!map_.background) return;
    BackgroundData2D& behind = *file_.m_background;
    behind.m_background = recordOf(eObjectType::eSceneBackground2D, eResType::eTex, partName(job_.row, "background"));
    behind.m_staticInfo.m_layer = eSortingLayer::eFarEntity;
  }

  // --- Grids

  void addGrids() {
    constexpr int kRed = 0, kGreen = 1;
    TerrainBlock2D& grid = *file_.m_block;
    // Width plus height reaches beyond the corner opposite to 0, 0: a map of 20 by 10 gives 30,
    // while its diagonal is about 22.4.
    EachCell(grid, {}, float(map_.size.x + map_.size.y), [&](size_t cell, Vec2 at) {
      const int32_t x = int32_t(cell) % grid.m_nW, y = int32_t(cell) / grid.m_nW;
      const bool wall = std::ranges::any_of(map_.walls, [at](const MapPatch& one) { return one.contains(at); });
      // Either source is enough to block a cell: a wall of the JSON, or red of 128 and more in
      // block.png.
      grid.SetTerrainBlock(x, y, wall || map_.marks.cell(at, kRed) >= 128);
      file_.m_transparentLayer->SetTransparency(x, y, map_.marks.cell(at, kGreen) >= 128);
    });
    auto& doors = file_.m_dynamicBlock->m_blockPackage;
    // The door's number is its place in the list, taken before the list grows, so the first one
    // gets 0.
    for (const MapPatch& door : map_.doors) doors.push_back(DoorOver(grid, door, int32_t(doors.size())));
  }

  bool isFree(Cell cell) const {
    // Contains() must come first, since the search in nearestPoints() also asks about cells beyond
    // the edge.
    return file_.m_block->Contains(cell.x, cell.y) && !file_.m_block->GetTerrainBlock(cell.x, cell.y);
  }

  void addRoads() {
    std::vector<PathNode>& points = file_.m_roadPoint->m_roadPoint;
    points = RoadPointsOf(job_, map_.roads, [this](Cell cell) { return isFree(cell); });
    if (points.size() > FragmentTree::s_max) throw job_.wrong("the roads have more than 255 places");
    // Long ways need a road point at both ends; with a single one they go over the grid.
    if (points.empty()) points.push_back({.m_position = map_.start});

    constexpr int32_t kLongestRun = 256;  // so that a byte tells all lengths apart
    // The result holds indices into points, and 0 for cells out of reach, so points must have at
    // least one entry by now.
    const std::vector<int32_t> nearest = nearestPoints(points);
    std::vector<PathMapNode> runs;
    for (int32_t cell = 0; size_t(cell) < nearest.size(); ++cell) {
      const int32_t point = nearest[size_t(cell)];
      // A run ends where the point changes or after 256 cells, but not at the end of a row. 600
      // cells with one point become 0 to 256, 256 to 512 and 512 to 600; m_right is one past the
      // last cell.
      if (runs.empty() || runs.back().m_index != point || cell - runs.back().m_left == kLongestRun)
        runs.push_back({point, cell});
      runs.back().m_right = cell + 1;
    }
    file_.m_pathPointMap->BuildInternalData(runs);
  }

  // For each cell the one that the fewest steps lead to; the first one for cells from which none can be reached.
  std::vector<int32_t> nearestPoints(const std::vector<PathNode>& points) const {
    // A breadth-first search from all points at once. The queue keeps cells in order of their
    // steps, so the first point to claim a cell is a nearest one, and of equally near ones the
    // lower index wins. Steps go to the four sides, not diagonally. A point on a blocked cell
    // claims nothing.
    const TerrainGrid& grid = *file_.m_block;
    std::vector<int32_t> nearest(grid.Cells(), -1);
    std::deque<std::pair<Cell, int32_t>> waiting;
    for (size_t i = 0; i < points.size(); ++i) waiting.emplace_back(points[i].m_position / MapSource::kCell, i);
    for (; !waiting.empty(); waiting.pop_front()) {
      const auto [cell, point] = waiting.front();
      // A cell can wait in the queue several times; later offers drop out here. isFree() stands
      // before the lookup, because a cell outside the grid has no place in nearest.
      if (!isFree(cell) || nearest[grid.Cell(cell.x, cell.y)] >= 0) continue;
      nearest[grid.Cell(cell.x, cell.y)] = point;
      for (const Cell& step : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)})
        waiting.emplace_back(cell + step, point);
    }
    std::ranges::replace(nearest, -1, 0);
    return nearest;
  }

  // The order of these members matters: map_ is read through job_, makeRow() uses both, and file_
  // is made from the row.
  PackJob& job_;
  const FlatSource map_{job_.source};
  const MAPCSV_STRUCT row_ = makeRow();
  SceneCfg2D file_{row_};
};

}  // namespace

bool IsFlatMap(const std::string& folder) { return fileExists(joinPath(folder, kFile)); }

Bytes PackFlatMap(PackJob& job) { return FlatWriter(job).write(); }

std::vector<SourceRow> PicturesOfFlatMap(const SourceRow& one) {
  // Read once and shared: the tile and background functions below hold on to it, as they run after
  // this one has returned.
  const auto map = std::make_shared<const FlatSource>(one.source);
  const int side = map->tilePixels();
  std::vector<SourceRow> rows;
  // The picture comes as a function, so that a tile is cut from the ground when its row is packed
  // and not while the rows are listed.
  const auto add = [&](const std::string& part, std::function<Picture()> picture) {
    rows.push_back({std::make_shared<ResInfo>(partName(*one.row, part), one.row->m_Url, 0, eResType::eTex, 0, 0),
                    one.source, one.later, [picture](PackJob& job) { return PackMapPicture(job, picture()); }});
  };
  for (int i = 0; i < map->tileCount(); ++i)
    add(tileName(i), [=] { return squareOf(map->ground, map->tileAt(i) * side, side); });
  for (const auto& [name, picture] : map->pictures) add(name, [=] { return picture; });
  if (map->background) add("background", [=] { return *map->background; });
  return rows;
}

}  // namespace client
