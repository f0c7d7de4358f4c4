#include "demo/pack/TablesAndScripts.h"

#include <lua.hpp>
#include <memory>
#include <set>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/SourceJson.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/tables/CsvHelper.h"

namespace client {

Bytes PackTables(const std::vector<std::string>& files) {
  for (const std::string& file : files) SourceTable{file};
  KerrowStream pack;
  CsvHelper::ChangeAllCsvToLess(pack, files);
  return UtilCompress::CompressInZlib(pack.GetBuffer());
}

void CheckDisplays(const Sources& content, const std::vector<SourceRow>& all) {
  const std::string file = content.find("tables/displayconfig.csv");
  if (file.empty()) return;
  std::set<int32_t> resources, trees{0};
  for (const SourceRow& one : all) {
    resources.insert(one.row->m_ResID);
    if (one.row->m_Type != eResType::eAnimEvent) continue;
    const SourceJson events(one.source);
    for (const auto& [name, tree] : events.root["trees"].members()) trees.insert(int32_t(tree["id"].whole()));
  }
  SourceTable table(file);
  constexpr int32_t kResource = 1, kTree = 9;
  for (int32_t row = 0; row < table.csv.GetRows(); ++row) {
    if (!resources.contains(table.csv.GetIntData(row, kResource)))
      throw table.wrong(row, "resources.csv has no number " + table.csv.GetData(row, kResource));
    if (!trees.contains(table.csv.GetIntData(row, kTree)))
      throw table.wrong(row, "no event tree has the id " + table.csv.GetData(row, kTree));
  }
}

void CheckScript(const std::string& file) {
  const std::string text = readText(file), name = "@" + file;
  int line = 0;
  for (const std::string_view one : splitViews(text, "\n"))
    if (++line; !isUtf8(one)) throw SourceError(file, line, "the text isn't UTF-8; save the script in this encoding");
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
