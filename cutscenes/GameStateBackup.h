// GameStateBackup: what cuts change of the game, as it was before them: the main camera, picking, the mutes of sounds.
// What the game itself changes meanwhile stays: the settings that a new map gives the camera, a sound that is muted.
#pragma once

#include <optional>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
class Camera;
}

namespace client {

class GameStateBackup {
 public:
  GameStateBackup();  // keeps the main camera, too
  ~GameStateBackup();
  GameStateBackup(const GameStateBackup&) = delete;

  // Anew, as it is now.
  void KeepMainCamera();
  // The cutscenes' own is put back, too, so that no story depends on the one before.
  void KeepOwnCamera(const Camera& camera);
  // All groups but that of cutscenes; or else gives back those that it has muted.
  void MuteOtherSounds(bool mute);
  // Also gives the game its interface and the main camera back.
  void Restore();

 private:
  struct CameraState {
    explicit CameraState(const Camera& camera);
    void PutOn(Camera& camera) const;

    Vec3 mBakPos;
    Quat mBakRot;
    bool mBakOrthographic;
    float mBakFov, mBakOrthSize, mBakFarClip, mBakNearClip;
    Color mBakColor;
  };

  std::optional<CameraState> m_camera, m_ownCamera;
  float m_distance = 0;  // as the game had set it; it may have zoomed since
};

}  // namespace client
