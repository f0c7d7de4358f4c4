/*
 * Changes how a model is drawn: outline, grey, x-ray and distortion. Requests are kept in fields,
 * so that they can be applied once a model is there. Outline changes go through
 * XRayFeature::Beneath, which takes the x-ray shaders off, makes the change and puts them back on
 * top if they are still wanted.
 */
#include "objects/features/ShaderFeatures.h"

#include "components/GameObjectOption.h"
#include "core/config/RenderConfig.h"
#include "graphics/ShaderManager.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/EffectObject.h"

namespace client {

// Outline

void OutlineFeature::SetCastOutline(bool value, const Color& col1, const Color& col2, float size) {
  // While it is on, a call with other colours is dropped. Off and then on takes them, even if
  // DoCastOutline hasn't run in between.
  if (value == m_own.on) return;
  m_own = {value, col1, col2, size};
  m_preDo = true;
}

void OutlineFeature::Lend(const Outline& ofCarrier) {
  // A lent outline matters only while the display has none of its own, since shown() prefers
  // m_own. A request that already waits is kept.
  m_preDo |= !m_own.on && ofCarrier != m_lent;
  m_lent = ofCarrier;
}

void OutlineFeature::DoCastOutline() {
  if (!m_preDo || !IsInited()) return;
  m_preDo = false;
  CastOutline(false);  // it may have been switched off and on again, in other colours
  if (shown().on) CastOutline(true);
}

void OutlineFeature::PutOff() {
  CastOutline(false);
  // Only an outline that should be seen is asked for again, so the next DoCastOutline brings it
  // back.
  m_preDo |= shown().on;
}

void OutlineFeature::CastOutline(bool value) {
  if (!m_object) return;
  const auto [on, first, second, width] = shown();
  XRayFeature::Beneath(m_disyplayobject, [&] { m_object->SetCastOutline(value, first, second, width); });
}

bool OutlineFeature::ResetFeatureBegin(int32_t uDisplayID) {
  m_own = {};
  m_preDo = m_lent.on;
  return true;
}

// Grey

bool GrayFeature::CastGray() const { return m_object && m_object->GetCastGray(); }

void GrayFeature::setCastGray(bool value) {
  m_bIsGray = value;
  if (m_object) m_object->SetCastGray(value);
}

void GrayFeature::Destroy() {
  // Has to come before the base call, which clears m_object and with it the way to take the grey
  // off.
  setCastGray(false);
  Feature::Destroy();
}

// X-ray

void XRayFeature::SetXRayView(bool on) {
  m_wanted = on;
  on ? SetShaders() : ReSetSahders();
  SetXRayColor(m_vXRayColor);
}

void XRayFeature::SetXRayColor(uint32_t color) {
  m_vXRayColor = color;
  if (m_object) m_object->SetXRayColor(color);
}

static Shader* xRayOf(const Shader& shader) {
  ShaderManager& shaders = *ShaderManager::Inst();
  const int32_t id = shaders.GetShaderIdByName(shader.name() + "_x_ray");
  return id < 0 ? nullptr : shaders.GetShader(id);
}
static Shader* xRayOf(const GAMEOBJECTOPTIONS& node) {
  const Material* material = node._shareMtrl();
  return material ? xRayOf(material->shader()) : nullptr;
}

void XRayFeature::Update(float fTime, float fDTime) {
  if (m_waits) SetShaders();
}

void XRayFeature::SetShaders() {
  if (!m_wanted || m_bIsXRay || !IsInited() || !option()) return;
  // During a merge only this flag is set; Update then tries again each frame.
  m_waits = !m_disyplayobject.GetMergeOver();
  if (m_waits) return;
  option()->ChangeOwnLook([&] {
    Shader* ofRoot = xRayOf(option()->op());
    if (!ofRoot) return;
    // Merged equipment can't be drawn with the shader of the parts.
    option()->EachNode([&](GAMEOBJECTOPTIONS& node) {
      const Material* look = node._shareMtrl();
      if (look && look->hasProperty(RenderConfig::s_nEffectSymbol)) return;  // particles would become squares
      node.SetShader(xRayOf(node) ? xRayOf(node) : ofRoot);
      // One that has faded has lost its place before others, through which it would shine.
      if (Material* own = node._mtrl(); own && node._originQueue < 2000) own->setRenderQueue(node._originQueue);
    });
    option()->SetMVPRenderOrder();
    // Reached only if the root has an x-ray shader. Otherwise no node was changed, and
    // ReSetSahders must find nothing to undo.
    m_bIsXRay = true;
  });
  if (m_bIsXRay) option()->LendShader([](const Shader& own) { return xRayOf(own); });
}

void XRayFeature::Beneath(const DisplayObjectVx& display, const std::function<void()>& change) {
  auto* xRay = display.findFeature<XRayFeature>();
  if (xRay) xRay->ReSetSahders();
  change();
  if (xRay) xRay->SetShaders();
}

void XRayFeature::ReSetSahders() {
  if (std::exchange(m_bIsXRay, false) && option()) option()->ReSetAllShader();
}

bool XRayFeature::ResetFeatureBegin(int32_t uDisplayID) {
  // This clears m_wanted too, so OnDisplayBaseInited leaves the new model without x-ray; the
  // colour is kept.
  SetXRayView(false);
  return true;
}

// Distortion

void DistortionFeature::setCastDistortion(bool value) {
  m_bIsDistortion = value;
  if (auto* effect = dynamic_cast<EffectObject*>(m_object)) effect->SetCastDistortion(value);
}

bool DistortionFeature::ResetFeatureBegin(int32_t uDisplayID) {
  setCastDistortion(false);
  return true;
}

}  // namespace client
