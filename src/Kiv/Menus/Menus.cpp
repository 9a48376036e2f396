/*
 * Runs the interface tree: it takes in loaded layers and pages, and moves from one page to the
 * next. All trees share one static menu list. AttatchChildern hangs its content under this tree,
 * and Initialize then requests the start page. StartMenu only records a request; Process later has
 * ChangePage carry it out, which may take many frames because the old page can refuse to leave.
 */
#include "Kiv/Menus/Menus.h"

#include "Kiv/Menus/MenuControllers.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Log.h"

// A tree is destroyed at the end of a frame, when its successor may already exist.
Menus::~Menus() {
  // The constructor makes each new tree the newest, so an older one leaves the shared list to its
  // successor.
  if (s_newest == this) m_MenuList.reset();
}

// ---- content ----

void Menus::SetMenusList(const std::string& fileName) { m_MenuList = std::make_unique<MenuListResource>(fileName); }

MenuListResource& Menus::AddToMenuList(const std::string& fileName, bool spreadOverFrames) {
  if (m_MenuList)
    m_MenuList->Load(fileName, spreadOverFrames);
  else
    SetMenusList(fileName);
  return *m_MenuList;
}

const std::vector<std::unique_ptr<MenuLayer>>& Menus::GetMenuLayers() {
  static const std::vector<std::unique_ptr<MenuLayer>> s_none;
  return m_MenuList ? m_MenuList->GetMenuLayers() : s_none;
}

MenuPage* Menus::GetStartPage() const {
  if (!m_MenuList) return nullptr;
  for (auto& page : m_MenuList->GetMenuPages())
    if (page->IsDefault()) return page.get();
  return nullptr;
}

bool Menus::AttatchChildern() {
  if (!m_MenuList || !m_MenuList->IsLoaded()) return false;
  if (m_MenuList->GetMenuPages().empty()) return true;
  const auto attachIfNew = [this](KIVNode& node) {
    // The parent tells old content from new, so this can run again after each added list.
    const bool isNew = node.GetParent() != this;
    if (isNew)
      AttachNode(node);
    else
      Kiv::Debug::Log(node.GetName(), " Already attatched to menus skipping");
    return isNew;
  };
  for (auto& layer : GetMenuLayers()) {
    attachIfNew(*layer);
    layer->SetMenus(this);
  }
  for (auto& page : m_MenuList->GetMenuPages()) {
    if (!attachIfNew(*page)) continue;
    page->SetMenuManager(this);
    page->SetPageActive(false);
  }
  // It may share layers with the new pages.
  if (m_CurrentMenu) m_CurrentMenu->SetPageActive(true);
  return true;
}

void Menus::InitializeNewContent() {
  if (m_MenuList) m_MenuList->InitializeActions();
}

bool Menus::Initialize() {
  if (!m_MenuList) return false;
  m_State = eState_Idle;
  InitializeNewContent();
  for (auto& page : m_MenuList->GetMenuPages()) page->SetPageActive(false);
  if (MenuPage* start = GetStartPage()) StartMenu(start, m_ExitAction, false);
  return true;
}

// ---- pages ----

void Menus::StartMenu(MenuPage* page, eMenuAction action, bool forceReEnter) {
  if (page == m_CurrentMenu && !forceReEnter) return;
  MenuControllers::RecordScreenChange();
  if (m_CurrentMenu) {
    m_CurrentMenu->SetFocus(false);
    clearMenuEvent();  // a press that this page has not answered must not act on another one
    // Kept as a name; leaving a nameless page keeps the earlier one.
    if (!m_CurrentMenu->GetName().empty()) m_PreviousMenu = m_CurrentMenu->GetName();
  }
  m_ExitAction = action;
  m_NextMenu = page;
  m_IdleTimer = 0;
  // This also ends a termination that is counting down.
  m_State = eState_Changing;
  m_InputEnabled = true;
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
  switch (m_State) {
    case eState_Changing:
      ChangePage();
      break;
    case eState_Terminating:
      m_TerminateTimer -= g_PollRate;
      break;
    case eState_Idle:
      m_IdleTimer += g_PollRate;
      break;
  }
}

void Menus::ChangePage() {
  if (m_CurrentMenu) {
    // Both are asked again in every frame until they agree, and the tree only once the page has
    // left.
    if (!m_CurrentMenu->ExitPage(m_ExitAction) || !ExitPage()) return;
    m_CurrentMenu->SetPageActive(false);
  }
  m_LastMenu = m_CurrentMenu;
  m_CurrentMenu = m_NextMenu;
  // Request and state are settled before the page enters, so that a StartMenu made during the
  // calls below is kept for the next frame.
  m_NextMenu = nullptr;
  m_State = eState_Idle;
  if (m_CurrentMenu) {
    m_CurrentMenu->SetPageActive(true);
    m_CurrentMenu->SetFocus(true);
    EnterPage(true);
    m_CurrentMenu->EnterPage();
    EnterPage(false);
  } else if (m_TerminateSceneWhenFinished) {
    // Runs before the delay is read, so an override can still set it.
    SceneWillTerminate();
    m_State = eState_Terminating;
    m_TerminateTimer = m_TerminateDelay;
  }
}
