/*
 * Decides what a bot player should do next and returns it as a list of orders, without carrying
 * any out. The constructor records the free villagers, coins, stock, store space, goods on their
 * way and places to harvest. The goals then run by importance, and each takes its share from these
 * figures, so later goals see only what is left. Pursue and Reserve set goods aside and call
 * Harvest, Craft or Search for what is lacking. Those add their orders through Assign, and Harvest
 * and Craft also book the coming goods through Expect.
 */
#include "play/BotPlanner.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/crafting/RecipeRules.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeBuild.h"
#include "quests/types/QuestTypeGather.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/Obstacle.h"

namespace {

constexpr int kLargestCrew = 5;
constexpr int kMostBatches = 4;  // of one recipe, planned at a time
constexpr int kSmallestVoyageCrew = 2;
constexpr const char* kTradingBoat = "ColoniserBoat";  // needed only once, like a tool

// In the order in which they are built and improved.
constexpr const char* kBuildings[] = {"Store",     "Shelter1",  "Workshop",   "Kitchen",    "Kiln",       "Smithy",
                                      "Loom",      "CampFire",  "SunnyField", "LumberCamp", "Well",       "BrookField",
                                      "BeeHives",  "PalmGrove", "GoatPen",    "HenHouse",   "Lighthouse", "BoatHouse",
                                      "HillField", "Quarry",    "PrizeWheel"};

GameWorld& world() { return *GameWorld::GetInstance(); }
Economy& economy() { return Economy::Instance(); }
bool isTool(const std::string& resource) { return SettingsDatabase::Instance().IsItemATool(resource); }
// Rounds up: 7 pieces at 3 each need (7 + 2) / 3 = 3 rounds. The share must be positive.
int divideUp(int amount, int share) { return (amount + share - 1) / share; }

// Those that a tap can reach, nearest to the camp fire first.
template <class Kind>
std::vector<Kind*> findAll() {
  std::vector<Kind*> found;
  for (const Ref<Building>& building : world().GetAllBuildings())
    if (auto* match = dynamic_cast<Kind*>(building.Get()))
      if (match->CanBeSelected() && !world().IsUnderFog(match->GetPosition())) found.push_back(match);
  // The sort is stable, so finds at the same distance keep the order of the world. Without a camp
  // fire the whole list keeps it.
  if (const Building* fire = world().FindBuildingByID("CampFire"))
    std::ranges::stable_sort(found, {},
                             [&](const Kind* each) { return glm::distance(each->GetPosition(), fire->GetPosition()); });
  return found;
}

// The kind of find that may hold this resource; null for goods that are harvested or crafted.
const char* findHolding(const std::string& resource) {
  if (resource == "Shell") return "ShellPile";
  return resource == "Berries" || resource == "Herbs" ? "BerryBush" : nullptr;
}

// The consumable is a fixed amount for each job, while the water depends on the size of the crew.
ResourceBundle harvestCost(const HarvestAction& action, int crew) {
  ResourceBundle cost;
  if (action.ConsumableAmount() > 0) cost.SetResource(action.ConsumableId(), action.ConsumableAmount());
  if (action.GetWaterRequired(crew) > 0) cost.SetResource("Water", action.GetWaterRequired(crew));
  return cost;
}

}  // namespace

// A zero amount, an empty id and a null building are left out of the text. The kind is used as an
// index, so kNames must follow the order of the enumeration.
std::string Order::Describe() const {
  return kNames[kind] + (amount > 0 ? " " + std::to_string(amount) : "") + (id.empty() ? "" : " " + id) +
         (building ? " at " + building->GetDatabaseID() : "");
}

std::vector<Order> BotPlanner::Plan() {
  BotPlanner planner;
  planner.PlanRepairs();
  planner.PlanTools();
  planner.PlanBuildings();
  planner.PlanHiring();
  planner.PlanWishes();
  planner.PlanVoyage();
  planner.PlanSpareTime();
  // Must come last: it looks at the stock that no goal has claimed, and it removes the tools from
  // m_stock.
  planner.PlanDiscarding();
  // The goals above decided who gets villagers and goods. This sort only sets the order in which
  // the result is carried out, and orders of the same kind keep their importance.
  std::ranges::stable_sort(planner.m_orders, {}, &Order::kind);
  return planner.m_orders;
}

