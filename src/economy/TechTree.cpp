/*
 * Keeps a count and a peak level for each building id and uses them to decide what the player may
 * buy. Building events change these two tables; the limit methods combine a building's economy row
 * with the XP table and the camp fire. The purchase checks come in pairs: for caps and
 * prerequisites, the overload with a bare reason decides, and the one with a failure record calls
 * it and has SetReason turn the code into text. Caps are tested first, then prerequisites, then
 * the wallet, so the reported reason is the first obstacle in that order.
 */
#include "economy/TechTree.h"

#include <algorithm>
#include <limits>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "world/CampFire.h"

using Reason = TechTree::PreReqFailure::Reason;

TechTree& TechTree::Instance() {
  static TechTree instance;
  return instance;
}

// ---- counting ----

void TechTree::OnCreateBuilding(const std::string& databaseId) {
  m_BuildingCounts[databaseId]++;
  // Level 0 cannot lower a peak: with a peak of 3, a second copy starting at 0 leaves it at 3.
  OnBuildingSetLevel(databaseId, 0);
}

void TechTree::OnBuildingSetLevel(const std::string& databaseId, int level) {
  int& peak = m_BuildingPeakLevels[databaseId];
  peak = std::max(peak, level);
}

void TechTree::OnRemoveBuilding(const std::string& databaseId) {
  int& count = m_BuildingCounts[databaseId];
  // The count stops at 0, so a removal without a matching creation cannot push later counts below
  // the real number.
  count = std::max(count - 1, 0);
  // The peak belongs to the id, not to a copy. While one copy is left it stays, even if the copy
  // that reached it is gone; only with the last copy does it start again from 0.
  if (count == 0) m_BuildingPeakLevels[databaseId] = 0;
}

int TechTree::GetBuildingCount(std::string_view databaseId) const { return m_BuildingCounts.Get(databaseId); }
int TechTree::GetBuildingPeakLevel(std::string_view databaseId) const { return m_BuildingPeakLevels.Get(databaseId); }

// ---- limits ----

int TechTree::GetHardBuildLimit(const EconomyLevelData* levelData) const {
  // An explicit hard cap wins. Without one, the limit is the larger of the last camp fire cap and
  // the XP limit at the last level with data: caps of 3 and 5 give 5, and an XP limit of -1 leaves
  // 3.
  if (!levelData) return 0;
  if (levelData->m_HardCap > 0) return levelData->m_HardCap;
  const int finalLevel = ExperienceDatabase::Instance().GetMaxLevelWithData();
  return std::max(levelData->m_FireLevelCap.back(), GetXPBuildLimit(levelData->m_Id, finalLevel));
}

int TechTree::GetXPBuildLimit(std::string_view buildingId, int level) const {
  const auto* row = ExperienceDatabase::Instance().GetRawXPData(level);
  const auto* cell = row ? row->GetValue(buildingId) : nullptr;
  // A missing row, a missing cell and a cell without a valid number all give -1, which callers
  // must not take for a count.
  return cell && cell->m_NumberValueValid ? toInt(cell->m_NumberValue) : -1;
}

int TechTree::GetCampFireBuildLimit(const EconomyLevelData* levelData) const {
  if (!levelData) return 0;
  const CampFire* fire = CampFire::GetInstance();
  // Without a camp fire the level counts as 0. The clamp keeps the index inside the cap table if
  // the fire's level goes beyond MAX_FIRE_LEVEL.
  const int fireLevel = std::clamp(fire ? fire->GetLevel() : 0, 0, EconomyLevelData::MAX_FIRE_LEVEL);
  const int limit = levelData->m_FireLevelCap[size_t(fireLevel)];
  return levelData->m_HardCap >= 1 ? std::min(limit, levelData->m_HardCap) : limit;
}

bool TechTree::IsTechSoftCapped(int unlockedAtLevel) {
  return GameCheats::OBEY_SOFT_CAP && unlockedAtLevel > GameConfig::LEVEL_CAP_SOFT;
}

