/*
 * Gathers the registrations of all subsystems in one call, the engine's own types first.
 * RewardCrate is added directly, under the name by which data refers to it.
 */
#include "core/shell/GameComponents.h"

#include "Kiv/Menus/MenuComponents.h"
#include "core/shell/ShellComponents.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/PresentationComponents.h"
#include "quests/rewards/RewardCrate.h"
#include "screens/GameLayers.h"
#include "services/ServiceComponents.h"
#include "villagers/VillagerComponents.h"
#include "world/WorldComponents.h"

void addGameComponents() {
  addEngineComponents();
  addMenuComponents();
  addShellComponents();
  addServiceComponents();
  addWorldComponents();
  addPresentationComponents();
  addVillagerComponents();
  ComponentTypes::Add<RewardCrate>("RewardCrate");
  addGameLayers();
}
