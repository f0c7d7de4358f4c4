/*
 * Maps role numbers to a role's record and to the display and object that play it now. AddRole has
 * to come first; SetRoleInfo then puts a display on the role and DestroyRole takes it off again,
 * while the record stays. Displays are held weakly, so one deleted elsewhere simply reads as none.
 */
#include "cutscenes/data/CutSceneRoleManager.h"

#include "core/LDebug.h"
#include "cutscenes/data/CutSceneItemData.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"

namespace client {

WatchedDisplay::WatchedDisplay(DisplayObjectVx* display) {
  if (display) m_display = display->weak_from_this();
}

DisplayObjectVx* WatchedDisplay::get() const {
  // The lock ends with this line, so the result is a bare pointer for use at once, not for
  // keeping.
  DisplayObjectVx* display = m_display.lock().get();
  // A display already marked for destruction counts as gone.
  return display && !display->bWillDestroy() ? display : nullptr;
}

uint32_t WatchedDisplay::handle() const { return get() ? get()->GetDisplayHandle() : 0; }

void WatchedDisplay::Delete() {
  if (const uint32_t living = handle()) ObjectSingleton::Inst()->DeleteDisplayObject(living);
  m_display.reset();
}

void CutSceneRoleManager::AddRole(const ObjectCutSceneData& roleData) {
  // Keeps the address of the record, which must outlive the entry. Display and object start empty,
  // also when the number was in use.
  mCutSceneRoleInfo[roleData.mRoleEditId] = {&roleData};
}

bool CutSceneRoleManager::CheckRoleEditID(int32_t editID) const {
  if (!Has(editID)) LDebug::Warning("CutSceneRoleManager.CheckRoleEditID 无效的px角色EditID = ", editID);
  return Has(editID);
}

CutSceneRoleInfo* CutSceneRoleManager::GerRoleInfo(int32_t editID) {
  // Map entries don't move, so the pointer holds until Clear().
  if (const auto found = mCutSceneRoleInfo.find(editID); found != mCutSceneRoleInfo.end()) return &found->second;
  LDebug::Error("CutSceneRoleManager.GerRoleInfo map 中不包含该 editID=", editID);
  return nullptr;
}

int32_t CutSceneRoleManager::GetRoleDisplayID(int32_t editID) {
  const CutSceneRoleInfo* role = GerRoleInfo(editID);
  return role ? role->mRoleData->mDisplayId : 0;
}
SceneObject* CutSceneRoleManager::GetRoleGameObject(int32_t editID) {
  const CutSceneRoleInfo* role = GerRoleInfo(editID);
  return role ? role->mGameObject.get() : nullptr;
}
DisplayObjectVx* CutSceneRoleManager::GetRoleDisplayObject(int32_t editID) {
  const CutSceneRoleInfo* role = GerRoleInfo(editID);
  return role ? role->mDisplayObject.get() : nullptr;
}
uint32_t CutSceneRoleManager::GetRoleHandle(int32_t editID) {
  return WatchedDisplay(GetRoleDisplayObject(editID)).handle();
}

void CutSceneRoleManager::SetRoleInfo(int32_t editID, DisplayObjectVx* display, SceneObject* object) {
  CutSceneRoleInfo* role = GerRoleInfo(editID);
  if (!role) return;
  // The same display may come again, say with a new object in place of the first. A deleted one
  // reads as none and doesn't block its successor.
  if (const DisplayObjectVx* other = role->mDisplayObject.get(); other && other != display)
    return LDebug::Error("CutSceneRoleManager.SetRoleInfo 该EditID 已经有角色了，是否重复添加？ EditID = ", editID);
  *role = {role->mRoleData, display, object};
}

void CutSceneRoleManager::DestroyRole(int32_t editID) {
  // With the display forgotten, SetRoleInfo accepts another one for this number.
  if (CutSceneRoleInfo* role = GerRoleInfo(editID)) *role = {role->mRoleData};
}

}  // namespace client
