#include "engine/drawing/textures/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/files/Shelf.h"

std::shared_ptr<Texture> Resources::LoadTexture(const std::string& path) {
  static Shelf<Texture> shelf({".pixels", ".png"}, Shelf<Texture>::eWhileHeld);
  return shelf.Get(path, [&path](const std::string& file) -> std::shared_ptr<Texture> {
    auto bytes = files::read(file);
    return bytes ? Texture::Decode(path, std::move(*bytes)) : nullptr;
  });
}
