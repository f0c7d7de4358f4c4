// Shapes for the interface's pictures. Each tells how far a place lies outside of it; they are joined with | and &,
// and cut with -.
//
//   Sketch coin(64, 64);
//   coin.solid(disc({32, 32}, 24) - box({32, 32}, {6, 6}), kGold);
#pragma once

#include <string>

#include "tools/art/Canvas.h"

namespace art {

struct Shape {
  std::function<float(Vec2)> distance;
  float operator()(Vec2 p) const { return distance(p); }

  Shape grown(float by) const {
    return {[*this, by](Vec2 p) { return distance(p) - by; }};
  }
  Shape outline(float width) const {
    return {[*this, width](Vec2 p) { return std::abs(distance(p)) - width / 2; }};
  }
  Shape moved(Vec2 by) const {
    return {[*this, by](Vec2 p) { return distance(p - by); }};
  }
  // Against the clock.
  Shape turned(float degrees, Vec2 about) const {
    const float c = std::cos(glm::radians(degrees)), s = std::sin(glm::radians(degrees));
    return {[=, *this](Vec2 p) {
      p -= about;
      return distance(about + Vec2(c * p.x + s * p.y, c * p.y - s * p.x));
    }};
  }
  // With its mirror image on the other side of this x.
  Shape mirrored(float x) const {
    return {[*this, x](Vec2 p) { return std::min(distance(p), distance({2 * x - p.x, p.y})); }};
  }
};

inline Shape operator|(Shape a, Shape b) {
  return {[=](Vec2 p) { return std::min(a(p), b(p)); }};
}
inline Shape operator&(Shape a, Shape b) {
  return {[=](Vec2 p) { return std::max(a(p), b(p)); }};
}
inline Shape operator-(Shape a, Shape b) {
  return {[=](Vec2 p) { return std::max(a(p), -b(p)); }};
}

inline Shape disc(Vec2 center, float radius) {
  return {[=](Vec2 p) { return glm::length(p - center) - radius; }};
}
inline Shape oval(Vec2 center, Vec2 half) {
  return {[=](Vec2 p) {
    const float out = glm::length((p - center) / half), steep = glm::length((p - center) / (half * half));
    return steep > 0 ? out * (out - 1) / steep : -std::min(half.x, half.y);
  }};
}
inline Shape box(Vec2 center, Vec2 half, float radius = 0) {
  return {[=](Vec2 p) { return boxDistance(p, center, half, radius); }};
}
inline Shape above(float y) {
  return {[=](Vec2 p) { return y - p.y; }};
}

inline float toSegment(Vec2 p, Vec2 a, Vec2 b) {
  return glm::length(p - glm::mix(a, b, std::clamp(glm::dot(p - a, b - a) / glm::dot(b - a, b - a), 0.f, 1.f)));
}
// A line through the points, with round ends.
inline Shape stroke(std::vector<Vec2> points, float width) {
  return {[=](Vec2 p) {
    float nearest = 1e9f;
    for (size_t i = 1; i < points.size(); ++i) nearest = std::min(nearest, toSegment(p, points[i - 1], points[i]));
    return nearest - width / 2;
  }};
}
inline Shape polygon(std::vector<Vec2> corners) {
  return {[=](Vec2 p) {
    float nearest = 1e9f;
    bool inside = false;
    Vec2 a = corners.back();
    for (const Vec2& b : corners) {
      nearest = std::min(nearest, toSegment(p, a, b));
      inside ^= (a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y);
      a = b;
    }
    return inside ? -nearest : nearest;
  }};
}
inline Shape star(Vec2 center, float outer, float inner, int tips = 5) {
  std::vector<Vec2> corners;
  for (int i = 0; i < 2 * tips; ++i) {
    const float angle = glm::radians(180.f * float(i) / float(tips));
    corners.push_back(center + Vec2(std::sin(angle), std::cos(angle)) * (i % 2 ? inner : outer));
  }
  return polygon(corners);
}
inline Shape heart(Vec2 center, float size) {
  const auto at = [=](float x, float y) { return center + Vec2(x, y) * size; };
  return disc(at(-0.46f, 0.3f), 0.54f * size).mirrored(center.x) |
         polygon({at(-0.86f, -0.06f), at(0, -0.95f), at(0.86f, -0.06f), at(0, 0.4f)});
}

// A colour for the bottom and one for the top.
struct Shade {
  uint32_t low, high;
  float alpha = 1;
  Color at(float share) const { return mixed(hex(low, alpha), hex(high, alpha), share); }
};
// Those of the start screens.
inline constexpr Shade kGold{0xA87C3C, 0xFFE9B8}, kDimGold{0x8A6530, 0xF2D9A0}, kJade{0x1F6E69, 0x3FA79B},
    kSlate{0x22313F, 0x43586A}, kNight{0x081420, 0x16293A}, kWhite{0xFFFFFF, 0xFFFFFF};

class Sketch : public Canvas {
 public:
  using Canvas::Canvas;
  Vec2 middle() const { return Vec2(width(), height()) / 2.f; }
  // The whole of it, less a margin.
  Shape plate(float margin, float radius) const { return box(middle(), middle() - margin, radius); }

  Sketch& fill(const Shape& shape, Shade shade) {
    paint([&](float x, float y) { return faded(shade.at(y / float(height())), cover(shape({x, y}))); });
    return *this;
  }
  // A line along the inside of its edge.
  Sketch& rim(const Shape& shape, Shade shade, float width) {
    return fill(shape.grown(-width / 2).outline(width), shade);
  }
  // Fades out over that distance around it.
  Sketch& glow(const Shape& shape, Color color, float reach) {
    paint([&](float x, float y) { return faded(color, std::pow(smooth(reach, -reach / 3, shape({x, y})), 1.5f)); });
    return *this;
  }
  // A thing with a dark outline, lit from the upper left.
  Sketch& solid(const Shape& shape, Shade shade) {
    fill(shape.grown(1.3f), {0x0A1420, 0x0A1420, 0.9f});
    paint([&](float x, float y) {
      const Vec2 p(x, y), toLight(-0.6f, 0.8f);
      const float d = shape(p), facing = (shape(p + toLight) - shape(p - toLight)) / 2 * smooth(-4.5f, -0.5f, d);
      const Color own = shade.at(y / float(height()));
      return faded(mixed(own, facing > 0 ? hex(0xFFFFFF) : hex(0x06101A), 0.42f * std::abs(facing)), cover(d));
    });
    return *this;
  }
};

// The pictures of an atlas.
class Sheet {
 public:
  // Left, top, right, bottom; or one number for all.
  struct Borders {
    int left = 0, top = left, right = left, bottom = top;
  };
  struct Sprite {
    std::string name;
    Canvas canvas;
    Borders borders;
  };
  std::vector<Sprite> sprites;

  void add(std::string name, const Canvas& canvas) { add(std::move(name), canvas, {0}); }
  void add(std::string name, const Canvas& canvas, Borders borders) {
    sprites.push_back({std::move(name), canvas, borders});
  }
};

}  // namespace art