int TechTree::GetXPLevelOfNextUpgrade(std::string_view databaseId) const {
  const auto* next = EconomyDatabase::Instance().GetEntry(databaseId, GetBuildingPeakLevel(databaseId) + 1);
  // Without a next level the result is the largest int, so no real XP level ever reaches it.
  return next ? next->m_PreReqLevel : std::numeric_limits<int>::max();
}

// ---- checks that give a reason code ----

bool TechTree::HasBuildingReachedCap(const EconomyLevelData* levelData, Reason& reason) const {
  if (GameCheats::CAN_BUILD_ANYTHING) return false;
  if (!levelData) return true;
  if (!m_BuildingCounts.Has(levelData->m_Id)) return false;  // the first copy is always allowed

  const int count = GetBuildingCount(levelData->m_Id);
  const int hard = GetHardBuildLimit(levelData);
  const int byLevel = GetXPBuildLimit(levelData->m_Id, Economy::Instance().XpLevelTruncated());
  const int byFire = GetCampFireBuildLimit(levelData);
  // The order picks the reason when several caps apply, and GetUpgradePotential relies on it: only
  // eHardCapped leads on to the upgrade checks. An XP limit below 1 does not cap, whereas a camp
  // fire limit of 0 does. With 2 copies, a hard limit of 4, an XP limit of 2 and a fire limit of
  // 3, the result is eXPLevelCapped.
  if (hard >= 1 && count >= hard)
    reason = PreReqFailure::eHardCapped;
  else if (byLevel >= 1 && count >= byLevel)
    reason = PreReqFailure::eXPLevelCapped;
  else if (byFire >= 0 && count >= byFire)
    reason = PreReqFailure::eCampFireCapped;
  else
    return false;
  return true;
}

bool TechTree::HasBuildingMetPrerequisites(const EconomyLevelData* levelData, Reason& reason) const {
  if (GameCheats::CAN_BUILD_ANYTHING) return true;
  if (!levelData) return false;
  // A required building counts only if a copy exists now and the id's peak has reached the level;
  // the copy that is left may itself be lower.
  const auto stands = [this](const std::string& id, int level) {
    return GetBuildingCount(id) > 0 && GetBuildingPeakLevel(id) >= level;
  };
  if (Economy::Instance().XpLevelTruncated() < levelData->m_PreReqLevel)
    reason = PreReqFailure::eNotEnoughXp;
  else if (!levelData->m_PreReqBuilding.empty() &&
           !stands(levelData->m_PreReqBuilding, levelData->m_PreReqBuildingLevel))
    reason = PreReqFailure::eBuildingMissing;
  else if (!levelData->m_PreReqTool.empty() && !Economy::Instance().HasResources(levelData->m_PreReqTool, 1))
    reason = PreReqFailure::eToolMissing;
  else
    return true;
  return false;
}

// This overload does not look at the wallet or set the reason; the real price check is in the
// overload with a failure record.
bool TechTree::HasPlayerGotEnoughResources(const EconomyLevelData* levelData, Reason&) const {
  return levelData || GameCheats::BUILD_MENU_IS_FREE;
}

bool TechTree::IsBuildingAvailbleForPurchase(const EconomyLevelData* levelData, Reason& reason) const {
  if (!levelData && !GameCheats::BUILD_MENU_IS_FREE) return false;
  return !HasBuildingReachedCap(levelData, reason) && HasBuildingMetPrerequisites(levelData, reason);
}

// ---- checks that give a message ----

bool TechTree::HasBuildingReachedCap(const EconomyLevelData* levelData, PreReqFailure& failure) const {
  Reason reason = PreReqFailure::eNone;
  // The record is written only on failure, so after a success it still holds whatever the caller
  // had in it.
  if (!HasBuildingReachedCap(levelData, reason)) return false;
  if (levelData) failure.SetReason(reason, *levelData);
  return true;
}

