#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/base/Maths.h"

class Texture;

// A shader name with its uniforms and textures. Renderers share materials; one that needs to change a material takes a
// copy first (see Renderer).
class Material {
 public:
  // `shader` is a name from All.shaders, such as "World/Solid". An unknown one draws the material's plain colour.
  static std::shared_ptr<Material> Create(std::string shader, std::shared_ptr<Texture> texture = nullptr);
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  std::string m_Name;
  std::string m_Shader;
  Colour m_Colour;
  std::shared_ptr<Texture> m_Texture;
  Vector2 m_TextureOffset{0}, m_TextureTiling{1};
  std::map<std::string, std::shared_ptr<Texture>> m_Textures;  // extra textures by sampler name
  std::map<std::string, Vector4> m_Values;                     // uniforms by name
  int m_RenderQueue = -1;                                      // lower draws first; -1: the shader's queue

  // The effective render queue: the material's own, or else its shader's.
  int GetQueue() const;

  // Global uniforms, such as "_WindScale", that every material's shader can read.
  static void SetGlobal(const std::string& name, Vector4 value);
  static void SetGlobal(const std::string& name, float value) { SetGlobal(name, Vector4(value, 0, 0, 0)); }
  static const std::map<std::string, Vector4>& GetGlobals();
};
