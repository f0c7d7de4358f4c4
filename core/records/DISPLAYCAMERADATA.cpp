/*
 * Blends two camera settings and turns one into text and back.
 */
#include "core/records/DISPLAYCAMERADATA.h"

#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

// The speed of dst stays what it was.
void DISPLAYCAMERADATA::SimpleLerp(const DISPLAYCAMERADATA& data0, const DISPLAYCAMERADATA& data1,
                                   DISPLAYCAMERADATA& dst, float t) {
  dst._bias = lerp(data0._bias, data1._bias, t);
  dst._dis = lerp(data0._dis, data1._dis, t);
  dst._angle = lerp(data0._angle, data1._angle, t);
}

void DISPLAYCAMERADATA::Lerp(const DISPLAYCAMERADATA& data0, const DISPLAYCAMERADATA& data1, DISPLAYCAMERADATA& dst,
                             float edge0, float edge1, float x) {
  // Equal edges would divide by zero, so they make a step: data0 below the edge, data1 from it on.
  // Otherwise edges 2 and 6 with x = 3 give t = 0.25.
  SimpleLerp(data0, data1, dst, edge0 == edge1 ? float(x >= edge1) : (x - edge0) / (edge1 - edge0));
}

std::string DISPLAYCAMERADATA::ToString() const {
  std::string text;
  for (const float v : {_bias.x, _bias.y, _bias.z, _dis, _angle, _speed}) text += toText(v) + "_";
  text.pop_back();
  return text;
}

void DISPLAYCAMERADATA::FromString(std::string_view str) {
  const auto parts = splitViews(str, "_");
  if (parts.size() < 6) return;
  float v[6];
  // All six are parsed before anything is assigned, so a bad one can't leave a half-changed
  // setting. Parts after the sixth are ignored.
  for (size_t i = 0; i < 6; ++i) {
    const auto number = parseFloat(parts[i]);
    if (!number) return;
    v[i] = *number;
  }
  *this = {Vec3(v[0], v[1], v[2]), v[3], v[4], v[5]};
}

}  // namespace client
