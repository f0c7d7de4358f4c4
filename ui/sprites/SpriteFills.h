// The ways to cover a rectangle with one picture: stretched, sliced, tiled, partly filled, mirrored.
//
//   SpriteFillJob{.area = {-50, -20, 50, 20}, .outer = uv, .inner = innerUv, .border = {8, 8, 8, 8}}.sliced(geometry);
#pragma once

#include "ui/base/UIEnum.h"
#include "ui/panels/UIGeometry.h"

namespace client {

// Vectors of four are left, bottom, right, top. Every fill appends its quads.
struct SpriteFillJob {
  Vec4 area{0, 0, 1, 1};
  Rect outer{0, 0, 1, 1}, inner{0, 0, 1, 1};  // texture coordinates of the picture, and of what is inside its borders
  Vec4 border{0.0f};                          // in the units of `area`
  Vec2 textureSize{0.0f};                     // without one nothing is tiled or mirrored
  float pixelSize = 1;
  eUISpriteFlip flip = eUISpriteFlip::eNothing;
  Color color = Color::white();
  Color bottomColor = color, topColor = color;  // the gradient of simple and sliced fills
  float addToV = 0;                             // marks the vertices as grey
  eAdvancedType centerType = eAdvancedType::eAT_Sliced, leftType = centerType, rightType = centerType,
                bottomType = centerType, topType = centerType;

  void simple(UIGeometry& out) const;
  // The corners keep their size; the rest is stretched.
  void sliced(UIGeometry& out) const;
  // The inner picture, again and again from the bottom left.
  void tiled(UIGeometry& out) const;
  // A share of it: as a bar, or as a hand of a clock sweeps it.
  void filled(UIGeometry& out, eUISpriteFillDirection direction, float amount, bool invert) const;
  // Sliced; the centre and each edge are stretched, tiled or left out by their types.
  void advanced(UIGeometry& out) const;
  // On the left half, and mirrored on the right.
  void mirrored(UIGeometry& out) const;
  void mirroredSliced(UIGeometry& out) const;

  // The edges of a rectangle of texture coordinates, exchanged as it is flipped.
  static Vec4 flipped(const Rect& uv, eUISpriteFlip flip);
  static bool flipsX(eUISpriteFlip f) { return f == eUISpriteFlip::eHorizontally || f == eUISpriteFlip::eBoth; }
  static bool flipsY(eUISpriteFlip f) { return f == eUISpriteFlip::eVertically || f == eUISpriteFlip::eBoth; }
  // Pixels by which a seam stays inside its picture, so that nothing bleeds into it.
  static constexpr float kSeamInset = 0.65f;
};

}  // namespace client
