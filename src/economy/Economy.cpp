// The wallet, the stock and the player's level.
#include "economy/Economy.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/EconomyDatabase.h"
#include "economy/OwedReward.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "economy/TechTree.h"
#include "engine/files/Json.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "quests/QuestManager.h"
#include "quests/StoryDatabase.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerParticles.h"

Economy::Economy() {
  GameConfig::s_MaxActiveQuests = [] { return Instance().MaxCampfireQuests(); };
  RefreshXpLevel();
  ResetEconomy();
}

// Adds two amounts. The result is clamped to the range from zero to the largest int.
int Economy::Sum(int owned, int64_t amount) { return toInt(double(std::max<int64_t>(0, owned + amount))); }

void Economy::SetCoins(int value) { m_Coins = std::max(0, value); }
void Economy::SetPremium(int value) { m_Premium = std::max(0, value); }
void Economy::SetUnclaimedPeopleRewards(int value) { m_UnclaimedPeopleRewards = std::max(0, value); }
void Economy::SetCasinoSpins(int value) { m_CasinoSpinsAvailable = std::max(0, value); }
void Economy::SetCasinoSpinPremiumPrice(int value) { m_CasinoSpinPremiumPrice = std::max(0, value); }

// ---- experience ----

int Economy::GetXpForLevel(int level) const { return ExperienceDatabase::Instance().GetXpThreshold(level); }
int Economy::XpForNextLevel() const { return GetXpForLevel(XpLevelTruncated() + 1); }
int Economy::XpForPreviousLevel() const { return XpLevelTruncated() <= 0 ? 0 : GetXpForLevel(XpLevelTruncated()); }

int Economy::MaxCampfireQuests() const {
  return std::min(15, ExperienceDatabase::Instance().GetMaxQuests(XpLevelTruncated()));
}

void Economy::SetXp(int value) {
  // RefreshXpLevel only searches upwards, so after a loss it must start from level 1 again.
  if (value < m_Xp) m_XpLevel = 1;
  m_Xp = std::max(0, value);
  RefreshXpLevel();
}

void Economy::CreditXp(int amount) {
  // A loss would restart the level search, which pays the reward of the current level again.
  if (amount > 0) SetXp(Sum(m_Xp, amount));
}

static int lastListedLevel() { return std::max(1, ExperienceDatabase::Instance().GetLevelCount()); }

void Economy::RefreshXpLevel() {
  if (const MenuRoot* menus = MenuRoot::Instance(); menus && menus->IsPopupShown()) {
    m_XPLevelDirty = true;  // wait until the popup no longer hides the level-up screen
    return;
  }
  const int before = XpLevelTruncated();
  const int lastLevel = lastListedLevel();
  if (before > lastLevel) return;  // until the whole table is back, the player keeps the level
  int level = before;
  while (level < lastLevel && m_Xp >= GetXpForLevel(level + 1)) level++;

  m_XpLevel = float(level);
  m_XpToNextLevel = 0;
  if (level < lastLevel) {
    const int from = GetXpForLevel(level), to = GetXpForLevel(level + 1);
    m_XpToNextLevel = to - m_Xp;
    // Rounding must not turn the last points before a level into that level.
    const float share = to > from ? float(m_Xp - from) / float(to - from) : 0;
    m_XpLevel = std::min(float(level) + std::max(share, 0.f), std::nextafter(float(level + 1), 0.f));
  }
  m_XPLevelDirty = false;
  const GameWorld* world = GameWorld::GetInstance();
  if (level > before && world && world->IsFullyLoaded()) RewardLevelUp(level);
}

void Economy::RewardLevelUp(int level) {
  ResourceBundle reward = *ExperienceDatabase::Instance().GetReward(level);  // a copy, since it may be changed below
  if (reward.m_People >= 1 &&
      GameWorld::GetInstance()->GetPeopleManager().GetPopulationCount() >= GameConfig::POPULATION_CAP) {
    reward.m_Premium = Sum(reward.m_Premium, 5);
    reward.m_People = 0;
  }
  AwardResources(reward, false);
  m_UnseenLevelReward = std::move(reward);
  StoryDatabase::Instance().OnLevelUp(level);
  RequestLevelUpScreen();
  QuestManager::Instance().RefreshQuests();
  if (level >= SettingsDatabase::Instance().GetIntSetting("RATE_APP_MIN_XP_LEVEL"))
    PlayerProfile::Instance().RequestRateApp();
}

