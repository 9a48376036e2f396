#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/ComponentTypes.h"

// Where people and animals can walk. Loaded from the layers that the content compiler makes of the land; buildings carve
// holes into it that follow them.
class WalkingMesh {
 public:
  static constexpr int kWalkable = 1, kAnywhere = -1;  // area masks

  static bool Load(const std::string& path);  // "Land/Island.walk"
  static void Clear();
  static bool IsLoaded();

  // The nearest point on the mesh; false when there is none within the distance.
  static bool FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest);
  // Corners of the way, the start and the end included. An end that cannot be reached gives the way to the nearest place.
  static bool FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& corners);
  // Carves what changed; called once a frame, spread over frames when much changes at once.
  static void Update();
};

// Keeps walkers out of a box round its object. The hole follows the object, and closes when it is hidden or destroyed.
class WalkingObstacle : public Component {
 public:
  static void Describe(ComponentFields<WalkingObstacle>& fields);
  Vector3 m_Centre{0}, m_Size{1};
  bool m_Carve = true;

  void OnCreate() override;
  void OnLateStep() override;
  void OnDestroy() override;

 private:
  std::vector<uint32_t> m_holes;
  uint32_t m_moves = 0;
};

// Walks its object over the mesh: it moves and turns it each step while it is on and has somewhere to go.
class WalkingAgent : public Component {
 public:
  static void Describe(ComponentFields<WalkingAgent>& fields);

  float m_Speed = 1;            // units a second
  float m_BaseOffset = 0.001f;  // above the mesh
  float m_StoppingDistance = 0;

  // Turned on far from the mesh, an agent is first put on its nearest point.
  void OnStep() override;
  void SetDestination(Vector3 point);
  Vector3 GetDestination() const { return m_destination; }
  bool IsPathPending() const { return m_isPending; }
  float GetRemainingDistance() const;
  Vector3 GetVelocity() const { return m_velocity; }
  void Warp(Vector3 point);  // at once, and forgets its way
  void Stop();

 private:
  std::vector<Vector3> m_corners;
  size_t m_next = 0;
  Vector3 m_destination{0}, m_velocity{0};
  bool m_isPending = false;
  uint32_t m_meshVersion = 0;
};
