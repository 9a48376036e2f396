/*
 * Edits the name of one village sign, held in a static because the popup is opened by its name
 * alone. ExitPage lets go of the sign, so a name written after that is dropped.
 */
#include "screens/popups/MenuLayerCampNamePopup.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/PlayerProfile.h"
#include "engine/files/Codecs.h"
#include "screens/Pages.h"
#include "world/VillageSign.h"

Ref<VillageSign> MenuLayerCampNamePopup::s_Building;

void MenuLayerCampNamePopup::ShowPopup(const Ref<VillageSign>& toEdit) {
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus || menus->IsPopupShown() || menus->IsPopupQueued()) return;
  s_Building = toEdit;
  showPopup(Popup::CampName);
}

bool MenuLayerCampNamePopup::ExitPage(eMenuAction action) {
  s_Building = nullptr;
  return MenuLayerNamePopup::ExitPage(action);
}

std::string MenuLayerCampNamePopup::GetCurrentName() const { return s_Building ? s_Building->Name() : "---"; }

void MenuLayerCampNamePopup::WriteName(const std::string& name) {
  // Turkish has its own capital for i, a dotted one, so the conversion must know the language.
  const bool isTurkish = PlayerProfile::Instance().GetLanguage() == PlayerProfile::eTurkish;
  if (s_Building) s_Building->SetName(toUpperCase(name, isTurkish));
}
