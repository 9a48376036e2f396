#pragma once
#include <array>

#include "Kiv/Menus/MenuOption.h"
#include "quests/rewards/AchievementData.h"

class SVGPanel;
class SVGText;

// One row of the achievements panel: the stars earned so far, and the progress toward the next one or its claim button.
class MenuOptionAchievementItem : public MenuOption {
 public:
  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;

  SVGEntity& GetStar(int number) const { return *m_Stars[size_t(number - 1)]; }  // 1 to 3

 private:
  SVGText *m_Title = nullptr, *m_Count = nullptr, *m_Description = nullptr, *m_Reward = nullptr;
  SVGEntity* m_RewardNull = nullptr;
  std::array<SVGEntity*, AchievementData::kStars> m_Stars{};
  SVGEntity *m_ProgressBar = nullptr, *m_ClaimButton = nullptr;
  SVGPanel* m_CountFill = nullptr;
  SVGEntity* m_CountBackground = nullptr;
};
