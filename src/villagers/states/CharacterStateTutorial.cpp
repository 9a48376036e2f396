/*
 * Checks at each step whether the wait is over, then hands over to the idle state, which chooses
 * what follows.
 */
#include "villagers/states/CharacterStateTutorial.h"

#include "core/framework/config/GameConfig.h"
#include "quests/QuestManager.h"
#include "villagers/states/CharacterStateIdle.h"

void CharacterStateTutorial::Process() {
  if (!GameConfig::TUTORIAL_ENABLED || QuestManager::Instance().IsTutorialQuestComplete("TutorialBuildMenu"))
    m_StateMachine->ChangeState<CharacterStateIdle>();
}
