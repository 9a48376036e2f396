#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/base/Maths.h"

class Texture;

// How a surface is drawn: a shader by name and what it reads. Many renderers share one material; a renderer that
// changes something gets a copy of its own first (see Renderer).
class Material {
 public:
  // Shaders are known by name, such as "Custom/SpriteShader" or "World/Solid"; an unknown one draws plain colour.
  static std::shared_ptr<Material> Create(std::string shader, std::shared_ptr<Texture> texture = nullptr);
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  std::string m_Name;
  std::string m_Shader;
  Colour m_Colour;
  std::shared_ptr<Texture> m_Texture;
  Vector2 m_TextureOffset{0}, m_TextureTiling{1};
  std::map<std::string, std::shared_ptr<Texture>> m_Textures;  // further ones by their name in the shader
  std::map<std::string, Vector4> m_Values;                     // numbers by their name in the shader
  int m_RenderQueue = -1;                                      // lower draws first; -1: the shader's own place

  // The place in a picture's order that counts: its own or its shader's.
  int GetQueue() const;

  // Values that every shader may read, such as "_WindScale".
  static void SetGlobal(const std::string& name, Vector4 value);
  static void SetGlobal(const std::string& name, float value) { SetGlobal(name, Vector4(value, 0, 0, 0)); }
  static const std::map<std::string, Vector4>& GetGlobals();
};
