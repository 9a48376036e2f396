#include "quests/types/QuestTypeRegistry.h"

#include "quests/tutorial/TutorialSteps.h"
#include "quests/types/QuestTypeBuild.h"
#include "quests/types/QuestTypeGather.h"
#include "quests/types/QuestTypeMarker.h"
#include "quests/types/QuestTypeMessage.h"
#include "quests/types/QuestTypePopulation.h"
#include "quests/types/QuestTypeUpgrade.h"
#include "quests/types/QuestTypeWait.h"
#include "quests/types/QuestTypeWaitFor.h"
#include "quests/types/QuestTypeXPLevel.h"

QuestTypeRegistry::QuestTypeRegistry() {
  Add<QuestTypeBuild>("Build");
  Add<QuestTypeGather>("Gather");
  Add<QuestTypeMarker>("Marker");
  Add<QuestTypeMessage>("Message");
  Add<QuestTypePopulation>("Population");
  Add<QuestTypeUpgrade>("Upgrade");
  Add<QuestTypeWait>("Wait");
  Add<QuestTypeWaitFor>("WaitFor");
  Add<QuestTypeXPLevel>("XPLevel");
  addTutorialSteps(*this);
}

const QuestTypeRegistry& QuestTypeRegistry::Instance() {
  static const QuestTypeRegistry instance;
  return instance;
}

std::shared_ptr<QuestType> QuestTypeRegistry::Create(std::string_view word) {
  const auto factory = Instance().m_factories.Get(word);
  return factory ? factory() : nullptr;
}
