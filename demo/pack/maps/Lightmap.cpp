/*
 * Computes one square RGBA picture of the light that falls on a map's ground. Ground and scenery
 * are slid along the sun's rays down to height 0 and drawn into a sheet that keeps the greatest
 * height, so a pixel is in shadow when something clearly higher lies where its own ray ends. A
 * second sheet does the same straight down, for the sky. The comparisons need the exact sheets, so
 * blurring comes after them, then the shading of each pixel, and last the lamps, which add to the
 * bytes already written.
 */
#include "demo/pack/maps/Lightmap.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"

namespace client {

namespace {

// A number for each pixel of the lightmap.
class Sheet {
 public:
  Sheet(int side, float value) : side_(side), values_(size_t(side * side), value), data_(values_.data()) {}
  // data_ points into values_, so a copy would go on writing to the pixels of the first sheet.
  Sheet(const Sheet&) = delete;
  float& at(int x, int y) { return data_[y * side_ + x]; }
  bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < side_ && y < side_; }

  // Keeps the greatest z that a triangle has at each pixel; x and y are pixels.
  void raise(const Vec3& a, const Vec3& b, const Vec3& c) {
    // Twice the area, with a sign. u and v are divided by it, so triangles of either winding are
    // filled.
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    // A triangle seen edge-on, such as an upright wall from above, covers no pixel and would
    // divide by zero.
    if (area == 0) return;
    // Clipping the box to the sheet keeps at() in range; a triangle wholly outside gets an empty
    // loop.
    const auto first = [](float p, float q, float r) { return int(ceilf(fmaxf(fminf(p, fminf(q, r)), 0))); };
    const auto last = [&](float p, float q, float r) { return fminf(fmaxf(p, fmaxf(q, r)), float(side_ - 1)); };
    const float right = last(a.x, b.x, c.x), top = last(a.y, b.y, c.y);
    for (int y = first(a.y, b.y, c.y); float(y) <= top; ++y)
      for (int x = first(a.x, b.x, c.x); float(x) <= right; ++x) {
        const float dx = float(x) - a.x, dy = float(y) - a.y;
        const float u = (dx * (c.y - a.y) - (c.x - a.x) * dy) / area, v = ((b.x - a.x) * dy - dx * (b.y - a.y)) / area;
        if (u >= 0 && v >= 0 && u + v <= 1) at(x, y) = fmaxf(at(x, y), a.z + u * (b.z - a.z) + v * (c.z - a.z));
      }
  }

  // Each pixel becomes the mean of those that lie so near.
  void soften(int radius) {
    // Running sums make each mean a single subtraction, whatever the radius. sum[0] stays 0.
    std::vector<float> sums(size_t(side_) + 1);
    float* sum = sums.data();
    // Rows first, then columns of the result, which equals a mean over the whole square.
    for (const int step : {1, side_})
      for (int line = 0; line < side_; ++line) {
        float* first = data_ + line * (side_ + 1 - step);
        for (int i = 0; i < side_; ++i) sum[i + 1] = sum[i] + first[i * step];
        for (int i = 0; i < side_; ++i) {
          // At the edges the window shrinks and so does the divisor, so they don't darken: with
          // radius 1, pixel 0 is the mean of two pixels.
          const int from = i > radius ? i - radius : 0, to = i + radius < side_ ? i + radius + 1 : side_;
          first[i * step] = (sum[to] - sum[from]) / float(to - from);
        }
      }
  }

 private:
  const int side_;
  std::vector<float> values_;
  float* const data_;
};

class Baker {
 public:
  // The initialisers build on each other in the order of declaration: slant_ needs sun_ and
  // pixelsInAUnit_. The sun must stand above the horizon, as slant_ divides by its height.
  Baker(const MapSource& map, const Scenery& scenery)
      : map_(map),
        scenery_(scenery),
        side_(map.light.pixels),
        pixelsInAUnit_(Vec2(float(side_)) / Vec2(map.size)),
        sun_(map.towardsSun()),
        slant_(Vec2(sun_.x, sun_.z) / sun_.y * pixelsInAUnit_) {}

