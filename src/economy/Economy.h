#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/Singleton.h"
#include "economy/ResourceBundle.h"
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "screens/popups/SpeedUpCallbacks.h"

class Building;
class CraftingBuilding;
class CraftingTask;
class HarvestAction;
class Json;
class Person;
class QuestType;
class SVGImage;
class Texture;
struct IAPProductData;
struct OfferData;

// The player's wallet, stock and level, with all operations that pay or award something.
//
// Coins, pearls, experience and stock never become negative and never overflow. Every award and every payment requests
// an autosave.
class Economy : public Singleton<Economy> {
 public:
  // Where the player can get a resource.
  struct ResourceSource {
    std::string m_CraftAtBuilding, m_HarvestFromBuilding, m_ScavengeFromBuilding;  // "" for none
    std::vector<int> m_LevelUpRewardAt;
  };

  // ---- wallet ----
  int Coins() const { return m_Coins; }
  void SetCoins(int value);
  int Premium() const { return m_Premium; }
  void SetPremium(int value);

  // ---- experience ----
  int Xp() const { return m_Xp; }
  void SetXp(int value);
  float XpLevel() const { return m_XpLevel; }  // 3.25: a quarter of the way from level 3 to level 4
  int XpLevelTruncated() const { return int(m_XpLevel); }
  int XpToNextLevel() const { return m_XpToNextLevel; }
  int XpForNextLevel() const;
  int XpForPreviousLevel() const;
  int GetXpForLevel(int level) const;
  int MaxCampfireQuests() const;
  void RefreshXpLevel();  // pays the reward of a new level
  bool IsLevelUpScreenDue() const { return m_UnseenLevelReward.has_value(); }
  void OnLevelUpShown() { m_UnseenLevelReward.reset(); }

  // ---- stock ----
  int GetResourceAmount(std::string_view resourceId) const;
  void SetResourceAmount(const std::string& resourceId, int value);
  const OrderedMap<int>& GetAllResources() const { return m_Resources; }
  int GetWater() const;
  int GetStoreCapacity() const;
  int GetStoreUsed() const;  // tools take no space
  bool IsStoreFull() const { return GetStoreUsed() >= GetStoreCapacity(); }
  void RefreshStoreCapacity();

  // ---- rewards ----
  void AwardResources(const ResourceBundle& reward, bool awardXp);
  int ModifyResourceAmount(const std::string& resourceId, int amount, bool awardXp);
  // The experience rises from a position in the world. It is credited when it arrives at the HUD.
  int ModifyResourceAmount(const std::string& resourceId, int amount, bool awardXp, Vector3 fromWorldPos);
  int GetXPForResource(const std::string& resourceId, int amount) const;
  int AwardXpForClaiming(const std::string& resourceClaimed, int amount);
  int AwardXpForClaiming(const std::string& resourceClaimed, int amount, Vector3 worldPos);
  void AwardXP(int amount);
  void AwardXP(int amount, Vector3 worldPosition);
  int AwardXpForBuilding(const Ref<Building>& building);
  void GiveQuestRewards(const QuestType& quest);
  void TopUpResource(const std::string& id, int target);
  void TopUpResources(const CraftingData& recipe);
  void TopUpResources(const HarvestAction& action, int peopleAllocated);
  int UnclaimedPeopleRewards() const { return m_UnclaimedPeopleRewards; }
  void SetUnclaimedPeopleRewards(int value);

  // ---- claims ----
  // Moves a villager's load into the store, as far as it fits.
  void CollectResourceFromPerson(Person& person);
  void HarvestCraftingTask(CraftingBuilding& building);
  void HarvestCraftingTask(CraftingBuilding& building, const std::shared_ptr<CraftingTask>& finishedTask);

  // ---- spending ----
  bool HasResources(const ResourceBundle& cost) const;
  bool HasResources(std::string_view resource, int count) const;
  bool HasResourcesToBuy(const EconomyLevelData* levelData, bool applyTiers) const;
  // Pays the cost. If something is missing, offers to pay for it with pearls; if villagers are missing, says so. Calls
  // exactly one of the callbacks, either at once or after the player has answered.
  void SpendResources(std::shared_ptr<const ResourceBundle> cost, ResourceBundle::SpendResourcesDelegate success = {},
                      ResourceBundle::SpendResourcesDelegate failure = {});
  void PayWithPremium(std::shared_ptr<const ResourceBundle> cost, ResourceBundle::SpendResourcesDelegate success,
                      ResourceBundle::SpendResourcesDelegate failure);
  void SpeedUpTask(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
                   const std::string& messageLocTag);

  // ---- purchases and offers ----
  void SetExtraIAPPercentFree(const std::string& productId, int percent);
  bool AwardPurchase(const IAPProductData* purchase);  // false when the village could not be saved with it
  void AwardCrate(std::shared_ptr<ResourceBundle> contents);
  void ProcessUnclaimedPurchases();
  void OnUnclaimedPurcahseCollected();
  void ProcessOffers();
  void AdvanceOffers();
  const OfferData* GetCurrentOffers() const;
  int GetSecondsLeftOffers() const;
  int GetGameDayOffersEnd() const { return m_GameDayCurrentOfferEnds; }

