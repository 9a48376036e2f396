#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

class CampFire;

// The player builds the camp fire: opens the build menu, drags the card onto the meadow and collects the finished fire.
// The villagers wait in a ring and then celebrate.
class QuestTypeTutorialBuildMenu : public QuestTypeTutorial {
 public:
  void Process() override;
  void Serialize(Json& object) const override;
  void DeSerialize(const Json& token) override;

 private:
  enum Phase { eFollowPeople, eTrackPerson, eBuildFire, eConfirmPlacement, eGatherAtFire, eDone };  // saved
  enum BuildPhase { eStartPhase, eOpenMenu, eSelectBuilding, ePlaceBuilding };

  void FormRing();
  void TrackPerson();
  void BuildFire();
  void PointAtBuildButton();
  void PointAtMeadow();
  void TakeFireBack(CampFire& fire);
  void OnFirePlaced();
  void WaitForFire();

  Lesson m_Lesson;
  Phase m_Phase = eFollowPeople;
  BuildPhase m_BuildPhase = eStartPhase;
  Ref<AICharacter> m_CharacterToFollow;
  float m_StateTimer = 3;  // seconds of celebration that are left
};
