// EquipFlashFeature: lets what a display has just put on flash: a piece of a suit, a weapon, a rider. It is whitened,
// and fades back to its own colours.
#pragma once

#include <array>
#include <vector>

#include "core/Platform.h"
#include "objects/features/Feature.h"
#include "platform/object/scene_object.h"

namespace client {

class EquipFlashFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_EquitFlash;
  static inline float s_fSpendTime = 1;  // seconds from 1 to 0
  using Feature::Feature;

  // Begins at `value`, in place of a flash of the same thing. `pos` is a part, 0 to 4, of merged equipment; else -1.
  void SetKeepEyeOnEquip(SceneObject* obj, float value, int32_t pos);
  // Whitens a thing and all below it at once.
  static void UpdateEquipFlash(SceneObject& obj, float value);
  // Ends its flash.
  void RemoveFeature(const SceneObject* obj);

  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void Destroy() override;
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  struct Flash {
    Ref<SceneObject> obj;
    float value;
    int32_t pos;
  };
  void UpdateFlashVal(const Flash& flash, float value);
  void UpateCombineFlsh(SceneObject& obj, float value, int32_t pos);
  void endAll();

  std::vector<Flash> m_flashes;
  std::array<float, 5> m_arrFlashColor{};  // by part
};

}  // namespace client
