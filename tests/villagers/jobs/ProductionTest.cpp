/*
 * Tests the timed jobs of the villagers from start to end: harvesting, crafting, scavenging,
 * fishing and expeditions. The fixture loads a small camp. A test then allocates a crew through
 * the people manager, starts a job on a building, lets time pass and compares the time left, the
 * loads that villagers carry, the pending piles of the store and the number of free villagers.
 * Step and StepUntil run the simulation, Clock::Advance jumps the clock between steps, and
 * SaveAndReload lets time pass between saving and loading. Economy, Store and CampFire are
 * singletons, so a test sets the level, tools and stock it depends on before it starts a job.
 */
#include <algorithm>
#include <map>
#include <string>

#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/ResourceBundle.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/Scenes.h"
#include "screens/popups/PopupData.h"
#include "villagers/VillagersFixture.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingBoat.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "villagers/jobs/ScavengeManager.h"
#include "world/CampFire.h"
#include "world/Store.h"

namespace {

using Person = PeopleManager::Person;

class ProductionTest : public VillagersFixture {
 protected:
  // Job times are in seconds, so 10 * kMinute is an expedition of 600 seconds.
  static constexpr int kMinute = 60;

  // Tests look these buildings up by ID and use the result unchecked, so each ID a test passes to
  // Find has to be loaded here or by the test itself.
  void SetUp() override {
    LoadBuildings(SavedBuilding("CampFire", 14, 4) + "," + SavedBuilding("Store", 24, 12) + "," +
                  SavedBuilding("Stream", 0.5f, 5.5f) + "," + SavedBuilding("Workshop", 16, 14) + "," +
                  SavedBuilding("SunnyField", 8, -1) + "," + SavedBuilding("FishingSpot1", 50.5f, -42.5f) + "," +
                  SavedBuilding("FishingSpot2", 40.5f, -54.5f) + "," + SavedBuilding("FishingSpot3", 58.5f, -28.5f) +
                  "," + SavedBuilding("BoatHouse", -34, -20, R"(,"AssetRotationY":38)"));
    Step(10);
    // The largest crews in the tests have five villagers, and several tests index into People()
    // without a check of their own.
    ASSERT_GE(People().size(), 5u);
  }
  // The cast is to a reference, so a building of another class throws std::bad_cast instead of
  // giving null. Tests fetch a building again after SaveAndReload rather than keep the old
  // reference.
  template <class T = HarvestableBuilding>
  T& Find(const char* id) const {
    return dynamic_cast<T&>(*World().FindBuildingByID(id));
  }
  // Sets the XP straight to the threshold of the level, whatever the player had before.
  static void ReachLevel(int level) { Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(level)); }

  // Does the same as the harvest panel when the player confirms.
  void Harvest(HarvestableBuilding& building, const char* action, int crew) {
    // StartHarvesting receives only the crew, so the button has to come first to choose the
    // action.
    building.OnContextButton(ContextButton(action, ""));
    building.StartHarvesting(World().GetPeopleManager().AllocatePeople(crew, &building, Person::eHarvesting));
  }
  // Counts only what villagers hold at this moment. Goods already laid down at the store are not
  // included, so tests call this right after a job ends.
  int CountLoads(const char* resource) const {
    int sum = 0;
    for (const auto& person : People())
      if (person->GetCarryingResourceID() == resource) sum += person->GetCarryingResourceAmount();
    return sum;
  }
  // Takes the first pile again and again until none is left, so the loop ends only if each claim
  // removes its pile. The key is copied into a string because the pile it is read from goes away
  // during the claim.
  void ClaimAll() {
    while (!Store::GetInstance()->GetPendingResources().IsEmpty())
      Store::GetInstance()->ClaimPendingResources(std::string(Store::GetInstance()->GetPendingResources().At(0).first));
  }
};

// ---- harvesting ----

TEST_F(ProductionTest, WaterGoesFromTheStreamToTheStore) {
  auto& stream = Find("Stream");
  Harvest(stream, "FetchWater", 3);
  ASSERT_TRUE(stream.IsHarvesting());
  const int whole = stream.GetHarvestTimeLeft();
  // The crew is still walking during these steps, so the full time must be left.
  Step(40);
  EXPECT_EQ(stream.GetHarvestTimeLeft(), whole) << "the time runs before a worker has arrived";
  ASSERT_TRUE(StepUntil([&] { return !stream.IsHarvesting(); }, 90));
  EXPECT_EQ(CountLoads("Water"), 6);
  EXPECT_EQ(StatsManager::Instance().GetStat("HarvestWater"), 6);

  const auto& piles = Store::GetInstance()->GetPendingResources();
  // The piles are held by reference, so the condition sees each load as it arrives. Has comes
  // before Find because the result of Find is dereferenced at once.
  ASSERT_TRUE(StepUntil([&] { return piles.Has("Water") && piles.Find("Water")->get()->GetCount() == 6; }, 90));
  const int before = Economy::Instance().GetWater();
  ClaimAll();
  // Pending goods do not belong to the player until they are claimed, so the amount rises by the
  // six units only now.
  EXPECT_EQ(Economy::Instance().GetWater(), before + 6);
  EXPECT_EQ(World().GetPeopleManager().GetAvailablePeopleCount(), int(People().size()));
}

