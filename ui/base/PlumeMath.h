// PlumeMath: the arithmetic of the interface toolkit: indices, packed colours, texture rectangles, springs, the bounds
// of widgets, and moving their edges.
//
//   const Bounds content = PlumeMath::CalculateRelativeWidgetBounds(&panel.transform(), &list.transform());
//   position = PlumeMath::SpringLerpVec3(position, target, 8, RealTime::deltaTime());
//
// Rounding takes halves to the even neighbour. Main thread only.
#pragma once

#include <cstdint>
#include <string>

#include "ui/base/Corners.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Camera;
}

namespace client {

class UIRect;
class UIWidget;

struct PlumeMath {
  PlumeMath() = delete;

  // --- Numbers, indices and angles

  // The factor is not clamped.
  static constexpr float Lerp(float from, float to, float factor) { return from * (1 - factor) + to * factor; }
  // Into 0..max-1, by stopping at the ends or by wrapping round.
  static constexpr int32_t ClampIndex(int32_t val, int32_t max) { return val < 0 ? 0 : val < max ? val : max - 1; }
  static constexpr int32_t RepeatIndex(int32_t val, int32_t max) {
    return max < 1 ? 0 : val % max < 0 ? val % max + max : val % max;
  }
  // Into -180..180.
  static float WrapAngle(float angle);
  static float Wrap01(float val);
  // Turns the shorter way, by at most `maxAngle`.
  static float RotateTowards(float from, float to, float maxAngle);

  // --- Hexadecimal texts and colours packed as 0xRRGGBBAA

  // 15 for a character that is no digit.
  static int32_t HexToDecimal(char32_t ch);
  static std::string DecimalToHex8(int32_t num);
  static std::string DecimalToHex24(int32_t num);
  static std::string DecimalToHex32(int32_t num);
  static int32_t ColorToInt(const Color& c);
  static Color IntToColor(int32_t val);
  static Color HexToColor(uint32_t val) { return IntToColor(int32_t(val)); }
  // The lowest bits, in groups of eight.
  static std::string IntToBinary(int32_t val, int32_t bits);

  // --- Rectangles: texture coordinates run upwards from 0 to 1, pixels downwards from the top

  static Rect ConvertToPixels(const Rect& rect, int32_t width, int32_t height, bool round);
  static Rect ConvertToTexCoords(const Rect& rect, int32_t width, int32_t height);
  // Rounds the edges: of pixels, and of texture coordinates to whole pixels of such a texture.
  static Rect MakePixelPerfect(const Rect& rect);
  static Rect MakePixelPerfectWH(const Rect& rect, int32_t width, int32_t height);
  // The offset that moves a rectangle into an area; a larger one is kept covering it.
  static Vec2 ConstrainRect(Vec2 minRect, Vec2 maxRect, Vec2 minArea, Vec2 maxArea);

  // --- The box around widgets; without size when there are none

  // In the world, of the enabled widgets at and below the transform.
  static Bounds CalculateAbsoluteWidgetBounds(const Transform* trans);
  // In the space of `relativeTo`. A clipping panel below `content` counts as its clip region.
  static Bounds CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform* content,
                                              bool considerInactive = false, bool considerChildren = true);
  static Bounds CalculateRelativeWidgetBoundConsider(const Transform* trans, bool considerInactive) {
    return CalculateRelativeWidgetBounds(trans, trans, considerInactive);
  }
  static Bounds CalculateRelativeWidgetBoundsTransform(const Transform* trans) {
    return CalculateRelativeWidgetBounds(trans, trans);
  }

  // --- Springs that move alike at every frame rate; a step counts as one second at most

  // The share of the way that a spring covers in that time.
  static float SpringLerpStrength(float strength, float deltaTime);
  static float SpringLerpFloat(float from, float to, float strength, float deltaTime);
  static Vec2 SpringLerpVec2(Vec2 from, Vec2 to, float strength, float deltaTime);
  static Vec3 SpringLerpVec3(Vec3 from, Vec3 to, float strength, float deltaTime);
  static Quat SpringLerpQua(const Quat& from, const Quat& to, float strength, float deltaTime);
  // Slows the velocity down and returns the way that was covered meanwhile.
  static Vec2 SpringDampenVec2(Vec2& velocity, float strength, float deltaTime);
  static Vec3 SpringDampenVec3(Vec3& velocity, float strength, float deltaTime);

