/*
 * Runs buildings through their whole life in a small simulated village: placing, paying, building,
 * upgrading, damage, repair, saving and removal. The tests act through the calls behind the
 * player's buttons, then step the world or advance the clock and compare coins, hit points and the
 * number of free villagers. A villager on a job is not free until the job is collected, cancelled
 * or, for a repair, finished, so that number shows whether workers are taken and given back.
 * Reloading replaces the buildings, so they have to be looked up again after it.
 */
#include "core/framework/config/GameCheats.h"
#include "core/framework/data/SaveGameFormat.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/OwedReward.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "villagers/VillagersFixture.h"
#include "world/Building.h"
#include "world/CampFire.h"
#include "world/Decoration.h"
#include "world/ObstacleManager.h"
#include "world/VillageSign.h"

namespace {

class BuildingTest : public VillagersFixture {
 protected:
  // The fixed stocks let the tests compare exact amounts after a purchase. The village needs some
  // steps before its villagers are there to be counted.
  void SetUp() override {
    LoadBuildings(SavedBuilding("CampFire", 14, 4) + "," + SavedBuilding("Store", 24, 12));
    Step(10);
    ASSERT_GE(People().size(), 5u);
    Economy::Instance().SetCoins(1000);
    for (const char* id : {"Wood", "Plank", "Rope", "Grass"}) Economy::Instance().SetResourceAmount(id, 100);
  }
  // Does the same as the build menu. No finger drags the building, so its first frame confirms the placement.
  Ref<Building> Place(const char* id, float x, float z) {
    // A building that cannot be paid for is removed during these steps, and the returned Ref then
    // tests as false.
    const Ref<Building> building = World().SpawnBuilding(id, {x, 0, z});
    Step(3);
    return building;
  }
  Ref<Building> Find(const char* id) const { return World().FindBuildingByID(id); }
  int CountFree() const { return World().GetPeopleManager().GetAvailablePeopleCount(); }
  // Gives exactly the experience at which the level starts.
  static void ReachLevel(int level) { Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(level)); }
  static int Coins() { return Economy::Instance().Coins(); }
  // Calls the button's handler directly, without checking that the building offers the button at
  // the moment.
  static void Press(Building& building, const char* id) { building.OnContextButton(ContextButton(id, "")); }
};

TEST_F(BuildingTest, IsPaidBuiltAndCollected) {
  const int everybody = CountFree();
  const Ref<Building> workshop = Place("Workshop", 16, 14);
  ASSERT_TRUE(workshop);
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Building);
  EXPECT_EQ(Coins(), 1000 - 20);
  EXPECT_EQ(Economy::Instance().GetResourceAmount("Wood"), 100 - 8);
  // The two builders are reserved at once, although they still have to walk to the site.
  EXPECT_EQ(CountFree(), everybody - 2);
  EXPECT_EQ(workshop->GetBuildTimeLeft(), 15);
  Step(40);
  EXPECT_EQ(workshop->GetBuildTimeLeft(), 15) << "nobody is there yet";

  ASSERT_TRUE(StepUntil([&] { return workshop->HasFinishedAction(); }, 60));
  EXPECT_EQ(CountFree(), everybody - 2) << "the builders stay until the player collects the building";
  const int xp = Economy::Instance().Xp();
  // Selecting a finished building collects it, which frees the builders and gives the experience.
  World().SelectBuilding(workshop, false);
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Idle);
  EXPECT_EQ(CountFree(), everybody);
  EXPECT_GT(Economy::Instance().Xp(), xp);
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_BuildingPurchased), 1);
}

