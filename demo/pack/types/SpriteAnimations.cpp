// The animations of a sprite figure. Its folder has sprites.json, and for each animation in that a sheet of its name:
//
//   {"run": {"frames": 8, "seconds": 0.6, "pivot": [64, 16], "anchors": [[0, 0], ...]}}      and run.png
//
// A sheet has a column for each frame and five rows, from the top: the figure from behind, then turned to the left by
// 45, 90, 135 and 180 degrees. The pivot is the pixel of a frame, from its bottom left, that stands on the figure's
// place. A sprite that follows another is moved by its anchor of that row less the other's.
//
// Each becomes a resource "FIGURE_ANIMATION" of the type overridecontroller.
#include "core/config/RenderConfig.h"
#include "demo/pack/WrittenJson.h"
#include "demo/pack/types/Clips.h"
#include "demo/pack/types/Types.h"
#include "objects/flat/SpriteObject2D.h"
#include "platform/base/image.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/io/file.h"

namespace client {

namespace {

constexpr int32_t kRows = SpriteObject2D::kDrawnDirections, kMostFrames = 256;

std::string listOf(const std::string& folder) { return joinPath(folder, "sprites.json"); }

Vec2 pointOf(const WrittenJson& json) {
  if (json.parts.size() != 2 || !json.parts[0].value.isNumber() || !json.parts[1].value.isNumber())
    throw json.wrong("a point is [x, y]");
  return {json.parts[0].value.number(), json.parts[1].value.number()};
}

struct Sheet {
  explicit Sheet(const WrittenJson& json) : seconds(json["seconds"].value.number()) {
    for (const WrittenJson& member : json.parts)
      if (member.key != "frames" && member.key != "seconds" && member.key != "pivot" && member.key != "anchors")
        throw member.wrong("an animation has frames, seconds, pivot and anchors, but no " + member.key);
    const int64_t count = json["frames"].value.whole();
    if (count < 1 || count > kMostFrames || !(seconds > 0) || !json.find("pivot"))
      throw json.wrong(json.key + " needs its frames, seconds and pivot");
    frames = int32_t(count);
    pivot = pointOf(json["pivot"]);
    for (const WrittenJson& anchor : json["anchors"].parts)
      anchors += toText(pointOf(anchor).x) + "_" + toText(pointOf(anchor).y) + "_0|";
  }
  int32_t frames;
  double seconds;
  Vec2 pivot;
  std::string anchors;
};

void addAsset(ZipWriter& zip, const std::string& name, const char* type, Json fields) {
  zip.add(name + ".asset.json", ByteView(writeJson(Json().set("type", type).set("fields", std::move(fields)))).copy());
}

// The sprites of one row, and the clip that shows them in turn.
void addDirection(ZipWriter& zip, const Sheet& sheet, Vec2 cell, int32_t row) {
  const std::string clip = "side" + toText(row);
  Json keys;
  for (int32_t frame = 0; frame <= sheet.frames; ++frame) {
    const std::string sprite = clip + "_" + toText(std::min(frame, sheet.frames - 1));
    keys.add(Json().set("time", sheet.seconds * frame / sheet.frames).set("asset", "@" + sprite));
    if (frame == sheet.frames) break;  // that key only makes the last frame last
    const Json rect = Json::Array{cell.x * float(frame), cell.y * float(kRows - 1 - row), cell.x, cell.y};
    Json fields;
    fields.set("texture", "@sheet").set("rect", rect).set("textureRect", rect);
    fields.set("pivot", Json::Array{sheet.pivot.x / cell.x, sheet.pivot.y / cell.y});
    addAsset(zip, sprite, "Sprite", fields.set("pixelsPerUnit", RenderConfig::OrgWidthPixel));
  }
  const Json track = Json().set("className", "SpriteRenderer").set("property", "sprite").set("keys", keys);
  addAsset(zip, clip, "AnimationClip", Json().set("assetTracks", Json::Array{track}));
}

}  // namespace

// None for other models.
std::vector<SourceRow> SpritesOfFigure(const SourceRow& model, const Sources& content) {
  std::vector<SourceRow> rows;
  if (!fileExists(listOf(model.source))) return rows;
  const WrittenJson list = WrittenJson::read(listOf(model.source));
  const Actions actions(content);
  for (const WrittenJson& animation : list.parts) {
    const std::string picture = joinPath(model.source, animation.key + ".png");
    if (!fileExists(picture)) throw animation.wrong("there is no sheet " + animation.key + ".png");
    const auto row =
        std::make_shared<ResInfo>(model.row->m_OrgName + "_" + animation.key, "anims/", 0, eResType::eSprite, 0, 0);
    row->m_ResExr = int32_t(uint32_t(actions.named(animation.key).number) << 24);
    row->m_ExtString = Sheet(animation).anchors;
    rows.push_back({row, picture, model.later});
  }
  return rows;
}

// The source is the sheet.
Bytes PackSpriteAnimation(PackJob& job) {
  const std::string file = fileName(job.source), name = file.substr(0, file.rfind('.'));
  const WrittenJson list = WrittenJson::read(job.use(listOf(parentFolder(job.source))));
  if (!list.find(name)) throw list.wrong("there is no animation " + name);
  const Sheet sheet(list[name]);
  const Actions actions(job.content);
  job.use(actions.file);

  Bytes png = readFile(job.source);
  const Picture picture = decodePicture(png);
  if (picture.width % sheet.frames != 0 || picture.height % kRows != 0)
    throw job.wrong("the sheet needs " + toText(sheet.frames) + " columns and 5 rows, all of one size");
  ZipWriter zip;
  zip.add("sheet.png", std::move(png), 1);
  for (int32_t row = 0; row < kRows; ++row)
    addDirection(zip, sheet, {picture.width / sheet.frames, picture.height / kRows}, row);

  Json states;
  for (int32_t direction = 0; const char* state : SpriteObject2D::s_DirNames) {
    const std::string clip = "@side" + toText(std::min(direction, 8 - direction));
    states.add(Json().set("name", state).set("clip", clip).set("loop", actions.named(name).loops));
    ++direction;
  }
  addAsset(zip, "controller", "AnimatorOverride", Json().set("layers", Json::Array{Json().set("states", states)}));
  return FinishBundle(job, zip);
}

}  // namespace client
