/*
 * Moves tables between text files, the binary form and a pack of many tables. Reading takes the
 * bytes through textOf, where a byte-order mark overrules the given encoding, and parses the
 * result; saving gathers the lines and converts the whole text at once before it replaces the
 * file. The pack takes two passes, because its pool of texts is written ahead of the tables.
 * During the second pass the pool's dictionary is state that CsvEx tables share.
 */
#include "tools/tables/CsvHelper.h"

#include <algorithm>
#include <bit>

#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "resources/tables/AllResinfo_Csv.h"

namespace client {

// --- Where the engine's tables lie

std::string CsvHelper::path() { return s_path.empty() ? dataFolder() : s_path; }

std::string CsvHelper::GetEditorCsvPath(int32_t e, bool bRelative) {
  static constexpr std::string_view files[] = {
      "enginecsv/resinfo",
      "animation",
      "displayconfig",
      "map",
      "photostage",
      "enginecsv/objectanimationresid",
      "enginecsv/resourcereleaseship",
      "virtualpoint",
      "enginecsv/shaderindex",
      "posteffect",
      "uiinfo",
      "floatstring",
      "featureinfo",
      "elementinfo",
      "cutsceneinfo",
      "scene2dinfo",
  };
  // Numbers start at 1, so 4 gives files[3], "map". The order of the list is the numbering: a new
  // entry belongs at the end, or later numbers change their file. path() is joined without a
  // separator.
  if (e < 1 || size_t(e) > std::size(files)) return "";
  return (bRelative ? "" : path()) + ProjectVx::Project() + "/config/csv/" + std::string(files[e - 1]) + ".csv";
}

std::string CsvHelper::GetEditorCsvPathByName(std::string_view e) {
  static constexpr std::pair<std::string_view, std::string_view> places[] = {
      {"resinfo", "enginecsv/"},
      {"objectanimationresid", "enginecsv/"},
      {"resourcereleaseship", "enginecsv/"},
      {"shaderindex", "enginecsv/"},
      {"posteffect", "posteffect.csv"},
      {"animation", ""},
      {"displayconfig", ""},
      {"map", ""},
      {"photostage", ""},
      {"soundinfo", ""},
      {"virtualpoint", ""},
      {"uiinfo", ""},
      {"floatstring", ""},
      {"featureinfo", ""},
      {"cutscene", ""},
  };
  // Apart from "posteffect", which gives a whole file name, a known name gives just the folder:
  // "map" ends in "/config/csv/". path() is not put in front.
  for (const auto& [name, place] : places)
    if (name == e) return ProjectVx::Project() + "/config/csv/" + std::string(place);
  return "";
}

int32_t CsvHelper::GetEditorCsvTypeByName(std::string_view e) {
  if (e == "resinfo") return eAllCSV::eResinfo;
  if (e == "objectanimationresid") return eAllCSV::eObjectAnimationResID;
  if (e == "resourcereleaseship") return eAllCSV::eResourceReleaseship;
  // Unknown names end here too, so this result doesn't prove that the name was known.
  return eAllCSV::eVirtualPoint;
}

// --- Text files

std::string CsvHelper::GetEncoding(FileStream& file) {
  // Also makes sure that the three bytes compared below exist.
  if (file.size() <= 4) return "gbk";
  const int64_t before = file.position();
  Bytes bytes(size_t(file.size()));
  file.seek(0);
  file.readExactly(bytes.data(), bytes.size());
  file.seek(before);
  // The third byte counts as well. A little-endian mark before anything but 0x41 ends as "gbk",
  // since 0xFF can't begin a UTF-8 character; textOf still reads such a file as UTF-16, because it
  // looks at the mark itself.
  if (bytes[0] == 0xFE && bytes[1] == 0xFF && bytes[2] == 0) return "utf-16be";
  if (bytes[0] == 0xFF && bytes[1] == 0xFE && bytes[2] == 0x41) return "utf-16le";
  return ByteView(bytes).text().starts_with("\uFEFF") || IsUTF8Bytes(bytes) ? "utf-8" : "gbk";
}

// Counts down the bytes that a character still needs. 0xE5 has three leading ones, so two bytes of
// the form 10xxxxxx must follow. One leading one is a stray follower and fails, as does a
// character cut off at the end. Plain ASCII passes, and so do no bytes at all.
bool CsvHelper::IsUTF8Bytes(ByteView bytes) {
  int left = 0;  // of a character that has begun
  for (const uint8_t byte : bytes) {
    if (left > 0) {
      if ((byte & 0xC0) != 0x80) return false;
      --left;
    } else if (byte & 0x80) {
      const int length = std::countl_one(byte);
      if (length == 1 || length > 6) return false;
      left = length - 1;
    }
  }
  return left == 0;
}

namespace {

// Without its byte-order mark, which counts more than `encoding`.
std::string textOf(ByteView bytes, const std::string& encoding) {
  const auto startsWith = [&](std::initializer_list<uint8_t> mark) {
    return bytes.size() >= mark.size() && std::equal(mark.begin(), mark.end(), bytes.begin());
  };
  if (startsWith({0xEF, 0xBB, 0xBF})) return fromEncoding(bytes.subspan(3), "utf-8");
  if (startsWith({0xFF, 0xFE})) return fromEncoding(bytes.subspan(2), "utf-16le");
  if (startsWith({0xFE, 0xFF})) return fromEncoding(bytes.subspan(2), "utf-16be");
  return fromEncoding(bytes, encoding);
}

// The result is never null: after a failure it holds what was read up to there. The error code is
// not passed on, so callers see a failed load only as a short or empty table.
std::unique_ptr<CsvEx> tableOf(const std::string& text) {
  auto csv = std::make_unique<CsvEx>();
  try {
    csv->LoadStreamByString(text);
  } catch (const std::exception& e) {
    logWarning(e.what());
  }
  return csv;
}

void save(CsvEx& csv, const std::string& path, const std::string& encoding, bool sort, bool end) {
  const eCsvValueType first = csv.GetCsvType(0);
  // Sorts the caller's table itself, not a copy, so its rows stay in the new order after the save.
  if (sort && (first == eCsvValueType::eTypeInt || first == eCsvValueType::eTypeUint)) csv.SortByIndex();
  CsvEx::Texts lines;
  end ? csv.SaveStreamToEndString(lines) : csv.SaveStreamToString(lines);
  std::string text = encoding.starts_with("utf-") ? "\uFEFF" : "";
  for (const std::string& line : lines) text += line + "\n";
  replaceFile(path, toEncoding(text, encoding));
}

std::string encodingFor(bool utf8) { return utf8 ? "utf-8" : CsvHelper::DefaultEncoding; }

}  // namespace

std::unique_ptr<CsvEx> CsvHelper::LoadCsv(const std::string& path) {
  return tableOf(textOf(readFile(path), DefaultEncoding));
}

std::unique_ptr<CsvEx> CsvHelper::LoadCsvEx(const std::string& path) {
  // This stream serves only the guess at the encoding; readFile takes the contents by path.
  FileStream file(path, FileStream::Read);
  return tableOf(textOf(readFile(path), GetEncoding(file)));
}

void CsvHelper::SaveCsvData(CsvEx& csv, const std::string& path, bool bConvertUtf8, bool sort) {
  save(csv, path, encodingFor(bConvertUtf8), sort, false);
}
void CsvHelper::SaveCsvData(CsvExForEditor& csv, const std::string& path, const std::string& encoding, bool sort) {
  save(csv, path, encoding, sort, false);
}
void CsvHelper::SaveCsvEndData(CsvEx& csv, const std::string& path, bool bConvertUtf8, bool sort) {
  save(csv, path, encodingFor(bConvertUtf8), sort, true);
}

void CsvHelper::ConvertGBK2Utf8(const std::string& path) {
  // A second run keeps the text: the mark from the first makes textOf read UTF-8, and textOf drops
  // it before the new one is put in front.
  if (fileExists(path)) replaceFile(path, toEncoding("\uFEFF" + textOf(readFile(path), DefaultEncoding), "utf-8"));
}

// --- The binary form

void CsvHelper::GetCsvData(CsvWrapper& cw, Bytes& btout) {
  KerrowStream out;
  cw.Csv().SaveStreamBytes(out, cw.mapSkipStrPool());
  btout = out.PopBuffer();
}

void CsvHelper::ChangeToLess(ByteView bt, const std::string& fileName, Bytes& btout) {
  // Null data gives an empty result. If the load throws, btout keeps its old contents, because it
  // is assigned last.
  if (!bt.data()) return btout.clear();
  CsvEx csv;
  csv.FileName = fileName;
  csv.LoadStreamByString(textOf(bt, "utf-8"));
  KerrowStream out;
  csv.SaveStreamBytes(out);
  btout = out.PopBuffer();
}

void CsvHelper::ChangeAllCsvToLess(KerrowStream& ls, const std::vector<std::string>& fileInfos) {
  struct Table {
    std::string name;
    CsvEx csv;
    CsvEx::Columns apart;  // whose readers expect the texts in the table itself
  };
  // The first pass loads the tables and gives each distinct text its place in the pool. Cells "a",
  // "b", "a" make the pool {a, b} with places 0 and 1.
  std::vector<Table> tables;
  CsvEx::Texts pool;
  std::unordered_map<std::string, int32_t> places;
  for (const std::string& file : fileInfos) {
    Table& table = tables.emplace_back();
    table.name = fileName(file).substr(0, fileName(file).rfind('.'));
    std::string text;
    try {
      FileStream stream(file, FileStream::Read);
      text = textOf(readFile(file), GetEncoding(stream));
    } catch (const std::exception& e) {
      throw IoError("在处理表" + fileName(file) + "时出现不可预知的错误" + e.what());
    }
    table.csv.FileName = table.name;
    table.csv.m_bCombineStr = true;
    table.csv.LoadStreamByString(text);
    if (table.name == "resinfo") table.apart = AllResinfo_Csv().mapSkipStrPool();
    for (int32_t col = 0; col < table.csv.GetCols(); ++col) {
      const eCsvValueType type = table.csv.GetCsvType(col);
      // Relies on the order of the enum from eTypeString to eTypeObject. Columns in `apart` stay
      // out of the pool and are named again to SaveStreamBytes below; both must use the same set.
      if (type < eCsvValueType::eTypeString || type > eCsvValueType::eTypeObject || table.apart.count(col)) continue;
      for (int32_t row = 0; row < table.csv.GetRows(); ++row) {
        const std::string cell = table.csv.GetData(row, col);
        // For a text already present emplace changes nothing, so its first place stands and the
        // pool doesn't grow.
        if (places.emplace(cell, int32_t(pool.size())).second) pool.push_back(cell);
      }
    }
  }

  ls.WriteInt(int32_t(pool.size()));
  for (const std::string& text : pool) ls.WriteString(text);
  ls.WriteInt(int32_t(tables.size()));
  CsvEx::SetStringDic(std::move(places));
  // Empties the shared dictionary on the way out even if a save throws; otherwise later tables
  // would meet the places of this pack.
  struct Clear {
    ~Clear() { CsvEx::ClearStringPool(); }
  } clear;
  for (Table& table : tables) {
    KerrowStream body;
    table.csv.SaveStreamBytes(body, table.apart);
    ls.WriteString(table.name);
    ls.WriteBytes(body);
  }
}

void CsvHelper::CheckOrCreateCorvaShaderCsvByteFile() {
  const std::string file = assetsFolder() + "/bytes/allshaderes.bytes";
  // Writes a single zero byte, and only where no file exists, so a real table is not overwritten.
  if (!fileExists(file)) replaceFile(file, Bytes{0});
}

}  // namespace client
