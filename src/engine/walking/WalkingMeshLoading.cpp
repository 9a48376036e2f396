// Apart from the mesh, so that tools and benchmarks can use it without the game's resources.
#include "engine/files/Resources.h"
#include "engine/walking/WalkFile.h"
#include "engine/walking/Walking.h"

bool WalkingMesh::Load(const std::string& path) {
  const auto bytes = Resources::LoadBytes(path);
  WalkFile file;
  return bytes && file.Read(*bytes) && Use(file);
}
