// The state of a building in the build menu, and the popups that explain where something comes from.
#include <optional>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/TechTree.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "world/SleepingShelter.h"

using Potential = TechTree::UpgradePotential;
using Failure = TechTree::PreReqFailure;

// Null without a world, so callers have to test the result.
static Building* firstCopy(std::string_view databaseId) {
  GameWorld* world = GameWorld::GetInstance();
  return world ? world->FindBuildingByID(databaseId) : nullptr;
}

// The state of a building that is being built or improved, or that waits to be collected after that.
struct WorkState {
  Potential::Availability state;
  const char* phraseTag;
};
static std::optional<WorkState> findWork(const Building* building) {
  // No building is treated like an idle one, so both give no work state and the caller goes on
  // with its other checks.
  switch (building ? building->GetBuildState() : Building::eBuildState_Idle) {
    case Building::eBuildState_Upgrading:
      return WorkState{Potential::eInProgress, "UpgradeInProgress"};
    case Building::eBuildState_UpgradeCompleteWaitingForHarvest:
      // A finished upgrade that waits to be collected shows as locked, not as in progress; a
      // finished first build below still counts as in progress.
      return WorkState{Potential::eBuiltAndUpgradeLevelLocked, "UpgradePending"};
    case Building::eBuildState_Building:
    case Building::eBuildState_BuildCompleteWaitingForHarvest:
      return WorkState{Potential::eInProgress, "BuildInProgress"};
    default:
      return std::nullopt;
  }
}

// Asks first whether another copy can be bought, and only when the hard cap forbids that, whether
// the existing one can be upgraded. Each step returns as soon as it finds a state, so the order of
// the steps decides which state the card shows.
Potential TechTree::GetUpgradePotential(std::string_view databaseId, bool popuplateReasonStrings,
                                        bool isDecoration) const {
  const int peak = GetBuildingPeakLevel(databaseId);
  // The row at the peak level is the one used to judge a further copy, and the row after it
  // describes the next upgrade. For a building that was never built, these are levels 0 and 1.
  const auto* row = EconomyDatabase::Instance().GetEntry(databaseId, peak);
  const auto* next = EconomyDatabase::Instance().GetEntry(databaseId, peak + 1);

  Potential potential;
  // Without reason strings only the state is set and the display string stays empty.
  const auto set = [&](Potential::Availability state, const std::string& text) {
    if (popuplateReasonStrings)
      potential.SetAvailability(state, text);
    else
      potential.SetAvailability(state);
  };
  PreReqFailure failure;
  const bool isAvailable = IsBuildingAvailbleForPurchase(row, failure);
  // A lack of resources does not lock the card: it stays available to build, and only the flag
  // tells that the player cannot pay yet.
  if (isAvailable || failure.GetReason() == Failure::eNotEnoughResource) {
    set(Potential::eAvailableToBuild, "");
    potential.SetHasEnoughResource(isAvailable);
    return potential;
  }
  // The steps below read the next row, so a building without one has to leave here.
  if (!next) {
    set(Potential::eFullyUpgraded, isDecoration ? "" : phrase("BuildingMaxed"));
    return potential;
  }
  switch (failure.GetReason()) {
    case Failure::eNotEnoughXp:
    case Failure::eBuildingMissing:
    case Failure::eCampFireCapped:
    case Failure::eXPLevelCapped:
      set(Potential::eCannotBuildYet, failure.GetExplanation());
      return potential;
    // Only the hard cap goes on to the upgrade checks, since no progress of the player will allow
    // another copy.
    case Failure::eHardCapped:
      break;
    default:  // a missing tool is treated like a missing resource, since the player can craft it
      set(Potential::eAvailableToBuild, failure.GetExplanation());
      return potential;
  }

  // No further copy is allowed. What the first one is doing comes before what its next level needs.
  const Building* copy = firstCopy(databaseId);
  if (const auto work = findWork(copy)) {
    set(work->state, phrase(work->phraseTag));
    return potential;
  }
  // With a next level that needs XP level 7, a player at level 6 gets the locked state.
  if (Economy::Instance().XpLevelTruncated() < next->m_PreReqLevel) {
    potential.SetAvailability(Potential::eBuiltAndUpgradeLevelLocked);
    return potential;
  }
  // The first copy is judged by its own next level, not by the peak: a copy at level 1 is checked
  // against level 2 even if the id has reached 3. On failure the record from the purchase check is
  // overwritten, so the text is about the upgrade.
  if (copy &&
      !HasBuildingMetPrerequisites(EconomyDatabase::Instance().GetEntry(next->m_Id, copy->GetLevel() + 1), failure)) {
    set(Potential::eBuildAndUpgradeBuildingLocked, failure.GetExplanation());
    return potential;
  }
  // The soft cap is tested last, so it can hold back a level whose prerequisites are all met.
  if (IsTechSoftCapped(next->m_PreReqLevel))
    set(Potential::eCannotBuildYet, failure.GetExplanation());
  else
    set(Potential::eBuiltAndCanUpgrade, "");
  return potential;
}

