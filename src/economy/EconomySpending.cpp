// Rewards, claims and payments.
#include <algorithm>
#include <cmath>
#include <limits>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "economy/TechTree.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/widgets/Amounts.h"
#include "presentation/effects/CampFireVFX.h"
#include "quests/types/QuestType.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"
#include "screens/popups/PopupData.h"
#include "services/analytics/AnalyticsEvent.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "world/CampFire.h"
#include "world/Store.h"

using BuildMenu = MenuLayerHUDBuildMenu;  // its badges count what can be bought, so every change updates them
using Indicators = MenuLayerHUDProgressIndicators;

static void requestAutoSave() {
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
}

// ---- rewards ----

void Economy::AwardResources(const ResourceBundle& reward, bool awardXp) {
  m_Coins = Sum(m_Coins, reward.m_Coins);
  m_Premium = Sum(m_Premium, reward.m_Premium);
  // Store capacity is not checked here, so a reward can fill the store beyond its limit.
  for (const auto& [id, amount] : reward.m_Resources)
    if (!id.empty()) ModifyResourceAmount(id, amount, awardXp);
  // People are only counted as unclaimed here; no villager is created.
  m_UnclaimedPeopleRewards = Sum(m_UnclaimedPeopleRewards, reward.m_People);
  requestAutoSave();
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}

// A negative amount takes resources away and earns no XP. The return value is the XP that was
// credited, or 0.
int Economy::ModifyResourceAmount(const std::string& resourceId, int amount, bool awardXp) {
  SetResourceAmount(resourceId, Sum(GetResourceAmount(resourceId), amount));
  const int xp = amount > 0 && awardXp ? AwardXpForClaiming(resourceId, amount) : 0;
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
  return xp;
}

// The inner call gets false for awardXp, because the XP is awarded below from the world position.
// Passing awardXp on would grant it twice.
int Economy::ModifyResourceAmount(const std::string& resourceId, int amount, bool awardXp, Vector3 fromWorldPos) {
  ModifyResourceAmount(resourceId, amount, false);
  return amount > 0 && awardXp ? AwardXpForClaiming(resourceId, amount, fromWorldPos) : 0;
}

// The points between a level and the next one.
static float bandWidth(int level) {
  // With thresholds of 100 for level 3 and 250 for level 4, level 3 has a band of 150.
  const auto& levels = ExperienceDatabase::Instance();
  return float(levels.GetXpThreshold(level + 1) - levels.GetXpThreshold(level));
}

// The XP depends on the level that introduced the resource, not on the player's current level.
// With a band of 150, a mapping of 0.5 percent and an amount of 3, the result is 150 * 0.015 =
// 2.25, which is rounded up to 3.
int Economy::GetXPForResource(const std::string& resourceId, int amount) const {
  const float percent = ResourceXPDatabase::Instance().GetMapping(resourceId);
  return toInt(std::ceil(bandWidth(GetResourceIntroducedAtLevel(resourceId)) * (percent * float(amount) / 100)));
}

int Economy::AwardXpForClaiming(const std::string& resourceClaimed, int amount) {
  const int xp = GetXPForResource(resourceClaimed, amount);
  CreditXp(xp);
  requestAutoSave();
  return xp;
}

// The XP is returned for the caller to report, but it is handed to the flying effect instead of
// being credited directly as in the overload without a position.
int Economy::AwardXpForClaiming(const std::string& resourceClaimed, int amount, Vector3 worldPos) {
  const int xp = GetXPForResource(resourceClaimed, amount);
  AwardXP(xp, worldPos);
  return xp;
}

void Economy::AwardXP(int amount) {
  requestAutoSave();
  CreditXp(amount);
}

// This overload does not call CreditXp. It passes the amount to the indicators along with the
// effect, so a caller must not credit the same XP as well.
void Economy::AwardXP(int amount, Vector3 worldPosition) {
  if (amount <= 0) return;
  Indicators::ShowFloatAwayText(worldPosition, writeAmount(amount), Indicators::eXP);
  Indicators::TriggerXPFlyToHUD(worldPosition, amount);
}

