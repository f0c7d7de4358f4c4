/*
 * Moves the hover, the selection, the controller's place and the tooltip from one object to
 * another. The hover and selection setters hold the new object in a Ref, tell the old one, give up
 * if a receiver has meanwhile chosen differently, and only then store and tell the new one. All
 * this state is static and a receiver may call back into these functions, so the point at which a
 * field changes between two notices matters.
 */
#include "ui/events/UIFocus.h"

#include <optional>

#include "platform/gfx/render/camera.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/text/input/UIInput.h"

namespace client {

namespace {

using Ids = StreamDataBehaviour;

// Clears the stored reference too, so an object found inactive here isn't hovered or selected
// again when it is switched back on. Nobody is told of it.
SceneObject* ifActive(Ref<SceneObject>& object) {
  if (object && !object->activeInHierarchy()) object = nullptr;
  return object.get();
}

// An object without a UIKeyNavigation leaves the controller where it was.
void takeControllerAlong(const Ref<SceneObject>& to) {
  if (to && to->get<UIKeyNavigation>()) UIPointers::controller.current = to;
}

// Whether the player gets there now: no other window lies above it.
bool isOpen(const SceneObject* object) { return object && !UIRaycast::isCovered(*object); }

// The first match in list order wins, not the nearest. Entries with the eExplicit constraint are
// passed over in either mode.
UIKeyNavigation* firstNavigable(bool mustStartSelected) {
  for (UIKeyNavigation* nav : UIKeyNavigation::list) {
    if (nav->constraint == eConstraint::eExplicit || (mustStartSelected && !nav->startsSelected)) continue;
    if (isOpen(nav->owner())) return nav;
  }
  return nullptr;
}

}  // namespace

// Receivers of notices count on a current pointer and camera. When code moves the focus, the controller stands in.
class UIFocus::AsController {
 public:
  // The setters write through currentTouch, which is null when code moves the focus outside of
  // input handling. A pointer that is already current is kept.
  AsController() {
    if (!UIPointers::currentTouch) m_borrowed.emplace(UIPointers::controller, UIPointers::kNoTouch);
  }
  // With nothing borrowed the camera stays as it is, since lookAt hasn't changed it either.
  ~AsController() {
    if (m_borrowed) use(m_before);
  }
  void lookAt(const SceneObject& object) const {
    if (UICamera* camera = m_borrowed ? UICamera::FindCameraForLayer(object.layer()) : nullptr) use(camera);
  }

