/*
 * Fills one row of the achievements panel from the entry of AchievementsDatabase at the row's
 * index. SetMenuData has to run first, because Refresh writes through the pointers that it binds.
 * Refresh shows either the claim button or the progress group, depending on whether a star waits
 * to be claimed.
 */
#include "hud/panels/MenuOptionAchievementItem.h"

#include <pugixml.hpp>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/widgets/Amounts.h"
#include "quests/rewards/AchievementsDatabase.h"

void MenuOptionAchievementItem::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  // The search stays within this row's own element, so that it does not pick up parts of the same
  // name in another row.
  const SceneBinder row = SceneBinder(layer.GetHierarchy()).Within(element.attribute("name").value());
  row.Bind(m_Title, "AchievementTitle");
  row.Bind(m_Description, "AchievementDescription");
  row.Bind(m_Count, "VAR:Progress");
  row.Bind(m_Reward, "VAR:Reward");
  row.Bind(m_RewardNull, "Reward_Null");
  row.Bind(m_ProgressBar, "Progress_Null");
  row.Bind(m_ClaimButton, "Claim_Null");
  row.Bind(m_CountFill, "ProgressFill");
  row.Bind(m_CountBackground, "ProgressBG");
  // Numbering starts at 1, so m_Stars[0] is star 1; GetStar subtracts the same offset.
  row.Bind(m_Stars, "Star#", 1);
  row.Get<SVGText>("Reward").SetTextBoxType(SVGTextBox_Fit);
}

void MenuOptionAchievementItem::Refresh(int index) {
  MenuOption::Refresh(index);
  const auto& achievements = AchievementsDatabase::Instance().GetAchievements();
  if (size_t(index) >= achievements.size()) return;
  const AchievementData& achievement = achievements[size_t(index)];

  m_Title->SetTextTag(achievement.GetTitleTag());
  m_Description->SetTextTag(achievement.GetDescriptionTag());
  m_Reward->SetText(writeAmount(achievement.GetNextReward()));
  m_Count->SetText(writeAmountOf(achievement.GetCount(), achievement.GetTarget()));
  m_CountFill->SetHorizontalFillCrop(achievement.GetCompletionRatio());
  for (size_t star = 0; star < m_Stars.size(); star++) m_Stars[star]->SetVisible(achievement.m_Claimed[star]);

  const bool canClaim = achievement.IsWaitingToClaimStar();
  m_ClaimButton->SetVisible(canClaim);
  m_ProgressBar->SetVisible(!canClaim);
  // The list spells out its type because the pointers are of different classes, from which none
  // could be deduced.
  for (SVGEntity* part : std::initializer_list<SVGEntity*>{m_CountFill, m_CountBackground, m_Count, m_RewardNull})
    part->SetVisible(!achievement.HasClaimedAllStars());
}
