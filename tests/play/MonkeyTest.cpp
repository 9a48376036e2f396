// TAVRIN_MONKEY=SEED[,GESTURES] replaces the fixed seed and length of these tests, and prints every gesture.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <optional>

#include "core/framework/data/SaveGameFormat.h"
#include "core/shell/DeveloperMenu.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/PopupGate.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/context/ContextButton.h"
#include "hud/overlay/HealthBar.h"
#include "play/FakeServices.h"
#include "play/Monkey.h"
#include "play/Player.h"
#include "play/VisibleTargets.h"
#include "quests/QuestData.h"
#include "quests/tutorial/QuestTypeTutorialPromptBuild.h"
#include "quests/types/QuestType.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "world/Building.h"
#include "world/WeatherEvent.h"
#include "world/WeatherManager.h"

namespace {

std::string shortKey(std::string_view key) { return std::string(SaveGameFormat::GetOptimisedID(key)); }

// The ids in all lists of workers of a saved building.
void collectWorkers(const Json& saved, std::vector<int>& ids) {
  static const std::string kLists[] = {
      shortKey("Builders"), shortKey("RepairPeople"), "HWorkers", "SWorkers", "Workers", "People"};
  for (const auto& [key, value] : saved.Members()) {
    if (std::ranges::count(kLists, key) == 0)
      collectWorkers(value, ids);
    else
      for (const auto& id : value.Members()) ids.push_back(id.value.AsInt());
  }
}

// A load restarts the quests' timers, and takes a lesson back to a phase in which it can begin.
bool mayChangeByLoading(const std::string& key) {
  return key == shortKey("Expire") || key == shortKey("NextSpawn") || key == "Phase";
}

std::string listMembersOnlyIn(const Json& one, const Json& other, const std::string& prefix) {
  std::string lines;
  for (const Json::Member& member : one.Members())
    if (std::ranges::count(other.Members(), member) == 0)
      lines += prefix + member.name.AsText() + member.value.Write() + "\n";
  return lines;
}

// One line for each value in which two saves differ.
std::string listDifferences(const Json& before, const Json& after, const std::string& path = "") {
  if (before.Write() == after.Write()) return "";
  if (before.Size() != after.Size())
    return path + " has changed its size\n" + listMembersOnlyIn(before, after, "  lost ") +
           listMembersOnlyIn(after, before, "  new ");
  if (before.Size() == 0) return path + ": " + before.Write() + " became " + after.Write() + "\n";
  std::string lines;
  for (size_t i = 0; i < before.Size(); i++) {
    const auto& [name, value] = before.Members()[i];
    const std::string key = name.AsText();
    if (mayChangeByLoading(key)) continue;
    lines += before.IsArray() ? listDifferences(value, after[i], path + "/" + std::to_string(i))
                              : listDifferences(value, after[key], path + "/" + key);
  }
  return lines;
}

std::string describeLessons() {
  std::string text = "Lessons:";
  for (const auto& step : QuestManager::Instance().GetActiveTutorialQuests()) text += " " + step->Data().m_Id;
  return text + ". ";
}

// The monkey may have spent what the next building costs. A person would earn it again, but a TutorialBot does not.
bool hasFollowedAllLessons() {
  const auto isUnaffordable = [](const auto& step) {
    return dynamic_cast<QuestTypeTutorialPromptBuild*>(step.get()) &&
           !Economy::Instance().HasResourcesToBuy(EconomyDatabase::Instance().GetEntry(step->Data().m_Data, 1), true);
  };
  const QuestManager& quests = QuestManager::Instance();
  return quests.IsTutorialComplete() || std::ranges::any_of(quests.GetActiveTutorialQuests(), isUnaffordable);
}

// A load ends this storm, and its lesson starts it anew.
bool isLessonStormRaging() {
  const auto& weather = WeatherManager::Instance().GetCurrentWeather();
  return weather && weather->m_ID == "TutorialStorm";
}

struct Outing {
  std::string village;  // "NewGame", "LaterLessons" (a new game, played until the kitchen is built) or a prepared one
  bool hasServices;
  uint32_t seed;
};
void PrintTo(const Outing& outing, std::ostream* stream) {
  *stream << outing.village << (outing.hasServices ? "WithServices" : "");
}

class MonkeyPlay : public Player, public testing::WithParamInterface<Outing> {
 protected:
  void SetUp() override {
    DeveloperMenu::s_IsAllowed = true;
    if (GetParam().hasServices) {
      m_services.emplace();
      ExpectError("Rewarded video failed");
      ExpectError("Purchased FAILED");
      ExpectError("IAPManager: Initialization failed");
    }
    const std::string& village = GetParam().village;
    if (village != "NewGame" && village != "LaterLessons") {
      Player::SetUp();
      LoadVillage(village);
      ASSERT_TRUE(World().ForceSaveNow());  // or an early power cut would bring back the village of the set-up
      return;
    }
    OpenScreen();
    ASSERT_TRUE(StartWithLessons());
    if (village == "LaterLessons")
      ExpectPlayerToReach([] { return QuestManager::Instance().IsQuestComplete("TutorialBuildKitchen"); });
  }

