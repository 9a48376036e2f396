#pragma once
#include <vector>

#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/materials/Shaders.h"

class Material;

// What a material tells its shader: its own colour, numbers and textures and the global numbers, beside what each draw
// adds. Neither material nor added values may change or end before the draw.
class MaterialInputs {
 public:
  explicit MaterialInputs(const Material& material);
  MaterialInputs(const MaterialInputs&) = delete;
  MaterialInputs& operator=(const MaterialInputs&) = delete;

  void Add(const Graphics::Uniform& value) { m_values.push_back(value); }
  void AddTexture(std::string_view name, Graphics::Id texture) { m_textures.push_back({name, texture}); }
  // Fills in program, state, values and textures.
  void Draw(Graphics::DrawCall call) const;

 private:
  const Shader& m_shader;
  Vector4 m_tiling;
  std::vector<Graphics::Uniform> m_values;
  std::vector<Graphics::NamedTexture> m_textures;
};
