#include "engine/drawing/textures/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/ResourceCache.h"
#include "engine/files/Resources.h"

std::shared_ptr<Texture> Resources::LoadTexture(const std::string& path) {
  static ResourceCache<Texture> cache({".pixels", ".png"}, ResourceCache<Texture>::eWhileHeld);
  // Tables name icons as PNG files, whether or not the build has packed them.
  constexpr std::string_view kPng = ".png";
  const std::string stem = path.ends_with(kPng) ? path.substr(0, path.size() - kPng.size()) : path;
  return cache.Get(stem, [&path](const std::string& file) -> std::shared_ptr<Texture> {
    auto bytes = files::read(file);
    return bytes ? Texture::Decode(path, std::move(*bytes), file) : nullptr;
  });
}
