// What a building shows in the HUD, and its context menu.
#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/TaskData.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

using Indicators = MenuLayerHUDProgressIndicators;

// ---- context menu ----

std::vector<ContextButton> Building::GetContextButtons() {
  std::vector<ContextButton> buttons;
  AddContextButtons(buttons);
  // On the HUD, a name without any buttons is no menu and hides nothing. The overlay reads this in the next frame,
  // before the context menu is updated.
  m_ContextMenuFrames = buttons.empty() && isOnPage(Page::HUD) ? 0 : 2;
  return buttons;
}

// The IDs given here are the ones that OnContextButton compares, so both must change together.
// Buttons are appended to whatever the list already holds.
void Building::AddContextButtons(std::vector<ContextButton>& buttons) {
  const bool isRemoving =
      m_BuildState == eBuildState_Removing || m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest;
  const auto mayRemove = [] {
    return GameCheats::CAN_REMOVE_ANYTHING || QuestManager::Instance().GetElementVisibility(UIElement::eContext_Remove);
  };
  // IsRemoveable asks for less than RemovalConditionsMet. A building whose level or tool
  // requirement is not met therefore still gets the button, and AttemptRemoval then tells the
  // player what is missing.
  if (!isRemoving && IsRemoveable() && mayRemove()) {
    const EconomyLevelData* row = GetEconomyData();
    // The row can be null here, because the cheat makes IsRemoveable return true before it looks
    // at the row.
    const bool hasTool = row && !row->m_RemovalTool.empty();
    buttons.emplace_back(
        "Remove", hasTool ? Economy::Instance().GetResourceIconPath(row->m_RemovalTool) : ContextButton::Icon::Axe,
        true, !RemovalConditionsMet());
  }
  if (m_BuildState == eBuildState_BuildCompleteWaitingForHarvest)
    buttons.emplace_back("CompleteUpgrade", "IconBuildingComplete", true);
  if (m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest)
    buttons.emplace_back("CompleteRemoval", "IconBuildingComplete", true);
  if (HasSpeedUpContextAction()) buttons.emplace_back("SpeedUp", ContextButton::Icon::SpeedUp, m_IsBeingRepaired);
  // A building under construction gets neither the later job buttons nor the offer of a repair,
  // even if it is damaged.
  if (m_BuildState == eBuildState_Building) return;
  if (m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest)
    buttons.emplace_back("UpgradeComplete", "IconBuildingComplete", true);
  if (m_BuildState == eBuildState_Removing) buttons.emplace_back("CancelRemove", ContextButton::Icon::Cross, true);
  if (ShouldShowRepairOption()) buttons.emplace_back("Repair", "HUDIcon_DamagedBuilding.png", true);
}

// Compares the button's ID with each action in turn and runs the first match. An ID only has to
// contain "SpeedUp" to count as a speed-up, while the others must match in full. An unknown ID
// does nothing beyond the save requests.
void Building::OnContextButton(const ContextButton& button) {
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
  const std::string& id = button.m_ID;
  if (id == "Repair")
    AttemptRepair();
  else if (id.find("SpeedUp") != std::string::npos)
    SpeedUpCurrentTask();
  else if (id == "CompleteUpgrade" || id == "CompleteRemoval" || id == "UpgradeComplete" ||
           id == phrase("UpgradeCompleteContextLabel", "UpgradeCompleteContextLabel"))
    Harvest();
  else if (id == "CancelRemove")
    CancelRemoval();
  else if (id == "Remove" && IsRemoveable())
    AttemptRemoval();
  SaveDataDirty();
}

// Starts a removal or tells the player why it can't start. With the cheat, the building goes at
// once, without a job, a villager or a tool.
void Building::AttemptRemoval() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  if (GameCheats::CAN_REMOVE_ANYTHING) {
    world->RemoveBuilding(this);
    return;
  }
  if (IsInBuildOrUpgradeState() && Building::HasFinishedAction())
    Harvest();  // collects the finished job before the building goes
  // Read after the harvest, because CompleteBuild may just have raised m_Level.
  const EconomyLevelData* row = GetEconomyData();
  const Economy& economy = Economy::Instance();
  const auto refuse = [this](const std::string& text) {
    Indicators::ShowFloatAwayText(this, text, Indicators::eErrorMessage);
  };
  if (!RemovalConditionsMet()) {
    if (!row) return;
    // A missing level is reported before a missing tool, and a negative m_RemovableAt means that
    // no level is required. With m_RemovableAt at 5, an XP level of 4.9 is still refused. Other
    // obstacles, such as a running repair, end here without a message.
    if (row->m_RemovableAt >= 0 && economy.XpLevel() < float(row->m_RemovableAt))
      refuse(phraseWith("CanRemoveAt", {std::to_string(row->m_RemovableAt)}));
    else if (!row->m_RemovalTool.empty() && economy.GetResourceAmount(row->m_RemovalTool) <= 0)
      refuse(phraseWith("NeedRemoveTool", {phrase(row->m_RemovalTool, row->m_RemovalTool)}));
  } else if (world->GetPeopleManager().GetAvailablePeopleCount() <= 0) {
    refuse(phrase("NotEnoughPeople"));
  } else {
    // At least one villager is free at this point, which StartRemoval needs for its crew of one.
    StartRemoval();
  }
}

