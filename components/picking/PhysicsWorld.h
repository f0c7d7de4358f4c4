// PhysicsWorld: what movement, cameras and shadows ask of the running scene, without knowing its classes. The scene
// fills these at start; without one they do nothing and answer false, 0 or none.
//
// On the ground of a 3D world, y means z. Main thread only.
#pragma once

#include "core/config/Enumerations.h"
#include "core/containers/BetterList.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace platform {
class Texture2D;
}

namespace client {

struct PhysicsWorld {
  using Path = BetterList<Vec3>;  // the way is appended

  static inline Delegate<bool(float x0, float y0, float x1, float y1, Path&path)> s_GetPath, s_GetRoadPath;
  static inline Delegate<bool(float x0, float y0, float x1, float y1, Path& path, const Value& sender)>
      s_GetPathExtended;
  static inline Delegate<bool(float x0, float y0, float x1, float y1, Vec3& last)> s_GetLinePath;
  static inline Delegate<bool(float x, float y)> s_is2D;
  static inline Delegate<bool(float x, float y, float z)> s_is3D;
  static inline Delegate<bool(Vec2 a, Vec2 b)> s_isOneCell;  // where ways lead over the cells of a 2D map
  static inline Delegate<float(eWorldType world, float x, float y)> s_GetHeight;
  static inline Delegate<Texture2D*()> s_GetHeightMap;
  static inline Delegate<bool(float x, float y, Vec3& worldPos, Rect& worldRect)> s_RayMap;
  static inline Delegate<bool()> s_IsActiveWorldInited;
  static inline Delegate<void(float x, float y, Vec3& result)> s_GetFocusLimit;
  static inline Delegate<void(float x, float y)> s_SetFocus2D;
  static inline Delegate<void(float x, float y, float z)> s_SetFocus3D, s_SetFocusOffset;

  static bool FindPath(float x0, float y0, float x1, float y1, Path& path) { return s_GetPath(x0, y0, x1, y1, path); }
  static bool FindRoadPath(float x0, float y0, float x1, float y1, Path& path) {
    return s_GetRoadPath(x0, y0, x1, y1, path);
  }
  static bool FindPathExtended(float x0, float y0, float x1, float y1, Path& path, const Value& sender) {
    return s_GetPathExtended(x0, y0, x1, y1, path, sender);
  }
  // To the last point that can be reached in a straight line.
  static bool FindLinePath(float x0, float y0, float x1, float y1, Vec3& last) {
    return s_GetLinePath(x0, y0, x1, y1, last);
  }
  static bool IsBlock2D(float x, float y) { return s_is2D(x, y); }
  static bool IsBlock3D(float x, float y, float z) { return s_is3D(x, y, z); }
  static float TryGetHeight(eWorldType world, float x, float y) { return s_GetHeight(world, x, y); }
  static Texture2D* GetHeightMap() { return s_GetHeightMap(); }
  static bool RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) { return s_RayMap(x, y, worldPos, worldRect); }
  static bool IsCurActiveSceneLoaded() { return s_IsActiveWorldInited(); }
  // Where the camera may look at most.
  static void GetFocusLimit(float x, float y, Vec3& result) { s_GetFocusLimit(x, y, result); }
  static void SetFocus2D(float x, float y) { s_SetFocus2D(x, y); }
  static void SetFocus3D(float x, float y, float z) { s_SetFocus3D(x, y, z); }
  static void SetWorldFocusOffset(float x, float y, float z) { s_SetFocusOffset(x, y, z); }
};

}  // namespace client
