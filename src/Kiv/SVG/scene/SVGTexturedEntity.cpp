/*
 * Gives entities a texture and turns their quads into sprites. The ways to set a texture end in
 * SetTextureInternal, which updates the mapping, the texture rectangle and the sprite's material
 * together. A derived class draws by calling BeginRender, stopping if it returns null, and then
 * calling SubmitQuad for each quad.
 */
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

#include "Kiv/SVG/SVGHost.h"
#include "core/framework/config/EngineConfig.h"
#include "core/framework/debug/Debug.h"

SVGTexturedEntity::SVGTexturedEntity(const SVGTexturedEntity& source) : SVGEntity(source.GetSVGEntityType()) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  SetPosition(source.GetPosition());
}

void SVGTexturedEntity::CopyAppearance(const SVGTexturedEntity& source) {
  CopyPose(source);
  m_TexCoord = source.m_TexCoord;
  if (source.m_TextureMapping) SetTextureInternal(source.m_TextureMapping);
  // The source may still hold a mapping whose page was unloaded.
  RefreshTextureMapping();
}

bool SVGTexturedEntity::SetTexture(std::string_view textureFile) {
  // Only a size of zero is replaced, so later textures do not change the recorded size.
  if (m_SourceSize == Vector2(0)) m_SourceSize = GetSize();
  const std::string_view name = imageNameOf(textureFile);
  const TexturePageLoader* pages = SVGHost::Get().texturePages.Get();
  if (auto mapping = pages ? pages->GetTextureMapping(name) : nullptr) {
    SetTextureInternal(std::move(mapping));
    return true;
  }
  SetTextureFromPath("SVG/PNG/" + std::string(name));
  return false;
}

void SVGTexturedEntity::SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse) {
  if (!texture) return;
  const auto* page = m_TextureMapping ? m_TextureMapping->m_TexturePageRef.get() : nullptr;
  // A texture set by name or path leaves m_WrappedShader empty, so it does not match a named
  // shader here.
  const bool isShownAlready = page && page->m_Texture == texture && m_WrappedShader == shaderToUse;
  SetTextureInternal(isShownAlready ? m_TextureMapping : TexturePageLoader::WrapTexture(texture, shaderToUse));
  // Must follow SetTextureInternal, which clears the shader name.
  m_WrappedShader = shaderToUse;
}

bool SVGTexturedEntity::SetTextureFromPath(const std::string& path) {
  auto mapping = TexturePageLoader::LoadLooseTexture(path);
  if (!mapping) {
    Kiv::Debug::LogError("Could not load texture ", Kiv::EngineConfig::ASSET_MANAGER_ROOT, path);
    return false;
  }
  SetTextureInternal(std::move(mapping));
  return true;
}

void SVGTexturedEntity::SetTextureInternal(std::shared_ptr<const TextureMapping> mapping) {
  Kiv::Debug::Assert(mapping != nullptr, "Texture not found for SVGImage");
  // A null mapping leaves the old texture in place.
  if (!mapping) return;
  const Vector4& uv = mapping->m_UVRange;
  // The range holds a corner and a size: (.25, .5, .25, .5) gives the corners (.25, .5) and (.5,
  // 1).
  m_TexCoord = {Vector2(uv.x, uv.y), Vector2(uv.x + uv.z, uv.y + uv.w)};
  m_Sprite.SetMaterial(mapping->m_TexturePageRef->m_Material);
  // Moved last, because `uv` and the material are read through `mapping`.
  m_TextureMapping = std::move(mapping);
  m_WrappedShader.clear();
}

void SVGTexturedEntity::RefreshTextureMapping() {
  const TexturePageLoader* pages = SVGHost::Get().texturePages.Get();
  if (!pages || !m_TextureMapping || !m_TextureMapping->m_TexturePageRef->m_IsUnloaded) return;
  auto mapping = pages->GetTextureMapping(m_TextureMapping->m_Name);
  // If the name is no longer found, the entity keeps its old mapping.
  if (mapping && mapping != m_TextureMapping) SetTextureInternal(std::move(mapping));
}

TRWSpriteRenderer* SVGTexturedEntity::BeginRender() {
  constexpr float kMinAlpha = .01f;
  // Runs even for an entity that turns out to be transparent and is not drawn.
  SVGEntity::Render();
  const Colour& colour = GetRenderColour();
  m_Sprite.SetColor(colour);
  return colour.a > kMinAlpha ? SVGHost::Get().renderer.Get() : nullptr;
}

void SVGTexturedEntity::SubmitQuad(TRWSpriteRenderer& renderer, const std::array<Vector2, 4>& corners,
                                   const std::array<Vector2, 2>& texCoords) {
  const Matrix4& world = GetWorldMatrix();
  // The one sprite can be overwritten for each quad, because the renderer copies its corners at
  // submission.
  for (size_t i = 0; i < corners.size(); i++) m_Sprite.m_verts[i] = ToScene(world, corners[i]);
  m_Sprite.SetTextureUV(texCoords[0], texCoords[1]);
  renderer.SubmitSprite(m_Sprite);
}
