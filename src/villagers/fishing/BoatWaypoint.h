#pragma once
#include <string>
#include <vector>

#include "engine/objects/ComponentTypes.h"

// A mark on the water that boats steer by, so that they keep off the coast. Each names the marks that can be reached
// from it in a straight line.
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

// A boat rocks in every frame, where nobody walks: the walking mesh need not follow it.
void letWalkersPass(const SceneObject& boat);
