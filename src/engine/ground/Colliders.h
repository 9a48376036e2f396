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
    Collider* collider = nullptr;  // its object carries what was hit
  };
  // The nearest place where a ray meets it, both in world space.
  virtual bool Meets(const Ray& ray, Hit& hit) const = 0;
  // The same straight down from (x, fromHeight, z): its height there.
  virtual bool MeetsBelow(float x, float fromHeight, float z, Hit& hit) const;
  // The corners of an upright box round it.
  virtual void GetBounds(Vector3& low, Vector3& high) const = 0;
};

class BoxCollider : public Collider {
 public:
  static void Describe(ComponentFields<BoxCollider>& fields);  // m_Size=4,3,4 m_Centre=0,1.5,0
  Vector3 m_Centre{0}, m_Size{1};
  bool Meets(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;
};

// Triangles, such as land. They are sorted into cells of the ground plane, so that heights cost next to nothing. Edges
// are watertight: a ray through an edge or corner hits one of its triangles. Moving it sorts them anew, so it should
// stand still.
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
  // In world space, made when they are first asked for.
  mutable TriangleCells m_cells;
  mutable uint32_t m_moves = 0;
  mutable bool m_areCellsStale = true;
};

// Questions to all active colliders.
class RayCasts {
 public:
  static bool Nearest(const Ray& ray, Collider::Hit& hit);
  // All hits, one a collider, in no certain order. The result is valid until the next call.
  static const std::vector<Collider::Hit>& All(const Ray& ray);
  // Straight down from `fromHeight`: every hit below it at (x, z). Heights of the land alone are quicker to have from
  // the land itself, which knows its few colliders.
  static const std::vector<Collider::Hit>& Below(float x, float z, float fromHeight);
};
