#include "core/config/RenderConfig.h"

#include <algorithm>
#include <cmath>

#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "platform/app/screen.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/object/transform.h"

namespace client {

bool RenderConfig::IsSizeChanged() { return screenWidth() != Width || screenHeight() != Height; }

void RenderConfig::OnSize(float w, float h) {
  Width = std::max(truncate(w), 0);
  Height = std::max(truncate(h), 0);
  AspectRatio = Height == 0 ? 0 : Width / Height;
  WidthMorePow2 = MathEx::GetMore2PowNumber(Width);
  HeightMorePow2 = MathEx::GetMore2PowNumber(Height);

  WidthPixel = OrgWidthPixel * VPScale;
  HeightPixel = OrgHeightPixel * VPScale;
  MapWidthPixel = OrgMapWidthPixel * VPMapScale;
  MapHeightPixel = OrgMapHeightPixel * VPMapScale;
  ValildVisibleWidth = float(Width) / WidthPixel;
  ValildVisibleHeight = float(Height) / HeightPixel;
  ValildVisibleWidthtScale = ValildVisibleHeightScale = 1;
  if (GlobalConfig::Is25DGame()) {
    ValildVisibleWidthtScale = std::cos(CameraLookAngle * kDegreesToRadians) * (MapWidthPixel / WidthPixel);
    ValildVisibleHeightScale = std::tan((90 - CameraLookAngle) * kDegreesToRadians) * (MapHeightPixel / HeightPixel);
  }
}

std::string RenderConfig::StatgeSizeString() { return toText(Width) + "_" + toText(Height); }

void RenderConfig::Pos2TrueWorld(Vec3& v) {
  v.x *= ValildVisibleWidthtScale;
  (GlobalConfig::Is2DGame() ? v.y : v.z) *= ValildVisibleHeightScale;
}

void RenderConfig::Pos2MapWorld(Vec3& v) {
  v.x /= ValildVisibleWidthtScale;
  v.z /= ValildVisibleHeightScale;
}

void RenderConfig::SetCameraLookAt(Transform& cam, Vec3 lookAt, float fDistance, float fPitchAngle, float fYawAngle) {
  const Vec3 offset =
      quatFromAxis(fYawAngle, {0, 1, 0}) * (quatFromAxis(fPitchAngle, {0, 0, 1}) * Vec3(fDistance, 0, 0));
  cam.setPosition(lookAt + offset);
  cam.lookAt(lookAt);
}

void RenderConfig::describe(ClassOf<RenderConfig>& c) {
  c.name("RenderConfig");
  FOR_SCRIPTS(Width, Height, VPScale, VPMapScale, Near, Far, FOV, UseOrtho, LookPosHeightOffset, CameraHeight,
              CameraLookAngle, CameraRotateAngle, DefaultCameraOrthoSize, s_fDefaultCameraDis,
              s_fDefaultCameraLookAngle, s_fDefaultCameraRotate, BackGroundColor, s_bUseShadowMap, s_bShadowMap,
              s_nShadowType, s_lightDir, s_nArrTexId);
  c.fn("StatgeSizeString", &StatgeSizeString).fn("TextureID2ID", &TextureID2ID);
  FOR_SCRIPTS(HalfWidth, HalfHeigth, WidthMorePow2, HeightMorePow2, AspectRatio, OrgWidthPixel, OrgHeightPixel,
              OrgMapWidthPixel, OrgMapHeightPixel, WidthPixel, HeightPixel, MapWidthPixel, MapHeightPixel,
              ValildVisibleWidth, ValildVisibleHeight, ValildVisibleWidthtScale, ValildVisibleHeightScale, OuputSmooth,
              UseRadarCull, s_nearClipPlane, s_farClipPlane, s_fieldOfView, RenderFrame, s_vLightDir, s_bUsePSSM,
              s_PSSMNum, s_shadowCamHeight, s_shadowFar, s_centerLength, s_shadowTexWidth, s_shadowTexHeight,
              s_shadowAspect, s_shadowHeight, s_shadowWidth, s_shadowMapLength, s_shadowTextureWidthPixel,
              s_shadowTextureHeightPixel, s_vTimes, s_vConstVary, s_vAlphaAndTex1SizeVary, s_vCameraPos,
              s_vAmbientcolor, s_vSpecularcolor, s_vLightDirectioncolor, s_vFogColor, s_nColorId, s_nEffectSymbol,
              s_nStart, s_nEnd, s_OldZWriteLock, s_ZWriteLock, s_ColorWriteLock, s_RenderStateLock,
              s_bUseMainCameraTarget, CurScaleMode, Align, UVTRANSFORM, TIME, EXRCONSTVARY_MAXNUM, s_MaxPreVertexJoint,
              s_TextureMemeroyLimit, s_VertexMemeroyLimit, s_IndexMemeroyLimit, s_ShaderMemeroyLimit, s_MaxShaderOpcode,
              s_MaxOnePassDrawTriNums, s_EffectFaceNumsLimit, s_EffectParticleEmitterLimit,
              s_EffectParticleSingleNumsLimit, s_EffectParticleModelNumsLimit, s_EffectParticleModelFaceNumsLimit,
              s_EffectMeshEmitterLimit, s_EffectMeshFaceNumsLimit, s_EffectMeshMatNumsLimit, IsSizeChanged, OnSize,
              SetCameraLookAt);
  c.fn("Pos2TrueWorld", +[](Vec3 v) { return Pos2TrueWorld(v), v; });
  c.fn("Pos2MapWorld", +[](Vec3 v) { return Pos2MapWorld(v), v; });

  // Only scripts know these.
  for (const char* name : {"UVTRANSFORM1", "UVTRANSFORM2"}) c.open(name, +[] { return std::string(UVTRANSFORM); });
  c.open("s_MaterialType", +[] { return 33; }).open("s_dd22", +[] { return 225; });
}

}  // namespace client
