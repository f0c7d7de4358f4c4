/*
 * Applies a scene file's lamps and sky to the engine. The constructor sets up lamps that belong to
 * LightSingleton and asks for the sky's material, Update puts that into the render settings when
 * it has come, and the destructor takes both back. The lamps are borrowed, so they are only
 * switched on and off here.
 */
#include "scene/lights/SceneLighting.h"

#include "core/config/GlobalConfig.h"
#include "core/math/ColorEx.h"
#include "graphics/LightSingleton.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/transform.h"
#include "render/RenderSingleton.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/SceneCfg3D.h"

namespace client {

static void switchOn(Light& light, LightType type, const LightData& data) {
  light.type = type;
  light.color = ColorEx::VectorToColor(ColorEx::ToVector(data.m_Color));
  light.intensity = data.m_fIntensity;
  light.mask = uint32_t(data.m_uCullMask);
  // Last, so that the lamp shines only with its new values.
  light.object().setActive(true);
}

static void _AddDirLight(const DirectionLightData& data, Light* light) {
  if (!data.IsRead() || !light) return;
  light->transform().setEuler(data.m_vRot);
  switchOn(*light, LightType::Directional, data);
}

SceneLighting::SceneLighting(const SceneCfg3D& file) : m_file(file) {
  if (LightSingleton::Inst()) _AddLights();
  _UseSkybox();
}

SceneLighting::~SceneLighting() {
  // Another scene may have put up its own sky by now; that one stays.
  if (m_sky.material() == renderSettings().skybox.get()) renderSettings().skybox = nullptr;
  LightSingleton* lights = LightSingleton::Inst();
  if (!lights) return;
  for (int32_t i = 0; i < m_nPointLightNum; ++i) lights->ActivePointLight(i, false);
  for (const auto& [data, light] : {std::pair(m_file.m_directionLight, lights->GetModelDLight()),
                                    std::pair(m_file.m_directionLightScene, lights->GetSceneDLight())})
    if (light && data->IsRead()) light->object().setActive(false);
}

void SceneLighting::_AddLights() {
  const LightSingleton& lights = *LightSingleton::Inst();
  if (GlobalConfig::UseDevelop())
    for (const PointLightData& data : m_file.m_pointLightDataSet->m_vLights) {
      // Lamps are taken from 0 upwards: three rows use 0, 1 and 2, and the destructor switches off
      // just as many.
      Light& light = *lights.GetPointLight(m_nPointLightNum++);
      light.range = data.m_fRance;
      light.bounceIntensity = 0;
      light.transform().setPosition(data.m_vPos);
      switchOn(light, LightType::Point, data);
    }
  _AddDirLight(*m_file.m_directionLight, lights.GetModelDLight());
  _AddDirLight(*m_file.m_directionLightScene, lights.GetSceneDLight());
}

void SceneLighting::_UseSkybox() {
  const SkyboxDataBlock& sky = *m_file.m_skyboxData;
  if (Camera* camera = RenderSingleton::Inst()->GetMainCamera()) camera->clearMode = ClearMode(sky.m_clearFlag);
  // For the default sky the render settings stay untouched. For s_None m_sky stays empty, which
  // counts as over, so the Update below removes the skybox at once.
  if (sky.m_mat == SkyboxDataBlock::s_DefaultSkyMat) return;
  if (sky.m_mat != SkyboxDataBlock::s_None) m_sky = HeldResource(sky.m_matID);
  m_skyWaits = true;
  Update();
}

void SceneLighting::Update() {
  if (!m_skyWaits || !m_sky.over()) return;
  // A failed load is over but still awaited. The flag then stays set, and each frame looks again
  // whether the material has come after all.
  m_skyWaits = m_sky.awaited();
  renderSettings().skybox = m_sky.material();
}

}  // namespace client
