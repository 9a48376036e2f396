#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/ComponentTypes.h"

class TileMesh;
class WalkFile;

// Where people and animals can walk. Loaded from the layers that the content compiler makes of the land; buildings
// carve holes into it that follow them. Places on it stand on the land itself.
class WalkingMesh {
 public:
  static constexpr int kWalkable = 1, kAnywhere = -1;  // area masks

  static bool Load(const std::string& path);  // "Land/Island.walk"; false when it is missing or damaged
  // Takes a land as it is. The content compiler has its mesh made in this way, once, and keeps the tiles with the file.
  static bool Use(WalkFile file);
  static void KeepTiles(WalkFile& file);
  static void Clear();
  static bool IsLoaded();

  // The nearest point on the mesh; false when there is none within the distance.
  static bool FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest);
  // Corners of the way, the start and the end included. An end that cannot be reached gives the way to the nearest
  // place. False when there is no mesh near the start or the end.
  static bool FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& corners);
  // The land at a place, or `otherwise` where it is wet or there is none.
  static float GetHeight(float x, float z, float otherwise);

  // Carves what changed since the last call. Called once a frame; when much changes at once it takes several frames.
  static void Update();
  // Grows whenever the mesh changes.
  static uint32_t GetVersion();
  // Whether the mesh changed within an upright box since it had a version that is at most one behind; true if it is
  // more.
  static bool HasChanged(uint32_t sinceVersion, Vector3 low, Vector3 high);
};

// Keeps walkers out of a box round its object. The hole follows the object, and closes when it is hidden or destroyed.
class WalkingObstacle : public Component {
 public:
  static void Describe(ComponentFields<WalkingObstacle>& fields);
  Vector3 m_Centre{0}, m_Size{1};
  bool m_Carve = true;

  void OnCreate() override;
  void OnDestroy() override;

 private:
  friend class WalkingMesh;
  bool IsCurrent() const;
  // Closes the old hole and makes the new one, and widens a box by both. Returns how many pieces came or went.
  int Carve(TileMesh& mesh, Vector3& low, Vector3& high);
  int Close(TileMesh& mesh, Vector3& low, Vector3& high);
  // When a thing gives way to another of the same shape, such as a body in another dress, the hole stays as it is.
  bool TakeOver(const std::vector<WalkingObstacle*>& leaving);
  // What of the box counts on the ground: its middle and half of its length along x and z, in the world. It may grow
  // and shrink upwards without a new hole, as a building does that the player touches.
  struct Outline {
    Vector3 middle{0}, alongX{0}, alongZ{0};
    bool IsNear(const Outline& other, float tolerance) const;
  };
  Outline FindOutline() const;
  // What was carved for it, and where its object stood then.
  std::vector<uint32_t> m_holes;
  uint32_t m_moves = 0;
  Outline m_outline;
  Vector3 m_low{0}, m_high{0};
  bool m_isCarved = false;
};

// Brings the walking mesh of a land with a scene, and carves it once a frame: WalkingLand mesh=Land/Island.walk
class WalkingLand : public Component {
 public:
  void ReadSource(const SourceLine& line);
  void OnLateStep() override;
  void OnDestroy() override;
  int GetLateStepTurn() const override { return eLateTurnRest + 1; }  // when everything stands where it will
};

// Walks its object over the mesh: it moves and turns it each step while it is on and has somewhere to go.
class WalkingAgent : public Component {
 public:
  static void Describe(ComponentFields<WalkingAgent>& fields);

  float m_Speed = 1;            // units a second
  float m_BaseOffset = 0.001f;  // above the land
  float m_StoppingDistance = 0;

  // Turned on far from the mesh, an agent is first put on its nearest point.
  void OnStep() override;
  void SetDestination(Vector3 point);
  Vector3 GetDestination() const { return m_destination; }
  // The way to a new destination is found in the agent's next step.
  bool IsPathPending() const { return m_isPending; }
  float GetRemainingDistance() const;
  Vector3 GetVelocity() const { return m_velocity; }
  void Warp(Vector3 point);  // at once, and forgets its way
  void Stop();

 private:
  void FindWay();
  void Follow(float distance);

  std::vector<Vector3> m_corners;
  size_t m_next = 0;
  Vector3 m_destination{0}, m_velocity{0};
  bool m_isPending = false;
  uint32_t m_meshVersion = 0;
  Vector3 m_low{0}, m_high{0};  // round the way
};
