#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

class Building;

// The player sends all free villagers to harvest at the building that the row's DATA names. Derived steps add the
// message with which the lesson begins.
class QuestTypeTutorialHarvest : public QuestTypeTutorial {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 protected:
  virtual void ShowMessage() {}

 private:
  enum Phase {
    eInit,
    eHighlightBuilding,
    eWaitForMenu,
    eHighlightPeople,
    eWaitForPeople,
    eHighlightSend,
    eWaitForSend,
    eDone
  };

  void ProcessPhase();
  void HighlightBuilding();
  void OnHarvestMenuOpened(const EventData& data);
  void SpotlightPeople();
  void HighlightSend();
  void StopGuiding(Phase next);

  Lesson m_Lesson;
  Phase m_Phase = eInit;
  std::string m_BuildingId;
  Ref<Building> m_Building;
  int m_CrewSize = 0;  // of the button that the player is asked to press
};
