#pragma once
#include "quests/tutorial/QuestTypeTutorialOpening.h"

// The opening without a flight: the camera follows the first villager from the beach to the camp site.
class QuestTypeTutorialIntro : public QuestTypeTutorialOpening {
 public:
  QuestTypeTutorialIntro() : QuestTypeTutorialOpening(5) {}

 private:
  void ProcessCamera() override;
  void PlaceVillagers() override;
  void BringToRocks(AICharacter& villager, Vector3 position) override;
};
