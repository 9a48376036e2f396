/*
 * Gathers a material's uniforms and textures once, in the constructor, so that a caller can add
 * its own before Draw passes the whole list to a single counted draw call.
 */
#include "engine/drawing/materials/MaterialInputs.h"

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/materials/Material.h"
#include "engine/drawing/textures/Texture.h"

MaterialInputs::MaterialInputs(const Material& material)
    : m_shader(Shaders::Find(material.m_Shader)), m_tiling(material.m_TextureTiling, material.m_TextureOffset) {
  Add({"_Color", &material.m_Colour.r, 4});
  // The uniform points to m_tiling, a member, because a temporary would be gone by the time of
  // Draw.
  Add({"_MainTex_ST", m_tiling});
  for (auto& [name, value] : material.m_Values) Add({name, value});
  for (auto& [name, value] : Material::GetGlobals()) Add({name, value});
  if (material.m_Texture) AddTexture("_MainTex", material.m_Texture->GetGpuId());
  for (auto& [name, texture] : material.m_Textures)
    if (texture) AddTexture(name, texture->GetGpuId());
}

void MaterialInputs::Draw(Graphics::DrawCall call) const {
  call.program = m_shader.GetProgram();
  call.state = m_shader.GetState();
  call.values = m_values;
  call.textures = m_textures;
  countedDraw(call);
}
