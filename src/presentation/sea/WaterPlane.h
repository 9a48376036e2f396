#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/StepTask.h"
#include "engine/objects/ComponentTypes.h"

// The sea round the island: loose triangles wherever the land lies low enough, and a film of their waves. The film is
// made frame by frame while it is shown for the first time, and then runs back and forth. SeaPass draws what it shows.
class WaterPlane : public Component {
 public:
  static WaterPlane* GetInstance();  // null before the sea is there
  static void Describe(ComponentFields<WaterPlane>& fields);
  void OnStart() override;
  void OnStep() override;

  // What the weather wants. Frames that are made already keep their waves.
  bool m_MovementEnabled = true;
  float m_DesiredWaveSpeedX = -2, m_DesiredWaveSpeedZ = -1;
  float m_DesiredWaveFreq = 2.3f, m_DesiredWaveFreq2 = 0.5f;  // along x and z, radians a unit
  float m_DesiredWaveHeight = 0.07f;
  // How upright the first three of every four triangles seem to lie: less lets their slopes count for more. The first
  // number is not used.
  float m_DesiredNormalBiasA = 0.12f, m_DesiredNormalBiasB = 1.6f, m_DesiredNormalBiasC = 0.1f,
        m_DesiredNormalBiasD = 0.3f;

  // What the scene says; another size of its squares makes the sea anew.
  float m_DesiredQuadSize = 3.8f;                 // units
  float maxSeaHeight = 1.5f;                      // of land that may lie below it
  Vector3 m_TL{-120, 0, -110}, m_BR{110, 0, 90};  // lowest and highest corner
  float _FPS = 10;                                // of the film
  int m_MaxFrames = 50;                           // with the one without waves

  // One corner of a triangle. Triangles share none.
  struct Corner {
    Vector3 place;
    int8_t normal[3];
    uint8_t chance;  // one number a triangle
  };
  using SeaMesh = std::vector<Corner>;
  using MeshPtr = std::shared_ptr<const SeaMesh>;
  MeshPtr GetBaseMesh() const { return m_BaseMesh; }  // without waves; null while there is no sea
  const SeaMesh& GetMesh() const { return m_Shown; }
  size_t GetShownFrame() const { return m_CurrentMesh; }  // of the film; 0 is the sea at rest

 private:
  // What waves change of a triangle.
  struct Facet {
    float heights[3];
    int8_t normal[3];
  };
  using Frame = std::vector<Facet>;

  StepTask Init();
  Vector3 GetOffsetPos(size_t column, size_t row) const;  // a point of the grid, pushed aside at random
  void StartWaves();
  bool ProcessWaves();  // a share of the frame in the making; true when it is complete
  void ProcessVertex(Vector3& vert) const;
  void PlayNextMesh();
  void Show(size_t frame);

  StepTask m_Coroutine;  // that makes the sea at rest
  float m_QuadSize = 0;  // of the mesh in use
  MeshPtr m_BaseMesh;
  SeaMesh m_Shown;
  std::vector<Frame> m_Meshes;  // the first, without waves, is empty
  size_t m_CurrentMesh = 0;
  int m_AnimDir = 1;
  float m_Timer = 0;  // seconds since the last change

  std::optional<Frame> m_Baking;  // the frame in the making
  float m_Wave = 0, m_Wave2 = 0;  // its phase
};
