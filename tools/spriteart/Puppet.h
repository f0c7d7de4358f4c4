// Puppet: paints a figure of rounded limbs as a cartoon, seen from the side and a little above.
//
//   Puppet puppet(112, 128, {56, 14}, 135);
//   puppet.limb({0, 30, 0}, 12, {0, 50, 0}, 9, hex(0x2a8f8a));    // pixels: to its right, up, ahead
//   puppet.paintOn(sheet, left, bottom);
#pragma once

#include "tools/art/Canvas.h"

namespace art {

class Puppet {
 public:
  // Its feet are at the pivot. At 0 degrees it looks away, at 90 to the left.
  Puppet(int width, int height, Vec2 pivot, float degrees)
      : width_(width * kFine), height_(height * kFine), pivot_(pivot), spots_(size_t(width_ * height_)) {
    const float turn = glm::radians(degrees), tilt = glm::radians(20.f);
    const auto seen = [&](Vec3 v) {
      return Vec3(v.x, v.y * std::cos(tilt) + v.z * std::sin(tilt), v.z * std::cos(tilt) - v.y * std::sin(tilt));
    };
    view_ = {seen({std::cos(turn), 0, std::sin(turn)}), seen({0, 1, 0}), seen({-std::sin(turn), 0, std::cos(turn)})};
  }

  // The skin tells the colour by where the surface faces; a clear one leaves a hole.
  using Skin = std::function<Color(Vec3 facing)>;
  void ball(Vec3 middle, float radius, const Skin& skin) {
    const Vec3 at = view_ * middle + Vec3(pivot_, 0);
    const Mat3 back = glm::transpose(view_);
    const auto first = [&](float v) { return std::max(0, int((v - radius) * kFine)); };
    for (int y = first(at.y); y < std::min(height_, int((at.y + radius) * kFine) + 1); ++y)
      for (int x = first(at.x); x < std::min(width_, int((at.x + radius) * kFine) + 1); ++x) {
        const Vec2 off = ((Vec2(x, y) + 0.5f) / float(kFine) - Vec2(at)) / radius;
        if (glm::dot(off, off) >= 1) continue;
        const Vec3 normal(off, -std::sqrt(1 - glm::dot(off, off)));
        Spot& spot = spots_[size_t(y * width_ + x)];
        if (const float depth = at.z + normal.z * radius; depth < spot.depth)
          if (const Color color = skin(back * normal); color.a > 0) spot = {depth, lit(color, normal)};
      }
  }
  void ball(Vec3 middle, float radius, Color color) {
    ball(middle, radius, [&](Vec3) { return color; });
  }
  void limb(Vec3 from, float fromRadius, Vec3 to, float toRadius, Color color) {
    const int steps = int(glm::distance(from, to) * 4) + 1;
    for (int i = 0; i <= steps; ++i) {
      const float t = float(i) / float(steps);
      ball(glm::mix(from, to, t), glm::mix(fromRadius, toRadius, t), color);
    }
  }

  void paintOn(Canvas& sheet, int left, int bottom) const {
    for (int y = 0; y < height_ / kFine; ++y)
      for (int x = 0; x < width_ / kFine; ++x) {
        Vec4 sum;
        for (int i = 0; i < kFine * kFine; ++i) {
          const Color c = inked(x * kFine + i % kFine, y * kFine + i / kFine);
          sum += Vec4(Vec3(c.r, c.g, c.b) * c.a, c.a);
        }
        const float shadow = smooth(1, 0.7f, glm::length((Vec2(x, y) + 0.5f - pivot_) / Vec2(21, 8)));
        sheet.blend(left + x, bottom + y, hex(0x14202a, 0.3f * shadow));
        if (sum.a > 0)
          sheet.blend(left + x, bottom + y, {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (kFine * kFine)});
      }
  }

 private:
  static constexpr int kFine = 3;  // spots a pixel
  static constexpr float kNowhere = 1e9f;
  struct Spot {
    float depth = kNowhere;
    Color color{0, 0, 0, 0};
  };

  static Color lit(Color color, Vec3 normal) {
    const float light = glm::dot(normal, glm::normalize(Vec3(-0.15f, 0.65f, -0.75f)));
    const Color shade{color.r * 0.72f, color.g * 0.7f, color.b * 0.82f, 1};
    return mixed(mixed(shade, color, smooth(-0.02f, 0.22f, light)), hex(0xfff6e0), 0.13f * smooth(0.88f, 0.95f, light));
  }

  // A line lies around all that stands clear of what is behind it.
  Color inked(int x, int y) const {
    const Spot& here = spots_[size_t(y * width_ + x)];
    for (int dy = -kFine; dy <= kFine; ++dy)
      for (int dx = -kFine; dx <= kFine; ++dx) {
        if (dx * dx + dy * dy > 11 || x + dx < 0 || y + dy < 0 || x + dx >= width_ || y + dy >= height_) continue;
        const Spot& near = spots_[size_t((y + dy) * width_ + x + dx)];
        if (near.depth < here.depth - 7) return mixed(near.color, hex(0x1c1420), 0.8f);
      }
    return here.color;
  }

  int width_, height_;
  Vec2 pivot_;
  Mat3 view_;
  std::vector<Spot> spots_;
};

}  // namespace art
