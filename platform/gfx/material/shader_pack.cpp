/*
 * Turns a shader pack, a tab-separated table with GLSL files beside it, into Shader objects.
 * ManifestReader completes a line from its family and makes a ShaderRow of it, programs() joins
 * the row with its sources and lays out its uniform blocks, and add() puts the result into the
 * Shader of that name. BadData is caught per line or per shader and reported, and reading goes on
 * with the next. load(), find() and newest() first see to it that the program's own pack is
 * loaded.
 */
#include "platform/gfx/material/shader_pack.h"

#include <algorithm>

#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr size_t kBlockBytes = 16384;  // what every driver offers for a uniform block
// An array entry takes 16 bytes in std140, which makes 1024 entries.
constexpr size_t kMostArrayEntries = kBlockBytes / 16;

[[noreturn]] void fault(const std::string& what) { throw BadData(what); }

// What a state's first letter says: blending, the tag RenderType and the queue.
struct StateKind {
  char letter;
  Blend blend;
  const char* renderType;
  int queue;
};
// The queue given here counts for lines whose own queue is empty or "-".
constexpr StateKind kStates[] = {
    {'O', Blend::Opaque, "Opaque", 2000},
    {'C', Blend::CutOut, "Cutout", 2450},
    {'A', Blend::Alpha, "Transparent", 3000},
    {'D', Blend::Add, "Transparent", 3000},
    {'P', Blend::Premultiplied, "Transparent", 3000},
    {'F', Blend::None, "Opaque", 2000},
};

const StateKind& stateKind(std::string_view text) {
  for (const StateKind& kind : kStates)
    if (!text.empty() && text[0] == kind.letter) return kind;
  // An empty state ends here too, so a line needs one of its own or from its family.
  fault("unknown state \"" + std::string(text) + "\"");
}

// The first letter gives the starting state and the later ones change it. Where letters disagree
// the order of the tests below decides, not their order in the text: "Ahw" and "Awh" both write
// depth.
PassState readState(std::string_view text) {
  const StateKind& kind = stateKind(text);
  PassState s;
  s.blend = kind.blend;
  s.depthWrite = kind.blend == Blend::Opaque || kind.blend == Blend::CutOut;
  if (kind.blend == Blend::None) s.depthTest = false, s.cull = Cull::None;
  // Starts behind the first letter, which stateKind() has checked; a state of one letter has
  // nothing left to find.
  if (text.find_first_not_of("nbswhild", 1) != text.npos)
    fault("unknown letter in state \"" + std::string(text) + "\"");
  const auto has = [text](char letter) { return text.find(letter, 1) != text.npos; };
  if (has('n') || has('s')) s.cull = Cull::None;
  // Tested after "n" and "s", so "b" wins over both.
  if (has('b')) s.cull = Cull::Front;
  if (has('s')) s.depthTest = false;
  if (has('s') || has('h')) s.depthWrite = false;
  // Last, so that it turns depth writing back on for blended states and over "s" and "h".
  if (has('w')) s.depthWrite = true;
  s.hidden = has('h');
  s.once = has('i');
  s.lifted = has('l');
  s.unseen = has('d');
  return s;
}

// "base SHADOW@Vertex?_SDirection:Ai", in drawing order: name ("base" is the pass without one), light mode, the
// property without which it is left out, state.
void readPasses(std::string_view text, std::string_view rowState, ShaderRow& row) {
  for (std::string_view word : splitViews(text.empty() ? "base" : text, " ", Empty::Drop)) {
    const auto cut = [&word](char mark) {  // what follows the mark, which leaves `word`
      const size_t at = word.find(mark);
      const std::string_view tail = at == word.npos ? std::string_view() : word.substr(at + 1);
      word = word.substr(0, at);
      return tail;
    };
    // The marks are cut from right to left, and each cut shortens the word for the next.
    // "SHADOW@Vertex?_SDirection:Ai" gives up "Ai", then "_SDirection", then "Vertex", and
    // "SHADOW" is left as the name. Cutting "@" first would take the rest along with the light
    // mode.
    const std::string_view state = cut(':'), needs = cut('?'), lightMode = cut('@');
    row.passes.push_back({word == "base" ? std::string() : std::string(word), std::string(lightMode),
                          needs.empty() ? -1 : propertyId(needs)});
    // Passes and states grow together, so one index serves both lists.
    row.states.push_back(readState(state.empty() ? rowState : state));
  }
  if (row.passes.size() > 16) fault("more than 16 passes");
}

