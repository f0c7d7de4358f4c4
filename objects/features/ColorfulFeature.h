// ColorfulFeature: tints a display's model, and those of its bones that draw something themselves.
#pragma once

#include "objects/features/Feature.h"
#include "platform/base/math.h"

namespace client {

class ColorfulFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Colorful;
  using Feature::Feature;

  void SetColor(uint32_t color);  // 0xRRGGBB
  void SetVecColor(float r, float g, float b);
  void ResetColor();
  // False while there is no model; that gets the scale all the same.
  bool SetVecColorScale(float rS, float gS, float bS, float aS);
  Vec4 GetColorScale() const;
  void UseDefaultColorScale();

  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  void eachDrawnBone(auto call) const;
  void tintBones(Vec3 color) const;

  Vec3 m_boneScale{1, 1, 1};
};

}  // namespace client
