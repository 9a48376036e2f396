/*
 * Plays lessons by touch, as a player would, and checks that they begin at the right moment, take
 * turns, and let go of the camera, the spot, the letterbox and the panels. Reopen() restores the
 * quest manager to a state in which just the named lessons are unfinished; the test then creates
 * their occasion, answers them with Read() and TapInSpot(), and usually ends with
 * ExpectCompletedAndUnlocked(). Quests, weather, economy and spotlight are singletons, so what one
 * round of a loop leaves behind is still there in the next, and such loops call Reopen() anew.
 */
#include <algorithm>
#include <cfloat>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "hud/MenuLayerHUD.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/PanelPlayer.h"
#include "play/VisibleTargets.h"
#include "quests/QuestDatabase.h"
#include "quests/tutorial/Lesson.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "villagers/fishing/FishingBoat.h"
#include "villagers/fishing/FishingJetty.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/Obstacle.h"
#include "world/Store.h"
#include "world/WeatherManager.h"

namespace {

// The lessons that wait for an occasion. Each test runs in a village in which all others are completed.
class WaitingLessons : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadVillage("EarlyGame");
  }

  // Works by exclusion: each id in the table that is not named goes into the completed list, which
  // is then loaded like a saved game. Unload() comes first so that running lessons do not survive
  // the change. A name that is missing from the table reopens nothing. The names are kept for
  // ExpectCompletedAndUnlocked().
  void Reopen(std::vector<std::string> lessons) {
    m_lessons = std::move(lessons);
    Json completed = Json::Array();
    for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests())
      if (std::ranges::count(m_lessons, row.m_Id) == 0) completed.Add(row.m_Id);
    QuestManager& quests = QuestManager::Instance();
    quests.Unload();
    quests.DeSerialize(Json().Set("Completed", completed));
    quests.SetUpdatesEnabled(true);
  }

  // Waits for that message, reads it and taps it away.
  void Read(const std::string& tag, double seconds = 5) { ReadText(phrase(tag), tag, seconds); }
  // Takes the finished text, because a phrase with inserted values cannot be looked up by its tag
  // alone; the second argument only labels the screenshot and the failure. A failed ASSERT here
  // leaves this helper, not the test that called it.
  void ReadText(const std::string& message, const std::string& screenshot, double seconds = 5) {
    std::optional<Vector2> position;
    const auto isShown = [&] {
      // A message may appear in any of these four places. It has to match in full and have stopped
      // typing, since a tap during the typing completes the text instead of dismissing it.
      for (const char* name : {"VAR:MsgBtm", "VAR:MsgLeft", "VAR:MsgRight", "VAR:MsgNar"})
        if (Screen::Read(name) == message && !static_cast<SVGText*>(Screen::Find(name))->IsTeleTyping())
          position = Screen::PositionOf(name);
      return position.has_value();
    };
    ASSERT_TRUE(WaitUntil(isShown, seconds)) << "Nobody says " << screenshot << " on page " << currentPage();
    Pass(.6);
    Screenshot(screenshot);
    Tap(*position);
  }

  // The pause gives the camera time to arrive, so the position is read after it and not when the
  // spot first appears.
  void TapInSpot(const std::string& screenshot) {
    ASSERT_TRUE(WaitUntil([] { return Spotlight().IsSpotVisible(); })) << screenshot;
    Pass(4);
    Screenshot(screenshot);
    const auto centre = Screen::PositionOf("InnerNull");
    // Clamping leaves a point unchanged only if it lies on the screen: with a width of 1000, an x
    // of 1040 would become 1000 and the comparison would fail.
    ASSERT_TRUE(centre && glm::clamp(*centre, Vector2(0), Drawing::GetSize()) == *centre) << "it is off the screen";
    Tap(*centre);
  }

  void ExpectCompletedAndUnlocked() {
    for (const std::string& lesson : m_lessons)
      EXPECT_TRUE(WaitUntil([&] { return QuestManager::Instance().IsQuestComplete(lesson); })) << lesson;
    ExpectNothingIsLocked();
  }
  // Looks at the flags first and then tries what a player would do, because a camera or a touch
  // can be held without any of these flags being set. It leaves the camp fire selected, so a test
  // that continues afterwards has to close the page that this opens.
  void ExpectNothingIsLocked() {
    // Goes back one page at most; a test that is deeper inside the interface has to leave by
    // itself.
    if (!isOnPage(Page::HUD)) PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
    Pass(1);
    EXPECT_FALSE(Spotlight().IsSpotVisible() || Spotlight().IsLetterboxVisible());
    EXPECT_FALSE(QuestManager::Instance().IsNonInteractiveMode());
    EXPECT_FALSE(findLayer<MenuLayerHUDUpgrade>()->HasMenuActionWhitelist());
    EXPECT_FALSE(findLayer<MenuLayerHUDToolShed>()->HasMenuActionWhitelist());
    EXPECT_TRUE(World().AutoSave());

    World().CancelCurrentSelection();
    const Vector2 start(600, 600);  // north of the village, where no bubble takes the touch
    const Vector3 ground = World().GetTerrainPosUnderTouch(start);
    Drag(start, start + Vector2(200, 0));
    Pass(3);
    // The ground under the finger should move with it from x 600 towards 800. Half of the way is
    // enough, which leaves room for a camera that lags behind the finger.
    EXPECT_GT(OnScreen(ground).x, start.x + 100) << "the camera is still held";
    const Ref<Building> fire = TapBuilding("CampFire");
    EXPECT_EQ(World().GetSelectedBuilding(), fire);
  }

  // Chooses by class, not by id, and returns the first match outside the fog. The result is empty
  // if there is none, which lets callers wait for one to turn up.
  template <class Kind>
  static Ref<Building> FindOneInTheOpen() {
    for (const Ref<Building>& building : World().GetAllBuildings())
      if (dynamic_cast<Kind*>(building.Get()) && !World().IsUnderFog(building->GetPosition())) return building;
    return {};
  }
  static bool IsPendingAtStore(const char* resource) {
    return Store::GetInstance()->GetPendingResources().Has(resource);
  }
  // Lets storm and winter bring the value down over time instead of setting it, so callers that
  // need it low before a lesson starts have to call this before Reopen().
  void LowerWellBeing() {
    WeatherManager::Instance().SetWeather("Storm4");
    WeatherManager::Instance().SetSeasonWinter();
    ASSERT_TRUE(WaitUntil([] { return StatsManager::Instance().GetWellBeing() < 50; }, 60));
  }
  void CollectPile() {
    // FindBubble() is not told whose bubble is wanted, so the camera has to be at the store first.
    LookAt(Store::GetInstance()->GetPosition());
    Screenshot("pile");
    const std::optional<Vector2> bubble = VisibleTargets::FindBubble();
    ASSERT_TRUE(bubble);
    Tap(*bubble);
  }
  static const MenuLayer2DSpotlight& Spotlight() { return *MenuLayer2DSpotlight::GetInstance(); }

  std::vector<std::string> m_lessons;
};

