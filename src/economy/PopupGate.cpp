/*
 * Tests the conditions in a fixed order and returns the text of the first that is not met, so a
 * caller learns one reason at a time. The results are string literals, which stay valid and need
 * no release.
 */
#include "economy/PopupGate.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "economy/Economy.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "quests/StoryDatabase.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayer2DSpotlight.h"

bool isIslandBehindLetterbox() {
  // May be null; then only the story decides.
  const MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
  // The bars of a story begin to move one frame after the story.
  return isOnPage(Page::HUD) &&
         (StoryDatabase::Instance().IsTelling() || (spotlight && spotlight->IsLetterboxVisible()));
}

const char* whatBlocksPopups(std::initializer_list<std::string_view> pages) {
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus) return "";
  // Compared by exact name, so an empty list of pages always blocks.
  if (std::find(pages.begin(), pages.end(), menus->GetCurrentMenuName()) == pages.end()) return "must be on hud";
  if (menus->IsPopupShown()) return "close popups first";
  if (MenuLayerHUDBuildMenu::IsOpen()) return "close build menu first";
  if (menus->IsChangingMenu()) return "is changing menu";
  if (Economy::Instance().IsLevelUpScreenDue()) return "show the new level first";
  return isIslandBehindLetterbox() ? "wait for the letterbox to go" : "";
}
