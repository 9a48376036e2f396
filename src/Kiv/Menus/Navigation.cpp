/*
 * Passes the requests of game logic on to the MenuRoot. It is looked up anew in each call and no
 * pointer is kept, so the root may come and go between calls. Only findLayer goes past it to the
 * list that Menus shares, and so works without a root.
 */
#include "Kiv/Menus/Navigation.h"

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Menus.h"

void startPage(std::string_view name, bool forceReEnter) {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->StartMenu(name, forceReEnter);
}

std::string currentPage() { return MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenuName() : std::string(); }

bool isOnPage(std::string_view name) {
  const MenuPage* page = MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenu() : nullptr;
  return page && page->GetName() == name;
}

bool isOnOrOpeningPage(std::string_view name) {
  // While page A gives way to B, both names give true.
  return isOnPage(name) || (MenuRoot::Instance() && MenuRoot::Instance()->GetNextMenuName() == name);
}

bool isChangingPage() { return MenuRoot::Instance() && MenuRoot::Instance()->IsChangingMenu(); }

bool showPopup(std::string_view name) { return MenuRoot::Instance() && MenuRoot::Instance()->ShowPopup(name); }

void queuePopup(std::string_view name) {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->QueuePopup(name);
}

void removePopup(std::string_view name) {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->RemovePopup(name);
}

bool isPopupShown() { return MenuRoot::Instance() && MenuRoot::Instance()->IsPopupShown(); }
bool isPopupShown(std::string_view name) { return MenuRoot::Instance() && MenuRoot::Instance()->IsPopupShown(name); }

int peekMenuEvent() { return MenuRoot::Instance() ? MenuRoot::Instance()->GetMenuVars().MenuEvent() : 0; }

void postMenuEvent(int code) {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->GetMenuVars().SetMenuEvent(code);
}

MenuLayer* findLayer(const std::type_info& type) {
  // typeid of a reference gives the class of the object itself, so a derived layer does not match,
  // and the cast in the template is valid. The first match wins.
  for (const auto& owned : Menus::GetMenuLayers())
    if (MenuLayer& layer = *owned; typeid(layer) == type) return &layer;
  return nullptr;
}
