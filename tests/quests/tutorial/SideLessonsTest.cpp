/*
 * Plays single tutorial steps through the game's own interface and checks that each can be
 * finished and leaves nothing switched on. StartStep() creates a quest from the fixture's row and
 * adds it to the manager's active steps; the test then brings about the occasion that the step
 * waits for, and PlayThrough() lets the bot act until the manager reports the row's id as
 * complete. IsDone() therefore speaks of the step started last. Tests that need buildings load
 * their village before they start the step.
 */
#include "economy/Economy.h"
#include "hud/MenuLayerHUD.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "play/TutorialBot.h"
#include "quests/QuestDatabase.h"
#include "quests/StoryDatabase.h"
#include "quests/tutorial/Lesson.h"
#include "quests/tutorial/QuestTypeTutorialBuyPeople.h"
#include "quests/types/QuestTypeRegistry.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/FishingJetty.h"
#include "world/Building.h"

namespace {

const MenuLayer2DSpotlight& spotlight() { return *MenuLayer2DSpotlight::GetInstance(); }

// One step at a time, in a village whose other lessons are over.
class SideLessons : public MenuPlayer {
 protected:
  void TearDown() override { QuestManager::Instance().Unload(); }  // the step must not outlive its row

  // The counter gives the steps of one test the ids Lesson1, Lesson2 and so on, so that IsDone()
  // cannot be satisfied by the completion of an earlier one. They share m_row, which is rewritten
  // here, so start the next step only when the one before it is done.
  void StartStep(const std::string& type, const std::string& data = "") {
    m_row.m_Id = "Lesson" + std::to_string(++m_stepsStarted);
    m_row.m_QuestType = type;
    m_row.m_Data = data;
    // Most of these types have no row in the table from which the manager could start them.
    auto& steps = const_cast<QuestManager::Quests&>(QuestManager::Instance().GetActiveTutorialQuests());
    // The reference matters: a plain auto would copy the list, and the manager would not see the
    // new step.
    steps.push_back(QuestManager::CreateQuest(m_row));
    // Lets the step begin, or end at once, before the caller asks IsDone() or triggers an
    // occasion.
    Pass(.2);
  }
  bool IsDone() const { return QuestManager::Instance().IsQuestComplete(m_row.m_Id); }
  // Returns a result instead of asserting, so that callers choose between EXPECT and ASSERT and a
  // timeout tells what the bot did last.
  testing::AssertionResult PlayThrough() {
    if (!m_newcomer.PlayUntil([this] { return IsDone(); }, 120))
      return testing::AssertionFailure() << m_newcomer.DescribeLastActions();
    // Completion is not enough: a spot or letterbox left behind would carry over into whatever
    // follows.
    if (spotlight().IsSpotVisible() || QuestManager::Instance().IsNonInteractiveMode())
      return testing::AssertionFailure() << "The spot or the letterbox is still on";
    return testing::AssertionSuccess();
  }

  // Asks for one Wood, so the caller first sets the stock to 0 to make the village unable to pay.
  static void OfferExchange() { Economy::Instance().SpendResources(std::make_shared<ResourceBundle>("Wood", 1)); }
  static void OfferSpeedUp() {
    // The task is made up: finishing it does nothing, and its second callback returns 30 at each
    // call, so no real job has to be under way and the value does not run down while the popup is
    // open.
    Economy::Instance().SpeedUpTask([] {}, [] { return 30; }, "SpeedUpCrafting");
  }

  FakeServices m_services;
  TutorialBot m_newcomer;
  // GoogleTest calls TearDown() before it destroys the fixture, so the quests are unloaded while
  // this row still exists.
  QuestData m_row;
  int m_stepsStarted = 0;
};

TEST_F(SideLessons, EveryRowOfTheTableHasItsClass) {
  for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests())
    EXPECT_TRUE(QuestTypeRegistry::Has(row.m_QuestType)) << row.m_QuestType;
}

// The spot belongs to the lesson that asked for it last. After second has moved it to 9, neither
// HideSpot() nor the end of first may remove it, whereas the letterbox, which first alone had set,
// ends with first. The optionals let the test choose the moment of each destruction.
TEST_F(SideLessons, ALessonCannotSwitchOffWhatAnotherHasTakenOver) {
  std::optional<Lesson> first(std::in_place), second(std::in_place);
  first->SpotOnWorld(Vector3(0), 5);
  first->SetLetterBox(true);
  second->SpotOnWorld(Vector3(9), 5);
  first->HideSpot();
  first.reset();
  EXPECT_TRUE(spotlight().IsSpotVisible());
  EXPECT_FALSE(QuestManager::Instance().IsNonInteractiveMode());
  second.reset();
  EXPECT_FALSE(spotlight().IsSpotVisible());
}

