// PickResult: what a tap reports of one thing that it hits. PickResultCollection: all that one tap has hit.
#pragma once

#include <algorithm>
#include <limits>
#include <memory>
#include <vector>

#include "core/config/Enumerations.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace client {

struct PickResult {
  Value _oCustom;             // what its owner wants to be told as picked
  uint32_t _Ext1 = 0;         // of a display: its handle
  int32_t _PickWeight = 20;   // the highest wins
  int32_t _EngineHandle = 0;  // of an interactive item
};
using PickResultPtr = std::shared_ptr<PickResult>;

struct PickResultCollection {
  eWorldType m_worldType = eWorldType::eTrueWorld;
  Vec3 m_rayOrigin, m_rayDirection;
  PickResultPtr m_result;  // the first of the highest weight; none when nothing is hit
  int32_t m_currentWeight = std::numeric_limits<int32_t>::max();
  std::vector<PickResultPtr> m_resultList;  // each once, in the order in which they came

  void Reset(eWorldType world, const Ray& ray) {
    m_worldType = world;
    m_rayOrigin = ray.origin;
    m_rayDirection = ray.direction;
    m_result = nullptr;
    m_currentWeight = std::numeric_limits<int32_t>::max();
    m_resultList.clear();
  }
  void Add(const PickResultPtr& candidate) {
    if (!m_result || m_currentWeight < candidate->_PickWeight) {
      m_result = candidate;
      m_currentWeight = candidate->_PickWeight;
    }
    if (std::ranges::find(m_resultList, candidate) == m_resultList.end()) m_resultList.push_back(candidate);
  }
};

// Adds candidates of its own to a pick.
using AddPickResult = Delegate<void(PickResultCollection&)>;

}  // namespace client
