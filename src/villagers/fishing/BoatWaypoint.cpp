/*
 * Collects the waypoints as they start and resolves each one's list of neighbour names against
 * that collection. Names are resolved anew at each call, so waypoints may start in any order.
 */
#include "villagers/fishing/BoatWaypoint.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

BoatWaypoint::Waypoints BoatWaypoint::s_AllWaypoints;

void BoatWaypoint::Describe(ComponentFields<BoatWaypoint>& fields) {
  fields.Add("m_ConnectingWaypoints", &BoatWaypoint::m_ConnectingWaypoints)
      .Add("m_IsShoreWP", &BoatWaypoint::m_IsShoreWP);
}

void BoatWaypoint::OnStart() {
  if (auto* renderer = GetObject().GetComponent<Renderer>()) renderer->SetEnabled(false);
  s_AllWaypoints.push_back(this);
}

void BoatWaypoint::OnDestroy() {
  // Drops the references that have become null. Code that walks the list still tests each entry
  // before using it.
  std::erase_if(s_AllWaypoints, [](const auto& waypoint) { return !waypoint; });
}

Vector3 BoatWaypoint::GetPosition() const { return GetObject().GetPosition(); }

BoatWaypoint::Waypoints BoatWaypoint::GetConnectingWaypoints() const {
  Waypoints connected;
  if (m_ConnectingWaypoints.empty()) return connected;
  for (const std::string_view name : split(m_ConnectingWaypoints, ',')) {
    const auto found = std::find_if(s_AllWaypoints.begin(), s_AllWaypoints.end(), [&](const auto& waypoint) {
      return waypoint && waypoint->GetObject().GetName() == name;
    });
    // A name without a started waypoint is skipped, and the first match wins for duplicates.
    if (found != s_AllWaypoints.end()) connected.push_back(*found);
  }
  return connected;
}