// Gives the time until the last running job ends, not the next one, and 0 when nothing is running.
int BotPlanner::GetSecondsUntilWorkIsDone() {
  int seconds = 0;
  for (const Ref<Building>& building : world().GetAllBuildings()) {
    if (!building->HasInProgressAction()) continue;
    seconds = std::max({seconds, building->GetRepairTimeLeft(), building->GetBuildTimeLeft(),
                        building->GetUpgradeTimeLeft(), building->GetRemovalTimeLeft()});
    if (const auto* workplace = dynamic_cast<HarvestableBuilding*>(building.Get()))
      seconds = std::max(seconds, workplace->GetHarvestTimeLeft());
    if (const auto* workshop = dynamic_cast<CraftingBuilding*>(building.Get()))
      for (const auto& task : workshop->GetCraftingTasks()) seconds = std::max(seconds, task->GetTimeRemaining());
  }
  return seconds;
}

// Members are initialised in the order of their declaration, so m_capacity has to be declared
// before m_space, which is computed from it.
BotPlanner::BotPlanner()
    : m_villagers(world().GetPeopleManager().GetAvailablePeopleCount()),
      m_coins(economy().Coins()),
      m_capacity(economy().GetStoreCapacity()),
      m_space(m_capacity - economy().GetStoreUsed()) {
  for (const auto& [resource, amount] : economy().GetAllResources()) m_stock[resource] = amount;
  // Goods that are carried, crafted, searched for or harvested are not in the store yet. Counting
  // them as expected keeps the planner from ordering them twice and holds room for them.
  for (const auto& person : world().GetPeopleManager().GetAllPeople())
    if (person->IsCarryingResource()) Expect(person->GetCarryingResourceID(), person->GetCarryingResourceAmount());
  for (const CraftingBuilding* workshop : findAll<CraftingBuilding>())
    for (const auto& task : workshop->GetCraftingTasks())
      Expect(task->m_CraftingData->m_ProductId, task->m_CraftingData->m_RewardAmount);
  for (const ScavengableBuilding* find : findAll<ScavengableBuilding>())
    if (find->IsScavenging()) Expect(find->ScavengeReward(), 1);

  for (HarvestableBuilding* building : findAll<HarvestableBuilding>()) {
    if (const HarvestAction* job = building->GetRunningAction())
      Expect(job->GetResourceId(Season::eUnknown), int(job->GetAmountOnComplete(building->WorkersAllocated())));
    for (const HarvestAction* action : building->GetFilteredHarvestActions()) {
      // The tool is looked up in m_stock, so the stock must have been filled in before. Busy
      // workplaces are recorded too, because they still show that a resource can be obtained.
      // Harvest checks later whether they are free.
      const std::string& tool = action->GetToolId(Season::eUnknown);
      if (action->UnlocksAtXpLevel() <= economy().XpLevelTruncated() && (tool.empty() || m_stock[tool] > 0))
        m_sources.insert({action->GetResourceId(Season::eUnknown), {building, action}});
    }
  }
}

// ---- goals ----

void BotPlanner::PlanRepairs() {
  for (Building* building : findAll<Building>())
    if (building->ShouldShowRepairOption() && !building->IsInBuildOrUpgradeState())
      Assign({Order::eRepair, building}, 1);
}

void BotPlanner::PlanTools() {
  // A tool that is owned satisfies this at once. For a missing one, Pursue starts the work that
  // leads to it.
  for (const std::string& tool : SettingsDatabase::Instance().GetToolsList()) Pursue({tool, 1});
}

void BotPlanner::PlanBuildings() {
  const auto planNextLevel = [this](const std::string& id) {
    // A building that does not exist yet is planned at level 1, and one at level 2 is planned at
    // level 3. After the last level there is no row and nothing is planned.
    const Building* building = world().FindBuildingByID(id);
    if (building && building->IsInBuildOrUpgradeState()) return;
    if (const auto* row = EconomyDatabase::Instance().GetEntry(id, building ? building->GetLevel() + 1 : 1))
      PlanBuilding(*row);
  };
  for (const char* id : kBuildings) planNextLevel(id);
  for (const auto& wish : QuestManager::Instance().GetActiveQuests()) {
    const std::string& id = wish->Data().m_ItemNeeded;
    // Wishes can ask for buildings outside the fixed list. Those on the list have had their turn
    // above and must not be planned twice.
    if (wish->Is<QuestTypeBuild>() && std::ranges::count(kBuildings, id) == 0) planNextLevel(id);
  }
}

