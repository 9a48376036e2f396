#pragma once
#include "Island.h"
#include "engine/drawing/meshes/ModelMesh.h"

// A model of falling water for each cliff that a river crosses.
struct Waterfall {
  Vector3 position;  // of the model, at the top of the fall
  Vector3 foot;      // where the water hits the ground
  Vector3 across;    // from the centre to the edge, at the foot
  ModelMesh model;
};
std::vector<Waterfall> findWaterfalls(const Island& island, const Palette& palette);