bool isTextureDefault(std::string_view text) {
  return text == "white" || text == "black" || text == "grey" || text == "clear";
}

// "_MainTex=white", "_Color=#ffffffff", "_Power=0.5", "_Range=0,0,1,1", "_Bones=matrix", "_PosOffset[120]",
// "_Weights[8]=float".
ShaderProperty readProperty(std::string_view word) {
  // Without "=" the whole word is the name and the value is empty.
  const size_t equals = std::min(word.find('='), word.size());
  std::string_view name = word.substr(0, equals);
  const std::string_view value = equals < word.size() ? word.substr(equals + 1) : std::string_view();
  ShaderProperty p{.id = -1, .kind = PropertyKind::Vector, .count = 0, .value = Vec4(0.0f), .texture = {}};
  if (const size_t bracket = name.find('['); bracket != name.npos) {
    if (name.back() != ']') fault("missing ] in \"" + std::string(word) + "\"");
    // Takes what lies between the brackets: in "_Weights[8]" the bracket is at 8 of 11 characters,
    // which leaves 11 - 8 - 2 = 1 digit.
    const auto count = parseInt32(name.substr(bracket + 1, name.size() - bracket - 2));
    if (!count || *count < 1 || size_t(*count) > kMostArrayEntries)
      fault("bad length in \"" + std::string(word) + "\"");
    p.count = *count;
    name = name.substr(0, bracket);
  }
  // The name is written into the GLSL declarations, so it must be made of characters an identifier
  // can have.
  const auto good = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
  };
  if (name.empty() || !std::all_of(name.begin(), name.end(), good)) fault("bad name in \"" + std::string(word) + "\"");
  p.id = propertyId(name);

  // Tested before the arrays, so "_Bones[4]=matrix" is an array of four matrices.
  if (value == "matrix") {
    p.kind = PropertyKind::Matrix;
  } else if (value == "float" && p.count) {
    p.kind = PropertyKind::Float;
  } else if (p.count) {
    // An array without "=float" or "=matrix" keeps the kind it began with and holds vectors.
    if (!value.empty()) fault("an array has no default: \"" + std::string(word) + "\"");
  } else if (isTextureDefault(value)) {
    p.kind = PropertyKind::Texture;
    p.texture = value;
  } else if (value.starts_with('#') && value.size() == 9) {
    const auto rgba = parseHex(value.substr(1));
    if (!rgba) fault("bad colour in \"" + std::string(word) + "\"");
    p.kind = PropertyKind::Color;
    // The first two digits are red and sit in the top byte: "#ff800000" gives 1, 128/255, 0 and 0.
    for (int i = 0; i < 4; ++i) p.value[i] = float((*rgba >> (24 - 8 * i)) & 255) / 255.0f;
  } else if (!value.empty()) {
    const auto numbers = splitViews(value, ",");
    if (numbers.size() > 4) fault("more than four numbers in \"" + std::string(word) + "\"");
    for (size_t i = 0; i < numbers.size(); ++i) {
      const auto number = parseFloat(numbers[i], Groups::Refuse);
      if (!number) fault("bad number in \"" + std::string(word) + "\"");
      p.value[glm::length_t(i)] = *number;
    }
    // A single number fills all four parts, as PropertySet stores numbers: "0.5" becomes four
    // times 0.5. With two or three numbers the missing parts stay zero, so "1,2" is the vector (1,
    // 2, 0, 0).
    if (numbers.size() == 1) p.kind = PropertyKind::Float, p.value = Vec4(p.value.x);
  }
  return p;
}

// Later declarations of a name replace earlier ones. Every texture brings the vector of its scale and offset.
void readProperties(std::string_view text, std::vector<ShaderProperty>& to) {
  // Keeps the list sorted by id, which the binary search here and in Shader::property() needs.
  const auto put = [&to](ShaderProperty p) {
    const auto at =
        std::lower_bound(to.begin(), to.end(), p.id, [](const ShaderProperty& a, int id) { return a.id < id; });
    if (at != to.end() && at->id == p.id)
      *at = std::move(p);
    else
      to.insert(at, std::move(p));
  };
  for (std::string_view word : splitViews(text, " ", Empty::Drop)) {
    ShaderProperty p = readProperty(word);
    // The scale and offset go in before the texture itself. A declaration of the _ST name further
    // on in the text replaces these defaults, one before the texture is overwritten by them.
    if (p.kind == PropertyKind::Texture)
      put({.id = scaleOffsetId(p.id),
           .kind = PropertyKind::Vector,
           .count = 0,
           .value = Vec4(1, 1, 0, 0),
           .texture = {}});
    put(std::move(p));
  }
}

