/*
 * Plays the tutorial from a new game with a bot that acts on what the screen shows, and checks
 * that the player can finish it after detours, restarts, level-ups and skipping. PlayThrough
 * drives the bot until the quest manager reports a step as done, and describes the moment if it
 * gets stuck. For the restart tests, a hook that runs after each frame copies the save folder
 * whenever the described moment is new, and RestartFrom puts such a copy back before the game
 * starts again. The steps have a fixed order, so the number of finished steps serves as the index
 * of the running one.
 */
#include <cstdlib>
#include <filesystem>
#include <random>
#include <set>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "play/MenuPlayer.h"
#include "play/TutorialBot.h"
#include "presentation/land/FogOfWar.h"
#include "quests/StoryDatabase.h"
#include "quests/tutorial/QuestTypeTutorialControls.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "world/CampFire.h"

namespace {

namespace fs = std::filesystem;

constexpr double kPatience = 900;  // seconds of game time for the whole tutorial

// The steps that every player has to go through, in their order.
constexpr const char* kForcedSteps[] = {
    "TutorialIntro",         "TutorialControls",         "TutorialBuildMenu",     "TutorialHarvestStream",
    "TutorialReturnWater",   "TutorialQuestBoard",       "TutorialHarvestForest", "TutorialReturnWood",
    "TutorialBuildWorkshop", "TutorialWorkshopCrafting", "TutorialBuildKitchen",  "TutorialKitchenCraftin",
    "TutorialHandOver",      "TutorialComplete"};

bool isDone(const char* step) { return QuestManager::Instance().IsQuestComplete(step); }
// As an index into kForcedSteps, the count names the first unfinished step. When the whole
// tutorial is done it is 14, one past the end, so users of it must clamp.
size_t countDoneSteps() { return size_t(std::ranges::count_if(kForcedSteps, isDone)); }
const MenuLayer2DSpotlight& spotlight() { return *MenuLayer2DSpotlight::GetInstance(); }
Vector2 screenSize() { return Drawing::GetSize(); }

// Changes whenever a lesson moves on.
std::string describeMoment() {
  // With all 14 steps done, the index is held at 13. The brackets make a string of the right-hand
  // part first, since two character pointers cannot be added.
  std::string text = kForcedSteps[std::min(countDoneSteps(), std::size(kForcedSteps) - 1)] + (" on " + currentPage());
  const auto add = [&](bool isTrue, const char* word) { text += isTrue ? word : ""; };
  const auto& steps = QuestManager::Instance().GetActiveTutorialQuests();
  // A world must exist here; PlayAndKeepSaves checks that before it asks for the moment.
  GameWorld& world = *GameWorld::GetInstance();
  // SkippingThemAtAnyMomentLeavesNothingLocked searches the moment for this word, so the two must
  // change together.
  add(std::ranges::any_of(steps, [](const auto& step) { return step->IsComplete(); }), ", finished");
  add(spotlight().IsSpotVisible(), ", spot");
  add(QuestManager::Instance().IsNonInteractiveMode(), ", letterbox");
  add(CameraController::GetInstance()->GetTutorialOverride(), ", flying");
  add(bool(world.GetDraggingBuilding()), ", placing");
  add(CampFire::GetInstance() && CampFire::GetInstance()->HasBeenPlaced(), ", fire");
  add(!world.GetInProgressBuildings().empty(), ", working");
  return text;
}

// A new game from the first splash on.
class LongFirstLessons : public MenuPlayer {
 protected:
  void SetUp() override {
    OpenScreen();
    ASSERT_TRUE(Scenes::LoadNow("Main"));
  }

  testing::AssertionResult PlayThrough(const char* step) {
    // Each call has the full patience for itself. The result carries its own explanation, so tests
    // can assert on it directly.
    if (m_newcomer.PlayUntil([&] { return isDone(step); }, kPatience)) return testing::AssertionSuccess();
    return Stuck();
  }
  testing::AssertionResult Stuck() {
    Screenshot("stuck");
    return testing::AssertionFailure() << "Stuck in " << describeMoment() << ". " << m_newcomer.DescribeLastActions();
  }

