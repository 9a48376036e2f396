#pragma once
#include "Landform.h"
#include "Sheet.h"
#include "engine/ground/TriangleCells.h"

// The finished land with answers to "how high, and what, is the ground here". They are exact: they come from its
// triangles.
class Island {
 public:
  Island(const std::string& sourceFile, const Palette& palette);

  enum Cover { eSea, eSand, eGrass, eRock };
  float Height(float x, float z) const;  // the sea bed's outside of the sheet
  Cover CoverAt(float x, float z) const;
  bool IsBuildable(float x, float z) const;
  float Shore(float x, float z) const { return m_land.Shore({x, z}); }

  const IslandSource& GetSource() const { return m_land.GetSource(); }
  const std::vector<Facet>& GetFacets() const { return m_facets; }

 private:
  const Facet* Find(float x, float z, float& height) const;

  Landform m_land;
  std::vector<Facet> m_facets;
  TriangleCells m_cells;
};
