#include "demo/pack/types/Clips.h"

#include <algorithm>
#include <cmath>

#include "core/streams/UtilCompress.h"
#include "demo/pack/AssetFiles.h"
#include "demo/pack/GltfFile.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

namespace client {

Actions::Actions(const Sources& content) : file(content.find("tables/animation.csv")) {
  if (file.empty()) throw Error("figures need the table tables/animation.csv");
  SourceTable table(file);
  for (int32_t row = 0; row < table.csv.GetRows(); ++row)
    all.push_back({table.csv.GetIntData(row, 0), table.csv.GetData(row, 1), table.csv.GetBoolData(row, 2)});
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

std::string GltfOf(const std::string& folder, const std::string& name) {
  for (const char* extension : {".gltf", ".glb"})
    if (const std::string path = joinPath(folder, name + extension); fileExists(path)) return path;
  return "";
}

std::vector<SourceRow> ClipsOfFigure(const SourceRow& model, const Sources& content) {
  const std::string path = GltfOf(model.source, model.row->m_OrgName);
  if (path.empty()) return SpritesOfFigure(model, content);
  std::vector<SourceRow> rows;
  Blaming(path, [&] {
    GltfFile file(path);
    if (!file.isFigure() || file.clipNames().empty()) return;
    const Actions actions(content);
    for (const std::string& name : file.clipNames()) {
      const auto row = std::make_shared<ResInfo>(model.row->m_OrgName + "_" + name, "anims/", 0, eResType::eAnim, 0, 0);
      // The animation in the top byte, its milliseconds below.
      const auto length = uint32_t(std::clamp(std::round(file.makeClip(name)->length() * 1000), 0.0f, float(0xffffff)));
      row->m_ResExr = int32_t(uint32_t(actions.named(name).number) << 24 | length);
      row->m_ExtString = name;
      rows.push_back({row, path, model.later});
    }
  });
  return rows;
}

void AddClipsRow(PackJob& job, eResType type, const std::vector<std::string>& clips) {
  if (clips.empty()) return;
  const Actions actions(job.content);
  job.use(actions.file);
  std::vector<std::string> columns{"id:int", "desc:string", "error:string"},
      cells{toText(job.row.m_ResID), job.row.m_OrgName, ""};
  for (const Action& action : actions.all) {
    const bool has = std::ranges::find(clips, action.name) != clips.end();
    columns.push_back(action.name + ":int");
    cells.push_back(toText(has ? job.numberOf(type, job.row.m_OrgName + "_" + action.name) : 0));
  }
  job.addRow("objectanimationresid", columns, cells);
}

// The source is a glTF file, and the row's text names its animation.
Bytes PackClip(PackJob& job) {
  job.use(parentFolder(job.source));  // its numbers may lie beside it
  GltfFile file(job.source);
  AnimationClip& clip = *file.makeClip(job.row.m_ExtString);
  clip.wrapMode = WrapMode::Once;
  if (file.isFigure()) {
    const Actions actions(job.content);
    job.use(actions.file);
    if (actions.named(clip.name()).loops) clip.wrapMode = WrapMode::Loop;
  }
  KerrowStream out;
  WriteClip(out, clip);
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

}  // namespace client
