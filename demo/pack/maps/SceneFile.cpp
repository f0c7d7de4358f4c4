// Maps: the scene file and the row of the table "map", from a folder that MapSource reads. The map's ground comes as
// further resources (GroundFiles.h).
#include <algorithm>
#include <numeric>

#include "core/math/ColorEx.h"
#include "demo/pack/maps/GroundFiles.h"
#include "demo/pack/maps/MapParts.h"
#include "demo/pack/maps/MergeGroups.h"
#include "demo/pack/types/Types.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/gfx/render/camera.h"
#include "scene/blocks/EntityBlocks.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/QuadTreeDataBlock.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/maps/MAPCSV_STRUCT.h"
#include "scene/paths/RoadBlocks.h"

namespace client {

namespace {

// The scene file is built from this row, so it is made first. The shadow state is the other way
// round than in the source: a map with shadows gets 0. The y of a place is the map's z.
MAPCSV_STRUCT rowOf(const PackJob& job, const MapSource& map) {
  MAPCSV_STRUCT row{.nMapID = map.id, .strName = job.row.m_OrgName, .iSize_W = map.size.x, .iSize_H = map.size.y};
  row.iBlockSize_X = row.iBlockSize_Y = MapSource::kCell;
  row.uMiniDivW = row.uMiniDivH = MapSource::kTile;
  row.uSceneCfgResID = job.row.m_ResID;
  row.iMapShadowState = !map.shadows;
  row.uType = eMapType::eStandard;
  row.uEntityStrategy = eEntityStrategyType::eEST_Quadtree;
  row.fBornX = map.start.x, row.fBornY = map.start.y;
  row.fAngle = map.camera.pitch;
  return row;
}

// Parts the entities by their middles until a leaf holds few. Boxes are a little larger than what they hold, so that
// things are made before they are seen.
QuadTreeNode treeOver(const std::vector<Bounds>& boxes, std::vector<uint16_t> entities, Vec2 corner, Vec2 size,
                      int level) {
  constexpr float kMargin = 6;  // so far the hero runs in a second
  constexpr size_t kFew = 2;
  // The first box starts the union, so the list must not be empty. The ground's tiles see to that
  // for the root, and empty quarters are skipped below.
  Bounds all = boxes[entities[0]];
  for (const uint16_t entity : entities) all = merged(all, boxes[entity]);
  QuadTreeNode node{.m_level = level, .m_center = all.center, .m_extends = all.extents + kMargin};
  // The limit on the side ends the parting even when many entities share one middle. A map of 64
  // by 64 goes through 32 and 16 to 8, so its deepest leaves are at level 3.
  node.m_minNode = entities.size() <= kFew || std::max(size.x, size.y) <= MapSource::kTile / 2;
  if (node.m_minNode) {
    node.m_indecies = std::move(entities);
    return node;
  }
  const Vec2 half = size / 2.f, middle = corner + half;
  std::vector<uint16_t> quarters[4];
  // The lowest bit of a quarter's number is the half in x, the next one the half in z, and the
  // corner below comes from the same bits. On a map of 64 by 64 a middle at (40, 10) goes to
  // quarter 1, whose corner is (32, 0). A box that crosses the line still goes to one quarter
  // only, and the child's box grows to hold it.
  for (const uint16_t entity : entities)
    quarters[(boxes[entity].center.x >= middle.x) + 2 * (boxes[entity].center.z >= middle.y)].push_back(entity);
  for (int i = 0; i < 4; ++i)
    if (!quarters[i].empty())
      node.m_childs.push_back(treeOver(boxes, quarters[i], corner + half * Vec2(i % 2, i / 2), half, level + 1));
  return node;
}

// Carries what the steps of one map share: the source, the scenery, the file that is filled, and
// the notes that one step leaves for later ones.
class SceneWriter {
 public:
  explicit SceneWriter(PackJob& job) : job_(job) {}

  // The order counts: addTree needs the boxes of all near entities, addTriggers the names that
  // addScenery notes, and addRoads and addGrass the cells that addBlocking marks.
  Bytes write() {
    addLook();
    addGround();
    addScenery();
    addTree();
    addBlocking();
    addDoors();
    addRoads();
    addAreas();
    addGrass();
    addTriggers();
    file_.m_interactiveData->m_items = map_.interactives;
    return FinishMap(job_, row_, file_);
  }

