/*
 * Plays the quest board at the camp fire: hints, trades, discards, the countdown to a new wish and
 * scrolling. Quests are placed through QuestManager and stocks through Economy; results are read
 * from the screen, the sorted card list and the statistics. A card's buttons are addressed by a
 * base code plus its position in that list, so a position holds only until the list changes.
 */
#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "play/Player.h"
#include "quests/QuestDatabase.h"
#include "quests/types/QuestTypeWait.h"
#include "screens/popups/MenuLayerGenericPopup.h"

namespace {

using Board = MenuLayerHUDQuestBoard;

class QuestBoard : public Player {
 protected:
  // Empties every stock except the tools, so a wish for a resource is fulfilled only when a test
  // supplies it.
  void SetUp() override {
    Player::SetUp();
    LoadVillage("EarlyGame");
    for (const std::string& resource : Economy::Instance().GetAllResourceIDs())
      if (!SettingsDatabase::Instance().IsItemATool(resource)) Economy::Instance().SetResourceAmount(resource, 0);
  }
  void Open() {
    TapBuilding("CampFire");
    ASSERT_TRUE(WaitForPage(Page::Quests));
    ASSERT_TRUE(WaitUntil([] { return findLayer<Board>()->IsFullyOpen(); }));
  }
  // Takes the card in front, since the others move up after each discard; the pause gives them
  // time for it.
  void DiscardFirst() {
    Press(Board::eDiscard0);
    ASSERT_TRUE(WaitForPopup(Popup::Generic));
    Press(MenuLayerGenericPopup::eButtonOne);
    ASSERT_TRUE(WaitForPage(Page::Quests));
    Pass(1);
  }
  static const Board::Cards& Cards() { return Board::GetSortedQuests(); }
  static float Stat(const char* id) { return StatsManager::Instance().GetStat(id); }
};

TEST_F(QuestBoard, AHintLeadsToABuildingThatStandsRatherThanToALaterOne) {
  ASSERT_FALSE(World().FindBuildingByID("Quarry"));
  ASSERT_TRUE(QuestManager::Instance().InjectQuest("Wish2Stone"));
  Economy::Instance().SetResourceAmount("Stone", 0);
  Open();
  const auto& cards = Cards();
  const auto card = std::find_if(cards.begin(), cards.end(),
                                 [](const auto& each) { return each->m_QuestData->Data().m_Id == "Wish2Stone"; });
  ASSERT_NE(card, cards.end());
  // Hint codes run in card order: a card at position 2 answers to eHint0 + 2.
  Press(Board::eHint0 + int(card - cards.begin()));
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonTwo);
  ASSERT_TRUE(WaitForPage(Page::Harvest));
  EXPECT_EQ(World().GetSelectedBuilding(), World().FindBuildingByID("Rocks"));
}

