/*
 * Lists the tools in a panel that slides out. EnterPage and a refresh request both go through
 * RefreshItems, which fills the list before the scroll panel refills its rows. Process handles a
 * pending press first and then any refresh request; the exit button is the only press it answers.
 */
#include "hud/panels/MenuLayerHUDToolShed.h"

#include <utility>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/SettingsDatabase.h"
#include "economy/TechTree.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "screens/Pages.h"

bool MenuLayerHUDToolShed::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Bind(m_Title, "ToolShed");
  m_Title->SetTextBoxType(SVGTextBox_Fit);
  for (const char* cover : {"DialogTitle_BG1", "HUD_BuildMenu_BG"}) Scene().Get(cover).SetShouldFlushText(true);
  m_ScrollPanel = FindScrollPanel("Tools_Null");
  return isInstanced;
}

void MenuLayerHUDToolShed::EnterPage() {
  MenuLayerSlideOutMenu::EnterPage();
  MenuLayerHUDStoreHouse::SetMode(MenuLayerHUDStoreHouse::eInventory);  // the shed has switched it to tools
  RefreshItems();
  ScaleOnTablet({"Right:BottomRight", "Right:TopRight"});
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_OPEN_STORE);
}

void MenuLayerHUDToolShed::RefreshItems() {
  const int level = TechTree::Instance().GetBuildingPeakLevel("ToolShed");
  m_Title->SetText(phraseWith("BuildingLevel", {phrase("ToolShed"), std::to_string(level)}));
  m_StoredResources = SettingsDatabase::Instance().GetToolsList();
  if (!m_ScrollPanel) return;
  // One row per tool: 12 tools make a virtual size of 12, and an empty list gives 0.
  m_ScrollPanel->SetVirtualSize(int(m_StoredResources.size()));
  m_ScrollPanel->Reset();
  m_ScrollPanel->RefreshItems();
}

void MenuLayerHUDToolShed::Process() {
  MenuLayerSlideOutMenu::Process();
  HandleMenuEvent();
  // The focus is tested first, so a request made while the panel lacks focus stays set until it
  // returns.
  if (HasFocus() && std::exchange(m_ForceRefresh, false)) RefreshItems();
}

bool MenuLayerHUDToolShed::OnMenuEvent(int code) {
  if (code == eExit) CloseMenu(Page::HUD);
  return code == eExit;
}
