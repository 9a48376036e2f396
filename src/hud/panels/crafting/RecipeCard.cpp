/*
 * Shows a recipe on a card and dims the card when a rule locks it. SetMenuData must come first,
 * since it finds the entities and records the icon's normal scale. SetRecipe then fills in the
 * texts and the lock state, while SetPulsing and Process change nothing but the icon's scale.
 */
#include "hud/panels/crafting/RecipeCard.h"

#include <cmath>
#include <optional>
#include <string>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/KIVNode.h"
#include "core/framework/MathUtils.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/panels/crafting/RecipeRules.h"
#include "hud/widgets/Amounts.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "world/Building.h"

// The text that explains why the card is locked; nothing when it is not.
static std::optional<std::string> findLockReason(const CraftingData& recipe) {
  const auto youNeed = [](const std::string& buildingId, int level) {
    return phraseWith("YouNeedALevel", {std::to_string(level), phrase(buildingId)});
  };
  if (!hasBuildingAtLevel(recipe.m_BuildingId, recipe.m_BuildingLevel))
    return youNeed(recipe.m_BuildingId, recipe.m_BuildingLevel);
  if (!hasBuildingAtLevel(recipe.m_PreReqBuilding, recipe.m_PreReqBuildingLevel))
    return youNeed(recipe.m_PreReqBuilding, recipe.m_PreReqBuildingLevel);

  const std::string unlockLevel = std::to_string(recipe.m_UnlocksAtXpLevel);
  if (Economy::Instance().XpLevelTruncated() < recipe.m_UnlocksAtXpLevel)
    return phraseWith("cantPlaceBuildingNotEnoughXP", {unlockLevel});
  if (makesOwnedTool(recipe)) return phraseWith("ToolOwned", {unlockLevel});
  return std::nullopt;
}

void RecipeCard::SetMenuData(SVGEntity& root) {
  const SceneBinder card(&root);
  m_Root = &root;
  card.Bind(m_Image, "RecipeIcon");
  card.Bind(m_Title, "RecipeTitle");
  card.Bind(m_Qty, "RecipeQty");
  card.Bind(m_Time, "RecipeTime");
  card.Bind(m_LockReason, "Recipe_LevelLockText");
  m_PulseDefault = m_Image->GetScale().x;
  m_Title->SetTextBoxType(SVGTextBox_Fit);
}

void RecipeCard::SetRecipe(const CraftingData& recipe) {
  Economy::Instance().SetResourceIcon(*m_Image, recipe.m_ProductId);
  m_Title->SetTextTag(recipe.m_ProductId);
  m_Qty->SetText("x" + std::to_string(recipe.m_RewardAmount));
  m_Qty->SetFillColour(Colour());

  const Ref<Building>& building = GameWorld::GetInstance()->GetSelectedBuilding();
  const float penalty = building ? building->GetProductionTimePenaltyRatio() : 0;
  const int seconds = recipe.TimeInSeconds();
  // The penalty is a share of the base time, rounded to whole seconds. With 90 seconds and a ratio
  // of .1, the card shows 99 seconds.
  showDuration(*m_Time, seconds + int(std::nearbyint(penalty * float(seconds))));

  const std::optional<std::string> lockReason = findLockReason(recipe);
  m_IsLocked = lockReason.has_value();
  // Both outcomes are written each time, because a card that showed a locked recipe may be filled
  // with an unlocked one.
  m_Root->SetOpacity(m_IsLocked ? .5f : 1);
  m_Image->SetColour(m_IsLocked ? Colour{.5f, .5f, .5f, .75f} : Colour());
  m_LockReason->SetVisible(m_IsLocked);
  tintByAffordability(*m_LockReason, false);
  if (lockReason) m_LockReason->SetText(*lockReason);
}

void RecipeCard::SetVisible(bool isVisible) { m_Root->SetVisible(isVisible); }
void RecipeCard::SetPosition(Vector2 pos) { m_Root->SetPosition(Vector4(pos, 0, 0)); }

// ---- the pulse ----

void RecipeCard::SetPulsing(bool shouldPulse) {
  m_IsPulsingImage = shouldPulse;
  if (!shouldPulse) return m_Image->SetScale(m_PulseDefault);
  m_PulseMin = m_Image->GetScale().x;
  m_PulseMax = 1.2f * m_PulseMin;
}

void RecipeCard::Process() {
  if (!m_IsPulsingImage) return;
  m_Pulse.Step(KIVNode::g_PollRate);
  // Easing bends the pulse's ratio before it is mapped onto the range: 0 gives the low scale and 1
  // the high one.
  const float eased = MathUtils::Easing::EaseIn(m_Pulse.GetRatio(), MathUtils::EasingType::Quadratic);
  m_Image->SetScale(m_PulseMin + eased * (m_PulseMax - m_PulseMin));
}
