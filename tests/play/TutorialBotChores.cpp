// What the newcomer does while nothing on the screen guides them.
#include <algorithm>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "play/Screen.h"
#include "play/TutorialBot.h"
#include "play/VisibleTargets.h"
#include "quests/types/QuestTypeGather.h"
#include "screens/Pages.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "world/Building.h"
#include "world/Store.h"

namespace {

GameWorld& world() { return *GameWorld::GetInstance(); }
int freeVillagers() { return world().GetPeopleManager().GetAvailablePeopleCount(); }
Vector2 screenSize() { return Drawing::GetSize(); }
// Null counts as not idle, so Craft can pass on a failed lookup without a check of its own.
bool isIdle(const Building* building) {
  return building && !building->HasInProgressAction() && !building->HasHarvestAction();
}

}  // namespace

// Makes one step per call and remembers the rest in m_wanted: one call taps a building, a later
// one finds the button for m_wanted in the context menu and taps it. That choice comes first,
// since the chores after it could move the view away from the open menu.
bool TutorialBot::DoChores() {
  if (!world().IsFullyLoaded()) return false;
  if (SVGEntity* option = findLayer<MenuLayerHUDContext>()->FindContextButton(m_wanted);
      option && !m_wanted.empty() && freeVillagers() > 0)
    if (TapWhenStill("choose " + m_wanted,
                     [&] { return Screen::PositionOf(std::string(option->GetName()) + "Image"); }))
      return true;
  return Collect() || FollowSuggestions() || WorkOnWishes();
}

bool TutorialBot::Collect() {
  const GameWorld::Buildings& buildings = world().GetAllBuildings();
  // The store also counts when it has no harvest action but still holds pending resources.
  const auto ready = std::ranges::find_if(buildings, [](const Ref<Building>& building) {
    const auto* store = dynamic_cast<Store*>(building.Get());
    return building->HasHarvestAction() || (store && !store->GetPendingResources().IsEmpty());
  });
  if (ready == buildings.end()) return false;
  LookAt((*ready)->GetPosition());
  // False when no bubble is on the screen, which lets DoChores go on to the next chore.
  return TapWhenStill("collect", [] { return VisibleTargets::FindBubble(); });
}

// A pulsing card in the build menu, or a workshop around which the villagers gather.
bool TutorialBot::FollowSuggestions() {
  // Build receives the id by reference and lets frames pass, so the loop runs over a copy that the
  // game cannot change meanwhile.
  for (const std::string& id : std::vector(MenuOptionBuildMenuItem::s_PulseItemIDs))
    if (!world().FindBuildingByID(id) && QuestManager::Instance().GetQuestChatterTag().ends_with(id)) return Build(id);
  const std::string& focus = QuestManager::Instance().GetQuestBuildingFocusId();
  if (focus.empty() || CraftingDatabase::Instance().GetBuildingRecipes(focus).empty()) return false;
  // Otherwise DoChores could pick a resource left over from an earlier errand in this workshop's
  // menu.
  m_wanted.clear();
  Building* workshop = world().FindBuildingByID(focus);
  if (workshop && !workshop->IsInBuildOrUpgradeState() && freeVillagers() > 0) Visit(workshop);
  // Also true when the workshop is missing, under construction or without a free villager, so
  // wishes wait as long as the quest points at a workshop.
  return true;
}

bool TutorialBot::WorkOnWishes() {
  if (!QuestManager::Instance().IsTutorialQuestComplete("TutorialKitchenCraftin")) return false;
  for (const auto& quest : QuestManager::Quests(QuestManager::Instance().GetActiveQuests())) {
    if (quest->IsComplete()) return Visit(world().FindBuildingByID("CampFire"));
    const std::string& item = quest->Data().m_ItemNeeded;
    const auto* gather = dynamic_cast<QuestTypeGather*>(quest.get());
    // Obtain compares with the whole stock, so what is still to be gathered is added to it. With 6
    // in stock and 5 to go it asks for 11; asking for 5 would count as done at once.
    if (gather && Obtain(item, Economy::Instance().GetResourceAmount(item) + gather->GetQuantityRemaining()))
      return true;
  }
  return false;
}

bool TutorialBot::Build(const std::string& buildingId) {
  const EconomyLevelData& row = *EconomyDatabase::Instance().GetEntry(buildingId, 1);
  // Only the first resource that falls short is pursued; the others get their turn in later calls.
  for (const auto& [resource, amount] : row.m_ResourceCosts)
    if (!Economy::Instance().HasResources(resource, amount)) return Obtain(resource, amount);
  if (freeVillagers() < row.m_BuildCostPeople) return false;

  if (!MenuLayerHUDBuildMenu::IsOpen()) {
    // LookAt closes an open build menu, so the view has to move before the menu opens. The card is
    // dragged in a later call, which finds the menu open.
    LookAt(world().FindBuildingByID("CampFire")->GetPosition());
    return Press(MenuLayerHUDBuildMenu::eOpen);
  }
  const auto card = Screen::PositionOf(VisibleTargets::FindCard(buildingId) + "/ItemImage");
  const auto ground = VisibleTargets::FindFreeGround({5, 5});
  if (!card || !ground) return false;
  Announce("build " + buildingId);
  DragCard(*card, *ground);
  return true;
}

