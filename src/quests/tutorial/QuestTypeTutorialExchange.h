/*
 * Only passes settings to the offer hint class that it derives from: the opening event, the popup,
 * two message keys and the position of the banner.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialOfferHint.h"
#include "screens/Pages.h"

// Explains the popup that offers missing materials.
class QuestTypeTutorialExchange : public QuestTypeTutorialOfferHint {
 public:
  QuestTypeTutorialExchange()
      : QuestTypeTutorialOfferHint(GameEvents::GAME_EVENT_OPEN_MISSING_MATERIALS, Popup::Exchange,
                                   "TutorialIAPMaterials", "TutorialIAPMaterials_NoAds",
                                   MenuLayerMessage::eTutorialRight) {}
};
