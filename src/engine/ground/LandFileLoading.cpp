// This is separate from LandFile.cpp, so that the content compiler need not link Resources.
#include <unordered_map>

#include "engine/files/Resources.h"
#include "engine/ground/LandFile.h"

std::shared_ptr<const LandFile> LandFile::Load(const std::string& path) {
  static std::unordered_map<std::string, std::weak_ptr<const LandFile>> s_loaded;
  static std::shared_ptr<const LandFile> s_last;  // keeps the terrain loaded while a scene requests it many times
  std::weak_ptr<const LandFile>& known = s_loaded[path];
  if (auto land = known.lock()) return land;
  const auto bytes = Resources::LoadBytes(path);
  const auto land = std::make_shared<LandFile>();
  if (!bytes || !land->Read(*bytes)) return nullptr;
  s_last = land;
  known = land;
  return land;
}