  void ExpectNothingIsLocked() {
    // The locks are checked at once, before the bot acts, so that it cannot free the player by
    // playing on.
    EXPECT_FALSE(spotlight().IsSpotVisible() || QuestManager::Instance().IsNonInteractiveMode());
    EXPECT_FALSE(findLayer<MenuLayerHUDBuildMenu>()->HasMenuActionWhitelist());
    EXPECT_FALSE(findLayer<MenuLayerHUDHarvest>()->HasMenuActionWhitelist());
    EXPECT_FALSE(findLayer<MenuLayerHUDQuestBoard>()->HasMenuActionWhitelist());
    EXPECT_FALSE(findLayer<MenuLayerHUDCrafting>()->HasMenuActionWhitelist());
    EXPECT_TRUE(findLayer<MenuLayerHUDBuildMenu>()->DoesItemExist("Workshop"));
    EXPECT_FALSE(QuestTypeTutorialControls::s_BlockBuildingSelection);
    EXPECT_FALSE(QuestManager::Instance().ShouldShowLoading());
    EXPECT_TRUE(World().AutoSave());

    // Popups and level-ups have their own camera moves and cheers.
    const auto isClear = [] {
      return isOnPage(Page::HUD) && !isPopupShown() && !MenuLayerHUDBuildMenu::IsOpen() && Lesson::IsBannerEmpty();
    };
    // One popup may follow another, so the screen has to become clear four times, with a pause
    // before each check.
    for (int popups = 0; popups < 4; popups++) {
      Pass(2);
      ASSERT_TRUE(m_newcomer.PlayUntil(isClear, 60));
    }
    EXPECT_FALSE(FogOfWar::s_TutorialHideFog || AICharacter::GetGlobalCelebration() || CampFire::IsGathering());

    // The camera goes where it is dragged, and stays there. At the edge of the island it cannot go far.
    World().CancelCurrentSelection();
    const Vector3 before = Eye().GetObject().GetPosition();
    // The finger travels 40% of the screen's width. The distance is measured only after a pause,
    // so a camera that is pulled back to a lesson fails too.
    Drag(screenSize() * Vector2(.7f, .6f), screenSize() * Vector2(.3f, .6f));
    Pass(4);
    EXPECT_GT(glm::distance(Eye().GetObject().GetPosition(), before), 2);
  }

  // Plays that far, and keeps what closing the game would have saved at each new moment.
  struct Save {
    std::string moment;
    // Also the index in kForcedSteps of the step that was running when the copy was made.
    size_t doneSteps;
    fs::path folder;
  };
  std::vector<Save> PlayAndKeepSaves(const char* lastStep) {
    std::vector<Save> saves;
    std::set<std::string> moments;
    // The hook holds references to the local variables of this function, so it has to be removed
    // before the function returns.
    m_newcomer.m_afterFrame = [&] {
      // The order matters: the world must exist before it is asked whether it has loaded, and must
      // have loaded before its moment is described. insert() reports false for a known moment, so
      // each one is saved once.
      if (!GameWorld::GetInstance() || !World().IsFullyLoaded() || !moments.insert(describeMoment()).second) return;
      EXPECT_TRUE(World().ForceSaveNow());
      saves.push_back({describeMoment(), countDoneSteps(), m_keptSaves / std::to_string(saves.size())});
      // Copying creates the numbered folder but not its parent, so the parent has to exist first.
      fs::create_directories(m_keptSaves);
      fs::copy(m_saves, saves.back().folder, fs::copy_options::recursive);
    };
    EXPECT_TRUE(PlayThrough(lastStep));
    m_newcomer.m_afterFrame = {};
    return saves;
  }
  bool RestartFrom(const Save& save, double secondsAway = 0) {
    World().UnloadWorld();  // the tech tree outlives the scene and would still count the old camp fire
    Scenes::Clear();
    // The folder is emptied first, so that no file from later in the game mixes with the older
    // copy.
    fs::remove_all(m_saves);
    fs::copy(save.folder, m_saves, fs::copy_options::recursive);
    // The clock moves while no game is running, so the new one finds the whole absence when it
    // loads.
    Clock::Advance(secondsAway);
    return StartWithLessons();
  }
  void TearDown() override { fs::remove_all(m_keptSaves); }

