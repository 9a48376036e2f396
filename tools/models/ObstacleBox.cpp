#include "ObstacleBox.h"

#include <algorithm>

constexpr float kHeadroom = 1.2f;    // units; parts above this height are no obstacle
constexpr float kStepHeight = .25f;  // units; lower models are stepped over

// The bounds of all vertices up to a height, limited to the footprint.
static ObstacleBox boundsBelow(const ModelMesh& mesh, float height) {
  ObstacleBox box;
  const Vector3 half(std::max(mesh.footprintX, 1.f) * .5f, 1e9f, std::max(mesh.footprintZ, 1.f) * .5f);
  for (auto& vertex : mesh.near.vertices)
    if (const Vector3 position(vertex.position[0], vertex.position[1], vertex.position[2]); position.y <= height)
      box.Add(clamp(position, -half, half));
  return box;
}

ObstacleBox findTapBounds(const ModelMesh& mesh) { return boundsBelow(mesh, 1e9f); }

std::vector<ObstacleBox> findObstacleBoxes(const ModelMesh& mesh) {
  std::vector<ObstacleBox> boxes;
  if (const auto solid = mesh.anchors.find("solid"); solid != mesh.anchors.end()) {
    for (size_t i = 0; i + 1 < solid->second.size(); i += 2) {
      ObstacleBox& box = boxes.emplace_back();
      box.Add(solid->second[i]);
      box.Add(solid->second[i + 1]);
    }
  } else if (const ObstacleBox box = boundsBelow(mesh, kHeadroom); !box.IsEmpty() && box.high.y > kStepHeight) {
    boxes.push_back(box);
  }
  return boxes;
}
