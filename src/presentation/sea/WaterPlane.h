#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/StepTask.h"
#include "engine/objects/SceneObject.h"

// The sea mesh: unshared triangles wherever the terrain is low enough, with a baked wave animation. Each frame is
// computed when it is first shown; afterwards the frames play ping-pong. SeaPass draws the current frame.
class WaterPlane : public Component {
 public:
  static WaterPlane* GetInstance();  // null before the sea is there
  static void Describe(ComponentFields<WaterPlane>& fields);
  void OnStart() override;
  void OnStep() override;

  // Set by the weather. Frames that are already baked do not change.
  bool m_MovementEnabled = true;
  float m_DesiredWaveSpeedX = -2, m_DesiredWaveSpeedZ = -1;
  float m_DesiredWaveFreq = 2.3f, m_DesiredWaveFreq2 = 0.5f;  // along x and z, radians per unit
  float m_DesiredWaveHeight = 0.07f;
  // The upward bias of the normals of the first three triangles in every four; lower values exaggerate slopes. The
  // first value is unused.
  float m_DesiredNormalBiasA = 0.12f, m_DesiredNormalBiasB = 1.6f, m_DesiredNormalBiasC = 0.1f,
        m_DesiredNormalBiasD = 0.3f;

  // Set by the scene. Changing the quad size rebuilds the mesh.
  float m_DesiredQuadSize = 3.8f;                 // units
  float maxSeaHeight = 1.5f;                      // highest terrain that still gets sea above it
  Vector3 m_TL{-120, 0, -110}, m_BR{110, 0, 90};  // lowest and highest corner
  float _FPS = 10;                                // of the wave animation
  int m_MaxFrames = 50;                           // including the flat frame

  // A vertex. Triangles do not share vertices.
  struct Vertex {
    Vector3 position;
    int8_t normal[3];
    int8_t chance;  // one random value per triangle
  };
  using SeaMesh = std::vector<Vertex>;
  using MeshPtr = std::shared_ptr<const SeaMesh>;
  MeshPtr GetBaseMesh() const { return m_BaseMesh; }      // without waves; null while there is no sea
  size_t GetShownFrame() const { return m_CurrentMesh; }  // 0 is the flat sea
  // The vertices of that frame. They are put together in this call, since steps that draw nothing do not need them.
  const SeaMesh& GetMesh();

 private:
  // The animated data of one triangle.
  struct TriangleWaves {
    float heights[3];
    int8_t normal[3];
  };
  using Frame = std::vector<TriangleWaves>;

  StepTask Init();
  Vector3 GetOffsetPos(size_t column, size_t row) const;  // a randomly displaced grid point
  void StartBaking();
  bool ProcessWaves();  // bakes part of the next frame; true when it is complete
  void ProcessVertex(Vector3& vert) const;
  void PlayNextFrame();

  StepTask m_Coroutine;  // builds the flat mesh
  float m_QuadSize = 0;  // of the mesh in use
  MeshPtr m_BaseMesh;
  SeaMesh m_Shown;              // returned by GetMesh
  std::vector<Frame> m_Meshes;  // the first, without waves, is empty
  size_t m_CurrentMesh = 0;
  int m_AnimDir = 1;
  float m_Timer = 0;  // seconds since the last change

  std::optional<Frame> m_Baking;  // the frame being baked
  float m_Wave = 0, m_Wave2 = 0;  // its phase
};