void BotPlanner::PlanBuilding(const EconomyLevelData& row) {
  TechTree::PreReqFailure::Reason reason;
  if (!TechTree::Instance().HasBuildingMetPrerequisites(&row, reason)) return;
  const ResourceBundle cost(row, true);
  if (cost.m_Coins > m_coins) return;
  // The coins are set aside even if the goods are still lacking, so that later buildings cannot
  // spend them. With 100 coins and a price of 60, another building for 50 has to wait, but one for
  // 40 still fits.
  m_coins -= cost.m_Coins;
  Building* building = world().FindBuildingByID(row.m_Id);
  // Pursue comes first, so the goods are gathered even while the building is busy. The order
  // itself needs the full price in stock.
  if (Pursue(cost) && (!building || IsIdle(*building)))
    Assign({building ? Order::eUpgrade : Order::eBuild, building, row.m_Id}, cost.m_People);
}

void BotPlanner::PlanHiring() {
  const PeopleManager& people = world().GetPeopleManager();
  Building* shelter = world().FindBuildingByID("Shelter1");
  // Only the coins left over by the building plans count here, so buildings come before new
  // villagers.
  if (shelter && IsIdle(*shelter) && people.GetPopulationCount() < people.GetPopCap() &&
      SettingsDatabase::Instance().GetNewPersonCost(people.GetPopulationCount()) <= m_coins)
    Assign({Order::eHire, shelter}, 0);
}

void BotPlanner::PlanWishes() {
  for (const auto& wish : QuestManager::Instance().GetActiveQuests()) {
    const QuestData& row = wish->Data();
    // Goods for a gathering wish are reserved even before it is complete, so that later goals do
    // not use them up. Other wishes need no goods.
    const bool isAffordable =
        !wish->Is<QuestTypeGather>() || Pursue({row.m_ItemNeeded, row.CalculateQuantityNeeded(wish->CreatedAtLevel())});
    if (isAffordable && wish->GetState() == QuestType::Complete)
      Assign({Order::eClaim, world().FindBuildingByID("CampFire"), row.m_Id}, 0);
  }
}

void BotPlanner::PlanVoyage() {
  BoatHouse* house = BoatHouse::Instance();
  // Pursue stands last because it sets goods aside, which must happen only if the boat could
  // really leave.
  if (house && house->IsExpeditionAllowed() && !house->HasInProgressExpedition() && IsIdle(*house) &&
      Pursue(house->GetExpeditionData()->m_Data->m_Costs))
    Assign({Order::eSail, house}, kSmallestVoyageCrew);
}

// Work that is worth it for its experience alone, and clearing land for coins.
void BotPlanner::PlanSpareTime() {
  constexpr int kWorthHarvesting = 10, kWorthCrafting = 90;  // experience for one item
  for (const auto& [id, recipe] : CraftingDatabase::Instance().GetAllRecipes()) {
    // Shells, berries and herbs come only from searching, so recipes that need them are not
    // crafted merely for experience.
    const auto isFound = [](const auto& ingredient) { return findHolding(ingredient.id) != nullptr; };
    const std::string& product = recipe->m_ProductId;
    if (economy().GetXPForResource(product, 1) >= kWorthCrafting && CanObtain(product) && !isTool(product) &&
        product != kTradingBoat && std::ranges::none_of(recipe->m_Ingredients, isFound))
      Craft(*recipe, kMostBatches * recipe->m_RewardAmount);
  }
  // Asking for all the free space leaves the size of the crew to the other limits in Harvest.
  for (const auto& [resource, source] : m_sources)
    if (economy().GetXPForResource(resource, 1) >= kWorthHarvesting) Harvest(source, m_space);

  const std::vector<Obstacle*> obstacles = findAll<Obstacle>();
  // One obstacle at a time is enough, so nothing is planned while another is being cleared.
  if (std::ranges::any_of(obstacles, &Obstacle::HasInProgressAction)) return;
  // The reward must be at least half the player's level, for example 10 coins at level 20.
  const auto isWorthClearing = [](Obstacle* obstacle) {
    return obstacle->RemovalConditionsMet() &&
           obstacle->GetEconomyData()->m_RemovalRewardCoins >= economy().XpLevelTruncated() / 2;
  };
  if (const auto next = std::ranges::find_if(obstacles, isWorthClearing); next != obstacles.end())
    Assign({Order::eClear, *next}, 1);
}

void BotPlanner::PlanDiscarding() {
  // Acts only when less than a sixth of the store is free. With a capacity of 60 that means fewer
  // than 10 places, and at most 60 / 4 = 15 pieces of the largest unclaimed stock are then
  // discarded.
  if (m_space >= m_capacity / 6) return;
  std::erase_if(m_stock, [](const auto& entry) { return isTool(entry.first); });
  const auto most = std::ranges::max_element(m_stock, {}, [](const auto& entry) { return entry.second; });
  if (most != m_stock.end() && most->second > 0)
    Assign({Order::eDiscard, world().FindBuildingByID("Store"), most->first, std::min(most->second, m_capacity / 4)},
           0);
}

