#pragma once
#include <cstddef>
#include <new>
#include <utility>

// Allocates uninitialised memory for large buffers that are filled at once. It uses huge pages where available, because
// faulting in thousands of small pages costs more than filling them.
void* allocateUninitialised(size_t bytes);  // throws std::bad_alloc
void freeUninitialised(void* memory);

// An allocator for containers such as std::vector. Elements added without a value are left uninitialised.
template <class T>
struct UninitialisedAllocator {
  using value_type = T;
  UninitialisedAllocator() = default;
  template <class U>
  UninitialisedAllocator(const UninitialisedAllocator<U>&) {}

  T* allocate(size_t count) { return static_cast<T*>(allocateUninitialised(count * sizeof(T))); }
  void deallocate(T* memory, size_t) { freeUninitialised(memory); }
  template <class U>
  void construct(U* address) {
    ::new (static_cast<void*>(address)) U;
  }
  template <class U, class... Arguments>
  void construct(U* address, Arguments&&... arguments) {
    ::new (static_cast<void*>(address)) U(std::forward<Arguments>(arguments)...);
  }
  bool operator==(const UninitialisedAllocator&) const { return true; }
};
