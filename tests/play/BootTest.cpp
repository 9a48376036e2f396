/*
 * Starts the game from its Main scene and follows it until the player can act, then checks
 * reloading, the back key, the icons and the requested resources. Time moves only when a test
 * calls Step, directly or through a helper, so frames can be counted exactly. Tests about the boot
 * itself load the scene directly, while those about the running game first call Arrive, which also
 * waits until the load screen has gone.
 */
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/Game.h"
#include "economy/Economy.h"
#include "play/Village.h"
#include "presentation/sea/WaterPlane.h"
#include "services/audio/AudioManager.h"

namespace {

class Boot : public Village {
 protected:
  // No step runs between the two calls, so the key goes down and up within one frame.
  static void Press(const char* key) {
    Input::PressKey(key, true);
    Input::PressKey(key, false);
  }
  static Game& TheGame() { return *Game::Instance(); }
  static std::string Page() { return MenuRoot::Instance()->GetCurrentMenuName(); }
  // Gives up after 4000 steps, so a condition that never comes true fails the test instead of
  // hanging it. One that already holds costs no step.
  bool WaitUntil(const std::function<bool()>& isDone) {
    for (int step = 0; step < 4000 && !isDone(); step++) Step();
    return isDone();
  }
  bool Arrive() {
    return Start() && WaitUntil([] { return MenuLayerLoadScreen::GetInstance()->IsFullyHidden(); });
  }
};

TEST_F(Boot, RunsThroughItsStatesBehindTheLoadScreen) {
  Scenes::LoadNow("Main");
  std::map<Game::GameState, int> frames;
  EXPECT_EQ(TheGame().GetSubSceneRootName(), "");
  while (TheGame().GetState() != Game::eInScene) {
    Press("Escape");  // must do nothing during the boot
    // The state is read before the step, because the step may change it. Each frame thus counts
    // for the state in which it began.
    const Game::GameState state = TheGame().GetState();
    // The old count is compared, so a state may last 1000 frames and fails at the next one.
    ASSERT_LT(frames[state]++, 1000) << "stuck in state " << state;
    Step();
    EXPECT_TRUE(TheGame().ShouldLoadScreenBeVisible());
  }
  EXPECT_EQ(frames[Game::eGameState_Boot], 3);
  // The transition lasts 2 + .2 seconds, converted here into steps, with a margin of nine frames.
  EXPECT_GT(frames[Game::eGameState_TransitionToLoadScreen], int((2 + .2) / double(Clock::kStep)) - 9);
  EXPECT_EQ(frames[Game::eGameState_LoadDatabases], 28);
  EXPECT_GE(frames[Game::eGameState_LoadFullMenus1], 20);
  for (const auto state : {Game::eGameState_RequestPermissions, Game::eGameState_LoadProfile,
                           Game::eGameState_LoadBootMenus, Game::eGameState_WaitForCloudSync, Game::eEnterFirstScene})
    EXPECT_EQ(frames[state], 1) << state;

  EXPECT_EQ(TheGame().GetSubSceneRootName(), "/SceneRoot_GameWorld");
  EXPECT_TRUE(Scenes::Find("/SceneRoot_GameWorld"));
  ASSERT_TRUE(WaitUntil([] { return World().IsFullyLoaded(); }));
  // The load screen stays for a few frames after the village has loaded.
  int grace = 0;
  for (; TheGame().ShouldLoadScreenBeVisible() && grace < 100; grace++) Step();
  EXPECT_EQ(grace, 6);  // five grace frames, and one in which the opening positions the villagers
  EXPECT_TRUE(WaterPlane::GetInstance()->GetBaseMesh()) << "the sea must be ready before the load screen disappears";
  EXPECT_TRUE(WaitUntil([] { return Page() == "HUD"; }));
  EXPECT_FALSE(Device::IsQuitting());
}

TEST_F(Boot, BeginsWithMusicWhichTheSoundOfTheWeatherFollows) {
  Scenes::LoadNow("Main");
  AudioManager& audio = AudioManager::Instance();
  ASSERT_TRUE(WaitUntil([&] { return audio.IsMusicPlaying(); }));
  EXPECT_EQ(audio.GetCurrentMusic(), "MUSIC_Intro");
  ASSERT_TRUE(WaitUntil([] { return MenuLayerLoadScreen::GetInstance()->IsFullyHidden(); }));
  Pass(1);
  EXPECT_EQ(audio.GetCurrentMusic(), "MUSIC_Intro");
  // Stops the intro early instead of waiting for its end. A single step must be enough for the
  // ambience to take over.
  audio.StopMusic();
  Step();
  EXPECT_THAT(audio.GetCurrentMusic(), testing::StartsWith("AMB_"));
}

TEST_F(Boot, LoadsASceneAgainOnlyWhenForced) {
  ASSERT_TRUE(Arrive());
  // Both requests must be refused without a trace: the first because that scene is already open
  // and nothing forces it. The step gives a wrongly accepted load the chance to show.
  EXPECT_FALSE(TheGame().LoadSubScene(eInGame, false));
  EXPECT_FALSE(TheGame().LoadSubScene(eBoot, true)) << "no such scene is registered";
  Step();
  EXPECT_EQ(TheGame().GetState(), Game::eInScene);
  EXPECT_FALSE(TheGame().ShouldLoadScreenBeVisible());

  // Announced in advance, since the second forced request below is expected to report it.
  ExpectError("another scene is already loading");
  const Ref<GameWorld> before = &World();
  EXPECT_TRUE(TheGame().LoadSubScene(eInGame, true));
  Step();
  EXPECT_TRUE(TheGame().IsLoadingScene());
  EXPECT_FALSE(TheGame().LoadSubScene(eInGame, true)) << "a scene is already loading";
  ASSERT_TRUE(WaitUntil([] { return TheGame().GetState() == Game::eInScene && World().IsFullyLoaded(); }));
  // The reference becomes empty when its object is destroyed, so this shows that the old world is
  // really gone and was not reused.
  EXPECT_FALSE(before);
  EXPECT_EQ(TheGame().GetPreviousSceneID(), eInGame);
}

TEST_F(Boot, TheBackKeyReturnsToTheHUD) {
  ASSERT_TRUE(Arrive());
  MenuRoot& menus = *MenuRoot::Instance();
  // Waits for the change to finish as well, so that the back key is not pressed in the middle of
  // it.
  const auto open = [&](const char* page) {
    menus.StartMenu(page);
    return WaitUntil([&] { return !menus.IsChangingMenu() && Page() == page; });
  };
  ASSERT_TRUE(open("Credits"));
  Press("Escape");
  EXPECT_TRUE(WaitUntil([] { return Page() == "HUD"; }));

  // These pages must clean up first, so the back key raises the event of their own exit button.
  for (const auto& [page, event] : {std::pair{"Casino", 501}, {"LanguageSelect", 1801}}) {
    ASSERT_TRUE(open(page)) << page;
    // Called directly and without a step, so the event can still be read before a menu handles it.
    // The page itself must not have begun to change.
    TheGame().HandleAndroidBackButton("HUD");
    EXPECT_EQ(menus.GetMenuVars().MenuEvent(), event) << page;
    EXPECT_FALSE(menus.IsChangingMenu());
  }
}

TEST_F(Boot, EveryResourceHasAnIcon) {
  ASSERT_TRUE(Arrive());
  Economy& economy = Economy::Instance();
  // An unknown name yields the placeholder, so any real resource with the same icon has none of
  // its own.
  const auto placeholder = economy.GetResourceIcon("NoSuchThing");
  for (const std::string& id : economy.GetAllResourceIDs()) EXPECT_NE(economy.GetResourceIcon(id), placeholder) << id;
}

TEST_F(Boot, RequestsNoMissingResources) {
  ASSERT_TRUE(Arrive());
  // Lets the village run for a while, so that resources requested only during play are covered
  // too.
  Pass(60);
  std::set<std::string> missing;
  // The callback captures nothing and gets the set through its pointer argument. The set keeps a
  // path once, however often it is reported.
  Resources::ForEachMissing(
      [](const std::string& path, void* all) { static_cast<std::set<std::string>*>(all)->insert(path); }, &missing);
  EXPECT_THAT(missing, testing::IsEmpty());
}

}  // namespace