TEST_F(ProductionTest, TheYieldIsSharedAndTheLastWorkerGetsTheRemainder) {
  struct Case {
    int yield;
    std::vector<int> loads;
  };
  // Three workers share each yield. For 7, each gets 7 / 3 = 2 and the last one also takes the
  // remainder, which makes 3. For 2, the even share would be 0, so the first two workers take one
  // unit each and the third goes away with nothing.
  for (const Case& c : {Case{7, {2, 2, 3}}, Case{3, {1, 1, 1}}, Case{2, {1, 1, 0}}, Case{1, {1, 0, 0}}}) {
    auto& stream = Find("Stream");
    Harvest(stream, "FetchWater", 3);
    // The crew is collected before the harvest completes, while its members can still be
    // recognised by their allocated building.
    const auto crew = [&] {
      PeopleManager::People people;
      for (const auto& person : People())
        if (person->GetAllocatedBuilding() == &stream) people.push_back(person);
      return people;
    }();
    // A multiset ignores the order of the workers, so the test fixes the sizes of the loads but
    // not who carries which.
    std::multiset<int> loads;
    // A full harvest by three workers gives 6. Marking 6 - yield as claimed leaves exactly the
    // wanted yield: 4 claimed leaves 2, and -1 claimed leaves 7.
    stream.SetHarvestClaimed(6 - c.yield);
    stream.CompleteHarvest();
    for (const auto& person : crew) {
      loads.insert(person->GetCarryingResourceAmount());
      // Loads must be gone before the next case, which uses the same villagers and the same
      // stream.
      person->ClearCarryingResource();
    }
    EXPECT_EQ(loads, std::multiset<int>(c.loads.begin(), c.loads.end())) << c.yield;
  }
}

TEST_F(ProductionTest, AHarvestPausesDuringAGatheringAndCountsTimeAwayOnce) {
  auto& field = Find("SunnyField");
  ReachLevel(3);
  // The action is read again after two reloads at the end of the test, so it has to outlive the
  // field it was taken from.
  const HarvestAction* corn = field.GetFilteredHarvestActions().at(0);
  Harvest(field, corn->ActionId().c_str(), 2);
  // A ratio above zero means that a worker has arrived and the time is running, so the gathering
  // interrupts real work.
  ASSERT_TRUE(StepUntil([&] { return field.GetHarvestTimeRatio() > 0; }, 90));
  CampFire::GetInstance()->SetGatherAtFire(true);
  const int left = field.GetHarvestTimeLeft();
  Step(400);
  EXPECT_EQ(field.GetHarvestTimeLeft(), left);
  CampFire::GetInstance()->SetGatherAtFire(false);
  ASSERT_TRUE(StepUntil([&] { return field.GetHarvestTimeLeft() < left; }, 90)) << "nobody went back to work";

  // The absence below lasts 40 seconds and must not finish the harvest, or there would be no time
  // left to compare.
  ASSERT_GT(left, 50);
  const int before = field.GetHarvestTimeLeft();
  SaveAndReload(40);
  auto& same = Find("SunnyField");
  // If the absence were counted both by the harvest and by the clock, about 80 seconds would be
  // missing instead of 40. The tolerance of 2 covers the steps around the reload.
  EXPECT_NEAR(same.GetHarvestTimeLeft(), before - 40, 2);
  // An hour is longer than the rest of the harvest, so it ends during the absence and the crew
  // must hold the full yield for two workers after loading.
  SaveAndReload(3600);
  EXPECT_FALSE(Find("SunnyField").IsHarvesting());
  EXPECT_EQ(CountLoads(corn->GetResourceId(Season::eUnknown).c_str()), int(corn->GetAmountOnComplete(2)));
}

