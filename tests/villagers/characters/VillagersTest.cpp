#include <gmock/gmock.h>
#include <map>

#include "core/framework/config/GameCheats.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "economy/PeopleManager.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "villagers/VillagersFixture.h"
#include "villagers/characters/AIManager.h"
#include "villagers/fishing/FishingBoat.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/states/CharacterStateAtBuilding.h"
#include "villagers/states/CharacterStateCelebrate.h"
#include "villagers/states/CharacterStateGatherAtFire.h"
#include "villagers/states/CharacterStateIdle.h"
#include "villagers/states/CharacterStateReturnResourceToStore.h"
#include "world/CampFire.h"
#include "world/Store.h"

namespace {

using Person = PeopleManager::Person;

float flatDistance(Vector3 a, Vector3 b) { return distance(Vector2(a.x, a.z), Vector2(b.x, b.z)); }

class VillagersTest : public VillagersFixture {
 protected:
  void SetUp() override {
    LoadBuildings(SavedBuilding("CampFire", 14, 4) + "," + SavedBuilding("Store", 24, 12) + "," +
                  SavedBuilding("ToolShed", 7.5f, 14.5f));
    Step(10);
    ASSERT_GE(People().size(), 5u);
    ASSERT_TRUE(GetCharacter(0).GetStateMachine());
  }
  AICharacter& GetCharacter(size_t i) const { return *People()[i]->GetAICharacter(); }
  template <class State>
  bool IsIn(size_t i) const {
    return GetCharacter(i).GetStateMachine()->IsIn<State>();
  }
  Building& Shed() const { return *World().FindBuildingByID("ToolShed"); }
};

TEST_F(VillagersTest, WalkToWorkAndCarryTheYieldToTheStore) {
  Person& person = *People()[0];
  person.AllocateToBuilding(&Shed(), Person::eHarvesting);
  int stepsAtRest = 0;
  ASSERT_TRUE(StepUntil(
      [&] {
        stepsAtRest = GetCharacter(0).IsTravelling() ? 0 : stepsAtRest + 1;
        return person.IsAtAllocatedBuilding() && stepsAtRest > 5;
      },
      40));
  EXPECT_TRUE(IsIn<CharacterStateAtBuilding>(0));
  const Vector3 toShed = normalised(Shed().GetPosition() - GetCharacter(0).GetPosition());
  EXPECT_GT(glm::dot(toShed, GetCharacter(0).GetObject().GetForward()), .9f);

  person.DeAllocate();
  person.SetCarryingResource("Wood", 3, &Shed());
  const auto& underWay = Store::GetInstance()->GetCarryingResources();
  const auto& waiting = Store::GetInstance()->GetPendingResources();
  ASSERT_TRUE(StepUntil([&] { return !underWay.IsEmpty(); }, 2));
  Step(40);
  EXPECT_LT(distance((*underWay.begin()).second->m_Position, GetCharacter(0).GetPosition()), .1f);

  // An interruption on the way must not count the load twice.
  AICharacter::SetGlobalCelebration(true);
  Step(40);
  AICharacter::SetGlobalCelebration(false);
  ASSERT_TRUE(StepUntil([&] { return waiting.Has("Wood"); }, 40));
  EXPECT_TRUE(underWay.IsEmpty());
  EXPECT_EQ((*waiting.Find("Wood"))->m_People.size(), 1u);
  EXPECT_TRUE(StepUntil([&] { return !GetCharacter(0).IsTravelling(); }, 10));
  EXPECT_LT(flatDistance((*waiting.Find("Wood"))->m_Position, GetCharacter(0).GetPosition()), 3);

  person.ClearCarryingResource();
  Step(2);
  EXPECT_TRUE(IsIn<CharacterStateIdle>(0));
}

TEST_F(VillagersTest, DeliverAgainWhenTheStoreIsMoved) {
  Person& person = *People()[0];
  person.SetCarryingResource("Wood", 3, &Shed());
  Store& store = *Store::GetInstance();
  ASSERT_TRUE(StepUntil([&] { return store.GetPendingResources().Has("Wood"); }, 60));
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_MOVED, Ref<Component>(&Shed()));
  EXPECT_TRUE(store.GetPendingResources().Has("Wood"));
  store.GetObject().SetPosition(store.GetPosition() - Vector3(10, 0, 0));
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_MOVED, Ref<Component>(&store));
  EXPECT_FALSE(store.GetPendingResources().Has("Wood"));
  ASSERT_TRUE(StepUntil([&] { return store.GetPendingResources().Has("Wood"); }, 60));
  EXPECT_EQ((*store.GetPendingResources().Find("Wood"))->m_People.size(), 1u);
}

