#pragma once
#include "Landform.h"
#include "engine/base/Palette.h"
#include "engine/ground/LandFile.h"

// One triangle of the ground, clockwise seen from above.
struct Facet {
  Vector3 corners[3];
  Vector3 normal;    // upwards; its length is twice the area
  float openSky[3];  // 1 under the free sky, 0 in a deep corner
  float tone = 0;
  LandFile::Cover cover = LandFile::eGrass;
  uint8_t colour = 0;
  bool isSmooth = true;  // grass and sand are shaded smoothly, rock keeps its facets
  bool isBuildable = false;
};

// Turns the shape of the land into one seamless sheet: every ray from above meets exactly one triangle, every inner
// edge has exactly two. Triangles are small at rock faces, on the beach and at the rims of building grounds, and large
// elsewhere.
std::vector<Facet> cutSheet(const Landform& land, const Palette& palette);