void TutorialBot::DragCard(Vector2 card, Vector3 site) {
  Touch(FingerTouch::eBegan, card);
  Slide({screenSize().x * .7f, card.y});
  Slide(OnScreen(site));
  Touch(FingerTouch::eMoved, OnScreen(site));  // the camera has scrolled if the finger came near an edge
  Rest(.1);
  // Lifts where the finger already is, so the release adds no movement.
  Touch(FingerTouch::eEnded, m_at);
}

// True means that a step was made, not that the resource has arrived. Obtain and Craft call each
// other: a product leads to its recipe, a lacking ingredient back to Obtain, until some building
// is visited.
bool TutorialBot::Obtain(const std::string& resource, int amount) {
  const Economy::ResourceSource* source = Economy::Instance().GetResourceSource(resource);
  if (!source || Economy::Instance().HasResources(resource, amount) || freeVillagers() == 0) return false;
  // Crafting is tried before gathering, and a recipe that cannot proceed gives way to the next.
  for (const CraftingData* recipe : CraftingDatabase::Instance().GetProductRecipes(resource))
    if (recipe->m_UnlocksAtXpLevel <= Economy::Instance().XpLevelTruncated() && Craft(*recipe)) return true;
  for (const Ref<Building>& building : GameWorld::Buildings(world().GetAllBuildings())) {
    if (!isIdle(building.Get()) || world().IsUnderFog(building->GetPosition())) continue;
    if (std::ranges::count(building->GetContextButtons(), resource, &ContextButton::m_Title) == 0) continue;
    // Set before the visit, so that the next DoChores knows which button to choose there.
    m_wanted = resource;
    return Visit(building);
  }
  return false;
}

bool TutorialBot::Craft(const CraftingData& recipe) {
  Building* workshop = world().FindBuildingByID(recipe.m_BuildingId);
  if (!isIdle(workshop) || workshop->GetLevel() < recipe.m_BuildingLevel) return false;
  // Ingredient slots with an empty id are skipped. If the first lacking ingredient cannot be
  // obtained, the recipe is given up for now.
  for (const auto& [id, quantity] : recipe.m_Ingredients)
    if (!id.empty() && !Economy::Instance().HasResources(id, quantity)) return Obtain(id, quantity);
  m_wanted = recipe.m_ProductId;
  return Visit(workshop);
}

// Needs an existing building, whose position and ID are read before any frame passes. Returns true
// even when the tap selects nothing, as the attempt itself was this call's action.
bool TutorialBot::Visit(const Ref<Building>& building) {
  // A find or a cleared obstacle can vanish while the newcomer is on the way.
  const Vector3 site = building->GetPosition();
  const std::string action = "tap " + building->GetDatabaseID();
  LookAt(site);
  TapWhenStill(action, [&] { return OnScreen(site + Vector3(0, .3f, 0)); });
  if (world().GetSelectedBuilding() == building) return true;
  // Something stands in front of it, or a badge hangs over it.
  Rest(.5);
  if (isOnPage(Page::Quests)) Press(MenuLayerHUDQuestBoard::eExit);
  Rest(.5);
  if (isOnPage(Page::HUD)) Twist();
  return true;
}

// Drags the island until that point is near the middle of the screen.
void TutorialBot::LookAt(Vector3 position) {
  if (MenuLayerHUDBuildMenu::IsOpen()) {
    PressKey("Escape");
    Rest(.5);
  }
  const Vector2 middle = screenSize() / 2.f;
  // Gives up quietly after 12 drags, so callers cannot rely on the point being in view.
  for (int drags = 0; drags < 12; drags++) {
    const Vector3 ground = world().GetTerrainPosUnderTouch(middle), way = position - ground;
    // Aims at most 8 units ahead: a point 20 units away is approached in stages. Within 8 units
    // this is the offset of the point itself, which the check below relies on.
    const Vector2 onScreen = OnScreen(ground + normalised(way) * std::min(glm::length(way), 8.f)) - middle;
    if (glm::length(way) < 8 && glm::length(onScreen) < screenSize().y / 5) return;
    // The finger starts on the target's side and crosses the middle, pulling the ground along. On
    // a screen 1000 high, an offset of 300 gives 350, so 175 to either side; an offset of 800 is
    // capped at 500, so 250.
    const Vector2 reach = normalised(onScreen) * std::min(glm::length(onScreen) + 50, screenSize().y / 2) / 2.f;
    Drag(middle + reach, middle - reach);
    Rest(.3);
  }
}
