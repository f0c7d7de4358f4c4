/*
 * Loads, animates and places a role's mount. CheckHouse takes the wish from a key; OnLoaded swaps
 * the new display in; Follow places it by the rider.
 */
#include "cutscenes/keys/CutSceneMount.h"

#include "cutscenes/CutSceneStage.h"
#include "objects/displays/DisplayObjectVx.h"

namespace client {

void CutSceneMount::CheckHouse(const CutSceneAnimKey& key) {
  // A key with house 0 and animation 5 changes the animation while riding. With both 0 the role
  // gets off.
  if (key.mHouseID == 0 && (key.mHouseAnim == 0 || _curHouseID == 0)) return UnRide();
  const bool otherAnim = key.mHouseAnim != 0 && std::exchange(_curHouseAnim, key.mHouseAnim) != key.mHouseAnim;
  // A new display plays the stored animation in OnLoaded, so ChangeHouseAnim isn't needed as well.
  if (key.mHouseID != 0 && std::exchange(_curHouseID, key.mHouseID) != key.mHouseID)
    ChangeHouseDisplay();
  else if (otherAnim)
    ChangeHouseAnim();
}

void CutSceneMount::ChangeHouseDisplay() {
  m_loading.Delete();
  m_loading = CutSceneStage::CreateDisplay(_curHouseID, m_world, true, bind<&CutSceneMount::OnLoaded>(this),
                                           "AnimKeyCallBack.Ride , 坐骑形象信息没找到 ",
                                           "AnimKeyCallBack.Ride _Role._HouseDisplay = null!  mHouseDisplayId = ");
}

void CutSceneMount::OnLoaded(DisplayObjectVx& display, int32_t, const Value&) {
  _HouseDisplay.Delete();
  _HouseDisplay = std::exchange(m_loading, {});
  display.animation().SetUseAnimationEventTree(false, 0);
  if (DisplayObjectVx* rider = m_rider.get()) Follow(*rider);
  ChangeHouseAnim();
  display.visibility().SetVisible(true);
}

void CutSceneMount::ChangeHouseAnim() {
  if (DisplayObjectVx* display = HouseDisplay()) display->PlayAnim(_curHouseAnim, 0, true, 0);
}

void CutSceneMount::Follow(DisplayObjectVx& rider) {
  // Remembered even without a mount, so that OnLoaded can place one before showing it.
  m_rider = &rider;
  DisplayObjectVx* display = HouseDisplay();
  if (!display || !display->node() || !rider.node()) return;
  ObjectPose pose = CutSceneStage::PoseOf(rider);
  // A rider of size 2 at scale 4 doubles a mount of size 3 to 6. A size with a zero in it can't be
  // divided by.
  if (const Vec3 his = CutSceneStage::SizeOf(&rider); his.x * his.y * his.z != 0)
    pose.scale *= CutSceneStage::SizeOf(display) / his;
  pose.PutOn(*display->node());
  CutSceneStage::TellDisplayItsPlace(*display);
}

void CutSceneMount::UnRide() {
  _curHouseID = _curHouseAnim = 0;
  _HouseDisplay.Delete();
  m_loading.Delete();
}

}  // namespace client
