// CameraWorld: a camera and the world that it shows. Whatever is drawn in a world lies in that world's layer.
#pragma once

#include <optional>

#include "core/LeakTracker.h"
#include "core/config/Enumerations.h"
#include "core/records/CameraShakeData.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"

namespace client {

class CameraWorld : public LeakTracker {
 public:
  // Makes the camera; without a target it draws to the screen. Throws OutOfRanceError for worlds that have no camera.
  explicit CameraWorld(eWorldType world, RenderTexture* target = nullptr);
  ~CameraWorld() override;

  eWorldType World() const { return m_world; }
  SceneObject* GetRoot() const { return m_root.get(); }
  // None after Destroy().
  Camera* GetCamera() const { return m_cam.get(); }
  RenderTexture* GetTarget() const { return m_target.get(); }
  void SetTarget(RenderTexture* target);
  bool Active() const { return m_bActive; }
  void setActive(bool active);
  float GetFar() const { return m_cam->farPlane; }
  void SetFar(float far);  // at least 1 behind the near plane

  // Pixels from the bottom left, and the distance in z. False without a camera.
  bool GetWorldPosByScreenPos(Vec3 screenPos, Vec3& worldPos) const;
  bool GetScreenPosByWorldPos(Vec3 worldPos, Vec3& screenPos) const;
  // What the camera sees now, as large as the screen. The caller owns it.
  RenderTexture* GetRenderTexture() const;

  // --- Shaking

  void StartShake(const CameraShakeData& data, float updateScaleFactor = 1);  // how fast its time runs
  void StartShakeDuration(float duration, float speed, float decay);
  void StopShake();
  void PauseShake() { m_isPauseShake = true; }  // until it is stopped or started anew
  void SetShakeTime(float time);                // seconds since it began
  bool IsInCameraShake() const { return m_shakeData.has_value(); }
  int32_t CurrentShake() const { return m_shakeData ? m_shakes : 0; }  // another number for each

  // Each frame, before the engine draws the camera.
  void Render();
  // The camera was placed anew, be it where the last shake has left it.
  void Placed() { m_shakeOffset = {}; }
  // Ends the camera. The root stays for as long as somebody holds the world.
  void Destroy() override;

 private:
  void UpdateShake(float dTime);
  void moveCamera(Vec3 offset);

  const eWorldType m_world;
  Ref<SceneObject> m_root;
  Ref<Camera> m_cam;
  Ref<RenderTexture> m_target;
  bool m_bActive = true;

  std::optional<CameraShakeData> m_shakeData;  // its strength as it is now
  int32_t m_shakes = 0;                        // that have begun
  bool m_isPauseShake = false;
  float m_shakeFOffset = 0, m_shakedCurTime = 0, m_shakedUpdateScaleFactor = 1;
  Vec3 m_shakeOffset, m_shakenTo;  // by how much the camera was moved, and where it is since
};

}  // namespace client
