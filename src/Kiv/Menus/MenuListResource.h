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
// are read into this one collection, at once or one element per frame, so a list can refer to layers of earlier lists.
// When a name occurs twice, the first one is used. A page can only show layers that were read before it.
class MenuListResource {
 public:
  explicit MenuListResource(const std::string& fileName);  // the first list, read at once
  ~MenuListResource();
  bool IsLoaded() const { return m_Loaded; }

  // Reads one more list from the built-in resources. With `spreadOverFrames` it only opens the list, and PollLoading
  // reads it.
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
  // Each file is loaded once and shared.
  const std::shared_ptr<SVGAnimationResource>& GetAnimation(const std::string& fileName);

 private:
  // A menu list file that is being read.
  struct File {
    std::string name;
    std::shared_ptr<const File> within;  // the file that included it
    pugi::xml_document document;
  };
  // The next element to read from a file.
  struct Cursor {
    std::shared_ptr<const File> file;
    pugi::xml_node next;
  };
  void Open(const std::string& fileName, const std::shared_ptr<const File>& within);
  void OpenChildren(std::shared_ptr<const File> file, const pugi::xml_node& parent);
  void ParseElement(const Cursor& cursor);
  void ParseMenuLayer(const pugi::xml_node& element);
  void ChooseAnimation(MenuLayer& layer, const std::string& fileName);
  void ParseLayer(MenuLayer& layer, const pugi::xml_node& element, MenuScrollPanel* panel);
  void ParseMenu(const pugi::xml_node& element, const std::string& fileName);

  bool m_Loaded = false;
  std::vector<std::unique_ptr<MenuAction>> m_MenuActions;
  OrderedMap<std::shared_ptr<SVGAnimationResource>> m_Animations;
  std::vector<std::unique_ptr<MenuLayer>> m_MenuLayers;
  std::vector<std::unique_ptr<MenuPage>> m_MenuPages;
  std::vector<std::string> m_SkippedLayers;  // their class is missing
  std::vector<Cursor> m_cursors;             // a stack, with the innermost included file on top
};
