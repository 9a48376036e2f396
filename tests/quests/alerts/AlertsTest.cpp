/*
 * Checks the two ways in which the game brings news: alerts inside the game and reminders from the
 * device while it is paused. The alert tests add news directly or cause it through weather, the
 * store and finished buildings, and then read the HUD queue or the list of the session. The
 * reminder tests put a recording service in place of the real one, pause the game and look at what
 * was scheduled.
 */
#include <algorithm>
#include <map>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/files/Files.h"
#include "engine/services/OutsideServices.h"
#include "play/MenuPlayer.h"
#include "quests/alerts/GameAlertManager.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "world/CampFire.h"
#include "world/Store.h"
#include "world/WeatherManager.h"

namespace {

using Alerts = MenuPlayer;

TEST_F(Alerts, OnlyPriorityAlertsPassDuringTheFirstSeconds) {
  GameAlertManager& alerts = GameAlertManager::Instance();
  // This alert comes too early and is dropped rather than delayed; only the priority alert reaches
  // the list.
  alerts.AddAlert("Weather", "early", {});
  alerts.AddPriorityAlert("Mara", "urgent");
  ASSERT_EQ(alerts.GetAllSessionAlerts().size(), 1u);
  EXPECT_FALSE(alerts.GetAllSessionAlerts()[0].m_TargetPos) << "there is no camp fire yet";

  Pass(10);
  LoadVillage("EarlyGame");  // a second load does not silence the alerts again
  auto& queue = alerts.GetHUDAlertQueue();
  // Loading the village may bring news of its own, so the queue is emptied before positions in it
  // are checked.
  queue.clear();
  alerts.AddAlert("Weather", "late", {});
  alerts.AddAlert("Alert_BuildComplete", World().FindBuildingByID("Store"));
  alerts.AddPriorityAlert("Mara", "first");
  ASSERT_EQ(queue.size(), 3u);
  // The priority alert was added last but goes to the front. The other two keep their order.
  EXPECT_EQ(queue[0].m_Message, "first");
  EXPECT_EQ(queue[1].m_TargetPos, &CampFire::GetInstance()->GetObject());
  // An alert made from a building takes its title from it, while one without a target points to
  // the camp fire.
  EXPECT_EQ(queue[2].m_Title, "Store");
  EXPECT_EQ(queue[2].m_Building, World().FindBuildingByID("Store"));
}

TEST_F(Alerts, TheSameNewsWaitsOnlyOnce) {
  Pass(10);
  LoadVillage("EarlyGame");
  GameAlertManager& alerts = GameAlertManager::Instance();
  alerts.GetHUDAlertQueue().clear();
  const auto benches = World().GetAllBuildingsOfType("Bench");
  ASSERT_GE(benches.size(), 2u);
  // Sunny weather brings no alert. A repeated one moves to the back: the storm waits first, but
  // its second arrival puts it behind the gale, and the repair, repeated after each change, ends
  // up behind both.
  for (const char* weather : {"Storm1", "Sunny", "Gale1", "Sunny", "Storm1"}) {
    WeatherManager::Instance().SetWeather(weather);
    alerts.AddAlert("Alert_RepairComplete", benches[0]);
  }
  // The same message about another bench is separate news, because the building is part of the
  // comparison.
  alerts.AddAlert("Alert_RepairComplete", benches[1]);

  std::vector<std::pair<std::string, const Building*>> waiting;
  for (const auto& alert : alerts.GetHUDAlertQueue()) waiting.emplace_back(alert.m_Message, alert.m_Building.Get());
  EXPECT_EQ(waiting, (decltype(waiting){{"Alert_WeatherGale", nullptr},
                                        {"Alert_WeatherStorm", nullptr},
                                        {"Alert_RepairComplete", benches[0].Get()},
                                        {"Alert_RepairComplete", benches[1].Get()}}));
}

TEST_F(Alerts, ALoadIsNewsOnlyWhileItWaitsAtTheStore) {
  Pass(10);
  LoadVillage("EarlyGame");
  auto& queue = GameAlertManager::Instance().GetHUDAlertQueue();
  queue.clear();
  Store& store = *Store::GetInstance();
  const auto& people = World().GetPeopleManager().GetAllPeople();
  // Three people each bring two units of a different resource, so the village needs at least three
  // inhabitants. The index moves on only after the person has been added.
  for (size_t i = 0; const char* resource : {"Wood", "Stone", "Clay"}) {
    people[i]->SetCarryingResource(resource, 2);
    store.AddToPendingResource(people[i++]);
  }
  // Compares the whole queue, order included, with one message for each resource that is still
  // waiting.
  const auto expectNews = [&](const std::vector<std::string>& resources) {
    ASSERT_EQ(queue.size(), resources.size());
    for (size_t i = 0; i < resources.size(); i++)
      EXPECT_EQ(queue[i].m_Message, phraseWith("Alert_ResourceReady", {phrase(resources[i])}));
  };
  expectNews({"Wood", "Stone", "Clay"});

  Economy& economy = Economy::Instance();
  // The planks are set to zero first, so that the used space no longer includes them. The store is
  // then filled up to three free places.
  economy.SetResourceAmount("Plank", 0);
  economy.SetResourceAmount("Plank", economy.GetStoreCapacity() - economy.GetStoreUsed() - 3);
  // Wood takes two of the three free places, so its news goes. Of the two stones only one fits;
  // the other keeps waiting, and so does its news.
  store.ClaimPendingResources("Wood");
  expectNews({"Stone", "Clay"});
  store.ClaimPendingResources("Stone");  // only one of them fits
  expectNews({"Stone", "Clay"});
  store.RemoveFromPendingResources(people[2]);  // as when the store is moved
  expectNews({"Stone"});
}

TEST_F(Alerts, AFinishedBuildingIsNewsButATileOfAPathIsNot) {
  BuildCampFire();
  Pass(10);
  Economy::Instance().SetCoins(100);
  // This is a reference to the live list, so the check below also sees alerts that are added
  // later.
  const auto& alerts = GameAlertManager::Instance().GetAllSessionAlerts();
  const auto wasReported = [&](const char* building) {
    return std::ranges::count(alerts, building, &GameAlertManager::Alert::m_Title) > 0;
  };
  ASSERT_TRUE(PlaceBuilding("SandPath"));
  const Ref<Building> workshop = PlaceBuilding("Workshop");
  ASSERT_TRUE(workshop && WaitUntil([&] { return workshop->HasHarvestAction(); }, 120));
  EXPECT_TRUE(wasReported("Workshop"));
  EXPECT_FALSE(wasReported("SandPath"));
}

// Records reminders instead of handing them to the device. The scheduler lives as long as the
// fixture, as the constructor installs it and the destructor replaces it with a plain service.
class Reminders : public Player {
 protected:
  struct Scheduler : ReminderService {
    void Schedule(const Reminder& reminder) override { byId[reminder.id] = reminder; }
    void CancelAll() override { byId.clear(); }
    std::map<int, Reminder> byId;
  };

