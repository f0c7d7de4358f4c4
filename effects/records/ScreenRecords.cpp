/*
 * Lists the stored fields of the screen and timing elements, those of the base first. Camera shake
 * and slow motion build directly on ELEMENTDATA, the others on RESOURCE_ELEMENTDATA, so the latter
 * carry its fields too.
 */
#include "effects/records/ScreenRecords.h"

#include "effects/records/ElementFields.h"

namespace client {

void CAMERA_EFFECT_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fXSpeed);
  ELEMENT_FIELD(_fYSpeed);
  ELEMENT_FIELD(_fZSpeed);
  ELEMENT_FIELD(_fXDecay);
  ELEMENT_FIELD(_fYDecay);
  ELEMENT_FIELD(_fZDecay);
  // Data below version 28 has no such value, so the field is passed over and keeps its initial
  // true.
  if (f.version >= 28) ELEMENT_FIELD(_bIsShakeFocus);
}

void POST_EFFECT_ELEMENTDATA::fields(ElementFields& f) {
  RESOURCE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_ePostEffectType, PostEffectType::GetPostEffectByUint);
}

// The fade-out is stored before the fade-in, against the order of the members.
void SLOWMOTION_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fFadeOut);
  ELEMENT_FIELD(_fFadeIn);
  ELEMENT_FIELD(_fSpeed);
}

void FOOT_PRINT_ELEMENTDATA::fields(ElementFields& f) {
  RESOURCE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fStartScale);
  ELEMENT_FIELD(_fStartAlpha);
  ELEMENT_FIELD(_fEndScale);
  ELEMENT_FIELD(_fEndAlpha);
  ELEMENT_FIELD(_fRotateSpeed);
  ELEMENT_FIELD(_fPrintTime);
  ELEMENT_FIELD(_fGridWidth);
  ELEMENT_FIELD(_fGridHeight);
  ELEMENT_FIELD(_fRoundSizeW);
  ELEMENT_FIELD(_fRoundSizeH);
  ELEMENT_FIELD(_fRoundDrawMinTime);
  ELEMENT_FIELD(_fRoundDrawMaxTime);
  ELEMENT_FIELD(_uSegmentWNum);
  ELEMENT_FIELD(_uSegmentHNum);
}

}  // namespace client
