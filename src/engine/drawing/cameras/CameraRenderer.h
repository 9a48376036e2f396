#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/drawing/Drawing.h"

class Shader;

// A mesh that is drawn in one frame only.
struct MeshForOneFrame {
  std::shared_ptr<const Mesh> mesh;
  Matrix4 transform;
  std::shared_ptr<const Material> material;
  int layer;
};

// Renders one camera's view: culls, sorts and draws models, meshes and passes.
class CameraRenderer {
 public:
  CameraRenderer(const Camera& camera, std::span<const Drawing::Pass> passes, std::span<const MeshForOneFrame> meshes,
                 bool hasWorld);
  void Draw();

 private:
  enum Kind : uint8_t { ePass, eMesh, eStaticModels, eBendingModels, eWater, ePlanarShadows, eMovingModels, eGlows };
  struct Item {
    Kind kind;
    int queue;
    float distance = 0;
    const Drawing::Pass* pass = nullptr;
    const Shader* shader = nullptr;
    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    Matrix4 transform{1};
  };

  void AddMesh(const Mesh& mesh, const Material& material, const Matrix4& transform);
  void AddModels();
  void Sort();
  void ClearTarget();
  void DrawItem(const Item& item);
  // Draws the leading static items, or restores them from the StaticFrameCache. Returns their count.
  size_t DrawStatic();

  const Camera& m_camera;
  Matrix4 m_viewProjection;
  Vector3 m_eye, m_ahead;
  std::vector<Item> m_items;
};
