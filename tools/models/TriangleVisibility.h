#pragma once
#include <vector>

#include "ModelBuilder.h"

// Finds the triangles that are visible from above: from any side, at `lowest` degrees above the horizon or more. Bones
// are tested on their own and from all directions, because they can turn and move away from the rest.
//
// All functions here take three vertices per triangle.
std::vector<bool> findVisibleTriangles(const std::vector<RawVertex>& vertices, float lowest, bool isTwoSided);

// Returns the vertices' positions, with those of the same colour and bone merged if they are about `size` apart or
// less.
std::vector<Vector3> weldPositions(const std::vector<RawVertex>& vertices, float size);
