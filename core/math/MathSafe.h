// MathSafe: the operations of MathEx with a few that answer differently, and the test for usable numbers.
#pragma once

#include <cmath>

#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"

namespace client {

struct MathSafe : private MathEx {
  using MathEx::CalDirection, MathEx::CalNormal, MathEx::CalVector3DXYZByYRotate, MathEx::CalVectorDirectionXY,
      MathEx::CalVectorDirectionXZ, MathEx::CalYRotateDirectionXY, MathEx::CalYRotateDirectionXZ;
  using MathEx::CalOvalY, MathEx::ComputeBallPos, MathEx::ComputeBallPosAngle, MathEx::ComputeBallPosRad;
  using MathEx::CeilToInt, MathEx::FloorToInt, MathEx::GetMore2PowNumber, MathEx::GetNear2PowNumber;
  using MathEx::ClampInt, MathEx::ClampNumber, MathEx::ClampUInt, MathEx::MAX_SIZE;
  using MathEx::FastDistance, MathEx::FastDistanceVector3D, MathEx::FastDistanceXYZ;
  using MathEx::GetAngle, MathEx::GetMinRotateAngleInt, MathEx::GetTriPoint, MathEx::GetTriPointByAbBc90;
  using MathEx::GetShadowMatrix, MathEx::GetSmoothHeight, MathEx::IntersectPlane, MathEx::IntersectTriangle,
      MathEx::MoveFromLine, MathEx::PointInTriangle, MathEx::SegmentsIntr;
  using MathEx::GetSphereRandomPoint, MathEx::RandomInsideUnitCircle, MathEx::RandomMinMax, MathEx::RandomSpherePoint,
      MathEx::RandomSpherePointXZ;
  using MathEx::iWrap, MathEx::IsDimensionValid, MathEx::IsPowerOfTwo;

  // Also true for an infinite number.
  static bool IsNaN(float t) { return !std::isfinite(t); }
  static float AbsNumber(float v) { return v >= 0 ? v : -v; }
  static int32_t AbsInt(int32_t v) { return v >= 0 ? v : -v; }
  static float MaxNumber(float a, float b) { return a > b ? a : b; }
  static int32_t MaxInt(int32_t a, int32_t b) { return a > b ? a : b; }
  static float MinNumber(float a, float b) { return a < b ? a : b; }
  static int32_t MinInt(int32_t a, int32_t b) { return a < b ? a : b; }

  // From v1 (t = 0) to v2 (t = 1) and beyond.
  static float LerpInt(int32_t v1, int32_t v2, float t) { return float(int64_t(v2) - v1) * t + float(v1); }
  static float LerpUInt(uint32_t v1, uint32_t v2, float t) { return float(int64_t(v2) - v1) * t + float(v1); }
  static float LerpNumber(float v1, float v2, float t) { return lerpUnclamped(v1, v2, t); }
  static Vec2 LerpPoint(Vec2 v1, Vec2 v2, float t) { return lerpUnclamped(v1, v2, t); }
  static Vec3 LerpVector3D(Vec3 v1, Vec3 v2, float t) { return lerpUnclamped(v1, v2, t); }
  static void LerpVector3DOut(Vec3 v1, Vec3 v2, float t, Vec3& vOut) { vOut = lerpUnclamped(v1, v2, t); }

  // nNew in degrees, moved by a whole turn towards 0 where it lies more than half a turn from nOld.
  static float GetMinRotateAngleNumber(float nOld, float nNew) {
    const float d = nNew - nOld;
    return d < -180 && nNew < 0 ? nNew + 360 : d > 180 && nNew > 0 ? nNew - 360 : nNew;
  }

  // As in MathEx; with GlobalConfig::s_PlatformFlash the angle is 0 along +x and grows clockwise.
  static float CalYRotateDirectionByVector3DXZ(Vec3 a, Vec3 b) {
    return GlobalConfig::s_PlatformFlash ? FromX(a.x - b.x, a.z - b.z) : MathEx::CalYRotateDirectionByVector3DXZ(a, b);
  }
  static float CalZRotateDirectionByVector3DXY(Vec3 a, Vec3 b) {
    return GlobalConfig::s_PlatformFlash ? FromX(a.x - b.x, a.y - b.y) : MathEx::CalZRotateDirectionByVector3DXY(a, b);
  }

 private:
  static float FromX(float x, float side) {
    const Vec2 d = normalized(Vec2(x, side));
    return d.y <= 0 ? arcCosine(d.x) : -arcCosine(d.x);
  }
};

}  // namespace client
