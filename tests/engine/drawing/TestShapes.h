#pragma once
#include <memory>

#include "engine/drawing/meshes/Mesh.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Simple shapes for rendering tests.

// A square of two units that faces -z.
inline std::shared_ptr<Mesh> makeSquare() {
  auto mesh = Mesh::Create();
  const Vector3 corners[] = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
  const uint32_t indices[] = {0, 1, 2, 0, 2, 3};
  mesh->Set(corners, indices);
  return mesh;
}

// A box in one colour of the palette. The origin is the centre of its base.
inline std::shared_ptr<ModelMesh> makeBox(Vector3 size, uint8_t colour) {
  auto model = std::make_shared<ModelMesh>();
  model->bones.push_back({});
  model->low = {-size.x / 2, 0, -size.z / 2};
  model->high = {size.x / 2, size.y, size.z / 2};
  for (int axis = 0; axis < 3; axis++)
    for (const int side : {-1, 1}) {
      const auto first = uint32_t(model->near.vertices.size());
      const int across = (axis + 1) % 3;
      for (int corner = 0; corner < 4; corner++) {
        ModelVertex vertex{};
        for (int i = 0; i < 3; i++) {
          const bool isHigh = i == axis ? side > 0 : i == across ? corner == 1 || corner == 2 : corner > 1;
          vertex.position[i] = isHigh ? model->high[i] : model->low[i];
        }
        vertex.normal[axis] = int8_t(127 * side);
        vertex.colour = colour;
        vertex.shade = vertex.skyVisibility = 255;
        vertex.tone = 128;
        model->near.vertices.push_back(vertex);
      }
      // Clockwise, seen from outside.
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
        model->near.indices.push_back(first + (side < 0 ? (4 - corner) % 4 : corner));
    }
  model->near.parts.push_back({"", 0, uint32_t(model->near.indices.size())});
  model->far = model->near;
  return model;
}
