/*
 * Shows popups over a page's layers and moves the focus between them. A shown popup stands in two
 * lists, m_MenuLayer, which gets it at the front, and m_MessageBox, which gets it at the back, and
 * Drop takes it out of both. An animated close spans frames: RemoveLayerMessageBox sets eRemoving,
 * then Process polls the popup's ExitPage until it returns true. No popup can be added in between,
 * so the back of m_MessageBox stays the one that is leaving.
 */
#include "Kiv/Menus/MenuPage.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/Menus.h"

bool MenuPage::HasMenuLayer(const MenuLayer* layer) const {
  return std::find(m_MenuLayer.begin(), m_MenuLayer.end(), layer) != m_MenuLayer.end();
}

// ---- popups ----

void MenuPage::AddLayerMessageBox(MenuLayer* layer) {
  if (IsPopup(layer) || IsMessageBoxRemoving()) return;
  MenuControllers::RecordScreenChange();
  // Runs before the new layer joins the list, so the page's layers and the older popups lose the
  // focus and only the new one then gets it.
  SetFocus(false);
  AddLayerFront(layer);
  m_MessageBox.push_back(layer);
  layer->SetCurrentPage(this);
  layer->SetFocus(true);
  layer->SetFragmentActive(true);
  layer->EnterPage();
  m_MessageBoxStatus = eShowing;
}

void MenuPage::RemoveLayerMessageBox(MenuLayer* layer, bool immediate) {
  if (!IsPopup(layer)) return;
  layer->SetFocus(false);
  const bool isNewest = layer == m_MessageBox.back();
  if (isNewest) clearMenuEvent();  // a press that it has not answered must not answer the next popup
  if (isNewest && !immediate) {
    m_MessageBoxStatus = eRemoving;
    return;
  }
  layer->ExitPage(eAction_Select);
  Drop(layer);
  // When an older popup goes while the newest is still leaving, the status must stay eRemoving, or
  // the polling would stop and the newest would stay on the page.
  if (isNewest || !IsMessageBoxRemoving()) GiveFocusBack();
}

void MenuPage::CheckForMessageBoxRemoval() {
  if (!IsMessageBoxRemoving()) return;
  MenuLayer* leaving = m_MessageBox.back();
  if (!leaving->ExitPage(eAction_Select)) return;
  Drop(leaving);
  GiveFocusBack();
}

void MenuPage::Drop(MenuLayer* popup) {
  if (!IsPopup(popup)) return;  // its ExitPage may already have removed it
  popup->SetFragmentActive(false);
  m_MenuLayer.erase(std::find(m_MenuLayer.begin(), m_MenuLayer.end(), popup));
  std::erase(m_MessageBox, popup);
}

// Gives the focus to the newest popup, or else to all layers. A page that is being left gets no focus.
void MenuPage::GiveFocusBack() {
  MenuControllers::RecordScreenChange();
  m_MessageBoxStatus = m_MessageBox.empty() ? eNone : eShowing;
  if (m_MenuManager && m_MenuManager->PageExiting()) return;
  if (m_MessageBox.empty())
    SetFocus(true);
  else
    m_MessageBox.back()->SetFocus(true);
}

bool MenuPage::IsPopup(const MenuLayer* layer) const {
  return std::find(m_MessageBox.begin(), m_MessageBox.end(), layer) != m_MessageBox.end();
}

bool MenuPage::HasLayerMessageBoxWithName(std::string_view name) const {
  return std::any_of(m_MessageBox.begin(), m_MessageBox.end(),
                     [&](const MenuLayer* popup) { return popup->GetName() == name; });
}

std::string MenuPage::GetLastMessageBoxName() const {
  return m_MessageBox.empty() ? std::string() : m_MessageBox.back()->GetName();
}

// ---- the page as a whole ----

void MenuPage::Process() {
  KIVNode::Process();
  CheckForMessageBoxRemoval();
}

void MenuPage::EnterPage() {
  m_MessageBoxStatus = eNone;
  for (MenuLayer* layer : std::vector(m_MenuLayer)) {  // one of them may open a popup
    layer->SetCurrentPage(this);
    layer->EnterPage();
  }
}

bool MenuPage::ExitPage(eMenuAction action) {
  bool isDone = true;
  // ExitPage stands before && so that each layer is polled in every call, even after another has
  // answered false.
  for (MenuLayer* layer : std::vector(m_MenuLayer)) isDone = layer->ExitPage(action) && isDone;
  if (!isDone) return false;
  CheckForMessageBoxRemoval();
  // Popups in the copied list have ended their exit above, so their second answer is not waited
  // for. Drop shortens m_MessageBox, which ends the loop.
  while (!m_MessageBox.empty()) {
    MenuLayer* newest = m_MessageBox.back();
    newest->ExitPage(eAction_Select);
    Drop(newest);
  }
  m_MessageBoxStatus = eNone;
  return true;
}

void MenuPage::SetPageActive(bool active) {
  SetActive(active);
  SetVisible(active);
  for (MenuLayer* layer : m_MenuLayer) layer->SetFragmentActive(active);
}

void MenuPage::SetFocus(bool hasFocus) {
  for (MenuLayer* layer : m_MenuLayer) layer->SetFocus(hasFocus);
}