 private:
  void addLook() {
    CamBlendSkyBoxData& camera = *file_.m_cameraBlendSkyboxData;
    const Color32 behind = toBytes(map_.fog.color);
    camera.m_fFov = map_.camera.fov;
    camera.m_allowMSAA = true;
    camera.m_fNear = 0.3f;
    camera.m_fFar = map_.camera.far;
    camera.m_angle = {map_.camera.pitch, map_.camera.turn, 0};
    camera.m_colBGColor = ColorEx::argb(255, behind.r, behind.g, behind.b);

    RenderSettingData& air = *file_.m_renderData;
    // With the defaults, where both are 0, there is no fog.
    air.m_bFog = map_.fog.to > map_.fog.from;
    air.m_FogColor = map_.fog.color;
    air.m_fFogBegin = map_.fog.from;
    air.m_fFogEnd = map_.fog.to;
    // The three ambient colours are the same, so the shade doesn't depend on where a surface
    // faces.
    air.m_SkyColor = air.m_EqColor = air.m_GRoundColor = map_.light.shade;
    air.m_fAmbIntensity = 1;

    SkyboxDataBlock& sky = *file_.m_skyboxData;
    // These three fields go together: without a sky they say none, 0 and a plain colour. A
    // material is looked up only when the map names one.
    sky.m_mat = map_.sky.empty() ? SkyboxDataBlock::s_None : map_.sky;
    sky.m_matID = map_.sky.empty() ? 0 : job_.need(eResType::eMaterial, map_.sky);
    sky.m_clearFlag = int32_t(map_.sky.empty() ? ClearMode::Color : ClearMode::Sky);

    SceneLight& carried = *file_.m_sceneLightData;
    carried.m_enable = map_.headLight.range > 0;
    carried.m_color = map_.headLight.color;
    carried.m_range = map_.headLight.range;
    carried.m_intensity = map_.headLight.strength;
    // towardsSun points from the ground to the sun, while light travels the other way, hence the
    // minus.
    file_.m_sceneShadowData->m_shadowDirection = {-map_.towardsSun(), 0};
    // The map has a single lightmap, at place 0; ground, water and plain merge groups refer to it
    // by that index.
    file_.m_lightMapData->m_vTexs = {lightmap_};
    file_.m_lightMapData->m_vTexIndecies = {job_.numberOf(eResType::eTex, lightmap_)};
  }

  // --- Entities

  struct Entity {
    ObjectBaseInfo& record;
    // This lies in a list that grows, so be done with an Entity before the next is added.
    SceneEntityStaticInfo& info;
    bool far;
    int32_t index;
  };
  // The record and the info are added together, since both are found by the same index. Near and
  // far entities are counted apart, so an index means something only along with `far`. Merged
  // items come without a resource and set its number themselves.
  Entity addEntity(const std::string& name, const Bounds& bounds, bool far, const SourceRow* resource) {
    EntityRecords& records = (far ? file_.m_farEntityList : file_.m_entityList)->GetListEntity();
    StaticInfoList& infos = *file_.m_staticInfoData;
    ObjectBaseInfo& record = *records.emplace_back(std::make_shared<ObjectBaseInfo>());
    SceneEntityStaticInfo& info = (far ? infos.m_farEntityInfo : infos.m_entityInfo).emplace_back();
    record.m_strName = name;
    record.m_eObjectType = eObjectType::eSceneObject3D;
    record.m_visibleBoundMin = bounds.min(), record.m_visibleBoundMax = bounds.max();
    info.m_visibleBoundsCenter = bounds.center, info.m_visibleBoundsExtends = bounds.extents;
    if (resource) {
      record.UpdateResInfo(*resource->row);
      record.m_eResType = resource->row->m_Type;
    }
    // Must happen once for each near entity, as the tree takes a box's place in this list for the
    // entity's index.
    if (!far) boxes_.push_back(bounds);
    return {record, info, far, int32_t(records.size()) - 1};
  }
  // Only near ones have light of their own.
  void light(const Entity& entity, LightMapInfoCollection nodes) {
    // The nodes are a copy, because copies of one prop share their nodes but differ in index and
    // position.
    nodes.m_entityIndex = entity.index;
    nodes.m_lightInfo.m_position = entity.info.m_visibleBoundsCenter;
    if (!entity.far) file_.m_entityList->LightMapHashMap()[entity.index] = std::move(nodes);
  }

