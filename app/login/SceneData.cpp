/*
 * Copies thirteen settings between this component's saved fields and the world's render settings.
 * Applying, comparing and reading back share one list of pairs, so they agree on what belongs to a
 * scene. OriginLoader applies them once the scene is there.
 */
#include "app/login/SceneData.h"

#include "platform/registry/registry.h"

namespace client {

// pair gets the component's field first and the world's setting second, both by reference. Another
// setting needs a line here and a save in describe; without the save, ApplyData would write the
// field's default over the world's value.
template <class F>
void SceneData::eachSetting(F pair) {
  RenderSettings& s = renderSettings();
  pair(_skybox, s.skybox);
  pair(_cubeMap, s.reflection);
  pair(_fog, s.fog);
  pair(_ambientColor, s.ambientSky);
  pair(_ambientEquatorColor, s.ambientEquator);
  pair(_ambientGroundColor, s.ambientGround);
  pair(_ambientIntensity, s.ambientIntensity);
  pair(_fogColor, s.fogColor);
  pair(_fogDensity, s.fogDensity);
  pair(_fogEndDistance, s.fogEnd);
  pair(_fogStartDistance, s.fogStart);
  pair(_fogMode, s.fogMode);
  pair(_ambientMode, s.ambientMode);
}

void SceneData::ApplyData() {
  eachSetting([](const auto& own, auto& setting) { setting = own; });
}

bool SceneData::IsApplied() {
  bool all = true;
  // One difference is enough: if something changed fogEnd from 300 to 200 meanwhile, the result is
  // false and OriginLoader leaves the settings as they are.
  eachSetting([&all](const auto& own, const auto& setting) { all = all && own == setting; });
  return all;
}

void SceneData::SerilizeData() {
  eachSetting([](auto& own, const auto& setting) { own = setting; });
}

void SceneData::describe(ClassOf<SceneData>& c) {
  using S = SceneData;
  c.name("SceneData").base<Component>();
  c.save("_skybox", &S::_skybox).save("_cubeMap", &S::_cubeMap).save("_fog", &S::_fog);
  c.save("_ambientColor", &S::_ambientColor).save("_ambientEquatorColor", &S::_ambientEquatorColor);
  c.save("_ambientGroundColor", &S::_ambientGroundColor).save("_ambientIntensity", &S::_ambientIntensity);
  c.save("_fogColor", &S::_fogColor).save("_fogDensity", &S::_fogDensity);
  c.save("_fogEndDistance", &S::_fogEndDistance).save("_fogStartDistance", &S::_fogStartDistance);
  c.save("_fogMode", &S::_fogMode).save("_ambientMode", &S::_ambientMode);
  c.msg("ApplyData", &S::ApplyData).msg("SerilizeData", &S::SerilizeData);
}

}  // namespace client