void setTag(std::vector<std::pair<std::string, std::string>>& tags, std::string_view key, std::string_view value) {
  // A key stays single and its last value wins.
  for (auto& tag : tags)
    if (tag.first == key) {
      tag.second = value;
      return;
    }
  tags.emplace_back(key, value);
}

void readTags(std::string_view text, ShaderRow& row) {
  for (std::string_view word : splitViews(text, " ", Empty::Drop)) {
    const size_t equals = word.find('=');
    if (equals == word.npos)
      setTag(row.tags, word, "true");
    else
      setTag(row.tags, word.substr(0, equals), word.substr(equals + 1));
  }
}

// A switch with "?" is a keyword: materials turn it on.
void readSwitches(std::string_view text, ShaderRow& row) {
  for (std::string_view word : splitViews(text, " ", Empty::Drop))
    if (word.starts_with('?'))
      row.keywords.emplace_back(word.substr(1));
    else
      row.switches.emplace_back(word);
  // Materials hand keywords on as bits by their place in this list.
  if (row.keywords.size() > 16) fault("more than 16 keywords");
}

// In the order of the table's columns, since cells are found by position.
enum Column { Id, Name, Twin, Family, Switches, Queue, State, Tags, Passes, Properties, ColumnCount };
using Cells = std::vector<std::string>;

// A line's cells completed by those of its family. Lists add up; of the rest the line's own cell counts, where a "*"
// in state and passes stands for the family's.
Cells complete(Cells cells, const Cells& family) {
  // The family's words go first, because the readers of tags and properties let later ones win: a
  // family's "_Power=1" followed by the line's "_Power=2" ends as 2.
  for (Column c : {Switches, Tags, Properties}) cells[c] = family[c] + " " + cells[c];
  for (Column c : {Queue, State, Passes})
    if (cells[c].empty()) cells[c] = family[c];
  // With "A" in the family, "*i" becomes "Ai".
  cells[State] = replaceAll(cells[State], "*", family[State]);
  // A family without passes has the one unnamed pass, so "* SHADOW" turns into "base SHADOW".
  cells[Passes] = replaceAll(cells[Passes], "*", family[Passes].empty() ? "base" : family[Passes]);
  // This cell now names the family at the root, whose name is also that of the GLSL file. A line
  // of a family derived from another still gets the root's file.
  cells[Family] = family[Family];
  return cells;
}

int readNumber(std::string_view cell, int empty) {
  // "-" is how a line refuses its family's number: complete() fills in empty cells only, so the
  // "-" survives until here and gives the fallback.
  if (cell.empty() || cell == "-") return empty;
  const auto number = parseInt32(cell);
  if (!number) fault("bad number \"" + std::string(cell) + "\"");
  return *number;
}

ShaderRow readRow(const Cells& cells) {
  ShaderRow row;
  row.id = readNumber(cells[Id], 0);
  row.twin = readNumber(cells[Twin], 0);
  row.name = cells[Name];
  row.family = cells[Family];
  readSwitches(cells[Switches], row);
  const StateKind& kind = stateKind(cells[State]);
  row.queue = readNumber(cells[Queue], kind.queue);
  // Set before the line's tags are read, so a RenderType among them replaces it.
  setTag(row.tags, "RenderType", kind.renderType);
  readTags(cells[Tags], row);
  readPasses(cells[Passes], cells[State], row);
  readProperties(cells[Properties], row.properties);
  return row;
}