  TutorialBot m_newcomer;
  // Lies apart from m_saves, which RestartFrom deletes while the copies are still needed.
  const fs::path m_keptSaves = m_saves + "Kept";
};

TEST_F(LongFirstLessons, ANewcomerWhoFollowsTheScreenFinishesThem) {
  // Starting at 100 keeps the numbers at three digits, so the pictures sort in the order of play.
  int shots = 100;
  m_newcomer.m_beforeAction = [&](const std::string& action) {
    // The pictures are taken only on request, through an environment variable; otherwise the hook
    // does nothing.
    if (!std::getenv("TAVRIN_SHOTS")) return;
    std::printf("%d: %s\n", shots, action.c_str());
    Screenshot("lesson" + std::to_string(shots++));
  };
  ASSERT_TRUE(PlayThrough("TutorialComplete"));
  for (const char* tag :
       {"Story1_1", "Story1_5", "TutorialMoveBuildings", "TutorialHarvestWater", "TutorialQuestsMessage2",
        "TutorialHarvestWood", "TutorialBuildWorkshop", "TutorialTapWorkshop", "TutorialCraftingWorkshop2",
        "TutorialBuildKitchen", "TutorialTapKitchen", "TutorialCraftingKitchen2", "TutorialHandOver"})
    EXPECT_TRUE(m_newcomer.HasRead(tag)) << tag;
  ExpectNothingIsLocked();
}

TEST_F(LongFirstLessons, TappingTheStoryAwayStillEndsAtTheCampWithTheDragLesson) {
  m_newcomer.m_isHasty = true;
  ASSERT_TRUE(PlayThrough("TutorialIntro"));
  Pass(5);
  // The middle of the screen must look at the ground near the camp, wherever the story's camera
  // was when it was tapped away.
  EXPECT_LT(glm::distance(World().GetTerrainPosUnderTouch(screenSize() / 2.f), QuestTypeTutorial::kCampSite), 8);
  EXPECT_NEAR(Eye().GetObject().GetPosition().y, 30, .5);
  EXPECT_TRUE(Screen::Shows("SwipeLesson"));
}

TEST_F(LongFirstLessons, AGameThatIsClosedAtAnyMomentGoesOn) {
  constexpr double kTwelveDays = 12 * 24 * 3600;
  m_newcomer.m_isHasty = true;
  bool isAwayForLong = false;
  for (const Save& save : PlayAndKeepSaves("TutorialHandOver")) {
    // Long and short absences alternate, beginning with a long one, so the game is not played
    // twice for each save.
    isAwayForLong = !isAwayForLong;
    SCOPED_TRACE("closed in " + save.moment + (isAwayForLong ? " for twelve days" : ""));
    ASSERT_TRUE(RestartFrom(save, isAwayForLong ? kTwelveDays : 0));
    // The following lesson too, since it may depend on what this one left behind.
    ASSERT_TRUE(PlayThrough(kForcedSteps[std::min(save.doneSteps + 1, std::size(kForcedSteps) - 1)]));
  }
}

TEST_F(LongFirstLessons, TheVillagersWaitRoundTheCampSiteAfterARestart) {
  m_newcomer.m_isHasty = true;
  const auto isFirePlaced = [] { return CampFire::GetInstance() && CampFire::GetInstance()->HasBeenPlaced(); };
  // Both moments are reached in one game that is restarted in between, so they must stand in the
  // order of play.
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"the camera lesson", [] { return isDone("TutorialIntro"); }},
      {"the camp fire's construction", isFirePlaced},
  };
  for (const auto& [name, isReached] : moments) {
    ASSERT_TRUE(m_newcomer.PlayUntil(isReached, kPatience));
    ASSERT_TRUE(World().ForceSaveNow());
    World().UnloadWorld();
    Scenes::Clear();
    ASSERT_TRUE(StartWithLessons());
    ASSERT_TRUE(WaitForVillage());
    Pass(1);
    Screenshot(name);
    const std::vector<Ref<AICharacter>> villagers = Lesson::GetVillagers();
    for (size_t i = 0; i < villagers.size(); i++) {
      // The villagers should form a ring: each stands 4.5 to 5.5 from the camp site, and no two
      // are within 2 of each other. The inner loop stops at i, so each pair is compared once.
      EXPECT_NEAR(horizontalDistance(villagers[i]->GetPosition(), QuestTypeTutorial::kCampSite), 5, .5f) << name;
      for (size_t other = 0; other < i; other++)
        EXPECT_GT(horizontalDistance(villagers[i]->GetPosition(), villagers[other]->GetPosition()), 2) << name;
    }
  }
}

