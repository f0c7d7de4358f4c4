// What the fuzzers of 3D and 2D scene files do with one: enter its map, look about, find ways, and leave.
#pragma once

#include "platform/app/loop.h"
#include "scene/SceneSingleton.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/maps/Map.h"
#include "scene/maps/MapCsv.h"
#include "tests/fuzzing.h"
#include "tests/objects/object_world.h"

namespace client {

template <class Scene, class File>
class MapVisits : public fuzzing::Staying<ObjectWorld> {
 public:
  using ObjectWorld::kModel, ObjectWorld::kTexture;

  // The map's own file has no blocks, and stays loaded: each visit reads its input over that.
  explicit MapVisits(const MAPCSV_STRUCT& row) : row_(std::make_shared<MAPCSV_STRUCT>(row)) {
    managers.RegSingleton(&scene_);
    scene_.InitSingleton();
    scene_.OnEngineInitedAndProLoadResLoaded();
    GlobalConfig::s_EngineInited = true;

    File empty(row);
    row_->uSceneCfgResID = 70000000;
    add(row_->uSceneCfgResID, eResType::eSceneCfg, std::string(ByteView(withOnly(empty, {})).text()));
    tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(table.GetResInfo(row_->uSceneCfgResID));
    tables.GetOrCreateCsv<MapCsv>(eAllCSV::eMap)->AddMapCsv(row.nMapID, row_);
    for (const int32_t id : {row_->uSceneCfgResID, kModel, kTexture}) held_.push_back(loadNow(id));
  }

  // Whole maps are too long to be shaken well: a file for each block of one, as far as these are short.
  static void addBlocksOf(const std::string& path, int32_t size, std::vector<Bytes>& seeds) {
    File map({.iSize_W = size, .iSize_H = size, .iBlockSize_X = 0.5f, .iBlockSize_Y = 0.5f});
    KerrowStream in(fuzzing::demoFile(path));
    fuzzing::check(!map.Initialize(in));
    for (int32_t type = 0; type < kTypes; ++type)
      if (const auto block = map.GetDataBlock(DBType{type})) {
        File part({.iSize_W = 1, .iSize_H = 1, .iBlockSize_X = 1, .iBlockSize_Y = 1});
        if (Bytes file = withOnly(part, block); file.size() <= fuzzing::kLongestInput) seeds.push_back(std::move(file));
      }
  }

  void visit(ByteView input) {
    if (File alone(*row_); !read(alone, input)) return;
    fuzzing::check(scene_.LoadScene(row_->nMapID, nullptr, {}));
    Map& map = *scene_.GetCurMap();
    fuzzing::check(read(*map.sceneConfig(), input));
    for (const float at : {8.f, 8.f, 8.f, 11.f, 2.f}) {
      map.SetFocus(at, at, at);
      render.SetLookAtPos(map.GetFocus());
      render.UpdateMainCameraPos();
      run(2);
    }
    for (const int32_t door : {7, 0}) {
      MapPath way;
      map.SetDynamicBlock(door);
      map.FindRoadPath(1, 1, 14, 14, way);
      map.FindPath(14, 3, 2, 3, way, 1000);
      map.ClearDynamicBlock();
    }
    scene_.UnloadCurrentScene();
    run();
  }

 private:
  static constexpr int32_t kTypes = 64;  // more than there are

  static bool read(SceneCfgBase& file, ByteView input) {
    KerrowStream in = KerrowStream::Over(input);
    return !file.Initialize(in);
  }
  static Bytes withOnly(File& file, const std::shared_ptr<DataBlock>& block) {
    for (int32_t type = 0; type < kTypes; ++type) file.DeleteDataBlock(type);
    file.SetDataBlock(block);
    KerrowStream out;
    file.WriteFileForKerrowStream(out);
    return out.PopBuffer();
  }

  const std::shared_ptr<MAPCSV_STRUCT> row_;
  Scene scene_;
  std::vector<ResourcePtr> held_;
};

}  // namespace client
