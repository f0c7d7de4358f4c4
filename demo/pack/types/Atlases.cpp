// An atlas: a folder of PNG files, each a sprite that is called like its file. atlas.json may say more:
//
//   {"borders": {"button": 24, "window": [40, 76, 40, 40]},    // all four edges; or left, top, right, bottom
//    "shader": "Unlit/Transparent Colored", "pixelSize": 1}
#include <algorithm>
#include <bit>
#include <cstring>

#include "demo/pack/WrittenJson.h"
#include "demo/pack/types/Types.h"
#include "platform/base/image.h"
#include "platform/base/pack.h"
#include "platform/gfx/material/shader.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UIAtlas.h"

namespace client {

namespace {

// Around each sprite its edge is repeated, so that filtering never reaches a neighbour.
constexpr int kMargin = 2;
// The limit for the width. The height never exceeds the width, so it holds for both.
constexpr int kLargestSheet = 4096;

// x and y are set by shelve() and leave out the margin. The borders stand in the order left, top,
// right, bottom, in pixels of the picture; 0 means none.
struct Piece {
  std::string name;
  Picture picture;
  int x = 0, y = 0;  // on the sheet, from its top left
  std::array<int64_t, 4> borders{};

  int width() const { return picture.width; }
  int height() const { return picture.height; }
};

// Four bytes to a pixel, the last of them its opacity. Nothing is checked here, so callers clamp x
// and y or know that they lie inside.
uint8_t* pixel(Picture& picture, int x, int y) { return &picture.pixels[size_t(y * picture.width + x) * 4]; }

// Invisible pixels take the colour of a visible neighbour: else filtering draws a dark rim.
void bleed(Picture& picture) {
  // Works in place: only the three colour bytes are copied and the opacity stays 0, so a pixel
  // that was filled is never taken as a source for the next.
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      uint8_t* own = pixel(picture, x, y);
      uint8_t strongest = 0;
      // Counts through the 3 x 3 square around the pixel: 0 is one corner, 4 the pixel itself, 8
      // the opposite corner. The most opaque neighbour wins, the first of equals. If none is
      // visible, the pixel keeps its colour.
      for (int near = 0; own[3] == 0 && near < 9; ++near) {
        const uint8_t* other = pixel(picture, std::clamp(x + near % 3 - 1, 0, picture.width - 1),
                                     std::clamp(y + near / 3 - 1, 0, picture.height - 1));
        if (other[3] <= strongest) continue;
        strongest = other[3];
        std::memcpy(own, other, 3);
      }
    }
}

// In rows, the tallest first. Returns the height that they need at this width.
int shelve(std::vector<Piece*>& byHeight, int width) {
  // At width 32, pictures of 20 x 10 and 12 x 8 need 24 and 16 with their margins. Together that
  // is 40, so the second starts a new row at 14, lies at (2, 16), and the height is 26.
  int x = 0, top = 0, bottom = 0;
  for (Piece* piece : byHeight) {
    const int room = piece->width() + 2 * kMargin;
    // Larger than any width, so the caller tries again with a wider sheet.
    if (room > width) return INT32_MAX;
    if (x + room > width) x = 0, top = bottom;
    piece->x = x + kMargin;
    piece->y = top + kMargin;
    x += room;
    bottom = std::max(bottom, top + piece->height() + 2 * kMargin);
  }
  return bottom;
}

Picture sheetOf(std::vector<Piece>& pieces, const PackJob& job) {
  // Pointers into `pieces`: sorting them leaves the pieces in their order, while the places that
  // are found land in the pieces themselves. The vector mustn't grow meanwhile.
  std::vector<Piece*> byHeight;
  for (Piece& piece : pieces) byHeight.push_back(&piece);
  std::ranges::stable_sort(byHeight, std::greater(), &Piece::height);
  Picture sheet{32};
  // Doubles the width until the rows are no higher than it. Each try overwrites the places of the
  // one before, so those of the last, fitting width remain.
  while ((sheet.height = shelve(byHeight, sheet.width)) > sheet.width)
    if ((sheet.width *= 2) > kLargestSheet) throw job.wrong("the pictures don't fit a sheet of 4096 x 4096");
  // Rounds up to a power of two, 26 to 32. As the width is one too, the height still doesn't
  // exceed it.
  sheet.height = int(std::bit_ceil(uint32_t(sheet.height)));
  sheet.pixels.resize(size_t(sheet.width * sheet.height) * 4);
  for (Piece& piece : pieces) {
    // Places count from the top, but the rows of pixels from the bottom. In a sheet 64 high, a
    // piece 10 high at y = 2 fills the rows 52 to 61.
    const int bottom = sheet.height - piece.y - piece.height();
    // Runs over the margin as well. There the clamped source repeats the nearest edge pixel, so x
    // = -2 and x = -1 both read column 0.
    for (int y = -kMargin; y < piece.height() + kMargin; ++y)
      for (int x = -kMargin; x < piece.width() + kMargin; ++x)
        std::memcpy(pixel(sheet, piece.x + x, bottom + y),
                    pixel(piece.picture, std::clamp(x, 0, piece.width() - 1), std::clamp(y, 0, piece.height() - 1)), 4);
  }
  return sheet;
}

std::vector<Piece> readPieces(const PackJob& job) {
  std::vector<Piece> pieces;
  // The name is the file's without its folder and the four characters of .png. The catch turns
  // both a repeated name and a picture that can't be decoded into an error that tells the file.
  for (const std::string& file : listFiles(job.source, "*.png", true)) try {
      const std::string name = fileName(file).substr(0, fileName(file).size() - 4);
      if (std::ranges::count(pieces, name, &Piece::name)) throw BadData("another picture has this name");
      bleed(pieces.emplace_back(name, decodePicture(readFile(file))).picture);
    } catch (const BadData& e) {
      throw SourceError(file, 0, e.what());
    }
  if (pieces.empty()) throw job.wrong("the folder has no .png files");
  return pieces;
}

void readBorders(const WrittenJson& all, std::vector<Piece>& pieces) {
  for (const WrittenJson& one : all.parts) {
    const auto piece = std::ranges::find(pieces, one.key, &Piece::name);
    if (piece == pieces.end()) throw one.wrong("there is no picture " + one.key + ".png");
    if (one.value.isArray() && one.parts.size() != 4)
      throw one.wrong("borders are one number, or left, top, right, bottom");
    auto& edges = piece->borders;
    // A single number is read four times, once for each edge. So 24 needs a picture of at least 48
    // x 48, since opposite borders may meet but not overlap.
    for (size_t i = 0; i < 4; ++i)
      edges[i] = (one.value.isArray() ? one.parts[i] : one).as(Json::Kind::Whole).value.whole();
    if (std::ranges::min(edges) < 0 || edges[0] + edges[2] > piece->width() || edges[1] + edges[3] > piece->height())
      throw one.wrong("the borders don't fit the picture");
  }
}

Json treeOf(const std::string& name, const std::vector<Piece>& pieces, double pixelSize) {
  Json sprites;
  for (const Piece& piece : pieces) {
    Json sprite;
    sprite.set("name", piece.name).set("x", piece.x).set("y", piece.y);
    sprite.set("width", piece.width()).set("height", piece.height());
    const char* edges[] = {"borderLeft", "borderTop", "borderRight", "borderBottom"};
    for (size_t i = 0; i < 4; ++i)
      if (piece.borders[i]) sprite.set(edges[i], piece.borders[i]);
    sprites.add(std::move(sprite));
  }
  Json atlas;
  atlas.set("type", classOf<UIAtlas>().name());
  atlas.set("fields", Json().set("material", "@" + name).set("mSprites", sprites).set("mPixelSize", pixelSize));
  return Json().set("name", name).set("components", Json::Array{atlas});
}

Bytes pack(PackJob& job) {
  const std::string &name = job.row.m_OrgName, file = joinPath(job.source, "atlas.json");
  // The pictures come first, because the borders are checked against their sizes. Without an
  // atlas.json there are no settings to go through, and the defaults stay.
  std::vector<Piece> pieces = readPieces(job);
  const WrittenJson settings = fileExists(file) ? WrittenJson::read(file).as(Json::Kind::Object) : WrittenJson();
  std::string shader = "Unlit/Transparent Colored";
  double pixelSize = 1;
  for (const WrittenJson& setting : settings.parts) {
    if (setting.key == "borders") {
      readBorders(setting.as(Json::Kind::Object), pieces);
    } else if (setting.key == "shader") {
      if (!Shader::find(shader = setting.text())) throw setting.wrong("there is no shader \"" + shader + "\"");
    } else if (setting.key == "pixelSize") {
      pixelSize = setting.as(Json::Kind::Double).value.number();
      if (pixelSize < 0.25 || pixelSize > 4) throw setting.wrong("pixelSize lies between 0.25 and 4");
    } else {
      throw setting.wrong("an atlas has no \"" + setting.key + "\", but borders, shader and pixelSize");
    }
  }
  ZipWriter zip;
  const auto add = [&](const char* extension, const Json& json) {
    zip.add(name + extension, ByteView(writeJson(json)).copy());
  };
  // This has to come before the tree: sheetOf() sets the place of each piece, and treeOf() writes
  // it down. The other way round every sprite would lie at 0, 0.
  zip.add(name + ".png", encodePng(sheetOf(pieces, job)), 0);
  add(".material.json", Json().set("shader", shader).set("textures", Json().set("_MainTex", "@" + name)));
  add(".tree.json", treeOf(name, pieces, pixelSize));
  return FinishBundle(job, zip);
}

}  // namespace

Bytes PackAtlas(PackJob& job) {
  if (!folderExists(job.source)) throw job.wrong("an atlas is a folder of .png files");
  NeedPackManagers();
  // Each view that uses it asks again, to check its sprites.
  static std::map<std::string, std::pair<std::string, Bytes>> made;
  // The sum is stored only after pack() has succeeded. If that throws, the old sum stays and the
  // next call packs again instead of returning a stale file.
  auto& [sum, file] = made[job.row.m_OrgName];
  if (const std::string now = SumOf(job.source); now != sum) {
    file = pack(job);
    sum = now;
  }
  return file;
}

}  // namespace client
