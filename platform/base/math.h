// The value types that everything computes with. The world is left-handed: x right, y up, +z forward.
// Matrices are stored by column; A * B applies B first. Functions on these types stand in geometry.h.
#pragma once

#include <cstdint>
#include <glm/ext/quaternion_float.hpp>
#include <glm/mat3x3.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace platform {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat3 = glm::mat3;
using Mat4 = glm::mat4;
using Quat = glm::quat;  // components x, y, z, w; the constructor takes w first

// Rectangle by its lower corner and size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  float xMax() const { return x + width; }
  float yMax() const { return y + height; }
  bool contains(Vec2 p) const { return p.x >= x && p.x < xMax() && p.y >= y && p.y < yMax(); }
  bool operator==(const Rect&) const = default;
};

// Colour with parts 0..1 (not clamped: effects go beyond).
struct Color {
  float r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Color&) const = default;
  explicit operator Vec4() const { return {r, g, b, a}; }
  static constexpr Color white() { return {1, 1, 1, 1}; }
  static constexpr Color black() { return {0, 0, 0, 1}; }
};

// Colour in bytes, as vertices and pictures store it.
struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Color32&) const = default;
};

// Clamps to 0..1 and rounds.
Color32 toBytes(const Color& c);
Color toFloats(Color32 c);

// Axis-aligned box by centre and half size.
struct Bounds {
  Vec3 center, extents;
  Vec3 min() const { return center - extents; }
  Vec3 max() const { return center + extents; }
  bool operator==(const Bounds&) const = default;
};

struct Ray {
  Vec3 origin, direction;
};

// Points p with dot(normal, p) + distance = 0.
struct Plane {
  Vec3 normal;
  float distance = 0;
};

}  // namespace platform
