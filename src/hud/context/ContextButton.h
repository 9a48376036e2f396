#pragma once
#include <string>
#include <utility>

// An action of the selected building, as the context menu shows it. Buildings create these, and receive the one that
// was tapped.
class ContextButton {
 public:
  // Texture names.
  struct Icon {
    static constexpr const char* Info = "HUDIconContext_Info_White";
    static constexpr const char* Upgrade = "HUDIconContext_Upgrade_White";
    static constexpr const char* People = "ResourceIcon_People";
    static constexpr const char* Axe = "ResourceIcon_Axe";
    static constexpr const char* Craft = "HUDIcon_Craft";
    static constexpr const char* Cross = "Close";
    static constexpr const char* Scavenge = "ResourceIcon_Scavenge";
    static constexpr const char* Quests = "Quests";
    static constexpr const char* SpeedUp = "HUDIconContext_SpeedUp_White";
    static constexpr const char* Sell = "ResourceIcon_Coins";
    static constexpr const char* Casino = "CasinoIcon";
  };

  ContextButton(std::string id, std::string icon, bool allowOnDamagedBuilding = false, bool greyOut = false,
                bool autoOpen = false)
      : m_ID(std::move(id)),
        m_Icon(std::move(icon)),
        m_CanPerformOnDamagedBuilding(allowOnDamagedBuilding),
        m_ForceShowGreyedOut(greyOut),
        m_AutoOpenIfOnlyOption(autoOpen) {}

  std::string m_ID, m_Icon;
  bool m_CanPerformOnDamagedBuilding, m_ForceShowGreyedOut;  // a greyed button can still be tapped
  std::string m_Title;                                       // the label's phrase tag; when empty, the id is used
  bool m_AutoOpenIfOnlyOption;
};
