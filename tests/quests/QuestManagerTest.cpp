/*
 * Drives the shared QuestManager through prepared villages, hand-written save sections and jumps
 * in level, and checks what the quest board, the tutorial and the stories do. A test typically
 * sets up a state, lets time run with Pass or Skip and reads the active quests again, because a
 * cancelled quest gives way to a cooldown, and that to a new quest, only in later updates. The
 * manager, the databases and GameConfig are shared by the tests, so a section is unloaded before
 * the next one is read.
 */
#include <climits>
#include <set>

#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "play/Player.h"
#include "quests/QuestDatabase.h"
#include "quests/StoryDatabase.h"
#include "quests/types/QuestTypeWait.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/Building.h"

namespace {

class Quests : public Player {
 protected:
  static QuestManager& Manager() { return QuestManager::Instance(); }
  static std::vector<std::string> Ids(const QuestManager::Quests& quests) {
    std::vector<std::string> ids;
    for (const auto& quest : quests) ids.push_back(quest->Data().m_Id);
    return ids;
  }
  static void LoadSection(std::string_view section) {
    // Unloading comes first, so that nothing of the previous section mixes with the new one. Only
    // the quests are replaced: the world and the economy stay as they are, and some tests depend
    // on that.
    Manager().Unload();
    Manager().DeSerialize(Json::Parse(section));
    Manager().SetUpdatesEnabled(true);
  }
  // Without the level-up screen and its rewards.
  static void JumpToLevel(int level) {
    // The whole economy is written out and read back with just two values replaced, so resources
    // and coins survive the jump. Experience and level are set together, since they have to agree.
    Json saved = Json::Object();
    Economy::Instance().Serialize(saved);
    saved.Set(SaveGameFormat::GetOptimisedID("XP"), Economy::Instance().GetXpForLevel(level));
    saved.Set(SaveGameFormat::GetOptimisedID("XPLvl"), level);
    Economy::Instance().DeSerialize(saved);
    ASSERT_EQ(Economy::Instance().XpLevelTruncated(), level);
  }
  // Tells whether a player of this level could fulfil the row at all. Gathering needs a resource
  // that has been introduced by then, where a negative level means that it never is. Population is
  // bounded by the cap. Other rows are judged by the building they name.
  static bool CanBeFulfilledAt(const QuestData& row, int level) {
    if (row.m_QuestType == "Gather") {
      const int first = Economy::Instance().GetResourceIntroducedAtLevel(row.m_ItemNeeded);
      return first >= 0 && first <= level;
    }
    if (row.m_QuestType == "Population") return row.m_QtyNeeded <= GameConfig::POPULATION_CAP;
    // A row without an upgrade target counts as a request for level 1 of its building. If the
    // economy has no entry for that building and level, the row cannot be fulfilled.
    const auto target = row.GetUpgradeTarget().value_or(QuestData::UpgradeTarget{row.m_ItemNeeded, 1});
    const EconomyLevelData* rule = EconomyDatabase::Instance().GetEntry(target.building, target.level);
    return rule && rule->m_PreReqLevel <= level;
  }
};

TEST_F(Quests, AtEveryLevelTheBoardHoldsWishesThatCanBeFulfilled) {
  // The second round also marks the single-use rows as done, which leaves only the repeatable ones
  // to fill the board, the poorest choice a long-time player can meet.
  for (const bool areSingleUseRowsDone : {false, true}) {
    Json completed = Json::Array();
    for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests()) completed.Add(row.m_Id);
    for (const QuestData& row : QuestDatabase::Instance().GetAllCampfireQuests())
      if (areSingleUseRowsDone && row.m_IsSingleUse) completed.Add(row.m_Id);

    for (int level = 1; level <= ExperienceDatabase::Instance().GetLevelCount(); level++) {
      SCOPED_TRACE("level " + std::to_string(level));
      JumpToLevel(level);
      LoadSection(Json().Set("Completed", completed).Write());
      // Refreshing repeatedly must neither overfill the board nor bring a second wish for the same
      // resource.
      for (int opened = 0; opened < 3; opened++) Manager().RefreshQuests(), Manager().Update();

      EXPECT_GE(Manager().TotalQuests(), 3);
      EXPECT_LE(Manager().TotalQuests(), GameConfig::MAX_ACTIVE_QUESTS());
      std::set<std::string> gathered;
      for (const auto& quest : Manager().GetActiveQuests()) {
        const QuestData& row = quest->Data();
        EXPECT_TRUE(CanBeFulfilledAt(row, level)) << row.m_Id;
        EXPECT_FALSE(areSingleUseRowsDone && row.m_IsSingleUse) << row.m_Id;
        // The insertion fails if another quest on the board already gathers this resource.
        EXPECT_TRUE(row.m_QuestType != "Gather" || gathered.insert(row.m_ItemNeeded).second) << row.m_Id;
      }
    }
  }
  // Experience far beyond the last row of the table must still lead to a level that has quests.
  Economy::Instance().SetXp(INT_MAX);
  Economy::Instance().RefreshXpLevel();
  EXPECT_FALSE(QuestDatabase::Instance().GetCampfireQuestsForLevel(Economy::Instance().XpLevelTruncated()).empty());
}

