/*
 * Turns a SpriteFillJob into quads with positions, texture coordinates and colours. The fills
 * first flip the texture rectangle and add the grey offset, then divide area and texture alike: by
 * the four lines of a Grid, by tiles, or by shares between 0 and 1. Sliced, advanced and mirrored
 * sliced fills share Grid; tiled and advanced ones share addTiles; the radial ones cut their parts
 * in addSwept. Sizes and borders are in the units of the area, while outer and inner are in
 * texture coordinates.
 */
#include "ui/sprites/SpriteFills.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"

namespace client {

namespace {

// More than a draw call takes: a size gone wrong ends as its error, not as a lack of memory.
constexpr int32_t kMostTiles = 16384;

// Both V edges move by the same amount, so the height taken from the texture stays the same.
Vec4 raised(Vec4 uv, float by) { return uv + Vec4(0, by, 0, by); }

// The part of a rectangle between shares of its size.
Vec4 part(Vec4 rect, Vec4 shares) {
  // Works for flipped rectangles too, as it only interpolates. Shares (0.5, 0, 1, 1) of (10, 0,
  // 30, 8) give (20, 0, 30, 8).
  const Vec4 low(rect.x, rect.y, rect.x, rect.y), high(rect.z, rect.w, rect.z, rect.w);
  return low * (1.0f - shares) + high * shares;
}

// --- Nine cells

// The four lines that cut each axis, and their texture coordinates.
struct Grid {
  std::array<Vec2, 4> at, uv;

