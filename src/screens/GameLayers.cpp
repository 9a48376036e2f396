#include "screens/GameLayers.h"

#include "Kiv/Menus/MenuClasses.h"
#include "hud/MenuLayerHUD.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDAchievements.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDInbox.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "hud/panels/MenuLayerHUDSettings.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "hud/panels/MenuOptionAchievementItem.h"
#include "hud/panels/MenuOptionCampStatRow.h"
#include "hud/panels/MenuOptionInboxCard.h"
#include "hud/panels/MenuOptionPeopleStatusRow.h"
#include "hud/panels/MenuOptionStoreRow.h"
#include "hud/panels/MenuOptionToolShedRow.h"
#include "screens/MenuLayerCredits.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/MenuLayerTaskMenu.h"
#include "screens/MenuOptionTaskMenuItem.h"
#include "screens/popups/MenuLayerCampNamePopup.h"
#include "screens/popups/MenuLayerCharacterNamePopup.h"
#include "screens/popups/MenuLayerDailyRewardsPopup.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/MenuLayerRateAppPopup.h"
#include "screens/popups/MenuLayerRecyclePopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/popups/MenuLayerSeasonChangedPopup.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"
#include "screens/shared/MenuLayer2DParticles.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "screens/shared/MenuLayerMessage.h"
#include "screens/shared/MenuLayerParticles.h"
#include "screens/shop/MenuLayerCoinStore.h"
#include "screens/shop/MenuLayerIAP.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"
#include "screens/wheel/MenuLayerCasino.h"

void addGameLayers() {
  MenuClasses::Add<MenuLayer2DParticles>("MenuLayer2DParticles");
  MenuClasses::Add<MenuLayer2DSpotlight>("MenuLayer2DSpotlight");
  MenuClasses::Add<MenuLayerCampNamePopup>("MenuLayerCampNamePopup");
  MenuClasses::Add<MenuLayerCasino>("MenuLayerCasino");
  MenuClasses::Add<MenuLayerCharacterNamePopup>("MenuLayerCharacterNamePopup");
  MenuClasses::Add<MenuLayerCoinStore>("MenuLayerCoinStore");
  MenuClasses::Add<MenuLayerCredits>("MenuLayerCredits");
  MenuClasses::Add<MenuLayerDailyRewardsPopup>("MenuLayerDailyRewardsPopup");
  MenuClasses::Add<MenuLayerExchangePopup>("MenuLayerExchangePopup");
  MenuClasses::Add<MenuLayerGenericPopup>("MenuLayerGenericPopup");
  MenuClasses::Add<MenuLayerGetPeople>("MenuLayerGetPeople");
  MenuClasses::Add<MenuLayerHUD>("MenuLayerHUD");
  MenuClasses::Add<MenuLayerHUDAchievements>("MenuLayerHUDAchievements");
  MenuClasses::Add<MenuLayerHUDBuildMenu>("MenuLayerHUDBuildMenu");
  MenuClasses::Add<MenuLayerHUDCampStatus>("MenuLayerHUDCampStatus");
  MenuClasses::Add<MenuLayerHUDContext>("MenuLayerHUDContext");
  MenuClasses::Add<MenuLayerHUDCrafting>("MenuLayerHUDCrafting");
  MenuClasses::Add<MenuLayerHUDHarvest>("MenuLayerHUDHarvest");
  MenuClasses::Add<MenuLayerHUDInbox>("MenuLayerHUDInbox");
  MenuClasses::Add<MenuLayerHUDLevelUp>("MenuLayerHUDLevelUp");
  MenuClasses::Add<MenuLayerHUDProgressIndicators>("MenuLayerHUDProgressIndicators");
  MenuClasses::Add<MenuLayerHUDQuestBoard>("MenuLayerHUDQuestBoard");
  MenuClasses::Add<MenuLayerHUDRepair>("MenuLayerHUDRepair");
  MenuClasses::Add<MenuLayerHUDSettings>("MenuLayerHUDSettings");
  MenuClasses::Add<MenuLayerHUDStoreHouse>("MenuLayerHUDStoreHouse");
  MenuClasses::Add<MenuLayerHUDToolShed>("MenuLayerHUDToolShed");
  MenuClasses::Add<MenuLayerHUDUpgrade>("MenuLayerHUDUpgrade");
  MenuClasses::Add<MenuLayerIAP>("MenuLayerIAP");
  MenuClasses::Add<MenuLayerIAPCratePopup>("MenuLayerIAPCratePopup");
  MenuClasses::Add<MenuLayerLanguageSelect>("MenuLayerLanguageSelect");
  MenuClasses::Add<MenuLayerMessage>("MenuLayerMessage");
  MenuClasses::Add<MenuLayerParticles>("MenuLayerParticles");
  MenuClasses::Add<MenuLayerRateAppPopup>("MenuLayerRateAppPopup");
  MenuClasses::Add<MenuLayerRecyclePopup>("MenuLayerRecyclePopup");
  MenuClasses::Add<MenuLayerScavengePopup>("MenuLayerScavengePopup");
  MenuClasses::Add<MenuLayerSeasonChangedPopup>("MenuLayerSeasonChangedPopup");
  MenuClasses::Add<MenuLayerSpeedUpPopup>("MenuLayerSpeedUpPopup");
  MenuClasses::Add<MenuLayerTaskMenu>("MenuLayerTaskMenu");
  MenuClasses::Add<MenuLayerTutorial>("MenuLayerTutorial");
  MenuClasses::Add<MenuOptionAchievementItem>("MenuOptionAchievementItem");
  MenuClasses::Add<MenuOptionBuildMenuItem>("MenuOptionBuildMenuItem");
  MenuClasses::Add<MenuOptionCampStatRow>("MenuOptionCampStatRow");
  MenuClasses::Add<MenuOptionInboxCard>("MenuOptionInboxCard");
  MenuClasses::Add<MenuOptionPeopleStatusRow>("MenuOptionPeopleStatusRow");
  MenuClasses::Add<MenuOptionQuestCard>("MenuOptionQuestCard");
  MenuClasses::Add<MenuOptionRecipeCard>("MenuOptionRecipeCard");
  MenuClasses::Add<MenuOptionStoreRow>("MenuOptionStoreRow");
  MenuClasses::Add<MenuOptionTaskMenuItem>("MenuOptionTaskMenuItem");
  MenuClasses::Add<MenuOptionToolShedRow>("MenuOptionToolShedRow");
}
