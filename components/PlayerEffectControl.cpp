/*
 * Drives a glow material from game time: whenever the colour cycle enters its other half, the
 * index moves on and the next pair of colours is sent. InitData or SetMateiral must supply a
 * material first, as SetColor and onUpdate do nothing without one.
 */
#include "components/PlayerEffectControl.h"

#include <cmath>
#include <utility>

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/math.h"
#include "platform/base/random.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void PlayerEffectControl::InitData() {
  auto* renderer = object().get<Renderer>();
  if (!renderer) return;
  SetMateiral(renderer->material());
  if (bIsBody) SetColor();
}

void PlayerEffectControl::SetControllerColor(int32_t colorNum, const Color& color1, const Color& color2,
                                             const Color& color3) {
  if (colorNum == 2 || colorNum == 3) nColorNumber = colorNum;
  Color1 = color1;
  Color2 = color2;
  Color3 = color3;
}

void PlayerEffectControl::SetColor() {
  if (!myMat) return;
  const Color colors[] = {Color1, Color2, Color3};
  myMat->setFloat("_ChangeSpeed", fSpeed);
  myMat->setColor("_Color1", colors[nIndex]);
  // nIndex stays within 0 to 2, so going from three colours to two while it is 2 still reads
  // inside the array: after(2) is then 3 % 2 = 1.
  myMat->setColor("_Color2", colors[after(nIndex)]);
}

void PlayerEffectControl::ReSetIndex() {
  nIndex = 0;
  SetColor();
}

void PlayerEffectControl::CloneTo(PlayerEffectControl& other) const {
  other.SetControllerColor(nColorNumber, Color1, Color2, Color3);
  other.fSpeed = fSpeed;
  other.bIsBody = bIsBody;
  // Comes last because, for a body, it sends the colours and speed copied above to the other's
  // material.
  other.InitData();
}

void PlayerEffectControl::onUpdate() {
  if (!myMat) return;
  const double now = gameTime();
  // At fSpeed 2 and 0.8 seconds, 1.6 leaves 0.6, which is the second half.
  const bool secondHalf = std::fmod(now * fSpeed, 1) >= 0.5;
  if (bIsBody && std::exchange(bState, secondHalf) != secondHalf) {
    nIndex = after(nIndex);
    SetColor();
  }
  const bool even = std::fmod(now, 2) < 1;
  // The exchange lets only the first frame of an even second draw, with a chance of about 49 in
  // 100; the result then holds until the next draw.
  if (!std::exchange(bIsPlay, even) && even) myMat->setFloat("_Playing", randomFloat(0, 100) >= 51 ? 1 : 0);
}

void PlayerEffectControl::describe(ClassOf<PlayerEffectControl>& c) {
  using Self = PlayerEffectControl;
  c.name("Varnel.CommonSystem.Proxy.Component.PlayerEffectControl").base<KerrowBehaviour>();
  c.open("Color1", &Self::Color1).open("Color2", &Self::Color2).open("Color3", &Self::Color3);
  c.open("nColorNumber", &Self::nColorNumber).open("fSpeed", &Self::fSpeed).open("bIsBody", &Self::bIsBody);
  FOR_SCRIPTS(InitData, CloneTo, SetMateiral, SetControllerColor, SetColor, ReSetIndex);
}

}  // namespace client
