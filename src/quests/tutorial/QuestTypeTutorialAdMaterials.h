/*
 * Fills in the advert offer step for the exchange popup: its opening event, its name and the
 * message.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialAdvertOffer.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerExchangePopup.h"

// Shows that an advert earns missing materials.
class QuestTypeTutorialAdMaterials : public QuestTypeTutorialAdvertOffer {
 public:
  QuestTypeTutorialAdMaterials()
      : QuestTypeTutorialAdvertOffer(GameEvents::GAME_EVENT_OPEN_MISSING_MATERIALS, Popup::Exchange,
                                     "You can watch a short video to earn the missing items!") {}

 private:
  // Needs the popup's layer to exist; the base class asks only from the opening event.
  bool IsAdvertOffered() const override { return findLayer<MenuLayerExchangePopup>()->m_AdvertOptionEnabled; }
};
