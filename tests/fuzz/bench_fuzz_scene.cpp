// Scene files of 3D maps. ./test --bench fuzz_scene
#include "core/config/RenderConfig.h"
#include "scene/maps/SceneSingleton3D.h"
#include "scene/paths/RoadBlocks.h"
#include "tests/fuzz/map_visits.h"
#include "tests/scene/sample_scene.h"

using namespace client;
using World = MapVisits<SceneSingleton3D, SceneCfg3D>;
static World* world;

std::vector<Bytes> fuzzing::prepare() {
  SceneCfg3D sample(sampleRow());
  fillSample(sample, World::kModel, World::kTexture);
  // Cells 0 to 12 of row 6 are set and the rest of the row is left as it was.
  for (int32_t x = 0; x < 13; ++x) sample.m_terrainBlockData->m_data[sample.m_terrainBlockData->Cell(x, 6)] = 255;
  // Roads name their target by index and give the length: points 0 and 1 are joined both ways by
  // 12, the distance from (2, 2) to (14, 2). The third has no roads.
  sample.m_roadPointData->m_roadPoint = {{{2, 2}, {{1, 12}}}, {{14, 2}, {{0, 12}}}, {{14, 13}}};
  sample.m_roadPointData->m_shortCuts = {{{11, {{15, 5}, {15, 8}}}}, {{1, 2}}};
  std::vector<Bytes> seeds{bytesOf(sample)};
  World::addBlocksOf("maps/valley.sc", 96, seeds);
  World::addBlocksOf("maps/cave.sc", 48, seeds);

  RenderConfig::CameraHeight = 12;
  world = make<World>(sampleRow());
  return seeds;
}

void fuzzing::feed(ByteView input) { world->visit(input); }
