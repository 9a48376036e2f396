#pragma once
#include <memory>
#include <string>

class Texture;

struct TextureUtils {
  // Loads a texture from a built-in resource of PNG bytes; null when it is missing or invalid. `nonreadable` frees the
  // pixels after the upload to the GPU.
  static std::shared_ptr<Texture> LoadTextureFromPNGBytes(const std::string& path, bool nonreadable);
};
