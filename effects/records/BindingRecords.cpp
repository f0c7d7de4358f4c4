/*
 * Lists the stored fields of the elements that are bound to a bone or a position. Each fields()
 * passes those of its base class first and then its own, and the same calls serve reading and
 * writing. Their order is therefore the layout of the data, and differs in places from the order
 * in the header. Fields that came later are passed only from their version on.
 * GetLocationReplaceName picks the name in an ElementCombineLocation that belongs to the kind of
 * binding.
 */
#include "effects/records/BindingRecords.h"

#include "effects/combines/ElementCombineLocation.h"
#include "effects/records/ElementFields.h"

namespace client {

// Derived records such as sounds and orbits share this name unless they override it.
std::string_view BIND_OBJECT_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sBindBoneResName;
}

void BIND_OBJECT_ELEMENTDATA::fields(ElementFields& f) {
  RESOURCE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_pos);
  ELEMENT_FIELD(_bAutoDisplayScale);
  ELEMENT_FIELD(_object1Bone, BoneName::IntToType);
  ELEMENT_FIELD(_bInnerRotate);
  ELEMENT_FIELD(_iSortingOrder);
  ELEMENT_FIELD(_bNeedRotation);
  // Data before version 27 ends here, and these three keep the values they had, in a new record
  // their defaults.
  if (f.version >= 27) {
    ELEMENT_FIELD(_bFollowAbsoluteSize);
    ELEMENT_FIELD(_fScaleDelta);
    ELEMENT_FIELD(_bIsScaleOffset);
  }
}

std::string_view BIND_POSITION_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sBindPosResName;
}

void BIND_POSITION_ELEMENTDATA::fields(ElementFields& f) {
  RESOURCE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_vOffsetCenter);
  ELEMENT_FIELD(_bAutoDisplayScale);
  // This one stands in the middle: version 37 goes straight from _bAutoDisplayScale to
  // _bRandomRadius. Passing it without the test would shift all that follows, in the derived
  // records too.
  if (f.version >= 38) ELEMENT_FIELD(_bUseCustomRotate);
  ELEMENT_FIELD(_bRandomRadius);
  ELEMENT_FIELD(_vOffsetCenterR1);
  ELEMENT_FIELD(_vOffsetCenterR2);
}

void FOLLOW_OBJECT_ELEMENTDATA::fields(ElementFields& f) {
  BIND_POSITION_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_eFollowBone, BoneName::IntToType);
  ELEMENT_FIELD(_bFollowObjDestory);
  // The base class has a test of its own, so version 38 holds _bUseCustomRotate but not this flag.
  if (f.version >= 39) ELEMENT_FIELD(_bForceToGround);
}

void OBJECT_TO_OBJECT_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_boneOffset);
  ELEMENT_FIELD(_boneName, BoneName::IntToType);
}

void OBJECT_TO_POSITION_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_targetpos);
}

void SOUND_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_eSoundType, LinkTargetType::IntToType);
  ELEMENT_FIELD(_bIs3DSound);
}

// The start and the speed of each value are stored as a pair: angle, radius, height.
void SPIRAL_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fAngleDefault);
  ELEMENT_FIELD(_fAngelSpeed);
  ELEMENT_FIELD(_fRadiusDefault);
  ELEMENT_FIELD(_fRadiusSpeed);
  ELEMENT_FIELD(_fYUpDefault);
  ELEMENT_FIELD(_fYUpSpeed);
  ELEMENT_FIELD(_eSpiralType, LinkTargetType::IntToType);
}

// It derives from the position record but has a name of its own, so a replacement for
// _sBindPosResName doesn't reach it.
std::string_view WEAPON_ROTATE_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sWeaponRotResName;
}

void WEAPON_ROTATE_ELEMENTDATA::fields(ElementFields& f) {
  // This passes _vOffsetCenter as well, so the height of 1.5 from the constructor holds only until
  // a record is read.
  BIND_POSITION_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fsRotateSpeed);
  ELEMENT_FIELD(_fsRotateAcc);
  ELEMENT_FIELD(_fsRevolutionSpeed);
  ELEMENT_FIELD(_fsRevolutionAcc);
  ELEMENT_FIELD(_fsRevolutionRadius);
  ELEMENT_FIELD(_fsObjectScale);
  ELEMENT_FIELD(_fsAutoRotZ);
}

void RANDOM_FLY_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_uCreatNum);
  ELEMENT_FIELD(_fMaxRadius);
  ELEMENT_FIELD(_fDelay);
}

void DROP_FLY_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_fAccSpeed);
  ELEMENT_FIELD(_bAutoRotate);
  ELEMENT_FIELD(_fEndRandomRadiusMin);
  ELEMENT_FIELD(_fEndRandomRadiusMax);
}

void DROP_ITEM_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  // A drop may have raised this mutable value, and a record written afterwards holds the raised
  // one.
  ELEMENT_FIELD(_fDropTime);
  ELEMENT_FIELD(_fAmplitude);
  ELEMENT_FIELD(_fStartRandomRadiusMin);
  ELEMENT_FIELD(_fStartRandomRadiusMax);
  ELEMENT_FIELD(_vRotateNum);
  ELEMENT_FIELD(_insertToLand);
  ELEMENT_FIELD(_fRotateUnitDis);
  // Nothing plays by this flag, but it must keep its place, or the two heights behind it would be
  // read from the wrong spot.
  ELEMENT_FIELD(_bUseSrcPosition);
  ELEMENT_FIELD(_fStartHeightMin);
  ELEMENT_FIELD(_fStartHeightMax);
}

}  // namespace client
