#pragma once
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// An image that fills the entity's rectangle.
class SVGImage final : public SVGTexturedEntity {
 public:
  SVGImage() : SVGTexturedEntity(SVGEntityType_Image) {}
  explicit SVGImage(const SVGImage& source) : SVGTexturedEntity(source) { CopyAppearance(source); }

  // With `resize` the rectangle takes the image's size in pixels, times `resizeScale` if that is above 0.
  bool SetTexture(std::string_view textureFile, bool resize = false, Vector2 resizeScale = Vector2(0));
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse, bool resize = false,
                  Vector2 resizeScale = Vector2(0));
  void SetTextureFromPath(const std::string& path, bool resize = false, Vector2 resizeScale = Vector2(0));

  std::string GetTextureName() const { return GetTextureMapping() ? GetTextureMapping()->m_Name : ""; }
  std::string GetTexturePath() const { return GetTextureMapping() ? "SVG/PNG/" + GetTextureName() + ".png" : ""; }
  Vector2 GetTextureSourceSize() const;  // in pixels
  TRWSpriteRenderer::Sprite& GetSprite() { return m_Sprite; }

  // Shows another part of the texture, until the next one is set.
  void SetTexCoord0(Vector2 corner) { m_TexCoord[0] = corner; }
  void SetTexCoord1(Vector2 corner) { m_TexCoord[1] = corner; }
  void SetTexCoords(Vector2 corner0, Vector2 corner1) { m_TexCoord = {corner0, corner1}; }

  // Sets the anchor as a fraction of the image's size.
  void RecalculeAnchor(Vector2 normalized);

  void Render() override;

 private:
  void Resize(bool resize, Vector2 scale);
};