TEST_F(QuestBoard, AFulfilledWishComesFirstAndIsTradedForItsReward) {
  Economy& economy = Economy::Instance();
  ASSERT_TRUE(QuestManager::Instance().InjectQuest("Wish2Stone"));
  ASSERT_TRUE(QuestManager::Instance().InjectQuest("QuestFriends10"));
  // The wish asks for 20 and pays 22 coins. It can be claimed with 23 in stock but not with 19,
  // and the trade leaves 23 - 20 = 3.
  economy.SetResourceAmount("Stone", 23);
  Open();
  Screenshot("board");
  EXPECT_EQ(Screen::Read("Quest0/VAR:Qty"), "20");
  EXPECT_EQ(Screen::Read("Quest0/VAR:Reward1"), "22");
  EXPECT_FALSE(Screen::Shows("Quest0/TimerGroup"));
  EXPECT_FALSE(Screen::FindButton(Board::eClaim0 + 1));

  economy.SetResourceAmount("Stone", 19);
  Pass(.2);
  EXPECT_FALSE(Screen::FindButton(Board::eClaim0)) << "the stock has fallen short again";
  economy.SetResourceAmount("Stone", 23);

  const int coins = economy.Coins();
  const size_t cards = Cards().size();
  const std::string secondTitle = Screen::Read("Quest1/VAR:QuestTitle");
  Press(Board::eClaim0);
  Screenshot("board-claimed");
  // The claimed card stays for a moment, so the list is polled until it has shrunk and the second
  // card is in front.
  ASSERT_TRUE(WaitUntil([&] { return Cards().size() == cards - 1; }));
  Pass(.2);
  EXPECT_EQ(economy.Coins(), coins + 22);
  EXPECT_EQ(economy.GetResourceAmount("Stone"), 3);
  EXPECT_EQ(Stat(StatsManager::StatID_QuestComplete), 1);
  EXPECT_EQ(Screen::Read("Quest0/VAR:QuestTitle"), secondTitle);

  Press(Board::eHint0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("board-hint");
  Press(MenuLayerGenericPopup::eButtonOne);
  Press(Board::eExit);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(QuestBoard, AfterDiscardingEverythingOneCardCountsDownToTheNextWish) {
  Open();
  const size_t cards = Cards().size();
  Press(Board::eDiscard0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("board-discard");
  // The second button keeps the quest, where the first confirms the discard.
  Press(MenuLayerGenericPopup::eButtonTwo);
  ASSERT_TRUE(WaitForPage(Page::Quests));
  EXPECT_EQ(Cards().size(), cards);

  const int slots = GameConfig::MAX_ACTIVE_QUESTS();
  for (int i = 0; i < slots; i++) DiscardFirst();
  Screenshot("board-cooldown");
  EXPECT_EQ(Stat(StatsManager::StatID_QuestCanceled), float(slots));
  // However many slots were emptied, a single waiting card is left.
  ASSERT_EQ(Cards().size(), 1u);
  EXPECT_EQ(Screen::Read("Quest0/VAR:QuestTitle"), phrase("QuestUnavailableTitle"));
  EXPECT_TRUE(Screen::Shows("Quest0/VAR:Timer"));
  EXPECT_FALSE(Screen::FindButton(Board::eDiscard0));

  // Skips just the time the card has left, then lets a little more pass so that it runs out. One
  // wish replaces it, and the end of the wait does not count as a completed quest.
  Skip(Cards().front()->m_QuestData->GetTimeRemaining());
  Pass(1);
  ASSERT_EQ(Cards().size(), 1u);
  EXPECT_FALSE(Cards().front()->m_QuestData->Is<QuestTypeWait>());
  EXPECT_EQ(Stat(StatsManager::StatID_QuestComplete), 0);
}

TEST_F(QuestBoard, AWishForABetterBuildingNamesTheLevel) {
  for (const QuestData& row : QuestDatabase::Instance().GetAllCampfireQuests()) {
    const auto target = row.GetUpgradeTarget();
    if (!target) continue;
    // Clearing the quests first lets the check find the injected one at position 0.
    QuestManager::Instance().Reset();
    ASSERT_TRUE(QuestManager::Instance().InjectQuest(row.m_Id));
    Open();
    Screenshot(row.m_Id);
    EXPECT_EQ(Screen::Read("Quest0/VAR:Qty"), phraseWith("LevelDisplay", {std::to_string(target->level)})) << row.m_Id;
    Press(Board::eExit);
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

TEST_F(QuestBoard, TheLastCardOfALongListCanBeReached) {
  LoadVillage("LateGame");
  Open();
  const int last = int(Cards().size()) - 1;
  // Asks for at least seven cards, as a short list would say nothing about scrolling.
  ASSERT_GT(last, 5);
  for (int i = 0; i < 5; i++) Drag({950, 100}, {950, 550});
  Pass(1);
  Screenshot("board-end");
  EXPECT_TRUE(Screen::FindButton(Board::eDiscard0 + last));
}

}  // namespace
