/*
 * Checks which buildings can be bought, why others are refused, what the next copy costs and what
 * the build menu shows. The tech tree keeps a count and a level for each building ID, and combines
 * them with the rule table, the wallet and the free villagers. The tests report buildings to it
 * directly instead of placing them in the world, and recognise a refusal by its short phrase.
 */
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/EconomyDatabase.h"
#include "economy/EconomyFixture.h"
#include "economy/TechTree.h"

namespace {

using Failure = TechTree::PreReqFailure;
using Potential = TechTree::UpgradePotential;

// Hut has a prerequisite of every kind, Path has price tiers that begin with the first, third and
// sixth copy, Statue is limited only by the camp fire columns, and Shrine has no limits filled in.
constexpr const char* kRules =
    "ID,Level,Tier,BuildCostCoins,BuildCostPeople,BuildCostIncreaseMultiplier,BuildCapFire0,BuildCapFire5,BuildCapHard,"
    "UnlocksAtXPLevel,PreReqTool,PreReqBuilding,PreReqBuildingLevel,BuildResourceA,QtyA,BuildResourceB,QtyB\n"
    "Hut,1,,30,2,,3,3,3,2,Pickaxe,Tower,2,Coral,2,Rope,1\n"
    "Hut,2,,50,2,,3,3,3,4,,,,,,,\n"
    "Path,1,,100,,0.25,9,9,,,,,,,,,\n"
    "Path,1,3,40,,0.5,9,9,,,,,,,,,\n"
    "Path,1,6,10,,,9,9,,,,,,,,,\n"
    "Statue,1,,,,,2,5,,,,,,,,,\n"
    "Shrine,1,,,,,,,,,,,,,,,\n";

class TechTreeTest : public EconomyFixture {
 protected:
  void SetUp() override {
    EconomyFixture::SetUp();
    EconomyDatabase::Instance().LoadFromData(kRules, true);
    // The phrases differ from each other, so the text alone tells which check refused. The
    // placeholders show that level and name are passed in the right order.
    m_words.ReLoadDictionaryFromData(R"(<Words>
      <Phrase tag="Tower"><english>look-out</english></Phrase>
      <Phrase tag="cantPlaceBuildingNotEnoughXP"><english>level {0}</english></Phrase>
      <Phrase tag="cantPlaceBuildingYouNeedToBuildA"><english>first a {1} of level {0}</english></Phrase>
      <Phrase tag="cantUpgradeBuildingYouNeedToBuildA"><english>next a {1} of level {0}</english></Phrase>
      <Phrase tag="cantPlaceBuildingYouNeedToCraftA"><english>a {0}</english></Phrase>
      <Phrase tag="cantPlaceBuildingMetXPCap"><english>later more</english></Phrase>
      <Phrase tag="NotEnoughResources"><english>more {0}</english></Phrase>
      <Phrase tag="BuildingMaxed"><english>the best</english></Phrase></Words>)",
                                     "Localization.xml");
  }
  static const EconomyLevelData* Row(const char* id, int level = 1) {
    return EconomyDatabase::Instance().GetEntry(id, level);
  }
  // The explanation that the player reads, or "none" if the building can be bought.
  std::string Refusal(const char* id, int level = 1) const {
    Failure failure;
    return m_techs.IsBuildingAvailbleForPurchase(Row(id, level), failure) ? "none" : failure.GetExplanation();
  }
  Failure::Reason Cap(const char* id) const {
    // Only the reason matters here; it stays eNone if the building has not reached a limit.
    Failure::Reason reason = Failure::eNone;
    m_techs.HasBuildingReachedCap(Row(id), reason);
    return reason;
  }
  // The level is set once for the ID, not for each copy. With 0 copies the call changes the level
  // alone.
  void Build(const char* id, int copies = 1, int level = 1) {
    for (int i = 0; i < copies; i++) m_techs.OnCreateBuilding(id);
    m_techs.OnBuildingSetLevel(id, level);
  }

  TechTree& m_techs = TechTree::Instance();
  DictionaryManager m_words;
};

TEST_F(TechTreeTest, EachRefusalExplainsWhatIsMissing) {
  EXPECT_EQ(Refusal("Hut"), "level 2");
  // Coins and resources are set to zero after each change of the experience, so that anything a
  // new level may bring cannot hide a later refusal.
  Wallet().SetXp(50);
  Wallet().SetCoins(0);
  Wallet().SetResourceAmount("Rope", 0);
  Build("Tower");
  EXPECT_EQ(Refusal("Hut"), "first a look-out of level 2");
  Build("Hut");
  // The limit is reported before the missing prerequisite, for the Tower is still at level 1.
  EXPECT_EQ(Refusal("Hut"), "later more") << "one at this level";
  Wallet().SetXp(100);
  Wallet().SetCoins(0);
  Wallet().SetResourceAmount("Coral", 0);
  // Since a Hut exists by now, the same missing Tower is explained with the phrase for upgrades.
  EXPECT_EQ(Refusal("Hut"), "next a look-out of level 2");
  m_techs.OnBuildingSetLevel("Tower", 2);
  EXPECT_EQ(Refusal("Hut"), "a Pickaxe");
  Wallet().SetResourceAmount("Pickaxe", 1);

  // Four of the five villagers carry something, which leaves one, but a Hut needs two. This is
  // reported before the coins, which are missing as well.
  for (size_t i = 0; i < 4; i++) People()[i]->SetCarryingResource("Coral", 1);
  EXPECT_EQ(Refusal("Hut"), "more People");
  for (const auto& person : People()) person->ClearCarryingResource();
  EXPECT_EQ(Refusal("Hut"), "more Coins");
  Wallet().SetCoins(30);
  // Rope and Coral are both missing, and Rope is named first although it comes second in the row.
  EXPECT_EQ(Refusal("Hut"), "more Rope");
  Wallet().SetResourceAmount("Rope", 1);
  EXPECT_EQ(Refusal("Hut"), "more Coral");
  Failure::Reason reason = Failure::eNone;
  EXPECT_TRUE(m_techs.IsBuildingAvailbleForPurchase(Row("Hut"), reason))
      << "the overload with a reason code ignores the wallet";
  Wallet().SetResourceAmount("Coral", 2);
  EXPECT_EQ(Refusal("Hut"), "none");
  // There is no row for a Castle, so a null pointer is passed: the purchase is refused, but
  // without an explanation.
  EXPECT_EQ(Refusal("Castle"), "");
}

