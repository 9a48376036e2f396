// This is separate from NavMesh.cpp, so that tools and benchmarks need not link Resources.
#include "engine/base/SourceLines.h"
#include "engine/files/Resources.h"
#include "engine/navigation/NavMeshFile.h"
#include "engine/navigation/Navigation.h"

bool NavMesh::Load(const std::string& path) {
  const auto bytes = Resources::LoadBytes(path);
  NavMeshFile file;
  return bytes && file.Read(*bytes) && Use(std::move(file));
}

void NavMeshLoader::ReadSource(const SourceLine& line) {
  const std::string path = line.Get("mesh");
  if (!NavMesh::Load(path)) throw SourceError(line, "there is no navigation mesh \"" + path + "\"");
}

void NavMeshLoader::OnLateStep() { NavMesh::Update(); }
void NavMeshLoader::OnDestroy() { NavMesh::Clear(); }
