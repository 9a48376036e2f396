#pragma once
#include <memory>
#include <string>

#include "engine/base/Maths.h"

class Texture;

// A picture in a vector scene.
class SVGImage {
 public:
  bool SetTexture(const std::string& file, bool resize, Vector2 resizeScale);
  void SetTexture(const std::shared_ptr<Texture>& texture, const std::string& shader, bool resize, Vector2 resizeScale);
  void SetTextureFromPath(const std::string& path, bool resize, Vector2 resizeScale);
};