  void addGround() {
    // `ground` serves as a flag and as a count: a tile has one material in the scene's light, the
    // water none.
    const auto addSurface = [&](const std::string& name, const Bounds& bounds, bool ground) {
      LightMapInfoCollection nodes;
      nodes.m_lightInfo = {.m_use = ground, .m_useAll = ground, .m_materialCount = ground};
      nodes.m_lightMapInfo = {
          {.m_selfIndex = 0, .m_haveRenderer = true, .m_lightmapIndex = 0, .m_sceneLightCheck = ground}};
      light(addEntity(name, bounds, false, job_.find(eResType::eModel, name)), std::move(nodes));
    };
    // Tiles come first, so tile n is also near entity n. A map of 64 by 40 has 4 * 3 tiles,
    // entities 0 to 11, and its water is entity 12.
    for (int tile = 0; tile < map_.tiles().x * map_.tiles().y; ++tile)
      addSurface(TileName(job_.row.m_OrgName, tile), TileBounds(map_, tile), true);
    if (map_.water)
      addSurface(WaterName(job_.row.m_OrgName),
                 boundsBetween({0, map_.water->level, 0}, Vec3(map_.size.x, map_.water->level, map_.size.y)), false);
  }

  void addScenery() {
    // The first loop only collects what is to be merged. Its entities are made in the second, when
    // all groups are complete and their bounds final.
    MergeGroups merges(job_, map_, scenery_);
    for (const Standing& one : scenery_.all()) {
      if (one.merge >= 0) {
        merges.add(one);
        continue;
      }
      const Entity entity =
          addEntity(one.name.empty() ? one.model : one.name, one.bounds(), one.far, one.prop->resource);
      entity.record.m_vPos = one.position;
      entity.record.m_vRotate = {0, one.turn, 0};
      entity.record.m_vScale = Vec3(one.size);
      entity.record.m_bAutoStart = true;
      entity.info.m_qualityLevel = one.quality;
      if (entity.record.m_eResType == eResType::eEffect) entity.record.m_eObjectType = eObjectType::eEffectObject;
      if (one.prop->nodes.m_lightInfo.m_use) light(entity, one.prop->nodes);
      // Triggers find an entity by its name alone, so a near and a far one can't share it either.
      // Scattered copies have no name and are left out.
      if (!one.name.empty() && !named_.try_emplace(one.name, one.far, entity.index).second)
        throw job_.wrong("two entities are called \"" + one.name + "\"");
    }
    for (const MergeGroups::Item& item : merges.items()) {
      const Entity entity = addEntity(item.first->model, item.bounds, item.first->far, nullptr);
      const int32_t texture = merges.data->Find(item.kind, item.index)->m_textureIndex;
      // m_textureIndex is a place in the merge block's own list; the entity needs the number of
      // the resource behind it.
      entity.record.m_uResID = merges.data->m_textures[size_t(texture)].m_textureID;
      entity.info.m_merged = true;
      entity.info.m_mergedGroup = item.kind;
      entity.info.m_mergedIndex = item.index;
      entity.info.m_qualityLevel = item.first->quality;
      // Flash groups have their tones in their rows and need no lightmap nodes.
      if (item.kind != eMergeKind::eFlashGroup) light(entity, {});
    }
    if (!merges.items().empty()) file_.m_sceneMergeData->m_manager = merges.data;
  }

  void addTree() {
    // The tree counts in 16 bits, so 65536 entities, 0 to 65535, still fit. Far ones aren't in
    // `boxes_` and don't count.
    if (boxes_.size() > 0x10000) throw job_.wrong("there are too many entities; merge some");
    std::vector<uint16_t> all(boxes_.size());
    std::iota(all.begin(), all.end(), 0);
    file_.m_quadTreeData->m_root = treeOver(boxes_, std::move(all), {}, map_.size, 0);
  }

  void addTriggers() {
    for (const MapSource::Trigger& trigger : map_.triggers) {
      const auto found = named_.find(trigger.entity);
      if (found == named_.end()) throw job_.wrong("no entity that isn't merged is called \"" + trigger.entity + "\"");
      const auto [far, index] = found->second;
      EventTriggerArea& area = file_.m_eventTriggerData->m_areas.emplace_back();
      // The index counts within one of the two lists, so it goes into the field for that list.
      EventTriggerObject& action = area.m_objects.emplace_back(trigger.action);
      (far ? action.m_farModelIndex : action.m_modelIndex) = index;
      // Only full objects follow an event tree.
      ObjectBaseInfo& record = *(far ? file_.m_farEntityList : file_.m_entityList)->GetListEntity()[size_t(index)];
      if (action.m_event) record.m_eObjectType = eObjectType::eModelObject;

      Vec2 least = trigger.at, most = trigger.at;
      for (size_t i = 0; i < 4; ++i) {
        // The corners run along x first, then z. An unturned trigger of 4 by 2 at (10, 10) gets
        // (8, 9), (12, 9), (8, 11) and (12, 11), so left is 8, right 12, top 9 and bottom 11. For
        // a turned one the box is larger than the rectangle.
        area.m_area[i] = trigger.toMap(trigger.size * (Vec2(i % 2, i / 2) - 0.5f));
        least = glm::min(least, area.m_area[i]), most = glm::max(most, area.m_area[i]);
      }
      area.m_left = least.x, area.m_right = most.x, area.m_top = least.y, area.m_bottom = most.y;
    }
  }

