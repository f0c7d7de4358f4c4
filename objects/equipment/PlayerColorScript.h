// PlayerColorScript: lets the five parts of merged equipment glow, each in its own colours by turns. It is to the
// merged material what PlayerEffectControl is to that of one piece.
#pragma once

#include <array>

#include "components/KerrowBehaviour.h"
#include "platform/gfx/material/material.h"

namespace client {

struct EQUIPMENTEFFECT {
  std::array<Color, 3> listColor{Color::white(), Color::white(), Color::white()};
  int32_t nColorNumber = 2;  // so many of them take turns; -1: the first stays, other numbers: all
  float fSpeed = 0;          // the colour changes twice as often a second
};

class PlayerColorScript final : public KerrowBehaviour {
 public:
  static constexpr size_t PART_COUNT = 5;
  using Effects = std::array<EQUIPMENTEFFECT, PART_COUNT>;

  // All parts begin with their first colours.
  void init(const Effects& configArrys, Material* mat);
  // Goes on with that material.
  void ResetMaterial(Material* mat);

  void onUpdate() override;
  void onDestroyed() override;
  static void describe(ClassOf<PlayerColorScript>& c);

 private:
  size_t after(size_t part) const;
  void sendColors();

  Effects m_configArrys;
  std::array<size_t, PART_COUNT> listIndex{};
  std::array<bool, PART_COUNT> listState{};  // the cycle is in its second half
  bool bIsPlay = false;                      // the flicker was chosen for this even second
  Ref<Material> playerMat;
};

}  // namespace client