  // Borders are exchanged along with the texture edges, or a flipped picture's wide border would
  // be squeezed into the narrow one's place. An area from -50 to 50 with borders of 8 has its x
  // lines at -50, -42, 42 and 50.
  Grid(const SpriteFillJob& job, Vec4 area) {
    Vec4 border = job.border;
    if (SpriteFillJob::flipsX(job.flip)) std::swap(border.x, border.z);
    if (SpriteFillJob::flipsY(job.flip)) std::swap(border.y, border.w);
    const Vec4 o = raised(SpriteFillJob::flipped(job.outer, job.flip), job.addToV);
    const Vec4 i = raised(SpriteFillJob::flipped(job.inner, job.flip), job.addToV);
    at = {Vec2(area), Vec2(area + border), Vec2(area.z - border.z, area.w - border.w), Vec2(area.z, area.w)};
    uv = {Vec2(o), Vec2(i), Vec2(i.z, i.w), Vec2(o.z, o.w)};
  }
  static Vec4 cell(const std::array<Vec2, 4>& lines, size_t x, size_t y) {
    return {lines[x].x, lines[y].y, lines[x + 1].x, lines[y + 1].y};
  }
};

void addSlices(const SpriteFillJob& job, const Grid& grid, UIGeometry& out) {
  const bool hollow = job.centerType == eAdvancedType::eAT_Invisible;
  const auto colorOf = [&](size_t line) { return line < 2 ? job.bottomColor : job.topColor; };
  out.Reserve(hollow ? 32 : 36);
  for (size_t x = 0; x < 3; ++x)
    for (size_t y = 0; y < 3; ++y)
      if (!hollow || x != 1 || y != 1)
        out.AddQuad(Grid::cell(grid.at, x, y), Grid::cell(grid.uv, x, y), colorOf(y), colorOf(y + 1));
}

// --- Tiles

Vec2 tileSizeOf(const SpriteFillJob& job) {
  // Texture coordinates times texture size are pixels: a width of 0.125 in a texture of 256 gives
  // 32, then scaled by pixelSize.
  return Vec2(job.inner.width, job.inner.height) * job.textureSize * job.pixelSize;
}

// Rows from the bottom; the last tile of a row or column is cut. A side of 0 stretches the tile along that axis.
void addTiles(Vec4 area, Vec4 uv, Vec2 tile, const Color& color, UIGeometry& out) {
  const Vec2 low(area), high(area.z, area.w);
  glm::ivec2 count(1);
  // This is the quotient less 0.001, rounded up: 100 over tiles of 32 is 3.125 and gives 4, while
  // 3.0005 gives 3. A side without extent gives 0, and nothing is drawn.
  for (int axis : {0, 1})  // rounding errors make no further tile
    if (tile[axis] > 0) count[axis] = std::clamp(-floorToInt(0.001f - (high - low)[axis] / tile[axis]), 0, kMostTiles);
  // Limits the product as well as the sides: it is at most kMostTiles plus one row, so it fits an
  // int.
  if (count.x > 0) count.y = std::min(count.y, kMostTiles / count.x + 1);
  out.Reserve(size_t(count.x * count.y) * 4);

  for (int row = 0; row < count.y; ++row)
    for (int column = 0; column < count.x; ++column) {
      const glm::ivec2 index(column, row);
      Vec2 from = low + Vec2(index) * tile, to = low + Vec2(index + 1) * tile, share(1.0f);
      for (int axis : {0, 1}) {
        if (index[axis] + 1 < count[axis]) continue;
        to[axis] = high[axis];
        // The last of the 4 tiles above is 4 wide and shows 4 / 32 = 0.125 of the picture. A last
        // tile that rounding made slightly too wide would ask for more than the picture, hence the
        // limit of 1.
        if (tile[axis] > 0) share[axis] = std::min(1.0f, (to - from)[axis] / tile[axis]);
      }
      out.AddQuad({from, to}, part(uv, {0, 0, share}), color);
    }
}

// --- The hand of a clock

using Quad = std::array<Vec2, 4>;

// Corners go from bottom left to top left, top right and bottom right, so corner + 2 is the
// opposite one. The corner arithmetic below relies on this order.
Quad quadOf(Vec4 r) { return {Vec2(r.x, r.y), Vec2(r.x, r.w), Vec2(r.z, r.w), Vec2(r.z, r.y)}; }

// Cuts a quad along a ray from one of its corners, which meets the opposite edges at these shares.
void RadialCutCosSin(Quad& p, Vec2 ray, bool invert, size_t corner) {
  const Vec2 cut(lerp(p[corner].x, p[(corner + 2) % 4].x, ray.x), lerp(p[corner].y, p[(corner + 2) % 4].y, ray.y));
  Vec2& opposite = p[(corner + 2) % 4];
  // The neighbours of the corner above or below it, and beside it.
  Vec2 &upright = p[(corner + (corner % 2 ? 3 : 1)) % 4], &level = p[(corner + (corner % 2 ? 1 : 3)) % 4];
  // Inverted keeps what lies between the ray and the upright side, otherwise what lies between the
  // level side and the ray. Where a triangle remains, two corners fall together, so that it still
  // has four vertices.
  if (invert) {
    if (ray.y > ray.x) opposite.x = level.x = cut.x;
    level.y = cut.y;
  } else {
    if (ray.x > ray.y) opposite.y = upright.y = cut.y;
    upright.x = cut.x;
  }
}

// What a hand that turns about one corner of a part of the picture has swept of it.
void addSwept(const SpriteFillJob& job, Vec4 uv, Vec4 shares, float fill, bool invert, size_t corner, UIGeometry& out) {
  // Callers pass what is left for this part, which is negative while the hand has not reached it
  // and above 1 once it has passed.
  if (fill < 0.001f) return;
  Quad at = quadOf(part(job.area, shares)), uvs = quadOf(part(uv, shares));
  // From the level side to the upright one is counterclockwise at even corners and clockwise at
  // odd ones. The change keeps one sense of turning for callers: clockwise if inverted.
  if (corner % 2) invert = !invert;
  if (invert || fill <= 0.999f) {
    const float turned = std::min(fill, 1.0f), angle = (invert ? 1 - turned : turned) * std::numbers::pi_v<float> / 2;
    // Scaled so that the longer component is 1 and the ray ends on an edge. At 45 degrees it is
    // (1, 1), the opposite corner; at 30 degrees about (1, 0.58).
    const Vec2 ray = Vec2(std::cos(angle), std::sin(angle)) / std::max(std::cos(angle), std::sin(angle));
    RadialCutCosSin(at, ray, invert, corner);
    // The same cut for the texture coordinates keeps the picture undistorted.
    RadialCutCosSin(uvs, ray, invert, corner);
  }
  for (size_t i = 0; i < 4; ++i) {
    out.verts.emplace_back(at[i], 0);
    out.uvs.push_back(uvs[i]);
    out.cols.push_back(job.color);
  }
}

}  // namespace

Vec4 SpriteFillJob::flipped(const Rect& uv, eUISpriteFlip flip) {
  Vec4 edges(uv.x, uv.y, uv.xMax(), uv.yMax());
  if (flipsX(flip)) std::swap(edges.x, edges.z);
  if (flipsY(flip)) std::swap(edges.y, edges.w);
  return edges;
}

void SpriteFillJob::simple(UIGeometry& out) const {
  out.Reserve(4);
  out.AddQuad(area, raised(flipped(outer, flip), addToV), bottomColor, topColor);
}

void SpriteFillJob::sliced(UIGeometry& out) const {
  if (border == Vec4(0.0f)) return simple(out);
  addSlices(*this, Grid(*this, area), out);
}

void SpriteFillJob::tiled(UIGeometry& out) const {
  const Vec2 tile = tileSizeOf(*this);
  // A little below 2, so that rounding can't reject a tile of 2. Smaller tiles, and those of a job
  // without textureSize, draw nothing.
  constexpr float kSmallest = 1.999f;
  if (tile.x >= kSmallest && tile.y >= kSmallest)
    addTiles(area, raised(flipped(inner, flip), addToV), tile, color, out);
}

void SpriteFillJob::filled(UIGeometry& out, eUISpriteFillDirection direction, float amount, bool invert) const {
  using Direction = eUISpriteFillDirection;
  if (amount < 0.001f) return;
  const Vec4 uv = raised(flipped(outer, flip), addToV);
  Vec4 shares(0, 0, 1, 1);
  if (amount < 1) {
    switch (direction) {
      case Direction::eHorizontal:
      case Direction::eVertical: {
        const int axis = direction == Direction::eVertical;
        // Moves one edge: the right or top one to amount, or inverted the left or bottom one to 1
        // - amount. Vertical, inverted and 0.25 leaves the top quarter.
        shares[invert ? axis : axis + 2] = invert ? 1 - amount : amount;
        break;
      }
      case Direction::eRadial90:
        return addSwept(*this, uv, shares, amount, invert, 0, out);
      case Direction::eRadial180:
        for (size_t side = 0; side < 2; ++side) {
          // The hand turns about the middle of the bottom edge, clockwise from the left unless
          // inverted. At 0.75 the left half gets 1.5 and is full, the right half gets 0.5.
          const float left = float(side) / 2, before = float(invert ? 1 - side : side);
          addSwept(*this, uv, {left, 0, left + 0.5f, 1}, 2 * amount - before, !invert, (side + 3) % 4, out);
        }
        return;
      case Direction::eRadial360:
        for (size_t quarter = 0; quarter < 4; ++quarter) {
          const Vec2 low = quadOf({0, 0, 0.5f, 0.5f})[quarter];
          // The corner of this quarter that lies at the centre of the picture. Its number also
          // gives the order: counterclockwise from the top, or clockwise if inverted. At 0.375 the
          // top left quarter is full and the bottom left one half swept.
          const size_t centre = (quarter + 2) % 4;
          const float before = float(invert ? centre : 3 - centre);
          addSwept(*this, uv, {low, low + 0.5f}, 4 * amount - before, invert, centre, out);
        }
        return;
    }
  }
  out.AddQuad(part(area, shares), part(uv, shares), color);
}

void SpriteFillJob::advanced(UIGeometry& out) const {
  if (textureSize.x == 0) return;
  if (border == Vec4(0.0f)) return simple(out);
  const Grid grid(*this, area);
  // At least 1, since addTiles would take a side of 0 as stretched.
  const Vec2 tile = glm::max(tileSizeOf(*this), 1.0f);
  const eAdvancedType columns[] = {leftType, centerType, rightType}, rows[] = {bottomType, centerType, topType};
  const auto visible = [](eAdvancedType type) { return type != eAdvancedType::eAT_Invisible; };
  for (size_t x = 0; x < 3; ++x)
    for (size_t y = 0; y < 3; ++y) {
      const bool isCorner = x != 1 && y != 1;
      const eAdvancedType type = x == 1 ? rows[y] : columns[x];
      // A corner takes the type of its column, but is left out only if its row is invisible too.
      if (!visible(type) && !(isCorner && visible(rows[y]))) continue;
      // Corners are never tiled, edges only along their length.
      const Vec2 repeated = type == eAdvancedType::eAT_Tiled ? tile * Vec2(x == 1, y == 1) : Vec2(0.0f);
      addTiles(Grid::cell(grid.at, x, y), Grid::cell(grid.uv, x, y), repeated, color, out);
    }
}

void SpriteFillJob::mirrored(UIGeometry& out) const {
  if (textureSize.x == 0) return;
  Vec4 uv = raised(flipped(inner, flip), addToV);
  // Flipped, the right edge has the lower coordinate, so inwards is upwards in value.
  uv.z += (flipsX(flip) ? kSeamInset : -kSeamInset) / textureSize.x;
  const float middle = (area.x + area.z) / 2;
  out.AddQuad({area.x, area.y, middle, area.w}, uv, color);
  out.AddQuad({middle, area.y, area.z, area.w}, {uv.z, uv.y, uv.x, uv.w}, color);
}

void SpriteFillJob::mirroredSliced(UIGeometry& out) const {
  if (textureSize.x == 0) return;
  if (border == Vec4(0.0f)) return simple(out);
  const float middle = (area.x + area.z) / 2;
  Grid half(*this, {area.x, area.y, middle, area.w});
  half.uv[3].x += (flipsX(flip) ? kSeamInset : -kSeamInset) / textureSize.x;
  addSlices(*this, half, out);

  // The loop overwrites lines that it still has to read, so it needs a copy. With borders of 8 and
  // the middle at 0, the lines -50, -42, -8, 0 become 0, 8, 42, 50, again in rising order as the
  // cells need them.
  const Grid left = half;
  for (size_t i = 0; i < 4; ++i) {
    half.at[i].x = 2 * middle - left.at[3 - i].x;
    half.uv[i].x = left.uv[3 - i].x;
  }
  addSlices(*this, half, out);
}

}  // namespace client
