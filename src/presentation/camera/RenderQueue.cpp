/*
 * Maps layers to evenly spaced render queues.
 */
#include "presentation/camera/RenderQueue.h"

#include <string>

#include "core/framework/debug/Debug.h"

int RenderQueue::LayerLookup(LAYER layer) {
  constexpr int kFirst = 1010, kStep = 10;
  // Terrain_20 gives 1010, Terrain_19 gives 1020 and Sea, 21 steps on, gives 1220.
  if (layer >= Terrain_20 && layer <= Sea) return kFirst + (layer - Terrain_20) * kStep;
  if (layer != DEFAULT)
    Kiv::Debug::LogWarning("Unknown render layer ", layer == NUM_LAYERS ? "NUM_LAYERS" : std::to_string(layer));
  return -1;
}
