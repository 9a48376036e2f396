/*
 * Fills in three steps of the opening. The camera stands at a fixed place in the first phase and
 * then follows one villager, the villagers start in two groups, and they walk to the rocks.
 */
#include "quests/tutorial/QuestTypeTutorialIntro.h"

#include "core/shell/PlayerProfile.h"
#include "presentation/camera/CameraController.h"
#include "villagers/characters/AICharacter.h"

void QuestTypeTutorialIntro::ProcessCamera() {
  if (m_Phase == eCheckLangauge)
    CameraController::GetInstance()->GetObject().SetPosition({13.2f, 30, 52.9f});
  else
    m_Lesson.FollowCharacter(m_CharacterToFollow.Get());
}

void QuestTypeTutorialIntro::PlaceVillagers() {
  constexpr Vector3 kFirstGroup{14.4f, 4.2f, 29}, kSecondGroup{-12.1f, 3.7f, -23.4f};
  // The purchase warning does not appear while the bars are shown.
  m_Lesson.SetLetterBox(PlayerProfile::Instance().HasSeenIAPWarning());
  // With 7 villagers, indices 0 to 3 go to the first group and 4 to 6 to the second.
  for (size_t i = 0; i < m_AllAI.size(); i++)
    m_AllAI[i]->TeleportToLocation(GetFuzzyPoint(i <= m_AllAI.size() / 2 ? kFirstGroup : kSecondGroup, .15f));
}

void QuestTypeTutorialIntro::BringToRocks(AICharacter& villager, Vector3 position) {
  villager.MoveToLocation(position);
}
