/*
 * Fixes glibc's mmap threshold, which also ends its automatic adjustment.
 */
#include "engine/base/Heap.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

void returnLargeBlocks() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
#endif
}
