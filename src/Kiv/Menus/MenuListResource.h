#pragma once
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuAction.h"
#include "Kiv/Menus/MenuPage.h"
#include "core/framework/OrderedMap.h"

// Everything that the menu lists describe: layers with their buttons, and the pages that show them together. All lists
// are read into this one collection, at once or one element a frame, so names hold across lists. The first of a name
// wins, and a page knows only the layers that were read before it.
class MenuListResource {
 public:
  MenuListResource();
  ~MenuListResource();

  // Reads one more list from the built-in resources. Over several frames it is only opened: PollLoading reads it.
  void Load(const std::string& fileName, bool spreadOverFrames);
  bool PollLoading();  // one step; true when there is nothing more to read

  const std::vector<std::unique_ptr<MenuLayer>>& GetMenuLayers() const { return m_MenuLayers; }
  const std::vector<std::unique_ptr<MenuPage>>& GetMenuPages() const { return m_MenuPages; }
  MenuLayer* FindMenuLayer(std::string_view name) const;
  MenuPage* FindMenu(std::string_view name) const;

  // ---- for buttons ----
  MenuAction& AddMenuAction(std::unique_ptr<MenuAction> action);
  MenuAction* FindMenuAction(std::string_view name) const;
  void InitializeActions();
  // Read once and shared by all who name it.
  const std::shared_ptr<SVGAnimationResource>& GetAnimation(const std::string& fileName);

 private:
  // A document that is being read, and how far.
  struct Cursor {
    std::shared_ptr<pugi::xml_document> document;
    pugi::xml_node next;
  };
  void Open(const std::string& fileName);
  void ReadElement(const pugi::xml_node& element);
  void ReadLayer(const pugi::xml_node& element);
  void ReadLayerContent(MenuLayer& layer, const pugi::xml_node& element, MenuScrollPanel* panel);
  void ReadPage(const pugi::xml_node& element);

  std::vector<std::unique_ptr<MenuAction>> m_MenuActions;
  OrderedMap<std::shared_ptr<SVGAnimationResource>> m_Animations;
  std::vector<std::unique_ptr<MenuLayer>> m_MenuLayers;
  std::vector<std::unique_ptr<MenuPage>> m_MenuPages;
  std::vector<std::string> m_leftOut;  // layers whose class is missing
  std::vector<Cursor> m_cursors;       // a file within a file lies on top
};
