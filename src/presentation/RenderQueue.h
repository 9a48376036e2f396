#pragma once
#include "engine/objects/ComponentTypes.h"

// The order in which the tiers of the land and the sea are drawn.
class RenderQueue {
 public:
  enum LAYER : int {
    DEFAULT = 0,  // a material's own place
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
  // The queue of a layer; -1 for the default, and for none at all.
  static int LayerLookup(LAYER layer);
};

// Gives the materials of its object the place of a layer.
class SetRenderQueue : public Component {
 public:
  static void Describe(ComponentFields<SetRenderQueue>& fields);
  void OnStart() override;
  void OnStep() override;
  void RefreshQueue();

  RenderQueue::LAYER m_DesiredRenderQueueLayer = RenderQueue::DEFAULT;
};

// Hides its object once the game runs: helpers for those who arrange a scene, with colliders that go on counting.
class HiddenObject : public Component {
 public:
  void OnStart() override;
};
