#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "shelf/tools/EditorPaths.h"
#include "tools/tables/CsvHelper.h"

using namespace client;
using Result = eCsvErrorInfo;

namespace {

struct Tables : testing::Test {
  const std::string folder = temporaryFolder() + "/tables" + std::to_string(getpid());
  void SetUp() override { emptyFolder(folder); }
  void TearDown() override { deleteFolder(folder); }
  std::string write(const std::string& name, ByteView bytes) {
    replaceFile(joinPath(folder, name), bytes);
    return joinPath(folder, name);
  }
};

const std::string kItems =
    "what players carry\n"
    "all of it\n"
    "控制列,编号,名字,备注\n"
    "CLIENT,id,name,\n"
    ",int,string,\n"
    "SERVER,id,item_name,note\n"
    ",9,\"剑, 长\",x\n"
    "END,-3,盾,\n";

std::vector<std::string> words(ByteView bytes) {
  KerrowStream in = KerrowStream::Over(bytes);
  return CsvEx::ReadStringPool(in);
}

}  // namespace

TEST_F(Tables, EncodingsAreRecognised) {
  const std::tuple<std::string, const char*, bool> cases[] = {
      {"abcd", "gbk", true},
      {"abcde", "utf-8", true},
      {"abc名", "utf-8", true},
      {"\uFEFFabc\xE5", "utf-8", false},  // its mark counts more
      {"abcde\xE5\x90", "gbk", false},    // ends within a character
      {"abcde\xFE\x80\x80\x80\x80\x80\x80", "gbk", false},
      {"\xFE\xFF\0a\0b", "gbk", false},  // cut by the zero byte: too short to tell
      {std::string("\xFE\xFF\0a\0b", 6), "utf-16be", false},
      {std::string("\xFF\xFE\x41\0b\0", 6), "utf-16le", false},
  };
  for (const auto& [text, encoding, utf8] : cases) {
    FileStream file(write("text", text), FileStream::Read);
    EXPECT_EQ(CsvHelper::GetEncoding(file), encoding) << text;
    EXPECT_EQ(file.position(), 0);
    EXPECT_EQ(CsvHelper::IsUTF8Bytes(text), utf8) << text;
  }
}

TEST_F(Tables, TheDesignersFormKeepsAllItsTitles) {
  CsvExForEditor csv;
  ASSERT_EQ(csv.LoadStreamByString(kItems), Result::eNone);
  EXPECT_EQ(csv.GetCols(), 3);  // those without a type too
  EXPECT_EQ(csv.GetServerNameByIndex(1), "item_name");
  EXPECT_EQ(csv.GetData(0, 1), "剑, 长");
  CsvEx::Texts lines;
  csv.SaveStreamToString(lines);
  EXPECT_EQ(join(lines, "\n") + "\n", kItems);
  csv.ForceReload();
  EXPECT_EQ(csv.GetServerNameByIndex(1), "");

  const std::pair<const char*, Result> cases[] = {
      {"", Result::eNullStream},
      {"x\ny\n", Result::eCSVRuleError},
      {"x\n控制列,一\n,a\n", Result::eNullStream},
      {"x\n控制列,一\n,a\n,int\nSERVER,a\n", Result::eNone},
      {"x\n控制列,一\n,a\n,int\n,a\n,1\n,\n,2\n", Result::eValueTypeError},
  };
  for (const auto& [text, result] : cases) EXPECT_EQ(CsvExForEditor().LoadStreamByString(text), result) << text;
  EXPECT_THROW(CsvExForEditor().LoadStreamByString(kItems.substr(kItems.find("控"))), BadData);
  EXPECT_THROW(CsvExForEditor().LoadStreamByString("x\n控制列,一\n,a,b\n,int,int\n,a,b\n"), BadData);
}