// ---- running jobs ----

Building::RunningJob Building::GetRunningJob() {
  const EconomyLevelData* row = GetEconomyData();
  const EconomyLevelData* target = GetEconomyDataBuildTargetLevel();
  // An automatic upgrade is not reported as a job; the code then goes on to the repair. If a
  // build, upgrade or removal runs together with a repair, the repair is the one left out.
  if (m_BuildState == eBuildState_Building || (m_BuildState == eBuildState_Upgrading && !m_ShouldAutoUpgrade)) {
    // The time belongs to the level being built, not to the present one. The present row only
    // stands in when the target level has none.
    const EconomyLevelData* level = target ? target : row;
    const int duration = level ? level->m_BuildTimeSeconds : 0;
    return {true, duration, std::max(duration - m_BuildStateTimeElapsed, 0)};
  }
  if (m_BuildState == eBuildState_Removing) {
    const int duration = row ? row->m_RemovalTimeSecs : 0;
    return {true, duration, duration - m_RemoveTimeElaped};
  }
  // The result is filled in even when no repair is running, so callers must look at isRunning
  // before they use the times.
  return {m_IsBeingRepaired, m_RepairTime, m_RepairTime - m_RepairTimeElapsed};
}

void Building::AddToTaskMenu(std::vector<TaskData>& taskList) {
  const auto add = [&](const char* tag, void (Building::*confirm)(), auto timeLeft, int duration,
                       std::string icon = "") {
    // The task list keeps these callbacks and may call them after the building is gone. They hold
    // a Ref and test it, so a vanished building has no time left and confirming does nothing.
    const Ref<Building> self(this);
    taskList.emplace_back(
        self,
        [self, confirm] {
          if (self) (self.Get()->*confirm)();
        },
        [self, timeLeft] { return self ? (self.Get()->*timeLeft)() : 0; }, std::move(icon), tag, duration);
  };
  const EconomyLevelData* row = GetEconomyData();
  if (m_BuildState == eBuildState_Removing) {
    const bool hasTool = row && !row->m_RemovalTool.empty();
    add("Action_Removing", &Building::SpeedUpRemoveBuilding, &Building::GetRemovalTimeLeft, GetRunningJob().duration,
        hasTool ? Economy::Instance().GetHUDresourceIconPath(row->m_RemovalTool) : "");
  }
  if (m_BuildState == eBuildState_Upgrading && !m_ShouldAutoUpgrade)
    add("Action_Upgrading", &Building::ConfirmSpeedUpBuild, &Building::GetUpgradeTimeLeft, GetRunningJob().duration);
  if (m_BuildState == eBuildState_Building)
    add("Action_Building", &Building::ConfirmSpeedUpBuild, &Building::GetBuildTimeLeft, GetRunningJob().duration);
  // A repair can be listed next to another job. It takes m_RepairTime directly, because
  // GetRunningJob would return the duration of the other job.
  if (m_IsBeingRepaired) add("Action_Repairing", &Building::CompleteRepair, &Building::GetRepairTimeLeft, m_RepairTime);
}

// With 50 of 200 seconds left, the bar is scaled to 0.75. A job without a duration shows as full,
// which also avoids a division by zero, and the clamp keeps the bar within its frame when the time
// left is negative.
void Building::FillProgressBar(ProgressBar& bar, int duration, int timeLeft) {
  const float done = duration > 0 ? clamp01(1 - float(timeLeft) / float(duration)) : 1;
  bar.m_BarAnimationScaleNull->SetScale(Vector4(done, 1, 1, 1));
  bar.m_TimeVal->SetNumber(timeLeft, SVGTextNumberFormat_dD_hH_mM_sS_Longest2);
}

bool Building::SetProgressBar(ProgressBar& bar) {
  const RunningJob job = GetRunningJob();
  if (!job.isRunning) return false;
  FillProgressBar(bar, job.duration, job.timeLeft);
  const EconomyLevelData* row = GetEconomyData();
  if (m_BuildState != eBuildState_Removing) {
    bar.SetIcon("SVG/PNG/HUDIcon_DamagedBuilding.png");
  } else if (row && bar.m_CurrentIcon != row->m_RemovalTool) {
    bar.m_CurrentIcon = row->m_RemovalTool;
    Economy::Instance().SetHUDResourceIcon(*bar.m_Icon, row->m_RemovalTool);
  }
  return true;
}

void Building::SetHarvestItem(HarvestItem& item) {
  const char* tag = m_BuildState == eBuildState_BuildCompleteWaitingForHarvest     ? "BuildCompleteContextLabel"
                    : m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest ? "UpgradeCompleteContextLabel"
                    : m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest  ? "RemovalCompleteContextLabel"
                                                                                   : nullptr;
  // No finished job waits for collection, so the icon, label and number stay as they are and only
  // the background is refreshed.
  if (!tag) {
    item.RefreshBG();
    return;
  }
  item.SetIcon("SVG/PNG/IconBuildingComplete.png");
  FillHarvestItem(item, "", tag, HarvestItem::m_HarvestIconPosY);
}