TEST_F(BuildingTest, StandsAnywhereOnTheSouthernLawnOnceItsFogIsGone) {
  // Tries 29 single cells, from z = -33.5 to -5.5. An occupied cell is accepted because only the
  // fog and the bounds matter here.
  for (float z = -33.5f; z < -5; z++) {
    const auto result = World().CanPlaceBuilding({15.5f, 0, z}, {1, 1}, nullptr, false);
    EXPECT_TRUE(result == GameWorld::eCanPlace || result == GameWorld::eOccupiedSpace) << z;
  }
  const Building* workshop = World().SpawnBuilding("Workshop", {16, 0, -16});
  // The middle of the workshop is clear of the fog, yet the place is refused, because the whole
  // footprint counts and not just the position.
  ASSERT_FALSE(World().IsUnderFog(workshop->GetPosition()));
  EXPECT_EQ(World().CanPlaceBuilding(workshop), GameWorld::eOutOfBounds) << "its rear wall is under the fog";
  ReachLevel(4);
  EXPECT_NE(World().CanPlaceBuilding(workshop), GameWorld::eOutOfBounds);
}

TEST_F(BuildingTest, IsRemovedWhenThePlayerCannotPay) {
  // This cell lies inside the footprint of the workshop that is placed next. The payment has to be
  // checked before anything in the way is sold, or a failed purchase would cost the player the
  // path.
  const Ref<Building> path = Place("SandPath", 16.5f, 14.5f);
  ASSERT_TRUE(path);
  Economy::Instance().SetCoins(0);
  EXPECT_FALSE(Place("Workshop", 16, 14));
  EXPECT_TRUE(path) << "the path was sold although the workshop was not built";
  EXPECT_EQ(Coins(), 0);
}

TEST_F(BuildingTest, SmallDecorationsUnderANewBuildingAreSoldForHalfTheirPrice) {
  const Ref<Building> path = Place("SandPath", 16.5f, 14.5f), beside = Place("SandPath", 19.5f, 14.5f);
  ASSERT_TRUE(path && beside);
  // Taken after both paths are paid, so only the workshop's 20 coins and the 1 coin for the sold
  // path make the difference.
  const int before = Coins();
  ASSERT_TRUE(Place("Workshop", 16, 14));
  EXPECT_FALSE(path);
  EXPECT_TRUE(beside);
  EXPECT_EQ(Coins(), before - 20 + 1);
}

TEST_F(BuildingTest, AnUpgradeTakesEffectWhenItIsCollected) {
  const Ref<Building> store = Find("Store");
  ReachLevel(2);
  const int capacity = Economy::Instance().GetStoreCapacity();
  // The damage has to come before the upgrade starts, because a building takes none while it is
  // being upgraded. It makes the last check on the hit points meaningful: collecting fills them up
  // to the new maximum.
  store->ApplyDamage(50);
  store->StartUpgrade();
  EXPECT_EQ(store->GetBuildTargetLevel(), 2);
  Step(2);
  Clock::Advance(61);  // work continues while the player is away
  Step(2);
  ASSERT_EQ(store->GetBuildState(), Building::eBuildState_UpgradeCompleteWaitingForHarvest);
  // The new level and its 60 extra units of space must not count before the player collects the
  // upgrade.
  EXPECT_EQ(Economy::Instance().GetStoreCapacity(), capacity);
  EXPECT_TRUE(store->Harvest());
  EXPECT_EQ(store->GetLevel(), 2);
  EXPECT_EQ(store->GetMaxHP(), 144);
  EXPECT_EQ(store->GetHP(), 144);
  EXPECT_EQ(Economy::Instance().GetStoreCapacity(), capacity + 60);
}

TEST_F(BuildingTest, ConstructionPausesDuringAGathering) {
  const Ref<Building> workshop = Place("Workshop", 16, 14);
  // Waits until the countdown has started, so the builders are known to be at work when the
  // gathering calls them away.
  ASSERT_TRUE(StepUntil([&] { return workshop->GetBuildTimeLeft() < 15; }, 60));
  CampFire::GetInstance()->SetGatherAtFire(true);
  Step(400);
  const int left = workshop->GetBuildTimeLeft();
  // Allows one more second to run out before the work stops. Without the pause, 400 steps would
  // take more off the time.
  EXPECT_GE(left, 13);
  CampFire::GetInstance()->SetGatherAtFire(false);
  EXPECT_TRUE(StepUntil([&] { return workshop->HasFinishedAction(); }, 90));
}

