/*
 * Copies component fields into shader properties of a material. The colour and texture offset
 * effects write at start and again through their setters, while the masks and the cut write at
 * every late update, so that fields moved by a clip keep reaching the shader. The masks share the
 * material lookup in ColorMask and differ only in what their write sends. The warning effect works
 * on a body's material instead of its own, so it remembers the look it found there and puts it
 * back when it is disabled.
 */
#include "components/fx/MaterialValues.h"

#include <tuple>

#include "components/fx/EffectCommon.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

void placeTexture(Material& material, std::string_view texture, Vec2 scale, Vec2 offset) {
  material.setTextureScale(texture, scale);
  material.setTextureOffset(texture, offset);
}

}  // namespace

void MaterialColor::F_Init() {
  if (Material* material = EffectCommon::OwnMaterial(object()))
    v_ColorName.empty() ? material->setColor(v_Color) : material->setColor(v_ColorName, v_Color);
}

// Stores the colour before trying to write it, so F_GetColor returns it even if there is no
// material, and a later F_Init can still deliver it.
void MaterialColor::F_SetColor(Color vColor) {
  v_Color = vColor;
  F_Init();
}

void MaterialColor::describe(ClassOf<MaterialColor>& c) {
  using C = MaterialColor;
  c.name("FX.Effect.MaterialColor")
      .base<BaseEffect>()
      .open("v_Color", &C::v_Color)
      .open("v_ColorName", &C::v_ColorName);
  c.msg("F_Init", &C::F_Init).msg("F_SetColor", &C::F_SetColor).msg("F_GetColor", &C::F_GetColor);
}

void MaterialUv::F_Init() {
  if (Material* material = EffectCommon::OwnMaterial(object()))
    material->setTextureOffset(v_TexName.empty() ? "_MainTex" : v_TexName, v_UVOffset);
}

void MaterialUv::F_SetUv(Vec2 UVOffset) {
  v_UVOffset = UVOffset;
  F_Init();
}

void MaterialUv::describe(ClassOf<MaterialUv>& c) {
  using C = MaterialUv;
  c.name("FX.Effect.MaterialUv").base<BaseEffect>().open("v_UVOffset", &C::v_UVOffset).open("v_TexName", &C::v_TexName);
  c.msg("F_Init", &C::F_Init).msg("F_SetUv", &C::F_SetUv);
}

// --- Masks

void ColorMask::F_SetValue() {
  // The shared material is taken only while none is held. Once onLate has kept the private one, a
  // call here writes into that instead. Passing true sends even those properties that the shader
  // doesn't declare.
  if (const auto* renderer = m_material ? nullptr : object().get<Renderer>()) m_material = renderer->sharedMaterial();
  if (m_material) write(*m_material, true);
}

void ColorMask::onLate() {
  // The material is asked for once and then kept. As long as there is no renderer the search is
  // repeated at each late update. Since onCreated comes through here too, the values are in place
  // from the start.
  if (auto* renderer = m_material ? nullptr : object().get<Renderer>()) m_material = renderer->material();
  if (m_material) write(*m_material, false);
}

void ColorMask::describe(ClassOf<ColorMask>& c) {
  c.name("FX.EffectMake.ColorMask").base<Component>().msg("F_SetValue", &ColorMask::F_SetValue);
  c.open("m_color", &ColorMask::m_color).open("m_mainScale", &ColorMask::m_mainScale);
  c.open("m_mainOff", &ColorMask::m_mainOff);
}

// Leaves the flag unnamed because it writes everything in both cases, without asking the shader
// what it has.
void ColorMaskAdd_o::write(Material& material, bool) const {
  material.setColor("_Alpha", m_alphaColor);
  material.setColor("_Color", m_color);
  material.setFloat("_AlphaCon", m_alphaCon);
  placeTexture(material, "_MainTex", m_mainScale, m_mainOff);
  placeTexture(material, "_MaskTex", m_maskScale, m_maskOff);
}

void ColorMaskAdd_o::describe(ClassOf<ColorMaskAdd_o>& c) {
  using C = ColorMaskAdd_o;
  c.name("FX.EffectMake.ColorMaskAdd_o").base<ColorMask>();
  c.open("m_alphaColor", &C::m_alphaColor).open("m_alphaCon", &C::m_alphaCon);
  c.open("m_maskScale", &C::m_maskScale).open("m_maskOff", &C::m_maskOff);
}

