/*
 * Holds the look of a scene as read from its file and hands it to the renderer. Each block has a
 * Layout for the file; camera, render settings and post effects also have a method that applies
 * them. The camera's goes to the main camera and to the static defaults of RenderConfig, the fog
 * and ambient light to the global render settings, and the post effects through PostEffectProxy,
 * pair by pair. Reading alone changes nothing on screen.
 */
#include "scene/blocks/LookBlocks.h"

#include "core/LDebug.h"
#include "core/config/RenderConfig.h"
#include "core/math/ColorEx.h"
#include "platform/base/log.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/transform.h"
#include "render/RenderSingleton.h"
#include "render/post/PostEffectProxy.h"
#include "render/post/PostEffectSingleton.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

CamBlendSkyBoxData::CamBlendSkyBoxData()
    : SceneDataBlock(SceneDBType3D::s_CameraData, "摄像机配置", {.first = 1, .last = 2, .old = 2}) {}

void CamBlendSkyBoxData::Layout(BlockIO& io, int32_t version) {
  // The order here is that of the file, not of the declarations: the far plane comes before the
  // near one.
  io(m_fFov, m_fFar, m_fNear, m_nCullingMask, m_fBlurSepred, m_fUseAlphaMask, m_fBloomIntensity, m_fBloomThreshhold,
     m_nBlurInterations, m_bBlendMode, m_colBGColor, m_distanceFog, m_excludeFarPixels, m_height, m_heightDensity,
     m_heightFog, m_useRadialDistance, m_startDistance, m_bUseOrtho, m_fOrthoSize, m_angle, m_pos);
  if (version >= 2) io(m_allowHDR, m_allowMSAA);
}

void CamBlendSkyBoxData::Apply() const {
  Camera* camera = RenderSingleton::Inst()->GetMainCamera();
  // Without a main camera the defaults in RenderConfig stay as they were, too.
  if (!camera) return;
  // Comes before the new values are set, while UpdateMainCameraPos waits until camera and defaults
  // both have them.
  RenderSingleton::Inst()->EndCameraMoves();
  RenderConfig::s_nearClipPlane = camera->nearPlane = m_fNear;
  RenderConfig::s_farClipPlane = camera->farPlane = m_fFar;
  RenderConfig::s_fieldOfView = camera->fieldOfView = m_fFov;
  camera->orthographic = m_bUseOrtho;
  camera->orthographicSize = m_fOrthoSize;
  camera->background = ColorEx::VectorToColor(ColorEx::ToVector(m_colBGColor));
  camera->hdr = true;
  camera->msaa = m_allowMSAA;
  camera->transform().setEuler(m_angle);
  camera->transform().setPosition(m_pos);
  // While the camera is away, the default distance keeps its earlier value.
  if (!RenderSingleton::Inst()->IsCameraAway())
    RenderConfig::s_fDefaultCameraDis = RenderConfig::CameraHeight - RenderSingleton::Inst()->GetCameraRise();
  RenderConfig::s_fDefaultCameraLookAngle = RenderConfig::CameraLookAngle = m_angle.x;
  // The turn changes its sign: a stored angle of 30 about y gives a rotation of -30.
  RenderConfig::s_fDefaultCameraRotate = RenderConfig::CameraRotateAngle = -m_angle.y;
  RenderSingleton::Inst()->UpdateMainCameraPos();
  RenderSingleton::Inst()->mapSetsCamera();
}

RenderSettingData::RenderSettingData() : SceneDataBlock(SceneDBType3D::s_RenderSetting, "渲染设置数据", {.old = 1}) {}

void RenderSettingData::Layout(BlockIO& io, int32_t) {
  io(m_nLightingmappingIndex);
  // Each packed colour takes four bytes instead of sixteen, so a channel comes back only to the
  // nearest steps of a byte.
  io.packed(m_SkyColor);
  io(m_fAmbIntensity, m_AmbientMode, m_fogMode);
  io.packed(m_EqColor);
  io.packed(m_GRoundColor);
  io(m_bFog);
  io.packed(m_FogColor);
  io(m_fFogDensity, m_fFogBegin, m_fFogEnd);
}

void RenderSettingData::Apply() const {
  RenderSettings& settings = renderSettings();
  settings.fog = m_bFog;
  settings.fogMode = FogMode(m_fogMode);
  settings.fogColor = m_FogColor;
  settings.fogDensity = m_fFogDensity;
  settings.fogStart = m_fFogBegin;
  settings.fogEnd = m_fFogEnd;
  settings.ambientMode = AmbientMode(m_AmbientMode);
  settings.ambientSky = m_SkyColor;
  settings.ambientEquator = m_EqColor;
  settings.ambientGround = m_GRoundColor;
  settings.ambientIntensity = m_fAmbIntensity;
}

SkyboxDataBlock::SkyboxDataBlock()
    : SceneDataBlock(SceneDBType3D::s_Skybox, "天空盒配置", {.first = 1, .last = 2, .old = 1}) {}

void SkyboxDataBlock::Layout(BlockIO& io, int32_t version) {
  // A version 1 block has no resource number: the error is logged, m_matID stays as it was, and
  // the name and clear flag are still read.
  version >= 2 ? io(m_matID) : LDebug::Error("场景数据包太旧 请重新导出场景");
  io(m_mat, m_clearFlag);
}

void PostEffectPackage::Layout(BlockIO& io) {
  io(m_worldType, m_effectType);
  // The least a pair takes is 6 bytes: 2 for the length of the key and 4 for the value.
  io.list(m_data, 6, [&](PostEffectValuePair& pair) { io(pair.m_key, pair.m_value); });
}

void PostEffectPackage::ApplySetting() const {
  for (const PostEffectValuePair& pair : m_data)
    PostEffectProxy::SetPostEffect(m_worldType, m_effectType, pair.m_key, pair.m_value);
}

PostEffectBlock::PostEffectBlock() : SceneDataBlock(SceneDBType3D::s_PostEffect, "后期效果数据配置", {}) {}
void PostEffectBlock::Layout(BlockIO& io, int32_t) { io.list(m_list, 12); }

void PostEffectBlock::ApplyPostEffectSetting() const {
  PostEffectSingleton* const post = PostEffectSingleton::Inst();
  // The flag is up just while the map's own values are being set. Exceptions are caught inside the
  // loop, so one bad package neither stops the next ones nor leaves the flag up.
  if (post) post->m_mapSets = true;
  for (const PostEffectPackage& package : m_list) try {
      package.ApplySetting();
    } catch (const std::exception& e) {
      logException("a post effect of the map", e);  // the map does without it
    }
  if (post) post->m_mapSets = false;
}

}  // namespace client
