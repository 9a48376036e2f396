/*
 * Finds the texture of an entity and keeps its mapping. The setters take it from a texture page, a
 * given texture or a loose file, and all end in SetTextureInternal, which stores it and then calls
 * OnTextureChanged so that derived classes can follow. Derived classes draw with GetPictureCorners
 * and RendererIfSeen.
 */
#include "Kiv/SVG/SVGTexturedEntity.h"

#include "core/framework/Debug.h"

bool SVGTexturedEntity::SetTexture(std::string_view textureFile) {
  const std::string_view name = pictureName(textureFile);
  const TexturePageLoader* pages = SVGHost::Get().texturePages.Get();
  if (auto mapping = pages ? pages->GetTextureMapping(name) : nullptr) {
    SetTextureInternal(std::move(mapping));
    return true;
  }
  SetTextureFromPath("SVG/PNG/" + std::string(name));
  // False means only that no page had the picture; the loose file may still have loaded.
  return false;
}

void SVGTexturedEntity::SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse) {
  if (texture) SetTextureInternal(TexturePageLoader::WrapTexture(texture, shaderToUse));
}

bool SVGTexturedEntity::SetTextureFromPath(const std::string& path) {
  auto mapping = TexturePageLoader::LoadLooseTexture(path);
  if (!mapping) {
    Kiv::Debug::LogWarning("Could not load texture ", path);
    return false;
  }
  SetTextureInternal(std::move(mapping));
  return true;
}

void SVGTexturedEntity::SetTextureInternal(std::shared_ptr<const TextureMapping> mapping) {
  Kiv::Debug::Assert(mapping != nullptr, "Texture not found for SVGImage");
  // A missing mapping leaves the former texture in place.
  if (!mapping) return;
  m_TextureMapping = std::move(mapping);
  OnTextureChanged();
}

void SVGTexturedEntity::RefreshTextureMapping() {
  const TexturePageLoader* pages = SVGHost::Get().texturePages.Get();
  // Looks the name up again only once its page is unloaded.
  if (!pages || !m_TextureMapping || !m_TextureMapping->m_TexturePageRef->m_IsUnloaded) return;
  auto mapping = pages->GetTextureMapping(m_TextureMapping->m_Name);
  if (mapping && mapping != m_TextureMapping) SetTextureInternal(std::move(mapping));
}

std::array<Vector2, 2> SVGTexturedEntity::GetPictureCorners() const {
  // Needs a mapping. z and w are extents: (.25, .5, .25, .25) gives corners (.25, .5) and (.5,
  // .75).
  const Vector4& uv = m_TextureMapping->m_UVRange;
  return {Vector2(uv.x, uv.y), Vector2(uv.x + uv.z, uv.y + uv.w)};
}

TRWSpriteRenderer* SVGTexturedEntity::RendererIfSeen() {
  constexpr float kFaintest = .01f;
  return GetRenderColour().a > kFaintest ? SVGHost::Get().renderer.Get() : nullptr;
}