// The tap that earned the level often opens a panel as well, and only the last page request of a frame counts. The
// request is therefore repeated until the level-up screen is entered.
void Economy::RequestLevelUpScreen() {
  const GameWorld* world = GameWorld::GetInstance();
  const MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  const bool wouldBeHidden =
      isPopupShown() || (spotlight && spotlight->IsLetterboxVisible()) || (loadScreen && !loadScreen->IsFullyHidden());
  if (wouldBeHidden || (world && world->GetDraggingBuilding())) return;
  MenuLayerHUDLevelUp::SetRewards(*m_UnseenLevelReward);
  startPage(Page::LevelUp);
}

// ---- stock ----

int Economy::GetWater() const { return GetResourceAmount(GameConfig::RESOURCE_ID_WATER); }

int Economy::GetResourceAmount(std::string_view resourceId) const {
  const int* amount = m_Resources.Find(resourceId);
  return amount ? *amount : 0;
}

void Economy::SetResourceAmount(const std::string& resourceId, int value) {
  m_StoreCountDirty = true;
  m_Resources[resourceId] = value;
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
}

void Economy::RefreshStoreCapacity() {
  const TechTree& techs = TechTree::Instance();
  const int level = techs.GetBuildingPeakLevel("Store");
  const bool stands = techs.GetBuildingCount("Store") > 0 && level > 0;
  const auto* row = stands ? EconomyDatabase::Instance().GetEntry("Store", level) : nullptr;
  m_StoreCapacity =
      Sum(row ? row->m_StorageSpace : 0, SettingsDatabase::Instance().GetIntSetting("STORAGE_BASE_AMOUNT"));
}

// ---- new game, frame, saving ----

void Economy::ResetEconomy() {
  m_Resources.Clear();
  for (const std::string& id : m_AllResourceIDs) m_Resources[id] = 0;
  SetXp(0);
  const auto start = SettingsDatabase::Instance().GetStartingBundle();
  SetCoins(start->m_Coins);
  SetPremium(start->m_Premium);
  for (const auto& [id, amount] : start->m_Resources) m_Resources[id] = amount;
  m_StoreCountDirty = true;
  m_CasinoSpinsAvailable = 1;
  m_UnseenLevelReward.reset();
  m_UnclaimedPeopleRewards = 0;
  OwedReward::ForgetAll();
  RefreshStoreCapacity();
  RefreshXpLevel();
}

void Economy::Process() {
  OwedReward::PayAbandoned();
  if (m_XPLevelDirty) RefreshXpLevel();
  if (m_UnseenLevelReward) RequestLevelUpScreen();
  ProcessOffers();
}

void Economy::Serialize(Json& object) const {
  // Include the rewards that are still flying to their counters.
  const MenuLayerParticles* flying = MenuLayerParticles::GetInstance();
  object.Set("Premium", Sum(m_Premium, flying ? flying->GetPendingPremium() : 0));
  object.Set("Coins", Sum(m_Coins, flying ? flying->GetPendingCoins() : 0));
  object.Set("StoreCap", m_StoreCapacity);
  const int flyingXp = MenuLayerHUDProgressIndicators::GetXPInFlight();
  object.Set("XP", Sum(m_Xp, flyingXp));
  object.Set("XPLvl", m_XpLevel);
  // The level table may have arrived cut. What was earned at its end then counts when the whole table is back.
  const bool isAtEnd = XpLevelTruncated() >= lastListedLevel();
  if (m_XPLevelDirty || flyingXp > 0 || isAtEnd) object.Set("XPLevelDirty", true);
  if (m_UnseenLevelReward) {
    Json reward = Json::Object();
    m_UnseenLevelReward->Serialize(reward);
    object.Set("UnseenLevelReward", std::move(reward));
  }
  object.Set("UnclaimedPeopleRewards", m_UnclaimedPeopleRewards);
  object.Set("CasinoSpins", m_CasinoSpinsAvailable);
  object.Set("CasinoSpinPremiumPrice", m_CasinoSpinPremiumPrice);
  object.Set("GameDayLastCasinoSpin", m_GameDayLastCasinoSpin);
  object.Set("GameTimeLastCasinoSpinAdvert", m_GameTimeLastCasinoSpinAdvert);
  object.Set("TotalCasinoHighValuePrizesWon", m_TotalCasinoHighValuePrizesWon);
  object.Set("TotalCasinoSpinsUsed", m_TotalCasinoSpinsUsed);
  object.Set("CasinoIsLowValueMode", m_CasinoIsLowValueMode);
  object.Set("m_CurrentOfferIndex", m_CurrentOfferIndex);
  object.Set("m_GameDayCurrentOfferStarts", m_GameDayCurrentOfferStarts);
  object.Set("m_GameDayCurrentOfferEnds", m_GameDayCurrentOfferEnds);

  Json ids = Json::Array(), counts = Json::Array(), crates = Json::Array();
  for (const auto& [id, amount] : m_Resources) {
    ids.Add(id);
    counts.Add(amount);
  }
  for (const auto& crate : m_UnclaimedIAPCrates) {
    Json record = Json::Object();
    crate->Serialize(record);
    crates.Add(std::move(record));
  }
  object.Set(SaveGameFormat::GetOptimisedID("ResourceIDs"), std::move(ids));
  object.Set(SaveGameFormat::GetOptimisedID("ResourceCount"), std::move(counts));
  object.Set("UnclaimedCrates", std::move(crates));
  Json offers = Json::Object();
  for (const auto& [productId, percent] : m_ExtraIAPPercentFree)
    if (percent > 0) offers.Set(productId, percent);
  object.Set("ExtraIAPPercentFree", std::move(offers));
  if (Json owed = OwedReward::SerializeAll(); owed.Size() > 0) object.Set("OwedRewards", std::move(owed));
}

