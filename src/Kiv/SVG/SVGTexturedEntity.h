#pragma once
#include "Kiv/SVG/SVGEntity.h"
#include "Kiv/SVG/SVGHost.h"

// What all entities with a texture share: how they find it, by the name of a picture on a texture page, by the path of
// a file, or handed in.
class SVGTexturedEntity : public SVGEntity {
 public:
  using TextureMapping = TexturePageLoader::TextureMapping;

  // False when no page has the picture; then it may still have come from a loose file.
  bool SetTexture(std::string_view textureFile);
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shaderToUse = "Custom/SpriteShader");
  // Below the asset folder. Without such a file the old texture stays.
  bool SetTextureFromPath(const std::string& path);

  const std::shared_ptr<const TextureMapping>& GetTextureMapping() const { return m_TextureMapping; }
  // Looks the picture up again when its page was unloaded.
  void RefreshTextureMapping();
  void RefreshAssets() override { RefreshTextureMapping(); }

 protected:
  explicit SVGTexturedEntity(SVGEntityType type) : SVGEntity(type) {}
  explicit SVGTexturedEntity(const SVGTexturedEntity& source) : SVGEntity(source) {}  // without its texture
  void SetTextureInternal(std::shared_ptr<const TextureMapping> mapping);
  virtual void OnTextureChanged() = 0;

  // The lower left and upper right corner of the picture on its texture.
  std::array<Vector2, 2> GetPictureCorners() const;
  const std::shared_ptr<Material>& GetMaterial() const { return m_TextureMapping->m_TexturePageRef->m_Material; }
  // Null, too, for what is too faint to be drawn.
  TRWSpriteRenderer* RendererIfSeen();

  std::shared_ptr<const TextureMapping> m_TextureMapping;
};