int Economy::AwardXpForBuilding(const Ref<Building>& building) {
  // Without a building, or without a data row for its target level, no XP is given.
  const EconomyLevelData* row = building ? building->GetEconomyDataBuildTargetLevel() : nullptr;
  if (!row) return 0;
  // The reward is a percentage of the band at the level that the building requires, so it does not
  // change with the player's own level.
  const int xp = toInt(std::ceil(row->m_XP / 100 * bandWidth(row->m_PreReqLevel)));
  // The XP is credited right here and the text below is only a display, unlike in AwardXP with a
  // position.
  CreditXp(xp);
  if (xp > 0) Indicators::ShowFloatAwayText(building, writeAmount(xp), Indicators::eXP);
  requestAutoSave();
  return xp;
}

void Economy::GiveQuestRewards(const QuestType& quest) {
  // All three rewards use the level at which the quest was created, so levelling up before
  // completing it does not change them.
  const int level = quest.CreatedAtLevel();
  m_Coins = Sum(m_Coins, quest.Data().CalculateRewardCoins(level));
  m_Premium = Sum(m_Premium, quest.Data().CalculateRewardPremium(level));
  const int xp = quest.Data().CalculateRewardXp(level);
  // The XP flies from the camp fire if there is one; otherwise it is credited directly.
  if (const CampFire* fire = CampFire::GetInstance())
    AwardXP(xp, fire->GetPosition());
  else
    AwardXP(xp);
  if (const auto& flames = CampFireVFX::s_CampFireVFX) flames->TriggerSmallBoostVFX();
  requestAutoSave();
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}

// Raises the stock to the target but never lowers it. With 5 in stock and a target of 8 it adds 3,
// without XP; with 10 in stock it does nothing.
void Economy::TopUpResource(const std::string& id, int target) {
  const int missing = target - GetResourceAmount(id);
  if (missing > 0) ModifyResourceAmount(id, missing, false);
}

void Economy::TopUpResources(const CraftingData& recipe) {
  for (const auto& ingredient : recipe.m_Ingredients)
    if (!ingredient.id.empty()) TopUpResource(ingredient.id, ingredient.quantity);
}

// The consumable is optional, while the water depends on how many people do the work.
void Economy::TopUpResources(const HarvestAction& action, int peopleAllocated) {
  if (!action.ConsumableId().empty()) TopUpResource(action.ConsumableId(), action.ConsumableAmount());
  TopUpResource(GameConfig::RESOURCE_ID_WATER, action.GetWaterRequired(peopleAllocated));
}

// ---- the store ----

int Economy::GetStoreCapacity() const {
  return GameCheats::IGNORE_STORE_LIMIT ? std::numeric_limits<int>::max() : m_StoreCapacity;
}

// Tools take no space in the store. With 30 wood, 20 stone and 5 axes that are listed as tools,
// the sum is 55 and the result is 50. The result is cached until m_StoreCountDirty is set again,
// so code that changes amounts must set that flag.
int Economy::GetStoreUsed() const {
  if (!m_StoreCountDirty) return m_StoreCount;
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  // The sum is 64 bits wide, so that several large stocks cannot overflow it before it is
  // converted to an int.
  int64_t used = 0;
  for (const auto& [id, amount] : m_Resources) used += amount;
  for (const std::string& tool : settings.GetToolsList()) used -= GetResourceAmount(tool);
  m_StoreCount = Sum(0, used);
  m_StoreCountDirty = false;
  return m_StoreCount;
}

static void recordClaim(const char* event, const std::string& item, int amount, const std::string& building,
                        Vector3 where, int xp = -1) {
  AnalyticsEvent claim(event);
  claim.SetParameter("itemName", item);
  claim.SetParameter("itemAmount", amount);
  // The default of -1 means that no XP applies, as for a failed collection. An XP of 0 is still
  // recorded.
  if (xp >= 0) claim.SetParameter("xpReward", xp);
  claim.SetParameter("buildingName", building);
  claim.SetParameter("xLocation", toInt(where.x));
  claim.SetParameter("yLocation", toInt(where.y));
  Analytics::Instance().RecordEvent(claim);
}

