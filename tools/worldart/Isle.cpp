// The 2D map: a garden on an island, with a wall across its middle. Its map2d.json names the same places.
#include "platform/io/file.h"
#include "tools/art/Canvas.h"
#include "tools/worldart/Model.h"

namespace art {

namespace {

// Paints the pictures of the island map and writes them into maps/isle: the ground, a wall, a tree
// crown, the sea behind, and a small raster of marks. Shapes are functions that tell how far a
// place lies outside, negative within; Sheet turns such distances into soft-edged paint, and what
// is painted later covers what came before. The functions land, pond, walkway and jetty and the
// lists of trees and rocks serve both the painting and the marks, so moving one of them changes
// the picture and what is blocked together.
constexpr float kPixels = 64, kSide = 24;  // to a unit; units
constexpr uint32_t kSea = 0x3a86a8, kShade = 0x1d3a4a;
const Vec2 kMiddle(12, 12), kPond(18.6f, 15.6f), kJetty(12, 2.6f);
const Vec2 kTrees[] = {{15.6f, 15.4f}, {5.2f, 15.2f}, {18.6f, 7.6f}, {5.6f, 7.4f}, {10, 19}};
const Vec2 kRocks[] = {{20.2f, 12.2f}, {3.6f, 11.4f}, {15.4f, 4.9f}, {14.6f, 19.8f}};

// A canvas whose places are units.
struct Sheet {
  Canvas canvas;
  // What stays clear has this colour, so that edges don't darken.
  Sheet(Vec2 size, uint32_t clear) : canvas(int(size.x * kPixels), int(size.y * kPixels)) {
    canvas.paint([&](float, float) { return hex(clear, 1e-4f); });
  }
  // Visits only the pixels of a square around the shape, so `reach` has to include its soft edge;
  // the callers add 0.1 units, 6.4 pixels. The added 1 keeps the pixel in which the far side ends,
  // as `to` itself is left out.
  void paint(Vec2 around, float reach, const std::function<Color(Vec2)>& brush) {
    const glm::ivec2 from((around - reach) * kPixels), to((around + reach) * kPixels + 1.f);
    for (int y = from.y; y < to.y; ++y)
      for (int x = from.x; x < to.x; ++x) canvas.blend(x, y, brush((Vec2(x, y) + 0.5f) / kPixels));
  }
  void paint(const std::function<Color(Vec2)>& brush) {
    canvas.paint([&](float x, float y) { return brush(Vec2(x, y) / kPixels); });
  }
  // The distance is exact along the shorter axis and too small along the longer one, so the edge
  // is softer at the long ends: with radii 1.5 and 0.7, a place 0.1 beyond the end counts as
  // 0.047.
  void oval(Vec2 at, Vec2 radii, Color color) {
    paint(at, std::max(radii.x, radii.y) + 0.1f, [&](Vec2 p) {
      return faded(color, inside((glm::length((p - at) / radii) - 1) * std::min(radii.x, radii.y)));
    });
  }
  void box(Vec2 at, Vec2 half, float radius, Color color) {
    paint(at, std::max(half.x, half.y) + 0.1f,
          [&](Vec2 p) { return faded(color, inside(boxDistance(p, at, half, radius))); });
  }
  // Turns units into pixels before asking for the cover, so edges are equally sharp at any size of
  // shape.
  static float inside(float distance) { return cover(distance * kPixels); }
};

// Uses up two seeds, `seed` and the next one; another random number for the same i needs a third
// to be independent.
Vec2 scattered(int i, int seed) { return {random(i, seed), random(i, seed + 1)}; }
float wobble(Vec2 p, float scale) { return noise(p.x * scale, p.y * scale) - 0.5f; }

// How far a place lies outside of each.
float land(Vec2 p) {
  // The two wobbles move the shore by up to 0.55 + 0.125 = 0.675 units in or out.
  return boxDistance(p, kMiddle, {10.3f, 9.2f}, 6) + 1.1f * wobble(p, 0.45f) + 0.25f * wobble(p, 1.3f);
}
float pond(Vec2 p) { return (glm::length((p - kPond) / Vec2(1.25f, 1)) - 1.3f) + 0.4f * wobble(p, 0.9f); }
float jetty(Vec2 p) { return boxDistance(p, kJetty, {1, 1.6f}, 0.05f); }
float walkway(Vec2 p) {
  // Taking the absolute distance leaves only the outline of the rounded box, as a strip 1.24 units
  // wide.
  const float ring = std::abs(boxDistance(p, kMiddle, {4.6f, 2.5f}, 2)) - 0.62f;
  // The smaller distance joins both shapes. The straight piece runs from y 3.5 to 9.5, from the
  // jetty, which ends at 4.2, to the southern side of the ring.
  return std::min(ring, boxDistance(p, {12, 6.5f}, {0.7f, 3}, 0.3f)) + 0.16f * wobble(p, 1.7f);
}
// Grass is painted up to about 0.96 units inside the shore, so 1.3 keeps plants off its edge.
bool isLawn(Vec2 p) { return land(p) < -1.3f && pond(p) > 0.45f && walkway(p) > 0.25f; }

void paintGround(Sheet& sheet) {
  const auto in = Sheet::inside;
  // Layers cover each other in the order of the calls. Subtracting from a distance widens a shape
  // and adding narrows it: `land(p) - 1` reaches a unit out to sea, `land(p) + 0.2f` stops 0.2
  // before the shore.
  const auto layer = [&](uint32_t rgb, float alpha, const std::function<float(Vec2)>& shape) {
    sheet.paint([&](Vec2 p) { return hex(rgb, alpha * in(shape(p))); });
  };
  layer(0x5cb6c2, 0.45f, [](Vec2 p) { return land(p) - 1 + 0.4f * wobble(p, 1.1f); });
  layer(0x7fd0cc, 0.6f, [](Vec2 p) { return land(p) - 0.5f + 0.3f * wobble(p + 7.f, 1.4f); });
  layer(0xf4fbf6, 0.9f, [](Vec2 p) { return land(p) - 0.13f + 0.14f * wobble(p, 3); });
  layer(0xcdb682, 1, land);
  layer(0xecd9a4, 1, [](Vec2 p) { return land(p) + 0.2f; });
  const auto lawn = [](Vec2 p) { return land(p) + 0.85f + 0.22f * wobble(p, 3.5f); };
  // Moved down by 0.1, so a dark rim shows below the southern edges once the lawn itself is
  // painted over it.
  layer(0x4c8a4f, 1, [&](Vec2 p) { return lawn(p + Vec2(0, 0.1f)); });
  layer(0x7db45f, 1, lawn);
  // The larger distance keeps only what lies in both shapes, here lighter patches where the clouds
  // exceed 0.5. The next layer takes those below 0.33, so the two never overlap.
  layer(0x8fc268, 1,
        [&](Vec2 p) { return std::max(lawn(p) + 0.15f, 3 * (0.5f - clouds(p.x * 0.4f, p.y * 0.55f, 3))); });
  layer(0x6ea85a, 1,
        [&](Vec2 p) { return std::max(lawn(p) + 0.15f, 3 * (clouds(p.x * 0.4f, p.y * 0.55f, 3) - 0.33f)); });
  layer(0x5f9a55, 1, [](Vec2 p) { return walkway(p) - 0.07f; });
  layer(0xc2a878, 1, walkway);
  // Overlapping the walkway with itself moved down leaves a darker strip along its northern edges,
  // so it looks sunken; the pond does the same with 0.2.
  layer(0xdfc898, 1, [](Vec2 p) { return std::max(walkway(p), walkway(p + Vec2(0, 0.08f))); });
  layer(0x99a0ab, 1, [](Vec2 p) { return pond(p) - 0.2f + 0.16f * wobble(p, 4); });
  layer(0x2f7394, 1, pond);
  layer(0x55aec0, 1, [](Vec2 p) { return std::max(pond(p), pond(p + Vec2(0, 0.2f))); });
}

void paintGrowth(Sheet& sheet) {
  constexpr uint32_t kFlowers[] = {0xfff6e0, 0xf6d05c, 0xf2a6bc, 0xb9aef5};
  // All growth shares one list of places over the whole map; the place and i decide what grows
  // there, if anything.
  for (int i = 0; i < 2600; ++i) {
    const Vec2 at = scattered(i, 1) * kSide;
    if (walkway(at) < -0.2f && i % 2) sheet.oval(at, Vec2(0.1f, 0.065f) * (0.6f + random(i, 3)), hex(0xc2a878));
    if (!isLawn(at)) continue;
    if (noise(at.x * 0.6f + 9, at.y * 0.6f) > 0.66f) {
      sheet.oval(at - Vec2(0, 0.07f), {0.11f, 0.05f}, hex(0x4c8a4f));
      for (const Vec2& petal : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
        sheet.oval(at + petal * 0.05f, Vec2(0.042f), hex(kFlowers[i % 4]));
      sheet.oval(at, Vec2(0.028f), hex(0xd98f3a));
    } else if (i % 3 == 0) {
      for (const float blade : {-1.f, 0.f, 1.f})
        sheet.oval(at + Vec2(blade * 0.06f, -0.025f * std::abs(blade)), {0.02f, 0.085f - 0.025f * std::abs(blade)},
                   hex(0x569451));
    }
  }
  // Steps of 2.4 radians, close to the golden angle, keep the leaves apart. The last lies 1.04
  // units out and still fits within the pond.
  for (int i = 0; i < 5; ++i) {
    const Vec2 at =
        kPond + Vec2(std::cos(float(i) * 2.4f), 0.7f * std::sin(float(i) * 2.4f)) * (0.4f + 0.16f * float(i));
    sheet.oval(at, {0.24f, 0.17f}, hex(0x4f9d63));
    if (i % 2) sheet.oval(at + Vec2(0, 0.05f), {0.1f, 0.08f}, hex(0xf8c8d4));
  }
}

void paintThings(Sheet& sheet) {
  sheet.box(kJetty + Vec2(0.1f, -0.14f), {1, 1.6f}, 0.05f, hex(kShade, 0.3f));
  sheet.box(kJetty, {1, 1.6f}, 0.05f, hex(0x6b4d3a));
  // Ten planks 0.32 apart and 0.27 deep leave gaps of 0.05 in which the dark base shows.
  for (int i = 0; i < 10; ++i)
    sheet.box(kJetty + Vec2(0, 0.32f * (float(i) - 4.5f)), {0.97f, 0.135f}, 0.03f,
              mixed(hex(0xa3784e), hex(0xc29764), random(i, 8)));
  for (const Vec2& rock : kRocks) {
    sheet.oval(rock + Vec2(0.12f, -0.22f), {0.68f, 0.34f}, hex(kShade, 0.25f));
    sheet.box(rock, {0.55f, 0.42f}, 0.34f, hex(0x7b8494));
    sheet.box(rock + Vec2(-0.06f, 0.13f), {0.43f, 0.26f}, 0.24f, hex(0xb0b7c0));
  }
  // Only the trunk, its shadow and fallen petals belong to the ground; the crown is a picture of
  // its own.
  for (const Vec2& tree : kTrees) {
    sheet.oval(tree + Vec2(0.3f, 0), {1.5f, 0.7f}, hex(kShade, 0.22f));
    for (int i = 0; i < 36; ++i)
      sheet.oval(tree + (scattered(i, int(tree.x)) - 0.5f) * Vec2(3.2f, 1.7f), {0.05f, 0.03f}, hex(0xf8cdd6));
    sheet.oval(tree, {0.34f, 0.14f}, hex(0x5d4030));
    sheet.box(tree + Vec2(0, 0.6f), {0.19f, 0.65f}, 0.05f, hex(0x5d4030));
    sheet.box(tree + Vec2(-0.07f, 0.55f), {0.07f, 0.55f}, 0.05f, hex(0x7d5b42));
  }
}

Picture ground() {
  // Open water isn't painted, so beyond the shallows the picture stays clear.
  Sheet sheet(Vec2(kSide), kSea);
  paintGround(sheet);
  paintGrowth(sheet);
  paintThings(sheet);
  return sheet.canvas.picture();
}

// White plaster between stone and blue tiles.
Picture wall() {
  Sheet sheet({6.5f, 2}, kShade);
  sheet.box({3.35f, 0.42f}, {3.05f, 0.3f}, 0.15f, hex(kShade, 0.25f));
  sheet.box({3.25f, 0.9f}, {3, 0.55f}, 0.03f, hex(0xeadfc6));
  sheet.box({3.25f, 1.2f}, {3, 0.12f}, 0, hex(0xc9bfb2));
  sheet.box({3.25f, 0.47f}, {3, 0.14f}, 0.03f, hex(0x6f7888));
  for (int i = 0; i < 12; ++i)
    sheet.box({0.5f + 0.5f * float(i), 0.48f}, {0.225f, 0.11f}, 0.05f,
              mixed(hex(0x99a0ab), hex(0xb6bcc4), random(i, 5)));
  for (const float x : {0.36f, 2.29f, 4.21f, 6.14f}) sheet.box({x, 0.93f}, {0.09f, 0.33f}, 0, hex(0xb5443a));
  // Each window sits midway between two posts, as 1.32 does between 0.36 and 2.29.
  for (const float x : {1.32f, 3.25f, 5.18f}) {
    sheet.oval({x, 0.88f}, Vec2(0.2f), hex(0x8a6a4a));
    sheet.oval({x, 0.88f}, Vec2(0.15f), hex(0x35604e));
    for (const Vec2& bar : {Vec2(0.16f, 0.016f), Vec2(0.016f, 0.16f)}) sheet.box({x, 0.88f}, bar, 0, hex(0x8a6a4a));
  }
  sheet.box({3.25f, 1.48f}, {3.15f, 0.24f}, 0.08f, hex(0x2f4568));
  for (int i = 0; i < 28; ++i) sheet.box({0.25f + 0.222f * float(i), 1.45f}, {0.075f, 0.23f}, 0.07f, hex(0x54749f));
  sheet.box({3.25f, 1.72f}, {3.2f, 0.075f}, 0.07f, hex(0x7591b8));
  return sheet.canvas.picture();
}

// Of a cherry tree: puffs from shadow to light.
Picture crown() {
  Sheet sheet({4, 3}, 0xc9738f);
  const struct {
    uint32_t color;
    Vec2 shift;
    float size;
  } coats[] = {{0xc9738f, {0, 0}, 1}, {0xe79ab0, {-0.03f, 0.11f}, 0.88f}, {0xf6bccb, {-0.1f, 0.24f}, 0.6f}};
  // Angle, distance and size depend on i alone, so each puff gets its lighter coats on top of
  // itself, smaller and moved to the upper left. The square root spreads puffs evenly over the
  // area instead of crowding the middle.
  for (const auto& coat : coats)
    for (int i = 0; i < 26; ++i) {
      const float angle = float(i) * 2.4f, out = std::sqrt(float(i) / 25);
      const Vec2 at = Vec2(2, 1.45f) + Vec2(1.3f * std::cos(angle), 0.82f * std::sin(angle)) * out;
      sheet.oval(at + coat.shift, Vec2(0.5f, 0.45f) * coat.size * (0.8f + 0.3f * random(i, 2)), hex(coat.color));
    }
  for (int i = 0; i < 70; ++i) {
    const float angle = float(i) * 2.4f, out = std::sqrt(random(i, 4));
    sheet.oval(Vec2(2, 1.55f) + Vec2(1.5f * std::cos(angle), std::sin(angle)) * out, Vec2(0.035f), hex(0xfff0f2));
  }
  return sheet.canvas.picture();
}

Picture sea() {
  Canvas canvas(320, 180);
  canvas.paint(
      [](float x, float y) { return mixed(hex(0x2f7499), hex(kSea), 0.2f + y / 180 + noise(x / 50, y / 14) * 0.3f); });
  return canvas.picture();
}

// A pixel a cell: red is blocked, green lies behind a crown.
Picture marks() {
  Canvas canvas(int(kSide * 2), int(kSide * 2));
  canvas.paint([](float x, float y) {
    // A pixel is half a unit, so the raster has 48 a side.
    const Vec2 p = Vec2(x, y) / 2.f;
    const auto near = [p](const auto& places, Vec2 shift, float reach) {
      return std::ranges::any_of(places, [&](Vec2 at) { return glm::distance(p, at + shift) < reach; });
    };
    // Blocking starts 0.3 inside the shore, but the jetty stays open except for its outer 0.3. At
    // (12, 2) land is about 0.8 before its wobble, yet jetty is -1, so one can walk there. The 0.3
    // around the pond takes in its stone rim, which is at most 0.28 wide.
    const bool wet = (land(p) > -0.3f && jetty(p) > -0.3f) || pond(p) < 0.3f;
    // Trees block only near the trunk, while the green circle lies 2 units above its foot, where
    // the crown would be.
    return Color{float(wet || near(kTrees, {}, 0.45f) || near(kRocks, {}, 0.75f)), float(near(kTrees, {0, 2}, 1.4f)), 0,
                 1};
  });
  return canvas.picture();
}

}  // namespace

void makeIsle(const std::string& content) {
  const std::pair<const char*, Picture (*)()> pictures[] = {
      {"ground.png", ground}, {"wall.png", wall}, {"crown.png", crown}, {"background.png", sea}, {"block.png", marks}};
  for (const auto& [name, paint] : pictures)
    replaceFile(joinPath(joinPath(content, "maps/isle"), name), encodePng(paint()));
}

}  // namespace art
