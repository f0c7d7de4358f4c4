// CsvHelper: configuration tables outside the running game: as text files, in the binary form, and packed into the one
// file that the client loads.
//
//   CsvEx table = *CsvHelper::LoadCsvEx("config/csv/map.csv");
//   CsvHelper::SaveCsvData(table, path, true, true);
//
// Text files are GBK or UTF-8. A file that can't be read or written throws IoError; a failed save leaves the old file.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/tables/CsvWrapper.h"
#include "platform/io/file.h"
#include "tools/tables/CsvExForEditor.h"

namespace client {

class CsvHelper {
 public:
  static inline const std::string DefaultEncoding = "gbk";

  // --- Where the engine's tables lie

  // The root of GetEditorCsvPath; at first the installation's data.
  static std::string path();
  static void setPath(const std::string& path) { s_path = path; }
  // "" for a number or a name without a place.
  static std::string GetEditorCsvPath(int32_t e, bool bRelative);
  static std::string GetEditorCsvPathByName(std::string_view e);
  static int32_t GetEditorCsvTypeByName(std::string_view e);

  // --- Text files

  // "gbk", "utf-8", "utf-16le" or "utf-16be". The file stays where it was read.
  static std::string GetEncoding(FileStream& file);
  static bool IsUTF8Bytes(ByteView bytes);

  // As GBK, and in the encoding that the file seems to have; a byte-order mark counts in both. What is wrong in a table
  // ends it there.
  static std::unique_ptr<CsvEx> LoadCsv(const std::string& path);
  static std::unique_ptr<CsvEx> LoadCsvEx(const std::string& path);

  // In GBK, or in UTF-8 with its mark. `sort`: by the first column if that holds whole numbers.
  static void SaveCsvData(CsvEx& csv, const std::string& path, bool bConvertUtf8, bool sort);
  static void SaveCsvData(CsvExForEditor& csv, const std::string& path, const std::string& encoding, bool sort);
  // The last row marked "END".
  static void SaveCsvEndData(CsvEx& csv, const std::string& path, bool bConvertUtf8, bool sort);
  // A missing file is left alone.
  static void ConvertGBK2Utf8(const std::string& path);

  // --- The binary form

  static void GetCsvData(CsvWrapper& cw, Bytes& btout);
  static void ChangeToLess(ByteView bt, const std::string& fileName, Bytes& btout);
  // The table pack of these text files, each called like its file.
  static void ChangeAllCsvToLess(KerrowStream& ls, const std::vector<std::string>& fileInfos);

  // An empty shader table for installations that have none.
  static void CheckOrCreateCorvaShaderCsvByteFile();

 private:
  static inline std::string s_path;
};

}  // namespace client
