/*
 * Controls how a display looks: colour, shaders, material properties, after-images, shadow and a
 * light at its head. Much of it is passed on to features, which feature() makes on first use,
 * while findFeature only looks for them. What has to outlast a model is kept here, such as the
 * material properties, the flash level and the light. A new model gets the kept properties through
 * SetMaterialPropertys, and the light through placeHeadLight. Changes of materials must run inside
 * ChangeMaterials, so that outline, x-ray, colour and shadow stay in step with them.
 */
#include "objects/displays/DisplayLook.h"

#include "components/GameObjectOption.h"
#include "core/config/GlobalConfig.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "objects/equipment/EquipFlashFeature.h"
#include "objects/features/AfterImageFeature.h"
#include "objects/features/ColorfulFeature.h"
#include "objects/features/ShaderFeatures.h"
#include "objects/features/ShadowFeature.h"
#include "objects/features/VPFeature.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/BillBoardBehaviour.h"
#include "scene/lights/SceneLightComponents.h"

namespace client {

// Colour

void DisplayLook::SetColor(uint32_t color) { m_display.feature<ColorfulFeature>().SetColor(color); }
void DisplayLook::SetVecColor(float r, float g, float b) { m_display.feature<ColorfulFeature>().SetVecColor(r, g, b); }
void DisplayLook::ResetColor() { m_display.feature<ColorfulFeature>().ResetColor(); }
bool DisplayLook::SetVecColorScale(float rS, float gS, float bS, float aS) {
  return m_display.feature<ColorfulFeature>().SetVecColorScale(rS, gS, bS, aS);
}
// Even asking makes the colour feature where there is none, unlike the after-image getters below.
Vec4 DisplayLook::GetColorScale() const { return m_display.feature<ColorfulFeature>().GetColorScale(); }
void DisplayLook::UseDefaultColorScale() { m_display.feature<ColorfulFeature>().UseDefaultColorScale(); }

void DisplayLook::SetSelfFlashLevel(float val) {
  // A new level of its own also ends a lent one: with 0.8 lent, setting 0.5 shows 0.5 at once.
  m_flash = val;
  LendFlashLevel({});
}
void DisplayLook::LendFlashLevel(std::optional<float> val) {
  // The lent level goes over m_flash without changing it. With 0.2 of its own and 0.8 lent, 0.8 is
  // shown; lending nothing brings 0.2 back.
  m_lentFlash = val;
  showFlash();
}
void DisplayLook::showFlash() {
  const float val = m_lentFlash.value_or(m_flash);
  // Looked up once, at the first call; a later change of s_FlashLevel has no effect here.
  static const int32_t flash = propertyId(GlobalConfig::s_FlashLevel);
  // Level 0 is kept as a missing entry, so the next model is not given a flash property at all.
  mdicMaterialPropertys.erase(flash);
  if (val != 0) mdicMaterialPropertys.set(flash, val);  // the next model gets it, too
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetFlashLevel(val);
  if (auto* newThings = m_display.findFeature<EquipFlashFeature>()) newThings->Update(0, 0);  // they go on flashing
}
void DisplayLook::ForceSetAlpha(float fA) {
  DynamicObject* object = m_display._GetInnerObject();
  // Without a model nothing happens, and the alpha is not remembered for the next one.
  if (!object) return;
  // The outline is touched only for full alpha: at 1 it is put off, the alpha is set and the
  // outline is cast anew, while at 0.4 it is left as it is.
  auto* outline = fA >= 1 ? m_display.findFeature<OutlineFeature>() : nullptr;
  if (outline) outline->PutOff();  // it would put back the shaders of the faded one
  XRayFeature::Beneath(m_display, [&] { object->ForceSetAlpha(fA); });
  if (outline) outline->DoCastOutline();
}

// Shaders

void DisplayLook::SetGray(bool bGray) { m_display.feature<GrayFeature>().setCastGray(bGray); }
void DisplayLook::SetXRayView(bool boo) { m_display.feature<XRayFeature>().SetXRayView(boo); }
void DisplayLook::SetXRayColor(uint32_t uColor) { m_display.feature<XRayFeature>().SetXRayColor(uColor); }
void DisplayLook::SetCastDistortion(bool value) { m_display.feature<DistortionFeature>().setCastDistortion(value); }
void DisplayLook::ChangeToRTShader() {
  if (!m_display.bWillDestroy()) m_display.feature<RTFeature>();
}

// Call this only while the display has its model, as the inner object is used straight after the
// change. The order matters: the outline goes first, then the change, then colour and kept
// properties, which new materials do not have yet, and the shadow last.
void DisplayLook::ChangeMaterials(const std::function<void()>& change) {
  // An outline would put back the shaders that it has found.
  if (auto* outline = m_display.findFeature<OutlineFeature>()) outline->PutOff();
  XRayFeature::Beneath(m_display, [&] {
    change();
    m_display.m_dirty = true;
    m_display._GetInnerObject()->UpdateColor();
    SetMaterialPropertys();
  });
  RefreshShadow();
}

// SetProperty visits its value with these, so each type that a Property can hold needs a textOf;
// apply needs a branch for it as well.
static std::string textOf(Vec4 v) { return toText(v.x) + " " + toText(v.y) + " " + toText(v.z) + " " + toText(v.w); }
static std::string textOf(float v) { return toText(v); }

void DisplayLook::SetProperty(int32_t propertyID, const Property& val) {
  const bool isThere = m_display.IsInited();
  // Before the model is there, the first value of a property counts. After 0.5 for property 7, a
  // 0.9 for it is only logged, and the model begins with 0.5. Once the model is there, each call
  // replaces the value and shows at once.
  if (!isThere && !m_queued.insert(propertyID).second)
    return logInfo("重置设置属性 " + toText(propertyID) + " , " +
                   std::visit([](const auto& value) { return textOf(value); }, val));
  mdicMaterialPropertys.set(propertyID, val);
  if (isThere) apply(propertyID, val);
}

void DisplayLook::apply(int32_t propertyID, const Property& val) {
  GameObjectOption* option = m_display.option();
  // Without an option nothing is shown now, but SetProperty has stored the value already, so the
  // next SetMaterialPropertys brings it.
  if (!option) return;
  m_display.m_dirty = true;
  if (const float* number = std::get_if<float>(&val))
    option->SetPropertyValue(propertyID, *number);
  else
    option->SetPropertyVec(propertyID, std::get<Vec4>(val));
}

void DisplayLook::SetMaterialPropertys() {
  // Ends the waiting time: from here on the same properties can be queued again for a later model.
  m_queued.clear();
  for (const auto& [propertyID, val] : mdicMaterialPropertys) apply(propertyID, val);
}

bool DisplayLook::SetMaterialProperty(const std::string& nodeName, const std::string& propertyName, Vec4 vec) {
  DynamicObject* object = m_display._GetInnerObject();
  // Goes straight to the named node of this model and is not added to the kept properties, so it
  // has to be set again after a change of model.
  if (!object || !object->SetMaterialProperty(nodeName, propertyName, vec.x, vec.y, vec.z, vec.w)) return false;
  m_display.m_dirty = true;
  // Only a combined suit has to hear of the dye. The cast gives null for the other kind, and for a
  // display without equipment.
  if (auto* suit = dynamic_cast<CombineEquipFeature*>(m_display.findFeature<EquipFeature>())) suit->OnDyed();
  return true;
}

// After-images

bool DisplayLook::afterImageEnable() const {
  // Looks without making the feature, so a display that never had a trail answers with the
  // defaults: off, an opaque mid grey, and 0 for both times.
  const auto* trail = m_display.findFeature<AfterImageFeature>();
  return trail && trail->shown().m_enable;
}
Color DisplayLook::afterImageMixColor() const {
  const auto* trail = m_display.findFeature<AfterImageFeature>();
  return trail ? trail->shown().m_mixedColor : Color{0.5f, 0.5f, 0.5f, 1};
}
float DisplayLook::afterImageDuration() const {
  const auto* trail = m_display.findFeature<AfterImageFeature>();
  return trail ? trail->shown().m_duration : 0;
}
float DisplayLook::afterImageInterval() const {
  const auto* trail = m_display.findFeature<AfterImageFeature>();
  return trail ? trail->shown().m_interval : 0;
}

void DisplayLook::setAfterImageEnable(bool enable) {
  // Each of the four setters makes the feature if need be and writes a single field of its
  // settings, so they can be called in any order. The getters read shown() instead.
  m_display.feature<AfterImageFeature>().settings.m_enable = enable;
}
void DisplayLook::setAfterImageMixColor(const Color& color) {
  m_display.feature<AfterImageFeature>().settings.m_mixedColor = color;
}
void DisplayLook::setAfterImageDuration(float seconds) {
  m_display.feature<AfterImageFeature>().settings.m_duration = seconds;
}
void DisplayLook::setAfterImageInterval(float seconds) {
  m_display.feature<AfterImageFeature>().settings.m_interval = seconds;
}
void DisplayLook::ClearAfterImage() {
  if (auto* trail = m_display.findFeature<AfterImageFeature>()) trail->Clear();
}

// Shadow

bool DisplayLook::CastShadow() const { return m_display.objectInfo() && m_display.objectInfo()->m_bCastShadow; }
void DisplayLook::setCastShadow(bool value) {
  // Remembers the wish itself, apart from whether the display is shown at the moment.
  m_shadowOff = !value;
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetCastShadow(value);
  // The model gets the plain value, but the shadow feature also needs a display that is to be
  // shown: true on a hidden one gives SetShow(false).
  m_display.feature<ShadowFeature>().SetShow(value && m_display.visibility().IsNeedShow());
}

void DisplayLook::ApplyShadowSetting() {
  auto& shadow = m_display.feature<ShadowFeature>();
  // A hidden display gets its shadow disabled instead of the setting, so call this again once it
  // is shown.
  m_display.visibility().IsNeedShow() ? shadow.ApplySetting() : shadow.Disable();
}
void DisplayLook::SetQualityLevel(int32_t uNewLevel) {
  m_display.feature<ShadowFeature>().SetByQualityLevel(uNewLevel);
}
void DisplayLook::ForceSetShadowModel(int32_t state) { m_display.feature<ShadowFeature>().ForceSetShadowModel(state); }
void DisplayLook::SetFakeShadowSize(float fSize) { m_display.feature<ShadowFeature>().SetFakeShadowSize(fSize); }
void DisplayLook::SetPhotoShadowHeight(float fHeight) { m_display.feature<ShadowFeature>().SetShadowHeight(fHeight); }
Vec4 DisplayLook::GetShadowDirectionAndHeight() const {
  const auto* shadow = m_display.findFeature<ShadowFeature>();
  // A display without a shadow feature answers with the shared direction for panels, and none is
  // made for the question.
  return shadow ? shadow->GetShadowDirectionAndHeight() : ShadowFeature::s_panelShadowDirection.val;
}

// Light and camera

void DisplayLook::SetHeadLightData(Vec3 relativePos, const Color& color, float range, float intensity, bool bOpen) {
  // The member is emptied before the object is destroyed, so it never points to a light that is
  // gone.
  if (!bOpen) return destroy(std::exchange(headSceneLight, nullptr));
  if (!headSceneLight) {
    headSceneLight = SceneObject::make("HeadSceneLight");
    // Before the model is there, the light waits without a parent, and so switched off, until
    // placeHeadLight gets a model. A light that exists already keeps its parent and only takes the
    // new values.
    placeHeadLight(m_display.IsInited() ? m_display.node() : nullptr);
  }
  headSceneLight->transform().setLocalPosition(relativePos);
  auto& light = headSceneLight->findOrAdd<SceneLightInfo>();
  light.LightColor = color;
  light.LightRange = range;
  light.LightIntensity = intensity;
}

void DisplayLook::placeHeadLight(SceneObject* model) {
  if (!headSceneLight) return;
  // Keeps the local position, so the light sits at the same offset on the next model. Null takes
  // it off the old one, which lets it outlive that model. The switch comes after this because it
  // asks for the parent.
  headSceneLight->transform().setParent(model ? &model->transform() : nullptr, Transform::Keep::Local);
  SwitchHeadLight();
}

void DisplayLook::SwitchHeadLight() {
  if (headSceneLight)
    headSceneLight->setActive(headSceneLight->transform().parent() && m_display.visibility().GetDisPlayVisible());
}

void DisplayLook::copyHeadLightTo(DisplayLook& other) const {
  const SceneLightInfo* light = headSceneLight ? headSceneLight->get<SceneLightInfo>() : nullptr;
  // A copy without a light also puts out the one that the other display has, so both end up alike.
  if (!light) return other.SetHeadLightData({}, {}, 0, 0, false);
  other.SetHeadLightData(light->transform().localPosition(), light->LightColor, light->LightRange,
                         light->LightIntensity, true);
}

void DisplayLook::SetBillBoardCamera(Camera* cam) {
  // The camera is not remembered, so a call before the model is there has no effect, and a new
  // model needs another one.
  if (!cam || !m_display.IsInited()) return;
  const auto faceIt = [&](const SceneObject& node) {
    for (auto* billboard : node.getAllInChildren<BillBoardBehaviour>()) billboard->SetRenderCamera(*cam, true);
  };
  faceIt(*m_display.node());
  // The nodes of these points are searched on their own, besides the model's children; a point may
  // have no node yet.
  if (const auto* points = m_display.findFeature<VPFeature>())
    for (const VPFeature::Point& point : points->points())
      if (point.node) faceIt(*point.node);
}

}  // namespace client
