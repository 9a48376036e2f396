#pragma once
#include "Kiv/SVG/SVGTexturedEntity.h"

// One picture over the whole rectangle.
class SVGImage final : public SVGTexturedEntity {
 public:
  SVGImage() : SVGTexturedEntity(SVGEntityType_Image) {}
  explicit SVGImage(const SVGImage& source);

  // With `resize` the rectangle takes the picture's size in pixels, times `resizeScale` if that is above 0.
  bool SetTexture(std::string_view textureFile, bool resize = false, Vector2 resizeScale = Vector2(0));
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse, bool resize = false,
                  Vector2 resizeScale = Vector2(0));
  void SetTextureFromPath(const std::string& path, bool resize = false, Vector2 resizeScale = Vector2(0));

  std::string GetTextureName() const { return m_TextureMapping ? m_TextureMapping->m_Name : ""; }
  std::string GetTexturePath() const { return m_TextureMapping ? "SVG/PNG/" + m_TextureMapping->m_Name + ".png" : ""; }
  Vector2 GetTextureSourceSize() const { return m_TextureMapping ? m_TextureMapping->m_ImageSourceSize : Vector2(0); }
  TRWSpriteRenderer::Sprite& GetSprite() { return m_Sprite; }

  // The part of the texture that is shown: lower left and upper right. The next texture sets it anew.
  Vector2 GetTexCoord0() const { return m_Sprite.m_texCoords[0]; }
  Vector2 GetTexCoord1() const { return m_Sprite.m_texCoords[1]; }
  void SetTexCoord0(Vector2 corner) { m_Sprite.m_texCoords[0] = corner; }
  void SetTexCoord1(Vector2 corner) { m_Sprite.m_texCoords[1] = corner; }
  void SetTexCoords(Vector2 corner0, Vector2 corner1) { m_Sprite.m_texCoords = {corner0, corner1}; }

  // Sets the anchor as a share of the picture's size.
  void RecalculeAnchor(Vector2 normalized);

  void Render() override;

 private:
  void OnTextureChanged() override;
  void Resize(bool resize, Vector2 scale);
  TRWSpriteRenderer::Sprite m_Sprite;
};
