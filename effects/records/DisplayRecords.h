// The elements that act on the bound display itself: on how it looks, and on where it is.
#pragma once

#include "effects/records/ELEMENTDATA.h"
#include "platform/base/math.h"

namespace client {

// --- How it looks

// It plays an animation, as an event of its tree.
class ANIMATION_ELEMENTDATA : public UnitizedElementRecord<ANIMATION_ELEMENTDATA> {
 public:
  int32_t _uAnim = 1, _uAnimEvent = 10;
  int32_t _uAnimEndTime = 0;  // animation frames after which the event ends, if above 0
  float _fSpeed = 1;          // only stored: the request tells the speed

  void fields(ElementFields& f) override;
};

// It leaves fading copies of itself behind.
class AFTERIMAGE_ELEMENTDATA : public UnitizedElementRecord<AFTERIMAGE_ELEMENTDATA> {
 public:
  float _imgDuration = 1, _imgInterval = 0.2f;
  Color _imgMixColor{0.7f, 0.7f, 0.7f, 1};

  void fields(ElementFields& f) override;
};

// It flashes.
class COLOR_ELEMENTDATA : public UnitizedElementRecord<COLOR_ELEMENTDATA> {
 public:
  bool _light = true;
  float _lightValue = 0.5f;

  void fields(ElementFields& f) override;
};

// It is hidden, or shown.
class VISIBLE_ELEMENTDATA : public UnitizedElementRecord<VISIBLE_ELEMENTDATA> {
 public:
  bool _bShow = false;

  void fields(ElementFields& f) override;
};

// Those of its nodes that have this in their names are shown if they were hidden, and the other way round.
class INVERSE_VISIBLE_ELEMENTDATA : public UnitizedElementRecord<INVERSE_VISIBLE_ELEMENTDATA> {
 public:
  static constexpr std::string_view s_DEFAULT_NAME = "_open";
};

// It sinks and fades.
class DISPLAY_DEAD_ELEMENTDATA : public UnitizedElementRecord<DISPLAY_DEAD_ELEMENTDATA> {
 public:
  DISPLAY_DEAD_ELEMENTDATA() { _bPosBindSource = false; }

  Vec3 _vDropDir{0, -1, 0};
  float _fDropSpeed = 0.5f, _fTargetAlpha = 0;

  bool GetLoopEnable() const override { return false; }
  void fields(ElementFields& f) override;
};

// It grows or shrinks.
class OBJECT_SCALE_ELEMENTDATA : public ElementRecord<OBJECT_SCALE_ELEMENTDATA, ELEMENTDATA> {
 public:
  float _fTargetScale = 1.3f;
  // In the first seconds, and in the last ones it goes back to 1. Otherwise it takes all the time, and stays so.
  bool _bUseInOut = true;
  float _fInScaleTime = 0.3f, _fOutScaleTime = 0.5f;

  void fields(ElementFields& f) override;
};

// --- Where it is

// It spins.
class OBJECT_ROTATE_ELEMENTDATA : public ElementRecord<OBJECT_ROTATE_ELEMENTDATA, ELEMENTDATA> {
 public:
  float _fRotateSpeed = 5;  // turns a second
  float _fRotateAcc = 0;    // half of what that gains in a second

  void fields(ElementFields& f) override;
};

// It moves in a direction of the world.
class MOVE_ELEMENTDATA : public UnitizedElementRecord<MOVE_ELEMENTDATA> {
 public:
  Vec3 _vMoveDir{1, 0, 0};
  float _fStartSpeed = 0, _fAcceSpeed = 1;

  // How far it gets, to four decimals.
  float GetMoveDistence() const;

  bool GetLoopEnable() const override { return false; }
  void fields(ElementFields& f) override;
};

// It slides to the request's destination position; in 2D to the position of the other side.
class KNOCK_BACK_ELEMENTDATA : public UnitizedElementRecord<KNOCK_BACK_ELEMENTDATA> {
 public:
  KNOCK_BACK_ELEMENTDATA() { _bPosBindSource = false; }

  float _fSpeed = 8, _fAcceSpeed = 10;
  bool _bFaceToSrc = false;  // it turns to the other display first
  float _fBackDistence = 1;  // only stored

  bool GetLoopEnable() const override { return false; }
  bool EndTimeIsInvalid() const override { return true; }
  void fields(ElementFields& f) override;
};

// It runs to the request's destination position, or at the other display.
class CHARGE_ELEMENTDATA : public UnitizedElementRecord<CHARGE_ELEMENTDATA> {
 public:
  eLinkTargetType _eTargetType = eLinkTargetType::eLink2Pos;
  float _fSpeed = 8, _fAcceSpeed = 10;
  // At a display: it aims that far beside it, and stops short by this and half of that one's radius.
  Vec3 _vOffset;
  float _fightedRound = 0;
  bool _bAutoRotate = true;  // not stored

  bool GetLoopEnable() const override { return false; }
  bool EndTimeIsInvalid() const override { return true; }
  void fields(ElementFields& f) override;
};

// It jumps there at once.
class TELEPORT_ELEMENTDATA : public UnitizedElementRecord<TELEPORT_ELEMENTDATA> {
 public:
  eLinkTargetType _eTeleportTarType = eLinkTargetType::eLink2Pos;
  Vec3 _vOffset;
  float _fightedRound = 0;
  bool _bAutoRotate = true;   // faces the way that it jumped
  bool _bHideVisible = true;  // until the element ends

  void fields(ElementFields& f) override;
};

// It is pushed away from the other display and comes back.
class ATTACKED_SHAKE_ELEMENTDATA : public UnitizedElementRecord<ATTACKED_SHAKE_ELEMENTDATA> {
 public:
  float _fShakeTime = 1;  // counted in frames, 60 to a second
  float _fShakeDistance = 1;
  bool _bFaceTo = false;  // it turns to the other display first

  void fields(ElementFields& f) override;
};

}  // namespace client