 private:
  static void use(UICamera* camera) {
    UICamera::current = camera;
    UIRaycast::currentCamera = camera ? camera->cachedCamera() : nullptr;
  }
  UICamera* const m_before = UICamera::current;
  std::optional<UIPointers::Processing> m_borrowed;
};

// --- Hovering

SceneObject* UIFocus::hoveredObject() {
  const UICameraMouseOrTouch* touch = UIPointers::currentTouch;
  return touch && touch->dragStarted ? touch->current.get() : ifActive(mHover);
}

void UIFocus::setHoveredObject(SceneObject* value) {
  if (mHover == value) return;
  const Ref<SceneObject> next = value;
  const AsController pointer;
  HideTooltip();
  // The result is ignored on purpose: if a receiver selects something else, that selection stays
  // and the hover still moves on.
  if (UIKeys::currentScheme() == eControlScheme::eController) deselect();
  // The field keeps the old object while its leaving is told, which lets the check below notice a
  // change. With A hovered and B asked for, a hover that has moved to C by then stays, and B is
  // dropped. A forced hit gets no leaving notice.
  if (const Ref<SceneObject> old = mHover; old && !UIRaycast::isForcedHit(*old)) {
    UINotices::Notify(old.get(), "OnHover", false);
    CallOnHover(old.get(), false);
    if (mHover != old) return;  // who heard of it has chosen another one
  }

  mHover = next;
  UIPointers::currentTouch->clickNotification = eClickNotification::eNone;
  if (!mHover) return;
  takeControllerAlong(mHover);
  pointer.lookAt(*mHover);
  CallOnHover(mHover.get(), true);
  UINotices::Notify(mHover.get(), "OnHover", true);
}

void UIFocus::hoverAgain(const Ref<SceneObject>& released) {
  // setHoveredObject returns at once for the object already hovered, so after a release the
  // notices are repeated here by hand.
  if (mHover != released) return setHoveredObject(released.get());
  CallOnHover(UIPointers::controller.current.get(), true);
  UINotices::Notify(released.get(), "OnHover", true);
}

void UIFocus::CallOnHover(SceneObject* go, bool state) { m_onHover(go, state, raiseUserId(Ids::s_DicHover, go)); }

// --- Selecting

SceneObject* UIFocus::selectedObject() { return ifActive(mSelected); }

// mInputFocus is settled when the object is selected. The field may be switched off later without
// being deselected, hence the second look.
bool UIFocus::inputHasFocus() { return mInputFocus && mSelected && mSelected->activeInHierarchy(); }

void UIFocus::setSelectedObject(SceneObject* value) {
  const Ref<SceneObject> next = value;
  // Selecting the same object again sends no selection notice but brings the hover and the
  // controller to it, even without a UIKeyNavigation. Null while nothing is selected clears both.
  if (mSelected == next) {
    setHoveredObject(value);
    UIPointers::controller.current = next;
    return;
  }
  HideTooltip();
  const AsController pointer;
  // This must come before deselect: a receiver there may select another text field, which sets the
  // flag again, and clearing it afterwards would take the focus from that field.
  mInputFocus = false;
  if (!deselect()) return;
  mSelected = next;
  UIPointers::currentTouch->clickNotification = eClickNotification::eNone;
  if (next) pointer.lookAt(*next);
  announceSelected(next);
}

// Unlike setSelectedObject, this leaves the tooltip, the camera and the click notification alone,
// and pressing the selected object again does nothing.
void UIFocus::selectPressed(const Ref<SceneObject>& pressed) {
  if (mSelected == pressed) return;
  mInputFocus = false;
  if (!deselect()) return;
  mSelected = pressed;
  announceSelected(nullptr);
}

bool UIFocus::deselect() {
  // The field is emptied before the notices, so a value found in it afterwards is a receiver's
  // choice. With A selected and B asked for, a receiver that selects C makes this false and the
  // caller leaves C in place.
  if (const Ref<SceneObject> old = std::exchange(mSelected, nullptr)) {
    UINotices::Notify(old.get(), "OnSelect", false);
    UINotices::tell(UINotices::onSelect, Ids::s_DicSelect, old, old.get(), false);
  }
  return !mSelected;
}

void UIFocus::announceSelected(const Ref<SceneObject>& userIdOf) {
  if (!mSelected) return;
  takeControllerAlong(mSelected);
  // Set before the notices, so receivers already get the right answer from inputHasFocus. An
  // inactive field is selected without it.
  mInputFocus = mSelected->activeInHierarchy() && mSelected->get<UIInput>();
  UINotices::tell(UINotices::onSelect, Ids::s_DicSelect, userIdOf, mSelected.get(), true);
  UINotices::Notify(mSelected.get(), "OnSelect", true);
}

// --- The controller

SceneObject* UIFocus::controllerNavigationObject() {
  Ref<SceneObject>& at = UIPointers::controller.current;
  // ifActive comes first and may clear the reference, so an open list can't bring back an inactive
  // object.
  if (isOpen(ifActive(at)) || (at && UIPopupList::isOpen())) return at.get();  // a long list covers its control
  if (UIKeys::currentScheme() != eControlScheme::eController || UIKeys::ignoreControllerInput) return nullptr;
  if (!UICamera::current || !UICamera::current->useController) return nullptr;

  const bool hovers = isOpen(hoveredObject());
  UIKeyNavigation* nav = hovers ? UIKeyNavigation::current() : nullptr;  // a window above it has closed
  if (!nav) nav = firstNavigable(true);
  // Only when nothing open is hovered will any entry do. Otherwise the result may be null, rather
  // than pulling the hover off an object that has no navigation.
  if (!nav && !hovers) nav = firstNavigable(false);
  if (!nav) return nullptr;
  const Ref<SceneObject> found = nav->owner();
  setHoveredObject(found.get());
  return (at = found).get();
}

void UIFocus::setControllerNavigationObject(SceneObject* value) {
  const Ref<SceneObject> next = value;
  if (Ref<SceneObject>& at = UIPointers::controller.current; at && at != next) {
    UINotices::Notify(at.get(), "OnHover", false);
    CallOnHover(at.get(), false);
    at = nullptr;
  }
  // The controller's place isn't written here: takeControllerAlong does that when the hover moves
  // to an object with a UIKeyNavigation.
  setHoveredObject(next.get());
}

// --- Tooltips

void UIFocus::CancelNextTooltip() {
  mTooltipTime = 0;
  UIPointers::cancelLongPresses();
}

bool UIFocus::ShowTooltip(SceneObject* go) {
  // Hiding comes this way too, with null, so it is also refused while the right mouse button is
  // the current key.
  if (mTooltip == go || UIKeys::currentKey() == Key::Mouse1) return false;
  const Ref<SceneObject> next = go;
  // mTooltip is read anew at each call: the first tells the old object, the second the new one. A
  // null on either side is skipped.
  const auto announce = [](bool show) {
    if (!mTooltip) return;
    UINotices::tell(UINotices::onTooltip, Ids::s_DicTooltipID, mTooltip, mTooltip.get(), show);
    UINotices::Notify(mTooltip.get(), "OnTooltip", show);
  };
  announce(false);
  mTooltip = next;
  mTooltipTime = 0;
  announce(true);
  return true;
}

}  // namespace client
