/*
 * Tests a container file made of typed blocks: a header, then entries with a flag, a number, a
 * name, a version, a length and the data. `example` writes such a file by hand, `changed` replaces
 * one int32 in it, and the tests read the result through a `File` with a light and a sky block.
 * They check that unknown or greedy blocks do not disturb their neighbours, and when the whole
 * file is refused.
 */
#include <gtest/gtest.h>

#include "core/streams/DataBlockFactoryManager.h"
#include "core/streams/DataBlockFile.h"
#include "platform/base/log.h"

using namespace client;

namespace {

DataBlockFactory library;
const DBType kLight = library.AddType("Light"), kGrass = library.AddType("Grass"), kSky = library.AddType("Sky");

// Holds one number; `reads` says how many bytes of its data it takes.
struct NumberBlock : DataBlock {
  int32_t value = 0, reads = 4;
  NumberBlock(const DBType& type, int32_t version = 2) : DataBlock(version, type) {}
  bool Read2(KerrowStream& stream) {
    if (reads >= 4) value = stream.ReadInt();
    if (reads > 4) stream.ReadView(uint32_t(reads - 4));
    // -1 stands for a block that fails, so a test can bring that about through the data alone;
    // writing does the same.
    return value != -1;
  }
  bool WriteBlockData(KerrowStream& stream) override {
    stream.WriteInt(value);
    return value != -1;
  }
  using DataBlock::m_abandantLowerVersion;

 protected:
  void _VersionInitialization() override { _AssginReader(2, &NumberBlock::Read2); }
  void _DataInitialization() override {}
};

struct File : DataBlockFile {
  std::shared_ptr<NumberBlock> light = std::make_shared<NumberBlock>(kLight), sky = std::make_shared<NumberBlock>(kSky);
  explicit File(const std::string& name = "") : DataBlockFile(name, 1001, library) {
    // `AddBlock` names no file, so the file has to be bound before its blocks are added.
    library.Binding(this);
    library.AddBlock(light);
    library.AddBlock(sky);
  }
  bool CheckType(int32_t kind) const override { return kind == 1001; }
};

// Kind 1001, name "m", version 2, four entries, no flags; then light 5, a grass block, sky 6.
KerrowStream example(int32_t entries = 4) {
  KerrowStream out;
  out.WriteInt(1001);
  out.WriteString("m");
  out.WriteInt(2);
  out.WriteInt(entries);
  out.WriteInt(0);
  out.WriteBool(false);
  // Entry 0 is the single false byte above, so four entries hold the numbers 1 to 3.
  for (int32_t id = 1; id < entries; ++id) {
    out.WriteBool(true);
    out.WriteInt(id);
    out.WriteString(id == 1 ? "Light" : id == 2 ? "Grass" : "Sky");
    out.WriteInt(2);
    out.WriteInt(id == 2 ? 7 : 4);
    if (id == 2)
      out.WriteMultiBytes("\1\1\1\1\1\1\1");
    else
      out.WriteInt(id == 1 ? 5 : 6);
  }
  return out;
}
// The writing stream cannot be read, so its bytes move into a new one that starts at 0.
KerrowStream reading(KerrowStream out) { return KerrowStream(out.PopBuffer()); }
// The example with an int32 in it replaced.
KerrowStream changed(int32_t offset, int32_t value) {
  KerrowStream out = example();
  out.Seek(offset);
  out.WriteInt(value);
  return reading(std::move(out));
}
// The header takes 4 + 3 + 4 + 4 + 4 = 19 bytes and the empty entry one, so the first block has
// its flag at 20 and its number at 21. Its name takes 2 + 5 bytes, which puts the version at 32.
// Another file name or first type would shift these.
constexpr int32_t kVersionAt = 7, kFirstId = 21, kFirstVersion = 32, kFirstLength = 36, kFirstData = 40;

}  // namespace

// Blocks that nobody registered, also from a newer library, are passed over.
TEST(DataBlockFile, ReadsOnBehindUnknownBlocks) {
  for (const int32_t entries : {4, 6}) {
    File file("m");
    KerrowStream in = reading(example(entries));
    EXPECT_TRUE(file.Initialize(in));
    EXPECT_EQ(in.GetRest(), 0u);
    EXPECT_EQ(file.light->value, 5);
    EXPECT_EQ(file.GetDataBlock<NumberBlock>(kSky)->value, 6);
    EXPECT_EQ(file.GetDataBlock(kGrass), nullptr);
  }
}

