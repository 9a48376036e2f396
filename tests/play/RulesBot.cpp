/*
 * Turns planned orders into direct calls on the game's buildings, store and managers. A turn first
 * closes popups, then claims deliveries and harvests, and only then asks for a plan, which
 * CarryOut works through in order. The helpers above the class pay first and start the work only
 * when the payment succeeded, so a refused order costs nothing at that point. Counters for orders,
 * finds and deliveries grow over the turns, and Describe turns them and the world's state into
 * text.
 */
#include "play/RulesBot.h"

#include <algorithm>

#include "Kiv/Menus/SceneBinder.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "play/VisibleTargets.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestType.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/Store.h"

namespace {

GameWorld& world() { return *GameWorld::GetInstance(); }
Economy& economy() { return Economy::Instance(); }

// Pays without pearls.
bool pay(const ResourceBundle& cost) {
  // Checked for the whole bundle before anything is spent, so a cost that is only partly covered
  // takes nothing.
  if (!economy().HasResources(cost)) return false;
  economy().SpendResources(std::make_shared<ResourceBundle>(cost));
  return true;
}

PeopleManager::People allocate(int villagers, Building& building) {
  return world().GetPeopleManager().AllocatePeople(villagers, &building, PeopleManager::Person::eHarvesting);
}

bool upgrade(Building& building) {
  const EconomyLevelData* next = building.GetEconomyDataForLevel(building.GetLevel() + 1);
  // A missing next level is tested before the payment, so a fully upgraded building is never
  // charged.
  if (!next || !pay(ResourceBundle(*next, false))) return false;
  building.StartUpgrade();
  return true;
}

bool hire() {
  PeopleManager& people = world().GetPeopleManager();
  ResourceBundle cost;
  // The price depends on the population before the newcomer arrives, so it must be read before the
  // increase.
  cost.m_Coins = SettingsDatabase::Instance().GetNewPersonCost(people.GetPopulationCount());
  if (!pay(cost)) return false;
  people.TriggerPopulationIncrease(1, false);
  return true;
}

bool sail(int villagers) {
  constexpr int kShortestVoyage = 0;  // as numbered in the settings
  BoatHouse& house = *BoatHouse::Instance();
  if (!pay(house.GetExpeditionData()->m_Data->m_Costs)) return false;
  const int seconds = SettingsDatabase::Instance().GetIntSetting(numbered("COlONISER_TIME_SLOT_#", kShortestVoyage));
  house.StartExpedition(allocate(villagers, house), seconds);
  return true;
}

bool claimWish(const std::string& id) {
  // The loop ends with the claim, so it does not matter whether claiming changes the list of
  // quests.
  for (const auto& wish : QuestManager::Instance().GetActiveQuests())
    if (wish->Data().m_Id == id) return wish->Claim();
  return false;
}

}  // namespace

int RulesBot::PlayTurn() {
  // Level-ups and gifts appear only while no page or popup is open.
  removePopup({});
  startPage(Page::HUD);
  int taps = ClaimDeliveries();
  taps += CollectFromBuildings();
  // The plan is made once. Earlier orders may use up what later ones need; those are then refused
  // and count neither as done nor as taps.
  for (const Order& order : BotPlanner::Plan()) {
    if (!CarryOut(order)) continue;
    m_done[order.kind]++;
    taps++;
  }
  return taps;
}

int RulesBot::ClaimDeliveries() {
  Store* store = Store::GetInstance();
  // The ids are copied first, because claiming a pile may change the collection that holds them.
  // For the same reason each pile is looked up again below.
  std::vector<std::string> piles;
  for (const auto& [id, pile] : store->GetPendingResources()) piles.push_back(id);
  for (const std::string& id : piles) {
    const auto pile = store->GetPendingResources().Get(id);
    if (!pile) continue;
    const int level = economy().XpLevelTruncated(), stock = economy().GetResourceAmount(pile->m_Resource);
    int waiting = 0, left = 0;
    // A copy, so that the same carriers can be counted again after the claim, whatever happens to
    // the pile.
    const PeopleManager::People carriers = pile->m_People;
    for (const auto& carrier : carriers) waiting += carrier->GetCarryingResourceAmount();
    store->ClaimPendingResources(id);
    for (const auto& carrier : carriers) left += carrier->GetCarryingResourceAmount();
    // What the carriers no longer hold counts as delivered. If they held 8 and keep 2, then 6 were
    // delivered, and a stock of 10 must become 16. A stock of 15 or 17 would both add 1 to the
    // loss, so errors in opposite directions cannot cancel out.
    m_delivered[pile->m_Resource] += waiting - left;
    // A new level adds rewards of its own to the stock.
    if (economy().XpLevelTruncated() == level)
      m_lost += std::abs(stock + waiting - left - economy().GetResourceAmount(pile->m_Resource));
  }
  return int(piles.size());
}

