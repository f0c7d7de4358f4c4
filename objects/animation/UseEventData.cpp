/*
 * Fills, copies and interrupts the pooled records that carry a request for an event.
 */
#include "objects/animation/UseEventData.h"

#include <utility>

namespace client {

UseEventData* UseEventData::Take(const EventRequest& request) {
  UseEventData* record = Take();
  static_cast<EventRequest&>(*record) = request;
  return record;
}

// The callback is emptied before the call, so one that leads back here isn't called again.
void UseEventData::OnInterrupt() { std::exchange(_onInterrupt, nullptr)(_onEndPrm, 0); }

void UseEventData::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  PoolObject::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<UseEventData*>(other);
  if (!copy) return;
  copy->_nEvent = _nEvent;
  copy->_nState = _nState;
  copy->_exr = _exr;
  copy->_exrn = _exrn;
  copy->_fFadeTime = _fFadeTime;
  copy->_fEndTime = _fEndTime;
}

void UseEventData::_CloneTo(UseEventData& other) const {
  CloneTo(&other, false);
  // Added to what CloneTo copies; the interrupt callback stays behind.
  other._onAnimEnd = _onAnimEnd;
  other._onEndPrm = _onEndPrm;
}

}  // namespace client
