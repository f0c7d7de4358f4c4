// CutSceneRoleManager: the roles of a cut by their numbers, and who plays each of them now. Effects and keys that look
// at a role ask here. A number that is no role is logged, and answered with 0 or none.
#pragma once

#include <map>
#include <memory>

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

class DisplayObjectVx;
struct ObjectCutSceneData;

// A display that others may delete at any time.
class WatchedDisplay {
 public:
  WatchedDisplay() = default;
  WatchedDisplay(DisplayObjectVx* display);
  // None once it is deleted.
  DisplayObjectVx* get() const;
  uint32_t handle() const;
  // Deletes it, unless somebody else has.
  void Delete();

 private:
  std::weak_ptr<DisplayObjectVx> m_display;
};

struct CutSceneRoleInfo {
  const ObjectCutSceneData* mRoleData = nullptr;
  // Both are none while the role isn't on stage. The object is a placeholder until the display has its model.
  WatchedDisplay mDisplayObject;
  Ref<SceneObject> mGameObject;
};

class CutSceneRoleManager {
 public:
  // In place of another one of its number.
  void AddRole(const ObjectCutSceneData& roleData);
  bool Has(int32_t editID) const { return mCutSceneRoleInfo.contains(editID); }
  // The same, with a warning.
  bool CheckRoleEditID(int32_t editID) const;

  CutSceneRoleInfo* GerRoleInfo(int32_t editID);
  int32_t GetRoleDisplayID(int32_t editID);
  SceneObject* GetRoleGameObject(int32_t editID);
  DisplayObjectVx* GetRoleDisplayObject(int32_t editID);
  uint32_t GetRoleHandle(int32_t editID);

  // The display may be none. Refused, with an error, while another display plays it.
  void SetRoleInfo(int32_t editID, DisplayObjectVx* display, SceneObject* object);
  // Nobody plays it any more; nothing is destroyed.
  void DestroyRole(int32_t editID);
  void Clear() { mCutSceneRoleInfo.clear(); }

 private:
  std::map<int32_t, CutSceneRoleInfo> mCutSceneRoleInfo;
};

}  // namespace client
