/*
 * Checks how villagers are assigned to buildings, restored from damaged saves, added as rewards
 * and taken away. The fixture supplies a world with five villagers. A test changes it through the
 * manager, the wallet or the menus, steps the world where the effect needs time, and then reads
 * the counts.
 */
#include "Kiv/Menus/MenuRoot.h"
#include "economy/EconomyFixture.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "world/Building.h"

namespace {

using Person = PeopleManager::Person;

class PeopleTest : public EconomyFixture {
 protected:
  Ref<Building> Place(const char* id) { return World().SpawnBuilding(id, {14, 0, 4}); }
};

TEST_F(PeopleTest, TheNearestVillagersWorkUntilTheirBuildingIsRemoved) {
  Step(10);
  const Ref<Building> shed = Place("ToolShed");
  ASSERT_TRUE(shed);
  // The load makes the fifth villager unavailable, so a request for nine people yields the other
  // four.
  People()[4]->SetCarryingResource("Wood", 1);
  const auto nearest = Villagers().GetNearestNonAllocatedPerson(shed->GetEntryPointPosition());
  const auto crew = Villagers().AllocatePeople(9, shed, Person::eCrafting);
  ASSERT_EQ(crew.size(), 4u) << "a villager who carries something is not free";
  EXPECT_EQ(crew[0], nearest);
  EXPECT_EQ(Villagers().GetAvailablePeopleCount(), 0);
  EXPECT_EQ(Villagers().GetAllocatedPeopleRatio(), 1);

  // Person 777 is unknown to the manager, so the count rises from 0 to 1 for crew[0] alone.
  Villagers().DeAllocatePeople({crew[0], std::make_shared<Person>(777)});
  EXPECT_EQ(Villagers().GetAvailablePeopleCount(), 1);
  World().RemoveBuilding(shed);
  Step(2);
  EXPECT_EQ(Villagers().GetAvailablePeopleCount(), 4);
}

TEST_F(PeopleTest, ADamagedSaveGivesFiveVillagersWithUniqueIds) {
  const char* sections[] = {
      "null",
      R"({"People":7,"PeopleIndex":"x"})",
      R"({"People":[{"ID":3,"CharName":"Ada"}],"PeopleIndex":0})",
      R"({"c":[{"ID":3,"CharName":"Ada"},{"ID":3},{},7,{"ID":9,"ResourceID":"Wood","ResourceCount":-4}],"d":2})",
  };
  for (const char* section : sections) {
    Villagers().Unload();
    Villagers().DeSerialize(Json::Parse(section));
    ASSERT_EQ(People().size(), 5u) << section;
    for (const auto& person : People()) {
      // If two villagers shared an ID, the lookup could find just one of them and the comparison
      // would fail for the other.
      EXPECT_EQ(Villagers().GetPersonById(person->Id()), person) << section;
      EXPECT_FALSE(person->IsAllocated()) << section;
    }
  }
  // The last section is the one still loaded here; its first entry with ID 3 keeps the name
  // although a later entry repeats the ID.
  EXPECT_EQ(People()[0]->Name(), "Ada");
}

TEST_F(PeopleTest, NewVillagersWaitUntilNoPopupIsShown) {
  OpenMenus();
  EXPECT_EQ(Villagers().ProcessPopulationAdjustment(false), "");  // resets the counters of the season
  ASSERT_TRUE(MenuRoot::Instance()->ShowPopup("Question"));
  Wallet().SetUnclaimedPeopleRewards(3);
  Step(5);
  EXPECT_EQ(Villagers().GetPopulationCount(), 5);
  EXPECT_EQ(Villagers().ProcessPopulationAdjustment(true), "close popups first");

  MenuRoot::Instance()->RemovePopup();
  ASSERT_TRUE(StepUntil([this] { return Villagers().GetPopulationCount() == 8; }, 5));
  EXPECT_EQ(Wallet().UnclaimedPeopleRewards(), 0);
  EXPECT_FALSE(People()[7]->m_RevealedOnShelterMenu);
  // The three villagers arrive together and count as one increase.
  EXPECT_EQ(StatsManager::Instance().GetStat("PopulationIncrease"), 1);
  const std::string report = Villagers().ProcessPopulationAdjustment(true);
  EXPECT_NE(report.find("\n No increases today:False\n1 < "), std::string::npos) << report;
}

TEST_F(PeopleTest, OnlyIdleVillagersLeave) {
  const Ref<Building> shed = Place("ToolShed");
  Villagers().AllocatePeople(4, shed, Person::eCrafting);
  // Four of the five are at work, so the first call takes the idle one and the second finds nobody
  // to take.
  Villagers().TriggerPopulationDecrease();
  EXPECT_EQ(Villagers().GetPopulationCount(), 4);
  Villagers().TriggerPopulationDecrease();
  EXPECT_EQ(Villagers().GetPopulationCount(), 4) << "the others are working";
}

}  // namespace
