#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"
#include "engine/objects/ComponentTypes.h"

// The flames of the camp fire: the better the camp feels, the higher they burn. Each level of wellbeing has an effect
// of its own; gains of the player make them flare up. Where the scene wants it, there is a flame of soft triangles,
// too, which noise lets flicker.
class CampFireVFX : public Component {
 public:
  static inline Ref<CampFireVFX> s_CampFireVFX;  // absent where there is none

  // m_mat=Materials/Flame for the flame of triangles.
  static void Describe(ComponentFields<CampFireVFX>& fields);
  void ReadSource(const SourceLine& line);
  void OnCreate() override;
  void OnStep() override;

  void TriggerBoostVFX();       // a new level, or much experience at once
  void TriggerSmallBoostVFX();  // the reward of a wish
  void ResetColour();           // the whole flame is invisible until it has moved once

  bool m_MeshAnimEnabled = false;  // whether there is a flame of triangles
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

  // The flame: a grid of points that are lifted and shaken.
  static constexpr uint32_t c_GridWidth = 22, c_MaxVerts = 529;  // cells a side; points
  std::shared_ptr<Material> m_mat;
  std::shared_ptr<Mesh> m_Mesh;
  std::vector<Vector3> m_CleanVerts, m_Verts, m_Normals;
  std::vector<float> m_DistFromCentre;
  std::vector<Colour> m_VColour;
  std::vector<uint32_t> m_Indices;
  size_t m_VertsProcessed = 0;
  bool m_Dirty = false;  // all points have moved and can be shown
};
