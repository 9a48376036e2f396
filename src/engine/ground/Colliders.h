#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/ComponentTypes.h"

// What rays can hit. A collider counts in the frame in which it appears or moves.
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
  // The corners of an upright box round it.
  virtual void GetBounds(Vector3& low, Vector3& high) const = 0;
};

class BoxCollider : public Collider {
 public:
  static void Describe(ComponentFields<BoxCollider>& fields);
  Vector3 m_Centre{0}, m_Size{1};
  bool Meets(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;
};

// Triangles, such as land. They are sorted into cells of the ground plane, so that heights cost next to nothing. Edges
// are watertight: a ray through an edge or corner hits one of its triangles.
class MeshCollider : public Collider {
 public:
  void ReadSource(const SourceLine& line);  // mesh=Land/Meadow
  void SetTriangles(std::vector<Vector3> corners, std::vector<uint32_t> indices);
  bool Meets(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;

 private:
  struct Index;
  std::shared_ptr<const Index> m_index;  // in local space; land does not move
};

// Questions to all active colliders.
class RayCasts {
 public:
  static bool Nearest(const Ray& ray, Collider::Hit& hit);
  // All hits, one a collider, in no certain order. The result is valid until the next call.
  static const std::vector<Collider::Hit>& All(const Ray& ray);
  // Straight down from `fromHeight`: every hit above the point (x, z).
  static const std::vector<Collider::Hit>& Below(float x, float z, float fromHeight);
};
