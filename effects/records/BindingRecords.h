// The elements that put a resource on a bone, at a position or into an orbit, and those that scatter and drop things.
#pragma once

#include "effects/records/ELEMENTDATA.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"

namespace client {

// Hangs on a bone of the bound display.
class BIND_OBJECT_ELEMENTDATA : public ElementRecord<BIND_OBJECT_ELEMENTDATA, RESOURCE_ELEMENTDATA> {
 public:
  eBoneName _object1Bone = eBoneName::eEffect;
  Vec3 _pos;                       // from the bone
  bool _bNeedRotation = true;      // turns with the bone
  bool _bAutoDisplayScale = true;  // grows with the display
  int32_t _iSortingOrder = 0;      // unless the request has one
  bool _bIsScaleOffset = false;    // as large as the display, and _fScaleDelta more
  float _fScaleDelta = 0;
  bool _bInnerRotate = true, _bFollowAbsoluteSize = false;  // only stored

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// Stands at the bound position.
class BIND_POSITION_ELEMENTDATA : public ElementRecord<BIND_POSITION_ELEMENTDATA, RESOURCE_ELEMENTDATA> {
 public:
  Vec3 _vOffsetCenter;
  bool _bRandomRadius = false;  // and somewhere between these two further
  Vec3 _vOffsetCenterR1, _vOffsetCenterR2;
  bool _bUseCustomRotate = true;    // turned as the request says
  bool _bAutoDisplayScale = false;  // only stored

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// These two play only while the quality allows dissolving.
class DISSOLVE_BIND_OBJECT_ELEMENTDATA
    : public ElementRecord<DISSOLVE_BIND_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {};

class DISSOLVE_BIND_POSTION_ELEMENTDATA
    : public ElementRecord<DISSOLVE_BIND_POSTION_ELEMENTDATA, BIND_POSITION_ELEMENTDATA> {};

// Goes where a bone of the bound display goes. Without _bUseCustomRotate it faces the other display.
class FOLLOW_OBJECT_ELEMENTDATA : public ElementRecord<FOLLOW_OBJECT_ELEMENTDATA, BIND_POSITION_ELEMENTDATA> {
 public:
  eBoneName _eFollowBone = eBoneName::eEffect;
  bool _bFollowObjDestory = true;  // ends when the display dies or is gone
  bool _bForceToGround = false;

  std::string_view GetLocationReplaceName(const ElementCombineLocation&) const override { return {}; }
  void fields(ElementFields& f) override;
};

// No type of element uses these two.
class OBJECT_TO_OBJECT_ELEMENTDATA : public ElementRecord<OBJECT_TO_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  eBoneName _boneName = eBoneName::eEffect;
  Vec3 _boneOffset;

  void fields(ElementFields& f) override;
};

class OBJECT_TO_POSITION_ELEMENTDATA : public ElementRecord<OBJECT_TO_POSITION_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  Vec3 _targetpos;

  void fields(ElementFields& f) override;
};

// The sound event _sResName. The x of its offset keys is the volume, which the studio's events don't heed.
class SOUND_ELEMENTDATA : public ElementRecord<SOUND_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  bool _bIs3DSound = true;
  eLinkTargetType _eSoundType = eLinkTargetType::eLink2Pos;  // in 3D: at the bound position, or on the bone

  void fields(ElementFields& f) override;
};

// --- Orbits

// Circles the bound display or position. Angle (radians), radius and height each have a start and a speed.
class SPIRAL_ELEMENTDATA : public ElementRecord<SPIRAL_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  float _fAngleDefault = 1, _fAngelSpeed = 0;
  float _fRadiusDefault = 1, _fRadiusSpeed = 0.1f;
  float _fYUpDefault = 0, _fYUpSpeed = 0;  // in the world, not above the centre
  eLinkTargetType _eSpiralType = eLinkTargetType::eLink2Obj;

  void fields(ElementFields& f) override;
};

// Spins while it revolves around the bound position. Speeds are turns a second, accelerations half of what they gain in
// a second.
class WEAPON_ROTATE_ELEMENTDATA : public ElementRecord<WEAPON_ROTATE_ELEMENTDATA, BIND_POSITION_ELEMENTDATA> {
 public:
  WEAPON_ROTATE_ELEMENTDATA() { _vOffsetCenter.y = 1.5f; }

  float _fsRotateSpeed = 4, _fsRotateAcc = 0;
  float _fsRevolutionSpeed = 1, _fsRevolutionAcc = 0, _fsRevolutionRadius = 2;
  float _fsObjectScale = 1;
  bool _fsAutoRotZ = true;  // lies on its side

  std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const override;
  void fields(ElementFields& f) override;
};

// --- Scattering and dropping

// Copies of the resource leave the bone in a ring and wander about.
class RANDOM_FLY_ELEMENTDATA : public ElementRecord<RANDOM_FLY_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  uint32_t _uCreatNum = 4;
  float _fSpeed = 15;
  float _fMaxRadius = 7;  // beyond it they turn back
  float _fDelay = 0;      // only stored

  void fields(ElementFields& f) override;
};

// The request's display _uItemFlyHandleID flies to the bone.
class DROP_FLY_ELEMENTDATA : public ElementRecord<DROP_FLY_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  float _fSpeed = 8, _fAccSpeed = 2;
  bool _bAutoRotate = false;
  Vec3 _fEndRandomRadiusMin{-0.5f, 0, -0.5f}, _fEndRandomRadiusMax{0.5f, 0, 0.5f};  // where it ends, from the bone

  void fields(ElementFields& f) override;
};

// The request's display _uDropItemHandleID is thrown from the bone to its _vDropItemPos.
class DROP_ITEM_ELEMENTDATA : public ElementRecord<DROP_ITEM_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA> {
 public:
  mutable float _fDropTime = 6;                                     // the first drop raises it to 0.01 at least
  float _fAmplitude = 2;                                            // its speed upwards at the start
  float _fStartRandomRadiusMin = 0, _fStartRandomRadiusMax = 0.5f;  // how far beside the bone it starts
  float _fStartHeightMin = 1, _fStartHeightMax = 3;                 // and how high above the ground
  Vec3 _vRotateNum{0, 0, 1};                                        // turns about each axis
  float _fRotateUnitDis = 0;                                        // on each such distance, if there is one
  bool _insertToLand = false;                                       // only its first child turns
  bool _bUseSrcPosition = false;                                    // only stored

  bool GetLoopEnable() const override { return false; }
  bool EndTimeIsInvalid() const override { return true; }
  void fields(ElementFields& f) override;
};

}  // namespace client
