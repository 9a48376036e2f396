#include "play/RulesBot.h"

#include <algorithm>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/SettingsDatabase.h"
#include "engine/objects/SceneObject.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/Store.h"

static PeopleManager& people() { return GameWorld::GetInstance()->GetPeopleManager(); }
int RulesBot::GetFreePeople() { return people().GetAvailablePeopleCount(); }

// Pays without pearls.
bool RulesBot::Pay(const ResourceBundle& cost) {
  if (!Economy::Instance().HasResources(cost)) return false;
  Economy::Instance().SpendResources(std::make_shared<ResourceBundle>(cost));
  return true;
}

void RulesBot::PlayTurn() {
  // Level-ups and gifts appear only while no page or popup is open.
  removePopup({});
  startPage(Page::HUD);
  ClaimDeliveries();
  Build();
  const GameWorld::Buildings buildings = GameWorld::GetInstance()->GetAllBuildings();
  // Starts with a different building in each turn, so that all get workers.
  m_turn += 7;
  for (const Ref<Building>& building : buildings)
    if (building) Upgrade(*building);
  for (size_t i = 0; i < buildings.size(); i++) {
    const Ref<Building> building = buildings[(m_turn + i) % buildings.size()];
    if (building && building->HasHarvestAction()) building->Harvest();
    if (building && GetFreePeople() > 0) Employ(*building);
  }
}

void RulesBot::ClaimDeliveries() {
  Store* store = Store::GetInstance();
  Economy& economy = Economy::Instance();
  std::vector<std::string> piles;
  for (const auto& [id, pile] : store->GetPendingResources()) piles.push_back(id);
  for (const std::string& id : piles) {
    const auto pile = store->GetPendingResources().Get(id);
    if (!pile) continue;
    const int level = economy.XpLevelTruncated(), stock = economy.GetResourceAmount(pile->m_Resource);
    int waiting = 0, left = 0;
    const PeopleManager::People carriers = pile->m_People;
    for (const auto& carrier : carriers) waiting += carrier->GetCarryingResourceAmount();
    store->ClaimPendingResources(id);
    for (const auto& carrier : carriers) left += carrier->GetCarryingResourceAmount();
    m_delivered[pile->m_Resource] += waiting - left;
    // A new level adds rewards of its own to the stock.
    if (economy.XpLevelTruncated() == level)
      m_lost += std::abs(stock + waiting - left - economy.GetResourceAmount(pile->m_Resource));
  }
  // A full store blocks all work, so half of the most common resource is discarded.
  if (economy.GetStoreCapacity() - economy.GetStoreUsed() > 4) return;
  const auto most = std::max_element(
      economy.GetAllResources().begin(), economy.GetAllResources().end(), [](const auto& a, const auto& b) {
        const auto discardable = [](const auto& entry) {
          return SettingsDatabase::Instance().IsItemATool(entry.first) ? 0 : entry.second;
        };
        return discardable(a) < discardable(b);
      });
  economy.ModifyResourceAmount(std::string(most->first), -most->second / 2, false);
}

void RulesBot::Build() {
  if (m_plans.empty() || GetFreePeople() < 2) return;
  const Site site = m_plans.front();
  const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(site.id, 1);
  TechTree::PreReqFailure failure;
  if (!row || !TechTree::Instance().IsBuildingAvailbleForPurchase(row, failure) ||
      !Economy::Instance().HasResourcesToBuy(row, true))
    return;
  const Ref<Building> building = GameWorld::GetInstance()->SpawnBuilding(site.id, {site.x, 0, site.z});
  if (!building) return;
  building->ConfirmPlacement();
  if (!building || !building->HasBeenPlaced()) return;
  m_plans.erase(m_plans.begin());
  m_counts.built++;
}

void RulesBot::Upgrade(Building& building) {
  const EconomyLevelData* next = building.GetEconomyDataForLevel(building.GetLevel() + 1);
  if (!next || next == building.GetEconomyData() || building.GetBuildState() != Building::eBuildState_Idle ||
      building.HasInProgressAction() || next->m_PreReqLevel > Economy::Instance().XpLevelTruncated() ||
      next->m_BuildCostPeople >= GetFreePeople() || !Pay(ResourceBundle(*next, false)))
    return;
  building.StartUpgrade();
  m_counts.upgraded++;
}

static int stockOf(const std::string& resource) { return Economy::Instance().GetResourceAmount(resource); }

