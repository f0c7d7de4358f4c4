// Cuts between real displays, effects and sounds. Tests write them as the demo's files do.
#pragma once

#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/data/CutSceneData.h"
#include "objects/tables/CutSceneCsv.h"
#include "platform/media/sound_recording.h"
#include "tests/effects/combines/effect_world.h"

namespace client {

// Adds the cut singleton to EffectWorld, along with the tables and files that cuts need. A test
// calls write() for a cut, start() to play it, and reach() or finish() to run on to a moment, then
// looks at camera(), figures() or told.
class CutWorld : public EffectWorld {
 protected:
  CutWorld() {
    managers.RegSingleton(&cuts);
    cuts.InitSingleton();
    // The ids have to match idOf(), which counts from the first letter: "a" is 3000, "b" 3001 and
    // "c" 3002.
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eCutSceneInfo), "string,int,float,float",
              {"a,3000,8000,1", "b,3001,8000,1", "c,3002,100,1"});
    replaceFile(folder + "/tables/animation.csv",
                std::string("\n控制列,a,b,c\n,a,b,c\n,int,string,bool\n\n,1,stand,1\n,2,run,1\n,3,attack,0\n"));
  }
  // The cuts are a member here and die before the base's managers, so they must be taken out
  // first.
  ~CutWorld() override { managers.UnRegSingleton(&cuts); }
  static void SetUpTestSuite() {
    // Other suites in the same process may have started the recording already.
    if (!soundRecording::running()) soundRecording::start("/dev/null");
    EffectWorld::SetUpTestSuite();
  }

  // The cut "a", "b" or "c" of these members; `change` gets its record before that is stored.
  void write(const std::string& name, const std::string& members,
             const std::function<void(CutSceneData&)>& change = {}) {
    const std::string source = folder + "/" + name + ".cut.json";
    replaceFile(source, "{" + members + "}");
    std::vector<SourceRow> rows{{std::make_shared<ResInfo>(name, "", 0, eResType::eCutScene, 0, idOf(name)), source},
                                {std::make_shared<ResInfo>("doll", "", 0, eResType::eModel, 0, kModel)}};
    const Sources content({folder});
    const PackType& type = *FindPackType(eResType::eCutScene);
    // One cut can yield further rows. Each gets its own id and is packed as an animation, and it
    // joins the rows before the cut itself is packed, so that the cut's job can find it.
    for (const SourceRow& flight : type.alsoYields(rows[0], content)) {
      flight.row->m_ResID = m_nextClip++;
      rows.push_back(flight);
      PackJob job(flight, rows, content);
      addResource(flight.row->m_ResID, eResType::eAnim, flight.pack(job));
    }
    PackJob job(rows[0], rows, content);
    KerrowStream packed(type.pack(job)), file;
    // The packer's result is compressed, so it is unpacked to be loaded and changed; store()
    // compresses it again.
    packed.UncompressFromZip();
    CutSceneData data;
    data.Load(packed);
    if (change) change(data);
    data.Save(file);
    store(name, file.GetBuffer());
  }
  void store(const std::string& name, ByteView file) {
    addResource(idOf(name), eResType::eCutScene, UtilCompress::CompressInZlib(file));
  }

  // Its callbacks write into `told`.
  CutSceneContextPtr context(const std::string& name, const std::string& next = "", CutSceneContextPtr its = {}) {
    // A start adds "+a " and an end "-a ", so the order of events can be compared as one string.
    const auto tell = [this](const std::string& what) {
      return [this, what](const std::string&, int32_t, int32_t) { told += what + " "; };
    };
    return std::make_shared<CutSceneContext>(CutSceneContext{.funOnCutSceneStart = tell("+" + name),
                                                             .funOnCutSceneEnd = tell("-" + name),
                                                             .mSucceedingCut = next,
                                                             .mSucceedingCutContext = its});
  }
  void start(const std::string& name = "a") { cuts.ActiveCutScenes(name, context(name)); }
  void reach(float seconds) {
    // Allows a millisecond for rounding in the summed frame times. The assertion leaves just this
    // helper; the test itself goes on.
    ASSERT_TRUE(runUntil([&] { return cuts.CurrentTime() > seconds - 0.001f; }));
  }
  void finish() {
    ASSERT_TRUE(runUntil([&] { return !cuts.IsBusy(); }));
  }

  Transform& camera() { return render.GetCurActiveSceneCamera()->transform(); }
  // The displays in the order of their handles.
  std::vector<DisplayObjectVx*> figures() {
    std::vector<DisplayObjectVx*> all;
    // Empty places are skipped, and the pointers are borrowed from the objects.
    for (const auto& one : objects.GetAllDisplayObject())
      if (one) all.push_back(one.get());
    return all;
  }

  CutScenesSingleton cuts;
  std::string told;

  static int32_t idOf(const std::string& name) { return 3000 + name[0] - 'a'; }
  void addResource(int32_t id, eResType type, const Bytes& file) {
    addFile(id, type, file);
    // The resource table must know the file too; its record is taken from what addFile registered.
    tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(table.GetResInfo(id));
  }
  void copyModel(int32_t id) {
    addResource(id, eResType::eModel,
                readFile(ResInfo::s_readonlyPath + table.GetResInfo(kModel)->GetChangedShortPath()));
    table.GetResInfo(id)->m_ResExr = 1;
  }

 private:
  // Counts on over all cuts of a test, so their clips don't share ids, and starts well above those
  // of the cuts.
  int32_t m_nextClip = 3100;
};

// Takes the coordinates as separate arguments, as in EXPECT_AT(place, 1, 2, 3). The first argument
// is evaluated more than once, so it should have no side effects.
#define EXPECT_AT(actual, ...) \
  EXPECT_LT(glm::distance(actual, Vec3(__VA_ARGS__)), 0.02f) << (actual).x << " " << (actual).y << " " << (actual).z

}  // namespace client
