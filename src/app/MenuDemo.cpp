#include "app/MenuDemo.h"

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "engine/input/Input.h"

void MenuDemo::OnStart() {
  MenuRoot& menus = *MenuRoot::Instance();
  menus.FullInit("UI/BootMenus.xml");
  for (const char* list : MenuRoot::c_MenuLists) menus.LoadAdditiveMenuList(list, false);
  Show(m_Shows);
  Input::OpenTextEntry("");
}

void MenuDemo::OnStep() {
  if (Input::GetTextEntry().isOpen) return;
  Show(Input::GetTextEntry().text);
  Input::OpenTextEntry("");
}

void MenuDemo::Show(const std::string& name) {
  MenuRoot& menus = *MenuRoot::Instance();
  if (name.empty()) return;
  if (menus.GetMenu(name)) {
    MenuLayerLoadScreen::GetInstance()->SetLoadScreen(name == "Boot");
    menus.StartMenu(name);
  } else if (menus.GetMenuLayer(name)) {
    menus.QueuePopup(name);
  } else {
    DictionaryManager::Instance()->GetDictionary()->SetLanguage(name);
    menus.TouchAllSVG();
  }
}