TEST_F(ProductionTest, OnlyTheBestActionWithAnOwnedToolIsOffered) {
  auto& stream = Find("Stream");
  // Joins the IDs of all buttons, each followed by a space, so an exact comparison also proves
  // that no second action is offered.
  const auto offer = [&] {
    std::string ids;
    for (const ContextButton& button : stream.GetContextButtons()) ids += button.m_ID + " ";
    return ids;
  };
  EXPECT_EQ(offer(), "FetchWater ");
  ReachLevel(3);
  EXPECT_EQ(offer(), "FetchWater ") << "the player has no bucket";
  // With level and tool both present, the better action replaces FetchWater instead of being
  // listed beside it.
  Economy::Instance().SetResourceAmount("Bucket", 1);
  EXPECT_EQ(offer(), "CarryWater ");
  Harvest(stream, "CarryWater", 1);
  EXPECT_NE(offer().find("CancelHarvest "), std::string::npos);
  stream.OnContextButton(ContextButton("CancelHarvest", ""));
  EXPECT_FALSE(stream.IsHarvesting());
  // Cancelling has to give the worker back, or the villager would stay reserved for a job that no
  // longer exists.
  EXPECT_EQ(World().GetPeopleManager().GetAvailablePeopleCount(), int(People().size()));
}

TEST_F(ProductionTest, ASpeedUpAfterTheEndGivesNothing) {
  auto& stream = Find("Stream");
  Harvest(stream, "FetchWater", 2);
  stream.CompleteHarvest();
  const int loads = CountLoads("Water");
  // The harvest is already over, so this call must neither hand out a second load nor raise the
  // statistic again.
  stream.CompleteHarvest();
  EXPECT_EQ(CountLoads("Water"), loads);
  EXPECT_EQ(StatsManager::Instance().GetStat("HarvestWater"), loads);
}

TEST_F(ProductionTest, CropsGrowInThreeStages) {
  auto& field = Find("SunnyField");
  ReachLevel(3);
  Harvest(field, field.GetFilteredHarvestActions().at(0)->ActionId().c_str(), 5);
  // Returns the name of the living crop object under the field, or an empty string when nothing
  // grows. Dead children are skipped because they can still be in the list next to the object that
  // replaces them.
  const auto crop = [&]() -> std::string {
    for (const SceneObject* child : field.GetObject().GetChildren())
      if (child->IsAlive() && child->GetName().starts_with("Crop_")) return child->GetName();
    return "";
  };
  // Starts with the state before planting and grows only when the name changes, so it ends up as
  // the sequence of stages without repeats.
  std::vector<std::string> seen{crop()};
  for (int step = 0; step < 100; step++) {
    // The jump has to stay shorter than one growth stage, or a stage would pass unseen and be
    // missing from the sequence.
    if (field.IsHarvesting()) Clock::Advance(20);
    Step();
    if (crop() != seen.back()) seen.push_back(crop());
  }
  EXPECT_EQ(seen, (std::vector<std::string>{"", "Crop_Corn_1", "Crop_Corn_2", "Crop_Corn_3", ""}));
}

// ---- crafting ----

TEST_F(ProductionTest, AWorkshopMakesSeveralProductsAtOnceAndKeepsThemForThePlayer) {
  auto& workshop = Find<CraftingBuilding>("Workshop");
  const auto& recipes = CraftingDatabase::Instance();
  Economy::Instance().SetPremium(1000);
  // More attempts than there are slots to buy. Only three may be charged, 25 + 50 + 100 = 175,
  // which leaves 825 and takes the workshop from one slot to four.
  for (int i = 0; i < 9; i++) workshop.OnPurchaseCraftingSlot({});
  const int slots = workshop.CraftingSlotsUnlocked();
  EXPECT_EQ(slots, 4);
  EXPECT_EQ(Economy::Instance().Premium(), 1000 - 25 - 50 - 100) << "the player paid for slots that do not exist";
  workshop.StartCrafting(*recipes.GetRecipeById("MakePlank"), 1);
  workshop.StartCrafting(*recipes.GetRecipeById("MakeBucket"), 1);
  // Adds three ropes to the plank and the bucket. That makes five starts for four slots, so the
  // last one has to be refused.
  for (int i = 2; i <= slots; i++) workshop.StartCrafting(*recipes.GetRecipeById("MakeRope"), 1);
  EXPECT_EQ(int(workshop.GetCraftingTasks().size()), slots) << "more tasks than slots";
  // The next task to complete is the one that ends first, not the one that was started last.
  EXPECT_EQ(workshop.GetNextTaskToComplete()->m_CraftingData->m_Id, "MakePlank");

  ASSERT_TRUE(StepUntil([&] { return workshop.IsCraftingCompleted(); }, 120));
  Economy& economy = Economy::Instance();
  const int space = economy.GetStoreCapacity() - economy.GetStoreUsed();
  // Fills the store with stone until there is room for a single unit.
  economy.SetResourceAmount("Stone", space - 1);
  const int planks = economy.GetResourceAmount("Plank");
  workshop.Harvest();
  // The finished task holds two planks but only one fits. The other stays in the task, which
  // therefore keeps its slot until the store has room.
  EXPECT_EQ(economy.GetResourceAmount("Plank"), planks + 1);
  EXPECT_EQ(int(workshop.GetCraftingTasks().size()), slots) << "a plank was lost";
  economy.SetResourceAmount("Stone", 0);
  // With the stone gone, the second plank fits, and the emptied task frees its slot.
  workshop.Harvest();
  EXPECT_EQ(economy.GetResourceAmount("Plank"), planks + 2);
  EXPECT_EQ(int(workshop.GetCraftingTasks().size()), slots - 1);

  const auto rest = workshop.GetFirstCompleteTask();
  workshop.FinishCrafting(workshop.GetCraftingTasks().front());
  while (!workshop.GetCraftingTasks().empty()) workshop.FinishCrafting(workshop.GetCraftingTasks().front());
  workshop.FinishCrafting(rest);  // once more does nothing
  // No task is left at this point, so there is no shortest one to pick and the call must change
  // nothing.
  workshop.CompleteShortestTask();
  EXPECT_EQ(World().GetPeopleManager().GetAvailablePeopleCount(), int(People().size()));
}