  // ---- pearl prices of time and resources, and unlock levels ----
  int CoinsToPremium(int coins) const;
  int ConvertTimeToPremium(int seconds) const;
  int ConvertTimeToXP(int seconds) const;
  float GetTimeEstimateToCraftResource(const std::string& resourceId) const;
  int GetPremiumCostForResource(const std::string& resourceId, int amount) const;
  int GetResourceIntroducedAtLevel(const std::string& resourceId) const;  // -1: never
  int GetResourceShowAtLevel(const std::string& resourceId) const;
  int GetToolIntroducedAtShedLevel(const std::string& toolId) const;

  // ---- resources and their sources ----
  void CalculateResourceStatistics();
  void TagResourceSource(const std::string& resource, const std::string& craftAt, const std::string& harvestAt,
                         const std::string& scavenge, int levelUpReward);
  const ResourceSource* GetResourceSource(std::string_view resourceId) const;
  const std::vector<std::string>& GetAllResourceIDs() const { return m_AllResourceIDs; }

  // ---- icons ----
  std::string GetResourceIconPath(const std::string& resourceId) const;
  std::shared_ptr<Texture> GetResourceIcon(const std::string& resourceId);
  void SetResourceIcon(SVGImage& image, const std::string& resourceId);
  std::string GetHUDresourceIconPath(const std::string& resourceId);
  void SetHUDResourceIcon(SVGImage& image, const std::string& resourceId);

  // ---- prize wheel ----
  int CasinoSpins() const { return m_CasinoSpinsAvailable; }
  void SetCasinoSpins(int value);
  int CasinoSpinPremiumPrice() const { return m_CasinoSpinPremiumPrice; }
  void SetCasinoSpinPremiumPrice(int value);
  int GameDayLastCasinoSpin() const { return m_GameDayLastCasinoSpin; }
  void SetGameDayLastCasinoSpin(int value) { m_GameDayLastCasinoSpin = value; }
  int64_t GameTimeLastCasinoSpinAdvert() const { return m_GameTimeLastCasinoSpinAdvert; }
  void SetGameTimeLastCasinoSpinAdvert(int64_t value) { m_GameTimeLastCasinoSpinAdvert = value; }
  int TotalCasinoHighValuePrizesWon() const { return m_TotalCasinoHighValuePrizesWon; }
  void SetTotalCasinoHighValuePrizesWon(int value) { m_TotalCasinoHighValuePrizesWon = value; }
  int TotalCasinoSpinsUsed() const { return m_TotalCasinoSpinsUsed; }
  void SetTotalCasinoSpinsUsed(int value) { m_TotalCasinoSpinsUsed = value; }
  bool CasinoIsLowValueMode() const { return m_CasinoIsLowValueMode; }
  void SetCasinoIsLowValueMode(bool value) { m_CasinoIsLowValueMode = value; }

  void ResetEconomy();  // a new game
  void Process();       // once a frame in a loaded world
  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
  void CreateDebugEntries();

 private:
  friend class Singleton<Economy>;
  Economy();
  static int Sum(int owned, int64_t amount);
  void CreditXp(int amount);
  void RewardLevelUp(int level);
  void RequestLevelUpScreen();
  void LoadXp(const Json& token);
  void RestoreTools();
  float EstimateWork(const std::string& resourceId, std::vector<std::string>& path) const;
  void AddResourceId(const std::string& id);
  void FindHarvestedResources();
  void FindCraftedResources();
  void FindToolsAndConsumables();
  void FindRewardedResources();

  int m_UnclaimedPeopleRewards = 0;
  int m_Premium = 0, m_Coins = 0;
  int m_StoreCapacity = 10;
  mutable int m_StoreCount = 0;
  mutable bool m_StoreCountDirty = false;
  bool m_CasinoIsLowValueMode = true;
  int m_CasinoSpinsAvailable = 1, m_CasinoSpinPremiumPrice = 1;
  int m_GameDayLastCasinoSpin = -1;
  int64_t m_GameTimeLastCasinoSpinAdvert = -1;
  int m_TotalCasinoHighValuePrizesWon = 0, m_TotalCasinoSpinsUsed = 0;
  OrderedMap<int> m_Resources;
  std::unordered_map<std::string, float> m_ResourceTimeCosts;  // seconds of work a unit
  std::vector<std::string> m_AllResourceIDs;
  std::unordered_map<std::string, int> m_ResourceIntroducedAtLevel;
  OrderedMap<ResourceSource> m_ResourceResourceSources;
  std::shared_ptr<Texture> m_MissingResourceIcon;
  int m_Xp = 0, m_XpToNextLevel = 0;
  float m_XpLevel = 1;
  int m_CurrentOfferIndex = -1;
  int m_GameDayCurrentOfferStarts = -1, m_GameDayCurrentOfferEnds = -1, m_GameDayLastOfferRefresh = -1;
  std::unordered_map<std::string, std::string> m_ValidHUDIconPaths;
  std::vector<std::shared_ptr<ResourceBundle>> m_UnclaimedIAPCrates;  // oldest first
  OrderedMap<int> m_ExtraIAPPercentFree;                              // for the next purchase of a product only
  bool m_XPLevelDirty = false;
  // What a new level has paid, until the level-up screen presents it. It is saved, because the game may close before.
  std::optional<ResourceBundle> m_UnseenLevelReward;
};
