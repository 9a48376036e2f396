#pragma once
#include <string>
#include <vector>

#include "Screen.h"
#include "engine/base/SourceLines.h"

namespace screens {

// Writes the menu lists: the layers in the order in which the game loads them, their buttons and scroll panels, and the
// pages that combine layers. Buttons come from the screens, everything else from `menus.screen`.
class MenuLists {
 public:
  // Reads `menus.screen`. Throws SourceError.
  explicit MenuLists(const std::string& path);

  // Writes one XML file for each list. Throws SourceError when a screen is in no list or a page has an unknown layer.
  void Write(const std::vector<Screen>& screens, const std::string& folder) const;

 private:
  struct Page {
    std::string name;
    bool start;
    std::vector<std::string> layers;
    SourceLine line;
  };
  struct List {
    std::string name;
    std::vector<std::string> layers;
    SourceLine line;
  };
  // Returns the pages of each list. A page follows the last of its layers, because it can only refer to loaded ones.
  std::vector<std::vector<const Page*>> AssignPages(const std::vector<Screen>& screens) const;

  std::string m_path;
  std::vector<List> m_lists;
  std::vector<Page> m_pages;
};

}  // namespace screens
