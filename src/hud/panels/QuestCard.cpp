/*
 * Draws a quest as a card with its needed item, rewards, timer and buttons. SetMenuData binds the
 * parts once, and SetQuest then fills them. SetQuest records in m_ShowsComplete whether it drew
 * the quest as complete, and IsOutOfDate compares that with the quest's present state to tell the
 * owner when to call SetQuest again. IsOutOfDate and UpdateTimer read the quest without a null
 * test, so a quest has to be set before them.
 */
#include "hud/panels/QuestCard.h"

#include <algorithm>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/PlatformUtils.h"
#include "core/framework/config/EngineConfig.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/widgets/Amounts.h"
#include "quests/types/QuestTypeGather.h"
#include "quests/types/QuestTypePopulation.h"
#include "quests/types/QuestTypeWait.h"

namespace {

constexpr int kFirstLevelWithHints = 2, kFirstLevelWithDiscards = 3;
constexpr float kNameShareOfPlate = .85f, kMinNameSize = 20, kMaxNameSize = 35;
constexpr float kMinQtySize = 34, kMaxQtySize = 52;

}  // namespace

void QuestCard::SetMenuData(SVGEntity& root) {
  const SceneBinder card(&root);
  card.Bind(m_TimerGroup, "TimerGroup");
  card.Bind(m_Timer, "VAR:Timer");
  card.Bind(m_Qty, "VAR:Qty");
  card.Bind(m_QuestTitle, "VAR:QuestTitle");
  card.Bind(m_QuestBlurb, "VAR:QuestBlurb");
  card.Bind(m_Icon, "VAR:ResourceIcon");
  card.Bind(m_IconName, "ResourceName");
  card.Bind(m_IconNamePlate, "HUD_MedMeterFrame_001");
  card.Bind(m_HintButton, "Hint_Null");
  card.Bind(m_ClaimButton, "Claim_Null");
  card.Bind(m_DismissButton, "Discard_Null");
  // The number moves on only in the last statement of the body, so that a reward's icon, amount
  // and frame are all bound under the same one.
  for (int number = 1; Reward & reward : m_Rewards) {
    card.Bind(reward.m_Icon, numbered("ResourceIcon0#", number));
    card.Bind(reward.m_Qty, numbered("VAR:Reward#", number));
    card.Bind(reward.m_Frame, number++ == 1 ? "HUD_MedMeterFrame_Copy" : "HUD_MedMeterFrame");
  }

  const SVGEntity::Bounds plate = m_IconNamePlate->GetBounds();
  // The name may fill 85 percent of its plate: a plate 200 wide leaves it 170. Its font size stays
  // between 20 and 35.
  m_IconName->SetAutoFontSize((plate.br - plate.tl) * kNameShareOfPlate, kMinNameSize, kMaxNameSize);
  m_Qty->SetAutoFontSize(m_Qty->GetTextBoxSize(), kMinQtySize, kMaxQtySize);
  // The claim button shows a tick in place of its label.
  SVGText& claimLabel = card.Get<SVGText>("TaskButton_Text");
  claimLabel.SetTextTag("CollectOrderQuest");
  claimLabel.SetVisible(false);
  card.Get("Icon_Tick").SetVisible(true);
}

void QuestCard::SetQuest(std::shared_ptr<QuestType> quest, const std::string& blurb) {
  m_Quest = std::move(quest);
  // The quest is processed before its state is read, so the card shows the state that this leaves
  // it in.
  m_Quest->Process();
  m_ShowsComplete = m_Quest->IsComplete();

  m_QuestTitle->SetTextTag(m_Quest->Data().m_TitleTag);
  // A wait quest keeps its own blurb even when it is complete; the others exchange theirs for a
  // standard line.
  if (m_ShowsComplete && !m_Quest->Is<QuestTypeWait>())
    m_QuestBlurb->SetTextTag(m_Quest->Is<QuestTypeGather>() ? "GatherCompleteBlurb" : "QuestCompleteBlurb");
  else
    m_QuestBlurb->SetText(blurb);
  ShowNeededItem();
  ShowRewards();
  ShowButtons();
  UpdateTimer();
}

bool QuestCard::IsOutOfDate() const {
  // A card drawn as complete is stale once its quest is active again, and one drawn as unfinished
  // once its quest is complete. No other state makes a card stale.
  return m_Quest->GetState() == (m_ShowsComplete ? QuestType::Active : QuestType::Complete);
}

