#include <limits>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/config/GameCheats.h"
#include "economy/Economy.h"
#include "economy/EconomyFixture.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"
#include "services/purchases/IAPProductData.h"
#include "villagers/jobs/ScavengeDatabase.h"

namespace {

constexpr int kMost = std::numeric_limits<int>::max();

class EconomyTest : public EconomyFixture {
 protected:
  void SetUp() override {
    EconomyFixture::SetUp();
    m_hut->m_Coins = 50;
    m_hut->m_People = 2;
    m_hut->SetResource("Coral", 3);
  }
  // Returns "paid", "refused", or "asked" if the player must answer first.
  std::string Buy(const std::shared_ptr<ResourceBundle>& price) {
    std::string answer;
    Wallet().SpendResources(price, [&] { answer += "paid"; }, [&] { answer += "refused"; });
    return answer.empty() ? "asked" : answer;
  }
  static void Purchase(const char* product, int pearls) {
    IAPProductData bought;
    bought.m_ProductId = product;
    bought.m_PremiumReward = pearls;
    Wallet().AwardPurchase(&bought);
  }
  static size_t CratesWaiting() { return Saved()["UnclaimedCrates"].Size(); }

  std::shared_ptr<ResourceBundle> m_hut = std::make_shared<ResourceBundle>();
};

// ---- paying ----

TEST_F(EconomyTest, PayingTakesMoneyAndResourcesButNoVillagers) {
  Wallet().SetCoins(60);
  Wallet().SetResourceAmount("Coral", 4);
  EXPECT_EQ(Buy(m_hut), "paid");
  EXPECT_EQ(Wallet().Coins(), 10);
  EXPECT_EQ(Wallet().GetResourceAmount("Coral"), 1);
  EXPECT_EQ(Villagers().GetAvailablePeopleCount(), 5);

  EXPECT_EQ(Buy(m_hut), "refused") << "without an interface the player cannot be asked";
  EXPECT_EQ(Wallet().Coins(), 10);
}

TEST_F(EconomyTest, PearlsReplaceMissingResourcesButNotVillagers) {
  OpenMenus();
  Wallet().SetCoins(60);
  EXPECT_EQ(Buy(m_hut), "asked");
  EXPECT_TRUE(MenuRoot::Instance()->IsPopupShown("MenuLayerExchangePopup"));
  EXPECT_EQ(Wallet().Coins(), 60) << "nothing is paid before the player agrees";

  for (size_t i = 0; i < 4; i++) People()[i]->SetCarryingResource("Coral", 1);
  EXPECT_EQ(Buy(m_hut), "refused");
}

TEST_F(EconomyTest, ANegativePriceGivesNothing) {
  const auto gift = std::make_shared<ResourceBundle>("Coral", -5);
  gift->m_Coins = gift->m_Premium = -100;
  EXPECT_EQ(Buy(gift), "paid");
  EXPECT_EQ(Wallet().Coins(), 0);
  EXPECT_EQ(Wallet().Premium(), 0);
  EXPECT_EQ(Wallet().GetResourceAmount("Coral"), 0);
}

TEST_F(EconomyTest, AmountsDoNotOverflow) {
  ResourceBundle riches("Coral", kMost);
  riches.m_Coins = riches.m_Premium = riches.m_People = kMost;
  for (int i = 0; i < 2; i++) Wallet().AwardResources(riches, false);
  Wallet().SetResourceAmount("Pebble", kMost);
  EXPECT_EQ(Wallet().Coins(), kMost);
  EXPECT_EQ(Wallet().Premium(), kMost);
  EXPECT_EQ(Wallet().GetResourceAmount("Coral"), kMost);
  EXPECT_EQ(Wallet().UnclaimedPeopleRewards(), kMost);
  EXPECT_EQ(Wallet().GetStoreUsed(), kMost);
  EXPECT_TRUE(Wallet().IsStoreFull());
  Wallet().SetUnclaimedPeopleRewards(0);

  SettingsDatabase::Instance().SetSetting("SECOND_TO_PREMIUM", "9");
  EXPECT_EQ(Wallet().ConvertTimeToPremium(kMost), kMost);
  EXPECT_EQ(Wallet().GetPremiumCostForResource("Coral", kMost), kMost);
}

// ---- levels ----

TEST_F(EconomyTest, ALevelRewardIsPaidOnceDespiteARestart) {
  Wallet().AwardXP(310);
  EXPECT_FLOAT_EQ(Wallet().XpLevel(), 4 + 10 / 300.f);
  EXPECT_EQ(Wallet().XpToNextLevel(), 290);
  EXPECT_EQ(Wallet().Premium(), 10);
  EXPECT_EQ(Wallet().Coins(), 0) << "only the last of the new levels gives a reward";
  EXPECT_EQ(Wallet().UnclaimedPeopleRewards(), 2);
  Step();
  EXPECT_EQ(Villagers().GetPopulationCount(), 7);

  SaveAndReload();
  Wallet().AwardXP(1);
  EXPECT_EQ(Wallet().Xp(), 311);
  EXPECT_EQ(Wallet().Premium(), 10);
  EXPECT_EQ(Villagers().GetPopulationCount(), 7);

  Wallet().AwardXP(-300);
  EXPECT_EQ(Wallet().Xp(), 311) << "a negative award changes nothing";
}

TEST_F(EconomyTest, AFullCampGetsPearlsInsteadOfVillagers) {
  Villagers().CreatePeople(30, false);
  Wallet().AwardXP(300);
  EXPECT_EQ(Wallet().Premium(), 15);
  EXPECT_EQ(Wallet().UnclaimedPeopleRewards(), 0);
  EXPECT_EQ(ExperienceDatabase::Instance().GetReward(4)->m_People, 2) << "the table must not change";
}

TEST_F(EconomyTest, ALevelUpDelayedByAPopupSurvivesARestart) {
  OpenMenus();
  ASSERT_TRUE(MenuRoot::Instance()->ShowPopup("Question"));
  Wallet().AwardXP(60);
  Step();
  EXPECT_EQ(Wallet().XpLevelTruncated(), 1);

  MenuRoot::Instance()->RemovePopup();
  const Json saved = Saved();
  ASSERT_TRUE(StepUntil([] { return MenuRoot::Instance()->GetCurrentMenuName() == "LevelUp"; }, 5));
  EXPECT_EQ(Wallet().XpLevelTruncated(), 2);
  EXPECT_EQ(Wallet().Coins(), 20);

  Wallet().DeSerialize(saved);  // as if the game had been killed before the level-up
  EXPECT_EQ(Wallet().Coins(), 0);
  Step(2);
  EXPECT_EQ(Wallet().Xp(), 60);
  EXPECT_EQ(Wallet().XpLevelTruncated(), 2);
  EXPECT_EQ(Wallet().Coins(), 20);
}

TEST_F(EconomyTest, TheLastLevelIsNeverExceeded) {
  Wallet().SetXp(100000599);  // one point short of the next level, which a float cannot represent
  EXPECT_EQ(Wallet().XpLevelTruncated(), 5);
  for (int i = 0; i < 2; i++) {
    Wallet().AwardXP(kMost);
    EXPECT_EQ(Wallet().Xp(), kMost);
    EXPECT_EQ(Wallet().XpLevel(), 6);
    EXPECT_EQ(Wallet().XpToNextLevel(), 0);
  }
  EXPECT_EQ(Wallet().Coins(), 50 + 60);
}

// ---- the store ----

TEST_F(EconomyTest, AVillagerUnloadsOnlyWhatFits) {
  SettingsDatabase::Instance().SetSetting("STORAGE_BASE_AMOUNT", "10");
  Wallet().RefreshStoreCapacity();
  Wallet().SetXp(600);  // far from the next level and its reward
  Wallet().SetResourceAmount("Pickaxe", 9);
  EXPECT_EQ(Wallet().GetStoreUsed(), 0) << "tools take no space";

  PeopleManager::Person& carrier = *People()[0];
  carrier.SetCarryingResource("Coral", 14);
  Wallet().CollectResourceFromPerson(carrier);
  EXPECT_EQ(carrier.GetCarryingResourceAmount(), 4);
  EXPECT_EQ(Wallet().GetResourceAmount("Coral"), 10);
  EXPECT_EQ(Wallet().Xp(), 600 + 200) << "ten percent of the 200 points of level 3, ten times";

  Wallet().CollectResourceFromPerson(carrier);
  EXPECT_EQ(carrier.GetCarryingResourceAmount(), 4);
  EXPECT_EQ(StatsManager::Instance().GetStat("StoreFullMessageSeen"), 1);

  GameCheats::IGNORE_STORE_LIMIT = true;
  Wallet().CollectResourceFromPerson(carrier);
  EXPECT_FALSE(carrier.IsAllocated());
  EXPECT_EQ(Wallet().GetResourceAmount("Coral"), 14);
}

TEST_F(EconomyTest, ResourcesArePricedByTheirWork) {
  auto& settings = SettingsDatabase::Instance();
  settings.SetSetting("COIN_TO_PREMIUM", "0.125");
  settings.SetSetting("SECOND_TO_PREMIUM", "0.25");
  settings.SetSetting("SECONDS_ASSUMED_NON_CRAFTABLE_RESOURCE", "12.5");
  Wallet().CalculateResourceStatistics();
  EXPECT_EQ(Wallet().CoinsToPremium(20), 3);
  EXPECT_EQ(Wallet().CoinsToPremium(0), 0);
  EXPECT_EQ(Wallet().ConvertTimeToPremium(30), 8);
  EXPECT_EQ(Wallet().ConvertTimeToPremium(0), 1);
  EXPECT_EQ(Wallet().GetPremiumCostForResource("Coral", 8), 25);
  EXPECT_EQ(Wallet().GetPremiumCostForResource("Coral", -3), 0);
  EXPECT_EQ(Wallet().GetXPForResource("Coral", 4), 80) << "computed in 32-bit floats; in doubles it would be 81";
  EXPECT_EQ(Wallet().GetResourceIntroducedAtLevel("Coral"), 3);
  EXPECT_EQ(Wallet().GetResourceIntroducedAtLevel("Moon"), -1);
  EXPECT_EQ(Wallet().GetXPForResource("Moon", 4), 0);
}

// ---- purchases ----

TEST_F(EconomyTest, ABonusAppliesToOnePurchase) {
  Wallet().SetExtraIAPPercentFree("pearls", 33);
  Purchase("pearls", 30);
  EXPECT_EQ(Wallet().Premium(), 39);
  Purchase("pearls", 30);
  EXPECT_EQ(Wallet().Premium(), 69);
}

TEST_F(EconomyTest, ABoughtCrateWaitsUntilItIsOpened) {
  for (int i = 0; i < 2; i++) Purchase("crate", 0);
  for (int i = 0; i < 2; i++) SaveAndReload();
  EXPECT_EQ(CratesWaiting(), 2u);

  OpenMenus();
  EXPECT_TRUE(MenuRoot::Instance()->IsPopupShown("MenuLayerIAPCratePopup"));
  Wallet().OnUnclaimedPurcahseCollected();
  EXPECT_EQ(CratesWaiting(), 1u);
  Wallet().ResetEconomy();
  EXPECT_EQ(CratesWaiting(), 1u) << "a new game keeps what was bought";
}

TEST_F(EconomyTest, ACrateHoldsPearlsAndTheScarcestFinds) {
  SettingsDatabase::Instance().SetSetting("SECOND_TO_PREMIUM", "0.0001");
  std::string scarce;
  for (const auto* find : ScavengeDatabase::Instance().GetAllRewardsForLevel(1))
    Wallet().SetResourceAmount(scarce = find->m_Reward, 7);
  ASSERT_FALSE(scarce.empty());
  Wallet().SetResourceAmount(scarce, 0);

  const struct {
    int value, pearls;
  } cases[] = {{12, 10}, {4, 0}, {0, 5}};
  for (const auto& [value, pearls] : cases) {
    ResourceBundle crate;
    crate.GenerateItemsOfValue(value);
    EXPECT_EQ(crate.m_Premium, pearls) << value;
    EXPECT_LE(crate.m_Resources.Size() + (pearls > 0), 5u) << value;
    if (value == 0) continue;  // no resource is that cheap
    ASSERT_FALSE(crate.m_Resources.IsEmpty()) << value;
    EXPECT_EQ(crate.m_Resources.At(0).first, scarce);
    EXPECT_EQ(crate.m_Resources.At(0).second, 2);
  }
}

// ---- saves ----

TEST_F(EconomyTest, TheValidPartsOfADamagedSaveAreRead) {
  const struct {
    const char* section;
    int coins, coral;
    float level;
  } cases[] = {
      {R"({})", 7, 7, 1},
      {R"({"Coins":-5,"ResourceIDs":["Coral"],"ResourceCount":[-5]})", 0, 0, 1},
      {R"({"Coins":"many","ResourceIDs":["Coral"],"ResourceCount":[]})", 7, 7, 1},
      {R"({"Coins":1e99,"ResourceIDs":[null,"Coral"],"ResourceCount":[1,2,3]})", kMost, 2, 1},
      {R"({"ResourceIDs":7,"ResourceCount":{"Coral":1},"UnclaimedCrates":[7,{"bundleRes":["Coral"]}]})", 7, 7, 1},
      {R"({"XP":60})", 7, 7, 1},
      {R"({"XP":60,"XPLvl":2.2})", 7, 7, 2.2f},
      {R"({"XP":20,"XPLvl":3.5})", 7, 7, 3.5f},  // does not fit the level table: the level counts
      {R"({"XP":700,"XPLvl":3.5})", 7, 7, 3.5f},
      {R"({"XP":-700,"XPLvl":1e30})", 7, 7, 6},
      {R"({"XP":100000700,"XPLvl":44.5})", 7, 7, 44.5f},  // the level table may have arrived cut
      {R"([])", 7, 7, 1},
  };
  for (const auto& [section, coins, coral, level] : cases) {
    Wallet().SetXp(0);
    Wallet().SetCoins(7);
    Wallet().SetResourceAmount("Coral", 7);
    Wallet().DeSerialize(Json::Parse(section));
    EXPECT_EQ(Wallet().Coins(), coins) << section;
    EXPECT_EQ(Wallet().GetResourceAmount("Coral"), coral) << section;
    EXPECT_FLOAT_EQ(Wallet().XpLevel(), level) << section;
  }
  EXPECT_EQ(Wallet().GetResourceAmount("Pickaxe"), 1) << "missing tools of reached levels are replaced";
}

}  // namespace
