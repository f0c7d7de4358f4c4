/*
 * Moves the hover between elements. OnNavigate and OnKey ask the GetLeft family for a target; step
 * takes a usable link or, where the constraint allows, the result of nearest, which searches the
 * enabled elements in list. The hovered object is the shared position: each move sets it and
 * current reads it. Directional links, candidates and the starting element have to be active with
 * an enabled collider; onTab and onClick are held to less.
 */
#include "ui/events/UIKeyNavigation.h"

#include <limits>

#include "components/picking/Collider2DQuick.h"
#include "core/Records.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIWidget.h"
#include "ui/text/input/UIInput.h"

namespace client {

namespace {

bool IsActive(const SceneObject* go) { return go && go->activeInHierarchy() && hasEnabledCollider(go); }

// On the screen, where a camera shows it.
Vec3 GetCenter(const SceneObject& go) {
  auto* widget = go.get<UIWidget>();
  const Vec3 centre = widget ? widget->worldCenter() : go.transform().position();
  const UICamera* events = UICamera::FindCameraForLayer(go.layer());
  // Depth is dropped on the screen, so elements at different z compare by what the player sees.
  return events ? Vec3(Vec2(events->cachedCamera()->worldToScreen(centre)), 0) : centre;
}

bool takeThisFrame() {
  static int64_t mLastFrame = -1;
  // In frame 100 the first call swaps an older number for 100 and passes, a second finds 100 and
  // fails; otherwise the newly hovered element could move on with the same key. An open popup list
  // refuses without using up the frame.
  return !UIPopupList::isOpen() && std::exchange(mLastFrame, frameCount()) != frameCount();
}

}  // namespace

void UIKeyNavigation::describe(ClassOf<UIKeyNavigation>& c) {
  using N = UIKeyNavigation;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIKeyNavigation").base<StreamDataBehaviour>();
  c.open("constraint", &N::constraint).open("startsSelected", &N::startsSelected);
  c.open("onUp", &N::onUp).open("onDown", &N::onDown).open("onLeft", &N::onLeft).open("onRight", &N::onRight);
  c.open("onClick", &N::onClick).open("onTab", &N::onTab);
  c.msg("OnNavigate", &N::OnNavigate).msg("OnKey", &N::OnKey).msg("OnClick", &N::OnClick);
  FOR_SCRIPTS(current, GetLeft, GetRight, GetUp, GetDown, list);
}

UIKeyNavigation* UIKeyNavigation::current() {
  const SceneObject* hovered = UICamera::hoveredObject();
  return hovered ? hovered->get<UIKeyNavigation>() : nullptr;
}

void UIKeyNavigation::onEnabled() {
  list.push_back(this);
  // False at the first enabling, which leaves the start to onStarted itself; a later enabling
  // takes the hover again if startsSelected.
  if (mStarted) onStarted();
}

void UIKeyNavigation::onStarted() {
  mStarted = true;
  if (startsSelected && IsActive(owner())) UICamera::setHoveredObject(owner());
}

SceneObject* UIKeyNavigation::step(const Ref<SceneObject>& link, Vec2 direction) const {
  if (IsActive(link.get())) return link.get();
  // The constraint that forbids this direction: an eVertical element finds nothing to its left or
  // right by search, though a link there still works.
  const eConstraint across = direction.x != 0 ? eConstraint::eVertical : eConstraint::eHorizontal;
  return constraint == across || constraint == eConstraint::eExplicit ? nullptr : nearest(direction);
}

// Within 45 degrees of the direction; being off to the side counts twice.
SceneObject* UIKeyNavigation::nearest(Vec2 direction) const {
  const Vec3 ahead = transform().directionToWorld(Vec3(direction, 0)), centre = GetCenter(object());
  // Going right on an unrotated element, an offset of (30, 10) weighs 900 + 400 = 1300 and loses
  // to (35, 0) with 1225.
  const Vec3 weights = direction.x != 0 ? Vec3(1, 2, 1) : Vec3(2, 1, 1);
  SceneObject* best = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const UIKeyNavigation* other : list) {
    if (other == this || other->constraint == eConstraint::eExplicit || !IsActive(other->owner())) continue;
    if (const auto* widget = other->object().get<UIWidget>(); widget && widget->GetAlpha() == 0) continue;
    const Vec3 offset = GetCenter(other->object()) - centre;
    const float distance = lengthSquared(transform().directionToLocal(offset) * weights);
    if (glm::dot(ahead, normalized(offset)) < 0.707f || distance > least) continue;
    // Asked last, and only of those that would win so far.
    if (UICamera::isCovered(other->object())) continue;
    best = other->owner();
    least = distance;
  }
  return best;
}

void UIKeyNavigation::OnNavigate(Key key) {
  if (!takeThisFrame()) return;
  SceneObject* next = key == Key::Up      ? GetUp()
                      : key == Key::Down  ? GetDown()
                      : key == Key::Left  ? GetLeft()
                      : key == Key::Right ? GetRight()
                                          : nullptr;
  if (next) UICamera::setHoveredObject(next);
}

void UIKeyNavigation::OnKey(Key key) {
  if (!takeThisFrame() || key != Key::Tab) return;
  using N = UIKeyNavigation;
  using Order = std::array<SceneObject* (N::*)() const, 4>;
  Ref<SceneObject> next = onTab;
  // The first direction with a target wins; Shift runs the same four backwards.
  for (const auto get : UICamera::shiftIsHeld() ? Order{&N::GetLeft, &N::GetUp, &N::GetDown, &N::GetRight}
                                                : Order{&N::GetRight, &N::GetDown, &N::GetUp, &N::GetLeft})
    if (!next) next = (this->*get)();
  if (!next) return;
  UICamera::setCurrentScheme(eControlScheme::eController);
  UICamera::setHoveredObject(next.get());
  // Hovering can run other code that removes the object, so the Ref is tested again.
  if (auto* field = next ? next->get<UIInput>() : nullptr) field->setIsSelected(true);
}

void UIKeyNavigation::OnClick() {
  if (onClick && onClick->activeInHierarchy()) UICamera::setHoveredObject(onClick.get());
}

}  // namespace client
