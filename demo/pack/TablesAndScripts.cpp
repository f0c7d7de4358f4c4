#include "demo/pack/TablesAndScripts.h"

#include <lua.hpp>
#include <map>
#include <memory>
#include <set>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/SourceJson.h"
#include "platform/base/number.h"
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

namespace {

struct EventTree {
  std::string name;
  std::set<std::string> animations;
};

void addLeaf(EventTree& tree, const Json& leaf, const Json& events) {
  const Json& event = leaf.isObject() ? leaf["event"] : leaf;
  const Json& own = leaf["animations"];
  for (const Json& animation : (own.size() ? own : events[event.text()]["animations"]).items())
    tree.animations.insert(animation.text());
  for (const Json& next : leaf["next"].items()) addLeaf(tree, next, events);
}

// By their ids.
std::map<int32_t, EventTree> eventTrees(const std::vector<SourceRow>& all) {
  std::map<int32_t, EventTree> trees;
  for (const SourceRow& one : all) {
    if (one.row->m_Type != eResType::eAnimEvent) continue;
    const SourceJson file(one.source);
    for (const auto& [name, tree] : file.root["trees"].members()) {
      EventTree& known = trees[int32_t(tree["id"].whole())] = {name, {}};
      for (const auto& [state, root] : tree.members()) addLeaf(known, root, file.root["events"]);
    }
  }
  return trees;
}

}  // namespace

void CheckDisplays(const Sources& content, const std::vector<SourceRow>& all) {
  const std::string file = content.find("tables/displayconfig.csv");
  if (file.empty()) return;
  std::map<int32_t, std::string> names;
  std::set<std::string> clips;
  for (const SourceRow& one : all) {
    names[one.row->m_ResID] = one.row->m_OrgName;
    if (one.row->m_Type == eResType::eAnim || one.row->m_Type == eResType::eSprite) clips.insert(one.row->m_OrgName);
  }
  const std::map<int32_t, EventTree> trees = eventTrees(all);
  SourceTable table(file);
  constexpr int32_t kResource = 1, kTree = 9, kName = 24;
  for (int32_t row = 0; row < table.csv.GetRows(); ++row) {
    const auto model = names.find(table.csv.GetIntData(row, kResource));
    if (model == names.end())
      throw table.wrong(row, "resources.csv has no number " + table.csv.GetData(row, kResource));
    if (const std::string name = table.csv.GetData(row, kName); name != model->second)
      throw table.wrong(row, "the ResName is \"" + name + "\", but that resource is called \"" + model->second + "\"");
    const int32_t id = table.csv.GetIntData(row, kTree);
    if (id == 0) continue;
    const auto tree = trees.find(id);
    if (tree == trees.end()) throw table.wrong(row, "no event tree has the id " + toText(id));
    const std::string prefix = model->second + "_";
    const auto first = clips.lower_bound(prefix);
    if (first == clips.end() || !first->starts_with(prefix))
      throw table.wrong(row, "the model " + model->second +
                                 " has no skin with animations, as figures need; the AnimTree of all else is 0");
    for (const std::string& animation : tree->second.animations)
      if (!clips.contains(prefix + animation))
        throw table.wrong(row, "the event tree \"" + tree->second.name + "\" plays \"" + animation +
                                   "\", which the model " + model->second + " doesn't have");
  }
}

void CheckScript(const std::string& file) {
  const std::string text = readText(file), name = "@" + file;
  int line = 0;
  for (const std::string_view one : splitViews(text, "\n"))
    if (++line; !isUtf8(one)) throw SourceError(file, line, "the text isn't UTF-8; save the script in this encoding");
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  luaL_openlibs(lua.get());  // whole numbers like 5LL need one of them
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