TEST_F(ProductionTest, CraftingCountsTimeAwayOnce) {
  auto& workshop = Find<CraftingBuilding>("Workshop");
  workshop.StartCrafting(*CraftingDatabase::Instance().GetRecipeById("MakeFishingRod"), 1);  // three minutes
  Step();
  SaveAndReload(90);
  // The recipe takes 180 seconds, so 90 away leave 90. Counting the absence twice would leave
  // nothing.
  EXPECT_NEAR(Find<CraftingBuilding>("Workshop").GetCraftingTimeLeft(), 90, 3);
  SaveAndReload(120);
  EXPECT_TRUE(Find<CraftingBuilding>("Workshop").IsCraftingCompleted());
}

// Loads saved jobs whose table rows are missing, and later the same jobs with rows.
TEST_F(ProductionTest, AJobWithoutARowWaitsAndThenTakesOnlyFreeVillagers) {
  const auto& people = World().GetPeopleManager();
  const int everybody = people.GetPopulationCount();
  // The tests above the camp's own buildings need the returned pointer, because SetUp has already
  // loaded a Workshop and a SunnyField with the same IDs.
  const auto load = [&](const char* id, const char* jobs) {
    return World().LoadBuildingFromJSON(Json::Parse(SavedBuilding(id, 30, 30, jobs)));
  };
  auto* workshop = dynamic_cast<CraftingBuilding*>(
      load("Workshop", R"(,"CTasks":[{"Recipe":"MakeGold","Duration":60,"Elapsed":9,"Claimed":1,"Workers":[0]}])"));
  auto* field = dynamic_cast<HarvestableBuilding*>(
      load("SunnyField", R"(,"HAction":"DigGold","HDuration":600,"HElapsed":9,"HWorkers":[0,1])"));
  Step(2);
  // The saved worker numbers must not reserve anybody while the job cannot run.
  EXPECT_EQ(people.GetAvailablePeopleCount(), everybody);
  // A waiting task still occupies its slot, so the player cannot fill it with something else.
  EXPECT_EQ(workshop->CraftingSlotsFree(), workshop->CraftingSlotsUnlocked() - 1);
  // The qualified name selects the Serialize of Building even where a derived class declares its
  // own.
  const Json task = workshop->Building::Serialize()["CTasks"][0], harvest = field->Building::Serialize();
  // The job is written back with all its saved values, including the progress of 9 seconds and the
  // worker list, so it can resume once its row exists. Only the Suspended mark is added.
  EXPECT_EQ(task.Write(),
            R"({"Recipe":"MakeGold","Duration":60,"Elapsed":9,"Claimed":1,"Workers":[0],"Suspended":true})");
  EXPECT_EQ(harvest["HAction"].AsText(), "DigGold");
  EXPECT_EQ(harvest["HWorkers"].Size(), 2u);
  const auto buttons = field->GetContextButtons();
  EXPECT_EQ(std::ranges::count(buttons, "SunnyCorn1", &ContextButton::m_ID), 0) << "the field has a job";
  // Cancelling is the way out of a job that cannot run, so a suspended field has to offer it once.
  ASSERT_EQ(std::ranges::count(buttons, "CancelHarvest", &ContextButton::m_ID), 1);
  field->OnContextButton(ContextButton("CancelHarvest", ""));
  EXPECT_FALSE(field->IsSuspended());

  auto& stream = Find("Stream");
  // Leaves exactly two villagers free, one fewer than the three that the saved harvest below asks
  // for.
  Harvest(stream, "FetchWater", everybody - 2);
  field = dynamic_cast<HarvestableBuilding*>(load(
      "SunnyField", R"(,"HAction":"SunnyCorn1","HDuration":600,"HElapsed":9,"HWorkers":[0,1,2],"HSuspended":true)"));
  Step(2);
  EXPECT_FALSE(field->IsHarvesting()) << "only two villagers are free";
  // Frees the crew of the stream, so the waiting harvest finds its three workers and starts
  // without any action by the player.
  stream.CancelHarvesting();
  Step(2);
  EXPECT_TRUE(field->IsHarvesting());
  EXPECT_EQ(people.GetAvailablePeopleCount(), everybody - 3);
}

