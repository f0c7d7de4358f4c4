/*
 * Gives a material the present colour, the next colour and the speed of five parts, as three
 * arrays. Each frame it works out from the game time which half of its cycle a part is in; when
 * that half changes, the part moves on one colour and the arrays are sent again. It also draws
 * lots for the "_Playing" flicker when an even second begins. Without a material the frame update
 * does nothing.
 */
#include "objects/equipment/PlayerColorScript.h"

#include <cmath>
#include <utility>

#include "core/Classes.h"
#include "core/math/MathEx.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"

namespace client {

void PlayerColorScript::init(const Effects& configArrys, Material* mat) {
  m_configArrys = configArrys;
  listIndex = {};
  listState = {};
  ResetMaterial(mat);
  onUpdate();
}

void PlayerColorScript::ResetMaterial(Material* mat) {
  playerMat = mat;
  if (playerMat) sendColors();
}

size_t PlayerColorScript::after(size_t part) const {
  const EQUIPMENTEFFECT& effect = m_configArrys[part];
  if (effect.nColorNumber == -1) return 0;
  const size_t all = effect.listColor.size();
  // With 2 colours, index 1 gives (1 + 1) % 2 = 0. A count of 5 is cut to the 3 that exist, and 0
  // also means all 3, so the divisor is never zero.
  return (listIndex[part] + 1) % (effect.nColorNumber > 0 ? std::min(size_t(effect.nColorNumber), all) : all);
}

void PlayerColorScript::sendColors() {
  std::array<Vec4, PART_COUNT> present, next;
  std::array<float, PART_COUNT> speeds;
  for (size_t i = 0; i < PART_COUNT; ++i) {
    present[i] = Vec4(m_configArrys[i].listColor[listIndex[i]]);
    next[i] = Vec4(m_configArrys[i].listColor[after(i)]);
    speeds[i] = m_configArrys[i].fSpeed;
  }
  playerMat->values.setVectorArray(propertyId("_Color1"), present);
  playerMat->values.setVectorArray(propertyId("_Color2"), next);
  playerMat->values.setFloatArray(propertyId("_ChangeSpeed"), speeds);
}

void PlayerColorScript::onUpdate() {
  if (!playerMat) return;
  const double now = gameTime();
  bool changed = false;
  for (size_t i = 0; i < PART_COUNT; ++i) {
    // At speed 0.5 a cycle lasts 2 seconds, and the half changes at 1, 2, 3 and so on. Speed 0
    // stays in the first half, so its colour never changes.
    const bool secondHalf = std::fmod(now * m_configArrys[i].fSpeed, 1) >= 0.5;
    if (std::exchange(listState[i], secondHalf) == secondHalf) continue;
    listIndex[i] = after(i);
    changed = true;
  }
  if (changed) sendColors();
  const bool even = std::fmod(now, 2) < 1;
  // Drawn once when an even second starts: at 4.3 the remainder is 0.3, at 5.3 it is 1.3. The draw
  // must reach 51 to switch the flicker on.
  if (!std::exchange(bIsPlay, even) && even) playerMat->setFloat("_Playing", MathEx::RandomMinMax(0.f, 100.f) >= 51);
}

void PlayerColorScript::onDestroyed() { logInfo("playercolorscript destroy"); }

void PlayerColorScript::describe(ClassOf<PlayerColorScript>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.PlayerColorScript").base<KerrowBehaviour>();
  FOR_SCRIPTS(ResetMaterial, PART_COUNT);
}

}  // namespace client
