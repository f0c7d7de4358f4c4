/*
 * Finds the rectangle of a container, or of the camera's pixels, and places an object at a point
 * of it or sizes the object by it. UIAreaFollower decides when: at its start, with its updates,
 * and after a change of the screen; UIAnchor and UIStretch decide how, in follow(). With
 * runOnlyOnce, a successful follow() switches the component off, while a failed one leaves it on
 * to try again with the next update. With a container, the start also queues another pass through
 * LayOutLater, after the layouts that the container's size depends on.
 */
#include "ui/panels/UIAnchor.h"

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/events/UICamera.h"
#include "ui/panels/FirstLayout.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UISprite.h"

namespace client {

namespace {

// Extents are half sizes: a centre of (5, 5) with extents of (2, 1) gives the corner (3, 4) and
// the size 4 by 2.
Rect rectOf(const Bounds& bounds) {
  const Vec2 corner = bounds.min(), size = bounds.extents * 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}

// In shares of an area, from its bottom left.
Vec2 pointOf(eSide side) {
  // The table is indexed by the value of eSide and runs clockwise from the bottom left, so the two
  // must keep the same order. A value past its eight entries gives the middle.
  static const Vec2 kPoints[] = {{0, 0}, {0, 0.5f}, {0, 1}, {0.5f, 1}, {1, 1}, {1, 0.5f}, {1, 0}, {0.5f, 0}};
  return size_t(side) < std::size(kPoints) ? kPoints[side] : Vec2(0.5f);
}

Vec3 onWholePixels(Vec3 point) { return Vec3(Vec2(PlumeTools::Round(point)), point.z); }

}  // namespace

// A widget goes before a panel, and a panel before the contents. Only the panel ignores the
// reference: its corners are in its own space, which the caller has to allow for. Without
// container and camera there is no area.
std::optional<Rect> UIAreaFollower::area(const Transform* reference) const {
  if (!container) return uiCamera ? std::optional(uiCamera->pixelRect()) : std::nullopt;
  if (UIWidget* widget = container->get<UIWidget>()) return rectOf(widget->CalculateBounds(reference));
  if (UIPanel* panel = container->get<UIPanel>()) return rectOf(boundsOf(panel->GetLocalCorners()));
  const Transform* content = &container->transform();
  return rectOf(PlumeMath::CalculateRelativeWidgetBounds(reference ? reference : content, content));
}

// It listens from creation to destruction, not just while enabled, so one that runOnlyOnce has
// switched off still hears of a new screen size.
void UIAreaFollower::onCreated() { UICamera::RegistOnScreenResize(bind<&UIAreaFollower::ScreenSizeChanged>(this)); }

void UIAreaFollower::onDestroyed() { UICamera::RemoveOnScreenResize(bind<&UIAreaFollower::ScreenSizeChanged>(this)); }

void UIAreaFollower::onStarted() {
  if (!container && widgetContainer) container = std::exchange(widgetContainer, nullptr)->owner();
  mRoot = object().getInParent<UIRoot>(true);
  if (!uiCamera) uiCamera = PlumeTools::FindCameraForLayer(object().layer());
  onUpdate();
  // Set only after the first pass: until then onEnabled and ScreenSizeChanged do nothing, as the
  // root and the camera may not have been looked up.
  mStarted = true;
  if (container) followLater();
}

// The area may have changed while it was hidden.
void UIAreaFollower::onEnabled() {
  if (mStarted) followLater();
}

void UIAreaFollower::followLater() {
  LayOutLater(transform(), bind<&UIAreaFollower::onUpdate>(this), container ? &container->transform() : nullptr);
}

void UIAreaFollower::onUpdate() {
  const Animation* animation = object().get<Animation>();
  // A playing animation may be moving the object itself. Returning before follow() also keeps the
  // component on, so it follows once the animation has ended.
  if (animation && animation->enabled() && animation->isPlaying()) return;
  if (follow() && runOnlyOnce) setEnabled(false);
}

// What is hidden has no size: it follows once it is shown.
void UIAreaFollower::ScreenSizeChanged() {
  // Without runOnlyOnce it is not switched off after following, and the next update takes in the
  // new size anyway.
  if (!mStarted || !runOnlyOnce) return;
  object().activeInHierarchy() ? onUpdate() : setEnabled(true);
}

void UIAreaFollower::describe(ClassOf<UIAreaFollower>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIAreaFollower").base<StreamDataBehaviour>();
  c.open("uiCamera", &UIAreaFollower::uiCamera).open("container", &UIAreaFollower::container);
  c.open("runOnlyOnce", &UIAreaFollower::runOnlyOnce).save("widgetContainer", &UIAreaFollower::widgetContainer);
  c.msg("ScreenSizeChanged", &UIAreaFollower::ScreenSizeChanged);
  c.msg("UpdateAnchors", &UIAreaFollower::ScreenSizeChanged);
}

// --- UIAnchor

bool UIAnchor::follow() {
  const Transform* containerParent = container ? container->transform().parent() : nullptr;
  const std::optional<Rect> rect = area(containerParent);
  if (!rect) return false;
  const Vec2 size(rect->width, rect->height);
  // The relative offset is added to the share before scaling. In an area of 200 by 100 at (0, 0),
  // the share (1, 1) with a pixelOffset of (-10, -10) gives (190, 90); a relativeOffset of (-0.5,
  // 0) would move that 100 to the left.
  Vec3 point(Vec2(rect->x, rect->y) + (pointOf(side) + relativeOffset) * size + pixelOffset, 0);

  Transform& t = transform();
  if (container) {
    // This must choose as area() does: a container with both a widget and a panel counts as a
    // widget, whose bounds are in its parent's space.
    const bool isPanel = !container->get<UIWidget>() && container->get<UIPanel>();
    const Transform* space = isPanel ? &container->transform() : containerParent;
    point = transformPoint(between(space, t.parent()), onWholePixels(point));
    point = Vec3(Vec2(point), t.localPosition().z);
    // The depth stays as it was, and a point that is practically the same isn't written, so
    // repeated updates leave the transform alone.
    if (!approximately(t.localPosition(), point)) t.setLocalPosition(point);
    return true;
  }
  if (uiCamera->orthographic) point = onWholePixels(point);
  // The object's own distance from the camera goes in as z, so it moves across the view but
  // neither nearer nor farther.
  point = uiCamera->screenToWorld({point.x, point.y, uiCamera->worldToScreen(t.position()).z});
  if (uiCamera->orthographic && t.parent()) {
    point = Vec3(Vec2(onWholePixels(transformPoint(worldToHome(*t.parent()), point))), t.localPosition().z);
    t.setLocalPosition(point);
    return true;
  }
  if (!approximately(t.position(), point)) t.setPosition(point);
  return true;
}

void UIAnchor::describe(ClassOf<UIAnchor>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIAnchor").base<UIAreaFollower>();
  c.open("side", &UIAnchor::side);
  c.open("relativeOffset", &UIAnchor::relativeOffset).open("pixelOffset", &UIAnchor::pixelOffset);
  c.msg("UpdateWindowsAnchors", &UIAnchor::UpdateWindowsAnchors);
}

// --- UIStretch

Vec2 UIStretch::sizeIn(Vec2 room) const {
  // Both sides come from the height: a relativeSize of (1, 1) in 1920 by 1080 gives 1080 by 1080.
  if (style == eUIStretchStyle::eBasedOnHeight) return relativeSize * room.y;
  const bool fill = style == eUIStretchStyle::eFillKeepingRatio;
  if (!fill && style != eUIStretchStyle::eFitInternalKeepingRatio) return relativeSize * room;
  if (initialSize.x == 0 || initialSize.y == 0) return room;
  // For 1024 by 512 in a room of 1920 by 1080 the factors are 1.875 and 2.109375. Filling takes
  // the larger, 2160 by 1080, and fitting the smaller, 1920 by 960. A zero in initialSize would
  // divide by zero, hence the return above.
  const Vec2 factor = room / initialSize;
  return initialSize * (fill ? std::max(factor.x, factor.y) : std::min(factor.x, factor.y));
}

bool UIStretch::follow() {
  const std::optional<Rect> rect = style != eUIStretchStyle::eNone ? area(transform().parent()) : std::nullopt;
  if (!rect) return false;
  Vec2 room(rect->width, rect->height);
  // Turns screen pixels into units of the root: 1920 by 1080 with an active height of 720 becomes
  // 1280 by 720. A container's area isn't converted.
  if (!container && mRoot && mRoot->pixelSizeAdjustment() != 1 && room.y > 1)
    room *= float(mRoot->activeHeight()) / room.y;

  UISprite* sprite = object().get<UISprite>();
  const Vec2 size = sizeIn(room) - borderPadding * (sprite ? sprite->GetPixelSize() : 1);
  const bool across = style != eUIStretchStyle::eVertical, up = style != eUIStretchStyle::eHorizontal;
  // Widgets and panels take the size itself, so their scale goes back to 1; only an object with
  // neither is scaled.
  Vec3 scale(1.0f);
  if (UIWidget* widget = sprite ? sprite : object().get<UIWidget>()) {
    if (across) widget->setWidth(roundHalfEven(size.x));
    if (up) widget->setHeight(roundHalfEven(size.y));
  } else if (UIPanel* panel = object().get<UIPanel>()) {
    const Vec4 region = panel->baseClipRegion();
    // Only the size of the region changes; its first two values are written back as they were.
    panel->setBaseClipRegion({region.x, region.y, across ? size.x : region.z, up ? size.y : region.w});
  } else {
    scale = transform().localScale();
    scale = {across ? size.x : scale.x, up ? size.y : scale.y, scale.z};
  }
  transform().setLocalScale(scale);
  return true;
}

void UIStretch::describe(ClassOf<UIStretch>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIStretch").base<UIAreaFollower>();
  c.open("style", &UIStretch::style).open("relativeSize", &UIStretch::relativeSize);
  c.open("initialSize", &UIStretch::initialSize).open("borderPadding", &UIStretch::borderPadding);
}

}  // namespace client
