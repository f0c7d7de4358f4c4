/*
 * Hands colours and scales straight to the display's model and stores nothing itself, so without a
 * model the setters have no effect.
 */
#include "objects/features/ColorfulFeature.h"

#include "objects/engine/DynamicObject.h"

namespace client {

// 0xFF8000 gives 1, 128/255 (about 0.5) and 0; the top eight bits are ignored.
void ColorfulFeature::SetColor(uint32_t color) {
  const auto channel = [&](int shift) { return float(color >> shift & 0xFF) / 255; };
  SetVecColor(channel(16), channel(8), channel(0));
}

void ColorfulFeature::SetVecColor(float r, float g, float b) {
  if (m_object) m_object->SetVecColor(r, g, b);
}

void ColorfulFeature::ResetColor() {
  if (m_object) m_object->ResetColor();
}

bool ColorfulFeature::SetVecColorScale(float rS, float gS, float bS, float aS) {
  if (m_object) m_object->SetVecColorScale(rS, gS, bS, aS);
  return IsInited();
}

Vec4 ColorfulFeature::GetColorScale() const { return m_object ? m_object->GetColorScale() : Vec4(1); }

void ColorfulFeature::UseDefaultColorScale() {
  if (m_object) m_object->UseDefaultColorScale();
}

// Without a model here, the copy keeps its own colours. The colour's alpha isn't passed on, but
// the scale's is.
void ColorfulFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<ColorfulFeature*>(other);
  if (!copy || !m_object) return;
  const Vec4 color = m_object->GetObjectBaseInfo()->m_vColor, scale = GetColorScale();
  copy->SetVecColor(color.r, color.g, color.b);
  copy->SetVecColorScale(scale.r, scale.g, scale.b, scale.a);
}

}  // namespace client