// Places the properties as std140 wants them: vectors and matrices first, then single numbers packed behind them. In
// arrays every entry begins a new vector. Writes the declaration that goes with it.
std::string layOut(const std::vector<ShaderProperty>& properties, bool arrays, BlockLayout& layout) {
  std::string members;
  const auto add = [&](const ShaderProperty& p) {
    const bool matrix = p.kind == PropertyKind::Matrix, number = p.kind == PropertyKind::Float;
    // The offset, counted in floats, is the sum of what was placed before.
    layout.slots.push_back({p.id, p.kind, p.count, layout.floats, p.value});
    // A matrix takes 16 floats, a single number 1 and a vector 4. A number in an array takes 4 as
    // well, so "_Weights[8]=float" needs 32.
    layout.floats += size_t(matrix ? 16 : number && !p.count ? 1 : 4) * size_t(std::max(1, p.count));
    members += std::string("  ") + (matrix ? "mat4 " : number ? "float " : "vec4 ") + propertyName(p.id);
    members += (p.count ? "[" + std::to_string(p.count) + "]" : "") + ";\n";
  };
  // The first round takes vectors and matrices, the second single numbers. A matrix, a vector and
  // two numbers land at 0, 16, 20 and 21. For the block of arrays the second round finds nothing.
  for (bool numbers : {false, true})
    for (const ShaderProperty& p : properties)
      if (p.kind != PropertyKind::Texture && (p.count > 0) == arrays &&
          (p.kind == PropertyKind::Float && !arrays) == numbers)
        add(p);
  // Sorts the slots by property id. The declaration keeps the order of placing, and the offsets
  // move with their slots.
  std::sort(layout.slots.begin(), layout.slots.end(), [](auto& a, auto& b) { return a.property < b.property; });
  // Rounds up to whole vectors: 22 floats become 24.
  layout.floats = (layout.floats + 3) / 4 * 4;
  if (layout.floats * 4 > kBlockBytes) fault("its properties need more than 1024 vectors");
  // GLSL allows no block without members, so none is declared.
  if (members.empty()) return {};
  return std::string("layout(std140) uniform ") + (arrays ? "Arrays" : "Material") + " {\n" + members + "};\n";
}

// Given per object by the renderer, not in a block: see common.glsl.
bool isObjectValue(int id) {
  static const int offset = propertyId("_LightMapOffset"), decode = propertyId("_DecodeConst");
  return id == offset || id == decode;
}

std::map<std::string, Ref<Shader>, std::less<>>& allShaders() {
  // The transparent comparison lets find() search with a string_view without building a string.
  static std::map<std::string, Ref<Shader>, std::less<>> all;
  return all;
}

// Reads a manifest line by line; what a line may say is told in the README of the shaders.
class ManifestReader {
 public:
  ShaderManifest out;

  void readLine(std::string_view text, int line) {
    // Blank lines, remarks and the heading row are passed over.
    if (trimmed(text).empty() || text.starts_with('#') || text.starts_with("id\t")) return;
    Cells cells;
    for (std::string_view cell : splitViews(text, "\t")) cells.emplace_back(trimmed(cell));
    try {
      if (cells.size() > ColumnCount) fault("more than " + std::to_string(ColumnCount) + " columns");
      // Cells missing at the end of a line become empty ones, so each column can be read by its
      // index from here on.
      cells.resize(ColumnCount);
      if (cells[Name].empty()) fault("no name");
      // One that came from itself would have no end.
      if (cells[Id] == "family" && families_.contains(cells[Name])) fault("there is such a family already");
      // A family that names no other is a root. It becomes its own source, and its cells are kept
      // as written, with nothing to complete them from.
      if (cells[Id] == "family" && cells[Family].empty()) {
        cells[Family] = cells[Name];
        families_[cells[Name]] = cells;
        return;
      }
      // A family has to stand above the lines that use it. A shader line with an empty family cell
      // ends here too.
      const auto family = families_.find(cells[Family]);
      if (family == families_.end()) fault("unknown family \"" + cells[Family] + "\"");
      // Not completed from the family: each original completes the line in its turn in
      // addVariants().
      if (cells[Id].starts_with("each")) return addVariants(cells, line);
      cells = complete(std::move(cells), family->second);
      // The direct family is passed separately, because complete() has just put the root into the
      // Family cell.
      if (cells[Id] != "family") return add(family->first, cells, line);
      parents_[cells[Name]] = family->first;
      // Stored complete, so lines made from this family need to look just one step up.
      families_[cells[Name]] = cells;
    } catch (const BadData& e) {
      out.faults.push_back("shaders.tsv:" + std::to_string(line) + ": " +
                           (cells.size() > Name ? cells[Name] + ": " : std::string()) + e.what());
    }
  }

 private:
  void add(const std::string& family, const Cells& cells, int line, bool variant = false) {
    // Comes before the name is entered, so a line that cannot be read does not occupy its name.
    ShaderRow row = readRow(cells);
    if (const auto [other, isNew] = lines_.emplace(row.name, line); !isNew)
      fault("the name is taken by line " + std::to_string(other->second));
    out.rows.push_back(std::move(row));
    shaders_.push_back({family, cells, variant});
  }