  Picture bake() {
    eachPixel([&](int x, int y) { ground_.at(x, y) = map_.heightAt((Vec2(x, y) + 0.5f) / pixelsInAUnit_); });
    // Has to come before the next loop, which compares the ground with what this draws into
    // shading_ and open_.
    castShadows();
    eachPixel([&](int x, int y) {
      const float height = ground_.at(x, y);
      const Vec3 under = alongSun(float(x), float(y), height);
      const int u = int(lroundf(under.x)), v = int(lroundf(under.y));
      // The ground is drawn into shading_ too and would shade itself without the slack. At height
      // 2, something at 2.3 leaves the pixel sunny and something at 2.4 shades it. A ray that ends
      // off the sheet counts as sunny.
      sunny_.at(x, y) = !shading_.contains(u, v) || shading_.at(u, v) < height + kSlack;
      // From here on open_ holds 1 for free sky and 0 for covered, no longer a height.
      open_.at(x, y) = open_.at(x, y) < height + 0.1f;
    });
    sunny_.soften(1);
    // Two passes give a softer edge than one. At 4 pixels a unit the radius is int(2.4) + 1 = 3.
    for (int i = 0; i < 2; ++i) open_.soften(int(pixelsInAUnit_.x * 0.6f) + 1);
    // Only now, as the tests above need the exact heights; shine() takes its slopes from the
    // smoothed ones.
    ground_.soften(int(pixelsInAUnit_.x * 0.5f) + 1);

    // Also sets alpha, which nothing writes later.
    picture_.pixels.assign(size_t(side_ * side_) * 4, 255);
    eachPixel([&](int x, int y) { shine(x, y); });
    for (const Standing& one : scenery_.all())
      if (one.glowRange > 0) glow(one);
    // The picture is moved out, so a Baker bakes once.
    return std::move(picture_);
  }

 private:
  static constexpr float kNothing = -1000, kSlack = 0.35f;  // what is lower above the ground doesn't shade it

  void eachPixel(const auto& step) const {
    for (int y = 0; y < side_; ++y)
      for (int x = 0; x < side_; ++x) step(x, y);
  }
  // Where the sun's ray through a point meets the floor, in pixels, and the point's height.
  Vec3 alongSun(float x, float y, float height) const { return {x - slant_.x * height, y - slant_.y * height, height}; }

  void castShadows() {
    const auto corner = [&](int x, int z) {
      const Vec2 pixel = Vec2(x, z) * pixelsInAUnit_ - 0.5f;
      return alongSun(pixel.x, pixel.y, map_.heightAt(Vec2(x, z)));
    };
    // Each square unit of ground becomes two triangles between the heights at its corners.
    for (int z = 0; z < map_.size.y; ++z)
      for (int x = 0; x < map_.size.x; ++x) {
        const Vec3 first = corner(x, z), last = corner(x + 1, z + 1);
        shading_.raise(first, corner(x + 1, z), last);
        shading_.raise(first, corner(x, z + 1), last);
      }
    // What only shows up inside a trigger is left out: its shadow would stay on the ground while
    // it is hidden.
    for (const Standing& one : scenery_.all())
      if (!appears(one))
        for (const Prop::Part& part : one.prop->parts) castShadow(part.mesh, one);
  }

  // Whether it is there only while somebody is near.
  bool appears(const Standing& one) const {
    return std::ranges::any_of(map_.triggers, [&](const MapSource::Trigger& trigger) {
      return trigger.entity == one.name && trigger.action.m_visibleState == EventTriggerObject::kShownInside;
    });
  }

  void castShadow(const StaticMeshData& mesh, const Standing& one) {
    // The prop's x axis, turned and scaled. Its z axis is the same vector a quarter further,
    // (-right.y, right.x), so one turn serves all vertices.
    const Vec2 right = MapPatch{{}, {}, one.turn}.toMap({one.size, 0});
    std::vector<Vec3> above, slanted;
    for (const Vec3& v : mesh.m_vertices) {
      const float x = (one.at.x + v.x * right.x - v.z * right.y) * pixelsInAUnit_.x - 0.5f;
      const float y = (one.at.y + v.x * right.y + v.z * right.x) * pixelsInAUnit_.y - 0.5f;
      above.emplace_back(x, y, one.position.y + v.y * one.size);
      slanted.push_back(alongSun(x, y, above.back().z));
    }
    for (const int32_t *t = mesh.m_triangles.data(), *end = t + mesh.m_triangles.size(); t < end; t += 3) {
      open_.raise(above[size_t(t[0])], above[size_t(t[1])], above[size_t(t[2])]);
      shading_.raise(slanted[size_t(t[0])], slanted[size_t(t[1])], slanted[size_t(t[2])]);
    }
  }