TEST_F(BuildingTest, KeepsItsStateAndWorkersInASave) {
  using State = Building::BuildState;
  ReachLevel(5);
  Economy::Instance().SetResourceAmount("Axe", 1);
  // The cases form a chain: each one starts from the state in which the one before it ended, so
  // their order matters. The same building is built, collected, upgraded and finished again, with
  // a reload after every stage.
  struct Case {
    State state;
    std::function<void(Building&)> reach;
  };
  const auto finish = [](Building& building) { building.ConfirmSpeedUpBuild(); };
  const Case cases[] = {
      {Building::eBuildState_Building, [](Building&) {}},
      {Building::eBuildState_BuildCompleteWaitingForHarvest, finish},
      {Building::eBuildState_Idle, [](Building& building) { building.Harvest(); }},
      {Building::eBuildState_Upgrading, [](Building& building) { building.StartUpgrade(); }},
      {Building::eBuildState_UpgradeCompleteWaitingForHarvest, finish},
  };
  Place("Workshop", 16, 14);
  for (const Case& c : cases) {
    c.reach(*Find("Workshop"));
    Step(2);
    SCOPED_TRACE(Building::GetBuildStateID(c.state));
    ASSERT_EQ(Find("Workshop")->GetBuildState(), c.state);
    // Noted just before the reload, which must neither charge the costs again nor release or
    // reserve builders a second time.
    const int free = CountFree(), level = Find("Workshop")->GetLevel(), coins = Coins();
    const float hp = Find("Workshop")->GetHP();
    SaveAndReload(0);
    const Ref<Building> again = Find("Workshop");
    ASSERT_TRUE(again);
    EXPECT_EQ(again->GetBuildState(), c.state);
    EXPECT_EQ(again->GetLevel(), level);
    EXPECT_EQ(again->GetHP(), hp);
    EXPECT_EQ(CountFree(), free);
    EXPECT_EQ(Coins(), coins);
  }
  // The last case leaves the upgrade waiting, so its builders are still reserved. Collecting it
  // must make every villager free.
  Find("Workshop")->Harvest();
  EXPECT_EQ(CountFree(), int(People().size()));
}

// ---- damage ----

TEST_F(BuildingTest, TakesDamageAndIsRepairedByOneVillager) {
  const Ref<Building> store = Find("Store");  // 132 hit points
  store->ApplyDailyDamage(1);
  store->ApplyDailyDamage(1);
  // Each day takes 10 percent of what is left: 132, 118.8, 106.92. That is a loss of 19 percent,
  // still within the quarter that the health bar hides.
  EXPECT_NEAR(store->GetHP(), 132 * .9f * .9f, .01f);
  EXPECT_EQ(store->GetHealthBarPercent(), 1) << "the health bar ignores the first quarter of the damage";
  // Far more than the hit points left, to show that the excess does no harm: the store counts as
  // destroyed and its bar stands at exactly 0.
  store->ApplyDamage(1000);
  Step();
  EXPECT_TRUE(store->IsDestroyed());
  EXPECT_EQ(store->GetHealthBarPercent(), 0);
  EXPECT_FALSE(store->IsProductionEnabled());

  const int everybody = CountFree();
  store->StartRepair();
  EXPECT_EQ(store->GetRepairTimeLeft(), 45);
  EXPECT_EQ(CountFree(), everybody - 1);
  ASSERT_TRUE(StepUntil([&] { return store->GetRepairTimeLeft() == 30; }, 90));
  // The repair gives back hit points evenly over its time. After 15 of 45 seconds a third of 132
  // is there, which is 44.
  EXPECT_NEAR(store->GetHP(), 132.f / 3, .01f);
  // Neither this hit nor the reload may stop the repair from ending at full hit points, and the
  // same number of villagers must be at work afterwards.
  store->ApplyDamage(20);
  SaveAndReload(0);
  EXPECT_EQ(CountFree(), everybody - 1);
  ASSERT_TRUE(StepUntil([&] { return !Find("Store")->IsBeingRepaired(); }, 60));
  EXPECT_EQ(Find("Store")->GetHP(), 132);
  EXPECT_EQ(CountFree(), everybody);
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_RepairComplete), 1);
}

