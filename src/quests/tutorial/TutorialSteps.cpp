/*
 * Ties each tutorial step class to the word that stands for it in the table. The class is a
 * template argument and the word a plain string, so the compiler checks that the class exists but
 * not that the word matches a table row. A new step needs both its include and its line below.
 * Includes and calls follow the same alphabetical order, which makes a gap easy to spot. In each
 * line the word is the class name without its leading QuestType.
 */
#include "quests/tutorial/TutorialSteps.h"

#include "quests/tutorial/QuestTypeTutorialAdMaterials.h"
#include "quests/tutorial/QuestTypeTutorialAdSpeedUp.h"
#include "quests/tutorial/QuestTypeTutorialBuildMenu.h"
#include "quests/tutorial/QuestTypeTutorialBuyPeople.h"
#include "quests/tutorial/QuestTypeTutorialCompleteQuest.h"
#include "quests/tutorial/QuestTypeTutorialControls.h"
#include "quests/tutorial/QuestTypeTutorialCrafting.h"
#include "quests/tutorial/QuestTypeTutorialExchange.h"
#include "quests/tutorial/QuestTypeTutorialFields.h"
#include "quests/tutorial/QuestTypeTutorialFishing.h"
#include "quests/tutorial/QuestTypeTutorialHandOver.h"
#include "quests/tutorial/QuestTypeTutorialHarvest.h"
#include "quests/tutorial/QuestTypeTutorialHarvestWater.h"
#include "quests/tutorial/QuestTypeTutorialHarvestWood.h"
#include "quests/tutorial/QuestTypeTutorialIAPMaterials.h"
#include "quests/tutorial/QuestTypeTutorialIAPSpeedUp.h"
#include "quests/tutorial/QuestTypeTutorialIntro.h"
#include "quests/tutorial/QuestTypeTutorialIntroFlyOver.h"
#include "quests/tutorial/QuestTypeTutorialMessage.h"
#include "quests/tutorial/QuestTypeTutorialMessageCleared.h"
#include "quests/tutorial/QuestTypeTutorialObstacles.h"
#include "quests/tutorial/QuestTypeTutorialPeopleMenu.h"
#include "quests/tutorial/QuestTypeTutorialPromptBuild.h"
#include "quests/tutorial/QuestTypeTutorialRepairBuilding.h"
#include "quests/tutorial/QuestTypeTutorialReturnHarvest.h"
#include "quests/tutorial/QuestTypeTutorialRotateBuilding.h"
#include "quests/tutorial/QuestTypeTutorialScavenging.h"
#include "quests/tutorial/QuestTypeTutorialSpeedUp.h"
#include "quests/tutorial/QuestTypeTutorialStoreHouse.h"
#include "quests/tutorial/QuestTypeTutorialTaskMenu.h"
#include "quests/tutorial/QuestTypeTutorialToolShed.h"
#include "quests/tutorial/QuestTypeTutorialUpgrade.h"
#include "quests/tutorial/QuestTypeTutorialWeatherEvents.h"
#include "quests/tutorial/QuestTypeTutorialWellBeing.h"
#include "quests/types/QuestTypeRegistry.h"

void addTutorialSteps(QuestTypeRegistry& registry) {
  registry.Add<QuestTypeTutorialAdMaterials>("TutorialAdMaterials");
  registry.Add<QuestTypeTutorialAdSpeedUp>("TutorialAdSpeedUp");
  registry.Add<QuestTypeTutorialBuildMenu>("TutorialBuildMenu");
  registry.Add<QuestTypeTutorialBuyPeople>("TutorialBuyPeople");
  registry.Add<QuestTypeTutorialCompleteQuest>("TutorialCompleteQuest");
  registry.Add<QuestTypeTutorialControls>("TutorialControls");
  registry.Add<QuestTypeTutorialCrafting>("TutorialCrafting");
  registry.Add<QuestTypeTutorialExchange>("TutorialExchange");
  registry.Add<QuestTypeTutorialFields>("TutorialFields");
  registry.Add<QuestTypeTutorialFishing>("TutorialFishing");
  registry.Add<QuestTypeTutorialHandOver>("TutorialHandOver");
  // This word is also the beginning of the next two, as TutorialIntro and TutorialMessage are of
  // their neighbours. The words differ only as a whole, so a comparison by prefix would mix them
  // up.
  registry.Add<QuestTypeTutorialHarvest>("TutorialHarvest");
  registry.Add<QuestTypeTutorialHarvestWater>("TutorialHarvestWater");
  registry.Add<QuestTypeTutorialHarvestWood>("TutorialHarvestWood");
  registry.Add<QuestTypeTutorialIAPMaterials>("TutorialIAPMaterials");
  registry.Add<QuestTypeTutorialIAPSpeedUp>("TutorialIAPSpeedUp");
  registry.Add<QuestTypeTutorialIntro>("TutorialIntro");
  registry.Add<QuestTypeTutorialIntroFlyOver>("TutorialIntroFlyOver");
  registry.Add<QuestTypeTutorialMessage>("TutorialMessage");
  registry.Add<QuestTypeTutorialMessageCleared>("TutorialMessageCleared");
  registry.Add<QuestTypeTutorialObstacles>("TutorialObstacles");
  registry.Add<QuestTypeTutorialPeopleMenu>("TutorialPeopleMenu");
  registry.Add<QuestTypeTutorialPromptBuild>("TutorialPromptBuild");
  registry.Add<QuestTypeTutorialRepairBuilding>("TutorialRepairBuilding");
  registry.Add<QuestTypeTutorialReturnHarvest>("TutorialReturnHarvest");
  registry.Add<QuestTypeTutorialRotateBuilding>("TutorialRotateBuilding");
  registry.Add<QuestTypeTutorialScavenging>("TutorialScavenging");
  // The word is separate from the text keys: this class shows texts whose keys begin with
  // TutorialIAPSpeedUp, which is also the word of another step above.
  registry.Add<QuestTypeTutorialSpeedUp>("TutorialSpeedUp");
  registry.Add<QuestTypeTutorialStoreHouse>("TutorialStoreHouse");
  // Its pulse flag is static, so all instances of this class share it.
  registry.Add<QuestTypeTutorialTaskMenu>("TutorialTaskMenu");
  registry.Add<QuestTypeTutorialToolShed>("TutorialToolShed");
  // One class can serve several rows. This one takes its building from the row's data and has an
  // opening text for the store and one for the tool shed.
  registry.Add<QuestTypeTutorialUpgrade>("TutorialUpgrade");
  // This step and TutorialWellBeing both change the weather. This one returns to calm only while
  // its own storm is current, so weather set by the other stays.
  registry.Add<QuestTypeTutorialWeatherEvents>("TutorialWeatherEvents");
  registry.Add<QuestTypeTutorialWellBeing>("TutorialWellBeing");
}
