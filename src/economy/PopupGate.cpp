#include "economy/PopupGate.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"

const char* whatBlocksPopups(std::initializer_list<std::string_view> pages) {
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus) return "";
  if (std::find(pages.begin(), pages.end(), menus->GetCurrentMenuName()) == pages.end()) return "must be on hud";
  if (menus->IsPopupShown()) return "close popups first";
  if (MenuLayerHUDBuildMenu::IsOpen()) return "close build menu first";
  return menus->IsChangingMenu() ? "is changing menu" : "";
}
