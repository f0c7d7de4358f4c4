// DISPLAYCAMERADATA: where a display's camera looks from, and how fast it moves there.
#pragma once

#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct DISPLAYCAMERADATA {
  Vec3 _bias;         // offset of the point that the camera looks at
  float _dis = -1;    // its distance
  float _angle = 44;  // its look angle
  float _speed = 5;   // a move to this setting takes the length of the bias change divided by this

  void CopyPropertiesFrom(const DISPLAYCAMERADATA& other) { *this = other; }

  // Everything but the speed, from data0 (t = 0) to data1 (t = 1).
  static void SimpleLerp(const DISPLAYCAMERADATA& data0, const DISPLAYCAMERADATA& data1, DISPLAYCAMERADATA& dst,
                         float t);
  // The same with x between two edges.
  static void Lerp(const DISPLAYCAMERADATA& data0, const DISPLAYCAMERADATA& data1, DISPLAYCAMERADATA& dst, float edge0,
                   float edge1, float x);

  // The six numbers in the order above, joined with "_": "0_0_0_-1_44_5".
  std::string ToString() const;
  // Leaves the setting as it is when a number is missing or none.
  void FromString(std::string_view str);
};

}  // namespace client
