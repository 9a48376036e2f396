#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/SceneObject.h"

class TiledNavMesh;
class NavMeshFile;

// The navigation mesh for people and animals, loaded from the content compiler's layers. Buildings are obstacles on it
// that move with them. Points on the mesh take their height from the terrain.
class NavMesh {
 public:
  // Area masks. Villagers can climb over obstacles, but nobody stands on them.
  static constexpr int kWalkable = 1, kObstacles = 2, kAnywhere = ~kObstacles;

  static bool Load(const std::string& path);  // such as "Land/Island.walk"; false if it is missing or damaged
  // Uses navigation data from memory. The content compiler calls this once to build the tiles that it stores in the
  // file.
  static bool Use(NavMeshFile file);
  static void StoreTiles(NavMeshFile& file);
  static void Clear();
  static bool IsLoaded();

  // Finds the nearest point on the mesh. Returns false if there is none within the distance.
  static bool FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest);
  // Finds the corners of a path, including start and end. For an unreachable end, the path leads to the nearest point.
  // With `mayCrossObstacles`, the path crosses obstacles, but only where no way leads round them, and houses only where
  // there is no fence or other narrow obstacle to cross. Returns false when there is no mesh near the start or the end.
  static bool FindPath(Vector3 from, Vector3 to, std::vector<Vector3>& corners, bool mayCrossObstacles = false);
  // The terrain height at a position, or `otherwise` over water or outside the terrain.
  static float GetHeight(float x, float z, float otherwise);

  // Updates the mesh where obstacles have changed. Call it once per frame; many changes are spread over several
  // frames.
  static void Update();
  // Grows whenever the mesh changes.
  static uint32_t GetVersion();
  // Whether the mesh changed within an axis-aligned box since that version. Always true when it is more than one
  // version old.
  static bool HasChanged(uint32_t sinceVersion, Vector3 low, Vector3 high);
};

// Keeps agents out of a box around its object. The box follows the object, and disappears while that is hidden.
class NavObstacle : public Component {
 public:
  static void Describe(ComponentFields<NavObstacle>& fields);
  Vector3 m_Centre{0}, m_Size{1};
  bool m_Carve = true;

  void OnCreate() override;
  void OnDestroy() override;

 private:
  friend class NavMesh;
  bool IsCurrent() const;
  // These two expand the bounds of the change.
  void Add(TiledNavMesh& mesh, Vector3& low, Vector3& high);
  void Remove(TiledNavMesh& mesh, Vector3& low, Vector3& high);
  // Takes the place of a departing obstacle with the same shape, as when a building's model is replaced.
  bool TakeOver(const std::vector<NavObstacle*>& leaving);
  // The box's footprint in world space: its centre and half extents along x and z. A change of height alone, as when a
  // tapped building bounces, does not change the mesh.
  struct Outline {
    Vector3 middle{0}, alongX{0}, alongZ{0};
    bool IsNear(const Outline& other, float tolerance) const;
  };
  Outline FindOutline() const;
  // Its id in the mesh, or 0 while it is not there, and its object's position when it was added.
  uint32_t m_id = 0;
  uint32_t m_moves = 0;
  Outline m_outline;
  Vector3 m_low{0}, m_high{0};
};

// Loads the navigation mesh with a scene, and updates it once per frame. Example: NavMeshLoader mesh=Land/Island.walk
class NavMeshLoader : public Component {
 public:
  void ReadSource(const SourceLine& line);
  void OnLateStep() override;
  void OnDestroy() override;
  int GetLateStepOrder() const override { return eLateOrderRest + 1; }  // runs after all objects have moved
};

// Moves and turns its object along the navigation mesh in each step, while it is enabled and has a destination.
class NavAgent : public Component {
 public:
  static void Describe(ComponentFields<NavAgent>& fields);

  float m_Speed = 1;            // units per second
  float m_BaseOffset = 0.001f;  // height above the terrain
  float m_StoppingDistance = 0;
  bool m_CrossesObstacles = false;  // where no way leads round them

  // An agent that is enabled far from the mesh is first moved to the nearest point on it.
  void OnStep() override;
  void SetDestination(Vector3 point);
  Vector3 GetDestination() const { return m_destination; }
  // The path to a new destination is computed in the agent's next step.
  bool IsPathPending() const { return m_isPending; }
  float GetRemainingDistance() const;
  Vector3 GetVelocity() const { return m_velocity; }
  void Warp(Vector3 point);  // moves at once and clears the path
  void Stop();

 private:
  void FindPath();
  void Follow(float distance);

  std::vector<Vector3> m_corners;
  size_t m_next = 0;
  Vector3 m_destination{0}, m_velocity{0};
  bool m_isPending = false;
  uint32_t m_meshVersion = 0;
  Vector3 m_low{0}, m_high{0};  // the bounds of the path
};
