/*
 * Creates materials, resolves their render queue and holds the global uniforms in one map that is
 * built on first use, so a global can be set before main runs; setting a name again replaces its
 * value.
 */
#include "engine/drawing/materials/Material.h"

#include "engine/drawing/materials/Shaders.h"

static std::map<std::string, Vector4>& globals() {
  static std::map<std::string, Vector4> all;
  return all;
}

std::shared_ptr<Material> Material::Create(std::string shader, std::shared_ptr<Texture> texture) {
  auto material = std::make_shared<Material>();
  material->m_Shader = std::move(shader);
  material->m_Texture = std::move(texture);
  return material;
}

int Material::GetQueue() const { return m_RenderQueue >= 0 ? m_RenderQueue : Shaders::Find(m_Shader).GetQueue(); }

void Material::SetGlobal(const std::string& name, Vector4 value) { globals()[name] = value; }

const std::map<std::string, Vector4>& Material::GetGlobals() { return globals(); }