  // Whether a family is another one or was made from it.
  bool belongs(std::string family, const std::string& to) const {
    // Climbs from family to parent. If c comes from b and b from a, then c belongs to a by way of
    // b; a root has no parent and ends the search. The climb is finite because a family can name
    // only one that stands above it.
    for (auto at = parents_.end(); family != to; family = at->second)
      if ((at = parents_.find(family)) == parents_.end()) return false;
    return true;
  }

  // "each" makes a variant of every shader above that has the family, other variants left out; "each 30002>30502
  // 30005>30503" only of these, and gives the variants numbers. A "*" in the name stands for the original's.
  void addVariants(const Cells& variant, int line) {
    std::map<std::string, std::string> numbers;
    // Reads the pairs behind "each". With none the map stays empty, which below means every
    // fitting original.
    for (std::string_view word : splitViews(std::string_view(variant[Id]).substr(4), " ", Empty::Drop)) {
      const size_t arrow = word.find('>');
      if (arrow == word.npos) fault("\"" + std::string(word) + "\" is no number>number");
      // When an original is listed twice, its first number stays.
      numbers.emplace(word.substr(0, arrow), word.substr(arrow + 1));
    }
    const auto numberOf = [&](const std::string& original) {
      const auto found = numbers.find(original);
      return found != numbers.end() ? found->second : std::string();
    };
    size_t made = 0;
    // The count is taken beforehand because add() appends the new variants to this list.
    for (size_t i = 0, count = shaders_.size(); i < count; ++i) {
      // A copy, not a reference: add() below may move the list's storage.
      const auto [family, original, derived] = shaders_[i];
      // Without numbers, variants are left out so that they are not varied again. With numbers, a
      // variant that has an id can be an original as well.
      const bool wanted = numbers.empty() ? !derived : !numberOf(original[Id]).empty();
      if (!wanted || !belongs(family, variant[Family])) continue;
      // The original takes the place of the family here, so "*" in state and passes stands for the
      // original's and lists continue the original's.
      Cells cells = complete(variant, original);
      cells[Id] = numberOf(original[Id]);
      cells[Name] = replaceAll(variant[Name], "*", original[Name]);
      // With numbers the twin is translated too: if 30002 has the twin 30005, then "30002>30502
      // 30005>30503" gives variant 30502 the twin 30503. Without numbers the variant keeps the
      // original's twin.
      if (cells[Twin].empty()) cells[Twin] = numbers.empty() ? original[Twin] : numberOf(original[Twin]);
      add(family, cells, line, true);
      ++made;
    }
    // Having made nothing is a fault as well. Variants added before this point stay in the
    // manifest.
    if (!made || made < numbers.size()) fault("some of its originals are missing");
  }

  std::map<std::string, Cells> families_;  // their Family cell names the source
  std::map<std::string, std::string> parents_;
  struct Known {
    // The direct family, where belongs() starts; the Family cell below holds the root.
    std::string family;
    Cells cells;  // complete
    bool derived;
  };
  std::vector<Known> shaders_;
  std::map<std::string, int> lines_;  // of the shaders' names
};

}  // namespace

ShaderManifest readShaderManifest(std::string_view text) {
  ManifestReader reader;
  int line = 0;
  // Skipped lines are counted too, so the numbers in the faults are those of the text, starting at
  // 1.
  for (std::string_view rest : splitViews(text, "\n")) reader.readLine(rest, ++line);
  // The move is spelled out because a member is not moved by a plain return.
  return std::move(reader.out);
}

ShaderPack::Files ShaderPack::readFolder(const std::string& folder) {
  Files files;
  for (const char* pattern : {"*.tsv", "*.glsl"})
    for (const std::string& path : listFiles(folder, pattern)) files[fileName(path)] = readText(path);
  return files;
}

Bytes ShaderPack::writeArchive(const Files& files) {
  ZipWriter archive;
  archive.add("bundle.json", ByteView("{\"id\": \"allshaderes\"}\n").copy());
  for (const auto& [name, content] : files) archive.add(name, ByteView(content).copy());
  return archive.finish();
}

