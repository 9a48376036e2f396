#include "screens/GameLayers.h"

#include "Kiv/Menus/MenuClasses.h"
#include "hud/MenuLayerHUD.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "screens/MenuLayerTaskMenu.h"
#include "screens/MenuOptionTaskMenuItem.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"
#include "screens/shared/MenuLayer2DParticles.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "screens/shared/MenuLayerMessage.h"
#include "screens/shared/MenuLayerParticles.h"

void addGameLayers() {
  MenuClasses::Add<MenuLayer2DParticles>("MenuLayer2DParticles");
  MenuClasses::Add<MenuLayer2DSpotlight>("MenuLayer2DSpotlight");
  MenuClasses::Add<MenuLayerExchangePopup>("MenuLayerExchangePopup");
  MenuClasses::Add<MenuLayerGenericPopup>("MenuLayerGenericPopup");
  MenuClasses::Add<MenuLayerHUDCrafting>("MenuLayerHUDCrafting");
  MenuClasses::Add<MenuLayerHUDHarvest>("MenuLayerHUDHarvest");
  MenuClasses::Add<MenuLayerHUDRepair>("MenuLayerHUDRepair");
  MenuClasses::Add<MenuLayerHUDLevelUp>("MenuLayerHUDLevelUp");
  MenuClasses::Add<MenuLayerHUDProgressIndicators>("MenuLayerHUDProgressIndicators");
  MenuClasses::Add<MenuLayerHUD>("MenuLayerHUD");
  MenuClasses::Add<MenuLayerHUDBuildMenu>("MenuLayerHUDBuildMenu");
  MenuClasses::Add<MenuLayerHUDContext>("MenuLayerHUDContext");
  MenuClasses::Add<MenuLayerHUDUpgrade>("MenuLayerHUDUpgrade");
  MenuClasses::Add<MenuLayerLanguageSelect>("MenuLayerLanguageSelect");
  MenuClasses::Add<MenuLayerMessage>("MenuLayerMessage");
  MenuClasses::Add<MenuLayerParticles>("MenuLayerParticles");
  MenuClasses::Add<MenuLayerScavengePopup>("MenuLayerScavengePopup");
  MenuClasses::Add<MenuLayerSpeedUpPopup>("MenuLayerSpeedUpPopup");
  MenuClasses::Add<MenuLayerTaskMenu>("MenuLayerTaskMenu");
  MenuClasses::Add<MenuLayerTutorial>("MenuLayerTutorial");
  MenuClasses::Add<MenuOptionRecipeCard>("MenuOptionRecipeCard");
  MenuClasses::Add<MenuOptionTaskMenuItem>("MenuOptionTaskMenuItem");
  MenuClasses::Add<MenuOptionBuildMenuItem>("MenuOptionBuildMenuItem");
}
