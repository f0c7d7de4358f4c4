// MathEx, MathConsts: the scalar and vector arithmetic of the engine layer, with the conventions its callers share.
// Angles are radians unless a comment says degrees; a direction's yaw is 0 along +z and grows towards +x. Any thread.
#pragma once

#include <cstdint>
#include <span>

#include "core/Platform.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/base/rounding.h"

namespace client {

struct MathConsts {
  static constexpr float epsilon = 1e-16f;
  static constexpr float RADIANS_TO_DEGREES = kRadiansToDegrees, DEGREES_TO_RADIANS = kDegreesToRadians;
  static constexpr float TwoPI = 6.2831855f;
  static constexpr float ColorConverToNumber = 0.003921569f;  // 1 / 255

  // Closer than 1e-5.
  static constexpr bool IsZero(float a) { return -1e-5f < a && a < 1e-5f; }
  static constexpr bool NumberEqual(float a, float b) { return IsZero(a - b); }
};

struct MathEx {
  static constexpr int32_t MAX_SIZE = 4096;  // of a texture's side

  // --- Limits and signs. The upper bound is looked at first.

  static constexpr int32_t ClampInt(int32_t val, int32_t min, int32_t max) { return clamp(val, min, max); }
  static constexpr uint32_t ClampUInt(uint32_t val, uint32_t min, uint32_t max) { return clamp(val, min, max); }
  static constexpr float ClampNumber(float val, float min, float max) { return clamp(val, min, max); }
  static constexpr float Clamp01(float val) { return clamp(val, 0.f, 1.f); }
  static constexpr float Max(float a, float b) { return a > b ? a : b; }
  static constexpr float Min(float a, float b) { return a < b ? a : b; }
  static constexpr float Abs(float a) { return a < -0.000001 ? -a : a; }  // tiny negative ones stay negative
  static constexpr int32_t Sign(float v) { return v >= 0 ? 1 : -1; }

  // --- Whole numbers

  static int32_t FloorToInt(float f) { return truncate(f); }       // towards zero: -1.5 gives -1
  static int32_t RoundToInt(float v) { return roundHalfAway(v); }  // -2.5 gives -3
  // Up, unless it is whole within 1e-5; negative ones that aren't whole come out one higher: -1.5 gives 0.
  static int32_t CeilToInt(float v);
  // Brings x into the range by whole ranges.
  static float Modf(float x, float min, float max);
  // 0 to hi - 1; -1 becomes hi - 1.
  static int32_t iWrap(int32_t val, int32_t hi);

  static constexpr bool IsPowerOfTwo(int32_t n) { return n >= 1 && (n & (n - 1)) == 0; }
  static constexpr bool IsDimensionValid(int32_t d) { return d <= MAX_SIZE && IsPowerOfTwo(d); }
  // The smallest power of two from 2 on that is not below num; -1 unless num is within 1 to 32768.
  static int32_t GetMore2PowNumber(int32_t num);
  // Half of that: 4 gives 2, 5 gives 4.
  static int32_t GetNear2PowNumber(int32_t num);
  // The smallest k from 1 on with num <= 2^k.
  static int32_t GetFloorLog2Num(int32_t num);
  static float Log10(float v);

  // --- From v1 (t = 0) to v2 (t = 1); t is kept within 0 to 1 unless the name says otherwise

  static float LerpNumber(float v1, float v2, float t) { return lerp(v1, v2, t); }
  static float LerpInt(int32_t v1, int32_t v2, float t);
  static float LerpUInt(uint32_t v1, uint32_t v2, float t);
  static Vec2 LerpPoint(Vec2 v1, Vec2 v2, float t) { return lerp(v1, v2, t); }
  static Vec2 LerpVector2(Vec2 v1, Vec2 v2, float t) { return lerp(v1, v2, t); }
  static Vec3 LerpVector3D(Vec3 v1, Vec3 v2, float t) { return lerp(v1, v2, t); }
  static void LerpVector3DOut(Vec3 v1, Vec3 v2, float t, Vec3& vOut) { vOut = lerp(v1, v2, t); }
  static Vec4 LerpVector4D(Vec4 v1, Vec4 v2, float t) { return lerp(v1, v2, t); }
  static float LerpUnclampedNumber(float v1, float v2, float t) { return lerpUnclamped(v1, v2, t); }
  static Vec3 LerpUnclampedVector3D(Vec3 v1, Vec3 v2, float t) { return lerpUnclamped(v1, v2, t); }
  // Turns evenly while the length goes from one to the other.
  static Vec3 SlerpVector3D(Vec3 v1, Vec3 v2, float t) { return slerp(v1, v2, t); }
  // From 0 at min to 1 at max, level at both ends.
  static float SmoothStep(float min, float max, float x);

  // --- Directions and angles