// The content of the wallet only affects GetHasEnoughResources, never the state itself.
Potential::Availability TechTree::GetUpgradeAvailability(std::string_view databaseId) const {
  // The decoration flag only affects a text, and texts are switched off here, so passing false is
  // right for decorations too.
  return GetUpgradePotential(databaseId, false, false).GetAvailability();
}

// The number on a building's card: the copies that can still be placed or, where at most one is
// allowed, 1 for a possible upgrade.
int TechTree::GetBuildMenuNotificationCount(std::string_view databaseId) const {
  const int peak = GetBuildingPeakLevel(databaseId);
  const auto* row = databaseId.empty() ? nullptr : EconomyDatabase::Instance().GetEntry(databaseId, peak);
  const int level = Economy::Instance().XpLevelTruncated();
  if (!row || level < row->m_PreReqLevel) return 0;

  const int allowed = GetCampFireBuildLimit(row), count = GetBuildingCount(databaseId);
  Failure::Reason reason = Failure::eNone;
  // With no copy yet, the whole camp fire limit is offered, but only once the prerequisites are
  // met.
  if (count <= 0) return HasBuildingMetPrerequisites(row, reason) ? allowed : 0;
  // With 3 allowed and 1 standing the number is 2. Upgrades are not counted for buildings that may
  // have several copies.
  if (allowed >= 2) return allowed - count;
  const auto* next = EconomyDatabase::Instance().GetEntry(databaseId, peak + 1);
  if (!next || level < next->m_PreReqLevel) return 0;
  const Building* copy = firstCopy(databaseId);
  // A copy that is already being built or upgraded cannot start another upgrade, so it adds
  // nothing.
  return copy && copy->IsInBuildOrUpgradeState() ? 0 : 1;
}

// ---- where things come from ----

static PopupData sourcePopup(std::string title, std::string message) {
  PopupData data(std::move(title), std::move(message));
  data.AddOption("OK");
  return data;
}

static void addGoTo(PopupData& data, PopupData::GenericPopupCallback go) {
  data.AddOption("GoTo", std::move(go), PopupData::kGreenButton);
}

// Opens the build menu at a building's card, unless the menu does not know it.
static void addGoToBuildMenu(PopupData& data, const std::string& buildingId) {
  MenuLayerHUDBuildMenu* menu = MenuLayerHUDBuildMenu::GetInstance();
  if (!menu || !menu->DoesItemExist(buildingId)) return;
  // The callback runs when the player answers, long after this function has returned. It therefore
  // holds its own copy of the id and looks up the world and the menu again instead of keeping
  // pointers.
  addGoTo(data, [buildingId](const PopupData&) {
    if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
    if (!isOnPage(Page::HUD)) startPage(Page::HUD);
    if (MenuLayerHUDBuildMenu* buildMenu = MenuLayerHUDBuildMenu::GetInstance()) buildMenu->SetHintMenuItem(buildingId);
    MenuLayerHUDBuildMenu::ShowOnEnter();
  });
}

static void selectBuilding(const PopupData& data, bool triggerMenu) {
  // The building can be empty here: the people popup offers its button for a finished shelter
  // without testing whether a copy was found.
  if (GameWorld* world = GameWorld::GetInstance(); world && data.m_Building)
    world->SelectBuilding(data.m_Building, triggerMenu);
}

// The first copy that is not busy, or else the first copy.
static Ref<Building> findBuildingToGoTo(const std::string& buildingId) {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return {};
  const GameWorld::Buildings copies = world->GetAllBuildingsOfType(buildingId);
  for (const Ref<Building>& copy : copies)
    if (!copy->IsInBuildOrUpgradeState() && !copy->HasInProgressAction()) return copy;
  return copies.empty() ? Ref<Building>() : copies.front();
}