TEST_F(BuildingTest, ANegativeRepairTimeInADamagedSaveCountsAsZero) {
  // The elapsed time is the smallest 32-bit integer. Subtracting it from 45 would overflow, so it
  // has to be raised to 0 first, which leaves the full 45 seconds.
  LoadBuildings(SavedBuilding("Store", 24, 12,
                              R"(,"hp":1,"IsBeingRepaired":true,"RepairTime":45,"RepairTimeElapsed":-2147483648)"));
  EXPECT_EQ(Find("Store")->GetRepairTimeLeft(), 45);
}

TEST_F(BuildingTest, OnlyIdleBuildingsAreDamaged) {
  const Ref<Building> store = Find("Store");
  store->StartUpgrade();
  store->ApplyDamage(50);
  EXPECT_EQ(store->GetHP(), store->GetMaxHP());
  // The path is spared for a different reason than the store: it cannot be damaged in any state.
  const Ref<Building> path = Place("SandPath", 16.5f, 14.5f);
  path->ApplyDamage(50);
  EXPECT_TRUE(path->IsInvicible());
  EXPECT_EQ(path->GetHealthBarPercent(), 1);
}

// ---- special buildings ----

TEST_F(BuildingTest, ThePrizeWheelGivesOneFreeSpinADayWhenNoneIsLeft) {
  constexpr double kDay = 86400;
  Economy& economy = Economy::Instance();
  // Sets the number of spins, lets the time pass and returns the number after the wheel has had
  // two steps to react.
  const auto spinsAfter = [&](int spins, double seconds) {
    economy.SetCasinoSpins(spins);
    Clock::Advance(seconds);
    Step(2);
    return economy.CasinoSpins();
  };
  LoadBuildings(SavedBuilding("PrizeWheel", 8.5f, -1.5f));
  Step(2);
  EXPECT_EQ(economy.CasinoSpins(), 1);
  EXPECT_EQ(spinsAfter(0, 0), 0) << "a second free spin on the same day";
  SaveAndReload(0);
  EXPECT_EQ(economy.CasinoSpins(), 0) << "a restart gave another free spin";
  // A day later an empty count becomes 1, while 3 stay 3: the free spin fills a gap and is not
  // added to spins the player still has.
  EXPECT_EQ(spinsAfter(0, kDay), 1);
  EXPECT_EQ(spinsAfter(3, kDay), 3);
}

TEST_F(BuildingTest, TheVillageSignKeepsItsName) {
  // Looks the sign up on each call, because the reload in between replaces the object.
  const auto sign = [this]() -> VillageSign& { return dynamic_cast<VillageSign&>(*Find("VillageSign")); };
  LoadBuildings(SavedBuilding("VillageSign", 16, -1.5f));
  // The save that was loaded holds no name, so the sign shows its default.
  EXPECT_EQ(sign().Name(), "TAVRIN");
  sign().SetName("Palm Bay");
  SaveAndReload(0);
  EXPECT_EQ(sign().Name(), "Palm Bay");
}

// ---- obstacles ----

class ObstacleTest : public BuildingTest {
 protected:
  // Puts an obstacle into the world as if it had grown there. It has to be marked as not placed by
  // the player before the placement is confirmed, or it would be treated as a purchase.
  Ref<Building> Grow(const char* id, float x, float z) {
    const Ref<Building> obstacle = World().SpawnBuilding(id, {x, 0, z});
    obstacle->SetPlacedByPlayer(false);
    obstacle->ConfirmPlacement();
    Step(3);
    return obstacle;
  }
  // Goes around the Remove button, and with it the checks of level and tool, and finishes the
  // removal without any waiting.
  static void ClearAway(Building& obstacle) {
    obstacle.SpeedUpRemoveBuilding();
    obstacle.Harvest();
  }
};