void ColorMaskFlow_o::write(Material& material, bool undeclaredToo) const {
  // True from F_SetValue lets everything through without asking the material. False from onLate
  // drops what the shader lacks: one without _DetailTex keeps its scrolling but gets no detail
  // scale or offset. _MainTex is written either way.
  const auto takes = [&](std::string_view property) { return undeclaredToo || material.hasProperty(property); };
  const std::pair<std::string_view, float> numbers[] = {{"_ScrollX", m_scrollX},
                                                        {"_ScrollY", m_scrollY},
                                                        {"_Scroll2X", m_scrollX2},
                                                        {"_Scroll2Y", m_scrollY2},
                                                        {"_MMultiplier", m_times}};
  for (const auto& [property, value] : numbers)
    if (takes(property)) material.setFloat(property, value);
  if (takes("_Color")) material.setColor("_Color", m_color);
  placeTexture(material, "_MainTex", m_mainScale, m_mainOff);
  if (takes("_DetailTex")) placeTexture(material, "_DetailTex", m_detailScale, m_detailOff);
}

void ColorMaskFlow_o::describe(ClassOf<ColorMaskFlow_o>& c) {
  using C = ColorMaskFlow_o;
  c.name("FX.EffectMake.ColorMaskFlow_o").base<ColorMask>().open("m_times", &C::m_times);
  c.open("m_scrollX", &C::m_scrollX).open("m_scrollY", &C::m_scrollY);
  c.open("m_scrollX2", &C::m_scrollX2).open("m_scrollY2", &C::m_scrollY2);
  c.open("m_detailScale", &C::m_detailScale).open("m_detailOff", &C::m_detailOff);
}

// --- Cuts and warnings

void CutEffect::onLate() {
  auto* renderer = object().get<MeshRenderer>();
  Material* material = renderer ? renderer->material() : nullptr;
  if (!material) return;
  material->setFloat("_CutX", a);
  // The property is a float, so the flag arrives as 1 or 0.
  material->setFloat("_Rev", isReverce);
}

void CutEffect::describe(ClassOf<CutEffect>& c) {
  c.name("CutEffect").base<Component>().open("a", &CutEffect::a).open("isReverce", &CutEffect::isReverce);
}

// Searches from the parent, so the mesh may be a sibling of this effect. Without a parent or a
// skinned mesh mt stays null, and onUpdate tries again in the next frame.
void MonsterWarnEffect::findBody() {
  const Transform* parent = transform().parent();
  auto* body = parent ? parent->object().getInChildren<SkinnedMeshRenderer>() : nullptr;
  mt = body ? body->material() : nullptr;
  if (!mt) return;
  // Has to be read before setRim first writes. If a body has rim value 0 and another warning has
  // already raised it to 2, this reads 2, and the loop below replaces it with the 0 that the other
  // one saved. Disabled warnings have a null mt and so don't match.
  m_preColor = mt->getColor("_RimColor");
  m_preRim = mt->getFloat("_RimValue");
  // What an earlier warning shows isn't the body's own look.
  for (const auto* other : parent->object().getAllInChildren<MonsterWarnEffect>(true))
    if (other != this && other->mt == mt) std::tie(m_preColor, m_preRim) = std::tie(other->m_preColor, other->m_preRim);
}

void MonsterWarnEffect::onUpdate() {
  if (!mt) findBody();
  if (!mt || !m_tc) return;
  // The length is refreshed from the second tween in every frame, so a blink can speed up while it
  // runs.
  if (m_tp) m_tc->duration = m_tp->value().x;
  setRim(m_tc->value(), 2);
}

// Checks the two properties apart, so a shader with just one of them still gets that one. With a
// null mt it does nothing, which lets onDisabled call it even if no body was ever found.
void MonsterWarnEffect::setRim(Color color, float value) {
  if (mt && mt->hasProperty("_RimColor")) mt->setColor("_RimColor", color);
  if (mt && mt->hasProperty("_RimValue")) mt->setFloat("_RimValue", value);
}

void MonsterWarnEffect::onDisabled() {
  // The look must go back before mt is dropped, because setRim writes through mt. The null then
  // makes the next onUpdate search again, as the effect may hang on another body by then. If a
  // second warning is still running on this material, its next update raises the rim again.
  setRim(m_preColor, m_preRim);
  mt = nullptr;
}

void MonsterWarnEffect::describe(ClassOf<MonsterWarnEffect>& c) {
  c.name("FX.Effect.MonsterWarnEffect").base<Component>();
  c.open("m_tc", &MonsterWarnEffect::m_tc).open("m_tp", &MonsterWarnEffect::m_tp);
}

}  // namespace client
