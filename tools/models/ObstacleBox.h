#pragma once
#include <vector>

#include "engine/drawing/meshes/ModelMesh.h"

// An axis-aligned box in model space.
struct ObstacleBox {
  Vector3 low{1e9f}, high{-1e9f};
  bool IsEmpty() const { return low.x > high.x; }
  void Add(Vector3 position) { low = min(low, position), high = max(high, position); }
};

// The bounds for taps: those of the model, limited to its footprint, because treetops and eaves overhang it.
ObstacleBox findTapBounds(const ModelMesh& mesh);
// The boxes that villagers walk around. A model is one box, or none if it is low enough to step over. Models that
// people can walk about in mark their solid parts instead, with two corners each.
std::vector<ObstacleBox> findObstacleBoxes(const ModelMesh& mesh);