// ---- scavenging ----

TEST_F(ProductionTest, AScavengingSpotGivesOneRewardAndDisappears) {
  ASSERT_TRUE(StepUntil([] { return ScavengableBuilding::ScavengableCount() >= 5; }, 30))
      << "no scavenging spot appeared";
  // The reference turns false once the spot is destroyed, which the wait below uses to notice that
  // it has disappeared.
  const Ref<ScavengableBuilding> find = World().GetScavengeManager().FindAllScavengables().at(0);
  find->OnContextButton(ContextButton("Scavenge", ""));
  const std::string reward = find->ScavengeReward();
  ASSERT_FALSE(reward.empty());
  ASSERT_TRUE(StepUntil([&] { return !find; }, 240));
  EXPECT_EQ(CountLoads(reward.c_str()), 1);
  // The scavenger still carries the reward and is not free until it is delivered, hence one fewer.
  EXPECT_EQ(World().GetPeopleManager().GetAvailablePeopleCount(), int(People().size()) - 1);
}

TEST_F(ProductionTest, RewardsThatThePlayerLacksAreMoreLikely) {
  const auto& table = ScavengeDatabase::Instance();  // berry bushes: berries 6 or 12, herbs 3 or 9
  const auto shareOfBerries = [&] {
    int berries = 0;
    // The comparison adds 1 for berries and 0 otherwise. With 4000 draws the share varies by less
    // than .01 in a typical run, so the tolerance of .03 rarely fails by chance.
    for (int i = 0; i < 4000; i++) berries += table.GetRandomRewardForLevel("BerryBush", 5)->m_Reward == "Berries";
    return float(berries) / 4000;
  };
  Economy::Instance().SetResourceAmount("Berries", 1);
  Economy::Instance().SetResourceAmount("Herbs", 1);
  // The player owns both, so the lower weights count: 6 of 6 + 3.
  EXPECT_NEAR(shareOfBerries(), 6 / 9.f, .03f);
  Economy::Instance().SetResourceAmount("Berries", 0);
  // Without berries their weight rises to 12 while herbs stay at 3, so the share grows from .67 to
  // .8.
  EXPECT_NEAR(shareOfBerries(), 12 / 15.f, .03f);
  EXPECT_EQ(table.GetRandomRewardForLevel("BerryBush", 1)->m_Reward, "Berries");
  // An unknown building gives null, so callers have to check the result before they read the
  // reward.
  EXPECT_EQ(table.GetRandomRewardForLevel("Palace", 1), nullptr);
}

TEST_F(ProductionTest, ScavengingSpotsReappearWhileThePlayerIsAway) {
  ScavengeManager& manager = World().GetScavengeManager();
  ASSERT_TRUE(StepUntil([] { return ScavengableBuilding::ScavengableCount() >= 5; }, 30));
  // Lets the number of spots settle, so that it can serve as the level to which the later checks
  // return.
  Step(20 * 40);
  const int usual = ScavengableBuilding::ScavengableCount();
  manager.ClearAllScavengableBuildings();
  // The cleared buildings are gone from the count only after a step.
  Step();
  ASSERT_EQ(ScavengableBuilding::ScavengableCount(), 0);
  Clock::Advance(3600);
  Step(20);
  EXPECT_EQ(ScavengableBuilding::ScavengableCount(), usual);
  // Fills the spawn locations beyond the usual number, so that RemoveExcessBuildings has something
  // to take away.
  manager.PopulateAllSpawnLocations(false);
  Step();
  EXPECT_GT(ScavengableBuilding::ScavengableCount(), usual);
  manager.RemoveExcessBuildings();
  Step();
  EXPECT_EQ(ScavengableBuilding::ScavengableCount(), usual);
}

// ---- fishing ----

