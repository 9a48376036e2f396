#include "ObstacleBox.h"

#include <algorithm>

constexpr float kHead = 1.2f;  // what begins above this height stops nobody
constexpr float kStep = .25f;  // what is lower is walked over

// The part of the mesh below a height, held to the footprint.
static ObstacleBox findBelow(const ModelMesh& mesh, float height) {
  ObstacleBox box;
  const Vector3 half(std::max(mesh.footprintX, 1.f) * .5f, 1e9f, std::max(mesh.footprintZ, 1.f) * .5f);
  for (auto& vertex : mesh.near.vertices)
    if (const Vector3 place(vertex.position[0], vertex.position[1], vertex.position[2]); place.y <= height)
      box.Add(clamp(place, -half, half));
  return box;
}

ObstacleBox findTouched(const ModelMesh& mesh) { return findBelow(mesh, 1e9f); }

std::vector<ObstacleBox> findObstacleBoxes(const ModelMesh& mesh) {
  std::vector<ObstacleBox> boxes;
  if (const auto solid = mesh.marks.find("solid"); solid != mesh.marks.end()) {
    for (size_t i = 0; i + 1 < solid->second.size(); i += 2) {
      ObstacleBox& box = boxes.emplace_back();
      box.Add(solid->second[i]);
      box.Add(solid->second[i + 1]);
    }
  } else if (const ObstacleBox box = findBelow(mesh, kHead); !box.IsEmpty() && box.high.y > kStep) {
    boxes.push_back(box);
  }
  return boxes;
}
