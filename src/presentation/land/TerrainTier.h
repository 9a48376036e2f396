#pragma once
#include <memory>
#include <vector>

#include "engine/ground/Colliders.h"
#include "world/Season.h"

class Material;
class Renderer;

// A section of the terrain. It marks its collider as walkable ground, holds its building rules and switches its
// material with the season.
class TerrainTier : public Component {
 public:
  // m_CanBuildOn=0 m_IsShore=1 m_BlocksSea=1, and a material a season: m_WinterMaterial=Materials/Snow
  static void Describe(ComponentFields<TerrainTier>& fields);
  void ReadSource(const SourceLine& line);

  bool m_CanBuildOn = true;  // where this tier is the highest ground
  bool m_IsShore = false, m_BlocksSea = true;
  std::shared_ptr<Material> m_SpringMaterial, m_SummerMaterial, m_AutumnMaterial,
      m_WinterMaterial;  // each may be missing

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  // Finds the highest ground below (x, fromHeight, z) and returns its tier, or null. Only terrain colliders are tested,
  // so the cost does not depend on the number of buildings.
  static const TerrainTier* FindGround(float x, float fromHeight, float z, Collider::Hit& hit);
  static const TerrainTier* FindGround(const Ray& ray, Collider::Hit& hit);  // the first that a ray meets

 private:
  const std::shared_ptr<Material>& GetMaterial(Season season) const;

  Season m_Season = Season::eUnknown;      // whose material is shown
  std::shared_ptr<Material> m_DefaultMat;  // for seasons without one
  Ref<Renderer> m_Renderer;
  Ref<Collider> m_Collider;
};
