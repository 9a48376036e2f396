// Tests of the menu lists that the game ships with.

#include <fstream>
#include <set>
#include <sstream>

#include "BuildPaths.h"
#include "Kiv/Menus/MenuComponents.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "MenuTest.h"
#include "engine/files/Xml.h"

namespace {

class GameMenusTest : public MenuTest {
 protected:
  GameMenusTest() {
    // This comes first, because AddPlainClasses already reads the lists from this folder.
    Resources::SetFolder(dataFolder());
    AddPlainClasses();
    Drawing::SetSize(1280, 720);
    Input::SetScreen(1280, 720);
  }

 private:
  // The game's own classes are not linked here, so that plain ones take their place.
  static void AddPlainClasses() {
    std::vector<std::string> lists(std::begin(MenuRoot::c_MenuLists), std::end(MenuRoot::c_MenuLists));
    lists.push_back("UI/BootMenus.xml");
    for (const std::string& list : lists) {
      pugi::xml_document document;
      // A list that cannot be read is passed over here; the first test asserts that those in
      // c_MenuLists can be.
      readXml(Resources::LoadText(list).value_or(""), document);
      AddPlain<MenuLayer>(document, "//menulayer[@class]");
      AddPlain<MenuOption>(document, "//option[@class]");
      AddPlain<MenuScrollPanel>(document, "//scrollpanel[@class]");
    }
  }
  // Registers Plain itself under each class name found, so that such elements load as their base
  // type.
  template <class Plain>
  static void AddPlain(const pugi::xml_document& document, const char* elements) {
    for (auto& found : document.select_nodes(elements)) {
      const std::string name = found.node().attribute("class").value();
      // Make serves as a probe and its object is dropped. A name that is already known, for
      // example from an earlier list, keeps its class.
      if (!MenuClasses::Make<Plain>(name)) MenuClasses::Add<Plain>(name);
    }
  }
};

// Loads each list into the menus, then parses the same XML again and compares the two.
TEST_F(GameMenusTest, EveryListLoadsAndItsScenesContainAllNamedEntities) {
  m_menus.BootStrapInit("UI/BootMenus.xml");
  int named = 0;
  for (const char* list : MenuRoot::c_MenuLists) {
    m_menus.LoadAdditiveMenuList(list, false);
    pugi::xml_document document;
    ASSERT_TRUE(readXml(Resources::LoadText(list).value_or(""), document)) << list;
    for (auto& found : document.select_nodes("//menulayer")) {
      const pugi::xml_node layer = found.node();
      const std::string name = layer.attribute("name").value();
      const SVGResource* scene = Layer(name).GetSVGResource();
      // A failure ends the test here, because the checks below dereference the scene.
      ASSERT_TRUE(scene && scene->GetHierarchy().GetNumHierarchyNodes() > 0) << name;
      EXPECT_EQ(Vector2(scene->GetWidth(), scene->GetHeight()), m_menus.GetCanvasSize()) << name;
      // pugixml gives an empty string for a missing attribute, so elements without this one pass.
      // Only names that are written count towards the total.
      const auto expectEntity = [&](const pugi::xml_node& element, const char* attribute) {
        const char* entity = element.attribute(attribute).value();
        EXPECT_TRUE(!*entity || scene->Find(entity)) << name << ": " << entity;
        named += *entity != 0;
      };
      for (auto& part : layer.select_nodes(".//option | .//scrollpanel")) {
        expectEntity(part.node(), "name");
        expectEntity(part.node(), "clipbox");
        const char* hitBox = part.node().attribute("hitbox").value();
        SVGEntity* button = scene->Find(part.node().attribute("name").value());
        // The hit box is sought below the button's own entity, not in the whole scene. A button
        // that was not found passes, as its name has been reported above.
        EXPECT_TRUE(!*hitBox || !button || button->Find(hitBox)) << name << ": " << button->GetName();
      }
      for (const char* attribute : {"inanim", "outanim"}) {
        const char* sequence = layer.attribute(attribute).value();
        EXPECT_TRUE(!*sequence || Layer(name).FindSequence(sequence)) << name << ": " << sequence;
      }
    }
    // A layer that was not read before its page is left out of it, which makes the page shorter
    // than its XML.
    for (auto& page : document.document_element().children("menu"))
      EXPECT_EQ(m_menus.GetMenu(page.attribute("name").value())->GetNumMenuLayers(),
                std::distance(page.begin(), page.end()))
          << page.attribute("name").value();
  }
  // Without this, queries that match nothing would let the loops above pass.
  EXPECT_GT(named, 300);
}

TEST_F(GameMenusTest, EveryPageOpensWithinASecond) {
  m_menus.FullInit("UI/BootMenus.xml");
  for (const char* list : MenuRoot::c_MenuLists) m_menus.LoadAdditiveMenuList(list, false);
  std::vector<std::string> pages;
  for (auto& page : Menus::GetMenuList()->GetMenuPages()) pages.push_back(page->GetName());
  EXPECT_GE(pages.size(), 20u);
  for (const std::string& page : pages) {
    m_menus.StartMenu(page);
    // Forty steps of 25 ms make up the second. By then the change of page must be complete.
    Step(40);
    EXPECT_EQ(m_menus.GetCurrentMenuName(), page);
  }
}

}  // namespace
