#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"
#include "engine/drawing/meshes/ModelMesh.h"
#include "engine/objects/ComponentTypes.h"

// Shows something at its object's place. Materials are shared until this renderer's own is asked for.
class Renderer : public Component {
 public:
  const std::shared_ptr<Material>& GetSharedMaterial(size_t slot = 0) const;
  void SetSharedMaterial(std::shared_ptr<Material> material, size_t slot = 0);
  size_t GetMaterialCount() const { return m_materials.size(); }
  // A copy that only this renderer uses, made at the first call. Null without a material.
  Material* GetOwnMaterial(size_t slot = 0);

  // Drawn even when the camera seems to look elsewhere.
  bool m_NeverCull = false;
  // Whether any camera drew it in the last frame.
  bool IsVisible() const;
  void MarkSeen();  // by a camera, now

 protected:
  std::vector<std::shared_ptr<Material>> m_materials;
  std::vector<bool> m_isOwn;

 private:
  int64_t m_lastSeen = -1;
};

// Shows a mesh made by code. An empty or absent mesh shows nothing.
class MeshRenderer : public Renderer {
 public:
  static void Describe(ComponentFields<MeshRenderer>& fields);
  void OnCreate() override;
  void OnDestroy() override;
  // material=Materials/Clouds quad=20,10: a level rectangle of this width and depth, seen from above. With rim=3 its
  // last three units fade out.
  void ReadSource(const SourceLine& line);
  std::shared_ptr<Mesh> m_Mesh;
};

// Shows a model of the content compiler, lit by the sun, the sky and the fires: the near version close by, the far one
// otherwise. Copies of one model are drawn together.
class ModelRenderer : public Renderer {
 public:
  static void Describe(ComponentFields<ModelRenderer>& fields);
  void OnCreate() override;
  void OnDestroy() override;
  void ReadSource(const SourceLine& line);  // model=Models/Store_L1 material=BuildingMaterials/Mat_BuildSummer

  void SetModel(std::shared_ptr<const ModelMesh> model);
  const std::shared_ptr<const ModelMesh>& GetModel() const { return m_model; }

  float m_Tone = 0;    // brighter or darker as a whole, in the unit of the recipes
  float m_Warmth = 0;  // -1 cooler, 1 warmer: no two trees are quite alike
  Colour m_Tint;       // white: none
  bool m_CastsShadow = true;
  bool m_IsStatic = true;  // does not move by itself: may be drawn once and kept, and darkens the ground round it

  // What a still thing does to the ground below it: nothing, shade round its foot, or shade and earth worn by feet.
  enum GroundMark : int { eNoMark, eShade, eWorn };
  GroundMark m_GroundMark = eShade;

  // Moving parts: a matrix for every bone, and which held things are shown. Set by the clip player each frame.
  std::vector<Matrix4> m_Pose;
  std::vector<std::string> m_Shown;

 private:
  friend class ModelPainter;
  std::shared_ptr<const ModelMesh> m_model;
  // What the ground was last painted for.
  const ModelMesh* m_paintedModel = nullptr;
  uint32_t m_paintedMoves = 0;
  Vector2 m_paintedLow{0}, m_paintedHigh{0};
};