  // --- Distances and pivots

  static float DistancePointToLineSegment(Vec2 point, Vec2 a, Vec2 b);
  // 0 inside the four points.
  static float DistanceToRectangle(const std::array<Vec2, 4>& screenPoints, Vec2 mousePos);
  static float DistanceToRectangleCam(const Corners& worldPoints, Vec2 mousePos, const Camera& cam);
  // The pivot as shares of the size, from the bottom left; (0, 0) for a number that is no pivot.
  static Vec2 GetPivotOffset(ePivot pv) {
    if (uint32_t(pv) > uint32_t(ePivot::eBottomRight)) return {0, 0};
    return {float(pv % 3) * 0.5f, 1 - float(pv / 3) * 0.5f};
  }
  static ePivot GetPivot(Vec2 offset);

  // --- Moving and resizing by whole pixels; anchors follow

  static constexpr int32_t kLargestWidget = 100000;
  static void MoveRect(UIRect& rect, float x, float y);
  static void MoveWidget(UIRect& w, float x, float y) { MoveRect(w, x, y); }
  // Drags the edge or corner `pivot` by (x, y) in the parent's units; for eCenter these are the new size.
  static void ResizeWidgetMinMax(UIWidget& w, ePivot pivot, float x, float y, int32_t minWidth, int32_t minHeight,
                                 int32_t maxWidth, int32_t maxHeight);
  static void ResizeWidgetMin(UIWidget& w, ePivot pivot, float x, float y, int32_t minWidth, int32_t minHeight) {
    ResizeWidgetMinMax(w, pivot, x, y, minWidth, minHeight, kLargestWidget, kLargestWidget);
  }
  // Moves each edge right or up by its amount.
  static void AdjustWidgetMinMax(UIWidget& w, float left, float bottom, float right, float top, int32_t minWidth,
                                 int32_t minHeight, int32_t maxWidth, int32_t maxHeight);
  static void AdjustWidgetMin(UIWidget& w, float left, float bottom, float right, float top, int32_t minWidth,
                              int32_t minHeight) {
    AdjustWidgetMinMax(w, left, bottom, right, top, minWidth, minHeight, kLargestWidget, kLargestWidget);
  }
  static void AdjustWidget(UIWidget& w, float left, float bottom, float right, float top) {
    AdjustWidgetMin(w, left, bottom, right, top, 2, 2);
  }

  // --- The screen and cameras

  // What this many pixels are on a screen of 96 dots per inch; an even number.
  static int32_t AdjustByDPI(float height);
  // A screen point in the space of the transform, or of its parent; unchanged, with a warning, without a camera.
  static Vec2 ScreenToPixels(Vec2 pos, const Transform& relativeTo);
  static Vec2 ScreenToParentPixels(Vec2 pos, const Transform& relativeTo);
  // Where `uiCam` shows what `worldCam` sees at that point, in the space of the parent of `relativeTo`.
  static Vec3 WorldToLocalPointAllCamRelative(Vec3 worldPos, const Camera& worldCam, const Camera& uiCam,
                                              const Transform* relativeTo);
  // Moves the transform there. Cameras that are not given are those of the layers; without one nothing happens.
  static void OverlayPositionAllCam(Transform& trans, Vec3 worldPos, const Camera& worldCam, const Camera& myCam);
  static void OverlayPositionWorldCam(Transform& trans, Vec3 worldPos, const Camera& worldCam);
  static void OverlayPosition(Transform& trans, const Transform& target);
};

// The bounds that list controls scroll by. Both take a clipping panel as its clip region.
struct MyPlumeMath {
  MyPlumeMath() = delete;

  // Components whose class is described with `c.mark(MyPlumeMath::kListItem)` make their object a list item.
  static constexpr const char* kListItem = "listItem";

  // Only list items and the objects "_leftBomSign" and "_rightTopSign" count, each by its own widget alone.
  static Bounds CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform* content,
                                              bool considerInactive = false, bool considerChildren = true);
  // All widgets count, down to `times` levels below `content`.
  static Bounds CalculateRelativeWidgetBoundsWithTimes(const Transform* relativeTo, const Transform* content,
                                                       bool considerInactive, bool considerChildren, int32_t times);
};

}  // namespace client