TEST_F(Quests, ThePreparedVillagesOfferNothingThatTheyHaveLongAchieved) {
  for (const char* village : {"EarlyGame", "MidGame", "LateGame"}) {
    LoadVillage(village);
    EXPECT_TRUE(Manager().GetActiveTutorialQuests().empty()) << village;
    for (const QuestData& row : QuestDatabase::Instance().GetAllCampfireQuests()) {
      if (!row.m_IsSingleUse || Manager().IsQuestComplete(row.m_Id)) continue;
      // A new quest that is complete after its first Process asks for something the village
      // already has, so the player would be paid for nothing new.
      const auto quest = QuestManager::CreateQuest(row);
      quest->Process();
      EXPECT_FALSE(quest->IsComplete()) << village << " " << row.m_Id;
    }
  }
}

TEST_F(Quests, TheBoardSurvivesARestartWithTheAmountsOfItsOwnLevel) {
  LoadVillage("EarlyGame");
  // The cancelled quest turns into a cooldown during the next second, so the saved board holds a
  // cooldown as well as ordinary quests.
  Manager().GetActiveQuests().back()->Cancel();
  Manager().TagMessageSeen("Hello");
  Pass(1);
  const std::vector<std::string> before = Ids(Manager().GetActiveQuests());
  // The board was made at level 6. Amounts grow with the level, so a restart at level 7 must keep
  // the 6 in each saved quest, or the player would suddenly owe more.
  JumpToLevel(7);

  ASSERT_TRUE(Restart(60));
  EXPECT_EQ(Ids(Manager().GetActiveQuests()), before);
  EXPECT_EQ(Manager().GetActiveQuests().front()->CreatedAtLevel(), 6);
  EXPECT_TRUE(Manager().HasMessageBeenSeen("Hello"));
  EXPECT_TRUE(Manager().IsTutorialComplete());

  LoadVillage("MidGame");
  EXPECT_FALSE(Manager().HasMessageBeenSeen("Hello")) << "another world starts clean";
}

TEST_F(Quests, ACooldownEndsWithItsTimerOrAtOnceWithoutOne) {
  LoadVillage("EarlyGame");
  const auto isCoolingDown = [] { return Manager().GetActiveQuests().front()->Is<QuestTypeWait>(); };
  Manager().GetActiveQuests().front()->Cancel();
  Pass(1);
  // One second has passed already, so the checks fall at 171 and 181 seconds after the cancel, and
  // the cooldown has to end between them.
  Skip(170);
  EXPECT_TRUE(isCoolingDown());
  Skip(10);
  EXPECT_FALSE(isCoolingDown());

  Manager().GetActiveQuests().front()->Cancel();
  Pass(1);
  // With the clock a day back, the stored end lies more than a day ahead. The cooldown must end at
  // once instead of blocking the slot for that long.
  Skip(-24 * 3600);
  EXPECT_FALSE(isCoolingDown()) << "the device clock was set back";

  // The setting is changed before the cancel, so that the new cooldown starts with a length of
  // zero.
  SettingsDatabase::Instance().SetSetting("QUEST_COOLDOWN_TIME_SEC", "0");
  Manager().GetActiveQuests().front()->Cancel();
  Pass(.2);
  EXPECT_FALSE(isCoolingDown());
}

