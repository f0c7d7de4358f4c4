/*
 * Lists what a map's ground consists of and packs it: light map, weights, material, water and a
 * model for each tile, or just the pictures of a flat map. GroundOfMap() gives each row a function
 * that makes its file later from a PackJob. Tiles and water share one way: a Surface is laid over
 * squares of the map, and model() turns it into a file that refers to its material by number.
 * Files find each other by name, so names in the rows and names asked for while packing must
 * agree.
 */
#include "demo/pack/maps/GroundFiles.h"

#include "demo/pack/TemplateFile.h"
#include "demo/pack/maps/Lightmap.h"
#include "demo/pack/maps/MapParts.h"
#include "demo/pack/types/Types.h"
#include "platform/base/geometry.h"
#include "platform/base/pack.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// A surface over whole units of the map. Its second UVs go across the map from 0 to 1.
struct Surface {
  std::vector<Vec3> positions;
  std::vector<int32_t> triangles;

  // The squares of a rectangle for which `wanted` holds.
  Surface(glm::ivec2 from, glm::ivec2 to, const std::function<float(Vec2)>& height,
          const std::function<bool(Vec2)>& wanted) {
    const int columns = to.x - from.x + 1;
    // The vertex that a corner got, or -1 before its first use. Squares thus share vertices, and a
    // corner that no wanted square touches gets none: two squares side by side take 6 vertices for
    // 12 indices.
    std::vector<int32_t> places(size_t(columns * (to.y - from.y + 1)), -1);
    const auto vertex = [&](int x, int z) {
      int32_t& place = places[size_t((z - from.y) * columns + x - from.x)];
      if (place < 0) {
        place = int32_t(positions.size());
        positions.emplace_back(x, height(Vec2(x, z)), z);
      }
      return place;
    };
    // Both triangles go round the same way, so that the cross product of their first edge and the
    // edge to the third corner points up. Swapping two corners would turn a face down.
    for (int z = from.y; z < to.y; ++z)
      for (int x = from.x; x < to.x; ++x)
        if (wanted(Vec2(x, z)))
          triangles.insert(triangles.end(), {vertex(x, z), vertex(x, z + 1), vertex(x + 1, z + 1), vertex(x, z),
                                             vertex(x + 1, z + 1), vertex(x + 1, z)});
  }
};

Surface tileSurface(const MapSource& map, int tile) {
  // Tiles are numbered along x first, and min() cuts the last ones at the map's edge. Positions
  // stay in units of the map, not of the tile, as model() needs them for the second UVs.
  const glm::ivec2 from = glm::ivec2(tile % map.tiles().x, tile / map.tiles().x) * MapSource::kTile;
  return {from, glm::min(from + MapSource::kTile, map.size), [&](Vec2 at) { return map.heightAt(at); },
          [](Vec2) { return true; }};
}

// A model of one mesh, whose material is a resource. Its first UVs count so many units as one.
Bytes model(PackJob& job, const MapSource& map, const Surface& surface, const std::string& material, Vec2 uvUnits) {
  NeedPackManagers();
  const int32_t materialId = job.need(eResType::eMaterial, material);
  std::vector<Vec2> uv, onMap;
  for (const Vec3& at : surface.positions) {
    // Water passes {1, 1}, so its UVs grow by 1 per unit. The ground passes the map's size and
    // gets 0 to 1, which the scale set in packMaterial() then multiplies.
    uv.push_back(Vec2(at.x, at.z) / uvUnits);
    onMap.push_back(Vec2(at.x, at.z) / Vec2(map.size));
  }
  const Ref<Mesh> mesh = create<Mesh>();
  mesh->setName(job.row.m_OrgName);
  mesh->setPositions(surface.positions);
  mesh->setTriangles(surface.triangles);
  mesh->setUVs(0, std::move(uv));
  mesh->setUVs(1, std::move(onMap));
  mesh->recalculateNormals();
  // It just fills the renderer's slot; the callback below puts materialId into the file instead.
  const Ref<Material> standIn = create<Material>(&Shader::error());
  const Ref<SceneObject> root = SceneObject::make(job.row.m_OrgName);
  root->add<MeshFilter>().setSharedMesh(mesh.get());
  root->add<MeshRenderer>().setSharedMaterial(standIn.get());
  Bytes file = WriteTemplate(*root, TemplateForm::Split, [&](const Object&) { return materialId; });
  // The object goes first, as it still refers to the mesh and the material.
  destroyNow(root);
  destroyNow(standIn);
  destroyNow(mesh);
  return file;
}

