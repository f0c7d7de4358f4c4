/*
 * Makes a camera on a scene object of its own for one world, and shakes it. StartShake copies the
 * shake's data, and each Render() passes the frame's time to UpdateShake, which wears the
 * strengths down and swings the focus or the camera. StopShake takes the offset back. SetShakeTime
 * uses the same step and also works while the shake is paused.
 */
#include "render/CameraWorld.h"

#include <algorithm>
#include <cmath>

#include "components/picking/PhysicsWorld.h"
#include "core/config/GlobalConfig.h"
#include "platform/app/screen.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

CameraWorld::CameraWorld(eWorldType world, RenderTexture* target) : m_world(world) {
  // Looked up before the root is made, so that nothing is left in the scene should it throw.
  const uint32_t mask = uint32_t(WorldMask::GetWorldCullMask(world));
  m_root = SceneObject::make(std::string(WorldType::TypeToString(world)));
  m_root->keepAcrossScenes();
  m_root->setTag("MainCamera");
  m_cam = &m_root->add<Camera>();
  m_cam->cullingMask = mask;
  m_cam->depth = float(world);
  m_cam->clearMode = ClearMode::Color;
  m_cam->background = Color(0, 0, 0, 0);
  m_cam->hdr = true;
  SetTarget(target);
}

// The root goes with the world only when the camera has ended before.
CameraWorld::~CameraWorld() {
  if (!m_cam) destroy(m_root);
}

// Afterwards SetTarget, SetFar, GetFar and GetRenderTexture must not be called, as they use the
// camera without asking for it.
void CameraWorld::Destroy() {
  destroy(m_cam);
  m_cam = nullptr;
  m_target = nullptr;
}

void CameraWorld::SetTarget(RenderTexture* target) {
  m_target = target;
  m_cam->setTarget(target);
}

void CameraWorld::setActive(bool active) {
  m_bActive = active;
  if (m_cam) m_cam->setEnabled(active);
}

void CameraWorld::SetFar(float far) { m_cam->farPlane = std::max(m_cam->nearPlane + 1, far); }

bool CameraWorld::GetWorldPosByScreenPos(Vec3 screenPos, Vec3& worldPos) const {
  if (m_cam) worldPos = m_cam->screenToWorld(screenPos);
  return bool(m_cam);
}
bool CameraWorld::GetScreenPosByWorldPos(Vec3 worldPos, Vec3& screenPos) const {
  if (m_cam) screenPos = m_cam->worldToScreen(worldPos);
  return bool(m_cam);
}

RenderTexture* CameraWorld::GetRenderTexture() const {
  auto* picture = create<RenderTexture>(screenWidth(), screenHeight(), 24);  // or what is far covers what is near
  // The camera is only lent to the picture: m_target doesn't change, and the former target is put
  // back after the drawing.
  const Ref<RenderTexture> before = m_cam->target();
  m_cam->setTarget(picture);
  m_cam->render();
  m_cam->setTarget(before.get());
  return picture;
}

void CameraWorld::Render() {
  if (m_bActive && !m_isPauseShake) UpdateShake(GlobalConfig::DTime());
}

// Shaking

void CameraWorld::StartShake(const CameraShakeData& data, float updateScaleFactor) {
  // Takes back the offset of a running shake, and its pause, before the new data replaces what
  // tells where that offset went.
  StopShake();
  m_shakeData = data;
  ++m_shakes;
  m_shakeFOffset = m_shakedCurTime = 0;
  m_shakedUpdateScaleFactor = updateScaleFactor;
}

void CameraWorld::StartShakeDuration(float duration, float speed, float decay) {
  CameraShakeData data;
  data._fDuration = duration;
  data._fYSpeed = data._fZSpeed = speed;
  data._fXDecay = data._fYDecay = data._fZDecay = decay;
  StartShake(data);
}

void CameraWorld::StopShake() {
  m_isPauseShake = false;
  if (!m_shakeData) return;
  if (m_shakeData->_bIsShakeFocus) {
    RenderSingleton::Inst()->SetCameraEffectPosOffset({});
    PhysicsWorld::SetWorldFocusOffset(0, 0, 0);
  } else {
    RenderSingleton::Inst()->SetCameraShakeBias({});
    moveCamera({});
  }
  m_shakeData.reset();
}

// Steps by the difference, which is negative for an earlier time and then gives strength back.
void CameraWorld::SetShakeTime(float time) { UpdateShake(time - m_shakedCurTime); }

void CameraWorld::UpdateShake(float dTime) {
  if (!m_shakeData) return;
  CameraShakeData& shake = *m_shakeData;
  const float passed = dTime * m_shakedUpdateScaleFactor;
  m_shakedCurTime += passed;
  if (m_shakedCurTime > shake._fDuration) return StopShake();
  shake._fXSpeed -= passed * shake._fXDecay;
  shake._fYSpeed -= passed * shake._fYDecay;
  shake._fZSpeed -= passed * shake._fZDecay;
  // One strength below 0 ends the whole shake. A paused one is kept, so that SetShakeTime can go
  // back; past its duration it ends either way.
  if (std::min({shake._fXSpeed, shake._fYSpeed, shake._fZSpeed}) < 0) {
    if (!m_isPauseShake) StopShake();
    return;
  }

  // In radians, so about 8 swings a second. A strength of 2 with decay 1 is 1.98 after 0.02
  // seconds; the sine of 1 is 0.84, which gives an offset of about 0.167.
  m_shakeFOffset += 50 * passed;
  const Vec3 offset = Vec3(shake._fXSpeed, shake._fYSpeed, shake._fZSpeed) * (std::sin(m_shakeFOffset) / 10);
  if (shake._bIsShakeFocus) {
    RenderSingleton::Inst()->SetCameraEffectPosOffset(offset);
    PhysicsWorld::SetWorldFocusOffset(offset.x, offset.y, offset.z);
  } else {
    const Vec3 inWorld = m_root->transform().directionToWorld(offset);
    RenderSingleton::Inst()->SetCameraShakeBias(inWorld);
    moveCamera(inWorld);
  }
}

// From where the camera would be, also when somebody has placed it anew since the last step.
void CameraWorld::moveCamera(Vec3 offset) {
  Transform& camera = m_root->transform();
  Vec3 place = camera.position();
  // A camera at 10 shaken by 0.2 is found at 10.2 and counted from 10 again; one that was moved to
  // 15 is counted from 15.
  if (place == m_shakenTo) place -= m_shakeOffset;
  camera.setPosition(place + offset);
  m_shakeOffset = offset;
  // Read back rather than computed, because the comparison above is exact.
  m_shakenTo = camera.position();
}

}  // namespace client
