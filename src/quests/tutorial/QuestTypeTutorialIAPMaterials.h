/*
 * Passes the missing materials event, its popup, the number 1000 and a message key to the premium
 * offer class, which does the work.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialPremiumOffer.h"
#include "screens/Pages.h"

// Shows that pearls buy missing materials.
class QuestTypeTutorialIAPMaterials : public QuestTypeTutorialPremiumOffer {
 public:
  QuestTypeTutorialIAPMaterials()
      : QuestTypeTutorialPremiumOffer(GameEvents::GAME_EVENT_OPEN_MISSING_MATERIALS, Popup::Exchange, 1000,
                                      "TutorialIAPMaterials") {}
};
