// The pictures of the maps: their heights, grounds, areas, grass, and where things are scattered. What stands in a
// particular place is written by hand, in their map.json.
#include "platform/io/file.h"
#include "tools/art/Canvas.h"

namespace art {

namespace {

// --- Shapes on the ground: how far a place lies outside

float oval(Vec2 at, Vec2 middle, Vec2 radii) {
  return (glm::length((at - middle) / radii) - 1) * std::min(radii.x, radii.y);
}

// A way through these points, its corners rounded.
class Way {
 public:
  Way(std::initializer_list<Vec2> points) : points_(points) {
    for (int round = 0; round < 2; ++round) {
      std::vector<Vec2> cut{points_.front()};
      for (size_t i = 1; i < points_.size(); ++i)
        for (const float share : {0.25f, 0.75f}) cut.push_back(glm::mix(points_[i - 1], points_[i], share));
      cut.push_back(points_.back());
      points_ = cut;
    }
  }
  float operator()(Vec2 at) const {
    float nearest = 1e9f;
    for (size_t i = 1; i < points_.size(); ++i) {
      const Vec2 from = points_[i - 1], along = points_[i] - from;
      const float share = std::clamp(glm::dot(at - from, along) / glm::dot(along, along), 0.f, 1.f);
      nearest = std::min(nearest, glm::distance(at, from + along * share));
    }
    return nearest;
  }

