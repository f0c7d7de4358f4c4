// CombineEquipFeature: the equipment of displays unless it is merged. While all five parts are of one suit, the model's
// node COMBINE_NODE_NAME shows that suit's single mesh in their place, which is drawn at once.
#pragma once

#include "objects/equipment/EquipFeature.h"

namespace client {

class CombineEquipFeature final : public EquipFeature {
 public:
  using EquipFeature::EquipFeature;
  static constexpr std::string_view COMBINE_NODE_NAME = "combine_render";
  static inline bool CombineCase = true;  // off: the parts are shown from the next change on

  // A part has got another colour.
  void OnDyed();

 private:
  void OnEquiptChandedComplete(const OnEquipChanged& onChanged) override;
  // The suit of all five parts; none when they differ, one loads, or one was told to look as the whole can't: that
  // has one colour, and glows like the body.
  SuitResource CheckCanCombine() const;
  bool isDyed(const SceneObject* part) const;
  bool ChangeToCombineState(const SuitResource& suit);
  bool ChangeSuitCombine(const SceneObject& from, SceneObject& to, const SceneObject& body);
};

}  // namespace client