TEST(DataBlockFile, WritesWhatItReads) {
  File file("m");
  file.light->value = 5;
  file.sky->value = 6;
  KerrowStream out;
  EXPECT_TRUE(file.WriteFileForKerrowStream(out));
  Bytes expected = example().PopBuffer();
  const auto grass = expected.begin() + kFirstLength + 8;
  // The file has no grass block, so the 27 bytes of its entry shrink to one false flag.
  expected.insert(expected.erase(grass, grass + 1 + 4 + 7 + 4 + 4 + 7), 0);
  EXPECT_EQ(out.PopBuffer(), expected);
  file.sky->value = -1;
  EXPECT_FALSE(file.WriteFileForKerrowStream(out));
  file.Destroy();
  EXPECT_EQ(file.GetDataBlock(kSky), nullptr);
}

TEST(DataBlockFile, ContinuesAtTheNextBlock) {
  // 0 leaves the data unread and 9 takes five bytes of the next entry; the recorded length decides
  // where reading goes on.
  for (const int32_t reads : {0, 4, 9}) {
    File file;
    file.light->reads = reads;
    KerrowStream in = reading(example());
    EXPECT_TRUE(file.Initialize(in));
    EXPECT_EQ(file.sky->value, 6);
  }
}

TEST(DataBlockFile, AReaderThatRunsIntoTheEndHarmsNoOtherBlock) {
  struct Greedy : NumberBlock {
    using NumberBlock::NumberBlock;
    bool ReadBlockData(KerrowStream& stream) override {
      while (!stream.Overrun()) stream.ReadInt();
      return true;
    }
  };
  File file;
  // Takes the place of the light block, as the type is the same.
  library.AddBlock(std::make_shared<Greedy>(kLight));
  KerrowStream in = reading(example());
  EXPECT_TRUE(file.Initialize(in));
  EXPECT_EQ(file.sky->value, 6);
}

TEST(DataBlockFile, RefusesWhatIsWrong) {
  struct Case {
    int32_t offset, value;
    bool good;
  };
  const Case cases[] = {
      {0, 1002, false},          {kVersionAt, 3, false},   {kFirstId, 0, false},    {kFirstLength, 1000, false},
      {kFirstLength, -1, false}, {kFirstVersion, 1, true}, {kFirstData, -1, false},
  };
  // Version 1 of the light has no reader in `NumberBlock`, yet the file stays good; the other
  // changes make it fail.
  for (const auto [offset, value, good] : cases) {
    File file;
    KerrowStream in = changed(offset, value);
    EXPECT_EQ(file.Initialize(in), good) << offset;
    EXPECT_EQ(file.IsGood(), good);
  }
  // The first version of the container never looked at results, nor for the end.
  for (const auto [offset, value] : {std::pair(kFirstId, 0), {kFirstId + 4, 0x7FFF}, {kFirstData, -1}}) {
    Bytes first = changed(offset, value).PopBuffer();
    // The version is little-endian, so its low byte alone turns 2 into 1.
    first[size_t(kVersionAt)] = 1;
    // The cut leaves nothing behind the light's data, though four entries are announced.
    first.resize(size_t(kFirstData) + 4);
    File file;
    KerrowStream in(first);
    EXPECT_TRUE(file.Initialize(in)) << offset;
  }
  File other("other name"), old;
  KerrowStream in = reading(example());
  EXPECT_FALSE(other.Initialize(in));
  in.Seek(0);
  // The light in the file has version 2, which now counts as abandoned.
  old.light->m_abandantLowerVersion = 2;
  EXPECT_FALSE(old.Initialize(in));
}

TEST(DataBlockFile, SurvivesDamagedFiles) {
  setLogEnabled(false);
  const Bytes good = example().PopBuffer();
  for (size_t at = 0; at < good.size(); ++at) {
    File file;
    KerrowStream cut(Bytes(good.begin(), good.begin() + ptrdiff_t(at)));
    EXPECT_FALSE(file.Initialize(cut)) << at;
    // The result is not checked here, as some changes do no harm; what matters is that reading
    // comes to an end without a crash.
    for (const uint8_t value : {0x00, 0x7F, 0xFF}) {
      Bytes bad = good;
      bad[at] = value;
      KerrowStream in(bad);
      file.Initialize(in);
    }
  }
  setLogEnabled(true);
}

TEST(DataBlockFactoryManager, MakesBlocksByName) {
  DataBlockFactoryManager manager;
  manager.RegDataBlockFactory(kLight, [](int32_t, int32_t) { return std::make_shared<NumberBlock>(kLight); });
  manager.RegDataBlockFactory({1, "Lamp"}, [](int32_t, int32_t) { return nullptr; });
  // Both factories carry number 1; the one registered first answers.
  EXPECT_EQ(manager.GetFactoryByType({1, ""})(0, 0)->GetBlockType().Name, "Light");
  EXPECT_EQ(manager.GetTrueEnum("Lamp").Identity, 1);
  EXPECT_EQ(manager.GetTrueEnum("none").Name, "error");
  EXPECT_THROW(manager.GetFactory("none"), OutOfRange);
}
