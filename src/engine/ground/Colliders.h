#pragma once
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/ground/TriangleCells.h"
#include "engine/objects/SceneObject.h"

// The base class of everything that rays can hit. New and moved colliders take effect at once. Rays ignore a collider
// that is disabled or whose object is inactive.
class Collider : public Component {
 public:
  void OnCreate() override;
  void OnDestroy() override;

  struct Hit {
    Vector3 point{0}, normal{0, 1, 0};
    float distance = 0;
    Collider* collider = nullptr;  // the collider that was hit
  };
  // Finds the nearest intersection with a ray; both are in world space.
  virtual bool Intersects(const Ray& ray, Hit& hit) const = 0;
  // Finds the nearest intersection with a ray straight down from (x, fromHeight, z).
  virtual bool IntersectsBelow(float x, float fromHeight, float z, Hit& hit) const;
  // The corners of its axis-aligned bounding box.
  virtual void GetBounds(Vector3& low, Vector3& high) const = 0;
};

class BoxCollider : public Collider {
 public:
  static void Describe(ComponentFields<BoxCollider>& fields);  // m_Size=4,3,4 m_Centre=0,1.5,0
  Vector3 m_Centre{0}, m_Size{1};
  bool Intersects(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;
};

// A triangle mesh collider, such as the terrain. Triangles are binned into a ground-plane grid, which makes height
// queries cheap. Edges are watertight: a ray through an edge or vertex hits one of its triangles. Moving it rebuilds
// the grid, so it should be static.
class MeshCollider : public Collider {
 public:
  // Takes its triangles from a terrain file. `land=Land/Island.land part=ground` selects the land that can be built on,
  // `part=beach` the sand and the sea bed, and `part=wild` the rest. `land=Land/Island.land closed=NAME` selects the
  // surface that covers a locked area.
  void ReadSource(const SourceLine& line);
  void SetTriangles(std::vector<Vector3> corners, std::vector<uint32_t> indices);  // in the object's own space
  bool Intersects(const Ray& ray, Hit& hit) const override;
  bool IntersectsBelow(float x, float fromHeight, float z, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;

 private:
  const TriangleCells& GetCells() const;
  std::vector<Vector3> m_corners;
  std::vector<uint32_t> m_indices;
  // The grid in world space, built on first use.
  mutable TriangleCells m_cells;
  mutable uint32_t m_moves = 0;
  mutable bool m_areCellsStale = true;
};

// Ray casts against all active colliders.
class RayCasts {
 public:
  static bool Nearest(const Ray& ray, Collider::Hit& hit);
  // Returns at most one hit per collider, unsorted. The result is valid until the next call.
  static const std::vector<Collider::Hit>& All(const Ray& ray);
  // Returns the hits straight down from (x, fromHeight, z). NavMesh::GetHeight is faster if only the terrain's height
  // is needed.
  static const std::vector<Collider::Hit>& Below(float x, float z, float fromHeight);
};
