#include "villagers/fishing/BoatWaypoint.h"

#include <algorithm>

#include "engine/drawing/Renderer.h"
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
  std::erase_if(s_AllWaypoints, [](const auto& waypoint) { return !waypoint; });
}

Vector3 BoatWaypoint::GetPosition() const { return GetObject().GetPosition(); }

BoatWaypoint::Waypoints BoatWaypoint::GetConnectingWaypoints() const {
  Waypoints connected;
  for (size_t begin = 0; begin < m_ConnectingWaypoints.size();) {
    const size_t end = std::min(m_ConnectingWaypoints.find(',', begin), m_ConnectingWaypoints.size());
    const std::string_view name = std::string_view(m_ConnectingWaypoints).substr(begin, end - begin);
    const auto found = std::find_if(s_AllWaypoints.begin(), s_AllWaypoints.end(), [&](const auto& waypoint) {
      return waypoint && waypoint->GetObject().GetName() == name;
    });
    if (found != s_AllWaypoints.end()) connected.push_back(*found);
    begin = end + 1;
  }
  return connected;
}