void Building::FillHarvestItem(HarvestItem& item, const std::string& number, const char* labelTag, float iconY) {
  item.m_Icon->SetPositionY(iconY);
  item.m_Label->SetTextTag(labelTag);
  item.m_Number->SetText(number);
  item.RefreshBG();
}

// ---- villagers at the building ----

std::string Building::GetCurrentActionName(const Person& person) const {
  // The same list of builders serves building, upgrading and removing, so the build state decides
  // the name. The finished states count too, because the crew is only released when the job is
  // collected. In the idle state the switch falls through to the test for the repair crew.
  if (IsAmong(m_Builders, person)) switch (m_BuildState) {
      case eBuildState_Building:
      case eBuildState_BuildCompleteWaitingForHarvest:
        return "Action_Building";
      case eBuildState_Upgrading:
      case eBuildState_UpgradeCompleteWaitingForHarvest:
        return "Action_Upgrading";
      case eBuildState_Removing:
      case eBuildState_RemoveCompleteWaitingForHarvest:
        return "Action_Removing";
      default:
        break;
    }
  return IsAmong(m_RepairPeople, person) ? "Action_Repairing" : "";
}

// The axe needs a builder, a removal and m_UseAxeToRemove together; other workers of this building
// get the hammer. Someone who belongs to neither crew gets an empty name.
std::string Building::GetCurrentActionIcon(const Person& person) const {
  const bool isBuilder = IsAmong(m_Builders, person);
  const bool isRemoving =
      m_BuildState == eBuildState_Removing || m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest;
  if (isBuilder && isRemoving && m_UseAxeToRemove) return "HUDResourceIcon_Axe.png";
  return isBuilder || IsAmong(m_RepairPeople, person) ? "HUDResourceIcon_Hammer.png" : "";
}

AnimationMappings::AnimationID Building::GetAIInteractionAnimation(const Person& person) const {
  // Unlike the icon, the special animation ends as soon as the removal is finished and only waits
  // to be collected.
  if (m_BuildState != eBuildState_Removing || !IsAmong(m_Builders, person)) return AnimationMappings::Interact;
  return m_UseAxeToRemove ? AnimationMappings::Interact_WithAxe : AnimationMappings::Interact_WithHammer;
}

// ---- names ----

std::string Building::GetStatusText() const {
  if (m_BuildState == eBuildState_Upgrading) return "Upgrading";
  if (m_BuildState == eBuildState_Building) return "Building";
  return "";
}

std::string Building::GetNameTag() {
  const EconomyLevelData* row = GetEconomyData();
  // The database ID stands in when there is no row or the row has no name.
  return row && !row->m_Name.empty() ? row->m_Name : m_DatabaseID;
}

void Building::ProcessNameLabel() {
  if (!m_Label) {
    m_Label = Indicators::AllocateBuildingLabel();
    // No label was available; OnStep calls this again in the next frame while m_ShowLabel is set.
    // Once obtained, the label is kept until OnDestroy gives it back, and only its position is
    // updated.
    if (!m_Label) return;
    m_Label->m_Building = this;
    m_Label->m_Label->SetTextTag(m_DatabaseID);
    m_Label->Refit();
  }
  m_Label->m_WorldPos = GetPosition();
}

// ---- repairs ----

bool Building::ShouldShowRepairOption() const {
  // A bar of 1 does not mean full HP: with a threshold of 0.8, a building at 0.9 gets no offer.
  // The test of m_MaxHP is needed because a building without HP counts as destroyed but has
  // nothing to repair.
  return (m_IsDestroyed || GetHealthBarPercent() < 1) && m_MaxHP > 0 && !m_IsBeingRepaired;
}

void Building::AttemptRepair() {
  SaveDataDirty();
  if (m_IsInvicible) return;
  if (m_IsBeingRepaired)
    Building::SpeedUpCurrentTask();  // offers the repair before any other job
  else
    MenuLayerHUDRepair::ShowMenu(this, "");
}

bool Building::ShowRepairMenu(bool force, const std::string& menuOnDismiss) {
  constexpr int kPause = 180;  // seconds of game time during which the panel does not open again by itself
  const int64_t now = GameClock::GetGameTime();
  if (m_IsBeingRepaired || m_IsInvicible || GetHealthBarPercent() >= 1) return false;
  // The last offer lies in the future after the device clock was set back; it then no longer counts.
  const bool wasOfferedBefore = m_LastRepairMenuTrigger >= 0 && m_LastRepairMenuTrigger <= now;
  // With the last offer at 1000, a call at 1180 is still refused and one at 1181 opens the panel.
  // Forcing skips only this pause, not the tests above. The result tells the caller whether the
  // panel was opened.
  if (!force && wasOfferedBefore && now - m_LastRepairMenuTrigger <= kPause) return false;
  m_LastRepairMenuTrigger = now;
  MenuLayerHUDRepair::ShowMenu(this, menuOnDismiss);
  return true;
}