bool RulesBot::SendHarvesters(HarvestableBuilding& building) {
  const auto offered = building.GetContextButtons();
  for (const HarvestAction* action : building.GetFilteredHarvestActions()) {
    const auto button = std::find_if(offered.begin(), offered.end(),
                                     [&](const ContextButton& entry) { return entry.m_ID == action->ActionId(); });
    const int crew = std::min({3, GetFreePeople(), action->GetCrewSizes()});
    if (button == offered.end() || stockOf(action->GetResourceId(WeatherManager::eUnknown)) > 40) continue;
    ResourceBundle cost;
    if (action->GetWaterRequired(crew) > 0) cost.SetResource("Water", action->GetWaterRequired(crew));
    if (action->ConsumableAmount() > 0) cost.SetResource(action->ConsumableId(), action->ConsumableAmount());
    const std::string& tool = action->GetToolId(WeatherManager::eUnknown);
    if ((!tool.empty() && stockOf(tool) < 1) || !Pay(cost)) continue;
    building.OnContextButton(*button);
    startPage(Page::HUD, true);  // closes the harvest panel, because the crew is chosen here
    building.StartHarvesting(people().AllocatePeople(crew, &building, PeopleManager::Person::eHarvesting));
    return true;
  }
  return false;
}

void RulesBot::Employ(Building& building) {
  const Building::BuildState state = building.GetBuildState();
  if (state != Building::eBuildState_Idle) return;
  if (GameWorld::GetInstance()->IsUnderFog(building.GetPosition())) return;
  if (auto* find = dynamic_cast<ScavengableBuilding*>(&building)) {
    if (find->IsScavenging()) return;
    find->OnContextButton(ContextButton("Scavenge", ""));
    m_found[find->ScavengeReward()]++;
    m_counts.foraged++;
  } else if (auto* workplace = dynamic_cast<HarvestableBuilding*>(&building)) {
    if (!SendHarvesters(*workplace)) return;
    int& count = dynamic_cast<FishingSpot*>(workplace) ? m_counts.fished : m_counts.harvested;
    count++;
  } else if (auto* house = dynamic_cast<BoatHouse*>(&building)) {
    if (!house->IsExpeditionAllowed() || house->HasInProgressExpedition() || GetFreePeople() < 2) return;
    if (m_counts.voyages > m_counts.fished) return;  // fishing crews need the same boat
    if (!Pay(house->GetExpeditionData()->m_Data->m_Costs)) return;
    house->StartExpedition(people().AllocatePeople(2, house, PeopleManager::Person::eHarvesting), 600);
    m_counts.voyages++;
  } else if (auto* workshop = dynamic_cast<CraftingBuilding*>(&building)) {
    const CraftingData* wanted = nullptr;
    for (const CraftingData* recipe : CraftingDatabase::Instance().GetBuildingRecipes(building.GetDatabaseID()))
      if (recipe->m_UnlocksAtXpLevel <= Economy::Instance().XpLevelTruncated() &&
          recipe->m_BuildingLevel <= building.GetLevel() && Economy::Instance().HasResources(ResourceBundle(*recipe)) &&
          (!wanted || stockOf(recipe->m_ProductId) < stockOf(wanted->m_ProductId)))
        wanted = recipe;
    if (!wanted || !workshop->HasRoomInQueue() || !Pay(ResourceBundle(*wanted))) return;
    workshop->StartCrafting(*wanted, 1);
    m_counts.crafted++;
  }
}

std::string RulesBot::Describe() const {
  const Counts& d = m_counts;
  std::string text;
  const auto add = [&text](const std::string& what, int count) { text += what + " " + std::to_string(count) + "\n"; };
  for (const auto& [what, count] : {std::pair{"built", d.built},
                                    {"upgraded", d.upgraded},
                                    {"harvested", d.harvested},
                                    {"crafted", d.crafted},
                                    {"foraged", d.foraged},
                                    {"fished", d.fished},
                                    {"voyages", d.voyages}})
    add(what, count);
  for (const auto& [id, amount] : Economy::Instance().GetAllResources()) add(id, amount);
  add("experience", Economy::Instance().Xp());
  for (const auto& person : people().GetAllPeople())
    if (const AICharacter* figure = person->GetAICharacter().Get()) {
      const Vector3 position = figure->GetPosition();
      text += std::to_string(position.x) + " " + std::to_string(position.z) + "\n";
    }
  return text;
}