int RulesBot::CollectFromBuildings() {
  int taps = 0;
  // A copy of the list, so that harvesting cannot disturb the loop.
  const GameWorld::Buildings buildings = world().GetAllBuildings();
  for (const Ref<Building>& building : buildings)
    if (building && building->HasHarvestAction() && building->Harvest()) taps++;
  return taps;
}

bool RulesBot::CarryOut(const Order& order) {
  // Claiming, building, hiring, sailing and discarding do not touch this reference. The other
  // kinds use it without a test, so their orders must name a building.
  const Ref<Building>& building = order.building;
  switch (order.kind) {
    case Order::eClaim:
      return claimWish(order.id);
    case Order::eRepair:
      building->StartRepair();
      return true;
    case Order::eBuild:
      return Build(order.id);
    case Order::eUpgrade:
      return upgrade(*building);
    case Order::eHire:
      return hire();
    case Order::eHarvest:
      return Harvest(*building, order.id, order.amount);
    case Order::eCraft:
      return Craft(*building, order.id);
    case Order::eSearch:
      return Search(*building);
    case Order::eClear:
      building->OnContextButton(ContextButton("Remove", ""));
      // The button call gives no result here, so the building itself is asked whether the work has
      // begun.
      return building->HasInProgressAction();
    case Order::eSail:
      return sail(2);
    case Order::eDiscard:
      economy().ModifyResourceAmount(order.id, -order.amount, false);
      return true;
  }
  return false;
}

// Leaves a path around the building.
bool RulesBot::Build(const std::string& buildingId) {
  constexpr int kWholeIsland = 55;  // cells
  const Building* fire = world().FindBuildingByID("CampFire");
  const Vector3 centre = fire ? fire->GetPosition() : Vector3(14.5f, 0, 4.5f);
  const Vector2 size = VisibleTargets::GetGridSize(buildingId);
  // The first search asks for two more cells each way: a building of 3 by 2 looks for 5 by 4. Only
  // when the whole island has no such place does the bare size do.
  auto site = VisibleTargets::FindFreeGround(size + 2.f, centre, kWholeIsland);
  if (!site) site = VisibleTargets::FindFreeGround(size, centre, kWholeIsland);
  const Ref<Building> building = site ? world().SpawnBuilding(buildingId, *site) : nullptr;
  if (!building) return false;
  building->ConfirmPlacement();
  // The reference is tested again, in case the confirmation has removed the building.
  return building && building->HasBeenPlaced();
}

bool RulesBot::Harvest(Building& building, const std::string& resource, int villagers) {
  // The cast is unchecked, so the order must name a harvestable building.
  auto& workplace = static_cast<HarvestableBuilding&>(building);
  for (const HarvestAction* action : workplace.GetFilteredHarvestActions()) {
    if (action->GetResourceId(Season::eUnknown) != resource) continue;
    ResourceBundle cost;
    if (action->GetWaterRequired(villagers) > 0) cost.SetResource("Water", action->GetWaterRequired(villagers));
    if (action->ConsumableAmount() > 0) cost.SetResource(action->ConsumableId(), action->ConsumableAmount());
    // The first action that yields the resource decides. If it is too expensive, no other action
    // is tried.
    if (!pay(cost)) return false;
    // The action is picked before the crew is allocated, in the order in which a player does it.
    building.OnContextButton(ContextButton(action->ActionId(), ""));
    startPage(Page::HUD, true);  // closes the harvest panel, because the crew is chosen here
    workplace.StartHarvesting(allocate(villagers, building));
    return true;
  }
  return false;
}

bool RulesBot::Craft(Building& building, const std::string& recipeId) {
  const CraftingData* recipe = CraftingDatabase::Instance().GetRecipeById(recipeId);
  // The cost covers a single piece, which matches the count of 1 passed below.
  if (!recipe || !pay(ResourceBundle(*recipe))) return false;
  static_cast<CraftingBuilding&>(building).StartCrafting(*recipe, 1);
  return true;
}

bool RulesBot::Search(Building& building) {
  auto& find = static_cast<ScavengableBuilding&>(building);
  find.OnContextButton(ContextButton("Scavenge", ""));
  if (!find.IsScavenging()) return false;
  // Counted when the search starts, so finds run ahead of deliveries until the villagers have
  // brought them home.
  m_found[find.ScavengeReward()]++;
  return true;
}

std::string RulesBot::Describe() const {
  std::string text;
  // One line for each entry, so that two differing runs can be compared line by line.
  const auto add = [&text](const std::string& what, int count) { text += what + " " + std::to_string(count) + "\n"; };
  for (size_t kind = 0; kind < m_done.size(); kind++) add(Order::kNames[kind], m_done[kind]);
  for (const auto& [id, amount] : economy().GetAllResources()) add(id, amount);
  add("experience", economy().Xp());
  for (const auto& person : world().GetPeopleManager().GetAllPeople())
    if (const AICharacter* character = person->GetAICharacter().Get()) {
      const Vector3 position = character->GetPosition();
      // Written with six decimals, so even small deviations in movement make two results differ.
      text += std::to_string(position.x) + " " + std::to_string(position.z) + "\n";
    }
  return text;
}
