#pragma once
#include <memory>
#include <string>

class Texture;

struct TextureUtils {
  // A texture from a built-in resource that holds the bytes of a PNG; null when there is none or it is no picture.
  // `nonreadable` lets the pixels go once the graphics card has them.
  static std::shared_ptr<Texture> LoadTextureFromPNGBytes(const std::string& path, bool nonreadable);
};
