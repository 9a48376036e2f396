/*
 * Fills in the advert offer step for the speed-up popup, and lets the popup's cost and the advert
 * manager decide whether there is an offer.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialAdvertOffer.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"
#include "services/adverts/AdvertisingManager.h"

// Shows that an advert finishes work at once.
class QuestTypeTutorialAdSpeedUp : public QuestTypeTutorialAdvertOffer {
 public:
  QuestTypeTutorialAdSpeedUp()
      : QuestTypeTutorialAdvertOffer(GameEvents::GAME_EVENT_OPEN_SPEEDUP, Popup::SpeedUp,
                                     "You can watch a short advert to instantly Accelerate your building!") {}

 private:
  bool IsAdvertOffered() const override {
    const int cost = findLayer<MenuLayerSpeedUpPopup>()->GetCost();
    // A negative cost means no offer, without asking the advert manager.
    return cost >= 0 && AdvertisingManager::Instance().CanAdvertBeUsedToSpeedUp(cost);
  }
};