TEST_F(LongFirstLessons, SkippingThemAtAnyMomentLeavesNothingLocked) {
  m_newcomer.m_isHasty = true;
  for (const Save& save : PlayAndKeepSaves("TutorialWorkshopCrafting")) {
    // A step that is complete but not yet closed is left out, as it is about to give way to the
    // next.
    if (save.moment.find("finished") != std::string::npos) continue;
    SCOPED_TRACE("skipped in " + save.moment);
    ASSERT_TRUE(RestartFrom(save));
    // The restarted game is brought back to the saved moment if possible. The result is ignored
    // because that moment need not come again, and skipping has to work from wherever the game is.
    std::ignore = m_newcomer.PlayUntil([&] { return describeMoment() == save.moment; }, 20);
    Pass(.1);
    QuestManager::Instance().SkipTutorial();
    ExpectNothingIsLocked();
  }
}

TEST_F(LongFirstLessons, AMouseCanDoWhatTheCameraLessonAsks) {
  const auto dragWith = [&](int button) {
    for (int frame = 0; frame <= 30; frame++) {
      // Over 31 frames the mouse goes from 80% to 20% of the width. It is moved before the button
      // changes, so the press on frame 0 and the release on frame 30 happen at the two ends.
      Input::MoveMouse(screenSize() * Vector2(.8f - .02f * float(frame), .5f));
      if (frame % 30 == 0) Input::PressMouse(button, frame == 0);
      Step();
    }
    Pass(2);
  };
  ASSERT_TRUE(PlayThrough("TutorialIntro"));
  Pass(1);
  dragWith(0);
  // The lesson has two parts: the drag with button 0 brings up the one about rotating, and the
  // drag with button 1 completes it.
  EXPECT_TRUE(Screen::Shows("RotateLesson"));
  dragWith(1);
  EXPECT_TRUE(isDone("TutorialControls"));
}

TEST_F(LongFirstLessons, TheCampFireIsOfferedToAPlayerWhoWasLookingAtTheDecorations) {
  const auto isTrayOffered = [] { return Screen::FindButton(MenuLayerHUDBuildMenu::eOpen).has_value(); };
  // The game is saved when the build button first appears and then restarted, so that the tray can
  // be opened before the lesson takes control of it.
  ASSERT_TRUE(m_newcomer.PlayUntil(isTrayOffered, kPatience));
  ASSERT_TRUE(World().ForceSaveNow());
  World().UnloadWorld();
  Scenes::Clear();
  ASSERT_TRUE(StartWithLessons());
  ASSERT_TRUE(WaitUntil(isTrayOffered));  // before the lesson has begun anew
  Pass(1);
  Press(MenuLayerHUDBuildMenu::eOpen);
  Pass(1);
  Press(MenuLayerHUDBuildMenu::eTabBG2);
  ASSERT_EQ(MenuLayerHUDBuildMenu::GetInstance()->GetCurrentCategory(), MenuLayerHUDBuildMenu::eDecorations);
  // The tray shows the decorations when the lesson begins, and the lesson still has to get the
  // player to the camp fire.
  EXPECT_TRUE(PlayThrough("TutorialBuildMenu"));
}

TEST_F(LongFirstLessons, TheInstructionIsStillThereAfterALookAtTheSettings) {
  const auto isAsking = [](const char* gesture) {
    // The gesture is compared as a string, because comparing two character pointers would compare
    // addresses. Opening the tray also needs the pulsing button, not just the hand.
    return Screen::Shows(gesture) && (gesture != std::string("OpenLesson") || Lesson::IsBuildButtonPulsing());
  };
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return isAsking("OpenLesson"); }, kPatience));
  const auto lookAtSettings = [this] {
    OpenFromBell(Page::Settings);
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  };
  lookAtSettings();
  EXPECT_TRUE(WaitUntil([&] { return isAsking("OpenLesson"); }, 1));

  Press(MenuLayerHUDBuildMenu::eOpen);
  ASSERT_TRUE(WaitUntil([&] { return isAsking("PlaceLesson"); }));
  // The visit to the settings closes the tray, so the lesson has to go back from placing to
  // opening, and the hand for placing must be gone.
  lookAtSettings();
  EXPECT_TRUE(WaitUntil([&] { return isAsking("OpenLesson"); }, 1));
  EXPECT_FALSE(Screen::Shows("PlaceLesson")) << "two instructions at a time";
  EXPECT_TRUE(PlayThrough("TutorialBuildMenu"));
}

