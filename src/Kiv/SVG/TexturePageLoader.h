#pragma once
#include <string_view>

#include "engine/objects/Component.h"

struct TextureMapping;

// Large pictures on which many small ones stand.
class TexturePageLoader : public Component {
 public:
  const TextureMapping* GetTextureMapping(std::string_view key) const;  // null when no loaded page holds it
};