static void showStoreIsFull(const Ref<Building>& where) {
  Indicators::ShowFloatAwayText(where, phrase("StoreFull"), Indicators::eErrorMessage);
  StatsManager::Instance().OnWellBeingEvent(StatsManager::eStoreFullMessageSeen);
}

void Economy::CollectResourceFromPerson(PeopleManager::Person& person) {
  const int carried = person.GetCarryingResourceAmount();
  if (carried > 0) {
    // This is a copy, because the id is still needed for the event and the analytics after the
    // person's load has been cleared.
    const std::string id = person.GetCarryingResourceID();
    const Vector3 where = person.GetAICharacter() ? person.GetAICharacter()->GetObject().GetPosition() : Vector3(0);
    // This can be negative, because rewards may overfill the store. The check below therefore
    // treats everything up to 0 as full.
    const int free = GetStoreCapacity() - GetStoreUsed();
    if (free <= 0) {
      recordClaim("collectionFailed", id, carried, "store", where);
      showStoreIsFull(Store::GetInstance());
    } else {
      // Only what fits is taken. With 12 free and 20 carried, 12 go to the store and the person
      // keeps 8 for a later collection.
      const int taken = std::min(free, carried);
      // Only the part that was taken earns XP, so the rest earns its own when it is collected.
      const int xp = ModifyResourceAmount(id, taken, true, where);
      // One icon flies for each ten units begun, so 12 units show two icons and a single unit
      // still shows one.
      for (int icons = (taken + 9) / 10; icons > 0; icons--) Indicators::TriggerResourceFlyToStore(where, id);
      if (taken < carried)
        person.SetCarryingResource(id, carried - taken);
      else
        person.ClearCarryingResource();
      EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_HARVEST_COLLECTED, id);
      recordClaim("itemCollected", id, taken, "store", where, xp);
    }
  }
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}

void Economy::HarvestCraftingTask(CraftingBuilding& building) {
  // The result may be null when no task is complete; the other overload handles that.
  HarvestCraftingTask(building, building.GetFirstCompleteTask());
}

void Economy::HarvestCraftingTask(CraftingBuilding& building, const std::shared_ptr<CraftingTask>& finishedTask) {
  if (!finishedTask || !finishedTask->m_CraftingData || !finishedTask->IsWaitingToBeHarvested())
    return BuildMenu::RequestRefreshCanBeBuiltNotifications();
  building.SaveDataDirty();  // even if the task remains, because it was sped up or partly claimed
  const CraftingData& recipe = *finishedTask->m_CraftingData;
  const std::string& product = recipe.m_ProductId;
  const bool isTool = SettingsDatabase::Instance().IsItemATool(product);
  // Earlier partial claims are subtracted. With a reward of 10 and 4 already claimed, 6 remain.
  const int remaining = recipe.m_RewardAmount - finishedTask->m_AlreadyClaimed;
  const int free = GetStoreCapacity() - GetStoreUsed();
  // A full store does not stop tools, because GetStoreUsed does not count them.
  if (free <= 0 && !isTool) {
    recordClaim("collectionFailed", product, remaining, building.GetDatabaseID(), building.GetPosition());
    showStoreIsFull(&building);
  } else {
    // With 6 remaining and room for 2, only 2 are taken and the claimed count rises from 4 to 6.
    // The task stays in the building until the count reaches the full reward of 10.
    const int taken = isTool ? remaining : std::min(remaining, free);
    Indicators::ShowFloatAwayIcon(&building, product, taken);
    finishedTask->m_AlreadyClaimed += taken;
    if (finishedTask->m_AlreadyClaimed >= recipe.m_RewardAmount) building.FinishCrafting(finishedTask);
    StatsManager& stats = StatsManager::Instance();
    stats.AddToStat(StatsManager::StatID_ItemCrafted, float(taken), &building);
    stats.AddToCraftedStat(product, float(taken), &building);
    stats.OnWellBeingEvent(StatsManager::eCraftComplete);
    const int xp = ModifyResourceAmount(product, taken, true);
    recordClaim("itemCollected", product, taken, building.GetDatabaseID(), building.GetPosition(), xp);
  }
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}