TEST_F(ObstacleTest, IsClearedWithATool) {
  Ref<Building> boulder = Grow("Boulder", 16, 14);
  ASSERT_TRUE(boulder);
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Idle);
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_BuildingPurchased), 0) << "nobody bought it";
  // The button is pressed three times: first the level is too low, then the pickaxe is missing,
  // and only the third press starts the work. A refused press leaves the boulder idle.
  Press(*boulder, "Remove");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Idle) << "the player's level is too low";
  ReachLevel(6);
  Press(*boulder, "Remove");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Idle) << "without a pickaxe";
  Economy::Instance().SetResourceAmount("Pickaxe", 1);

  const int everybody = CountFree();
  Press(*boulder, "Remove");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Removing);
  EXPECT_EQ(CountFree(), everybody - 1);
  Press(*boulder, "CancelRemove");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Idle);
  EXPECT_EQ(CountFree(), everybody);

  // Both stages, the removal under way and the finished one waiting to be collected, have to
  // survive a reload.
  Press(*boulder, "Remove");
  SaveAndReload(0);
  boulder = Find("Boulder");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_Removing);
  EXPECT_EQ(CountFree(), everybody - 1);
  boulder->SpeedUpRemoveBuilding();
  SaveAndReload(0);
  boulder = Find("Boulder");
  EXPECT_EQ(boulder->GetBuildState(), Building::eBuildState_RemoveCompleteWaitingForHarvest);
  Press(*boulder, "CompleteRemoval");
  EXPECT_FALSE(boulder);
  EXPECT_EQ(CountFree(), everybody);
  // The boulder covers 2 x 2 cells around (16, 14), and each cell counts. Each also becomes a spot
  // where something can grow again, with centres from (15.5, 13.5) to (16.5, 14.5).
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_SpaceCleared), 4);
  Json saved;
  World().GetObstacleManager().Serialize(saved);
  ASSERT_EQ(saved["Spawns"].Size(), 4u);
  EXPECT_EQ(saved["Spawns"][0]["x"].AsFloat(), 15.5f);
  EXPECT_EQ(saved["Spawns"][3]["z"].AsFloat(), 14.5f);
}

TEST_F(ObstacleTest, TheFirstClearedOneGivesARewardAndLaterOnesByChance) {
  // Plants a tree, clears it and returns the coins earned. Rewards still owed are paid out before
  // the coins are counted, or they would be missed.
  const auto earnByClearing = [this] {
    const int before = Coins();
    ClearAway(*Grow("DeadTree", 16.5f, 14.5f));
    OwedReward::PayAll();
    return Coins() - before;
  };
  EXPECT_EQ(earnByClearing(), 10);
  int rewards = 0;
  for (int i = 0; i < 200; i++) rewards += earnByClearing() > 0;
  // Expects a chance of about 30 percent. The standard deviation for 200 tries is about 6.5, so a
  // margin of 25 hardly ever fails by accident.
  EXPECT_NEAR(rewards, 60, 25);
}

TEST_F(ObstacleTest, GrowsOnlyWhereThePlayerBuiltNothing) {
  // Clearing the tree makes its cell a spot for new growth, and the path is then built on that
  // very cell.
  ClearAway(*Grow("DeadTree", 16.5f, 14.5f));
  const Ref<Building> path = Place("SandPath", 16.5f, 14.5f);
  const auto all = [this] { return World().GetAllBuildings().size(); };
  const size_t before = all();
  Clock::Advance(1000);
  Step(100);
  EXPECT_EQ(all(), before);
  EXPECT_TRUE(path);
  path->SellBuilding();
  Step();
  Clock::Advance(1000);
  Step(100);
  // The number includes the path, so after the sale it is only reached again if exactly one
  // obstacle has grown. The newest building is last in the list, and its position shows that it
  // took the freed cell.
  ASSERT_EQ(all(), before) << "one obstacle has replaced the path";
  EXPECT_EQ(World().GetAllBuildings().back()->GetPosition().x, 16.5f);
}

}  // namespace
