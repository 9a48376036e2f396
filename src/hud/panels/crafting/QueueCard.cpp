/*
 * Draws one queue slot by switching a shared set of icons and texts on and off. SetLocked clears
 * the task and the suspended flag and sets up an empty or purchasable slot; SetRecipe or
 * SetSuspended then builds on that. The task kept by SetRecipe is what the slot later reports as
 * its recipe.
 */
#include "hud/panels/crafting/QueueCard.h"

#include <string>
#include <utility>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "hud/widgets/Amounts.h"
#include "villagers/jobs/CraftingBuilding.h"

void QueueCard::Bind(const SceneBinder& slot) {
  slot.Bind(m_Image, "QueueIcon");
  slot.Bind(m_Time, "QueueTime");
  slot.Bind(m_QueueReady, "QueueReady");
  slot.Bind(m_Qty, "QueueQty");
  slot.Bind(m_Instruction, "CraftInstruction");
  slot.Bind(m_SpeedUpIcon, "SpeedUpIcon");
  slot.Bind(m_PremiumIcon, "PC_Icon");
  slot.Bind(m_PremiumCost, "VAR:CraftSlotCost");
  m_Time->SetTextBoxType(SVGTextBox_Fit);
}

void QueueCard::SetLocked(bool isLocked, int cost) {
  // This hides the parts that belong to a task, so it has to precede the line that shows the image
  // of an unlocked slot.
  SetAvailable();
  m_Image->SetVisible(!isLocked);
  m_Instruction->SetVisible(!isLocked);
  m_PremiumIcon->SetVisible(isLocked);
  m_PremiumCost->SetVisible(isLocked);
  m_PremiumCost->SetNumber(cost, SVGTextNumberFormat_General);
  m_Task = nullptr;
  m_Locked = isLocked;
  m_Suspended = false;
}

void QueueCard::SetRecipe(const std::shared_ptr<CraftingTask>& task) {
  const CraftingData& recipe = *task->m_CraftingData;
  // The exchange stores the new recipe and returns the old one, so the icon is looked up just when
  // the recipe changes.
  if (std::exchange(m_IconRecipe, &recipe) != &recipe)
    Economy::Instance().SetResourceIcon(*m_Image, recipe.m_ProductId);
  m_Instruction->SetVisible(false);
  m_Image->SetVisible(true);
  m_Image->SetOpacity(1);
  m_Qty->SetVisible(true);
  // What is left to collect: a reward of 5 with 2 already claimed reads "x3".
  m_Qty->SetText("x" + std::to_string(recipe.m_RewardAmount - task->m_AlreadyClaimed));

  const int secondsLeft = task->GetTimeRemaining();
  const bool isRunning = secondsLeft > 0;
  m_SpeedUpIcon->SetVisible(isRunning);
  m_Time->SetVisible(isRunning);
  m_QueueReady->SetVisible(!isRunning);
  if (isRunning) showDuration(*m_Time, secondsLeft);
  m_Task = task;
}

void QueueCard::SetSuspended() {
  // The image is about to show something else, so forgetting the recipe makes the next SetRecipe
  // load its icon again.
  m_IconRecipe = nullptr;
  Economy::Instance().SetResourceIcon(*m_Image, "Missing");
  m_Image->SetVisible(true);
  m_Instruction->SetVisible(false);
  m_Suspended = true;
}

void QueueCard::SetAvailable() {
  for (SVGEntity* part : std::initializer_list<SVGEntity*>{m_SpeedUpIcon, m_Image, m_QueueReady, m_Time, m_Qty})
    part->SetVisible(false);
}

void QueueCard::SetHidden() {
  SetAvailable();
  for (SVGEntity* part : std::initializer_list<SVGEntity*>{m_Instruction, m_PremiumIcon, m_PremiumCost})
    part->SetVisible(false);
  // Dropping the task makes HasRecipe and IsRecipeComplete false for a hidden slot.
  m_Task = nullptr;
}

bool QueueCard::IsRecipeComplete() const { return m_Task && m_Task->IsWaitingToBeHarvested(); }
