#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/MathUtils.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/shell/Game.h"
#include "economy/PeopleManager.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "play/Village.h"
#include "world/Building.h"
#include "world/PlotMarker.h"

namespace {

class DeveloperMenu : public Village {
 protected:
  DeveloperMenu() { Drawing::SetSize(1280, 720); }

  Kiv::DebugMenu& Menu() { return Kiv::DebugMenu::Instance(); }
  void PressF1() {
    Input::PressKey("F1", true);
    Step();
    Input::PressKey("F1", false);
    Step();
    Step();  // the titles are updated one frame later
  }
  // A tap somewhere in the window, from its upper left corner.
  void Tap(float x, float y) {
    Input::Touch(1, FingerTouch::eBegan, {x, 720 - y});
    Step();
    Input::Touch(1, FingerTouch::eEnded, {x, 720 - y});
    Step();
  }
  // Gives the command with this title, or with one that begins so, wherever in the menu it stands.
  void Give(const std::string& title) {
    const Kiv::DebugMenu::Entry entry = Find(title);
    ASSERT_TRUE(entry) << title;
    entry->m_Callback();
    Step();
  }
  Kiv::DebugMenu::Entry Find(const std::string& title) {
    Kiv::DebugMenu::Entry found;
    for (const auto& entry : Menu().GetDebugMenuItems()) {
      if (entry->m_Title == title) return entry;
      if (!found && entry->m_Title.starts_with(title)) found = entry;
    }
    return found;
  }
};

TEST_F(DeveloperMenu, OpensByKeyAndTakesThePlaceOfTheInterface) {
  ASSERT_TRUE(Start());
  PressF1();
  EXPECT_TRUE(Menu().IsOpen());
  EXPECT_FALSE(MenuRoot::Instance()->IsVisible());
  EXPECT_TRUE(Find("SKIP HARVEST TIME: False"));
  EXPECT_TRUE(Find("OBEY SOFT CAP: True"));
  Tap(40, 20);  // "CLOSE"
  EXPECT_FALSE(Menu().IsOpen());
  Step();
  EXPECT_TRUE(MenuRoot::Instance()->IsVisible());
  PressF1();
  PressF1();
  EXPECT_FALSE(Menu().IsOpen());

  ASSERT_TRUE(Restart());
  const auto& items = Menu().GetDebugMenuItems();
  EXPECT_EQ(std::count_if(items.begin(), items.end(), [](auto& entry) { return entry->m_Title == "Save Now"; }), 1);
}

TEST_F(DeveloperMenu, LaysOutVillages) {
  ASSERT_TRUE(Start());
  PressF1();
  GameCheats::CAN_MOVE_ANYTHING = true;
  Step();
  Give("EDIT MODE: OFF");
  EXPECT_TRUE(Game::IsEditModeActive() && World().AutoSave());
  Give("EDIT MODE: ON");
  EXPECT_FALSE(GameCheats::CAN_MOVE_ANYTHING || GameCheats::BYPASS_BUILD_TIMES || World().AutoSave());
  Give("AutoSave (OFF)");
  EXPECT_TRUE(World().AutoSave());

  const size_t first = World().GetAllBuildings().size();
  Give("Early Game");
  EXPECT_FALSE(Menu().IsOpen());
  ASSERT_TRUE(WaitForVillage());
  EXPECT_GT(World().GetAllBuildings().size(), first);

  const int people = int(World().GetPeopleManager().GetAllPeople().size());
  Give("Despawn An Idle Person");
  EXPECT_EQ(int(World().GetPeopleManager().GetAllPeople().size()), people - 1);
  const auto health = [] {
    float sum = 0;
    for (const auto& building : World().GetDamageableBuildings()) sum += building->GetHealthPercent();
    return sum;
  };
  const float whole = health();
  Give("-50");
  EXPECT_LT(health(), whole);
  Give("Repair");
  EXPECT_GE(health(), whole);
  const int day = PlayerProfile::Instance().GetGameDay();
  Give("FastForward 1Day");
  EXPECT_EQ(PlayerProfile::Instance().GetGameDay(), day + 1);
}

TEST_F(DeveloperMenu, AsksTwiceBeforeItEmptiesTheVillageAndThenKeepsThePlayersSave) {
  ASSERT_TRUE(Start());
  ASSERT_TRUE(World().ForceSaveNow());
  const auto saved = files::read(GameWorld::GameDefaultSavePath());
  PressF1();
  Give("UNLOAD WORLD");
  EXPECT_TRUE(Find("CONFIRM 0."));
  Pass(.6);
  Give("UNLOAD WORLD");  // too late to be the second press
  EXPECT_FALSE(World().GetAllBuildings().empty());
  Give("CONFIRM");
  EXPECT_TRUE(World().GetAllBuildings().empty());
  EXPECT_FALSE(World().ForceSaveNow());
  EXPECT_EQ(files::read(GameWorld::GameDefaultSavePath()), saved);

  Give("RESET GAME");
  Give("CONFIRM");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_FALSE(World().GetAllBuildings().empty());
  EXPECT_TRUE(World().ForceSaveNow());
}

TEST_F(DeveloperMenu, PaintsWhereOneMayBuild) {
  ASSERT_TRUE(Start());
  const auto count = [](Colour colour) {
    const auto markers = Scenes::FindAll<PlotMarker>();
    return std::count_if(markers.begin(), markers.end(), [&](auto* marker) { return marker->GetColor() == colour; });
  };
  const Colour good = MathUtils::ColorFromRGBA(126, 255, 0, 255), bad = MathUtils::ColorFromRGBA(255, 0, 156, 255);
  Give("Load");
  Give("Show Contoured");
  EXPECT_GT(count(good), 1000);
  EXPECT_GT(count(bad), 1000);
  EXPECT_EQ(count(good) + count(bad), 200 * 125);
  Give("Unload");
  EXPECT_EQ(count(good) + count(bad), 0);
}

// Each is given twice, so that switches are off again and destructive commands are confirmed.
TEST_F(DeveloperMenu, AnyCommandLeavesTheGameRunning) {
  ASSERT_TRUE(Start());
  for (const Kiv::DebugMenu::Entry& entry : std::vector(Menu().GetDebugMenuItems())) {
    if (entry->m_IsHidden) continue;
    SCOPED_TRACE(entry->GetPath() + "/" + entry->m_Title);
    if (!Menu().IsOpen()) PressF1();
    entry->m_Callback();
    Step();
    entry->m_Callback();
    PressF1();
    Pass(.5);
  }
  Give("Early Game");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_TRUE(MenuRoot::Instance()->IsVisible());
  EXPECT_TRUE(World().ForceSaveNow());
  ExpectError("No config URL!");  // the server mode now asks for a content server, and the tests have none
  ASSERT_TRUE(Restart());
}

}  // namespace
