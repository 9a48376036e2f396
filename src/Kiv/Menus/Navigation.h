#pragma once
#include <string>
#include <string_view>
#include <typeinfo>

class MenuLayer;

// Shortcuts to the pages, the popups and the mailbox of the MenuRoot. Without a menu root they do nothing and return
// false or empty, so game logic can use them when there is no interface.

// ---- pages ----
// The last request of a frame wins. A request for the current page is ignored unless it is forced.
void startPage(std::string_view name, bool forceReEnter = false);
std::string currentPage();  // "" when there is none
bool isOnPage(std::string_view name);
bool isOnOrOpeningPage(std::string_view name);
bool isChangingPage();

// ---- popups, by the name of their layer ----
bool showPopup(std::string_view name);   // at once; false while another popup is being removed
void queuePopup(std::string_view name);  // as soon as no popup shows; a later call replaces the one that waits
void removePopup(std::string_view name);
bool isPopupShown();
bool isPopupShown(std::string_view name);

// ---- the mailbox, which holds the code of the last button pressed; see MenuLayer::HandleMenuEvent ----
int peekMenuEvent();  // 0 when it is empty
void postMenuEvent(int code);
inline void clearMenuEvent() { postMenuEvent(0); }

// ---- layers ----
MenuLayer* findLayer(const std::type_info& type);
// The layer of exactly that class; null before its menu list is loaded.
template <class Layer>
Layer* findLayer() {
  return static_cast<Layer*>(findLayer(typeid(Layer)));
}
