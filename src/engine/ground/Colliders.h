#pragma once
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/ground/TriangleCells.h"
#include "engine/objects/ComponentTypes.h"

// What rays can hit. A collider counts in the frame in which it appears or moves, and not while it is off or hidden.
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
  virtual bool Meets(const Ray& ray, Hit& hit) const = 0;
  // The same for a ray straight down from (x, fromHeight, z); it gives the height of the hit.
  virtual bool MeetsBelow(float x, float fromHeight, float z, Hit& hit) const;
  // The corners of its axis-aligned bounding box.
  virtual void GetBounds(Vector3& low, Vector3& high) const = 0;
};

class BoxCollider : public Collider {
 public:
  static void Describe(ComponentFields<BoxCollider>& fields);  // m_Size=4,3,4 m_Centre=0,1.5,0
  Vector3 m_Centre{0}, m_Size{1};
  bool Meets(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;
};

// A triangle mesh collider, such as the terrain. Triangles are binned into a ground-plane grid, which makes height
// queries cheap. Edges are watertight: a ray through an edge or vertex hits one of its triangles. Moving it rebuilds
// the grid, so it should be static.
class MeshCollider : public Collider {
 public:
  // land=Land/Island.land part=ground|wild|beach, or land=... closed=NAME: what may be built on, what may not, sand and
  // sea bed, and the lid over a closed part.
  void ReadSource(const SourceLine& line);
  void SetTriangles(std::vector<Vector3> corners, std::vector<uint32_t> indices);  // in the object's own space
  bool Meets(const Ray& ray, Hit& hit) const override;
  bool MeetsBelow(float x, float fromHeight, float z, Hit& hit) const override;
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
  // All hits, one a collider, in no certain order. The result is valid until the next call.
  static const std::vector<Collider::Hit>& All(const Ray& ray);
  // Returns every hit straight down from (x, fromHeight, z). For terrain height alone, asking the terrain is faster,
  // since it tests only its own colliders.
  static const std::vector<Collider::Hit>& Below(float x, float z, float fromHeight);
};
