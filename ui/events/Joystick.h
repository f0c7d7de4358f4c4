// Joystick: the movement stick on the screen. It reads no touches: the scripts hand it those that they mean for it, and
// ask it where it points. It waits out of view, jumps under a finger that begins to drag, and leaves with the finger.
//
//   finger down: ClickBegin   finger moves: TouchDragProcess   finger up: ResetIfRelease   each frame: GetDirXY
//
// There is at most one. Without, the operations do nothing and answer zero.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UISprite;

class Joystick : public StreamDataBehaviour {
 public:
  Ref<Transform> parentTrans;       // in whose space it is placed; none: its parent
  Ref<UISprite> texArea, texTouch;  // turns towards the thumb; the thumb
  float radiusPixel = 40;           // how far the thumb goes

  // Places are screen pixels. A drag counts only for the finger that began, and must begin within the safe area.
  static void ClickBegin(float x, float y, float z, int32_t fingerId);
  static void TouchDragProcess(float x, float y, float z, int32_t fingerId);
  static void SetPos();  // shows it where the finger began, without a drag
  static void ResetIfRelease(int32_t fingerId);

  static int32_t GetCurFingerId() { return inst ? inst->m_fingerId : -1; }  // 0 at first, -1 after a release
  static bool IsDragging() { return inst && inst->pressed; }
  static float GetThumbX() { return inst ? inst->thumbLoc.x : 0; }
  static float GetThumbY() { return inst ? inst->thumbLoc.y : 0; }
  static Vec2 GetDirXY();                                            // of length 1, or zero
  static double GetMoveRate() { return inst ? inst->moveRate : 0; }  // 0..1; stays after a release

  // The operations no longer reach it.
  void Destroy();

  void onStarted() override;
  static void describe(ClassOf<Joystick>& c);

 private:
  void setPos();
  void dragProcess(Vec3 screenPoint);
  void reset();
  void moveThumb(Vec3 offset);
  void hide() { object().setActive(false); }

  static inline Ref<Joystick> inst;
  bool pressed = false;
  int32_t m_fingerId = 0;
  Vec3 firstClickPos;
  Vec2 thumbLoc;
  float moveRate = 0;
  int32_t intervalId = -1;  // of the timer that deactivates it after a long rest
};

}  // namespace client
