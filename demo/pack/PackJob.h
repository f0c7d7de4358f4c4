// PackJob: the making of one resource's file from its source; what a type of types/Types.h is given.
//
//   Bytes PackSign(PackJob& job) {
//     const Json sign = parseJson(readText(job.source));
//     out.WriteInt(job.need(eResType::eTex, sign["picture"].text()));
//     job.addRow("signs", {toText(job.row.m_ResID), sign["text"].text()});
//     return out.PopBuffer();
//   }
//
// What is wrong in a source throws SourceError. A job runs again only when its source or something else that it asked
// for has changed: so every other file that it reads must go through use() or sourceOf(), and every other row through
// find(), numberOf() or ofType().
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "demo/pack/Sources.h"
#include "platform/base/bytes.h"
#include "platform/base/json.h"
#include "resources/tables/ResInfo.h"

namespace client {

class PackJob;

// A row of resources.csv, or one that comes with such a row.
struct SourceRow {
  ResInfoPtr row;
  std::string source;                   // a file or a folder
  bool later = false;                   // not part of the installation: fetched when it is used
  std::function<Bytes(PackJob&)> pack;  // for one that comes with a row and isn't made as its type is
};

// What a job leaves beside its file.
struct PackYield {
  std::vector<int32_t> needs;                                           // resources that are loaded before this one
  std::map<std::string, std::vector<std::vector<std::string>>> tables;  // rows, by their table's name
  std::map<std::string, std::string> titles;                            // of those tables that no source holds
  std::map<std::string, std::string> scripts;                           // by their path below scripts/
  std::map<std::string, std::string> used;                              // the sums of other files and folders
  std::map<std::string, std::string> asked;                             // by type and name, which rows there were
  std::string sum;                                                      // of the file

  Json stored() const;
  static PackYield from(const Json& stored);
  // Whether what was used and asked for is still the same.
  bool isCurrent(const std::vector<SourceRow>& all = {}) const;
};

class PackJob {
 public:
  PackJob(const SourceRow& one, const std::vector<SourceRow>& all, const Sources& content)
      : row(*one.row), source(one.source), all(all), content(content) {}
  // One that `outer` needs the file of.
  PackJob(const SourceRow& one, const PackJob& outer) : PackJob(one, outer.all, outer.content) {}

  const ResInfo& row;
  const std::string& source;
  const std::vector<SourceRow>& all;  // only for what find() and ofType() can't answer
  const Sources& content;
  PackYield yield;

  // The resource of this name; nullptr when there is none of the type.
  const SourceRow* find(eResType type, const std::string& name);
  std::vector<const SourceRow*> ofType(eResType type);
  // Its number; throws when there is none. What is needed is loaded whenever this resource is, and before it.
  int32_t numberOf(eResType type, const std::string& name);
  int32_t need(eResType type, const std::string& name);
  void need(int32_t id);

  // Both give a path that the job may read.
  const std::string& use(const std::string& fileOrFolder);
  const std::string& sourceOf(eResType type, const std::string& name);

  // A row for tables/NAME.csv, which has the titles and may have rows of its own.
  void addRow(const std::string& table, std::vector<std::string> cells);
  // The same for a table that needs no source; its columns read "id:int".
  void addRow(const std::string& table, const std::vector<std::string>& columns, std::vector<std::string> cells);
  // A script that no source holds: "Views/login.lua".
  void addScript(const std::string& path, std::string text) { yield.scripts[path] = std::move(text); }

  SourceError wrong(const std::string& what) const { return {source, 0, what}; }

 private:
  const SourceRow& get(eResType type, const std::string& name);
};

// The lines of a table that stand above its rows; its columns read "id:int".
std::string TableTitles(const std::vector<std::string>& columns);

// Of a file's content, or of the names and contents of all files below a folder. Each is read once, until the sums are
// forgotten.
const std::string& SumOf(const std::string& fileOrFolder);
void ForgetSums();

}  // namespace client
