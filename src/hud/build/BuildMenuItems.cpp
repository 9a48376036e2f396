// Which buildings the build menu offers, in which order, and how many of them its badges count.
#include <algorithm>

#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ObjectDatabase.h"
#include "economy/TechTree.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeBuild.h"
#include "quests/types/QuestTypeUpgrade.h"

using BuildingIDs = MenuLayerHUDBuildMenu::BuildingIDs;

static bool contains(const BuildingIDs& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

// ---- categories ----

void MenuLayerHUDBuildMenu::ReadCategories() {
  // A category's position in m_CategoryData is also its tab index, so the order in the data
  // decides the order of the tabs. A category whose items are not an array stays in the list
  // without items, which keeps the later indices in place.
  constexpr size_t kMaxCategories = 3;
  const Json& data = ObjectDatabase::Instance().BuildMenuData();
  const Json& ids = data["Categories"];
  m_CategoryData.clear();
  for (size_t i = 0; i < std::min(ids.Size(), kMaxCategories); i++) {
    Category& category = m_CategoryData.emplace_back();
    category.id = ids[i].AsText();
    const Json& items = data[category.id];
    for (size_t item = 0; items.IsArray() && item < items.Size(); item++)
      category.items.push_back(items[item].AsText());
  }
}

int MenuLayerHUDBuildMenu::FindTab(const std::string& item) const {
  for (size_t tab = 0; tab < m_CategoryData.size(); tab++)
    if (contains(m_CategoryData[tab].items, item)) return int(tab);
  // SelectTab turns -1 into the first tab, so an item that is in no category still leads to a
  // valid one.
  return -1;
}

const BuildingIDs& MenuLayerHUDBuildMenu::GetCurrentCategoryData() {
  // The result is a reference, so there has to be a list that outlives the call even when no menu
  // exists.
  static const BuildingIDs s_None;
  return s_Instance ? s_Instance->m_CurrentCategoryData : s_None;
}

// Works on a copy, so the items read by ReadCategories stay complete and each call judges them
// afresh. An unknown category or a missing menu gives an empty list.
BuildingIDs MenuLayerHUDBuildMenu::GetFilteredBuildingData(std::string_view categoryID, bool sortedForBuildMenu) {
  if (!s_Instance) return {};
  const auto category = std::ranges::find(s_Instance->m_CategoryData, categoryID, &Category::id);
  if (category == s_Instance->m_CategoryData.end()) return {};
  BuildingIDs ids = category->items;
  FilterOutIneligibleItems(ids);
  if (sortedForBuildMenu)
    std::ranges::stable_sort(ids, {}, [](const std::string& id) {
      // Pairs compare by menu order first and by XP level second. As the sort is stable, items
      // equal in both keep the order of the data.
      return std::pair(GetBuildMenuOrder(id), TechTree::Instance().GetXPLevelOfNextUpgrade(id));
    });
  return ids;
}

// ---- eligibility ----

static bool isEligible(const std::string& id) {
  // The row belongs to the peak level that the player has reached with this building, so its
  // restrictions can differ from those of level 1. The test for a missing row must stay first,
  // since the others read from it.
  const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(id, TechTree::Instance().GetBuildingPeakLevel(id));
  return row && Economy::Instance().XpLevelTruncated() >= row->m_ShowAtLevel && row->m_CanBePlacedByPlayer &&
         !row->IsDateRestricted() && !GameConfig::IsBuildingDisabled(id) &&
         !TechTree::IsTechSoftCapped(row->m_PreReqLevel) && row->m_Id != "ToolShed";
}

void MenuLayerHUDBuildMenu::FilterOutIneligibleItems(BuildingIDs& categoryData) {
  if (GameCheats::CAN_BUILD_ANYTHING) return;
  // An empty whitelist means no restriction, not that nothing may be built. The cheat above skips
  // the whitelist as well.
  const bool hasWhitelist = s_Instance && !s_Instance->m_BuildingWhiteList.empty();
  std::erase_if(categoryData, [&](const std::string& id) {
    return !isEligible(id) || (hasWhitelist && !contains(s_Instance->m_BuildingWhiteList, id));
  });
}

bool MenuLayerHUDBuildMenu::DoesItemExist(const std::string& buildingID) {
  // This does a full recount, which also sets the badges and triggers the refresh event, so it is
  // no cheap lookup. Items that are filtered out count as not existing.
  RefreshCanBeBuiltItems();
  return contains(m_AllItems, buildingID);
}

// ---- order ----

void MenuLayerHUDBuildMenu::UpdateRequestedItems() {
  // RefreshItems calls this before it sorts, because GetBuildMenuOrder reads the list through
  // IsItemRequested. A stale list would keep finished quests at the top.
  if (!s_Instance) return;
  BuildingIDs& requested = s_Instance->m_RequestedItems;
  requested.clear();
  const auto quests = QuestManager::Instance().GetActiveQuests();  // a copy, since IsComplete may raise events
  for (const auto& quest : quests) {
    if (quest->IsComplete()) continue;
    if (quest->Is<QuestTypeBuild>()) requested.push_back(quest->Data().m_ItemNeeded);
    if (quest->Is<QuestTypeUpgrade>()) requested.push_back(quest->Data().GetUpgradeTarget()->building);
  }
}

bool MenuLayerHUDBuildMenu::IsItemRequested(const std::string& id) {
  return s_Instance && contains(s_Instance->m_RequestedItems, id);
}

int MenuLayerHUDBuildMenu::GetBuildMenuOrder(const std::string& buildingID) {
  using Potential = TechTree::UpgradePotential;
  // The place in this array is the rank in the menu, so moving a line reorders the cards. A state
  // that is not listed gets 7, behind all the others.
  constexpr Potential::Availability kOrder[] = {Potential::eAvailableToBuild,
                                                Potential::eInProgress,
                                                Potential::eBuiltAndCanUpgrade,
                                                Potential::eBuildAndUpgradeBuildingLocked,
                                                Potential::eBuiltAndUpgradeLevelLocked,
                                                Potential::eCannotBuildYet,
                                                Potential::eFullyUpgraded};
  constexpr int kLeadOfRequested = 10;
  const auto found = std::ranges::find(kOrder, TechTree::Instance().GetUpgradeAvailability(buildingID));
  // Ranks run from 0 to 7, so a lead of 10 puts every requested item before every other one. A
  // requested building that cannot be built yet gets 5 - 10 = -5 and still precedes an available
  // one with 0. The lead has to stay larger than the highest rank.
  return int(found - std::begin(kOrder)) - (IsItemRequested(buildingID) ? kLeadOfRequested : 0);
}

// ---- badges ----

void MenuLayerHUDBuildMenu::RefreshCanBeBuiltItems() {
  m_AllItems.clear();
  int total = 0;
  for (size_t tab = 0; tab < m_CategoryData.size(); tab++) {
    int count = 0;
    // The order does not matter for counting, so the lists are fetched unsorted. Each id is
    // counted before it is moved into m_AllItems, as it must not be read afterwards.
    for (std::string& id : GetFilteredBuildingData(m_CategoryData[tab].id, false)) {
      count += TechTree::Instance().GetBuildMenuNotificationCount(id);
      m_AllItems.push_back(std::move(id));
    }
    // A category without a badge of its own still counts towards the total on the HUD.
    if (tab < m_TabNotifications.size()) m_TabNotifications[tab].SetCount(count);
    total += count;
  }
  m_HUDNotification.SetCount(total);
  EventManager::Instance().TriggerEvent(REFRESH_CAN_BUILD_EVENT_ID);
}
