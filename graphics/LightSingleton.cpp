/*
 * Builds a small tree of sleeping lights once and afterwards only changes their values and
 * switches them on or off. The constructor makes three bare objects; InitSingleton ties them
 * together and fills them with lights, so it has to run before a light is asked for. Callers reach
 * a light by its index, and UnInitSingleton destroys the tree and empties the arrays.
 */
#include "graphics/LightSingleton.h"

#include "core/config/Enumerations.h"
#include "core/math/MathEx.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

LightSingleton::LightSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eLightingSingleton, eSingletonDeclare::eLightingSingleton),
      m_LightRoot(SceneObject::make("lightroot")),
      m_LightDRoot(SceneObject::make("dlightroot")),
      m_LightPRoot(SceneObject::make("plightroot")) {
  // Only the top object is marked; the other two are put under it in InitSingleton.
  m_LightRoot->keepAcrossScenes();
}

void LightSingleton::InitSingleton() {
  const auto putUnder = [](SceneObject& object, SceneObject& parent) {
    object.transform().setParent(&parent.transform(), Transform::Keep::Local);
  };
  const auto makeLight = [&](const std::string& name, SceneObject& root) -> Light* {
    SceneObject* object = SceneObject::make(name);
    // Switched off before the light is added, so that it doesn't shine before somebody asks for
    // it.
    object->setActive(false);
    putUnder(*object, root);
    return &object->add<Light>();
  };
  putUnder(*m_LightPRoot, *m_LightRoot);
  putUnder(*m_LightDRoot, *m_LightRoot);

  for (size_t i = 0; i < m_PLights.size(); ++i) {
    Light* light = makeLight("plight" + std::to_string(i), *m_LightPRoot);
    light->transform().setLocalPosition({-1000, 0, 0});
    light->type = LightType::Point;
    light->mask = 0;
    m_PLights[i] = light;
  }

  using enum eWorldType;
  // The row number is the index in m_DLights and thus the nIndex of SetUseCustomWorldDLight: 2 is
  // "smallworldlight". A new row needs a larger array, and the first two must stay in front for
  // GetModelDLight and GetSceneDLight.
  constexpr struct {
    const char* name;
    eWorldType world;
  } worlds[] = {{"modellight", eTrueWorld},
                {"scenelight", eTrueWorld},
                {"smallworldlight", eSmallPhotoWorld},
                {"normalworldlight", eNormalPhotoWorld},
                {"bigworldlight", eBigPhotoWorld},
                {"tipsworldlight", eTipsPhotoWorld},
                {"customworldlight", eCustomWorld0},
                {"cutsceneworldlight", eCutSceneWorld}};
  for (size_t i = 0; i < m_DLights.size(); ++i) {
    m_DLights[i] = makeLight(worlds[i].name, *m_LightDRoot);
    m_DLights[i]->mask = uint32_t(WorldMask::GetWorldCullMask(worlds[i].world));
  }
}

void LightSingleton::UnInitSingleton() {
  if (m_LightRoot) destroy(m_LightRoot);  // and all below it
  // The emptied references are what GetPointLight and SetUseCustomWorldDLight find afterwards, and
  // why their users test for null.
  m_LightRoot = m_LightDRoot = m_LightPRoot = nullptr;
  m_DLights = {};
  m_PLights = {};
}

void LightSingleton::SetUseCustomWorldDLight(int32_t nIndex, Vec3 vDir, const Color& col, float fInt,
                                             int32_t uWorldCullMask) {
  // The cast makes a negative index huge, so one comparison refuses both -1 and 8.
  if (size_t(nIndex) >= m_DLights.size() || !m_DLights[size_t(nIndex)]) return;
  Light& light = *m_DLights[size_t(nIndex)];
  light.type = LightType::Directional;
  light.color = col;
  light.intensity = fInt;
  // Replaces the mask that InitSingleton took from the table.
  light.mask = uint32_t(uWorldCullMask);
  light.transform().setForward(vDir);
  light.object().setActive(true);
}

Light* LightSingleton::GetPointLight(int32_t idx) const {
  return m_PLights[size_t(MathEx::ClampInt(idx, 0, kPointLights - 1))].get();
}

bool LightSingleton::ActivePointLight(int32_t idx, bool bActive) {
  if (Light* light = GetPointLight(idx)) light->object().setActive(bActive);  // at the engine's end they are gone
  return true;
}

bool LightSingleton::SetPointLightInfo(int32_t idx, Vec3 vPos, float fRange, float fInt, const Color& col) {
  // Unlike ActivePointLight, this doesn't clamp: 200 is refused here, but switches light 127
  // there. So a light is activated first and given its values second.
  if (size_t(idx) >= m_PLights.size()) return false;
  Light& light = *m_PLights[size_t(idx)];
  if (!light.object().active()) return false;
  light.transform().setLocalPosition(vPos);
  light.range = fRange;
  light.intensity = fInt;
  light.color = col;
  return true;
}

void LightSingleton::CloseAllPoints() {
  if (!Inst()) return;
  for (int32_t i = 0; i < kPointLights; ++i) Inst()->ActivePointLight(i, false);
}

}  // namespace client