  // The yaw from b to a, or of a direction: 0 along +z, a quarter turn along +x.
  static float CalYRotateDirectionByVector3DXZ(Vec3 a, Vec3 b) { return CalYRotateByVectorXZ(a - b); }
  static float CalYRotateByVectorXZ(Vec3 dir);
  // The same in the xy plane: 0 along +y, minus a quarter turn along +x.
  static float CalZRotateDirectionByVector3DXY(Vec3 a, Vec3 b) { return CalZRotateByVectorXY(a - b); }
  static float CalZRotateByVectorXY(Vec3 dir);
  // The angle between +x and the way from (x1, z1) to (x, z); the positions themselves decide its sign.
  static float CalYRotateDirectionXZ(float x, float z, float x1, float z1);
  static float CalYRotateDirectionXY(float x, float y, float x1, float y1);
  // The direction (cos, 0, -sin) of an angle in degrees.
  static Vec3 CalVector3DXYZByYRotate(float y);
  // From (x1, z1) to (x, z), with the height of vDir.
  static Vec3 CalVectorDirectionXZ(float x, float z, float x1, float z1, Vec3 vDir);
  static Vec3 CalVectorDirectionXY(float x, float y, float x1, float y1, Vec3 vDir) {
    return CalVectorDirectionXZ(x, y, x1, y1, vDir);
  }
  // The direction from v0 to v1; zero when they are the same.
  static void CalDirection(Vec3 v1, Vec3 v0, Vec3& vDir) { vDir = normalized(v1 - v0); }
  // nNew in degrees, moved by a whole turn where that makes the way from nOld shorter. The second one only ever takes a
  // turn off.
  static float GetMinRotateAngleNumber(float nOld, float nNew);
  static int32_t GetMinRotateAngleInt(int32_t nOld, int32_t nNew) { return nNew - nOld > 180 ? nNew - 360 : nNew; }
  // Between two directions; from 0 to a whole turn.
  static float GetAngle(Vec2 potA, Vec2 potB);
  // Turns the point by the Euler angles axis * deg, in degrees.
  static void RotatePointWithAxis(float deg, Vec3 axis, Vec3& point) { point = quatFromEuler(axis * deg) * point; }
  // The normal of the corner at b.
  static Vec3 CalNormal(Vec3 a, Vec3 b, Vec3 c);

  // --- Squared distances

  static float FastDistanceXYZ(float x, float y, float z, float x1, float y1, float z1) {
    return lengthSquared(Vec3(x - x1, y - y1, z - z1));
  }
  static float FastDistanceVector3D(Vec3 p1, Vec3 p2) { return lengthSquared(p1 - p2); }
  static float FastDistance(float x, float y, float x1, float y1) { return lengthSquared(Vec2(x - x1, y - y1)); }

  // --- Points on circles, ovals and lines

  // The point at this angle on the circle with diameter fR.
  static Vec2 ComputeBallPosRad(Vec2 center, float fR, float fRad);
  static Vec2 ComputeBallPosAngle(Vec2 center, float fR, float fAngle) {  // degrees
    return ComputeBallPosRad(center, fR, fAngle * kDegreesToRadians);
  }
  // On the circle that has the way between the two points as its diameter.
  static Vec2 ComputeBallPos(float x1, float y1, float x0, float y0, float fRad);
  // The upper half of the oval with the half axes a and b; not-a-number beyond it.
  static float CalOvalY(float x, float a, float b);
  // The height z at x on the line through two points of the xz plane.
  static float MoveFromLine(Vec3 v0, Vec3 v1, float x);
  // From a towards b by a length, and up by that length as seen under an angle.
  static Vec3 GetTriPoint(Vec3 a, Vec3 b, float fABAngle, float fACLen);
  // The third corner of a triangle in the xz plane with a right angle at b and this angle at a, in degrees.
  static Vec3 GetTriPointByAbBc90(Vec3 a, Vec3 b, float fABAngle);

  // --- Random points. "Circles" and "spheres" are squares and cubes with that half side.

  static float RandomMinMax(float min, float max) { return randomFloat(min, max); }
  static float RandomMax(float max) { return randomFloat(0, max); }
  static Vec2 RandomSpherePointXZ(float fR, float cx, float cz);
  static Vec2 RandomSpherePoint(float fR, Vec2 center) { return RandomSpherePointXZ(fR, center.x, center.y); }
  static Vec3 RandomInsideUnitCircle();
  // At the height of the centre.
  static Vec3 GetSphereRandomPoint(float fR, Vec3 center);

  // --- Planes, rays, triangles

  // True when the ray meets the plane ahead of its origin; only then vOut is set.
  static bool GetRayCastPoint(const Plane& p, const Ray& ray, Vec3& vOut);
  // How many lengths of rayDir lie between the origin and the plane, negative behind it; -1 for a parallel one.
  static float IntersectPlane(const Plane& p, Vec3 rayorg, Vec3 rayDir);
  // Do the segments ab and cd meet, seen from above? Parallel ones never do.
  static bool SegmentsIntr(Vec3 a, Vec3 b, Vec3 c, Vec3 d);
  // Its edges belong to the triangle; the distance from its plane doesn't matter.
  static bool PointInTriangle(Vec3 A, Vec3 B, Vec3 C, Vec3 P);
  // Does the line through the origin meet the triangle, from either side?
  static bool IntersectTriangle(Vec3 direction, Vec3 origin, Vec3 v0, Vec3 v1, Vec3 v2);
  // Throws points onto the plane, away from a light: its position with w = 1, or the direction towards it with w = 0.
  static Mat4 GetShadowMatrix(const Plane& p, Vec4 l);

  // The height at a place on a grid of nW times nH heights, row by row along x, one unit apart; 0 outside and on the
  // last row and column.
  static float GetSmoothHeight(float fX, float fZ, int32_t nW, int32_t nH, std::span<const float> fHeights);

 private:
  template <class T>
  static constexpr T clamp(T val, T min, T max) {
    return val > max ? max : val < min ? min : val;
  }
};

}  // namespace client
