#include "Kiv/Menus/MenuRoot.h"

// No interface yet: the HUD is the page, no popup shows, nothing changes.
MenuRoot* MenuRoot::Instance() { return nullptr; }
bool MenuRoot::StartMenu(std::string_view, bool) { return false; }
std::string MenuRoot::GetCurrentMenuName() const { return "HUD"; }
bool MenuRoot::IsChangingMenu() const { return false; }
MenuLayer* MenuRoot::GetMenuLayer(std::string_view) const { return nullptr; }
MenuLayer* MenuRoot::ShowPopup(std::string_view) { return nullptr; }
bool MenuRoot::IsPopupShown() const { return false; }
bool MenuRoot::IsPopupShown(std::string_view) const { return false; }
bool MenuRoot::RemovePopup(std::string_view) { return false; }