TEST_F(VillagersTest, GatherAtTheFireAndReturnToWork) {
  Person& person = *People()[0];
  person.AllocateToBuilding(&Shed(), Person::eHarvesting);
  ASSERT_TRUE(StepUntil([&] { return person.IsAtAllocatedBuilding(); }, 40));
  CampFire& fire = *CampFire::GetInstance();
  fire.SetGatherAtFire(true);
  EXPECT_TRUE(StepUntil(
      [&] {
        for (const auto& other : People())
          if (flatDistance(other->GetAICharacter()->GetPosition(), fire.GetPosition()) > 5) return false;
        return true;
      },
      40));
  EXPECT_TRUE(IsIn<CharacterStateGatherAtFire>(0));
  fire.SetGatherAtFire(false);
  Step(4);
  EXPECT_TRUE(IsIn<CharacterStateAtBuilding>(0));
  EXPECT_TRUE(IsIn<CharacterStateIdle>(1));
}

TEST_F(VillagersTest, CelebrateTogetherAndFiveSecondsLonger) {
  AICharacter::SetGlobalCelebration(true);
  Step(400);  // no timer runs meanwhile
  for (size_t i = 0; i < People().size(); i++) EXPECT_TRUE(IsIn<CharacterStateCelebrate>(i));
  EXPECT_EQ(GetCharacter(0).GetCurrentAnimationMapping(), AnimationMappings::Celebrate);
  AICharacter::SetGlobalCelebration(false);
  Step(190);
  EXPECT_TRUE(IsIn<CharacterStateCelebrate>(0));
  Step(15);
  EXPECT_TRUE(IsIn<CharacterStateIdle>(0));
}

TEST_F(VillagersTest, ReachTheirDestinationWhileThePlayerIsAway) {
  for (int seconds : {30, 31}) {
    Person& person = *People()[size_t(seconds - 30)];
    AICharacter& character = *person.GetAICharacter();
    character.TeleportToLocation({30, 4, -5});
    person.AllocateToBuilding(&Shed(), Person::eCrafting);
    Step(5);
    ASSERT_TRUE(character.IsTravelling());
    GameClock::FastForwardTime(seconds);
    Step();
    EXPECT_EQ(character.GetDistanceToDesiredLocaiton() < 1, seconds > 30) << seconds;
  }
}

TEST_F(VillagersTest, AreInvisibleInsideABuilding) {
  AICharacter& character = GetCharacter(0);
  const size_t parts = character.GetObject().GetChildCount();
  character.SetInsideBuilding(true);
  Step(2);
  EXPECT_EQ(character.GetObject().GetChildCount(), parts - 1);
  EXPECT_TRUE(character.IsAnimationFinished());
  People()[0]->DeAllocate();
  Step(2);
  EXPECT_EQ(character.GetObject().GetChildCount(), parts);
}

TEST_F(VillagersTest, AreRemovedWithTheirPerson) {
  const Ref<AICharacter> character = &GetCharacter(0);
  const size_t all = World().GetAIManager().GetAllCharacters().size();
  People()[0]->m_IsDead = true;
  Step();
  EXPECT_FALSE(character);
  EXPECT_EQ(World().GetAIManager().GetAllCharacters().size(), all - 1);
}

TEST_F(VillagersTest, EachGetASeatInTheFishingBoat) {
  Building& spot = *World().SpawnBuilding("FishingSpot1", {50, 0, -42});
  for (size_t i = 0; i < 3; i++) People()[i]->AllocateToBuilding(&spot, Person::eHarvesting);
  const auto isOnBoard = [&](size_t i) { return GetCharacter(i).IsOnboardBoat(); };
  ASSERT_TRUE(StepUntil([&] { return isOnBoard(0) && isOnBoard(1) && isOnBoard(2); }, 90));
  Step();
  const Vector3 boat = FishingBoat::GetInstance()->GetObject().GetPosition();
  for (size_t i = 0; i < 3; i++) {
    EXPECT_LT(distance(boat, GetCharacter(i).GetPosition()), 2);
    for (size_t other = 0; other < i; other++)
      EXPECT_GT(distance(GetCharacter(i).GetPosition(), GetCharacter(other).GetPosition()), .9f);
  }
  AICharacter::SetGlobalCelebration(true);
  Step(2);
  EXPECT_TRUE(isOnBoard(1)) << "a celebration took the crew off the boat";
  AICharacter::SetGlobalCelebration(false);
  CampFire::GetInstance()->SetGatherAtFire(true);
  Step(2);
  EXPECT_TRUE(isOnBoard(1)) << "a gathering took the crew off the boat";
  CampFire::GetInstance()->SetGatherAtFire(false);
  // A villager who is assigned to another building leaves the boat.
  People()[0]->AllocateToBuilding(&Shed(), Person::eCrafting);
  Step(3);
  EXPECT_TRUE(IsIn<CharacterStateAtBuilding>(0));
  EXPECT_GT(distance(boat, GetCharacter(0).GetPosition()), 2);
  EXPECT_TRUE(StepUntil([&] { return People()[0]->IsAtAllocatedBuilding(); }, 90));
}