Bytes packWater(PackJob& job) {
  const MapSource map(job.source);
  const float level = map.water->level;
  // One corner below the level is enough: with a level of 2, heights of 3, 3, 3 and 1.5 make a
  // square wet. So the surface runs into the shore instead of stopping short of it.
  const auto wet = [&](Vec2 at) {
    return std::ranges::any_of(std::array<Vec2, 4>{{{0, 0}, {0, 1}, {1, 0}, {1, 1}}},
                               [&](Vec2 corner) { return map.heightAt(at + corner) < level; });
  };
  const Surface surface({}, map.size, [&](Vec2) { return level; }, wet);
  if (surface.triangles.empty()) throw job.wrong("no ground lies below the water");
  return model(job, map, surface, map.water->material, {1, 1});
}

Bytes packMaterial(PackJob& job, const std::string& weights) {
  NeedPackManagers();
  job.use("assets/shaders/shaders.tsv");
  const MapSource map(job.source);
  std::vector<std::pair<std::string, std::string>> textures{{"_WeightMap", weights}};
  // With the weights in front, the list's length is one more than the grounds placed so far. Two
  // grounds fill _MainTex and _Texture2; then 3 <= 2 fails.
  for (const char* slot : {"_MainTex", "_Texture2", "_Texture3", "_Texture4"})
    if (textures.size() <= map.grounds.size()) textures.emplace_back(slot, map.grounds[textures.size() - 1]);
  for (const auto& [slot, name] : textures) job.need(eResType::eTex, name);

  // A file holds only the numbers of its textures.
  const Ref<Material> material = create<Material>(Shader::find("Hidden/scene_light/sl_ground_surface"));
  material->setName(job.row.m_OrgName);
  for (const auto& [slot, name] : textures) {
    // The callback of WriteMaterial() looks numbers up by name, so one pixel with the right name
    // will do.
    auto* standIn = create<Texture2D>(1, 1);
    standIn->setName(name);
    material->setTexture(slot, standIn);
    // The weights span the map once, while the grounds repeat: 128 units with a groundRepeat of 4
    // give a scale of 32.
    if (name != weights) material->setTextureScale(slot, Vec2(map.size) / map.groundRepeat);
  }
  KerrowStream out;
  WriteMaterial(out, *material, [&](const Object& texture) { return job.numberOf(eResType::eTex, texture.name()); });
  for (const auto& [slot, name] : textures) destroyNow(material->getTexture(slot));
  destroyNow(material);
  return out.PopBuffer();
}

Bytes packWeights(PackJob& job) {
  const MapSource map(job.source);
  // The second to fourth grounds have red, green and blue; the first has no channel. So one black
  // pixel gives the others no share. With two grounds the loop below clears green and blue, and
  // alpha stays.
  Picture weights = map.weights.picture().empty() ? Picture{1, 1, {0, 0, 0, 255}} : map.weights.picture();
  // In a grey picture the grounds that the map doesn't have would take their shares, too, in white.
  for (size_t pixel = 0; pixel < weights.pixels.size(); pixel += 4)
    for (size_t ground = map.grounds.size(); ground < 4; ++ground) weights.pixels[pixel + ground - 1] = 0;
  return PackMapPicture(job, weights);
}

Bytes packLightmap(PackJob& job) {
  const MapSource map(job.source);
  return PackMapPicture(job, BakeLightmap(map, Scenery(job, map)));
}

}  // namespace

Bounds TileBounds(const MapSource& map, int tile) { return boundsOf(tileSurface(map, tile).positions); }

std::vector<SourceRow> GroundOfMap(const SourceRow& one, const Sources&) {
  // Comes before MapSource, because a flat map's folder is read by FlatSource.
  if (IsFlatMap(one.source)) return PicturesOfFlatMap(one);
  const auto map = std::make_shared<const MapSource>(one.source);
  const std::string& name = one.row->m_OrgName;
  const std::string ground = name + "_ground", weights = name + "_weights";
  std::vector<SourceRow> rows;
  const auto add = [&](const std::string& part, eResType type, std::function<Bytes(PackJob&)> pack) {
    rows.push_back(
        {std::make_shared<ResInfo>(part, one.row->m_Url, 0, type, 0, 0), one.source, one.later, std::move(pack)});
  };
  add(LightmapName(name), eResType::eTex, packLightmap);
  add(weights, eResType::eTex, packWeights);
  add(ground, eResType::eMaterial, [weights](PackJob& job) { return packMaterial(job, weights); });
  if (map->water) add(WaterName(name), eResType::eModel, packWater);
  // The functions run after this one has returned, so they hold the shared map, the name and the
  // tile's number by value.
  for (int tile = 0; tile < map->tiles().x * map->tiles().y; ++tile)
    add(TileName(name, tile), eResType::eModel,
        [map, ground, tile](PackJob& job) { return model(job, *map, tileSurface(*map, tile), ground, map->size); });
  return rows;
}

}  // namespace client