TEST_F(LongFirstLessons, EveryDetourOnTheWayToTheCampFireLeadsBackToTheInstruction) {
  const auto shows = [this](const char* gesture) { return WaitUntil([=] { return Screen::Shows(gesture); }, 2); };
  const auto tap = [this](const char* building) { Tap(OnScreen(World().FindBuildingByID(building)->GetPosition())); };
  ASSERT_TRUE(m_newcomer.PlayUntil([] { return Screen::Shows("OpenLesson"); }, kPatience));
  Pass(2);
  tap("Store");
  Pass(1);
  Screenshot("named-store");
  EXPECT_EQ(Screen::Read("BuildingName"), "Storehouse");
  EXPECT_FALSE(Screen::Shows("BuildingLabelText")) << "its name stands there twice";

  tap("ToolShed");
  ASSERT_TRUE(WaitForPage(Page::ToolShed));
  EXPECT_FALSE(Screen::Shows("OpenLesson")) << "there is no build button";
  PressBack();
  EXPECT_TRUE(shows("OpenLesson"));

  Press(MenuLayerHUDBuildMenu::eOpen);
  // Two drops that must fail: first onto the storehouse, then at the right edge of the screen.
  // After each, the tray has to be open again with its instruction, and the unplaced camp fire
  // gone.
  for (const bool isOnStore : {true, false}) {
    ASSERT_TRUE(shows("PlaceLesson") && shows("PlaceFan"));
    EXPECT_LT(Screen::OriginOf("PlaceFan")->x, screenSize().x * .2f) << "the hand does not begin at the card";
    Pass(1);
    const auto card = Screen::PositionOf("Card0");
    ASSERT_TRUE(card);
    Touch(FingerTouch::eBegan, *card);
    // The card is first pulled sideways out of the tray. The target is worked out only after the
    // pause, when the camera has come to rest, or the storehouse would no longer be at that point.
    Slide({screenSize().x * .6f, card->y});
    Pass(2);  // the tray closes, and the camera moves
    EXPECT_TRUE(CampFire::GetInstance());
    Slide(isOnStore ? OnScreen(World().FindBuildingByID("Store")->GetPosition()) : screenSize() * Vector2(.98f, .4f));
    Touch(FingerTouch::eEnded, m_at);
    EXPECT_TRUE(shows("PlaceLesson") && MenuLayerHUDBuildMenu::IsOpen());
    EXPECT_FALSE(CampFire::GetInstance());
  }
  EXPECT_TRUE(PlayThrough("TutorialBuildMenu"));
}

TEST_F(LongFirstLessons, TheHandShowsTheWayToTheMeadowInAWindowThatHasBecomeVeryWide) {
  ASSERT_TRUE(m_newcomer.PlayUntil([] { return Screen::Shows("PlaceLesson"); }, kPatience));
  // The size changes while the hand is already showing, so its path has to be worked out again for
  // a window more than three times as wide as it is high.
  SetScreenSize(2560, 720);
  Pass(2);
  ASSERT_TRUE(m_newcomer.PlayUntil([] { return CampFire::GetInstance() != nullptr; }, 30));
  EXPECT_LT(horizontalDistance(CampFire::GetInstance()->GetPosition(), QuestTypeTutorial::kCampSite), 3);
  EXPECT_TRUE(PlayThrough("TutorialBuildMenu"));
}

TEST_F(LongFirstLessons, TheCampFireStaysInViewWhileItIsBuilt) {
  ASSERT_TRUE(m_newcomer.PlayUntil(
      [] {
        // The fire has to be under construction with the lesson still open. Once the lesson is
        // done, nothing needs to hold the camera on the fire.
        return CampFire::GetInstance() && !isDone("TutorialBuildMenu") &&
               CampFire::GetInstance()->IsInBuildOrUpgradeState();
      },
      kPatience));
  Pass(1);
  // Selecting another building could draw the camera away; after the pause the fire must be in the
  // centre all the same.
  Tap(OnScreen(World().FindBuildingByID("Store")->GetPosition()));
  Pass(4);
  Screenshot("fire-and-store");
  EXPECT_TRUE(IsCentred(CampFire::GetInstance()->GetPosition()));
  EXPECT_TRUE(PlayThrough("TutorialBuildMenu"));
}

