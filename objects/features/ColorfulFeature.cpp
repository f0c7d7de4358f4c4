#include "objects/features/ColorfulFeature.h"

#include "components/GameObjectOption.h"
#include "objects/engine/DynamicObject.h"

namespace client {

void ColorfulFeature::eachDrawnBone(auto call) const {
  if (!IsInited()) return;
  for (int32_t bone = 0; bone < eBoneName::eBoneCount; ++bone)
    if (GameObjectOption* option = m_object->GetBoneOption(bone); option && !option->_bPureNode) call(*option);
}

void ColorfulFeature::tintBones(Vec3 color) const {
  eachDrawnBone([&](GameObjectOption& bone) { bone.SetColorV3(color.r, color.g, color.b); });
}

void ColorfulFeature::SetColor(uint32_t color) {
  const auto channel = [&](int shift) { return float(color >> shift & 0xFF) / 255; };
  SetVecColor(channel(16), channel(8), channel(0));
}

void ColorfulFeature::SetVecColor(float r, float g, float b) {
  if (m_object) m_object->SetVecColor(r, g, b);
  tintBones(m_boneScale * Vec3(r, g, b));
}

void ColorfulFeature::ResetColor() {
  if (m_object) m_object->ResetColor();
  eachDrawnBone([](GameObjectOption& bone) { bone.ReSetAllColor(); });
}

bool ColorfulFeature::SetVecColorScale(float rS, float gS, float bS, float aS) {
  if (m_object) m_object->SetVecColorScale(rS, gS, bS, aS);
  if (IsInited()) m_boneScale = {rS, gS, bS};
  return IsInited();
}

Vec4 ColorfulFeature::GetColorScale() const { return m_object ? m_object->GetColorScale() : Vec4(1); }

void ColorfulFeature::UseDefaultColorScale() {
  if (m_object) m_object->UseDefaultColorScale();
  tintBones(Vec3(1));
}

void ColorfulFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  if (auto* copy = dynamic_cast<ColorfulFeature*>(other)) copy->m_boneScale = m_boneScale;
}

}  // namespace client
