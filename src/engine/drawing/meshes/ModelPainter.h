#pragma once
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Palette.h"
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/meshes/GpuModel.h"

class Camera;
class ModelRenderer;
class Shader;

// What the sun sees while a shadow map is drawn.
struct SunView {
  Matrix4 view;
  Frustum frustum;
  Graphics::Area scissor;  // of the map; the rest of it stays
};

// A piece of the land between two corners, x and z.
struct GroundArea {
  Vector2 low, high;
  bool Meets(const GroundArea& other) const {
    return low.x < other.high.x && low.y < other.high.y && other.low.x < high.x && other.low.y < high.y;
  }
};

// Draws the models of all ModelRenderers: what stands still in batches of copies, near or far; what moves, and the
// parts that turn on a still thing, one by one with their bones. Still things throw shadows on everything, moving ones
// on the ground.
class ModelPainter {
 public:
  explicit ModelPainter(const Palette& palette);

  // Looks once a frame for still things that came, went or moved, and tells on which ground.
  void FindChanges();
  const std::vector<GroundArea>& GetChanges() const { return m_changes; }

  // Every still thing that reaches into an area of the ground.
  void ForEachStatic(const GroundArea& area, const std::function<void(const ModelRenderer&)>& visit) const;

  // Collects what a camera sees; everything up to the next call draws that. In a storm plants do not count as
  // still.
  void Gather(const Camera& camera, const Frustum& frustum, bool isStormy);
  std::vector<const Shader*> GetStaticShaders() const;
  // Still things that look the same have the same description.
  std::string GetStaticCacheKey() const;
  void DrawStatic(const Shader& shader, bool inSnow) const;
  void DrawBending(bool inSnow) const;
  void DrawWater() const;
  void DrawPlanarShadows(Vector3 shade);  // the ground is multiplied by it
  void DrawMoving() const;
  void DrawGlows(float strength);

  // Depth only, of still things that throw shadows. Not while a camera is being drawn.
  void DrawShadowCasters(const SunView& sun);

 private:
  // What is the same for copies that are drawn together.
  struct Kind {
    const GpuModel::Detail* detail;
    const Shader* shader;
    GpuModel::Range solid;
    bool bends = false;
  };
  struct Seen {
    uint64_t order;  // one for each kind
    const ModelRenderer* renderer;
    Kind kind;
  };
  struct Batch : Kind {
    bool isTwoSided;
    uint32_t firstInstance, instances;
  };
  struct Moving {
    const ModelRenderer* renderer;
    const GpuModel* gpu;
    bool isFar;
    uint32_t instance;
  };

  const GpuModel& FindGpuModel(const std::shared_ptr<const ModelMesh>& model);
  void MakeBatches(std::vector<Seen>& seen);
  void DrawPart(const Batch& batch, const Shader& shader, bool inSnow, GpuModel::Range part) const;
  void DrawWithBones(const Moving& moving, const Shader& shader, bool isShadow, Vector3 shade) const;

  const Palette& m_palette;
  struct CachedModel {
    std::weak_ptr<const ModelMesh> model;
    std::unique_ptr<GpuModel> gpu;
  };
  std::unordered_map<const ModelMesh*, CachedModel> m_gpuModels;
  uint32_t m_uploadCount = 0;
  GpuResource m_instanceBuffer, m_glowBuffer, m_glowVertexArray;
  LimbShadows m_limbShadows;
  std::vector<GroundArea> m_changes;

  // Of the camera, or the sun, that is drawn.
  std::vector<GpuModel::Instance> m_instances;
  std::vector<Batch> m_batches;
  std::vector<Moving> m_moving;
  float m_unitHeight = .5f;  // of a unit at distance 1, as a share of the picture's height
};
