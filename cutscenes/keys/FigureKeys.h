// The keys that act on a role's display: its animations, with its mount, and its equipment.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/config/Enumerations.h"
#include "cutscenes/keys/IKeyCallBack.h"

namespace client {

class AttachInfo;
class DisplayObjectVx;

class AnimKeyCallBack final : public IKeyCallBack {
 public:
  using IKeyCallBack::IKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void OnKeyPassed(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;
  // Plays the key that holds, if there is one. The first key mounts nobody; who comes too late for others rides as they
  // say.
  void OnDisplayArrived(const CutSceneKeyBase* key);

 private:
  const CutSceneAnimKey* _CurAnimKey = nullptr;
  int32_t mLastAnim = 0;  // isn't begun again
  bool bCheckHouse = false;
};

class EquipKeyCallBack final : public IKeyCallBack {
 public:
  using IKeyCallBack::IKeyCallBack;
  // Not on a player's copy that still loads, as it gets what he wears only then.
  void KeyEnter(const CutSceneKeyBase& key) override;
  void OnKeyPassed(const CutSceneKeyBase& key) override { KeyEnter(key); }
  // For a borrowed player: he loses what its keys have given him, and has again what they have taken.
  void TakeBack(DisplayObjectVx& player);

  // A resource, or the display of that row. False when the bone has it already, unless it shares the bone.
  static bool Attach(DisplayObjectVx& to, eBoneName bone, int32_t id, bool isDisplay, eWorldType world,
                     bool shares = false);

 private:
  using Objects = std::vector<std::shared_ptr<AttachInfo>>;
  AttachInfo* ownObject(DisplayObjectVx& display, eBoneName bone, int32_t resId);
  Objects::iterator lentObject(eBoneName bone, int32_t resId);
  void lendObject(DisplayObjectVx& display, eBoneName bone, int32_t resId);
  void hideObject(DisplayObjectVx& display, eBoneName bone, int32_t resId);
  void takeDisplayOff(DisplayObjectVx& display, eBoneName bone);

  // Of a borrowed player: his own objects that the keys have shown or hidden, and those that he got from them.
  Objects m_own, m_lent;
  std::vector<std::function<void(DisplayObjectVx&)>> m_undo;  // for displays, in the order of the changes
};

}  // namespace client
