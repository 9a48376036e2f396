/*
 * Sets up the premium offer for the speed-up popup and overrides which elements are revealed: the
 * one for speeding up and the one for premium.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialPremiumOffer.h"
#include "screens/Pages.h"

// Shows that pearls finish work at once.
class QuestTypeTutorialIAPSpeedUp : public QuestTypeTutorialPremiumOffer {
 public:
  QuestTypeTutorialIAPSpeedUp()
      : QuestTypeTutorialPremiumOffer(GameEvents::GAME_EVENT_OPEN_SPEEDUP, Popup::SpeedUp, 600, "TutorialIAPSpeedUp") {}

 private:
  void RevealElements() const override { Lesson::Reveal({UIElement::eContext_SpeedUp, UIElement::eHUD_Premium}); }
};
