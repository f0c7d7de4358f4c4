// Ref<T>: a checked reference to an engine object. It reads as empty once the object is destroyed and never dangles.
// Main thread only; a worker may move one but not copy or drop it.
#pragma once

#include <cassert>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

#include "platform/base/error.h"

namespace platform {

class Object;
bool isMainThread();  // io/thread.h

// Shared by an object and its references. The object's death empties it; the id stays readable.
struct RefBlock {
  Object* object;
  int32_t id;
  uint32_t uses;
};

namespace detail {
extern RefBlock noObject;  // the block of references never set; not counted, so workers may make empty ones
void freeBlock(RefBlock* block);
RefBlock* blockOf(const Object* object);
[[noreturn]] void throwNullReference();
inline RefBlock* hold(RefBlock* b) {
  if (b != &noObject) {
    assert(isMainThread());
    ++b->uses;
  }
  return b;
}
inline void drop(RefBlock* b) {
  if (b != &noObject) {
    assert(isMainThread());
    if (--b->uses == 0) freeBlock(b);
  }
}
}  // namespace detail

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  // Implicit, so that functions can hand out and take plain objects.
  Ref(T* object) : block_(object ? detail::hold(detail::blockOf(object)) : &detail::noObject) {}
  Ref(const Ref& other) : block_(detail::hold(other.block_)) {}
  Ref(Ref&& other) noexcept : block_(other.block_) { other.block_ = &detail::noObject; }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : block_(detail::hold(other.block())) {}
  ~Ref() { detail::drop(block_); }
  Ref& operator=(Ref other) noexcept {
    std::swap(block_, other.block_);
    return *this;
  }

  // The object, or nullptr when it is destroyed or was never set. Take it once before a hot loop.
  T* get() const { return static_cast<T*>(block_->object); }
  explicit operator bool() const { return block_->object != nullptr; }
  // Both throw NullReference when there is no object.
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!block_->object) [[unlikely]]
      detail::throwNullReference();
    return *static_cast<T*>(block_->object);
  }

  // True also after the object's death.
  bool everSet() const { return block_ != &detail::noObject; }
  // Key for maps: the id survives the object and is never given again. 0 when never set.
  int32_t instanceId() const { return block_->id; }

  // Equal when both mean the same object; an empty reference equals any dead one.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return block_->object == other.block()->object;
  }
  bool operator==(std::nullptr_t) const { return !block_->object; }
  bool operator==(const T* object) const { return block_->object == object; }

  RefBlock* block() const { return block_; }

 private:
  RefBlock* block_ = &detail::noObject;
};

}  // namespace platform
