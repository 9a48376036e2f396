#pragma once
#include <vector>

#include "villagers/fishing/BoatWaypoint.h"

class AICharacter;
class FishingSpot;

// The village's only fishing boat. It waits at the shore until its whole crew is on board, sails to the active fishing
// spot, drifts there, and returns when the job is over.
class FishingBoat : public Component {
 public:
  enum BoatState { eOnShore = 0, eReturningToShore = 1, eOnWayToSpot = 2, eAtFishingSpot = 3 };
  // Seats in crew order; they shift when somebody leaves.
  enum BoatSeat { eRightFront = 0, eLeftFront = 1, eLeftBack = 2, eRightBack = 3, eBow = 4 };

  static FishingBoat* GetInstance();  // null when the scene has none
  void OnStart() override;
  void OnStep() override;

  BoatState GetState() const { return m_State; }
  // Jumps to the active fishing spot in the next step, for a saved crew that is already at sea.
  void TeleportToNextSpot() { m_ShouldTeleport = true; }

  // ---- crew ----
  void RegisterCharacter(const Ref<AICharacter>& character);
  void RemoveCharacter(const Ref<AICharacter>& character);
  BoatSeat GetSeatID(const Ref<AICharacter>& character) const;  // the bow for a character not in the crew
  // The seat's world position. Returns the boat's initial position for a character that is not in the crew or has no
  // seat.
  Vector3 GetSeatLocation(const Ref<AICharacter>& character) const;
  Vector3 GetBeachBoardLocation(const Ref<AICharacter>& character) const;

 private:
  size_t FindCrew(const Ref<AICharacter>& character) const;  // the crew size for a character not in the crew
  bool IsCrewOnBoard(const FishingSpot& spot) const;
  void Init();

  void Sail(const FishingSpot* spot);
  void Drift(const FishingSpot& spot);
  void Bob();
  void BeginTrip(BoatState state);
  bool MoveTowardsPoint(Vector3 target);  // true once it has arrived
  Ref<BoatWaypoint> ChooseWaypoint(const Ref<BoatWaypoint>& reached, Vector3 target) const;
  bool HasHeadedFor(const Ref<BoatWaypoint>& waypoint) const;
  bool RotateTowards(const Quaternion& heading, float speed);  // true when it roughly faces that heading

  static Ref<FishingBoat> s_Instance;
  BoatState m_State = eOnShore;
  Vector3 m_DefaultPosition{0};  // the mooring
  Quaternion m_DefaultRotation{1, 0, 0, 0};
  std::vector<Ref<AICharacter>> m_Characters;
  std::vector<Vector3> m_BoardingLocations;  // on the beach, by seat
  bool m_Init = false, m_ShouldTeleport = false;

  Ref<BoatWaypoint> m_Waypoint;  // the one it heads for
  // The waypoints used on this trip; each is used once, to prevent endless circling.
  BoatWaypoint::Waypoints m_HeadedFor;
  float m_DriftIdleTimer = 0;  // seconds
  Vector3 m_DriftTarget{0};
  float m_Time = 0;  // seconds since the boat started; drives its rocking
};
