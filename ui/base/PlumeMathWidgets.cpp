// The part of PlumeMath that measures, moves and resizes widgets.
#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/Spaces.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

UIWidget* enabledWidgetOf(const Transform& t) {
  UIWidget* widget = t.object().get<UIWidget>();
  return widget && widget->enabled() ? widget : nullptr;
}

// Looks through the base classes of each component too, so a class derived from a marked one also
// makes a list item.
bool isListItem(const SceneObject& go) {
  if (go.name() == "_leftBomSign" || go.name() == "_rightTopSign") return true;
  for (const Component* component : go.components())
    for (const ClassInfo* type = &component->classInfo(); type; type = type->base())
      if (type->hasMark(MyPlumeMath::kListItem)) return true;
  return false;
}

// The box around the rectangles that a walk through a subtree meets.
class BoundsWalk {
 public:
  BoundsWalk(const Transform* relativeTo, bool considerInactive)
      : relativeTo_(relativeTo), considerInactive_(considerInactive) {}

  void add(UIRect* rect) {
    if (!rect) return;
    // Must come before the transform is read for the matrix, or the corners would be placed by the
    // state before such a change.
    const Corners own = rect->GetLocalCorners();  // a label may grow and move within the call
    // All four corners are moved, since a rotation between the two spaces can make any of them the
    // outermost.
    for (const Vec3& point : moved(between(&rect->transform(), relativeTo_), own)) {
      min_ = glm::min(min_, point);
      max_ = glm::max(max_, point);
    }
    isSet_ = true;
  }
  // Without a single rectangle the limits are still infinite, so an empty box at `otherwise` is
  // returned instead.
  Bounds bounds(Vec3 otherwise = {}) const { return isSet_ ? boundsBetween(min_, max_) : Bounds{otherwise, {}}; }

  // Adds the widget here and then goes down. `considerChildren` matters only at the root, and only
  // if that has an enabled widget; a root without one is walked in full.
  void widgets(const Transform& t, bool isRoot, bool considerChildren) {
    if (!enter(t, isRoot)) return;
    UIWidget* own = enabledWidgetOf(t);
    add(own);
    if (own && !considerChildren) return;
    for (int i = 0; i < t.childCount(); ++i) {
      const UIWidget* widget = enabledWidgetOf(t.child(i));
      // A child whose widget is left out of the bounds takes its whole subtree with it. Children
      // without an enabled widget are still entered, since they may group others.
      if (!widget || widget->needCalculateBound) widgets(t.child(i), false, true);
    }
  }

  void listItems(const Transform& t, bool isRoot) {
    if (!enter(t, isRoot)) return;
    // The walk ends at an item, even if it has no enabled widget to add, so nothing nested in it
    // enlarges the box.
    if (isListItem(t.object())) return add(enabledWidgetOf(t));
    for (int i = 0; i < t.childCount(); ++i) listItems(t.child(i), false);
  }

  // With `times` 0 only the start counts, with 1 its direct children as well.
  void levels(const Transform& t, bool isRoot, int32_t times) {
    if (!enter(t, isRoot)) return;
    add(enabledWidgetOf(t));
    for (int i = 0; times > 0 && i < t.childCount(); ++i) levels(t.child(i), false, times - 1);
  }

 private:
  // False where the walk ends: at what is switched off, and at a panel with a region, which counts instead.
  bool enter(const Transform& t, bool isRoot) {
    // `considerInactive` lifts only this test; disabled panels and widgets stay out in either
    // case.
    if (!considerInactive_ && !t.object().activeInHierarchy()) return false;
    // The panel at the root is ignored, or its clip region would stand in for the very content
    // that is to be measured.
    UIPanel* panel = isRoot ? nullptr : t.object().get<UIPanel>();
    if (!panel) return true;
    if (!panel->enabled()) return false;
    if (panel->clipping() == eClipping::eNone) return true;
    add(panel);
    return false;
  }

  const Transform* relativeTo_;  // none: the world
  bool considerInactive_, isSet_ = false;
  // Reversed infinities let the first point set both limits without a special case.
  Vec3 min_{INFINITY}, max_{-INFINITY};
};

// How one axis of a widget changes when its two edges move.
struct Stretch {
  int32_t length;
  float shift;  // of the pivot
};
// Returns the new length and how far the pivot moves along the widget's own axis. With length 100,
// pivot 0.5 and the high edge moved by 11, the move becomes 10, the length 110 and the shift 5. If
// the limits contradict each other, `least` wins.
Stretch stretch(int32_t length, float pivot, float lowMove, float highMove, int32_t least, int32_t most) {
  int32_t low = roundHalfUp(lowMove), high = roundHalfUp(highMove);
  // A centred widget stays on whole pixels only while its length is even.
  const bool centred = pivot == 0.5f;
  // Clearing the lowest bit rounds a single moved edge down to an even step. When both edges move,
  // as by -5 and 5, the steps stay, so that a symmetric change remains symmetric.
  if (centred && (low == 0 || high == 0)) low &= ~1, high &= ~1;
  const int32_t wanted = length + high - low, allowed = wanted < least ? least : std::min(wanted, most);
  // What the limits refuse is taken back from the edge that was moved.
  const float refused = float(allowed - wanted);
  // With length 100, pivot 0, the low edge moved by 60 and a least length of 50, 10 is refused:
  // the shift is 60 - 10 = 50 and the high edge stays in place. If both edges moved, the low one
  // gives way.
  const float shift = PlumeMath::Lerp(float(low), float(high), pivot) + refused * (low != 0 ? pivot - 1 : pivot);
  return {centred ? allowed & ~1 : allowed, shift};
}

}  // namespace