TEST_F(WaitingLessons, OnlyTheAwaitedHarvestIsFollowedToTheStore) {
  Reopen({"TutorialReturnWater"});
  SendCrew("Forest", "Wood", 2);
  // Also stops at a letterbox, so that a lesson which wrongly follows the wood fails at once in
  // the next line, before the pile is delivered.
  ASSERT_TRUE(WaitUntil([] { return IsPendingAtStore("Wood") || Spotlight().IsLetterboxVisible(); }, 400));
  EXPECT_FALSE(Spotlight().IsLetterboxVisible());
  CollectPile();

  SendCrew("Stream", "Water", 2);
  ASSERT_TRUE(WaitUntil([] { return Spotlight().IsLetterboxVisible(); }, 400));
  Read("TutorialReturnHarvest");
  ASSERT_TRUE(WaitUntil([] { return IsPendingAtStore("Water") && !Spotlight().IsLetterboxVisible(); }, 60));
  // The restart falls between the delivery and the collection of the water, so the lesson has to
  // find its way back to a pile that is already lying there.
  ASSERT_TRUE(Restart());
  Settle();
  Pass(20);
  CollectPile();
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, ObstaclesAndScavengingSpotsAreExplainedWhenSelected) {
  Reopen({"TutorialObstacles"});
  TapBuilding(FindOneInTheOpen<Obstacle>());
  Read("TutorialObstacles");
  World().CancelCurrentSelection();

  // Such a spot is not there from the start, so the test waits for one to appear before it reopens
  // the lesson about it.
  ASSERT_TRUE(WaitUntil([] { return bool(FindOneInTheOpen<ScavengableBuilding>()); }, 600));
  LookAt(FindOneInTheOpen<ScavengableBuilding>()->GetPosition());
  // The storm has to be there before the lesson is reopened, or the hint could appear in between.
  WeatherManager::Instance().SetWeather("Storm1");
  Reopen({"TutorialScavenging"});
  Pass(1);
  EXPECT_FALSE(Spotlight().IsSpotVisible()) << "the lesson on storms may be about to begin";
  WeatherManager::Instance().SetWeather("Calm");
  ASSERT_TRUE(WaitUntil([] { return Spotlight().IsSpotVisible(); }, 25));
  // TapInSpot() would be too slow here: it waits for 4, and the next test shows that the hint is
  // gone by 4.5.
  Pass(2.5);
  Screenshot("scavenging-hint");
  Tap(*Screen::PositionOf("InnerNull"));
  Read("TutorialScavenging");
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, HintsAtScavengingSpotsNeitherPointOffTheScreenNorDisturbADrag) {
  ASSERT_TRUE(WaitUntil([] { return bool(FindOneInTheOpen<ScavengableBuilding>()); }, 600));
  const Vector3 crate = FindOneInTheOpen<ScavengableBuilding>()->GetPosition();
  for (const Vector3 beside : {Vector3(0), {25, 0, 0}, {-25, 0, 0}, {0, 0, 20}, {0, 0, -20}}) {
    // At least one of the two coordinates is zero in each case, so their sum, such as 25 or -20,
    // tells the cases apart.
    SCOPED_TRACE(beside.x + beside.z);
    LookAt(crate + beside);
    Reopen({"TutorialScavenging"});
    Pass(.5);
    // The hint is required only when the camera looks straight at the crate. From the side it may
    // stay away, but the next line demands that a visible spot has its centre on the screen and a
    // hidden one has none.
    EXPECT_TRUE(Spotlight().IsSpotVisible() || beside != Vector3(0));
    EXPECT_EQ(Spotlight().IsSpotVisible(), Screen::PositionOf("InnerNull").has_value());
    Pass(4);
    EXPECT_FALSE(Spotlight().IsSpotVisible());
  }

  const auto distanceToCrate = [&](const Ref<Building>& building) {
    // Buildings that cannot be moved count as infinitely far, so the minimum is the movable one
    // nearest to the crate.
    return building->CanBeMoved() ? distance(building->GetPosition(), crate) : FLT_MAX;
  };
  const Vector3 house = (*std::ranges::min_element(World().GetAllBuildings(), {}, distanceToCrate))->GetPosition();
  // Halfway between the two, so that the hint can show at the crate while the finger reaches the
  // house.
  LookAt((house + crate) / 2.f);
  Reopen({"TutorialScavenging"});
  Pass(.5);
  EXPECT_TRUE(Spotlight().IsSpotVisible());
  // The finger stays down to the end of the test. Holding it for 1.5 turns the touch into a drag,
  // which has to remove the hint and keep it away for 25 more, as long as the earlier test allows
  // a hint to come.
  Touch(FingerTouch::eBegan, OnScreen(house));
  Pass(1.5);
  ASSERT_TRUE(World().GetDraggingBuilding());
  EXPECT_FALSE(Spotlight().IsSpotVisible());
  Pass(25);
  EXPECT_FALSE(Spotlight().IsSpotVisible());
}

