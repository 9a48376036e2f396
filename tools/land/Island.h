#pragma once
#include "TerrainMesh.h"
#include "TerrainShape.h"
#include "engine/ground/TriangleCells.h"

// The finished terrain. Its queries are exact, because they use the triangles of the mesh.
class Island {
 public:
  Island(const std::string& sourceFile, const Palette& palette);

  enum Cover { eSea, eSand, eGrass, eRock };
  float Height(float x, float z) const;  // outside the mesh: the depth of the sea bed
  Cover CoverAt(float x, float z) const;
  bool IsBuildable(float x, float z) const;
  float Shore(float x, float z) const { return m_land.Shore({x, z}); }

  const IslandSource& GetSource() const { return m_land.GetSource(); }
  const std::vector<TerrainTriangle>& GetTriangles() const { return m_triangles; }

 private:
  const TerrainTriangle* Find(float x, float z, float& height) const;

  TerrainShape m_land;
  std::vector<TerrainTriangle> m_triangles;
  TriangleCells m_cells;
};
