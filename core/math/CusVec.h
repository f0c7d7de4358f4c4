// CusVec, UV: four and two floats that materials and features hand around.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/base/number.h"

namespace client {

struct CusVec {
  Vec4 val;

  CusVec() = default;
  CusVec(float x, float y, float z, float w) : val(x, y, z, w) {}
  void Set(float x, float y, float z, float w) { val = Vec4(x, y, z, w); }

  float x() const { return val.x; }
  float y() const { return val.y; }
  float z() const { return val.z; }
  float w() const { return val.w; }
  void setX(float v) { val.x = v; }
  void setY(float v) { val.y = v; }
  void setZ(float v) { val.z = v; }
  void setW(float v) { val.w = v; }
};

struct UV {
  float u = 0, v = 0;
  std::string ToString() const { return toText(u) + "," + toText(v); }
};

}  // namespace client
