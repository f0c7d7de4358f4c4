/*
 * Keeps account of what a job reads and asks for, so that a later run can tell whether its result
 * still holds. Files are noted by checksum, and questions about rows by a text of their answers.
 * isCurrent() takes the sums and puts the questions again, through the same rowsOf() and textOf()
 * that the job used, and compares. stored() and from() carry the account through JSON and must be
 * changed together.
 */
#include "demo/pack/PackJob.h"

#include <algorithm>

#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

namespace client {

static std::map<std::string, std::string> sums;

// A file that can't be read has an empty sum, so its appearance later counts as a change. A
// folder's sum covers the path of each file below it, relative to the folder, so a renamed file
// changes it and a moved folder doesn't.
const std::string& SumOf(const std::string& fileOrFolder) {
  if (const auto known = sums.find(fileOrFolder); known != sums.end()) return known->second;
  if (!folderExists(fileOrFolder)) return sums[fileOrFolder] = md5OfFile(fileOrFolder).value_or("");
  std::string all;
  for (const std::string& file : listFiles(fileOrFolder, "*", true))
    all += file.substr(fileOrFolder.size()) + " " + SumOf(file);
  return sums[fileOrFolder] = md5(all);
}

// Ends the references that SumOf() has given out. Without this call, isCurrent() compares with
// sums from before an edit.
void ForgetSums() { sums.clear(); }

// The rows of a type, or the one that has this name.
static std::vector<const SourceRow*> rowsOf(const std::vector<SourceRow>& all, eResType type, const std::string& name) {
  // The pointers lead into `all` and hold only while that list isn't changed.
  std::vector<const SourceRow*> found;
  for (const SourceRow& one : all)
    if (one.row->m_Type == type && (name.empty() || one.row->m_OrgName == name)) found.push_back(&one);
  return found;
}

// One line for each row, like "12 hero models/hero". A new number, source or order of rows changes
// the text and so outdates the jobs that asked; the row's other fields don't count.
static std::string textOf(const std::vector<const SourceRow*>& rows) {
  std::string text;
  for (const SourceRow* one : rows)
    text += toText(one->row->m_ResID) + " " + one->row->m_OrgName + " " + one->source + "\n";
  return text;
}

Json PackYield::stored() const {
  Json ids, rows, heads, texts, files, answers;
  for (const int32_t id : needs) ids.add(id);
  // Tables are flattened, with the name as first cell: the row {"7", "Inn"} of "signs" is stored
  // as ["signs", "7", "Inn"], and from() takes it apart again.
  for (const auto& [table, some] : tables) {
    for (const std::vector<std::string>& cells : some) {
      Json row;
      row.add(table);
      for (const std::string& cell : cells) row.add(cell);
      rows.add(std::move(row));
    }
  }
  for (const auto& [table, text] : titles) heads.set(table, text);
  for (const auto& [path, text] : scripts) texts.set(path, text);
  for (const auto& [path, sum] : used) files.set(path, sum);
  for (const auto& [question, answer] : asked) answers.set(question, answer);
  return Json()
      .set("needs", ids)
      .set("rows", rows)
      .set("titles", heads)
      .set("scripts", texts)
      .set("used", files)
      .set("asked", answers)
      .set("sum", sum);
}

PackYield PackYield::from(const Json& stored) {
  PackYield yield;
  for (const Json& id : stored["needs"].items()) yield.needs.push_back(int32_t(id.whole()));
  for (const Json& row : stored["rows"].items()) {
    std::vector<std::string>& cells = yield.tables[row.items()[0].text()].emplace_back();
    for (size_t i = 1; i < row.items().size(); ++i) cells.push_back(row.items()[i].text());
  }
  for (const auto& [table, text] : stored["titles"].members()) yield.titles[table] = text.text();
  for (const auto& [path, text] : stored["scripts"].members()) yield.scripts[path] = text.text();
  for (const auto& [path, sum] : stored["used"].members()) yield.used[path] = sum.text();
  for (const auto& [question, answer] : stored["asked"].members()) yield.asked[question] = answer.text();
  yield.sum = stored["sum"].text();
  return yield;
}

bool PackYield::isCurrent(const std::vector<SourceRow>& all) const {
  const auto sameAnswer = [&](const auto& one) {
    // The first space ends the type, so a resource's name may have spaces itself. The question of
    // ofType() ends with the space, which leaves an empty name and so asks for all rows of the
    // type.
    const size_t space = one.first.find(' ');
    const eResType type = ResType::String2Type(one.first.substr(0, space), true);
    return textOf(rowsOf(all, type, one.first.substr(space + 1))) == one.second;
  };
  return std::ranges::all_of(used, [](const auto& one) { return SumOf(one.first) == one.second; }) &&
         std::ranges::all_of(asked, sameAnswer);
}

const SourceRow* PackJob::find(eResType type, const std::string& name) {
  // To rowsOf() an empty name means every row of the type, which would make the first of them the
  // answer.
  if (name.empty()) return nullptr;
  const std::vector<const SourceRow*> found = rowsOf(all, type, name);
  // Noted even when nothing is found, so that the job runs again once such a row is added.
  yield.asked[ResType::Type2String(type) + " " + name] = textOf(found);
  return found.empty() ? nullptr : found[0];
}

std::vector<const SourceRow*> PackJob::ofType(eResType type) {
  const std::vector<const SourceRow*> found = rowsOf(all, type, "");
  yield.asked[ResType::Type2String(type) + " "] = textOf(found);
  return found;
}

const SourceRow& PackJob::get(eResType type, const std::string& name) {
  if (const SourceRow* found = find(type, name)) return *found;
  throw wrong("it needs a resource \"" + name + "\" of the type " + ResType::Type2String(type));
}

int32_t PackJob::numberOf(eResType type, const std::string& name) { return get(type, name).row->m_ResID; }

int32_t PackJob::need(eResType type, const std::string& name) {
  const int32_t id = numberOf(type, name);
  need(id);
  return id;
}

// Keeps the order in which the resources were first needed, each of them once.
void PackJob::need(int32_t id) {
  if (std::ranges::find(yield.needs, id) == yield.needs.end()) yield.needs.push_back(id);
}

// The sum is taken at the first use. What is returned is the key in `yield.used`, not the
// argument, so a temporary may be passed and the path lasts as long as the entry.
const std::string& PackJob::use(const std::string& fileOrFolder) {
  const auto [entry, isNew] = yield.used.try_emplace(fileOrFolder);
  if (isNew) entry->second = SumOf(fileOrFolder);
  return entry->first;
}

const std::string& PackJob::sourceOf(eResType type, const std::string& name) { return use(get(type, name).source); }

void PackJob::addRow(const std::string& table, std::vector<std::string> cells) {
  if (content.find("tables/" + table + ".csv").empty())
    throw wrong("it needs the table tables/" + table + ".csv, if only with its titles");
  yield.tables[table].push_back(std::move(cells));
}

void PackJob::addRow(const std::string& table, const std::vector<std::string>& columns,
                     std::vector<std::string> cells) {
  yield.titles[table] = TableTitles(columns);
  yield.tables[table].push_back(std::move(cells));
}

// The columns "id:int" and "text:string" give the names ",id,text" and the types ",int,string".
// The comma in front leaves the first cell to the control column, which has its title in the
// second line.
std::string TableTitles(const std::vector<std::string>& columns) {
  std::string names, types;
  for (const std::string& column : columns) {
    names += "," + column.substr(0, column.find(':'));
    types += "," + column.substr(column.find(':') + 1);
  }
  return "Made by the packer.\n控制列" + names + "\n" + names + "\n" + types + "\n\n";
}

}  // namespace client
