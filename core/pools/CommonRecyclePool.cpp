/*
 * Keeps up to 20 emptied records in a queue and hands out the one that has waited longest, or a
 * new one when none waits.
 */
#include "core/pools/CommonRecyclePool.h"

#include <algorithm>

namespace client {

CommonRecyclePool& CommonRecyclePool::Inst() {
  static CommonRecyclePool one;
  return one;
}

CommonRecyclePool::Record CommonRecyclePool::GetElementVoInRecyclePool() {
  if (elementVoList.empty()) return std::make_shared<ElementCombineLocationData>();
  Record vo = std::move(elementVoList.front());
  elementVoList.pop_front();
  return vo;
}

// A kept record is emptied in place, so whoever still holds it sees the zeros.
void CommonRecyclePool::SetElementVoInRecyclePool(Record vo) {
  // A producer may have reported one record several times.
  if (!vo || elementVoList.size() >= most || std::ranges::find(elementVoList, vo) != elementVoList.end()) return;
  *vo = {};
  elementVoList.push_back(std::move(vo));
}

}  // namespace client