TEST_F(LongFirstLessons, ABuildingsStoryIsToldWhenItIsFinishedNotEarlier) {
  ASSERT_TRUE(PlayThrough("TutorialBuildMenu"));
  EXPECT_TRUE(m_newcomer.HasRead("Story2_1"));
  ASSERT_TRUE(PlayThrough("TutorialReturnWood"));
  ReachLevel(2);  // as three more trips for water would do
  ASSERT_TRUE(PlayThrough("TutorialBuildWorkshop"));
  // This step is done before the workshop is finished, so neither its story nor the request to tap
  // it may have been shown yet.
  EXPECT_FALSE(m_newcomer.HasRead("Story2_2") || m_newcomer.HasRead("TutorialTapWorkshop"));
  ASSERT_TRUE(PlayThrough("TutorialWorkshopCrafting"));
  EXPECT_TRUE(m_newcomer.HasRead("Story2_2") && m_newcomer.HasRead("TutorialTapWorkshop"));

  ASSERT_TRUE(PlayThrough("TutorialBuildKitchen"));
  ASSERT_TRUE(m_newcomer.PlayUntil(Lesson::IsBannerEmpty, 30));
  // Another building is placed while the kitchen is awaited. It must not set off the kitchen's
  // story.
  ASSERT_TRUE(PlaceBuilding("SandPath"));
  Pass(3);
  EXPECT_TRUE(Lesson::IsBannerEmpty());
  EXPECT_FALSE(m_newcomer.HasRead("TutorialTapKitchen"));
  ASSERT_TRUE(PlayThrough("TutorialKitchenCraftin"));
  EXPECT_TRUE(m_newcomer.HasRead("TutorialTapKitchen"));
}

TEST_F(LongFirstLessons, TheHarvestLessonSurvivesEscapeAndALostVillager) {
  const auto isAllowed = [](int code) {
    const MenuLayer* panel = findLayer<MenuLayerHUDHarvest>();
    // A panel without a whitelist does not count, since the lesson would not be guiding the player
    // there.
    return isOnPage(Page::Harvest) && panel->HasMenuActionWhitelist() && panel->IsMenuActionAllowed(code);
  };
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return isAllowed(MenuLayerHUDHarvest::eHarvest); }, kPatience));
  PressBack();
  Pass(2);
  EXPECT_FALSE(isDone("TutorialHarvestStream"));
  EXPECT_TRUE(isOnPage(Page::HUD) && spotlight().IsSpotVisible());

  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return isAllowed(MenuLayerHUDHarvest::eFive); }, 30));
  // One villager is sent to other work while the lesson asks for five, so it has to ask for four
  // instead of waiting for a choice that can no longer be made.
  World().GetPeopleManager().AllocatePeople(1, World().FindBuildingByID("ToolShed"), Person::eBuildOrUpgrade);
  Pass(.1);
  EXPECT_TRUE(isAllowed(MenuLayerHUDHarvest::eFour));
  EXPECT_TRUE(PlayThrough("TutorialHarvestStream"));
}

TEST_F(LongFirstLessons, APlayerWhoCallsTheHarvestersBackIsToldToSendThemAgain) {
  for (const auto& [lesson, building, next] : {std::tuple{"TutorialHarvestStream", "Stream", "TutorialQuestBoard"},
                                               {"TutorialHarvestForest", "Forest", "TutorialReturnWood"}}) {
    ASSERT_TRUE(PlayThrough(lesson));
    TapBuilding(building);
    PressContextButton("CancelHarvest");
    // Calling the villagers back makes a finished step unfinished again. The bot then has to pass
    // through the same lesson once more to reach the next one.
    EXPECT_TRUE(WaitUntil([&] { return !isDone(lesson); })) << lesson;
    EXPECT_TRUE(PlayThrough(next));
  }
}

// The villagers celebrate the level instead of carrying the water home, which would end the letterbox.
TEST_F(LongFirstLessons, ALevelReachedWhileTheFirstWaterIsDrawnDoesNotLockThePlayerIn) {
  ASSERT_TRUE(PlayThrough("TutorialHarvestStream"));
  // Casting to a reference throws if the stream is not a harvestable building, so the test cannot
  // go on with a null pointer.
  const auto& stream = dynamic_cast<const HarvestableBuilding&>(*World().FindBuildingByID("Stream"));
  ASSERT_TRUE(WaitUntil([&] { return stream.GetHarvestTimeRatio() > .5f; }, 30));
  // Exactly the missing experience is given, halfway through the harvest, so the level is reached
  // before the water is carried home.
  Economy::Instance().AwardXP(Economy::Instance().XpToNextLevel());
  ASSERT_TRUE(WaitUntil([&] { return !stream.IsHarvesting(); }, 30));
  Pass(2);
  Screenshot("water-level");
  ASSERT_TRUE(isOnPage(Page::LevelUp));
  EXPECT_TRUE(PlayThrough("TutorialReturnWater"));
  EXPECT_TRUE(m_newcomer.HasRead("TutorialReturnHarvest"));
}

