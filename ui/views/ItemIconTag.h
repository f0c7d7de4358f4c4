// ItemIconTag: marks the root of an item's icon, and tells scripts what kind it is.
#pragma once

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class ItemIconTag : public StreamDataBehaviour {
 public:
  bool IsBaseItem() const { return isBaseItem; }
  int32_t Size() const { return size; }
  // The highest id that the binder beside it still holds itself; 0 without any.
  int32_t GetMaxBinderId() const;

  static void describe(ClassOf<ItemIconTag>& c);

 private:
  bool isBaseItem = false;
  int32_t size = 0;
};

}  // namespace client
