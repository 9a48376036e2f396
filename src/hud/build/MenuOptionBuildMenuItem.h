#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Kiv/Menus/MenuOption.h"
#include "hud/widgets/NotificationCounter.h"
#include "hud/widgets/Pulse.h"

class EconomyLevelData;
class SVGImage;
class Texture;

// A card of the build menu: one kind of building with its price and build time, or the reason why it is locked. Only
// its "Upgrade" button works as a MenuOption; the build menu itself handles dragging the card onto the island.
class MenuOptionBuildMenuItem : public MenuOption {
 public:
  // The cards that pulse for the tutorial. While a hint is set, only its card does.
  static inline std::vector<std::string> s_PulseItemIDs;
  static inline std::string s_HintMenuItemID;

  // The image of a building, or else the image for its id without the last one, two or three characters. Null when
  // there is none.
  static std::shared_ptr<Texture> GetBuildingRender(const std::string& databaseId);

  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;
  void Refresh(const std::string& databaseID);
  void Process() override;

  const std::string& GetObjectID() const { return m_CurrentObjectID; }
  // Whether a touch at this point of the scene picks the card up. Locked cards cannot be picked up.
  bool CanBePickedAt(Vector2 point) const;

 private:
  void RefreshCanBuild();
  void UpdateLayout(const std::string& databaseID);
  void ShowPrice(int coins, int premium, const EconomyLevelData& row);
  void ShowDateRestriction(const EconomyLevelData& row);
  void ShowAvailability(const std::string& databaseID);

  // The states of a card. SetCanBeBuilt comes first and resets what the others change.
  void SetCanBeBuilt();
  void SetUpgradeAvailable(const EconomyLevelData& nextLevel);
  void SetUpgradeLevelLocked(const EconomyLevelData& nextLevel);
  void SetUpgradeBuildingLocked(const std::string& description);
  void SetLocked(const std::string& reason);
  void ReplacePriceBy(const std::string& reason);

  void SetCount(int have, int max);
  void SetDescription(const std::string& description);
  void SetPulsing(bool shouldPulse);

  SVGEntity *m_Root = nullptr, *m_Background = nullptr, *m_SlotOpacityNull = nullptr, *m_PadlockIcon = nullptr;
  SVGImage *m_Image = nullptr, *m_HUD_Icon_Currency = nullptr, *m_UpgradeButtonBG = nullptr;
  SVGText *m_Label = nullptr, *m_Count = nullptr, *m_Description = nullptr, *m_UnlockAtText = nullptr;
  SVGEntity *m_CoinsDisplay = nullptr, *m_TimeDisplay = nullptr, *m_UpgradeButton = nullptr;
  SVGText *m_Coins = nullptr, *m_Time = nullptr, *m_DateRestrictionText = nullptr, *m_UpgradeText = nullptr;
  NotificationCounter m_Alert;

  std::string m_CurrentObjectID;
  bool m_IsLocked = false;  // cannot be dragged out
  bool m_IsPulsingImage = false;
  Pulse m_Pulse;
};
