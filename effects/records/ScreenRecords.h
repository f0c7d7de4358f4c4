// The elements that act on the view, and those that only take their time.
#pragma once

#include "effects/records/ELEMENTDATA.h"
#include "render/post/PostEffectType.h"

namespace client {

// The camera shakes, if the player's own figure takes part.
class CAMERA_EFFECT_ELEMENTDATA : public UnitizedElementRecord<CAMERA_EFFECT_ELEMENTDATA> {
 public:
  float _fXSpeed = 1, _fYSpeed = 1, _fZSpeed = 1;  // how hard at first
  float _fXDecay = 0, _fYDecay = 0, _fZDecay = 0;  // and how much less after each second
  bool _bIsShakeFocus = true;                      // what it looks at, not the camera itself

  void fields(ElementFields& f) override;
};

// A post effect lies over the request's world. The resource is its texture, the offset keys are its parameters.
class POST_EFFECT_ELEMENTDATA : public UnitizedElementRecord<POST_EFFECT_ELEMENTDATA, RESOURCE_ELEMENTDATA> {
 public:
  ePostEffectType _ePostEffectType = ePostEffectType::eSceneDistortion;

  void fields(ElementFields& f) override;
};

// The resource hangs in front of the camera.
class SPRITE_ELEMENTDATA : public UnitizedElementRecord<SPRITE_ELEMENTDATA, RESOURCE_ELEMENTDATA> {};

// --- These show nothing; their fields are only stored

class SCENE_LIGHTING_ELEMENTDATA : public ElementRecord<SCENE_LIGHTING_ELEMENTDATA, RESOURCE_ELEMENTDATA> {};

class HEAD_TITLE_ELEMENTDATA : public ElementRecord<HEAD_TITLE_ELEMENTDATA, RESOURCE_ELEMENTDATA> {};

class SLOWMOTION_ELEMENTDATA : public ElementRecord<SLOWMOTION_ELEMENTDATA, ELEMENTDATA> {
 public:
  float _fFadeIn = 0, _fFadeOut = 0, _fSpeed = 0;

  void fields(ElementFields& f) override;
};

class FOOT_PRINT_ELEMENTDATA : public ElementRecord<FOOT_PRINT_ELEMENTDATA, RESOURCE_ELEMENTDATA> {
 public:
  float _fStartScale = 0, _fStartAlpha = 1, _fEndScale = 0, _fEndAlpha = 1;
  float _fRotateSpeed = 0, _fPrintTime = 2;
  float _fGridWidth = 0.5f, _fGridHeight = 0.5f;
  float _fRoundSizeW = 1, _fRoundSizeH = 0.5f, _fRoundDrawMinTime = 0.1f, _fRoundDrawMaxTime = 1;
  int32_t _uSegmentWNum = 3, _uSegmentHNum = 3;

  void fields(ElementFields& f) override;
};

}  // namespace client
