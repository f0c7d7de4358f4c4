// GameStateBackup: what cuts change of the game, as it was before them: the main camera, picking, the mutes of sounds.
#pragma once

#include <map>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class GameStateBackup {
 public:
  // As it is now.
  GameStateBackup();

  // All groups but that of cutscenes; or else each as it was.
  void MuteOtherSounds(bool mute) const;
  // Also gives the game its interface and the main camera back.
  void Restore() const;

 private:
  Vec3 mBakPos;
  Quat mBakRot;
  bool mBakOrthographic;
  float mBakFov, mBakOrthSize, mBakFarClip, mBakNearClip;
  Color mBakColor;
  bool m_picking;
  std::map<int32_t, bool> mIsSoundGroupMute;
};

}  // namespace client
