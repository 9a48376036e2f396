#pragma once
#include <string>

// One thing that the player can do with the selected building, as the context menu shows it. Buildings make these and get the
// tapped one back.
class ContextButton {
 public:
  // Names of the pictures.
  struct Icon {
    static constexpr const char* Axe = "ResourceIcon_Axe";
    static constexpr const char* SpeedUp = "HUDIconContext_SpeedUp_White";
    static constexpr const char* Cross = "Close";
    static constexpr const char* Scavenge = "ResourceIcon_Scavenge";
  };

  ContextButton(std::string id, std::string icon, bool allowOnDamagedBuilding = false, bool greyOut = false,
                bool autoOpen = false)
      : m_ID(std::move(id)),
        m_Icon(std::move(icon)),
        m_AllowOnDamagedBuilding(allowOnDamagedBuilding),
        m_GreyOut(greyOut),
        m_AutoOpen(autoOpen) {}

  std::string m_ID, m_Icon, m_Title;
  bool m_AllowOnDamagedBuilding, m_GreyOut, m_AutoOpen;
};