  static void ExpectNothingNegative() {
    const Economy& economy = Economy::Instance();
    EXPECT_GE(std::min({economy.Coins(), economy.Premium(), economy.Xp(), economy.CasinoSpins()}), 0);
    for (const auto& [resource, amount] : economy.GetAllResources()) EXPECT_GE(amount, 0) << resource;
    for (const Ref<Building>& building : World().GetAllBuildings())
      EXPECT_GE(building->GetHP(), 0) << building->GetDatabaseID();
  }

  static void ExpectEveryVillagerFreeOrAtOneJob() {
    std::map<int, std::string> jobs;
    for (const Ref<Building>& building : World().GetAllBuildings()) {
      std::vector<int> workers;
      collectWorkers(building->Serialize(), workers);
      for (const int id : workers) {
        const auto person = World().GetPeopleManager().GetPersonById(id);
        EXPECT_TRUE(person && person->GetAllocatedBuilding() == building)
            << building->GetDatabaseID() << " counts on villager " << id << ", who does not work there";
        EXPECT_TRUE(jobs.emplace(id, building->GetDatabaseID()).second)
            << "Villager " << id << " works at " << jobs[id] << " and at " << building->GetDatabaseID();
      }
    }
    for (const auto& person : World().GetPeopleManager().GetAllPeople())
      if (const Ref<Building>& building = person->GetAllocatedBuilding()) {
        EXPECT_TRUE(jobs.contains(person->Id()))
            << "Villager " << person->Id() << " is kept at " << building->GetDatabaseID() << " without a job";
      }
  }

  static void ExpectNoBuildingInsideAnother() {
    for (const Ref<Building>& one : World().GetDamageableBuildings())
      for (const Ref<Building>& other : World().GetAllBuildings())
        if (one != other && !one->IsBeingDragged() && !other->IsBeingDragged() && !one->SupportsAutoSell()) {
          EXPECT_FALSE(other->CheckForGridCollision(one->GetPosition(), one->GetGridSize(), false))
              << one->GetDatabaseID() << " overlaps " << other->GetDatabaseID();
        }
  }

  static void ExpectInvariants() {
    ExpectNoBuildingInsideAnother();
    ExpectNothingNegative();
    ExpectEveryVillagerFreeOrAtOneJob();
    EXPECT_TRUE(std::isfinite(glm::length(OnScreen(Vector3(0))))) << "The camera is lost";
    EXPECT_EQ(Device::GetFailure(), "");
  }

  // Nothing covers the island and no menu is open. A selected building that offers nothing only shows its name.
  static bool IsHUDQuiet() {
    if (*whatBlocksPopups({Page::HUD}) || World().ShouldShowLoading() || World().GetDraggingBuilding() ||
        MenuLayer2DSpotlight::GetInstance()->IsSpotVisible())
      return false;
    std::vector<ContextButton> options;
    if (const Ref<Building>& selected = World().GetSelectedBuilding()) selected->AddContextButtons(options);
    return options.empty();
  }

  // The buildings near the middle of the screen whose finished job cannot be seen.
  static std::string ListHiddenFinishedWork() {
    std::string list;
    for (const Ref<Building>& building : World().GetHarvestableBuildings()) {
      const Vector2 position = VisibleTargets::GetBubbleAnchor(*building) / Drawing::GetSize();
      const bool isInView = glm::distance(position, Vector2(.5f)) < .4f;
      if (isInView && !isRuin(*building) && !VisibleTargets::HasBubble(*building))
        list += " " + building->GetDatabaseID();
    }
    return list;
  }

  void ExpectFinishedWorkOnQuietHUD() {
    constexpr int kSteps = 80;  // in which a bubble appears
    std::string hidden;
    for (int step = 0; step < kSteps; step++) {
      if (!IsHUDQuiet()) return;
      hidden = ListHiddenFinishedWork();
      if (hidden.empty()) return;
      Step();
    }
    const Ref<Building>& selected = World().GetSelectedBuilding();
    ADD_FAILURE() << "Finished work shows no bubble:" << hidden << ". Selected is "
                  << (selected ? selected->GetDatabaseID() : "nothing");
  }

