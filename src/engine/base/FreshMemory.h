#pragma once
#include <cstddef>
#include <new>
#include <utility>

// Memory for large buffers that are filled at once. Nobody clears it first, and it comes in large pages where the
// system has them: to touch thousands of small ones for the first time costs more than to fill them.
void* takeFreshMemory(size_t bytes);  // throws std::bad_alloc
void returnFreshMemory(void* memory);

// For containers: std::vector<uint8_t, FreshMemory<uint8_t>>. Elements that are added without a value hold anything.
template <class T>
struct FreshMemory {
  using value_type = T;
  FreshMemory() = default;
  template <class U>
  FreshMemory(const FreshMemory<U>&) {}

  T* allocate(size_t count) { return static_cast<T*>(takeFreshMemory(count * sizeof(T))); }
  void deallocate(T* memory, size_t) { returnFreshMemory(memory); }
  template <class U>
  void construct(U* place) {
    ::new (static_cast<void*>(place)) U;
  }
  template <class U, class... Arguments>
  void construct(U* place, Arguments&&... arguments) {
    ::new (static_cast<void*>(place)) U(std::forward<Arguments>(arguments)...);
  }
  bool operator==(const FreshMemory&) const { return true; }
};
