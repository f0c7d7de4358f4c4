// Scene files of 2D maps. ./test --bench fuzz_scene2d
#include "core/config/RenderConfig.h"
#include "scene/flat/SceneSingleton2D.h"
#include "tests/fuzz/map_visits.h"
#include "tests/scene/flat/flat_sample.h"

using namespace client;
using World = MapVisits<SceneSingleton2D, SceneCfg2D>;
static World* world;

std::vector<Bytes> fuzzing::prepare() {
  // 24 cells of 0.5 make a map of 12 by 12 units.
  const MAPCSV_STRUCT row{
      .nMapID = 1, .iSize_W = 24, .iSize_H = 24, .iBlockSize_X = 0.5f, .iBlockSize_Y = 0.5f, .uTerrainResID = 1};
  std::vector<Bytes> seeds{demoFile("maps/isle.sc")};
  World::addBlocksOf("maps/isle.sc", row.iSize_W, seeds);

  // The isle again, with what this world can show.
  SceneCfg2D isle(row);
  // The first seed must remain the isle, since it is read back here.
  check(readInto(isle, seeds[0]));
  // The entities keep their places and get a texture that the world has loaded, so they can be
  // shown; a model is added beside them.
  for (const auto& entity : isle.m_entityList->m_list) entity->m_uResID = World::kTexture;
  addEntity(isle, World::kModel, {8, 8});
  seeds.push_back(bytesOf(isle));

  GlobalConfig::s_GameType = 0;
  RenderConfig::CameraLookAngle = 0;
  world = make<World>(row);
  return seeds;
}

void fuzzing::feed(ByteView input) { world->visit(input); }
