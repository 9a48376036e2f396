#include "Kiv/Menus/MenuRoot.h"

// No interface yet: the HUD is the page, no popup shows, nothing changes.
MenuRoot* MenuRoot::Instance() { return nullptr; }
bool MenuRoot::StartMenu(const std::string&, bool) { return false; }
std::string MenuRoot::GetCurrentMenuName() const { return "HUD"; }
bool MenuRoot::IsChangingMenu() const { return false; }
MenuLayer* MenuRoot::GetMenuLayer(std::string_view) const { return nullptr; }
MenuLayer* MenuRoot::ShowPopup(const std::string&) { return nullptr; }
void MenuRoot::QueuePopup(const std::string&) {}
bool MenuRoot::IsPopupQueued() const { return false; }
bool MenuRoot::IsPopupShown(std::string_view) const { return false; }
bool MenuRoot::RemovePopup(const std::string&) { return false; }
TexturePageLoader* MenuRoot::GetTexturePages() const { return nullptr; }