void Economy::DeSerialize(const Json& token) {
  SetPremium(token["Premium"].AsInt(m_Premium));
  SetCoins(token["Coins"].AsInt(m_Coins));
  m_StoreCapacity = token["StoreCap"].AsInt(m_StoreCapacity);
  constexpr int kMaxPeople = 1000;  // limits the effect of a damaged save
  SetUnclaimedPeopleRewards(std::min(token["UnclaimedPeopleRewards"].AsInt(m_UnclaimedPeopleRewards), kMaxPeople));
  SetCasinoSpins(token["CasinoSpins"].AsInt(m_CasinoSpinsAvailable));
  SetCasinoSpinPremiumPrice(token["CasinoSpinPremiumPrice"].AsInt(m_CasinoSpinPremiumPrice));
  m_GameDayLastCasinoSpin = token["GameDayLastCasinoSpin"].AsInt(m_GameDayLastCasinoSpin);
  m_GameTimeLastCasinoSpinAdvert =
      std::max<int64_t>(token["GameTimeLastCasinoSpinAdvert"].AsInt64(m_GameTimeLastCasinoSpinAdvert), -1);
  m_TotalCasinoHighValuePrizesWon = token["TotalCasinoHighValuePrizesWon"].AsInt(m_TotalCasinoHighValuePrizesWon);
  m_TotalCasinoSpinsUsed = token["TotalCasinoSpinsUsed"].AsInt(m_TotalCasinoSpinsUsed);
  m_CasinoIsLowValueMode = token["CasinoIsLowValueMode"].AsBool(m_CasinoIsLowValueMode);
  m_CurrentOfferIndex = token["m_CurrentOfferIndex"].AsInt(m_CurrentOfferIndex);
  m_GameDayCurrentOfferStarts = token["m_GameDayCurrentOfferStarts"].AsInt(m_GameDayCurrentOfferStarts);
  m_GameDayCurrentOfferEnds = token["m_GameDayCurrentOfferEnds"].AsInt(m_GameDayCurrentOfferEnds);

  LoadXp(token);
  const Json &ids = SaveGameFormat::GetProperty(token, "ResourceIDs"),
             &counts = SaveGameFormat::GetProperty(token, "ResourceCount");
  for (size_t i = 0; i < std::min(ids.Size(), counts.Size()); i++)
    if (const std::string id = ids[i].AsText(); !id.empty()) m_Resources[id] = std::max(0, counts[i].AsInt());
  m_StoreCountDirty = true;

  // Built-in worlds lack these two keys. The player then keeps what was paid for.
  if (const Json& offers = token["ExtraIAPPercentFree"]; offers.IsObject()) {
    m_ExtraIAPPercentFree.Clear();
    for (const auto& [productId, percent] : offers.Members())
      m_ExtraIAPPercentFree[productId.AsText()] = std::max(0, percent.AsInt());
  }
  if (const Json& crates = token["UnclaimedCrates"]; crates.IsArray()) {
    m_UnclaimedIAPCrates.clear();
    for (const auto& [name, record] : crates.Members()) {
      m_UnclaimedIAPCrates.push_back(std::make_shared<ResourceBundle>());
      m_UnclaimedIAPCrates.back()->DeSerialize(record);
    }
  }
  OwedReward::DeSerializeAll(token["OwedRewards"]);
  m_UnseenLevelReward.reset();
  if (const Json& reward = token["UnseenLevelReward"]; reward.IsObject())
    m_UnseenLevelReward.emplace().DeSerialize(reward);
  RestoreTools();
}