TEST_F(Quests, ShortVisitsFindNewWishes) {
  constexpr double kMinute = 60, kHour = 60 * kMinute;
  LoadVillage("EarlyGame");
  const auto countCooldowns = [] {
    return std::ranges::count_if(Manager().GetActiveQuests(),
                                 [](const std::shared_ptr<QuestType>& quest) { return quest->Is<QuestTypeWait>(); });
  };
  for (int visit = 0; visit < 6; visit++) {
    const std::vector<std::string> offered = Ids(Manager().GetActiveQuests());
    for (const auto& quest : Manager().GetActiveQuests()) quest->Cancel();
    Pass(2 * kMinute);
    EXPECT_EQ(countCooldowns(), ptrdiff_t(offered.size()));
    // Time away counts towards the cooldown. On even visits 120 seconds in the game and 61 outside
    // make 181, just enough for a cooldown of three minutes; on odd visits the player is away for
    // four hours.
    ASSERT_TRUE(Restart(visit % 2 ? 4 * kHour : kMinute + 1));
    Pass(1);
    EXPECT_EQ(countCooldowns(), 0);
    // None of the quests that were on the board before the visit may come straight back.
    for (const std::string& id : Ids(Manager().GetActiveQuests())) EXPECT_EQ(std::ranges::count(offered, id), 0) << id;
  }
  // A clock that was set back, or a damaged save.
  for (const char* end : {"9000000000000000000", "-9000000000000000000", "0", "\"soon\""}) {
    LoadSection(R"({"Completed": [], "Active": [{"ID": "QuestUnavailableBlurb", "Expire": )" + std::string(end) +
                "}]}");
    // Three minutes cover a full cooldown, so an end in the far future has to be cut short, and
    // one that is not a number must not keep the slot blocked.
    Skip(3 * kMinute);
    EXPECT_EQ(countCooldowns(), 0) << end;
  }
}

TEST_F(Quests, ADiscardedQuestIsReplacedByADifferentOne) {
  LoadVillage("EarlyGame");
  const auto asksFor = [](const std::string& item) {
    return std::ranges::any_of(Manager().GetActiveQuests(),
                               [&](const auto& quest) { return quest->Data().m_ItemNeeded == item; });
  };
  Json completed = Json::Array();
  for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests()) completed.Add(row.m_Id);
  // The tutorial is done and no active quests are given, so the manager fills the board itself for
  // the current level.
  const std::string newBoard = Json().Set("Completed", completed).Write();

  for (int level = 3; level <= ExperienceDatabase::Instance().GetLevelCount(); level++) {
    JumpToLevel(level);
    std::set<std::string> kinds;
    for (size_t slot = 0; slot < 5; slot++) {
      LoadSection(newBoard);
      Manager().Update();
      // At low levels the board can have fewer than five quests.
      if (slot >= Manager().GetActiveQuests().size()) break;
      // The row is still read after its quest has left the board, so it must not depend on the
      // life of the quest.
      const QuestData& discarded = Manager().GetActiveQuests()[slot]->Data();
      // One discard for each quest type is enough at a level; a type that was seen before is
      // skipped.
      if (!kinds.insert(discarded.m_QuestType).second) continue;
      SCOPED_TRACE(discarded.m_Id + " at level " + std::to_string(level));

      Manager().GetActiveQuests()[slot]->Cancel();
      Manager().Update();
      // On even levels the cooldown goes through a save, so what was discarded must be remembered
      // there too, or the same wish could return after a restart.
      if (level % 2 == 0) {  // the game is closed before the next quest comes
        Json saved = Json::Object();
        Manager().Serialize(saved);
        LoadSection(saved.Write());
      }
      Skip(180);
      // The replacement takes the slot of the discarded quest, so the same index is read again.
      EXPECT_FALSE(Manager().GetActiveQuests()[slot]->Is<QuestTypeWait>());
      EXPECT_FALSE(asksFor(discarded.m_ItemNeeded));
    }
  }
}

