/*
 * Keeps the fog's material in step with the fields and draws the image through it. Init stores the
 * setup and the look, then MakeMaterial sends keywords, textures and values. After that SetParams,
 * UpdateAreaTex and UpdateParam send only what they concern, and do no more than store while there
 * is no material. Filter adds the rays of the camera's view to each picture. Until Init, and again
 * after Clear, filtersImage says no.
 */
#include "render/post/MapMask.h"

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void MapMask::describe(ClassOf<MapMask>& c) {
  c.name("MapMask").base<PostEffectsBase>();
// The opened name is made from the field's own, so renaming a field also renames it for scripts
// and animations.
#define F(field) open(#field, &MapMask::field)
  c.F(texMapMask).F(texNoise).F(texCloud).F(texGroud);
  c.F(forColor).F(fogStart).F(fogEnd).F(fogDensity).F(colAttenuate).F(fogHeightCoe).F(fog12MixCoe).F(testEdgeCoe);
  c.F(fog1SpeedVal).F(fog1SpeedAngle).F(fog1ScaleX).F(fog1ScaleY).F(fog1Distortion);
  c.F(fog2SpeedVal).F(fog2SpeedAngle).F(fog2ScaleX).F(fog2ScaleY).F(fog2Distortion);
  c.F(fog1DistSpeedX).F(fog1DistSpeedY).F(fog2DistSpeedX).F(fog2DistSpeedY);
  c.F(CloudColor).F(cloud1Coe).F(cloud1SpeedVal).F(cloud1SpeedAngle).F(cloud1ScaleX).F(cloud1ScaleY);
  c.F(GroudColor).F(groudCoe).F(groudSpeedVal).F(groudSpeedAngle).F(groudScaleX).F(groudScaleY);
  c.F(vanishDuration).F(fogAttenCoe).F(terrainGroundAttenCoe).F(vanishAngleTimeScale);
  c.F(fog1VanishSpeedAngle).F(fog1VanishSpeedAngleWave).F(fog1VanishSpeedValBegin).F(fog1VanishSpeedCoe);
  c.F(fog2VanishSpeedAngle).F(fog2VanishSpeedAngleWave).F(fog2VanishSpeedValBegin).F(fog2VanishSpeedCoe);
  c.F(fog1SpeedTimeScale).F(fog2SpeedTimeScale);
  c.F(cameraDepthDelta).F(cameraAscentPercent).F(cameraAscentCoe).F(cameraDeclineCoe);
#undef F
  FOR_SCRIPTS(Clear, SetParams, UpdateAreaTex, UpdateParam, GetMaterial, cColorCoe);
}

void MapMask::Init(const Setup& setup, const TerrainAreaEffectParam& param) {
  m_bInited = true;
  mbSupportCustomDepthTex = setup.customDepth;
  m_bTransparentTerrain = setup.transparentTerrain;
  texMapMask = setup.area;
  texNoise = setup.noise;
  texCloud = setup.cloud;
  texGroud = setup.terrain;
  m_mapSize = setup.mapSize;
  m_ground = setup.ground;
  // Without a material this only stores the look, and MakeMaterial sends it. NeedsDepth also
  // answers by the setup stored above, so MakeMaterial comes last.
  SetParams(param);
  MakeMaterial();
}

void MapMask::onEnabled() {
  PostEffectsBase::onEnabled();
  // Fills the material again after a time switched off. Before Init there is no map to fill it
  // for.
  if (m_bInited) MakeMaterial();
}

void MapMask::MakeMaterial() {
  if (!CheckResources()) return;
  // A keyword that is not wanted is switched off expressly, because a material kept from an
  // earlier Init may still have it on.
  for (const auto& [keyword, on] :
       {std::pair{"UseCustomDepth", mbSupportCustomDepthTex}, {"TransparentTerrain", m_bTransparentTerrain}})
    on ? material().enableKeyword(keyword) : material().disableKeyword(keyword);
  // Neither side of the map may be 0. One of 512 by 256 units gives 1/512 and 1/256, which turn a
  // place on the map into 0 to 1.
  material().setVector("mapInfo", {1 / m_mapSize.x, 1 / m_mapSize.y, m_ground, 0});
  UpdateAllTexture();
  UpdateParam();
}

// Lets go of the textures and stops the drawing. Enabling it again does not bring the fog back;
// that takes a new Init.
void MapMask::Clear() {
  m_bInited = false;
  PostEffectsBase::onDisabled();
  texMapMask = texNoise = texCloud = texGroud = nullptr;
}

