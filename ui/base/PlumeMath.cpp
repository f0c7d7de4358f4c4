/*
 * Computes wrapped angles, packed colours, rectangles, spring motion, distances and positions seen
 * through cameras. Most results follow from the arguments alone; the screen and camera functions
 * also depend on the display and on the cameras found for a layer. The springs share one count of
 * millisecond steps, and the rectangle conversions share one flip of the y axis. The overlay
 * functions form a chain: OverlayPosition finds the target's camera, OverlayPositionWorldCam finds
 * the moved object's own, and OverlayPositionAllCam sets the position.
 */
#include "ui/base/PlumeMath.h"

#include <algorithm>
#include <cmath>

#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"

namespace client {

namespace {

Rect rectBetween(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

// Springs advance in steps of a millisecond.
int32_t springSteps(float deltaTime) { return std::max(0, roundHalfEven(std::min(deltaTime, 1.0f) * 1000)); }

// Sums the decay over all steps in one formula instead of a loop. Strength 9 over 0.016 s keeps
// 0.991 per step for 16 steps: a velocity of 100 falls to about 86.5 and the way returned is about
// 89.4.
template <class V>
V dampen(V& velocity, float strength, float deltaTime) {
  const float kept = 1 - strength * 0.001f, steps = float(springSteps(deltaTime));
  // From strength 1000 on nothing is kept and the logarithm below would have no finite value, so
  // the motion stops at once.
  if (kept <= 0) return velocity = V(0.0f);
  const float left = std::pow(kept, steps);
  // With strength 0 the logarithm is 0, so the plain number of steps replaces the quotient. The
  // way needs the old velocity and so comes before the slowing.
  const V way = velocity * (kept == 1 ? steps : (left - 1) / std::log(kept)) * 0.06f;
  velocity *= left;
  return way;
}

Vec2 screenToLocal(Vec2 pos, int32_t layer, const Transform& space) {
  const Camera* cam = PlumeTools::FindCameraForLayer(layer);
  if (cam) return space.toLocal(cam->screenToWorld(Vec3(pos, 0)));
  logWarning("No camera found for layer " + toText(layer));
  return pos;
}

}  // namespace

float PlumeMath::WrapAngle(float angle) {
  // fmod keeps the sign and leaves less than one turn, so one correction is enough: 190 becomes
  // -170 and 540 becomes 180.
  const float rest = std::fmod(angle, 360.0f);
  return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
}

// floor rounds downwards for negative values too, so -0.25 becomes 0.75.
float PlumeMath::Wrap01(float val) { return val - std::floor(val); }

float PlumeMath::RotateTowards(float from, float to, float maxAngle) {
  // From 350 to 10 the difference of -340 wraps to 20, so a limit of 5 gives 355. The result
  // itself is not wrapped: a limit of 30 gives 370.
  const float turn = WrapAngle(to - from);
  return from + (std::abs(turn) > maxAngle ? (turn < 0 ? -maxAngle : maxAngle) : turn);
}

// --- Hexadecimal texts and colours

int32_t PlumeMath::HexToDecimal(char32_t ch) {
  if (ch >= '0' && ch <= '9') return int32_t(ch - '0');
  if (ch >= 'a' && ch <= 'f') return int32_t(ch - 'a') + 10;
  if (ch >= 'A' && ch <= 'F') return int32_t(ch - 'A') + 10;
  return 15;
}

// Higher bits are cut off, so 256 gives the text of 0.
std::string PlumeMath::DecimalToHex8(int32_t num) { return hex(uint32_t(num) & 0xFF, 2); }
std::string PlumeMath::DecimalToHex24(int32_t num) { return hex(uint32_t(num) & 0xFFFFFF, 6); }
std::string PlumeMath::DecimalToHex32(int32_t num) { return hex(uint32_t(num), 8); }

int32_t PlumeMath::ColorToInt(const Color& c) {
  // Half green gives 127.5, which rounds to the even 128: the colour (1, 0.5, 0, 1) becomes
  // 0xFF8000FF. Such a number is negative as an int32_t, because red fills the top byte.
  const auto byte = [](float part, int32_t shift) { return shiftLeft(roundHalfEven(part * 255), shift); };
  return byte(c.r, 24) | byte(c.g, 16) | byte(c.b, 8) | byte(c.a, 0);
}

Color PlumeMath::IntToColor(int32_t val) {
  // The mask follows the shift, so it also removes the sign bits that a negative number brings in.
  const auto part = [val](int shift) { return float(val >> shift & 0xFF) * 0.003921569f; };
  return {part(24), part(16), part(8), part(0)};
}

std::string PlumeMath::IntToBinary(int32_t val, int32_t bits) {
  std::string text;
  // A count of zero or less gives an empty text.
  for (int32_t bit = std::clamp(bits, 0, 1024) - 1; bit >= 0; --bit) {
    if (bit == 23 || bit == 15 || bit == 7) text += ' ';
    text += shiftRight(val, bit) & 1 ? '1' : '0';
  }
  return text;
}

// --- Rectangles

Rect PlumeMath::ConvertToPixels(const Rect& rect, int32_t width, int32_t height, bool round) {
  const Vec2 size(width, height);
  // The upper edge in texture coordinates becomes the smaller pixel y. In a texture of 100 by 200,
  // the rectangle at (0, 0.75) sized 0.5 by 0.25 becomes 50 by 50 pixels at (0, 0).
  const Rect pixels = rectBetween(Vec2(rect.x, 1 - rect.yMax()) * size, Vec2(rect.xMax(), 1 - rect.y) * size);
  return round ? MakePixelPerfect(pixels) : pixels;
}

Rect PlumeMath::ConvertToTexCoords(const Rect& rect, int32_t width, int32_t height) {
  // A texture without size would divide by zero, so the rectangle comes back unchanged.
  if (width == 0 || height == 0) return rect;
  const float w = float(width), h = float(height);
  return rectBetween({rect.x / w, 1 - rect.yMax() / h}, {rect.xMax() / w, 1 - rect.y / h});
}

Rect PlumeMath::MakePixelPerfect(const Rect& rect) {
  // The edges are rounded, not the size, so rectangles that share an edge still share it: x 1.4
  // with width 2.4 becomes 1 with width 3.
  return rectBetween(PlumeTools::Round({rect.x, rect.y, 0}), PlumeTools::Round({rect.xMax(), rect.yMax(), 0}));
}

Rect PlumeMath::MakePixelPerfectWH(const Rect& rect, int32_t width, int32_t height) {
  return ConvertToTexCoords(ConvertToPixels(rect, width, height, true), width, height);
}

Vec2 PlumeMath::ConstrainRect(Vec2 minRect, Vec2 maxRect, Vec2 minArea, Vec2 maxArea) {
  // The area is widened on both sides by what the rectangle has too much. On one axis, 0..10
  // against the area 20..26 is 4 too long, so the area counts as 16..30 and the offset is 16; the
  // result 16..26 still covers the area.
  const Vec2 none(0.0f), tooLarge = glm::max((maxRect - minRect) - (maxArea - minArea), none);
  return glm::max(minArea - tooLarge - minRect, none) - glm::max(maxRect - (maxArea + tooLarge), none);
}

// --- Springs

float PlumeMath::SpringLerpStrength(float strength, float deltaTime) {
  // The share left after all steps is a power, so no loop is needed: strength 8 over 0.016 s
  // covers 1 - 0.992^16, about 0.12. A time that rounds to no step covers nothing, even at full
  // strength.
  const double kept = 1 - std::clamp(double(strength) * 0.001, 0.0, 1.0);
  return float(1 - std::pow(kept, springSteps(deltaTime)));
}

float PlumeMath::SpringLerpFloat(float from, float to, float strength, float deltaTime) {
  return lerp(from, to, SpringLerpStrength(strength, deltaTime));
}
Vec2 PlumeMath::SpringLerpVec2(Vec2 from, Vec2 to, float strength, float deltaTime) {
  return lerp(from, to, SpringLerpStrength(strength, deltaTime));
}
Vec3 PlumeMath::SpringLerpVec3(Vec3 from, Vec3 to, float strength, float deltaTime) {
  return lerp(from, to, SpringLerpStrength(strength, deltaTime));
}
Quat PlumeMath::SpringLerpQua(const Quat& from, const Quat& to, float strength, float deltaTime) {
  return platform::slerp(from, to, SpringLerpStrength(strength, deltaTime));
}

Vec2 PlumeMath::SpringDampenVec2(Vec2& velocity, float strength, float deltaTime) {
  return dampen(velocity, strength, deltaTime);
}
Vec3 PlumeMath::SpringDampenVec3(Vec3& velocity, float strength, float deltaTime) {
  return dampen(velocity, strength, deltaTime);
}

// --- Distances and pivots

float PlumeMath::DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b) {
  // This holds the squared length, which is what the projection divides by. It is 0 when both ends
  // coincide, and then the distance to `a` counts.
  const float length = lengthSquared(b - a);
  return glm::distance(point, length == 0 ? a : lerp(a, b, glm::dot(point - a, b - a) / length));
}

float PlumeMath::DistanceToRectangle(const std::array<Vec2, 4>& screenPoints, Vec2 mousePos) {
  bool inside = false;
  float nearest = INFINITY;
  for (size_t i = 0; i < 4; ++i) {
    const Vec2 a = screenPoints[i], b = screenPoints[(i + 1) % 4];
    // Counts the edges that cross the mouse's height to its left; an odd number means inside. The
    // first test also keeps b.y - a.y from being 0 in the division.
    if ((a.y > mousePos.y) != (b.y > mousePos.y) && a.x + (mousePos.y - a.y) / (b.y - a.y) * (b.x - a.x) < mousePos.x)
      inside = !inside;
    nearest = std::min(nearest, DistancePointToLineSegment(mousePos, a, b));
  }
  return inside ? 0 : nearest;
}

float PlumeMath::DistanceToRectangleCam(const Corners& worldPoints, Vec2 mousePos, const Camera& cam) {
  std::array<Vec2, 4> onScreen;
  for (size_t i = 0; i < 4; ++i) onScreen[i] = cam.worldToScreen(worldPoints[i]);
  return DistanceToRectangle(onScreen, mousePos);
}

ePivot PlumeMath::GetPivot(Vec2 offset) {
  // Only exact 0 and 1 count as edges, anything else as the middle. Rows run from the top, so (1,
  // 0) is row 2, column 2 and gives 8, the reverse of GetPivotOffset.
  const int32_t column = offset.x == 0 ? 0 : offset.x == 1 ? 2 : 1, row = offset.y == 1 ? 0 : offset.y == 0 ? 2 : 1;
  return ePivot(row * 3 + column);
}

// --- The screen and cameras

int32_t PlumeMath::AdjustByDPI(float height) {
  // A density of 0 is taken as unknown and replaced by a usual value for the kind of device.
  const float dpi = screenDpi() != 0 ? screenDpi() : isMobile() ? 160 : 96;
  const int32_t adjusted = roundHalfEven(96 / dpi * height);
  // Odd results go up by one: 45 at 160 dots per inch gives 27, then 28.
  return adjusted + (adjusted & 1);
}

Vec2 PlumeMath::ScreenToPixels(Vec2 pos, const Transform& relativeTo) {
  return screenToLocal(pos, relativeTo.object().layer(), relativeTo);
}

Vec2 PlumeMath::ScreenToParentPixels(Vec2 pos, const Transform& relativeTo) {
  // The camera still comes from the object's own layer; only the space is the parent's. A root
  // uses its own space.
  return screenToLocal(pos, relativeTo.object().layer(), relativeTo.parent() ? *relativeTo.parent() : relativeTo);
}

Vec3 PlumeMath::WorldToLocalPointAllCamRelative(Vec3 worldPos, const Camera& worldCam, const Camera& uiCam,
                                                const Transform* relativeTo) {
  // The viewport is the common ground of both cameras: the point keeps its relative place in the
  // picture. Without a parent it stays in world space, which is what a root's local position
  // means.
  const Vec3 point = uiCam.viewportToWorld(worldCam.worldToViewport(worldPos));
  return relativeTo && relativeTo->parent() ? relativeTo->parent()->toLocal(point) : point;
}

void PlumeMath::OverlayPositionAllCam(Transform& trans, Vec3 worldPos, const Camera& worldCam, const Camera& myCam) {
  trans.setLocalPosition(WorldToLocalPointAllCamRelative(worldPos, worldCam, myCam, &trans));
}

void PlumeMath::OverlayPositionWorldCam(Transform& trans, Vec3 worldPos, const Camera& worldCam) {
  if (const Camera* myCam = PlumeTools::FindCameraForLayer(trans.object().layer()))
    OverlayPositionAllCam(trans, worldPos, worldCam, *myCam);
}

void PlumeMath::OverlayPosition(Transform& trans, const Transform& target) {
  if (const Camera* worldCam = cameraThatDraws(target.object().layer()))
    OverlayPositionWorldCam(trans, target.position(), *worldCam);
}

}  // namespace client
