#pragma once
#include <span>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

class ModelMesh;

// Cheap shadows for distant characters. Each limb is approximated by an ellipsoid, which projects to an ellipse on the
// ground. All of them are drawn in one instanced call.
class LimbShadows {
 public:
  struct Limb {
    Vector3 middle, half;  // centre and half extents of its bounding box in the rest pose
    size_t bone;
  };
  // Returns nothing for a model that is not a person or an animal.
  static std::vector<Limb> FindLimbs(const ModelMesh& model);

  LimbShadows();
  // An empty pose means the rest pose.
  void Add(std::span<const Limb> limbs, const Matrix4& transform, std::span<const Matrix4> pose);
  // Draws and clears the added limbs. The ground's colour is multiplied by `shade`.
  void Draw(Vector3 shade);

 private:
  struct Ellipsoid {
    Vector4 middle;  // xyz: centre, w: ground height
    Vector3 axes[3];
  };
  std::vector<Ellipsoid> m_ellipsoids;
  GpuResource m_buffer, m_vertexArray;
};
