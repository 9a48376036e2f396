#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/MathUtils.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/shell/DeveloperMenu.h"
#include "core/shell/Game.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/files/Files.h"
#include "play/TouchFixture.h"
#include "world/Building.h"
#include "world/PlotMarker.h"

namespace {

class DeveloperMenu : public TouchFixture {
 protected:
  DeveloperMenu() { ::DeveloperMenu::s_IsAllowed = true; }
  static Kiv::DebugMenu& Menu() { return Kiv::DebugMenu::Instance(); }
  // Runs the command with this title, or else the first whose title begins so, in whichever category it is.
  void Execute(const std::string& title) {
    const Kiv::DebugMenu::Entry entry = Find(title);
    ASSERT_TRUE(entry) << title;
    entry->m_Callback();
    Step();
  }
  static Kiv::DebugMenu::Entry Find(const std::string& title) {
    Kiv::DebugMenu::Entry found;
    for (const auto& entry : Menu().GetDebugMenuItems()) {
      if (entry->m_Title == title) return entry;
      if (!found && entry->m_Title.starts_with(title)) found = entry;
    }
    return found;
  }
};

TEST_F(DeveloperMenu, OpensWithF1AndHidesTheInterface) {
  PressKey("F1");
  EXPECT_TRUE(Menu().IsOpen());
  EXPECT_FALSE(MenuRoot::Instance()->IsVisible());
  EXPECT_TRUE(Find("SKIP HARVEST TIME: False"));
  EXPECT_TRUE(Find("OBEY SOFT CAP: True"));
  Tap({40, 700});  // "CLOSE"
  EXPECT_FALSE(Menu().IsOpen());
  Step();
  EXPECT_TRUE(MenuRoot::Instance()->IsVisible());
  PressKey("F1");
  PressKey("F1");
  EXPECT_FALSE(Menu().IsOpen());

  ASSERT_TRUE(Restart());
  const auto& items = Menu().GetDebugMenuItems();
  EXPECT_EQ(std::count_if(items.begin(), items.end(), [](auto& entry) { return entry->m_Title == "Save Now"; }), 1);
}

TEST_F(DeveloperMenu, StaysClosedForPlayers) {
  ::DeveloperMenu::s_IsAllowed = false;
  PressKey("F1");
  Input::Touch(0, FingerTouch::eBegan, {20, 20});
  for (int tap = 0; tap < 6; tap++) {
    Input::Touch(1, FingerTouch::eBegan, {20, 700});
    Pass(.1);
    Input::Touch(1, FingerTouch::eEnded, {20, 700});
    Pass(.1);
  }
  EXPECT_FALSE(Menu().IsOpen());
  EXPECT_TRUE(MenuRoot::Instance()->IsVisible());
}

TEST_F(DeveloperMenu, KeepsACopyOfEachVillageThatItReplaces) {
  const std::string save = GameWorld::GameDefaultSavePath();
  const auto coinsIn = [](const std::string& path) {
    MD5TextFile file;
    file.LoadData(path);
    return SaveGameFormat::GetProperty(Json::Parse(file.GetData()), "Economy")["Coins"].AsInt(-1);
  };
  Economy::Instance().SetCoins(777);
  Execute("Early Game");
  EXPECT_EQ(coinsIn(save), 777) << "the save stays until the new village is saved";
  ASSERT_TRUE(WaitForVillage());
  Economy::Instance().SetCoins(888);
  PressKey("F1");
  Execute("UNLOAD WORLD");
  Execute("CONFIRM");
  EXPECT_TRUE(World().GetAllBuildings().empty());
  Execute("RESET GAME");
  Execute("CONFIRM");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_EQ(coinsIn(save + ".replaced"), 777);
  EXPECT_EQ(coinsIn(save + ".replaced-2"), 777) << "the emptied village was not saved";

  // Without a copy the village stays.
  ExpectError("could not be written");
  ExpectError("The village was not replaced");
  files::makeFolder(save + ".part/in the way");
  Execute("Late Game");
  EXPECT_TRUE(World().IsFullyLoaded());
}

TEST_F(DeveloperMenu, ChangesSavesAndReplacesTheVillage) {
  PressKey("F1");
  GameCheats::CAN_MOVE_ANYTHING = true;
  Step();
  Execute("EDIT MODE: OFF");
  EXPECT_TRUE(Game::IsEditModeActive() && World().AutoSave());
  Execute("EDIT MODE: ON");
  EXPECT_FALSE(GameCheats::CAN_MOVE_ANYTHING || GameCheats::BYPASS_BUILD_TIMES || World().AutoSave());
  Execute("AutoSave (OFF)");
  EXPECT_TRUE(World().AutoSave());

  const size_t first = World().GetAllBuildings().size();
  Execute("Early Game");
  EXPECT_FALSE(Menu().IsOpen());
  ASSERT_TRUE(WaitForVillage());
  EXPECT_GT(World().GetAllBuildings().size(), first);

  const int people = int(World().GetPeopleManager().GetAllPeople().size());
  Execute("Despawn An Idle Person");
  EXPECT_EQ(int(World().GetPeopleManager().GetAllPeople().size()), people - 1);
  const auto health = [] {
    float sum = 0;
    for (const auto& building : World().GetDamageableBuildings()) sum += building->GetHealthPercent();
    return sum;
  };
  const float whole = health();
  Execute("-50");
  EXPECT_LT(health(), whole);
  Execute("Repair");
  EXPECT_GE(health(), whole);
  const int day = PlayerProfile::Instance().GetGameDay();
  Execute("FastForward 1Day");
  EXPECT_EQ(PlayerProfile::Instance().GetGameDay(), day + 1);
}

TEST_F(DeveloperMenu, AsksTwiceBeforeItEmptiesTheVillageAndThenKeepsThePlayersSave) {
  ASSERT_TRUE(World().ForceSaveNow());
  const auto saved = files::read(GameWorld::GameDefaultSavePath());
  PressKey("F1");
  Execute("UNLOAD WORLD");
  EXPECT_TRUE(Find("CONFIRM 0."));
  Pass(.6);
  Execute("UNLOAD WORLD");  // too late to be the second press
  EXPECT_FALSE(World().GetAllBuildings().empty());
  Execute("CONFIRM");
  EXPECT_TRUE(World().GetAllBuildings().empty());
  EXPECT_FALSE(World().ForceSaveNow());
  EXPECT_EQ(files::read(GameWorld::GameDefaultSavePath()), saved);

  Execute("RESET GAME");
  Execute("CONFIRM");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_FALSE(World().GetAllBuildings().empty());
  EXPECT_TRUE(World().ForceSaveNow());
}

TEST_F(DeveloperMenu, ANewGameHasOnlyItsOwnVillagers) {
  Economy& economy = Economy::Instance();
  PressKey("F1");
  economy.SetXp(economy.GetXpForLevel(4));
  EXPECT_EQ(economy.UnclaimedPeopleRewards(), 1) << "the new level should give a villager";
  Execute("RESET GAME");
  Execute("CONFIRM");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_EQ(economy.UnclaimedPeopleRewards(), 0);
  EXPECT_EQ(World().GetPeopleManager().GetPopulationCount(), GameConfig::MIN_NUM_OF_PEOPLE);
}

TEST_F(DeveloperMenu, MarksWhereBuildingsCanBePlaced) {
  const auto count = [](Colour colour) {
    const auto markers = Scenes::FindAll<PlotMarker>();
    return std::count_if(markers.begin(), markers.end(), [&](auto* marker) { return marker->GetColor() == colour; });
  };
  const Colour good = MathUtils::ColorFromRGBA(126, 255, 0, 255), bad = MathUtils::ColorFromRGBA(255, 0, 156, 255);
  Execute("Load");
  Execute("Show Contoured");
  EXPECT_GT(count(good), 1000);
  EXPECT_GT(count(bad), 1000);
  EXPECT_EQ(count(good) + count(bad), 200 * 125);
  Execute("Unload");
  EXPECT_EQ(count(good) + count(bad), 0);
}

// Each command runs twice, so that switches are off again and destructive commands are confirmed.
TEST_F(DeveloperMenu, AnyCommandLeavesTheGameRunning) {
  for (const Kiv::DebugMenu::Entry& entry : std::vector(Menu().GetDebugMenuItems())) {
    if (entry->m_IsHidden) continue;
    SCOPED_TRACE(entry->GetPath() + "/" + entry->m_Title);
    if (!Menu().IsOpen()) PressKey("F1");
    entry->m_Callback();
    Step();
    entry->m_Callback();
    PressKey("F1");
    Pass(.5);
  }
  Execute("Early Game");
  ASSERT_TRUE(WaitForVillage());
  EXPECT_TRUE(MenuRoot::Instance()->IsVisible());
  EXPECT_TRUE(World().ForceSaveNow());
  ExpectError("No config URL!");  // the server mode now asks for a content server, and the tests have none
  ASSERT_TRUE(Restart());
}

}  // namespace
