// CommonRecyclePool: used records of effect locations, ready to be used again. Main thread.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>

#include "core/Platform.h"

namespace client {

// An effect combine: which one, and the handle of the one that plays.
struct ElementCombineLocationData {
  int32_t _uElementCombineID = 0;
  uint32_t _uHandleID = 0;
};

class CommonRecyclePool {
 public:
  using Record = std::shared_ptr<ElementCombineLocationData>;
  static CommonRecyclePool& Inst();

  // An empty record.
  Record GetElementVoInRecyclePool();
  // Empties it and keeps it, if there is room. One that is here already or that is none is ignored.
  void SetElementVoInRecyclePool(Record vo);

 private:
  static constexpr size_t most = 20;
  std::deque<Record> elementVoList;
};

}  // namespace client
