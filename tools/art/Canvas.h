// What our art programs paint with: a canvas, colours, soft-edged shapes and noise.
//
//   Canvas button(96, 48);
//   button.paint([](float x, float y) { return faded(hex(0x2a6f73), cover(boxDistance({x, y}, {48, 24}, {46, 22}, 8))); });
//   replaceFile("button.png", encodePng(button.picture()));
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "platform/base/geometry.h"
#include "platform/base/image.h"

namespace art {

using namespace platform;

// Takes 0xRRGGBB and ignores the bits above: 0x2a6f73 gives 42, 111 and 115, each divided by 255.
inline Color hex(uint32_t rgb, float alpha = 1) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
}
inline Color faded(Color c, float alpha) {
  c.a *= std::clamp(alpha, 0.0f, 1.0f);
  return c;
}
inline Color mixed(const Color& a, const Color& b, float t) { return lerp(a, b, std::clamp(t, 0.0f, 1.0f)); }
// The two ends must differ, since their difference divides. They may be given in falling order to
// turn the ramp round: smooth(1, 0, 0.25) has t = 0.75 and returns about 0.84.
inline float smooth(float from, float to, float v) {
  const float t = std::clamp((v - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// Holds its pixels row by row from the bottom, with colours that are not multiplied by their
// alpha. All painting goes through blend, so the order of paint calls decides what lies on top.
class Canvas {
 public:
  Canvas(int width, int height) : width_(width), height_(height), pixels_(size_t(width) * size_t(height)) {}
  int width() const { return width_; }
  int height() const { return height_; }

  // Lays the colour that the brush gives each place over what is there; y goes up.
  void paint(const std::function<Color(float x, float y)>& brush) {
    // The brush is asked at the middle of each pixel, so the first one is (0.5, 0.5) and not (0,
    // 0).
    for (int y = 0; y < height_; ++y)
      for (int x = 0; x < width_; ++x) blend(x, y, brush(float(x) + 0.5f, float(y) + 0.5f));
  }
  void blend(int x, int y, const Color& over) {
    // Places outside are ignored, so shapes may hang over the edge. Leaving at alpha 0 also keeps
    // the division by the joint alpha below from being 0 / 0 on an empty pixel.
    if (x < 0 || y < 0 || x >= width_ || y >= height_ || over.a <= 0) return;
    Color& under = pixels_[size_t(y) * size_t(width_) + size_t(x)];
    // What is below counts only as far as the new colour lets it through. Half over half: rest is
    // 0.25 and alpha 0.75, so the new colour makes up two thirds of the result.
    const float rest = under.a * (1 - over.a), alpha = over.a + rest;
    const auto part = [&](float o, float u) { return (o * over.a + u * rest) / alpha; };
    under = {part(over.r, under.r), part(over.g, under.g), part(over.b, under.b), alpha};
  }

  Picture picture() const {
    Picture p{width_, height_, {}};
    p.pixels.reserve(pixels_.size() * 4);
    // Clamping comes before the cast to a byte, because a part above 1 would otherwise wrap round
    // to a dark value.
    for (const Color& c : pixels_)
      for (float part : {c.r, c.g, c.b, c.a})
        p.pixels.push_back(uint8_t(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)));
    return p;
  }

 private:
  int width_, height_;
  std::vector<Color> pixels_;
};

// --- Shapes: how far a place lies outside; below 0 inside

inline float boxDistance(Vec2 p, Vec2 center, Vec2 half, float radius) {
  // The box is shrunk by the radius and the radius taken off again at the end, which rounds the
  // corners. For half {46, 22} and radius 8, a place 46 to the right of the center has d = {8,
  // -14}, and 8 + 0 - 8 puts it exactly on the edge.
  const Vec2 d = glm::abs(p - center) - half + radius;
  return glm::length(glm::max(d, Vec2(0.0f))) + std::min(std::max(d.x, d.y), 0.0f) - radius;
}
// Turns a distance into a soft edge one unit wide: 1 from half a unit inside, 0.5 on the edge, 0
// from half a unit outside.
inline float cover(float distance) { return std::clamp(0.5f - distance, 0.0f, 1.0f); }
inline float line(float distance, float width) { return cover(std::abs(distance) - width / 2); }

// --- Noise

inline float random(int x, int y) {
  // The same place gives the same number each time, so pictures can be made again alike. Unsigned
  // arithmetic may wrap, and the 24 bits kept at the end fit a float exactly; the result runs from
  // 0 to 1, both included.
  uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
  h = (h ^ (h >> 13)) * 1274126177u;
  return float((h ^ (h >> 16)) & 0xFFFFFF) / float(0xFFFFFF);
}
inline float noise(float x, float y) {
  // floor and not a plain cast, which rounds towards zero: -0.5 must fall into cell -1 with 0.5
  // left over, or the pattern would break at the axes.
  const int ix = int(std::floor(x)), iy = int(std::floor(y));
  const float u = smooth(0, 1, x - float(ix)), v = smooth(0, 1, y - float(iy));
  const auto row = [&](int y0) { return random(ix, y0) * (1 - u) + random(ix + 1, y0) * u; };
  return row(iy) * (1 - v) + row(iy + 1) * v;
}
inline float clouds(float x, float y, int octaves) {
  float sum = 0, weight = 0.5f;
  // Each octave is twice as fine and half as strong, so the sum stays below 1: three octaves reach
  // 0.875 at most. The shifts by 17 and 5 keep the octaves from all meeting in the same lattice
  // point at the origin.
  for (int i = 0; i < octaves; ++i, weight /= 2, x = x * 2 + 17, y = y * 2 + 5) sum += weight * noise(x, y);
  return sum;
}
// Sharp crests and soft valleys.
inline float crests(float x, int seed, int octaves) {
  float sum = 0, weight = 0.5f;
  // The fold turns noise of 0.5 into a crest of 1 and both 0 and 1 into 0. As the seed is a whole
  // number, it picks a single row of the lattice, so each seed gives its own outline along x.
  for (int i = 0; i < octaves; ++i, weight *= 0.45f, x = x * 2.1f + 11)
    sum += weight * (1 - std::abs(2 * noise(x, float(seed)) - 1));
  return sum;
}

}  // namespace art