  // The build menu opens, and a drag moves the camera.
  bool DoesHUDAnswer() {
    if (!isOnPage(Page::HUD) || isPopupShown()) return false;
    if (MenuLayerHUDBuildMenu::IsOpen() && !MenuLayerHUDBuildMenu::GetInstance()->HasMenuActionWhitelist()) {
      PressBack();
      Pass(1);
    }
    const auto button = Screen::FindButton(MenuLayerHUDBuildMenu::eOpen);
    if (!button || MenuLayerHUDBuildMenu::IsOpen()) return false;
    const Vector2 centre = Drawing::GetSize() / 2.f;
    // A bubble under the finger would take the touch, so each attempt begins elsewhere.
    const int attempt = m_attempts++;
    const Vector2 start = centre + Vector2(attempt % 3 - 1, attempt / 3 % 3 - 1) * 80.f;
    const auto isMovedBy = [&](Vector2 drag) {
      const Vector3 before = World().GetTerrainPosUnderTouch(centre);
      Drag(start, start + drag);
      return glm::distance(World().GetTerrainPosUnderTouch(centre), before) > .5f;
    };
    if (!isMovedBy({150, 0}) && !isMovedBy({-150, 0})) return false;
    Tap(*button);
    Pass(1);
    return MenuLayerHUDBuildMenu::IsOpen();
  }

  // With Esc and visible buttons, and by following the lessons.
  void ExpectPlayerToReach(const std::function<bool()>& goal) {
    if (m_services)
      m_services->adverts.isHoldingAnswers = m_services->store.isHoldingAnswers = m_services->social.isHoldingAnswers =
          false;
    TutorialBot player;
    player.m_isHasty = true;
    EXPECT_TRUE(player.PlayUntil(goal, 900))
        << "The player is stuck. " << describeLessons() << player.DescribeLastActions();
  }

  void ExpectSameVillageAfterLoading() {
    const double date = Clock::GetDate();
    const auto stepWithFrozenClock = [date] {
      Clock::SetDate(date - double(Clock::kStep));
      Step();
    };
    for (int step = 0; step < 4; step++) stepWithFrozenClock();
    Scenes::Pause(true);
    const Json before = World().GenerateSaveGame();
    Scenes::Clear();
    ASSERT_TRUE(Scenes::LoadNow("Main"));
    for (int step = 0; !GameWorld::GetInstance() || !World().IsFullyLoaded(); step++) {
      ASSERT_LT(step, 4000) << "The village does not load";
      // The load screen needs frame time to appear, but a storm must get none.
      if (GameWorld::GetInstance() && World().GetPeopleManager().GetPopulationCount() > 0) Clock::SetTimeScale(0);
      stepWithFrozenClock();
    }
    Clock::SetTimeScale(1);
    const std::string differences = listDifferences(before, World().GenerateSaveGame());
    EXPECT_TRUE(differences.empty()) << differences;
  }

  std::optional<FakeServices> m_services;
  int m_attempts = 4;  // to drag the camera; the first one begins at the centre
};

TEST_P(MonkeyPlay, BreaksNothing) {
  unsigned seed = GetParam().seed, gestures = 100;
  const char* choice = std::getenv("TAVRIN_MONKEY");
  if (choice) std::sscanf(choice, "%u,%u", &seed, &gestures);
  Monkey monkey(seed, m_services ? &*m_services : nullptr);
  monkey.m_isTracing = choice != nullptr;

  // A restart frees a player who is stuck, so long runs must check for that repeatedly and not only at the end.
  constexpr unsigned kRound = 100;
  unsigned made = 0;
  while (made < gestures && !HasFailure()) {
    monkey.MakeGesture();
    ExpectInvariants();
    ExpectFinishedWorkOnQuietHUD();
    if (++made % kRound != 0 && made != gestures) continue;
    if (!HasFailure()) {
      // The storm can break out while the HUD is tried, so it is checked last.
      ExpectPlayerToReach([this] { return DoesHUDAnswer() && !isLessonStormRaging(); });
    }
    if (!HasFailure()) ExpectSameVillageAfterLoading();
  }
  if (!HasFailure()) ExpectPlayerToReach(hasFollowedAllLessons);
  Screenshot("Monkey");
  EXPECT_FALSE(HasFailure()) << "Repeat it with TAVRIN_MONKEY=" << seed << "," << made << ". The last gestures:\n"
                             << monkey.DescribeLastGestures();
}

INSTANTIATE_TEST_SUITE_P(, MonkeyPlay,
                         testing::Values(Outing{"NewGame", false, 1}, Outing{"NewGame", true, 2},
                                         Outing{"EarlyGame", false, 3}, Outing{"EarlyGame", true, 4},
                                         Outing{"MidGame", false, 5}, Outing{"MidGame", true, 6},
                                         Outing{"LateGame", false, 7}, Outing{"LateGame", true, 8},
                                         Outing{"LaterLessons", false, 9}, Outing{"LaterLessons", true, 10}),
                         testing::PrintToStringParamName());

}  // namespace
