#pragma once
#include <array>
#include <memory>
#include <string>

class QuestType;
class SVGEntity;
class SVGImage;
class SVGText;

// The entities of one card on the quest board, and how they show a quest.
class QuestCard {
 public:
  void SetMenuData(SVGEntity& root);
  // `blurb` is the description to show while the quest is not complete.
  void SetQuest(std::shared_ptr<QuestType> quest, const std::string& blurb);
  void UpdateTimer();
  // The quest was fulfilled, or has ceased to be, since the card was filled.
  bool IsOutOfDate() const;

 private:
  struct Reward {
    SVGImage* m_Icon = nullptr;
    SVGText* m_Qty = nullptr;
    SVGEntity* m_Frame = nullptr;
    void SetVisible(bool visible);
  };

  void ShowNeededItem();
  void ShowIcon();
  void ShowRewards();
  void TrySetReward(int qty, const char* iconPath);
  void HideUnusedRewards();
  void ShowButtons();

  std::shared_ptr<QuestType> m_Quest;
  bool m_ShowsComplete = false;
  SVGEntity* m_TimerGroup = nullptr;  // the time and its clock
  SVGText *m_Timer = nullptr, *m_Qty = nullptr, *m_QuestTitle = nullptr, *m_QuestBlurb = nullptr;
  SVGImage* m_Icon = nullptr;
  SVGText* m_IconName = nullptr;
  SVGEntity *m_IconNamePlate = nullptr, *m_HintButton = nullptr, *m_ClaimButton = nullptr, *m_DismissButton = nullptr;
  std::array<Reward, 2> m_Rewards;
  size_t m_ResourceIndex = 0;  // the next free reward slot
};