TEST_F(ProductionTest, TheBoatTakesItsCrewToEverySpotAndHomeAgainByWater) {
  ReachLevel(20);
  FishingBoat& boat = *FishingBoat::GetInstance();
  const Vector3 mooring = boat.GetObject().GetPosition();
  for (const char* id : {"FishingSpot1", "FishingSpot2", "FishingSpot3"}) {
    auto& spot = Find<FishingSpot>(id);
    // The action is offered only with a rod in stock. Setting it for each spot keeps a round
    // independent of what the previous one left.
    Economy::Instance().SetResourceAmount("FishingRod", 1);
    ASSERT_FALSE(spot.GetFilteredHarvestActions().empty()) << id;
    const HarvestAction& action = *spot.GetFilteredHarvestActions()[0];
    ASSERT_TRUE(spot.IsHarvestingAllowed()) << id;
    Harvest(spot, action.ActionId().c_str(), 3);
    EXPECT_FALSE(Find<FishingSpot>("FishingSpot2").IsHarvestingAllowed()) << "two crews at once";
    // Waits until the boat reaches the state and checks on the way that the ground beneath it lies
    // below height 0, which means water. A failure also ends the wait, so a boat on land is not
    // reported again at every step until the time runs out.
    const auto sails = [&](FishingBoat::BoatState goal, float seconds) {
      return StepUntil(
          [&] {
            const Vector3 position = boat.GetObject().GetPosition();
            EXPECT_LT(World().GetTerrainHeight(position.x, position.z), 0)
                << id << " " << position.x << " " << position.z;
            return boat.GetState() == goal || HasFailure();
          },
          seconds);
    };
    ASSERT_TRUE(sails(FishingBoat::eAtFishingSpot, 120)) << id;
    EXPECT_LT(distance(boat.GetObject().GetPosition(), spot.GetPosition()), 1);
    ASSERT_TRUE(StepUntil([&] { return spot.GetHarvestTimeRatio() > 0; }, 5)) << "nobody fishes at " << id;
    // Skips the rest of the fishing time, and the steps after it let the spot notice that the
    // harvest is over.
    Clock::Advance(spot.GetHarvestTimeLeft());
    Step(2);
    EXPECT_FALSE(spot.IsHarvesting());
    const std::string fish = action.GetResourceId(Season::eUnknown);
    EXPECT_EQ(CountLoads(fish.c_str()), int(action.GetAmountOnComplete(3))) << id;
    ASSERT_TRUE(sails(FishingBoat::eOnShore, 120)) << id;
    EXPECT_LT(distance(boat.GetObject().GetPosition(), mooring), .6f);
    const auto& piles = Store::GetInstance()->GetPendingResources();
    ASSERT_TRUE(StepUntil(
        [&] { return piles.Has(fish) && piles.Find(fish)->get()->GetCount() == int(action.GetAmountOnComplete(3)); },
        120))
        << "the catch of " << id << " did not reach the store";
    // The next round expects its pile to equal its own catch, so nothing may be left over from
    // this one.
    ClaimAll();
  }
}

TEST_F(ProductionTest, TheBoatWaitsForTheWholeCrew) {
  ReachLevel(20);
  const FishingBoat& boat = *FishingBoat::GetInstance();
  const auto isOnBoard = [](const auto& person) { return person->GetAICharacter()->IsOnboardBoat(); };
  auto &stream = Find("Stream"), &spot = Find("FishingSpot1");
  Harvest(stream, "FetchWater", 3);
  ASSERT_TRUE(StepUntil([&] { return stream.GetHarvestTimeRatio() > 0; }, 60));
  stream.CancelHarvesting();  // the same villagers go fishing at once

  Economy::Instance().SetResourceAmount("FishingRod", 1);
  Harvest(spot, spot.GetFilteredHarvestActions()[0]->ActionId().c_str(), 5);
  // Puts one villager close to the boat, so that he boards long before the others, who still have
  // to walk.
  People()[0]->GetAICharacter()->TeleportToLocation({36, .4f, -33.5f});
  ASSERT_TRUE(StepUntil([&] { return isOnBoard(People()[0]); }, 60));
  ASSERT_FALSE(std::ranges::all_of(People(), isOnBoard));

  // A celebration and then a gathering interrupt the walkers. The boat must not mistake this for a
  // complete crew and leave with those on board.
  AICharacter::SetGlobalCelebration(true);
  Step(200);
  AICharacter::SetGlobalCelebration(false);
  CampFire::GetInstance()->SetGatherAtFire(true);
  Step(200);
  CampFire::GetInstance()->SetGatherAtFire(false);
  EXPECT_EQ(boat.GetState(), FishingBoat::eOnShore);
  ASSERT_TRUE(StepUntil([&] { return boat.GetState() != FishingBoat::eOnShore; }, 120));
  // The crew of five is the whole population here, so checking everybody is the same as checking
  // the crew.
  EXPECT_TRUE(std::ranges::all_of(People(), isOnBoard));
}

// ---- expeditions ----