// Leads to the copy that is being built or upgraded to exactly this level, or else to the build
// menu. If several copies match, the last one is used.
void TechTree::ShowBuildingSourcePopup(const std::string& buildingId, int level) const {
  PopupData data = sourcePopup(buildingId, phrase("BuildMenuQuestHint"));
  if (GameWorld* world = GameWorld::GetInstance())
    for (const Ref<Building>& copy : world->GetAllBuildingsOfType(buildingId))
      if (copy->IsInBuildOrUpgradeState() && copy->GetBuildTargetLevel() == level) data.m_Building = copy;

  MenuLayerHUDBuildMenu* menu = MenuLayerHUDBuildMenu::GetInstance();
  if (data.m_Building && menu && menu->DoesItemExist(buildingId))
    addGoTo(data, [](const PopupData& answered) { selectBuilding(answered, true); });
  else
    addGoToBuildMenu(data, buildingId);
  queuePopup(std::move(data));
}

void TechTree::ShowPeopleSourcePopup() const {
  PopupData data = sourcePopup("People", phrase("ResourceSourcePeople"));
  data.m_Building = findBuildingToGoTo("Shelter1");
  // Three cases: a finished shelter opens the page for getting people, an unfinished one is
  // selected with its menu, and without any the button leads to the build menu.
  if (SleepingShelter::IsFinished())
    addGoTo(data, [](const PopupData& answered) {
      selectBuilding(answered, false);
      startPage(Page::GetPeople);
    });
  else if (data.m_Building)
    addGoTo(data, [](const PopupData& answered) { selectBuilding(answered, true); });
  else
    addGoToBuildMenu(data, "Shelter1");
  queuePopup(std::move(data));
}

// The building that the economy names is the last one in the table, which may come late in the game. Until it stands,
// the hint names the first one that stands, or else the first one in the table.
static std::string findHarvestBuilding(const std::string& resourceId, const std::string& named) {
  if (firstCopy(named)) return named;
  std::string first;
  for (const HarvestAction* action : HarvestDatabase::Instance().GetActionsByResource(resourceId)) {
    const std::string building = EconomyDatabase::Instance().FindBuildingWithCraftData(action->ActionId());
    if (firstCopy(building)) return building;
    if (first.empty()) first = building;
  }
  // If no harvest action leads to a building, the name from the economy is still better than none.
  return first.empty() ? named : first;
}

void TechTree::ShowResourceSourcePopup(const std::string& resourceId) const {
  const Economy& economy = Economy::Instance();
  const Economy::ResourceSource* source = economy.GetResourceSource(resourceId);
  const int introducedAt = economy.GetResourceIntroducedAtLevel(resourceId);
  const auto levelUpMessage = [&] {
    // A level of 0 or less is not shown as a number; the player sees "?" instead.
    return phraseWith("ResourceSourceLevelUp", {introducedAt > 0 ? std::to_string(introducedAt) : "?"});
  };

  std::string message, buildingId;
  // A resource above the player's level gets the level hint even if its source is known. After
  // that, crafting is preferred to scavenging and scavenging to harvesting.
  if (!source || economy.XpLevelTruncated() < introducedAt) {
    message = levelUpMessage();
  } else if (!source->m_CraftAtBuilding.empty()) {
    buildingId = source->m_CraftAtBuilding;
    message = phraseWith("ResourceSourceCraft", {phrase(buildingId, buildingId)});
  } else if (!source->m_ScavengeFromBuilding.empty()) {
    // The building id stays empty here, so this popup gets no button to go anywhere.
    message = phrase("ResourceSourceScavenge");
  } else if (!source->m_HarvestFromBuilding.empty()) {
    buildingId = findHarvestBuilding(resourceId, source->m_HarvestFromBuilding);
    message = phraseWith("ResourceSourceHarvest", {phrase(buildingId, buildingId)});
  } else {
    message = levelUpMessage();
  }

  PopupData data = sourcePopup(resourceId, message);
  // The callback below reads the resource from the answered popup, not from a capture, so it has
  // to be stored in the data before the popup is queued.
  data.m_ResourceID = resourceId;
  if (!buildingId.empty()) {
    data.m_Building = findBuildingToGoTo(buildingId);
    if (data.m_Building)
      addGoTo(data, [](const PopupData& answered) {
        selectBuilding(answered, true);
        MenuLayerHUDCrafting::SetHintMenuItem(answered.m_ResourceID);
      });
    else
      addGoToBuildMenu(data, buildingId);
  }
  queuePopup(std::move(data));
}
