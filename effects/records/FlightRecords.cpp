/*
 * Lists the stored fields of each two-ended element and answers which resource name of a combine
 * location stands in for the element's own. Each fields() first runs that of its base, then adds
 * its own lines, so a record goes from the root class down to the most derived one. The sequence
 * of the ELEMENT_FIELD lines is the layout, whatever the order of the members in the header; a
 * moved line changes what existing data means.
 */
#include "effects/records/FlightRecords.h"

#include "effects/combines/ElementCombineLocation.h"
#include "effects/records/ElementFields.h"

namespace client {

// _eFlightType is a member of this class but is left to the derived ones, as they place it
// differently: right after _targetBone in LINK_OBJECT_ELEMENTDATA, after _srcDest in
// FLIGHT_LINER_ELEMENTDATA, last in FLIGHT_LINER3D_ELEMENTDATA.
void BIND_DOUBLE_OBJECT_ELEMENTDATA::fields(ElementFields& f) {
  BIND_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_targetBone, BoneName::IntToType);
}

std::string_view LINK_OBJECT_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sLinkResName;
}

void LINK_OBJECT_ELEMENTDATA::fields(ElementFields& f) {
  BIND_DOUBLE_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_eFlightType, FlightType::IntToType);
}

std::string_view LIGHTING_BLOT_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sLightingBoltResName;
}

void LIGHTING_BLOT_ELEMENTDATA::fields(ElementFields& f) {
  BIND_DOUBLE_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_eFlightType, FlightType::IntToType);
}

// _bAutoRotate is left out here for the same reason as the flight type: it follows _fSpeed in one
// derived class and _fAccSpeed or _fLinerAccSpeed in others.
void FLIGHT_BASE_ELEMENTDATA::fields(ElementFields& f) {
  BIND_DOUBLE_OBJECT_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_delayDestory);
}

std::string_view FLIGHT_LINER_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._s2DFlyResName;
}

// The spline records begin with this whole list, so a field added here shifts _fAnmplitude and
// what follows it too.
void FLIGHT_LINER_ELEMENTDATA::fields(ElementFields& f) {
  FLIGHT_BASE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_srcPos);
  ELEMENT_FIELD(_srcDest);
  ELEMENT_FIELD(_eFlightType, FlightType::IntToType);
  ELEMENT_FIELD(_eLerpType);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_bAutoRotate);
  ELEMENT_FIELD(_bRotateY);
  ELEMENT_FIELD(_fAccSpeed);
  ELEMENT_FIELD(_vOffsetTarget);
  ELEMENT_FIELD(_bFollowDst);
}

std::string_view FLIGHT_SPLINE_ELEMLENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sSplineFlyResName;
}

void FLIGHT_SPLINE_ELEMLENTDATA::fields(ElementFields& f) {
  FLIGHT_LINER_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fAnmplitude);
  ELEMENT_FIELD(_fCenterPos);
  ELEMENT_FIELD(_fCricle);
  ELEMENT_FIELD(_fRotate);
}

// Without this override the thrown arc would answer with the _s2DFlyResName of its base.
std::string_view FLIGHT_SPLINE3D_ELEMLENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sSplineFlyResName;
}

std::string_view FLIGHT_LINER3D_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._s3DFlyResName;
}

// Builds on FLIGHT_BASE_ELEMENTDATA and not on the liner, hence its own speeds, here side by side.
void FLIGHT_LINER3D_ELEMENTDATA::fields(ElementFields& f) {
  FLIGHT_BASE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_fSpeed);
  ELEMENT_FIELD(_fAccSpeed);
  ELEMENT_FIELD(_bAutoRotate);
  ELEMENT_FIELD(_vOffsetSrc);
  ELEMENT_FIELD(_vOffsetDest);
  ELEMENT_FIELD(_bRandomSrc);
  ELEMENT_FIELD(_vOffsetRandSrc1);
  ELEMENT_FIELD(_vOffsetRandSrc2);
  ELEMENT_FIELD(_bRandomDest);
  ELEMENT_FIELD(_vOffsetRandDest1);
  ELEMENT_FIELD(_vOffsetRandDest2);
  ELEMENT_FIELD(_bUseDefalutRotate);
  ELEMENT_FIELD(_vDefalutRotate);
  ELEMENT_FIELD(_eFlightType, FlightType::IntToType);
}

std::string_view FLIGHT_THROUGH_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sBindBoneResName;
}

std::string_view FLIGHT_SPECIAL_ELEMENTDATA::GetLocationReplaceName(const ElementCombineLocation& location) const {
  return location._sSpecialFlyResName;
}

void FLIGHT_SPECIAL_ELEMENTDATA::fields(ElementFields& f) {
  FLIGHT_BASE_ELEMENTDATA::fields(f);
  ELEMENT_FIELD(_vRandomStartMin);
  ELEMENT_FIELD(_vRandomStartMax);
  ELEMENT_FIELD(_fSinTime);
  ELEMENT_FIELD(_fSinSpeed);
  ELEMENT_FIELD(_fSinAccSpeed);
  ELEMENT_FIELD(_fSinRadius);
  ELEMENT_FIELD(_fSinAccRadius);
  ELEMENT_FIELD(_fLinerSpeed);
  ELEMENT_FIELD(_fLinerAccSpeed);
  ELEMENT_FIELD(_bAutoRotate);
  ELEMENT_FIELD(_eFlightType, FlightType::IntToType);
  ELEMENT_FIELD(_eSpecialFlyType, SpecialFlyType::IntToType);
}

}  // namespace client
