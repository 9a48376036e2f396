/*
 * Plays through level-ups, restarts and a building upgrade to check when a story is told: after
 * the level-up screen, not under a popup, and once only. Most tests reach a level with a story,
 * close or interrupt its screen, and then hand over to ExpectStoryWithoutPopups, which follows the
 * story from start to end.
 */
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "play/Player.h"
#include "quests/StoryDatabase.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/Building.h"

namespace {

class Story : public Player {
 protected:
  static constexpr int kLevel = 4;  // has a story, and brings a villager

  void ReachLevelWithStory() {
    Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(kLevel));
    ASSERT_TRUE(WaitForPage(Page::LevelUp));
  }
  // The letterbox can still be visible when the database has finished, so both have to be over
  // before the story counts as ended.
  static bool IsTelling() {
    return StoryDatabase::Instance().IsTelling() || MenuLayer2DSpotlight::GetInstance()->IsLetterboxVisible();
  }
  void ExpectStoryWithoutPopups() {
    ASSERT_TRUE(WaitUntil([] { return StoryDatabase::Instance().IsTelling(); }, 20));
    // The wait stops at the end of the story or at the first popup, whichever comes first. If a
    // popup stopped it, the story is still running and the next check fails.
    ASSERT_TRUE(WaitUntil([] { return !IsTelling() || isPopupShown(); }, 60));
    EXPECT_FALSE(IsTelling()) << "a popup covers the story";
  }
};

TEST_F(Story, IsToldBeforeTheNewVillagerIsAnnounced) {
  ReachLevelWithStory();
  Press(MenuLayerHUDLevelUp::eClose);
  ExpectStoryWithoutPopups();
  EXPECT_TRUE(WaitForPopup(Popup::Generic));
}

TEST_F(Story, FollowsTheMessageThatTheLevelUpHasInterrupted) {
  MenuLayerMessage::ParseAndQueueMessage("TutorialObstacles:btm");
  Pass(4);
  ReachLevelWithStory();
  Press(MenuLayerHUDLevelUp::eClose);
  ASSERT_TRUE(WaitForPopup(Popup::Generic)) << "the new villager";
  PressBack();
  Pass(2);
  // The popup is gone, but the interrupted message is still on the screen and holds the story back
  // until the tap dismisses it.
  EXPECT_FALSE(IsTelling());
  EXPECT_TRUE(Screen::Shows("VAR:MsgBtm"));
  Tap({300, 400});
  ExpectStoryWithoutPopups();
}

TEST_F(Story, IsToldOnceWhenItsLevelWasReachedDuringAnotherLevelUp) {
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(kLevel - 1));
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  // The next level is reached while the screen for level 3 is still open. Closing that one brings
  // the screen for level 4, and the story must wait for it too.
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(kLevel));
  Press(MenuLayerHUDLevelUp::eClose);
  Pass(1);
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Press(MenuLayerHUDLevelUp::eClose);
  ExpectStoryWithoutPopups();
  EXPECT_FALSE(WaitUntil(IsTelling, 5)) << "it is told only once";
}

TEST_F(Story, IsToldAtTheNextStartWhenTheGameClosesOnTheLevelUpScreen) {
  ReachLevelWithStory();
  // The level-up screen is still open here, so the story has to be remembered in the save.
  ASSERT_TRUE(Restart());
  ASSERT_TRUE(WaitForPopup(Popup::Generic)) << "the new villager";
  PressBack();
  ExpectStoryWithoutPopups();
  ASSERT_TRUE(Restart());
  EXPECT_FALSE(WaitUntil(IsTelling, 20)) << "it is told only once";
}

TEST_F(Story, OfABuildingIsToldAtTheNextStartWhenTheGameClosesBeforeItBegins) {
  LoadVillage("LateGame");
  const Ref<Building> lighthouse = World().FindBuildingByID("Lighthouse");
  lighthouse->SetLevel(3);
  lighthouse->StartUpgrade();
  lighthouse->ConfirmSpeedUpBuild();
  Pass(1);
  ASSERT_TRUE(lighthouse->Harvest());
  // No time passes between the harvest and the restart, so the story is due but has not begun.
  ASSERT_TRUE(Restart());
  ExpectStoryWithoutPopups();
  ASSERT_TRUE(Restart());
  EXPECT_FALSE(WaitUntil(IsTelling, 20)) << "it is told only once";
}

}  // namespace
