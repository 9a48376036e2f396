#include "Kiv/Menus/Menus.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "engine/base/Log.h"

// ---- what there is ----

MenuPage* Menus::GetStartPage() const {
  for (auto& page : m_MenuList.GetMenuPages())
    if (page->IsDefault()) return page.get();
  return nullptr;
}

void Menus::AttatchChildern() {
  const auto& children = GetChildren();
  const auto isChild = [&](const KIVNode* node) {
    return std::find(children.begin(), children.end(), node) != children.end();
  };
  for (auto& layer : GetMenuLayers()) {
    if (isChild(layer.get())) continue;
    AttachNode(*layer);
    layer->SetMenus(this);
  }
  for (auto& page : m_MenuList.GetMenuPages()) {
    if (isChild(page.get())) continue;
    AttachNode(*page);
    page->SetMenuManager(this);
    page->SetPageActive(false);
  }
  // It may share layers with the new ones.
  if (m_CurrentMenu) m_CurrentMenu->SetPageActive(true);
}

void Menus::InitializeNewContent() { m_MenuList.InitializeActions(); }

bool Menus::Instance() {
  AttatchChildern();
  return true;
}

bool Menus::Initialize() {
  InitializeNewContent();
  for (auto& page : m_MenuList.GetMenuPages()) page->SetPageActive(false);
  if (MenuPage* start = GetStartPage()) StartMenu(start, m_ExitAction, false);
  return true;
}

// ---- pages ----

void Menus::StartMenu(MenuPage* page, eMenuAction action, bool forceReEnter) {
  if (page == m_CurrentMenu && !forceReEnter) return;
  if (m_CurrentMenu) {
    m_CurrentMenu->SetFocus(false);
    if (!m_CurrentMenu->GetName().empty()) m_PreviousMenu = m_CurrentMenu->GetName();
  }
  m_ExitAction = action;
  m_NextMenu = page;
  m_IdleTimer = 0;
  m_State = eState_Changing;
}

bool Menus::StartMenu(std::string_view name, eMenuAction action, bool forceReEnter) {
  MenuPage* page = FindMenu(name);
  if (!page && !name.empty() && name != "null") {
    logError("There is no page \"" + std::string(name) + '"');
    return false;
  }
  StartMenu(page, action, forceReEnter);
  return true;
}

void Menus::Process() {
  KIVNode::Process();
  MenuControllers::UpdateInput();
  if (m_State == eState_Changing) ChangePage();
  if (m_State == eState_Terminating) m_TerminateTimer -= g_PollRate;
  if (m_State == eState_Idle) m_IdleTimer += g_PollRate;
}

void Menus::ChangePage() {
  if (m_CurrentMenu) {
    if (!m_CurrentMenu->ExitPage(m_ExitAction)) return;
    m_CurrentMenu->SetPageActive(false);
  }
  m_LastMenu = m_CurrentMenu;
  m_CurrentMenu = m_NextMenu;
  m_NextMenu = nullptr;
  m_State = eState_Idle;
  if (m_CurrentMenu) {
    m_CurrentMenu->SetPageActive(true);
    m_CurrentMenu->SetFocus(true);
    m_CurrentMenu->EnterPage();
  } else if (m_TerminateSceneWhenFinished) {
    m_State = eState_Terminating;
    m_TerminateTimer = m_TerminateDelay;
  }
}
