/*
 * Whitens things and lets them fade evenly to 0 over s_fSpendTime. SetKeepEyeOnEquip only lists a
 * flash; Update lowers each and UpdateFlashVal writes its level. A part of a merged object has its
 * place in one shared array, while other things are reached through GameObjectOption or else by
 * their materials. When a flash runs out or is removed, 0 is written before its entry goes.
 */
#include "objects/equipment/EquipFlashFeature.h"

#include <utility>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

static int flashProperty() {
  static const int id = propertyId("_FlashCol");
  return id;
}

void EquipFlashFeature::SetKeepEyeOnEquip(SceneObject* obj, float value, int32_t pos) {
  if (!obj) return;
  if (!GlobalConfig::s_UseCombineEquipment) pos = -1;
  // A merged part is known by its place, anything else by its object. The old flash goes without a
  // 0, since the next Update writes the new level.
  std::erase_if(m_flashes, [&](const Flash& old) { return old.pos == pos && (pos != -1 || old.obj == obj); });
  for (Flash& other : m_flashes)
    if (pos != -1 && other.pos != -1) other.obj = obj;  // all parts are those of the newest merged object
  m_flashes.push_back({obj, value, pos});
}

void EquipFlashFeature::RemoveFeature(const SceneObject* obj) {
  std::erase_if(m_flashes, [&](const Flash& flash) {
    if (flash.obj.get() == obj) UpdateFlashVal(flash, 0);
    return flash.obj.get() == obj;
  });
}

void EquipFlashFeature::Update(float fTime, float fDTime) {
  for (Flash& flash : m_flashes) {
    // The level from before the step is shown, so the first frame has the full value. From 1 with
    // steps of 0.25 it shows 1, 0.75, 0.5, 0.25 and then 0, when the value falls to -0.25 and the
    // flash ends.
    const float now = std::exchange(flash.value, flash.value - fDTime / s_fSpendTime);
    UpdateFlashVal(flash, flash.value >= 0 ? now : 0);
  }
  // The negated test also ends a flash whose value is NaN, as 0 / 0 gives when both the step and
  // s_fSpendTime are 0.
  const size_t ended = std::erase_if(m_flashes, [](const Flash& flash) { return !flash.obj || !(flash.value >= 0); });
  if (ended == 0) return;
  m_disyplayobject.look().SetMaterialPropertys();  // the figure's own glow is back
  Update(0, 0);                                    // but what is newer goes on flashing
}

void EquipFlashFeature::UpdateEquipFlash(SceneObject& obj, float value) {
  auto* renderer = obj.get<Renderer>();
  if (renderer && renderer->sharedMaterial() && renderer->sharedMaterial()->hasProperty(flashProperty()))
    renderer->material()->setFloat(flashProperty(), value);
  for (const Transform* child : obj.transform().children()) UpdateEquipFlash(child->object(), value);
}

void EquipFlashFeature::UpdateFlashVal(const Flash& flash, float value) {
  if (!flash.obj) return;
  if (flash.pos != -1)
    UpateCombineFlsh(*flash.obj, value, flash.pos);
  else if (auto* option = flash.obj->get<GameObjectOption>())
    option->SetFlashLevel(value);
  else
    UpdateEquipFlash(*flash.obj, value);
}

void EquipFlashFeature::UpateCombineFlsh(SceneObject& obj, float value, int32_t pos) {
  auto* renderer = obj.get<Renderer>();
  if (!renderer || !renderer->sharedMaterial()) return;
  // A negative place becomes a huge size_t and fails this test too. The array keeps the other
  // parts' levels: 0.5 for part 2 alone gives {0, 0, 0.5, 0, 0}.
  if (size_t(pos) < m_arrFlashColor.size()) {
    m_arrFlashColor[size_t(pos)] = value;
    renderer->material()->values.setFloatArray(flashProperty(), m_arrFlashColor);
  } else if (GlobalConfig::UseDevelop()) {
    LDebug::Error("合并材质闪白赋px值错误");
  }
}

void EquipFlashFeature::endAll() {
  // The zeros are written while the things are still known; after that the levels can be cleared.
  for (const Flash& flash : std::exchange(m_flashes, {})) UpdateFlashVal(flash, 0);
  m_arrFlashColor = {};
}

bool EquipFlashFeature::ResetFeatureBegin(int32_t uDisplayID) {
  endAll();
  return true;
}

void EquipFlashFeature::Destroy() {
  endAll();
  Feature::Destroy();
}

void EquipFlashFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<EquipFlashFeature*>(other);
  if (!copy || copy == this) return;
  copy->m_arrFlashColor = m_arrFlashColor;
  copy->m_flashes.insert(copy->m_flashes.end(), m_flashes.begin(), m_flashes.end());
}

}  // namespace client
