#pragma once
#include "Kiv/SVG/scene/SVGEntity.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"

// The base of all textured entities. It holds their sprite and their texture, which comes from an image name on a
// texture page, from a file path or from the caller.
class SVGTexturedEntity : public SVGEntity {
 public:
  using TextureMapping = TexturePageLoader::TextureMapping;

  // Returns false when no texture page has the image, even if it was then loaded from a loose file.
  bool SetTexture(std::string_view textureFile);
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse = "Custom/SpriteShader");
  // The path is relative to the asset folder. Keeps the old texture when there is no such file.
  bool SetTextureFromPath(const std::string& path);

  const std::shared_ptr<const TextureMapping>& GetTextureMapping() const { return m_TextureMapping; }
  // The entity's size when it first got a texture by name. A panel derives its corner size from it.
  Vector2 GetTextureSize() const { return m_SourceSize; }
  // The corners of the texture rectangle that is shown: lower left and upper right. Setting a texture resets them.
  Vector2 GetTexCoord0() const { return m_TexCoord[0]; }
  Vector2 GetTexCoord1() const { return m_TexCoord[1]; }

  // Looks up the texture again if its page was unloaded.
  void RefreshTextureMapping();
  void RefreshAssets() override { RefreshTextureMapping(); }

 protected:
  explicit SVGTexturedEntity(SVGEntityType type) : SVGEntity(type) {}
  // Copies the type, rectangle and transform; everything else has its default value.
  explicit SVGTexturedEntity(const SVGTexturedEntity& source);
  // Copies the appearance as well.
  void CopyAppearance(const SVGTexturedEntity& source);

  // Starts drawing and sets the sprite's colour. Returns null when there is no renderer or the entity is transparent.
  TRWSpriteRenderer* BeginRender();
  // Draws one quad, whose corners are given in the entity's own space and in the order of a sprite's.
  void SubmitQuad(TRWSpriteRenderer& renderer, const std::array<Vector2, 4>& corners,
                  const std::array<Vector2, 2>& texCoords);

  std::array<Vector2, 2> m_TexCoord{Vector2(0), Vector2(1)};
  // Shared by all quads. This sprite itself is submitted, not a copy, so that a missing material is replaced only once.
  TRWSpriteRenderer::Sprite m_Sprite;

 private:
  void SetTextureInternal(std::shared_ptr<const TextureMapping> mapping);

  std::shared_ptr<const TextureMapping> m_TextureMapping;
  // The shader of a texture that the caller supplied. Setting the same texture again then creates no new material.
  std::string m_WrappedShader;
  Vector2 m_SourceSize{0};
};
