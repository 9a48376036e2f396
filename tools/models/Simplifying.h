#pragma once
#include <vector>

#include "Sculptor.h"

// Moves corners onto their neighbours where that hardly changes the form, so that the triangles between them shrink to
// nothing. No move takes away or adds more than about a cube whose side is `roughness`: a large plane hardly yields, a
// small knob much. Colours and bones keep their borders.
// `corners` and their `places` hold three a triangle, `isSeen` one; unseen triangles do not count.
void simplify(const std::vector<Corner>& corners, const std::vector<bool>& isSeen, float roughness,
              std::vector<Vector3>& places);