TEST_F(ProductionTest, TheBuildersOfTheBoatHouseWorkSideBySide) {
  auto& house = Find<BoatHouse>("BoatHouse");
  house.SetLevel(3);
  house.StartUpgrade();
  std::vector<const AICharacter*> crew;
  for (const auto& person : People())
    if (person->GetAllocatedBuilding() == &house) crew.push_back(person->GetAICharacter().Get());
  ASSERT_GT(crew.size(), 2u);
  // The boat house uses allocated people both for upgrades and for expeditions, so the name of
  // their action has to follow the job that is really running.
  EXPECT_EQ(house.GetCurrentActionName(*crew[0]->GetPerson()), "Action_Upgrading") << "they are not at sea";
  const int whole = house.GetUpgradeTimeLeft();
  ASSERT_TRUE(StepUntil([&] { return house.GetUpgradeTimeLeft() < whole; }, 120)) << "the work does not start";
  // Positions are compared only after everybody stands still, since villagers may pass close to
  // each other while walking.
  ASSERT_TRUE(StepUntil([&] { return std::ranges::none_of(crew, &AICharacter::IsTravelling); }, 60));
  // The inner loop stops before i, so each pair is compared once and nobody is compared with
  // himself.
  for (size_t i = 0; i < crew.size(); i++)
    for (size_t other = 0; other < i; other++)
      EXPECT_GT(horizontalDistance(crew[i]->GetPosition(), crew[other]->GetPosition()), .4f);
}

TEST_F(ProductionTest, AnExpeditionBringsACrateAndIsNotOfferedAgain) {
  auto& house = Find<BoatHouse>("BoatHouse");
  EXPECT_FALSE(house.IsExpeditionAllowed());
  house.SetLevel(2);
  Step(2);
  ASSERT_TRUE(house.IsExpeditionAllowed());
  const SceneObject* boat = Scenes::Find("/ColonizerBoat");
  ASSERT_TRUE(boat);
  // Remembered while the boat is moored, to tell later whether it has left and come back.
  const Vector3 dock = boat->GetPosition();

  const int first = house.GetExpeditionData()->m_Data->m_ID;
  const auto crew = World().GetPeopleManager().AllocatePeople(2, &house, Person::eHarvesting);
  house.StartExpedition(crew, 10 * kMinute);
  Step(40);
  EXPECT_EQ(house.GetExpeditionTimeLeft(), 10 * kMinute) << "the time runs before the crew has arrived";
  // Waits until more than five seconds have run, which gives the boat time to move away from the
  // dock.
  ASSERT_TRUE(StepUntil([&] { return house.GetExpeditionTimeLeft() < 10 * kMinute - 5; }, 120));
  EXPECT_TRUE(crew[0]->GetAICharacter()->IsInsideBuilding());
  EXPECT_GT(distance(boat->GetPosition(), dock), 5);

  SaveAndReload(8 * kMinute);
  const auto& roots = Scenes::GetRoots();
  // The boat is a root object of the scene, so a reload that kept the old one would leave two.
  EXPECT_EQ(std::count_if(roots.begin(), roots.end(), [](auto* root) { return root->GetName() == "ColonizerBoat"; }),
            1);
  auto& same = Find<BoatHouse>("BoatHouse");
  // Of 600 seconds, a little over 5 passed before saving and 480 during the absence, which leaves
  // about 115.
  EXPECT_NEAR(same.GetExpeditionTimeLeft(), 2 * kMinute - 5, 5);
  Clock::Advance(3 * kMinute);
  Step(2);
  ASSERT_TRUE(same.HasCompletedExpedition());
  // The boat is looked up again because the pointer from before the reload may belong to a
  // destroyed object.
  EXPECT_LT(distance(Scenes::Find("/ColonizerBoat")->GetPosition(), dock), .1f) << "the boat is still at sea";
  // Collecting the result frees the crew and records the expedition as used, so the next one
  // offered must have another ID.
  same.Harvest();
  EXPECT_EQ(World().GetPeopleManager().GetAvailablePeopleCount(), int(People().size()));
  EXPECT_EQ(same.GetUsedExpeditionIDS(), std::vector<int>{first});
  EXPECT_NE(same.GetExpeditionData()->m_Data->m_ID, first);
}

TEST_F(ProductionTest, ExpeditionsLeaveAsSoonAsTheWholeCrewHasArrived) {
  auto& house = Find<BoatHouse>("BoatHouse");
  house.SetLevel(2);
  for (int expedition = 1; expedition <= 3; expedition++) {
    const auto crew = World().GetPeopleManager().AllocatePeople(5, &house, Person::eHarvesting);
    house.StartExpedition(crew, 10 * kMinute);
    // Counts the checks in which no member of the crew walks although the expedition has not been
    // seen to start. A few are normal around arrival, but ten would mean that somebody stands
    // still without being counted as arrived.
    int stepsWithoutMovement = 0;
    ASSERT_TRUE(StepUntil(
        [&] {
          const auto isWalking = [](const auto& person) { return person->GetAICharacter()->IsTravelling(); };
          if (std::ranges::none_of(crew, isWalking)) stepsWithoutMovement++;
          return house.GetExpeditionData()->m_AllPeopleArrived;
        },
        200));
    EXPECT_LT(stepsWithoutMovement, 10) << "the crew of expedition " << expedition << " waits beside the door";
    // Ends the expedition at once. The reward is collected two steps later, which frees the five
    // villagers for the next round.
    house.SpeedUpExpedition();
    Step(2);
    house.Harvest();
    Step(1200);  // the villagers walk back to the camp
  }
}