// The data has four entries between semicolons, one of them empty. Just TutorialHandOver and
// Story1_1 have both a tag and a location, so two messages are queued.
TEST_F(SideLessons, MessagesFromTheTableAreToldAndMalformedOnesSkipped) {
  ExpectError("needs a tag and a location");
  StartStep("TutorialMessage", "TutorialHandOver:btm;;Story1_2;Story1_1:nar:4");
  EXPECT_TRUE(IsDone());
  EXPECT_EQ(MenuLayerMessage::GetMessageQueueCount(), 2);
  // The first step was done as soon as its messages were queued; this one has to wait until the
  // bot has read them.
  StartStep("TutorialMessageCleared");
  EXPECT_FALSE(IsDone());
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialHandOver") && m_newcomer.HasRead("Story1_1"));
}

TEST_F(SideLessons, StepsWithInvalidDataDoNotBlockTheTutorial) {
  ExpectError("Incorrect data for TutorialCrafting quest");
  ExpectError("There is no camp quest");
  for (const char* type : {"TutorialCrafting", "TutorialCompleteQuest"}) {
    StartStep(type, "Nonsense");
    EXPECT_TRUE(IsDone()) << type;
  }
}

TEST_F(SideLessons, TheWishToClaimCannotBeScrolledAway) {
  LoadVillage("LateGame");
  Economy::Instance().SetResourceAmount("Plank", 500);
  StartStep("TutorialCompleteQuest", "Wish1Plank");
  TapBuilding("CampFire");
  ASSERT_TRUE(WaitForPage(Page::Quests));
  Pass(3);
  // Each drag moves the finger from y 100 to 550. If the board followed, the claim button would no
  // longer be where the lesson points.
  for (int i = 0; i < 3; i++) Drag({950, 100}, {950, 550});
  Pass(1);
  Screenshot("claim");
  Press(MenuLayerHUDQuestBoard::eClaim0);
  EXPECT_TRUE(PlayThrough());
}

TEST_F(SideLessons, TheOpeningWithoutAFlightEndsAtTheCamp) {
  StartStep("TutorialIntro");
  // Saving is off during the opening and has to be back on at its end.
  EXPECT_FALSE(World().AutoSave());
  ASSERT_TRUE(PlayThrough());
  EXPECT_TRUE(World().AutoSave());
  EXPECT_LT(glm::distance(Lesson::GetVillagers()[0]->GetPosition(), QuestTypeTutorial::kCampSite), 6);
}

TEST_F(SideLessons, OffersAreExplainedWhenTheirPopupOpens) {
  LoadVillage("MidGame");
  Economy::Instance().SetResourceAmount("Wood", 0);
  // Six lessons share two popups, three each. As one step is active at a time, the single queued
  // message has to come from the lesson named by the case.
  const std::pair<const char*, void (*)()> cases[] = {
      {"TutorialExchange", OfferExchange},    {"TutorialIAPMaterials", OfferExchange},
      {"TutorialAdMaterials", OfferExchange}, {"TutorialSpeedUp", OfferSpeedUp},
      {"TutorialIAPSpeedUp", OfferSpeedUp},   {"TutorialAdSpeedUp", OfferSpeedUp}};
  for (const auto& [type, offer] : cases) {
    SCOPED_TRACE(type);
    StartStep(type);
    offer();
    Pass(4);
    Screenshot(type);
    EXPECT_EQ(MenuLayerMessage::GetMessageQueueCount(), 1);
    EXPECT_TRUE(PlayThrough());
    Settle();
  }

  // The same popup again, but closed with the back button instead of by the bot: the banner has to
  // go with it.
  StartStep("TutorialExchange");
  OfferExchange();
  Pass(4);
  EXPECT_FALSE(Lesson::IsBannerEmpty());
  PressBack();
  Pass(1);
  EXPECT_TRUE(Lesson::IsBannerEmpty()) << "the explanation is still there, though the popup has closed";
}

TEST_F(SideLessons, WithoutAnAdvertOnlyPearlsAreMentionedAndOnlyOnce) {
  StartStep("TutorialSpeedUp");
  // The popup opens twice: the first time one message is expected, the second time none, although
  // the step is still unfinished.
  for (const int messages : {1, 0}) {
    OfferSpeedUp();
    Pass(1);
    EXPECT_EQ(MenuLayerMessage::GetMessageQueueCount(), messages);
    ASSERT_TRUE(m_newcomer.PlayUntil([] { return !isPopupShown(); }, 20));
  }
  EXPECT_TRUE(m_newcomer.HasRead("TutorialIAPSpeedUp_NoAds"));
  EXPECT_FALSE(IsDone());
}

