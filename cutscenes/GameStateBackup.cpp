#include "cutscenes/GameStateBackup.h"

#include "cutscenes/CutSceneStage.h"
#include "objects/ObjectSingleton.h"
#include "objects/sound/SoundSingleton.h"
#include "render/RenderSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"

namespace client {

GameStateBackup::GameStateBackup() {
  const Camera& camera = *Ref<Camera>(RenderSingleton::Inst()->GetMainCamera());
  mBakPos = camera.transform().position();
  mBakRot = camera.transform().rotation();
  mBakOrthographic = camera.orthographic;
  mBakFov = camera.fieldOfView;
  mBakOrthSize = camera.orthographicSize;
  mBakFarClip = camera.farPlane;
  mBakNearClip = camera.nearPlane;
  mBakColor = camera.background;
  m_picking = ObjectSingleton::Inst()->picking().EnableLookAndPick();
  for (int32_t group = 0; group < eSoundGroup::eSG_Max; ++group)
    if (group != eSoundGroup::eSG_Group8) mIsSoundGroupMute[group] = SoundSingleton::Inst()->GetGroupMute(group);
}

void GameStateBackup::MuteOtherSounds(bool mute) const {
  SoundSingleton& sounds = *SoundSingleton::Inst();
  for (const auto& [group, before] : mIsSoundGroupMute)
    if (sounds.GetGroupMute(group) != (mute || before)) sounds.SetGroupMute(group, mute || before);
}

void GameStateBackup::Restore() const {
  if (!RenderSingleton::Inst()->GetMainCamera()) return;  // the program ends
  Camera& camera = *Ref<Camera>(RenderSingleton::Inst()->GetMainCamera());
  camera.transform().setPosition(mBakPos);
  camera.transform().setRotation(mBakRot);
  camera.orthographic = mBakOrthographic;
  camera.fieldOfView = mBakFov;
  camera.orthographicSize = mBakOrthSize;
  camera.farPlane = mBakFarClip;
  camera.nearPlane = mBakNearClip;
  camera.background = mBakColor;
  if (TerrainAreaEffectManager* areas = TerrainAreaEffectManager::Inst()) areas->ClearForCutScene();
  CutSceneStage::BackToMainCamera();
  CutSceneStage::ShowGameUI(true);
  ObjectSingleton::Inst()->picking().setEnableLookAndPick(m_picking);
  MuteOtherSounds(false);
}

}  // namespace client
