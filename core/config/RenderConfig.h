// RenderConfig: the screen's size and what follows from it, and the defaults of cameras and shadows. Main thread only.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
template <class T>
class ClassOf;
class Transform;
}  // namespace platform

namespace client {

struct RenderConfig {
  // --- The screen

  // Pixels, set by OnSize.
  static inline int32_t Width = 1280, Height = 640;
  static inline int32_t HalfWidth = 640, HalfHeigth = 320;            // of the size at the start
  static inline int32_t WidthMorePow2 = 2048, HeightMorePow2 = 1024;  // the next power of two
  static inline int32_t AspectRatio = 2;                              // in whole numbers

  // The screen has another size than the last OnSize told.
  static bool IsSizeChanged();
  static void OnSize(float w, float h);
  // "1280_640".
  static std::string StatgeSizeString();

  // --- Pixels and world units

  static inline float VPScale = 1, VPMapScale = 1;
  // Pixels per world unit, as configured and multiplied by these scales.
  static inline float OrgWidthPixel = 64, OrgHeightPixel = 64, OrgMapWidthPixel = 64, OrgMapHeightPixel = 64;
  static inline float WidthPixel = 64, HeightPixel = 64, MapWidthPixel = 64, MapHeightPixel = 64;
  // The visible part of the world.
  static inline float ValildVisibleWidth = 20, ValildVisibleHeight = 10;
  // From the map to the world as the slanted camera of 2.5D games sees it; 1 in all other games.
  static inline float ValildVisibleWidthtScale = 1, ValildVisibleHeightScale = 1;
  static void Pos2TrueWorld(Vec3& v);
  static void Pos2MapWorld(Vec3& v);

  // --- Cameras

  static inline float Near = 0.1f, Far = 250, FOV = 10;
  static inline bool UseOrtho = false, OuputSmooth = false, UseRadarCull = false;
  static inline float LookPosHeightOffset = 0;
  static inline float CameraHeight = 15;
  static inline float CameraLookAngle = 45, CameraRotateAngle = 0;  // degrees
  static inline float DefaultCameraOrthoSize = 5;
  static inline float s_fDefaultCameraDis = -1;  // below 0: none
  static inline float s_fDefaultCameraLookAngle = 0, s_fDefaultCameraRotate = 0;
  static inline float s_nearClipPlane = 0, s_farClipPlane = 0, s_fieldOfView = 0;
  static inline uint32_t BackGroundColor = 0xff808080;  // alpha in the top byte
  static inline int32_t RenderFrame = 0;

  // Places the camera at that distance from the point, raised by the pitch and turned by the yaw (degrees), and lets it
  // look there.
  static void SetCameraLookAt(Transform& cam, Vec3 lookAt, float fDistance, float fPitchAngle, float fYawAngle);

  // --- Shadows

  static inline bool s_bUseShadowMap = false, s_bShadowMap = false;
  static inline int32_t s_nShadowType = 0;  // follows the quality level
  static inline Vec4 s_vLightDir;
  static inline Vec3 s_lightDir;
  static inline bool s_bUsePSSM = false;
  static inline int32_t s_PSSMNum = 3;
  static inline float s_shadowCamHeight = 32, s_shadowFar = 200, s_centerLength = 100;
  static inline int32_t s_shadowTexWidth = 32, s_shadowTexHeight = 32;
  static inline float s_shadowAspect = 1, s_shadowHeight = 32, s_shadowWidth = 32;
  static inline float s_shadowMapLength = 109.7634f;  // of the box that these three span
  static inline int32_t s_shadowTextureWidthPixel = 4096, s_shadowTextureHeightPixel = 4096;

  // --- Shader and render state

  static inline Vec4 s_vTimes, s_vConstVary, s_vAlphaAndTex1SizeVary, s_vCameraPos;
  static inline Vec4 s_vAmbientcolor, s_vSpecularcolor, s_vLightDirectioncolor, s_vFogColor;
  // The ids of the shader properties of texture slots 0..3; -1 for any other slot.
  static inline std::array<int32_t, 4> s_nArrTexId{};
  static int32_t TextureID2ID(int32_t nId) { return nId >= 0 && nId < 4 ? s_nArrTexId[size_t(nId)] : -1; }
  static inline int32_t s_nColorId = -1, s_nEffectSymbol = -1;
  static inline int32_t s_nStart = 0, s_nEnd = 300;
  static inline bool s_OldZWriteLock = true, s_ZWriteLock = false, s_ColorWriteLock = false, s_RenderStateLock = false;
  static inline bool s_bUseMainCameraTarget = false;

  // --- Constants

  static constexpr std::string_view CurScaleMode = "noScale", Align = "TOP_LEFT";
  static constexpr std::string_view UVTRANSFORM = "TRANSFORM_TEX", TIME = "_TIME";
  static constexpr int32_t EXRCONSTVARY_MAXNUM = 15;

  // What effects and models may cost.
  static constexpr int32_t s_MaxPreVertexJoint = 2;
  static constexpr int32_t s_TextureMemeroyLimit = 346030080, s_VertexMemeroyLimit = 268435456;
  static constexpr int32_t s_IndexMemeroyLimit = 134217728, s_ShaderMemeroyLimit = 16777216;
  static constexpr int32_t s_MaxShaderOpcode = 200, s_MaxOnePassDrawTriNums = 32768;
  static constexpr int32_t s_EffectFaceNumsLimit = 4000;
  static constexpr int32_t s_EffectParticleEmitterLimit = 8, s_EffectParticleSingleNumsLimit = 64;
  static constexpr int32_t s_EffectParticleModelNumsLimit = 2, s_EffectParticleModelFaceNumsLimit = 500;
  static constexpr int32_t s_EffectMeshEmitterLimit = 32, s_EffectMeshFaceNumsLimit = 1000;
  static constexpr int32_t s_EffectMeshMatNumsLimit = 4;

  static void describe(ClassOf<RenderConfig>& c);
};

}  // namespace client
