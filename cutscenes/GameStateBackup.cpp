/*
 * Copies the main camera and the camera height when it is made, takes them again whenever the
 * renderer reports that a map sets the camera, and puts them back in Restore. The cutscenes' own
 * camera is added by KeepOwnCamera once a cut uses it.
 */
#include "cutscenes/GameStateBackup.h"

#include "core/config/RenderConfig.h"
#include "cutscenes/CutSceneStage.h"
#include "objects/ObjectSingleton.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "render/RenderSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"

namespace client {

GameStateBackup::GameStateBackup() {
  KeepMainCamera();
  RenderSingleton::Inst()->mapSetsCamera.add(bind<&GameStateBackup::KeepMainCamera>(this));
}

// The handler is bound to this object, so it must be removed before the object ends. The renderer
// may already be gone by then.
GameStateBackup::~GameStateBackup() {
  if (RenderSingleton* render = RenderSingleton::Inst())
    render->mapSetsCamera.remove(bind<&GameStateBackup::KeepMainCamera>(this));
}

// Cameras

GameStateBackup::CameraState::CameraState(const Camera& camera)
    : mBakPos(camera.transform().position()),
      mBakRot(camera.transform().rotation()),
      mBakOrthographic(camera.orthographic),
      mBakFov(camera.fieldOfView),
      mBakOrthSize(camera.orthographicSize),
      mBakFarClip(camera.farPlane),
      mBakNearClip(camera.nearPlane),
      mBakColor(camera.background) {}

void GameStateBackup::CameraState::PutOn(Camera& camera) const {
  camera.transform().setPosition(mBakPos);
  camera.transform().setRotation(mBakRot);
  camera.orthographic = mBakOrthographic;
  camera.fieldOfView = mBakFov;
  camera.orthographicSize = mBakOrthSize;
  camera.farPlane = mBakFarClip;
  camera.nearPlane = mBakNearClip;
  camera.background = mBakColor;
}

// Again when a new map sets it.
void GameStateBackup::KeepMainCamera() {
  const Camera* const main = RenderSingleton::Inst()->GetMainCamera();
  if (!main) return;  // a script has ended it
  m_camera.emplace(*main);
  // The usual far distance is preferred to the camera's present one, which an area may have
  // changed for the moment.
  if (const auto* areas = TerrainAreaEffectManager::Inst())
    m_camera->mBakFarClip = areas->GetUsualFar().value_or(main->farPlane);
  m_distance = RenderConfig::CameraHeight;
}

void GameStateBackup::KeepOwnCamera(const Camera& camera) {
  // Only the first call counts: later cuts of a chain find the camera as the one before left it.
  if (!m_ownCamera) m_ownCamera.emplace(camera);
}

// Sounds

void GameStateBackup::MuteOtherSounds(bool mute) {
  // The try stands inside the loop, so a group that fails doesn't keep the later ones from being
  // set.
  for (int32_t group = 0; group < eSoundGroup::eSG_Max; ++group) try {
      if (group != eSoundGroup::eSG_Group8) SoundSingleton::Inst()->SilenceGroup(group, mute);
    } catch (const std::exception& e) {  // no bank has what controls it; the others follow
      logException("sound group " + toText(group), e);
    }
}

void GameStateBackup::Restore() {
  if (Camera* const main = RenderSingleton::Inst()->GetMainCamera(); main && m_camera) {
    m_camera->PutOn(*main);
    // A height that has changed since wins over the kept size: kept at 10 and now 12, the camera
    // gets 12; if it is still 10, the size that PutOn has set stays.
    if (m_distance != RenderConfig::CameraHeight) main->orthographicSize = RenderConfig::CameraHeight;
  }
  if (Camera* own = RenderSingleton::Inst()->GetCamera(eWorldType::eCutSceneWorld); own && m_ownCamera)
    m_ownCamera->PutOn(*own);
  CutSceneStage::BackToMainCamera();
  CutSceneStage::ShowGameUI(true);
  ObjectSingleton::Inst()->picking().Suspend(false);
  MuteOtherSounds(false);
}

}  // namespace client
