/*
 * Reminds the player to build one building, by pulsing its card and, while the build menu is
 * closed, the button that opens the menu. Each frame first checks whether the building has been
 * placed, which stops the card and claims the step.
 */
#include "quests/tutorial/QuestTypeTutorialPromptBuild.h"

#include "core/shell/GameWorld.h"
#include "economy/TechTree.h"
#include "engine/base/Clock.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "world/Building.h"

namespace {

constexpr int kPulses = 9;
constexpr float kSecondsBetweenPulses = 6;

}  // namespace

void QuestTypeTutorialPromptBuild::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  // A building that was placed earlier finishes the step before it can pulse anything.
  FinishIfPlaced();
}

void QuestTypeTutorialPromptBuild::Process() {
  QuestType::Process();
  FinishIfPlaced();
  const std::string& buildingId = m_Data->m_Data;
  if (IsComplete() ||
      TechTree::Instance().GetUpgradeAvailability(buildingId) != TechTree::UpgradePotential::eAvailableToBuild)
    return;
  m_Lesson.PulseBuildCard(buildingId);
  if (!MenuLayerHUDBuildMenu::IsOpen()) PulseBuildButton();
}

void QuestTypeTutorialPromptBuild::FinishIfPlaced() {
  if (!m_Building) m_Building = GameWorld::GetInstance()->FindBuildingByID(m_Data->m_Data);
  if (!m_Building || m_Building->GetBuildState() == Building::eBuildState_NotPlaced) return;
  m_Lesson.StopPulsingBuildCard();
  m_State = Claimed;
}

void QuestTypeTutorialPromptBuild::PulseBuildButton() {
  // While the button pulses the timer is held at its full length, so the six seconds count from
  // the end of the pulses. It starts at 0, so an idle button pulses on the first call.
  m_PulseTimer = Lesson::IsBuildButtonPulsing() ? kSecondsBetweenPulses : m_PulseTimer - Clock::GetDelta();
  if (m_PulseTimer > 0) return;
  m_PulseTimer = kSecondsBetweenPulses;
  m_Lesson.PulseBuildButton(kPulses);
}
