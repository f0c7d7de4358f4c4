// What CallBackManager reports to the scripts. Who reports the same thing again and again may keep one record: its
// fields are read when it is delivered.
//
// fields() lists what the scripts get, in the order of the columns.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "core/Platform.h"
#include "core/pools/CommonRecyclePool.h"
#include "platform/base/math.h"

namespace client {

struct VoidDelegateVo {
  int32_t callbackId = 0, value0 = 0, value1 = 0;
  auto fields() const { return std::tie(callbackId, value0, value1); }
};

struct IntParamTwoVo {
  int32_t callbackId = 0, param1 = 0, param2 = 0;
  auto fields() const { return std::tie(callbackId, param1, param2); }
};

// An element of an effect combine hit its target, or reached its configured time.
struct OnElementBeAttackedVo {
  int32_t callbackId = 0;
  uint32_t value0 = 0;               // the handle that the effect reports
  CommonRecyclePool::Record value1;  // goes back to its pool with the delivery
  int32_t value2 = 0;                // the index that the effect reports
  int32_t value3 = 0;                // the kind of element
  auto fields() const {
    return std::tie(callbackId, value0, value1->_uElementCombineID, value1->_uHandleID, value2, value3);
  }
};
using OnElementConfigTimeVo = OnElementBeAttackedVo;

struct BoolDelegateVo {
  int32_t callbackId = 0, value0 = 0;  // the widget's component id
  bool value1 = false;
  auto fields() const { return std::tie(callbackId, value0, value1); }
};

struct FloatDelegateVo {
  int32_t callbackId = 0, value0 = 0;  // the widget's component id
  float value1 = 0;
  auto fields() const { return std::tie(callbackId, value0, value1); }
};

struct Float2DelegateVo {
  int32_t callId = 0;
  float value1 = 0, value2 = 0;
  auto fields() const { return std::tie(callId, value1, value2); }
};

struct ObjectDelegateVo {
  int32_t callbackId = 0, value0 = 0;  // the widget's component id
  int32_t value1 = 0;
  auto fields() const { return std::tie(callbackId, value0, value1); }
};

struct KeyCodeDelegateVo {
  int32_t callbackId = 0, value0 = 0;  // the widget's component id
  int32_t value1 = 0;                  // the key
  auto fields() const { return std::tie(callbackId, value0, value1); }
};

struct LoadCompleteVo {
  int32_t callbackId = 0;
  std::vector<int32_t> value0;       // find ids of what was loaded
  std::shared_ptr<int32_t> bearers;  // how many reports bring them, but for those that were taken back
  auto fields() const { return std::tie(callbackId, value0); }
};

struct IntArrVo {
  int32_t callbackId = 0;
  std::vector<int32_t> value0;
  auto fields() const { return std::tie(callbackId, value0); }
};

struct VoiceDelegateVo {
  int32_t callbackId = 0;
  auto fields() const { return std::tie(callbackId); }
};

// These two are delivered at once.
struct OnTouchVo {
  int32_t callbackId = 0;
  uint32_t m_handle = 0, m_uData = 0;
  std::string m_strDebug;
  int32_t m_iFingerId = 0, m_iOutCollideFingerID = 0;
  int32_t m_tcType = 3;
  int32_t m_touchEvent = 0;
  Vec3 value1, value2;
  float value3 = 0, value4 = 0;
};

struct ListLoadCompleteVo {
  int32_t callbackId = 0;
  std::vector<int32_t> value0;
  int32_t end = 0;
};

}  // namespace client
