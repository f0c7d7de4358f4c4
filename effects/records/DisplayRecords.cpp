/*
 * Lists the stored fields of the elements that act on the bound display, and works out how far a
 * move goes. Each fields() passes the common ELEMENTDATA part first and then its own members, in
 * the order of the data. Values that no member holds any more, or that only some versions have,
 * still take their place through unused(), so that what follows is read from the right spot.
 */
#include "effects/records/DisplayRecords.h"

#include <cmath>

#include "effects/records/ElementFields.h"

namespace client {

void ANIMATION_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_uAnim);
  ELEMENT_FIELD(_uAnimEvent);
  ELEMENT_FIELD(_fSpeed);
  // In older data it stays 0 in a new record, so the event isn't cut short.
  if (f.version >= 37) ELEMENT_FIELD(_uAnimEndTime);
}

void AFTERIMAGE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_imgDuration);
  ELEMENT_FIELD(_imgInterval);
  ELEMENT_FIELD(_imgMixColor);
}

// Version 36 as text still has 16 values without a member: a float between _light and _lightValue,
// then three flags and twelve floats. In the other forms that version has none of them.
void COLOR_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  // The text form kept the colours of old for two more versions.
  const bool withColors = f.version < (f.form == ElementFields::Form::Text ? 37 : 35);
  ELEMENT_FIELD(_light);
  if (withColors) f.unused(0.f);
  ELEMENT_FIELD(_lightValue);
  if (!withColors) return;
  for (int i = 0; i < 3; ++i) f.unused(false);
  for (int i = 0; i < 3 * 4; ++i) f.unused(0.f);
}

void VISIBLE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_bShow);
  // This value begins with version 36, while the one in DISPLAY_DEAD_ELEMENTDATA ends with it, so
  // version 36 has both.
  if (f.version >= 36) f.unused(false);
}

void DISPLAY_DEAD_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_vDropDir);
  ELEMENT_FIELD(_fDropSpeed);
  ELEMENT_FIELD(_fTargetAlpha);
  if (f.version <= 36) f.unused(false);
}

void OBJECT_SCALE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fTargetScale);
  ELEMENT_FIELD(_fInScaleTime);
  ELEMENT_FIELD(_fOutScaleTime);
  ELEMENT_FIELD(_bUseInOut);
}

void OBJECT_ROTATE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fRotateSpeed);
  ELEMENT_FIELD(_fRotateAcc);
}

void MOVE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_vMoveDir);
  ELEMENT_FIELD(_fAcceSpeed);
  ELEMENT_FIELD(_fStartSpeed);
}

// Start speed times duration plus half the acceleration times its square: 2 and 1 over 3 seconds
// give 6 + 4.5 = 10.5. Scaling by 1e4 around the rounding keeps four decimals, so 1.23456 becomes
// 1.2346. The length of _vMoveDir isn't counted in.
float MOVE_ELEMENTDATA::GetMoveDistence() const {
  const float d = duration();
  return float(std::nearbyint(double(_fStartSpeed * d + 0.5f * _fAcceSpeed * d * d) * 1e4) / 1e4);
}

void KNOCK_BACK_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fBackDistence);
  ELEMENT_FIELD(_bFaceToSrc);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_fAcceSpeed);
}

void CHARGE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_fAcceSpeed);
  ELEMENT_FIELD(_fightedRound);
  ELEMENT_FIELD(_vOffset);
  ELEMENT_FIELD(_eTargetType, LinkTargetType::IntToType);
}

void TELEPORT_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fightedRound);
  ELEMENT_FIELD(_bAutoRotate);
  ELEMENT_FIELD(_bHideVisible);
  ELEMENT_FIELD(_vOffset);
  ELEMENT_FIELD(_eTeleportTarType, LinkTargetType::IntToType);
}

void ATTACKED_SHAKE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fShakeTime);
  ELEMENT_FIELD(_fShakeDistance);
  ELEMENT_FIELD(_bFaceTo);
}

}  // namespace client
