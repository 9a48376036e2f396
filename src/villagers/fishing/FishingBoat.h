#pragma once
#include <vector>

#include "villagers/fishing/BoatWaypoint.h"

class AICharacter;
class FishingSpot;

// The village's one fishing boat. It lies at the shore until its whole crew is on board, sails to the place where they
// fish, drifts about there, and brings them home.
class FishingBoat : public Component {
 public:
  enum BoatState { eOnShore = 0, eReturningToShore = 1, eOnWayToSpot = 2, eAtFishingSpot = 3 };
  // Who is the how-manieth of the crew sits where; seats shift when somebody leaves.
  enum BoatSeat { eRightFront = 0, eLeftFront = 1, eLeftBack = 2, eRightBack = 3, eBow = 4 };

  static FishingBoat* GetInstance();  // null when the scene has none
  void OnStart() override;
  void OnStep() override;

  BoatState GetState() const { return m_State; }
  // Be at the active fishing spot at the next step: a saved crew is out already.
  void TeleportToNextSpot() { m_ShouldTeleport = true; }

  // ---- crew ----
  void RegisterCharacter(const Ref<AICharacter>& character);
  void RemoveCharacter(const Ref<AICharacter>& character);
  BoatSeat GetSeatID(const Ref<AICharacter>& character) const;  // the bow for a stranger
  // In the world. Where the boat lay at first for a stranger, and for whom there is no seat.
  Vector3 GetSeatLocation(const Ref<AICharacter>& character) const;
  Vector3 GetBeachBoardLocation(const Ref<AICharacter>& character) const;

 private:
  size_t FindCrew(const Ref<AICharacter>& character) const;  // the size of the crew for a stranger
  bool IsCrewOnBoard() const;
  void Init();

  void Sail(const FishingSpot* spot);
  void Drift(const FishingSpot& spot);
  void Bob();
  void BeginTrip(BoatState state);
  bool MoveTowardsPoint(Vector3 target);  // true once it has arrived
  Ref<BoatWaypoint> ChooseWaypoint(const Ref<BoatWaypoint>& reached, Vector3 target) const;
  bool HasHeadedFor(const Ref<BoatWaypoint>& waypoint) const;
  bool RotateTowards(const Quaternion& heading, float speed);  // true when it looks about there

  static Ref<FishingBoat> s_Instance;
  BoatState m_State = eOnShore;
  Vector3 m_DefaultPosition{0};  // the mooring
  Quaternion m_DefaultRotation{1, 0, 0, 0};
  std::vector<Ref<AICharacter>> m_Characters;
  std::vector<Vector3> m_BoardingLocations;  // on the beach, by seat
  bool m_Init = false, m_ShouldTeleport = false;

  Ref<BoatWaypoint> m_Waypoint;         // the one it heads for
  BoatWaypoint::Waypoints m_HeadedFor;  // on this trip; each once, or it could circle between two for ever
  float m_DriftIdleTimer = 0;           // seconds
  Vector3 m_DriftTarget{0};
  float m_Time = 0;  // seconds since its start, for the swell
};