TEST_F(LongFirstLessons, ALevelReachedAtTheFirstWishIsShownUntilThePlayerClosesIt) {
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return m_newcomer.HasRead("TutorialQuestsMessage2"); }, kPatience));
  ASSERT_TRUE(isOnPage(Page::Quests));
  Economy::Instance().AwardXP(Economy::Instance().XpToNextLevel());
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  // The pause gives the lesson time to open its own page; the level must still be showing
  // afterwards.
  Pass(2);
  ASSERT_TRUE(isOnPage(Page::LevelUp));
  EXPECT_TRUE(PlayThrough("TutorialQuestBoard"));
}

TEST_F(LongFirstLessons, AVillagerWantsToTalkAsSoonAsTheQuestBoardIsKnown) {
  ASSERT_TRUE(PlayThrough("TutorialQuestBoard"));
  EXPECT_TRUE(WaitUntil([] { return Screen::Shows("MessageBubble"); }, 1));
}

TEST_F(LongFirstLessons, TheStoryAfterATapOnTheFinishedWorkshopLeadsBackToIt) {
  ASSERT_TRUE(PlayThrough("TutorialBuildWorkshop"));
  const Ref<Building> workshop = World().FindBuildingByID("Workshop");
  ASSERT_TRUE(m_newcomer.PlayUntil(Lesson::IsBannerEmpty, 10));
  // The building has to be finished before the tap, so that the tap and not the lesson starts the
  // story.
  ASSERT_TRUE(WaitUntil([&] { return workshop->HasHarvestAction(); }, 60));
  TapBuilding(workshop);
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return m_newcomer.HasRead("TutorialTapWorkshop"); }, 60));
  Pass(2);
  Screenshot("after-story");
  // The story drops the selection made by the tap, so the bot must be led to tap the workshop
  // again to reach the crafting page.
  EXPECT_FALSE(World().GetSelectedBuilding());
  EXPECT_TRUE(m_newcomer.PlayUntil([] { return isOnPage(Page::Crafting); }, 30));
}

TEST_F(LongFirstLessons, TheTapThatAStoryAsksForOpensTheBuildingAndItsLesson) {
  for (const auto& [id, request, lesson] : {std::tuple{"Workshop", "TutorialTapWorkshop", "TutorialWorkshopCrafting"},
                                            {"Kitchen", "TutorialTapKitchen", "TutorialKitchenCraftin"}}) {
    SCOPED_TRACE(id);
    ASSERT_TRUE(m_newcomer.PlayUntil([&] { return m_newcomer.HasRead(request); }, kPatience));
    // Both taps use this point, so the camera must not move between them. The first only completes
    // the sentence and must leave the building unselected; the second has to reach the building
    // through the story.
    const Vector2 building = OnScreen(World().FindBuildingByID(id)->GetPosition());
    Tap(building);  // shows the whole sentence
    Pass(1);
    Screenshot(request);
    ASSERT_TRUE(StoryDatabase::Instance().IsTelling());
    EXPECT_FALSE(World().GetSelectedBuilding());
    Tap(building);
    EXPECT_TRUE(WaitForPage(Page::Crafting));
    EXPECT_TRUE(PlayThrough(lesson));
  }
}

TEST_F(LongFirstLessons, TheWorkshopStillWorksDuringTheKitchenLesson) {
  const auto isRestricted = [] { return findLayer<MenuLayerHUDCrafting>()->HasMenuActionWhitelist(); };
  // The kitchen lesson has restricted the crafting panel by now. Selecting the workshop has to
  // lift that and show its recipes, and the lesson must still be able to finish afterwards.
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return isDone("TutorialBuildKitchen") && isRestricted(); }, kPatience));
  World().SelectBuilding(World().FindBuildingByID("Workshop"), true);
  Pass(2);
  EXPECT_FALSE(isRestricted() || spotlight().IsSpotVisible());
  EXPECT_FALSE(MenuLayerHUDCrafting::GetRecipes().empty());
  EXPECT_TRUE(PlayThrough("TutorialKitchenCraftin"));
}

