/*
 * Finds the animations in a figure's glTF file, makes a resource row for each and packs the clips
 * themselves. FigureFacts reads names and lengths, ClipsOfFigure turns these into rows, and
 * PackClip later learns from a row's text which clip to take and whether it loops. ClipTable joins
 * models and clips again by name alone, the model's, an underscore and the animation's, so both
 * places must build it alike. The rows need their final numbers before ClipTable runs, as it
 * copies them.
 */
#include "demo/pack/types/Clips.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "core/streams/UtilCompress.h"
#include "demo/pack/AssetFiles.h"
#include "demo/pack/GltfFile.h"
#include "demo/pack/types/Types.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

Actions::Actions(const Sources& content) : file(content.find("tables/animation.csv")) {
  if (file.empty()) throw Error("figures need the table tables/animation.csv");
  SourceTable table(file);
  constexpr int32_t kMost = 255;  // a clip's row has a byte for it
  if (table.csv.GetRows() > kMost) throw table.wrong(kMost, "there are more than 255 animations");
  for (int32_t row = 0; row < table.csv.GetRows(); ++row) {
    const std::string name = table.csv.GetData(row, 1);
    if (std::ranges::count(all, name, &Action::name)) throw table.wrong(row, "the name \"" + name + "\" is taken");
    all.push_back({table.csv.GetIntData(row, 0), name, table.csv.GetBoolData(row, 2)});
  }
  // Once sorted, the numbers have to be 1, 2, 3 and so on. This finds gaps and repeats alike: 1, 3
  // reports that 2 is missing, and 1, 2, 2 reports 3.
  std::ranges::sort(all, {}, &Action::number);
  for (size_t i = 0; i < all.size(); ++i)
    if (all[i].number != int32_t(i) + 1)
      throw SourceError(file, 0, "the number " + toText(int32_t(i) + 1) + " is missing");
}

const Action& Actions::named(const std::string& name) const {
  const auto found = std::ranges::find(all, name, &Action::name);
  if (found == all.end()) throw Error("the animation \"" + name + "\" has no row in " + file);
  return *found;
}

// A .gltf wins over a .glb of the same name. An empty answer means that there is neither.
std::string GltfOf(const std::string& folder, const std::string& name) {
  for (const char* extension : {".gltf", ".glb"})
    if (const std::string path = joinPath(folder, name + extension); fileExists(path)) return path;
  return "";
}

// Both are five characters long with their space. PackClip cuts the length of kLoop off either, so
// they have to stay equally long.
static const std::string kLoop = "loop ", kOnce = "once ";

// A guess, for a row that its author can still change.
static bool soundsEndless(const std::string& animation) {
  const std::string name = toLower(animation);
  return std::ranges::any_of(std::initializer_list<const char*>{"idle", "walk", "run", "loop", "stand", "swim", "fly"},
                             [&](const char* word) { return name.find(word) != name.npos; });
}

// Throws at once for an empty or repeated name, but gathers the unknown ones, so that a single
// message lists them all as lines ready for the table.
static void checkNames(const Json& clips, const Actions& actions) {
  std::set<std::string> names;
  std::string unknown;
  // New lines are numbered on from the last row, because Actions allows no gaps. After 12 rows an
  // unknown "wave" is suggested as 13,wave,0.
  size_t number = actions.all.size();
  for (const Json& clip : clips.items()) {
    const std::string name = clip[0].text();
    if (name.empty()) throw Error("an animation has no name");
    if (!names.insert(name).second) throw Error("two animations are called \"" + name + "\"");
    if (std::ranges::count(actions.all, name, &Action::name)) continue;
    // Quoted as CSV needs it: a name with a comma or a quote goes between quotes, and each quote
    // inside is doubled.
    const std::string cell =
        name.find_first_of(",\"") == name.npos ? name : "\"" + replaceAll(name, "\"", "\"\"") + "\"";
    unknown += "\n," + toText(uint64_t(++number)) + "," + cell + (soundsEndless(name) ? ",1" : ",0");
  }
  if (!unknown.empty())
    throw Error("these animations have no row in " + actions.file +
                "; add them at its end, with a 1 for each that is played again and again:" + unknown);
}

