// UIRaycast: which object of the interface lies under a point of the screen.
//
// Candidates are the quick colliders within a few pixels of it. The deepest that can be seen wins; of equal depths one
// with priority, then the nearest.
#pragma once

#include "ui/events/UIPointers.h"

namespace client {

struct UIRaycast {
  // True when something is there; it is then mRayHitObject.
  static bool _Raycast(Vec3 screenPos);
  // Picks for a pointer, whose `last` and `current` move on.
  static void Raycast(UICameraMouseOrTouch& touch);

  // Of the last pick.
  static inline Ref<SceneObject> mRayHitObject;
  static inline Ref<Camera> currentCamera;  // while a pointer presses: of the pick at its press
  static inline Vec3 lastWorldPosition;
  static Ray currentRay();  // through the current pointer; empty without one

  // Takes what hits nothing; the root of the interface unless somebody sets another.
  static inline Ref<SceneObject> fallThrough;
  static inline float s_touchFoucsRadius = 0;  // in the world

  // The mask names the object's layer; the last one is never named.
  static bool LayerIsEquail(int32_t mask, const SceneObject& go);
  // No panel above the object hides or clips the point.
  static bool IsVisible(Vec3 worldPoint, const SceneObject& go);
  // Something on a higher panel, like another window, keeps taps from the object's middle. Keys don't get there either.
  static bool isCovered(const SceneObject& go);

 protected:
  // A press also reaches what its pick has found below a collider that lets taps through. Its end is told to the same
  // ones, wherever the pointer is by then.
  static void notePress(UICameraMouseOrTouch& touch);
  static void CallThroughOnPress(const UICameraMouseOrTouch& touch, bool press);
  static void CallThroughClick(const UICameraMouseOrTouch& touch);
  // Whether it is a widget that hears of every pick that passes over it, and did so lately.
  static bool isForcedHit(const SceneObject& go);

  friend struct UIFocus;
  friend struct UINotices;
};

}  // namespace client
