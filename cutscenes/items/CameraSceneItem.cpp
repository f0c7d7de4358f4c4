#include "cutscenes/items/CameraSceneItem.h"

#include "core/config/GlobalConfig.h"
#include "cutscenes/CutScenesSingleton.h"
#include "objects/ObjectSingleton.h"
#include "render/CameraFrustumCuller.h"
#include "render/CameraWorld.h"
#include "scene/areas/TerrainAreaEffectManager.h"

namespace client {

namespace {

// None unless the cut shows the fog over locked areas in its own world.
TerrainAreaEffectManager* areaEffectOf(const CutSceneSettings& cut) {
  const bool shown =
      GlobalConfig::s_EngineMode == 0 && cut.mbUseTerrainAreaEffect && !cut.mbTrueWorld && !cut.mOnlyCutScene;
  return shown ? TerrainAreaEffectManager::Inst() : nullptr;
}

}  // namespace

CameraSceneItem::CameraSceneItem(CutScenes& cut, const CutSceneItemBaseData& itemData)
    : CutSceneItemOf(cut, itemData), _camWorld(CutSceneStage::WorldOf(cut.Data())) {
  mbNeedInterpolateAfterLastKey = true;
  if (!CutScenesSingleton::Inst()->IsCutting()) return;
  // Between two cuts of a chain it sees nothing, rather than an empty stage. The map keeps what it shows.
  CameraFrustumCuller::SetCamera(nullptr);
  Ref<SceneObject>(_camWorld.GetRoot())->transform().setPosition({0, 1000000, 0});
  Ref<SceneObject>(_camWorld.GetRoot())->setActive(true);
}

bool CameraSceneItem::Start(float) {
  const CutSceneSettings& cut = mCutScenes.Data();
  CutSceneStage::UseCameraOf(cut);
  if (TerrainAreaEffectManager* areas = areaEffectOf(cut)) areas->StartAreaEffect_CutScene();
  mGameObject = _camWorld.GetRoot();
  applySettings(*_camWorld.GetCamera());

  // Following the player would put the main camera back in every frame.
  m_stoppedFollowing = cut.mbTrueWorld && ObjectSingleton::Inst()->picking().Suspend(true);
  return true;
}

void CameraSceneItem::applySettings(Camera& camera) const {
  constexpr float cFieldOfView = 60;
  camera.fieldOfView = _Data.HasProperty(eCameraProperty::ebFOV) ? _Data.m_Fov : cFieldOfView;
  if (_Data.HasProperty(eCameraProperty::ebOrthographic)) camera.orthographic = _Data.m_bOrthographic;
  if (_Data.HasProperty(eCameraProperty::ebOrthSize)) camera.orthographicSize = _Data.m_OrthSize;
  if (_Data.HasProperty(eCameraProperty::eFarClip)) camera.farPlane = _Data.m_FarClip;
  if (_Data.HasProperty(eCameraProperty::eNearClip)) camera.nearPlane = _Data.m_NearClip;
  if (_Data.HasProperty(eCameraProperty::eColor)) camera.background = _Data.m_Color;
}

void CameraSceneItem::Destroy() {
  if (!HasStarted()) return;
  CallBackOf(eCutSceneKeyType::eCamClip).OnKeyEnd();
  if (m_stoppedFollowing) ObjectSingleton::Inst()->picking().Suspend(false);
  if (TerrainAreaEffectManager* areas = areaEffectOf(mCutScenes.Data())) areas->ClearForCutScene();
  if (!CutScenesSingleton::Inst()->bHaveSucceedingCut()) CutSceneStage::BackToMainCamera();
}

}  // namespace client