 private:
  std::vector<Vec2> points_;
};

// From -1 to 1, changing within about so many units.
float wobble(Vec2 at, float units, float seed = 0) {
  return clouds(at.x / units + seed, at.y / units, 3) / 0.4375f - 1;
}

// --- What a place of a map is

struct Spot {
  float height = 0;
  Vec3 grounds;  // shares of the second, third and fourth
  int area = 0, type = 0;
  Vec3 blades;   // in a square unit, by kind
  Vec3 scatter;  // how likely three kinds of things are
};
enum { kGrass = 1, kDirt = 2, kStone = 3, kWater = 9 };

float steepness(float (*height)(Vec2), Vec2 at) {
  return glm::length(Vec2(height(at + Vec2(0.5f, 0)) - height(at - Vec2(0.5f, 0)),
                          height(at + Vec2(0, 0.5f)) - height(at - Vec2(0, 0.5f))));
}

void saveMap(const std::string& folder, int size, Spot (*spotAt)(Vec2)) {
  // The pixels of heights lie on the corners of cells, all others in their middles.
  const auto save = [&](const char* name, int pixels, bool corners, const std::function<Vec3(const Spot&)>& bytes) {
    Canvas canvas(pixels, pixels);
    canvas.paint([&](float x, float y) {
      const Vec2 share = corners ? (Vec2(x, y) - 0.5f) / float(pixels - 1) : Vec2(x, y) / float(pixels);
      const Vec3 c = bytes(spotAt(share * float(size))) / 255.f;
      return Color{c.x, c.y, c.z, 1};
    });
    replaceFile(joinPath(folder, name), encodePng(canvas.picture()));
  };
  save("height.png", size + 1, true, [](const Spot& s) { return Vec3(32 + 16 * s.height); });
  save("ground.png", size * 4, false, [](const Spot& s) { return s.grounds * 255.f; });
  save("areas.png", size, false, [](const Spot& s) { return Vec3(s.area, s.type, 0); });
  save("grass.png", size * 2, false, [](const Spot& s) {
    // A cell is a quarter of a square unit; what is less than a blade is left to chance.
    static int cell = 0;
    return glm::floor(s.blades / 4.f + random(++cell, 1) * 0.999f) * 32.f;
  });
  save("scatter.png", size, false, [](const Spot& s) { return s.scatter * 255.f; });
}

// --- The valley: a meadow between hills, a lake in the west, a village, and a gorge that leads north to the cave

const Way kRoad{{48, 12}, {46, 25}, {50, 36}, {56, 45}, {58, 52}, {57, 61}, {60, 67}, {60, 74}, {66, 80}, {68, 86}};
const Way kShoreWay{{48.5f, 32}, {40, 29.5f}, {28, 30}, {18, 37}, {19, 50}, {30, 55}, {43, 53}, {55, 52}};
const Way kFieldWay{{51, 37}, {58, 35}, {68, 34}};
const Way kGorge{{60, 62}, {60, 74}, {66, 80}, {68, 85}};
constexpr Vec2 kSquare{58, 52}, kField{70, 34}, kPagoda{33, 73};

float outsideValley(Vec2 at) {
  const float meadow = std::min(oval(at, {47, 42}, {35, 26}), oval(at, {56, 54}, {21, 13})) + 2 * wobble(at, 11);
  return std::min(meadow, kGorge(at) - 2.6f - 2.2f * smooth(71, 78, at.y));
}
float outsideLake(Vec2 at) {
  return std::min(oval(at, {31, 42}, {9.5f, 7.5f}), oval(at, {39, 45}, {6, 4})) + 0.9f * wobble(at, 6, 5);
}

float valleyHeight(Vec2 at) {
  const float out = outsideValley(at), tall = 3 + 4.5f * smooth(15, 75, at.y);
  const float rise = 0.35f * smooth(0, 5, out) + 0.65f * smooth(3, 17, out);
  const float hills = tall * rise * (1 + 0.55f * wobble(at, 15, 9)) + 0.35f * smooth(1, 5, out) * wobble(at, 3);
  const float knoll = smooth(8, 4, glm::distance(at, kPagoda)) * smooth(0, 3, out);
  return glm::mix(hills, 3.f, knoll) - 1.6f * smooth(0.4f, -4.5f, outsideLake(at));
}

// How far a place lies from where it would stand before the camera, which follows figures 14 units south of them.
float besideTheView(Vec2 at) {
  float nearest = outsideValley(at);
  for (const float north : {3.5f, 7.f, 10.5f, 14.f}) nearest = std::min(nearest, outsideValley(at + Vec2(0, north)));
  return nearest;
}

Spot valley(Vec2 at) {
  Spot s{valleyHeight(at)};
  const float out = outsideValley(at), lake = outsideLake(at), fray = 0.3f * wobble(at, 1.3f);
  const float square = glm::distance(at, kSquare) - 5.5f, field = glm::distance(at, kField) - 6;
  const float bare = std::min({kRoad(at) - 1.25f, kShoreWay(at) - 0.8f, kFieldWay(at) - 0.8f, square - 0.6f, field});
  const float paved =
      smooth(0.4f, -0.3f, std::min(square, std::max(kRoad(at) - 1.1f, std::abs(at.y - 57) - 13)) + fray);
  const float rock = smooth(0.62f, 0.95f, steepness(valleyHeight, at) + fray * 0.5f) * smooth(0, 1, out);
  const float earth = std::max(smooth(0.45f, -0.35f, bare + fray) * smooth(2, 0, out), smooth(0.9f, 0, lake + fray));
  s.grounds = {earth * (1 - paved) * (1 - rock), rock, paved};
  s.type = lake < -0.5f ? kWater : paved + rock > 0.5f ? kStone : earth > 0.5f ? kDirt : kGrass;
  s.area = at.y > 71 && kGorge(at) < 12 ? 1 : 0;

  const float green = smooth(0.5f, 0.1f, earth + paved + rock) * smooth(5, 1, out);
  s.blades = {green * (0.7f + 4.5f * smooth(-0.1f, 0.5f, wobble(at, 5, 20))),
              green * 2.4f * smooth(0.25f, 0.55f, wobble(at, 7, 31)),
              6 * smooth(1, 0.4f, std::abs(lake + 0.5f)) * smooth(0, 0.35f, wobble(at, 5, 40))};

  // Firs on the hills, but none before the camera or the pagoda; broad trees and bushes in groves, but not in the
  // south, where they would stand before the camera, too; rocks at the foot of slopes.
  const float clear = smooth(1.2f, 2.4f, std::min(bare, lake)) * smooth(9, 13, glm::distance(at, kSquare));
  const float woods = smooth(0.6f, 2, besideTheView(at)) * smooth(-0.55f, 0.1f, wobble(at, 12, 50)) * (1 - rock * 0.7f);
  s.scatter = {
      woods * smooth(6, 9, glm::distance(at, kPagoda - Vec2(0, 2))),
      clear * smooth(3, 0, out) * smooth(28, 36, at.y) *
          std::max(smooth(-7, -1, out), 0.5f * smooth(0.1f, 0.5f, wobble(at, 9, 60))),
      smooth(0.8f, 1.6f, bare) * std::max(smooth(2, 0.5f, std::abs(out - 1)), 0.6f * smooth(1, 0.3f, std::abs(lake)))};
  return s;
}

// --- The cave: a passage, a hall with a pool, and a chamber behind it

const Way kPassage{{24, 8}, {21, 15}, {25, 23}, {30, 30}, {27, 38}};

float outsideCave(Vec2 at) {
  return std::min({kPassage(at) - 2.8f, oval(at, {23, 25}, {12, 7.5f}), oval(at, {27, 38}, {7, 4.5f})}) +
         0.9f * wobble(at, 4);
}
float outsidePool(Vec2 at) { return oval(at, {17.5f, 26}, {4.5f, 3.4f}) + 0.5f * wobble(at, 3, 7); }

float caveHeight(Vec2 at) {
  const float out = outsideCave(at), tall = 1.8f + 4 * smooth(6, 36, at.y);
  return tall * smooth(0, 4, out) * (1 + 0.4f * wobble(at, 3.5f, 3)) - 1.3f * smooth(0.3f, -2.5f, outsidePool(at));
}

Spot cave(Vec2 at) {
  Spot s{caveHeight(at)};
  const float out = outsideCave(at), pool = outsidePool(at), fray = 0.4f * wobble(at, 1.5f);
  const float moss =
      std::max(smooth(2, 0.6f, pool + fray), smooth(0.2f, 0.6f, wobble(at, 5, 11) + fray) * smooth(1, -1, out));
  const float trodden = smooth(1.7f, 0.5f, kPassage(at) + fray);
  s.grounds = {0.55f * trodden, moss * (1 - trodden), smooth(0.3f, -0.3f, oval(at, {27, 38}, {3.2f, 3.2f}) + fray)};
  s.type = pool < -0.5f ? kWater : kStone;
  s.blades.x = pool > 0 ? 4 * smooth(0.5f, 1, s.grounds.y) : 0;
  const float rim = smooth(1.3f, 0.4f, std::abs(out - 0.3f)) * smooth(0, 1, pool) * smooth(2, 2.8f, kPassage(at));
  s.scatter = {rim, std::max(rim, 0.2f * smooth(1, 3, out)), 0};
  return s;
}

}  // namespace

void makeMaps(const std::string& content) {
  saveMap(joinPath(content, "maps/valley"), 96, valley);
  saveMap(joinPath(content, "maps/cave"), 48, cave);
}

}  // namespace art
