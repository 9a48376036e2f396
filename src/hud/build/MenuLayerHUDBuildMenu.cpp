#include "hud/build/MenuLayerHUDBuildMenu.h"

// STAND-IN: neutral answers until this class is built.
MenuLayerHUDBuildMenu* MenuLayerHUDBuildMenu::GetInstance() { return nullptr; }
bool MenuLayerHUDBuildMenu::IsOpen() { return false; }
void MenuLayerHUDBuildMenu::ShowOnEnter() {}
void MenuLayerHUDBuildMenu::Show() {}
void MenuLayerHUDBuildMenu::Hide() {}
void MenuLayerHUDBuildMenu::SetHintMenuItem(const std::string&) {}
bool MenuLayerHUDBuildMenu::DoesItemExist(const std::string&) { return false; }
const std::vector<std::string>& MenuLayerHUDBuildMenu::GetFilteredBuildingData(std::string_view, bool) {
  static const std::vector<std::string> none;
  return none;
}
void MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications() {}
