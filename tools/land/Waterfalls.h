#pragma once
#include "Island.h"
#include "engine/drawing/meshes/ModelMesh.h"

// A sheet of water wherever a river runs over a rock face.
struct Waterfall {
  Vector3 place;   // of the model: where the water leaves the level
  Vector3 foot;    // where it foams
  Vector3 across;  // half its width, at the foot
  ModelMesh model;
};
std::vector<Waterfall> findWaterfalls(const Island& island, const Palette& palette);
