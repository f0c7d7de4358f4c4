/*
 * Reads and writes the stored fields of elements. For reading, LoadAndNew takes the marker and the
 * type, has the factory make a record for that type and lets the record's own fields() go on from
 * there. For writing, fields() puts out marker and type itself, so the two paths must keep the
 * same order.
 */
#include "effects/records/ELEMENTDATA.h"

#include "core/LDebug.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/records/ElementFields.h"
#include "effects/tracks/ElementTrackFactory.h"
#include "platform/base/error.h"
#include "platform/base/number.h"

namespace client {

using Form = ElementFields::Form;

std::shared_ptr<ELEMENTDATA> ELEMENTDATA::LoadAndNew(KerrowStream& stream) {
  ElementReader reader(stream);
  return LoadAndNew(reader);
}

std::shared_ptr<ELEMENTDATA> ELEMENTDATA::LoadAndNewByStr(ElementKerrowText& text) {
  ElementReader reader(text);
  return LoadAndNew(reader);
}

std::shared_ptr<ELEMENTDATA> ELEMENTDATA::LoadAndNew(ElementFields& f) {
  f.marker(ELEMENT_GLOBAL_DATA::FLAG_LOCUS);
  eElementType _eType = eElementType::eNone;
  // Cast without IntToType, which would turn an unknown number into eNone: 999 stays 999 and shows
  // up in the message below.
  ELEMENT_FIELD(_eType, +[](int32_t number) { return eElementType(number); });
  const std::shared_ptr<ELEMENTDATA> record = ElementTrackFactory::CreateElementData(_eType);
  if (!record) throw BadData("there is no type of element " + toText(int32_t(_eType)));
  record->fields(f);
  return record;
}

void ELEMENTDATA::fields(ElementFields& f) {
  // An end time of 120000 becomes 99999, and so does whatever a record holds that ends by
  // arriving.
  const auto limitEndTime = [this] {
    if (EndTimeIsInvalid() || _fEndTime > ELEMENT_GLOBAL_DATA::MAX_TIME_VALUE)
      _fEndTime = ELEMENT_GLOBAL_DATA::MAX_TIME_VALUE;
  };
  if (!f.reads) {
    f.marker(ELEMENT_GLOBAL_DATA::FLAG_LOCUS);
    ELEMENT_FIELD(_eType, ElementType::IntToType);
    // Writing text changes the record itself here; the binary form writes the end time as it
    // stands.
    if (f.form == Form::Text) limitEndTime();
  }
  ELEMENT_FIELD(_fBeingTime);
  ELEMENT_FIELD(_fEndTime);
  if (f.reads) limitEndTime();
  ELEMENT_FIELD(_bPosBindSource);
  ELEMENT_FIELD(_nParentIndex);
  ELEMENT_FIELD(_nSelfIndex);
  ELEMENT_FIELD(_nLinkFlag, EleDataLinkType::IntToType);
  ELEMENT_FIELD(_nBeAttackTime);
  ELEMENT_FIELD(_bEnable);
  ELEMENT_FIELD(_bClamp);
  // Older data has one flag for both, so the rotation follows the position, which must have been
  // read by now.
  if (f.version >= 29)
    ELEMENT_FIELD(_bRotBindSource);
  else
    _bRotBindSource = _bPosBindSource;
  if (f.version >= 31) ELEMENT_FIELD(_bUpdateScaleEnable);
}

void RESOURCE_ELEMENTDATA::fields(ElementFields& f) {
  ELEMENTDATA::fields(f);
  // Only the game's own file has numbers; a sound can do with its name.
  if (f.form == Form::Binary && !f.reads && _uResID == 0 && !_sResName.empty() && _eType != eElementType::eSound)
    LDebug::Error("元素数据，在打包的时候没有自动校正id!", _sResName);
  // Text is written with 0 in the number's place, so reading it back loses the number. The named
  // form leaves it out altogether.
  if (f.form == Form::Binary || (f.form == Form::Text && f.reads))
    ELEMENT_FIELD(_uResID);
  else
    f.unused(int32_t(0));
  ELEMENT_FIELD(_sResName);
  ELEMENT_FIELD(_bInnerScale);
  if (f.version >= 30) ELEMENT_FIELD(_bCanReplaceByClinet);
}

int32_t RESOURCE_ELEMENTDATA::GetRealResID(const ElementCombineLocation* location) const {
  if (!location || !_bCanReplaceByClinet) return _uResID;
  const std::string_view name = GetLocationReplaceName(*location);
  if (name.empty()) return _uResID;
  // An id of 0 counts as not found; the element then falls back to its own resource.
  if (const int32_t id = ElementCombineUtil::GetResId(name)) return id;
  LDebug::Warning("元素px替换资源id获取失败！！", name, " " + toText(location->_uElementCombineID), 2);
  return _uResID;
}

}  // namespace client
