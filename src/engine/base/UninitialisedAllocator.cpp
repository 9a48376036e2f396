/*
 * Serves requests of two large pages or more from page-aligned memory and smaller ones from
 * malloc, with one free for both.
 */
#include "engine/base/UninitialisedAllocator.h"

#include <cstdlib>

#ifdef __linux__
#include <sys/mman.h>
#endif

namespace {

constexpr size_t kLargePage = 2u << 20;

}  // namespace

void* allocateUninitialised(size_t bytes) {
  const bool isLarge = bytes >= 2 * kLargePage;
  // aligned_alloc wants a multiple of the alignment, so 5 MiB becomes 6.
  const size_t whole = (bytes + kLargePage - 1) / kLargePage * kLargePage;
  void* memory = isLarge ? std::aligned_alloc(kLargePage, whole) : std::malloc(bytes);
  if (!memory) throw std::bad_alloc();
#ifdef __linux__
  if (isLarge) madvise(memory, whole, MADV_HUGEPAGE);  // only a hint
#endif
  return memory;
}

void freeUninitialised(void* memory) { std::free(memory); }
