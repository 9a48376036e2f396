#include "Island.h"

Island::Island(const std::string& sourceFile, const Palette& palette)
    : m_land(IslandSource::Read(sourceFile)), m_facets(cutSheet(m_land, palette)) {
  std::vector<Vector3> corners;
  std::vector<uint32_t> indices;
  for (const Facet& facet : m_facets)
    for (const Vector3& corner : facet.corners) {
      indices.push_back(uint32_t(corners.size()));
      corners.push_back(corner);
    }
  m_cells = TriangleCells(corners, indices);
}

const Facet* Island::Find(float x, float z, float& height) const {
  uint32_t triangle;
  return m_cells.FindBelow(x, 1e9f, z, height, triangle) ? &m_facets[triangle] : nullptr;
}

float Island::Height(float x, float z) const {
  float height;
  return Find(x, z, height) ? height : Landform::kSeaBed;
}

Island::Cover Island::CoverAt(float x, float z) const {
  float height;
  const Facet* facet = Find(x, z, height);
  if (!facet || height < 0) return eSea;
  if (facet->cover == LandFile::eRock || facet->normal.y < .72f * glm::length(facet->normal)) return eRock;
  return facet->cover == LandFile::eSand ? eSand : eGrass;
}

bool Island::IsBuildable(float x, float z) const {
  float height;
  const Facet* facet = Find(x, z, height);
  return facet && facet->isBuildable;
}
