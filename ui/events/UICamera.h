// UICamera: turns touches, mouse and keys into the interface's events. One sits beside each camera that shows the
// interface; that of the topmost camera does the work for all.
//
// Its static members come from one class a concern, and all are reached as UICamera::name:
//
//   UINotices.h    the messages that components get: begin here       Notify, onClick ...
//   UIPointers.h   fingers and mouse buttons                          currentTouch, isOverUI() ...
//   UIRaycast.h    what lies under a point                            lastWorldPosition, currentCamera ...
//   UIFocus.h      hovering, selecting, tooltips                      hoveredObject(), setSelectedObject() ...
//   UIKeys.h       keys, axes and the control scheme                  currentScheme(), GetKey() ...
#pragma once

#include <string>
#include <vector>

#include "platform/app/input.h"
#include "ui/events/UIFocus.h"
#include "ui/events/UIKeys.h"
#include "ui/events/UINotices.h"
#include "ui/events/UIPointers.h"
#include "ui/events/UIRaycast.h"

namespace client {

using OnScreenResize = Delegate<void()>;
using UICameraTouch = Touch;

class UICamera : public StreamDataBehaviour,
                 public UINotices,
                 public UIPointers,
                 public UIRaycast,
                 public UIFocus,
                 public UIKeys {
 public:
  // --- Settings

  eUICameraEventType eventType = eUICameraEventType::eUI_3D;
  eProcessEventsIn processEventsIn = eProcessEventsIn::eUpdate;
  int32_t evtReceiverMask = -1;  // layers that can be picked, of those that the camera shows
  bool debug = false;
  bool useMouse = true, useTouch = true, useKeyboard = true, useController = true;
  bool allowMultiTouch = true;  // otherwise only the first finger counts, and has the id 1
  bool autoHideCursor = true;   // while the mouse isn't used

  // Seconds.
  float tooltipDelay = 1;  // also makes a press a long one
  float clickStationaryMaxTime = 0.3f, doubleClickInterval = 0.35f;
  bool stickyTooltip = true;      // it stays while the mouse moves within its object
  bool longPressTooltip = false;  // a long press shows it
  // Pixels: so far a pointer moves until it drags, and until it no longer clicks; so far it may miss.
  float mouseDragThreshold = 4, mouseClickThreshold = 10, touchDragThreshold = 40, touchClickThreshold = 40;
  float touchFoucsRadius = 5;  // call fitFocusRadius after a change

  std::string horizontalAxisName = "Horizontal", verticalAxisName = "Vertical", scrollAxisName = "Mouse ScrollWheel";
  std::string horizontalPanAxisName, verticalPanAxisName;
  Key submitKey0 = Key::Return, submitKey1 = Key::Joystick0;
  Key cancelKey0 = Key::Escape, cancelKey1 = Key::Joystick1;  // for text fields and popup lists

  // Kept for the scripts, without effect.
  bool evtsGoToColliders = false, commandClick = true;
  float rangeDistance = -1;

  // --- The cameras

  static inline std::vector<UICamera*> list;   // the enabled ones, topmost first
  static inline UICamera* current = nullptr;   // the one that is at work; none between frames' input
  static inline bool ignoreAllEvents = false;  // no input at all; who lets go of a thing has done nothing to it

  void fitFocusRadius() const;
  Camera* cachedCamera() const;
  static UICamera* eventHandler() { return list.empty() ? nullptr : list.front(); }
  static UICamera* first() { return eventHandler(); }
  bool handlesEvents() const { return eventHandler() == this; }
  static Camera* mainCamera();
  static UICamera* FindCameraForLayer(int32_t layer);

  // After the frame's updates in which the screen got another size.
  static void RegistOnScreenResize(const OnScreenResize& listener) { registHandler(s_onScreenResize, listener); }
  static void RemoveOnScreenResize(const OnScreenResize& listener) { removeHandler(s_onScreenResize, listener); }
  static void CallOnScreenResize() { s_onScreenResize(); }

  // Where a pointer is on the screen, also before the frame's notices; kNoTouch stands for the first finger.
  static Vec2 placeOf(int32_t id);

  // --- A frame's input, in steps that scripts may call too

  void ProcessTouches();  // the mouse instead while there are none
  void ProcessMouse();
  void ProcessOthers();                            // keys and controller
  void ProcessTouch(bool pressed, bool released);  // of the current pointer

  // Other sources of input.
  static inline Delegate<int32_t()> GetInputTouchCount;
  static inline Delegate<UICameraTouch(int32_t index)> GetInputTouch;
  static inline Delegate<bool()> GetAnyKeyDown;  // asked once a frame
  static inline Delegate<void()> onCustomInput;  // after touches and mouse

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override;
  void onLate() override;
  void onDisabled() override;
  static void describe(ClassOf<UICamera>& c);

 private:
  void ProcessEvents();
  int32_t fingerCount() const;
  UICameraTouch fingerAt(int32_t index) const;
  void processFinger(const UICameraTouch& touch);
  void releaseLost();
  void processReleases();
  void lift(int32_t finger);
  void release(UICameraMouseOrTouch& pointer, int32_t id);
  void processMouseButtons();
  void processHovered();
  void processAxes();
  bool submitKey(bool (*happened)(Key));
  void applySafeArea();

  mutable Ref<Camera> mCam;
  double mNextRaycast = 0;  // when the mouse is picked again without having moved

  static inline Event<void()> s_onScreenResize;
  static inline int32_t mWidth = 0, mHeight = 0;
  static inline bool mUsingTouchEvents = true;  // the last frame had some
};

}  // namespace client
