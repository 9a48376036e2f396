/*
 * Draws one textured rectangle and can fit its size to the picture. Setting a texture goes through
 * the base class, and Resize follows where it is asked for. OnTextureChanged keeps material and
 * texture corners in the sprite, so Render fills in only what may change between frames: corners
 * and colour.
 */
#include "Kiv/SVG/SVGImage.h"

#include "Kiv/SVG/SVGMetrics.h"

SVGImage::SVGImage(const SVGImage& source) : SVGTexturedEntity(source) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  m_Sprite.m_texCoords = source.m_Sprite.m_texCoords;
  if (source.m_TextureMapping) SetTextureInternal(source.m_TextureMapping);
  RefreshTextureMapping();
}

bool SVGImage::SetTexture(std::string_view textureFile, bool resize, Vector2 resizeScale) {
  const bool isOnPage = SVGTexturedEntity::SetTexture(textureFile);
  // If the picture is not found, the rectangle keeps its size.
  if (isOnPage) Resize(resize, resizeScale);
  return isOnPage;
}

void SVGImage::SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse, bool resize,
                          Vector2 resizeScale) {
  SVGTexturedEntity::SetTexture(texture, shaderToUse);
  if (texture) Resize(resize, resizeScale);
}

void SVGImage::SetTextureFromPath(const std::string& path, bool resize, Vector2 resizeScale) {
  if (SVGTexturedEntity::SetTextureFromPath(path)) Resize(resize, resizeScale);
}

void SVGImage::Resize(bool resize, Vector2 scale) {
  if (!resize) return;
  // Both parts must be above 0, or the scale is ignored: a picture of 200 by 100 becomes 100 by
  // 200 with (0.5, 2), but stays 200 by 100 with (0.5, 0).
  const bool isScaled = scale.x > 0 && scale.y > 0;
  SetSize(isScaled ? GetTextureSourceSize() * scale : GetTextureSourceSize());
}

void SVGImage::OnTextureChanged() {
  m_Sprite.m_material = GetMaterial();
  m_Sprite.m_texCoords = GetPictureCorners();
}

void SVGImage::RecalculeAnchor(Vector2 normalized) {
  // Measured on the picture, not on the rectangle: (0.5, 0.5) of 200 by 100 gives (100, 50) even
  // if the rectangle was resized. Without a picture the anchor stays.
  if (m_TextureMapping) SetAnchor(normalized * GetTextureSourceSize());
}

void SVGImage::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = SkipsClipBox() ? nullptr : RendererIfSeen();
  if (!renderer) return;
  m_Sprite.m_verts = GetCorners();
  m_Sprite.m_color = GetRenderColour();
  renderer->SubmitSprite(m_Sprite);
  // Counts only what was submitted; images that returned above are left out.
  SVGMetrics::QuadsRendered++;
}
