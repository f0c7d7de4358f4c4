/*
 * Defines the shared block of unset references and Ref's rare paths.
 */
#include "platform/object/ref.h"

namespace platform::detail {

RefBlock noObject{nullptr, 0, 1};

void freeBlock(RefBlock* block) { delete block; }

void throwNullReference() { throw NullReference(); }

}  // namespace platform::detail