void Economy::LoadXp(const Json& token) {
  const Json &xp = token["XP"], &savedLevel = token["XPLvl"];
  if (xp.IsMissing() || savedLevel.IsMissing()) {
    SetXp(0);
    return;
  }
  // A level above the table's last one is kept, because the content server may have sent only a part of the table. An
  // absurd one comes from a damaged save.
  constexpr float kHighestLevel = 1000;
  const int lastLevel = lastListedLevel();
  const float saved = savedLevel.AsFloat(1);
  m_Xp = std::max(0, xp.AsInt());
  m_XpLevel = saved > kHighestLevel ? float(lastLevel) : std::max(saved, 1.f);
  // The saved level is too low if a popup delayed the level-up or experience was in flight. The first frame then raises
  // it and pays the reward.
  m_XPLevelDirty = token["XPLevelDirty"].AsBool();
  // If the level table has changed since the save, the player keeps the level and its fraction, not the points.
  const int level = XpLevelTruncated(), from = GetXpForLevel(level), to = GetXpForLevel(level + 1);
  const bool isTop = level >= lastLevel;
  if (m_Xp < from || (m_Xp > to && !isTop && !m_XPLevelDirty))
    m_Xp = Sum(from, toInt((m_XpLevel - std::floor(m_XpLevel)) * float(to - from)));
  if (!m_XPLevelDirty) RefreshXpLevel();
}

// Replaces missing tools that were rewards of earlier levels.
void Economy::RestoreTools() {
  for (int level = 1; level <= XpLevelTruncated(); level++) {
    const auto reward = ExperienceDatabase::Instance().GetReward(level);
    for (const auto& [id, amount] : reward->m_Resources)
      if (SettingsDatabase::Instance().IsItemATool(id) && GetResourceAmount(id) <= 0) SetResourceAmount(id, 1);
  }
}

// ---- for developers ----

void Economy::CreateDebugEntries() {
  auto& menu = Kiv::DebugMenu::Instance();
  const auto add = [&](const char* path, const char* title, std::function<void()> act) {
    menu.AddDebugMenuItem(path, title, std::move(act));
  };
  const auto fivePercent = [this] { return toInt(0.05 * (XpForNextLevel() - XpForPreviousLevel())); };

  add("ECONOMY", "Reset Economy & Inventory", [this] { ResetEconomy(); });
  add("ECONOMY", "Clear Inventory", [this] {
    m_Resources.Clear();
    for (const std::string& id : m_AllResourceIDs) SetResourceAmount(id, 0);
  });
  add("ECONOMY", "Give all tools", [this] {
    for (const std::string& id : SettingsDatabase::Instance().GetToolsList()) SetResourceAmount(id, 1);
  });
  add("ECONOMY/CURRENCY", "Coins = 0", [this] { SetCoins(0); });
  add("ECONOMY/CURRENCY", "Coins + 100", [this] { SetCoins(Sum(m_Coins, 100)); });
  add("ECONOMY/CURRENCY", "Coins - 100", [this] { SetCoins(Sum(m_Coins, -100)); });
  add("ECONOMY/CURRENCY", "Premium = 0", [this] { SetPremium(0); });
  add("ECONOMY/CURRENCY", "Premium + 1000", [this] { SetPremium(Sum(m_Premium, 1000)); });
  add("ECONOMY/CURRENCY", "Premium - 1000", [this] { SetPremium(Sum(m_Premium, -1000)); });
  add("ECONOMY/XP", "XP_Level + 1", [this] { SetXp(XpForNextLevel()); });
  add("ECONOMY/XP", "XP_Level - 1", [this] { SetXp(GetXpForLevel(XpLevelTruncated() - 1)); });
  add("ECONOMY/XP", "XP + 5%", [this, fivePercent] { SetXp(Sum(m_Xp, fivePercent())); });
  add("ECONOMY/XP", "XP - 5%", [this, fivePercent] { SetXp(Sum(m_Xp, -fivePercent())); });
  add("ECONOMY/XP", "XP_Level = 50", [this] { SetXp(GetXpForLevel(50)); });
  for (const std::string& id : std::set<std::string>(m_AllResourceIDs.begin(), m_AllResourceIDs.end())) {
    const char letter = id.empty() ? '?' : char(std::toupper(static_cast<unsigned char>(id[0])));
    menu.AddDebugMenuItem(std::string("ECONOMY/INVENTORY/") + letter, id + " + 2",
                          [this, id] { ModifyResourceAmount(id, 2, false); });
  }
}
