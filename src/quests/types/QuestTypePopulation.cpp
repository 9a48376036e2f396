#include "quests/types/QuestTypePopulation.h"

#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"

void QuestTypePopulation::Process() {
  QuestType::Process();
  if (m_State != Active) return;
  if (GameWorld::GetInstance()->GetPeopleManager().GetPopulationCount() >= m_Data->GetRawQtyNeeded())
    m_State = Complete;
}
