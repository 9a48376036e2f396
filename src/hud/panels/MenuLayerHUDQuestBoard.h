#pragma once
#include <memory>
#include <vector>

#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/panels/MenuOptionQuestCard.h"

// The camp fire's panel, which lists the camp quests as cards to claim or discard. Cards slide in one after the other;
// a finished one slides out and those below close the gap. While all quests cool down, one card tells how long.
class MenuLayerHUDQuestBoard : public MenuLayerSlideOutMenu {
 public:
  using Card = MenuOptionQuestCard::Data;
  using Cards = std::vector<std::shared_ptr<Card>>;
  static constexpr int MAX_DISPLAYABLE_QUESTS = 15;
  // A row's buttons raise the first code of their kind plus the row's number.
  enum MenuAction { eExit = 1001, eClaim0 = 1010, eDiscard0 = 2020, eHint0 = 3030 };

  ~MenuLayerHUDQuestBoard() override { m_Quests.clear(); }
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

  bool IsOpen() const { return m_IsOpen; }
  bool IsFullyOpen();  // the panel and all its cards have arrived
  static bool HasQuest(const QuestType& quest);
  static const Cards& GetSortedQuests() { return m_Quests; }

 private:
  void OnQuestsRefreshed() { m_ListRefreshRequired = true; }
  void AnimateCards();
  bool SlideOutCards();  // true when one has left the list
  void SlideInCards();
  void RefreshQuests();
  std::vector<std::shared_ptr<QuestType>> GetQuestsToShow();
  static void AddCard(const std::shared_ptr<QuestType>& quest);
  void RefreshRows();

  bool OnMenuEvent(int code) override;
  static void Claim(const std::shared_ptr<Card>& card);
  static void AskToDiscard(const std::shared_ptr<Card>& card);
  static void DiscardSelectedQuest(Card& card);
  static void ShowHint(const std::shared_ptr<Card>& card);

  static inline Cards m_Quests;  // in the order shown
  MenuScrollPanel* m_ScrollPanel = nullptr;
  bool m_IsOpen = false, m_ListRefreshRequired = false;
  std::vector<std::shared_ptr<QuestType>> m_DebugAllQuests;
};
