#pragma once
#include <vector>

#include "ModelBuilder.h"
#include "engine/drawing/meshes/ModelMesh.h"

struct BakeSettings {
  float reach = 1.6f;     // length of the occlusion rays, units
  float minimum = 0;      // darkest ambient occlusion
  float swept = 0;        // 1 keeps snow off, 0 lets it lie
  bool hasGround = true;  // the ground below occludes too
  bool keepsAll = false;  // keeps triangles that are never visible
  bool isTwoSided = false;
  float lowestView = 0;  // the camera's smallest angle above the horizon, degrees
  float roughness = 0;   // the tolerance of `simplifyMesh`; 0 keeps all triangles
};

// Turns raw triangles into an indexed mesh: removes those that are never visible, simplifies the rest, bakes ambient
// occlusion and sky visibility, and merges equal vertices. Each prop that can be held becomes a part of its own.
ModelMesh::Detail bakeMesh(const std::vector<RawVertex>& vertices, const std::vector<ModelBone>& bones,
                           const BakeSettings& settings);
