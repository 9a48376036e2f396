// Apart from the mesh, so that tools and benchmarks can use it without the game's resources.
#include "engine/base/SourceLines.h"
#include "engine/files/Resources.h"
#include "engine/walking/WalkFile.h"
#include "engine/walking/Walking.h"

bool WalkingMesh::Load(const std::string& path) {
  const auto bytes = Resources::LoadBytes(path);
  WalkFile file;
  return bytes && file.Read(*bytes) && Use(std::move(file));
}

void WalkingLand::ReadSource(const SourceLine& line) {
  const std::string path = line.Get("mesh");
  if (!WalkingMesh::Load(path)) throw Mistake(line, "there is no walking mesh \"" + path + "\"");
}

void WalkingLand::OnLateStep() { WalkingMesh::Update(); }
void WalkingLand::OnDestroy() { WalkingMesh::Clear(); }
