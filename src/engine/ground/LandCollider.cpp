/*
 * Fills a mesh collider from a source line, with either the surface of a locked area or the
 * terrain triangles of one part.
 */
#include "engine/base/SourceLines.h"
#include "engine/ground/Colliders.h"
#include "engine/ground/LandFile.h"

enum LandPart { eGround, eWild, eBeach };

// Buildable triangles are ground even where they are sandy. For the others, the first corner's
// cover decides for the whole triangle.
static LandPart partOf(const LandFile& land, size_t triangle) {
  if (land.buildable[triangle]) return eGround;
  return land.vertices[land.indices[triangle * 3]].cover == LandFile::eSand ? eBeach : eWild;
}

void MeshCollider::ReadSource(const SourceLine& line) {
  const std::string path = line.Get("land"), part = line.Get("part"), closed = line.Get("closed");
  const auto land = LandFile::Load(path);
  if (!land) throw SourceError(line, "there is no terrain \"" + path + "\"");
  std::vector<Vector3> corners;
  std::vector<uint32_t> indices;
  if (const LandFile::LockedArea* area = land->FindLockedArea(closed)) {
    // The outline is flat, so its y becomes the world's z, and all corners share the area's
    // height.
    for (const Vector2& corner : area->outline) corners.emplace_back(corner.x, area->height, corner.y);
    indices = area->surface;
  } else if (const int wanted = part == "ground"  ? eGround
                                : part == "wild"  ? eWild
                                : part == "beach" ? eBeach
                                                  : -1;
             wanted >= 0) {
    // Copies all vertices, even those the part does not use, so that the terrain's indices stay
    // valid without renumbering.
    for (const LandFile::Vertex& vertex : land->vertices)
      corners.emplace_back(vertex.position[0], vertex.position[1], vertex.position[2]);
    // Indices 6, 7 and 8 all belong to triangle 2, so its three corners are kept or dropped
    // together.
    for (size_t i = 0; i < land->indices.size(); i++)
      if (partOf(*land, i / 3) == wanted) indices.push_back(land->indices[i]);
  } else {
    throw SourceError(line, "the terrain has no part \"" + (closed.empty() ? part : closed) + "\"");
  }
  SetTriangles(std::move(corners), std::move(indices));
}
