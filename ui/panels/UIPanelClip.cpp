// A panel's clip region: where it is, what lies in it, and how anchors move it.
#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/lists/Springs.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// Callers compare with the stored value, which a skipped change leaves as it was, so slow drift
// still adds up. Of three steps of 0.0004, the third makes 0.0012 and goes through.
template <class V>
bool differs(V a, V b) {
  return glm::any(glm::greaterThan(glm::abs(a - b), V(0.001f)));
}

Corners shifted(Corners points, Vec3 by) {
  for (Vec3& point : points) point += by;
  return points;
}

}  // namespace

// --- The region

void UIPanel::setClipping(eClipping clipping) {
  const eClipping before = std::exchange(mClipping, clipping);
  if (before == clipping) return;
  // Nothing is merged under a mask.
  if (before == eClipping::eTextureMask || clipping == eClipping::eTextureMask)
    for (const Ref<UIPanel>& panel : list())
      if (panel->transform().isChildOf(transform())) panel->RebuildAllDrawCalls();
  InvalidateClipping();
}

// Each clipping panel on the way up adds 1: a soft clip inside an unclipped panel inside a texture
// mask gives 2. The walk ends because findParentPanel lets no ring form.
int32_t UIPanel::clipCount() const {
  int32_t count = 0;
  for (const UIPanel* panel = this; panel; panel = panel->parentPanel()) count += panel->hasClipping();
  return count;
}

void UIPanel::setBaseClipRegion(Vec4 region) {
  if (!differs(region, mClipRange)) return;
  mClipRange = region;
  InvalidateClipping();
  // The scroll view adjusts itself before the listeners hear of the move. setClipOffset tells the
  // listeners alone.
  if (PanelScroller* view = scroller()) view->UpdatePosition();
  onClipMove(*this);
}

void UIPanel::setClipOffset(Vec2 offset) {
  if (!differs(offset, mClipOffset)) return;
  mClipOffset = offset;
  InvalidateClipping();
  onClipMove(*this);
}

Texture* UIPanel::clipTexture() const { return mClipTexture.get(); }

// Just stored; UpdateDrawCalls hands it to the draw calls in the next update.
void UIPanel::setClipTexture(Texture* texture) { mClipTexture = texture; }

// Goes down through the panels that name this one as their parent, since their widgets are tested
// against this region too. UpdateWidgets clears the mark.
void UIPanel::InvalidateClipping() {
  mResized = true;
  for (const Ref<UIPanel>& panel : list())
    if (panel->parentPanel() == this) panel->InvalidateClipping();
}

Vec2 UIPanel::GetViewSize() const {
  return mClipping != eClipping::eNone ? Vec2(mClipRange.z, mClipRange.w) : PlumeTools::GetScreenSize();
}

Vec4 UIPanel::finalClipRegion() const {
  return {mClipping != eClipping::eNone ? Vec2(mClipRange) + mClipOffset : Vec2(0.0f), GetViewSize()};
}

// A region of (10, 20, 400, 300) with an offset of (0, -50) has its centre at (10, -30) and gives
// the edges -190, -180, 210 and 120.
Vec4 UIPanel::regionEdges() {
  if (mClipping == eClipping::eNone) {
    const Bounds seen = boundsOf(GetLocalCorners());
    return {Vec2(seen.min()), Vec2(seen.max())};
  }
  const Vec2 centre = Vec2(mClipRange) + mClipOffset, half = GetViewSize() / 2.0f;
  return {centre - half, centre + half};
}

bool UIPanel::usedForUI() {
  const Camera* cam = anchorCamera();
  return cam && cam->orthographic;
}

// --- Corners and sides: of the region, and without one of what its camera sees

Corners UIPanel::GetLocalCorners() {
  // The two corner methods call each other in opposite cases: without a region the local corners
  // come from the world's, with one the world's come from the local. A change to one condition
  // needs the same in the other, or they call each other without end.
  if (mClipping == eClipping::eNone) return toLocal(&transform(), GetWorldCorners());
  const Vec4 edges = regionEdges();
  return cornersBetween({edges.x, edges.y}, {edges.z, edges.w});
}

Corners UIPanel::GetWorldCorners() {
  if (mClipping != eClipping::eNone) return toWorld(&transform(), GetLocalCorners());
  if (const Camera* cam = anchorCamera()) return PlumeTools::GetWorldCornersDepth(*cam, GetCameraRayDistance());
  // Without a camera, a rectangle of the screen's size around the world's origin stands in, or
  // around the panel when anchorOffset is set.
  const Vec2 half = GetViewSize() / 2.0f;
  return shifted(cornersBetween(-half, half), anchorOffset ? transform().position() : Vec3(0.0f));
}

Sides UIPanel::GetSides(const Transform* relativeTo) {
  if (mClipping != eClipping::eNone) {
    const Vec4 edges = regionEdges();
    return moved(between(&transform(), relativeTo), sidesBetween({edges.x, edges.y}, {edges.z, edges.w}));
  }
  if (!anchorOffset || !anchorCamera()) return UIRect::GetSides(relativeTo);
  // The shift is a position in the world, so it is added before the sides are converted to the
  // space of `relativeTo`.
  return toLocal(relativeTo, shifted(UIRect::GetSides(nullptr), transform().position()));
}