// ---- goods ----

bool BotPlanner::Pursue(const ResourceBundle& cost) {
  // True means that the whole price is in stock now. If something is lacking and cannot be
  // obtained, nothing is reserved at all. If it can be obtained, work on it starts only while less
  // than half the store's capacity is reserved, which keeps too many goals from filling the store
  // with half of their goods.
  bool isInStock = true;
  for (const auto& [resource, amount] : cost.m_Resources) {
    if (m_stock[resource] >= amount) continue;
    isInStock = false;
    if (!CanObtain(resource)) return false;
  }
  return (isInStock || m_reserved < m_capacity / 2) && Reserve(cost);
}

bool BotPlanner::Reserve(const ResourceBundle& cost) {
  bool isInStock = true;
  // The operator does not short-circuit, so the remaining goods are still reserved and fetched
  // after the first shortage.
  for (const auto& [resource, amount] : cost.m_Resources) isInStock &= Reserve(resource, amount);
  return isInStock;
}

bool BotPlanner::Reserve(const std::string& resource, int amount) {
  // Lowers the amount still needed by what it finds. With 10 needed, 4 in stock and 3 on their
  // way, 3 remain to be harvested, crafted or searched for.
  const auto takeFrom = [&](std::map<std::string, int>& goods) {
    const int taken = std::min(amount, goods[resource]);
    goods[resource] -= taken;
    amount -= taken;
    return amount == 0;
  };
  m_reserved += amount;
  if (takeFrom(m_stock)) return true;
  // Expected goods cover the need but cannot be spent yet, so the answer is false and no further
  // work is planned.
  if (takeFrom(m_coming)) return false;

  std::vector<Source> sources;
  for (auto [entry, end] = m_sources.equal_range(resource); entry != end; ++entry) sources.push_back(entry->second);
  std::ranges::stable_sort(sources, std::greater(), [](const Source& s) { return s.action->GetAmountOnComplete(1); });
  for (const Source& source : sources) {
    // The sources are sorted by yield, best first. If one villager brings 8 from the best, a place
    // where four together bring 6 is passed over, and so are those after it.
    if (source.action->GetAmountOnComplete(4) < sources.front().action->GetAmountOnComplete(1))
      break;  // not worth a trip
    Harvest(source, amount);
    if (takeFrom(m_coming)) return false;
  }
  if (const CraftingData* recipe = ChooseRecipe(resource, amount)) Craft(*recipe, amount);
  if (findHolding(resource)) Search(resource, amount);
  // Claims what Craft has just booked, so that no later goal counts on the same goods.
  takeFrom(m_coming);
  return false;
}

// Calls ChooseRecipe, which asks the same about each ingredient. The recursion ends only if no
// chain of recipes leads back to its own product.
bool BotPlanner::CanObtain(const std::string& resource) const {
  return m_sources.contains(resource) || findHolding(resource) || ChooseRecipe(resource, 1);
}

// With space to spare a full crew goes, which saves a later trip.
void BotPlanner::Harvest(const Source& source, int amount) {
  if (!IsIdle(*source.building) || !source.building->CanBeSelected()) return;
  const auto isFishing = [](const Building* building) { return dynamic_cast<const FishingSpot*>(building) != nullptr; };
  // Only one fishing trip may run at a time, whether it is already under way or planned in this
  // round.
  const auto takesBoat = [&](const Order& order) { return isFishing(order.building.Get()); };
  if (isFishing(source.building) && (std::ranges::any_of(m_orders, takesBoat) ||
                                     std::ranges::any_of(findAll<FishingSpot>(), &FishingSpot::IsHarvesting)))
    return;

  const HarvestAction& action = *source.action;
  const int share = int(action.GetAmountOnComplete(1));
  // Takes the larger of the crew that is needed and the crew that spare room allows. With capacity
  // 90, space 60, 5 wanted and 3 per villager, that is max(2, min(30, 9) / 3) = 3. Once less than
  // a third of the store is free, the need alone decides.
  const int wanted = std::max(divideUp(amount, share), std::min(m_space - m_capacity / 3, m_capacity / 10) / share);
  const int crew = std::min({wanted, kLargestCrew, m_villagers, m_space / share});
  const std::string& resource = action.GetResourceId(Season::eUnknown);
  // Reserving the cost can itself send villagers out, for water for instance, so Assign checks
  // their number again. If part of the cost is lacking, this harvest waits for a later plan.
  if (crew > 0 && Reserve(harvestCost(action, crew)) &&
      Assign({Order::eHarvest, source.building, resource, crew}, crew))
    Expect(resource, int(action.GetAmountOnComplete(crew)));
}

