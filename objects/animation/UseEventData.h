// UseEventData: asks a figure for an event of its tree, like "run" or "attack". Whoever takes the request gives the
// record back to its pool.
//
//   UseEventData* attack = UseEventData::Take();
//   attack->_nEvent = 5;
//   attack->_onAnimEnd = bind<&Fight::onSwingOver>(this);
//   display.animation().PassEvent(attack);
#pragma once

#include "core/pools/PoolManager.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace client {

using OnAEventEnd = Delegate<void(const Value& endParam, int32_t useId)>;
using OnAEventInterrupt = Delegate<void(const Value& endParam, int32_t useId)>;

struct EventRequest {
  int32_t _nEvent = 0;  // 0: back to the root
  int32_t _nState = 0;  // the figure fills it in
  Value _exr;           // for the event's special handler: skills name their animation
  float _fFadeTime = -1;
  float _fEndTime = 0;  // at this second the pose is held; 0: never

  OnAEventEnd _onAnimEnd;
  OnAEventInterrupt _onInterrupt;  // a later request has come
  Value _onEndPrm;                 // the arguments of both
  int32_t _exrn = 0;
};

class UseEventData final : public PoolObject, public EventRequest {
 public:
  static constexpr int32_t kPoolSize = 256;  // for whoever registers the pool

  UseEventData() : PoolObject(ePoolObjectType::eEventData, "eventdata") { _onEndPrm = -1; }
  static UseEventData* Take() { return PoolManager::Inst()->New<UseEventData>(ePoolObjectType::eEventData); }
  static UseEventData* Take(const EventRequest& request);

  // Calls the interrupt callback, once.
  void OnInterrupt();

  void Initialize() override { static_cast<EventRequest&>(*this) = {}; }
  LeakTracker* NewEmpty() const override { return Take(); }
  // Without the callbacks; the second with that of the end.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  void _CloneTo(UseEventData& other) const;
};

using UseEventDataPool = Pool<UseEventData>;

}  // namespace client