TEST_F(Quests, ATimedQuestLosesAMinuteAtALevelUpAndExpiresUnlessItIsFulfilled) {
  ExpectError("has no column");  // a table with only what the test needs
  QuestDatabase::Instance().LoadTable(QuestDatabase::eCampfire,
                                      "QUEST_ID,QUEST_TYPE,ITEM_NEEDED,QTY_NEEDED,TIMER_MINS\n"
                                      "TimedHard,Gather,Wood,9999,2.5\n"
                                      "TimedEasy,Gather,Stone,1,2.5\n");
  // The table is replaced before the village loads, and InjectQuest below finds its two rows by
  // their IDs.
  LoadVillage("EarlyGame");
  // One stone is all that TimedEasy needs, so it is fulfilled and must outlast its timer.
  Economy::Instance().SetResourceAmount("Stone", 1);
  ASSERT_TRUE(Manager().InjectQuest("TimedHard") && Manager().InjectQuest("TimedEasy"));
  const auto isOnBoard = [](const char* id) { return std::ranges::count(Ids(Manager().GetActiveQuests()), id) > 0; };

  // Both timers start at 150 seconds, and the closed level-up screen takes 60 of them. After 85
  // seconds 5 are left; 10 more bring the total to 95 and pass the end at 90.
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  Skip(85);
  EXPECT_TRUE(isOnBoard("TimedHard"));
  Skip(10);
  EXPECT_FALSE(isOnBoard("TimedHard") || Manager().IsQuestComplete("TimedHard"));
  EXPECT_FALSE(isOnBoard("QuestUnavailableBlurb")) << "an expired quest leaves no cooldown";
  EXPECT_TRUE(isOnBoard("TimedEasy"));
}

TEST_F(Quests, ASavedSectionDecidesWhetherTheTutorialPlays) {
  const std::vector<std::string> opening{"TutorialIntro"};
  LoadSection("{}");
  EXPECT_EQ(Ids(Manager().GetActiveTutorialQuests()), opening) << "an old save without a camp fire";

  // A damaged section must still load: the number and the unknown ID under Active are dropped,
  // which leaves no quests, and a negative entry in the mask does not spoil the others.
  LoadSection(R"({"Completed": [], "UIMask": [30, -1, 2], "Active": [7, {"ID": "Gone"}],
                  "Tutorial": [{"ID": "TutorialIntro", "State": "Cl"}]})");
  EXPECT_FALSE(Manager().ShouldShowLoading()) << "saved between the opening's end and its retirement";
  EXPECT_TRUE(Manager().GetElementVisibility(UIElement::eHUD_Coins));
  EXPECT_FALSE(Manager().GetElementVisibility(UIElement::eHUD_XP));
  EXPECT_EQ(Manager().TotalQuests(), 0);

  // With the tutorial switched off, a step that was saved as running is not resumed, and the
  // loading state does not wait for it.
  GameConfig::TUTORIAL_ENABLED = false;
  LoadSection(R"({"Completed": [], "Tutorial": [{"ID": "TutorialIntro"}]})");
  EXPECT_TRUE(Manager().GetActiveTutorialQuests().empty());
  EXPECT_FALSE(Manager().ShouldShowLoading());
  // The flag is global, so it is restored for the rest of this test and for those that follow.
  GameConfig::TUTORIAL_ENABLED = true;

  LoadVillage("EarlyGame");
  // The same empty section as at the start, but now the world has a camp fire, and that alone
  // makes the tutorial count as complete.
  LoadSection("{}");
  EXPECT_TRUE(Manager().IsTutorialComplete()) << "an old save with a camp fire";
  EXPECT_TRUE(Manager().GetActiveTutorialQuests().empty());
}

