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

// The light's view during a shadow map pass.
struct SunView {
  Matrix4 view;
  Frustum frustum;
  Graphics::Area scissor;  // the part of the shadow map to redraw
};

// An axis-aligned rectangle on the ground, in x and z.
struct GroundArea {
  Vector2 low, high;
  bool Overlaps(const GroundArea& other) const {
    return low.x < other.high.x && low.y < other.high.y && other.low.x < high.x && other.low.y < high.y;
  }
};

// Draws all ModelRenderers. Static models are drawn in instanced batches per level of detail. Dynamic models, and the
// animated parts of static ones, are drawn one by one with their bones. Static models cast into the shadow map; dynamic
// ones cast planar shadows on the ground.
class ModelRenderPass {
 public:
  explicit ModelRenderPass(const Palette& palette);

  // Call once per frame. Collects the ground areas where a static model was added, removed or moved.
  void FindChanges();
  const std::vector<GroundArea>& GetChanges() const { return m_changes; }
  // A renderer calls this when it is destroyed, so that the next frame counts its area as changed.
  static void ReportDestroyed(const ModelRenderer& renderer);

  // Visits every static model that overlaps an area.
  void ForEachStatic(const GroundArea& area, const std::function<void(const ModelRenderer&)>& visit) const;

  // Culls and batches for a camera; the Draw functions use the result until the next call. In a storm, plants do not
  // count as static.
  void Gather(const Camera& camera, const Frustum& frustum, bool isStormy);
  std::vector<const Shader*> GetStaticShaders() const;
  // An opaque key that is equal whenever the gathered static models look the same.
  std::string GetStaticCacheKey() const;
  void DrawStatic(const Shader& shader, bool inSnow) const;
  void DrawBending(bool inSnow) const;
  void DrawWater() const;
  void DrawPlanarShadows(Vector3 shade);  // the ground is multiplied by it
  void DrawMoving() const;
  void DrawGlows(float strength);

  // Draws the depth of static shadow casters. Must not be called while a camera is rendering.
  void DrawShadowCasters(const SunView& sun);

 private:
  // The state shared by all instances of a batch.
  struct Kind {
    const GpuModel::Detail* detail;
    const Shader* shader;
    GpuModel::Range solid;
    bool bends = false;
  };
  struct Seen {
    uint64_t order;  // sort key, unique per Kind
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
  inline static std::vector<GroundArea> s_destroyed;  // areas of static models destroyed since the last frame

  // The draw lists of the current camera or shadow pass.
  std::vector<GpuModel::Instance> m_instances;
  std::vector<Batch> m_batches;
  std::vector<Moving> m_moving;
  float m_unitHeight = .5f;  // of one unit at distance 1, as a fraction of the viewport height
};