void UIPanel::SetRect(float x, float y, float width, float height) {
  // Whole, even lengths of at least 2, so that half of one is whole as well: 300.6 rounds to 301
  // and becomes 300, and 0 becomes 2.
  const auto even = [](float length) { return std::max(2, roundHalfUp(length) & ~1); };
  const Vec2 size(even(width), even(height));
  // Anchors hold the edges of a rectangle that the parent's space measures. Without them it is the region itself.
  const Vec2 centre = isAnchored()
                          ? Vec2(x, y) + Vec2(width, height) / 2.0f - Vec2(transform().localPosition()) - mClipOffset
                          : Vec2(platform::truncate(x + 0.5f), platform::truncate(y + 0.5f));
  setBaseClipRegion({centre, size});
  MoveAnchorsTo(x, y, width, height);
}

void UIPanel::OnAnchor() {
  if (mClipping == eClipping::eNone) return;
  // Anchors speak of the parent's space. Scrolling moves the panel and the offset against each other.
  const Vec2 position = transform().localPosition(), origin = position + mClipOffset;
  // The edges go into the parent's space by adding the position. On the way back the offset is
  // taken off as well, because regionEdges has included it and finalClipRegion will add it again.
  // With the panel scrolled to (0, 100) and an offset of (0, -100) the two cancel out, and the
  // base region stays where it was.
  const Vec4 edges = anchoredEdges(regionEdges() + Vec4(position, position)).edges - Vec4(origin, origin);
  const Vec2 low(edges.x, edges.y), high(edges.z, edges.w);
  // Anchors that cross would give a negative size. Edges at 10 and 5 make -5, which becomes 4 with
  // the default softness.
  setBaseClipRegion({(low + high) / 2.0f, glm::max(high - low, glm::max(mClipSoftness, 2.0f))});
}

// --- What lies in it

bool UIPanel::IsVisible(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
  // Tests the upright box around the points, so a turned widget may count as visible when just a
  // corner of its box reaches in. Touching an edge counts too.
  const Mat4& toPanel = worldToLocal();
  Vec2 low(INFINITY), high(-INFINITY);
  for (const Vec3& corner : {a, b, c, d}) {
    const Vec2 point(toPanel * Vec4(corner, 1));
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  const Vec4 edges = regionEdges();
  return high.x >= edges.x && high.y >= edges.y && low.x <= edges.z && low.y <= edges.w;
}

bool UIPanel::IsVisibleWorldPos(Vec3 worldPos) {
  // One point given four times makes a box without size. Only this panel's own alpha and region
  // are asked, not those above it.
  return mAlpha >= kInvisibleAlpha && (!hasClipping() || IsVisible(worldPos, worldPos, worldPos, worldPos));
}

bool UIPanel::IsVisibleUIWidget(UIWidget& widget) {
  std::optional<Corners> corners;
  for (UIPanel* panel = this; panel; panel = panel->parentPanel()) {
    // A panel that doesn't clip matters just for widgets with hideIfOffScreen. The corners are
    // worked out once, when the first panel needs them.
    if (!panel->hasClipping() && !widget.hideIfOffScreen) continue;
    if (!corners) corners = widget.GetWorldCorners();
    const auto& [a, b, c, d] = *corners;
    if (!panel->IsVisible(a, b, c, d)) return false;
  }
  return true;
}

bool UIPanel::Affects(const UIWidget* widget) const {
  const UIPanel* wanted = widget ? widget->panel() : nullptr;
  for (const UIPanel* panel = this; wanted && panel; panel = panel->parentPanel()) {
    if (panel == wanted) return true;
    // With no clipping from here up, no panel further up can cut anything off. The comparison
    // stands before this, so a panel affects its own widgets even when it doesn't clip.
    if (!panel->hasCumulativeClipping()) break;
  }
  return false;
}

// --- Keeping things in it

Vec3 UIPanel::CalculateConstrainOffset(Vec2 min, Vec2 max) {
  // Bounds with both corners at the origin count as empty and aren't moved.
  if (lengthSquared(min) <= 1e-5f && lengthSquared(max) <= 1e-5f) return Vec3(0.0f);
  const Vec4 edges = regionEdges();
  // With a softness of 4, a region from -200 to 200 holds things between -196 and 196.
  const Vec2 border = softBorderPadding && mClipping == eClipping::eSoftClip ? mClipSoftness : Vec2(0.0f);
  return Vec3(PlumeMath::ConstrainRect(min, max, Vec2(edges.x, edges.y) + border, Vec2(edges.z, edges.w) - border), 0);
}

bool UIPanel::ConstrainTargetToBounds(Transform& target, Bounds& targetBounds, bool immediate) {
  const Vec3 offset = CalculateConstrainOffset(targetBounds.min(), targetBounds.max());
  if (lengthSquared(offset) == 0) return false;
  if (immediate) {
    target.setLocalPosition(target.localPosition() + offset);
    // The caller's bounds follow the move, and a spring still running is stopped, as it would pull
    // the target away again. In the other branch the target hasn't moved yet, so the bounds stay.
    targetBounds.center += offset;
    SpringPosition::Stop(target.object());
  } else {
    SpringPosition::Begin(target.object(), target.localPosition() + offset, 13).ignoreTimeScale = true;
  }
  return true;
}

bool UIPanel::ConstrainTargetToBoundsTransform(Transform& target, bool immediate) {
  Bounds bounds = PlumeMath::CalculateRelativeWidgetBounds(&transform(), &target);
  return ConstrainTargetToBounds(target, bounds, immediate);
}

}  // namespace client
