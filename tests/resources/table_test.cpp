/*
 * Runs the resource table through real files: rows are written into a compressed table file, a
 * LoadProcess reads it over several frames, and the tests then ask the managers what arrived. They
 * also cover files with unknown parts, cut or altered files, a reload in place, the giving out of
 * ids, the order of needs and a second file that serves tables on demand.
 */
#include "core/config/DataConfig.h"
#include "core/tables/ShaderindexCsv.h"
#include "resources/types/ResinfoResource.h"
#include "tests/resources/resource_world.h"

using namespace client;

namespace {

// n is what the table announces; two entries follow whatever it is, so just 2 is consistent.
Bytes orders(int32_t n) {
  KerrowStream out;
  out.WriteInt(n);
  for (int32_t i = 0; i < 2; ++i) {
    out.WriteString("Fader");
    out.WriteInt(i);
  }
  return out.PopBuffer();
}

TEST_F(ResourceWorld, TheTableIsReadWithWhatStandsBesideIt) {
  // The table shares this row, so the MD5 set after adding still reaches the file.
  add(2000, atOnce, "text")->m_MD5 = "0123ABCD";
  const auto addRow = [&](const char* name, const char* url, eResType type, int32_t id) {
    table.AddRes(std::make_shared<ResInfo>(name, url, 3, type, 7, id));
  };
  addRow("icon", "ui/", eResType::eTex, 2001);
  addRow("evil", "../../", eResType::eTex, 2002);
  addRow("mountain", "x/", eResType::eTerrain, 2003);  // a type that the table has no word for
  writeTable({{"a later version's", ByteView("anything").copy()}, {"executionorder", orders(2)}, {"map", Bytes(9)}});
  LoadProcess process;
  process.QuestResFileDown("");
  EXPECT_FALSE(process.m_bDone);
  ASSERT_TRUE(framesUntil([&] { return process.GetPercent(), process.m_bDone; }));

  EXPECT_EQ(resources.GetResInfo(2000)->m_MD5, "0123ABCD");
  EXPECT_EQ(resources.GetResourceSize(2000), 4);
  EXPECT_EQ(resources.GetResourceType(2001), eResType::eUITex);
  EXPECT_EQ(resources.GetResInfo(2002), nullptr);
  EXPECT_EQ(resources.GetResInfo(2003), nullptr);
  EXPECT_EQ(resources.GetResourceName(2003), "nullres");
  // 55 has no row but is lent one, the same at each request; 61 has none either and gets nothing.
  const ResInfoPtr lent = resources.GetResInfo(55);
  EXPECT_EQ(lent->name(), "dynamic55");
  EXPECT_EQ(resources.GetResInfo(55), lent);
  EXPECT_EQ(resources.GetResInfo(61), nullptr);

  EXPECT_TRUE(resources.HasResource(2003));  // nobody knows better
  GlobalConfig::s_bHasExtraPack = true;
  EXPECT_TRUE(resources.HasResource(2000));
  EXPECT_FALSE(resources.HasResource(2003));
  GlobalConfig::s_bHasExtraPack = false;

  // An update brings it anew.
  const auto& base = resources.GetManager(eResType::eResInfo);
  const auto loaded = static_cast<ResInfoResourceManager*>(base)->GetBaseResource();
  table.RemoveRes(*table.GetResInfo(2000));
  addRow("new", "x/", atOnce, 2004);
  writeTable();
  ResInfo file("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1);
  const auto bytes = [&] { return std::make_shared<KerrowStream>(readFile(file.GetFullPath())); };
  loaded->SetStream(bytes());
  EXPECT_TRUE(loaded->LoadCustom());  // what is there stays
  EXPECT_TRUE(resources.GetResInfo(2000));
  // The file on disk already lacks 2000 and has 2004, but a loaded table is not replaced without
  // this. It is switched off again afterwards.
  loaded->SetForceReload(true);
  loaded->SetStream(bytes());
  EXPECT_TRUE(loaded->LoadCustom());
  loaded->SetForceReload(false);
  EXPECT_FALSE(resources.GetResInfo(2000));
  EXPECT_TRUE(resources.GetResInfo(2004));
}

TEST_F(ResourceWorld, ColumnsThatNobodyReadsDoNotHarmTheNextTable) {
  KerrowStream out;
  const auto numbers = [&](std::initializer_list<int32_t> all) {
    for (const int32_t one : all) out.WriteInt(one);
  };
  // First come the texts that the tables share, which rows then name by index: Water is 0, Fire is
  // 1.
  out.WriteInt(2);
  for (const char* text : {"Water", "Fire"}) out.WriteString(text);
  out.WriteInt(2);
  out.WriteString("shaderindex");
  numbers({0, 6, 5, 2, 2, 5, 5, 2});  // the length may be anything; six columns, of which four are known
  // Two rows of six numbers. The second one starts with text 1 and id 8, hence "Fire" for 8 below.
  numbers({2, 0, 7, 0, 0, 1, -1, 1, 8, 0, 0, 1, -1});
  // This name stands right behind the last column of the shaders. If their two unknown columns
  // were not skipped, it would be looked for in the wrong place.
  out.WriteString("resinfo");
  numbers({0, 2, 2, 5, 1, 2000, 1});
  ResinfoResource file(std::make_shared<ResInfo>("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1));
  file.SetStream(std::make_shared<KerrowStream>(UtilCompress::CompressInZlib(out.GetBuffer())));
  ASSERT_TRUE(file.LoadCustom());
  EXPECT_TRUE(file.GetCsv()->IsLoaded());
  EXPECT_EQ(tables.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex)->ShaderIDtoName(8), "Fire");
}

TEST_F(ResourceWorld, ADamagedTableFailsAndCanBeLoadedAgain) {
  add(2000, atOnce, "text");
  writeTable();
  ResInfo file("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1);
  const std::string path = file.GetFullPath();
  // The damage is done to the unpacked bytes, which are then packed again, so that it reaches the
  // parser instead of failing in the decompression.
  const Bytes good = readFile(path), plain = UtilCompress::UncompressZlib(good);
  LoadProcess process;
  const auto tryWith = [&](ByteView content) {
    replaceFile(path, content);
    process.ResetLoadProcess();
    process.QuestResFileDown("");
    EXPECT_TRUE(framesUntil([&] { return process.GetPercent(), process.IsOver(); }));
    return process.m_bDone;
  };
  deleteFile(path);
  process.QuestResFileDown("");
  EXPECT_TRUE(framesUntil([&] { return process.GetPercent(), process.IsOver(); }));
  EXPECT_FALSE(process.m_bDone);
  // Cut anywhere, or with a count or a length that promises more than there is.
  for (size_t size = 1; size < plain.size(); size += 7)
    EXPECT_FALSE(tryWith(UtilCompress::CompressInZlib(ByteView(plain).first(size)))) << size;
  // Four bytes of 0x7F make 2139062143 as an int, in either byte order. Stepping by 5 shifts the
  // position against the fields. The result is not checked, since the bytes may also hit a plain
  // value; the try just has to end.
  for (size_t at = 0; at + 4 <= plain.size(); at += 5) {
    Bytes wrong = plain;
    std::fill_n(wrong.begin() + ptrdiff_t(at), 4, uint8_t(0x7F));
    tryWith(UtilCompress::CompressInZlib(wrong));
  }
  EXPECT_TRUE(tryWith(good));
  EXPECT_TRUE(resources.GetResInfo(2000));
}

TEST_F(ResourceWorld, NumbersComeInRangesByType) {
  table.ClearCsv();
  for (const int32_t id : {20000001, 20000002})
    table.AddRes(std::make_shared<ResInfo>("m" + std::to_string(id), "", 1, slices, 0, id));
  // One above the highest model. Bones have no row yet and start at the first number of their
  // range, and eXlsxList gets 0 instead of a number.
  EXPECT_EQ(table.GenResID(eResType::eModel), 20000003);
  EXPECT_EQ(table.GenResID(eResType::eBone), 75000001);
  EXPECT_EQ(table.GenResID(eResType::eXlsxList), 0);
  EXPECT_EQ(table.EditorGenResID(eResType::eTex), 40000001);
  // The number just given to eTex counts although no row was added, and both kinds draw from one
  // range.
  EXPECT_EQ(table.EditorGenResID(eResType::eUITex), 40000002);
  EXPECT_TRUE(AllResinfo_Csv::CheckIdInCorrectRange(eResType::eTex, 999));
  EXPECT_TRUE(AllResinfo_Csv::CheckIdInCorrectRange(eResType::eTex, 49999999));
  EXPECT_FALSE(AllResinfo_Csv::CheckIdInCorrectRange(eResType::eTex, 50000000));
  EXPECT_FALSE(AllResinfo_Csv::CheckIdInCorrectRange(eResType::eFont, 5000));
  // Its name stands in one row and its number in another: both go.
  table.AddRes(std::make_shared<ResInfo>("m20000001", "", 1, slices, 0, 20000002));
  EXPECT_EQ(table.GetAll().size(), 1u);
}

TEST_F(ResourceWorld, NeedsStandInTheOrderOfTheirKinds) {
  RESOURCERELATIONSHIP row;
  row.SetIdColData(RESOURCERELATIONSHIP::CheckID("MaterialRes"), "88");
  row.SetIdColData(RESOURCERELATIONSHIP::CheckID("TexRes"), "77_");
  row.SetIdColData(RESOURCERELATIONSHIP::CheckID("MeshRes"), "12_13_12");
  row.m_perfResId = 5;
  needs.AddRelationship(std::make_shared<RESOURCERELATIONSHIP>(row));
  loadTable();
  const auto read = tables.GetOrCreateCsv<ResourceRelationshipCsv>(eAllCSV::eResourceReleaseship);
  // Columns are read as mesh, texture, material, not in the order they were set. Repeats stay, and
  // the empty end of "77_" becomes 0.
  EXPECT_EQ(read->GetNeedResource(5), (std::vector<int32_t>{12, 13, 12, 77, 0, 88}));
  EXPECT_FALSE(read->GetRelationship(6));
  row.Dedup();
  EXPECT_EQ(row.GetIdColData(0), "12_13");
}

TEST_F(ResourceWorld, TheTablePackServesTablesWhenTheyAreNeeded) {
  ShaderindexCsv shaders;
  shaders.ReCreateCSVTitle();
  shaders.AddShaderCSV(std::make_shared<SHADERIND>(SHADERIND{"Water", 7, 0, "w"}));
  const auto row = std::make_shared<ResInfo>("csv", "bytes/", 1, eResType::eCsvList, 0, DataConfig::s_CsvDataID);
  table.AddRes(row);
  // The pack has the same format as the table file, with one table in it. shaders is just its
  // source: the lookup at the end asks the manager's own ShaderindexCsv, so 7 has to come through
  // the file.
  replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), WriteResinfoFile({{"shaderindex", &shaders}}));
  loadTable();
  bool loaded = false;
  load(DataConfig::s_CsvDataID, [&](const ResourcePtr&) { loaded = true; });
  ASSERT_TRUE(framesUntil([&] { return loaded; }));
  frames(2);
  EXPECT_TRUE(tables.LoadCsvByNames());
  EXPECT_TRUE(tables.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex)->GetShaderCSV(7));
}

}  // namespace