// Also gathers the ingredients for the batches that have to wait for a free slot.
void BotPlanner::Craft(const CraftingData& recipe, int amount) {
  auto* workshop = static_cast<CraftingBuilding*>(world().FindBuildingByID(recipe.m_BuildingId));
  for (int batches = std::min(divideUp(amount, recipe.m_RewardAmount), kMostBatches); batches > 0; batches--) {
    if (!Reserve(ResourceBundle(recipe))) continue;
    // Counted afresh for each batch, because the orders of earlier batches take up slots: 2 free
    // slots and one craft order leave 1. An order of another kind, such as an upgrade, blocks the
    // workshop.
    int slots = workshop->GetBuildState() == Building::eBuildState_Idle ? workshop->CraftingSlotsFree() : 0;
    for (const Order& order : m_orders)
      if (order.building.Get() == workshop) slots = order.kind == Order::eCraft ? slots - 1 : 0;
    if (slots <= 0 || workshop->IsBeingRepaired() || !Assign({Order::eCraft, workshop, recipe.m_Id}, 1)) return;
    Expect(recipe.m_ProductId, recipe.m_RewardAmount);
    // The ingredients leave the store when the batch starts, so their room becomes free again.
    for (const auto& ingredient : recipe.m_Ingredients) m_space += ingredient.quantity;
  }
}

// New finds appear only as old ones go, so any find is searched when none of the right kind is left.
void BotPlanner::Search(const std::string& resource, int amount) {
  std::vector<ScavengableBuilding*> finds = findAll<ScavengableBuilding>();
  // Reserve calls this only for resources that findHolding knows, so there is always a kind to
  // compare with.
  const auto isOtherKind = [&](const Building* find) { return find->GetDatabaseID() != findHolding(resource); };
  if (!std::ranges::all_of(finds, isOtherKind)) std::erase_if(finds, isOtherKind);
  // One villager searches each find, which counts as one piece. Nothing is booked as expected
  // here. The constructor does that in a later plan, once the search is running.
  for (ScavengableBuilding* find : finds)
    if (amount > 0 && IsIdle(*find) && Assign({Order::eSearch, find}, 1)) amount--;
}

// The largest batch that does not leave too much over.
const CraftingData* BotPlanner::ChooseRecipe(const std::string& product, int amount) const {
  const CraftingData* best = nullptr;
  for (const CraftingData* recipe : CraftingDatabase::Instance().GetProductRecipes(product)) {  // largest first
    const Building* workshop = world().FindBuildingByID(recipe->m_BuildingId);
    // An empty id is an unused ingredient place and needs nothing.
    const auto isObtainable = [this](const auto& each) { return each.id.empty() || CanObtain(each.id); };
    if (!workshop || !RecipeIsUnlocked(*recipe, *workshop) || !PlayerHasTool(*recipe) ||
        !std::ranges::all_of(recipe->m_Ingredients, isObtainable))
      continue;
    // Keeps each usable recipe and stops at the first that is small enough. For 2 pieces and a
    // capacity of 90 the limit is max(4, 5) = 5, so of batches of 10, 5 and 1 the 5 is chosen. If
    // only the 10 is usable, it is returned, and null if none is.
    best = recipe;
    if (recipe->m_RewardAmount <= std::max(2 * amount, m_capacity / 18)) break;
  }
  return best;
}

// An order from this plan also makes a building busy, so goals that ask here do not give it a
// second one.
bool BotPlanner::IsIdle(const Building& building) const {
  return building.GetBuildState() == Building::eBuildState_Idle && !building.HasInProgressAction() &&
         !building.HasHarvestAction() && !building.IsDestroyed() &&
         std::ranges::none_of(m_orders, [&](const Order& order) { return order.building.Get() == &building; });
}

// On false nothing has changed, so callers book the yield only after true. Orders for 0 villagers
// pass even when nobody is free.
bool BotPlanner::Assign(Order order, int villagers) {
  if (villagers > m_villagers) return false;
  m_villagers -= villagers;
  m_orders.push_back(std::move(order));
  return true;
}

// The space shrinks at once, although the goods arrive later, so that no other order plans to fill
// the same room.
void BotPlanner::Expect(const std::string& resource, int amount) {
  m_coming[resource] += amount;
  m_space -= amount;
}
