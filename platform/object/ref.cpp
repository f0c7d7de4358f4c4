#include "platform/object/internal.h"

namespace platform::detail {

RefBlock noObject{nullptr, 0, 1};

// A view brings and takes thousands of them, so those that are free wait for the next one. Each knows the one after it.
union FreeBlock {
  RefBlock block;
  FreeBlock* next;
};
static FreeBlock* unused = nullptr;

RefBlock* makeBlock(Object* object) {
  FreeBlock* place = unused ? std::exchange(unused, unused->next) : new FreeBlock;
  place->block = {object, 0, 1};
  return &place->block;
}

void freeBlock(RefBlock* block) {
  auto* place = reinterpret_cast<FreeBlock*>(block);
  place->next = std::exchange(unused, place);
}

void throwNullReference() { throw NullReference(); }

}  // namespace platform::detail
