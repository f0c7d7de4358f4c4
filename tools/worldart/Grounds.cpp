// What the ground and the sky of the maps are painted with.
#include "platform/io/file.h"
#include "tools/art/Canvas.h"

namespace art {

namespace {

// Paints the pictures of grounds, fog, evening sky and tufts and writes them as PNG files into the
// grounds folder. A brush is a plain function from a place to a colour; makeGrounds gives brushes
// their names, painted runs them over a canvas, and tufts are drawn blade by blade on a canvas of
// their own. The ground brushes mix fixed colours by the soft noise of tiled and the cells of
// stoneAt. Both take their numbers from tiledRandom, which wraps cells around, so opposite edges
// of a picture meet.
constexpr int kSide = 256;
using Brush = std::function<Color(Vec2)>;  // of places from 0 to 1

Picture painted(int width, int height, const Brush& brush) {
  Canvas canvas(width, height);
  canvas.paint([&](float x, float y) { return brush(Vec2(x, y) / Vec2(width, height)); });
  return canvas.picture();
}

Color brighter(const Color& c, float by) { return {c.r * by, c.g * by, c.b * by, c.a}; }

// --- Noise that goes on where a picture begins again, with so many cells across it

float tiledRandom(glm::ivec2 cell, int cells, int seed) {
  // Adding `cells` first keeps the remainder from turning negative: with 5 cells, cell -1 becomes
  // 4. That covers the neighbours stoneAt asks for, but not cells below -cells. Seeds lie 1000
  // apart, so cell counts must stay under 1000 or patterns would overlap.
  return random((cell.x + cells) % cells + 1000 * seed, (cell.y + cells) % cells);
}

// A weighted mean, so it stays in the range of the random numbers. Cells double with each octave
// and thus remain whole, which keeps each octave tiling. It needs at least one octave, or it would
// divide by zero.
float tiled(Vec2 at, int cells, int octaves, int seed) {
  float sum = 0, weights = 0;
  for (float weight = 1; octaves-- > 0; weights += weight, weight /= 2, cells *= 2) {
    const glm::ivec2 cell = glm::floor(at * float(cells));
    const Vec2 in = glm::smoothstep(0.f, 1.f, at * float(cells) - Vec2(cell));
    const auto row = [&](int y) {
      return glm::mix(tiledRandom(cell + glm::ivec2(0, y), cells, seed),
                      tiledRandom(cell + glm::ivec2(1, y), cells, seed), in.x);
    };
    sum += weight * glm::mix(row(0), row(1), in.y);
  }
  return sum / weights;
}

// One stone in each cell; `order` 1 puts it in the middle.
struct Stone {
  // Leads from the stone's middle to the place asked for, measured in cells, so y is positive in
  // the upper part of a stone.
  Vec2 from;   // its middle
  // Zero on the border between two stones and growing inwards, as it is the second distance less
  // the nearest.
  float edge;  // how far the next one begins
  float luck;  // a number of its own
};
Stone stoneAt(Vec2 at, int cells, float order, int seed) {
  Stone nearest{Vec2(9), 0, 0};
  float second = 9;
  for (int i = 0; i < 9; ++i) {
    const glm::ivec2 cell = glm::ivec2(glm::floor(at * float(cells))) + glm::ivec2(i % 3 - 1, i / 3 - 1);
    const Vec2 stray(tiledRandom(cell, cells, seed), tiledRandom(cell, cells, seed + 1));
    const Vec2 from = at * float(cells) - Vec2(cell) - glm::mix(stray, Vec2(0.5f), order);
    // Has to come before `nearest` changes, or a new nearest stone would count as its own second
    // and the edge would be 0. Distances 0.7, 0.3, 0.5 give a second of 0.7, then 0.5, and an edge
    // of 0.2.
    second = std::min(second, std::max(glm::length(from), glm::length(nearest.from)));
    if (glm::length(from) < glm::length(nearest.from)) nearest = {from, 0, tiledRandom(cell, cells, seed + 2)};
  }
  nearest.edge = second - glm::length(nearest.from);
  return nearest;
}

// --- Grounds

Color meadow(Vec2 at) {
  const Color c = mixed(hex(0x4f8668), hex(0x6f9f70), smooth(0.25f, 0.75f, tiled(at, 4, 4, 1)));
  const Stone tuft = stoneAt(at, 40, 0, 2);
  return brighter(c, 0.95f + 0.08f * tuft.luck + 0.06f * tuft.from.y);
}

Color earth(Vec2 at) {
  const Color c = mixed(hex(0xa99a80), hex(0xc4b698), smooth(0.2f, 0.8f, tiled(at, 6, 4, 5)));
  const Stone pebble = stoneAt(at, 18, 0.3f, 6);
  // Only cells with luck above 0.6 hold a pebble; luck 0.8 makes one with a radius of 0.14 cells,
  // about two pixels.
  const float size = smooth(0.6f, 1, pebble.luck) * 0.28f, inside = smooth(0, 0.06f, size - glm::length(pebble.from));
  return mixed(brighter(c, 0.96f + 0.08f * tiled(at, 64, 1, 9)), brighter(hex(0xa9a69c), 1 + pebble.from.y), inside);
}

Color cliff(Vec2 at) {
  const Stone slab = stoneAt(at, 5, 0, 10);
  const Color c = mixed(hex(0x64798a), hex(0x8797a0), 0.5f * slab.luck + 0.5f * tiled(at, 8, 4, 13));
  // Joints are darkened over 0.08 cells, and each slab grows lighter towards its upper left.
  return brighter(c, (0.86f + 0.14f * smooth(0, 0.08f, slab.edge)) * (1 + 0.12f * (slab.from.y - slab.from.x)));
}

Color paving(Vec2 at) {
  const Stone flag = stoneAt(at, 7, 0.4f, 14);
  const Color c = brighter(mixed(hex(0xa3a8a8), hex(0xc9c1b0), flag.luck), 0.92f + 0.14f * tiled(at, 16, 3, 17));
  return mixed(hex(0x6d8068), c, smooth(0.03f, 0.11f, flag.edge));
}

Color moss(Vec2 at) { return mixed(hex(0x2f6f78), hex(0x4fa39a), smooth(0.25f, 0.8f, tiled(at, 10, 4, 18))); }

Color ripples(Vec2 at) {
  // The shift comes from tiling noise, so it is equal at opposite edges and the bent pattern still
  // joins.
  const Vec2 bent = at + 0.07f * Vec2(tiled(at, 4, 2, 19), tiled(at, 4, 2, 20));
  const float crest = 1 - smooth(0, 0.16f, stoneAt(glm::fract(bent), 5, 0, 21).edge);
  return faded(mixed(mixed(hex(0x2f6f8c), hex(0x4a93a6), tiled(at, 3, 2, 24)), hex(0xa9d3d6), crest * 0.55f), 0.92f);
}

// --- Tufts; they are cut out, so what is clear keeps their colour

struct Tuft {
  int blades;
  float width, spread;
  Color foot, tip;
  std::vector<Color> heads;  // that the blades end in, by turns
  Vec2 headSize;
};

Picture tuft(const Tuft& t) {
  constexpr int kTuftSide = 128;
  Canvas canvas(kTuftSide, kTuftSide);
  canvas.paint([&](float, float y) { return faded(mixed(t.foot, t.tip, y / kTuftSide), 0.003f); });
  for (int i = 0; i < t.blades; ++i) {
    // The outermost of 4 flowers has side 0.375, which puts its top at no more than 0.5 + 0.206 +
    // 0.193 = 0.899. With a head 0.085 wide to each side it ends at 0.984, just inside the
    // picture.
    const float side = (float(i) + 0.5f) / float(t.blades) - 0.5f, height = 0.5f + 0.38f * random(i, t.blades);
    const float lean = side * t.spread + (random(i, 7) - 0.5f) * 0.16f;
    const auto middle = [&](float up) { return 0.5f + side * 0.55f + lean * up * up; };
    canvas.paint([&](float x, float y) {
      const Vec2 at = Vec2(x, y) / float(kTuftSide);
      // Bare blades narrow to a point; stems keep half their width at the top to carry a head.
      const float up = at.y / height, half = t.width * (t.heads.empty() ? 1 - up * up : 1 - up / 2);
      const Color blade = brighter(mixed(t.foot, t.tip, at.y * 1.2f), 0.92f + 0.16f * random(i, 3));
      // Heads are tested before the stem because they cover its end and reach above `height`,
      // where the stem is clear. headSize is read only if there are heads.
      if (!t.heads.empty())
        if (const float out = glm::length((at - Vec2(middle(1), height)) / t.headSize); out < 1)
          return brighter(t.heads[size_t(i) % t.heads.size()], 1.05f - 0.15f * out);
      return faded(blade, up < 1 ? cover((std::abs(at.x - middle(up)) - half) * kTuftSide) : 0);
    });
  }
  return canvas.picture();
}

// --- The evening of the loading screen, once around, from 10 degrees below the horizon to 40 above it

Color evening(Vec2 at) {
  const float around = at.x * 360 - 180, up = at.y * 50 - 10;
  const auto ring = [&](int cells, int octaves, int seed) { return tiled({at.x, 0}, cells, octaves, seed); };
  const Color mist = hex(0x9db6c0);
  Color c = mixed(hex(0xf6d5ae), hex(0xb4c3b8), smooth(7, 15, up));
  c = mixed(c, hex(0x5f92a6), smooth(11, 22, up));
  c = mixed(c, hex(0x17294c), smooth(17, 40, up));
  // One cell is 20 degrees wide but only about 0.8 high, which draws the noise out into flat
  // streaks.
  const float streaks = tiled({at.x, at.y * 3.5f}, 18, 4, 30);
  c = mixed(c, hex(0xe6dcc8), smooth(0.58f, 0.8f, streaks) * smooth(9, 14, up) * (1 - smooth(22, 32, up)) * 0.6f);
  // Scaling y by 50 / 360 keeps the star cells square in degrees.
  const Stone star = stoneAt({at.x, at.y * 50 / 360}, 130, 0.2f, 31);
  c = mixed(c, Color::white(), smooth(0.06f, 0.02f, glm::length(star.from)) * star.luck * smooth(19, 30, up));
  // This distance doesn't go around the seam at 180 degrees, which is fine only while the glow has
  // faded out before it.
  const float moon = glm::length(Vec2(around - 14, up - 10.5f));
  c = mixed(mixed(c, hex(0xfff0d2), std::exp(-moon / 7) * 0.55f), hex(0xfdf4de), smooth(2.5f, 2.35f, moon));

  const struct {
    float foot, height;
    Color color, haze;
  } ranges[] = {
      {5.5f, 7, hex(0x8fb0b8), hex(0xf0d2b0)}, {2, 8, hex(0x5f8c9e), hex(0xc5c4b8)}, {-1.5f, 7, hex(0x48748a), mist}};
  int seed = 40;
  // Ranges go from far to near, each covering the one before, and all of them cover sky and moon.
  for (const auto& range : ranges) {
    float peaks = 0;
    // Folding the noise at 0.5 makes sharp ridges. Cells start at 19, 22 and 16 for the three
    // ranges, and whole numbers let the ridge line close after a full turn.
    for (int i = 0, cells = 16 + seed % 3 * 3; i < 5; ++i, cells *= 2)
      peaks += (1 - std::abs(2 * ring(cells, 1, seed + 10 * i) - 1)) * 0.55f * std::pow(0.42f, float(i));
    const float top = range.foot + range.height * peaks * peaks;
    const Color slope = mixed(range.haze, range.color, smooth(range.foot - 2, range.foot + range.height * 0.7f, up));
    c = mixed(c, slope, smooth(0.08f, -0.08f, up - top));
    ++seed;
  }
  return c;
}

}  // namespace

void makeGrounds(const std::string& content) {
  const auto save = [&](const std::string& name, const Picture& picture) {
    replaceFile(joinPath(content, "grounds/" + name + ".png"), encodePng(picture));
  };
  const std::pair<std::string, Brush> grounds[] = {{"meadow", meadow}, {"earth", earth}, {"cliff", cliff},
                                                   {"paving", paving}, {"moss", moss},   {"ripples", ripples}};
  // The finest noise here is the last octave of moss: 80 cells over 256 pixels, 3.2 pixels each.
  for (const auto& [name, brush] : grounds) save(name + ".tiled", painted(kSide, kSide, brush));
  // The fog over locked areas, its clouds, and veins on the ground below it.
  const auto grey = [](float v) { return Color{v, v, v, 1}; };
  const std::pair<std::string, Brush> fogs[] = {
      {"area_noise", [](Vec2 at) { return Color{smooth(0.2f, 0.8f, tiled(at, 4, 4, 41)), tiled(at, 4, 3, 42), 0, 1}; }},
      {"area_cloud1", [&](Vec2 at) { return grey(smooth(0.4f, 0.75f, tiled(at, 3, 4, 43))); }},
      {"area_terrain1", [&](Vec2 at) { return grey(smooth(0.12f, 0, stoneAt(at, 5, 0, 44).edge)); }}};
  for (const auto& [name, brush] : fogs) save(name + ".tiled", painted(kSide / 2, kSide / 2, brush));
  // About 8.5 pixels to a degree both ways, 3072 / 360 and 427 / 50, so the moon comes out round.
  save("evening.clamped", painted(3072, 427, evening));

  const Color foot = hex(0x4f8666), tip = hex(0xa4c688);
  save("blades.clamped", tuft({9, 0.036f, 0.36f, foot, tip}));
  save("flowers.clamped",
       tuft({4, 0.016f, 0.3f, foot, tip, {hex(0xfff6e0), hex(0xf6b8c4), hex(0xffd873)}, {0.085f, 0.06f}}));
  save("reeds.clamped",
       tuft({6, 0.018f, 0.22f, hex(0x47785c), hex(0xb9bf78), {hex(0x8a6444), hex(0xd9c590)}, {0.026f, 0.085f}}));
}

}  // namespace art
