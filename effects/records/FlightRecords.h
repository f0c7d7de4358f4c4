// The elements with two ends: something flies from one to the other, or a beam joins them. _eFlightType tells where the
// ends are; in its names "Src" is the bound side and "Dest" the other one.
#pragma once

#include "effects/records/BindingRecords.h"

namespace client {

class BIND_DOUBLE_OBJECT_ELEMENTDATA : public ElementRecord<BIND_DOUBLE_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  eBoneName _targetBone = eBoneName::eEffect;         // _object1Bone is the one at the start
  eFlightType _eFlightType = eFlightType::eSrc2Dest;  // each class stores it at a place of its own

  eBoneName srcBone() const { return _bPosBindSource ? _object1Bone : _targetBone; }
  eBoneName targetBone() const { return _bPosBindSource ? _targetBone : _object1Bone; }

  void fields(ElementFields& f) override;
};

// A beam with a LinkTargetBehaviour.
class LINK_OBJECT_ELEMENTDATA : public ElementRecord<LINK_OBJECT_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA> {
 public:
  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// A beam with a LightingBoltBehaviour.
class LIGHTING_BLOT_ELEMENTDATA : public ElementRecord<LIGHTING_BLOT_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA> {
 public:
  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

class FLIGHT_BASE_ELEMENTDATA : public ElementRecord<FLIGHT_BASE_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA> {
 public:
  float _delayDestory = 0;   // how long it stays after its arrival
  bool _bAutoRotate = true;  // faces where it goes; each class stores it at a place of its own

  bool GetLoopEnable() const override { return false; }
  bool EndTimeIsInvalid() const override { return true; }
  void fields(ElementFields& f) override;
};

// Flies straight.
class FLIGHT_LINER_ELEMENTDATA : public ElementRecord<FLIGHT_LINER_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA> {
 public:
  float _fSpeed = 8, _fAccSpeed = 0;
  Vec3 _vOffsetTarget;      // of the end; _pos is that of the start
  bool _bFollowDst = true;  // else it flies on in its first direction, past the end
  // Only stored.
  Vec3 _srcPos, _srcDest;
  int32_t _eLerpType = 0;
  bool _bRotateY = false;

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// The same, as fast as the x of its offset keys says.
class FLIGHT_LINER_VARY_SPEED_ELEMENTDATA
    : public ElementRecord<FLIGHT_LINER_VARY_SPEED_ELEMENTDATA, FLIGHT_LINER_ELEMENTDATA> {};

// Flies level and weaves about its line.
class FLIGHT_SPLINE_ELEMLENTDATA : public ElementRecord<FLIGHT_SPLINE_ELEMLENTDATA, FLIGHT_LINER_ELEMENTDATA> {
 public:
  float _fAnmplitude = 2;
  int32_t _fCricle = 1;   // half waves
  float _fCenterPos = 1;  // below 1 the crests come earlier, above it later
  float _fRotate = 0;     // degrees about the line; 0 weaves up and down

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// Is thrown in an arc: _fAccSpeed is its gravity.
class FLIGHT_SPLINE3D_ELEMLENTDATA : public ElementRecord<FLIGHT_SPLINE3D_ELEMLENTDATA, FLIGHT_LINER_ELEMENTDATA> {
 public:
  FLIGHT_SPLINE3D_ELEMLENTDATA() {
    _fSpeed = 9;
    _fAccSpeed = -9;
  }

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
};

// Flies straight, with chance in both ends, and points up and down too.
class FLIGHT_LINER3D_ELEMENTDATA : public ElementRecord<FLIGHT_LINER3D_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA> {
 public:
  float _fSpeed = 8;
  float _fAccSpeed = 0;  // gained in each frame, however long
  // The offsets of both ends, and between which two they are further off by chance.
  Vec3 _vOffsetSrc, _vOffsetDest;
  bool _bRandomSrc = false, _bRandomDest = false;
  Vec3 _vOffsetRandSrc1, _vOffsetRandSrc2, _vOffsetRandDest1, _vOffsetRandDest2;
  bool _bUseDefalutRotate = false;  // begins with these Euler angles
  Vec3 _vDefalutRotate;

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// The same, through each of the request's _uOthers in turn.
class FLIGHT_THROUGH_ELEMENTDATA : public ElementRecord<FLIGHT_THROUGH_ELEMENTDATA, FLIGHT_LINER3D_ELEMENTDATA> {
 public:
  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
};

// Circles near its start before it flies, or near its end before it strikes.
class FLIGHT_SPECIAL_ELEMENTDATA : public ElementRecord<FLIGHT_SPECIAL_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA> {
 public:
  eSpecialFlyType _eSpecialFlyType = eSpecialFlyType::eSinToLiner;
  Vec3 _vRandomStartMin, _vRandomStartMax{1, 0, 0.3f};  // the box of the centre of a circle at the start
  float _fSinTime = 0.5f;                               // how long it circles
  float _fSinSpeed = 8, _fSinAccSpeed = 0;              // in radians
  float _fSinRadius = 0.7f, _fSinAccRadius = 0;
  float _fLinerSpeed = 16, _fLinerAccSpeed = 0;

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

}  // namespace client
