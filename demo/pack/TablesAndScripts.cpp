/*
 * Checks tables and scripts before they are packed, so that faults show here with a place in the
 * source. CheckDisplays() gathers the names, numbers and clips of the resources and the animations
 * that each event tree plays, then holds the display rows against them. PackTables() reads each
 * table for its checks, then packs and compresses the files; CheckScript() has Lua compile a
 * script without running it.
 */
#include "demo/pack/TablesAndScripts.h"

#include <algorithm>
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
  // Made for its checks alone and dropped at once; one that throws stops the packing before
  // anything is written.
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
  // A leaf is the name of an event or an object that has it as "event". Animations of its own take
  // the place of the event's; an empty list counts as none.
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
      // Replaces a tree that had the same id before, with its animations, so the last one read
      // counts.
      EventTree& known = trees[int32_t(tree["id"].whole())] = {name, {}};
      for (const auto& [state, root] : tree.members()) addLeaf(known, root, file.root["events"]);
    }
  }
  return trees;
}

// What hangs on a bone: offsets, things and how they are shown.
void checkBone(const SourceTable& table, int32_t row, const std::string& column, const std::string& cell,
               const std::set<int32_t>& known) {
  if (cell == "0") return;
  // For "AID12|SO_x" the number 12 must be known, while the second part passes by its first
  // letters; so does whatever has a # in it.
  for (const std::string& part : split(cell, "|", Empty::Drop)) {
    const bool isWord =
        std::ranges::any_of(std::initializer_list<const char*>{"DFTSHOW", "DFTHIDE", "DFTSYN", "DFTIND", "SO_"},
                            [&](const char* word) { return part.starts_with(word); });
    if (isWord || part.find('#') != part.npos) continue;
    if (!part.starts_with("AID"))
      throw table.wrong(row, column + " has \"" + part + "\"; a thing is AID and its number in resources.csv");
    // Text that is no number is looked up as 0, so it is refused as long as no resource has that
    // number.
    if (!known.contains(parseInt32(part.substr(3)).value_or(0)))
      throw table.wrong(row, column + " names " + part + ", but resources.csv has no such number");
  }
}

// Modelling programs like to write centimetres.
void checkHeight(const SourceTable& table, int32_t row, const std::string& model, float height,
                 const std::string& boundingBox) {
  constexpr size_t kTop = 4;
  constexpr float kFar = 10;  // times as high
  const std::vector<std::string> numbers = split(boundingBox, "_");
  const float top = numbers.size() > kTop ? parseFloat(numbers[kTop]).value_or(0) : 0;
  // With a top of 1.8, heights between 0.18 and 18 pass and 180 throws. A size that is missing,
  // zero or negative can't be compared and passes.
  if (top <= 0 || height <= 0 || (height < top * kFar && top < height * kFar)) return;
  throw table.wrong(row, "the model " + model + " is " + fixed(height, 2) + " units high, but its BoundingBox " +
                             fixed(top, 2) + "; a unit is a metre");
}

}  // namespace

// Without the table there is nothing to check. Within a row the model comes first, since its name
// is the key to its number, height and clips.
void CheckDisplays(const Sources& content, const std::vector<SourceRow>& all,
                   const std::map<std::string, float>& heights) {
  const std::string file = content.find("tables/displayconfig.csv");
  if (file.empty()) return;
  std::map<std::string, int32_t> numbers;
  std::set<int32_t> known;
  std::set<std::string> clips;
  for (const SourceRow& one : all) {
    known.insert(numbers[one.row->m_OrgName] = one.row->m_ResID);
    if (one.row->m_Type == eResType::eAnim || one.row->m_Type == eResType::eSprite) clips.insert(one.row->m_OrgName);
  }
  const std::map<int32_t, EventTree> trees = eventTrees(all);
  SourceTable table(file);
  constexpr int32_t kResource = 1, kTree = 9, kFirstBone = 11, kLastEffect = 21, kBox = 22, kName = 24;
  for (int32_t row = 0; row < table.csv.GetRows(); ++row) {
    const std::string model = table.csv.GetData(row, kName);
    const auto number = numbers.find(model);
    if (number == numbers.end()) throw table.wrong(row, "resources.csv has no name \"" + model + "\"");
    if (number->second != table.csv.GetIntData(row, kResource))
      throw table.wrong(row, "the ResID is " + table.csv.GetData(row, kResource) + ", but \"" + model +
                                 "\" has the number " + toText(number->second));
    for (int32_t bone = kFirstBone; bone <= kLastEffect; ++bone)
      checkBone(table, row, table.csv.GetEnglishNameByIndex(bone), table.csv.GetData(row, bone), known);
    if (const auto height = heights.find(model); height != heights.end())
      checkHeight(table, row, model, height->second, table.csv.GetData(row, kBox));
    const int32_t id = table.csv.GetIntData(row, kTree);
    if (id == 0) continue;
    const auto tree = trees.find(id);
    if (tree == trees.end()) throw table.wrong(row, "no event tree has the id " + toText(id));
    const std::string prefix = model + "_";
    // In a sorted set the names with a common beginning stand together, so if the first one not
    // before "wolf_" doesn't begin with it, none does.
    const auto first = clips.lower_bound(prefix);
    if (first == clips.end() || !first->starts_with(prefix))
      throw table.wrong(row, "the model " + model +
                                 " has no skin with animations, as figures need; one of loose parts needs a node "
                                 "\"bip001\" above them. The AnimTree of all else is 0");
    // An animation "run" of the tree must exist as the clip "wolf_run" for the model "wolf".
    for (const std::string& animation : tree->second.animations)
      if (!clips.contains(prefix + animation))
        throw table.wrong(row, "the event tree \"" + tree->second.name + "\" plays \"" + animation +
                                   "\", which the model " + model + " doesn't have");
  }
}

void CheckScript(const std::string& file) {
  // Lua takes a chunk name with @ in front as that of a file and begins its messages with it and
  // the line.
  const std::string text = readText(file), name = "@" + file;
  int line = 0;
  for (const std::string_view one : splitViews(text, "\n"))
    if (++line; !isUtf8(one)) throw SourceError(file, line, "the text isn't UTF-8; save the script in this encoding");
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  luaL_openlibs(lua.get());  // whole numbers like 5LL need one of them
  // 0 means success; otherwise the message is left on top of the stack, where the next line takes
  // it.
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