  void shine(int x, int y) {
    const int left = x > 0 ? x - 1 : x, right = x + 1 < side_ ? x + 1 : x, low = y > 0 ? y - 1 : y,
              high = y + 1 < side_ ? y + 1 : y;
    // The rise over two pixels, as a slope per unit. At 4 pixels a unit, 1 on the left and 1.5 on
    // the right give -1, a slope of 45 degrees that faces left.
    const float nx = (ground_.at(left, y) - ground_.at(right, y)) * pixelsInAUnit_.x / 2;
    const float nz = (ground_.at(x, low) - ground_.at(x, high)) * pixelsInAUnit_.y / 2;
    const float up = 1 / sqrtf(nx * nx + 1 + nz * nz);
    // Divided by the sun's height so that level ground gets exactly 1 at any pitch; slopes towards
    // the sun gain up to 1.4.
    const float facing = fminf(fmaxf((nx * sun_.x + sun_.y + nz * sun_.z) * up / sun_.y, 0), 1.4f);
    const float sun = facing * sunny_.at(x, y), sky = (0.6f + 0.4f * open_.at(x, y)) * (0.7f + 0.3f * up);
    const Color &s = map_.light.sun, &a = map_.light.shade;
    uint8_t* pixel = pixelAt(x, y);
    pixel[0] = stored(s.r * sun + a.r * sky);
    pixel[1] = stored(s.g * sun + a.g * sky);
    pixel[2] = stored(s.b * sun + a.b * sky);
  }

  void glow(const Standing& lamp) {
    const Vec2 middle = lamp.at * pixelsInAUnit_ - 0.5f, reach = lamp.glowRange * pixelsInAUnit_;
    // The end is exclusive, hence the 1. Clamping keeps a lamp near or beyond the edge from
    // writing outside the picture.
    const glm::ivec2 from = glm::max(middle - reach, Vec2(0)), to = glm::min(middle + reach + 1.f, Vec2(float(side_)));
    for (int y = from.y; y < to.y; ++y)
      for (int x = from.x; x < to.x; ++x) {
        const float share = lamp.glowAt((Vec2(x, y) + 0.5f) / pixelsInAUnit_);
        const float parts[] = {lamp.glow.r, lamp.glow.g, lamp.glow.b};
        uint8_t* pixel = pixelAt(x, y);
        // Dividing by 127.5 undoes stored(), so lamps add up as light: 128 with a share of 0.5
        // becomes 192.
        for (int i = 0; i < 3; ++i) pixel[i] = stored(float(pixel[i]) / 127.5f + parts[i] * share);
      }
  }

  // Light 1 is stored as 128, and 2 or more as 255. Only the upper end is cut off, so light must
  // not be negative.
  static uint8_t stored(float light) { return uint8_t(fminf(light * 127.5f + 0.5f, 255)); }
  uint8_t* pixelAt(int x, int y) { return picture_.pixels.data() + (y * side_ + x) * 4; }

  const MapSource& map_;
  const Scenery& scenery_;
  const int side_;
  const Vec2 pixelsInAUnit_;
  const Vec3 sun_;
  const Vec2 slant_;  // pixels that a ray goes towards the sun while it rises a unit
  // The sheets and the picture take their size from side_, which must stay declared before them.
  Sheet ground_{side_, 0};
  Sheet shading_{side_, kNothing};  // the highest thing on the ray that meets the floor there
  Sheet open_{side_, kNothing};     // first the highest thing above, then how much of the sky is seen
  Sheet sunny_{side_, 0};
  Picture picture_{side_, side_, {}};
};

}  // namespace

Picture BakeLightmap(const MapSource& map, const Scenery& scenery) { return Baker(map, scenery).bake(); }

}  // namespace client