TEST_F(Quests, AWaitForStepEndsWithItsEventOrItsBuilding) {
  ExpectError("Quest: WaitFor: Incorrect data");
  QuestData row;
  row.m_QuestType = "WaitFor";
  // Two entries are valid, and either of them ends the step. The incomplete, empty and unknown
  // ones around them may cause an error but must not disable the valid ones.
  row.m_Data = "event;;event:jtyclik;selected:Store;colour:red";
  EventManager& events = EventManager::Instance();

  auto step = QuestManager::CreateQuest(row);
  events.TriggerEvent(GameEvents::GAME_EVENT_BUILDING_SELECTED, std::string("ToolShed"));
  EXPECT_EQ(step->GetState(), QuestType::Active);
  events.TriggerEvent(GameEvents::GAME_EVENT_BUILDING_SELECTED, std::string("Store"));
  EXPECT_EQ(step->GetState(), QuestType::Claimed);

  // The first step has been claimed, so the second condition is tried on a new quest made from the
  // same row.
  step = QuestManager::CreateQuest(row);
  events.TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
  EXPECT_EQ(step->GetState(), QuestType::Claimed);
}

TEST_F(Quests, AStoryMovesTheCameraToItsBuildingAndReleasesIt) {
  // Waits for a story with this many messages and checks that the camera shows the building, then
  // that control returns to the player. The height is that of the building's top above its foot,
  // in world units.
  const auto expectStoryAt = [&](const char* building, int messages, float height) {
    ASSERT_TRUE(WaitUntil([&] { return MenuLayerMessage::GetMessageQueueCount() == messages; }));
    Pass(4);
    Screenshot(building);
    EXPECT_TRUE(Manager().IsNonInteractiveMode());
    const Vector3 foot = World().FindBuildingByID(building)->GetPosition();
    // The window measures 1280 by 720, so the foot must be within 150 pixels of its centre. The
    // top must stay below 720 * .85 = 612, as y grows upwards.
    EXPECT_LT(glm::distance(OnScreen(foot), Vector2(640, 360)), 150);
    EXPECT_LT(OnScreen(foot + Vector3(0, height, 0)).y, 720 * .85) << "the upper bar hides its top";
    ASSERT_TRUE(WaitUntil([] { return !MenuLayer2DSpotlight::GetInstance()->IsLetterboxVisible(); }, 20));
    EXPECT_FALSE(Manager().IsNonInteractiveMode());
  };
  LoadVillage("EarlyGame");
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  EXPECT_FALSE(StoryDatabase::Instance().IsTelling()) << "level 6 has no story";
  // The camera is turned away first, so that it can only end up at the camp fire if the story
  // moves it there.
  LookAt({-20, 0, -20});
  JumpToLevel(15);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  expectStoryAt("CampFire", 2, 1);

  LoadVillage("LateGame");
  const Ref<Building> lighthouse = World().FindBuildingByID("Lighthouse");
  lighthouse->SetLevel(3);
  lighthouse->StartUpgrade();
  // The upgrade is finished at once but not yet collected. Its story waits for Harvest, which
  // stands for the player's look at the building.
  lighthouse->ConfirmSpeedUpBuild();
  Pass(1);
  EXPECT_FALSE(StoryDatabase::Instance().IsTelling()) << "the player has not looked at it yet";
  EXPECT_TRUE(lighthouse->Harvest());
  JumpToLevel(15);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  // Two stories are due now. The one for the level comes first, and the one for the lighthouse
  // follows once the letterbox has closed.
  expectStoryAt("CampFire", 2, 1);
  expectStoryAt("Lighthouse", 3, 11);
}

}  // namespace
