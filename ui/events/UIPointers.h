// UIPointers: the fingers, mouse buttons and controller that UICamera follows, and whether they are on the interface.
//
//   void Handle::OnDrag(Vec2 delta) { follow(UICamera::currentTouch->pos); }
//   if (!UICamera::IsOverUIFinger(finger)) walkTo(point);
#pragma once

#include <memory>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/scene_object.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Camera;
}

namespace client {

// One pointer. Places are screen pixels, times seconds of the unscaled clock.
struct UICameraMouseOrTouch {
  int32_t fingerID = -1;  // 0 for a mouse button
  Vec2 pos;
  Vec2 delta;       // since the last frame; when a drag starts, the whole way so far
  Vec2 totalDelta;  // since the press
  Ref<Camera> pressedCam;
  Ref<SceneObject> last, current;  // under it before the last pick, and now
  Ref<SceneObject> pressed, dragged;
  double pressTime = 0, clickTime = -1e9;
  eClickNotification clickNotification = eClickNotification::eAlways;  // eNone: the release won't click
  bool touchBegan = true;                                              // not yet processed
  bool pressStarted = false, dragStarted = false;
  bool longPressTold = false;             // or cancelled
  std::vector<Ref<SceneObject>> through;  // what its press has reached below things that let taps through
  int32_t ignoreDelta = 0;  // for so many frames

  float deltaTime() const;  // since the press
  bool isOverUI() const;
};

struct UIPointers {
  // Fingers have their own ids; the mouse buttons -1, -2 and -3.
  static constexpr int32_t kNoTouch = -100;  // also the controller's
  static constexpr int32_t MaxSupportFingerNum = 8;

  // The pointer whose notice is being delivered; none at other times. Not to be kept.
  static inline UICameraMouseOrTouch* currentTouch = nullptr;
  static inline int32_t currentTouchID = kNoTouch;
  static inline bool isDragging = false;  // the notice is one of a drag

  static inline UICameraMouseOrTouch controller;
  static UICameraMouseOrTouch& GetMouse(int32_t button);  // throws OutOfRange
  static UICameraMouseOrTouch* GetTouch(int32_t id, bool createIfMissing = false);
  static void RemoveTouch(int32_t id);
  static std::vector<int32_t> fingers();

  // How many pointers press an object, and how many have one to drag.
  static int32_t CountInputSources();
  static int32_t touchCount() { return CountInputSources(); }
  static int32_t dragCount();
  static bool IsPressed(const SceneObject* go);
  static bool isPressedWithin(const SceneObject* go);  // it, or something below it
  static bool isPressing(int32_t id);
  static int32_t pointerOn(const SceneObject* go);  // that presses it; kNoTouch when none does
  // For what one pointer at a time may hold: whether `holder` does, so that the other has no say. Code that acts
  // between the notices, and so has no pointer, speaks for any.
  static bool isHeldByAnother(int32_t holder, int32_t id = currentTouchID);
  // Those that press now get no OnLongPress any more.
  static void cancelLongPresses();

  // Where the last pointer was; for the controller, the middle of what it is on.
  static Vec2 lastEventPosition();
  static void setLastEventPosition(Vec2 position) { mLastPos = position; }
  static Vec2 lastClickPosition() { return mLastClickPos; }  // where the last press ended

  // For input to the world, which must leave taps on the interface alone. A finger counts until the frame after it has
  // lifted.
  static bool isOverUI();
  static bool IsOverUIFinger(int32_t fingerID);
  static bool uiHasFocus();  // that, or a text field has the keys

 protected:
  static inline Vec2 mLastPos, mLastClickPos;
  // By whichever finger: of two taps, each has its own.
  static inline Ref<SceneObject> mLastClicked;
  static inline double mLastClickTime = -1;

  // Makes a pointer the current one until the end of the scope, and keeps it alive so long.
  class Processing {
   public:
    Processing(UICameraMouseOrTouch& pointer, int32_t id);
    ~Processing();
    Processing(const Processing&) = delete;

   private:
    std::shared_ptr<UICameraMouseOrTouch> m_finger;
    UICameraMouseOrTouch* m_before;
    int32_t m_idBefore;
  };

  static void notePressed(const UICameraMouseOrTouch& pointer);
  static void noteReleased(const UICameraMouseOrTouch& pointer);
  static void forgetReleased();  // once a frame, before any input

  friend struct UIFocus;
  friend struct UINotices;
  friend struct UIRaycast;
};

}  // namespace client
