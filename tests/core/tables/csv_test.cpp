/*
 * Puts one small table through the forms it can be read and written in: text, typed bytes, the
 * fast form with or without a pool of texts, and packs of several tables. Some tests drive CsvEx
 * directly; others go through ItemCsv, whose _Load turns cells into records, or through
 * CsvWrapperManager, which makes tables by id and fills them from a pack. Byte forms are mostly
 * built by hand, so reader and writer can't just agree on the same mistake. The fast-read switch,
 * the pool and the name lookup are static, so the fixture resets them after each test.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/base/log.h"

using namespace client;
using Type = eCsvValueType;
using Result = eCsvErrorInfo;
using Texts = CsvEx::Texts;

namespace {

// A typed table with one record a row.
struct Item {
  int32_t id;
  std::string name;
  float size;
  // Lets whole vectors be compared. Floats are compared exactly, which works because 1.5 and 0
  // have exact binary forms.
  bool operator==(const Item&) const = default;
};
struct ItemCsv : CsvWrapper {
  std::vector<Item> items;
  // Empties the records together with the base's cells, as _Load appends and would otherwise
  // double them.
  void ClearCsv() override {
    CsvWrapper::ClearCsv();
    items.clear();
  }
  void _Load() override {
    // A braced list is evaluated from left to right, so cells are asked for in column order, row
    // by row. The fast form depends on that, since its cells come off a stream.
    for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row)
      items.push_back({m_csv->GetIntData(row, 0), m_csv->GetData(row, 1), m_csv->GetFloatData(row, 2)});
  }
};
// The second name holds a comma and quotes, so its text form must be quoted with the inner quotes
// doubled; the first needs more than one byte a character.
const std::vector<Item> kItems{{7, "剑", 1.5f}, {-8, "a,\"b\"", 0}};

// Line endings are mixed on purpose, and the last column has a title but no type, so it is
// dropped: four titled columns give three.
const char* const kText =
    "c,,,\n"
    "控制列,编号,名字,大小,备注\r\n"
    ",id,name,size,note\r\n"
    ",int,string,float,\r\n"
    ",free line\r\n"
    ",7,剑,1.5,x\r\n"
    "x,-8,\"a,\"\"b\"\"\",0,\r\n";

struct Csv : testing::Test {
  std::vector<std::string> lines;
  void SetUp() override {
    // The listener holds this fixture's address, so TearDown has to remove it before the fixture
    // goes.
    logged().add([this](const std::string& text, const std::string&, LogKind) { lines.push_back(text); });
  }
  void TearDown() override {
    logged().clear();
    setLogEnabled(true);
    GlobalConfig::s_bOpenFastCsvRead = false;
    CsvEx::ClearStringPool();
    CsvWrapperManager::f_OutCsvString2Type = nullptr;
  }
  bool wasLogged(const std::string& text) const {
    return std::any_of(lines.begin(), lines.end(), [&](auto& line) { return line.find(text) != line.npos; });
  }
};

// The table above as a pack carries it: column types, rows, cells; texts as places in the pool.
KerrowStream packedBody() {
  KerrowStream out;
  // Three columns of types 2 (int), 5 (string) and 1 (float), then two rows.
  for (const int32_t v : {3, 2, 5, 1, 2}) out.WriteInt(v);
  // The middle number is a place in the pool that pack() writes: 1 is 剑 and 0 is the quoted name,
  // which gives kItems again.
  for (const auto& [id, text, size] : {std::tuple(7, 1, 1.5f), {-8, 0, 0.f}}) {
    out.WriteInt(id);
    out.WriteInt(text);
    out.WriteFloat(size);
  }
  return out;
}
KerrowStream pack(const std::vector<std::pair<std::string, Bytes>>& tables) {
  KerrowStream out;
  out.WriteInt(2);
  out.WriteString("a,\"b\"");
  out.WriteString("剑");
  out.WriteInt(int32_t(tables.size()));
  // The size before each body lets a reader step over a table it has no use for, or one that fails
  // halfway.
  for (const auto& [name, body] : tables) {
    out.WriteString(name);
    out.WriteInt(int32_t(body.size()));
    out.Write(body);
  }
  return KerrowStream(out.PopBuffer());
}

}  // namespace

TEST_F(Csv, ReadsTheTextForm) {
  CsvEx csv;
  ASSERT_EQ(csv.LoadStreamByString(kText), Result::eNone);
  EXPECT_EQ(csv.GetRows(), 2);
  EXPECT_EQ(csv.GetCols(), 3);
  EXPECT_EQ(csv.GetEnglishName(), "id,name,size");
  EXPECT_EQ(csv.GetTypeName(), "int,string,float");
  EXPECT_EQ(csv.GetCsvTypeByName("size"), Type::eTypeNumber);
  EXPECT_EQ(csv.GetData(1, 1), "a,\"b\"");
  EXPECT_EQ(csv.GetIntData(1, 0), -8);
  // A cell outside the table reads as empty text, while a text that is no number throws when it is
  // asked for as one.
  EXPECT_EQ(csv.GetData(9, 9), "");
  EXPECT_EQ(csv.GetAllKeyString(), "7;-8;");
  EXPECT_EQ(csv.GetOneKeyString(0), "0_7;1_剑;2_1.5;");
  EXPECT_THROW(csv.GetFloatData(0, 1), BadData);
}

TEST_F(Csv, ReadsFunctionRows) {
  CsvEx csv;
  ASSERT_EQ(csv.LoadStreamByString("x\n控制列,一,二\n,a,b\nCLIENTTYPE,int,lua\n,f,g\n\n\n,1,2\n"), Result::eNone);
  // The row under the CLIENTTYPE row is read as functions, column by column. The blank lines after
  // it make no records, so one row is left.
  EXPECT_EQ(csv.GetFunctionByIndex(1), "g");
  EXPECT_EQ(csv.GetRows(), 1);
  EXPECT_EQ(csv.GetCsvType(1), Type::eTypeLua);
}

TEST_F(Csv, TellsWhatIsWrongWithAText) {
  // A name may come twice only if its partner repeats with it: 一/a twice is fine, but a under both
  // 一 and 三, or 一 over both a and b, is an error.
  const std::pair<const char*, Result> cases[] = {
      {"", Result::eNullStream},
      {"a,b\nc\nd\n", Result::eCSVRuleError},
      {"控制列,一\n,a\n", Result::eNullStream},
      {"x\n控制列,一\n,a\nint\n", Result::eCSVRuleError},
      {"x\n控制列,一\n,\n,int\n\n,1\n", Result::eCSVRuleError},
      {"x\n控制列,一,二,三,四\n,a,b,a,b\n,int,int,int,int\n", Result::eEnglishNameRepeat},
      {"x\n控制列,一,二,二,一\n,a,b,b,a\n,int,int,int,int\n", Result::eNone},
      {"x\n控制列,一,一\n,a,b\n,int,int\n", Result::eChineseNameRepeat},
      {"x\n控制列,一\n,a\n,int\n\n,1\n,,,\n", Result::eValueTypeError},
  };
  for (const auto& [text, result] : cases) {
    CsvEx csv;
    EXPECT_EQ(csv.LoadStreamByString(text), result) << text;
  }
  // Columns are counted without the control column: in a,b,a,b the repeated a stands in 0 and 2.
  EXPECT_TRUE(wasLogged("--第0列和第2列重复，重复的内容为：a"));
}

TEST_F(Csv, SplitsQuotedCells) {
  // The leading comma makes no cell, but a trailing one makes an empty last cell. A quote counts
  // as a delimiter only at a cell's start, so a"b stays as it is, and an unclosed quote runs to
  // the end of the line.
  const std::pair<const char*, Texts> cases[] = {
      {",1,\"a,b\",,\"x\"\"y\"", {"1", "a,b", "", "x\"y"}},
      {",a\"b,\"\",\"c\"d,", {"a\"b", "", "cd", ""}},
      {"one", {"one"}},
      {",1,,\r", {"1", "", ""}},
      {",\"open,1", {"open,1"}},
  };
  for (const auto& [line, expected] : cases) {
    Texts cells;
    EXPECT_TRUE(CsvEx::ParseLine2(line, {}, cells));
    EXPECT_EQ(cells, expected) << line;
  }
  CsvEx csv;
  Texts cells;
  const std::vector<Type> types{Type::eTypeArray, Type::eTypeObject, Type::eTypeInt};
  // Commas inside brackets don't split a cell. The {1} leaves out column 1, here the object, so
  // two of the three cells come back.
  EXPECT_TRUE(csv.ParseLine(0, {1}, types, "k,[1,[2]],{\"a\":{}},3", cells));
  EXPECT_EQ(cells, (Texts{"[1,[2]]", "3"}));
  EXPECT_FALSE(csv.ParseLine(4, {}, types, "k,[1,2", cells));
  EXPECT_TRUE(wasLogged("有错误4行0列配置错误"));
}

TEST_F(Csv, WritesTextThatReadsTheSame) {
  CsvEx csv, again;
  csv.LoadStreamByString(kText);
  Texts lines;
  csv.SaveStreamToEndString(lines);
  // The untyped note column is gone, and so are the old control cells of the records; the last
  // record is marked END instead.
  EXPECT_EQ(lines, (Texts{"c,,,", "控制列,编号,名字,大小", ",id,name,size", ",int,string,float", ",free line",
                          ",7,剑,1.5", "END,-8,\"a,\"\"b\"\"\",0"}));
  std::string text;
  for (const auto& line : lines) text += line + "\n";
  ASSERT_EQ(again.LoadStreamByString(text), Result::eNone);
  EXPECT_EQ(again.GetData(1, 1), "a,\"b\"");
  csv.SortByIndex();
  EXPECT_EQ(csv.GetIntData(0, 0), -8);
}

// Spreadsheets leave out empty cells at a row's end.
TEST_F(Csv, ShortRowsLoseNothing) {
  CsvEx csv;
  csv.LoadStreamByString("x\n控制列,一,二,三\n,a,b,c\n,int,string,string\n\n,8,y,keep\n,7,x\n,9\n");
  // Row 2 has just its key, so it must grow to take column 2. Column 3 lies past the three
  // columns, and setting it changes nothing.
  csv.SetData(2, 2, "new");
  csv.SetData(2, 3, "outside");
  csv.SortByIndex();
  Texts lines;
  csv.SaveStreamToString(lines);
  EXPECT_EQ(Texts(lines.end() - 3, lines.end()), (Texts{",7,x,", ",8,y,keep", ",9,,new"}));
}

TEST_F(Csv, TruthIsTheSameInEveryForm) {
  CsvEx csv;
  csv.LoadStreamByString("x\n控制列,一\n,a\n,string\n\n,TRUE\n,1\n,no\n");
  // Switched on before saving, so that the bytes are both written and read in the fast form.
  GlobalConfig::s_bOpenFastCsvRead = true;
  KerrowStream packed;
  csv.SaveStreamBytes(packed);
  KerrowStream in(packed.PopBuffer());
  CsvEx fast;
  fast.LoadStream(in);
  fast.SetFaseRead(&in);
  ASSERT_EQ(fast.GetRows(), 3);
  // Rows are asked for in order, as the cells come from the stream given to SetFaseRead.
  for (int32_t row = 0; row < 3; ++row) EXPECT_EQ(fast.GetBoolData(row, 0), csv.GetBoolData(row, 0)) << row;
}

// One reader for every form that a table comes in.
TEST_F(Csv, FillsTheSameRecordsFromEveryForm) {
  ItemCsv text;
  ASSERT_EQ(text.LoadByString(kText), Result::eNone);
  EXPECT_EQ(text.items, kItems);
  // A filled table doesn't take a second text: this reports no error, and the bytes saved below
  // still hold the first records.
  EXPECT_EQ(text.LoadByString("nonsense"), Result::eNone);

  // As SaveStreamBytes writes it without a pool.
  KerrowStream saved;
  text.Csv().SaveStreamBytes(saved);
  KerrowStream byHand;
  for (const int32_t v : {3, 2, 5, 1, 2}) byHand.WriteInt(v);
  for (const Item& item : kItems) {
    byHand.WriteInt(item.id);
    byHand.WriteString(item.name);
    byHand.WriteFloat(item.size);
  }
  EXPECT_EQ(saved.PopBuffer(), Bytes(byHand.GetBuffer().copy()));

  GlobalConfig::s_bOpenFastCsvRead = true;
  KerrowStream fastStream(byHand.PopBuffer());
  ItemCsv fast;
  EXPECT_EQ(fast.LoadStream(fastStream), Result::eNone);
  EXPECT_EQ(fast.items, kItems);
  // Nothing may be left over, or whatever follows a table in the same stream would be read from
  // the wrong place.
  EXPECT_EQ(fastStream.GetRest(), 0u);

  // The full form with titles, typed cells.
  GlobalConfig::s_bOpenFastCsvRead = false;
  KerrowStream full;
  for (const char* line : {"c,,", "控制列,编号,名字,大小", ",id,name,size", ",int,string,float", "end"})
    full.WriteString(line);
  // The number of records, then their cells with no control cell, although the title lines above
  // have one.
  full.WriteInt(1);
  full.WriteInt(7);
  full.WriteString("剑");
  full.WriteFloat(1.5f);
  KerrowStream fullStream(full.PopBuffer());
  ItemCsv typed;
  EXPECT_EQ(typed.LoadStream(fullStream), Result::eNone);
  EXPECT_EQ(typed.items, std::vector<Item>{kItems[0]});
  EXPECT_EQ(typed.Csv().GetObjectData(0, 0), Value(7));
}

// A newer table may have more columns than the reader knows, an older one fewer.
TEST_F(Csv, StaysInStepWithOtherColumns) {
  GlobalConfig::s_bOpenFastCsvRead = true;
  for (const bool more : {true, false}) {
    KerrowStream out;
    // ItemCsv asks for three columns. With five, the two extra cells of a row must be skipped, or
    // the second record would start inside the first; with two, the missing size reads as 0.
    const std::vector<int32_t> types = more ? std::vector{2, 5, 1, 4, 5} : std::vector{2, 5};
    out.WriteInt(int32_t(types.size()));
    for (const int32_t type : types) out.WriteInt(type);
    out.WriteInt(2);
    for (const Item& item : kItems) {
      out.WriteInt(item.id);
      out.WriteString(item.name);
      if (!more) continue;
      out.WriteFloat(item.size);
      out.WriteBool(true);
      out.WriteString("new");
    }
    KerrowStream in(out.PopBuffer());
    ItemCsv csv;
    csv.LoadStream(in);
    ASSERT_EQ(csv.items.size(), 2u);
    EXPECT_EQ(csv.items[1].name, kItems[1].name);
    EXPECT_EQ(csv.items[0].size, more ? 1.5f : 0);
  }
}

TEST_F(Csv, LoadsTablesOutOfAPack) {
  GlobalConfig::s_bOpenFastCsvRead = true;
  CsvWrapperManager manager;
  manager.AddCSVCreate(eAllCSV::eMap, "map", [] { return std::make_shared<ItemCsv>(); });
  // The id is taken already, so this is logged and the first creator stays. Had the null one
  // replaced it, no map could be made below.
  manager.AddCSVCreate(eAllCSV::eMap, "again", nullptr);
  manager.AddCSVCreate(200, "game", [] { return std::make_shared<ItemCsv>(); });
  EXPECT_TRUE(wasLogged("重复px的csv标志ID--4"));
  CsvWrapperManager::f_OutCsvString2Type = [](const std::string& name) { return name == "game" ? 200 : 100; };
  // Returns a copy of the records. Use it just for ids with a creator, since others, such as 100,
  // give a null table.
  const auto items = [&](int32_t id) { return manager.GetOrCreateCsv<ItemCsv>(id)->items; };
  const Bytes body = packedBody().PopBuffer();
  const std::vector<std::pair<std::string, Bytes>> tables{{"nobody's", {1, 2}}, {"map", body}, {"game", body}};

  KerrowStream all = pack(tables);
  EXPECT_TRUE(manager.LoadStream(all, true));
  EXPECT_EQ(items(eAllCSV::eMap), kItems);
  EXPECT_EQ(items(200), kItems);
  EXPECT_EQ(manager.GetOrCreateCsv(100), nullptr);
  // The first body is broken, yet the load succeeds, because a later table of the same name
  // replaces it.
  KerrowStream twice = pack({{"map", {1, 2}}, {"map", body}});
  EXPECT_TRUE(manager.LoadStream(twice, true));
  EXPECT_EQ(items(eAllCSV::eMap), kItems) << "the later one counts";

  manager.UnInitSingleton();
  EXPECT_FALSE(manager.LoadCsvByNames());
  KerrowStream lazy = pack(tables);
  // With false the bodies are kept unread, and tables stay empty until LoadCsvByNames asks for
  // them by name, or for all the rest without names.
  EXPECT_FALSE(manager.LoadStream(lazy, false));
  EXPECT_TRUE(items(200).empty());
  EXPECT_TRUE(manager.LoadCsvByNames({"game", "unknown", "game"}));
  EXPECT_TRUE(wasLogged("csvName unknown not find type"));
  EXPECT_EQ(items(200), kItems);
  EXPECT_TRUE(items(eAllCSV::eMap).empty());
  // The waiting map holds places in its own pack's pool. Place 1 has to give 剑 still, not "pool",
  // so the manager must bring back the pack's texts before reading.
  CsvEx::SetStringPool({"another", "pool"});  // other files may use the pool meanwhile
  EXPECT_TRUE(manager.LoadCsvByNames());
  EXPECT_EQ(items(eAllCSV::eMap), kItems);
  EXPECT_FALSE(manager.LoadCsvByNames());

  manager.UnInitSingleton();
  lazy = pack(tables);
  manager.LoadStream(lazy, false);
  EXPECT_TRUE(manager.LoadCsvByNames({"map"}));  // one of the engine's own
  EXPECT_EQ(items(eAllCSV::eMap), kItems);
  EXPECT_THROW(manager.GetorCsvTypeByString("unknown"), OutOfRange);
}

TEST_F(Csv, ATableMayAskForAnotherWhileItIsMade) {
  CsvWrapperManager manager;
  manager.AddCSVCreate(1, "resinfo", [] { return std::make_shared<ItemCsv>(); });
  // This creator calls back into the manager, which must therefore stand the adding of table 1
  // while table 4 is still being made.
  manager.AddCSVCreate(4, "map", [&] { return manager.GetOrCreateCsv(1) ? std::make_shared<ItemCsv>() : nullptr; });
  EXPECT_NE(manager.GetOrCreateCsv(4), nullptr);
  EXPECT_EQ(manager.GetOrCreateCsv(4), manager.GetorCreateCsvByString("map"));
}

// One bad table fails alone; a broken pack throws. Nothing reads outside.
TEST_F(Csv, SurvivesDamagedPacks) {
  GlobalConfig::s_bOpenFastCsvRead = true;
  CsvWrapperManager manager;
  manager.AddCSVCreate(1, "resinfo", [] { return std::make_shared<ItemCsv>(); });
  manager.AddCSVCreate(4, "map", [] { return std::make_shared<ItemCsv>(); });
  const Bytes good = packedBody().PopBuffer();
  // Two bytes short, so the last float of the last row is incomplete.
  KerrowStream cut = pack({{"resinfo", Bytes(good.begin(), good.end() - 2)}});
  manager.LoadStream(cut, true);
  EXPECT_TRUE(wasLogged("table \"resinfo\": 行列数据不对称"));
  setLogEnabled(false);
  // Three kinds of damage at each byte: 0x00 cuts the body off there, while 0x7F and 0xFF
  // overwrite the byte and keep the length. The good map after it must load each time.
  for (size_t at = 0; at < good.size(); ++at)
    for (const uint8_t value : {0x00, 0x7F, 0xFF}) {
      Bytes bad = good;
      bad[at] = value;
      bad.resize(value ? bad.size() : at);
      KerrowStream in = pack({{"resinfo", bad}, {"map", good}});
      EXPECT_TRUE(manager.LoadStream(in, true));
      EXPECT_EQ(manager.GetOrCreateCsv<ItemCsv>(4)->items, kItems);
    }
  const Bytes whole = pack({{"resinfo", good}}).PopBuffer();
  // Here the pack itself ends early, at each possible length, so there is no next table to go on
  // with and the load throws.
  for (size_t size = 0; size < whole.size(); ++size) {
    KerrowStream in(Bytes(whole.begin(), whole.begin() + ptrdiff_t(size)));
    EXPECT_THROW(manager.LoadStream(in, true), OutOfRanceError) << size;
  }
}

TEST_F(Csv, FindsNeighbouringKeys) {
  ItemCsv csv;
  csv.LoadByString("x\n控制列,一,二,三\n,a,b,c\n,int,string,float\n\n,10,,1\n,11,,1\n,12,,1\n");
  // Neighbours wrap around: after the last key, 12, comes the first, 10, and the other way round.
  // A key that isn't there gives 0.
  EXPECT_EQ(csv.GetNextKey(12), 10u);
  EXPECT_EQ(csv.GetPreKey(10), 12u);
  EXPECT_EQ(csv.GetNextKey(10), 11u);
  EXPECT_EQ(csv.GetNextKey(5), 0u);
}
