#pragma once
#include <array>
#include <memory>

#include "engine/drawing/Material.h"
#include "engine/objects/Component.h"

// Draws the interface's quads. What is submitted is taken over at once: its record may change or go right after.
class TRWSpriteRenderer : public Component {
 public:
  struct Sprite {
    std::array<Vector2, 4> m_verts{};  // upper left, upper right, lower left, lower right; y grows down
    std::array<Vector2, 2> m_texCoords{Vector2(0), Vector2(1)};  // lower left and upper right; y grows up
    std::shared_ptr<Material> m_material;
    Colour m_color;
    bool m_UseA8Rendering = false;  // the texture is a mask, as for letters
  };

  // Draws over everything submitted before. A sprite without a material gets the plain one for good and is pink this
  // once.
  virtual void SubmitSprite(Sprite& sprite) = 0;
  // Holds a sprite back, together with others of its material, until the next flush.
  virtual void QueueSprite(Sprite& sprite) = 0;
  virtual void FlushQueuedSprites() = 0;
  virtual void ClearSprites() = 0;  // a new frame begins

  // From now on draws only within this part of the picture: left, top, right, bottom from -1 to 1, y grows down. The
  // whole picture or more switches clipping off.
  virtual void ApplyClip(const Vector4& clip) = 0;
};
