/*
 * Drives the menus from typed words instead of a running game. OnStart loads the menu lists, fills
 * the text entities with sample words and only then starts the village, whose code looks up
 * entities in those layers. Each step advances the load screen and the village and, once the text
 * entry has closed, hands its text to Show, which tries it as a page, then as a popup and last as
 * a language.
 */
#include "app/MenuDemo.h"

#include <map>

#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"
#include "engine/input/Input.h"

// Four languages stand in the dictionary under the names of others.
static std::string columnOf(const std::string& language) {
  static const std::map<std::string, std::string> s_columns = {
      {"portuguese", "chinese"}, {"turkish", "korean"}, {"russian", "japanese"}, {"arabic", "portuguese"}};
  const auto found = s_columns.find(language);
  // Other names pass unchanged: "turkish" gives "korean", but "french" stays "french".
  return found == s_columns.end() ? language : found->second;
}

void MenuDemo::OnStart() {
  MenuClasses::s_UsePlainLayers = true;
  MenuRoot& menus = *MenuRoot::Instance();
  menus.FullInit("UI/BootMenus.xml");
  for (const char* list : MenuRoot::c_MenuLists) menus.LoadAdditiveMenuList(list, false);
  // They would lie over everything until the game tells them what to show.
  for (const char* layer : {"MenuLayerHUDProgressIndicators", "MenuLayerHUDContext", "MenuLayer2DSpotlight",
                            "MenuLayerTutorial", "MenuLayerMessage"})
    if (MenuLayer* shown = menus.GetMenuLayer(layer)) shown->GetHierarchy()->SetVisible(false);
  // What the village writes afterwards replaces a sample in the same text.
  WriteSamples();
  m_village.Begin();
  MenuLayerLoadScreen::GetInstance()->EnableLogo();
  // OnStep completes one task each time, so these take 300 steps.
  MenuLayerLoadScreen::GetInstance()->AddTasks(300);
  Show(m_Shows);
  Input::OpenTextEntry("");
}

void MenuDemo::OnStep() {
  MenuLayerLoadScreen::GetInstance()->CompleteTasks(1);
  m_village.Step();
  if (Input::GetTextEntry().isOpen) return;
  Show(Input::GetTextEntry().text);
  Input::OpenTextEntry("");
}

void MenuDemo::WriteSamples() {
  pugi::xml_document samples;
  if (const auto text = Resources::LoadText("UI/Samples"); !text || !readXml(*text, samples)) return;
  for (const pugi::xml_node& screen : samples.document_element()) {
    const MenuLayer* layer = MenuRoot::Instance()->GetMenuLayer(screen.attribute("name").value());
    if (!layer || !layer->GetHierarchy()) continue;
    // Samples pair with text entities by order, and other entities use up no sample. A sample
    // without words still takes its turn, and once the samples run out the null node has no
    // attributes, so the remaining texts stay as they are.
    pugi::xml_node sample = screen.first_child();
    for (SVGEntity* entity : layer->GetHierarchy()->GetNodes()) {
      if (entity->GetSVGEntityType() != SVGEntityType_Text) continue;
      auto& text = static_cast<SVGText&>(*entity);
      if (const char* words = sample.attribute("sample").value(); *words) text.SetTextTag(words);
      if (sample.attribute("fit")) text.SetTextBox(SVGTextBox_Fit, text.GetTextBoxOrigin(), text.GetTextBoxSize());
      sample = sample.next_sibling();
    }
  }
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
    DictionaryManager::Instance()->GetDictionary()->SetLanguage(columnOf(name));
    menus.TouchAllSVG();
  }
}
