#pragma once
#include <vector>

#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/materials/Shaders.h"

class Material;

// Collects the uniforms and textures for a draw call: the material's, the global ones, and any that the caller adds. It
// stores pointers, so all of them must stay alive and unchanged until Draw.
class MaterialInputs {
 public:
  explicit MaterialInputs(const Material& material);
  MaterialInputs(const MaterialInputs&) = delete;
  MaterialInputs& operator=(const MaterialInputs&) = delete;

  void Add(const Graphics::Uniform& value) { m_values.push_back(value); }
  void AddTexture(std::string_view name, Graphics::Id texture) { m_textures.push_back({name, texture}); }
  // Completes the call with program, render state, uniforms and textures, and issues it.
  void Draw(Graphics::DrawCall call) const;

 private:
  const Shader& m_shader;
  Vector4 m_tiling;
  std::vector<Graphics::Uniform> m_values;
  std::vector<Graphics::NamedTexture> m_textures;
};
