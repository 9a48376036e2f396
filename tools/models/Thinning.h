#pragma once
#include <vector>

#include "Sculptor.h"

// Triangles cost time even where nobody sees them. These find the ones that can go; `corners` hold three a triangle.

// Which triangles somebody can see who looks down at the model from any side, at least `lowest` degrees steeply. Moving
// parts hide nothing but themselves, and may turn their undersides up.
std::vector<bool> findSeen(const std::vector<Corner>& corners, float lowest, bool isTwoSided);

// Places for all corners, those within about `size` of each other at one. Triangles that shrink to nothing are then
// needless.
std::vector<Vector3> joinClose(const std::vector<Corner>& corners, float size);
