#include "Kiv/Menus/MenuActions.h"

#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/text/SVGText.h"

void MenuActionSetIntProperty::Initialize() {
  m_Name = GetParam(0);
  m_Value = GetIntParam(1);
}

void MenuActionSetIntProperty::RunAction(int, int) {
  if (MenuRoot* root = MenuRoot::Instance()) root->GetMenuVars().SetIntProperty(m_Name, m_Value);
}

void MenuActionNewMenu::RunAction(int, int) {
  if (Menus* menus = m_Layer ? m_Layer->GetMenus() : nullptr)
    menus->StartMenu(GetParam(0), eAction_Select, m_ParamList.size() == 2);
}

void MenuActionDisplayMessageBox::Initialize() {
  Menus* menus = m_Layer ? m_Layer->GetMenus() : nullptr;
  m_MessageBox = menus ? dynamic_cast<MenuLayerMessageBox*>(menus->FindMenuLayer(GetParam(0))) : nullptr;
  // The actions are created only once, because an open popup keeps pointers to them.
  if (!m_Action1) m_Action1 = CreateMenuAction(GetParam(1), m_Layer);
  if (!m_Action2) m_Action2 = CreateMenuAction(GetParam(2), m_Layer);
  if (m_Action1) m_Action1->Initialize();
  if (m_Action2) m_Action2->Initialize();
}

void MenuActionDisplayMessageBox::RunAction(int, int) {
  MenuPage* page = m_Layer ? m_Layer->GetCurrentPage() : nullptr;
  if (!m_MessageBox || !page || page->IsMessageBoxRemoving()) return;
  m_MessageBox->SetMenuActions(m_Action1.get(), m_Action2.get());
  m_MessageBox->SetText(GetParam(0));
  page->AddLayerMessageBox(m_MessageBox);
}

void MenuActionRemoveMessageBox::RunAction(int playerID, int padID) {
  Menus* menus = m_Layer ? m_Layer->GetMenus() : nullptr;
  if (!menus || m_ParamList.size() < 2) return;
  auto* popup = dynamic_cast<MenuLayerMessageBox*>(menus->FindMenuLayer(GetParam(0)));
  if (!popup) return;
  if (MenuPage* page = m_Layer->GetCurrentPage()) page->RemoveLayerMessageBox(m_Layer, m_ParamList.size() == 3);

  MenuAction* next = nullptr;
  if (isSameWord(GetParam(1), "select")) next = popup->GetSelectAction();
  if (isSameWord(GetParam(1), "cancel")) next = popup->GetCancelAction();
  if (next) next->RunAction(playerID, padID);
}

void MenuActionPlaySubAnimation::RunAction(int, int) {
  if (m_Layer)
    m_Layer->PlayLayerSequence(m_Layer->FindSequence(GetParam(1)), false, false, false, false, m_AnimationPlayerID);
}

void MenuActionList::Initialize() {
  if (m_MenuAction.empty())
    for (const std::string& text : m_ParamList)
      if (auto action = CreateMenuAction(text, m_Layer)) m_MenuAction.push_back(std::move(action));
  for (auto& action : m_MenuAction) action->Initialize();
}

void MenuActionList::RunAction(int playerID, int padID) {
  for (auto& action : m_MenuAction) action->RunAction(playerID, padID);
}

int MenuActionList::GetMenuEvent() const {
  for (const auto& action : m_MenuAction)
    if (const int code = action->GetMenuEvent()) return code;
  return 0;
}
