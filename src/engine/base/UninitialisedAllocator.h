#pragma once
#include <cstddef>
#include <new>
#include <utility>

// Memory for large buffers that are filled at once. Nobody clears it first, and it comes in large pages where the
// system has them: to touch thousands of small ones for the first time costs more than to fill them.
void* allocateUninitialised(size_t bytes);  // throws std::bad_alloc
void freeUninitialised(void* memory);

// For containers: std::vector<uint8_t, UninitialisedAllocator<uint8_t>>. Elements that are added without a value hold anything.
template <class T>
struct UninitialisedAllocator {
  using value_type = T;
  UninitialisedAllocator() = default;
  template <class U>
  UninitialisedAllocator(const UninitialisedAllocator<U>&) {}

  T* allocate(size_t count) { return static_cast<T*>(allocateUninitialised(count * sizeof(T))); }
  void deallocate(T* memory, size_t) { freeUninitialised(memory); }
  template <class U>
  void construct(U* place) {
    ::new (static_cast<void*>(place)) U;
  }
  template <class U, class... Arguments>
  void construct(U* place, Arguments&&... arguments) {
    ::new (static_cast<void*>(place)) U(std::forward<Arguments>(arguments)...);
  }
  bool operator==(const UninitialisedAllocator&) const { return true; }
};
