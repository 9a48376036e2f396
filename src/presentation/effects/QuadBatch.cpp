#include "presentation/effects/QuadBatch.h"

void QuadBatch::Clear() {
  m_Vertices.clear();
  m_Normals.clear();
  m_UVs.clear();
  m_VColour.clear();
}

void QuadBatch::Add(const Corners& corners, const Uvs& uvs, const Colour& colour, Vector3 normal) {
  m_Vertices.insert(m_Vertices.end(), corners.begin(), corners.end());
  m_Normals.insert(m_Normals.end(), 4, normal);
  m_UVs.insert(m_UVs.end(), uvs.begin(), uvs.end());
  m_VColour.insert(m_VColour.end(), 4, colour);
  const auto first = uint32_t(m_Vertices.size()) - 4;
  if (m_TriIndices.size() < m_Vertices.size() / 4 * 6)
    for (const uint32_t corner : {3, 0, 1, 3, 1, 2}) m_TriIndices.push_back(first + corner);
}

void QuadBatch::Fill(Mesh& mesh) const {
  mesh.Set(m_Vertices, std::span(m_TriIndices).first(m_Vertices.size() / 4 * 6), m_Normals, m_UVs, m_VColour);
}

QuadBatch::Uvs QuadBatch::UvsOf(Vector4 uvRange) {
  const Vector2 low(uvRange), high = low + Vector2(uvRange.z, uvRange.w);
  return {low, {high.x, low.y}, high, {low.x, high.y}};
}

QuadBatch::Corners QuadBatch::CornersOf(Vector3 centre, const Quaternion& rotation, Vector2 half) {
  const Vector3 right = rotate(rotation, kRight) * half.x, up = rotate(rotation, kUp) * half.y;
  return {centre - right - up, centre + right - up, centre + right + up, centre - right + up};
}
