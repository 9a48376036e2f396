#pragma once
#include <vector>

#include "engine/objects/ComponentTypes.h"

class AICharacter;

// The village's one fishing boat. It lies at the shore until its whole crew is on board, sails to the place where they
// fish, and brings them home.
class FishingBoat : public Component {
 public:
  enum BoatState { eOnShore = 0, eReturningToShore = 1, eOnWayToSpot = 2, eAtFishingSpot = 3 };
  // Who is the how-manieth of the crew sits where; seats shift when somebody leaves.
  enum BoatSeat { eRightFront = 0, eLeftFront = 1, eLeftBack = 2, eRightBack = 3, eBow = 4 };

  static FishingBoat* GetInstance();  // null when the scene has none
  void OnStart() override;
  void OnStep() override;

  BoatState GetState() const { return m_State; }

  // ---- crew ----
  void RegisterCharacter(const Ref<AICharacter>& character);
  void RemoveCharacter(const Ref<AICharacter>& character);
  BoatSeat GetSeatID(const Ref<AICharacter>& character) const;  // the bow for a stranger
  // In the world. Where the boat lay at first for a stranger, and for whom there is no seat.
  Vector3 GetSeatLocation(const Ref<AICharacter>& character) const;
  Vector3 GetBeachBoardLocation(const Ref<AICharacter>& character) const;

 private:
  void Init();
  size_t FindCrew(const Ref<AICharacter>& character) const;  // the size of the crew for a stranger

  static Ref<FishingBoat> s_Instance;
  BoatState m_State = eOnShore;
  Vector3 m_DefaultPosition{0};
  std::vector<Ref<AICharacter>> m_Characters;
  std::vector<Vector3> m_BoardingLocations;  // on the beach, by seat
  bool m_Init = false;                       // once the island is there
};