std::unique_ptr<Shader::Programs> ShaderPack::programs(const ShaderRow& row,
                                                       const std::shared_ptr<const Files>& files) {
  auto out = std::make_unique<Shader::Programs>();
  const auto source = files->find(row.family + ".glsl");
  const auto common = files->find("common.glsl");
  if (source == files->end() || common == files->end()) fault("there is no " + row.family + ".glsl or no common.glsl");
  out->shaderName = row.name;
  out->family = row.family;
  // The map goes along with the pointer, since the text can be read only while the map lives.
  out->source = {files, &source->second};
  out->common = {files, &common->second};
  out->switches = row.switches;
  out->keywords = row.keywords;
  out->passes = row.passes;
  out->states = row.states;
  out->lit = std::find(row.switches.begin(), row.switches.end(), "LIT") != row.switches.end();
  for (const auto& tag : row.tags) out->placesItself |= tag.first == "nocull";
  // If several passes have no name, the last of them decides.
  for (size_t i = 0; i < row.passes.size(); ++i)
    if (row.passes[i].name.empty()) out->solid = !blends(row.states[i].blend);

  std::vector<ShaderProperty> inBlocks = row.properties;
  // These stay in the shader's own list of properties and leave just the blocks.
  std::erase_if(inBlocks, [](const ShaderProperty& p) { return isObjectValue(p.id); });
  // Single values and arrays go into two blocks, each with a layout and the size limit of its own.
  out->declarations = layOut(inBlocks, false, out->values) + layOut(inBlocks, true, out->arrays);
  for (const ShaderProperty& p : row.properties) {
    const std::string& name = propertyName(p.id);
    if (p.kind == PropertyKind::Texture) {
      out->textures.emplace_back(p.id, p.texture);
      // GLSL allows no sampler inside a uniform block, so textures are declared on their own.
      out->declarations += "uniform sampler2D " + name + ";\n";
    }
    out->setsState |= name == "_SrcBlend" || name == "_DstBlend" || name == "_Cull";
  }
  return out;
}

std::vector<Shader*> ShaderPack::load(const Files& files, std::vector<std::string>* faults) {
  // Must come first: loadOwn() empties the map of shaders, so running it later would drop those
  // added here.
  loadOwn();
  return add(files, faults);
}

Shader* ShaderPack::find(std::string_view name) {
  loadOwn();
  const auto found = allShaders().find(name);
  return found != allShaders().end() ? found->second.get() : nullptr;
}

const ShaderPack::Files& ShaderPack::newest() {
  loadOwn();
  return *newest_;
}

// The program's own pack comes first, and again after everything was destroyed.
void ShaderPack::loadOwn() {
  // This shader is just a mark that loading was tried. It goes when everything is destroyed, and
  // the next call then starts over.
  static Ref<Shader> loaded;
  if (loaded) return;
  allShaders().clear();
  loaded = create<Shader>();  // also when there is no pack: that is not asked again and again
  try {
    add(readFolder(ownFolder("shaders")));
  } catch (const std::exception& e) {
    // A missing or broken pack ends in the log and not at the caller, who simply finds no shader.
    logException("loading assets/shaders", e);
  }
}

std::vector<Shader*> ShaderPack::add(const Files& files, std::vector<std::string>* faults) {
  const auto text = files.find("shaders.tsv");
  if (text == files.end()) throw BadData("a shader pack without shaders.tsv");
  const ShaderManifest manifest = readShaderManifest(text->second);
  // Faults go to the caller's list if there is one, else to the log.
  const auto report = [&](const std::string& line) { faults ? faults->push_back(line) : logError(line); };
  for (const std::string& line : manifest.faults) report(line);

  // Counts over all packs and starts at 1 for the first shader, so 0 stays with shaders that were
  // not filled.
  static uint32_t revisions = 0;
  // A copy of the files, because the programs keep pointing into it after the caller's map is
  // gone.
  const auto kept = newest_ = std::make_shared<const Files>(files);
  std::vector<Shader*> out;
  for (const ShaderRow& row : manifest.rows) try {
      // Done before the shader is touched: if it throws, a shader already loaded under this name
      // stays as it was.
      auto compiled = programs(row, kept);
      Ref<Shader>& known = allShaders()[row.name];
      // A known shader is filled anew in place, so materials that hold it see the change without
      // being told.
      if (!known) known = create<Shader>();
      Shader& shader = *known;
      shader.setName(row.name);
      shader.queue_ = row.queue;
      shader.tags_ = row.tags;
      shader.passes_ = row.passes;
      shader.properties_ = row.properties;
      shader.keywords_ = row.keywords;
      shader.programs_ = std::move(compiled);
      // The new number tells Material::switches() that its masks belong to the old lists.
      shader.revision_ = ++revisions;
      out.push_back(&shader);
    } catch (const BadData& e) {
      report("shader " + row.name + ": " + e.what());
    }
  return out;
}

}  // namespace platform
