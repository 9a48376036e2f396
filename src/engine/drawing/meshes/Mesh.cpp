/*
 * Keeps a mesh on the CPU and mirrors it to the GPU only when it is needed. Set and Clear just
 * replace the CPU data and mark it stale; the next GetVertexArray creates the buffers if there are
 * none and refills them if the data is stale. Several changes between two draws thus cost one
 * upload.
 */
#include "engine/drawing/meshes/Mesh.h"

#include <cstddef>

// The constructor is private, so std::make_shared can't be used here.
std::shared_ptr<Mesh> Mesh::Create() { return std::shared_ptr<Mesh>(new Mesh); }

void Mesh::Set(std::span<const Vector3> positions, std::span<const uint32_t> indices, std::span<const Vector3> normals,
               std::span<const Vector2> uvs, std::span<const Colour> colours) {
  m_isStale = true;
  m_vertices.resize(positions.size());
  // The box starts at the first position and not at zero, or it would always include the origin.
  m_low = m_high = positions.empty() ? Vector3(0) : positions[0];
  for (size_t i = 0; i < positions.size(); i++) {
    m_vertices[i] = {positions[i], i < normals.size() ? normals[i] : kUp, i < uvs.size() ? uvs[i] : Vector2(0),
                     i < colours.size() ? colours[i] : Colour()};
    m_low = glm::min(m_low, positions[i]);
    m_high = glm::max(m_high, positions[i]);
  }
  // Triangles with an out-of-range index are dropped.
  m_indices.clear();
  for (size_t i = 0; i + 2 < indices.size(); i += 3)
    if (indices[i] < positions.size() && indices[i + 1] < positions.size() && indices[i + 2] < positions.size())
      m_indices.insert(m_indices.end(), {indices[i], indices[i + 1], indices[i + 2]});
}

void Mesh::Clear() { Set({}, {}); }

Graphics::Id Mesh::GetVertexArray() const {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing()) return 0;
  if (!m_vertexArray) {
    static constexpr Graphics::Attribute kAttributes[] = {{0, 3, Graphics::eFloat, offsetof(Vertex, position)},
                                                          {1, 3, Graphics::eFloat, offsetof(Vertex, normal)},
                                                          {2, 2, Graphics::eFloat, offsetof(Vertex, uv)},
                                                          {3, 4, Graphics::eFloat, offsetof(Vertex, colour)}};
    m_vertexBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
    m_indexBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
    m_vertexArray = {
        Graphics::eVertexArray,
        graphics.MakeVertexArray({m_vertexBuffer.Get(), sizeof(Vertex), kAttributes}, m_indexBuffer.Get(), {})};
    // New buffers are empty, so they need filling even if the data hasn't changed since.
    m_isStale = true;
  }
  // Refilling keeps the buffer ids, so the vertex array stays valid.
  if (m_isStale) {
    graphics.FillBuffer(m_vertexBuffer.Get(), std::span(m_vertices));
    graphics.FillBuffer(m_indexBuffer.Get(), std::span(m_indices));
    m_isStale = false;
  }
  return m_vertexArray.Get();
}
