#pragma once
#include <vector>

#include "ModelBuilder.h"

// Simplifies a mesh by edge collapse. Vertices move onto a neighbour, which leaves degenerate triangles that the caller
// drops. A collapse changes the volume by at most about a cube with edges of length `roughness`, so large faces hardly
// change while small details disappear. Borders between colours and between bones are kept.
//
// `vertices` and `positions` have three entries per triangle, `isVisible` has one. Invisible triangles are ignored.
void simplifyMesh(const std::vector<RawVertex>& vertices, const std::vector<bool>& isVisible, float roughness,
                  std::vector<Vector3>& positions);
