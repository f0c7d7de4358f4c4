// ComponentConfig: kinds of components by their numbers, and the order in which the resource table wants them run. It
// is empty until somebody enters a kind. Main thread only.
#pragma once

#include <string>
#include <string_view>

#include "components/KerrowBehaviour.h"
#include "platform/base/ordered_map.h"

namespace client {

struct ComponentConfig {
  static inline OrderedMap<std::string, int32_t> m_dicName2Type;
  static inline OrderedMap<int32_t, int32_t> m_dicTypeOrder;
  static inline OrderedMap<int32_t, OrderedMap<int32_t, bool>> m_dOutterCPChildTree;

  // A name that nobody has entered is passed over.
  static void SetOrder(std::string_view name, int32_t order) {
    if (const int32_t* type = m_dicName2Type.find(name)) m_dicTypeOrder.set(*type, order);
  }
  static int32_t GetOrderByType(int32_t n) { return m_dicTypeOrder.get(n); }
  // The kinds that may lie below one; none when it has no entry.
  static const OrderedMap<int32_t, bool>* GetThisChildren(int32_t nType) { return m_dOutterCPChildTree.find(nType); }
  // -1, 0 or 1, by their places on an object.
  static int32_t ComponentSort(const KerrowBehaviour& o1, const KerrowBehaviour& o2) {
    return (o1._nOrder > o2._nOrder) - (o1._nOrder < o2._nOrder);
  }
};

}  // namespace client