TEST_F(SideLessons, TheButtonForNewVillagersPulsesUntilItsPageIsVisited) {
  LoadVillage("EarlyGame");
  StartStep("TutorialBuyPeople");
  EXPECT_TRUE(QuestTypeTutorialBuyPeople::ShouldPulseOnHUD());
  Press(MenuLayerHUD::ePeople);
  Pass(3);
  Screenshot("TutorialBuyPeople");
  // Checked before PlayThrough(), because the visit to the page ends the pulsing, not the end of
  // the step.
  EXPECT_FALSE(QuestTypeTutorialBuyPeople::ShouldPulseOnHUD());
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialBuyPeople1"));
}

TEST_F(SideLessons, TheJettyLeadsToAFishingSpot) {
  LoadVillage("MidGame");
  StartStep("TutorialFishing");
  const Vector3 jetty = Scenes::FindAll<FishingJetty>().at(0)->GetObject().GetPosition();
  LookAt(jetty);
  Tap(OnScreen(jetty));
  m_newcomer.m_beforeAction = [&](const std::string& action) { Screenshot("TutorialFishing " + action.substr(0, 3)); };
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialFishing"));
}

TEST_F(SideLessons, TappingAFishingSpotShowsTheJettyFirst) {
  LoadVillage("EarlyGame");
  StartStep("TutorialFishing");
  TapBuilding("FishingSpot1");
  m_newcomer.m_beforeAction = [&](const std::string& action) { Screenshot("FishingSpot " + action.substr(0, 3)); };
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialFishing"));
}

// Aims at the short time between the award of exactly the missing XP and the arrival of the
// level-up page. A lesson that began there would lay its letterbox over a page that the player has
// to leave.
TEST_F(SideLessons, ATapOnTheJettyAsALevelUpBeginsDoesNotLockThePlayerIn) {
  LoadVillage("MidGame");
  StartStep("TutorialFishing");
  const Vector3 jetty = Scenes::FindAll<FishingJetty>().at(0)->GetObject().GetPosition();
  LookAt(jetty);
  Economy::Instance().AwardXP(Economy::Instance().XpToNextLevel());
  ASSERT_TRUE(WaitUntil([] { return isChangingPage(); }));
  Tap(OnScreen(jetty));
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Pass(1);
  EXPECT_FALSE(spotlight().IsLetterboxVisible());
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialFishing"));
}

TEST_F(SideLessons, AStoryDoesNotTakeTheFishingSpotOutOfView) {
  LoadVillage("EarlyGame");
  StartStep("TutorialFishing");
  const Ref<Building> spot = TapBuilding("FishingSpot1");
  ASSERT_TRUE(m_newcomer.PlayUntil([] { return spotlight().IsSpotVisible(); }, 60));
  // Reaching level 7 starts a story in the middle of the lesson. Once it has been told, the lesson
  // has to win back both the spot and the camera.
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(7));
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return m_newcomer.HasRead("Story7_2"); }, 60));
  ASSERT_TRUE(WaitUntil([] { return !StoryDatabase::Instance().IsTelling(); }, 20));
  Pass(4);
  Screenshot("fishing-after-story");
  EXPECT_TRUE(spotlight().IsSpotVisible());
  EXPECT_TRUE(IsCentred(spot->GetPosition()));
  EXPECT_TRUE(PlayThrough());
}

TEST_F(SideLessons, TheCameraVisitsTheFirstFinishedField) {
  LoadVillage("MidGame");
  StartStep("TutorialFields");
  Building* field = World().FindBuildingByID("SunnyField");
  ASSERT_TRUE(field);
  // Reports the field as complete by hand, so that nothing has to be built first.
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_COMPLETE, field->GetDatabaseID());
  Pass(6);
  Screenshot("TutorialFields");
  EXPECT_TRUE(IsCentred(field->GetPosition()));
  EXPECT_TRUE(PlayThrough());
  EXPECT_TRUE(m_newcomer.HasRead("TutorialFields1"));
}

TEST_F(SideLessons, TheVisitToTheFieldFollowsTheLevelThatItBringsAlsoAfterARestart) {
  LoadVillage("MidGame");
  // Started from the table under its own id, not through StartStep(), so that it can be found
  // again after the restart. IsDone() would look for the wrong id here.
  QuestManager::Instance().RepeatTutorialQuest("TutorialFields");
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_COMPLETE, std::string("SunnyField"));
  Economy::Instance().AwardXP(Economy::Instance().XpToNextLevel());
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Pass(1);
  Screenshot("field-level");
  EXPECT_FALSE(spotlight().IsLetterboxVisible());

  // The event is not triggered a second time, so the visit can take place only if the finished
  // field was remembered across the restart.
  ASSERT_TRUE(Restart());
  ASSERT_TRUE(m_newcomer.PlayUntil([&] { return m_newcomer.HasRead("TutorialFields1"); }, 60));
  Pass(4);
  EXPECT_TRUE(IsCentred(World().FindBuildingByID("SunnyField")->GetPosition()));
  EXPECT_TRUE(m_newcomer.PlayUntil([] { return QuestManager::Instance().IsQuestComplete("TutorialFields"); }, 20));
}

}  // namespace
