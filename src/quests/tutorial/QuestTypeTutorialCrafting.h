#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// The player queues a recipe in a workshop. The row's DATA names both, as in "Kitchen:BrewBerryTea". The lesson waits
// until the player selects that building, and starts over whenever its panel is closed too early.
class QuestTypeTutorialCrafting : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase {
    eStartUp,
    eWaitForMenu,
    eHighlightRecipe,
    eHighlightMaterials,
    eHighlightDragItem,
    eWaitForCrafting,
    eDone
  };

  void ProcessPhase(const Building& workshop);
  void HighlightRecipe();
  void HighlightQueue();
  void ShowDragGesture();
  void OnRecipeDropped();
  void StartOver();

  Lesson m_Lesson;
  Phase m_Phase = eStartUp;
  std::string m_BuildingId, m_RecipeId;
  bool m_IsWorkshop = false;
};