// ---- time away ----

// Every job begins during a gathering, so nobody has reached any of them when the player leaves.
TEST_F(ProductionTest, TimeAwayCountsOnceForEveryJobAlsoDuringAGathering) {
  ReachLevel(20);
  // Eight jobs run at the same time and each needs its own workers.
  for (int i = 0; i < 5; i++) World().GetPeopleManager().DBGSpawnPerson();
  for (const char* tool : {"Pickaxe", "FishingRod"}) Economy::Instance().SetResourceAmount(tool, 1);
  ASSERT_TRUE(StepUntil([] { return ScavengableBuilding::ScavengableCount() > 0; }, 30));
  CampFire& fire = *CampFire::GetInstance();
  fire.SetGatherAtFire(true);

  Building &store = *Store::GetInstance(),
           &boulder = *World().LoadBuildingFromJSON(Json::Parse(SavedBuilding("Boulder", 30, 30)));
  auto& workshop = Find<CraftingBuilding>("Workshop");
  auto &field = Find("SunnyField"), &spot = Find("FishingSpot1");
  auto& house = Find<BoatHouse>("BoatHouse");
  ScavengableBuilding& bush = *World().GetScavengeManager().FindAllScavengables().at(0);
  store.StartUpgrade();
  boulder.OnContextButton(ContextButton("Remove", ""));
  // A repair needs damage first, and this amount is enough to start one.
  fire.ApplyDamage(1000);
  fire.StartRepair();
  workshop.StartCrafting(*CraftingDatabase::Instance().GetRecipeById("MakeFishingRod"), 1);
  for (HarvestableBuilding* place : {&field, &spot})
    Harvest(*place, place->GetFilteredHarvestActions().at(0)->ActionId().c_str(), 1);
  bush.OnContextButton(ContextButton("Scavenge", ""));
  house.SetLevel(2);
  house.StartExpedition(World().GetPeopleManager().AllocatePeople(1, &house, Person::eHarvesting), 10 * kMinute);

  // Reads all eight times under a name, so that a failed comparison shows which job is wrong.
  const auto getTimesLeft = [&] {
    return std::map<std::string, int>{
        {"upgrade", store.GetUpgradeTimeLeft()},      {"removal", boulder.GetRemovalTimeLeft()},
        {"repair", fire.GetRepairTimeLeft()},         {"crafting", workshop.GetCraftingTimeLeft()},
        {"harvest", field.GetHarvestTimeLeft()},      {"fishing", spot.GetHarvestTimeLeft()},
        {"scavenging", bush.GetScavengingTimeLeft()}, {"expedition", house.GetExpeditionTimeLeft()}};
  };
  Step(2);
  const auto whole = getTimesLeft();
  // A jump of 29 seconds is still taken for a delay between steps, while the 35 seconds below
  // count as an absence. The limit lies between the two.
  Clock::Advance(29);
  Step(2);
  EXPECT_EQ(getTimesLeft(), whole) << "a slow computer is no time away";
  Clock::Advance(35);
  Step(2);
  auto rest = getTimesLeft();
  // Everyone is at the fire, yet each job must lose the 35 seconds exactly once: 0 would mean it
  // was ignored, 70 that it was counted twice.
  for (const auto& [job, time] : whole) EXPECT_NEAR(rest[job], time - 35, 1) << job;
  Step(400);
  auto later = getTimesLeft();
  later["expedition"] = rest["expedition"];  // whose crew is at sea now
  EXPECT_EQ(later, rest) << "the gathering is still on";

  // Destroys the workshop before another absence of 35 seconds, which must then leave the crafting
  // time untouched.
  workshop.ApplyDamage(1000);
  Step();
  Clock::Advance(35);
  Step(2);
  EXPECT_EQ(workshop.GetCraftingTimeLeft(), rest["crafting"]) << "nobody works in a ruin";
  // The repair, in contrast, counts both absences, 70 seconds in all, and is finished by now
  // although the gathering never ended.
  EXPECT_TRUE(!fire.IsBeingRepaired() && fire.GetHP() == fire.GetMaxHP());
}

}  // namespace
