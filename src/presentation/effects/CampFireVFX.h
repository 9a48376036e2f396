#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"
#include "engine/objects/SceneObject.h"

// The camp fire's flames, which grow with the camp's wellbeing. Each wellbeing level has its own particle effect, and
// the player's gains make it flare up. A scene can also enable a flame mesh that is animated by noise.
class CampFireVFX : public Component {
 public:
  static inline Ref<CampFireVFX> s_CampFireVFX;  // null if the scene has none

  // m_mat=Materials/Flame sets the flame mesh's material.
  static void Describe(ComponentFields<CampFireVFX>& fields);
  void ReadSource(const SourceLine& line);
  void OnCreate() override;
  void OnStep() override;

  void TriggerBoostVFX();       // a new level, or much experience at once
  void TriggerSmallBoostVFX();  // a quest reward
  void ResetColour();           // hides the flame mesh until its first update

  bool m_MeshAnimEnabled = false;  // enables the flame mesh
  bool m_UseWellBeingData = true;  // else it keeps its shape
  Vector2 m_Size{1.2f, 1.2f};      // width and depth of the flame
  float m_Height = 0, m_Variance = 0, m_SideBySide = 0;
  Colour m_BaseColour{1, 0, 0, 1}, m_TopColour{1, 235.f / 255, 4.f / 255, 1};  // in the middle, at the rim
  bool m_EnableWind = false;
  Vector3 m_WindDir{1, 0, 1};
  float m_WindScale = 0;

 private:
  void PollWellBeing();
  void ShowLevel(const std::string& particlePrefab);
  void PollExperience();
  void Boost(const char* path, Ref<SceneObject>& boost);

  void MakeFlame();
  void AnimateFlame();
  void MovePoint(size_t point, float time);
  void FillFlame();
  static float Perlin(float x, float y);  // -1 to 1

  Ref<SceneObject> m_CurrentParticleInstance, m_PreviousParticleInstance, m_BoostVFX, m_SmallBoost;
  std::string m_CurrentParticlePrefabID;
  int m_LastPollXP = 0;
  int64_t m_LastPollXPTime = -1;
  float m_DesiredHeight = 2, m_DesiredVariance = 1.5f, m_DesiredSideBySide = 2;

  // The flame mesh is a grid of displaced vertices.
  static constexpr uint32_t c_GridWidth = 22, c_MaxVerts = 529;  // cells per side; vertices
  std::shared_ptr<Material> m_mat;
  std::shared_ptr<Mesh> m_Mesh;
  std::vector<Vector3> m_CleanVerts, m_Verts, m_Normals;
  std::vector<float> m_DistFromCentre;
  std::vector<Colour> m_VColour;
  std::vector<uint32_t> m_Indices;
  size_t m_VertsProcessed = 0;
  bool m_Dirty = false;  // all vertices are updated and ready for upload
};
