// The keys that act on a role's display: its animations, with its mount, and its equipment.
#pragma once

#include "core/config/Enumerations.h"
#include "cutscenes/keys/IKeyCallBack.h"

namespace client {

class DisplayObjectVx;

class AnimKeyCallBack final : public IKeyCallBack {
 public:
  using IKeyCallBack::IKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;
  // Plays the key that holds, if there is one. Only keys that are entered from now on may mount it.
  void OnDisplayArrived(const CutSceneKeyBase* key);

 private:
  const CutSceneAnimKey* _CurAnimKey = nullptr;
  int32_t mLastAnim = 0;  // isn't begun again
  bool bCheckHouse = false;
};

struct EquipKeyCallBack final : IKeyCallBack {
  using IKeyCallBack::IKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;

  // A resource, or the display of that row.
  static void Attach(DisplayObjectVx& to, eBoneName bone, int32_t id, bool isDisplay, eWorldType world);
};

}  // namespace client
