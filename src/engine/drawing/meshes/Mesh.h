#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/drawing/backends/Graphics.h"

// A procedural triangle mesh. Set copies its input. Normals, UVs and colours are optional and default to up, zero and
// white.
class Mesh {
 public:
  static std::shared_ptr<Mesh> Create();

  void Set(std::span<const Vector3> positions, std::span<const uint32_t> indices, std::span<const Vector3> normals = {},
           std::span<const Vector2> uvs = {}, std::span<const Colour> colours = {});
  void Clear();

  bool IsEmpty() const { return m_indices.empty(); }
  Vector3 GetLow() const { return m_low; }
  Vector3 GetHigh() const { return m_high; }

  struct Vertex {
    Vector3 position, normal;
    Vector2 uv;
    Colour colour;
  };
  const std::vector<Vertex>& GetVertices() const { return m_vertices; }
  const std::vector<uint32_t>& GetIndices() const { return m_indices; }

  // For the renderer: uploads the mesh if it has changed. Returns 0 with the null backend.
  Graphics::Id GetVertexArray() const;

 private:
  Mesh() = default;
  std::vector<Vertex> m_vertices;
  std::vector<uint32_t> m_indices;
  Vector3 m_low{0}, m_high{0};
  mutable GpuResource m_vertexBuffer, m_indexBuffer, m_vertexArray;
  mutable bool m_isStale = true;
};
