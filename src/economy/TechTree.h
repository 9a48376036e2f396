#pragma once
#include <string>
#include <string_view>

#include "core/framework/OrderedMap.h"

class EconomyLevelData;

// Decides whether the player may buy another copy of a building or its next level, and if not, why. For this it counts
// the buildings of the village, which notify it when they are created, upgraded and removed.
class TechTree {
 public:
  // Why something cannot be bought, with the message for the player.
  class PreReqFailure {
   public:
    enum Reason {
      eNone = 0,
      eNoCampFire = 1,
      eNotEnoughXp = 2,
      eBuildingMissing = 3,
      eToolMissing = 4,
      eHardCapped = 5,
      eCampFireCapped = 6,
      eXPLevelCapped = 7,
      eNotEnoughResource = 8
    };
    void SetReason(Reason reason, const EconomyLevelData& levelData);
    Reason GetReason() const { return m_Reason; }
    const std::string& GetExplanation() const { return m_Explanantion; }

   private:
    Reason m_Reason = eNone;
    std::string m_Explanantion;
  };

  // The state of a card in the build menu.
  class UpgradePotential {
   public:
    enum Availability {
      eAvailableToBuild = 0,
      eBuiltAndCanUpgrade = 1,
      eBuildAndUpgradeBuildingLocked = 2,
      eBuiltAndUpgradeLevelLocked = 3,
      eCannotBuildYet = 4,
      eFullyUpgraded = 5,
      eInProgress = 6
    };
    Availability GetAvailability() const { return m_State; }
    const std::string& GetDisplayString() const { return m_DisplayString; }
    bool GetHasEnoughResources() const { return m_HasEnoughResources; }
    void SetAvailability(Availability state) { m_State = state; }
    void SetAvailability(Availability state, std::string displayString) {
      m_State = state, m_DisplayString = std::move(displayString);
    }
    void SetHasEnoughResource(bool set) { m_HasEnoughResources = set; }

   private:
    Availability m_State = eCannotBuildYet;
    std::string m_DisplayString;
    bool m_HasEnoughResources = false;
  };

  static TechTree& Instance();

  // ---- the buildings of the village ----
  void Reset() { *this = {}; }  // the village was unloaded
  void OnCreateBuilding(const std::string& databaseId);
  void OnBuildingSetLevel(const std::string& databaseId, int level);
  void OnRemoveBuilding(const std::string& databaseId);
  int GetBuildingCount(std::string_view databaseId) const;
  int GetBuildingPeakLevel(std::string_view databaseId) const;

  // ---- purchase checks ----
  // The overload with a failure record also checks the wallet and gives a message; the one with a bare reason does not
  // check the wallet. Both return false for a null row.
  bool IsBuildingAvailbleForPurchase(const EconomyLevelData* levelData, PreReqFailure& failure) const;
  bool IsBuildingAvailbleForPurchase(const EconomyLevelData* levelData, PreReqFailure::Reason& reason) const;
  bool HasBuildingReachedCap(const EconomyLevelData* levelData, PreReqFailure& failure) const;
  bool HasBuildingReachedCap(const EconomyLevelData* levelData, PreReqFailure::Reason& reason) const;
  bool HasBuildingMetPrerequisites(const EconomyLevelData* levelData, PreReqFailure& failure) const;
  bool HasBuildingMetPrerequisites(const EconomyLevelData* levelData, PreReqFailure::Reason& reason) const;
  bool HasPlayerGotEnoughResources(const EconomyLevelData* levelData, PreReqFailure& failure) const;
  bool HasPlayerGotEnoughResources(const EconomyLevelData* levelData, PreReqFailure::Reason& reason) const;

  int GetHardBuildLimit(const EconomyLevelData* levelData) const;
  int GetXPBuildLimit(std::string_view buildingId, int level) const;  // -1 when there is no limit
  int GetCampFireBuildLimit(const EconomyLevelData* levelData) const;
  static bool IsTechSoftCapped(int unlockedAtLevel);
  int GetXPLevelOfNextUpgrade(std::string_view databaseId) const;

  // ---- the build menu ----
  UpgradePotential GetUpgradePotential(std::string_view databaseId, bool popuplateReasonStrings,
                                       bool isDecoration) const;
  UpgradePotential::Availability GetUpgradeAvailability(std::string_view databaseId) const;  // regardless of the wallet
  int GetBuildMenuNotificationCount(std::string_view databaseId) const;

  // ---- popups that tell where something comes from ----
  void ShowBuildingSourcePopup(const std::string& buildingId, int level) const;
  void ShowPeopleSourcePopup() const;
  void ShowResourceSourcePopup(const std::string& resourceId) const;

 private:
  TechTree() = default;
  OrderedMap<int> m_BuildingCounts, m_BuildingPeakLevels;
};
