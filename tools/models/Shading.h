#pragma once
#include <vector>

#include "Sculptor.h"
#include "engine/drawing/meshes/ModelMesh.h"

// How the shade of a model is baked.
struct Shading {
  float reach = 1.6f;     // how far a corner looks for things that shade it
  float least = 0;        // floor of the baked shade
  float swept = 0;        // 1 keeps snow off
  bool hasGround = true;  // stands on the ground
  bool keepsAll = false;  // also faces that nobody can see
  bool isTwoSided = false;
  float lowestView = 0;  // how steeply people look down at it at least, degrees
  float roughness = 0;   // how much its form may change so that triangles are saved; see `simplify`
};

// Bakes shade and open sky into the corners, drops faces that nobody can see, joins equal corners and sorts the
// triangles into the body and each thing that can be held.
ModelMesh::Detail shadeAndJoin(const std::vector<Corner>& corners, const std::vector<ModelBone>& bones,
                               const Shading& shading);
