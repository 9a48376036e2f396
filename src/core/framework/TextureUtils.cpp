#include "core/framework/TextureUtils.h"

#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"

std::shared_ptr<Texture> TextureUtils::LoadTextureFromPNGBytes(const std::string& path, bool nonreadable) {
  const auto bytes = Resources::LoadBytes(path);
  if (!bytes) return nullptr;
  auto texture = Texture::Decode(path, *bytes);
  if (texture && nonreadable) texture->Apply(true);
  return texture;
}