void MapMask::SetParams(const TerrainAreaEffectParam& param) {
  // Copies only the FogLook part of the parameters; the fields for the ground keep their values.
  static_cast<FogLook&>(*this) = param;
  fog1DistSpeedX = param.fog1DistSpeed;
  // One speed serves both axes, with opposite signs for the first fog: -0.02 gives -0.02 along x
  // and 0.02 along y. The second fog gets the same sign on both.
  fog1DistSpeedY = -param.fog1DistSpeed;
  fog2DistSpeedX = fog2DistSpeedY = param.fog2DistSpeed;
  UpdateParam();
}

void MapMask::UpdateAreaTex(Texture* tex) {
  texMapMask = tex;
  // Without a material the texture is only remembered, and MakeMaterial sends it later.
  if (HasMaterials()) UpdateAllTexture();
}

void MapMask::UpdateAllTexture() {
  material().setTexture("_Mask", texMapMask.get());
  material().setTexture("_NoiseTex", texNoise.get());
  material().setTexture("_CloudTex", texCloud.get());
  material().setTexture("_GroudTex", texGroud.get());
}

void MapMask::UpdateParam() {
  if (!HasMaterials()) return;
  // Turns a speed and an angle into a speed along each axis: 0.05 at 90 degrees becomes about (0,
  // 0.05).
  const auto drift = [](float speed, float degrees) {
    return speed * Vec2(std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees)));
  };
  // Keeps the pattern equally large on maps of any size: 16 repeats are meant for 256 units, so a
  // map 512 wide gets 32, and one repeat still covers 16 units.
  const auto tiling = [&](float x, float y) { return Vec2(x, y) * m_mapSize / kReference; };
  // Changes the field itself, so the fog never ends before it starts: a start of 1 and an end of
  // 0.5 leave both at 1.
  fogEnd = std::max(fogEnd, fogStart);

  Material& m = material();
  m.setFloat("_EdgeCoe", testEdgeCoe);
  m.setVector("_DistortionWeight", {fog1Distortion, fog2Distortion, 0, 0});
  m.setVector("_DistortionSpeed", {fog1DistSpeedX, fog1DistSpeedY, fog2DistSpeedX, fog2DistSpeedY});
  m.setColor("_FogColor", forColor);
  m.setVector("_Coe", {cloud1Coe, groudCoe, colAttenuate, fogDensity});
  m.setFloat("_FogStart", fogStart);
  m.setFloat("_FogEnd", fogEnd);
  m.setFloat("_FogNoiseCoe", fog12MixCoe);
  m.setFloat("_FogHeightCoe", fogHeightCoe);
  m.setVector("_FogNoiseSpeed", {drift(fog1SpeedVal, fog1SpeedAngle), drift(fog2SpeedVal, fog2SpeedAngle)});
  m.setVector("_FogNoiseScale", {tiling(fog1ScaleX, fog1ScaleY), tiling(fog2ScaleX, fog2ScaleY)});
  m.setColor("_CloudColor", CloudColor);
  m.setVector("_Cloud1", {drift(cloud1SpeedVal, cloud1SpeedAngle), tiling(cloud1ScaleX, cloud1ScaleY)});
  m.setColor("_GroudColor", GroudColor);
  m.setVector("_Groud", {drift(groudSpeedVal, groudSpeedAngle), tiling(groudScaleX, groudScaleY)});
}

// The rays through the corners of the view, as long as they must be to get one unit ahead.
void MapMask::UpdateCamere() {
  const Camera& camera = *object().get<Camera>();
  // The field of view is taken as the vertical one, and the aspect widens it: 60 degrees give
  // about 0.577 upwards and, at an aspect of 2, 1.155 sideways.
  const float half = std::tan(glm::radians(camera.fieldOfView) / 2);
  const Vec3 ahead = transform().forward(), top = transform().up() * half;
  const Vec3 right = transform().right() * half * camera.aspect();
  // The corners are bottom left, bottom right, top left and top right. Mat4 takes them as columns,
  // and the transposition below makes each a row. They are not normalized: a ray times a pixel's
  // depth along the view is the way from the camera to that point.
  const Mat4 rays(Vec4(ahead - top - right, 0), Vec4(ahead - top + right, 0), Vec4(ahead + top - right, 0),
                  Vec4(ahead + top + right, 0));
  material().setMatrix("_FrustumCornersRay", glm::transpose(rays));
}

void MapMask::Filter(RenderTexture& source, RenderTexture* destination) {
  // The camera may have moved or turned since the last picture, so the rays are worked out anew
  // before the blit.
  UpdateCamere();
  blit(&source, destination, &material());
}

}  // namespace client
