/*
 * Resets and copies pooled play requests and reads their track lifetimes from text.
 * ParseTrackLifeTime looks the combine up, so _uElementCombineID has to be set before it is
 * called.
 */
#include "effects/combines/ElementCombineLocation.h"

#include "effects/combines/ElementCombineSingleton.h"
#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

ElementCombineLocation* ElementCombineLocation::New() {
  return PoolManager::Inst()->New<ElementCombineLocation>(ePoolObjectType::eElementLocation);
}

void ElementCombineLocation::Initialize() {
  // Assigning a fresh base resets all wishes at once; the fields set during play follow singly.
  static_cast<ElementPlayWishes&>(*this) = {};
  _SetPostition.clear();
  _uHandleID = 0;
  _bIsLimitState = false;
  _oAddToItemData = nullptr;
  _oAddToGroupData = nullptr;
}

void ElementCombineLocation::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  PoolObject::CloneTo(other, bShallowCopy);
  // The handle, limit state and counting records belong to one play and are not copied.
  if (auto* request = dynamic_cast<ElementCombineLocation*>(other)) static_cast<ElementPlayWishes&>(*request) = *this;
}

void ElementCombineLocation::ParseTrackLifeTime(std::string_view text) {
  if (text.empty()) return;
  const std::vector<std::string_view> pieces = splitViews(text, ",");
  if (pieces.size() % 2 != 0) return;
  const auto combine = ElementCombineSingleton::Inst()->GetElementCombineData(_uElementCombineID);
  if (!combine) return;
  _dicTrackLifeTimeOutter.clear();
  for (size_t i = 0; i < pieces.size(); i += 2) {
    const std::optional<int32_t> place = parseInt32(pieces[i]), milliseconds = parseInt32(pieces[i + 1]);
    // One unreadable number drops the pairs already taken, too.
    if (!place || !milliseconds) return _dicTrackLifeTimeOutter.clear();
    // A negative place becomes a huge size_t and fails the bound. "0,500,2,1000" gives 0.5 s for
    // place 0 and 1 s for place 2, if both are eAttachPos; of repeated places the first counts.
    if (size_t(*place) < combine->_listElement.size() && *milliseconds >= 0 &&
        combine->_listElement[size_t(*place)]->_eType == eElementType::eAttachPos)
      _dicTrackLifeTimeOutter.emplace(*place, float(*milliseconds) * 0.001f);
  }
}

int32_t ElementCombineUtil::GetResId(std::string_view name) { return FeatureCsv::Table()->GetFeatureIdByName(name); }

}  // namespace client
