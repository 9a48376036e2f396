#pragma once
#include <span>

#include "engine/drawing/cameras/Frustum.h"
#include "engine/ground/LandFile.h"

// Calls `draw` for the index ranges of one part of all visible patches. Adjacent ranges are merged, because a draw call
// costs as much as a hundred triangles.
template <class Draw>
void forVisibleRanges(std::span<const LandFile::Patch> patches, int part, const Frustum& frustum, Draw draw) {
  LandFile::Range range;
  for (const LandFile::Patch& patch : patches) {
    const LandFile::Range next = patch.parts[part];
    if (!next.count || !frustum.Sees(patch.middle, patch.half)) continue;
    if (range.first + range.count != next.first) {
      if (range.count) draw(range);
      range = {next.first, 0};
    }
    range.count += next.count;
  }
  if (range.count) draw(range);
}
