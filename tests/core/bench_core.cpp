// Streams, tables and pools against what they must keep up with.
#include <cstring>
#include <memory>

#include "core/config/GlobalConfig.h"
#include "core/pools/PoolManager.h"
#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/base/ordered_map.h"
#include "platform/base/pack.h"
#include "tests/bench.h"

using namespace client;

namespace {

// The records of a scene file: numbers, vectors, a name.
constexpr int32_t kRecords = 20000;

// Both readers below repeat this order field by field, so a change here has to be made in all
// three. The count of 20000 also keeps the short from overflowing.
Bytes records() {
  KerrowStream out;
  for (int32_t i = 0; i < kRecords; ++i) {
    out.WriteInt(i);
    out.WriteBool(i % 2);
    out.WriteVector3(Vec3(float(i), 1, 2));
    out.WriteShort(int16_t(i));
    out.WriteString("tree_" + std::to_string(i));
    out.WriteFloat(0.5f);
    out.WriteUInt(uint32_t(i));
  }
  return out.PopBuffer();
}

struct Record {
  int32_t id;
  bool on;
  float place[3];
  int16_t kind;
  std::string name;
  float size;
  uint32_t color;
};

// Adds up what it reads, which keeps the reads from being dropped and gives a value to compare.
// The pointer reader adds the same fields in the same order, so the two sums can be compared with
// ==.
double readByStream(const Bytes& bytes) {
  KerrowStream in = KerrowStream::Over(bytes);
  double sum = 0;
  for (int32_t i = 0; i < kRecords; ++i) {
    Record r;
    r.id = in.ReadInt();
    r.on = in.ReadBool();
    const Vec3 place = in.ReadVector3();
    r.kind = in.ReadShort();
    r.name = in.ReadString();
    r.size = in.ReadFloat();
    r.color = in.ReadUInt();
    sum += r.id + r.on + place.x + place.z + r.kind + double(r.name.size()) + r.size + r.color;
  }
  return sum;
}

// What one would write for this one file: no mode, no closed stream, no text checks; only the end is looked at.
double readByPointer(const Bytes& bytes) {
  const uint8_t *at = bytes.data(), *end = at + bytes.size();
  const auto read = [&](void* to, size_t size) {
    // Looks at what is left before it copies, so a short buffer throws and is not read past its
    // end.
    if (size_t(end - at) < size) throw BadData("cut short");
    std::memcpy(to, at, size);
    at += size;
  };
  double sum = 0;
  for (int32_t i = 0; i < kRecords; ++i) {
    Record r;
    read(&r.id, 4);
    read(&r.on, 1);
    read(r.place, 12);
    read(&r.kind, 2);
    uint16_t length;
    read(&length, 2);
    // The length comes from the data, and read has only checked its own two bytes, so the text
    // needs a check of its own.
    if (size_t(end - at) < length) throw BadData("cut short");
    r.name.assign(reinterpret_cast<const char*>(at), length);
    at += length;
    read(&r.size, 4);
    read(&r.color, 4);
    sum += r.id + r.on + r.place[0] + r.place[2] + r.kind + double(r.name.size()) + r.size + r.color;
  }
  return sum;
}

// A resource table: a number, a name, a path, sizes and switches.
struct ResourceCsv : CsvWrapper {
  struct Row {
    std::string name, path;
    int32_t type, size, version;
    float weight;
    bool packed;
  };
  OrderedMap<int32_t, Row> rows;
  // The base knows nothing of these rows, so they are cleared here along with its own state.
  void ClearCsv() override {
    CsvWrapper::ClearCsv();
    rows.clear();
  }
  void _Load() override {
    for (int32_t i = 0, n = m_csv->GetRows(); i < n; ++i) {
      // Rows are keyed by the first column, so a repeated id would fill the same row again. The
      // column numbers follow the order in which tablePack writes its values.
      Row& row = rows[m_csv->GetIntData(i, 0)];
      row.name = m_csv->GetData(i, 1);
      row.path = m_csv->GetData(i, 2);
      row.type = m_csv->GetIntData(i, 3);
      row.size = m_csv->GetIntData(i, 4);
      row.version = m_csv->GetIntData(i, 5);
      row.weight = m_csv->GetFloatData(i, 6);
      row.packed = m_csv->GetBoolData(i, 7);
    }
  }
};

// Puts all texts in front and lets the rows refer to them by index: row i has its name at 2 * i
// and its path at 2 * i + 1, so row 3 uses texts 6 and 7. Hence the count of 2 * rows at the
// start.
Bytes tablePack() {
  constexpr int32_t rows = 30000;
  KerrowStream pack, body;
  // Eight columns, then one type code for each, then the number of rows. The codes must match the
  // order and kind of the values written per row below.
  for (const int32_t v : {8, 2, 5, 5, 2, 2, 2, 1, 4, rows}) body.WriteInt(v);
  pack.WriteInt(2 * rows);
  uint32_t noise = 1;
  for (int32_t i = 0; i < rows; ++i) {
    // Starts from a fixed number and wraps as unsigned arithmetic does, so each run packs the same
    // varied texts.
    noise = noise * 1664525 + 1013904223;
    pack.WriteString("monster_" + std::to_string(noise >> 8));
    pack.WriteString("model/monster/" + std::to_string(noise >> 8) + "/" + std::to_string(i) + ".mesh");
    for (const int32_t v : {20000000 + i, 2 * i, 2 * i + 1, 5, int32_t(noise >> 12), 1}) body.WriteInt(v);
    body.WriteFloat(1);
    body.WriteBool(noise & 256);
  }
  pack.WriteInt(1);
  pack.WriteString("resinfo");
  pack.WriteBytes(body);
  return pack.PopBuffer();
}

struct Sound : PoolObject {
  int32_t id = 0, layer = 0;
  Vec3 place;
  std::string name;
  // The record carries its pool type itself: New is told the type, but Delete gets only the
  // record.
  Sound() : PoolObject(ePoolObjectType::eSoundParam) {}
  void Initialize() override {
    id = layer = 0;
    name.clear();
  }
};

}  // namespace

