/*
 * All of this step's behaviour comes from the base class; the constructor only supplies the
 * opening event, the popup, two text keys and the banner's position.
 */
#pragma once
#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/QuestTypeTutorialOfferHint.h"
#include "screens/Pages.h"

// Explains the popup that finishes work at once.
class QuestTypeTutorialSpeedUp : public QuestTypeTutorialOfferHint {
 public:
  QuestTypeTutorialSpeedUp()
      : QuestTypeTutorialOfferHint(GameEvents::GAME_EVENT_OPEN_SPEEDUP, Popup::SpeedUp, "TutorialIAPSpeedUp",
                                   "TutorialIAPSpeedUp_NoAds", MenuLayerMessage::eTutorialBottom) {}
};