// ---- spending ----

bool Economy::HasResources(std::string_view resource, int count) const { return GetResourceAmount(resource) >= count; }

// The number of free villagers comes from the world, so without a world nothing is affordable, not
// even an empty cost.
bool Economy::HasResources(const ResourceBundle& cost) const {
  GameWorld* world = GameWorld::GetInstance();
  if (!world || m_Coins < cost.m_Coins || m_Premium < cost.m_Premium ||
      world->GetPeopleManager().GetAvailablePeopleCount() < cost.m_People)
    return false;
  // Entries without an id are ignored here just as they are when paying, so they cannot block a
  // purchase.
  return std::all_of(cost.m_Resources.begin(), cost.m_Resources.end(), [this](const auto& entry) {
    return entry.first.empty() || HasResources(entry.first, entry.second);
  });
}

// A null row is logged and counts as not affordable.
bool Economy::HasResourcesToBuy(const EconomyLevelData* levelData, bool applyTiers) const {
  if (levelData) return HasResources(ResourceBundle(*levelData, applyTiers));
  Kiv::Debug::LogError("HasResourcesToBuy passed null!");
  return false;
}

// A request ends in one of three ways: it is paid and success runs, it fails and failure runs, or
// both callbacks go to the exchange popup. The people in the cost are only checked, not allocated,
// so that is left to the caller.
void Economy::SpendResources(std::shared_ptr<const ResourceBundle> cost, ResourceBundle::SpendResourcesDelegate success,
                             ResourceBundle::SpendResourcesDelegate failure) {
  GameWorld* world = GameWorld::GetInstance();
  if (!cost) {
    Kiv::Debug::LogError("HasResources passed null!");
    if (failure) failure();
  } else if (HasResources(*cost)) {
    // A negative price in a table must not give the player anything.
    SetCoins(m_Coins - std::max(0, cost->m_Coins));
    SetPremium(m_Premium - std::max(0, cost->m_Premium));
    for (const auto& [id, amount] : cost->m_Resources)
      if (!id.empty()) ModifyResourceAmount(id, -std::max(0, amount), false);
    requestAutoSave();
    // Runs after the payment, so the callback already sees the reduced amounts.
    if (success) success();
  } else if (world && world->GetPeopleManager().GetAvailablePeopleCount() >= cost->m_People) {
    // The exchange is offered only when enough villagers are free, since a lack of people leads to
    // the notice below instead.
    PayWithPremium(std::move(cost), std::move(success), std::move(failure));
  } else {
    queueNotice("ResourceExchange_Title", "NotEnoughAvailablePeople");
    if (failure) failure();
  }
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}

void Economy::PayWithPremium(std::shared_ptr<const ResourceBundle> cost, ResourceBundle::SpendResourcesDelegate success,
                             ResourceBundle::SpendResourcesDelegate failure) {
  MenuRoot* menus = MenuRoot::Instance();
  // SetData is static, so calling it while the popup is open could replace the request that the
  // player is looking at.
  if (menus && menus->GetMenuLayer(Popup::Exchange) && !isPopupShown(Popup::Exchange)) {
    // The failure callback is copied while the other arguments are moved, because it is still
    // needed below if the popup does not open.
    MenuLayerExchangePopup::SetData(std::move(cost), std::move(success), failure);
    if (showPopup(Popup::Exchange)) return;
  }
  if (failure) failure();  // the popup cannot be shown, and the caller needs an answer
}

// Nothing is paid here. The callbacks go to the popup, which is queued rather than shown at once.
void Economy::SpeedUpTask(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
                          const std::string& messageLocTag) {
  if (MenuRoot* menus = MenuRoot::Instance(); menus && menus->GetMenuLayer(Popup::SpeedUp)) {
    MenuLayerSpeedUpPopup::SetData(std::move(callback), std::move(timeLeftUpdate), messageLocTag);
    menus->QueuePopup(Popup::SpeedUp);
  }
  BuildMenu::RequestRefreshCanBeBuiltNotifications();
}
