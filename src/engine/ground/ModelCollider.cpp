/*
 * Lets a ray pick an object by the triangles of its models, with a box as the fallback. Intersects
 * has the box fill the hit first, then searches the models and overwrites the distance and point.
 * If the ray crosses only the box, the hit moves to the object's base level. OnStart measures the
 * reach by which GetBounds covers the models, so until it has run, the bounds leave them out.
 */
#include "engine/ground/ModelCollider.h"

#include <algorithm>
#include <limits>

#include "engine/drawing/Renderer.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

namespace {

constexpr float kNever = std::numeric_limits<float>::infinity();
// Units above the object's position. This is above the terrain, but below the flattest path model.
constexpr float kBaseHeight = .01f;

// The distance along a ray to either side of a triangle, or infinity.
float distanceTo(const Ray& ray, Vector3 a, Vector3 b, Vector3 c) {
  const Vector3 ab = b - a, ac = c - a, from = ray.origin - a;
  const Vector3 acrossC = glm::cross(ray.direction, ac), acrossB = glm::cross(from, ab);
  // Zero if the ray runs parallel to the triangle. The sign depends on the side the ray comes
  // from, and the divisions below cancel it.
  const float area = glm::dot(ab, acrossC);
  if (area == 0) return kNever;
  const float towardsB = glm::dot(from, acrossC) / area, towardsC = glm::dot(ray.direction, acrossB) / area;
  const float distance = glm::dot(ac, acrossB) / area;
  return towardsB >= 0 && towardsC >= 0 && towardsB + towardsC <= 1 && distance >= 0 ? distance : kNever;
}

float distanceTo(const Ray& ray, const ModelRenderer& renderer) {
  if (!renderer.IsActive() || !renderer.GetModel()) return kNever;
  const Matrix4 toLocal = inverted(renderer.GetObject().GetLocalToWorld());
  // The direction must not be normalised here: distances count in its lengths, so a local result
  // also fits the world ray. At a scale of 2, a length of 1 becomes .5.
  const Ray local{transformPoint(toLocal, ray.origin), transformDirection(toLocal, ray.direction)};
  const ModelMesh::Detail& mesh = renderer.GetModel()->near;
  const auto corner = [&](size_t index) {
    const float* position = mesh.vertices[mesh.indices[index]].position;
    return Vector3(position[0], position[1], position[2]);
  };
  float nearest = kNever;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
    nearest = std::min(nearest, distanceTo(local, corner(i), corner(i + 1), corner(i + 2)));
  return nearest;
}

}  // namespace

void ModelCollider::Describe(ComponentFields<ModelCollider>& fields) {
  fields.Add("m_Size", &ModelCollider::m_Size).Add("m_Centre", &ModelCollider::m_Centre);
}

void ModelCollider::OnStart() {
  // Bounds of (-1, 0, -2) to (3, 4, 1) give (3, 4, 2) and a reach of about 5.4, however the object
  // is turned.
  for (const ModelRenderer* renderer : GetObject().GetComponentsInTree<ModelRenderer>())
    if (const auto& model = renderer->GetModel())
      m_reach = std::max(m_reach, glm::length(glm::max(-model->low, model->high)));
}

void ModelCollider::GetBounds(Vector3& low, Vector3& high) const {
  BoxCollider::GetBounds(low, high);
  const Vector3 position = GetObject().GetPosition();
  low = glm::min(low, position - m_reach);
  high = glm::max(high, position + m_reach);
}

bool ModelCollider::Intersects(const Ray& ray, Hit& hit) const {
  const bool passesBox = BoxCollider::Intersects(ray, hit);
  if (ray.direction == -kUp) return passesBox;
  float nearest = kNever;
  for (const ModelRenderer* renderer : GetObject().GetComponentsInTree<ModelRenderer>())
    nearest = std::min(nearest, distanceTo(ray, *renderer));
  if (nearest == kNever && !passesBox) return false;
  // If the ray does not meet the base level, the box's own hit stands.
  if (Vector3 base; nearest == kNever && intersectsLevel(ray, GetObject().GetPosition().y + kBaseHeight, base)) {
    // Among colliders whose models the ray misses, the one that stands at that point wins.
    Hit below;
    const bool standsThere = IntersectsBelow(base.x, base.y + 1, base.z, below);
    // With the base 20 away, the collider that stands there gets 19.99 and beats a neighbour's 20.
    nearest = distance(ray.origin, base) - (standsThere ? kBaseHeight : 0);
  }
  if (nearest != kNever) {
    hit.distance = nearest;
    hit.point = ray.At(nearest);
  }
  return true;
}