TEST_F(TechTreeTest, CopiesAreLimited) {
  EXPECT_EQ(Cap("Shrine"), Failure::eNone) << "the first copy is always allowed";
  Build("Shrine");
  EXPECT_EQ(Cap("Shrine"), Failure::eCampFireCapped);
  m_techs.OnRemoveBuilding("Shrine");
  EXPECT_EQ(Cap("Shrine"), Failure::eCampFireCapped) << "after the first one was removed, the limit applies";

  // Two copies fill the limit in the BuildCapFire0 column. Three more make 5, the largest number
  // in the row, which turns the reason into a hard cap.
  Build("Statue", 2);
  EXPECT_EQ(Cap("Statue"), Failure::eCampFireCapped) << "there is no camp fire";
  Build("Statue", 3);
  EXPECT_EQ(Cap("Statue"), Failure::eHardCapped) << "no level of the camp fire allows more";

  // One Hut is below the limit of 3 in the table, so it is the experience level that forbids the
  // second. With three built, the hard cap is the reason.
  Build("Hut");
  EXPECT_EQ(Cap("Hut"), Failure::eXPLevelCapped);
  Build("Hut", 2);
  EXPECT_EQ(Cap("Hut"), Failure::eHardCapped);

  // Removing a building that was never built must not bring its count below zero.
  m_techs.OnRemoveBuilding("Moon");
  EXPECT_EQ(m_techs.GetBuildingCount("Moon"), 0);
  EXPECT_EQ(m_techs.GetBuildingPeakLevel("Moon"), 0);

  // Unloading the world also forgets that a Shrine once stood, so its first copy is free of limits
  // again.
  World().UnloadWorld();
  EXPECT_EQ(m_techs.GetBuildingCount("Statue"), 0);
  EXPECT_EQ(Cap("Shrine"), Failure::eNone) << "the next village has its own limits";
}

TEST_F(TechTreeTest, EachCopyHasItsPrice) {
  // The third copy begins a cheaper tier. Each existing copy makes the next one more expensive, except from the sixth
  // on.
  const int prices[] = {100, 125, 80, 100, 120, 10, 10, 10};
  // The increase is the multiplier of the tier times all existing copies, also those of earlier
  // tiers. The second copy costs 100 * 1.25 = 125, the third 40 * (1 + 2 * 0.5) = 80 and the fifth
  // 40 * (1 + 4 * 0.5) = 120.
  for (int price : prices) {
    EXPECT_EQ(ResourceBundle(*Row("Path"), true).m_Coins, price) << m_techs.GetBuildingCount("Path") << " copies exist";
    Build("Path");
  }
  // With false the tiers are ignored and the first row applies: eight copies add 8 * 25 = 200 to
  // the base of 100, and seven add 175.
  EXPECT_EQ(ResourceBundle(*Row("Path"), false).m_Coins, 100 + 200);
  m_techs.OnRemoveBuilding("Path");
  EXPECT_EQ(ResourceBundle(*Row("Path"), false).m_Coins, 100 + 175);
}

TEST_F(TechTreeTest, TheBuildMenuFollowsABuildingToItsLastLevel) {
  // The state is asked for anew at each use, since it changes with the buildings and the wallet.
  const auto state = [this] { return m_techs.GetUpgradePotential("Hut", true, false); };
  EXPECT_EQ(state().GetAvailability(), Potential::eCannotBuildYet);
  EXPECT_EQ(state().GetDisplayString(), "level 2");
  EXPECT_EQ(m_techs.GetBuildMenuNotificationCount("Hut"), 0);

  Build("Tower", 1, 2);
  Wallet().SetXp(100);
  EXPECT_EQ(state().GetAvailability(), Potential::eAvailableToBuild) << "the missing tool can be crafted";
  EXPECT_EQ(state().GetDisplayString(), "a Pickaxe");
  EXPECT_FALSE(state().GetHasEnoughResources());
  Wallet().SetResourceAmount("Pickaxe", 1);
  // No Hut stands yet and the table allows three, which is the number announced.
  EXPECT_EQ(m_techs.GetBuildMenuNotificationCount("Hut"), 3);

  // With all three copies built, the menu turns to the upgrade, whose row unlocks at level 4.
  Build("Hut", 3);
  EXPECT_EQ(state().GetAvailability(), Potential::eBuiltAndUpgradeLevelLocked);
  EXPECT_EQ(state().GetDisplayString(), "");
  EXPECT_EQ(m_techs.GetXPLevelOfNextUpgrade("Hut"), 4);
  Wallet().SetXp(300);
  EXPECT_EQ(state().GetAvailability(), Potential::eBuiltAndCanUpgrade);
  // No copy is added; the level rises to 2, the last one that the table has for a Hut.
  Build("Hut", 0, 2);
  EXPECT_EQ(state().GetAvailability(), Potential::eFullyUpgraded);
  EXPECT_EQ(state().GetDisplayString(), "the best");
  EXPECT_EQ(m_techs.GetUpgradeAvailability("Hut"), Potential::eFullyUpgraded);
}

}  // namespace
