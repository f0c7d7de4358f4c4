// PlayerEffectControl: lets a piece of equipment glow in two or three colours by turns. Its shader blends from
// "_Color1" to "_Color2", and flickers while "_Playing" is 1, which is chosen by chance every two seconds.
#pragma once

#include "components/KerrowBehaviour.h"
#include "platform/gfx/material/material.h"

namespace client {

class PlayerEffectControl final : public KerrowBehaviour {
 public:
  Color Color1 = Color::white(), Color2 = Color::white(), Color3 = Color::white();
  int32_t nColorNumber = 2;
  float fSpeed = 1;     // the colour changes twice as often a second
  bool bIsBody = true;  // false: it only flickers

  // Takes its renderer's own material.
  void InitData();
  void SetMateiral(Material* newMat) { myMat = newMat; }
  // They reach the material with the next SetColor. A number other than 2 or 3 leaves the number as it is.
  void SetControllerColor(int32_t colorNum, const Color& color1, const Color& color2, const Color& color3);
  void SetColor();
  // Back to the first colour.
  void ReSetIndex();
  void CloneTo(PlayerEffectControl& other) const;

  void onStarted() override { InitData(); }
  void onUpdate() override;
  static void describe(ClassOf<PlayerEffectControl>& c);

 private:
  int32_t after(int32_t index) const { return (index + 1) % (nColorNumber >= 3 ? 3 : 2); }

  Ref<Material> myMat;
  int32_t nIndex = 0;
  bool bState = false;   // the cycle is in its second half
  bool bIsPlay = false;  // the flicker was chosen for this even second
};

}  // namespace client
