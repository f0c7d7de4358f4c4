// The cameras' life and their frame. UICameraInput.cpp reads the devices.
#include "ui/events/UICamera.h"

#include <algorithm>

#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "platform/app/screen.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "platform/startui/widgets.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/PlumeDebug.h"
#include "ui/controls/Colliders.h"
#include "ui/events/UIPointers.h"
#include "ui/panels/UIRoot.h"

namespace client {

namespace {

// The front of the list handles the input, so the greatest depth comes first. Equal depths keep
// their order, and an entry without a camera goes to the end.
void sortCameras() {
  std::ranges::stable_sort(UICamera::list, std::greater(), [](const UICamera* events) {
    const Camera* camera = events->cachedCamera();
    return camera ? camera->depth : -std::numeric_limits<float>::infinity();
  });
}

}  // namespace

void UICamera::describe(ClassOf<UICamera>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UICamera").base<StreamDataBehaviour>();
// The field's own name becomes the string it is opened under, so renaming a field here changes the
// name that scripts must use.
#define OPEN(field) open(#field, &UICamera::field)
  c.OPEN(eventType).OPEN(evtsGoToColliders).OPEN(evtReceiverMask).OPEN(processEventsIn).OPEN(debug);
  c.OPEN(useMouse).OPEN(useTouch).OPEN(allowMultiTouch).OPEN(useKeyboard).OPEN(useController);
  c.OPEN(stickyTooltip).OPEN(tooltipDelay).OPEN(longPressTooltip);
  c.OPEN(clickStationaryMaxTime).OPEN(doubleClickInterval).OPEN(rangeDistance).OPEN(touchFoucsRadius);
  c.OPEN(mouseDragThreshold).OPEN(mouseClickThreshold).OPEN(touchDragThreshold).OPEN(touchClickThreshold);
  c.OPEN(horizontalAxisName).OPEN(verticalAxisName).OPEN(horizontalPanAxisName).OPEN(verticalPanAxisName);
  c.OPEN(scrollAxisName).OPEN(commandClick).OPEN(autoHideCursor);
  c.OPEN(submitKey0).OPEN(submitKey1).OPEN(cancelKey0).OPEN(cancelKey1);
#undef OPEN
  FOR_SCRIPTS(current, ignoreAllEvents, CallOnScreenResize, cachedCamera, eventHandler, first, handlesEvents,
              mainCamera, FindCameraForLayer, ProcessTouches, ProcessMouse, ProcessOthers, ProcessTouch, list,
              currentTouch);
  c.open("lastEventPosition", &UICamera::lastEventPosition, &UICamera::setLastEventPosition);
  c.open("hoveredObject", &UICamera::hoveredObject, &UICamera::setHoveredObject);
  c.open("selectedObject", &UICamera::selectedObject, &UICamera::setSelectedObject);
  c.open("controllerNavigationObject", &UICamera::controllerNavigationObject, &UICamera::setControllerNavigationObject);
  c.open("disableController", &UICamera::disableController, &UICamera::setDisableController);
  c.open("currentKey", &UICamera::currentKey, &UICamera::setCurrentKey);
  c.open("currentScheme", &UICamera::currentScheme, &UICamera::setCurrentScheme);
  FOR_SCRIPTS(Notify, genericEventHandler, MaxSupportFingerNum, currentTouchID, isDragging, controller, RemoveTouch,
              CountInputSources, touchCount, dragCount, IsPressed, lastClickPosition, isOverUI, IsOverUIFinger,
              uiHasFocus, _Raycast, LayerIsEquail, mRayHitObject, currentCamera, lastWorldPosition, currentRay,
              fallThrough, s_touchFoucsRadius, IsVisible, IsHighlighted, inputHasFocus, showTooltips, tooltipObject,
              ShowTooltip, HideTooltip, CancelNextTooltip, ignoreControllerInput, GetKey, GetKeyDown, GetKeyUp, GetAxis,
              autoResetLockState, GetTouch, GetMouse);
  c.fn("GetKeyDownFunction", &UICamera::GetKeyDown);
  // Scripts hold pointers by shared pointer while Raycast takes a reference, so an empty one is
  // turned into an exception here.
  c.fn(
      "Raycast", +[](const std::shared_ptr<UICameraMouseOrTouch>& touch) {
        if (!touch) throw NullReference("no pointer is given to pick for");
        UICamera::Raycast(*touch);
      });
  // A disabled collider counts as none, and so does a missing object.
  c.msg(
      "HasCollider", +[](UICamera&, SceneObject* go) {
        const Component* collider = go ? colliderOf(*go) : nullptr;
        return collider && collider->enabled();
      });
}

Camera* UICamera::cachedCamera() const {
  // Looked up again at each call until a camera is found, so one that is added later is still
  // picked up.
  if (!mCam && hasObject()) mCam = object().get<Camera>();
  return mCam.get();
}

Camera* UICamera::mainCamera() { return list.empty() ? nullptr : list.front()->cachedCamera(); }

UICamera* UICamera::FindCameraForLayer(int32_t layer) {
  // The list runs from the top, so the topmost camera that shows the layer wins. The mask keeps
  // the shift within 32 bits: layer 33 tests bit 1.
  for (UICamera* events : list)
    if (const Camera* camera = events->cachedCamera(); camera && camera->cullingMask >> (layer & 31) & 1) return events;
  return nullptr;
}

void UICamera::onCreated() {
  mWidth = screenWidth();
  mHeight = screenHeight();
  setCurrentScheme(eControlScheme::eTouch);
  mLastPos = input::mousePosition();
  // Without a starting place, the first mouse delta would be measured from the corner of the
  // screen and look like a move.
  for (int32_t button = 0; button < 3; ++button) GetMouse(button).pos = mLastPos;
}

void UICamera::onEnabled() {
  // The radius is shared by all cameras, so the one enabled last sets it. With the default of 5
  // pixels and a screen 1000 high it is 2 * 5 / 1000 = 0.01 units.
  fitFocusRadius();
  list.push_back(this);
  sortCameras();
}

void UICamera::onDisabled() {
  // Must be asked before the erase, after which this camera is no longer in the list. Other
  // cameras hold no input, so they have nothing to end.
  const bool hadPointers = handlesEvents();
  std::erase(list, this);
  if (!hadPointers) return;
  // It won't hear of their end.
  for (const int32_t finger : fingers()) lift(finger);
  // The buttons have the ids -1, -2 and -3, below those of the fingers. A button without a press
  // under way is left alone.
  for (int32_t button = 0; button < 3; ++button) release(GetMouse(button), -1 - button);
}

void UICamera::onStarted() {
  // Depths may have been set since the camera was enabled, and the order depends on them.
  sortCameras();
  // An object that is already set stays. Otherwise it is that of the UIRoot above, or the camera's
  // own where there is no root.
  if (!fallThrough) {
    UIRoot* root = object().getInParent<UIRoot>();
    fallThrough = root ? root->owner() : owner();
  }
  Camera* camera = cachedCamera();
  if (!camera) return logError("请设置场景UI，WorldUIRoot根节点!");
  applySafeArea();
  if (eventType != eUICameraEventType::eWorld_3D) camera->orthographicSort = true;
  camera->eventMask = 0;
}

void UICamera::onUpdate() {
  if (!handlesEvents()) return;
  // These two come before the test of the mode, so stale pointers are also cleared when the events
  // are processed late in the frame.
  forgetReleased();
  releaseLost();
  if (processEventsIn != eProcessEventsIn::eUpdate) return;
  // While input is ignored or the start interface is touched, presses under way can still end, but
  // no new ones begin.
  ignoreAllEvents || startui::isTouched() ? processReleases() : ProcessEvents();
}

void UICamera::onLate() {
  if (!handlesEvents()) return;
  // Comes before late events, so that they are picked with the new viewport.
  applySafeArea();
  if (processEventsIn == eProcessEventsIn::eLateUpdate) ProcessEvents();
  if (screenWidth() == mWidth && screenHeight() == mHeight) return;
  mWidth = screenWidth();
  mHeight = screenHeight();
  // The radius depends on the height, so it is renewed before the listeners run and they already
  // find the new one.
  fitFocusRadius();
  CallOnScreenResize();
}

void UICamera::ProcessEvents() {
  // Makes this camera the current one for the length of the call, so handlers can ask which camera
  // is at work.
  const AsCurrent<UICamera> atWork(current, this);
  PlumeDebug::setDebugRaycast(debug);
  if (useTouch)
    ProcessTouches();
  else if (useMouse)
    ProcessMouse();
  onCustomInput();
  if ((useKeyboard || useController) && !disableController() && !ignoreControllerInput) ProcessOthers();
  // Comes after the pointers, which decide what is hovered in this frame.
  if (useMouse && mHover) processHovered();
  if (mTooltip && !mTooltip->activeInHierarchy()) HideTooltip();
  currentTouchID = kNoTouch;
}

void UICamera::applySafeArea() {
  Camera* camera = cachedCamera();
  // The camera is tested first, so that one without a camera doesn't use up the flag. The exchange
  // clears it, and the area is applied once for each change.
  if (!camera || !std::exchange(GlobalConfig::s_bPhoneSafeAreaChange, false)) return;
  if (GlobalConfig::s_bHasPhoneSafeArea)
    camera->setPixelRect(GlobalConfig::PhoneSafeArea());
  else
    camera->setViewport({0, 0, 1, 1});  // the whole screen, of whatever size it will be
}

// The interface's camera shows two units from bottom to top.
void UICamera::fitFocusRadius() const { s_touchFoucsRadius = 2 * touchFoucsRadius / float(screenHeight()); }

}  // namespace client
