/*
 * Stores, copies and searches a combine, which is a list of elements of mixed types with its
 * settings and keys. One fields() both reads and writes, and asks for the form and the version
 * where the layouts differ.
 */
#include "effects/records/ELEMENTCOMBINE_DATA.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "effects/records/DisplayRecords.h"
#include "effects/records/ElementFields.h"

namespace client {

using Form = ElementFields::Form;

void ELEMENTCOMBINE_SUB_DATA::fields(ElementFields& f) {
  ELEMENT_FIELD(_bNeedSrcHandle);
  ELEMENT_FIELD(_bNeedDestHandle);
  ELEMENT_FIELD(_bNeedSrcPosition);
  ELEMENT_FIELD(_bNeedDestPosition);
  // This caps the record itself, not just the text, and does so even for versions that don't store
  // the value.
  if (f.form == Form::Text && !f.reads)
    _fMinBlankTime = std::min(_fMinBlankTime, ELEMENT_GLOBAL_DATA::s_EngineElementLimitTime);
  if (f.version >= 37) ELEMENT_FIELD(_fMinBlankTime);
}

void ELEMENTCOMBINE_DATA::fields(ElementFields& f) {
  f.marker(ELEMENT_GLOBAL_DATA::FLAG_COMBINE);
  ELEMENT_FIELD(_uID);
  ELEMENT_FIELD(_strDesc);
  ELEMENT_FIELD(_strClass);
  if (f.form == Form::Text && f.reads) {
    f.marker({});
    // Read from text, the life time is 5 whatever was written.
    _fLifeTime = 5;
  } else {
    ELEMENT_FIELD(_fLifeTime);
  }
  ELEMENT_FIELD(_bForeverAlive);
  ELEMENT_FIELD(_creatNumWeight);
  ELEMENT_FIELD(_bRepeat);
  if (f.version >= 32) ELEMENT_FIELD(_bHasDisplayAnim);
  if (f.version == 33) f.unused(int32_t(0));
  if (f.version >= 34) _subData.fields(f);
  // The named form holds only the settings, neither elements nor keys.
  if (f.form == Form::Named) return;
  // Reading has to create each element, as its class depends on the data; writing needs every
  // pointer set.
  f.list(_listElement, [&f](std::shared_ptr<ELEMENTDATA>& element) {
    if (f.reads)
      element = ELEMENTDATA::LoadAndNew(f);
    else
      element->fields(f);
  });
  f.list(_listKeys);
}

std::shared_ptr<ELEMENTCOMBINE_DATA> ELEMENTCOMBINE_DATA::Clone() const {
  const auto copy = std::make_shared<ELEMENTCOMBINE_DATA>(*this);
  // The copied list still shares its elements with the source, so each is replaced by its own
  // clone.
  for (std::shared_ptr<ELEMENTDATA>& element : copy->_listElement) element = element->Clone();
  return copy;
}

bool ELEMENT_ANIMATION_INFO_DATA::GetAnimationInfo(const ELEMENTCOMBINE_DATA& combine) {
  // Runs from the back, so the last animation wins. Without one, the old values stay.
  for (size_t i = combine._listElement.size(); i-- > 0;)
    if (const auto* animation = dynamic_cast<const ANIMATION_ELEMENTDATA*>(combine._listElement[i].get())) {
      *this = {animation->_fBeingTime, float(animation->_nBeAttackTime) * GlobalConfig::s_fAnimFPS, animation->_uAnim,
               animation->_uAnimEvent};
      return true;
    }
  return false;
}

}  // namespace client
