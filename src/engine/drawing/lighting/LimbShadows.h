#pragma once
#include <span>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

class ModelMesh;

// The shadows of people and animals as they are seen from afar: every limb counts as an egg, whose shadow is an ellipse
// on the ground. All of a picture are one draw.
class LimbShadows {
 public:
  struct Limb {
    Vector3 middle, half;  // of the box round it, at rest
    size_t bone;
  };
  // None for what is no living body.
  static std::vector<Limb> FindLimbs(const ModelMesh& model);

  LimbShadows();
  // An empty pose is the one at rest.
  void Add(std::span<const Limb> limbs, const Matrix4& transform, std::span<const Matrix4> pose);
  // Draws and forgets what was added. The ground is multiplied by `shade`.
  void Draw(Vector3 shade);

 private:
  struct Ellipsoid {
    Vector4 middle;  // and the height of the ground
    Vector3 axes[3];
  };
  std::vector<Ellipsoid> m_ellipsoids;
  GpuResource m_buffer, m_vertexArray;
};