int main() {
  Bench bench;
  const Bytes bytes = records();
  // Timing means nothing unless both readers get the same values, so a difference ends the run
  // with its own exit code.
  if (readByStream(bytes) != readByPointer(bytes)) return 2;
  bench.atLeast(
      "reading a stream of mixed values, against a hand-written pointer reader", 0.5,
      [&] { benchmark::DoNotOptimize(readByStream(bytes)); }, [&] { benchmark::DoNotOptimize(readByPointer(bytes)); });

  // Both settings are in place before the manager loads a table.
  GlobalConfig::s_bOpenFastCsvRead = true;
  GlobalConfig::setUseDevelop(false);
  // Compressing is done once, outside the timing, so that only inflating is measured against
  // loading.
  const Bytes pack = tablePack(), packed = deflate(pack);
  CsvWrapperManager tables;
  tables.AddCSVCreate(eAllCSV::eResinfo, "resinfo", [] { return std::make_shared<ResourceCsv>(); });
  bench.atMost(
      "loading a table pack, against inflating it", 2,
      [&] {
        // A new stream for each round, since the last round has read the old one to its end.
        KerrowStream in = KerrowStream::Over(pack);
        tables.LoadStream(in, true);
      },
      [&] { benchmark::DoNotOptimize(inflate(packed)); });
  // Guards the timing above: a load that filled nothing would look fast.
  bench.check("the table has rows", !tables.GetOrCreateCsv<ResourceCsv>(eAllCSV::eResinfo)->rows.empty());

  PoolManager pools;
  pools.RegObjectPool(ePoolObjectType::eSoundParam, std::make_unique<Pool<Sound>>(32));
  bench.atMost(
      "taking and returning a pooled record, against new and delete", 1,
      [&] {
        // One record is out at a time, so the pool's reuse is measured and not its growth.
        for (int i = 0; i < 20000; ++i) {
          auto* sound = pools.New<Sound>(ePoolObjectType::eSoundParam);
          benchmark::DoNotOptimize(sound);
          pools.Delete(sound);
        }
      },
      [] {
        for (int i = 0; i < 20000; ++i) {
          auto* sound = new Sound();
          // Lets the pointer escape, as otherwise the compiler may remove the new and delete pair.
          benchmark::DoNotOptimize(sound);
          delete sound;
        }
      });
  return bench.result();
}
