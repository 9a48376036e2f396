/*
 * Ties a panel to the building that is selected when its page is entered. EnterPage stores that
 * building and its level, and Process compares both with the world in each frame that has focus,
 * to close the panel or report a new level. The static questions look for the panel among the
 * layers of the current page, so callers need no pointer to it.
 */
#include "hud/MenuLayerSlideOutMenu.h"

#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/GameWorld.h"
#include "screens/Pages.h"
#include "services/audio/AudioManager.h"
#include "world/Building.h"

static constexpr const char* kSwipeSound = "SFX_MenuSwipe";

static Ref<Building> selectedBuilding() {
  const GameWorld* world = GameWorld::GetInstance();
  return world ? world->GetSelectedBuilding() : Ref<Building>();
}

void MenuLayerSlideOutMenu::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  AudioManager::Instance().PlaySFX(kSwipeSound);
  m_ExitSFX = false;
  m_InstigatingBuilding = selectedBuilding();
  m_BuildingLevel = m_InstigatingBuilding ? m_InstigatingBuilding->GetLevel() : 0;
}

bool MenuLayerSlideOutMenu::ExitPage(eMenuAction action) {
  // ExitPage is called again while the layer fades out, so the flag keeps the sound from starting
  // anew each time.
  if (!m_ExitSFX) AudioManager::Instance().PlaySFX(kSwipeSound);
  m_ExitSFX = true;
  return MenuLayerHUDBase::ExitPage(action);
}

void MenuLayerSlideOutMenu::Process() {
  MenuLayerHUDBase::Process();
  const bool isTouched = MenuControllers::GetTouchData(0).touchThisFrame && IsOnPanel(GetSVGPos());
  // The finger and the mouse pointer have separate positions: a touch is tested at the one, the
  // start of a zoom or turn at the other.
  if (isTouched || (IsMouseGestureStarting() && IsOnPanel(GetPointerSVGPos()))) MenuHost::Get().holdTouch();
  if (!HasFocus()) return;

  const Ref<Building> selected = selectedBuilding();
  const bool hasLostItsBuilding = !m_InstigatingBuilding || m_InstigatingBuilding != selected;
  // Past the first condition `selected` cannot be null, as it equals the panel's own building,
  // which exists. The exchange stores the new level while it compares the old one: going from 2 to
  // 3 it returns 2, which differs from 3, so OnNewLevel runs once for that change.
  if (isPopupShown() || hasLostItsBuilding || (selected && selected->IsBeingDragged()))
    CloseMenu(Page::HUD);
  else if (std::exchange(m_BuildingLevel, selected->GetLevel()) != selected->GetLevel())
    OnNewLevel();
}

void MenuLayerSlideOutMenu::CloseMenu(std::string_view nextMenu) {
  GameWorld* world = GameWorld::GetInstance();
  if (world && m_InstigatingBuilding == world->GetSelectedBuilding()) world->CancelCurrentSelection();
  startPage(nextMenu);
}

// ---- the open panel ----

static const MenuLayerSlideOutMenu* findOpenPanel() {
  const MenuPage* page = MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenu() : nullptr;
  for (int i = 0; page && i < page->GetNumMenuLayers(); i++)
    if (const auto* panel = dynamic_cast<const MenuLayerSlideOutMenu*>(page->GetMenuLayer(i))) return panel;
  return nullptr;
}

bool MenuLayerSlideOutMenu::IsTouchOnOpenPanel() {
  const MenuLayerSlideOutMenu* panel = findOpenPanel();
  return panel && panel->IsOnPanel(panel->GetSVGPos());
}

bool MenuLayerSlideOutMenu::IsPanelOpenFor(const Ref<Building>& building) {
  const MenuLayerSlideOutMenu* panel = findOpenPanel();
  return panel && panel->m_InstigatingBuilding == building;
}