TEST_F(LongFirstLessons, TheWorkshopCannotBePutUnderTheFogWhereNoTapReachesIt) {
  ASSERT_TRUE(PlayThrough("TutorialReturnWood"));
  // Searches westward in steps of one for a place that passes the ground check and lies at the
  // edge of the fog. There the full check of a real workshop must refuse what the ground alone
  // would allow.
  for (Vector3 position = QuestTypeTutorial::kCampSite; position.x > -60; position.x--) {
    const bool isFreeGround = World().CanPlaceBuilding(position, {5, 5}, nullptr, false) == GameWorld::eCanPlace;
    if (!isFreeGround || !World().IsUnderFog(position + Vector3(1, 0, 0))) continue;
    EXPECT_EQ(World().CanPlaceBuilding(World().SpawnBuilding("Workshop", position)), GameWorld::eOutOfBounds);
    return;
  }
  // Without such a place nothing would have been tested, so the test fails instead of passing
  // silently.
  FAIL() << "There is no flat ground under the fog west of the camp";
}

class UnknownDeviceLanguage : public LongFirstLessons {
 protected:
  void SetUp() override {
    OpenScreen();
    // The language has to be set before the game starts and reads it. It is removed again so that
    // later tests in the same process do not inherit it.
    setenv("LC_ALL", "fi", 1);
    ASSERT_TRUE(StartWithLessons());
    unsetenv("LC_ALL");
  }
};

TEST_F(UnknownDeviceLanguage, TheOpeningWaitsUntilALanguageIsChosen) {
  ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::LanguageSelect); }, 20));
  Pass(2);
  Screenshot("language");
  EXPECT_FALSE(isPopupShown()) << "in English, which the player may not read";
  // Going back must not get round the choice, as the opening would then start in a language nobody
  // picked.
  PressBack();
  Pass(2);
  ASSERT_TRUE(isOnPage(Page::LanguageSelect));

  Press("German_Null");
  Press("Confirm_Null");
  ASSERT_TRUE(WaitForPage(Page::HUD));
  ASSERT_TRUE(PlayThrough("TutorialIntro"));
  EXPECT_EQ(PlayerProfile::Instance().GetLanguage(), PlayerProfile::eGerman);
  EXPECT_TRUE(m_newcomer.HasRead("Story1_1"));
}

// As after the loss of the player's profile.
TEST_F(UnknownDeviceLanguage, AnOldVillageAsksItsQuestionsWithoutAChosenLanguage) {
  QuestManager::Instance().SkipTutorial();
  World().LoadWorldFromResources("Levels/EarlyGame");
  ASSERT_TRUE(WaitForVillage());
  // The questions come one after the other: the second is awaited only once the first has been
  // answered.
  EXPECT_TRUE(WaitUntil([] { return Screen::Says(phrase("IAPWarning_Title")); }, 15));
  Press(MenuLayerGenericPopup::eButtonOne);
  EXPECT_TRUE(WaitUntil([] { return Screen::Says(phrase("NotificationRegistrationTitle")); }, 15));
}

class LongFidgeting : public LongFirstLessons, public testing::WithParamInterface<unsigned> {};

TEST_P(LongFidgeting, APlayerWhoPressesEscapeAndTapsElsewhereStillFinishes) {
  // The same seed gives the same whims, so a failure can be repeated with its parameter.
  std::minstd_rand random(GetParam());
  const auto anywhere = [&] {
    // Drawn in a statement of its own, because the order in which arguments are evaluated is not
    // fixed, and x and y could otherwise change places between compilers.
    const float x = float(random() % 100);
    return screenSize() * Vector2(x, random() % 100) / 100.f;
  };
  ASSERT_TRUE(WaitForVillage());
  for (int actions = 0; !isDone("TutorialComplete"); actions++) {
    // Stuck() takes a screenshot, so it is evaluated only when the limit of 1500 actions has been
    // reached.
    ASSERT_TRUE(actions < 1500 ? testing::AssertionSuccess() : Stuck());
    m_newcomer.Act();
    // Of eight equally likely values, three disturb the lesson after the bot's action and five
    // leave it alone, so the bot still makes progress.
    const auto whim = random() % 8;
    if (whim == 0) PressBack();
    if (whim == 1) Tap(anywhere());
    if (whim == 2) Drag(screenSize() / 2.f, anywhere());
  }
  ExpectNothingIsLocked();
}
INSTANTIATE_TEST_SUITE_P(LongSeeds, LongFidgeting, testing::Values(1u, 15u, 31u, 39u));

}  // namespace
