// Simple shapes described by their measures.
#pragma once

#include "core/LeakTracker.h"
#include "platform/base/math.h"

namespace client {

// Holds the measures of simple shapes and builds no geometry. The shapes add their own measures to
// a shared base with the section count, and a static function of each fills one and returns it by
// value, taking the numbers as they are.
struct PRIMITIVEDATADEFINE : LeakTracker {
  int32_t _uSection = 0;  // into how many pieces it is divided
};

struct CIRCLEDATA : PRIMITIVEDATADEFINE {
  float _nInnerR = 0, _nOuterR = 0;
  static CIRCLEDATA GetCircleData(float innerR, float outerR, int32_t section) {
    CIRCLEDATA data;
    data._nInnerR = innerR, data._nOuterR = outerR, data._uSection = section;
    return data;
  }
};

struct CONEDATA : PRIMITIVEDATADEFINE {
  float _nHeight = 0, _nRadius = 0;
  static CONEDATA GetConeData(float height, float radius, int32_t section) {
    CONEDATA data;
    data._nHeight = height, data._nRadius = radius, data._uSection = section;
    return data;
  }
};

struct CUBEDATA : PRIMITIVEDATADEFINE {
  float _nHeight = 0, _nWidth = 0, _nLength = 0;
  // The arguments come as length, width, height, while the fields are declared the other way
  // round. It takes no section count, so _uSection stays 0.
  static CUBEDATA GetCubeData(float length, float width, float height) {
    CUBEDATA data;
    data._nLength = length, data._nWidth = width, data._nHeight = height;
    return data;
  }
};

struct PLANEDATA : PRIMITIVEDATADEFINE {
  Vec3 _vNormal;
  float _nWidth = 0, _nHeight = 0;
  // The normal is stored as given and isn't brought to length 1.
  static PLANEDATA GetPlaneData(Vec3 normal, float width, float height, int32_t section) {
    PLANEDATA data;
    data._vNormal = normal, data._nWidth = width, data._nHeight = height, data._uSection = section;
    return data;
  }
};

}  // namespace client
