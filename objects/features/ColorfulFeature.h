// ColorfulFeature: tints a display's model, with all that it carries.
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

  // The other display gets the colour of this one.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
};

}  // namespace client
