#include "screens/GameLayers.h"

#include "Kiv/Menus/MenuClasses.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "screens/popups/MenuLayerGenericPopup.h"

void addGameLayers() {
  MenuClasses::Add<MenuLayerGenericPopup>("MenuLayerGenericPopup");
  MenuClasses::Add<MenuLayerHUDUpgrade>("MenuLayerHUDUpgrade");
  MenuClasses::Add<MenuLayerTutorial>("MenuLayerTutorial");
}
