/*
 * Keeps a table from class names to functions that create the objects: Add fills it, and Make
 * looks a name up and calls the function found there.
 */
#include "Kiv/Menus/MenuClasses.h"

#include <map>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "Kiv/Menus/MenuLayerTemplate.h"
#include "Kiv/Menus/MenuLayerTemplatePopup.h"
#include "Kiv/Menus/MenuScrollPanel.h"

namespace {
auto& classes() {
  // Created on the first call, so registration works whoever comes first. std::less<> lets find
  // take a string_view without building a string.
  static std::map<std::string, std::function<std::unique_ptr<KIVNode>()>, std::less<>> s_classes;
  return s_classes;
}
}  // namespace

// A name added twice keeps the later maker, so repeating a registration does no harm.
void MenuClasses::Add(const std::string& name, Maker maker) { classes()[name] = std::move(maker); }

std::unique_ptr<KIVNode> MenuClasses::Make(std::string_view name) {
  const auto found = classes().find(name);
  return found == classes().end() ? nullptr : found->second();
}

void addMenuClasses() {
  MenuClasses::Add<MenuLayer>("MenuLayer");
  MenuClasses::Add<MenuLayerMessageBox>("MenuLayerMessageBox");
  MenuClasses::Add<MenuLayerLoadScreen>("MenuLayerLoadScreen");
  MenuClasses::Add<MenuLayerQXMenu>("MenuLayerQXMenu");
  MenuClasses::Add<MenuLayerTemplate>("MenuLayerTemplate");
  MenuClasses::Add<MenuLayerTemplatePopup>("MenuLayerTemplatePopup");
  MenuClasses::Add<MenuOption>("MenuOption");
  MenuClasses::Add<MenuScrollPanel>("MenuScrollPanel");
}
