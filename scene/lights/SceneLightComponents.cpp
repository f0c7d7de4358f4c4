/*
 * Connects lights, the models they shine on, and merged meshes with the materials that show them.
 * SceneLightInfo publishes its light as a record in SCENE_LIGHT_GLOBAL_DATA and withdraws it when
 * it is disabled or hidden. SceneLightChecker prepares a model at its start and then tells its
 * inner checker each update where the model is. SceneCombinedObjectColorSet passes its stored
 * colours to the material of a merged mesh, and the checker triggers that during its own start.
 */
#include "scene/lights/SceneLightComponents.h"

#include <cmath>

#include "components/GameObjectOption.h"
#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "platform/base/math.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/find.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// The light

void SceneLightInfo::describe(ClassOf<SceneLightInfo>& c) {
  using C = SceneLightInfo;
  c.name("Varnel.CommonSystem.Proxy.Component.SceneLightInfo").base<KerrowBehaviour>();
  c.open("UseTransformPosition", &C::UseTransformPosition).open("WorldPosition", &C::WorldPosition);
  c.open("UseMaterialColor", &C::UseMaterialColor).open("LightColor", &C::LightColor);
  c.open("LightRange", &C::LightRange).open("LightIntensity", &C::LightIntensity);
  FOR_SCRIPTS(MinRange, s_tag);
}

// Without the engine, each active node whose name contains s_tag gets a checker; findOrAdd keeps a
// second light from adding another. The light's own material is remembered only if it has a
// _Color, so _UpdateLightData can read its colour without asking again.
void SceneLightInfo::onStarted() {
  // Without the engine no map tells the models of the scene, which are known by their names.
  if (!GlobalConfig::s_EngineInited)
    for (Transform* node : findActiveComponents<Transform>())
      if (node->name().find(SceneLightInfo::s_tag) != std::string::npos) node->object().findOrAdd<SceneLightChecker>();
  const Renderer* renderer = object().get<Renderer>();
  if (Material* material = renderer ? renderer->sharedMaterial() : nullptr; material && material->hasProperty("_Color"))
    m_selfMat = material;
  _UpdateLightData();
}

void SceneLightInfo::_UpdateLightData() {
  // A hidden model withdraws its light just as a disabled one does. The next call after it is
  // shown again registers a new record.
  if (const auto* whole = object().getInParent<GameObjectOption>(true); whole && !whole->visible()) return onDisabled();
  // Below MinRange nothing is registered or changed.
  if (LightRange < MinRange) return;
  if (m_selfMat && UseMaterialColor) LightColor = m_selfMat->color();
  if (UseTransformPosition) WorldPosition = transform().position();
  // Registered once; later calls write into the same record, so the light isn't added again.
  if (!m_ldata) SCENE_LIGHT_GLOBAL_DATA::SetData(m_ldata = std::make_shared<SCENE_LIGHT_DATA>());
  m_ldata->_worldPos = WorldPosition;
  m_ldata->_pos = {WorldPosition, LightRange};
  // The intensity goes into the alpha only: an alpha of 0.5 at intensity 3 is sent as 1.5, and the
  // colour itself stays as it is.
  m_ldata->_color = {LightColor.r, LightColor.g, LightColor.b, LightColor.a * LightIntensity};
}

void SceneLightInfo::onDisabled() {
  // Makes a second call harmless, which happens when a light that is already hidden gets disabled.
  // The record is emptied before it is removed, so whoever still holds it sees no light.
  if (!m_ldata) return;
  *m_ldata = {};
  SCENE_LIGHT_GLOBAL_DATA::RemoveData(std::exchange(m_ldata, nullptr));
}

// What it shines on

void SceneLightChecker::describe(ClassOf<SceneLightChecker>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.SceneLightChecker").base<KerrowBehaviour>();
  c.open("Radius", &SceneLightChecker::Radius);
  FOR_SCRIPTS(GetVisibleBound);
  // Both signs belong to SceneLightInnerChecker but are opened under this class.
  openMember<&SceneLightInnerChecker::s_strSceneLightSign>(c, "s_strSceneLightSign");
  openMember<&SceneLightInnerChecker::s_strMergeSceneLightSign>(c, "s_strMergeSceneLightSign");
}

// A renderer on the object itself wins, and those below it are then not counted. With none at all
// the result has a -1 in x, which no real box has, so it can be told from a tiny model.
Bounds SceneLightChecker::GetVisibleBound(const SceneObject& gobj) {
  if (const Renderer* own = gobj.get<Renderer>()) return own->bounds();
  const std::vector<Renderer*> below = gobj.getAllInChildren<Renderer>();
  return below.empty() ? Bounds{{}, {-1, 0, 0}} : SceneLightInnerChecker::BoundsOf(below);
}