// Full crews at work, carriers with their loads, and the others round the fire.
TEST_F(VillagersTest, NeverStandInsideEachOther) {
  World().LoadWorldFromResources("Levels/EarlyGame");
  ASSERT_TRUE(WaitForWorld());
  World().GetPeopleManager().CreatePeople(40 - int(People().size()), false);
  Step(10);
  const std::vector<std::string> jobs{"Stream", "Workshop", "LumberCamp", "SunnyField"};
  for (size_t i = 0; i < People().size(); i++) {
    People()[i]->DeAllocate();
    if (i / 5 < jobs.size())
      People()[i]->AllocateToBuilding(World().FindBuildingByID(jobs[i / 5]), Person::eHarvesting);
    else if (i < 30)
      People()[i]->SetCarryingResource(i % 2 ? "Wood" : "Water", 1, World().FindBuildingByID("Forest"));
  }
  Step(40 * 40);
  for (int second = 0; second < 100; second++) {
    Step(40);
    for (size_t i = 0; i < People().size(); i++)
      for (size_t other = 0; other < i; other++) {
        if (GetCharacter(i).IsTravelling() || GetCharacter(other).IsTravelling()) continue;
        const Building* work = People()[i]->GetAllocatedBuilding().Get();
        ASSERT_GT(flatDistance(GetCharacter(i).GetPosition(), GetCharacter(other).GetPosition()), .4f)
            << second << " s: " << i << " and " << other << " at " << (work ? work->GetDatabaseID() : "the camp");
      }
  }
}

TEST_F(VillagersTest, DoNotAppearInsideEachOtherAfterALoad) {
  World().GetPeopleManager().CreatePeople(40 - int(People().size()), false);
  Step(10);
  SaveAndReload(0);
  ASSERT_EQ(People().size(), 40u);
  for (size_t i = 0; i < People().size(); i++)
    for (size_t other = 0; other < i; other++)
      EXPECT_GT(flatDistance(GetCharacter(i).GetPosition(), GetCharacter(other).GetPosition()), .4f) << i << other;
}

TEST_F(VillagersTest, StepOutOfABuildingThatIsPlacedOverThem) {
  const auto isOutside = [&](size_t i) {
    const Vector3 position = GetCharacter(i).GetPosition();
    Vector3 nearest;
    return NavMesh::FindNearest(position, 5, NavMesh::kAnywhere, nearest) && flatDistance(position, nearest) < .05f;
  };
  for (size_t i = 0; i < 5; i++) {
    GetCharacter(i).GetStateMachine()->Reset();  // nothing else sends them away
    GetCharacter(i).TeleportToLocation({15 + .5f * float(i), 3.7f, 14});
    GetCharacter(i).CancelMovement();
  }
  Step(2);
  GameCheats::BUILD_MENU_IS_FREE = true;
  World().SpawnBuilding("Workshop", {16, 0, 14});
  Step(4);
  EXPECT_FALSE(isOutside(1));
  EXPECT_TRUE(
      StepUntil([&] { return isOutside(0) && isOutside(1) && isOutside(2) && isOutside(3) && isOutside(4); }, 8));
}

// In these villages, houses cover the visit points of a building or leave no way to them.
TEST_F(VillagersTest, ReachWorkThatHousesAndTheRiverEnclose) {
  struct Village {
    const char* work;
    std::vector<std::tuple<const char*, float, float>> houses;
  };
  const Village villages[] = {
      {"Well",
       {{"Well", 16, 12},
        {"Lighthouse", 16.5f, 16.5f},
        {"Lighthouse", 12.5f, 8.5f},
        {"Lighthouse", 16.5f, 8.5f},
        {"Lighthouse", 20.5f, 8.5f},
        {"Lighthouse", 12.5f, 12.5f},
        {"Lighthouse", 19.5f, 12.5f}}},
      {"PrizeWheel",
       {{"PrizeWheel", -1.5f, 16.5f}, {"ToolShed", -1.5f, 13.5f}, {"Loom", .5f, 19.5f}, {"LanternTree", 1, 15}}},
  };
  for (const auto& [work, houses] : villages) {
    std::string saved = SavedBuilding("CampFire", 14, 0) + "," + SavedBuilding("Store", 24, 2);
    for (const auto& [id, x, z] : houses) saved += "," + SavedBuilding(id, x, z);
    LoadBuildings(saved);
    Step(10);
    Person& person = *People()[0];
    Building* building = World().FindBuildingByID(work);
    person.AllocateToBuilding(building, Person::eHarvesting);
    EXPECT_TRUE(StepUntil([&] { return person.IsAtAllocatedBuilding(); }, 40)) << work;
    person.DeAllocate();
    person.SetCarryingResource("Water", 1, building);
    EXPECT_TRUE(StepUntil([&] { return Store::GetInstance()->GetPendingResources().Has("Water"); }, 60)) << work;
    EXPECT_LT(flatDistance(GetCharacter(0).GetPosition(), Store::GetInstance()->GetPosition()), 5) << work;
    person.ClearCarryingResource();
  }
}

