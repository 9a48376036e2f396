#pragma once
#include "TerrainShape.h"
#include "engine/base/Palette.h"
#include "engine/ground/LandFile.h"

// A triangle of the terrain, clockwise seen from above.
struct TerrainTriangle {
  Vector3 corners[3];
  Vector3 normal;          // points up; its length is twice the area
  float skyVisibility[3];  // 0 to 1
  float tone = 0;
  LandFile::Cover cover = LandFile::eGrass;
  uint8_t colour = 0;
  bool isSmooth = true;  // rock is flat-shaded
  bool isBuildable = false;
};

// Triangulates the terrain without gaps or overlaps: a vertical ray hits exactly one triangle. Triangles are small at
// cliffs, on the beach and at the borders of building grounds, and large elsewhere.
std::vector<TerrainTriangle> buildTerrainMesh(const TerrainShape& land, const Palette& palette);
