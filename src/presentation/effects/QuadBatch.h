#pragma once
#include <array>
#include <vector>

#include "engine/drawing/meshes/Mesh.h"

// Collects quads into one mesh for a single draw call. Its buffers are reused between frames.
class QuadBatch {
 public:
  // Lower left, lower right, upper right, upper left.
  using Corners = std::array<Vector3, 4>;
  using Uvs = std::array<Vector2, 4>;

  void Clear();
  void Add(const Corners& corners, const Uvs& uvs, const Colour& colour = {}, Vector3 normal = kUp);
  void Fill(Mesh& mesh) const;

  // The corners of a rectangle, from lower left corner, width and height.
  static Uvs UvsOf(Vector4 uvRange);
  // A quad of these half sizes that faces along the rotation's z axis.
  static Corners CornersOf(Vector3 centre, const Quaternion& rotation, Vector2 half);

 private:
  std::vector<Vector3> m_Vertices, m_Normals;
  std::vector<Vector2> m_UVs;
  std::vector<Colour> m_VColour;
  std::vector<uint32_t> m_TriIndices;  // sized for the largest quad count so far
};
