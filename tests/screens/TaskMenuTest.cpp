#include <algorithm>

#include "hud/MenuLayerHUD.h"
#include "play/FakeServices.h"
#include "play/PanelPlayer.h"
#include "screens/MenuLayerTaskMenu.h"
#include "screens/shared/MenuLayerMessage.h"

namespace {

using Menu = MenuLayerTaskMenu;

class TaskMenu : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadVillage("MidGame");  // with running harvests, recipes and a voyage
    Wallet().SetPremium(1000);
  }
  void Open() {
    Press(MenuLayerHUD::eTaskMenu);
    ASSERT_TRUE(WaitForPage(Page::Tasks));
  }
  static const std::vector<TaskData>& Tasks() { return Menu::GetTaskData(); }
};

TEST_F(TaskMenu, SpeedsUpOneTaskAndThenTheRestAtADiscount) {
  const Ref<Building> store = World().FindBuildingByID("Store");
  store->ApplyDamage(store->GetMaxHP());
  store->StartRepair();
  Open();
  const size_t count = Tasks().size();
  EXPECT_TRUE(std::ranges::is_sorted(Tasks(), {}, &TaskData::m_TimeLeft));
  Screenshot("tasks");

  const TaskData second = Tasks()[1];
  Press(Menu::eTask1);
  EXPECT_TRUE(second.HasEnded());
  EXPECT_EQ(Wallet().Premium(), 1000 - second.m_PremiumCost);
  ASSERT_EQ(Tasks().size(), count - 1);

  const std::vector<TaskData> rest = Tasks();
  int fullPrice = 0;
  for (const TaskData& task : rest) fullPrice += task.m_PremiumCost;
  Wallet().SetPremium(fullPrice * 9 / 10);
  Press(Menu::eAll);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(Wallet().Premium(), 0);
  for (const TaskData& task : rest) EXPECT_TRUE(task.HasEnded()) << task.m_LocalisedTaskName;
}

TEST_F(TaskMenu, APaidRecipeIsStillFinishedAfterARestart) {
  const auto workshop = [] { return dynamic_cast<CraftingBuilding*>(World().FindBuildingByID("Workshop")); };
  Open();
  Scenes::Pause(true);  // saves, and from then on buildings reuse their saved data until they change
  Scenes::Pause(false);
  Press(Menu::eAll);
  ASSERT_TRUE(Restart());
  EXPECT_TRUE(workshop()->IsCraftingCompleted());
}

TEST_F(TaskMenu, AWorkshopWithAFinishedProductStillListsItsOtherRecipes) {
  auto& workshop = dynamic_cast<CraftingBuilding&>(*World().FindBuildingByID("Workshop"));
  workshop.StartCrafting(*workshop.GetCraftingTasks().front()->m_CraftingData, 1);
  ASSERT_EQ(workshop.GetCraftingTasks().size(), 2u);
  workshop.GetCraftingTasks().front()->SpeedUp();
  Open();
  EXPECT_EQ(std::ranges::count_if(Tasks(), [&](const TaskData& task) { return task.m_BuildingHandle == &workshop; }),
            1);
}

TEST_F(TaskMenu, WithoutPearlsItOffersTheStoreAndCanBeLeft) {
  const FakeServices services;
  LoadIdleVillage("EarlyGame");
  const Ref<Building> field = SendCrew("SunnyField", "Corn", 1);
  Wallet().SetPremium(0);
  for (const bool byKey : {false, true}) {
    Open();
    byKey ? PressBack() : Press(Menu::eExit);
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }

  Open();
  EXPECT_FALSE(Screen::FindButton(Menu::eAll)) << "there is only one task";
  Press(Menu::eTask0);
  Answer(1);
  ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::IAP); }));
  EXPECT_TRUE(field->HasInProgressAction());
}

TEST_F(TaskMenu, TappingTheMessageThatCoversAButtonBuysNothing) {
  Open();
  MenuLayerMessage::ParseAndQueueMessage("TutorialTaskMenu:btm");
  Pass(.5);
  const size_t count = Tasks().size();
  ASSERT_LT(glm::distance(*Screen::FindButton(Menu::eAll), *Screen::PositionOf("VAR:MsgBtm")), 100);
  for (int taps = 0; taps < 3; taps++) Tap(*Screen::FindButton(Menu::eAll));  // the second one closes the message
  EXPECT_EQ(MenuLayerMessage::GetMessageQueueCount(), 0);
  EXPECT_EQ(Wallet().Premium(), 1000);
  EXPECT_EQ(Tasks().size(), count);

  Pass(1);
  Press(Menu::eAll);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(TaskMenu, ARecycledRowFinishesTheTaskThatItShows) {
  Open();
  ASSERT_GT(Tasks().size(), 8u);
  const Vector2 middle = *Screen::PositionOf("Row3/Title");
  for (int drags = 0; drags < 15; drags++) Drag(middle, middle + Vector2(0, 200));
  Pass(1);
  Screenshot("tasks-scrolled");

  const TaskData last = Tasks().back();
  Press(Menu::eTask0 + int(Tasks().size() - 1) % 8);
  EXPECT_TRUE(last.HasEnded());
}

TEST_F(TaskMenu, ALevelGainedWithTheLastTaskIsShown) {
  LoadIdleVillage("EarlyGame");
  SendCrew("SunnyField", "Corn", 1);
  Open();
  Touch(FingerTouch::eBegan, *Screen::FindButton(Menu::eTask0));
  Pass(.1);
  Wallet().AwardXP(Wallet().XpToNextLevel());
  Touch(FingerTouch::eEnded, m_at);
  EXPECT_TRUE(WaitUntil([] { return isOnPage(Page::LevelUp); }));
}

}  // namespace