  // --- Grids

  void eachCell(Vec2 around, float reach, const std::function<void(size_t cell, Vec2 middle)>& visit) const {
    EachCell(*file_.m_terrainBlockData, around, reach, visit);
  }

  void addBlocking() {
    constexpr float kMargin = MapSource::kCell / 2;  // so that no fence slips between two cells
    std::vector<uint8_t>& cells = file_.m_terrainBlockData->m_data;
    // The reach only limits which cells are asked; covers() decides. The margin moves a corner of
    // the foot out by up to 1.41 times itself, so twice the margin is enough for the search.
    for (const Standing& one : scenery_.all())
      eachCell(one.at, one.reach() + 2 * kMargin, [&](size_t cell, Vec2 at) {
        if (one.covers(at, kMargin)) cells[cell] = TerrainBlockData::kBlocked;
      });
    // The whole diagonal is twice the way from the middle to a corner, so the search takes in the
    // wall at any turn.
    for (const MapPatch& wall : map_.walls)
      eachCell(wall.at, glm::length(wall.size), [&](size_t cell, Vec2 at) {
        if (wall.contains(at)) cells[cell] = TerrainBlockData::kBlocked;
      });
    // Taken before the terrain adds its own blocked cells: grass keeps off scenery and walls, but
    // may grow on ground that is blocked for other reasons.
    covered_ = cells;
    // The search starts at the map's corner. The sum of the sides is never less than the diagonal,
    // so it gets to the opposite corner: 128 against about 90.5 on a map of 64 by 64.
    eachCell({}, float(map_.size.x + map_.size.y), [&](size_t cell, Vec2 at) {
      const float height = map_.heightAt(at);
      if (height > 0 || height < -MapSource::kLevel || map_.blocks.cell(at) >= 128)
        cells[cell] = TerrainBlockData::kBlocked;
    });
  }

  void addDoors() {
    for (const MapSource::Door& door : map_.doors)
      file_.m_dynamicBlockData->m_blockPackage.push_back(DoorOver(*file_.m_terrainBlockData, door, door.id));
  }

  void addRoads() {
    const TerrainBlockData& grid = *file_.m_terrainBlockData;
    // Tells the roads which cells are free, as addBlocking left them. Contains comes first, so
    // that the grid isn't asked about a cell outside it.
    file_.m_roadPointData->m_roadPoint = RoadPointsOf(job_, map_.roads, [&](Cell cell) {
      return grid.Contains(cell.x, cell.y) && !grid.GetTerrainBlock(cell.x, cell.y);
    });
  }

  void addAreas() {
    TerrainTypeData& types = *file_.m_terrainTypeData;
    for (int z = 0; z < types.m_nH; ++z)
      for (int x = 0; x < types.m_nW; ++x) {
        // These cells are a unit wide, unlike the half units of the blocking grid; the picture is
        // read at their middle.
        const Vec2 at(float(x) + 0.5f, float(z) + 0.5f);
        const auto channel = [&](int which) { return uint32_t(map_.areas.cell(at, which)); };
        // Channel 0 fills the top 8 bits, channel 2 has 7 bits from bit 4, and channel 1 the
        // lowest 4. The channels 3, 2 and 5 give 0x03000052. Higher values are cut: 17 in channel
        // 1 becomes 1.
        types.m_uBlock[types.Cell(x, z)] = channel(0) << 24 | (channel(2) & 127) << 4 | (channel(1) & 15);
        // Keeps the highest number, not how many there are: areas 1 and 5 give 5.
        types.m_AreaCount = std::max(types.m_AreaCount, uint16_t(channel(0)));
      }
  }

