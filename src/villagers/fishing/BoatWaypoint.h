#pragma once
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

// A waypoint on the water that keeps boats off the coast. Each lists the waypoints reachable from it in a straight
// line.
class BoatWaypoint : public Component {
 public:
  using Waypoints = std::vector<Ref<BoatWaypoint>>;
  static const Waypoints& GetAll() { return s_AllWaypoints; }  // in the order of their start
  static void Describe(ComponentFields<BoatWaypoint>& fields);

  void OnStart() override;
  void OnDestroy() override;

  Vector3 GetPosition() const;
  Waypoints GetConnectingWaypoints() const;
  bool IsShoreWaypoint() const { return m_IsShoreWP; }  // beside the mooring

 private:
  std::string m_ConnectingWaypoints;  // names of objects, with commas between them
  bool m_IsShoreWP = false;
  static Waypoints s_AllWaypoints;
};
