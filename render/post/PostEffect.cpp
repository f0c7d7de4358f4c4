/*
 * Runs one post effect as a script on the camera's object and sets the script's fields by name.
 * LoadPostEffect picks the class from the effect's type, attaches it and fills it from the table
 * row. Values by name go through setField, which shares m_good and m_bBorrowed with GiveBack:
 * while a borrower's value sits in a field, m_good holds the lasting one.
 */
#include "render/post/PostEffect.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "render/post/Blooms.h"
#include "render/post/Blurs.h"
#include "render/post/ColorEffects.h"
#include "render/post/Distortions.h"
#include "render/post/MapMask.h"
#include "render/post/PostEffectCsv.h"

namespace client {

static const ClassInfo* scriptClass(ePostEffectType type) {
  using enum ePostEffectType;
  static constexpr std::pair<ePostEffectType, const ClassInfo& (*)()> scripts[] = {
      {eBloom, classOf<Bloom>},
      {eMotionBlur, classOf<MotionBlur>},
      {eDistortion, classOf<Distortion>},
      {eSprite, classOf<SpriteEffect>},
      {eGray, classOf<Gray>},
      {eDepthOfField, classOf<DepthOfField>},
      {eBloomPlus, classOf<BloomPlus>},
      {eSceneDistortion, classOf<SceneDistortion>},
      {eGlow, classOf<Glow>},
      {eDepthDistortionEffect, classOf<DepthDistortionEffect>},
      {eGaussianBlur, classOf<GaussianBlur>},
      {eMotionBlurPlus, classOf<MotionBlurPlus>},
      {eMapMask, classOf<MapMask>},
  };
  for (const auto& [one, script] : scripts)
    if (one == type) return &script();
  return nullptr;
}

template <class T>
bool PostEffect::setField(std::string_view name, const T& value, ValueFor whom) {
  const Field* field = m_script->classInfo().field(name);
  if (!field || !field->open || field->type != &typeOf<T>()) return false;
  T& place = *static_cast<T*>(field->in(m_script.get()));
  const auto borrowed = m_good.find(name);
  // A lasting value that comes while a borrower's is in the field goes to m_good alone; the field
  // gets it at GiveBack.
  if (whom == ValueFor::Good && borrowed != m_good.end()) {
    borrowed->second = value;
    return true;
  }
  if (whom == ValueFor::Borrowers) {
    // The value is dropped, but the field exists, and callers would log it as missing on false.
    if (!m_bBorrowed) return true;
    // The first borrower's value saves what was there. With 0.6 in the field, borrowers' 1 and
    // then 2 leave 0.6 in m_good.
    if (borrowed == m_good.end()) m_good.emplace(name, place);
  }
  place = value;
  return true;
}

static void reportMissing(std::string_view name) {
  LDebug::Error("后期脚本px中找不到名为" + std::string(name), "的参数");
}

PostEffectsBase* PostEffect::PostEffectScript() const { return m_script.get(); }

void PostEffect::LoadPostEffect(SceneObject* root) {
  if (root == m_root.get() && m_script) return;
  if (m_script) RemoveEffectScript();
  m_root = root;
  const ClassInfo* script = scriptClass(m_uId);
  const POSTEFFECTSTRUCT* row = PostEffectCsv::Row(m_uId);
  if (!root || !script || !row || root->get(*script)) return;
  m_script = static_cast<PostEffectsBase*>(root->add(*script));
  m_script->OnAttached();
  // Emptied before the table's values are set, or setField would put them into entries left from
  // an earlier script instead of the new script's fields.
  m_good.clear();
  SetPosteffect(row->data);
}

void PostEffect::GiveBack() {
  m_bBorrowed = false;
  // The exchange empties m_good before the loop, so setField finds no entry and writes to the
  // script's fields themselves.
  for (const auto& [name, good] : std::exchange(m_good, {}))
    if (m_script) std::visit([&](const auto& value) { setField(name, value); }, good);
}

void PostEffect::SetPosteffect(std::string_view data) {
  for (const auto& [kind, name, v] : PostEffectParameter::Parse(data)) {
    if (!m_script->classInfo().field(name)) continue;
    bool fits = true;
    if (kind == ePostEffectDataType::eFloat) fits = setField(name, v.x);
    // The four numbers may be meant for a Vec4 or a Color field; setField refuses the wrong type,
    // so the second is tried.
    if (kind == ePostEffectDataType::eVector) fits = setField(name, v) || setField(name, Color(v.x, v.y, v.z, v.w));
    if (!fits) LDebug::Error("posteffect: " + m_script->classInfo().name() + " has another kind of value in ", name);
  }
}

void PostEffect::RemoveEffectScript() {
  if (const ClassInfo* script = scriptClass(m_uId); script && m_root) destroyNow(m_root->get(*script));
  m_dicResouce.clear();
}

void PostEffect::SetEnable(bool b) {
  if (m_script) m_script->SetEnable(b);
}

void PostEffect::SetFloat(std::string_view name, float val, ValueFor whom) {
  // The last missing name is remembered, so repeating it logs once; another missing name in
  // between makes it log again.
  if (!m_script || setField(name, val, whom) || name == m_lastUnknown) return;
  m_lastUnknown = name;
  reportMissing(name);
}

std::optional<float> PostEffect::GetFloat(std::string_view name) const {
  const Field* field = m_script ? m_script->classInfo().field(name) : nullptr;
  if (!field || !field->open || field->type != &typeOf<float>()) return std::nullopt;
  const auto good = m_good.find(name);
  // std::get can't throw here: setField stores values of the field's own type in m_good, and that
  // type was just checked.
  return good != m_good.end() ? std::get<float>(good->second) : *static_cast<const float*>(field->in(m_script.get()));
}

void PostEffect::SetTexture(std::string_view property, Texture* tex, ValueFor whom) {
  if (m_script && !setField(property, Ref<Texture>(tex), whom)) reportMissing(property);
}

void PostEffect::SetCusTexture(const std::string& name, int32_t resId) {
  if (!m_script) return;
  if (!setField(name, Ref<Texture>())) return reportMissing(name);
  // The callback keeps this, so the effect must stay at its address; the group's std::map doesn't
  // move its elements.
  const bool found = m_dicResouce[name].Load(resId, [this, name](Texture* tex) { SetTexture(name, tex); });
  if (!found && GlobalConfig::UseDevelop()) LDebug::Error("没有找到px此纹理资源");
}

}  // namespace client
