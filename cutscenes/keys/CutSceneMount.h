// CutSceneMount: what a role rides, as its animation keys say: a second display that is always where the rider is.
#pragma once

#include "core/config/Enumerations.h"
#include "cutscenes/data/CutSceneKeys.h"
#include "cutscenes/data/CutSceneRoleManager.h"
#include "platform/base/value.h"

namespace client {

class CutSceneMount {
 public:
  explicit CutSceneMount(eWorldType world) : m_world(world) {}
  CutSceneMount(const CutSceneMount&) = delete;

  // Mounts, changes the mount or its animation, or gets off. The old mount stays until the new one has its model.
  void CheckHouse(const CutSceneAnimKey& key);
  // Deletes the mount, and one that is still loading.
  void UnRide();
  // In its own size, larger or smaller by as much as he is.
  void Follow(DisplayObjectVx& rider);

  bool IsRiding() const { return _curHouseID > 0; }
  int32_t HouseAnim() const { return _curHouseAnim; }
  // None until it has its model.
  DisplayObjectVx* HouseDisplay() const { return _HouseDisplay.get(); }

 private:
  void ChangeHouseDisplay();
  void OnLoaded(DisplayObjectVx& display, int32_t, const Value&);
  void ChangeHouseAnim();

  const eWorldType m_world;
  int32_t _curHouseID = 0, _curHouseAnim = 0;
  WatchedDisplay _HouseDisplay, m_loading, m_rider;
};

}  // namespace client