Bounds PlumeMath::CalculateAbsoluteWidgetBounds(const Transform* trans) {
  if (!trans) return {};
  // No reference transform means that the corners are measured in the world.
  BoundsWalk walk(nullptr, false);
  for (UIWidget* widget : trans->object().getAllInChildren<UIWidget>())
    if (widget->enabled()) walk.add(widget);
  // Without an enabled widget the empty box sits at the transform's position, not at the origin as
  // in the relative variants.
  return walk.bounds(trans->position());
}

Bounds PlumeMath::CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform* content,
                                                bool considerInactive, bool considerChildren) {
  if (!relativeTo || !content) return {};
  BoundsWalk walk(relativeTo, considerInactive);
  walk.widgets(*content, true, considerChildren);
  return walk.bounds();
}

// The unnamed last parameter has no effect here: children are searched until an item is found.
Bounds MyPlumeMath::CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform* content,
                                                  bool considerInactive, bool) {
  if (!relativeTo || !content) return {};
  BoundsWalk walk(relativeTo, considerInactive);
  walk.listItems(*content, true);
  return walk.bounds();
}

// Depth is governed by `times` alone; the unnamed parameter is not used.
Bounds MyPlumeMath::CalculateRelativeWidgetBoundsWithTimes(const Transform* relativeTo, const Transform* content,
                                                           bool considerInactive, bool, int32_t times) {
  if (!relativeTo || !content) return {};
  BoundsWalk walk(relativeTo, considerInactive);
  walk.levels(*content, true, times);
  return walk.bounds();
}

void PlumeMath::MoveRect(UIRect& rect, float x, float y) {
  // Rounded once, so that the position and the whole-number anchor offsets move by the same
  // amount.
  const int32_t dx = roundHalfUp(x), dy = roundHalfUp(y);
  rect.transform().setLocalPosition(rect.transform().localPosition() + Vec3(dx, dy, 0));
  if (!rect.isAnchored()) return;
  bool any = false;
  const auto move = [&](const std::shared_ptr<AnchorPoint>& anchor, int32_t by) {
    // An anchor without a target does not hold its edge, so its offset is left alone.
    if (!UIRect::hasTarget(anchor)) return;
    anchor->absolute += by;
    any = true;
  };
  move(rect.leftAnchor, dx);
  move(rect.rightAnchor, dx);
  move(rect.bottomAnchor, dy);
  move(rect.topAnchor, dy);
  // Runs after all four offsets have changed, so that the rectangle is not worked out from a
  // mixture of old and new edges.
  if (any) rect.UpdateAnchors();
}

void PlumeMath::ResizeWidgetMinMax(UIWidget& w, ePivot pivot, float x, float y, int32_t minWidth, int32_t minHeight,
                                   int32_t maxWidth, int32_t maxHeight) {
  if (pivot == ePivot::eCenter) {
    // The shift halves and rounds down: from width 100 to 111 the difference of 11 gives 5 for
    // each side, so the width becomes 110. A difference of -11 gives -6.
    const float halfX = float(roundHalfEven(x - float(w.width())) >> 1);
    const float halfY = float(roundHalfEven(y - float(w.height())) >> 1);
    if (halfX != 0 || halfY != 0) AdjustWidgetMin(w, -halfX, -halfY, halfX, halfY, minWidth, minHeight);
    return;
  }
  // Turns the drag from the parent's axes to the widget's own, along which its edges move. For a
  // widget turned by 90 degrees, (10, 0) becomes (0, -10).
  const Vec3 drag = glm::inverse(w.transform().localRotation()) * Vec3(x, y, 0);
  const Vec2 at = GetPivotOffset(pivot);
  // An offset of 0 or 1 selects the edge to move; 0.5 matches neither, so dragging the top edge
  // leaves the width alone.
  AdjustWidgetMinMax(w, at.x == 0 ? drag.x : 0, at.y == 0 ? drag.y : 0, at.x == 1 ? drag.x : 0, at.y == 1 ? drag.y : 0,
                     minWidth, minHeight, maxWidth, maxHeight);
}

void PlumeMath::AdjustWidgetMinMax(UIWidget& w, float left, float bottom, float right, float top, int32_t minWidth,
                                   int32_t minHeight, int32_t maxWidth, int32_t maxHeight) {
  const Vec2 pivot = w.pivotOffset();
  // The widget's own minimum holds even if the caller asks for a smaller one.
  const Stretch x = stretch(w.width(), pivot.x, left, right, std::max(minWidth, w.GetMinWidth()), maxWidth);
  const Stretch y = stretch(w.height(), pivot.y, bottom, top, std::max(minHeight, w.GetMinHeight()), maxHeight);

  Transform& t = w.transform();
  // The shift is along the widget's axes and is turned back into the parent's. Only x and y are
  // taken, so the depth stays.
  const Vec3 position = t.localPosition() + Vec3(Vec2(t.localRotation() * Vec3(x.shift, y.shift, 0)), 0);
  t.setLocalPosition(position);
  w.SetDimensions(x.length, y.length);
  const Vec2 size(x.length, y.length), corner = Vec2(position) - pivot * size;
  // The anchors are given the new bottom left corner and size, so that they agree with the
  // position just set: a centred widget of 110 by 40 at (0, 0) has its corner at (-55, -20).
  w.MoveAnchorsTo(corner.x, corner.y, size.x, size.y);
}

}  // namespace client
