// The packer's events and companions, read back as the client reads them.
#include <gtest/gtest.h>
#include <unistd.h>

#include "core/streams/KerrowStream.h"
#include "demo/pack/types/Types.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "platform/app/paths.h"
#include "platform/io/file.h"

namespace client {
namespace {

// Packs a JSON source as one resource type and hands back the unpacked stream for the client's
// loader. The loaders fill static tables, so the destructor clears them; otherwise one test's
// trees and companions would still be there for the next.
class PackedEvents : public testing::Test {
 protected:
  PackedEvents() {
    emptyFolder(folder);
    // These ids are what animation names in the JSON turn into: stand is 1, ride 2 and strike 3.
    replaceFile(folder + "/tables/animation.csv",
                "\n控制列,a,b,c\n,AnimID,AniName,Loop\n,int,string,bool\n\n,1,stand,1\n,2,ride,1\n,3,strike,0\n");
  }
  ~PackedEvents() override {
    AnimationEventResouce::Clear();
    ConcomitantResource::Clear();
    deleteFolder(folder);
  }

  // Only the first row is packed. The hero and dust rows share its source file but are there just
  // to be looked up by name, giving 20 and 30.
  KerrowStream pack(eResType type, const std::string& json) {
    const auto row = [&](const char* name, eResType type, int32_t id) {
      return SourceRow{std::make_shared<ResInfo>(name, "config/", 1, type, 0, id), folder + "/source.json"};
    };
    const std::vector<SourceRow> all{row("it", type, 3), row("hero", eResType::eModel, 20),
                                     row("dust", eResType::eEffect, 30)};
    replaceFile(all[0].source, json);
    const Sources content({folder});
    PackJob job(all[0], all, content);
    KerrowStream packed(FindPackType(type)->pack(job));
    packed.UncompressFromZip();
    return packed;
  }

  const std::string folder = temporaryFolder() + "/packed_events" + std::to_string(getpid());
};

TEST_F(PackedEvents, BecomeTreesEventsAndFades) {
  KerrowStream file = pack(eResType::eAnimEvent, R"({
    "states": ["foot", "mounted", "swimming"], "groups": ["calm", "fight"], "fade": 0.3,
    "fades": [{"to": "fight", "seconds": 0.1}],
    "events": {"idle": {"id": 1, "animations": ["stand"]},
               "hit": {"id": 5, "animations": ["strike", "stand"], "level": 4, "end": "stay", "group": "fight"}},
    "trees": {"hero": {"id": 2, "foot": {"event": "idle", "next": ["hit", 10]},
                       "mounted": {"event": "idle", "animations": ["ride"]}}}})");
  AnimationEventResouce::LoadFromStream(file);

  const AnimationEventTree& tree = *AnimationEventTree::Find(2);
  // Roots are numbered by the order of the states: 0 is foot, 1 mounted, 2 swimming. The mounted
  // root's own animations replace those of idle, so it plays ride. Swimming isn't in the tree, yet
  // its root has child 10, which only foot lists.
  EXPECT_EQ(tree.root(0)->child(5)->GetAnim(), (std::vector{3, 1}));
  EXPECT_EQ(tree.root(1)->GetAnim(), std::vector{2});
  EXPECT_TRUE(tree.root(2)->child(10));
  EXPECT_EQ(AnimationEventNode::Find(5)->m_endReturn, AnimationEventNode::kStay);
  // Calm is group 0 and fight group 1. Only the way into fight has a fade of its own, so the way
  // back takes the general 0.3.
  EXPECT_EQ(AnimationEventGroup::GetFadeTime(0, 1, 1), 0.1f);
  EXPECT_EQ(AnimationEventGroup::GetFadeTime(1, 0, 1), 0.3f);
}

TEST_F(PackedEvents, BecomeCompanionsOfModels) {
  KerrowStream file = pack(eResType::eConcomitant, R"({
    "companions": {"none": {}, "landing": {"effect": {"name": "dust", "seconds": 2, "delay": 0.5}, "shake": 0.25}},
    "models": {"hero": [{"animation": "strike", "companion": "landing", "state": 1, "position": [1, 2, 3]}]}})");
  ConcomitantResource::_LoadStream(file);

  // The table is found by the model's id and then the state; inside it the animation's id, 3 for
  // strike, leads to the position and to the key of the companion.
  const ConDataExt& table = ConcomitantEffectData::s_AllAnimConcomitant[20][1];
  EXPECT_EQ(table.Pos.at(3), Vec3(1, 2, 3));
  const ConcomitantEffectData& landing = *ConcomitantEffectData::s_AlldicConcomitant.at(table.Anim.at(3));
  // Dust has become its id 30 and the effect's times are unchanged, but the shake of 0.25 arrives
  // as 1.
  EXPECT_EQ(std::tuple(landing.m_uEffectID, landing.m_fEffectDelayTime, landing.m_fEDestroyTime, landing.m_uShake),
            std::tuple(30, 0.5f, 2.f, 1));
}

TEST_F(PackedEvents, NameTheLineOfAMistake) {
  const std::string idle = R"({"events": {"idle": {"id": 1, "animations": ["stand"]})";
  const auto event = [&](const std::string& members) { return idle + ",\n\"x\": {" + members + "}}, \"trees\": {}}"; };
  const auto tree = [&](const std::string& members) { return idle + "}, \"trees\": {\"t\":\n{" + members + "}}}"; };
  const auto use = [](const std::string& model, const std::string& members) {
    return R"({"companions": {"c": {}}, "models": {")" + model + "\":\n[{" + members + "}]}}";
  };
  const eResType events = eResType::eAnimEvent, companions = eResType::eConcomitant;
  const std::tuple<eResType, std::string, const char*> mistakes[] = {
      {events, event(R"("id": 2, "animations": ["fly"])"), "\"fly\" has no row"},
      {events, event(R"("id": 128, "animations": [])"), "from 1 to 127"},
      {events, event(R"("id": 1, "animations": [])"), "the id of idle"},
      {events, event(R"("id": 2)"), "\"animations\" is missing"},
      {events, event(R"("id": 2, "animations": [], "levle": 1)"), "no member \"levle\""},
      {events, event(R"("id": 2, "animations": [], "end": "never")"), "one of: parent, root, stay"},
      {events, event(R"("id": 2,, )"), ""},
      {events, tree(R"("id": 1, "normal": "walk")"), "no event \"walk\""},
      {events, tree(R"("id": 1, "normal": {"event": "idle", "next": [10, 10]})"), "twice"},
      {companions, use("dust", R"("animation": "stand", "companion": "c")"), "no resource \"dust\""},
      {companions, use("hero", R"("animation": "stand", "companion": "d")"), "one of: c"},
      {companions, use("hero", R"("animation": "stand", "companion": "c", "position": [1])"), "[x, y, z]"},
  };
  // A case that packs without an error is reported and the next one still runs; an exception of
  // another type would end the test here.
  for (const auto& [type, json, wanted] : mistakes) try {
      pack(type, json);
      ADD_FAILURE() << json;
    } catch (const SourceError& e) {
      const std::string told = e.what();
      EXPECT_TRUE(told.starts_with(folder + "/source.json:2: ") && told.find(wanted) != told.npos) << told;
    }
}

}  // namespace
}  // namespace client