  // The service pointer takes ownership of the scheduler, and the assignment in the destructor
  // deletes it. The fixture must not delete it itself.
  Reminders() { OutsideServices::Get().reminders.reset(m_scheduler); }
  ~Reminders() override { OutsideServices::Get().reminders = std::make_unique<ReminderService>(); }

  // Minimises the window and restores it. Returns what was scheduled in between, by text.
  std::map<std::string, ReminderService::Reminder> Minimise() {
    // The reminders are copied while the game is paused, because resuming has to cancel them all.
    // Two with the same text would become one entry here.
    std::map<std::string, ReminderService::Reminder> byText;
    Scenes::Pause(true);
    for (const auto& [id, reminder] : m_scheduler->byId) byText[reminder.text] = reminder;
    Scenes::Pause(false);
    EXPECT_TRUE(m_scheduler->byId.empty());
    return byText;
  }

  Scheduler* m_scheduler = new Scheduler;
};

TEST_F(Reminders, APauseSchedulesTomorrowsGiftAndTheWorkUnderWay) {
  EXPECT_TRUE(Minimise().empty()) << "at level 1";

  LoadVillage("EarlyGame");
  EXPECT_FALSE(Minimise().contains(phrase("LNDailyRewardAM"))) << "no gift is due tomorrow";
  DailyRewardsManager::Instance().DeSerialize(Json().Set("RewardDay", 1));
  Building* store = World().FindBuildingByID("Store");
  store->SetLevel(1);
  store->StartUpgrade();
  auto scheduled = Minimise();

  // Delays are whole seconds, so the sum can fall just short of the hour. The extra second turns
  // 7:59:59 into 8:00:00, which gives 480 minutes; the evening reminder follows ten hours later,
  // at 18:00.
  const CalendarDate morning =
      toCalendar(Clock::GetDate() + Clock::GetLocalOffset() + double(scheduled[phrase("LNDailyRewardAM")].delay) + 1);
  EXPECT_EQ(morning.hour * 60 + morning.minute, 8 * 60);
  EXPECT_EQ(scheduled[phrase("LNDailyRewardPM")].delay - scheduled[phrase("LNDailyRewardAM")].delay, 10 * 3600);
  const ReminderService::Reminder& upgrade = scheduled[phraseWith("LNUpgrade", {phrase("Store")})];
  EXPECT_NEAR(double(upgrade.delay), store->GetUpgradeTimeLeft(), 1);
  EXPECT_EQ(upgrade.title, "Tavrin");
  EXPECT_TRUE(files::exists(upgrade.iconFile)) << upgrade.iconFile;

  // A gathering pauses the work with ten seconds left, but the time away counts if it is long enough.
  Clock::Advance(store->GetUpgradeTimeLeft() - 10);
  Step();
  CampFire::GetInstance()->SetGatherAtFire(true);
  Step();
  // The delay is read during the gathering, with about ten seconds of work left. Moving the clock
  // on by exactly that delay must be enough to finish the upgrade, or the player would be called
  // back too soon.
  const auto delay = double(Minimise()[phraseWith("LNUpgrade", {phrase("Store")})].delay);
  ASSERT_GT(delay, 0);
  Clock::Advance(delay);
  Step();
  EXPECT_TRUE(store->HasFinishedAction()) << "the notification came too early";
  store->Harvest();

  store->StartUpgrade();
  // Only the last of the three categories is off. The upgrade just started is then left out, while
  // the gift is still announced.
  PlayerProfile::Instance().GameNotifications().DeSerialize(Json::Parse(R"({"LNCat":[true,true,false]})"));
  scheduled = Minimise();
  EXPECT_TRUE(scheduled.contains(phrase("LNDailyRewardAM")));
  EXPECT_FALSE(scheduled.contains(phraseWith("LNUpgrade", {phrase("Store")})));
}

}  // namespace
