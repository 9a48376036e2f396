#pragma once
#include <vector>

#include "engine/drawing/meshes/ModelMesh.h"

// An upright box round a part of a model.
struct ObstacleBox {
  Vector3 low{1e9f}, high{-1e9f};
  bool IsEmpty() const { return low.x > high.x; }
  void Add(Vector3 place) { low = min(low, place), high = max(high, place); }
};

// What a finger can tap: the model, held to its footprint, since crowns and eaves reach over it.
ObstacleBox findTouched(const ModelMesh& mesh);
// What people go round: all that stands on the ground, in one box, or nothing when one can step over it. A body that
// they walk about in marks its solid parts instead, each by two corners.
std::vector<ObstacleBox> findObstacleBoxes(const ModelMesh& mesh);
