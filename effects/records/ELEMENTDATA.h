// ELEMENTDATA: one element of an effect combine as it is defined: when it begins and ends, on which side of the request
// it acts, and what it waits for. Each type adds its own fields (ElementTypes.inc); a track plays it.
//
// The "bound" display or position is the request's source with _bPosBindSource, else its destination; the "other" is
// the opposite one. Times are seconds, speeds units a second.
#pragma once

#include <memory>

#include "effects/records/ELEMENTSTREAMDATA.h"
#include "effects/records/ElementEnums.h"

namespace client {

class ElementCombineLocation;

class ELEMENTDATA : public ELEMENTSTREAMDATA {
 public:
  eElementType _eType = eElementType::eNone;
  bool _bEnable = true;
  float _fBeingTime = 0, _fEndTime = 0;  // since the combine began
  bool _bPosBindSource = true, _bRotBindSource = true;
  bool _bUpdateScaleEnable = true;  // its clock runs as fast as the request says
  // By which callbacks and other elements name it, and the element that it waits for.
  int32_t _nSelfIndex = -1, _nParentIndex = -1;
  eEleDataLinkType _nLinkFlag = eEleDataLinkType::eNone;
  int32_t _nBeAttackTime = -1;  // the animation frame in which it reports a hit
  bool _bClamp = true;          // only stored
  int32_t _nMemberNums = -1;    // only copied

  // A record of the class and with the type that the data names. An unknown type throws BadData.
  static std::shared_ptr<ELEMENTDATA> LoadAndNew(KerrowStream& stream);
  static std::shared_ptr<ELEMENTDATA> LoadAndNewByStr(ElementKerrowText& text);
  static std::shared_ptr<ELEMENTDATA> LoadAndNew(ElementFields& reader);

  float duration() const { return _fEndTime - _fBeingTime; }
  // A combine that lives for ever may stretch it.
  virtual bool GetLoopEnable() const { return true; }
  // It ends by arriving somewhere, and reports a hit then.
  virtual bool EndTimeIsInvalid() const { return false; }
  // The animation frames by which it is put off when a request asks for unitized time.
  virtual int32_t UnitizationAddFrame() const { return 0; }

  virtual std::shared_ptr<ELEMENTDATA> Clone() const { return std::make_shared<ELEMENTDATA>(*this); }
  // Into a record of the same class or of one derived from it; any other stays as it is.
  virtual ELEMENTDATA& CloneTo(ELEMENTDATA& other) const { return other = *this; }

  // Writers begin with the marker and the type; readers come behind them, see LoadAndNew.
  void fields(ElementFields& f) override;
};

// Stands between a record class and its base, and lets it be copied.
template <class Record, class Base>
class ElementRecord : public Base {
 public:
  std::shared_ptr<ELEMENTDATA> Clone() const override { return std::make_shared<Record>(self()); }
  ELEMENTDATA& CloneTo(ELEMENTDATA& other) const override {
    if (Record* same = dynamic_cast<Record*>(&other)) *same = self();
    return other;
  }

 private:
  const Record& self() const { return static_cast<const Record&>(*this); }
};

// The same for those that are put off by a frame in unitized time.
template <class Record, class Base = ELEMENTDATA>
class UnitizedElementRecord : public ElementRecord<Record, Base> {
 public:
  int32_t UnitizationAddFrame() const override { return 1; }
};

// An element that shows or plays a resource.
class RESOURCE_ELEMENTDATA : public ElementRecord<RESOURCE_ELEMENTDATA, ELEMENTDATA> {
 public:
  int32_t _uResID = 0;  // given when the definitions are packed; 0 shows nothing
  std::string _sResName;
  bool _bInnerScale = true;  // as large as the bound display
  bool _bCanReplaceByClinet = true;

  // The resource that the request names in its place, or else its own.
  int32_t GetRealResID(const ElementCombineLocation* location) const;
  virtual std::string_view GetLocationReplaceName(const ElementCombineLocation& location) const { return {}; }
  void fields(ElementFields& f) override;
};

}  // namespace client