Json FigureFacts(const std::string& gltf) {
  Json clips{Json::Array{}};
  float height = 0;
  Blaming(gltf, [&] {
    const std::shared_ptr<GltfFile> file = OpenGltf(gltf);
    // A file without a figure isn't an error. It gives height 0 and an empty list, for which
    // ClipsOfFigure makes no rows.
    if (!file->isFigure()) return;
    height = file->height();
    for (const std::string& name : file->clipNames()) {
      // In milliseconds, held to 24 bits because the animation's number takes the byte above them
      // in the row. Animation 3 with 1.5 seconds gives 1500, and the two together 0x030005DC.
      const float length = std::round(file->makeClip(name)->length() * 1000);
      clips.add(Json::Array{name, int32_t(std::clamp(length, 0.0f, float(0xffffff)))});
    }
  });
  return Json().set("height", height).set("clips", clips);
}

std::vector<SourceRow> ClipsOfFigure(const SourceRow& model, const std::string& gltf, const Json& facts,
                                     const Sources& content) {
  std::vector<SourceRow> rows;
  const Json& lengths = facts["clips"];
  // Returns before the table is opened, so figures without animations do without
  // tables/animation.csv.
  if (lengths.items().empty()) return rows;
  Blaming(gltf, [&] {
    const Actions actions(content);
    checkNames(lengths, actions);
    for (const Json& clip : lengths.items()) {
      const std::string name = clip[0].text();
      const Action& action = actions.named(name);
      const auto row = std::make_shared<ResInfo>(model.row->m_OrgName + "_" + name, "anims/", 0, eResType::eAnim, 0, 0);
      // The animation in the top byte, its milliseconds below.
      row->m_ResExr = int32_t(uint32_t(action.number) << 24 | uint32_t(clip[1].whole()));
      row->m_ExtString = (action.loops ? kLoop : kOnce) + name;
      rows.push_back({row, gltf, model.later});
    }
  });
  return rows;
}

PackYield ClipTable(const Sources& content, const std::vector<SourceRow>& all) {
  PackYield table;
  std::map<std::string, int32_t> clips;
  // Sprites count as clips too, so one whose name fits a model and an animation gets into the
  // table as well.
  for (const SourceRow& one : all)
    if (one.row->m_Type == eResType::eAnim || one.row->m_Type == eResType::eSprite)
      clips[one.row->m_OrgName] = one.row->m_ResID;
  if (clips.empty()) return table;
  const Actions actions(content);
  std::vector<std::string> columns{"id:int", "desc:string", "error:string"};
  for (const Action& action : actions.all) columns.push_back(action.name + ":int");
  table.titles["objectanimationresid"] = TableTitles(columns);
  for (const SourceRow& one : all) {
    if (one.row->m_Type != eResType::eModel) continue;
    std::vector<std::string> cells{toText(one.row->m_ResID), one.row->m_OrgName, ""};
    bool any = false;
    // The same order as the columns above, so each cell falls under its animation. 0 stands for a
    // clip that the model hasn't got, and a model without any gets no row.
    for (const Action& action : actions.all) {
      const auto clip = clips.find(one.row->m_OrgName + "_" + action.name);
      any |= clip != clips.end();
      cells.push_back(toText(clip == clips.end() ? 0 : clip->second));
    }
    if (any) table.tables["objectanimationresid"].push_back(std::move(cells));
  }
  return table;
}

// The source is a glTF file. The row's text names its animation, behind whether that is played again and again.
Bytes PackClip(PackJob& job) {
  job.use(parentFolder(job.source));  // its numbers may lie beside it
  const bool loops = job.row.m_ExtString.starts_with(kLoop);
  // Only the two prefixes are accepted. The rest of the text is the clip's name in the glTF file,
  // as ClipsOfFigure wrote it.
  if (!loops && !job.row.m_ExtString.starts_with(kOnce)) throw job.wrong("the text is like \"" + kLoop + "walk\"");
  const std::shared_ptr<GltfFile> file = OpenGltf(job.source);
  AnimationClip& clip = *file->makeClip(job.row.m_ExtString.substr(kLoop.size()));
  clip.wrapMode = loops ? WrapMode::Loop : WrapMode::Once;
  KerrowStream out;
  WriteClip(out, clip);
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

}  // namespace client
