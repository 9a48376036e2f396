#pragma once
#include <array>
#include <memory>
#include <span>

#include "engine/drawing/Drawing.h"
#include "engine/objects/Component.h"

// Draws the interface's quads. A sprite is copied at submission, so it may be changed or destroyed right afterwards.
class TRWSpriteRenderer : public Component {
 public:
  // Sprites are drawn in submission order and have no depth.
  struct Sprite {
    Sprite() = default;
    Sprite(std::span<const Vector2> verts, std::span<const Vector2> texCoords, std::shared_ptr<Material> material);

    // Both setters copy as many values as they are given.
    void SetVerts(std::span<const Vector2> verts);
    void SetTextureUV(std::span<const Vector2> texCoords);
    void SetTextureUV(Vector2 lowerLeft, Vector2 upperRight) { m_texCoords = {lowerLeft, upperRight}; }
    void SetMaterial(std::shared_ptr<Material> material) { m_material = std::move(material); }
    void SetColor(const Colour& colour) { m_color = colour; }

    std::array<Vector2, 4> m_verts{};      // upper left, upper right, lower left, lower right; y grows down
    std::array<Vector2, 2> m_texCoords{};  // lower left and upper right; y grows up
    std::shared_ptr<Material> m_material;
    ColourBytes m_color;
    bool m_UseA8Rendering = false;  // the texture is an alpha mask, as for glyphs
  };

  // Draws over everything submitted before. A sprite without a material is given the default one and turns pink.
  void SubmitSprite(Sprite& sprite) {
    if (!sprite.m_material) SetDefaultMaterial(sprite);
    WriteCorners(sprite, Submit(sprite.m_material, sprite.m_UseA8Rendering, 1));
  }
  // Queues a sprite with others of its material until the next flush.
  void QueueSprite(Sprite& sprite) {
    if (!sprite.m_material) SetDefaultMaterial(sprite);
    WriteCorners(sprite, Queue(sprite.m_material, sprite.m_UseA8Rendering, 1));
  }

  // Batch versions: the caller writes four vertices per quad, in a sprite's order but with y up. The pointer is valid
  // until the next call.
  SpriteVertex* Submit(const std::shared_ptr<Material>& material, bool isMask, size_t quads) {
    return Allocate(material->m_Texture, isMask, quads);
  }
  virtual SpriteVertex* Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) = 0;
  virtual void FlushQueuedSprites() = 0;
  virtual void ClearSprites() = 0;  // a new frame begins

  // Sets the clip rectangle: left, top, right, bottom from -1 to 1, y grows down. A rectangle that covers the whole
  // viewport turns clipping off.
  virtual void ApplyClip(const Vector4& clip) = 0;

 protected:
  // Free vertex space in the current batch. Most sprites have the same render state as the last one and append here.
  struct FreeVertices {
    SpriteVertex *next = nullptr, *end = nullptr;
    const Texture* texture = nullptr;
    bool isMask = false;
  };
  // Makes `m_free` large enough for at least that many quads.
  virtual void Reserve(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) = 0;
  SpriteVertex* Allocate(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) {
    if (size_t(m_free.end - m_free.next) < quads * 4 || m_free.texture != texture.get() || m_free.isMask != isMask)
      Reserve(texture, isMask, quads);
    SpriteVertex* corners = m_free.next;
    m_free.next += quads * 4;
    return corners;
  }
  FreeVertices m_free;

 private:
  void SetDefaultMaterial(Sprite& sprite) const;
  static void WriteCorners(const Sprite& sprite, SpriteVertex* corners) {
    const ColourBytes colour = sprite.m_color;
    const auto [low, high] = sprite.m_texCoords;
    const auto v = sprite.m_verts;
    corners[0] = {{v[0].x, -v[0].y}, {low.x, high.y}, colour};
    corners[1] = {{v[1].x, -v[1].y}, high, colour};
    corners[2] = {{v[2].x, -v[2].y}, low, colour};
    corners[3] = {{v[3].x, -v[3].y}, {high.x, low.y}, colour};
  }

  const std::shared_ptr<Material> m_DefaultMaterial = Material::Create("Custom/SpriteShader");
};
