/*
 * Keeps the state of three mouse buttons, a list of fingers and the controller, and answers what
 * they press, what they drag and whether they are on the interface. Fingers have ids from 0 up,
 * mouse buttons 0 to 2 the ids -1 to -3. A Processing makes one pointer current for its lifetime,
 * and isOverUI then goes by that one alone. notePressed and noteReleased only gather flags;
 * forgetReleased takes the released ones out, so until it runs a released press still counts as on
 * the interface.
 */
#include "ui/events/UIPointers.h"

#include <algorithm>
#include <bitset>

#include "platform/app/input.h"
#include "platform/app/time.h"
#include "platform/base/error.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/TouchManager.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIRoot.h"

namespace client {

namespace {

using Pointer = UICameraMouseOrTouch;

struct Finger {
  int32_t id;
  // Shared, so the pointer keeps its address while the list grows and can outlive its entry.
  std::shared_ptr<Pointer> pointer;
};

Pointer mMouse[3];
std::vector<Finger> activeTouches;

bool mIsOverUI = false;
std::bitset<UIPointers::MaxSupportFingerNum> mIsOverFingerUI, mReleaceFingerID;
bool anyReleased = false;

bool hasFlag(int32_t fingerID) { return fingerID >= 0 && fingerID < UIPointers::MaxSupportFingerNum; }

bool isUI(const Ref<SceneObject>& object) {
  return object && object != UIRaycast::fallThrough && object->getInParent<UIRoot>(true);
}

template <class Test>
int32_t countFingers(const Test& test) {
  return int32_t(std::ranges::count_if(activeTouches, [&](const Finger& f) { return test(*f.pointer); }));
}
template <class Test>
int32_t countAll(const Test& test) {
  return countFingers(test) + int32_t(std::ranges::count_if(mMouse, test)) + test(UIPointers::controller);
}

bool pressesUI(const Pointer& pointer) { return isUI(pointer.pressed); }
// Nobody follows it while it is the finger that taps.
bool mouseIsOverUI() {
  const bool rests = UICamera::currentScheme() == eControlScheme::eTouch && input::mouseIsFinger();
  return std::ranges::any_of(mMouse, rests ? pressesUI : [](const Pointer& p) { return p.isOverUI(); });
}

}  // namespace

float UICameraMouseOrTouch::deltaTime() const { return float(unscaledTime() - pressTime); }
bool UICameraMouseOrTouch::isOverUI() const { return isUI(current); }

UIPointers::Processing::Processing(Pointer& pointer, int32_t id)
    : m_before(std::exchange(currentTouch, &pointer)), m_idBefore(std::exchange(currentTouchID, id)) {
  // A receiver may remove the finger while it is processed; the share in m_finger keeps its
  // pointer alive until the end. Mouse buttons and the controller aren't in the list and need no
  // share.
  for (const Finger& finger : activeTouches)
    if (finger.pointer.get() == &pointer) m_finger = finger.pointer;
}

UIPointers::Processing::~Processing() {
  // Put back rather than cleared, so that one Processing can run within another.
  currentTouch = m_before;
  currentTouchID = m_idBefore;
}

Pointer& UIPointers::GetMouse(int32_t button) {
  if (button < 0 || button > 2) throw OutOfRange("there is no mouse button " + std::to_string(button));
  return mMouse[button];
}

Pointer* UIPointers::GetTouch(int32_t id, bool createIfMissing) {
  // An id of -1 gives button 0 and -3 button 2; -4 makes GetMouse throw.
  if (id < 0) return &GetMouse(-1 - id);
  if (const auto found = std::ranges::find(activeTouches, id, &Finger::id); found != activeTouches.end())
    return found->pointer.get();
  if (!createIfMissing) return nullptr;
  activeTouches.push_back({id, std::make_shared<Pointer>(Pointer{.pressTime = unscaledTime()})});
  return activeTouches.back().pointer.get();
}

void UIPointers::RemoveTouch(int32_t id) {
  std::erase_if(activeTouches, [id](const Finger& f) { return f.id == id; });
}

std::vector<int32_t> UIPointers::fingers() {
  std::vector<int32_t> ids;
  for (const Finger& finger : activeTouches) ids.push_back(finger.id);
  return ids;
}

int32_t UIPointers::CountInputSources() {
  return countAll([](const Pointer& p) { return bool(p.pressed); });
}

int32_t UIPointers::dragCount() {
  return countAll([](const Pointer& p) { return bool(p.dragged); });
}

bool UIPointers::IsPressed(const SceneObject* go) {
  return countAll([go](const Pointer& p) { return p.pressed == go; }) > 0;
}

bool UIPointers::isPressedWithin(const SceneObject* go) {
  return go &&
         countAll([go](const Pointer& p) { return p.pressed && p.pressed->transform().isChildOf(go->transform()); });
}

// Fingers come before mouse buttons. The controller's press is not looked for, so it gives
// kNoTouch as well.
int32_t UIPointers::pointerOn(const SceneObject* go) {
  for (const Finger& finger : activeTouches)
    if (go && finger.pointer->pressed == go) return finger.id;
  for (int32_t button = 0; button < 3; ++button)
    if (go && mMouse[button].pressed == go) return -1 - button;
  return kNoTouch;
}

bool UIPointers::isPressing(int32_t id) {
  const Pointer* pointer = id == kNoTouch ? &controller : GetTouch(id);
  return pointer && pointer->pressed;
}

bool UIPointers::isHeldByAnother(int32_t holder, int32_t id) {
  // A holder blocks others only while its pointer still presses something; kNoTouch on either side
  // never blocks.
  return holder != id && holder != kNoTouch && id != kNoTouch && isPressing(holder);
}

void UIPointers::cancelLongPresses() {
  // Marks them as told already; UINotices::press sets the flag back, so this lasts for the present
  // press.
  for (const Finger& finger : activeTouches) finger.pointer->longPressTold = true;
  for (Pointer& button : mMouse) button.longPressTold = true;
  controller.longPressTold = true;
}

Vec2 UIPointers::lastEventPosition() {
  // With the controller the centre of the hovered object serves as the position; without such an
  // object or a camera for its layer it is mLastPos.
  if (UIKeys::currentScheme() == eControlScheme::eController)
    if (SceneObject* hovered = UIFocus::hoveredObject())
      if (const Camera* camera = PlumeTools::FindCameraForLayer(hovered->layer()))
        return camera->worldToScreen(PlumeMath::CalculateAbsoluteWidgetBounds(&hovered->transform()).center);
  return mLastPos;
}

// --- On the interface or not

bool UIPointers::isOverUI() {
  if (currentTouch) return currentTouch->isOverUI();
  return mIsOverUI || countFingers(pressesUI) > 0 || mouseIsOverUI() || pressesUI(controller);
}

bool UIPointers::IsOverUIFinger(int32_t fingerID) {
  if (!hasFlag(fingerID)) return false;
  const auto presses = [fingerID](const Pointer& p) { return p.fingerID == fingerID && pressesUI(p); };
  return mIsOverFingerUI[size_t(fingerID)] || countFingers(presses) > 0 || presses(controller);
}

bool UIPointers::uiHasFocus() {
  // A text field with the focus counts first, even while the current pointer is off the interface.
  if (UIFocus::inputHasFocus()) return true;
  return currentTouch ? currentTouch->isOverUI() : countAll(pressesUI) > 0 || mouseIsOverUI();
}

void UIPointers::notePressed(const Pointer& pointer) {
  if (!pointer.pressed || pointer.pressed == UIRaycast::fallThrough) return;
  mIsOverUI = true;
  if (hasFlag(pointer.fingerID)) mIsOverFingerUI.set(size_t(pointer.fingerID));
}

void UIPointers::noteReleased(const Pointer& pointer) {
  anyReleased = true;
  if (hasFlag(pointer.fingerID)) mReleaceFingerID.set(size_t(pointer.fingerID));
}

void UIPointers::forgetReleased() {
  if (!std::exchange(anyReleased, false)) return;
  // With no finger touching, every flag goes, also that of a finger whose release was never noted.
  if (const TouchManager* touches = TouchManager::Inst(); touches && !touches->IsAnyTouched()) mReleaceFingerID.set();
  // With fingers 0 and 2 flagged and 2 released, 101 without 100 leaves 001 and mIsOverUI stays
  // true. With no finger flagged it becomes false, as after a press by the mouse alone.
  mIsOverFingerUI &= ~mReleaceFingerID;
  mIsOverUI = mIsOverFingerUI.any();
  mReleaceFingerID.reset();
}

}  // namespace client
