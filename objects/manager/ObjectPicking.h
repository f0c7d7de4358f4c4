// ObjectPicking: what lies under a point of the screen, who the player's own figure is, and where the camera looks.
//
//   ObjectPicking& picking = ObjectSingleton::Inst()->picking();
//   picking.SetMVPObject(hero);                              // the camera follows him
//   picking.ForceRepick(eWorldType::eTrueWorld, tap);
//   const uint32_t tapped = picking.GetRayDisplayObjectVxHandle();
#pragma once

#include <utility>

#include "components/picking/PickResult.h"

namespace client {

class ObjectPicking {
 public:
  // --- The player's figure

  uint32_t GetMVPObject() const { return m_uMVPHandle; }  // its display's handle; 0 for none
  void SetMVPObject(uint32_t uHandle);
  // For a display that gets another main object.
  void SetMVPObjectByEngineObjectHandle(uint32_t u) { m_uMVPOWHandle = u; }

  // --- The camera. A 2D camera that doesn't follow looks at the given point; a 3D one is left alone.

  void SetCameraFollow(bool value) { m_bIsFallow = value; }
  void SetCameraLookAt(Vec3 pos) { m_vLookPos = pos; }
  // Off: neither the camera moves nor is anything picked by itself.
  bool EnableLookAndPick() const { return m_bEnableLookAndPick && !m_suspended; }
  void setEnableLookAndPick(bool enable) { m_bEnableLookAndPick = enable; }
  // A story's own switch: afterwards it is as scripts want it. False when it is so already.
  bool Suspend(bool suspended) { return std::exchange(m_suspended, suspended) != suspended; }

  // --- Picking; these answer what the winner's owner wants to be told, or none

  // Leaves GetRayObjectResult as it is.
  Value RayCastPick(eWorldType type, Vec3 v);
  // Also moves the mouse there.
  Value ForceRepick(eWorldType type, Vec3 v);
  // Of the last pick.
  const Value& GetRayObjectResult() const { return m_LastPickResult; }
  uint32_t GetRayDisplayObjectVxHandle() const { return m_uLastPickObject; }
  PickResultCollection& GetPickResultCollection() { return m_pickResults; }
  // Where it picks each frame with GlobalConfig::s_bAutoPick.
  Vec3 GetMousePos() const { return m_vMousePos; }
  void SetMousePos(Vec3 v3) { m_vMousePos = v3; }
  // For things that are no displays.
  void AddPickFunction(const AddPickResult& target) { s_extendPickResult.add(target); }
  void RemovePickFunction(const AddPickResult& target) { s_extendPickResult.remove(target); }

  // --- For the manager

  // Its handle will be another one's.
  void OnDisplayDeleted(uint32_t uHandle);
  // Each frame, before drawing.
  void _LookAndPick();

 private:
  void _Pick(eWorldType type, Vec3 vPos);
  void look();

  uint32_t m_uMVPHandle = 0, m_uMVPOWHandle = 0;
  bool m_bIsFallow = true, m_bEnableLookAndPick = true, m_suspended = false;
  Vec3 m_vLookPos, m_vMousePos;
  PickResultCollection m_pickResults;
  uint32_t m_uLastPickObject = 0;
  Value m_LastPickResult;
  Event<void(PickResultCollection&)> s_extendPickResult;
};

}  // namespace client