TEST_F(Tables, SavesReadBackAndFailedSavesKeepTheFile) {
  const std::string path = write("items.csv", kItems);
  const auto csv = CsvHelper::LoadCsvEx(path);
  CsvHelper::SaveCsvData(*csv, path, false, true);
  EXPECT_FALSE(CsvHelper::IsUTF8Bytes(readFile(path)));
  EXPECT_EQ(CsvHelper::LoadCsv(path)->GetData(0, 1), "盾");  // sorted

  CsvHelper::ConvertGBK2Utf8(path);
  EXPECT_EQ(CsvHelper::LoadCsv(path)->GetData(1, 1), "剑, 长");

  const Bytes before = readFile(path);
  csv->SetData(0, 0, "no number");
  EXPECT_THROW(CsvHelper::SaveCsvEndData(*csv, path, true, true), BadData);
  EXPECT_EQ(readFile(path), before);
}

TEST_F(Tables, ThePackHoldsEveryTextOnce) {
  KerrowStream empty;
  CsvHelper::ChangeAllCsvToLess(empty, {});
  EXPECT_EQ(Bytes(empty.GetBuffer().begin(), empty.GetBuffer().end()), Bytes(8));

  const auto table = [](const std::string& types, const std::string& rows) {
    return "x\n控制列,一,二,三,四,五,六,七,八,九\n,a,b,c,d,e,f,g,h,i\n," + types + "\n\n" + rows;
  };
  const std::string paths[] = {
      write("displayconfig.csv", toGbk(table("string,int,string,int,int,int,int,int,int", ",剑,1,盾,1,1,1,1,1,1\n"))),
      write("resinfo.csv",
            table("int,string,int,int,string,string,int,string,string", ",15,盾,1,1,errorres/,tex,0,0123ABCD,\n")),
  };
  KerrowStream pack;
  CsvHelper::ChangeAllCsvToLess(pack, {paths[0], paths[1]});
  EXPECT_EQ(words(pack.GetBuffer()), (std::vector<std::string>{"剑", "盾", "errorres/", "tex", ""}));

  // As the client reads it.
  ResType::Init();
  CsvWrapperManager manager;
  manager.AddCSVCreate(eAllCSV::eResinfo, "resinfo", AllResinfo_Csv::CreateCSV);
  GlobalConfig::s_bOpenFastCsvRead = true;
  KerrowStream in(pack.PopBuffer());
  EXPECT_TRUE(manager.LoadStream(in, true));
  GlobalConfig::s_bOpenFastCsvRead = false;
  const ResInfoPtr row = manager.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->GetResInfo(15);
  ASSERT_TRUE(row);
  EXPECT_EQ(row->m_OrgName + " " + row->m_Url + " " + row->m_ExtString, "盾 errorres/ ");

  EXPECT_THROW(CsvHelper::ChangeAllCsvToLess(pack, {folder + "/missing.csv"}), IoError);
}

TEST_F(Tables, PlacesOfFiles) {
  const std::pair<std::string, const char*> cases[] = {
      {CsvHelper::GetEditorCsvPath(eAllCSV::eDisplay, true), "/config/csv/displayconfig.csv"},
      {CsvHelper::GetEditorCsvPath(eAllCSV::eScene2DInfo, true), "/config/csv/scene2dinfo.csv"},
      {CsvHelper::GetEditorCsvPath(eAllCSV::eCoreEnd, true), ""},
      {CsvHelper::GetEditorCsvPathByName("posteffect"), "/config/csv/posteffect.csv"},
      {CsvHelper::GetEditorCsvPathByName("shaderindex"), "/config/csv/enginecsv/"},
      {BytesHelper::GetEditorBytesPath("csv", true), "/Editordata/bytes/csv.bytes"},
      {TextHelper::GetEditorTextPath("ElementSceneConfig2D", true), "/EditorData/Element/SceneConfig2D.txt"},
      {ErrorResHelper::GetEditorResPath("defaulttex", false), "/varneldata/errorres/defaulttex.png"},
      {ErrorResHelper::GetEditorResPath("other", false), ""},
  };
  for (const auto& [path, end] : cases) EXPECT_TRUE(path.ends_with(end) && (*end || path.empty())) << path;
  EXPECT_EQ(CsvHelper::GetEditorCsvTypeByName("shaderindex"), 8);
}
