#include "hud/MenuLayerSlideOutMenu.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "core/shell/GameWorld.h"
#include "screens/Pages.h"
#include "services/audio/AudioManager.h"
#include "world/Building.h"

static constexpr const char* kSwipeSound = "SFX_MenuSwipe";

// The background of every panel uses the textures "Frame_Wood" and "Frame_Cloth". Texture pages store names in lower
// case.
static bool isFrame(const SVGEntity& entity) {
  const auto* panel = dynamic_cast<const SVGPanel*>(&entity);
  return panel && panel->GetTextureMapping() && panel->GetTextureMapping()->m_Name.starts_with("frame_");
}

static Ref<Building> selectedBuilding() {
  const GameWorld* world = GameWorld::GetInstance();
  return world ? world->GetSelectedBuilding() : Ref<Building>();
}

bool MenuLayerSlideOutMenu::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  if (const SVGHierarchy* scene = GetHierarchy())
    for (SVGEntity* entity : scene->GetNodes())
      if (isFrame(*entity)) m_Frames.push_back(entity);
  return isInstanced;
}

void MenuLayerSlideOutMenu::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  AudioManager::Instance().PlaySFX(kSwipeSound);
  m_ExitSFX = false;
  m_InstigatingBuilding = selectedBuilding();
  m_BuildingLevel = m_InstigatingBuilding ? m_InstigatingBuilding->GetLevel() : 0;
}

bool MenuLayerSlideOutMenu::ExitPage(eMenuAction action) {
  if (!m_ExitSFX) AudioManager::Instance().PlaySFX(kSwipeSound);
  m_ExitSFX = true;
  return MenuLayerHUDBase::ExitPage(action);
}

void MenuLayerSlideOutMenu::Process() {
  MenuLayerHUDBase::Process();
  const bool isTouched = MenuControllers::GetTouchData(0).touchThisFrame && Covers(GetSVGPos());
  if (isTouched || (IsMouseGestureStarting() && Covers(GetPointerSVGPos()))) MenuHost::Get().holdTouch();
  if (!HasFocus()) return;

  const Ref<Building> selected = selectedBuilding();
  const bool hasLostItsBuilding = !m_InstigatingBuilding || m_InstigatingBuilding != selected;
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

// ---- the panel's area ----

bool MenuLayerSlideOutMenu::Covers(Vector2 point) const {
  return std::ranges::any_of(
      m_Frames, [&](SVGEntity* frame) { return frame->IsShown() && PointInBounds(point, frame->GetBounds()); });
}

static const MenuLayerSlideOutMenu* findOpenPanel() {
  const MenuPage* page = MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenu() : nullptr;
  for (int i = 0; page && i < page->GetNumMenuLayers(); i++)
    if (const auto* panel = dynamic_cast<const MenuLayerSlideOutMenu*>(page->GetMenuLayer(i))) return panel;
  return nullptr;
}

bool MenuLayerSlideOutMenu::IsTouchOnOpenPanel() {
  const MenuLayerSlideOutMenu* panel = findOpenPanel();
  return panel && panel->Covers(panel->GetSVGPos());
}

bool MenuLayerSlideOutMenu::IsPanelOpenFor(const Ref<Building>& building) {
  const MenuLayerSlideOutMenu* panel = findOpenPanel();
  return panel && panel->m_InstigatingBuilding == building;
}
