// ViewFeature: how far a ball sees: a disc around it, on a layer of its own, from which the dark of the map is cut.
#pragma once

#include "objects/features/Feature.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class SceneObject;
}

namespace client {

class ViewFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_View;
  using Feature::Feature;

  // It is off at first.
  void SetActive(bool value);
  // From the ball's edge, and the width of the rim in which it fades.
  void UpdateViewSize(float viewSize, float fadeSize);

  bool InitSelf() override;
  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void Destroy() override;

 private:
  void takeOff();

  Ref<SceneObject> m_ViewObject;
  bool m_bHasAttached = false;  // to the present model
  float m_ViewSize = 1, m_FadeSize = 0.5f;
};

}  // namespace client
