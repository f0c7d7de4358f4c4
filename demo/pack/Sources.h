// Sources: the folders that a world is packed from. A file of an earlier folder takes the place of one with the same
// path in a later one.
//
// What is wrong in a source is told with its file and line: "content/resources.csv:12: there is no type \"txe\"".
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "core/tables/CsvEx.h"
#include "platform/base/error.h"

namespace client {

struct SourceError : Error {
  SourceError(const std::string& file, int line, const std::string& what)
      : Error(file + (line > 0 ? ":" + std::to_string(line) : "") + ": " + what) {}
};

// Whatever goes wrong in `work` is told as a fault of this source.
template <class F>
auto Blaming(const std::string& source, const F& work) {
  try {
    return work();
  } catch (const SourceError&) {
    throw;
  } catch (const std::exception& e) {
    throw SourceError(source, 0, e.what());
  }
}

class Sources {
 public:
  explicit Sources(std::vector<std::string> folders) : folders_(std::move(folders)) {}

  // The path of the file or folder; "" when there is none.
  std::string find(const std::string& name) const;
  // False for a path of one of the folders whose place an earlier folder takes.
  bool gives(const std::string& path) const;
  // Of all files below a folder, sorted, as find() takes them.
  std::vector<std::string> list(const std::string& folder) const;

 private:
  std::vector<std::string> folders_;
};

// A configuration table in its text form, whose rows are known to be complete and numbers to be numbers.
struct SourceTable {
  explicit SourceTable(const std::string& file);
  SourceError wrong(int32_t row, const std::string& what) const { return {file, lines[size_t(row)], what}; }

  std::string file;
  std::string text;  // up to the end of its last row, in UTF-8
  CsvEx csv;
  std::vector<int> lines;  // where each row stands
};

}  // namespace client
