/*
 * Walks an object along a path on the navigation mesh. SetDestination only records a request,
 * which the next OnStep turns into corners; Follow then moves the object past as many corners as
 * the step's distance covers. The path is searched again when the mesh changes within its bounds.
 * Stop and Warp drop both the path and a pending request.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

// An agent further from the mesh than this is teleported onto it. A nearer one walks there, for example out of a
// building that was placed over it.
constexpr float kFarAway = 4;  // units

// The rotation from forward to a horizontal direction, computed without trigonometry.
static Quaternion facing(Vector3 direction) {
  // The half-angle formula: for a unit direction, z is the cosine of the turn, and cos(a / 2) =
  // sqrt((1 + z) / 2). Direction (1, 0, 0) gives half = .707 and y = 1 / 1.414 = .707, a quarter
  // turn. The maximum keeps rounding from putting a negative number under the root.
  const float half = std::sqrt(std::max((1 + direction.z) * .5f, 0.f));
  // Facing straight back, half is 0 and cannot divide, so the half turn is given directly.
  return half > .001f ? Quaternion(half, 0, direction.x / (2 * half), 0) : Quaternion(0, 0, 1, 0);
}

// How high an agent steps at a position, to get over a fence.
static float stepHeight(Vector3 position) {
  constexpr float kHighest = .5f, kRun = .2f;  // units
  const auto distanceTo = [position](int areas) {
    Vector3 nearest;
    return NavMesh::FindNearest(position, .5f, areas, nearest) ? horizontalDistance(position, nearest) : kRun;
  };
  if (distanceTo(NavMesh::kObstacles) > .001f) return 0;
  // Rises from the obstacle's edge and levels off at kRun: .1 inside gives .5 * .5 * 1.5 = .375,
  // and .2 or more gives .5.
  const float inside = std::min(distanceTo(NavMesh::kAnywhere) / kRun, 1.f);
  return kHighest * inside * (2 - inside);
}

void NavAgent::Describe(ComponentFields<NavAgent>& fields) {
  fields.Add("m_Speed", &NavAgent::m_Speed)
      .Add("m_BaseOffset", &NavAgent::m_BaseOffset)
      .Add("m_StoppingDistance", &NavAgent::m_StoppingDistance);
}

void NavAgent::SetDestination(Vector3 point) {
  m_destination = point;
  m_isPending = true;
}

void NavAgent::Warp(Vector3 point) {
  GetObject().SetPosition(point);
  Stop();
  m_destination = point;
}

void NavAgent::Stop() {
  m_corners.clear();
  m_next = 0;
  m_velocity = Vector3(0);
  m_isPending = false;
}

float NavAgent::GetRemainingDistance() const {
  float remaining = 0;
  Vector3 at = GetObject().GetPosition();
  // Until the next step, m_corners may still lead to the previous destination, so the straight
  // distance is used.
  if (m_isPending) return horizontalDistance(at, m_destination);
  for (size_t i = m_next; i < m_corners.size(); i++) {
    remaining += horizontalDistance(at, m_corners[i]);
    at = m_corners[i];
  }
  return remaining;
}

void NavAgent::OnStep() {
  m_velocity = Vector3(0);
  const bool hasWay = m_next < m_corners.size();
  if (m_isPending || (hasWay && NavMesh::HasChanged(m_meshVersion, m_low, m_high))) FindPath();
  m_meshVersion = NavMesh::GetVersion();
  if (m_next < m_corners.size()) Follow(m_Speed * Clock::GetDelta());
}

void NavAgent::FindPath() {
  m_isPending = false;
  m_next = 0;
  const Vector3 position = GetObject().GetPosition();
  if (!NavMesh::FindPath(position, m_destination, m_corners, m_CrossesObstacles)) return;
  if (horizontalDistance(position, m_corners[0]) > kFarAway) GetObject().SetPosition(m_corners[0] + kUp * m_BaseOffset);
  m_low = m_high = m_corners[0];
  for (const Vector3& corner : m_corners) {
    m_low = glm::min(m_low, corner);
    m_high = glm::max(m_high, corner);
  }
}

void NavAgent::Follow(float distance) {
  const Vector3 from = GetObject().GetPosition();
  Vector3 at = from;
  // Within the stopping distance this is zero or less, so the loop does not run and the agent
  // stays.
  if (m_StoppingDistance > 0) distance = std::min(distance, GetRemainingDistance() - m_StoppingDistance);
  while (distance > 0 && m_next < m_corners.size()) {
    const Vector3& corner = m_corners[m_next];
    const float toCorner = horizontalDistance(at, corner);
    if (toCorner > distance) {
      at += (corner - at) * (distance / toCorner);
      break;
    }
    at = corner;
    distance -= toCorner;
    m_next++;
  }
  const Vector3 ahead = normalised(Vector3(at.x - from.x, 0, at.z - from.z));
  if (ahead == Vector3(0)) return;
  at.y = NavMesh::GetHeight(at.x, at.z, at.y) + m_BaseOffset;
  if (m_CrossesObstacles) at.y += stepHeight(at);
  GetObject().SetPosition(at);
  GetObject().SetRotation(facing(ahead));
  if (const float time = Clock::GetDelta(); time > 0) m_velocity = (at - from) / time;
}
