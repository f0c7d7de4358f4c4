// The files of events and of companions, in all their versions and damaged.
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/animation/ConcomitantEffectData.h"

namespace client {
namespace {

// Writes event and companion files byte by byte and checks what the readers make of them.
// eventFile() lays out one small tree in the form of a chosen version, with faults where a Shape
// asks for them, and loadEvents() feeds it to the reader. The results land in static tables, which
// the fixture clears after each test. Besides the values themselves, the tests check that a file
// which fails part of the way leaves those tables alone.
void writeInts(KerrowStream& out, std::initializer_list<int32_t> numbers) {
  for (const int32_t number : numbers) out.WriteInt(number);
}

// The defaults describe a file that can be read; a test changes a field to bring in one fault. The
// version also picks the layout, and depth is the number of levels below the root.
struct Shape {
  int32_t version = 4, treeId = 5, childEvent = 7, nodeEvent = 7, depth = 1;
};

// One tree with one state: event 1, and below it event 7, which plays 20 and 21 there.
Bytes eventFile(const Shape& shape) {
  KerrowStream out;
  // Writes one entry of the tree with the number of its children, which must then follow directly.
  // Clips exist from version 1 on, and version 3 alone has one more number, which the reader has
  // to step over.
  const auto leaf = [&](int32_t event, std::initializer_list<int32_t> clips, int32_t children) {
    out.WriteInt(event);
    if (shape.version >= 1) writeInts(out, clips);
    if (shape.version == 3) out.WriteInt(99);
    out.WriteInt(children);
  };
  out.WriteInt(shape.version);
  // The name of the state stands ahead of the trees, except in version 2, which has it inside the
  // tree.
  if (shape.version != 2) writeInts(out, {1, 0}), out.WriteString("on foot");
  writeInts(out, {1, shape.treeId});
  out.WriteString("hero");
  if (shape.version == 2) out.WriteInt(1), out.WriteString("on foot");
  leaf(1, {0}, 1);
  // Each level but the last announces one child, so the entries nest. With a depth of 1 there is a
  // single one without children; 100000 makes a chain that the reader must refuse.
  for (int32_t level = shape.depth; level > 0; --level) leaf(shape.childEvent, {-1, 2, 20, 21}, level > 1);

  writeInts(out, {1, shape.nodeEvent, 0, 2, 1, 3});
  for (const float number : {2.f, 0.5f, 0.2f}) out.WriteFloat(number);
  // Name and companion share one string: it is expected to be read as the name strike and the
  // companion 17.
  out.WriteString("strike@17");
  out.WriteBool(true);
  if (shape.version >= 4) out.WriteInt(2);
  if (shape.version >= 3) {
    writeInts(out, {2, AnimationEventGroup::key(3, 2)});
    out.WriteFloat(0.25f);
    out.WriteInt(AnimationEventGroup::key(8, 0));  // would land on the pair 0, 1
    out.WriteFloat(9);
    // The second list names the pair 3, 2 again with 0.1. The test expects 0.25 for it, so this
    // list must not overwrite the first.
    writeInts(out, {1, AnimationEventGroup::key(3, 2)});
    out.WriteFloat(0.1f);
    out.WriteInt(0);
  }
  return out.PopBuffer();
}

// Lets whatever the reader throws pass through, as the tests with damaged files need it.
void loadEvents(ByteView bytes) {
  KerrowStream in = KerrowStream::Over(bytes);
  AnimationEventResouce::LoadFromStream(in);
}

class EventFiles : public testing::Test {
 protected:
  EventFiles() { GlobalConfig::setUseDevelop(false); }
  // All of this is static. The fade times are switched on again because a test here switches them
  // off.
  ~EventFiles() override {
    AnimationEventResouce::Clear();
    ConcomitantResource::Clear();
    AnimationEventGroup::setUseFadeTime(true);
  }
};

TEST_F(EventFiles, AreReadInEveryVersion) {
  for (const int32_t version : {-3, 0, 1, 2, 3, 4}) {
    SCOPED_TRACE(version);
    AnimationEventResouce::Clear();
    // Takes away the pair that an earlier round has read, so that version 4 has to bring its own
    // 0.25 and can't pass with that of version 3.
    AnimationEventGroup::RemoveFadeTime(3, 2);
    loadEvents(eventFile({.version = version}));
    EXPECT_FALSE(AnimationEventTree::Find(4));
    const auto tree = AnimationEventTree::Find(5);
    ASSERT_TRUE(tree && tree->root(0) && tree->root(0)->child(7));
    EXPECT_EQ(tree->m_stateNames, std::vector<std::string>{"on foot"});
    const AnimationEventLeaf& strike = *tree->root(0)->child(7);
    // Before version 1 the child has no clips of its own in the file, and the animation of its
    // node, 1, is expected instead of 20 and 21.
    EXPECT_EQ(strike.GetAnim(), (version >= 1 ? std::vector{20, 21} : std::vector{1}));
    EXPECT_EQ(std::tuple(strike.node().m_strName, strike.GetConcomitantID(), strike.node().m_uBreakLevel,
                         strike.node().m_nGroup),
              std::tuple("strike", 17, 3, version >= 4 ? 2 : 0));
    EXPECT_EQ(AnimationEventGroup::GetFadeTime(3, 2, 10), version >= 3 ? 0.25f : 0);
  }
  // The file's key for 8, 0 must not turn up under 0, 1, and a negative number must find nothing
  // either.
  EXPECT_EQ(AnimationEventGroup::GetFadeTime(0, 1, 10), 0);
  EXPECT_EQ(AnimationEventGroup::GetFadeTime(-1, 2, 10), 0);
  AnimationEventGroup::setUseFadeTime(false);
  EXPECT_FLOAT_EQ(AnimationEventGroup::GetFadeTime(3, 2, 10), 1);
}

// A good file with tree 2 and event 9 goes in first. The damaged ones carry other numbers in part,
// so at the end the old entries must still be there, and tree 5 and event 7, which the cut-off
// files hold, must not.
TEST_F(EventFiles, ADamagedOneLeavesTheTablesAsTheyWere) {
  loadEvents(eventFile({.treeId = 2, .nodeEvent = 9}));
  // Numbers below zero, far too large or just past the end: 128 is refused both in the tree and as
  // a node. These must fail as BadData, while a file that is cut off may throw anything.
  for (const Shape& shape : {Shape{.treeId = -1},
                             {.treeId = 2000000000},
                             {.childEvent = 128},
                             {.childEvent = -1},
                             {.nodeEvent = 128},
                             {.depth = 100000}})
    EXPECT_THROW(loadEvents(eventFile(shape)), BadData);
  const Bytes whole = eventFile({});
  for (size_t size = 0; size < whole.size(); ++size) EXPECT_ANY_THROW(loadEvents(ByteView(whole).first(size))) << size;

  EXPECT_TRUE(AnimationEventTree::Find(2) && AnimationEventNode::Find(9));
  EXPECT_FALSE(AnimationEventTree::Find(5) || AnimationEventNode::Find(7));
}

TEST_F(EventFiles, CompanionsThatAreCutOffChangeNothing) {
  KerrowStream out;
  // One table under 1005 with one entry, 0, that holds two companions, 0 and 4, and a position for
  // each. Index 1 therefore means companion 4 at 1, 2, 3.
  writeInts(out, {1, 1005, 1, 0, 2, 0, 4});
  out.WriteVector3({});
  out.WriteVector3({1, 2, 3});
  out.WriteInt(1);
  // Remembers where the record of companion 4 begins, after the count, so that it can be compared
  // later with what SaveData() writes.
  const size_t record = out.Length();
  out.WriteInt(4);
  for (const char* name : {"landing", "thud", "dust", ""}) out.WriteString(name);
  writeInts(out, {66, 77});
  for (const float seconds : {1.f, 2.f, 3.f, 4.f, 5.f}) out.WriteFloat(seconds);
  for (const bool flag : {false, true}) out.WriteBool(flag);
  out.WriteFloat(6);
  for (const bool flag : {false, true}) out.WriteBool(flag);
  const Bytes whole = out.PopBuffer();
  const auto load = [&](size_t size) {
    KerrowStream in = KerrowStream::Over(ByteView(whole).first(size));
    ConcomitantResource::_LoadStream(in);
  };

  // Tries every length short of the whole. Even if the file breaks off in the last record, the
  // table read before it must not have been filled.
  for (size_t size = 0; size < whole.size(); ++size) EXPECT_ANY_THROW(load(size)) << size;
  EXPECT_TRUE(ConcomitantEffectData::s_AllAnimConcomitant.empty());
  load(whole.size());
  EXPECT_EQ(ConcomitantEffectData::s_AllAnimConcomitant[1005][0].Pos.at(1), Vec3(1, 2, 3));
  const ConcomitantEffectData& read = *ConcomitantEffectData::s_AlldicConcomitant.at(4);
  EXPECT_EQ(std::tuple(read.m_AudioID, read.m_uEffectID, read.m_bDependObject, read.m_uShake, read.m_bFollower),
            std::tuple(66, 77, false, 1, true));
  EXPECT_EQ((std::vector{read.m_fEffectDelayTime, read.m_fAudioDelayTime, read.m_fEDestroyTime, read.m_fADestroyTime,
                         read.m_fMaterialDelayDestroyTime, read.m_fShakeEndTime}),
            (std::vector<float>{1, 2, 3, 4, 5, 6}));
  // Writing the record must give back the same bytes, with its number, names and flags in their
  // old order.
  KerrowStream again;
  read.SaveData(again);
  EXPECT_EQ(again.PopBuffer(), Bytes(whole.begin() + ptrdiff_t(record), whole.end()));
}

}  // namespace
}  // namespace client
