#pragma once

// The order in which the tiers of the land and the sea are drawn.
class RenderQueue {
 public:
  enum LAYER : int {
    DEFAULT = 0,  // keeps the material's own queue
    Terrain_20,
    Terrain_19,
    Terrain_18,
    Terrain_17,
    Terrain_16,
    Terrain_15,
    Terrain_14,
    Terrain_13,
    Terrain_12,
    Terrain_11,
    Terrain_10,
    Terrain_9,
    Terrain_8,
    Terrain_7,
    Terrain_6,
    Terrain_5,
    Terrain_4,
    Terrain_3,
    Terrain_2,
    Terrain_1,
    Terrain_0,
    Sea,
    NUM_LAYERS
  };
  // Returns the render queue of a layer, or -1 for DEFAULT and for unknown layers.
  static int LayerLookup(LAYER layer);
};