void QuestCard::UpdateTimer() {
  const bool isRunning = m_Quest->Data().m_TimerInSecs > 0 && !m_Quest->IsComplete();
  m_TimerGroup->SetVisible(isRunning);
  // A negative remaining time is shown as 0.
  if (isRunning) showDuration(*m_Timer, std::max(0, m_Quest->GetTimeRemaining()));
}

void QuestCard::ShowNeededItem() {
  const QuestData& row = m_Quest->Data();
  // Depends on the level at which the quest was created, not on the player's present one.
  const int amount = row.CalculateQuantityNeeded(m_Quest->CreatedAtLevel());
  const auto upgrade = row.GetUpgradeTarget();
  if (upgrade)
    m_Qty->SetText(phraseWith("LevelDisplay", {std::to_string(upgrade->level)}));
  else
    m_Qty->SetNumber(amount, SVGTextNumberFormat_Separated);
  const bool hasAmount = amount > 0 && (m_Quest->Is<QuestTypeGather>() || m_Quest->Is<QuestTypePopulation>());
  // For an upgrade the text is the level to reach, so it is shown whatever the amount is.
  m_Qty->SetVisible(upgrade || hasAmount);
  m_IconName->SetTextTag(row.GetResourceNameTag());
  m_IconNamePlate->SetVisible(!m_Quest->Is<QuestTypeWait>());
  ShowIcon();
}

void QuestCard::ShowIcon() {
  const std::string &item = m_Quest->Data().m_ItemNeeded, path = m_Quest->GetIconPath();
  if (item.empty() && path.empty()) {
    m_Icon->SetTexture(m_Quest->GetIcon());
    return;
  }
  // A path takes precedence over the quest's own texture. If neither yields a texture, the
  // building render for the item is tried, and then the fallback picture.
  std::shared_ptr<Texture> icon = path.empty()
                                      ? m_Quest->GetIconTexure()
                                      : PlatformUtils::LoadTexture(Kiv::EngineConfig::ASSET_MANAGER_ROOT + path);
  if (!icon) icon = MenuOptionBuildMenuItem::GetBuildingRender(item);
  if (icon)
    m_Icon->SetTexture(icon, "Custom/SpriteShader");
  else
    m_Icon->SetTextureFromPath(GameConfig::BUILDING_FALLBACK_ICON_PATH);
}

void QuestCard::ShowRewards() {
  if (!m_Quest->Is<QuestTypeWait>()) {
    const QuestData& row = m_Quest->Data();
    const int level = m_Quest->CreatedAtLevel();
    // The order sets the slots: without a premium reward, coins take slot 0 and XP slot 1. If the
    // slots run out, the later rewards are left off.
    TrySetReward(row.CalculateRewardPremium(level), "ResourceIcon_Premium.png");
    TrySetReward(row.CalculateRewardCoins(level), "ResourceIcon_Coins.png");
    TrySetReward(row.CalculateRewardXp(level), "ResourceIcon_XP.png");
  }
  // Also needed for a wait quest, where it removes the rewards of the quest shown before.
  HideUnusedRewards();
}

void QuestCard::TrySetReward(int qty, const char* iconPath) {
  if (qty <= 0 || m_ResourceIndex == m_Rewards.size()) return;
  Reward& reward = m_Rewards[m_ResourceIndex++];
  reward.m_Icon->SetTexture(iconPath);
  reward.m_Qty->SetNumber(qty, SVGTextNumberFormat_Separated);
  reward.SetVisible(true);
}

void QuestCard::HideUnusedRewards() {
  for (size_t slot = m_ResourceIndex; slot < m_Rewards.size(); slot++) m_Rewards[slot].SetVisible(false);
  // Back to 0 for the next SetQuest, whose rewards would otherwise start behind these and run out
  // of slots.
  m_ResourceIndex = 0;
}

void QuestCard::Reward::SetVisible(bool visible) {
  m_Icon->SetVisible(visible);
  m_Qty->SetVisible(visible);
  m_Frame->SetVisible(visible);
}

// Claim and hint exclude each other, while discard does not depend on completion. At level 2 an
// unfinished quest has just the hint, and from level 3 on it has the discard button too. A wait
// quest has none of them.
void QuestCard::ShowButtons() {
  const bool isCooldown = m_Quest->Is<QuestTypeWait>();
  const int level = Economy::Instance().XpLevelTruncated();
  m_ClaimButton->SetVisible(!isCooldown && m_ShowsComplete);
  m_DismissButton->SetVisible(!isCooldown && level >= kFirstLevelWithDiscards);
  m_HintButton->SetVisible(!isCooldown && !m_ShowsComplete && level >= kFirstLevelWithHints);
}
