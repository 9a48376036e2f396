#pragma once
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/scene/SVGEntity.h"

// What all entities with a texture share: how they find it, by the name of a picture on a texture page, by the path of
// a file, or handed in, and the sprite that they draw it with.
class SVGTexturedEntity : public SVGEntity {
 public:
  using TextureMapping = TexturePageLoader::TextureMapping;

  // False when no page has the picture; then it may still have come from a loose file.
  bool SetTexture(std::string_view textureFile);
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse = "Custom/SpriteShader");
  // Below the asset folder. Without such a file the old texture stays.
  bool SetTextureFromPath(const std::string& path);

  const std::shared_ptr<const TextureMapping>& GetTextureMapping() const { return m_TextureMapping; }
  // The entity's own size when it first got a picture by name; the corners of a panel take theirs from it.
  Vector2 GetTextureSize() const { return m_SourceSize; }
  // The part of the texture that is shown: lower left and upper right. The next texture sets it anew.
  Vector2 GetTexCoord0() const { return m_TexCoord[0]; }
  Vector2 GetTexCoord1() const { return m_TexCoord[1]; }

  // Looks the picture up again when its page was unloaded.
  void RefreshTextureMapping();
  void RefreshAssets() override { RefreshTextureMapping(); }

 protected:
  explicit SVGTexturedEntity(SVGEntityType type) : SVGEntity(type) {}
  // Of the same kind, with the same rectangle in the same place; the rest starts anew.
  explicit SVGTexturedEntity(const SVGTexturedEntity& source);
  // For copies that look the same as well.
  void TakeLooks(const SVGTexturedEntity& source);

  // Begins the entity's drawing and colours its sprite. Null without a renderer and for what is too faint to be seen.
  TRWSpriteRenderer* BeginRender();
  // Draws one quad, whose corners are given in the entity's own space and in the order of a sprite's.
  void SubmitQuad(TRWSpriteRenderer& renderer, const std::array<Vector2, 4>& corners,
                  const std::array<Vector2, 2>& texCoords);

  std::array<Vector2, 2> m_TexCoord{Vector2(0), Vector2(1)};
  // One serves all quads. It is the entity's own that is submitted, so that a missing material is made good only once.
  TRWSpriteRenderer::Sprite m_Sprite;

 private:
  void SetTextureInternal(std::shared_ptr<const TextureMapping> mapping);

  std::shared_ptr<const TextureMapping> m_TextureMapping;
  std::string m_WrappedShader;  // set while it shows a texture that was handed in; the same one needs no new material
  Vector2 m_SourceSize{0};
};
