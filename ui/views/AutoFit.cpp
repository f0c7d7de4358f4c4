/*
 * Fits objects to the screen, in the units of the UI root, and keeps others at a given place or
 * scale. ScreenFitter decides when to fit: on creation, when the screen has changed, or with each
 * update. Its Fit wraps Adjust, in which AutoBoxCollider sizes a collider and AutoFullScreenBG a
 * widget. Both take the screen from screenSize and leave everything alone while that is unknown.
 * The position components work on world positions and register with a late order, so they follow
 * what has moved before them.
 */
#include "ui/views/AutoFit.h"

#include <optional>

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"
#include "ui/base/Spaces.h"
#include "ui/panels/FirstLayout.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UISprite.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilBridge.h"

namespace client {

namespace {

constexpr float kTinyScale = 0.000001f;
constexpr int kAfterLists = 2;  // which glide in the late updates

const UIRoot* uiroot() { return UIShowFacade::inst().uirootComponent.get(); }

// The usable screen in the root's units; none while either is unknown.
std::optional<Vec2> screenSize() {
  const UIRoot* root = uiroot();
  const Vec2 pixels(UIUtilBridge::GetScreenWidth(), UIUtilBridge::GetScreenHeight());
  if (!root || pixels.x <= 0 || pixels.y <= 0) return std::nullopt;
  const Vec2 manual(root->manualWidth, root->manualHeight);
  const float ratio = pixels.x / pixels.y;
  // One side keeps the root's manual size and the other follows the screen's shape. With a manual
  // size of 1280 x 720 and 2000 x 1000 pixels, fitWidth gives 1280 x 640, otherwise 1440 x 720.
  return root->fitWidth ? Vec2(manual.x, manual.x / ratio) : Vec2(ratio * manual.y, manual.y);
}

// Negating around the floor rounds towards the larger number: 10.2 becomes 11, -10.2 becomes -10.
int32_t roundedUp(float v) { return -floorToInt(-v); }

}  // namespace

void ScreenFitter::onCreated() {
  if (isAwakeAdjust) Fit();
}

// At once, as what is tied to it comes next.
void ScreenFitter::onEnabled() {
  // Catches up with a screen that changed while it was hidden. One that has not recorded a screen
  // yet is not refitted here.
  if (m_screen) FitToNewScreen();
  LayOutLater(transform(), bind<&ScreenFitter::onUpdate>(this));
}

// What has changed while these were hidden counts from their first picture on.
void AutoUpdatePosition::onEnabled() { LayOutLater(transform(), bind<&AutoUpdatePosition::AutoPos>(this)); }
void UIBindPosition::onEnabled() { LayOutLater(transform(), bind<&UIBindPosition::onLate>(this)); }

// Else it stays as it is: scripts may be about to slide its window in.
void ScreenFitter::FitToNewScreen() {
  // Records the new size in the same step, so a second call for an unchanged screen does nothing.
  if (const auto screen = screenSize(); std::exchange(m_screen, screen) != screen) Fit();
}

// Adjust measures through the ancestors, so one that is sliding in would give a result that is
// wrong once it arrives. Such ancestors therefore stand at the end of their slide while Adjust
// runs. Looping slides have no end to measure at, and world-space ones do not hold local
// positions, so both are left out.
void ScreenFitter::Fit() {
  const Vec3 place = transform().localPosition();
  std::vector<std::pair<Transform*, Vec3>> sliding;  // measured where they are going to
  for (Transform* at = transform().parent(); at; at = at->parent())
    for (const TweenPosition* slide : at->object().getAll<TweenPosition>())
      if (slide->enabled() && slide->style == eUITweenerStyle::eOnce && !slide->worldSpace) {
        sliding.emplace_back(at, at->localPosition());
        // A slide that plays in reverse ends at its `from`.
        at->setLocalPosition(slide->direction() == eDirection::eForward ? slide->to : slide->from);
      }
  Adjust();
  for (const auto& [node, position] : sliding) node->setLocalPosition(position);
  // Around a window that is still beside the screen it would be beside it when that has come in.
  const Vec2 farthest = screenSize().value_or(Vec2()) / 2.f + 1.f;
  // Takes back the position but keeps the new size. On a screen of 1280 x 720 the limit is 641 x
  // 361: a background in an unscaled window parked at x = 2000 would be put at -2000, and would
  // then be off the screen once the window is at 0.
  if (glm::any(glm::greaterThan(glm::abs(Vec2(transform().localPosition())), farthest)))
    transform().setLocalPosition(place);
}

void ScreenFitter::onUpdate() {
  // Calls Adjust without Fit, so ancestors are measured where they stand at the moment, even in
  // the middle of a slide, and a far position is kept.
  if (isUpdateAdjust) Adjust();
}

void ScreenFitter::describe(ClassOf<ScreenFitter>& c) {
  using F = ScreenFitter;
  c.name("CCore.UI.ScreenFitter").base<StreamDataBehaviour>();
  c.open("isAwakeAdjust", &F::isAwakeAdjust).open("isUpdateAdjust", &F::isUpdateAdjust);
  // The first two messages adjust unconditionally, UpdateAnchors only after a change of the
  // screen.
  c.msg("Adjust", &F::Adjust).msg("UpdateWindowsBoxAnchors", &F::Adjust).msg("UpdateAnchors", &F::FitToNewScreen);
}

// AutoBoxCollider

void AutoBoxCollider::onCreated() {
  // Brings the loaded flag to the collider, which is added here if it is missing, even when
  // isAwakeAdjust is off.
  SetThrough();
  SetBg(false);
  ScreenFitter::onCreated();
}

// Changing the field alone would not reach the collider.
void AutoBoxCollider::setIsThrough(bool through) {
  isThrough = through;
  SetThrough();
}

void AutoBoxCollider::SetThrough() { object().findOrAdd<BoxCollider2DQuick>().isThrough = isThrough; }

void AutoBoxCollider::SetBg(bool isShowMask) {
  if (background) background->setSpriteName(isShowMask ? "comm_sp_0099" : "comm_sp_empty");
}

void AutoBoxCollider::Adjust() {
  const std::optional<Vec2> screen = screenSize();
  if (!screen) return;
  const Corners corners = cornersBetween(*screen / -2.f, *screen / 2.f);
  // The root is certain here, as screenSize has no value without one. The screen is centred on the
  // root's origin and converted into this object's space: at x = 100 with scale 0.5, a width of
  // 1280 becomes -1480..1080, so the offset is -200 and the size 2560.
  const Bounds covered = boundsOf(moved(between(&uiroot()->transform(), &transform()), corners));
  BoxCollider2DQuick& box = object().findOrAdd<BoxCollider2DQuick>();
  box.offset = covered.center;
  // Extents are half sizes.
  box.size = 2.f * covered.extents;
}

void AutoBoxCollider::describe(ClassOf<AutoBoxCollider>& c) {
  using A = AutoBoxCollider;
  c.name("CCore.UI.AutoBoxCollider").base<ScreenFitter>();
  c.save("isThrough", &A::isThrough).open("background", &A::background);
  c.open("IsThrough", &A::IsThrough, &A::setIsThrough).msg("SetThrough", &A::SetThrough).msg("SetBg", &A::SetBg);
}

// AutoFullScreenBG

void AutoFullScreenBG::onCreated() {
  // The original size has to be read before the base class fits, because Adjust overwrites it.
  // Scaling from these values keeps repeated adjustments from adding up.
  const UIWidget& widget = object().findOrAdd<UIWidget>();
  originalW = widget.width();
  originalH = widget.height();
  ScreenFitter::onCreated();
}

void AutoFullScreenBG::Adjust() {
  std::optional<Vec2> size = screenSize();
  if (!size) return;
  // Unless forced to the full screen, the widget keeps its share of the manual size: 640 wide of
  // 1280 becomes 720 on a screen 1440 wide.
  if (!isForceFullScreen)
    *size = *size / Vec2(uiroot()->manualWidth, uiroot()->manualHeight) * Vec2(originalW, originalH);
  const Vec2 extra = isNeedExtendBg ? extendSize : Vec2(0, 0);
  UIWidget& widget = object().findOrAdd<UIWidget>();
  // Both parts are rounded up on their own: 1000.2 and 10.5 give 1001 + 11 = 1012.
  widget.setWidth(roundedUp(size->x) + roundedUp(extra.x));
  widget.setHeight(roundedUp(size->y) + roundedUp(extra.y));
  const Transform* parent = transform().parent();
  // The world's origin as seen from the parent, so the background stays centred there wherever its
  // parent is.
  transform().setLocalPosition(parent ? Vec3(worldToHome(*parent)[3]) : Vec3(0.f));
}

void AutoFullScreenBG::describe(ClassOf<AutoFullScreenBG>& c) {
  using A = AutoFullScreenBG;
  c.name("CCore.UI.AutoFullScreenBG").base<ScreenFitter>();
  c.open("isForceFullScreen", &A::isForceFullScreen).open("isNeedExtendBg", &A::isNeedExtendBg);
  c.open("extendSize", &A::extendSize);
}

// Places and scales

void AutoUpdatePosition::setIsFixedPos(bool fixed) {
  isFixedPos = fixed;
  // Takes the present place as the one to hold, also when it was fixed already.
  lastPos = transform().position();
}

void AutoUpdatePosition::AutoPos() {
  // isWorld takes precedence: if its conditions fail, the object stays where it is and isFixedPos
  // is not consulted. The target is followed only by a direct child of the root.
  if (isWorld) {
    if (target && uiroot() && transform().parent() == &uiroot()->transform())
      transform().setPosition(target->position());
  } else if (isFixedPos) {
    transform().setPosition(lastPos);
  }
}

void AutoUpdatePosition::describe(ClassOf<AutoUpdatePosition>& c) {
  using A = AutoUpdatePosition;
  c.name("CCore.UI.AutoUpdatePosition").base<StreamDataBehaviour>().order(kAfterLists);
  c.open("isWorld", &A::isWorld).save("isFixedPos", &A::isFixedPos).open("target", &A::target);
  c.open("IsFixedPos", &A::IsFixedPos, &A::setIsFixedPos).msg("AutoPos", &A::AutoPos);
  openMember<&A::isWorld>(c, "IsWorld");
  openMember<&A::target>(c, "Target");
}

void AutoUpdateScale::AutoScale() {
  const Transform *parent = transform().parent(), *root = uiroot() ? &uiroot()->transform() : nullptr;
  // Stays 1 for a direct child of the root, without a parent or without isWorld: fixScale is then
  // the local scale itself.
  Vec3 above(1.f);
  if (isWorld && parent && parent != root) {
    // Cancels the scaling between the root and this object, judged by x for all axes: a parent at
    // 0.006 under a root at 0.003 gives 2, so a fixScale of 1 becomes 0.5. Without a root only the
    // direct parent is cancelled, axis by axis.
    above = root ? Vec3(parent->worldScale().x) : parent->localScale();
    // A parent shrunk to nothing cannot be cancelled by division, so the last scale stays until it
    // grows again.
    if (glm::any(glm::lessThan(glm::abs(above), Vec3(kTinyScale)))) return;
    if (root) above /= root->worldScale().x;
  }
  if (const Vec3 scale = fixScale / above; scale != transform().localScale()) transform().setLocalScale(scale);
}

void AutoUpdateScale::describe(ClassOf<AutoUpdateScale>& c) {
  using A = AutoUpdateScale;
  c.name("CCore.UI.AutoUpdateScale").base<StreamDataBehaviour>();
  c.open("isWorld", &A::isWorld).open("fixScale", &A::fixScale).msg("AutoScale", &A::AutoScale);
}

void UIBindPosition::onLate() {
  // Moves bindGO, which need not be the object that carries this component.
  if (bindGO && target) bindGO->transform().setPosition(target->transform().position());
}

void UIBindPosition::describe(ClassOf<UIBindPosition>& c) {
  c.name("CCore.UI.UIBindPosition").base<Component>().order(kAfterLists);
  c.open("bindGO", &UIBindPosition::bindGO).open("target", &UIBindPosition::target);
}

Bounds UIToolUtil::GetTransformBounds(const Transform& tran, bool containInactive) {
  // Starts without a box, since merging into a default one would draw its own place into the
  // result. Without widgets the default box is returned.
  std::optional<Bounds> all;
  for (UIWidget* widget : tran.object().getAllInChildren<UIWidget>(containInactive))
    all = all ? merged(*all, widget->CalculateBounds()) : widget->CalculateBounds();
  return all.value_or(Bounds());
}

}  // namespace client