TEST_F(VillagersTest, AnimalsWaitBesideTheirPenWhileItIsImproved) {
  LoadBuildings(SavedBuilding("HenHouse", 8, 10.5f) + "," + SavedBuilding("GoatPen", 20.5f, 10.5f));
  Step(10);
  std::map<AICharacter*, Vector3> animals;
  for (AICharacter* character : Scenes::FindAll<AICharacter>())
    if (character->GetParentBuilding()) animals[character] = character->GetPosition();
  const auto countInside = [&] {
    return std::ranges::count_if(animals, [](const auto& animal) {
      const Building& pen = *animal.first->GetParentBuilding();
      const Vector3 away = glm::abs(animal.first->GetPosition() - pen.GetPosition());
      return away.x < pen.GetGridSize().x / 2 - .1f && away.z < pen.GetGridSize().y / 2 - .1f;
    });
  };
  const auto watch = [&](int seconds) {
    for (int step = 0; step < seconds * 40; step++) {
      Step();
      for (auto& [animal, last] : animals) {
        ASSERT_LT(flatDistance(animal->GetPosition(), last), .1f) << "jumped in step " << step;
        last = animal->GetPosition();
      }
    }
  };
  ASSERT_EQ(countInside(), 5);
  for (const auto& pen : World().GetAllBuildings()) pen->StartUpgrade();
  watch(5);
  EXPECT_EQ(countInside(), 0);
  watch(120);
  EXPECT_EQ(countInside(), 0);
  for (const auto& pen : World().GetAllBuildings()) pen->CompleteUpgrade();
  watch(60);
  EXPECT_EQ(countInside(), 5);
}

TEST_F(VillagersTest, AnimalsInAPenKeepTheirDistance) {
  LoadBuildings(SavedBuilding("HenHouse", 8, 10.5f) + "," + SavedBuilding("GoatPen", 20.5f, 10.5f));
  Step(10);
  for (int second = 0; second < 300; second++) {
    Step(40);
    std::vector<const AICharacter*> animals;
    for (const AICharacter* character : Scenes::FindAll<AICharacter>())
      if (character->GetParentBuilding()) animals.push_back(character);
    ASSERT_EQ(animals.size(), 5u);
    for (size_t i = 0; i < animals.size(); i++)
      for (size_t other = 0; other < i; other++)
        ASSERT_GT(flatDistance(animals[i]->GetPosition(), animals[other]->GetPosition()), .4f) << second << " s";
  }
}

// Runs a village of 30 people for 15 minutes. A walking villager may not stay at the same position.
TEST_F(VillagersTest, NeverGetStuck) {
  World().GetPeopleManager().CreatePeople(30, false);
  std::vector<Building*> places{&Shed(), Store::GetInstance(), CampFire::GetInstance()};
  std::map<const AICharacter*, std::pair<Vector3, int>> stands;  // the position, and the seconds spent there
  int walks = 0;
  for (int second = 0; second < 900; second++) {
    if (second % 30 == 0)
      for (size_t i = 0; i < People().size(); i++) {
        Person& person = *People()[i];
        const size_t job = (i + size_t(second) / 30) % 5;
        if (job < places.size())
          person.AllocateToBuilding(places[job], Person::eHarvesting);
        else
          person.DeAllocate();
        if (job == 4)
          person.SetCarryingResource("Corn", 1, &Shed());
        else
          person.ClearCarryingResource();
      }
    Step(40);
    for (const AICharacter* character : Scenes::FindAll<AICharacter>()) {  // people and animals
      auto& [where, seconds] = stands[character];
      walks += character->IsTravelling();
      seconds = character->IsTravelling() && distance(where, character->GetPosition()) < .01f ? seconds + 1 : 0;
      where = character->GetPosition();
      ASSERT_LT(seconds, 3) << character->GetObject().GetName() << " at " << where.x << " " << where.z;
    }
  }
  EXPECT_GT(walks, 1000);
}

}  // namespace
