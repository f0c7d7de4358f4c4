// allocationsOf(work): how often the work asks for memory on this thread. Include it in one file of a test program.
#pragma once

#include <cstdlib>

inline thread_local int allocationsSoFar = 0;

#if __has_feature(address_sanitizer)
extern "C" void __sanitizer_malloc_hook(const volatile void*, size_t) { ++allocationsSoFar; }
#else
void* operator new(size_t size) { return ++allocationsSoFar, std::malloc(size); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

template <class F>
int allocationsOf(F&& work) {
  const int before = allocationsSoFar;
  work();
  return allocationsSoFar - before;
}
