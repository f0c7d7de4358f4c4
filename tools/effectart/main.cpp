// Paints the pictures of the demo world's particles. They are white; the effects colour them. And a map for
// distortions, and the face of the coins that are dropped.
//
//   tools_effectart demo/content
#include <cstdio>
#include <exception>

#include "platform/io/file.h"
#include "tools/art/Canvas.h"

using namespace art;

namespace {

// Each tells how bright a place from -1 to 1 is.

float bell(float distance, float width) { return std::exp(-distance * distance / (width * width)); }

float star(Vec2 p) {
  const auto ray = [](float along, float across) {
    const float left = std::max(0.f, 1 - std::abs(along));
    return bell(across, 0.015f + 0.09f * left * left) * left;
  };
  return ray(p.x, p.y) + ray(p.y, p.x) + 0.8f * bell(glm::length(p), 0.2f) + 0.2f * bell(glm::length(p), 0.45f);
}

// A wave front with its wake inside.
float ring(Vec2 p) {
  const float r = glm::length(p);
  return bell(r - 0.88f, 0.035f) + 0.4f * smooth(0.5f, 0.88f, r) * smooth(0.92f, 0.86f, r);
}

// A lotus between two circles.
float seal(Vec2 p) {
  const float r = glm::length(p), angle = std::atan2(p.y, p.x);
  const float petals = 0.74f - 0.34f * std::abs(std::sin(4 * angle)),
              inner = 0.5f - 0.24f * std::abs(std::cos(4 * angle));
  const float beads = bell(r - 0.865f, 0.022f) * smooth(0.3f, 0.8f, std::cos(32 * angle));
  return bell(r - 0.93f, 0.016f) + bell(r - 0.8f, 0.01f) + beads + bell(r - petals, 0.02f) +
         0.7f * bell(r - inner, 0.018f) + 0.18f * smooth(0.98f, 0.85f, r);
}

float puff(Vec2 p) {
  return smooth(0.95f, 0.1f, glm::length(p) + 0.9f * (clouds(p.x * 2 + 9, p.y * 2 + 4, 4) - 0.35f));
}

// Runs along y.
float beam(Vec2 p) { return bell(p.x, 0.16f) + 0.35f * bell(p.x, 0.5f); }

// Streaks along y, which repeat both ways.
float rays(Vec2 p) {
  float sum = 0.1f;
  for (int i = 0; i < 22; ++i) {
    const auto away = [](float a, float b) { return std::remainder(a - b, 2.f); };
    sum += (0.3f + 0.6f * random(i, 1)) *
           bell(away(p.x, (float(i) + random(i, 2)) / 11), 0.008f + 0.025f * random(i, 3)) *
           bell(away(p.y, 2 * random(i, 4)), 0.25f + 0.3f * random(i, 5));
  }
  return sum;
}

// Slanted streaks on a veil of grey, which repeat both ways.
Color rain(Vec2 p) {
  float sum = 0;
  for (int i = 0; i < 170; ++i) {
    const float near = random(i, 1), length = 0.05f + 0.13f * near;
    const float y = std::remainder(p.y - 2 * random(i, 2), 2.f);
    const float x = std::remainder(p.x - 2 * random(i, 3) - 0.07f * y, 2.f);
    sum += (0.25f + 0.45f * near) * bell(x, 0.0035f + 0.003f * near) * smooth(length, 0, std::abs(y));
  }
  return mixed(hex(0x2b3d58, 0.3f), hex(0xe8f4ff, 0.9f), sum);
}

// 4 x 4 frames of a star that flares up and dies, from the top left.
float glints(Vec2 p) {
  const Vec2 at = (p + 1.f) * 2.f, cell = glm::floor(at);
  const float size = std::pow(std::sin(((3 - cell.y) * 4 + cell.x + 0.5f) / 16 * glm::pi<float>()), 2.f);
  const Vec2 inCell = (at - cell) * 2.f - 1.f;
  return star(inCell / size) * size * smooth(1, 0.8f, glm::length(inCell));
}

// A mask that lets less through further up.
Color fade(Vec2 p) {
  const float left = smooth(-1, -0.94f, p.y) * std::pow(smooth(1, -1, p.y), 1.6f);
  return {left, left, left, 1};
}

// Rings that bend the picture to and fro, as directions around grey.
Color waves(Vec2 p) {
  const float r = glm::length(p), strength = smooth(0, 0.2f, r) * smooth(1, 0.6f, r);
  const Vec2 bend = p / r * std::sin(r * 26) * strength;
  return {0.5f + bend.x / 2, 0.5f + bend.y / 2, 0.5f, 1};
}

// A square hole and a ring on gold; the darker edge also colours the rim.
Color coin(Vec2 p) {
  const float r = glm::length(p), square = std::max(std::abs(p.x), std::abs(p.y));
  const Color face = mixed(hex(0xF5C542), hex(0xC8922A), bell(r - 0.6f, 0.04f));
  return mixed(mixed(face, hex(0xA8701A), smooth(0.78f, 0.82f, r)), hex(0x7A4A10), smooth(0.25f, 0.22f, square));
}

// Never quite clear, so that the white stays and edges don't darken.
template <float (*brightness)(Vec2)>
Color white(Vec2 p) {
  return faded(Color::white(), std::max(1e-4f, brightness(p)));
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_effectart CONTENT_FOLDER\n", stderr);
    return 2;
  }
  constexpr struct {
    const char* file;
    int size;
    Color (*color)(Vec2);
  } pictures[] = {
      {"pictures/fx_star.png", 64, white<star>},
      {"pictures/fx_ring.png", 128, white<ring>},
      {"pictures/fx_seal.png", 256, white<seal>},
      {"pictures/fx_puff.png", 64, white<puff>},
      {"pictures/fx_beam.png", 32, white<beam>},
      {"pictures/fx_waves.png", 128, waves},
      {"pictures/rain.tiled.png", 512, rain},
      {"models/halo/halo_lotus.clamped.png", 512, white<seal>},
      {"models/halo/halo_ring.clamped.png", 256, white<ring>},
      {"models/halo/halo_rays.tiled.png", 256, white<rays>},
      {"models/halo/halo_glints.clamped.png", 256, white<glints>},
      {"models/halo/halo_fade.clamped.png", 64, fade},
      {"models/merge_dropitem/face.png", 64, coin},
  };
  try {
    for (const auto& one : pictures) {
      Canvas canvas(one.size, one.size);
      canvas.paint([&](float x, float y) { return one.color(Vec2(x, y) * 2.f / float(one.size) - 1.f); });
      replaceFile(joinPath(arguments[1], one.file), encodePng(canvas.picture()));
    }
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
