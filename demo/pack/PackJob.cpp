#include "demo/pack/PackJob.h"

#include <algorithm>

#include "platform/base/crypto.h"
#include "platform/io/file.h"

namespace client {

std::string SumOf(const std::string& fileOrFolder) {
  if (!folderExists(fileOrFolder)) return md5OfFile(fileOrFolder).value_or("");
  std::string all;
  for (const std::string& file : listFiles(fileOrFolder, "*", true))
    all += file.substr(fileOrFolder.size()) + " " + SumOf(file);
  return md5(all);
}

Json PackYield::stored() const {
  Json ids, rows, heads, texts, sums;
  for (const int32_t id : needs) ids.add(id);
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
  for (const auto& [path, sum] : used) sums.set(path, sum);
  return Json().set("needs", ids).set("rows", rows).set("titles", heads).set("scripts", texts).set("used", sums);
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
  return yield;
}

bool PackYield::isCurrent() const {
  return std::ranges::all_of(used, [](const auto& one) { return SumOf(one.first) == one.second; });
}

const SourceRow* PackJob::find(eResType type, const std::string& name) const {
  const auto found = std::ranges::find_if(
      all, [&](const SourceRow& one) { return one.row->m_Type == type && one.row->m_OrgName == name; });
  return found == all.end() ? nullptr : &*found;
}

const SourceRow& PackJob::get(eResType type, const std::string& name) const {
  if (const SourceRow* found = find(type, name)) return *found;
  throw wrong("it needs a resource \"" + name + "\" of the type " + ResType::Type2String(type));
}

int32_t PackJob::numberOf(eResType type, const std::string& name) const { return get(type, name).row->m_ResID; }

int32_t PackJob::need(eResType type, const std::string& name) {
  const int32_t id = numberOf(type, name);
  need(id);
  return id;
}

void PackJob::need(int32_t id) {
  if (std::ranges::find(yield.needs, id) == yield.needs.end()) yield.needs.push_back(id);
}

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

std::string TableTitles(const std::vector<std::string>& columns) {
  std::string names, types;
  for (const std::string& column : columns) {
    names += "," + column.substr(0, column.find(':'));
    types += "," + column.substr(column.find(':') + 1);
  }
  return "Made by the packer.\n控制列" + names + "\n" + names + "\n" + types + "\n\n";
}

}  // namespace client
