#pragma once
#include <string>
#include <vector>

#include "Screen.h"
#include "engine/base/SourceLines.h"

namespace screens {

std::string quoted(const std::string& text);  // as the value of an attribute

// The menu lists: which layers the game reads in which order, their buttons and scrolling lists, and the pages that put
// layers together. Buttons are taken from the screens; `menus.screen` says the rest.
class MenuLists {
 public:
  // Reads `menus.screen`. Throws SourceError.
  explicit MenuLists(const std::string& path);

  // Writes one XML file a list. Every screen must stand in a list and every page must know its layers. Throws
  // SourceError.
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
  // Which list holds each page: a page can only name layers that were read before it.
  std::vector<std::vector<const Page*>> PlacePages(const std::vector<Screen>& screens) const;

  std::string m_path;
  std::vector<List> m_lists;
  std::vector<Page> m_pages;
};

}  // namespace screens
