#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"
#include "engine/drawing/meshes/ModelMesh.h"
#include "engine/objects/SceneObject.h"

// Base class of components that draw at their object's transform. Materials are shared until GetOwnMaterial is called.
class Renderer : public Component {
 public:
  const std::shared_ptr<Material>& GetSharedMaterial(size_t slot = 0) const;
  void SetSharedMaterial(std::shared_ptr<Material> material, size_t slot = 0);
  size_t GetMaterialCount() const { return m_materials.size(); }
  // A copy that only this renderer uses, made at the first call. Null without a material.
  Material* GetOwnMaterial(size_t slot = 0);

  // Disables frustum culling.
  bool m_NeverCull = false;
  // Whether any camera drew it in the last frame.
  bool IsVisible() const;
  void MarkSeen();  // called by each camera that draws it

 protected:
  std::vector<std::shared_ptr<Material>> m_materials;
  std::vector<bool> m_isOwn;

 private:
  int64_t m_lastSeen = -1;
};

// Draws a procedural mesh. A null or empty mesh draws nothing.
class MeshRenderer : public Renderer {
 public:
  static void Describe(ComponentFields<MeshRenderer>& fields);
  void OnCreate() override;
  void OnDestroy() override;
  // Example: material=Materials/Clouds quad=20,10 makes a horizontal, upward-facing quad of that width and depth.
  // Adding rim=3 fades out its outer three units.
  void ReadSource(const SourceLine& line);
  std::shared_ptr<Mesh> m_Mesh;
};

// Draws a compiled model, lit by sun, sky and point lights, at one of two levels of detail. Renderers that share a
// model are drawn with instancing.
class ModelRenderer : public Renderer {
 public:
  static void Describe(ComponentFields<ModelRenderer>& fields);
  void OnCreate() override;
  void OnDestroy() override;
  void ReadSource(const SourceLine& line);  // model=Models/Store_L1 material=BuildingMaterials/Mat_BuildSummer

  void SetModel(std::shared_ptr<const ModelMesh> model);
  const std::shared_ptr<const ModelMesh>& GetModel() const { return m_model; }

  float m_Tone = 0;    // brightness offset, in the unit that model recipes use
  float m_Warmth = 0;  // hue shift from -1 (cool) to 1 (warm), to vary instances
  Colour m_Tint;       // multiplies the model's colours
  bool m_CastsShadow = true;
  bool m_IsStatic = true;  // may be cached in a frame, and is baked into the ground's lighting

  // What a static model bakes into the ground: nothing, ambient occlusion, or occlusion and worn earth.
  enum GroundMark : int { eNoMark, eShade, eWorn };
  GroundMark m_GroundMark = eShade;

  // The bone matrices and the names of the visible props. Each camera that sees the model calls m_UpdatePose, if it is
  // set, to bring both up to date.
  std::vector<Matrix4> m_Pose;
  std::vector<std::string> m_Shown;
  std::function<void(ModelRenderer&)> m_UpdatePose;

 private:
  friend class ModelRenderPass;
  std::shared_ptr<const ModelMesh> m_model;
  // The state at the last ground bake, used to detect changes.
  const ModelMesh* m_bakedModel = nullptr;
  uint32_t m_bakedMoves = 0;
  Vector2 m_bakedLow{0}, m_bakedHigh{0};
};
