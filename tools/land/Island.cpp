/*
 * Loads an island, builds its mesh and answers questions about single places on it. The queries go
 * through Find, which looks down from far above and returns the triangle hit there, or null
 * outside the mesh.
 */
#include "Island.h"

// m_land has to be declared before m_triangles, whose construction reads it.
Island::Island(const std::string& sourceFile, const Palette& palette)
    : m_land(IslandSource::Read(sourceFile)), m_triangles(buildTerrainMesh(m_land, palette)) {
  std::vector<Vector3> corners;
  std::vector<uint32_t> indices;
  for (const TerrainTriangle& triangle : m_triangles)
    for (const Vector3& corner : triangle.corners) {
      // Corners are not shared, so triangle numbers in m_cells match m_triangles.
      indices.push_back(uint32_t(corners.size()));
      corners.push_back(corner);
    }
  m_cells = TriangleCells(corners, indices);
}

const TerrainTriangle* Island::Find(float x, float z, float& height) const {
  uint32_t triangle;
  return m_cells.FindBelow(x, 1e9f, z, height, triangle) ? &m_triangles[triangle] : nullptr;
}

float Island::Height(float x, float z) const {
  float height;
  return Find(x, z, height) ? height : TerrainShape::kSeaBed;
}

Island::Cover Island::CoverAt(float x, float z) const {
  float height;
  const TerrainTriangle* triangle = Find(x, z, height);
  if (!triangle || height < 0) return eSea;
  // The normal may have any length; .72 is a slope of about 44 degrees.
  if (triangle->cover == LandFile::eRock || triangle->normal.y < .72f * glm::length(triangle->normal)) return eRock;
  return triangle->cover == LandFile::eSand ? eSand : eGrass;
}

bool Island::IsBuildable(float x, float z) const {
  float height;
  const TerrainTriangle* triangle = Find(x, z, height);
  return triangle && triangle->isBuildable;
}