// Workshop and kitchen already stand in this village, so all four lessons have to complete without
// a word.
TEST_F(WaitingLessons, NobodyAsksForABuildingThatTheVillageHas) {
  Reopen({"TutorialBuildWorkshop", "TutorialWorkshopHint", "TutorialBuildKitchen", "TutorialKitchenHint"});
  Pass(1);
  EXPECT_TRUE(Lesson::IsBannerEmpty());
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, TheBuildButtonPulsesUntilTheBuildingIsPlacedAndTurningIsExplained) {
  // The lesson needs a village without a kitchen, and the resources below make it possible to
  // build one again.
  World().RemoveBuilding(World().FindBuildingByID("Kitchen"));
  for (const char* resource : {"Wood", "Plank"}) Economy::Instance().SetResourceAmount(resource, 20);
  Reopen({"TutorialBuildKitchen", "TutorialRotateBuilding"});
  ASSERT_TRUE(WaitUntil(Lesson::IsBuildButtonPulsing));
  // The button pulses at intervals, not without a break: the test sees it start, stop and start
  // again before it builds. The placing ends this lesson and is the occasion for the one about
  // turning.
  ASSERT_TRUE(WaitUntil([] { return !Lesson::IsBuildButtonPulsing(); }, 20));
  ASSERT_TRUE(WaitUntil(Lesson::IsBuildButtonPulsing, 7));
  PlaceBuilding("Kitchen");
  Read("TutorialRotateBuilding");
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, TheListOfVillagersIsExplainedUnlessItIsClosed) {
  Reopen({"TutorialPeopleMenu"});
  TapBuilding("Shelter1");
  Read("TutorialPeopleMenu1");
  Pass(1);
  // Leaves after the first of three messages. That counts as completed too, and the banner must
  // not stay behind on the HUD.
  Press(MenuLayerHUDCampStatus::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(Lesson::IsBannerEmpty());
  ExpectCompletedAndUnlocked();

  // A fresh village for the second round, in which the three messages are read to the end.
  LoadVillage("EarlyGame");
  Reopen({"TutorialPeopleMenu"});
  TapBuilding("Shelter1");
  for (const char* tag : {"TutorialPeopleMenu1", "TutorialPeopleMenu2", "TutorialPeopleMenu3"}) Read(tag);
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, AFullStoreOpensItsPanel) {
  Reopen({"TutorialStoreHouse"});
  Economy& economy = Economy::Instance();
  SendCrew("Stream", "Water", 2);
  ASSERT_TRUE(WaitUntil([] { return IsPendingAtStore("Water"); }, 400));
  // Filled between delivery and collection: the crew can still unload the water, and it is the tap
  // on the pile that meets a full store.
  economy.SetResourceAmount("Stone", economy.GetStoreCapacity());
  CollectPile();
  Read("TutorialStoreHouse1");
  Read("TutorialStoreHouse2");
  Press(MenuLayerHUDStoreHouse::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, TheUpgradeLessonGivesThePanelBackWhenItIsLeftAndEndsWithTheUpgrade) {
  TechTree::Instance().OnRemoveBuilding("Store");  // forgets the level that it had reached
  TechTree::Instance().OnCreateBuilding("Store");
  TechTree::Instance().OnBuildingSetLevel("Store", 1);
  // The level is kept by the tech tree and by the building itself, so both have to be set back to
  // 1.
  Store::GetInstance()->SetLevel(1);
  for (const char* resource : {"Wood", "Grass"}) Economy::Instance().SetResourceAmount(resource, 10);
  Reopen({"TutorialUpgradeStore"});
  ASSERT_TRUE(WaitUntil(Lesson::IsBuildButtonPulsing));
  OpenUpgradePanel("Store");
  Read("TutorialUpgradeStore1");
  Pass(1);
  // This press is meant to have no effect: while the lesson explains the panel, its whitelist
  // keeps the player on the page.
  Press(MenuLayerHUDUpgrade::eExit);
  ASSERT_TRUE(WaitForPage(Page::Upgrade));
  startPage(Page::HUD);  // as a level-up would take the page away
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // A whitelist that outlived the page would leave the panel without a working exit at the next
  // visit.
  EXPECT_FALSE(findLayer<MenuLayerHUDUpgrade>()->HasMenuActionWhitelist());
  EXPECT_FALSE(Spotlight().IsSpotVisible());

  OpenUpgradePanel("Store");
  // The lesson was interrupted after its first message, so it begins again from there.
  for (const char* tag : {"TutorialUpgradeStore1", "TutorialUpgrade1", "TutorialUpgrade2", "TutorialUpgrade3"})
    Read(tag);
  Press(MenuLayerHUDUpgrade::eUpgrade);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  ExpectCompletedAndUnlocked();
  EXPECT_FALSE(Lesson::IsBuildButtonPulsing());
}

// Four lessons in a row, each preparing the next: the storm damages the shed, the damage calls for
// the repair, the repaired shed is explained, and bad weather then lowers the well-being.
TEST_F(WaitingLessons, TheStormLeadsToTheLessonsOnRepairToolShedAndWellBeing) {
  Reopen({"TutorialWeatherEvents", "TutorialRepairBuilding", "TutorialToolShed", "TutorialWellBeing"});
  ASSERT_TRUE(WaitUntil([] { return WeatherManager::Instance().IsWeatherEventActive(); }, 11));
  Pass(.2);
  // While the lesson's storm lasts, the camp fire must not offer its button for gathering, which
  // would lead the player away from the shed.
  EXPECT_EQ(std::ranges::count(World().FindBuildingByID("CampFire")->GetContextButtons(),
                               std::string("HUDIcon_GatherAtFire.png"), &ContextButton::m_Icon),
            0);
  for (const char* tag : {"TutorialWeatherEvents1", "TutorialWeatherEvents2"}) Read(tag, 10);
  // Not Read(), which would tap the message away: this one asks for a tap on the shed, and that
  // tap is to end the storm.
  ASSERT_TRUE(WaitUntil([] { return Screen::Says(phrase("TutorialWeatherEvents3")); }, 10));
  Pass(3);
  const Ref<Building> shed = World().FindBuildingByID("ToolShed");
  Tap(OnScreen(shed->GetPosition()));  // as the message asks
  EXPECT_NEAR(shed->GetHealthPercent(), .5f, .01f);
  EXPECT_FALSE(WeatherManager::Instance().IsWeatherEventActive());

  Read("TutorialRepairBuilding1");
  TapInSpot("repair-spot");
  ReadText(phraseWith("TutorialRepairBuilding2", {"75"}), "TutorialRepairBuilding2");
  EXPECT_FALSE(Spotlight().IsSpotVisible());
  Press(MenuLayerHUDRepair::eStartRepair);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(shed->IsBeingRepaired());

  TapInSpot("toolshed-spot");
  Read("TutorialToolShed");
  Pass(1);
  Press(MenuLayerHUDToolShed::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // At 60 or more a storm is needed to bring the value down; below that the weather is left as it
  // is.
  if (StatsManager::Instance().GetWellBeing() >= 60) WeatherManager::Instance().SetWeather("Storm4");
  WeatherManager::Instance().SetSeasonWinter();
  Read("TutorialWellBeing1", 60);
  EXPECT_EQ(WeatherManager::Instance().GetCurrentWeather()->m_ID, "Snow1") << "rain would fall on the snow";
  ASSERT_TRUE(WaitForPage(Page::Quests));
  Press(MenuLayerHUDQuestBoard::eExit);  // the lesson opens it again
  Pass(2);
  TapInSpot("wellbeing-spot");
  Read("TutorialWellBeing2");
  ExpectCompletedAndUnlocked();
}

// Starts with the camera far from the camp fire and with a repair under way there. The repair
// changes the row of buttons at the fire, so its completion moves the button that the spot points
// at, and TapInSpot() has to find it in its new place.
TEST_F(WaitingLessons, TheWellBeingLessonBeginsAtAFarCoastAndWithAnUnfinishedRepair) {
  const Ref<Building> fire = World().FindBuildingByID("CampFire");
  fire->ApplyDamage(fire->GetMaxHP() / 2);
  fire->StartRepair();
  LookAt({50, 0, -50});
  Input::MoveMouse(Drawing::GetSize() / 2.f);
  Input::TurnWheel(-15);
  Pass(2);
  WeatherManager::Instance().SetWeather("Storm4");
  WeatherManager::Instance().SetSeasonWinter();
  Reopen({"TutorialWellBeing"});
  Read("TutorialWellBeing1", 60);
  ASSERT_TRUE(WaitUntil([] { return Spotlight().IsSpotVisible(); }));
  Pass(4);
  Screenshot("wellbeing-repairing");
  ASSERT_TRUE(fire->IsBeingRepaired());
  fire->CompleteRepair();  // the buttons move
  TapInSpot("wellbeing-repaired");
  Read("TutorialWellBeing2");
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, TheStormWaitsForAPlayerInAPanelOrTheBuildMenuAndThenShowsTheDamage) {
  const Building* shed = World().FindBuildingByID("ToolShed");
  const Vector3 workshop = World().FindBuildingByID("Workshop")->GetPosition();
  // The first round opens the workshop's page, the second the build menu, which is not a page and
  // therefore needs its own check. In both the banner has to stay empty until the player goes
  // back.
  for (const bool isBuildMenu : {false, true}) {
    SCOPED_TRACE(isBuildMenu);
    Reopen({"TutorialWeatherEvents"});
    LookAt(workshop);
    ASSERT_TRUE(WaitUntil([] { return WeatherManager::Instance().IsWeatherEventActive(); }, 11));
    Pass(4.75);  // the letterbox is about to come
    Tap(isBuildMenu ? *Screen::FindButton(MenuLayerHUDBuildMenu::eOpen) : OnScreen(workshop));
    Pass(5);
    ASSERT_TRUE(isBuildMenu ? MenuLayerHUDBuildMenu::IsOpen() : isOnPage(Page::Crafting));
    EXPECT_TRUE(Lesson::IsBannerEmpty());
    PressBack();
    Read("TutorialWeatherEvents1");
    Read("TutorialWeatherEvents2");
    Pass(7);
    Screenshot("storm-damage");
    // Dividing by the screen size gives coordinates from 0 to 1, with the middle at .5. A shed at
    // (.55, .45) is about .07 away and passes.
    EXPECT_LT(glm::distance(OnScreen(shed->GetPosition()) / Vector2(Drawing::GetSize()), Vector2(.5f)), .1f)
        << "the damaged shed is not in view";
    // Here the message itself is tapped, with the shed in the middle of the view behind it; the
    // touch must not reach the village as well.
    Read("TutorialWeatherEvents3");
    Pass(1);
    EXPECT_FALSE(World().GetSelectedBuilding()) << "the tap was on the message";
  }
  ExpectCompletedAndUnlocked();
}

// The build menu leaves the village beside it within reach, so the tap on the shed counts and
// opens the repair page. The page for new villagers covers the village, so the same tap must
// change nothing.
TEST_F(WaitingLessons, TheTapThatMendsTheShedCountsBesideAMenuButNotInAWindow) {
  const Building* shed = World().FindBuildingByID("ToolShed");
  const std::pair<int, std::string_view> cases[] = {{MenuLayerHUDBuildMenu::eOpen, Page::Repair},
                                                    {MenuLayerHUD::ePeople, Page::GetPeople}};
  for (const auto& [menuButton, pageAfterTap] : cases) {
    SCOPED_TRACE(pageAfterTap);
    Reopen({"TutorialWeatherEvents"});
    for (const char* tag : {"TutorialWeatherEvents1", "TutorialWeatherEvents2"}) Read(tag, 30);
    ASSERT_TRUE(WaitUntil([] { return !Lesson::IsBannerEmpty(); }, 10));
    Pass(.5);
    Press(menuButton);  // which also completes the text
    Pass(1);
    ASSERT_TRUE(Screen::Says(phrase("TutorialWeatherEvents3")));
    Tap(OnScreen(shed->GetPosition()));
    Pass(2);
    Screenshot("tap-on-shed-" + std::string(pageAfterTap));
    EXPECT_TRUE(isOnPage(pageAfterTap));
    // The two cases end on different pages, so this goes back as often as it takes to reach the
    // HUD.
    for (; !isOnPage(Page::HUD); Pass(1)) PressBack();
  }
}

TEST_F(WaitingLessons, TheStormsLetterboxWaitsUntilAPopupHasClosed) {
  Reopen({"TutorialWeatherEvents"});
  ASSERT_TRUE(WaitUntil([] { return WeatherManager::Instance().IsWeatherEventActive(); }, 11));
  // On the HUD the back button opens a popup, and pressed again it closes it. The wait of 8
  // between the two is longer than the letterbox would otherwise take to come, as the test with
  // the build menu shows.
  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Pass(8);
  EXPECT_FALSE(Spotlight().IsLetterboxVisible());
  PressBack();
  for (const char* tag : {"TutorialWeatherEvents1", "TutorialWeatherEvents2", "TutorialWeatherEvents3"}) Read(tag, 10);
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, APlayerWhoDeclinesTheRepairStillGetsThroughTheToolShedLesson) {
  Reopen({"TutorialRepairBuilding", "TutorialToolShed"});
  Building* shed = World().FindBuildingByID("ToolShed");
  shed->ApplyDamage(shed->GetMaxHP() / 2);
  TapBuilding("ToolShed");
  Read("TutorialRepairBuilding1");
  TapInSpot("declined-repair-spot");
  ReadText(phraseWith("TutorialRepairBuilding2", {"75"}), "declined-repair");
  // Leaves the shed at half its health. The lesson on the tool shed must not depend on a repair
  // that the player may refuse.
  Press(MenuLayerHUDRepair::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  TapInSpot("declined-toolshed-spot");
  Read("TutorialToolShed");
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, TheFishingLessonBeginsOnlyWhenTheBoatIsBack) {
  const auto isBoatReturning = [] { return FishingBoat::GetInstance()->GetState() == FishingBoat::eReturningToShore; };
  // Triggers the tap as an event and reports whether a lesson took control. The same call has to
  // give false while the boat is returning and true afterwards.
  const auto tapJetty = [this] {
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
    Pass(1);
    return QuestManager::Instance().IsNonInteractiveMode();
  };
  Economy::Instance().SetResourceAmount("FishingRod", 1);
  SendCrew("FishingSpot1", "Fish", 2);
  ASSERT_TRUE(WaitUntil(isBoatReturning, 600));
  // Reopened only now, so that the lesson meets the boat on its way back and not an earlier state.
  Reopen({"TutorialFishing"});
  EXPECT_FALSE(tapJetty());
  ASSERT_TRUE(WaitUntil([&] { return !isBoatReturning(); }, 120));
  EXPECT_TRUE(tapJetty());
}

TEST_F(WaitingLessons, TwoLessonsThatPointAtTheIslandTakeTurns) {
  const Ref<Building> shed = World().FindBuildingByID("ToolShed");
  const Vector3 jetty = Scenes::FindAll<FishingJetty>().at(0)->GetObject().GetPosition();
  // The lesson on the shed holds the camera there, so the jetty can be tapped only if it is in the
  // same view.
  shed->GetObject().SetPosition(GameWorld::PutOnTerrain(jetty + Vector3(-1, 0, 5)));  // both are in view
  // Both orders are played. In the first round the tap on the shed brings its lesson forward; in
  // the second the fishing spot is used first, and the spot has to return to the shed by itself.
  for (const bool isShedFirst : {true, false}) {
    SCOPED_TRACE(isShedFirst);
    Reopen({"TutorialToolShed", "TutorialFishing"});
    ASSERT_TRUE(WaitUntil([] { return Spotlight().IsSpotVisible(); }));
    Pass(4);
    EXPECT_TRUE(IsCentred(shed->GetPosition()));
    Tap(OnScreen(jetty));
    Read("TutorialFishing");
    const auto useShed = [&] {
      Read("TutorialToolShed");
      Pass(1);
      Press(MenuLayerHUDToolShed::eExit);
    };
    if (isShedFirst) {
      Pass(4);
      Tap(OnScreen(shed->GetPosition()));
      useShed();
    }
    TapInSpot("fishing-spot");
    ASSERT_TRUE(WaitForPage(Page::Harvest));
    Press(MenuLayerHUDHarvest::eExit);
    if (!isShedFirst) {
      TapInSpot("toolshed-after-fishing");
      useShed();
    }
    ExpectCompletedAndUnlocked();
    ASSERT_TRUE(WaitForPage(Page::Quests));  // of the camp fire, which was tapped last
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

// The spot changes hands whenever its goal is lost: from the fish to the shed after another panel
// was opened, back to the fish when the shed is destroyed, and to nobody when the fishing spot is
// disabled. The lessons need not be completed at the end, so only the locks are checked.
TEST_F(WaitingLessons, ALessonWhoseGoalHasGoneDoesNotHoldUpTheOthers) {
  const Ref<Building> shed = World().FindBuildingByID("ToolShed"), fish = World().FindBuildingByID("FishingSpot1");
  const auto pointsAt = [&](const Ref<Building>& building) {
    Pass(5);
    return Spotlight().IsSpotVisible() && IsCentred(building->GetPosition());
  };
  Reopen({"TutorialToolShed", "TutorialFishing"});
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
  Read("TutorialFishing");
  EXPECT_TRUE(pointsAt(fish));
  World().SelectBuilding(World().FindBuildingByID("Forest"), true);  // whose panel does not complete the lesson
  ASSERT_TRUE(WaitForPage(Page::Harvest));
  PressBack();
  EXPECT_TRUE(pointsAt(shed));
  shed->ApplyDamage(shed->GetMaxHP());
  EXPECT_TRUE(pointsAt(fish));
  static_cast<FishingSpot&>(*fish).SetSpotEnabled(false);
  Pass(1);
  ExpectNothingIsLocked();
}

TEST_F(WaitingLessons, TheWellBeingLessonWaitsUntilTheFishingLessonIsOver) {
  Reopen({"TutorialFishing", "TutorialWellBeing"});
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
  Read("TutorialFishing");
  Pass(2);
  // The well-being falls while the fishing lesson is still pointing at its spot, so both want the
  // player at once. The message about well-being may come only after the harvest page has been
  // closed.
  LowerWellBeing();
  TapInSpot("fishing-before-wellbeing");
  ASSERT_TRUE(WaitForPage(Page::Harvest));
  Press(MenuLayerHUDHarvest::eExit);
  Read("TutorialWellBeing1");
  TapInSpot("wellbeing-after-fishing");
  Read("TutorialWellBeing2");
  ExpectCompletedAndUnlocked();
}

TEST_F(WaitingLessons, NoLessonLeadsThePlayerAwayFromASelectedBuilding) {
  const auto tapJetty = [this] {
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
    Read("TutorialFishing");
    Pass(1);
  };
  const auto waitForStorm = [this] {
    ASSERT_TRUE(WaitUntil([] { return WeatherManager::Instance().IsWeatherEventActive(); }, 11));
  };
  // The first function runs before the lesson is reopened, the second after it; an empty one is
  // skipped. The well-being has to be low beforehand, as waiting for it later would give the
  // lesson time to begin.
  struct {
    const char* lesson;
    std::function<void()> before, begin;
  } const cases[] = {{"TutorialToolShed", {}, {}},
                     {"TutorialFishing", {}, tapJetty},
                     {"TutorialWeatherEvents", {}, waitForStorm},
                     {"TutorialWellBeing", [this] { LowerWellBeing(); }, {}}};
  const Ref<Building> obstacle = FindOneInTheOpen<Obstacle>();
  for (const auto& [lesson, before, begin] : cases) {
    SCOPED_TRACE(lesson);
    if (before) before();
    Reopen({lesson});
    if (begin) begin();
    // Selected when the lesson is ready to point elsewhere. For the next 8 the selection, the
    // camera and the banner have to stay as they are.
    World().SelectBuilding(obstacle, true);  // as "Show me" does
    Pass(8);
    Screenshot(std::string("obstacle-before-") + lesson);
    EXPECT_EQ(World().GetSelectedBuilding(), obstacle);
    EXPECT_TRUE(IsCentred(obstacle->GetPosition()));
    EXPECT_FALSE(Spotlight().IsSpotVisible() || Spotlight().IsLetterboxVisible());
    EXPECT_TRUE(Lesson::IsBannerEmpty());
    World().CancelCurrentSelection();
    // The lesson was only put off: once nothing is selected it has to show a spot or a message.
    EXPECT_TRUE(WaitUntil([] { return Spotlight().IsSpotVisible() || !Lesson::IsBannerEmpty(); }));
    // The next round expects an empty banner, so the message of this one must not remain.
    Lesson::ClearBanner();
  }
}

// The shed is destroyed before the lesson begins, so there is no building to lead the player to,
// and the camera has to stay free.
TEST_F(WaitingLessons, ADestroyedToolShedDoesNotHoldTheCamera) {
  Building* shed = World().FindBuildingByID("ToolShed");
  shed->ApplyDamage(shed->GetMaxHP());
  Pass(1);
  Reopen({"TutorialToolShed"});
  Pass(1);
  ExpectNothingIsLocked();
}

TEST_F(WaitingLessons, TheStormWaitsForTheShedAndEndsWhenItsLessonIsDropped) {
  World().LoadDefaultWorld();
  ASSERT_TRUE(WaitForVillage());
  QuestManager::Instance().SkipTutorial();
  Settle();
  Reopen({"TutorialWeatherEvents"});
  // In the other tests the storm comes within 11, so 30 without one shows that it is waiting for
  // the shed.
  Pass(30);
  EXPECT_FALSE(WeatherManager::Instance().IsWeatherEventActive()) << "the shed is still upgrading itself";

  // Jumps ahead far enough for the shed to finish its upgrade, after which the storm may begin.
  Skip(400);
  ASSERT_TRUE(WaitUntil([] { return Spotlight().IsLetterboxVisible(); }, 60));
  // Drops the lesson in the middle of its storm. The weather event and the letterbox belong to it
  // and have to end with it, though no tap on the shed has ended them.
  QuestManager::Instance().SkipTutorial();
  Pass(1);
  EXPECT_FALSE(WeatherManager::Instance().IsWeatherEventActive());
  EXPECT_FALSE(Spotlight().IsLetterboxVisible());
}

}  // namespace