void SceneLightChecker::onStarted() {
  SCENE_LIGHT_GLOBAL_DATA::Init();
  m_checker.StartWithDevelop(object());
  // Follows the checker's start, so the colours go to the material the renderer has after it.
  if (auto* colors = object().get<SceneCombinedObjectColorSet>()) colors->UpdateMatData();
  // It comes back with these shaders when it has faded, and when it is used again.
  if (const auto* whole = object().getInParent<GameObjectOption>(true))
    whole->EachNode([](GAMEOBJECTOPTIONS& node) {
      // Takes over only shaders whose name begins with the scene light sign; a node with another
      // one keeps the shaders it remembered.
      const Material* material = node._shareMtrl();
      if (material && material->shader().name().starts_with(SceneLightInnerChecker::s_strSceneLightSign))
        node._originShader = node._lastshader = &material->shader();
    });
  // Measured once. The offset is added to the position at each update, so the model may move, but
  // a later change of its size isn't followed.
  const Bounds bounds = GetVisibleBound(object());
  m_offset = bounds.center - transform().position();
  // The height is left out, as this is a circle on the ground: extents of 3 and 4 give a radius of
  // 5.
  m_radius = std::hypot(bounds.extents.x, bounds.extents.z);
}

void SceneLightChecker::onUpdate() {
  // Set before the checker's update, so it works with the place of this frame.
  m_checker.m_pos = transform().position() + m_offset;
  m_checker.Update();
}

// Merged meshes

void SceneCombinedObjectColorSet::describe(ClassOf<SceneCombinedObjectColorSet>& c) {
  using C = SceneCombinedObjectColorSet;
  c.name("Varnel.CommonSystem.Proxy.Component.SceneCombinedObjectColorSet").base<KerrowBehaviour>();
  c.open("m_nShaderType", &C::m_nShaderType).open("m_arrColor", &C::m_arrColor);
  c.open("m_arrShadowColor", &C::m_arrShadowColor).open("m_arrRotX", &C::m_arrRotX);
  c.open("m_arrShadowIntensity", &C::m_arrShadowIntensity).open("m_arrAmbientIntensity", &C::m_arrAmbientIntensity);
  c.open("m_mainUvOffset", &C::m_mainUvOffset).open("m_secondUvOffset", &C::m_secondUvOffset);
  FOR_SCRIPTS(UpdateMatData);
}

// Takes the arrays as arguments instead of reading the fields, so it can also serve arrays kept
// elsewhere.
void SceneCombinedObjectColorSet::SetTones(Material& material, std::span<const Vec4> light,
                                           std::span<const Vec4> shadow, std::span<const Vec4> rotX,
                                           std::span<const float> shadowIntensity,
                                           std::span<const float> ambientIntensity) {
  material.values.setVectorArray(propertyId("_lightingColorArr"), light);
  material.values.setVectorArray(propertyId("_shadowColorArr"), shadow);
  material.values.setVectorArray(propertyId("_rotXArr"), rotX);
  material.values.setFloatArray(propertyId("_shadowColorIntensityArr"), shadowIntensity);
  material.values.setFloatArray(propertyId("_ambientColorIntensityArr"), ambientIntensity);
}

// The shader type decides what is sent: 2 and 3 get m_arrColor as _ArrColor, 5 and 6 get the same
// field as the lighting colours next to the shadow tones, and 4 gets only the two UV vectors.
// Other types change nothing. It writes to the shared material, so whatever else shows that
// material changes too.
void SceneCombinedObjectColorSet::UpdateMatData() {
  const Renderer* renderer = object().get<Renderer>();
  Material* material = renderer ? renderer->sharedMaterial() : nullptr;
  if (!material) return;
  if ((m_nShaderType == 2 || m_nShaderType == 3) && !m_arrColor.empty())
    material->values.setVectorArray(propertyId("_ArrColor"), m_arrColor);
  if ((m_nShaderType == 5 || m_nShaderType == 6) && !m_arrShadowColor.empty())
    SetTones(*material, m_arrColor, m_arrShadowColor, m_arrRotX, m_arrShadowIntensity, m_arrAmbientIntensity);
  if (m_nShaderType == 4) {
    material->setVector("_MainTex_ST", m_mainUvOffset);
    material->setVector("_Texture2_ST", m_secondUvOffset);
  }
}

}  // namespace client
