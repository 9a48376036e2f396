/*
 * Gives an image its texture, optionally fits its rectangle to it, and draws it as one quad. The
 * setters let the base class set the texture first, because Resize reads the size from the
 * resulting mapping.
 */
#include "Kiv/SVG/scene/SVGImage.h"

#include "Kiv/SVG/SVGMetrics.h"

bool SVGImage::SetTexture(std::string_view textureFile, bool resize, Vector2 resizeScale) {
  const bool isOnPage = SVGTexturedEntity::SetTexture(textureFile);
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

// Both factors must be above 0 to count: a 200 x 100 image becomes 100 x 50 with (0.5, 0.5), but
// stays 200 x 100 with (0.5, 0).
void SVGImage::Resize(bool resize, Vector2 scale) {
  if (!resize) return;
  const bool isScaled = scale.x > 0 && scale.y > 0;
  SetSize(isScaled ? GetTextureSourceSize() * scale : GetTextureSourceSize());
}

Vector2 SVGImage::GetTextureSourceSize() const {
  return GetTextureMapping() ? GetTextureMapping()->m_ImageSourceSize : Vector2(0);
}

// For a 200 x 100 image, (0.5, 0.5) puts the anchor at (100, 50). Without a mapping the old anchor
// stays.
void SVGImage::RecalculeAnchor(Vector2 normalized) {
  if (GetTextureMapping()) SetAnchor(normalized * GetTextureSourceSize());
}

void SVGImage::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  if (!renderer || SkipsClipBox()) return;
  const Vector2 near = GetAnchor(), far = near + GetSize();
  SubmitQuad(*renderer, {near, {far.x, near.y}, {near.x, far.y}, far}, m_TexCoord);
  SVGMetrics::QuadsRendered++;
}