bool TechTree::HasBuildingMetPrerequisites(const EconomyLevelData* levelData, PreReqFailure& failure) const {
  Reason reason = PreReqFailure::eNone;
  if (HasBuildingMetPrerequisites(levelData, reason)) return true;
  if (levelData) failure.SetReason(reason, *levelData);
  return false;
}

bool TechTree::HasPlayerGotEnoughResources(const EconomyLevelData* levelData, PreReqFailure& failure) const {
  if (GameCheats::BUILD_MENU_IS_FREE) return true;
  if (!levelData) return false;
  if (Economy::Instance().HasResources(ResourceBundle(*levelData, true))) return true;
  failure.SetReason(PreReqFailure::eNotEnoughResource, *levelData);
  return false;
}

bool TechTree::IsBuildingAvailbleForPurchase(const EconomyLevelData* levelData, PreReqFailure& failure) const {
  if (!levelData && !GameCheats::BUILD_MENU_IS_FREE) return false;
  // The wallet comes last, so eNotEnoughResource means that caps and prerequisites have passed.
  // GetUpgradePotential depends on this to show such a building as available.
  return !HasBuildingReachedCap(levelData, failure) && HasBuildingMetPrerequisites(levelData, failure) &&
         HasPlayerGotEnoughResources(levelData, failure);
}

// The id of what the player lacks: villagers first, then coins, then the last missing resource of the price.
static std::string findShortItem(const EconomyLevelData& levelData) {
  const ResourceBundle cost(levelData, true);
  const Economy& economy = Economy::Instance();
  GameWorld* world = GameWorld::GetInstance();
  // Without a world nobody is free, so any price that includes villagers reports "People".
  const int freePeople = world ? world->GetPeopleManager().GetAvailablePeopleCount() : 0;
  if (cost.m_People > freePeople) return "People";
  if (cost.m_Coins > economy.Coins()) return "Coins";
  std::string shortItem;
  for (const auto& [id, amount] : cost.m_Resources)
    if (amount > economy.GetResourceAmount(id)) shortItem = id;
  // Empty if the player can pay for everything.
  return shortItem;
}

void TechTree::PreReqFailure::SetReason(Reason reason, const EconomyLevelData& levelData) {
  m_Reason = reason;
  switch (reason) {
    case eNone:
    case eHardCapped:
    case eCampFireCapped:
      // These reasons have no message. Clearing the text matters because a record can be reused
      // and would otherwise keep the text of an earlier failure.
      m_Explanantion = "";
      break;
    case eNoCampFire:
      m_Explanantion = phrase("cantPlaceBuildingNoFire");
      break;
    case eNotEnoughXp:
      m_Explanantion = phraseWith("cantPlaceBuildingNotEnoughXP", {std::to_string(levelData.m_PreReqLevel)});
      break;
    case eBuildingMissing: {
      // With no copy yet the message speaks of placing the building, otherwise of upgrading it.
      const bool isFirst = TechTree::Instance().GetBuildingCount(levelData.m_Id) < 1;
      m_Explanantion = phraseWith(isFirst ? "cantPlaceBuildingYouNeedToBuildA" : "cantUpgradeBuildingYouNeedToBuildA",
                                  {std::to_string(levelData.m_PreReqBuildingLevel),
                                   phrase(levelData.m_PreReqBuilding, levelData.m_PreReqBuilding)});
      break;
    }
    case eToolMissing:
      m_Explanantion =
          phraseWith("cantPlaceBuildingYouNeedToCraftA", {phrase(levelData.m_PreReqTool, levelData.m_PreReqTool)});
      break;
    case eXPLevelCapped:
      m_Explanantion = phrase("cantPlaceBuildingMetXPCap");
      break;
    case eNotEnoughResource:
      m_Explanantion = phraseWith("NotEnoughResources", {findShortItem(levelData)});
      break;
    // Every current reason has its own case, so this catches one that is added to the enum but not
    // here.
    default:
      Kiv::Debug::LogWarning("Reason for Failure not implemented");
      m_Explanantion = "Explanation String Not Set";
  }
}