  void addGrass() {
    constexpr int kForABlade = 32;  // of a colour's 255
    PlantData& plants = file_.m_plantData->m_dInnerData;
    const Picture& picture = map_.grass.picture();
    plants.m_enable = !map_.grasses.empty() && !picture.empty();
    if (!plants.m_enable) return;
    plants.m_distance = map_.grassDistance;
    plants.m_bRandomDirection = true;
    plants.m_sLightMapName = lightmap_;
    plants.m_nLightMapId = job_.numberOf(eResType::eTex, lightmap_);
    // A sample stands for the unit that begins at it; blades had better sink in than hover.
    const int side = std::max(map_.size.x, map_.size.y);
    // The list is a square on the longer side, with x running fastest: a map of 64 by 40 gets 64 *
    // 64 heights.
    for (int z = 0; z < side; ++z)
      for (int x = 0; x < side; ++x)
        plants.m_landLevel.push_back(std::min(map_.heightAt(Vec2(x, z)), map_.heightAt(Vec2(x, z) + 0.5f)));
    plants.m_meshvertices.assign(plants.m_landLevel.size(), {0, -1, 0});

    // A blade stands as high as the ground at its cell's corner, so no cell is larger than a unit.
    const glm::ivec2 pixels(picture.width, picture.height), parts = (map_.size + pixels - 1) / pixels,
                                                            cells = pixels * parts;
    // Each pixel is cut into `parts` cells each way, rounded up. For a map 64 wide, 32 pixels give
    // 2 parts and 64 cells, while 48 pixels give 2 parts and 96 cells.
    plants.m_dTerrainDataVx = {cells.x, cells.y, map_.wind, 0.5f, map_.grasses};
    const TerrainGrid& grid = *file_.m_terrainBlockData;
    RandomSequence dice;
    const auto oneOf = [&](int count) { return int(dice.next() % uint32_t(count)); };
    for (DetailPrototypeVx& kind : plants.VDetails()) {
      kind.m_textureId = job_.numberOf(eResType::eTex, kind.m_textureName);
      // The number of layers made so far, so the first kind of grass reads channel 0, the second
      // channel 1.
      const int channel = int(plants.m_vDetailMap.size());
      DetailLayerMapVx& layer = plants.m_vDetailMap.emplace_back(cells.x, cells.y);
      layer.m_vDetailMap.resize(size_t(cells.x * cells.y));
      for (int x = 0; x < pixels.x; ++x)
        for (int y = 0; y < pixels.y; ++y)
          for (int left = (map_.grass.pixel(x, y, channel) + kForABlade / 2) / kForABlade; left > 0; --left) {
            // Each blade falls into a random cell of its pixel, and a cell counts those that meet
            // in it. A channel of 100 gives (100 + 16) / 32 = 3 blades, 255 gives 8, and 15 or
            // less none.
            const int i = x * parts.x + oneOf(parts.x), j = y * parts.y + oneOf(parts.y);
            // Finds the blocking cell under the middle of the grass cell, in whole numbers. With
            // 64 grass cells over 128 blocking cells, cell 10 has its middle at 10.5 units and
            // gives 21 * 128 / 128 = 21.
            const size_t under =
                grid.Cell((2 * i + 1) * grid.m_nW / (2 * cells.x), (2 * j + 1) * grid.m_nH / (2 * cells.y));
            // A blade on a covered cell is dropped only after its dice are thrown, so moving a
            // prop doesn't shift the other blades. The layer is stored column by column, with z
            // running fastest.
            layer.m_vDetailMap[size_t(i * cells.y + j)] += !covered_[under];
          }
    }
  }

  PackJob& job_;
  // Members are made in the order they stand in, and these need it: the scenery reads the map, the
  // row reads the map, and the file is built from the row.
  const MapSource map_{job_.source};
  const Scenery scenery_{job_, map_};
  const MAPCSV_STRUCT row_ = rowOf(job_, map_);
  const std::string lightmap_ = LightmapName(job_.row.m_OrgName);
  SceneCfg3D file_{row_};
  std::vector<Bounds> boxes_;                              // of the near entities
  std::map<std::string, std::pair<bool, int32_t>> named_;  // whether they are far, and their places
  std::vector<uint8_t> covered_;                           // the cells that scenery stands on
};

}  // namespace

// Flat maps branch off before the job names the shader table. For the others, making the writer
// already reads the folder and places the scenery, so a mistake in the source can throw before
// write() starts.
Bytes PackMap(PackJob& job) {
  NeedPackManagers();
  if (IsFlatMap(job.source)) return PackFlatMap(job);
  job.use("assets/shaders/shaders.tsv");
  return SceneWriter(job).write();
}

}  // namespace client
