// The files of cuts; what is read is played. ./test --bench fuzz_cutscenes
#include "tests/cutscenes/cut_world.h"
#include "tests/cutscenes/hand_made_cut.h"
#include "tests/fuzzing.h"

using namespace client;

namespace {

struct World : fuzzing::Staying<CutWorld> {
  World() {
    define(R"({"_eType": "eAttachBone", "_sResName": "sparks", "_fEndTime": 1})");
    for (const int32_t id : {kModel, kFirstClip + kStand, kFirstClip + kRun, kFirstClip + kAttack}) loadNow(id);
    // The cut names a track of each kind that the player is to meet: camera, roles with equipment
    // and mounts, an effect and a shake. It lasts 3 seconds, which is 10 frames at the step set
    // below.
    write("a", R"("seconds": 3,
      "camera": {"way": [{"at": [0, 2, -5], "curve": [[1, 2, -4]], "rests": [[0.5, 0.2]]}, {"time": 1, "at": [2, 2, 0]}],
                 "turns": [{"look": "hero"}, {"time": 0.6, "along": "way"}],
                 "flights": [{"poses": [{"time": 2, "at": [0, 1, 0], "look": [0, 1, 5]},
                                        {"time": 3, "at": [2, 1, 0], "look": [0, 1, 5]}]}]},
      "roles": [{"name": "hero", "display": 7, "way": [{"at": [0, 0, 0]}, {"time": 2, "at": [4, 0, 0]}],
                 "turns": [{"along": "ground"}, {"time": 1, "angles": [0, 90, 0]}],
                 "sizes": [{"size": [1, 1, 1]}, {"time": 2, "size": [2, 2, 2]}],
                 "equipment": [{"on": [{"bone": "v_head", "model": "doll"}]},
                               {"time": 1, "on": [{"bone": "v_head", "display": 7}],
                                "off": [{"bone": "v_head", "model": "doll"}]}],
                 "plays": [{"animation": "run"},
                           {"time": 1, "animation": "stand", "mount": 7, "mountAnimation": "run", "rides": 1}]}],
      "effects": [{"effect": 1, "source": "hero", "target": [1, 0, 1]}],
      "shakes": [{"strength": [1, 1, 0]}])");
    setManualStep(0.3);
  }

  // The file of the cut "a".
  std::string path() { return ResInfo::s_readonlyPath + table.GetResInfo(3000)->GetChangedShortPath(); }

  // The input replaces the file of cut "a" on disk and goes through the normal loading. It is
  // packed here because the game reads it packed, while the fuzzer changes the plain bytes.
  void playThrough(ByteView file) {
    replaceFile(path(), deflate(file, Packing::Zlib, 0), false);
    start();
    // A damaged file may claim any length or not start at all, so both the frames and the time are
    // bounded. 40 frames of 0.3 would be 12 seconds, so a cut that runs is left at 4.
    for (int frame = 0; frame < 40 && cuts.IsBusy() && cuts.CurrentTime() < 4; ++frame) {
      run();
      if (!cuts.IsInCutSceneMode()) sleepFor(0.0002);
    }
    cuts.Stop(true);
    run(2);
    // Unloading comes after the stop and two more frames, by which time the cut has let go of its
    // resources.
    ResourceSingleton::UnLoadUnRefResource();
    told.clear();
  }
};
World* world;

}  // namespace

// The world must be made first, because its constructor writes the file that becomes the third
// seed.
std::vector<Bytes> fuzzing::prepare() {
  world = make<World>();
  std::vector<Bytes> seeds{demoFile("cuts/gate_meet.cut"), demoFile("cuts/gate_bless.cut"),
                           inflate(readFile(world->path()))};
  for (int16_t version = 0; version < eCutSceneVersion::eCutVerMax; ++version) seeds.push_back(handMadeCut(version));
  return seeds;
}

// The data is read by itself before it is played. An Error from Load leaves this function, so a
// refused input costs no frames.
void fuzzing::feed(ByteView input) {
  CutSceneData data;
  KerrowStream in = KerrowStream::Over(input);
  data.Load(in);
  data.GetResList();
  // The changes go to a clone, which tries the copying as well.
  data.Clone()->Modify({.mOffset = {10, 0, 20}, .mYRotAngle = 90});
  world->playThrough(input);
}
