#pragma once
#include <list>
#include <memory>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"
#include "engine/objects/SceneObject.h"

// Lightning during storms: every few seconds two or three bolts strike a visible position, with a flash, camera shake
// and thunder. A bolt is a jagged, forked strip from 30 units above the object down to it.
class LightningEffect : public Component {
 public:
  // One bolt or fork, in the object's own space.
  struct LightningSection {
    std::vector<Vector3> m_pos;  // six vertices per segment
    std::vector<Vector2> m_uvs;
    float m_TimeLeft = .3f;  // seconds
    float m_Opacity = 1;
  };

  void ReadSource(const SourceLine& line);  // m_Material=Materials/Lightning
  void OnCreate() override;
  void OnStep() override;

  // Adds the main bolt of a strike. The reference is valid until the bolt expires.
  LightningSection& AddLightning(Vector3 startPos, Vector3 endPos, int numForks, float currentOpacity, int numDivisions,
                                 float width);
  const std::list<LightningSection>& GetSections() const { return m_LightningSections; }

 private:
  void ProcessStrikes();
  void StartBurst();
  static void PlayThunder();
  // Inserts a randomly displaced midpoint into every segment.
  static std::vector<Vector3> AddMiddPointDisplacements(float maxDisp, const std::vector<Vector3>& positions,
                                                        Vector3 dir);
  static void AddStrip(const std::vector<Vector3>& positions, float width, LightningSection& section);
  void UpdateMeshData();

  std::shared_ptr<Material> m_Material;
  std::shared_ptr<Mesh> m_Mesh;
  std::list<LightningSection> m_LightningSections;
  // Reused between frames to avoid allocations.
  std::vector<Vector3> m_Vertices;
  std::vector<Vector2> m_UVs;
  std::vector<Colour> m_Color;
  std::vector<uint32_t> m_TriIndices;

  int m_numStrikes = 5;                 // left in this burst
  float m_Timer = 0, m_BurstTimer = 5;  // seconds to the next strike, and to the next burst
};
